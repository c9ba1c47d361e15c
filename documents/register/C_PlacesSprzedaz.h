#pragma once

#include "framework/props/TUpodobania.h"
#include "shell/places/TDBPlaces.h"

class IDocumentSource;
struct TNgTransact;

/// The place of trade and warehouse documents. Each that is opened has a document object and an editor of its own: that
/// of the server's buffer where the company has it so, and for documents that began there.
class TDBPlacesSprzedaz : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool HasCard() const override { return true; }
    /// A new one begins with the wizard. Documents are not deleted for good, but marked in their list.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    void ViewItem(const QVariant &key) override;
    void GoToItem(const QVariant &key) override;
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

    TUpodobania &Preferences();

    /// Documents have been made or changed elsewhere: the list goes to the new one, if there is one.
    void ShowChanges(const QString &made);
    /// Behind an invoice that was made for this one. Whoever stands there is proposed another like that, until he makes
    /// the next document.
    void ComesBackTo(const QVariant &source) { FSource = source; }

    // Documents that change without a window. False when it may not be; the user has been told.
    /// Sends its goods to another warehouse; a transfer is closed thereby.
    static bool SetTargetWarehouse(const QString &document, int warehouse);
    /// The month's invoice for the discount of receivables, or for the additional pay, to the contractor with that
    /// account code. A second amount in a month joins the first.
    static bool CreateReceivableDiscountDocument(const QString &code, bool additionalPay,
                                                 const QString &postingTemplate, QDate day, const TDecimal &gross);

private:
    bool MayEnter() const;
    TNgTransact ProposeNewDocument();
    // In the editor of their kind; true when it was saved.
    bool EditNewDocument();
    static bool EditStored(const QVariant &key, TOpenMode mode);

    std::unique_ptr<TUpodobania> FPreferences;
    QVariant FSource;
    QString FMade; // the last one
};

TDBPlacesSprzedaz *DBPlacesSprzedaz();
/// Whether the user may make documents of a kind. If not, he hears so: ask before he has chosen what goes into one.
bool MayCreateDocument(int kind);
/// With a clerk: a new document made from what another area has. True when it was saved.
bool IssueDocument(const TNgTransact &start, IDocumentSource &source);
