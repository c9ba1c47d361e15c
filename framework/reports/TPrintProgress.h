#pragma once

#include <QElapsedTimer>
#include <QString>

#include <functional>

/// The progress window while the pages of a printout are made, printed or written. Its cancel button ends the work.
/// Whoever prints many has one around them all: those within leave it as it is.
class TPrintProgress
{
public:
    explicit TPrintProgress(const QString &title);
    ~TPrintProgress();
    TPrintProgress(const TPrintProgress &) = delete;
    TPrintProgress &operator=(const TPrintProgress &) = delete;

    /// Shows a text that changes with the pages; false when the user gave up.
    bool Tell(const QString &text);
    /// For work that counts its pages from 0: "Drukuje stronę 3".
    std::function<bool(int page)> TellPages(const QString &what);

private:
    static inline int FOpen = 0;

    QElapsedTimer FSinceTold;
};
