#include "D_OperDelta.h"

#include "documents/guards/C_SeenPrices.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "platform/data/TClientDataSet.h"

static const TSetting<bool> RemovesUncorrectedPositions("OPNGINFOPATH", "Mozliwosc_usuwania_pozycji_niekorygowanych",
                                                        false);
static const TSetting<bool> AsksForPurchasePrices("OPNGINFOPATH", "Pytac_o_przeliczanie_cen_zakupu", true);

static std::unique_ptr<TClientDataSet> ReadShortages(const QString &what)
{
    return SqlWork->OpenClientDataSet(
        {"CALL oper_Delta_Tools(?, '', '', '', '', '', '')", "OP.delta.Check.SELECT." + what});
}

bool TDOperDelta::AcceptShortages()
{
    const auto missing = ReadShortages("Braki");
    if (missing->IsEmpty())
        return true;
    const bool mayAccept = (*missing)["Blokuj"]->AsInteger() == 0;
    const auto operations = ReadShortages("Operacje"), goods = ReadShortages("Towary");
    const bool byReservations = (*missing)["rezerwacje"]->AsInteger() != 0;
    const bool agreed =
        byReservations ? ShowNotebookDialog(*goods) : ShowShortageDialog(*operations, *goods, mayAccept);
    if (agreed && !mayAccept && !ApplyShortageReactions(*operations) && byReservations) // the other has said so
        DBScreenApp->ShowWarning("Stwierdzono niedobory\nDokument nie może być zapisany");
    return agreed && mayAccept;
}

bool TDOperDelta::ApplyShortageReactions(TDataSet &operations)
{
    bool corrected = false;
    for (operations.First(); !operations.Eof(); operations.Next()) {
        const int reaction = operations["reakcja"]->AsInteger();
        if (reaction == srByHand || !FPositions.Locate("GUID", operations["GUID"]->Value(), loCaseInsensitive))
            continue;
        corrected = true;
        if (reaction == srRevert) {
            FPositions.RevertRecord();
            continue;
        }
        const TDecimal left = operations["jest_ilosc"]->AsDecimal() + operations["zostaje"]->AsDecimal();
        FPositions.Edit();
        FPositions["ilosc"]->SetValue(QVariant::fromValue(std::max(left, TDecimal())));
        FPositions.Post();
    }
    return corrected;
}

void RemoveEmptyPositions(const TDataSet &header, TClientDataSet &positions)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    if (kind.Kind == dkInwentaryzacja)
        return;
    positions.CheckBrowseMode();
    const auto isZero = [&](int row, const char *name) {
        const TField *const field = positions.FindField(name);
        bool zero = true;
        positions.ReadRow(row, [&] { zero = !field || field->AsDecimal().IsZero(); });
        return zero;
    };
    std::optional<bool> uncorrectedGo;
    const auto goes = [&](int row) {
        // On an invoice for delivery notes stand those of others.
        if (!isZero(row, "ilosc") || (header["FVRUdoWZ"]->AsInteger() != 0 &&
                                      positions.ValueAt(row, positions["idnoper"]) != header["GUID"]->Value()))
            return false;
        if (!IsCorrectionDocument(header))
            return isZero(row, "Iloscdo");
        if (!isZero(row, "wartnet") || !isZero(row, "wartbrt"))
            return false;
        if (!isZero(row, "LocalDeleted"))
            return true;
        if (!uncorrectedGo)
            uncorrectedGo = RemovesUncorrectedPositions() &&
                            DBScreenApp->AskYesNo("Czy chesz usunąć pozycje niekorygowane (dotyczy pól wpływających "
                                                  "na wartość brutto, netto)?",
                                                  false);
        return *uncorrectedGo;
    };
    for (int row = positions.RecordCount() - 1; row >= 0; --row)
        if (goes(row)) {
            positions.SetRecNo(row + 1);
            positions.Delete();
        }
}

bool AsksForPurchasePricesOf(int kind)
{
    return DocKinds(kind).IsOneOf({dkFakturaZakupu, dkPZ, 62, 81}) && SeesCosts() && AsksForPurchasePrices();
}

void AskPurchasePriceUpdate(const TDataSet &header)
{
    if (AsksForPurchasePricesOf(header["rodzaj"]->AsInteger()) &&
        DBScreenApp->AskYesNo("Czy chcesz przeliczać ceny zakupu?"))
        WriteCenaZakupuIfZakup(header["GUID"]->AsString());
}
