#include "FR_DetalPim.h"

#include "C_PhoneNumber.h"
#include "FR_PimAdr.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"
#include "shell/places/TDBPlaces.h"

/// The only one, or that which the user chooses; empty for none.
static QString OneOfAddresses(const QStringList &addresses, const QString &caption)
{
    return addresses.value(addresses.size() > 1 ? DBScreenApp->ChooseRadio(caption, addresses) : 0);
}

TFRDetalPim::TFRDetalPim(TShellDetalPim &contacts) : TFDetailList(contacts), FContacts(contacts)
{
    SetStoredId(contacts.OwnerKind == okOsoba ? "FFRDetalPim_HR" : "FFRDetalPim1");
    LoadLayout();
    GL()->SetEmptyText("Kliknij dwukrotnie aby dodać numery telefonów, e-mail, etc.");
    AddCommands();
    auto &master = static_cast<TClientDataSetBrowseShell &>(*contacts.GetMasterShell());
    (new TBxMasterDataListener(this, master.DS(), master.KeyFieldName))->AddListenerFrame<TFDetailList>(this);
    GL()->installEventFilter(this);
    GL()->viewport()->installEventFilter(this);
}

/// Enter and a double click count also where there is no row yet.
bool TFRDetalPim::eventFilter(QObject *watched, QEvent *event)
{
    if (!GL()->IsOpenedBy(*event) && (event->type() != QEvent::MouseButtonDblClick || watched != GL()->viewport()))
        return TFDetailList::eventFilter(watched, event);
    EditCurrentContacts();
    return true;
}

void TFRDetalPim::AddCommands()
{
    const auto has = [this](const char *column) {
        return [this, column] { return !FContacts.Addresses(column).isEmpty(); };
    };
    const auto open = [this](const char *column, bool (*opener)(const QString &)) {
        return [this, column, opener] {
            if (const QString address = OneOfAddresses(FContacts.Addresses(column), "Wybierz adres");
                !address.isEmpty())
                opener(address);
        };
    };
    const auto seesPersons = [] { return TPlaces::CanOpen(siHR); };
    const TCommand commands[]{
        {.Caption = "Edytuj kontakt",
         .Execute = [this] { EditCurrentContacts(); },
         .Icon = "document-edit",
         .Enabled = [this] { return FContacts.IsActive(); }},
        {.Caption = "Edytuj dane osoby (grupy)",
         .Execute = [this] { EditHolder(); },
         .Visible = seesPersons,
         .Enabled = [this] { return FContacts.HasRecords(); }},
        {.Caption = "Edytuj dane osób (grup) widocznych w widoku...",
         .Execute = [this] { TPlaces::Place(siHR)->Browse(FContacts.MasterKey()); },
         .Visible = [this, seesPersons] { return FContacts.OwnerKind == okKontrahent && seesPersons(); },
         .Enabled = [this] { return FContacts.IsActive(); }},
        {.Caption = "Wyślij...",
         .Key = "F9",
         .Execute = open("A_Email", OpenMailTo),
         .Icon = "mail-send",
         .Enabled = has("A_Email")},
        {.Caption = "Przejdź na tę stronę WWW",
         .Execute = open("A_www", OpenWebAddress),
         .Icon = "globe",
         .Enabled = has("A_www")},
        {.Caption = "Wybierz numer telefonu....",
         .Execute = [this] { Call(); },
         .Icon = "call-start",
         .Enabled = [has] { return has("A_Tel")() || has("A_Gsm")(); }},
    };
    QList<QAction *> actions;
    for (const TCommand &command : commands)
        actions += new TActionCore(this, command);
    AddMenuActions(actions);
}

QString TFRDetalPim::Current(const QString &column) const
{
    return FContacts.HasRecords() ? FContacts[column]->AsString() : QString();
}

void TFRDetalPim::EditCurrentContacts()
{
    if (const QString person = Current("OsobaGUID"); !person.isEmpty())
        EditContacts(okOsoba, person, {}, Current("KontrGUID").isEmpty() ? "OO" : "OK");
    else
        EditContacts(FContacts.OwnerKind, FContacts.MasterKey());
}

void TFRDetalPim::EditHolder()
{
    if (const QString person = Current("OsobaGUID"); !person.isEmpty())
        TPlaces::Place(siHR)->ModifyItem(person, omEdit);
    else
        TPlaces::Place(siKontrahent)->ModifyItem(Current("KontrGUID"), omEdit);
}

void TFRDetalPim::Call()
{
    const QString contractor = Current("KontrGUID");
    const QString number =
        OneOfAddresses(FContacts.Addresses("A_Tel") + FContacts.Addresses("A_Gsm"), "Wybierz numer telefonu");
    if (!number.isEmpty())
        ShowPhoneNumber(contractor, number, Current("Nazwa_NazwiskoImiona"));
}
