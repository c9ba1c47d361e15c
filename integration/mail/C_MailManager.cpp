#include "C_MailManager.h"

#include "C_CRM2Historia.h"
#include "C_MailSenderServer.h"
#include "E_MailSubjectBody.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

TMAIL_GUI_Manager::TMAIL_GUI_Manager(TMail mail) : FMail(std::move(mail)), FAccounts(MailAccountsFor(FMail))
{
    FMail.Attachments.removeDuplicates();
    if (FMail.Body.isEmpty() && !FMail.Attachments.isEmpty())
        FMail.Body = EnclosureText;
    LoadAddresses();
}

bool TMAIL_GUI_Manager::SendDirect()
{
    if (FAccounts.isEmpty()) {
        DBScreenApp->ShowHelpMessage(FMail.FromCompany ? NoSenderFound
                                                       : "Brak zdefiniowanego przynajmniej jednego konta nadawcy\n"
                                                         "Zakłada je administrator serwera poleceniem "
                                                         "\"verolan-admin nadawca\".",
                                     "HELP_SMTPBrakNadawcy");
        return false;
    }
    if (FMail.ChooseRecipients && !ChooseRecipients(FMail.To))
        return false;
    const bool hasRecipients = !(FMail.To + FMail.Cc + FMail.Bcc).isEmpty();
    QString failure;
    if (!FMail.EditMessage && hasRecipients) {
        if (!ChooseSenderAccount())
            return false;
        if (failure = Send(); failure.isEmpty())
            return TellOfCopies(), true;
    }
    const bool sent = EditMessage(failure);
    TellOfCopies();
    if (!sent && FMayHaveGone && FMail.AccountOfSeries) // told of with the others
        throw EUnconfirmedLetter("Serwer poczty nie potwierdził przyjęcia wiadomości; nie wiadomo, czy doszła.");
    return sent;
}

void TMAIL_GUI_Manager::SendDirectPlain()
{
    if (FAccounts.isEmpty())
        throw EError(NoSenderFound);
    if (FMail.To.isEmpty())
        FMail.To = CheckedEmails(FOffered);
    if (const QString failure = Send(); !failure.isEmpty())
        throw EError(failure);
}

// Preparing

void TMAIL_GUI_Manager::LoadAddresses()
{
    QSet<QString> known;
    for (const QString &source : FMail.AddressSources) {
        const auto rows = SqlWork->OpenQuery({"CALL crm_GetMailAddr_For(?, ?, 0)", FMail.AddressSourceKind, source});
        const auto text = [&](const char *column) { return (*rows)[column]->AsString(); };
        const auto number = [&](const char *column) { return (*rows)[column]->AsInteger(); };
        for (; !rows->Eof(); rows->Next()) {
            const QString whose = text("OsobaGUID") + text("email");
            if (known.contains(whose))
                continue;
            known += whose;
            FOffered += {.Email = text("email"),
                         .Name = text("name"),
                         .Opis = text("opis"),
                         .Typ = TEmailAddress::TKind(number("typ")),
                         .KontrGUID = text("KontrGUID"),
                         .OsobaGUID = text("OsobaGUID"),
                         .KontrNazwa = text("KontrNazwa"),
                         .Checked = text("checked") == u"1"};
            if (!FAddressees.contains(text("email")))
                FAddressees[text("email")] = {TAddressee::TKind(number("Rodzaj")),
                                              TAddressee::TGender(number("Gender")), text("Pol_name"),
                                              text("KontrNazwa"), text("OsobaGUID")};
        }
    }
}

bool TMAIL_GUI_Manager::ChooseSenderAccount()
{
    QString *const ofSeries = FMail.AccountOfSeries;
    const auto known = ofSeries ? std::ranges::find(FAccounts, *ofSeries, &TMailAccount::Key) : FAccounts.end();
    if (known != FAccounts.end())
        FAccounts.move(known - FAccounts.begin(), 0);
    if (known != FAccounts.end() || FAccounts.size() == 1)
        return true;
    QStringList captions;
    for (const TMailAccount &account : FAccounts)
        captions += MailAccountCaption(account);
    const int chosen = DBScreenApp->ChooseRadio("Wybierz konto przez które wysyłasz...", captions);
    if (chosen < 0)
        return false;
    FAccounts.move(chosen, 0);
    if (ofSeries)
        *ofSeries = FAccounts.first().Key;
    return true;
}

/// The ticks are those of who stands in the message already. Whoever loses his gets none.
bool TMAIL_GUI_Manager::ChooseRecipients(QStringList &recipients)
{
    QStringList others = recipients;
    for (TEmailAddress &address : FOffered)
        if (!recipients.isEmpty())
            address.Checked = others.removeIf([&](const QString &one) {
                return one.compare(address.Email, Qt::CaseInsensitive) == 0;
            }) > 0;
    const bool ofOneContractor =
        (FMail.AddressSourceKind == u"K" || FMail.AddressSourceKind == u"F") && FMail.AddressSources.size() == 1;
    if (!ChooseEmailAddresses(FOffered, "Wybierz konto e-mail", ofOneContractor ? FMail.AddressSources[0] : QString()))
        return false;
    CollectEmailAddresses(FOffered, others);
    recipients = others;
    return true;
}

bool TMAIL_GUI_Manager::EditMessage(const QString &failure)
{
    if (FMail.To.isEmpty() && !FMail.ChooseRecipients)
        FMail.To = CheckedEmails(FOffered);
    // One that the server may have taken is no unsent one.
    const auto told = [this](const QString &reason) {
        return reason.isEmpty() || FMayHaveGone ? reason : "Wiadomość nie została wysłana.\n" + reason;
    };
    TEMailSubjectBody window(FMail, FAccounts, told(failure));
    window.OnSend = [&] { return told(Send()); };
    if (!FOffered.isEmpty())
        window.OnChooseRecipients = [this](QStringList &recipients) { ChooseRecipients(recipients); };
    return window.Execute();
}

// Sending

QString TMAIL_GUI_Manager::Send()
{
    DBScreenApp->ProgressStart(akCopyFiles, "Wysyłanie poczty...");
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressSetCancelVisible(true);
    try {
        if (EnvelopeOf({.To = FMail.To, .Cc = FMail.Cc, .Bcc = FMail.Bcc}).isEmpty())
            return "Nie podano adresu odbiorcy.";
        TMailSenderServer post(FAccounts.first(), FMail);
        const auto remember = qScopeGuard([&] {
            FWarnings += post.Warnings();
            FMissedOwnAddress |= post.MissedOwnAddress();
        });
        if (FMail.SendMode == smEachHisOwn && FMail.Cc.isEmpty() && FMail.Bcc.isEmpty())
            return SendEachHisOwn(post);
        SendOneLetter(post);
        return {};
    } catch (const EAbort &) {
        return "Wysyłanie przerwano.";
    } catch (const EError &error) {
        FMayHaveGone |= dynamic_cast<const EUnconfirmedLetter *>(&error) != nullptr;
        return error.Message();
    }
}

/// An address that nobody is known to have is greeted as a company.
TLetter TMAIL_GUI_Manager::LetterFor(const TMailSenderServer &post, const QString &address) const
{
    TLetter letter = post.Blank();
    TAddressee addressee = FAddressees.value(address);
    letter.Subject = PersonaliseText(FMail.Subject, addressee);
    if (IsHtmlPage(FMail.Body))
        for (QString *const name : {&addressee.Name, &addressee.ContractorName})
            *name = name->toHtmlEscaped();
    letter.Body = PersonaliseText(FMail.Body, addressee);
    return letter;
}

void TMAIL_GUI_Manager::SendOneLetter(TMailSenderServer &post)
{
    TLetter letter = LetterFor(post, FMail.To.size() == 1 ? FMail.To.first() : QString());
    letter.Cc = FMail.Cc;
    letter.Bcc = FMail.Bcc;
    const bool isBlind = FMail.SendMode != smOneLetter && FMail.To.size() > 1;
    (isBlind ? letter.Bcc : letter.To) += FMail.To;
    DBScreenApp->ProgressShowBar(false);
    post.SendMail(letter);
}

QString TMAIL_GUI_Manager::SendEachHisOwn(TMailSenderServer &post)
{
    FMail.To.removeDuplicates();
    const QStringList recipients = FMail.To;
    QStringList failures;
    DBScreenApp->ProgressSetRange(0, int(recipients.size()));
    for (int done = 0; const QString &address : recipients) {
        DBScreenApp->ProgressSetPosition(
            done, QString("Wysyłanie wiadomości (%1 z %2)").arg(done + 1).arg(recipients.size()));
        ++done;
        TLetter letter = LetterFor(post, address);
        letter.To = {address};
        QString failure;
        try {
            post.SendMail(letter);
            FMail.To.removeOne(address);
        } catch (const EAbort &) {
            throw;
        } catch (const EError &error) { // the others get theirs
            FMayHaveGone |= dynamic_cast<const EUnconfirmedLetter *>(&error) != nullptr;
            failure = error.Message();
            failures += address + ": " + failure;
        }
        LogSentMail(address, failure);
    }
    return failures.join(u'\n');
}

void TMAIL_GUI_Manager::LogSentMail(const QString &address, const QString &failure) const
{
    if (!FMail.LogSource.isEmpty())
        AddContactLogMail(FMail.LogSource, FAddressees.value(address).PersonKey, failure, failure.isEmpty(), address);
}

void TMAIL_GUI_Manager::TellOfCopies()
{
    FWarnings.removeDuplicates();
    DBScreenApp->ShowWarning(FWarnings.join("\n\n"));
    if (FMissedOwnAddress)
        DBScreenApp->ShowHelpMessage(
            "Zalogowany użytkownik nie ma zdefiniowanego firmowego adresu email w kontaktach, a włączony jest klucz "
            "\"Ukryta kopia maila do nadawcy\".\nProsimy poprawić.. więcej pod przyciskiem pomocy online",
            "Brak_email_nadawcy");
}
