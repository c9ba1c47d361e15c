#include "C_EditGuards.h"

#include "documents/engine/C_KindRules.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EError.h"
#include "shell/start/TDVerolan.h"

namespace {

const TSetting<bool> ClosesAttachedWZPZ(TOPNGInfo::Path, "ZakazEdycjiWZPZPodczepionych", true);
const TSetting<bool> BookedMayBeEdited("", "MozliwoscEdycjiDokZadekretowanego", false);
const TSetting<bool> NeverAsksIfTemporary(TOPNGInfo::Path, "Nie_pytaj_o_tymczasowosc", false);

constexpr int PackingStatus = 16, UndatedMailDirection = 4;

bool StatusAllowsEditing(const TDataSet &header, const TDocKindRec &kind)
{
    const int status = header["status"]->AsInteger();
    const bool production = kind.Kind == dkZlecenieProdukcyjne;
    if (!production && status == PackingStatus && User->HasRight("Kelt_opng_edycja_status_pakowanie"))
        return true;
    const char *const statuses = production ? "ZmZPStatus" : kind.Group == dgOrders ? "zamwstatus" : "OperStatus";
    return DSlowniki->IsStatusEditable(statuses, status);
}

TRecordAccess AccessToBooked()
{
    if (!DBScreenApp->AskYesNo("Dokument ten został już zadekretowany i nie powinien być modyfikowany!\n"
                               "Czy na pewno chcesz kontynuować ?"))
        return raRefused;
    return BookedMayBeEdited() && User->HasRight("Mozliwosc_edycji_po_zadekr") ? raFull : raReadOnly;
}

} // namespace

/// The answer for a document that is dated in a closed period. Orders are never closed.
static TEditAnswer ClosedPeriodOf(const TDataSet &header)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    if (kind.Group == dgOrders || !header.FindField("datawplywu") ||
        (kind.Kind == dkZakupKancelarii && IntegerOrZero(header, "kancelaria_kierunek") == UndatedMailDirection))
        return {};
    // The period may have been closed since this program read its settings, and another date takes nothing out of it.
    const bool corrects = IsCorrectionDocument(header) || kind.SettlementKind == seReceivableCorrection;
    const auto closedBy = [&](bool stored) {
        TSqlText call("_Closed_By(until, ?, ?", int(kind.Group), int(corrects));
        for (const char *const name : {"datawystaw", "datasprzed", "datawplywu", "data_vat"}) {
            const TField *const day = header.FindField(name);
            call += TSqlText(", ?", !day ? QVariant() : stored ? day->OldValue() : day->Value());
        }
        return call + ")";
    };
    const QVariantList closed = SqlWork->GetRowValues(
        TSqlText(
            "SELECT _Closed_Text(until, ?, day, FALSE), _Closed_Text(until, ?, day, TRUE) FROM (SELECT until, IFNULL(",
            int(kind.Group), int(kind.Group)) +
        closedBy(false) + ", " + closedBy(true) +
        TSqlText(") AS day FROM (SELECT _Closed_Until(?) AS until) c) d", int(kind.Group)));
    if (closed.value(0).isNull())
        return {};
    if (User->HasRight("opng|EditPoCzasie"))
        return {.Warning = closed[1].toString()};
    return {.Refusal = closed[0].toString()};
}

bool IsWZPZAttached(const TDataSet &header)
{
    return KindGroup(header["rodzaj"]->AsInteger()) == dgWarehouse &&
           SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM oppo WHERE idnoper = ? "
                                     "AND idnWZ NOT IN ('', 'PROBY_REKLAMA', 'niefakturowana')) AS Is_WZPZ_Attach",
                                     header["GUID"]->AsString()}) != 0;
}

TEditAnswer MayBeEdited(const TDataSet &header)
{
    if (IntegerOrZero(header, "deleted") != 0)
        return {.Refusal = "Ten dokument leży w koszu: można go tylko oglądać."};
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    TEditAnswer answer = ClosedPeriodOf(header);
    if (!answer.Refusal.isEmpty()) {
        answer.Refusal += "\nMożesz wyłącznie przeglądać wprowadzone wcześniej dane";
        return answer;
    }
    if (ClosesAttachedWZPZ() && IsWZPZAttached(header))
        answer.Refusal =
            "UWAGA!\nNie można edytować dokumentów (WZ/PZ) których pozycje są już podczepione do dokumentu "
            "finansowego!";
    else if (!StatusAllowsEditing(header, kind))
        answer.Refusal = "UWAGA\nTen dokument ma już status uniemożliwiający edycję";
    else if (kind.Retail && IntegerOrZero(header, "paragon_printed") != 0)
        answer.Refusal = "UWAGA\nDokument ten został już zafiskalizowany i nie podlega edycji!";
    return answer;
}

TRecordAccess AccessToDocument(const TDataSet &header, bool *warned)
{
    const auto [refusal, warning] = MayBeEdited(header);
    if (warned)
        *warned = !warning.isEmpty();
    DBScreenApp->ShowMessage(warning);
    DBScreenApp->ShowMessage(refusal);
    if (!refusal.isEmpty())
        return raReadOnly;
    return IntegerOrZero(header, "zaksiegowana") != 0 ? AccessToBooked() : raFull;
}

bool CheckKindRight(int kind, TRightOperation operation)
{
    const auto right = DVerolan->DocumentKindLevel(kind);
    return CheckOperation(operation, right.Level, right.Place);
}

bool MayChangeDocument(const QString &guid, const QString &table, bool tell)
{
    const QVariantList header = SqlWork->GetRowValues("SELECT rodzaj, idnuser FROM " + TSqlText::Name(table) +
                                                      TSqlText(" WHERE GUID = ?", guid));
    if (header.isEmpty())
        return false;
    const auto right = DVerolan->DocumentKindLevel(header[0].toInt());
    const bool may = right.Level >= rlEdit || (right.Level == rlEditOwn && IsUsersOwn(header[1].toString()));
    if (!may && tell)
        ShowPermissionMessage(rlEdit, right.Place);
    return may;
}

TRecordAccess AccessByRights(int kind, TRightOperation operation, const std::function<bool()> &isOwn)
{
    const auto right = DVerolan->DocumentKindLevel(kind);
    return CheckRecordOperation(operation, right.Level, right.Place, isOwn);
}

bool CheckBoundaryDate(const TDataSet &header, bool &warned)
{
    const auto [refusal, warning] = ClosedPeriodOf(header);
    DBScreenApp->ShowMessage(refusal);
    if (!warning.isEmpty() && !std::exchange(warned, true))
        DBScreenApp->ShowMessage(warning);
    return refusal.isEmpty();
}

QString TransferRefusal(int source, int target)
{
    return source != target ? QString()
                            : "Przy wystawianiu dokumentu przesunięcia międzymagazynowego \"MM\",\n"
                              "magazyn źródłowy musi być różny od docelowego.\nOperacja zostanie zignorowana!";
}

void CheckWarehouseRights(int source, int target)
{
    if (source != 0 && !DSlowniki->ShlMagazyny.IsAllowed(source, TShlMagazyny::Issue))
        throw EError("Nie posiadasz uprawnień do wydawania towarów z tego magazynu.");
    if (target != 0 && !DSlowniki->ShlMagazyny.IsAllowed(target, TShlMagazyny::Receipt))
        throw EError("Nie posiadasz uprawnień do przyjmowania towarów na ten magazyn.");
}

void CheckNewWarehouse(const TDataSet &header, bool issuing, int warehouse)
{
    CheckWarehouseRights(issuing ? warehouse : 0, issuing ? 0 : warehouse);
    if (header["rodzaj"]->AsInteger() == dkMM &&
        !SqlWork->GetIntegerValue({"SELECT COUNT(*) = 2 AND MIN(pozabilans) = MAX(pozabilans) "
                                   "FROM Magazyny "
                                   "WHERE IdnMagazynu IN (?, ?)",
                                   header[issuing ? "domagazynu" : "zmagazynu"]->Value(), warehouse}))
        throw EError("Towar można przesunąć tylko do innego magazynu tej samej klasy.");
}

bool ConfirmNewDocument(int kind, int sourceWarehouse, int targetWarehouse, int &temporary)
{
    CheckWarehouseRights(sourceWarehouse, targetWarehouse);
    const QString refusal = kind == dkMM ? TransferRefusal(sourceWarehouse, targetWarehouse) : QString();
    DBScreenApp->ShowMessage(refusal);
    if (DocKinds(kind).Buys() && temporary == 0 && !NeverAsksIfTemporary())
        temporary = DBScreenApp->AskYesNo(
            "Kreujesz dokument przyjęcia na magazyn!\nCzy dokument ten ma być tymczasowy ?", false);
    return refusal.isEmpty();
}
