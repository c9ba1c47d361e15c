#include "C_EKontrah.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "platform/data/TSqlResult.h"

static const TSetting<bool> NewContractorIsOfOwnGroup("Kontrah", "Inicjuj_grupe_upr_kontrah", true);
static const TSetting<int> DefaultPriceClass("OPNGINFOPATH", "Domyslna_klasa_cen", 1);
static const TSetting<int> DefaultPayment("OPNGINFOPATH", "Kontrahent domyslny sposob platnosci", 1);
static const TSetting<int> NewContractorIsCustomer("OPNGINFOPATH", "Kontrahent domyslnie jest odbiorca", 1);
static const TSetting<int> NewContractorIsInactive("OPNGINFOPATH", "Kontrahent domyslnie jest nieaktywny", 0);
static const TSetting<int> NewContractorsBank("Kontrah", "Domyslny_bank_dla_nowego_kontrahenta", 0);
static const TSetting<TDecimal> SmallestTransfer("Kontrah", "Minimalna_kwota_przelewu", 0);
static const TSetting<bool> RefusesTwinContractors("Kontrahent", "kontr_blokada_powtorzenia_symbolu", false);

TShlEKontrah::TShlEKontrah()
{
    SetupShell(kmRecord, "K", "GUID");
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
}

TSqlText TShlEKontrah::GetDefaultSQL()
{
    return "SELECT K.* FROM kontrah K";
}

void TShlEKontrah::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const QDate today = QDate::currentDate();
    const bool ownGroup = NewContractorIsOfOwnGroup();
    const std::pair<const char *, QVariant> values[] = {
        {"zalozona", today},
        {"ostkontakt", today},
        {"data_waznosci_umowy", today},
        {"podzialnip", 2},
        {"klasacenowa", qMax(1, DefaultPriceClass())},
        {"sposplat", DefaultPayment()},
        {"odbiorca", NewContractorIsCustomer()},
        {"status", NewContractorIsInactive()},
        {"uzasadnienie_blokady", "(brak)"},
        {"zatrudnienie", "?"},
        {"nr_umowy", "."},
        {"odpowiada", User->GetLogin()},
        {"vat", 1},
        {"rodzaj2", 1},
        {"lang_id", "pl"},
        {"IsoCountryCode", "PL"},
        {"ugrpGUID", ownGroup && !User->GetGroupGUID().isEmpty() ? User->GetGroupGUID() : "ALL"},
        {"DomyslnyBank", NewContractorsBank()},
        {"limit_min_przelew", QVariant::fromValue(SmallestTransfer())},
    };
    for (const auto &[field, value] : values)
        FieldByName(QString::fromLatin1(field))->SetValue(value);
}

void TShlEKontrah::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    TField *const nip = FieldByName("nip");
    nip->SetValue(nip->AsString().remove(QRegularExpression("[\\s-]")));
    // Who has no other payer pays himself.
    if (TField *const payer = FieldByName("platnikGUID"); payer->AsString().isEmpty())
        payer->SetValue(KeyValue());
}

bool TShlEKontrah::IsOwnRecord()
{
    const QString whose = FieldByName("odpowiada")->AsString();
    return whose.isEmpty() || whose == User->GetLogin();
}

/// What is known of others with the same number, symbol, name or address.
QString TShlEKontrah::FindTwins() const
{
    struct TTrait
    {
        TSetting<bool> IsChecked;
        const char *What;
        const char *Expression;
    };
    static const TTrait traits[] = {
        {{"Kontrahent", "kontola_powtorzenia_NIPu", true}, "Istnieje kontrahent o podanym numerze NIP \"%1\"", "nip"},
        {{"Kontrahent", "kontola_powtorzenia_symbolu", true}, "Istnieje kontrahent o podanym symbolu \"%1\"", "Symbol"},
        {{"Kontrahent", "kontola_powtorzenia_nazwy", true}, "Istnieje kontrahent o podanej nazwie: \"%1\"", "nazwa"},
        {{"Kontrahent", "kontola_powtorzenia_adresu", true},
         "Istnieje kontrahent o podanym adresie:  \"%1\"",
         "ulica;zipcode;NazwaMiasta"},
    };
    QStringList found;
    for (const TTrait &trait : traits) {
        if (!trait.IsChecked())
            continue;
        TSqlText same;
        QStringList texts;
        for (const QString &field : QString::fromLatin1(trait.Expression).split(QLatin1Char(';'))) {
            texts += FieldByName(field)->AsString();
            same += " AND " + TSqlText::Name(field) + TSqlText(" = ?", texts.last());
        }
        const QString text = texts.join(QLatin1Char(' ')).simplified();
        if (text.size() <= 2)
            continue;
        const auto row = SqlWork->GetRowValues(
            TSqlText("SELECT Symbol, nazwa FROM kontrah WHERE GUID <> ? AND deleted = 0", KeyValue()) + same +
            " LIMIT 1");
        if (!row.isEmpty())
            found += QString::fromUtf8(trait.What).arg(text) +
                     QString("\nDane kontrahenta\nSymbol: %1\nNazwa: %2").arg(row[0].toString(), row[1].toString());
    }
    return found.join(QLatin1Char('\n'));
}

bool TShlEKontrah::CanApply()
{
    if (!TDBAppShellModify::CanApply())
        return false;
    if (!HasRecords() || GetDataSet()->ChangeCount() == 0)
        return true;
    const QString twins = FindTwins();
    if (twins.isEmpty())
        return true;
    const bool refuses = RefusesTwinContractors();
    if (refuses && twins.contains("o podanym symbolu")) {
        DBScreenApp->ShowMessage(twins + " - brak pozwolenia na zapis!");
        return false;
    }
    return DBScreenApp->AskYesNo(twins + "\nCzy mimo to zapisać dane?");
}
