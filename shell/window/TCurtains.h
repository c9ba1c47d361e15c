#pragma once

#include <QPointer>
#include <QWidget>

#include <vector>

/// While it exists, nothing can be read in the windows that were open when it was made, their titles included. They
/// stay as they are behind it, with whatever is being edited.
class TCurtains
{
public:
    explicit TCurtains(const QString &text);
    ~TCurtains();
    Q_DISABLE_COPY_MOVE(TCurtains)

private:
    std::vector<QPointer<QWidget>> FCurtains;
};
