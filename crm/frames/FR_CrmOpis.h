#pragma once

#include <QWidget>

class QLabel;
class QTextBrowser;
class TDataSource;

/// What the current event of a list is about: its number, topic and contractor, whether it is late, and its
/// description.
class TFRCrmOpis : public QWidget
{
public:
    explicit TFRCrmOpis(const TDataSource &events);

private:
    void Show(const TDataSource &events);

    QLabel *const FHeading, *const FDelay;
    QTextBrowser *const FText;
};
