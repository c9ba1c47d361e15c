#include "FR_PimAdr.h"

#include "C_TelList.h"
#include "E_PimAdr.h"
#include "platform/data/TDataSource.h"

static bool RunContactsEditor(TShellEPimExt &contacts, const QString &recordMode)
{
    TClientDataSet &rows = *contacts.GetDataSet();
    rows.CheckBrowseMode();
    const qint64 before = rows.SavePoint();
    const bool accepted = TEPimAdr(contacts, recordMode).Execute();
    if (!accepted) {
        rows.Cancel();
        rows.SetSavePoint(before);
    }
    contacts.ApplyViewFilter();
    return accepted;
}

bool EditContacts(TOwnerKind kind, const QString &ownerGUID, const QString &mediumGUID, const QString &recordMode)
{
    TShellEPimExt contacts(kind, ownerGUID);
    return !ownerGUID.isEmpty() && contacts.OpenForKey(mediumGUID.isEmpty() ? QVariant() : mediumGUID, omEdit) &&
           RunContactsEditor(contacts, recordMode);
}

/// The active contacts, then those that an older contractor's card keeps as a text.
static TTelList TelListOf(const TShellEPimExt &contacts)
{
    TTelList list;
    const TDataSet &rows = *contacts.GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        rows.ReadRow(row, [&] {
            const int medium = rows["typ_medium"]->AsInteger();
            if (!rows["nieaktywny"]->AsBoolean() && medium <= mdWWW)
                list.Add(TMedium(medium), rows["typ_medium"]->DisplayText(), rows["adres"]->DisplayText());
        });
    if (const TField *const text = contacts.GetMasterShell()->FindField("Kontakty"))
        list.AddLines(text->AsString());
    return list;
}

static void OfferToContact(const TShellEPimExt &contacts)
{
    QMenu menu(QApplication::activeWindow());
    TelListFillPopup(menu, TelListOf(contacts), contacts.OwnerName());
    const QWidget *const button = QApplication::focusWidget();
    menu.exec(button ? button->mapToGlobal(button->rect().bottomLeft()) : QCursor::pos());
}

TFormElement ContactsForm(TShellEPimExt &contacts)
{
    // What is seldom changed is left to the editor, so that Enter leads from one contact straight to the next.
    std::vector<TFormElement> columns{Field("typ_medium"), Field("adres"), Field("opis")};
    if (contacts.OwnerKind == okOsoba)
        columns.push_back(Field("RecordMode"));
    columns.push_back(Field("priorytet").ReadOnly());
    for (const char *const tick : {"nieaktywny", "newsletter"}) {
        columns.push_back(Field(tick));
        columns.back().P.CanWait = true;
    }

    const auto mayChange = [&contacts] { return contacts.IsActive() && !contacts.GetMasterShell()->ReadOnly(); };
    const auto isMailbox = [&contacts] {
        return contacts.HasRecords() && contacts["typ_medium"]->AsInteger() == mdEmail;
    };
    auto *const newsletter = new QPushButton;
    const auto follow = [&contacts, newsletter, mayChange, isMailbox] {
        newsletter->setEnabled(mayChange() && isMailbox());
        newsletter->setText(isMailbox() && contacts["newsletter"]->AsBoolean() ? "Wyłącz newsletter"
                                                                               : "Włącz newsletter");
    };
    follow();
    QObject::connect(contacts.DS(), &TDataSource::DataChange, newsletter, follow);
    QObject::connect(newsletter, &QPushButton::clicked, &contacts, [&contacts] { contacts.ToggleNewsletter(); });

    return Column{
        Grid(contacts.DS(), columns).Lines(8),
        Row{Button("Edytuj kontakty", [&contacts] { RunContactsEditor(contacts, {}); })
                .Icon(QIcon::fromTheme("document-edit"))
                .Hint("Modyfikacja aktualnie wybranego kontaktu  z listy")
                .Enabled(mayChange),
            Button("Skontaktuj się...", [&contacts] { OfferToContact(contacts); }).Icon(ContactIcon(mdTelefon)),
            Control(newsletter)}};
}
