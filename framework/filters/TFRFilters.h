#pragma once

#include <QPointer>
#include <QTimer>
#include <QWidget>

#include "TFilterItem.h"

class TFRFiltersFilterItem;
class TFilterConteners;
class TFilterList;
class TFormElement;

/// How a window calls what it does with the user's profiles of filters.
struct TFilterProfileTexts
{
    QString Save = QStringLiteral("Zachowaj"), SaveAs = QStringLiteral("Zachowaj jako ..."),
            Fetch = QStringLiteral("Pobierz");
};

/// The conditions of a list, each in its words, and below them the one that the user is setting. He works on a copy
/// until ApplyToContainer.
class TFRFilters : public QWidget
{
    Q_OBJECT
public:
    explicit TFRFilters(const TFilterProfileTexts &texts = {}, QWidget *owner = nullptr);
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

private:
    void Load();
    void ShowCurrent();
    void CurrentChanged();
    void MoveBy(int distance);

    TFormElement ProfileButtons(const TFilterProfileTexts &texts);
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
