#pragma once

#include <QTreeWidget>
#include <QTreeWidgetItem>

class TFilterCollection;
class TFilterItem;

/// Conditions one below the other, as sentences when they are active. Space switches one on and off, Ctrl+Space
/// negates it.
class TFilterList : public QTreeWidget
{
    Q_OBJECT
public:
    explicit TFilterList(QWidget *owner = nullptr);

    /// Parameters of saved queries, or all the others. The conditions have to stay.
    void Fill(const TFilterCollection &filters, bool paramsOnly);
    /// The condition on the field, else the first one.
    void GoTo(const QString &fieldName);
    void GoTo(const TFilterItem *item);
    TFilterItem *Current() const;
    /// The filters were changed elsewhere.
    void Refresh();

    QSize sizeHint() const override;

Q_SIGNALS:
    /// The user has switched or negated the current one.
    void Changed();
    /// Letters that are meant for its value.
    void Typed(const QString &text);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void ToggleNeg(QTreeWidgetItem *row);
    void Switched(QTreeWidgetItem *row);
};
