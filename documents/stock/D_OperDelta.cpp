#include "D_OperDelta.h"

#include "documents/values/C_RowChanges.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"

static const TSetting<bool> RemovesUncorrectedPositions("OPNGINFOPATH", "Mozliwosc_usuwania_pozycji_niekorygowanych",
                                                        false);
static const TSetting<bool> AsksForPurchasePrices("OPNGINFOPATH", "Pytac_o_przeliczanie_cen_zakupu", true);

static std::unique_ptr<TClientDataSet> ReadShortages(const QString &what)
{
    return SqlWork->OpenClientDataSet(
        {"CALL oper_Delta_Tools(?, '', '', '', '', '', '')", "OP.delta.Check.SELECT." + what});
}

static bool ApplyShortageReactions(TDataSet &operations, TClientDataSet &positions)
{
    bool corrected = false;
    ReadEachRow(operations, [&] {
        const int reaction = operations["reakcja"]->AsInteger();
        if (reaction == srByHand || !positions.Locate("GUID", operations["GUID"]->Value(), loCaseInsensitive))
            return;
        corrected = true;
        if (reaction == srRevert)
            return positions.RevertRecord();
        const TDecimal left = operations["jest_ilosc"]->AsDecimal() + operations["zostaje"]->AsDecimal();
        positions.Edit();
        positions["ilosc"]->SetValue(QVariant::fromValue(std::max(left, TDecimal())));
        positions.Post();
    });
    return corrected;
}

bool AcceptShortages(TClientDataSet &positions)
{
    const auto missing = ReadShortages("Braki");
    if (missing->IsEmpty())
        return true;
    const bool mayAccept = (*missing)["Blokuj"]->AsInteger() == 0;
    const auto operations = ReadShortages("Operacje"), goods = ReadShortages("Towary");
    const bool byReservations = (*missing)["rezerwacje"]->AsInteger() != 0;
    const bool agreed =
        byReservations ? ShowNotebookDialog(*goods) : ShowShortageDialog(*operations, *goods, mayAccept);
    if (!agreed) { // he goes on where the first one stands
        positions.Locate("GUID", (*operations)["GUID"]->Value(), loCaseInsensitive);
        QVariantList toMend;
        ReadEachRow(*operations, [&] { toMend += (*operations)["GUID"]->Value(); });
        positions.setProperty(PositionsToMend, toMend);
    }
    // The other dialog has said so.
    if (agreed && !mayAccept && !ApplyShortageReactions(*operations, positions) && byReservations)
        DBScreenApp->ShowWarning("Stwierdzono niedobory\nDokument nie może być zapisany");
    return agreed && mayAccept;
}

void RemoveEmptyPositions(const TDataSet &header, TClientDataSet &positions)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    if (kind.Kind == dkInwentaryzacja)
        return;
    const auto isZero = [&](const char *name) { return AmountOrZero(positions, name).IsZero(); };
    std::optional<bool> uncorrectedGo;
    const auto goes = [&] {
        // On an invoice for delivery notes stand those of others.
        if (!isZero("ilosc") ||
            (header["FVRUdoWZ"]->AsInteger() != 0 && positions["idnoper"]->Value() != header["GUID"]->Value()))
            return false;
        if (!IsCorrectionDocument(header))
            return isZero("Iloscdo");
        if (!isZero("wartnet") || !isZero("wartbrt"))
            return false;
        if (!isZero("LocalDeleted"))
            return true;
        if (!uncorrectedGo)
            uncorrectedGo = RemovesUncorrectedPositions() &&
                            DBScreenApp->AskYesNo("Czy chesz usunąć pozycje niekorygowane (dotyczy pól wpływających "
                                                  "na wartość brutto, netto)?",
                                                  false);
        return *uncorrectedGo;
    };
    ForEachRow(positions, [&] {
        if (goes())
            positions.Delete();
    });
}

bool AsksForPurchasePricesOf(int kind)
{
    return DocKinds(kind).IsOneOf({dkFakturaZakupu, dkPZ, dkImport, dkNabycieUE}) && SeesCosts() &&
           AsksForPurchasePrices();
}

void AskPurchasePriceUpdate(const TDataSet &header)
{
    if (AsksForPurchasePricesOf(header["rodzaj"]->AsInteger()) &&
        DBScreenApp->AskYesNo("Czy chcesz przeliczać ceny zakupu?"))
        WriteCenaZakupuIfZakup(header["GUID"]->AsString());
}
