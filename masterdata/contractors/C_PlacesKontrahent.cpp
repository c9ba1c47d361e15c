#include "C_PlacesKontrahent.h"

#include "C_EKontrah.h"
#include "C_Kontrahent.h"
#include "E_Kontrahent_HR.h"
#include "E_SimilarKontrahWizard.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TSetting.h"
#include "masterdata/contacts/FR_Email.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/DBGuiSupport.h"

static const TSetting<bool> OffersFilteredContractors("", "Kontrah_Ogranicz_do_filtra_w_FC", false);
static const TSetting<bool> ShowsContractorsRemarks("Edit", "KontrahAlert_ZMSTZTMG", true);
static const TSetting<bool> ShowsPayersRemarks("Edit", "KontrahAlert_UwagiPlatnika", true);

static const char *const KeepsFilters = "Czy Filtrować kontrahenta?";

TDBPlacesKontrahent *DBPlacesKontrahent()
{
    return static_cast<TDBPlacesKontrahent *>(TPlaces::Place(siKontrahent));
}

// The list

TUpodobania &TDBPlacesKontrahent::Preferences()
{
    constexpr int ofPlaces = 2201;
    if (!FPreferences) {
        FPreferences = std::make_unique<TUpodobania>(ofPlaces, "DBPlacesKontrahent");
        if (ProfileStore)
            ProfileStore->LoadStored(*FPreferences);
        FPreferences->ReadBool(KeepsFilters, true);
    }
    return *FPreferences;
}

TClientDataSetBrowseShell *TDBPlacesKontrahent::GetShell()
{
    TClientDataSetBrowseShell *const list = TDBPlaces::GetShell();
    if (!std::exchange(FListMade, true) && !Preferences().ReadBool(KeepsFilters, true))
        list->GetFilters()->RestoreInitialProps();
    return list;
}

void TDBPlacesKontrahent::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == USERCHANGED && FPreferences) {
        FPreferences->WriteBool(KeepsFilters, true);
        if (ProfileStore)
            ProfileStore->LoadStored(*FPreferences);
    }
    TDBPlaces::Notify(message, p1, p2);
}

// Commands

bool TDBPlacesKontrahent::CanExecute(int command)
{
    switch (command) {
    case ccBankAccounts:
        return TPlaces::CanOpen(siRachBankowe);
    case ccDiscounts:
        return TPlaces::CanOpen(siMacierzRabatow) && User->HasRight("Edycja_Rabatow_Hierarchicznych");
    case ccProfit:
        return TPlaces::CanOpen(siSprzedZysk);
    case ccTurnover:
        return TPlaces::CanOpen(siObrotyTowaru) && User->HasRight("Obroty_Kontrahenta");
    case ccPersons:
        return TPlaces::CanOpen(siHR);
    case ccContacts:
        return TPlaces::CanOpen(siKontakty);
    default:
        return false;
    }
}

bool TDBPlacesKontrahent::ModifyPersonsOf(const QVariant &key, TOpenMode mode)
{
    const QScopedValueRollback reduced(FOnlyPersons, true);
    return ModifyItem(key, mode);
}

bool TDBPlacesKontrahent::EditItem(TClientDataSetBrowseShell &record)
{
    auto &contractor = static_cast<TShlEKontrah &>(record);
    if (!contractor.IsSeen()) { // his people's records lead here too
        DBScreenApp->ShowWarning(ContractorOfOtherGroup);
        return false;
    }
    // Cards that are opened from this one are whole again.
    if (!std::exchange(FOnlyPersons, false))
        return TDBPlaces::EditItem(record);
    return TEKontrahent_HR(contractor).OpenRecord(record);
}

void TDBPlacesKontrahent::ExecuteCommand(const QVariant &key, int command)
{
    const QVariant contractor = KeyOrCurrent(key);
    if (contractor.isNull() || !CanExecute(command))
        return;
    switch (command) {
    case ccBankAccounts:
        TPlaces::Place(siRachBankowe)->ExecuteCommand(contractor, 0);
        return RefreshRows({contractor});
    case ccDiscounts:
        return void(TPlaces::Place(siMacierzRabatow)->Browse(contractor));
    case ccProfit:
        return TPlaces::Place(siSprzedZysk)->ExecuteCommand(contractor, command);
    case ccTurnover:
        return TPlaces::Place(siObrotyTowaru)->ExecuteCommand(contractor, command);
    case ccPersons:
        return void(TPlaces::Place(siHR)->Browse(contractor));
    case ccContacts:
        return void(TPlaces::Place(siKontakty)->Browse(contractor));
    }
}

// Choosing

bool TDBPlacesKontrahent::MayLook() const
{
    return CheckOperation(roOther, GetLevel(), "kontrah|poziom");
}

bool TDBPlacesKontrahent::ChooseInRole(const QString &role, QVariant &key, const QString &caption)
{
    TShlKontrahDisct list(ContractorsInRole(role));
    return MayLook() && DBGuiSupport::ChooseKeyInShell(&list, key, caption);
}

TLookupList TDBPlacesKontrahent::GetDiscountDataSet()
{
    if (!OffersFilteredContractors())
        return Lookups::Contractors();
    const TSqlText filters = GetShell()->GetFilters()->GetSQLWhere();
    return TLookupSql("SELECT K.GUID, K.Symbol, K.nazwa, K.NazwaMiasta FROM kontrah K", "GUID",
                      "Symbol;nazwa;NazwaMiasta")
        .Searched("K.deleted = 0 AND " + VisibleContractors() + (filters.IsEmpty() ? "" : " AND (" + filters + ")"));
}

bool TDBPlacesKontrahent::ChooseClass(QString &symbol)
{
    QVariant path = symbol;
    if (!TPlaces::Place(siKlasyKontrahentow)->Choose(path, "Klasy kontrahentów"))
        return false;
    symbol = path.toString();
    return true;
}

void TDBPlacesKontrahent::ShowGroupMembers(const QVariant &groupKey)
{
    if (groupKey.toString().isEmpty() || !MayLook())
        return;
    TShlKontrahDisct members({"K.grupaGUID = ?", groupKey});
    members.Reopen();
    EDBChoiceExecute(QString("Kontrahenci grupy \"%1\"").arg(GetDisplayText(groupKey)), members,
                     {.Size = QSize(800, 400)});
}

// Searching

bool TDBPlacesKontrahent::FindByPattern(QVariant &key)
{
    if (!MayLook() || !DBScreenApp->InputQuery("Podaj szukany wzorzec", "Wzorzec:", FPatternText))
        return false;
    TShlKontrahDisct found(
        ContainsTyped("CONCAT_WS('\\n', K.Symbol, K.nazwa, K.nip, K.NazwaMiasta)", FPatternText.trimmed()));
    found.Reopen();
    if (!found.HasRecords()) {
        DBScreenApp->ShowMessage("Nie znaleziono takiego kontrahenta.");
        return FindByPattern(key);
    }
    return DBGuiSupport::ChooseKeyInShell(
        &found, key, QString("Znaleziono %1 pozycji, wybierz kontrahenta").arg(found.GetDataSet()->RecordCount()));
}

bool TDBPlacesKontrahent::FindSimilar(QVariant &key)
{
    QString found;
    if (!MayLook() || !SimilarKontrahExecute(found) || found.isEmpty())
        return false;
    key = found;
    return true;
}

bool TDBPlacesKontrahent::FindByDocumentNumber(const QString &text, QVariant &key, const QString &fieldName)
{
    const QString caption = "Szukanie kontrahenta...";
    QString number = text;
    key.clear();
    if (!MayLook() || !DBScreenApp->InputQuery(caption, "Podaj szukany numer", number))
        return false;
    const TSqlText own = DocumentNumberSQL;
    const TSqlText like(" LIKE ?", ContainsText(number.trimmed()));
    TFlatCDSShell documents(
        "SELECT D.nazwa AS Operacja, " + own +
        " AS numer, O.rodzaj, O.datawystaw, O.kontrsymbol, O.CKwota, O.kontrnazwa, "
        "IF(O.KontrGUID = '', O.platnikGUID, O.KontrGUID) AS kontrGUID, O.GUID, O.kontridn "
        "FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj LEFT JOIN kontrah K ON K.GUID = O.KontrGUID "
        "WHERE O.deleted = 0 AND (K.GUID IS NULL OR " +
        VisibleContractors() + ") AND (" + own + like + " OR O.GUID IN (SELECT IdnOper FROM PaczkiNg WHERE nrlistu" +
        like + "))");
    documents.FieldDefs() = {Col("Operacja", "Operacja", 10),
                             Col("numer", "Numer", 25),
                             Col("datawystaw", "Data wystaw."),
                             Col("kontrsymbol", "Symbol Kontr.", 16),
                             Col("kontrnazwa", "Nazwa Kontrahenta", 40),
                             Money("CKwota", "Kwota")};
    documents.Reopen();
    if (documents.HasRecords() && !EDBChoiceExecute(caption, documents, {.Size = QSize(860, 350)}))
        return false;
    if (documents[fieldName]->AsString().isEmpty()) {
        DBScreenApp->ShowMessage("Operacji o podanym numerze nie odnaleziono");
        return FindByDocumentNumber(number, key, fieldName);
    }
    key = documents[fieldName]->Value();
    FoundDocumentKey = documents.KeyValue();
    return true;
}

bool TDBPlacesKontrahent::ChooseEmailRecipients(QStringList &addresses, const QString &key)
{
    TEmailAddresses choice = ReadEmailAddresses(key);
    if (!ChooseEmailAddresses(choice, "Wybierz konto e-mail", key))
        return false;
    if (!CollectEmailAddresses(choice, addresses)) {
        DBScreenApp->ShowMessage("Nie wybrano z listy żadnego adresu odbiorcy.\nE-mail anulowany.");
        return false;
    }
    constexpr int mailed = 8;
    if (EventLog)
        EventLog->WriteText(siKontrahent, mailed, CheckedEmails(choice).join(", "), "kontrah", key);
    return true;
}

void TDBPlacesKontrahent::ShowRemarks(const QVariant &key)
{
    if (!ShowsContractorsRemarks())
        return;
    const QVariantList remarks =
        SqlWork->GetRowValues({"SELECT K.uwagi, P.uwagi FROM kontrah K LEFT JOIN kontrah P ON P.GUID = K.platnikGUID "
                               "AND P.GUID <> K.GUID WHERE K.GUID = ?",
                               key});
    const QString own = remarks.value(0).toString().trimmed(), payers = remarks.value(1).toString().trimmed();
    QStringList texts;
    if (!own.isEmpty())
        texts += "Uwagi kontrahenta: \n" + own;
    if (!payers.isEmpty() && ShowsPayersRemarks())
        texts += "Uwagi płatnika: \n" + payers;
    ShowRemark(texts.join("\n\n"));
}

void TDBPlacesKontrahent::ShowLimits(const QVariant &key, const QString &text)
{
    DBScreenApp->ShowText(
        "Limity kontrahenta",
        SqlWork->GetStringValue({"CALL kelt_rozrach_tools('KONTRAH_LIMITY_INFO', ?, ?, '', '', '')", key, text}));
}
