#include "FR_Email.h"

#include "E_EmailAdressChoice.h"

TEmailAddresses EmailAddressesOf(const TDataSet &rows)
{
    TEmailAddresses addresses;
    QSet<QString> known;
    const auto text = [&](const char *column) { return rows[column]->AsString(); };
    for (int row = 0; row < rows.RecordCount(); ++row)
        rows.ReadRow(row, [&] {
            const QString key = text("OsobaGUID") + text("email").toLower();
            if (known.contains(key))
                return;
            known += key;
            addresses += {text("email"),
                          text("name"),
                          text("opis"),
                          TEmailAddress::TKind(rows["typ"]->AsInteger()),
                          text("KontrGUID"),
                          text("OsobaGUID"),
                          text("KontrNazwa"),
                          rows.FindField("stanowisko") ? text("stanowisko") : QString(),
                          text("checked").toInt() > 0};
        });
    return addresses;
}

QStringList CheckedEmails(const TEmailAddresses &addresses)
{
    QStringList emails;
    for (const TEmailAddress &address : addresses)
        if (address.Checked)
            emails += address.Email;
    emails.removeDuplicates();
    return emails;
}

bool ChooseEmailAddresses(TEmailAddresses &addresses, const QString &caption, const QString &contractorGUID)
{
    TEEmailAdressChoice dialog(addresses, caption, contractorGUID);
    if (!dialog.Execute())
        return false;
    addresses = dialog.Addresses();
    return true;
}

bool EditMailSubjectBody(QString &subject, QString &body, const QString &information)
{
    TFormDialog dialog("Nowa wiadomość");
    dialog.setObjectName("EMailSubjectBody");
    dialog.SetForm(Form{Text(information).Heading().Visible([&] { return information.size() > 2; }),
                        Group("Temat wiadomości", Input(subject).Width(80).Wide()),
                        Group("Treść wiadomości ", Input(body).Lines(14))});
    dialog.AddButton("&Wyślij", mrOk);
    dialog.AddButton("&Anuluj", mrCancel);
    // Cancelling puts the old texts back, and a long letter is not to be lost by one key.
    QString lastSubject = subject, lastBody = body;
    QObject::connect(dialog.View(), &TFormView::Changed, &dialog, [&] { lastSubject = subject, lastBody = body; });
    const bool send = dialog.exec() == mrOk;
    if (!send)
        subject = lastSubject, body = lastBody;
    return send;
}
