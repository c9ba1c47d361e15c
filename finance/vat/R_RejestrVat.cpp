#include "R_RejestrVat.h"

#include "framework/data/SqlWork.h"
#include "reports/print/TRAutoPresentRep.h"

TModule<TRRejVatPresentRep> RRejVatPresentRep{ssModules};

TRRejVatPresentRep::TRRejVatPresentRep()
{
    TRAutoPresentRep::SetPresenter("REJVAT", this);
}

const TShellRejestrVat &TRRejVatPresentRep::Register() const
{
    const auto *const list = qobject_cast<TShellRejestrVat *>(SourceShell.data());
    return list ? *list : *FOfDocument;
}

bool TRRejVatPresentRep::OpenPresentData()
{
    if (!SourceShell) {
        const QVariantList document = SqlWork->GetRowValues(
            {"SELECT RV_Id, IFNULL(data_vat, datawystaw) FROM opng WHERE GUID = ?", GetObjectKeyText()});
        const QDate day = document.value(1).toDate();
        FOfDocument = std::make_unique<TShellRejestrVat>();
        FOfDocument->SetPeriod({day.year(), day.month(), 1}, {day.year(), day.month(), day.daysInMonth()});
        if (!FOfDocument->OpenRegister(document.value(0).toInt() != 0 ? document[0].toInt() : 2021))
            return false;
    }
    AddReportData("frDBRejestrVat", Register().GetDataSet());
    OpenReportData("frDBStawkiVat", Register().RatesSQL());
    return true;
}

void TRRejVatPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    if (name == "V_Rejestr")
        value = Register().RegisterName();
    else if (name == "V_BezOdliczenia")
        value = Register().HasVatNotDeducted();
    else if (name == "V_Filtr")
        value = Register().GetFilterCaption().simplified();
}

void TRRejVatPresentRep::FinishPresent()
{
    TRPresentRepPersist::FinishPresent();
    FOfDocument.reset();
}
