#include "C_KartyZadaniowe.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/Formats.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/execution/C_KRz.h"

static void PrepareCodes(TClientDataSetBrowseShell &codes, const char *kind)
{
    codes.SetupShell(kmList, {}, "value");
    codes.DefaultSQL = {"CALL pr_k_zad_barcode(?, '', '', '')", QString("EDITOR.rejestr.select.Pick_Code.") + kind};
    codes.FieldDefs() = {Col("value", "Wartość", 14), Col("DisplayValue", "Opis", 26)};
    codes.Reopen();
}

/// Work centres have cards of their own, which only the readers in the hall know.
static bool IsKnownCard(const QString &code)
{
    return code.isEmpty() || !FindKRzGUID(code).isEmpty() ||
           SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM pr_k_zad_time_events "
                                     "WHERE K_ZAD_code = ? AND EndTime IS NOT NULL AND deleted = 0)",
                                     code}) != 0;
}

/// Whoever has not asked for the next worker's event types his number into that of the last one.
static void CheckIsNoWorker(const QString &code)
{
    const QString worker =
        IsKnownCard(code)
            ? QString()
            : SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', o.Nazwisko, o.Imiona) FROM Pracownicy p "
                                       "JOIN osoby o ON o.GUID = p.GUID WHERE p.NrEwidencyjny = ? LIMIT 1",
                                       code});
    if (!worker.isEmpty())
        throw EDatabaseError(QString("%1 to numer pracownika (%2), a nie kod karty.\n"
                                     "Aby dodać wpis następnego pracownika, naciśnij Esc i F2.")
                                 .arg(code, worker));
}

TShellKartyZadaniowe::TShellKartyZadaniowe()
{
    PrepareCodes(FStartCodes, "Start");
    PrepareCodes(FEndCodes, "End");
    // Who types an hour alone means the day that stands there, or the one on the screen; the end is the first such hour
    // after the beginning, so a night shift ends on the next day.
    const auto momentAt = [this](const TField &field, QTime hour) {
        const QDateTime begun = FieldByName("StartTime")->AsDateTime(), shown = field.AsDateTime();
        return &field == FieldByName("EndTime") && begun.isValid()
                   ? FirstFrom(begun, hour)
                   : QDateTime(shown.isValid() ? shown.date() : Day, hour);
    };
    const auto moment = [momentAt](const char *name, const char *caption) {
        return Col(name, caption, 17)
            .Format("dd.mm.yyyy hh:nn")
            .ImmediatePost()
            .OnSetText([momentAt](TField *field, const QString &text) {
                const auto time = ParseTime(text);
                if (!time && ParseDate(text)) // nobody begins to work with the day
                    throw EDatabaseError(QString("„%1” to nie jest godzina, na przykład 6:30.").arg(text.trimmed()));
                field->SetValue(time ? QVariant(momentAt(*field, *time)) : QVariant(text));
            });
    };
    SetupShell(kmList, "e", "idn");
    GetDataSet()->SetTempKeys(true, KeyFieldName);
    FieldDefs() = {
        Col("ModifiedManual", "Ręcznie", 10).OneOf({"", "tak"}).ReadOnly(),
        Col("K_ZAD_code", "Kod karty zadaniowej", 16).OnSetText([](TField *field, const QString &text) {
            CheckIsNoWorker(text.trimmed());
            field->SetValue(text.trimmed());
        }),
        Col("NrZlec", "Nr zlec", 13).ReadOnly(),
        moment("StartTime", "Początek"),
        moment("EndTime", "Koniec"),
        Col("czas", "Czas trwania", 9).Format("hh:nn").ReadOnly(),
        Quantity("duration_hour", "Ilość godzin", 9).Format("##0.00").ReadOnly().Sum(),
        Col("Pick_Code_Start", "Kod rozpoczęcia", 14).From(FStartCodes.GetDataSet(), "value", "value;DisplayValue"),
        Col("Pick_Code_End", "Kod końca", 14).From(FEndCodes.GetDataSet(), "value", "value;DisplayValue"),
        Col("NazwiskoImiona_nrewidencyjny", "Nazwisko Imiona", 34).ReadOnly().Hidden(),
        Col("NazwiskoImiona", "Nazwisko, imiona", 22).ReadOnly(),
        Col("nrewidencyjny", "Nr ewidencyjny", 9).ReadOnly(),
        Col("BrygadaStr", "Brygada", 9).ReadOnly(),
        Col("WydzialStr", "Wydział", 8).ReadOnly(),
        Col("Gniazdo", "Gniazdo", 20).ReadOnly()};
    // Whoever works in a bay belongs to its department; offices have task cards too.
    TFilterItem department =
        Filter("IFNULL((SELECT GUID_Wydzialu FROM v_pr_division WHERE GUID = p.GUID_division), p.GUID_division)",
               "Wydział")
            .Named("p.GUID_division")
            .LookUp("GUID", "Symbol;Nazwa",
                    "SELECT GUID, Symbol, Nazwa FROM erp_division_schema WHERE GUID NOT IN "
                    "(SELECT GUID FROM v_pr_division WHERE GUID <> GUID_Wydzialu) ORDER BY Symbol")
            .Flags({ffEqu, ffIN});
    DefineFilters("FCKartyZadaniowe",
                  {BeginningWithOwn(department),
                   Filter("p.GUID_workgroup", "Brygada")
                       .LookUp("GUID", "Symbol;Nazwa", "SELECT GUID, Symbol, Nazwa FROM erp_workgroups ORDER BY Symbol")
                       .Flags({ffEqu, ffIN})});
    GetDataSet()->SetIndexFieldNames("NazwiskoImiona;StartTime");
    Permissions = spEdit | spInsert;
}

void TShellKartyZadaniowe::SetEditable(bool editable)
{
    Permissions = editable ? spEdit | spInsert : TShellPermissions();
}

/// Each half of the condition has an index.
TSqlText TShellKartyZadaniowe::GetDefaultSQL()
{
    const QDate next = Day.addDays(1);
    return {
        "SELECT e.*, zl.nrwewn AS NrZlec, CONCAT_WS(' - ', g.Symbol, g.Nazwa) AS Gniazdo, "
        "CONCAT_WS(' ', o.Nazwisko, o.Imiona) AS NazwiskoImiona, CONCAT(CONCAT_WS(' ', o.Nazwisko, o.Imiona), "
        "' nr ewidenc. ', IFNULL(NULLIF(p.NrEwidencyjny, ''), 'Brak')) AS NazwiskoImiona_nrewidencyjny, "
        "WG.Symbol AS BrygadaStr, eds.Symbol AS WydzialStr "
        "FROM pr_k_zad_time_events e LEFT JOIN osoby o ON o.GUID = e.osobaguid "
        "LEFT JOIN Pracownicy p ON p.GUID = e.osobaguid LEFT JOIN erp_workgroups WG ON WG.GUID = p.GUID_workgroup "
        "LEFT JOIN erp_division_schema eds ON eds.GUID = p.GUID_division "
        "LEFT JOIN pr_krng kn ON kn.GUID = e.krngGUID AND e.krngGUID <> '' "
        "LEFT JOIN crm_commisions zl ON zl.GUID = kn.PodZlecGUID LEFT JOIN erp_area_nodes g ON g.GUID = kn.AreaGUID "
        "WHERE (e.StartTime >= ? AND e.StartTime < ? OR e.EndTime >= ? AND e.EndTime < ?) AND e.deleted = 0",
        Day, next, Day, next};
}

void TShellKartyZadaniowe::BeforePostHook()
{
    TClientDataSetBrowseShell::BeforePostHook();
    FieldByName("UserGUID")->SetValue(User->GetUserGUID());
    FieldByName("event_source")->SetValue("");
}

/// Nobody works on two cards at once, on one that isn't there, or from one morning to the next; whoever writes it so is
/// asked.
bool TShellKartyZadaniowe::CanApply()
{
    constexpr int longest = 16; // hours
    QStringList twice, tooLong, unknown;
    QVariant first;                  // that is asked about
    const char *typed = "StartTime"; // last
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        const TDataSet &row = *GetDataSet();
        const auto isOther = [&row](const char *name) { return row[name]->Value() != row[name]->OldValue(); };
        const bool isMoved = isOther("StartTime") || isOther("EndTime") || isOther("osobaguid");
        const QDateTime start = row["StartTime"]->AsDateTime(), end = row["EndTime"]->AsDateTime();
        if (row["deleted"]->AsInteger() != 0 || !(isMoved || isOther("K_ZAD_code")))
            return;
        if (const QString card = row["K_ZAD_code"]->AsString(); end.isValid() && !IsKnownCard(card)) {
            unknown += row["NazwiskoImiona"]->AsString() + ": " + card;
            if (first.isNull()) {
                first = KeyValue();
                typed = "K_ZAD_code";
            }
        }
        if (!isMoved)
            return;
        if (end.isValid() && start.secsTo(end) > longest * 3600)
            tooLong +=
                QString("%1: od %2 do %3")
                    .arg(row["NazwiskoImiona"]->AsString(), start.toString("dd.MM HH:mm"), end.toString("dd.MM HH:mm"));
        const QString others = SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(DATE_FORMAT(StartTime, '%H:%i'), ' - ', DATE_FORMAT(EndTime, '%H:%i'), "
             "IF(K_ZAD_code = '', '', CONCAT(' (karta ', K_ZAD_code, ')')) ORDER BY StartTime SEPARATOR ', ') "
             "FROM pr_k_zad_time_events "
             "WHERE osobaguid = ? AND deleted = 0 AND idn <> ? AND StartTime < ? AND EndTime > ?",
             row["osobaguid"]->Value(), row["idn"]->AsInteger(), row["EndTime"]->Value(), row["StartTime"]->Value()});
        if (!others.isEmpty())
            twice += row["NazwiskoImiona"]->AsString() + ": " + others;
        if (first.isNull() && !(twice + tooLong).isEmpty()) {
            first = KeyValue();
            typed = isOther("EndTime") ? "EndTime" : "StartTime";
        }
    });
    QStringList doubts;
    if (!unknown.isEmpty())
        doubts += "Nie ma karty o tym kodzie:\n" + unknown.join(u'\n');
    if (!tooLong.isEmpty())
        doubts += QString("Ta praca trwa ponad %1 godzin:\n").arg(longest) + tooLong.join(u'\n');
    if (!twice.isEmpty())
        doubts += "W tym czasie zapisano już inną pracę:\n" + twice.join(u'\n');
    if (!doubts.isEmpty() && !DBScreenApp->AskYesNo(doubts.join("\n\n") + "\n\nCzy mimo to zapisać?", false)) {
        LocateKey(first);
        throw EAbort(*FieldByName(typed));
    }
    return TClientDataSetBrowseShell::CanApply();
}

bool TShellKartyZadaniowe::Save()
{
    PostIfEditing();
    if (!ApplyChanges())
        return false;
    // Who adds an event goes on with it, also with that of a worker whom the filter hides.
    FAdded += ChangedKeys().Inserted;
    const QVariant key = KeyValue();
    const int place = GetDataSet()->RecNo();
    Reopen();
    if (!FAdded.isEmpty())
        GetDataSet()->AppendRows(AddSQLWhere(GetDefaultSQL(), {"e.idn IN (?)", FAdded}), KeyFieldName);
    if (!LocateKey(key) && HasRecords()) // it was deleted: its neighbour may be next
        GetDataSet()->SetRecNo(qMin(place, GetDataSet()->RecordCount()));
    return true;
}

void TShellKartyZadaniowe::AddEvent(const QString &workerGUID, const QString &card)
{
    DropEmptyEvents();
    Append();
    FieldByName("osobaguid")->SetValue(workerGUID);
    FieldByName("K_ZAD_code")->SetValue(card);
    FProposed += card;
    FieldByName("StartTime")->SetValue(QDateTime(Day, QTime(0, 0)));
    Post();
    Save();
}

void TShellKartyZadaniowe::DropEmptyEvents()
{
    if (!FAdded.isEmpty())
        SqlWork->ExecSQL({"UPDATE pr_k_zad_time_events SET deleted = 1 "
                          "WHERE idn IN (?) AND EndTime IS NULL AND TIME(StartTime) = 0 "
                          "AND K_ZAD_code IN (?) AND Pick_Code_Start = '' AND Pick_Code_End = ''",
                          FAdded, FProposed});
}

void TShellKartyZadaniowe::DeleteEvent()
{
    EditIfNeeded();
    FieldByName("deleted")->SetValue(1);
    Post();
    Save();
}
