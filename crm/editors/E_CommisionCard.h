#pragma once

#include "crm/events/C_ECommision.h"
#include "crm/frames/FR_StartEndDuration.h"
#include "framework/editors/TEData.h"

/// What a card calls the fields that every event has.
struct TEventWords
{
    QString Number = "Nr wewn.:", Description = "Opis zdarzenia.";
    TTimeWords Times;
};

/// Base of the cards of events. It makes the pages that they have in common; a card puts them in its order, beside its
/// own:
///
///     void TEUmowy::Describe(TEditorPages &pages)
///     {
///         pages.Head = HeadForm();
///         pages.Page("  &1 Dane ogólne  ", GeneralForm({.Number = "Nr oferty:"}));
///         pages.Page("Pozycje oferty", ...);
///         DescribePersons(pages, "Osoby związane");
///         DescribeLog(pages);
///         DescribeExtras(pages);
///     }
///
/// The event is open by then, so a card may be built as its kind has it.
///
/// There is one save and one order of saving, that of the event's shell. What a card edits beside the event is a detail
/// of that shell (SetMasterShell), and needs nothing more; a shell made by the card is given it as its owner, so that
/// it outlives the form.
class TECommisionCard : public TEData
{
    Q_OBJECT
public:
    TECommisionCard(const QString &name, TShlEComsTaskPersist &event);
    ~TECommisionCard() override { FEvent.Interactive = false; }

protected:
    /// Not an event that has another card.
    bool CanShow(const TDataSet &list, int place) const override;
    /// Whose event it is, and by how much it is late.
    std::vector<TFormElement> HeadForm();
    /// Date, number, topic, times, state, reminder and description. The card's own fields stand behind the number.
    TFormElement GeneralForm(const TEventWords &words = {}, const std::vector<TFormElement> &own = {});
    /// For those own fields: the type is among the state, and these two only some kinds have.
    static TFormElement ViewTypeField();
    TFormElement KeyWordsField();

    void DescribePersons(TEditorPages &pages, const QString &caption);
    void DescribeLog(TEditorPages &pages, const QString &caption = "Chronologia",
                     const QString &comments = "Dodaj komentarz");
    void DescribeExtras(TEditorPages &pages);

    void UpdateCaption() override;
    void AfterFormShow() override;
    QString GetPageStateSuffix() const override;

    /// Events of that kind below this one, which take its persons as they are saved.
    void EditItems(TKindKey kind);
    /// Has the user choose the persons of all levels; they are saved with the event.
    void ChooseEventPersons();
    /// Whom the event is for, as it is stored; with ", " between.
    QString ContractorNames() const;

private:
    void AddEventCommands();

    TShlEComsTaskPersist &FEvent;
    QWidget *FDocuments = nullptr;
};
