#include "C_PrintedDocument.h"

#include "framework/data/AmountToWordsTranslated.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/D_Kelt.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "shell/start/TOwnerApp.h"

static const TSetting<bool> AlwaysPrefixesTaxNumber("Wydruki", "Zawsze drukuj NIP z prefiksem", false);
static const TSetting<QString> TaxNumberPrefix("Wydruki", "Prefiks_NIPu_firmy", "PL");

QVariant TPrintedDocument::Value(const QString &field) const
{
    const TField *const found = Header && Header->Active() ? Header->FindField(field) : nullptr;
    return found ? found->Value() : QVariant();
}

QString TPrintedDocument::Text(const QString &field) const
{
    return Value(field).toString();
}

int TPrintedDocument::Number(const QString &field) const
{
    return Value(field).toInt();
}

TDecimal TPrintedDocument::Amount(const QString &field) const
{
    const TField *const found = Header && Header->Active() ? Header->FindField(field) : nullptr;
    return found ? found->AsDecimal() : TDecimal();
}

bool TPrintedDocument::IsCorrection() const
{
    return !IsOrder && IsCorrectionKind(Kind) && KindGroup(Kind) != dgWarehouse;
}

bool TPrintedDocument::IsOfMoney() const
{
    return !IsOrder && (KindGroup(Kind) == dgCash || KindGroup(Kind) == dgBank);
}

bool TPrintedDocument::IsPurchase() const
{
    return KindGroup(Kind) == dgPurchases || KindGroup(Kind) == dgOtherPurchases ||
           DocKinds(Kind).IsOrderOf(dpSupplier);
}

bool TPrintedDocument::IsInternalInvoice() const
{
    return !IsOrder && (Kind == dkFakturaWewnetrzna || Kind == dkKorektaWewnetrzna);
}

bool TPrintedDocument::IsOwedByNobody() const
{
    return IsInternalInvoice() || (!IsOrder && KindGroup(Kind) == dgInternal);
}

bool TPrintedDocument::IsOfSupplier() const
{
    return !IsOrder && IsPurchase() && !DocKinds(Kind).IsDeliveryDifference() && !Scenario.startsWith("STZTMGZM_RFV_");
}

bool TPrintedDocument::IsUnderMarginScheme() const
{
    const QStringList marks = Text("jpkflags").split(u';');
    return marks.contains("MR_T") || marks.contains("MR_UZ");
}

QString TPrintedDocument::Said(const QString &polish) const
{
    return IsForeign() ? AppLanguages->TranslateOrKeep(polish, AppLanguages->TargetLanguage) : polish;
}

bool TPrintedDocument::IsExport() const
{
    return QSet{int(dkFakturaEksportowa), int(dkZamowienieEksportowe), int(dkDostawaUE), int(dkKorektaDostawyUE),
                int(dkKorektaEksportu)}
        .contains(Kind);
}

QString TPrintedDocument::Language() const
{
    const QString language = Text("lang_id").toLower();
    return language.isEmpty() ? QString("pl") : language;
}

QString TPrintedDocument::CompanyTaxNumber() const
{
    if (IsExport() || IsForeign() || AlwaysPrefixesTaxNumber())
        return TaxNumberPrefix() + OwnerApp.GetNIPDigits();
    static const QRegularExpression digits("^(...)(...)(..)(..)$");
    return QString(OwnerApp.NIP).replace(digits, "\\1-\\2-\\3-\\4");
}

/// An invoice is one wherever the buyer lives, and whatever he buys.
static bool IsInvoice(int kind)
{
    return kind == dkFaktura || kind == dkDostawaUE || kind == dkFakturaEksportowa || kind == dkSprzedazSrodka;
}

/// As the company calls it. Customers read names, where the office is content with "WZ".
QString KindTitle(int kind, int subKind, bool isAdvance)
{
    if (isAdvance && IsInvoice(kind))
        return "Faktura zaliczkowa";
    static const QHash<QString, QString> names{{"WZ", "Wydanie zewnętrzne WZ"},
                                               {"PZ", "Przyjęcie zewnętrzne PZ"},
                                               {"RW", "Rozchód wewnętrzny RW"},
                                               {"PW", "Przychód wewnętrzny PW"},
                                               {"MM", "Przesunięcie międzymagazynowe MM"},
                                               {"-WZ", "Korekta WZ"},
                                               {"-PZ", "Korekta PZ"},
                                               {"-RW", "Korekta RW"},
                                               {"-PW", "Korekta PW"},
                                               {"KP", "Dowód wpłaty KP"},
                                               {"KW", "Dowód wypłaty KW"}};
    if (kind != dkFaktura && IsInvoice(kind))
        return KindTitle(dkFaktura);
    if (kind == dkKorektaDostawyUE || kind == dkKorektaEksportu)
        return KindTitle(dkKorektaFaktury);
    const QString ofType = M_Kelt ? M_Kelt->GetKindTypeDescription(kind, subKind) : QString(),
                  name = (ofType.isEmpty() ? DocKinds(kind).Name : ofType).trimmed();
    return name.isEmpty() ? DocKindGroupNames.value(DocKinds(kind).Group)
                          : names.value(name, name.left(1).toUpper() + name.mid(1));
}

QString WarehouseSymbol(int kind)
{
    static const QHash<int, QString> symbols{{dkMM, "MM"},      {dkWZ, "WZ"},      {dkRW, "RW"},
                                             {dkPZ, "PZ"},      {dkPW, "PW"},      {dkMinusRW, "RW"},
                                             {dkMinusPW, "PW"}, {dkMinusWZ, "WZ"}, {dkMinusPZ, "PZ"}};
    return symbols.value(kind);
}

QString TPrintedDocument::Title() const
{
    if (const QString wanted = Params["NaglowekFaktury"]; !wanted.isEmpty())
        return wanted;
    static const QHash<QString, QString> ofScenarios{{"STZTMGZM_PROFORMA", "Faktura pro forma"},
                                                     {"STZTMGZM_DRUK_WYKON", "Zlecenie serwisowe"},
                                                     {"STZTMGZM_UMOWY", "Umowa"},
                                                     {"STZTMGZM_CERTYFIKAT", "Certyfikat jakości"},
                                                     {"STZTMGZM_TELEFAX", "Potwierdzenie zamówienia"},
                                                     {"STZTMGZM_RFV_RR", "Faktura VAT RR"},
                                                     {"STZTMGZM_RFV_RR2", "Faktura VAT RR"},
                                                     {"STZTMGZM_RFV_KRR", "Korekta faktury VAT RR"},
                                                     {"STPRN_RFV_Specyfikacja", "Specyfikacja do faktury"},
                                                     {"R_CMR", "List przewozowy CMR"},
                                                     {"R_CMR2", "List przewozowy CMR"}};
    if (ofScenarios.contains(Scenario))
        return ofScenarios[Scenario];
    if (Scenario.startsWith("STZTMGZM_ZAMOWIENIE")) {
        static const QHash<int, QString> titles{{dkZamowienieOdbiorcy, "Potwierdzenie zamówienia"},
                                                {dkZamowienieEksportowe, "Order"},
                                                {dkOferta, "Oferta"},
                                                {dkZlecenieProdukcyjne, "Zlecenie produkcyjne"},
                                                {dkZamowienieWewnetrzne, "Zamówienie wewnętrzne"}};
        return titles.value(Kind, "Zamówienie");
    }
    return KindTitle(Kind, SubKind, IsAdvance());
}

bool TPrintedDocument::IsAdvance() const
{
    return !IsOrder && IsInvoice(Kind) && Number("zaliczkowa") != 0;
}

QString TPrintedDocument::NumberOf(bool ofWarehouse) const
{
    const TDocGroup group = KindGroup(Kind);
    return Text(IsOrder                               ? "nrdokfin"
                : group == dgCash                     ? "nrdokkas"
                : group == dgBank                     ? "nrraportu"
                : ofWarehouse || group == dgWarehouse ? "nrdokmag"
                                                      : "nrdokfin");
}

QString TPrintedDocument::InWords(const TDecimal &amount) const
{
    const QString language = Language(), symbol = Currency(),
                  currency = symbol != u"PLN" && !symbol.isEmpty() ? symbol
                             : IsForeign()                         ? "PLN"
                                                                   : "zł.";
    return language == u"ru" ? AmountToWordsTranslated(wmDigits, currency, language, amount.Abs())
           : IsForeign()     ? AmountAbroad(language, currency, amount.Abs())
                             : AmountOnPaper(currency, amount);
}
