#include "C_EKontrah.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"
#include "platform/data/TSqlResult.h"

TShlEKontrah::TShlEKontrah(TClientDataSet *dataSet)
{
    SetupShell(dataSet, kmRecord, "K", "GUID");
    RightName = "kontrah|poziom";
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    LogId = 1000;
    WriteChangeLog = true;
}

TSqlText TShlEKontrah::GetDefaultSQL()
{
    return "SELECT K.* FROM kontrah K";
}

void TShlEKontrah::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const TDRegOvra &settings = *SettingsRegistry;
    const QDate today = QDate::currentDate();
    const bool ownGroup = settings.ReadBool("Inicjuj_grupe_upr_kontrah", true, "Kontrah");
    const std::pair<const char *, QVariant> values[] = {
        {"zalozona", today},
        {"ostkontakt", today},
        {"data_waznosci_umowy", today},
        {"podzialnip", 2},
        {"klasacenowa", qMax(1, settings.ReadInteger("Domyslna_klasa_cen", 0, "OPNGINFOPATH"))},
        {"sposplat", settings.ReadInteger("Kontrahent domyslny sposob platnosci", 1, "OPNGINFOPATH")},
        {"odbiorca", settings.ReadInteger("Kontrahent domyslnie jest odbiorca", 1, "OPNGINFOPATH")},
        {"status", settings.ReadInteger("Kontrahent domyslnie jest nieaktywny", 0, "OPNGINFOPATH")},
        {"uzasadnienie_blokady", "(brak)"},
        {"zatrudnienie", "?"},
        {"nr_umowy", "."},
        {"odpowiada", User->GetLogin()},
        {"vat", 1},
        {"rodzaj2", 1},
        {"lang_id", "pl"},
        {"IsoCountryCode", "PL"},
        {"ugrpGUID", ownGroup && !User->GetGroupGUID().isEmpty() ? User->GetGroupGUID() : "ALL"},
        {"DomyslnyBank", settings.ReadInteger("Domyslny_bank_dla_nowego_kontrahenta", 0, "Kontrah")},
        {"limit_min_przelew", QVariant::fromValue(settings.ReadFloat("Minimalna_kwota_przelewu", 0, "Kontrah"))},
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
        const char *Setting;
        const char *What;
        const char *Expression;
    };
    static constexpr TTrait traits[] = {
        {"kontola_powtorzenia_NIPu", "Istnieje kontrahent o podanym numerze NIP \"%1\"", "nip"},
        {"kontola_powtorzenia_symbolu", "Istnieje kontrahent o podanym symbolu \"%1\"", "Symbol"},
        {"kontola_powtorzenia_nazwy", "Istnieje kontrahent o podanej nazwie: \"%1\"", "nazwa"},
        {"kontola_powtorzenia_adresu", "Istnieje kontrahent o podanym adresie:  \"%1\"", "ulica;zipcode;NazwaMiasta"},
    };
    QStringList found;
    for (const TTrait &trait : traits) {
        if (!SettingsRegistry->ReadBool(trait.Setting, true, "Kontrahent"))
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
            found +=
                QString::fromUtf8(trait.What).arg(text) +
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
    const bool refuses = SettingsRegistry->ReadBool("kontr_blokada_powtorzenia_symbolu", false, "Kontrahent");
    if (refuses && twins.contains("o podanym symbolu")) {
        DBScreenApp->ShowMessage(twins + " - brak pozwolenia na zapis!");
        return false;
    }
    return DBScreenApp->AskYesNo(twins + "\nCzy mimo to zapisać dane?");
}
