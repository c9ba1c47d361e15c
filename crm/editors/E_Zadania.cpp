#include "E_Zadania.h"

#include "crm/dictionaries/D_SlownikiWB.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_WorkCosts.h"
#include "crm/frames/FR_CrmDetal.h"
#include "crm/links/FR_OsobyLink.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/editors/TCardTable.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/TFormView.h"

TEZadania::TEZadania(const QString &name, TShlEComsTaskPersist &tasks) : TECommisionCard(name, tasks), FTasks(tasks)
{
    const auto mayChange = [this] { return CanModify() && FTasks.HasRecords(); };
    AddAction({.Caption = "Przepisz faktyczny czas",
               .Execute = [this] { TakePlannedTime(); },
               .Icon = "chronometer",
               .Enabled = mayChange});
    AddAction({.Caption = "Przepisz czas z czasów pracy",
               .Execute = [this] { FTasks.SetTimeSheet(); },
               .Icon = "chronometer-start",
               .Enabled = mayChange});
    if (!IsList())
        return;
    CanAppend = true;
    EnablePresent(vptDelete);
}

void TEZadania::PrepareRecord(const QVariant &key, TEditMode mode)
{
    TECommisionCard::PrepareRecord(key, mode);
    if (IsList())
        FTasks.First();
}

QString TEZadania::GetPageStateSuffix() const
{
    return TECommisionCard::GetPageStateSuffix() + (IsList() ? "Lista" : "");
}

void TEZadania::Describe(TEditorPages &pages)
{
    pages.Head = HeadForm();
    if (IsList())
        DescribeList(pages);
    pages.Page("  &1 Dane ogólne  ", GeneralForm({}, {Field("taskorder", "Kolejność:").Width(5)}));
    if (!IsList())
        DescribePersons(pages, "Osoby wykonujące");
    pages.Page(" Postęp realizacji ", ProgressForm());
    DescribeLog(pages, "Chronologia", "Dodawane uwagi i komentarze");
    const auto amount = [](const QString &name, const QString &caption) {
        return Field(name, caption).Format("###,##0.00").Width(14);
    };
    pages
        .Page(" Koszty ", Group{"Koszty zdarzenia", amount("koszt_wlasny", "Koszt własny:").Visible(MaySeePersonalData),
                                amount("Koszt", "Koszt dodany:"),
                                Shown("koszt_calkowity", "Koszt całkowity:").Visible(MaySeePersonalData)})
        .Visible(SeesCosts);
    DescribeExtras(pages);
}

void TEZadania::DescribeList(TEditorPages &pages)
{
    std::vector<TFormElement> columns{Field("Temat", "Temat").Width(36), // where a new row begins
                                      Field("taskorder", "Kolejność").Width(10),
                                      Lookup("Status", "Stan", Lookups::CommisionStatuses).Width(16),
                                      Field("Progress", "Postęp").Width(7),
                                      Field("StartTime", "Rozpoczęcie").Width(16),
                                      HoursField("Duration", "Szac. czas").Width(12),
                                      Field("EndTime", "Zakończenie").Width(16),
                                      Field("DeadLine", "Ostateczny termin").Width(16)};
    if (FTasks.DefaultKind.Kind == rzStage && SeesCosts())
        columns.push_back(Field("Kwota", "Kwota").Format(MoneyFormat).Width(12));
    auto *const parts = new TFRCrmDetal(GetStoredId() + "_GLDetal", {rzTask});
    parts->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    (new TBxMasterDataListener(parts, DS(), "GUID"))->AddListenerFrame<TFRCrmDetal>(parts);
    pages.Page(" Lista zadań ", Group{ListCaption(), Grid(DS(), columns).Lines(8)},
               Row{Control(new TFROsobyLink(FTasks.Persons, plPerformer)),
                   Group{"Opis zdarzenia.", Field("Opis").Lines(4).Wide()}, Group{"Zadania składowe", Control(parts)}});
}

TFormElement TEZadania::ProgressForm()
{
    return Column{TFRStartEndDuration(TFRStartEndDuration::trActual),
                  Group{"Realizacja",
                        Row{Shown("AGG_Progress", "Postęp całk.:"), Shown("AGG_Duration", "Szac.czas całk.:")},
                        ::Button("Przepisz faktyczny czas", [this] { TakePlannedTime(); })}};
}

/// The task took place as planned.
void TEZadania::TakePlannedTime()
{
    FTasks.EditIfNeeded();
    FTasks["Work_Duration"]->SetValue(FTasks["Duration"]->Value());
    FTasks["Work_StartTime"]->SetValue(FTasks["StartTime"]->Value());
}

void TEZadania::AfterFormShow()
{
    TECommisionCard::AfterFormShow();
    if (!IsList())
        return;
    Tables().first()->OnGetCellParams = [](TCellParams &cell) {
        const TDataSet &row = *cell.Field->DataSet();
        cell.StrikeOut = row["Status"]->AsInteger() == csDone;
        if (cell.Field == row["Status"])
            cell.Icon = CommisionStatusIcon(
                CommisionStatusImageIndex(row["Status"]->AsInteger(), row["Progress"]->AsDecimal()));
    };
}

/// What is being typed belongs to the row that is left.
void TEZadania::Navigate(TNavigate where)
{
    if (View()->TakeOver())
        TECommisionCard::Navigate(where);
}

void TEZadania::DoNew()
{
    if (!IsList())
        TECommisionCard::DoNew();
    else if (View()->TakeOver())
        FTasks.Append();
}

void TEZadania::DoDelete()
{
    Tables().first()->Delete();
}
