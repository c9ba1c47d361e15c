#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

#include "TFilterItem.h"

class TFRFiltersFilterItem;
class TFilterConteners;
class TFilterList;
class TFormElement;

/// The conditions of a list, each in its words, and below them the one that the user is setting. He works on a copy
/// until ApplyToContainer.
class TFRFilters : public QWidget
{
    Q_OBJECT
public:
    explicit TFRFilters(QWidget *owner = nullptr);
    ~TFRFilters() override;

    /// False without filters.
    bool SetContainer(TFilterConteners *filters);
    /// Takes over what is being typed; false when that is no value, or a condition cannot be asked.
    bool TakeOver();
    void ApplyToContainer();
    void FocusList();
    /// "Filtracja..."Moje""
    QString GetCaption() const;

Q_SIGNALS:
    /// Other filters are shown, under another caption.
    void AfterLoad();
    /// The filters themselves have been changed, and saved as well.
    void Saved();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void Load();
    void ShowCurrent();
    void CurrentChanged();
    void MoveBy(int distance);

    TFormElement ProfileButtons();
    void Save();
    void SaveAs();
    void Fetch();
    void Restore();

    QPointer<TFilterConteners> FContainer;
    TFilterCollection FFilters;
    TFilterList *FList;
    TFRFiltersFilterItem *FItem;
    QTimer FLater; // lists of values are opened for conditions that the user stays on
};
