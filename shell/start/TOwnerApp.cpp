#include "TOwnerApp.h"

#include "framework/data/SqlWork.h"
#include "framework/props/CompanySettings.h"
#include "framework/props/JClasses.h"

static const TSetting<int> CompanyTown("DaneFirmy", "Miasto", 0);
static const TSetting<QString> CompanyStreet("DaneFirmy", "Ulica", "");
static const TSetting<QString> CompanyHouse("DaneFirmy", "Nr_domu", "");
static const TSetting<QString> CompanyFlat("DaneFirmy", "Nr_lokalu", "");
static const TSetting<QString> CompanyAddressInfo("DaneFirmy", "Address Info", "");
static const TSetting<QString> CompanyPostalCode("DaneFirmy", "Kod_poczt", "");
static const TSetting<QString> CompanyNIP("DaneFirmy", "NIP", "");
static const TSetting<QString> CompanyREGON("DaneFirmy", "REGON", "");
static const TSetting<QString> CompanyBank("DaneFirmy", "Bank", "");
static const TSetting<QString> CompanyPhone("DaneFirmy", "OurPhone", "");
static const TSetting<QString> CompanyFax("DaneFirmy", "OurFax", "");
static const TSetting<QString> CompanyMail("DaneFirmy", "OurMail", "");
static const TMemoSetting CompanyContact("DaneFirmy", "Contact", "");
static const TMemoSetting CompanyInvitation("DaneFirmy", "Zapraszamy", "");
static const TMemoSetting CompanyAccounts("DaneFirmy", "Konta", "");
static const TSetting<QString> PlaceOfIssue("", "Place", "");
static const TSetting<int> BranchNumber("", "Oddzial", 0);

TOwnerApp OwnerApp;

static QString StreetWithNumber()
{
    QStringList house{CompanyHouse(), CompanyFlat()};
    house.removeAll({});
    return QString(CompanyStreet() + ' ' + house.join('/')).trimmed();
}

/// In one line, as printouts show it when the company has not worded it itself.
static QString WholeAddress(const QString &street, const QString &postalCode, const QString &city)
{
    QStringList address{street, QString(postalCode + ' ' + city).trimmed()};
    address.removeAll({});
    return address.join(", ");
}

void TOwnerApp::Load()
{
    Name = CompanyName().isEmpty() ? "Właściciel Nieznany" : CompanyName();
    Street = StreetWithNumber();
    PostalCode = CompanyPostalCode();
    City = SqlWork->GetStringValue({"SELECT NazwaMiasta FROM Miasta WHERE idn = ?", CompanyTown()});
    AddressInfo = CompanyAddressInfo();
    if (AddressInfo.isEmpty())
        AddressInfo = WholeAddress(Street, PostalCode, City);
    NIP = CompanyNIP();
    REGON = CompanyREGON();
    Bank = CompanyBank();
    Phone = CompanyPhone();
    Fax = CompanyFax();
    Mail = CompanyMail();
    Contact = CompanyContact();
    Invitation = CompanyInvitation();
    Accounts = CompanyAccounts();

    // A workstation can stand in a branch: its own settings come first.
    const QSettings workstation;
    const auto own = [&](const char *key, const QString &otherwise) {
        const QString value = workstation.value(QStringLiteral("Info/") + key).toString();
        return value.isEmpty() ? otherwise : value;
    };
    Name = own("NazwaFirmy", Name);
    Place = own("Miejsce wystawienia", PlaceOfIssue().isEmpty() ? City : PlaceOfIssue());
    Branch = own("Oddzial", {});
    BranchAddress = own("Adres oddzialu", {});
    BranchNo = BranchNumber();
    if (!std::exchange(FCompared, true))
        CompareWithOlderData();
}

void TOwnerApp::CompareWithOlderData()
{
    const struct
    {
        const char *Key;
        const QString &Value;
        const char *Text;
    } pairs[] = {
        {"Name", Name, "\"Nazwa firmy\" (klucz \"Name\" i \"Pelna_nazwa\" muszą być takie same)"},
        {"Code", PostalCode, "\"Kod pocztowy firmy\" (klucz \"Kod_poczt\" i \"Code\" muszą być identyczne)"},
        {"Miasto", City, "\"Miasto firmy\""},
        {"NIP", NIP, "\"NIP firmy\""},
        {"Regon", REGON, "\"REGON firmy\""},
        {"OurPhone", Phone, "\"Telefon firmy\""},
        {"OurFax", Fax, "\"Faks firmy\""},
        {"OurMail", Mail, "\"Adres e-mail firmy\""},
    };
    QStringList differences;
    for (const auto &pair : pairs)
        if (SettingsRegistry->KeyExists(pair.Key, "Owner") &&
            SettingsRegistry->ReadString(pair.Key, {}, "Owner").compare(pair.Value, Qt::CaseInsensitive) != 0)
            differences += QString::fromUtf8(pair.Text);
    if (!differences.isEmpty())
        DBScreenApp->ShowInfo(
            QStringLiteral("Prosimy poprawić następujące pola w programie Centrum OvraNet:\n%1\n\nBez poprawienia "
                           "powyższych niezgodności program może nieprawidłowo prezentować dane firmowe.")
                .arg(differences.join(u'\n')));
}
