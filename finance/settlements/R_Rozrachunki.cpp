#include "R_Rozrachunki.h"

#include <QScopedValueRollback>

#include "C_Rozrachunki.h"
#include "framework/data/SqlWork.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/data/TSQLDataSet.h"
#include "printing/documents/C_DocumentAccounts.h"
#include "printing/documents/C_PrintedDocument.h"
#include "reports/print/TPresentAgent.h"
#include "reports/print/TRAutoPresentRep.h"

TModule<TRRozrachunkiPresentRep> RRozrachunkiPresentRep{ssModules};

TRRozrachunkiPresentRep::TRRozrachunkiPresentRep()
{
    TRAutoPresentRep::SetPresenter("ROZRACH", this);
}

bool TRRozrachunkiPresentRep::PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell,
                                           const QString &params, const QVariant &optionA, const QVariant &optionB,
                                           TPresentMode mode)
{
    const auto *const list = dynamic_cast<const TShellRozrachunki *>(shell);
    const QScopedValueRollback day(FDay, list ? list->Day() : QDate());
    QVariantList documents;
    QHash<QString, QString> payers;
    const auto rows = SqlWork->OpenQuery({"SELECT MIN(o.GUID) AS GUID, IFNULL(k.Symbol, '') AS Symbol FROM opng o "
                                          "LEFT JOIN kontrah k ON k.GUID = o.platnikGUID WHERE o.GUID IN (?) "
                                          "GROUP BY o.platnikGUID ORDER BY k.Symbol",
                                          shell->ChosenKeys()});
    for (; !rows->Eof(); rows->Next()) {
        documents += (*rows)["GUID"]->AsString();
        payers[(*rows)["GUID"]->AsString()] = (*rows)["Symbol"]->AsString();
    }
    const auto present = [&](const QVariant &document, const QString &more) {
        return PresentObject(scenario, document, params + ';' + more, optionA, optionB, mode);
    };
    return documents.size() > 1
               ? PresentEach(
                     documents, mode, [&](const QVariant &document) { return payers[document.toString()]; }, present)
               : present(documents.value(0), {});
}

bool TRRozrachunkiPresentRep::OpenPresentData()
{
    AnswerQuestion("DZIEN", FDay.isValid() ? QVariant(FDay) : QVariant(""));
    if (!TRCallPresentRep::OpenPresentData())
        return false;
    if (Rows && !Rows->IsEmpty()) {
        // The server mails it to the payer, who may be another than the buyer.
        ExternalShell.TableName = "kontrah";
        ExternalShell.KeyValue = (*Rows)["adresatGUID"]->AsString();
        FLanguage.Speak((*Rows)["lang_id"]->AsString());
    }
    return true;
}

/// Each currency has its own.
static QString AccountsFor(const TDataSet &row)
{
    const auto payer = SqlWork->OpenClientDataSet(
        {"SELECT idn AS kontridn, DomyslnyBank, lang_id, ? AS Waluta FROM kontrah WHERE GUID = ?",
         row["idn_waluty"]->AsInteger(), row["adresatGUID"]->AsString()});
    TPrintedDocument invoice;
    invoice.Kind = dkFaktura;
    invoice.Header = payer.get();
    invoice.Params.Set("Seryjna", "1"); // nobody is asked for a bank
    return BankAccountsOf(invoice);
}

/// The variables are about the row that is being printed.
void TRRozrachunkiPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRCallPresentRep::GetVariable(name, value);
    if (name == "V_StanNa")
        value = FDay.isValid() ? FDay : QDate::currentDate();
    if (Rows && !Rows->IsEmpty()) {
        const TDataSet &row = *Rows;
        if (name == "V_KontaBankowe")
            value = AccountsFor(row);
        else if (name == "V_DocRodzaj")
            value = KindTitle(row["rodzaj"]->AsInteger(), row["rodzaj_typ"]->AsInteger(),
                              row["zaliczkowa"]->AsInteger() != 0);
    }
    FLanguage.Translate(value);
}

void TRRozrachunkiPresentRep::FinishPresent()
{
    FLanguage.End();
    TRCallPresentRep::FinishPresent();
}
