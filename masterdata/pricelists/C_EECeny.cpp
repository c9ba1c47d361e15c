#include "C_EECeny.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/prices/D_VatRates.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "shell/places/SysIds.h"

static const TSetting<int> NewPriceIsPurchase("OPNGINFOPATH", "CennikDomyslnaCzyZakup", 0);
static constexpr int DuplicateKey = 1062;

TShlEECeny::TShlEECeny(const QVariant &goods) : Goods(goods.toStringList())
{
    const auto profit = [this](const char *field, const char *label, const char *price, bool margin) {
        return Percent(field, label).OnChange(Follows([=, this] { PriceFromProfit(price, field, margin); }));
    };
    const auto price = [](const char *field, const char *label) {
        return Price(field, label, 10).Default("0").Rule(QString(field) + " >= 0", "Cena nie może być ujemna.");
    };
    SetupShell(kmList, "C", "guid");
    FieldDefs() = {
        Col("TowarSymbol", "Symbol", 12),
        Col("TowarNazwa", "Towar", 30).Hidden(),
        Col("treenode", "Klasyf.Towaru", 30).Hidden(),
        Col("TypStr", "Typ", 13).Calculated(ftString).Size(20),
        Col("KlasaStr", "Klasa cenowa", 20).Calculated(ftString).Size(255),
        price("cena", "Cena").OnChange(Follows([] {})),
        Col("WalutaStr", "Waluta", 6).Calculated(ftString).Size(10),
        Col("czy_ceny_brt", "Cennik brutto", 6).OneOf({"", "Brt"}).Hidden(),
        Money("CenaBrutto", "Brutto", 10).Calculated(ftFMTBcd),
        profit("marza_calc", "Marża", "cena", true),
        profit("narzut_calc", "Narzut", "cena", false),
        Money("zysknetto", "Zysk netto", 10),
        price("Cena_promocyjna", "Promocja|Cena").OnChange(Follows([] {})),
        profit("marza_promocja", "Promocja|Marża", "Cena_promocyjna", true).Hidden(),
        profit("narzut_promocja", "Promocja|Narzut", "Cena_promocyjna", false).Hidden(),
        Col("waznoscod", "Promocja|Ważność od").OnSetText(SetPlannedDay),
        Col("waznoscdo", "Promocja|Ważność do").OnSetText(SetEndOf("waznoscod")),
        Price("OldCena", "naliczone z").Hidden(),
        Col("wsp", "Współcz.").Format("0.000").Default("0").Hidden().OnChange(Follows([this] {
            if (ConverterActive && IsSale())
                Put("cena", (Number("OldCena") * Number("wsp")).Rounded(2));
        })),
        Unseen("DostawcaSymb"),
        Unseen("waluta").OnChange(Follows([this] { ReadRate(); })),
        Unseen("klasa").OnChange(Follows([this] {
            FieldByName("czy_ceny_brt")
                ->SetValue(SqlWork->GetIntegerValue({"SELECT _Class_Is_Gross(?)", FieldByName("klasa")->Value()}));
        })),
    };
    PlaceId = LogId = siCeny;
    WriteChangeLog = true;
    Permissions |= spDelete;
    SetReadOnly(User->GetLevel("towrng|poziom") < rlEdit);
}

TSqlText TShlEECeny::GetDefaultSQL()
{
    // Profit is reckoned without VAT and in the home currency, and shown in that of the price. Where
    // nobody knows what the goods cost, nobody knows it either.
    const TSqlText vat = "IF(C.czyzakup = 0 AND _Class_Is_Gross(C.klasa), 1 + V.Value, 1)", paid = CostOfGoods("T");
    const auto profitOf = [&](const TSqlText &price, const char *margin, const char *markup) {
        const TSqlText home = price + " * R.kurs", cost = paid + " * " + vat;
        return "ROUND(100 - 100 * " + cost + " / NULLIF(" + home + ", 0), 2) AS " + margin + ", ROUND(100 * " + home +
               " / NULLIF(" + cost + ", 0) - 100, 2) AS " + markup + ", ";
    };
    const TSqlText all =
        "SELECT C.*, T.symbol AS TowarSymbol, T.Nazwa AS TowarNazwa, T.TreeNode AS treenode, " + paid +
        " AS cenazkpnet, "
        "(SELECT D.Symbol FROM kontrah D WHERE D.GUID = T.DostawcaGUID) AS DostawcaSymb, T.vat AS TowarVat, R.kurs, "
        "_Class_Is_Gross(C.klasa) AS czy_ceny_brt, IF(C.wsp <> 0, C.cena / C.wsp, C.cena) AS OldCena, " +
        profitOf("C.cena", "marza_calc", "narzut_calc") +
        profitOf("NULLIF(C.Cena_promocyjna, 0)", "marza_promocja", "narzut_promocja") + "ROUND(C.cena / " + vat +
        " - " + paid +
        " / NULLIF(R.kurs, 0), 2) AS zysknetto "
        "FROM cennik C JOIN TowrNg T ON T.GUID = C.idntowr LEFT JOIN klasycen KC ON KC.idn = C.klasa "
        "LEFT JOIN v_erp_vat V ON V.ID = T.vat "
        "LEFT JOIN (SELECT idnwaluty1, MAX(kurs) AS kurs FROM kursy_calc WHERE Idn_tab_kurs = 0 AND idnwaluty2 = 0 "
        "GROUP BY idnwaluty1) R ON R.idnwaluty1 = C.waluta WHERE (C.klasa = 0 OR " +
        InUsersGroups("KC") + ") AND " + InUsersGroups("T") + " ORDER BY T.symbol, T.GUID, C.czyzakup DESC, C.klasa";
    return AddSQLWhere(all, Goods.isEmpty() ? TSqlText("T.deleted = 0")
                                            : TSqlText("C.idntowr IN (?)", QVariant(Goods).toList()));
}

bool TShlEECeny::IsGross() const
{
    return IsSale() && FieldByName("czy_ceny_brt")->AsBoolean();
}

TDecimal TShlEECeny::WithVat() const
{
    return 1 + VatRateOfIdnVat(FieldByName("TowarVat")->AsInteger());
}

void TShlEECeny::Put(const char *field, const TDecimal &value)
{
    FieldByName(field)->SetValue(QVariant::fromValue(value));
}

std::function<void(TField *)> TShlEECeny::Follows(const std::function<void()> &consequence)
{
    return [=, this](TField *changed) {
        if (FCalculating)
            return;
        const QScopedValueRollback calculating(FCalculating, true);
        const TDecimal before = Number("cena");
        consequence();
        const bool priceChanged = changed == FieldByName("cena") || Number("cena") != before;
        if (priceChanged && !ConverterActive && IsSale() && Number("OldCena").Sign() > 0)
            Put("wsp", Number("cena").DividedBy(Number("OldCena"), 3));
        RecalcProfit();
    };
}

void TShlEECeny::PriceFromProfit(const char *price, const char *percent, bool margin)
{
    if (Number("kurs").IsZero())
        throw EError("Brak kursu waluty: ceny nie da się wyliczyć.");
    if (Number("cenazkpnet").IsZero())
        throw EError("Cena zakupu jest zerowa?");
    const TDecimal hundred(100), typed = Number(percent);
    if (margin && typed >= hundred)
        throw EError("Marża jest częścią ceny, więc musi być mniejsza niż 100%.");
    const TDecimal times = margin ? hundred : hundred + typed;
    const TDecimal by = margin ? hundred - typed : hundred;
    Put(price, (Number("cenazkpnet") * VatInPrice() * times).DividedBy(by * Number("kurs"), 2));
}

void TShlEECeny::ReadRate()
{
    const QVariant currency = FieldByName("waluta")->Value();
    Put("kurs", currency.toInt() == 0
                    ? TDecimal(1)
                    : SqlWork->GetFloatValue(
                          {"SELECT kurs FROM kursy_calc WHERE Idn_tab_kurs = 0 AND idnwaluty2 = 0 AND idnwaluty1 = ?",
                           currency}));
}

void TShlEECeny::RecalcProfit()
{
    const TDecimal vat = VatInPrice(), cost = Number("cenazkpnet") * vat, rate = Number("kurs");
    const auto put = [&, this](const char *field, bool known, const TDecimal &dividend, const TDecimal &divisor) {
        FieldByName(field)->SetValue(known && !cost.IsZero() && !divisor.IsZero()
                                         ? QVariant::fromValue(dividend.DividedBy(divisor, 2))
                                         : QVariant());
    };
    const TDecimal price = Number("cena") * rate, promotion = Number("Cena_promocyjna") * rate;
    put("zysknetto", true, price - cost, rate * vat);
    put("marza_calc", true, (price - cost) * 100, price);
    put("narzut_calc", !rate.IsZero(), (price - cost) * 100, cost);
    put("marza_promocja", true, (promotion - cost) * 100, promotion);
    put("narzut_promocja", !promotion.IsZero(), (promotion - cost) * 100, cost);
}

void TShlEECeny::CalcFieldsHook()
{
    FieldByName("TypStr")->SetValue(IsSale() ? "Cena sprzedaży" : "Cena zakupu");
    FieldByName("KlasaStr")->SetValue(IsSale() ? LookupText(Lookups::PriceClasses, FieldByName("klasa")->Value()) : "");
    FieldByName("WalutaStr")->SetValue(LookupText(Lookups::Currencies, FieldByName("waluta")->Value()));
    if (!IsSale() || FieldByName("TowarVat")->IsNull())
        return FieldByName("CenaBrutto")->SetValue({});
    Put("CenaBrutto", (IsGross() ? Number("cena") : Number("cena") * WithVat()).Rounded(2));
}

void TShlEECeny::BeforeInsertHook()
{
    FNewGoods = HasRecords() ? FieldByName("idntowr")->AsString() : Goods.size() == 1 ? Goods[0] : QString();
    const int priceClass = HasRecords() ? FieldByName("klasa")->AsInteger() : 1;
    FNewKind = !NewKind.isEmpty() ? NewKind
                                  : QVariantList{NewPriceIsPurchase(),
                                                 // no customer has the class of purchases
                                                 NewPriceIsPurchase() ? priceClass : qMax(1, priceClass),
                                                 HasRecords() ? FieldByName("waluta")->AsInteger() : 0};
    if (FNewGoods.toString().isEmpty())
        throw EError("Pierwszą cenę wpisuje się z karty towaru.");
}

void TShlEECeny::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("idntowr;TowarSymbol;TowarNazwa;treenode;cenazkpnet;vat;TowarVat",
                                 SqlWork->GetRowValues({"SELECT GUID, symbol, Nazwa, TreeNode, _Cost_Of_Goods(GUID, "
                                                        "cenazkpnet), vat, vat AS again FROM TowrNg WHERE GUID = ?",
                                                        FNewGoods}));
    GetDataSet()->SetFieldValues("czyzakup;klasa;waluta", FNewKind);
    GetDataSet()->SetFieldValues("guid;rodzaj_przeliczenia;transport", QVariantList{NewGUIDString(), 0, 0});
}

void TShlEECeny::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    if (!IsSale())
        FieldByName("klasa")->SetValue(0);
    CheckPromotion();
}

/// What was listed before is no matter of whoever changes another price.
void TShlEECeny::CheckPromotion() const
{
    const QList<TField *> promotion = GetDataSet()->FieldList("Cena_promocyjna;waznoscod;waznoscdo");
    const QDate from = promotion[1]->AsDate(), to = promotion[2]->AsDate();
    if (!Number("Cena_promocyjna").IsZero() && !(from.isValid() && to >= from) &&
        std::ranges::any_of(promotion,
                            [](const TField *field) { return CompareValues(field->Value(), field->OldValue()) != 0; }))
        throw EError("Cena promocyjna obowiązuje od pierwszego do ostatniego dnia promocji.\nPodaj oba dni.",
                     *promotion[from.isValid() ? 2 : 1]);
}

/// Prices may change places, though each place holds one: first all of them leave theirs. Whose place a colleague has
/// changed stays, and the save tells it.
void TShlEECeny::ApplyRecord()
{
    TField *const place = FieldByName("klasa"), *const currency = FieldByName("waluta");
    QList<QVariantList> moved;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        if (status == usModified && (place->OldValue() != place->Value() || currency->OldValue() != currency->Value()))
            moved.append(
                QVariantList{KeyValue(), place->OldValue(), currency->OldValue(), place->OldValue() != place->Value()});
    });
    const bool areThere =
        moved.size() > 1 && std::ranges::all_of(moved, [](const QVariantList &price) {
            return SqlWork->GetIntegerValue(
                       {"SELECT COUNT(*) FROM cennik WHERE guid = ? AND klasa = ? AND waluta = ? FOR UPDATE", price[0],
                        price[1], price[2]}) == 1;
        });
    if (!areThere)
        return TDBAppShellModify::ApplyRecord();
    for (const QVariantList &price : std::as_const(moved)) // by a column that the save writes, which brings them back
        SqlWork->ExecSQL({price[3].toBool() ? "UPDATE cennik SET klasa = -1 - klasa WHERE guid = ?"
                                            : "UPDATE cennik SET waluta = -1 - waluta WHERE guid = ?",
                          price[0]});
    const TProviderFlags ofPlace = place->ProviderFlags(), ofCurrency = currency->ProviderFlags();
    const auto again = qScopeGuard([&] {
        place->SetProviderFlags(ofPlace);
        currency->SetProviderFlags(ofCurrency);
    });
    place->SetProviderFlags(ofPlace & ~TProviderFlags(pfInWhere));
    currency->SetProviderFlags(ofCurrency & ~TProviderFlags(pfInWhere));
    TDBAppShellModify::ApplyRecord();
}

void TShlEECeny::AfterApplyErrors(const EDatabaseError &error)
{
    if (const auto *const refusal = dynamic_cast<const ESqlError *>(&error); refusal && refusal->Code == DuplicateKey)
        throw EError(
            "Potwtórzony wpis do cennika.\nKombinacja wartości : \"Towar\", \"Sprzedaż/Zakup\", \"Klasa cenowa\", "
            "\"Waluta\"\nmusi byc unikalna.\nUsuń zbędną pozycję cennika");
}
