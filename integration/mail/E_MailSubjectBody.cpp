#include "E_MailSubjectBody.h"

#include <QListWidget>
#include <QPushButton>
#include <QTextEdit>

#include "framework/props/JClasses.h"
#include "platform/forms/Signs.h"

QString MailAccountCaption(const TMailAccount &account)
{
    return QString("%1 <%2>, %3")
        .arg(account.Sender, account.Address, account.OfCompany ? "Firmowe" : "Konto użytkownika");
}

TEMailSubjectBody::TEMailSubjectBody(TMail &mail, TMailAccounts &accounts, const QString &failure)
    : TFormDialog("Nowa wiadomość"), FMail(mail), FAccounts(accounts), FAccountKey(accounts.first().Key),
      FTo(mail.To.join(", ")), FCc(mail.Cc.join(", ")), FBcc(mail.Bcc.join(", ")), FFailure(failure),
      FFiles(new QListWidget(this))
{
    setObjectName("EMailSubjectBody");
    for (const QString &path : mail.Attachments)
        AddFile(path);
}

bool TEMailSubjectBody::Execute()
{
    SetForm(Form{::Text([this] { return FFailure; }).Heading().Visible([this] { return !FFailure.isEmpty(); }), Head(),
                 Text(), Control(FFiles, "Załączniki:"), AttachmentButtons()});
    // A letter cannot be called back, so Enter only leads to the next field.
    AddButton("&Wyślij", mrOk)->setDefault(false);
    AddButton("&Anuluj", mrCancel);
    connect(View(), &TFormView::Changed, this, [this] { setProperty(Signs::Typed, true); });
    if (!FTo.isEmpty() && FFailure.isEmpty()) // he writes, and the addresses stay
        View()->GoTo(FMail.Subject.isEmpty() ? View()->ControlOf("temat") : FPage ? FPage : View()->ControlOf("tresc"));
    return exec() == mrOk;
}

TFormElement TEMailSubjectBody::Head()
{
    TChoices accounts;
    for (const TMailAccount &account : FAccounts)
        accounts += {account.Key, MailAccountCaption(account)};
    TFormElement to = Input(FTo, "&Do:").Width(80).Wide().Hint("Kilka adresów rozdziel przecinkami");
    if (OnChooseRecipients)
        to.Choose([this] { ChooseRecipients(); }, "Wybierz konto e-mail");
    return Column{to, Row{Input(FCc, "&Kopia:").Wide(), Input(FBcc, "&Ukryta kopia:").Wide()},
                  Input(FAccountKey, "&Nadawca:").Choices(accounts).Wide().Required(),
                  Input(FMail.Subject, "&Temat wiadomości:").Named("temat").Wide()};
}

TFormElement TEMailSubjectBody::Text()
{
    if (!IsHtmlPage(FMail.Body))
        return Input(FMail.Body, "Treść wiadomości:").Named("tresc").Lines(12);
    FPage = new QTextEdit;
    FPage->setHtml(FMail.Body);
    FPage->setTabChangesFocus(true);
    FPage->setMinimumHeight(fontMetrics().height() * 14);
    connect(FPage, &QTextEdit::textChanged, this, [this] { setProperty(Signs::Typed, true); });
    return Control(FPage, "Treść wiadomości:");
}

TFormElement TEMailSubjectBody::AttachmentButtons()
{
    FFiles->setFlow(QListView::LeftToRight);
    FFiles->setWrapping(true);
    FFiles->setResizeMode(QListView::Adjust);
    FFiles->setFixedHeight(fontMetrics().height() * 4);
    const auto show = [this] {
        if (const QListWidgetItem *const file = FFiles->currentItem())
            DBScreenApp->ShellOpen(file->toolTip());
    };
    connect(FFiles, &QListWidget::itemDoubleClicked, this, show);
    connect(FFiles, &QListWidget::currentRowChanged, this, [this] { View()->Refresh(); });
    const auto add = [this] {
        if (QString path; DBScreenApp->OpenFileDialog(path, {}, "Wszystkie pliki|*"))
            AddFile(path);
    };
    const auto hasFile = [this] { return FFiles->currentItem() != nullptr; };
    return Row{Button("Dodaj plik...", add), Button("Pokaż", show).Enabled(hasFile),
               Button("Usuń", [this] { delete FFiles->currentItem(); }).Enabled(hasFile)};
}

void TEMailSubjectBody::AddFile(const QString &path)
{
    const QFileInfo file(path);
    auto *const item = new QListWidgetItem(
        QIcon::fromTheme("mail-attachment"),
        QString("%1 (%2)").arg(file.fileName(), QLocale().formattedDataSize(file.size(), 0, QLocale::DataSizeSIFormat)),
        FFiles);
    item->setToolTip(path);
    if (View())
        FFiles->setCurrentItem(item);
}

void TEMailSubjectBody::ChooseRecipients()
{
    QStringList recipients = SplitMailAddresses(FTo);
    OnChooseRecipients(recipients);
    FTo = recipients.join(", ");
    View()->Refresh();
}

/// What stands in the field that he is still in counts too.
void TEMailSubjectBody::reject()
{
    if (View()->IsTyping())
        setProperty(Signs::Typed, true);
    TFormDialog::reject();
}

/// A letter is kept by sending it, which nobody means by "Tak" there.
TModalResult TEMailSubjectBody::AskToKeep()
{
    return DBScreenApp->AskYesNo("Wiadomość nie została wysłana.\nCzy porzucić to, co w niej wpisano?", false)
               ? mrNo
               : mrCancel;
}

bool TEMailSubjectBody::CanAccept()
{
    FMail.To = SplitMailAddresses(FTo);
    FMail.Cc = SplitMailAddresses(FCc);
    FMail.Bcc = SplitMailAddresses(FBcc);
    FMail.Attachments.clear();
    for (int file = 0; file < FFiles->count(); ++file)
        FMail.Attachments += FFiles->item(file)->toolTip();
    FMail.Attachments.removeDuplicates();
    std::stable_partition(FAccounts.begin(), FAccounts.end(),
                          [this](const TMailAccount &account) { return account.Key == FAccountKey; });

    if (FPage && FPage->document()->isModified())
        FMail.Body = FPage->toHtml();

    FFailure = OnSend();
    FTo = FMail.To.join(", ");
    View()->Refresh();
    if (!FFailure.isEmpty())
        View()->HoldTyping(true); // the right address belongs in its field, not in the letter
    return FFailure.isEmpty();
}
