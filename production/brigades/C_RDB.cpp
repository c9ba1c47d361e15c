#include "C_RDB.h"

#include <QRegularExpression>

#include <numeric>

#include "crm/contracts/C_ZlecKontrakt.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "masterdata/personnel/C_Umiejetnosci.h"
#include "masterdata/registers/C_FirstKeys.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/Durations.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/SysIds.h"

static const TSetting<int> DaysToReport("RDB", "Maksymalna_zmiana_daty_raportu_brygady", 5);

const QStringList KindsOfWork{"Akord", "PP", "PZ", "PZS", "Dniówka", "Zewnętrzni - akord", "Zewnętrzni - dniówka"};

bool MayCorrectOldReports()
{
    return User->GetLevel("PoprawianieRaportowBrygadPoCzasie") > rlNone;
}

/// As the server's clock has it, to the minute.
static bool IsReportDayNear(const QDate &day)
{
    const QDateTime now = SqlWork->GetValue("SELECT NOW()").toDateTime();
    const QDateTime begin(day, QTime(0, 0));
    return begin > now.addDays(-DaysToReport()) && begin < now.addDays(DaysToReport());
}

QString CheckReportDay(const QDate &day)
{
    return MayCorrectOldReports() || IsReportDayNear(day)
               ? QString()
               : QString("Data nie zawiera się w przedziale +/- %1 dni").arg(DaysToReport());
}

static bool IsOnGeneralAccounts(int kindOfWork)
{
    return kindOfWork >= 1 && kindOfWork <= 3;
}

TSqlText ReportAccounts(int kindOfWork)
{
    return TSqlText("SELECT z.GUID, z.nr_zlecenia, z.opis, "
                    "LEFT(IFNULL(z.uwagi, ''), 250) AS uwagi, k.nazwa AS Kontrahent_Nazwa "
                    "FROM zlec z LEFT JOIN kontrah k ON k.GUID = z.kontrguid "
                    "WHERE z.Rodzaj <> 1 AND z.rodzaj_kosztu = 0 AND z.nieaktywne = 0 "
                    "AND IFNULL(z.data_zamkniecia, '2999-01-01') > NOW() AND z.nr_zlecenia <> '' AND z.case_GUID ") +
           (IsOnGeneralAccounts(kindOfWork) ? "= " : "<> ") + TSqlText::Value(GeneralWorkCase) +
           " ORDER BY z.nr_zlecenia";
}

TSqlText VisibleReports(const QString &alias)
{
    if (User->IsAdminModeActive())
        return "TRUE";
    return TSqlText(alias) +
           TSqlText(".uGrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ?)", User->GetUserGUID());
}

// The list

TShellAkordDRP::TShellAkordDRP()
{
    SetupShell(kmList, "A", "Wiersz");
    const auto hours = [](const char *name, const char *caption) {
        return Quantity(name, caption, 8).Format("#,##0.##").ZeroAs("").Sum();
    };
    FieldDefs() = {Col("NrEwidencyjny", "Nr ewid.", 9),
                   Col("Nazwisko", "Nazwisko", 16),
                   Col("Imiona", "Imiona", 13),
                   Col("data_wykonania", "Data wykon.", 11).Format("dd.mm.yyyy"),
                   Col("konto_zlecenia", "Konto zlecenia", 13),
                   Col("wydzial", "Wydział", 7),
                   Col("wydzial_zatrudnienie", "Wydział (zatrudnienie)", 11),
                   Col("brygada", "Brygada", 8),
                   Col("rodzaj", "Rodzaj", 11).OneOf(KindsOfWork),
                   hours("godz", "godz."),
                   hours("godz150", "godz. 150%"),
                   hours("godz200", "godz. 200%"),
                   hours("PP", "godz. PP"),
                   hours("PZ", "godz. PZ"),
                   hours("PZS", "godz. PZS"),
                   hours("GodzNocne", "Godz nocne"),
                   Col("typ", "Typ", 9).OneOf({"Normalne", "Korekta"}),
                   Col("zamkniety", "Zamknięty", 9).OneOf({"", "Zamknięty"}),
                   Col("grupa", "Grupa macierz.", 14),
                   Col("stanowisko", "Stanowisko", 16),
                   Col("rodzaj_pracownika", "Rodzaj pracownika", 20)
                       .OneOf({"Pracownik umysłowy", "Prac. fizyczny - dniówka", "Prac. fizyczny - akord"}),
                   Col("fExt1", "Inf. dod. 1", 14),
                   Col("fExt2", "Inf. dod. 2", 14),
                   Col("zawod", "Zawód", 16).Hidden()};
    const auto oneOf = [](const char *field, const char *label, const char *key, const char *shown,
                          const TSqlText &rows) {
        return Filter(field, label).LookUp(key, shown, rows).Flags({ffEqu, ffIN});
    };
    QStringList kinds;
    for (int kind = 0; kind < KindsOfWork.size(); ++kind)
        kinds += QString("SELECT %1 AS idn, '%2' AS opis").arg(kind).arg(KindsOfWork[kind]);
    DefineFilters(
        "cdsAkordDRP",
        {oneOf("A.GUID_division", "Pracował na wydziale", "GUID", "Symbol;Nazwa",
               "SELECT GUID, Symbol, Nazwa FROM erp_division_schema ORDER BY Nazwa"),
         oneOf("A.GUID_workgroup", "Brygada", "GUID", "Symbol;Nazwa",
               "SELECT GUID, Symbol, Nazwa FROM erp_workgroups ORDER BY Symbol"),
         oneOf("AP.GUID_pracownika", "Wybrany pracownik", "GUID", "Nazwisko;Imiona;NrEwidencyjny",
               "SELECT P.GUID, O.Nazwisko, O.Imiona, P.NrEwidencyjny FROM Pracownicy P JOIN osoby O ON O.GUID = P.GUID "
               "WHERE P.rodzaj_pracownika <> 0 AND O.rodzaj = 1 ORDER BY O.Nazwisko, O.Imiona"),
         PeriodFilter("A.data_wykonania", "Data wykonania").Flags({ffEqu, ffLess, ffBetween}, ffBetween),
         oneOf("A.rodzaj", "Rodzaj godzin pracy", "idn", "opis", TSqlText(kinds.join(" UNION ALL "))).Type(ftInteger),
         Filter("A.konto_zlecenia", "Konto zlecenia").Flags({ffEqu, ffLike, ffLikeBegin}),
         oneOf("P.rodzaj_pracownika", "Rodzaj pracownika", "idn", "opis",
               "SELECT 0 AS idn, 'Pracownik umysłowy' AS opis UNION ALL SELECT 1, 'Prac. fizyczny - dniówka' "
               "UNION ALL SELECT 2, 'Prac. fizyczny - akord'")
             .Type(ftInteger),
         oneOf("P.KategoriaPracownicza", "Zatrudniony na wydziale", "idn", "nazwa;symbol",
               "SELECT idn, nazwa, symbol FROM kategorie_pracownikow ORDER BY symbol")
             .Type(ftInteger),
         Filter("MONTH(A.data_wykonania)", "Wybrany miesiąc").Type(ftInteger).Flags({ffEqu, ffBetween}),
         oneOf("A.uGrpGUID", "Grupa macierzysta", "GUID", "Nazwisko",
               "SELECT GUID, Nazwisko FROM osoby WHERE rodzaj = 0 AND user_type = 1 ORDER BY Nazwisko")});
    RememberFilters();
}

/// Without a period of the user's own, the reports of the last days and those made ahead.
void TShellAkordDRP::ProposeFilterHook()
{
    TFilterCollection &filters = GetFilters()->Filters;
    TFilterItem &day = *filters.FindByName("data_wykonania");
    if (day.Active || filters.FindByName("MONTH(A.data_wykonania)")->Active)
        return;
    day.TakeState(PeriodFilter("A.data_wykonania", {}).On());
    day.ValueUp = DaysToReport();
}

/// The department in which somebody was employed on that day; the present one when nothing is known of the past.
static const char EmployedAt[] =
    "(SELECT D.Symbol FROM erp_division_schema D WHERE D.GUID = IFNULL((SELECT H.GUID_division FROM historia_pracy H "
    "WHERE H.GUIDPr = AP.GUID_pracownika AND H.OdDnia <= A.data_wykonania ORDER BY H.OdDnia DESC LIMIT 1), "
    "P.GUID_division))";

/// The workers stand as in the card, through which one goes from here. The first one's row has the report's key, so
/// that the report is found by it. Hours have eight places: a year's minutes are added up in them.
TSqlText TShellAkordDRP::GetDefaultSQL()
{
    return TSqlText("SELECT IF(ROW_NUMBER() OVER (PARTITION BY A.GUID ORDER BY AP.idn) = 1, "
                    "A.GUID, CONCAT(A.GUID, AP.GUID)) AS Wiersz, DS.Symbol AS wydzial, ") +
           EmployedAt +
           " AS wydzial_zatrudnienie, WG.Symbol AS brygada, S.stanowisko, P.NrEwidencyjny, O.Nazwisko, "
           "O.Imiona, A.data_wykonania, A.konto_zlecenia, A.idn, A.GUID, A.zamkniety, A.typ, "
           "A.rodzaj, AP.GUID_pracownika, A.GUID_division, A.GUID_workgroup, A.fExt1, A.fExt2, "
           "AP.godz * 1.0000 / 60 AS godz, AP.GodzNocne * 1.0000 / 60 AS GodzNocne, AP.godz150 * 1.0000 / 60 AS godz150, "
           "AP.godz200 * 1.0000 / 60 AS godz200, IF(A.rodzaj = 1, AP.godz, 0) * 1.0000 / 60 AS PP, "
           "IF(A.rodzaj = 2, AP.godz, 0) * 1.0000 / 60 AS PZ, IF(A.rodzaj = 3, AP.godz, 0) * 1.0000 / 60 AS PZS, "
           "P.rodzaj_pracownika, G.Nazwisko AS grupa, Z.stanowisko AS zawod "
           "FROM akord_drp_ng A LEFT JOIN akord_drp_po AP ON AP.GUID_ng = A.GUID "
           "LEFT JOIN osoby O ON O.GUID = AP.GUID_pracownika LEFT JOIN Pracownicy P ON P.GUID = AP.GUID_pracownika "
           "LEFT JOIN zawody Z ON Z.idn = P.ZawodWykonGUS LEFT JOIN stanowiska S ON S.GUID = P.stanowisko "
           "LEFT JOIN erp_workgroups WG ON WG.GUID = A.GUID_workgroup "
           "LEFT JOIN erp_division_schema DS ON DS.GUID = A.GUID_division "
           "LEFT JOIN osoby G ON G.GUID = A.uGrpGUID AND G.rodzaj = 0 AND G.user_type = 1 "
           "WHERE " +
           VisibleReports("A") + " ORDER BY A.data_wykonania DESC, A.idn DESC, AP.idn";
}

TSqlText TShellAkordDRP::GetFirstKeysSQL(const QString &order)
{
    return order.isEmpty() ? KeysInOrder(GetSQL(), "A", "data_wykonania DESC;idn DESC", {"data_wykonania", "idn"})
                           : TSqlText();
}

/// The rows of whole reports, by the keys of these rows or of the reports.
TSqlText TShellAkordDRP::GetSQLOfKeys(const QVariantList &keys)
{
    constexpr int ofReport = 38; // characters: those of a worker's row begin with it
    QVariantList reports;
    for (const QVariant &key : keys)
        if (const QString report = key.toString().left(ofReport); !reports.contains(report))
            reports += report;
    return AddSQLWhere(GetSQL(), {"A.GUID IN (?)", reports});
}

/// A new one has its place among the others, and so has whoever has been added to one.
void TShellAkordDRP::RecordsChanged(int place, const QVariantList &keys)
{
    if (place != siAkordDRP || !IsActive())
        return TClientDataSetBrowseShell::RecordsChanged(place, keys);
    const TDataSet &rows = *GetDataSet();
    QVariantList workers;
    QSet<QString> known;
    for (int row = 0; row < rows.CountSoFar(); ++row)
        if (const QVariant report = rows.ValueAt(row, rows["GUID"]); keys.contains(report)) {
            workers += rows.ValueAt(row, rows["Wiersz"]);
            known += report.toString();
        }
    if (known.size() < keys.size() ||
        workers.size() != SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM akord_drp_po WHERE GUID_ng IN (?)", keys}))
        return ReopenKeepPosition();
    GetDataSet()->RefreshRows(GetSQLOfKeys(keys), KeyFieldName, workers);
}

QVariantList TShellAkordDRP::OpenReports() const
{
    QVariantList reports;
    const TDataSet &rows = *GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (const QVariant report = rows.ValueAt(row, rows["GUID"]);
            rows.ValueAt(row, rows["zamkniety"]).toInt() == 0 && !reports.contains(report))
            reports += report;
    return reports;
}

// Who works

TShellWorkers::TShellWorkers(bool anybody)
{
    SetupShell(kmList, {}, "GUID");
    FieldDefs() = {Col("NrEwidencyjny", "Nr ewid.", 9), Col("Nazwisko", "Nazwisko", 20), Col("Imiona", "Imiona", 18),
                   Col("BrygadaStr", "Brygada", 10)};
    DefaultSQL = TSqlText("SELECT P.GUID, P.NrEwidencyjny, o.Nazwisko, o.Imiona, WG.Symbol AS BrygadaStr "
                          "FROM Pracownicy P JOIN osoby o ON o.GUID = P.GUID "
                          "LEFT JOIN erp_workgroups WG ON P.GUID_workgroup = WG.GUID "
                          "WHERE P.rodzaj_pracownika <> 0 AND o.rodzaj = 1 ") +
                 (anybody ? ""
                          : "AND o.deleted = 0 "
                            "AND (P.CzyObecniePracuje = 1 OR P.firma_wspolprac = 1 AND P.aktywny = 1) ") +
                 "ORDER BY P.NrEwidencyjny";
    Reopen();
}

int TShellWorkers::KeepTyped(const QString &typed)
{
    const QStringList words = typed.split(u' ', Qt::SkipEmptyParts);
    QVariantList meant[3]; // the better ones first
    ReadEachRow(*GetDataSet(), [&] {
        const QStringList names =
            (FieldByName("Nazwisko")->AsString() + u' ' + FieldByName("Imiona")->AsString()).split(u' ');
        const auto isNamed = [&](const auto &fits) { // surname and first name in any order
            return std::ranges::all_of(words, [&](const QString &word) {
                return std::ranges::any_of(names, [&](const QString &name) { return fits(name, word); });
            });
        };
        if (FieldByName("NrEwidencyjny")->AsString() == typed)
            meant[0] += KeyValue();
        else if (isNamed([](const QString &name, const QString &word) {
                     return name.compare(word, Qt::CaseInsensitive) == 0;
                 }))
            meant[1] += KeyValue();
        else if (isNamed([](const QString &name, const QString &word) {
                     return name.startsWith(word, Qt::CaseInsensitive);
                 }))
            meant[2] += KeyValue();
    });
    const auto best = std::ranges::find_if(meant, [](const QVariantList &workers) { return !workers.isEmpty(); });
    if (best == std::end(meant))
        return 0;
    DefaultSQL = AddSQLWhere(DefaultSQL, {"P.GUID IN (?)", *best});
    Reopen();
    return best->size();
}

// The workers of a report

/// Minutes, read and typed as hours.
static TColumnDef HoursOfMinutes(const char *name, const char *caption)
{
    return Quantity(name, caption, 9)
        .Format("TM") // for messages
        .OnGetText([](TField *field, QString &text, bool display) {
            const TDecimal hours = TDecimal(field->AsInteger()).DividedBy(60, 2);
            text = field->IsNull() ? QString() : FormatNumber(display ? "#,##0.##" : "0.##", hours);
        })
        .OnSetText([](TField *field, const QString &text) {
            const auto hours = ParseDurationText(text, "TH"); // papers say 1:30, too
            if (!hours)
                throw EDatabaseError("\"" + text + "\" to nie liczba godzin.");
            if (*hours < 0 || *hours > 24)
                throw EDatabaseError("Dzień ma od 0 do 24 godzin, a nie " + text.trimmed() + ".");
            field->SetValue(QVariant::fromValue((*hours * 60).Rounded(0)));
        });
}

TShellEAkordDRPPo::TShellEAkordDRPPo(TDBAppShellModify &report)
{
    SetupShell(kmList, "p", "GUID");
    RightName = BrigadeReportsRight;
    Permissions |= spDelete;
    DefaultSQL =
        "SELECT p.*, WG.Symbol AS BrygadaStr, CONCAT(os.Nazwisko, ' ', os.Imiona) AS nazwisko_imiona, "
        "Pr.NrEwidencyjny AS nr_ewid FROM akord_drp_po p LEFT JOIN osoby os ON os.GUID = p.GUID_pracownika "
        "LEFT JOIN Pracownicy Pr ON Pr.GUID = os.GUID LEFT JOIN erp_workgroups WG ON WG.GUID = Pr.GUID_workgroup";
    const auto choose = [this](const QString &typed) {
        if (!OnChooseWorker || !OnChooseWorker(typed))
            throw EAbort();
    };
    FieldDefs() = {Col("nr_ewid", "Nr ewid.", 10)
                       .OnSetText([choose](TField *, const QString &typed) { choose(typed.trimmed()); })
                       .Button([choose](TField *) { choose({}); }),
                   Col("nazwisko_imiona", "Nazwisko, imiona", 28).ReadOnly(),
                   Col("BrygadaStr", "Brygada", 10).ReadOnly(),
                   HoursOfMinutes("godz", "Godz."),
                   HoursOfMinutes("GodzNocne", "Godz. nocne"),
                   HoursOfMinutes("godz150", "Godz. 150%"),
                   HoursOfMinutes("godz200", "Godz. 200%"),
                   Unseen("GUID_pracownika").OnChange([this](TField *) { FollowWorker(); })};
    MasterLinkField = "GUID_ng";
    LinkToMasterInSQL = true;
    SetMasterShell(&report);
}

int TShellEAkordDRPPo::Minutes(const char *field) const
{
    const TDataSet &rows = *GetDataSet();
    int minutes = 0;
    for (int row = 0; row < rows.RecordCount(); ++row)
        minutes += rows.ValueAt(row, rows[field]).toInt();
    return minutes;
}

void TShellEAkordDRPPo::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("GUID;idnuser;godz;GodzNocne;godz150;godz200",
                                 QVariantList{NewGUIDString(), User->GetLogin(), 0, 0, 0, 0});
}

/// However he came into the row.
void TShellEAkordDRPPo::FollowWorker()
{
    const QVariantList names = SqlWork->GetRowValues(
        {"SELECT P.NrEwidencyjny, CONCAT(o.Nazwisko, ' ', o.Imiona), WG.Symbol "
         "FROM Pracownicy P JOIN osoby o ON o.GUID = P.GUID LEFT JOIN erp_workgroups WG ON WG.GUID = P.GUID_workgroup "
         "WHERE P.GUID = ?",
         FieldByName("GUID_pracownika")->Value()});
    GetDataSet()->SetFieldValues("nr_ewid;nazwisko_imiona;BrygadaStr",
                                 QVariantList{names.value(0), names.value(1), names.value(2)});
}

/// Rows without a worker are not kept, so none may hold hours.
void TShellEAkordDRPPo::BeforePostHook()
{
    if (FieldByName("GUID_pracownika")->AsString().isEmpty())
        for (const char *const hours : {"godz", "GodzNocne", "godz150", "godz200"})
            if (FieldByName(hours)->AsInteger() != 0)
                throw EDatabaseError("Wybierz pracownika, który przepracował te godziny.", *FieldByName("nr_ewid"));
    TDBAppShellModify::BeforePostHook();
}

bool TShellEAkordDRPPo::IsOwnRecord()
{
    return IsUsersOwn(FieldByName("idnuser")->AsString());
}

/// Whoever was not chosen did not work.
void TShellEAkordDRPPo::ApplyRecord()
{
    TDBAppShellModify::ApplyRecord();
    SqlWork->ExecSQL(
        {"DELETE FROM akord_drp_po WHERE GUID_pracownika = '' AND GUID_ng = ?", GetMasterShell()->KeyValue()});
}

// One report

TShellEAkordDRPNg::TShellEAkordDRPNg()
{
    SetupShell(kmRecord, "n", "GUID");
    PlaceId = siAkordDRP;
    RightName = BrigadeReportsRight;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    FieldDefs() = {Col("konto_zlecenia", "Zlecenie").OnChange([this](TField *) { FollowAccount(); }),
                   Col("rodzaj", "Rodzaj (typ pracy)"), Col("data_wykonania", "Data wykonania").Format("dd.mm.yyyy"),
                   OtherColumns()};
    DefaultSQL = "SELECT n.* FROM akord_drp_ng n WHERE " + VisibleReports("n");
}

void TShellEAkordDRPNg::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues(
        "uGrpGUID;idnuser;GUID_division;GUID_workgroup;data_wykonania;rodzaj;konto_zlecenia",
        QVariantList{PersonnelGetsUsersGroup() && !User->GetGroupGUID().isEmpty() ? User->GetGroupGUID() : "ALL",
                     User->GetLogin(), Start.DivisionGUID, Start.BrigadeGUID, Start.Day, Start.Kind, Start.Account});
}

bool TShellEAkordDRPNg::IsOwnRecord()
{
    return IsUsersOwn(FieldByName("idnuser")->AsString());
}

/// Hours are booked on the order that the account belongs to.
void TShellEAkordDRPNg::FollowAccount()
{
    FieldByName("podzlecGUID")
        ->SetValue(SqlWork->GetStringValue({"SELECT GUID "
                                            "FROM zlec "
                                            "WHERE nr_zlecenia = ? AND nr_zlecenia <> '' ORDER BY Rodzaj LIMIT 1",
                                            FieldByName("konto_zlecenia")->AsString()}));
}

/// A closed report is only read, and so is one of a day that its reader may no longer change.
void TShellEAkordDRPNg::BeforeOpenDetails()
{
    TDBAppShellModify::BeforeOpenDetails();
    if (!HasRecords())
        return;
    const bool isOld =
        OpenMode() != omNew && !MayCorrectOldReports() && !IsReportDayNear(FieldByName("data_wykonania")->AsDate());
    SetReadOnly(IsClosed() || isOld);
}

/// Older reports keep what they have.
bool TShellEAkordDRPNg::IsAccountOfKind() const
{
    const TField &kind = *FieldByName("rodzaj"), &order = *FieldByName("podzlecGUID");
    if (kind.Value() == kind.OldValue() && order.Value() == order.OldValue())
        return true;
    const bool isGeneral =
        SqlWork->GetIntegerValue({"SELECT case_GUID = ? FROM zlec WHERE GUID = ?", GeneralWorkCase, order.Value()});
    return isGeneral == IsOnGeneralAccounts(kind.AsInteger());
}

bool TShellEAkordDRPNg::CanApply()
{
    if (FieldByName("data_wykonania")->IsNull())
        throw EError("Należy wprowadzić datę wykonania!", "data_wykonania");
    if (!IsAccountOfKind())
        throw EError(
            QString("Na koncie %1 nie rozlicza się pracy rodzaju „%2”.")
                .arg(FieldByName("konto_zlecenia")->AsString(), KindsOfWork.value(FieldByName("rodzaj")->AsInteger())),
            "rodzaj");
    if (const QString tooFar = CheckReportDay(FieldByName("data_wykonania")->AsDate()); !tooFar.isEmpty())
        throw EError(tooFar, "data_wykonania");
    if (GetDataSet()->UpdateStatus() == usInserted && !Workers.HasRecords())
        throw EError("Wpisz pracowników, o których jest ten raport.", *Workers["nr_ewid"]);
    return TDBAppShellModify::CanApply() && AcceptsLongDays();
}

/// What somebody works on orders beyond that is overtime, in however many reports or rows it stands. So he has probably
/// been reported twice, or a figure is a slip.
bool TShellEAkordDRPNg::AcceptsLongDays()
{
    constexpr int normalDay = 8 * 60;
    QHash<QString, QList<int>> here;
    QSet<QString> changed; // he has agreed to the others when they were saved
    const TField &day = *FieldByName("data_wykonania"), &kind = *FieldByName("rodzaj");
    const bool isOther = day.Value() != day.OldValue() || kind.Value() != kind.OldValue();
    ReadEachRow(*Workers.GetDataSet(), [&] {
        const QString worker = Workers["GUID_pracownika"]->AsString();
        if (const int minutes = Workers["godz"]->AsInteger(); minutes > 0)
            here[worker] += minutes;
        if (isOther || Workers.GetDataSet()->UpdateStatus() != usUnmodified)
            changed += worker;
    });
    QStringList workers = here.keys();
    workers.removeIf([&](const QString &worker) { return !changed.contains(worker); });
    if (!Interactive || workers.isEmpty() || IsOnGeneralAccounts(kind.AsInteger()))
        return true;
    QStringList longDays;
    QVariant first;
    for (const auto rows = SqlWork->OpenQuery(
             {"SELECT o.GUID, CONCAT(o.Nazwisko, ' ', o.Imiona) AS kto, IFNULL(SUM(d.godz), 0) AS godz, "
              "GROUP_CONCAT(DISTINCT d.konto_zlecenia SEPARATOR ', ') AS konta "
              "FROM osoby o LEFT JOIN (SELECT p.GUID_pracownika, p.godz, n.konto_zlecenia "
              "FROM akord_drp_ng n JOIN akord_drp_po p ON p.GUID_ng = n.GUID WHERE n.data_wykonania = ? "
              "AND n.GUID <> ? AND n.rodzaj NOT BETWEEN 1 AND 3) d ON d.GUID_pracownika = o.GUID "
              "WHERE o.GUID IN (?) GROUP BY o.GUID ORDER BY 2",
              day.AsDate(), KeyValue(), QVariantList(workers.begin(), workers.end())});
         !rows->Eof(); rows->Next()) {
        const QList<int> own = here[(*rows)["GUID"]->AsString()];
        const int elsewhere = (*rows)["godz"]->AsInteger(), minutes = std::accumulate(own.begin(), own.end(), 0);
        if (minutes + elsewhere <= normalDay)
            continue;
        if (longDays.isEmpty())
            first = (*rows)["GUID"]->Value();
        longDays += (*rows)["kto"]->AsString() + ": " + FormatDurationText("TM", minutes) + " tutaj";
        if (own.size() > 1)
            longDays.last() += QString(" w %1 wierszach").arg(own.size());
        if (elsewhere > 0)
            longDays.last() += QString(" i %1 w innym raporcie (%2)")
                                   .arg(FormatDurationText("TM", elsewhere), (*rows)["konta"]->AsString());
    }
    if (longDays.isEmpty() || DBScreenApp->AskYesNo("Tego dnia te osoby mają ponad 8 godzin w zwykłej stawce:\n" +
                                                        longDays.join(u'\n') + "\n\nCzy mimo to zapisać?",
                                                    false))
        return true;
    Workers.GetDataSet()->Locate("GUID_pracownika", first);
    throw EAbort(*Workers["godz"]);
}

/// The order may have been closed meanwhile, which is held now. So may the month, or that of the day it had before.
void TShellEAkordDRPNg::ApplyRecord()
{
    const TField &order = *FieldByName("podzlecGUID");
    if (order.Value() != order.OldValue() && !order.AsString().isEmpty() &&
        SqlWork->GetConnection()
                ->Select(AddSQLWhere(ReportAccounts(FieldByName("rodzaj")->AsInteger()), {"z.GUID = ?", order.Value()}))
                ->RowCount() == 0)
        throw EError(QString("Zlecenie %1 w tym czasie zamknięto: nie można już rozliczyć na nie godzin.")
                         .arg(FieldByName("konto_zlecenia")->AsString()),
                     "konto_zlecenia");
    const TField &day = *FieldByName("data_wykonania");
    for (const QVariant &date : {day.OldValue(), day.Value()})
        if (date.toDate().isValid())
            SqlWork->ExecSQL({"CALL pr_drp_Check_Open(?, ?)", KeyValue(), date.toDate()});
    TDBAppShellModify::ApplyRecord();
    const auto tired = SqlWork->OpenQuery({"CALL pr_drp_Check_Hours(?)", KeyValue()});
    if (!tired->Eof()) {
        Workers.GetDataSet()->Locate("GUID_pracownika", (*tired)["GUID_pracownika"]->Value());
        throw EError((*tired)["refusal"]->AsString(), *Workers["godz"]);
    }
}
