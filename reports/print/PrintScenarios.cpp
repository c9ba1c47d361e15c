#include "PrintScenarios.h"

#include <QVariantList>

#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Host.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/reports/ReportPrinting.h"

const QString DocumentFamily = QStringLiteral("STZTMGZM");

namespace {

/// A condition that the logged-in user belongs to the group in a column.
TSqlText IsMember(const char *group)
{
    return TSqlText("EXISTS (SELECT 1 FROM grupy_osob WHERE osobaGUID = ? AND grupaGUID = ", User->GetUserGUID()) +
           TSqlText(group) + ")";
}

/// The printer at a network address, else the name this workstation knows for the logical printer; "brak" is none.
QString PrinterOf(const QString &netAddress, const QString &name)
{
    if (!netAddress.isEmpty()) {
        for (const TPrinter &printer : ListPrinters()) {
            if (printer.NetAddress.compare(netAddress, Qt::CaseInsensitive) == 0)
                return printer.Name;
        }
    }
    return name == "brak" ? QString() : name;
}

TPrintSection SectionOf(const TDataSet &row)
{
    const auto text = [&](const char *field) { return row.FieldByName(field)->AsString(); };
    const auto number = [&](const char *field) { return row.FieldByName(field)->AsInteger(); };
    return {.Lp = number("lp"),
            .File = text("file"),
            .FileName = text("FileName"),
            .LookForNewer = number("updateAlert") == 1,
            .IpsGuid = text("ips_guid"),
            .Printer = PrinterOf(text("NetAddress"), text("Printer_Name")),
            .Params = TPrintParams(text("Params")),
            .Copies = number("Copies"),
            .PrintWithPrev = number("PrintWithPrev") == 1,
            .Podajnik = number("Podajnik"),
            .Landscape = number("Orientation") == 1,
            .Sekcja = text("Sekcja"),
            .RodzajObj = number("RodzajObj"),
            .Opis = text("Opis"),
            .LocalPageEnum = number("LocalPageEnum") == 1,
            .ShowDialog = number("ShowDialog") == 1};
}

QList<TScenarioOffer> Offers(const TSqlText &condition)
{
    const auto rows = SqlWork->OpenClientDataSet(
        "SELECT sc.GUID, sc.nazwa FROM rep_obj_links ozl JOIN rep_scenariusze sc ON sc.GUID = ozl.scenarioGUID "
        "WHERE ozl.Not_used = 0 AND sc.Not_Used = 0 AND " +
        condition + " AND " + IsMember("ozl.ugrpGUID") + " AND " + IsMember("sc.ugrpGUID") + " ORDER BY ozl.priorytet");
    QList<TScenarioOffer> offers;
    for (; !rows->Eof(); rows->Next())
        offers += {rows->FieldByName("GUID")->AsString(), rows->FieldByName("nazwa")->AsString()};
    return offers;
}

/// What the user answers to a question of one type; the type's own empty value has no special meaning.
QVariant Ask(int type, const QString &caption, const QString &usual)
{
    QString text = usual;
    int number = 0;
    TDecimal amount;
    QDate date = QDate::currentDate();
    const auto answered = [](bool accepted, const auto &value) {
        if (!accepted)
            throw EAbort();
        return QVariant::fromValue(value);
    };
    switch (type) {
    case 0:
        return answered(DBScreenApp->InputQuery("Edycja parametru", caption, text), text);
    case 1:
        return answered(DBScreenApp->EditInteger(number, caption), number);
    case 2:
        return answered(DBScreenApp->EditFloat(amount, caption), amount);
    case 3:
    case 9:
        return answered(DBScreenApp->EditDate(caption, date), date);
    default:
        return usual;
    }
}

} // namespace

std::optional<TPrintScenario> ReadScenario(const QString &scenario, bool tell)
{
    const QString station = GetFirstMacAddress();
    const auto rows = SqlWork->OpenClientDataSet(
        TSqlText("SELECT r.*, sf.FileName, sf.updateAlert, "
                 "rs.MailSubject, rs.nazwa NazwaWydruku, sp.Printer_Name, pa.NetAddress "
                 "FROM rep_sekcje r JOIN rep_scenariusze rs ON rs.GUID = r.scenario "
                 "LEFT JOIN system_files sf ON sf.GUID = r.file AND sf.Type LIKE '%PRN%' "
                 "LEFT JOIN printer_alias pa ON pa.GUID = r.Printer_Alias "
                 "LEFT JOIN station_printers sp ON sp.Printer_Alias = pa.GUID AND sp.MacAddress = ? "
                 "WHERE rs.GUID = ? AND rs.MacAddress IN ('', ?) AND r.Not_Used = 0 AND ",
                 station, scenario, station) +
        IsMember("rs.ugrpGUID") + " ORDER BY r.lp");
    if (rows->IsEmpty()) {
        constexpr int silently = 2;
        if (tell &&
            SqlWork->GetIntegerValue({"SELECT CheckRodzaj FROM rep_scenariusze WHERE GUID = ?", scenario}) != silently)
            DBScreenApp->ShowHelpMessage(QString("Nie znaleziono scenariusza \"%1\"").arg(scenario),
                                         "HELP_PrintScenario");
        return std::nullopt;
    }
    TPrintScenario result{
        scenario, rows->FieldByName("NazwaWydruku")->AsString(), rows->FieldByName("MailSubject")->AsString(), {}};
    for (; !rows->Eof(); rows->Next())
        result.Sections += SectionOf(*rows);
    return result;
}

bool MayPrintScenario(const QString &scenario)
{
    return SqlWork->GetIntegerValue(
               TSqlText("SELECT COUNT(*) FROM rep_scenariusze rs WHERE rs.GUID = ? AND NOT ", scenario) +
               IsMember("rs.ugrpGUID")) == 0;
}

void OfferToRegisterTemplate(const QString &file)
{
    const QString reason = QStringLiteral("Wydruk został anulowany z powodu błędu w strukturze danych.\n");
    if (!User->IsAdminModeActive()) {
        DBScreenApp->ShowHelpMessage(reason + QStringLiteral("Prosimy skontaktować się z użytkownikiem z prawami "
                                                             "administratora w bazie lub kliknąc w POMOC"),
                                     "HELP_PrintCancel");
        return;
    }
    if (!DBScreenApp->AskYesNo(reason + QString("Niekompletna wersja tabeli system_files w bazie (%1).\n"
                                                "Czy mam uzupełnić bazę ?")
                                            .arg(file))) {
        DBScreenApp->ShowInfo("Anulowano próbę naprawy struktury danych, przy braku manualnej naprawy następnym razem "
                              "pojawi się identyczny komunikat.");
        return;
    }
    SqlWork->ExecSQL({"INSERT INTO system_files (GUID, FileName, Type) VALUES (?, ?, 'PRN') "
                      "ON DUPLICATE KEY UPDATE Type = 'PRN'",
                      file, file});
    DBScreenApp->ShowInfo("System został poprawiony.\nProszę powtórzyć operację dla tego wydruku.");
}

QList<TScenarioOffer> KindScenarios(const QString &family, int kind, int subKind)
{
    const auto offers = Offers({"ozl.typ = ? AND ozl.rodzaj = ? AND ozl.podrodzaj = ?", family, kind, subKind});
    return offers.isEmpty() && subKind > 0 ? KindScenarios(family, kind, 0) : offers;
}

QList<TScenarioOffer> GroupScenarios(const QString &group)
{
    return Offers({"ozl.typ = ? AND ozl.PresentGroup = ?", DocumentFamily, group});
}

QString GetScenarioPresentGroup(const QString &scenario)
{
    return SqlWork->GetStringValue(
        {"SELECT PresentGroup FROM rep_obj_links WHERE scenarioGUID = ? AND Not_used = 0 LIMIT 1", scenario}, scenario);
}

TSectionSQL ReadSectionSQL(const QString &ipsGuid)
{
    const QVariantList row =
        ipsGuid.isEmpty()
            ? QVariantList()
            : SqlWork->GetRowValues({"SELECT init_sql, data_sql, final_sql FROM ips_ng WHERE guid = ?", ipsGuid});
    return {row.value(0).toString(), row.value(1).toString(), row.value(2).toString()};
}

QHash<QString, QVariant> AskSectionParams(const QString &ipsGuid, const TDataSet *list)
{
    enum TSource { FromStatement = 1, FromList = 5 };
    QHash<QString, QVariant> answers;
    if (ipsGuid.isEmpty())
        return answers;
    const auto rows =
        SqlWork->OpenClientDataSet({"SELECT * FROM ips_params WHERE guid_ng = ? ORDER BY lp, idn", ipsGuid});
    for (; !rows->Eof(); rows->Next()) {
        const QString source = rows->FieldByName("get_sql")->AsString();
        const int from = rows->FieldByName("rodzaj")->AsInteger();
        QVariant &answer = answers[rows->FieldByName("parametr")->AsString()];
        if (from == FromStatement)
            answer = SqlWork->GetValue(TSqlText(source));
        else if (from == FromList)
            answer = list ? list->FieldByName(source)->Value() : QVariant();
        else
            answer = Ask(rows->FieldByName("ftyp")->AsInteger(), rows->FieldByName("nazwa")->AsString(), source);
    }
    return answers;
}

void SetPrintCheckedGUID(const QStringList &keys)
{
    SqlWork->ExecSQL("DROP TEMPORARY TABLE IF EXISTS tmp_Prn_Chk_GUID");
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE tmp_Prn_Chk_GUID (idn INT AUTO_INCREMENT PRIMARY KEY, GUID VARCHAR(50))");
    QList<QVariantList> rows;
    for (const QString &key : keys)
        rows += QVariantList{key};
    if (!rows.isEmpty())
        SqlWork->ExecSQL(BuildInsertSQL("tmp_Prn_Chk_GUID", {"GUID"}, rows));
}
