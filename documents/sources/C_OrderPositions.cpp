#include "C_OrderPositions.h"

#include <QScopedValueRollback>

#include "documents/engine/C_NgPo.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionRules.h"
#include "documents/values/C_PositionValues.h"
#include "documents/vat/C_VatTable.h"
#include "framework/data/SqlWork.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/settings/C_OPNGInfo.h"

static const TSetting<bool> TakesSuppliersSymbols("", "Czy_Przepisywac_Symb_Z_Zmamowienia_DD", true);
static const TSetting<bool> TakesReturnablePackaging(TOPNGInfo::Path, "PrzeniesOpakZwZmpoDoOppo", true);
static const TSetting<bool> KeepsOrdersSequence("", "Sortuj_po_LP_przy_realiz_zam", false);
static const TSetting<bool> TakesVatRates("", "Przepisz_stawke_VAT_z_ZM", false);
static const TSetting<bool> ExportsAtZeroVat("", "Wymuszaj_zero_stawke_VAT_dla_STFE", false);

namespace {

/// The current position of an order on its way into a document.
class TOrderedPosition
{
public:
    TOrderedPosition(const TDataSet &ordered, TINgPoCOM &document, TOrderPrices prices)
        : FOrdered(ordered), FDocument(document), FPosition(*document.GetPoShell()), FPrices(prices),
          FOrderKind(Integer("rodzaj"))
    {
    }

    void Copy()
    {
        const TDecimal quantity = Quantity();
        if (quantity <= 0 || (Integer("opakowanie_zwrotne") != 0 && !TakesReturnablePackaging()) || IsThere())
            return;
        FPosition.Append();
        // First the goods, which bring what follows from their card.
        {
            const QScopedValueRollback priced(FPosition.BringsPrice, IsPriced());
            FPosition.Set("idntowr", FOrdered["idntowr"]->Value());
        }
        Texts();
        Link();
        FPosition.Set("ilosc", quantity);
        FPosition.Set("iloscdo", quantity);
        VatRate();
        Prices(quantity);
        FPosition.Post();
        if (const QString order = Text("NrZamw"); !order.isEmpty())
            NameOrder(order);
    }

private:
    const TField *Find(const char *name) const { return FOrdered.FindField(name); }
    int Integer(const char *name) const { return Find(name) ? Find(name)->AsInteger() : 0; }
    TDecimal Number(const char *name) const { return Find(name) ? Find(name)->AsDecimal() : 0; }
    QString Text(const char *name) const { return Find(name) ? Find(name)->AsString() : QString(); }

    /// What both have.
    void Take(std::initializer_list<const char *> names)
    {
        for (const char *const name : names)
            if (const TField *const field = Find(name); field && !field->IsNull())
                FPosition.SetIfThere(name, field->Value());
    }

    TDecimal Quantity() const
    {
        const bool mayBeShort = StockDirectionOfKind(DocKinds(FOrderKind)) == mtIssue && Integer("usluga") <= 0 &&
                                !OPNGInfo.AkceptujNiedobor();
        const TDecimal open = Find("DoRealizacji") ? Number("DoRealizacji") : Number("ilosc") - Number("zrealizowano");
        const TDecimal now = mayBeShort && Find("MogeZrealizowac") ? Number("MogeZrealizowac") : open;
        return now == open ? open : RoundToDecimals(OPNGInfo.IloscPrecision(), now); // he has typed or ordered it so
    }

    bool IsThere() const
    {
        return FPosition.GetDataSet()->Lookup("GUIDzm", FOrdered["GUID"]->Value(), "GUID").isValid();
    }

    void Texts()
    {
        const bool ofSupplier = DocKinds(FOrderKind).IsOrderOf(dpSupplier);
        if (ofSupplier && !TakesSuppliersSymbols()) {
            FPosition.Set("TypSymbolow", 0);
            FPosition.FillContractorSymbol();
        } else {
            Take({"TypSymbolow", "towrsymb"});
        }
        if (const QString name = Text("towrnazwa"); !name.isEmpty())
            FPosition.Set("towrnazwa", FillDateMacros(name, FDocument["datawystaw"]->AsDate()));
        Take({"usluga", "jednostka", "uwagi", "uwagi2", "info2", "info3", "info4", "opakowanie_zwrotne",
              "ilosc_L_do_przeliczen", "ilosc_M_do_przeliczen", "id_przelicznika", "RecepturaGuid",
              "nr_seryjny_do_instancji", "kreuj_instancje"});
        if (Find("infozm"))
            FPosition.Set("info", Text("infozm"));
        if (OPNGInfo.NaliczanieOplatyProduktowej())
            Take({"oplata_produktowa"});
        if (SettingsRegistry->ReadBool(QString("PrzepiszKatColeZPozycjiZM%1").arg(FOrderKind), false, TOPNGInfo::Path))
            Take({"kat0", "kat1", "kat2", "kat3", "kat4", "kat5", "kat6", "kat7", "kat8", "kat9"});
    }

    /// What is delivered of it counts on the order, and moves the goods where they were ordered.
    void Link()
    {
        const int ordered = Integer("idnmagazyn"),
                  dispatch = Integer("magazynwys") != 0 ? Integer("magazynwys") : ordered;
        int from = 0, to = 0;
        switch (FOrderKind) {
        case dkZamowienieDoDostawcy:
        case dkZamowienieImportowe:
            to = dispatch;
            break;
        case dkZlecenieProdukcyjne:
            Take({"RcNgGuid", "OsobaGuid"});
            (Integer("MagTyp") == mtIssue ? from : to) = ordered;
            break;
        case dkZamowienieWewnetrzne:
            from = ordered;
            to = dispatch;
            break;
        default:
            (Integer("MagTyp") == mtReceipt ? to : from) = dispatch;
            if (Integer("MagTyp") == mtTransfer) {
                from = ordered;
                to = dispatch;
            }
        }
        FPosition.Set("zmagazynu", from);
        FPosition.Set("domagazynu", to);
        // A standing position can be realised again and again.
        FPosition.Set("GUIDzm", Integer("permanentne") == 1 ? QString("") : Text("GUID"));
        FPosition.Set("GUID_ZmPo_MM", Text("GUID"));
        // What a colleague changes of it before the document is saved is told.
        for (const auto &[kept, name] :
             {std::pair{"zm_zrealizowano", "zrealizowano"}, {"zm_ilosc", "ilosc"}, {"zm_cena", "CenaNetWalzRab"}})
            if (const TField *const field = Find(name))
                FPosition.SetIfThere(kept, field->Value());
    }

    void VatRate()
    {
        const TField *const ordered = Find("idnVat");
        if (!ordered || ordered->IsNull())
            return;
        const int rate = ordered->AsInteger();
        const TDocKindRec &kind = FDocument.Kind();
        if (kind.Kind == dkFakturaEksportowa && ExportsAtZeroVat())
            FPosition.Set("IdnVat", int(ivZero));
        else if (kind.Kind != dkFakturaEksportowa && kind.Abroad)
            FPosition.Set("IdnVat", int(rate == ivNotTaxable ? ivNotTaxable : ivZero));
        else if (kind.Kind == dkRachunekZakupu)
            FPosition.Set("IdnVat", int(ivNotTaxable));
        else if (TakesVatRates() || rate == ivNotTaxable || rate == ivZero || rate == ivExempt) {
            FPosition.Set("IdnVat", rate);
            AdjustPositionVat(*FDocument.GetNgDataSet(), *FPosition.GetDataSet());
        }
    }

    /// By production. It is worth what it costs, also when the order was made before its recipe was reckoned.
    bool IsUsedUp() const { return FOrderKind == dkZlecenieProdukcyjne && Integer("MagTyp") == mtIssue; }

    bool IsFree() const { return Number("cenanet").IsZero(); }
    bool IsPriced() const { return FPrices != opAnew && (!IsFree() || IsUsedUp()); }

    /// The figure that its mode starts from. A value is that of the whole order, so a part of the goods takes its
    /// share.
    void Prices(const TDecimal &quantity)
    {
        if (!IsPriced())
            return;
        const auto takeShare = [&](const char *name, const TDecimal &rate = 1) {
            const TDecimal whole = Number(name), ordered = Number("ilosc");
            if (!whole.IsZero() && !ordered.IsZero())
                FPosition.Set(name, quantity == ordered && rate == 1
                                        ? whole
                                        : RoundTo2(Quotient(whole * quantity * rate, ordered)));
        };
        Take({"idncennik", "Rodzaj_Przeliczenia", "rabat", "cenanet"});
        if (IsFree())
            FPosition.Set("cenanet", QVariant::fromValue(SqlWork->GetFloatValue(
                                         {"SELECT IF(_Has_Evidence_Price(?), cenaewid, _Cost_Of_Goods(GUID, "
                                          "cenazkpnet)) FROM TowrNg WHERE GUID = ?",
                                          FDocument.Kind().Kind, FOrdered["idntowr"]->Value()})));
        switch (Integer("Rodzaj_Przeliczenia")) {
        case rmNetValueAndVat:
            takeShare("wartvat");
            [[fallthrough]];
        case rmNetValue:
        case rmNetValueDiscount:
            takeShare("wartnetWal");
            break;
        case rmGrossValue:
            takeShare("wartbrt",
                      Number("kurs").IsZero() ? 1 : Quotient(FDocument["kurs"]->AsDecimal(), Number("kurs")));
            break;
        case rmGrossPrice:
        case rmGrossPriceRounded:
            Take({"cenabrt"});
            break;
        }
        PreferPrice(*FPosition.GetDataSet());
    }

    void NameOrder(const QString &order)
    {
        const QString before = FDocument["dotyczy"]->AsString();
        FDocument.Set("dotyczy", (before.isEmpty() ? "Dot.: " : before) + " " + order + ", ");
    }

    const TDataSet &FOrdered;
    TINgPoCOM &FDocument;
    TShlPo &FPosition;
    const TOrderPrices FPrices;
    const int FOrderKind;
};

} // namespace

QString FillDateMacros(QString text, QDate date)
{
    const std::pair<const char *, QString> macros[]{{"%WW", date.toString("MM")},
                                                    {"%w", QLocale().standaloneMonthName(date.month())},
                                                    {"%RRRR", date.toString("yyyy")},
                                                    {"%RR", date.toString("yy")}};
    for (const auto &[macro, value] : macros)
        if (const auto at = text.indexOf(QLatin1String(macro)); at >= 0)
            text.replace(at, qsizetype(strlen(macro)), value);
    return text;
}

void CopyOrderPositions(const TDataSet &ordered, TINgPoCOM &document, TOrderPrices prices)
{
    TClientDataSet &positions = *document.GetPoDataSet();
    document.GetPoShell()->PostIfEditing();
    const qint64 before = positions.SavePoint();
    QScopeGuard takeBack([&] {
        document.GetPoShell()->CancelIfEditing();
        positions.SetSavePoint(before);
    });
    QList<int> rows(ordered.RecordCount());
    std::iota(rows.begin(), rows.end(), 0);
    if (const TField *const number = ordered.FindField("lp"); number && KeepsOrdersSequence())
        std::ranges::stable_sort(rows, {}, [&](int row) { return ordered.ValueAt(row, number).toInt(); });
    for (const int row : std::as_const(rows))
        ordered.ReadRow(row, [&] { TOrderedPosition(ordered, document, prices).Copy(); });
    takeBack.dismiss();
}
