#pragma once

#include <QWidget>

#include "TFilterItem.h"

class TFilterLookUp;
class TFormElement;
class TFormView;

/// One condition as a sentence whose words can be changed: field, comparison, values. What the user sets is in the
/// condition at once.
class TFRFiltersFilterItem : public QWidget
{
    Q_OBJECT
public:
    explicit TFRFiltersFilterItem(QWidget *owner = nullptr);
    ~TFRFiltersFilterItem() override;

    TFilterItem *Item() const { return FItem; }
    /// The item has to stay until another one is shown; null shows none.
    void SetItem(TFilterItem *item);
    /// Shows anew what was changed elsewhere.
    void Refresh();
    /// Takes over what is being typed; false when that is no value.
    bool TakeOver();

    /// A letter typed elsewhere goes into the value, and the keyboard with it.
    void TypeIntoEditor(const QString &text);
    void FocusFlag();
    void FocusValue();

    QSize sizeHint() const override;
    bool hasHeightForWidth() const override { return false; }

Q_SIGNALS:
    void Changed();

protected:
    /// Behind the typed beginning of a range Enter leads to its end, and only there closes the window.
    void keyPressEvent(QKeyEvent *event) override;

private:
    TFormElement Describe();
    TFormElement Sentence();
    TFormElement DateButtons();
    TFormElement Bound(bool upper, bool isKey = false);
    TFormElement Several();
    void SetFlag(TFilterFlag flag);
    void SetDates(const QDate &from, const QDate &to);
    void AskDates();
    void EditNested();
    void CustomSettings();
    void Touch();
    bool ChoosesFromList() const;
    bool ComparesKeys() const;
    QWidget *ValueControl() const;

    TFilterItem *FItem = nullptr;
    TFormView *FView = nullptr;
    bool FSwitched = false;
    std::unique_ptr<TFilterLookUp> FLookUp;
};
