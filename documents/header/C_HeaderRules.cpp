#include "C_HeaderRules.h"

#include "C_DocumentCurrency.h"
#include "C_VatDate.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_NgPo.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TLookupSql.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"

static const TLookupSql DaysToPay("SELECT idn, dni FROM platnosc", "idn", "dni");
static const TSetting<int> ExpectedPaymentDelay("Kontrah", "DniPowiekszeniaDatyPlatnosciOczekiwanej", 0);

void SetExpectedPaymentDate(TDataSet &header, const QString &dateField)
{
    if (const QDate day = header[dateField]->AsDate(); day.isValid() && ExpectedPaymentDelay() >= 0)
        PutValue(header, "dataplatnosci_oczekiwana", day.addDays(ExpectedPaymentDelay()));
}

THeaderRules::THeaderRules(TShlOperacje &header) : FHeader(header)
{
    connect(header.GetDataSet(), &TDataSet::AfterInsert, this, [this] { FIsDueTyped = false; });
    connect(header.GetDataSet(), &TDataSet::AfterEdit, this, &THeaderRules::LookAtDueDate);
    header.OnChange("sposobplatn", [this](TField *) { DueDateFollows(); });
    header.OnChange("datawystaw", [this](TField *) {
        if (!FIsDueTyped)
            DueDateFollows();
    });
    header.OnChange("dataplatnosci", [this](TField *) {
        LookAtDueDate();
        SetExpectedPaymentDate(*FHeader.GetDataSet(), "dataplatnosci");
    });
    header.OnChange("datawplywu;datasprzed;korekta_data_potw", [this](TField *date) { VatDayFollows(*date); });
    header.OnChange("Waluta", [this](TField *) { HeaderCurrencyChanged(*FHeader.GetDataSet()); });
    LetRateFollow(header);
}

static QDate UsualDueDate(const TDataSet &header)
{
    const QDate issued = header["datawystaw"]->AsDate();
    if (!issued.isValid())
        return {};
    TLookupList days = DaysToPay;
    days.TextOf = [](const QVariant &added) { // by somebody else, a moment ago
        return added.toInt() == 0 ? QString()
                                  : SqlWork->GetStringValue({"SELECT dni FROM platnosc WHERE idn = ?", added});
    };
    return issued.addDays(LookupText(days, header["sposobplatn"]->Value()).toInt());
}

QDate TypedDueDate(const TDataSet &header)
{
    const QDate due = header["dataplatnosci"]->AsDate();
    return due == UsualDueDate(header) ? QDate() : due;
}

void THeaderRules::LookAtDueDate()
{
    FIsDueTyped = TypedDueDate(*FHeader.GetDataSet()).isValid();
}

void THeaderRules::DueDateFollows()
{
    if (const QDate due = UsualDueDate(*FHeader.GetDataSet()); due.isValid())
        FHeader.Set("dataplatnosci", due);
}

void THeaderRules::VatDayFollows(const TField &date)
{
    TDataSet &header = *FHeader.GetDataSet();
    const auto [day, isAsked] = VatDayAfter(header, date.FieldName().toLower());
    if (!day.isValid())
        return;
    if (FHeader.Interactive && isAsked &&
        !DBScreenApp->AskYesNo(
            QString("Czy przepisać wartość \"%1\" do pola <Data rozliczeń VAT>?").arg(day.toString(Qt::ISODate))))
        Q_EMIT VatDateIsTyped();
    else if (FHeader.Interactive || !IsPurchase(FHeader.Kind()) || !PurchasesStartWithoutVatDate())
        PutValue(header, "data_vat", day);
}

/// Only a published one: what was typed or corrected stays. What is paid in another currency would come to another
/// amount there, so it stays once something is paid.
static void RateFollowsDay(TDataSet &header)
{
    const int paidIn = header["Waluta_rozliczen"]->AsInteger();
    const bool isConverted = paidIn != header["Waluta"]->AsInteger();
    if (IsCorrectionDocument(header) || (isConverted && header["CRozliczone"]->AsDecimal() != 0))
        return;
    if (!header["tabela_kursow"]->AsString().isEmpty())
        TakePublishedRate(header);
    if (isConverted && paidIn != 0)
        ChangeSettlementCurrency(header, paidIn);
}

void LetRateFollow(TShlOperacje &header)
{
    header.OnChange("datawystaw;datasprzed", [&header](TField *) { RateFollowsDay(*header.GetDataSet()); });
    header.OnChange("kurs", [&header](TField *rate) {
        NameTypedRate(*header.GetDataSet());
        if (header["Waluta_rozliczen"]->AsInteger() == header["Waluta"]->AsInteger())
            header.Set("kurs_rozliczen", rate->Value());
    });
}
