#pragma once

#include <QObject>
#include <QVariantList>

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/Form.h"

class QListWidget;
class TFilterItem;
class TFormView;
class TGridList;

/// Has the user choose the value of a condition, or several, from the list they belong to. Rows are found by typing.
class TFilterLookUp : public QObject
{
    Q_OBJECT
public:
    explicit TFilterLookUp(TFilterItem &item);
    ~TFilterLookUp() override;

    /// What he sees; belongs to the caller, and goes before this one does.
    QWidget *MakeWidget();
    /// The condition is switched on now, or compares in another way.
    void Refresh();
    /// The item's value was set elsewhere.
    void GoToValue();

    /// The rows to choose from, for a field of a form.
    TLookupList List();

    void Focus();
    /// As if it had been typed into the list.
    void Search(const QString &text);

Q_SIGNALS:
    /// The user has chosen.
    void Changed();

private:
    QString Heading() const;
    bool TakesSeveral() const;
    void TakeCurrent();
    void Add();
    void Remove();
    void Set(const QVariantList &values);
    void ShowChosen();

    TFilterItem &FItem;
    const QString FKey, FName;
    std::shared_ptr<TClientDataSet> FNames;
    TClientDataSet FRows; // the same ones under a cursor of its own
    TDataSource FSource;
    QPointer<TGridList> FList;
    QPointer<QListWidget> FChosen;
    QPointer<TFormView> FAll, FSeveral; // around the two lists
    bool FMoving = false;
};
