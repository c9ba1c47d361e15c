#pragma once

#include <QObject>

class QAbstractItemView;
class QWidget;

/// The arrows pressed in a field of text move about in the list below it.
class TListKeys : public QObject
{
public:
    TListKeys(QWidget *field, QAbstractItemView *list);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QAbstractItemView *const FList;
};
