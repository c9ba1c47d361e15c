#include "C_DocumentStatus.h"

#include "C_EditGuards.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/DBGuiSupport.h"

namespace {

constexpr int StatusChangedAction = 130, RealisedStatus = 2;

std::optional<int> ChooseStatus(const QString &caption, const TSqlText &condition, int current)
{
    TClientDataSetBrowseShell list;
    list.SetupShell(kmList, "S", "Wartosc");
    list.SetReadOnly(true);
    list.DefaultSQL =
        "SELECT S.DisplayValue AS Opis, CAST(S.`Value` AS SIGNED) AS Wartosc FROM slowniki_pierwotne S WHERE " +
        condition + " ORDER BY IF(S.lp = '', S.`Value`, S.lp)";
    list.FieldDefs() = {Col("Opis", "Opis", 50), Col("Wartosc", "ID", 7)};
    list.Reopen();
    QVariant key = current;
    if (!list.HasRecords() || !DBGuiSupport::ChooseKeyInShell(&list, key, caption))
        return {};
    return key.toInt();
}

int StoredStatus(const QString &table, const char *column, const QString &guid)
{
    return SqlWork->GetIntegerValue(
        "SELECT " + TSqlText::Name(column) + " FROM " + TSqlText::Name(table) + TSqlText(" WHERE GUID = ?", guid), -1);
}

QString HowMany(const QVariantList &documents)
{
    return documents.size() > 1 ? QString(" (pozycji: %1)").arg(documents.size()) : QString();
}

/// The status is only a mark, which its name does not tell. Those that still count are named: an older tick may be
/// meant, and not the row at which somebody looks.
bool ConfirmMark(const QString &warning, const TSqlText &stillCounting)
{
    QStringList names;
    for (const auto row = SqlWork->OpenQuery(stillCounting); !row->Eof(); row->Next())
        names += (*row)["nazwa"]->AsString();
    return names.isEmpty() ||
           DBScreenApp->AskYesNo(warning + "\nCzy mimo to zmienić status?\n\n" +
                                     NamesInLines(names.size(), [&](qsizetype i) { return names[i]; }),
                                 false);
}

bool ConfirmCancelledStatus(const QVariantList &documents)
{
    return ConfirmMark(
        "Sam status nie cofa ruchu towarów ani kwot dokumentu. Aby je cofnąć, wyzeruj najpierw jego pozycje, a od "
        "faktury do WZ/PZ odłącz dokumenty magazynowe (F8).",
        {"SELECT CONCAT_WS(' – ', IF(nrdokfin = '', nrdokmag, nrdokfin), NULLIF(kontrnazwa, '')) AS nazwa FROM opng N "
         "WHERE GUID IN (?) "
         "AND (brutto <> 0 OR EXISTS (SELECT 1 FROM oppo P WHERE P.idnoper = N.GUID AND P.ilosc <> 0))",
         documents});
}

/// What is open of orders stays ordered and reserved.
bool ConfirmClosedOrder(const QVariantList &orders)
{
    return ConfirmMark(
        "Sam status nie zwalnia towaru, który to zamówienie jeszcze zamawia lub rezerwuje. Aby go zwolnić, zmniejsz "
        "ilości pozycji do zrealizowanych albo usuń zamówienie.",
        {"SELECT CONCAT_WS(' – ', nrzamw, NULLIF(kontrnazwa, '')) AS nazwa FROM zmng WHERE GUID IN "
         "(SELECT idnNG FROM v_zmpo_stan WHERE idnNG IN (?) AND zamowiono + zamowiono_OO <> 0)",
         orders});
}

} // namespace

bool ConfirmWorkInVain(const QVariantList &orders)
{
    const QString made =
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT P.towrsymb, ' na ', N.nrzamw SEPARATOR ', ') "
                                 "FROM zmpo Z JOIN v_planprodpo_zam V ON V.zmpoGUID = Z.GUID AND V.ilosc > V.wydano "
                                 "JOIN planprodpo P ON P.GUID = V.planpoGUID "
                                 "JOIN zmpo M ON M.GUID = V.GuidZleceniaPo JOIN zmng N ON N.GUID = M.idnNG "
                                 "WHERE Z.idnNG IN (?)",
                                 orders});
    return made.isEmpty() ||
           DBScreenApp->AskYesNo(
               "Produkcja robi już coś dla tego zamówienia: " + made + ".\nCzy mimo to z niego zrezygnować?", false);
}

bool MayChangeAll(const QVariantList &documents, const QString &table)
{
    return std::ranges::all_of(
        documents, [&](const QVariant &document) { return MayChangeDocument(document.toString(), table, true); });
}

bool SetDocumentStatus(const QString &guid, int status, const QString &table)
{
    if (!MayChangeDocument(guid, table))
        return false;
    TSaveScope save(*SqlWork->GetConnection()); // plans follow the orders that make their products
    const bool changed =
        SqlWork->ExecSQL({"CALL kelt_set_status('SET', ?, ?, ?, '', '', '')", table, guid, status}) > 0;
    save.Commit();
    return changed;
}

QVariantList ChooseDocumentStatus(const QVariantList &documents, int kind, const QString &table)
{
    if (!MayChangeAll(documents, table))
        return {};
    QList<int> current;
    for (const QVariant &document : documents)
        current += StoredStatus(table, "status", document.toString());
    if (table == u"opng" && current.contains(ClosedDocumentStatus) && !User->HasRight("opng|EditPoCzasie")) {
        DBScreenApp->ShowWarning(
            "Ten dokument jest zamknięty. Otworzyć go może ponownie tylko osoba z prawem \"Edycja w "
            "okresie zamkniętym\".");
        return {};
    }
    const char *const statuses = table != "zmng"                 ? "OperStatus"
                                 : kind == dkZlecenieProdukcyjne ? "ZmZPStatus"
                                                                 : "zamwstatus";
    const auto chosen =
        ChooseStatus("Lista statusów" + HowMany(documents), {"S.Slownik_GUID = ?", statuses}, current.value(0));
    QVariantList others;
    for (qsizetype i = 0; chosen && i < documents.size(); ++i)
        if (current[i] != *chosen)
            others += documents[i];
    if (others.isEmpty() ||
        (table == u"opng" && *chosen == CancelledDocumentStatus && !ConfirmCancelledStatus(others)) ||
        (table == u"zmng" && (*chosen == RealisedStatus || *chosen == CancelledDocumentStatus) &&
         !ConfirmClosedOrder(others)) ||
        (table == u"zmng" && *chosen == CancelledDocumentStatus && !ConfirmWorkInVain(others)))
        return {};
    TSaveScope save(*SqlWork->GetConnection());
    others.removeIf([&](const QVariant &document) { return !SetDocumentStatus(document.toString(), *chosen, table); });
    save.Commit();
    return others;
}

bool ChangeCirculationStatus(const QVariantList &documents, int placeId, bool isOrder, int status)
{
    const QString table = isOrder ? "zmng" : "opng";
    if (!MayChangeAll(documents, table))
        return false;
    TSqlText offered = "S.Slownik_GUID = 'STATUSY_OBIEGU'";
    if (isOrder) {
        const int level = User->GetLevel("ZM_Zamowienia_zmiana_statusu_obiegu");
        if (level == rlNone) {
            DBScreenApp->ShowWarning("Brak uprawnień do zmiany statusu obiegu w zamówieniach!");
            return false;
        }
        offered += TSqlText(" AND S.poziom_upr <= ?", level);
    }
    if (status < 0)
        status = ChooseStatus("Zmiana statusu obiegu" + HowMany(documents), offered,
                              StoredStatus(table, "status_obieg", documents.value(0).toString()))
                     .value_or(-1);
    if (status < 0)
        return false;
    const QString name = SqlWork->GetStringValue(
        {"SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = 'STATUSY_OBIEGU' AND `Value` = ?",
         QString::number(status)});
    bool changed = false;
    TSaveScope save(*SqlWork->GetConnection());
    for (const QVariant &document : documents) {
        if (SqlWork->ExecSQL("UPDATE " + TSqlText::Name(table) +
                             TSqlText(" SET status_obieg = ? WHERE GUID = ?", status, document)) == 0)
            continue;
        changed = true;
        if (EventLog)
            EventLog->WriteText(placeId, StatusChangedAction, QString("Zmiana statusu obiegu na: \"%1\"").arg(name),
                                table, document.toString());
    }
    save.Commit();
    return changed;
}
