#include "C_PositionRules.h"

#include "C_RowChanges.h"
#include "documents/engine/C_KindRules.h"
#include "documents/vat/C_VatTable.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Values.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"

static const TSetting<bool> KindsForceVat(TOPNGInfo::Path, "ZmienianaIdnVatNaZeroDlaFvWalutowych", true);

static bool GoesAbroad(int kind, int becomesKind)
{
    return IsExportKind(BecomesFinancial(DocKinds(kind)) ? becomesKind : kind);
}

bool GoesAbroad(const TDataSet &header)
{
    return GoesAbroad(header["rodzaj"]->AsInteger(), IntegerOrZero(header, "rodzaj2"));
}

std::optional<int> VatForcedByDocument(int kind, int becomesKind, int vatRegister, int idnVat)
{
    constexpr int farmersRegister = 2028;
    if (GoesAbroad(kind, becomesKind) || DocKinds(kind).IsImport())
        return idnVat == ivNotTaxable && kind != dkWZ ? ivNotTaxable : ivZero;
    if (kind == dkFakturaZakupu && vatRegister == farmersRegister)
        return iv5;
    if (kind == dkRachunekZakupu)
        return ivNotTaxable;
    return {};
}

void AdjustPositionVat(const TDataSet &header, TDataSet &position)
{
    const auto forced = VatForcedByDocument(header["rodzaj"]->AsInteger(), IntegerOrZero(header, "rodzaj2"),
                                            IntegerOrZero(header, "RV_Id"), position["idnvat"]->AsInteger());
    if (forced && KindsForceVat())
        PutValue(position, "idnvat", *forced);
}

void SetZeroVatForExport(const TDataSet &header, TDataSet &positions)
{
    if (GoesAbroad(header))
        ChangeEveryRow(positions, [&] {
            if (positions["idnvat"]->AsInteger() != ivNotTaxable)
                PutValue(positions, "idnvat", int(ivZero));
        });
    else if (BecomesFinancial(DocKinds(header["rodzaj"]->AsInteger())))
        SetHomeVat(positions);
}

void SetHomeVat(TDataSet &positions)
{
    ChangeEveryRow(positions, [&] {
        if (positions["idnvat"]->AsInteger() == ivZero)
            PutValue(positions, "idnvat",
                     SqlWork->GetIntegerValue({"SELECT vat FROM TowrNg WHERE GUID = ?", positions["idntowr"]->Value()},
                                              ivZero));
    });
}

/// What the saved position has taken of the same goods already.
static TDecimal QuantityTakenBefore(const TDataSet &position)
{
    const bool saved = position.State() != dsInsert && position.UpdateStatus() != usInserted;
    const bool sameGoods = saved && position["idntowr"]->OldValue() == position["idntowr"]->Value();
    return sameGoods ? ToDecimal(position["ilosc"]->OldValue()).value_or(0) : 0;
}

QString CheckStockAvailability(const TDataSet &position, int defaultWarehouse)
{
    const QString goods = position["idntowr"]->AsString();
    const int own = position["zmagazynu"]->AsInteger(), warehouse = own != 0 ? own : defaultWarehouse;
    if (goods.isEmpty() || warehouse == 0 || position["usluga"]->AsInteger() > 0)
        return {};
    const TDecimal wanted = position["ilosc"]->AsDecimal() - QuantityTakenBefore(position);
    if (wanted <= 0)
        return {};
    const TDecimal available = SqlWork->GetFloatValue(
        {"SELECT ilosc AS ilosc_dostepna FROM TowrPo WHERE idntowr = ? AND magazyn = ?", goods, warehouse});
    if (available >= wanted)
        return {};
    const TField *const unit = position.FindField("JednostkaStr");
    const auto quantity = [&](const TDecimal &value) {
        return QString(FormatNumber("#,##0.00####", value) + ' ' + (unit ? unit->AsString() : QString())).trimmed();
    };
    return QString("Brak towaru \"%1\" na magazynie %2. \nIlość oczekiwana to %3, a ilość dostępna to %4")
        .arg(position["towrsymb"]->AsString(), QString::number(warehouse), quantity(wanted), quantity(available));
}

void CalcDutyValue(TDataSet &position)
{
    const TDecimal value = RoundTo2(position["wartnetWal"]->AsDecimal() * position["kurs"]->AsDecimal());
    PutAmount(position, "WartClo", RoundTo2(Quotient(position["stawkacla"]->AsDecimal() * value, 100)));
}
