#include "E_EmailAdressChoice.h"

#include "C_PimAdr.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/data/Collation.h"
#include "platform/forms/Signs.h"

static QString JoinedTexts(QStringList texts, const QString &separator)
{
    texts.removeAll(QString());
    return texts.join(separator);
}

TEEmailAdressChoice::TEEmailAdressChoice(const TEmailAddresses &addresses, const QString &caption,
                                         const QString &contractorGUID)
    : TEOkCancelDlg(caption), FContractorGUID(contractorGUID), FGrid(new TGridList), FPhrase(new QLineEdit)
{
    setObjectName("EEmailAdressChoice");
    CreateRows();
    for (const TEmailAddress &address : addresses)
        Add(address);
    FRows.SetOnFilterRecord([this](TDataSet *) { return IsShown(); });
    Refilter();
    BuildGrid();

    const TChoices contractors = Contractors();
    SetForm(Form{Control(FPhrase, "&Podaj frazę (e-mail, nazwisko, imię etc.)"),
                 Input(FShownContractor, "&Kontrahent:")
                     .Choices(contractors)
                     .Visible([several = contractors.size() > 2] { return several; })
                     .OnChange([this] { Refilter(); }),
                 Control(FGrid), Control(NewSummary()),
                 Input(FShowDuplicates, "Pokaż wszystkie (duplikaty)").OnChange([this] { Refilter(); })});
    connect(FPhrase, &QLineEdit::textChanged, this, [this] {
        FShownContractor = "ALL";
        View()->Refresh();
        Refilter();
    });
    FPhrase->installEventFilter(this);
    new TActionCore(this, {"Dodaj adres ...", "Ctrl+N", {}, [this] { AskForAddress(); }});
    AddSideButton(
        "Dodaj adres ...", [this] { AskForAddress(); }, "list-add")
        ->setToolTip("Ctrl+N");
    if (!HelpServer.isEmpty())
        AddSideButton("&Pomoc", [] {
            DBScreenApp->ShowHelpMessage("Po wybraniu pomocy otwarte zostanie okno z artykułem WIKI",
                                         "HELP_EmailAdressChoice");
        });
}

TEEmailAdressChoice::~TEEmailAdressChoice()
{
    FGrid->SetDataSource(nullptr);
}

void TEEmailAdressChoice::CreateRows()
{
    const auto add = [this](TField *field, const char *name) {
        field->SetFieldName(name);
        field->SetDataSet(&FRows);
    };
    for (const char *const name : {"LP", "duplicate"})
        add(new TIntegerField(&FRows), name);
    for (const char *const name : {"NameDuplicate", "email", "opis", "stanowisko"}) {
        auto *const text = new TStringField(&FRows);
        text->SetSize(1000);
        add(text, name);
    }
    FRows.CreateDataSet();
}

void TEEmailAdressChoice::Add(const TEmailAddress &address)
{
    const bool duplicate = !address.OsobaGUID.isEmpty() &&
                           std::any_of(FAddresses.begin(), FAddresses.end(),
                                       [&](const TEmailAddress &one) { return one.OsobaGUID == address.OsobaGUID; });
    const bool isCompany = address.Typ == TEmailAddress::Company;
    const QString name = duplicate   ? "  " + address.Name.section('(', 0, 0)
                         : isCompany ? JoinedTexts({address.Name, address.KontrNazwa}, " - ")
                                     : address.Name;
    const QString kind = QStringList{"Firmowy", "Służbowy", "Prywatny"}.value(address.Typ);
    FAddresses += address;
    FRows.Append();
    FRows.SetFieldValues("LP;duplicate;NameDuplicate;email;opis;stanowisko",
                         QVariantList{FAddresses.size() - 1, int(duplicate), name, address.Email,
                                      JoinedTexts({kind, address.Opis, isCompany ? "" : address.KontrNazwa}, " "),
                                      address.Stanowisko});
    FRows.Post();
}

TEmailAddress &TEEmailAdressChoice::AddressAt(int row)
{
    return FAddresses[FRows.ValueAt(row, FRows["LP"]).toInt()];
}

void TEEmailAdressChoice::BuildGrid()
{
    FSource.SetDataSet(&FRows);
    FGrid->SetDataSource(&FSource);
    FGrid->SetColumns({Field("NameDuplicate", "Nazwa").Width(36), Field("email", "Adres e-mail").Width(30),
                       Field("opis", "Opis").Width(28), Field("stanowisko", "Stanowisko").Width(16)});
    FGrid->SetEmptyText("Brak adresów");
    FGrid->SetAutoFitColWidths(true);
    FGrid->setMinimumHeight(fontMetrics().height() * 14);
    TDataSetModel &model = *FGrid->Model();
    model.IsChecked = [this](int row) { return AddressAt(row).Checked; };
    model.SetChecked = [this](int row, bool checked) { AddressAt(row).Checked = checked; };
    model.OnGetCellParams = [this](TCellParams &cell) {
        if (cell.Field->FieldName() != "NameDuplicate")
            return;
        const TEmailAddress::TKind kind = AddressAt(cell.Row).Typ;
        cell.Bold = kind == TEmailAddress::Company;
        cell.Icon = QIcon::fromTheme(cell.Bold                         ? "view-pim-contacts"
                                     : kind == TEmailAddress::Business ? "user-identity"
                                                                       : "user-home");
        if (FRows["duplicate"]->AsBoolean())
            cell.Color = palette().placeholderText().color();
    };
    FGrid->SetIndicators(FGrid->GetIndicators() | inCheck);
    FGrid->installEventFilter(this);
}

/// The current address whole, which the columns may have cut.
QLabel *TEEmailAdressChoice::NewSummary()
{
    auto *const summary = new QLabel;
    summary->setTextFormat(Qt::RichText);
    summary->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    const auto follow = [this, summary] {
        if (FRows.IsEmpty())
            return summary->setText(" ");
        const TEmailAddress &address = FAddresses[FRows["LP"]->AsInteger()];
        summary->setText(QString("<b>%1</b>: <u>%2</u> (%3)")
                             .arg(address.Name.toHtmlEscaped(), address.Email.toHtmlEscaped(),
                                  FRows["opis"]->AsString().toHtmlEscaped()));
    };
    connect(&FSource, &TDataSource::DataChange, summary, follow);
    follow();
    return summary;
}

TChoices TEEmailAdressChoice::Contractors() const
{
    TChoices choices;
    QSet<QString> known{""};
    for (const TEmailAddress &address : FAddresses)
        if (!known.contains(address.KontrGUID)) {
            known += address.KontrGUID;
            choices += {address.KontrGUID, address.KontrNazwa, {}};
        }
    std::sort(choices.begin(), choices.end(),
              [](const TChoice &a, const TChoice &b) { return a.Text.localeAwareCompare(b.Text) < 0; });
    choices.prepend({"ALL", "<Pokazuj wszystkich kontrahentów>", {}});
    return choices;
}

static QString TextsOf(const TEmailAddress &address, const QString &separator = " ")
{
    return JoinedTexts({address.Email, address.Name, address.KontrNazwa, address.Opis}, separator);
}

/// A ticked duplicate stays in sight: the message goes there.
bool TEEmailAdressChoice::IsShown() const
{
    const TEmailAddress &address = FAddresses[FRows["LP"]->AsInteger()];
    return (FShowDuplicates || address.Checked || FRows["duplicate"]->AsInteger() == 0) &&
           (FShownContractor == "ALL" || FShownContractor == address.KontrGUID) &&
           (FPhrase->text().isEmpty() || ContainsCollated(TextsOf(address), FPhrase->text()));
}

void TEEmailAdressChoice::Refilter()
{
    FRows.SetFiltered(false);
    FRows.SetFiltered(true);
    FRows.First();
    FPhrase->setProperty(Signs::Lost, FRows.IsEmpty()); // nobody means those out of sight then
}

/// Ticks outlast the phrase. Whoever stands on another address is asked which are meant, as in every list.
bool TEEmailAdressChoice::CanAccept()
{
    QList<TEmailAddress *> hidden;
    QStringList ticked, seen;
    for (int row = 0; row < FRows.RecordCount(); ++row)
        if (AddressAt(row).Checked)
            seen += AddressAt(row).Email;
    for (TEmailAddress &address : FAddresses)
        if (address.Checked) {
            ticked += address.Email;
            if (!seen.contains(address.Email))
                hidden += &address;
        }
    if (hidden.isEmpty() || FRows.IsEmpty() || AddressAt(FRows.RecNo() - 1).Checked)
        return true;
    TEmailAddress &current = AddressAt(FRows.RecNo() - 1);
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Do kogo ma iść ta wiadomość?",
        "Tylko widoczne:\n" + (seen.isEmpty() ? current.Email : seen.join('\n')) +
            "\n\nWszystkie zaznaczone, także te, których teraz nie widać:\n" + ticked.join('\n'),
        mkSeenOrTicked);
    if (answer == mrYes) {
        for (TEmailAddress *const address : std::as_const(hidden))
            address->Checked = false;
        current.Checked |= seen.isEmpty();
    }
    return answer != mrCancel;
}

/// Letters go to the phrase and arrows to the list, wherever the keyboard is; so does a blank with which the phrase
/// would find nobody.
bool TEEmailAdressChoice::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || (watched != FGrid && watched != FPhrase))
        return TEOkCancelDlg::eventFilter(watched, event);
    const auto &key = *static_cast<QKeyEvent *>(event);
    const auto finds = [this](const QString &phrase) {
        return std::ranges::any_of(
            FAddresses, [&](const TEmailAddress &address) { return ContainsCollated(TextsOf(address, "\n"), phrase); });
    };
    if (key.key() == Qt::Key_Space &&
        !(watched == FPhrase && !FPhrase->text().isEmpty() &&
          !key.modifiers().testAnyFlags(Qt::ShiftModifier | Qt::ControlModifier) && finds(FPhrase->text() + ' '))) {
        if (!FRows.IsEmpty())
            AddressAt(FRows.RecNo() - 1).Checked ^= true;
        FGrid->update();
        for (QWidget *const part : FGrid->findChildren<QWidget *>())
            part->update();
    } else if (watched == FPhrase && (key.key() == Qt::Key_Down || key.key() == Qt::Key_Up)) {
        FRows.MoveBy(key.key() == Qt::Key_Down ? 1 : -1);
    } else if (watched == FGrid && !key.text().isEmpty() && key.text().front().isPrint()) {
        FPhrase->setFocus();
        FPhrase->setText(key.text());
    } else {
        return false;
    }
    return true;
}

void TEEmailAdressChoice::AskForAddress()
{
    static const QRegularExpression mailbox(R"(^[^\s@,;<>]+@[^\s@,;<>]+$)");
    QString email;
    do {
        if (!email.isEmpty())
            DBScreenApp->ShowWarning(QString("To nie jest adres e-mail: %1").arg(email));
        if (!DBScreenApp->InputQuery("Adresy E-mail", "Podaj adres:", email))
            return;
        email = email.trimmed();
    } while (!email.contains(mailbox));
    const QString contractor =
        !FContractorGUID.isEmpty() || FRows.IsEmpty() ? FContractorGUID : AddressAt(FRows.RecNo() - 1).KontrGUID;

    const auto known = std::find_if(FAddresses.begin(), FAddresses.end(), [&](const TEmailAddress &one) {
        return one.Email.compare(email, Qt::CaseInsensitive) == 0;
    });
    const int place = known - FAddresses.begin();
    const bool isNew = known == FAddresses.end();
    if (isNew)
        Add({.Email = email, .Name = QString("Adresat: [%1]").arg(email)});
    FAddresses[place].Checked = true;
    FPhrase->clear();
    FShownContractor = "ALL";
    View()->Refresh();
    Refilter();
    FRows.Locate("LP", place);
    if (isNew && !contractor.isEmpty())
        OfferToKeep(email, contractor);
}

void TEEmailAdressChoice::OfferToKeep(const QString &email, const QString &contractorGUID)
{
    TShellEPimExt contacts(okKontrahent, contractorGUID);
    if (SqlWork->GetIntegerValue(
            {"SELECT COUNT(*) FROM kontakty WHERE kontrGUID = ? AND adres = ?", contractorGUID, email}) > 0 ||
        !contacts.OpenForKey({}, omEdit) || contacts.ReadOnly() ||
        !DBScreenApp->AskYesNo("Czy dopisać ten adres e-mail do kontaktów kontrahenta?"))
        return;
    contacts.Append();
    contacts.GetDataSet()->SetFieldValues("typ_medium;adres;opis", QVariantList{int(mdEmail), email, "E-mail"});
    contacts.ApplyChanges();
}
