#pragma once

#include "framework/props/TUpodobania.h"
#include "platform/forms/Form.h"
#include "shell/places/TDBPlaces.h"

/// Numbers for ExecuteCommand.
enum TContractorCommand {
    ccBankAccounts = 101,
    ccDiscounts = 103,
    ccTurnover = 104,
    ccProfit = 105,
    // Only for the place of turnover
    ccCentre = 106,
    ccSummary = 107,
    ccSettlements = 108,
    ccPersons = 110,
    ccContacts = 111
};

inline constexpr char ContractorOfOtherGroup[] = "Ten kontrahent należy do grupy dostępu, w której Cię nie ma.";

/// The place of contractors, with what documents, orders and mail ask of it. Whatever it lets the user choose from
/// holds only the contractors of his groups.
class TDBPlacesKontrahent : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    TClientDataSetBrowseShell *GetShell() override;
    void ExecuteCommand(const QVariant &key, int command) override;
    /// The place that a command leads to is there, and the user may open it.
    static bool CanExecute(int command);
    /// As ModifyItem, in the card for his contacts and persons alone.
    bool ModifyPersonsOf(const QVariant &key, TOpenMode mode = omEdit);
    /// Whether his list begins with the filters that he left it with.
    TUpodobania &Preferences();

    // Choosing one of a role in a short list; all begin with the key given
    bool ChooseSupplier(QVariant &key, const QString &caption) { return ChooseInRole("dostawca", key, caption); }
    bool ChooseAkwizytor(QVariant &key, const QString &caption) { return ChooseInRole("akwizytor", key, caption); }
    bool ChooseGroup(QVariant &key, const QString &caption) { return ChooseInRole("grupakontrahentow", key, caption); }
    // The same in the register
    /// For the contractor's field of a document: all, or those in the user's list if the company has it so.
    TLookupList GetDiscountDataSet();
    /// A class of contractors, by its path.
    static bool ChooseClass(QString &symbol);
    void ShowGroupMembers(const QVariant &groupKey);

    // Searching; true when the user chose one
    /// By a text in symbol, name, tax number or town.
    bool FindByPattern(QVariant &key);
    /// By several words, also among the contacts.
    bool FindSimilar(QVariant &key);
    /// By the number of a document or its parcel. The key is a column of the row chosen: "kontrGUID" is its contractor.
    bool FindByDocumentNumber(const QString &text, QVariant &key, const QString &fieldName = "kontrGUID");
    /// The document that was chosen then.
    QVariant FoundDocumentKey;

    /// Adds the addresses that the user ticks. False when there is none, and he knows it.
    static bool ChooseEmailRecipients(QStringList &addresses, const QString &key);

    /// What his payer may owe and what he does, behind a text of the caller's.
    static void ShowLimits(const QVariant &key, const QString &text = {});

    /// When he is put on a document.
    static void ShowRemarks(const QVariant &key);

    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    bool EditItem(TClientDataSetBrowseShell &record) override;

private:
    bool ChooseInRole(const QString &role, QVariant &key, const QString &caption);
    bool MayLook() const;

    std::unique_ptr<TUpodobania> FPreferences;
    QString FPatternText;
    bool FListMade = false, FOnlyPersons = false;
};

TDBPlacesKontrahent *DBPlacesKontrahent();
