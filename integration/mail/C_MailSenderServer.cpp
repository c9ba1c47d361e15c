#include "C_MailSenderServer.h"

#include <QSaveFile>

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/contacts/C_PhoneNumber.h"
#include "platform/data/EError.h"

static const TSetting<bool> AsksForReceipts("Mail", "mail_domyslnie_potwierdzenie_odbioru", true);
static const TSetting<bool> CopiesToUser("Mail", "Ukryta kopia maila do nadawcy", false);
static const TSetting<bool> CopiesToAccount("Mail", "Kopia maila do nadawcy", false);
static const TSetting<QString> BlindCopy("Mail", "Ukryta kopia maila", "");
static const TSetting<QString> BlindCopyOfInvoices("Mail", "Ukryta kopia maila eFV", "");
static const TSetting<QString> FolderOfInvoices("Mail", "Kopia zalacznika PDF eFV w katalogu", "");
static const TMemoSetting MailFooter("Mail", "Stopka dopisywana na koniec tresci maila", "");

TLetter WithCompanyAdditions(TLetter letter, bool eInvoice, bool blindCopiesAllowed)
{
    if (!blindCopiesAllowed)
        letter.Bcc.clear();
    else if (letter.Bcc.isEmpty())
        letter.Bcc = SplitMailAddresses(eInvoice ? BlindCopyOfInvoices() : BlindCopy());
    const QString footer = MailFooter();
    if (eInvoice || footer.size() <= 1)
        return letter;
    const QString text = "\n\n--\n" + footer + '\n';
    if (!IsHtmlPage(letter.Body)) {
        letter.Body += text;
        return letter;
    }
    const qsizetype end = letter.Body.lastIndexOf("</body>", -1, Qt::CaseInsensitive); // a page may leave it out
    letter.Body.insert(end < 0 ? letter.Body.size() : end, text.toHtmlEscaped().replace('\n', "<br>"));
    return letter;
}

static TLetter::TFile ReadAttachment(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw EError("Nie można odczytać załącznika " + path);
    return {QFileInfo(path).fileName(), file.readAll()};
}

TMailSenderServer::TMailSenderServer(const TMailAccount &account, const TMail &mail)
    : FServer(ServerOf(account)), FEInvoice(mail.EInvoice),
      FBlindCopiesAllowed(mail.BlindCopiesAllowed || mail.SendMode == smBlindCopies), FBlank{.FromName = account.Sender,
                                                                                             .From = account.Address,
                                                                                             .AsksReadReceipt =
                                                                                                 !mail.NoReadReceipt &&
                                                                                                 AsksForReceipts(),
                                                                                             .AsksDeliveryReceipt =
                                                                                                 mail.ServerReceipt}
{
    for (const QString &path : mail.Attachments)
        FBlank.Files += ReadAttachment(path);
}

void TMailSenderServer::SendMail(const TLetter &letter)
{
    Deliver(WithCompanyAdditions(letter, FEInvoice, FBlindCopiesAllowed));
    KeepInvoices();
    if (CopiesToUser()) {
        const QString own = SqlWork->GetStringValue({"SELECT PIM_Contact_Of(?, ?)", User->GetUserGUID(), int(mdEmail)});
        FMissedOwnAddress = own.isEmpty();
        if (!own.isEmpty())
            CopyToSender(letter, own);
    }
    if (CopiesToAccount())
        CopyToSender(letter, letter.From);
}

void TMailSenderServer::Deliver(const TLetter &letter) const
{
    SendBySmtp(FServer, letter, [] {
        DBScreenApp->ProcessMessages();
        return !DBScreenApp->ProgressCancelled();
    });
}

void TMailSenderServer::KeepInvoices()
{
    const QString folder = FolderOfInvoices();
    if (!FEInvoice || folder.size() <= 3)
        return;
    for (const TLetter::TFile &invoice : FBlank.Files) {
        QSaveFile copy(QDir(folder).filePath(invoice.Name));
        if (!copy.open(QIODevice::WriteOnly) || copy.write(invoice.Content) < 0 || !copy.commit())
            FWarnings += "Nie mogę zapisać pliku: \n" + copy.fileName();
    }
}

/// The letter itself has gone, whatever becomes of this.
void TMailSenderServer::CopyToSender(const TLetter &letter, const QString &address)
{
    TLetter copy = FBlank;
    copy.To = {address};
    copy.Subject = "Mail do: " + (letter.To.isEmpty() ? letter.Bcc : letter.To).join(", ") + ": " + letter.Subject;
    copy.Body = letter.Body;
    copy.AsksReadReceipt = copy.AsksDeliveryReceipt = false;
    try {
        Deliver(copy);
    } catch (const EError &error) {
        FWarnings += QString("Wiadomość wysłano, ale jej kopii do %1 nie.\n%2").arg(address, error.Message());
    }
}
