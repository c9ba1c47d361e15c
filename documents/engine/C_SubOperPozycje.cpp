#include "C_SubOperPozycje.h"

#include <QScopedValueRollback>

#include "C_NgPo.h"
#include "C_PozycjeRules.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/prices/C_PositionPrice.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionRules.h"
#include "documents/values/C_RowChanges.h"
#include "documents/vat/C_VatTable.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/prices/D_VatRates.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> SpreadsAcquisitionCost("", "rozrzucanie_kosztu_nabycia", true);
static const TSetting<bool> SpreadsOnInvoices("", "rozrzucanie_kosztu_nabycia_ZT", true);
static const TSetting<bool> RemarksForSellerAreShown("OPNGINFOPATH", "Pokaz_uwagi_dla_sprzedajacego", false);

TShlPo &TSubOper_Pozycje::Positions() const
{
    return *FDocument.GetPoShell();
}

// Values and quantities

void TSubOper_Pozycje::RecalcByRodzajPrzeliczenia()
{
    if (FRecalcBusy)
        return;
    const QScopedValueRollback busy(FRecalcBusy, true);
    DataSetEditIfNeeded(Positions().GetDataSet());
    Reckon();
    FollowQuantity(*Positions().GetDataSet());
}

void TSubOper_Pozycje::Reckon()
{
    RecalcPositionFields(TPositionFields::Full(*Positions().GetDataSet()), FDocument.IsCorrection(),
                         FDocument.IsForeignCurrency());
}

void ForgetCosts(TDataSet &position)
{
    PutAmount(position, "koszt_nabycia", 0);
    PutAmount(position, "WartClo", 0);
}

void TSubOper_Pozycje::GrossValueTyped()
{
    if (FRecalcBusy)
        return;
    const QScopedValueRollback busy(FRecalcBusy, true);
    ForgetCosts(*Positions().GetDataSet());
}

void FollowQuantity(TDataSet &position)
{
    const TDecimal quantity = position["ilosc"]->AsDecimal();
    PutAmount(position, "waga", position["waga_jedn"]->AsDecimal() * quantity);
    PutAmount(position, "IleOpakowan", CountOfPackages(quantity, position["ilewopakowaniu"]->AsDecimal()));
    if (const TField *const factor = position.FindField("przelicznik_jedn_pom"))
        PutAmount(position, "IloscJednPom", CountOfPackages(quantity, factor->AsDecimal()));
}

void TSubOper_Pozycje::QuantityFromPackages(int count)
{
    Positions().Set("ilosc", TCurrency(Positions()["ilewopakowaniu"]->AsDecimal() * (count == 0 ? 1 : count)));
}

void TSubOper_Pozycje::QuantityFromAuxUnits(const TDecimal &units)
{
    if (const TField *const factor = Positions().FindField("przelicznik_jedn_pom"); factor && factor->AsDecimal() > 0)
        Positions().Set("ilosc", TCurrency(factor->AsDecimal() * (units == 0 ? 1 : units)));
}

void TSubOper_Pozycje::CheckNotInvoiced() const
{
    const TField *const invoice = Positions().FindField("IdnWZ");
    if (!invoice || !IsOnInvoice(invoice->AsString()))
        return;
    DBScreenApp->ShowWarning(FDocument.IsInvoiceFromWZ() ? "Nie można usunąć towaru z innego dokumentu.\nCały dokument "
                                                           "magazynowy odłącza się w nagłówku faktury klawiszem F8."
                                                         : "Pozycji dok. mag. zafakturowanej nie można usuwać!");
    throw EAbort();
}

void TSubOper_Pozycje::CheckNotRealised() const
{
    if (FDocument.Kind().Group != dgOrders || Positions()["zrealizowano"]->AsDecimal() == 0)
        return;
    DBScreenApp->ShowWarning(
        "Pozycji już realizowanej nie można usunąć. Aby zrezygnować z reszty, zmniejsz jej ilość do "
        "zrealizowanej.");
    throw EAbort();
}

void TSubOper_Pozycje::RepostCurrentPosition()
{
    TShlPo &position = Positions();
    if (!position.HasRecords())
        return;
    CheckNotInvoiced();
    CheckNotRealised();
    ChangeAndGoOn(*position.GetDataSet(), [&] {
        position.Set("ilosc", 0);
        position.Set("iloscdo", 0);
        if (const int mode = position["Rodzaj_Przeliczenia"]->AsInteger();
            mode == rmNetPriceViaGross || mode == rmGrossValue) {
            position.Set("wartbrt", 0);
            position.Set("wartbrtWal", 0);
        }
        position.PostIfEditing();
    });
}

// What the user types

TDecimal NumberTypedInto(const TField &field, const QString &text)
{
    QVariant number = text;
    if (!ConvertValue(number, ftFMTBcd))
        throw EDatabaseError(QString("Pole \"%1\": \"%2\" to nie liczba.").arg(LabelInText(field), text));
    return number.value<TDecimal>();
}

bool MaySetValues(const TDocKindRec &kind)
{
    return kind.SalePrices != 1 || User->HasRight("edycja_ceny_netto");
}

bool MayTypeNetPrice()
{
    if (User->HasRight("edycja_ceny_netto"))
        return true;
    DBScreenApp->ShowHelpMessage("Nie masz uprawnień do edycji tego pola (uprawnienie: \"edycja_ceny_netto\")",
                                 "HELP_BrakUprawnienEdycjaCenyNetto", mkWarning);
    return false;
}

void TSubOper_Pozycje::NetPriceSetText(TField *price, const QString &text)
{
    if (!MayTypeNetPrice())
        return;
    const TDecimal typed = NumberTypedInto(*price, text);
    TShlPo &position = Positions();
    const int mode = position["Rodzaj_Przeliczenia"]->AsInteger();
    // The mode first: in another one the calculation would overwrite the price.
    if (mode != rmNetPriceViaGross || !(position.Kind().Retail || position.Kind().Kind == dkWZ))
        position.Set("Rodzaj_Przeliczenia", int(rmNetPrice));
    position.Set("cenanet", typed);
}

static TDecimal DiscountPoints(const char *right)
{
    const int points = User->IsAdminModeActive() ? 100 : User->GetLevel(right);
    return points == 0 ? 5 : points;
}

QString DiscountRefusal(const TPriceQuestion &question, const TDecimal &discount)
{
    if (discount > 100)
        return DiscountTooHigh;
    if (question.KontrGUID.isEmpty() || !question.SalePrices) // a supplier gives what he likes
        return {};
    const TDiscountRange range{DiscountPoints("zakres_zmian_rabatu_minus"), DiscountPoints("zakres_zmian_rabatu")};
    const auto [least, most] = GetCatalogueDiscount(question);
    return DiscountRefusal(std::clamp(discount, least, most), discount, range);
}

// What is pasted

/// None when nobody has saved that document.
static std::optional<int> CurrencyOf(const QVariant &document)
{
    const QVariant currency =
        SqlWork->GetValue({"SELECT Waluta FROM opng WHERE GUID = ? UNION ALL SELECT Waluta FROM opng_e WHERE GUID = ? "
                           "UNION ALL SELECT waluta FROM zmng WHERE GUID = ? LIMIT 1",
                           document, document, document});
    return currency.isValid() ? std::optional(currency.toInt()) : std::nullopt;
}

static TDecimal AmountIn(const QVariantMap &copied, const char *name)
{
    QVariant amount = copied.value(name);
    return ConvertValue(amount, ftFMTBcd) ? amount.value<TDecimal>() : TDecimal();
}

/// Only the figure that its mode starts from is given, and is worth as much in this document's currency.
static void FitCopiedPrice(QVariantMap &copied, const QVariant &document, const TDataSet &header)
{
    const auto amount = [&copied](const char *name) { return AmountIn(copied, name); };
    TRecalcMode mode = RecalcModeOf(copied.value("rodzaj_przeliczenia").toInt());
    if (document != header["GUID"]->AsString()) {
        mode = ModeByPrice(mode,
                           {.Quantity = amount("ilosc"),
                            .VatRate = VatRateOfIdnVat(copied.value("idnvat").toInt()),
                            .ExchangeRate = amount("kurs"),
                            .NetPrice = amount("cenanet"),
                            .GrossPrice = amount("cenabrt"),
                            .Discount = amount("rabat"),
                            .NetValueInCurrency = amount("wartnetwal"),
                            .GrossValue = amount("wartbrt")},
                           TermsOfCompany(false, amount("kurs") != 1));
        copied["rodzaj_przeliczenia"] = int(mode);
    }
    const TDecimal rate = header["kurs"]->AsDecimal(), former = amount("kurs").IsZero() ? 1 : amount("kurs");
    const int currency = IntegerOrZero(header, "Waluta");
    const bool isSame = CurrencyOf(document).value_or(former == 1 ? 0 : currency) == currency;
    const TPositionValues price =
        ConvertedPosition(mode,
                          {.ExchangeRate = isSame ? rate : former,
                           .NetPrice = amount("cenanet"),
                           .GrossPrice = amount("cenabrt"),
                           .NetValueInCurrency = amount("wartnetwal")},
                          rate, currency != 0 ? OPNGInfo.CenyPrecisionWalutowe() : OPNGInfo.CenyPrecision());
    const TDecimal atHome = isSame ? Quotient(rate, former) : 1;
    const QString figure = GivenFigure(mode), other = mode == rmNetValueAndVat     ? "wartvat"
                                                      : mode == rmNetValueDiscount ? "cenanet"
                                                                                   : "";
    const std::pair<QString, TDecimal> figures[]{{"cenanet", price.NetPrice},
                                                 {"cenabrt", price.GrossPrice},
                                                 {"wartnetwal", price.NetValueInCurrency},
                                                 {"wartvat", RoundTo2(amount("wartvat") * atHome)},
                                                 {"wartbrt", RoundTo2(amount("wartbrt") * atHome)}};
    for (const auto &[name, value] : figures)
        if (name == figure || name == other)
            copied[name] = value.ToString();
        else
            copied.remove(name);
}

static const QStringList PriceOfPosition{"rodzaj_przeliczenia", "idncennik", "cenanet", "cenabrt",
                                         "wartnetwal",          "wartvat",   "wartbrt"};

/// What another contractor has paid by his price list, and nobody has typed.
static QStringList ListPriceOfAnother(const QVariantMap &copied, const QVariant &document, TPriceQuestion question)
{
    if (!question.SalePrices)
        return {};
    const QVariantList former = SqlWork->GetRowValues(
        {"SELECT KontrGUID, AkwizytorGUID, datawystaw, Waluta, kontrklasacenowa, kontrrabat FROM opng WHERE GUID = ? "
         "UNION ALL SELECT kontrGUID, akwizytorGUID, datawystaw, waluta, klasacenowa, rabat FROM zmng WHERE GUID = ?",
         document, document});
    if (former.isEmpty() || former[0].toString() == question.KontrGUID || former[3].toInt() != question.Currency)
        return {};
    question.KontrGUID = former[0].toString();
    question.AkwizytorGUID = former[1].toString();
    question.Date = former[2].toDate();
    question.PriceClass = former[4].toInt();
    question.Discount = former[5].value<TDecimal>();
    for (const TPriceAnswer &price : PositionPrices(question))
        if (price.Price == AmountIn(copied, price.Gross ? "cenabrt" : "cenanet"))
            return price.Discount == AmountIn(copied, "rabat") ? PriceOfPosition + QStringList{"rabat"}
                                                               : PriceOfPosition;
    return {};
}

/// A list has fewer columns than the positions of a card.
static void CompleteCopied(QVariantMap &copied)
{
    if (copied.contains("typsymbolow"))
        return;
    for (const char *const position : {"SELECT * FROM oppo WHERE GUID = ?", "SELECT * FROM zmpo WHERE GUID = ?"}) {
        const auto saved = SqlWork->OpenQuery({position, copied.value("guid")});
        for (const TField *const field : saved->IsEmpty() ? QList<TField *>() : saved->Fields())
            if (const QString name = field->FieldName().toLower(); !copied.contains(name))
                copied[name] = PlainText(field->Value());
    }
}

void FitCopiedPosition(QVariantMap &copied, const TDataSet &position, const TDataSet &header)
{
    CompleteCopied(copied);
    const auto number = [&copied](const char *name) { return copied.value(name).toInt(); };
    const auto leaveOut = [&copied](const QStringList &names) {
        for (const QString &name : names)
            copied.remove(name);
    };
    const QVariantList card =
        SqlWork->GetRowValues({"SELECT Nazwa, Vat FROM TowrNg WHERE GUID = ?", copied.value("idntowr")});
    if (card.isEmpty()) { // no position; it may be goods, whose columns have the same names for other things
        const QVariant key = copied.value("guid");
        copied = SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM TowrNg WHERE GUID = ?", key})
                     ? QVariantMap{{"idntowr", key}}
                     : QVariantMap();
        return;
    }
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger()), &former = DocKinds(number("rodzaj"));
    const QVariant document = copied.value(copied.contains("idnng") ? "idnng" : "idnoper");
    const bool isHere = document == header["GUID"]->AsString();

    // These it has from its document, from the delivery that it takes, or from the card as it is now.
    if (!isHere)
        leaveOut({"terminrealizacji", "reserve", "termin_waznosci", "kat0", "kat1", "kat2", "kat3", "kat4", "kat5",
                  "kat6", "kat7", "kat8", "kat9", "waga_jedn"});
    if (!isHere && (former.OfOrder || kind.OfOrder))
        leaveOut({"info"}); // the number of its document's order
    if (former.Kind != kind.Kind)
        leaveOut({"magtyp", "st_zakup"});
    // A stock-taking holds what was counted, all others what is moved.
    const QVariant quantity = copied.value(former.SubType == dtStockTaking ? "iloscjest" : "ilosc");
    leaveOut({"ilosc", "iloscjest"});
    copied[kind.SubType == dtStockTaking ? "iloscjest" : "ilosc"] = quantity;
    if (number("usluga") <= 0) // stock is counted in the unit of the card
        leaveOut({"jednostka"});
    // What nobody has typed is that of the card, for this contractor and this document.
    if (number("typsymbolow") != 0 || copied.value("towrnazwa") == card[0])
        leaveOut({"towrnazwa"});
    const int vat = number("idnvat");
    const bool isForced = former.Kind != kind.Kind && (vat == ivZero || VatForcedByDocument(former.Kind, 0, 0, vat));
    if (vat == card[1].toInt() || isForced ||
        VatForcedByDocument(kind.Kind, IntegerOrZero(header, "rodzaj2"), IntegerOrZero(header, "RV_Id"), vat))
        leaveOut({"idnvat"});

    TPriceQuestion question = PriceQuestionOf(position, header);
    question.Goods = copied.value("idntowr").toString();
    const QStringList ofAnother = ListPriceOfAnother(copied, document, question);

    // So are its price and discount where the clerk may not give them, or where goods that were bought are sold.
    const TRecalcMode mode = RecalcModeOf(number("rodzaj_przeliczenia")),
                      usual = RecalcModeOf(position["Rodzaj_Przeliczenia"]->AsInteger());
    const QLatin1StringView figure(GivenFigure(mode));
    const auto isCount = [](const TDocKindRec &of) { return of.SubType == dtStockTaking; }; // at what the goods cost
    const bool isPricedAlike = (former.SalePrices == 1) == (kind.SalePrices == 1) && isCount(former) == isCount(kind);
    if (isPricedAlike && (User->HasRight("edycja_ceny_netto") || (MaySetValues(kind) && figure != "cenanet"))) {
        FitCopiedPrice(copied, document, header);
        if (!isHere && figure == GivenFigure(usual))
            copied["rodzaj_przeliczenia"] = int(usual); // a till counts in its own way
    } else
        leaveOut(PriceOfPosition);
    if (!isPricedAlike || !DiscountRefusal(question, AmountIn(copied, "rabat")).isEmpty())
        leaveOut({"rabat"});
    leaveOut(ofAnother);
}

void FollowCountedQuantity(TDataSet &position, const TField &changed)
{
    const TDecimal inBooks = position["iloscbylo"]->AsDecimal();
    if (&changed == position["iloscjest"])
        PutAmount(position, "ilosc", changed.AsDecimal() - inBooks);
    else
        PutAmount(position, "iloscjest", position["ilosc"]->AsDecimal() + inBooks);
    PutAmount(position, "iloscdo", inBooks);
}

TDecimal DiscountTypedInto(const TField &field, const QString &text, const TDataSet &position, const TDataSet &header)
{
    const TDecimal typed = NumberTypedInto(field, text);
    const QString refusal = DiscountRefusal(PriceQuestionOf(position, header), typed);
    DBScreenApp->ShowMessage(refusal);
    if (!refusal.isEmpty())
        throw EAbort(); // it stays in the cell, to be corrected
    return typed;
}

void TSubOper_Pozycje::DiscountSetText(TField *discount, const QString &text)
{
    BeginWith("rabat", DiscountTypedInto(*discount, text, *Positions().GetDataSet(), *FDocument.GetDataSet()));
}

void TSubOper_Pozycje::FigureSetText(TField *figure, const QString &text)
{
    BeginWith(figure->FieldName(), NumberTypedInto(*figure, text));
}

/// The others follow from it.
void TSubOper_Pozycje::BeginWith(const QString &name, const TDecimal &typed)
{
    TShlPo &position = Positions();
    const TRecalcMode mode = RecalcModeOf(position["Rodzaj_Przeliczenia"]->AsInteger());
    if (const TRecalcMode begins = ModeOfTyped(name, mode); begins != mode)
        position.Set("Rodzaj_Przeliczenia", int(begins));
    position.Set(name, typed);
}

// Goods

void TakeSymbolOfGoods(TDataSet &position, const TDataSet &header)
{
    const QString goods = position["idntowr"]->AsString(), contractor = header["KontrGUID"]->AsString();
    if (goods.isEmpty())
        return;
    const TField *const payer = header.FindField("platnikGUID");
    QString symbol = position["towrsymb"]->AsString(), name = position["towrnazwa"]->AsString();
    TDBPlacesTowary::GetGoodsSymbolNameForKontrah(TSymbolKind(position["TypSymbolow"]->AsInteger()), goods, name,
                                                  symbol, payer ? payer->AsString() : contractor, contractor);
    PutValue(position, "towrsymb", symbol);
    PutValue(position, "towrnazwa", name);
}

void ShowRemarksForSeller(const QVariant &goods)
{
    if (!RemarksForSellerAreShown())
        return;
    const QString remarks =
        SqlWork->GetStringValue({"SELECT uwagi_dla_sprzedajacego FROM TowrNg WHERE GUID = ?", goods});
    if (!remarks.isEmpty())
        DBScreenApp->ShowText("Uwagi dla sprzedającego", remarks);
}

void TSubOper_Pozycje::GoodsChanged(const TDataSet &goods)
{
    TShlPo &position = Positions();
    {
        const QScopedValueRollback busy(FRecalcBusy, true);
        CopyFieldValuesByLists(
            &goods, position.GetDataSet(),
            "Symbol;Nazwa;Vat;Jednostka;Usluga;ilewopakowaniu;katcol0;katcol1;katcol2;katcol3;katcol4;"
            "cena_minimalna;pkwiu;opakowanie_zwrotne;info2;info3;info4;waga;min_ord_quant",
            "TowrSymb;TowrNazwa;IdnVat;Jednostka;Usluga;ilewopakowaniu;kat5;kat6;kat7;kat8;kat9;"
            "cena_minimalna;pkwiu;opakowanie_zwrotne;info2;info3;info4;waga_jedn;min_ord_quant");
        for (const char *const field : {"CzasOczekiwania", "przelicznik_jedn_pom"})
            position.SetIfThere(field, goods[field]->Value());
        // Without one of the goods it keeps the number of the order that the document is for.
        if (const QString info = goods["info"]->AsString(); !info.isEmpty())
            position.Set("info", info.left(position["info"]->Size()));
        if (FDocument.Kind().IsImport())
            position.Set("stawkacla", goods["stawkacla"]->Value());
        if (OPNGInfo.NaliczanieOplatyProduktowej())
            position.Set("oplata_produktowa", goods["oplata_produktowa"]->Value());
        // What was in stock before has the date of its delivery.
        const bool isNew = FDocument.Kind().StockDir == sdReceipt && FDocument.Kind().Side == sdReceipt;
        const int keeps = isNew ? goods["dni_waznosci"]->AsInteger() : 0;
        position.SetIfThere("termin_waznosci", keeps > 0 ? QDate::currentDate().addDays(keeps) : QVariant());
    }
    RecalcByRodzajPrzeliczenia();
    if (FDocument.Interactive)
        ShowRemarksForSeller(position["idntowr"]->Value());
}

// All positions

static QList<TPurchaseShare> PurchaseSharesOf(const TShlPo &position)
{
    QList<TPurchaseShare> shares;
    position.ReadEachPosition([&] {
        constexpr int fixedAsset = 5;
        const int type = position["usluga"]->AsInteger();
        shares += {position["wartnetWal"]->AsDecimal(),
                   position["stawkacla"]->AsDecimal(),
                   position["koszt_nabycia"]->AsDecimal(),
                   position["WartClo"]->AsDecimal(),
                   position["wartnet"]->AsDecimal(),
                   CountsFromGross(RecalcModeOf(position["Rodzaj_Przeliczenia"]->AsInteger())),
                   type <= 0 || type == fixedAsset};
    });
    return shares;
}

bool TSubOper_Pozycje::SpreadsCosts() const
{
    const TDocKindRec &kind = FDocument.Kind();
    // What an invoice takes over has its costs already.
    return kind.Buys() && (kind.Group == dgWarehouse || (!FDocument.IsInvoiceFromWZ() && SpreadsOnInvoices()));
}

void TSubOper_Pozycje::SpreadPurchaseCosts()
{
    if (!SpreadsCosts())
        return;
    TShlPo &position = Positions();
    position.PostIfEditing();
    const TPurchaseCosts costs{.Rate = FDocument["kurs"]->AsDecimal(),
                               .Cost = SpreadsAcquisitionCost() ? RoundTo2(FDocument["koszt_nabycia"]->AsDecimal()) : 0,
                               .Duty = FDocument["wartclo"]->AsDecimal(),
                               .SharesDuty = FDocument.Kind().Abroad || FDocument.Kind().Group == dgWarehouse,
                               .OfNote = FDocument.Kind().Group == dgWarehouse};
    const QList<TPurchaseShare> shares = DistributeOverPositions(PurchaseSharesOf(position), costs);
    const QScopedValueRollback busy(FRecalcBusy, true);
    auto share = shares.begin();
    position.ForEachPosition([&] {
        const bool wasTaxed = costs.OfNote && !position["WartClo"]->AsDecimal().IsZero();
        position.Set("koszt_nabycia", share->Cost);
        position.Set("WartClo", share->Duty);
        position.Set("wartbrt", position["wartbrt"]->AsDecimal() + share->Net - position["wartnet"]->AsDecimal());
        position.Set("wartnet", share->Net);
        if (wasTaxed)
            Reckon();
        ++share;
    });
}
