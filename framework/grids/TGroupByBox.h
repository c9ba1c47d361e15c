#pragma once

#include <QWidget>

class TGridList;

/// The strip above a list that says what it is grouped by. Titles are dragged here, or their columns chosen; a click on
/// one takes it away.
class TGroupByBox : public QWidget
{
public:
    explicit TGroupByBox(TGridList &list, QWidget *owner = nullptr);

private:
    void Refresh();
    void ShowColumns();

    TGridList &FList;
    QToolButton *const FAdd;
};
