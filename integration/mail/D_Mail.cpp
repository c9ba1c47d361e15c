#include "D_Mail.h"

#include <QThread>

#include "C_MailManager.h"
#include "C_MailSenderServer.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/window/TIdleLock.h"

using namespace std::chrono_literals;

TModule<TApplicationMailSender> DMail{ssModules};

TApplicationMailSender::TApplicationMailSender()
{
    ApplicationMailSender = this;
    FNextLook.setSingleShot(true);
    FNextLook.callOnTimeout(this, &TApplicationMailSender::LookAtQueue);
    FNextLook.start(1min);
}

TApplicationMailSender::~TApplicationMailSender()
{
    ApplicationMailSender = nullptr;
    if (!FSending)
        return;
    FSending->requestInterruption();
    FSending->wait();
    TApplication::Safely([this] { NoteSent(); });
}

bool TApplicationMailSender::SendDirect(TMail mail)
{
    return TMAIL_GUI_Manager(std::move(mail)).SendDirect();
}

void TApplicationMailSender::SendDirectPlain(TMail mail)
{
    TMAIL_GUI_Manager(std::move(mail)).SendDirectPlain();
}

void TApplicationMailSender::SendQueuedSoon()
{
    FNextLook.start(0);
}

void TApplicationMailSender::LookAtQueue()
{
    if (FSending && !FSending->isFinished())
        return FNextLook.start(100ms);
    FNextLook.start(1min);
    if (FSending)
        NoteSent();
    const QVariantList next = SqlWork->GetRowValues("CALL com_mailer_queue_tools('TAKE', 0, '')");
    if (const qint64 number = next[0].toLongLong())
        SendQueued(number);
    if (const QString lost = next[1].toString(); !lost.isEmpty())
        FLost += (FLost.isEmpty() ? "" : "\n\n") + lost;
    if (!FLost.isEmpty() && !TIdleLock::Locked)
        DBScreenApp->ShowWarning("Nie wysłano poczty zleconej serwerowi:\n\n" + std::exchange(FLost, {}));
}

static std::pair<TSmtpServer, TLetter> QueuedLetter(qint64 number)
{
    const auto head = SqlWork->OpenQuery({"CALL com_mailer_queue_tools('LETTER', ?, '')", number});
    const bool isInvoice = (*head)["akcja"]->AsString() == u"SEND_OPER";
    const TMailAccount account = MailAccountsFor({.FromCompany = true, .EInvoice = isInvoice}).value(0);
    if (account.Key.isEmpty())
        throw EError(NoSenderFound);
    TLetter letter{.FromName = account.Sender,
                   .From = account.Address,
                   .To = SplitMailAddresses((*head)["adres"]->AsString()),
                   .Subject = (*head)["opis"]->AsString(),
                   .Body = (*head)["tresc"]->AsString()};
    for (const auto files = SqlWork->OpenQuery({"CALL com_mailer_queue_tools('FILES', ?, '')", number}); !files->Eof();
         files->Next()) {
        if ((*files)["dokument"]->IsNull())
            throw EError("Wydruk, który miał być załącznikiem, został usunięty.");
        letter.Files += {(*files)["Nazwa"]->AsString(), (*files)["dokument"]->Value().toByteArray()};
    }
    if (letter.Body.isEmpty())
        letter.Body = EnclosureText;
    // What is for one person's eyes goes to nobody else.
    return {ServerOf(account), WithCompanyAdditions(letter, isInvoice, !(*head)["poufny"]->AsBoolean())};
}

void TApplicationMailSender::SendQueued(qint64 number)
{
    FNumber = number;
    FFailure.clear();
    FUnconfirmed = false;
    try {
        const auto [server, letter] = QueuedLetter(number);
        FSending.reset(QThread::create([this, server = server, letter = letter] {
            try {
                SendBySmtp(server, letter, [] { return !QThread::currentThread()->isInterruptionRequested(); });
            } catch (const EAbort &) {
                FFailure = "Program zamknięto w trakcie wysyłania.";
            } catch (const EError &error) {
                FFailure = error.Message();
                FUnconfirmed = dynamic_cast<const EUnconfirmedLetter *>(&error);
            }
        }));
        FSending->start();
    } catch (const EError &error) {
        FFailure = error.Message();
        NoteSent();
    }
    FNextLook.start(100ms);
}

void TApplicationMailSender::NoteSent()
{
    SqlWork->ExecSQL(
        {"CALL com_mailer_queue_tools(?, ?, ?)", FUnconfirmed ? "UNCONFIRMED" : "DONE", FNumber, FFailure});
    FSending.reset();
}
