#include "E_KRz.h"

#include "D_KRz.h"
#include "E_KRzRozlicz.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"

static TFieldDefsCollection LogColumns()
{
    return {Col("LogType", "Typ zmiany", 12),
            Col("DateDone", "Data", 20),
            Col("NazwiskoImiona", "Osoba", 20),
            Quantity("Seria", "Seria", 7),
            Quantity("SeriaDone", "Wykonano", 9),
            Percent("PROGRESS100", "Postęp %"),
            Col("GNIAZDO", "GNIAZDO", 20),
            Col("BRYGADA", "BRYGADA", 18),
            Quantity("TimeCaps", "Pula godzin", 9).Format("#,##0.##;-#,##0.##;\"\"").Sum(),
            Quantity("TimeDone", "Godz. zatwierdz.", 9).Format("#,##0.##;-#,##0.##;\"\"").Sum(),
            Unseen("idn")};
}

static TFieldDefsCollection ImportColumns()
{
    const auto hours = [](const char *name, const char *label) {
        return Quantity(name, label, 7).Format("#,##0.##").ZeroAs("").Sum();
    };
    return {Col("nazwisko", "Nazwisko", 16),
            Col("imiona", "Imiona", 12),
            Col("NrEwidencyjny", "Nr ewidencyjny", 10),
            Col("KRZ", "Kod karty KRZ", 12),
            Col("dt1", "Pracował od ...", 15),
            Col("dt2", "Pracował do ...", 15),
            hours("wTime", "Czas"),
            Col("RCPAt", "Data utworzenia zapisu RCP", 15),
            YesNo("AUTO", "Zapis automat."),
            hours("wTimeCP", "CP"),
            hours("wTimeN50", "N50"),
            hours("wTimeN100", "N100"),
            hours("wTimeNOC", "NOC"),
            hours("wTimeWOL", "WOL")};
}

TEKRz::TEKRz(TShellEKRzNg &card) : TEData("EKRz"), FCard(card)
{
    setWindowTitle("Edycja kart realizacji pracy");
    SetDisplayField("NrWewn");
    CanAppend = false;
    FLog.SetupShell(kmList, "r", "idn");
    FLog.FieldDefs() = LogColumns();
    FLog.DefaultSQL = "SELECT r.* FROM t_pr_krpo_r r ORDER BY r.idn";
    FImported.SetupShell(kmList, "kw", "GUID");
    FImported.FieldDefs() = ImportColumns();
    for (TClientDataSetBrowseShell *const rows : {&FLog, &FImported})
        rows->Permissions = {};
}

void TEKRz::Describe(TEditorPages &pages)
{
    pages.Head = {
        Text([this] { return StateText(); }),
        Row{Shown("NrPodZlec", "Podzlecenie:"), Shown("NazwaPodZlec").Wide(), Shown("DataWyst", "Data wyst.:")},
        Row{Shown("Gniazdo", "Gniazdo:"), Shown("Brygada", "Brygada:"), Shown("Wydzial", "Wydział:")}};
    pages.Page("&1 Pozycje karty", Grid(FCard.Positions.DS()).ReadOnly().Lines(12),
               Group{"Rozliczenia pozycji", Grid(FLog.DS()).ReadOnly().Lines(6)});
    pages.Page("&2 Import godzin przepracowanych z Xpertis", Grid(FImported.DS()).ReadOnly());
}

QString TEKRz::StateText() const
{
    if (!FCard.HasRecords())
        return {};
    return KRzStateText(FCard["Div_CurrDayIsNotValid"]->AsInteger() == 1, FCard["Div_Date_LastDay"]->AsDate(),
                        FCard["StatusStr"]->AsString());
}

void TEKRz::PrepareRecord(const QVariant &key, TEditMode mode)
{
    TEData::PrepareRecord(key, mode);
    ReadDetails();
}

/// The positions leave the card's log in a table of the session.
void TEKRz::ReadDetails(const QVariant &position)
{
    FCard.Positions.Close();
    FCard.Positions.Reopen();
    if (position.isValid())
        FCard.Positions.LocateKey(position);
    if (const QString asked = TakeAskedKRzId(); !asked.isEmpty())
        FCard.Positions.Locate("IDN", asked);
    FLog.Close();
    FLog.Reopen();
    FImported.Close();
    FImported.DefaultSQL = {"SELECT kw.GUID, kw.KRZ, o.nazwisko, o.imiona, kw.NrEwidencyjny, kw.dt1, kw.dt2, kw.wTime, "
                            "kw.RCPAt, kw.AUTO, kw.wTimeCP, kw.wTimeN50, kw.wTimeN100, kw.wTimeNOC, kw.wTimeWOL "
                            "FROM pr_krwork kw LEFT JOIN osoby o ON o.GUID = kw.PracGUID WHERE kw.kngGUID = ? "
                            "ORDER BY o.nazwisko, o.imiona, kw.NrEwidencyjny",
                            FCard.KeyValue()};
    FImported.Reopen();
    ShowLogOfPosition();
}

void TEKRz::ShowLogOfPosition()
{
    if (!FLog.IsActive() || !FCard.Positions.HasRecords())
        return;
    const QString filter = QString("krpoGUID = '%1' OR krpoGUID = ''").arg(FCard.Positions.KeyValueAsString());
    if (FLog.GetDataSet()->Filter() == filter)
        return;
    FLog.GetDataSet()->SetFilter(filter);
    FLog.GetDataSet()->SetFiltered(true);
}

void TEKRz::AfterFormShow()
{
    TEData::AfterFormShow();
    AddCommands();
    connect(FCard.Positions.DS(), &TDataSource::DataChange, this, [this] { ShowLogOfPosition(); });
}

void TEKRz::AddCommands()
{
    const auto number = [this] { return FCard["NrWewn"]->AsString(); };
    const auto hasPosition = [this] { return FCard.Positions.HasRecords(); };
    const Right settles{ExecutionCardsRight, rlEditOwn}, corrects{PoolRight};
    const TCommand commands[] = {
        {.Caption = "F6 -  &Rozlicz tę kartę lub koryguj",
         .Key = "F6",
         .Needs = settles,
         .Execute = [=, this] { Settle(number(), ksSettle, klPositions); },
         .Icon = "dialog-ok-apply"},
        {.Caption = "Rozlicz jedną pozycję",
         .Key = "F4",
         .Needs = settles,
         .Execute = [=, this] { Settle(PositionId(), ksSettle, klPositions); },
         .Enabled = hasPosition},
        {.Caption = "F7 - Sz&ukaj karty rozliczeń", .Key = "F7", .Execute = [this] { Search(); }, .Icon = "edit-find"},
        {.Caption = "Korekta czasu techn. całej karty",
         .Needs = corrects,
         .Execute = [=, this] { Settle(number(), ksPool, klCard); }},
        {.Caption = "Korekta czasu techn. dla jednej pozycji",
         .Needs = corrects,
         .Execute = [=, this] { Settle(PositionId(), ksPool, klPositions); },
         .Enabled = hasPosition},
        {.Caption = "Skoryguj godz. tech. pozycji",
         .Needs = corrects,
         .Execute = [this] { SetPool(); },
         .Enabled = hasPosition},
    };
    for (const TCommand &command : commands)
        AddAction(command);
}

QString TEKRz::PositionId() const
{
    return FCard.Positions["IDN"]->AsString();
}

void TEKRz::Settle(const QString &key, int sign, int level)
{
    ShowKRzRozlicz(key, TKRzSign(sign), TKRzLevel(level), false);
    Reload(FCard.KeyValueAsString());
}

void TEKRz::Reload(const QString &card)
{
    // Who may only look, or change pools alone, was told so when the window opened.
    const bool looks = User->GetLevel(ExecutionCardsRight) < rlEditOwn;
    const QVariant position = FCard.Positions.HasRecords() ? FCard.Positions.KeyValue() : QVariant();
    FCard.SetReadOnly(looks);
    if (!FCard.OpenForKeyWithDetails(card, looks ? omOther : omEdit))
        return;
    ReadDetails(position);
    View()->Refresh();
}

void TEKRz::Search()
{
    const auto found = FindKRzDialog();
    if (found && !found->isEmpty())
        Reload(*found);
}

void TEKRz::SetPool()
{
    const QString position = PositionId();
    TDecimal hours = FCard.Positions["TimeCaps"]->AsDecimal();
    if (!DBScreenApp->EditFloat(hours, "Podaj wartość:"))
        return;
    ChangeKRz({"CALL pr_kr_Wizard('Wstaw_korekte_Time_Caps_dlaKrPo', ?, 0, ?, '', '', '')", position, hours},
              {FCard.KeyValue()});
    Reload(FCard.KeyValueAsString());
}
