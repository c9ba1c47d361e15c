#include "FR_EditNgKontrah.h"

#include <QApplication>
#include <QDialog>

#include "E_PrzypiszOsobeWizard.h"
#include "documents/header/C_SubOperKontrahOP.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/C_EKontrah.h"
#include "masterdata/contractors/C_Nip24.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/Colours.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedWork.h"

TFEditNgKontrah::TFEditNgKontrah(TDataSource &header, int hostSysId) : FHeader(header), FHostSysId(hostSysId) {}

TDataSet &TFEditNgKontrah::Header() const
{
    return *FHeader.DataSet();
}

/// Empty for a field that such headers lack.
QString TFEditNgKontrah::Value(const QString &field) const
{
    const TField *const found = FHeader.DataSet() && Header().Active() ? Header().FindField(field) : nullptr;
    return found ? found->AsString() : QString();
}

void TFEditNgKontrah::Write(const QString &field, const QVariant &value)
{
    TFieldRef(Header()[field]).Assign(value);
}

// The description

TFormElement TFEditNgKontrah::KontrahLookup()
{
    TFormElement lookup = Lookup(KontrahField, Role + ":", DBPlacesKontrahent()->GetDiscountDataSet());
    lookup.P.Required = IsRequired;
    return lookup.Width(24)
        .OnChange([this] {
            if (const QWidget *const other = GoneTo(); !other || other == FView->ControlOf(KontrahField))
                AfterKontrahChoice();
        })
        .Choose([this] { ChooseKontrah(); }, "Wybierz pozycję z listy kontrahentów")
        .Enabled(CanChange);
}

TFormElement TFEditNgKontrah::KontrahRow()
{
    return Row{KontrahLookup(), Text([this] {
                                    const QString nip = Value("kontrnip");
                                    QStringList known{Value("kontradres"), nip.isEmpty() ? nip : "NIP " + nip};
                                    known.removeAll(QString());
                                    return known.join(", ");
                                }).Wide()};
}

TFormElement TFEditNgKontrah::Describe()
{
    const auto when = [](bool shown) { return [shown] { return shown; }; };
    // Left out, and not only hidden: the server would be asked for their names.
    const auto onlyIf = [](bool shown, const TFormElement &element) { return shown ? element : Column{}; };
    const TFormElement payer = Lookup(PlatnikField, "Płatnik:", Lookups::Contractors())
                                   .Choose([this] { ChoosePlatnik(); }, "Wybierz płatnika");
    const TFormElement agent = Lookup(AkwizytorField, "Akwizytor:", Lookups::Contractors("akwizytor"))
                                   .Choose([this] { ChooseAkwizytor(); }, "Wybierz akwizytora");
    return Row{Column{ContractorBox(), TermsBox()}.Enabled(CanChange),
               Column{onlyIf(ShowsPlatnik, Group{"Płatnik", payer}.Enabled(CanChange)),
                      onlyIf(ShowsAkwizytor, Group{"Akwizytor", agent}),
                      Group{"Odbiór dokumentu", Field("odbierajacy", "Odbierający:").Wide().Optional()}.Visible(
                          when(ShowsOdbior)),
                      AccountBox(), Addresses.Describe([this] { return Value(KontrahField); }, CanChange)}};
}

TFormElement TFEditNgKontrah::ContractorBox()
{
    const auto byPattern = [this] {
        Choose(KontrahField, [](QVariant &key) { return DBPlacesKontrahent()->FindByPattern(key); });
    };
    const auto byDocument = [this] {
        Choose(KontrahField, [](QVariant &key) { return DBPlacesKontrahent()->FindByDocumentNumber({}, key); });
    };
    const auto hasService = [] { return !NipStatusAddress().isEmpty() || !VIESAddress().isEmpty(); };
    const auto hasPerson = [this] { return Header().FindField("ogk_GUID") != nullptr; };
    return Group{"Kontrahent",
                 KontrahLookup(),
                 Field("kontrnazwa", "Nazwa:").Wide().Width(40),
                 Field("kontradres", "&Adres:").Wide().Width(40),
                 Row{Field("kontrnip", "&NIP:").Width(16),
                     Button("Weryfikacja płatnika vat", [this] { VerifyVatPayer(); }).Visible(hasService)},
                 Row{Button("Szukaj na serwerze", byPattern), Button("&Szukaj wg operacji", byDocument),
                     Button("Przypisz osobę", [this] { AssignPerson(); })
                         .Hint("Osoba lub grupa przypisana do pozycji")
                         .Visible(hasPerson),
                     Button("Odepnij osobę", [this] { Write("ogk_GUID", ""); }).Visible([this, hasPerson] {
                         return hasPerson() && !AssignedPerson().isEmpty();
                     })},
                 Text([this] { return AssignedPerson(); }).Visible([this, hasPerson] {
                     return hasPerson() && !AssignedPerson().isEmpty();
                 })};
}

TFormElement TFEditNgKontrah::TermsBox()
{
    const TChoices financialKinds{{0, "Sprzedaż bezrachunkowa - paragon lub zestaw.sprz."},
                                  {1, "Sprzedaż - Faktura VAT"},
                                  {50, "Sprzedaż eksportowa - Faktura VAT Eksportowa"}};
    return Group{"Warunki", Lookup("kontrklasacenowa", "Klasa cenowa:", Lookups::PriceClasses).Optional(),
                 Field("kontrrabat", "Rabat:").Format(PercentFormat).Width(8).ReadOnly().Optional(),
                 Field("rodzaj2", "Wyst.dok.finansowy:").Choices(financialKinds).Optional().Visible([this] {
                     return ShowsFinancialKind;
                 })};
}

TFormElement TFEditNgKontrah::AccountBox()
{
    FAccountLabel = new QLabel;
    FAccountLabel->setTextFormat(Qt::PlainText);
    FAccountLabel->setMargin(FAccountLabel->fontMetrics().height() / 4);
    return Group{"Rachunek bankowy", Control(FAccountLabel),
                 Row{Button("Rachunki bankowe kontrahenta", [this] { ChooseAccount(); }).Enabled([this] {
                         return CanChange() && !Payer().isEmpty();
                     }),
                     Button("Usuń rachunek bankowy", [this] { Write("IdnRachunku", 0); }).Enabled([this] {
                         return CanChange() && FAccount != 0;
                     })}}
        .Visible([this] { return HasAccountBox(); });
}

void TFEditNgKontrah::ShowIn(TFormView &view)
{
    FView = &view;
    FContractor = Value(KontrahField);
    FPayer = Payer();
    ShowBlocked();
    ShowAccount();
    connect(&FHeader, &TDataSource::DataChange, this, &TFEditNgKontrah::HeaderChanged, Qt::UniqueConnection);
}

void TFEditNgKontrah::ShowAddresses(const QString &objectGUID, const QString &objectKind)
{
    if (!objectKind.isEmpty())
        Addresses.Open(objectGUID, objectKind, Value(KontrahField));
}

void TFEditNgKontrah::HeaderChanged(const TField *field)
{
    const bool otherContractor = std::exchange(FContractor, Value(KontrahField)) != Value(KontrahField);
    const bool otherPayer = std::exchange(FPayer, Payer()) != Payer();
    // Without a field the whole row is another, as after a cancelled change: its account is right.
    if (field && (otherContractor || otherPayer) && Value("IdnRachunku").toInt() != 0)
        Write("IdnRachunku", 0);
    if (otherContractor) {
        Addresses.ShowOf(FContractor);
        ShowBlocked();
    }
    if (FAccount != Value("IdnRachunku").toInt())
        ShowAccount();
}

void TFEditNgKontrah::ShowBlocked()
{
    const bool blocked = !FContractor.isEmpty() &&
                         SqlWork->GetIntegerValue({"SELECT Blokujsprzedaz FROM kontrah WHERE GUID = ?", FContractor});
    for (const QString &name : {KontrahField, QString("kontrnazwa"), QString("kontradres")})
        if (QWidget *const control = FView ? FView->ControlOf(name) : nullptr) {
            QPalette colours;
            if (blocked)
                colours.setColor(QPalette::Text, LegibleOn(colours.base().color(), ErrorColour));
            control->setPalette(colours);
        }
}

// Choosing

bool TFEditNgKontrah::Choose(const QString &field, const std::function<bool(QVariant &key)> &search)
{
    QVariant key = Value(field);
    if (!search(key))
        return false;
    if (key.toString() != Value(field))
        Write(field, key);
    return true;
}

bool TFEditNgKontrah::ChooseKontrah()
{
    const QScopedValueRollback supplies(NewContractorSupplies, Role == u"Dostawca" || Role == u"Sprzedający");
    const QString former = Value(KontrahField);
    const QMap<QString, QString> before = IdentityOnCard(former);
    if (!Choose(KontrahField, [](QVariant &key) { return DBPlacesKontrahent()->Choose(key, "Wybierz kontrahenta"); }))
        return false;
    // He may have mended the card there, and what the document has from it.
    const QMap<QString, QString> now =
        former == Value(KontrahField) ? IdentityOnCard(former) : QMap<QString, QString>();
    for (const auto &[field, text] : now.asKeyValueRange())
        if (text != before[field] && Value(field) == before[field])
            Write(field, text);
    AfterKontrahChoice();
    return true;
}

/// When he was refused, another has to be named. First comes the answer to what is asked about him.
void TFEditNgKontrah::AfterKontrahChoice()
{
    Later(this, [this] {
        const QWidget *const other = QApplication::activeModalWidget();
        const bool isOver = other && !other->isAncestorOf(FView);
        if (const auto *const question = isOver ? qobject_cast<const QDialog *>(other) : nullptr)
            connect(question, &QDialog::finished, this, &TFEditNgKontrah::AfterKontrahChoice, Qt::SingleShotConnection);
        else if (!isOver) // else he has gone to something else
            Value(KontrahField).isEmpty() ? FView->GoTo(KontrahField) : KontrahChosen();
    });
}

bool TFEditNgKontrah::ChoosePlatnik()
{
    return Choose(PlatnikField, [](QVariant &key) { return DBPlacesKontrahent()->Choose(key, "Wybierz płatnika"); });
}

bool TFEditNgKontrah::ChooseAkwizytor()
{
    return Choose(AkwizytorField,
                  [](QVariant &key) { return DBPlacesKontrahent()->ChooseAkwizytor(key, "Wybierz akwizytora"); });
}

QString TFEditNgKontrah::AssignedPerson()
{
    if (const QString person = Value("ogk_GUID"); person != FPerson) {
        FPersonName =
            SqlWork->GetStringValue({"SELECT TRIM(CONCAT(Imiona, ' ', Nazwisko)) FROM osoby WHERE GUID = ?", person});
        FPerson = person;
    }
    return FPersonName;
}

void TFEditNgKontrah::AssignPerson()
{
    if (QString person; TEWyborOsoby::Run(Value(KontrahField), person))
        Write("ogk_GUID", person);
}

// The bank account

QString TFEditNgKontrah::Payer() const
{
    return Value(PlatnikField).isEmpty() ? Value(KontrahField) : Value(PlatnikField);
}

bool TFEditNgKontrah::HasAccountBox() const
{
    static const TDocGroups paidByUs{dgPurchases, dgOtherPurchases, dgInternal, dgBank, dgSettlements};
    return Header().FindField("IdnRachunku") && paidByUs.contains(KindGroup(Value("rodzaj").toInt())) &&
           User->HasRight("Operacje_wybor_rachunku_kontrahenta");
}

void TFEditNgKontrah::ChooseAccount()
{
    const auto account =
        TPlaces::Place(siRachBankowe)
            ->ChooseRecord({.Current = Value("IdnRachunku").toInt(), .Column = "idn", .Context = Payer()});
    if (!account)
        return;
    if ((*account)["nieaktywny"]->AsInteger() > 0)
        return DBScreenApp->ShowWarning("Rachunek nieaktywny nie zostanie przypisany.");
    Write("IdnRachunku", (*account)["idn"]->Value());
}

void TFEditNgKontrah::ShowAccount()
{
    FAccount = Value("IdnRachunku").toInt();
    if (!FAccountLabel)
        return;
    const QVariantList account =
        FAccount == 0
            ? QVariantList()
            : SqlWork->GetRowValues(
                  {"SELECT NrRachunku, DATE(data_weryfikacji), status_weryfikacji FROM rachbankowe WHERE idn = ?",
                   FAccount});
    FAccountLabel->setAutoFillBackground(!account.isEmpty());
    if (account.isEmpty())
        return FAccountLabel->setText("(nie wybrano)");
    const QString status = account[2].toString(), verified = (PlainText(account[1]) + " " + status).trimmed();
    FAccountLabel->setText(account[0].toString() + "\n" + (verified.size() < 2 ? "Brak weryfikacji!" : verified));
    QPalette colours;
    if (account[1].isNull() || !status.startsWith(u"OK"))
        colours.setColor(QPalette::Window, GroundOf(colours, account[1].isNull() ? UnsavedGround : ErrorGround));
    FAccountLabel->setPalette(colours);
}

// The tax number

void TFEditNgKontrah::VerifyVatPayer()
{
    const QString nip = Value("kontrnip").trimmed(), contractor = Value(KontrahField);
    if (nip.size() < 2)
        return DBScreenApp->ShowMessage("Brak Nip-u!");
    const auto status = AskVatStatus(nip);
    if (!status)
        return;

    constexpr int checked = 300;
    const QString report = status->Report.join("; ");
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        {"UPDATE kontrah SET vat = ?, validvat_date = CURDATE() WHERE GUID = ?", int(status->IsPayer), contractor});
    EventLog->WriteText(siKontrahent, checked, report, "kontrah", contractor);
    EventLog->WriteText(FHostSysId, checked, report, {}, Value("GUID"));
    save.Commit();
    DBPlacesKontrahent()->RefreshRows({contractor});
    if (IsPolishNip(nip) && Header().FindField("validvat_date"))
        Write("validvat_date", QDate::currentDate());
    DBScreenApp->ShowMessage(status->Report.join(u'\n'));
}
