#pragma once

#include <QStringList>

#include "C_Oppo_corr.h"
#include "C_VatE.h"
#include "framework/data/Rights.h"

class IDocumentSource;
struct TNgTransact;

/// One document in the server's edit buffer: its header with its positions, pieces, VAT table, or what it corrects. An
/// editor owns one, as it owns a TDSprzedaz for the others:
///
///     TDOpngE DOpngE;
///     if (DOpngE.NewDocument({.Kind = dkFaktura, .KontrGUID = customer, .SourceWarehouse = 1}))
///         EditBufferedDocument(DOpngE);
///
/// What is typed lies on the server at once. Until Close it stays there, also when the program dies, and is found again
/// by OpenDocument or, when the document was never saved, by AbandonedDocuments.
class TDOpngE : public QObject
{
    Q_OBJECT
public:
    TDOpngE();
    ~TDOpngE() override;

    TShellOpngE Header;
    TShellOppoE Positions{Header};
    TShellInstancjeE Instances{Header};
    TShellOppo_corr Corrections{Header};
    TShellVatE VatRows{*Header.GetDataSet()};

    /// By a program that died. Whoever types on into it without a look believes to have begun another one.
    bool IsLeftBehind = false;

    bool IsNew() const { return Header.IsNew(); }
    bool IsCorrection() const { return Header.RecordValue("IsKorekta") == 1; }

    // False when it may not be; the user has been told.
    /// Begins as a document of the classic editor does, with all its checks. A source is a TCorrectionSource.
    bool NewDocument(const TNgTransact &start, IDocumentSource *source = nullptr);
    /// One that may only be read is not in the buffer: others show it.
    TRecordAccess OpenDocument(const QString &guid);
    /// A stock-taking gets what the books have in its warehouse on that day, of the goods T of the condition.
    void CountStock(QDate day, const TSqlText &goods = "TRUE");
    /// The end of editing: what was not saved is gone.
    void Close();

    /// Adds goods without a window, at the contractor's price or at this one.
    void AddPosition(const QString &goodsGUID, const TDecimal &quantity, const std::optional<TDecimal> &netPrice = {});
    /// All checks, and the save. False when it may not be.
    bool ApplyChanges();

    /// Documents that this person began and never saved, because his program died.
    static QStringList AbandonedDocuments();
    /// "Faktura VAT, WIELBUD, pozycji: 40, 2026-12-27 01:15"
    static QString DescribeAbandoned(const QString &guid);

private:
    bool OpenBuffer(const QString &guid);
};

/// Whether documents of the kind are edited in the buffer, as the company has it.
bool EditsInBuffer(int kind);
/// Whether a stored document is edited in the buffer. Invoices for delivery notes are not, as they hold the positions
/// of others; and a correction is edited like what it corrects.
bool IsEditedInBuffer(const QString &document);
