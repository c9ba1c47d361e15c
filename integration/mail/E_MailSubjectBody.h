#pragma once

#include "C_MailAccounts.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/forms/TFormDialog.h"

class QListWidget;
class QTextEdit;

/// A message before it goes. The window stays until it has gone, and says why it did not.
class TEMailSubjectBody : public TFormDialog
{
public:
    /// The account chosen becomes the first.
    TEMailSubjectBody(TMail &mail, TMailAccounts &accounts, const QString &failure);

    /// Answers what went wrong, if anything.
    std::function<QString()> OnSend;
    std::function<void(QStringList &recipients)> OnChooseRecipients;

    /// True when it was sent.
    bool Execute();

protected:
    void reject() override;
    bool CanAccept() override;
    TModalResult AskToKeep() override;

private:
    TFormElement Head();
    TFormElement Text();
    TFormElement AttachmentButtons();
    void ChooseRecipients();
    void AddFile(const QString &path);

    TMail &FMail;
    TMailAccounts &FAccounts;
    QString FAccountKey, FTo, FCc, FBcc, FFailure;
    QListWidget *const FFiles;
    QTextEdit *FPage = nullptr; // of a letter in HTML
};

QString MailAccountCaption(const TMailAccount &account);
