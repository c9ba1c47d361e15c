#include "D_NumDok.h"

#include "documents/kinds/D_98_Decl.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"

TModule<TNumDokSupport> NumDokSupport{ssModules};

static const TSetting<bool> CorrectionByTargetWarehouse("E_Sprzedaz", "Gdy_korekta_to_maska_nrdok_M_domagazynu", true);

static const QString &MaskOfKind(int kind, bool internal)
{
    return internal ? DocKinds(kind).InternalNumberMask : DocKinds(kind).NumberMask;
}

int TNumDokSupport::NextNumber(int kind, int warehouse, bool take, bool internal, int year)
{
    const TDocKindRec &series = DocKinds(DocKinds(kind).NumberingKind);
    const int scope =
        series.IsOneOf({dkKP, dkKW, dkBilansKasy})
            ? warehouse
            : SqlWork->GetIntegerValue({"SELECT grupa FROM Magazyny WHERE IdnMagazynu = ?", warehouse}, warehouse);
    return NextCounterValue(*SqlWork->GetConnection(),
                            CounterOf(series.Kind, scope, internal, year ? year : QDate::currentDate().year()), take);
}

TDocNumber TNumDokSupport::FormatNumberFull(TNumberRequest request, bool internal, int sequence)
{
    TNumberTags &tags = request.Tags;
    const QDate today = QDate::currentDate();
    tags.Year = tags.Year ? tags.Year : today.year();
    tags.Month = tags.Month ? tags.Month : today.month();
    if (sequence < 0)
        sequence = NextNumber(request.Kind, tags.Warehouse, request.Take, internal, tags.Year);
    return {sequence, FormatNumberMask(MaskOfKind(request.Kind, internal), sequence, tags)};
}

int TNumDokSupport::AssignNumber(TField *number, const TNumberedTable &table, TNumberRequest request, bool setInDataSet)
{
    const TDocKindRec &kind = DocKinds(request.Kind);
    // Suppliers and banks number their documents themselves.
    const bool foreign =
        QSet{dgPurchases, dgOtherPurchases, dgBank}.contains(kind.Group) && kind.Kind != dkZakupKancelarii;
    if (foreign || kind.NumberMask.isEmpty() || request.Tags.Warehouse == 0)
        return NotNumbered;
    if (kind.Kind == dkKorektaFaktury && CorrectionByTargetWarehouse())
        request.Tags.Warehouse = request.Tags.TargetWarehouse.value_or(request.Tags.Warehouse);
    return NumberSavedRecord(number, table, setInDataSet, [&] { return FirstFreeNumber(request); });
}

TDocNumber TNumDokSupport::FirstFreeNumber(const TNumberRequest &request)
{
    TDocNumber number = FormatNumberFull(request, false);
    while (request.IsTaken && request.IsTaken(number.Text))
        if (const TDocNumber taken = std::exchange(number, FormatNumberFull(request, false)); taken.Text == number.Text)
            throw EError(QString("Numer \"%1\" jest już zajęty, a maska tego rodzaju dokumentu nie daje innego.")
                             .arg(taken.Text));
    return number;
}

int TNumDokSupport::AssignInternalNumber(TField *number, const TNumberedTable &table, const TNumberRequest &request,
                                         bool setInDataSet)
{
    if (!QSet{dgSales, dgPurchases, dgWarehouse, dgOtherPurchases, dgAgreements}.contains(KindGroup(request.Kind)))
        return NotNumbered;
    return NumberSavedRecord(number, table, setInDataSet, [&] { return FormatNumberFull(request, true); });
}

void TNumDokSupport::RenumberLpBySort(const QString &positionsTable, const QString &linkField, const QVariant &link,
                                      int kind)
{
    const TPositionOrder order = D98_Decl->SortMode(KindGroup(kind));
    // A delivery is checked against the supplier's paper, line by line.
    if (order == poAsEntered || DocKinds(kind).IsOneOf({dkFakturaZakupu, dkPZ}))
        return;
    const TSqlText table = TSqlText::Name(positionsTable);
    SqlWork->ExecSQL("UPDATE " + table + " JOIN (SELECT P.idn, ROW_NUMBER() OVER (ORDER BY P.usluga, " +
                     (order == poByTree ? "T.TreeNode, " : "") + "P.towrsymb, P.idn) AS place FROM " + table +
                     " P JOIN TowrNg T ON T.GUID = P.idntowr WHERE P." + TSqlText::Name(linkField) + " = " +
                     TSqlText::Value(link) + ") sorted USING (idn) SET LP = sorted.place");
}
