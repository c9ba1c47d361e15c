#pragma once

#include "C_KasaBank.h"
#include "shell/places/TDBPlaces.h"

/// The place of cash documents.
class TDBPlacesKasa : public TDBPlaces
{
public:
    explicit TDBPlacesKasa(const TPlace &description, TDocGroup group = dgCash) : TDBPlaces(description), FGroup(group)
    {
    }

    /// The document to which a search, its card or the list itself has led: nobody has gone there to type beside it.
    QVariant LookedUp;

    bool HasCard() const override { return true; }
    /// A new one belongs to the open report of the desk that the user chooses.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    void ViewItem(const QVariant &key) override;
    /// Shows the card of a document that is open already. Once it is saved, the list stands on it.
    bool Edit(TINgPoCOMKasaBank &document);

    /// Closes the open report of a desk; the user says what the next one is called.
    bool CloseRaport(const TDesk &desk);
    /// On paper, that of this document.
    static void PrintReport(const QVariant &document);
    /// What each sales representative's customers have paid at the cash desks in a period; false when nobody asks for
    /// one.
    static bool ShowCashStateWizard();

private:
    TShellKasaBank &List() { return *static_cast<TShellKasaBank *>(GetShell()); }
    TDesk DeskOfNext();
    bool BeginDocument(std::unique_ptr<TINgPoCOMKasaBank> &document);

    const TDocGroup FGroup;
    TDesk FTyped{FGroup}; // where he has typed the last new one
    QDate FTypedDay;
};

/// The place of bank documents.
class TDBPlacesBank : public TDBPlacesKasa
{
public:
    explicit TDBPlacesBank(const TPlace &description) : TDBPlacesKasa(description, dgBank) {}
};
