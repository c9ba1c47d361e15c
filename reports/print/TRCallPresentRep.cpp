#include "TRCallPresentRep.h"

#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/props/Texts.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"

TModule<TRCallPresentRep> RCallPresentRep;

bool TRCallPresentRep::OpenPresentData()
{
    // Confirmations that an office has received a document
    if (IsScenario("UPO"))
        return !OpenReportData("frxCALLCDS1", "CALL e_doc_tools('print.upo.select', '', '', '', '', '', '', '', '')")
                    .IsEmpty();
    if (IsScenario("UPO_Z_WERSJI_DOK"))
        return !OpenReportData("frxCALLCDS1",
                               {"CALL e_doc_tools('print.upo.select.from.poz', ?, '', '', '', '', '', '', '')",
                                GetObjectKeyText()})
                    .IsEmpty();

    if (SourceShell)
        AddReportData("frxCALLSHELL", SourceShell->GetDataSet());
    QStringList names;
    for (int call = 1; call <= 10; ++call)
        names += "frxCALLCDS" + QString::number(call);
    Rows = OpenCalls(names);
    const TField *const addressee = Rows && !Rows->IsEmpty() ? Rows->FindField("adresatGUID") : nullptr;
    FAddressee = addressee ? addressee->AsString() : QString();
    return true;
}

/// What tells a customer of his accounts goes where his invoices go.
TMail TRCallPresentRep::NewMail()
{
    TMail mail = TRPresentRepPersist::NewMail();
    if (!FAddressee.isEmpty()) {
        mail.AddressSourceKind = "F";
        mail.AddressSources = {FAddressee};
    }
    return mail;
}

/// How the list that is printed was sorted and filtered.
void TRCallPresentRep::GetVariable(const QString &name, QVariant &value)
{
    if (name == "V_Filtr")
        value = SourceShell && SourceShell->HasRecords()
                    ? ConcatWithSeparator(SourceShell->GetSortCaption(), SourceShell->GetFilterCaption(), "\n")
                    : QString();
    TRPresentRepPersist::GetVariable(name, value);
}
