#include "C_MailAccounts.h"

#include "framework/data/SqlWork.h"
#include "framework/props/CompanySettings.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/login/Installation.h"
#include "shell/login/TDMain.h"

static TMailAccounts MailAccountsOfUser()
{
    const QString company = CompanyShortName();
    TMailAccounts accounts;
    for (const auto rows = SqlWork->OpenQuery("CALL user_account_tools('SELECT', '')"); !rows->Eof(); rows->Next()) {
        const TDataSet &row = *rows;
        const bool ofCompany = row["Publiczny"]->AsBoolean();
        accounts +=
            {.Key = row["GUID"]->AsString(),
             .Address = row["mail"]->AsString(),
             .Sender = ofCompany ? company : row["Nazwisko"]->AsString(),
             .OfCompany = ofCompany,
             .ForInvoices = row["eFV"]->AsBoolean(),
             .Server = {row["serverName"]->AsString(), row["serverPort"]->AsInteger(), row["login"]->AsString()}};
    }
    return accounts;
}

TMailAccounts MailAccountsFor(const TMail &mail)
{
    TMailAccounts accounts = MailAccountsOfUser();
    accounts.removeIf([&](const TMailAccount &account) {
        return mail.AccountKey.isEmpty() ? mail.FromCompany && !account.OfCompany : account.Key != mail.AccountKey;
    });
    // The account for invoices is the only one for them, and the last for anything else.
    const auto others = std::stable_partition(accounts.begin(), accounts.end(), [&](const TMailAccount &account) {
        return account.ForInvoices == mail.EInvoice;
    });
    if (mail.EInvoice && others != accounts.begin())
        accounts.erase(others, accounts.end());
    return accounts;
}

TSmtpServer ServerOf(const TMailAccount &account)
{
    // Its administrator may have mended it while the letter was being written.
    const TMailAccounts known = MailAccountsOfUser();
    const auto now = std::ranges::find(known, account.Key, &TMailAccount::Key);
    TSmtpServer server = now == known.end() ? account.Server : now->Server;
    const QString answer = SqlWork->GetStringValue({"CALL user_account_tools('PASSWORD', ?)", account.Key});
    server.Password = Unsealed(DMain->JConnection.ReadAnswer(answer));
    return server;
}
