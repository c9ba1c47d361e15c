#pragma once

#include <QDate>

#include "C_KindRules.h"
#include "C_ShlPo.h"
#include "C_SubOperPozycje.h"
#include "documents/guards/C_DocumentLock.h"
#include "documents/header/C_SubOperKontrahOP.h"
#include "framework/props/TSetting.h"
#include "platform/forms/Form.h"

inline const TSetting<bool> PurchasesStartWithoutVatDate("", "InicjujDateVatNullDlaZTZP", false);
inline const TSetting<bool> InternalMovesNeedOrder("E_Sprzedaz", "wybor_nr_zlecenia_w_operacji", false);
inline const TSetting<bool> PostingTemplateIsNeeded("E_Sprzedaz", "Kontroluj_wypelnienie_pola_wzordekr", false);

/// What a new document starts from.
struct TNgTransact
{
    int Kind = 0, KindType = 0;
    QString WzorDekr, RodzajDowodu; // empty: those of the kind
    QString KontrGUID;
    int Currency = 0;
    TDecimal Rate; // 0: that of the rate table
    int CashDesk = 0;
    int SourceWarehouse = 0, TargetWarehouse = 0;
    bool FromWZ = false;          // an invoice for goods that delivery notes have moved
    std::optional<int> Temporary; // none: as the company has it for the kind
    QDate Date;                   // none: today
    QString GUID;                 // empty: a new one
};

/// Which documents have been made of the same already: asked when the work begins, and once more by its save.
struct TMadeOfSame
{
    TSqlText Question;
    QString Answer; // numbers, with a comma and a blank between them

    const QString &Ask(const TSqlText &question);
    /// Raises when a colleague was first.
    void AskAgain() const;
};

/// What a new document can be made from: an order, a stock-taking sheet, a file.
class IDocumentSource
{
public:
    virtual ~IDocumentSource() = default;
    /// The document is open. False cancels it.
    virtual bool FillDocument(TOpenMode mode, TINgPoCOM &document) = 0;

    /// For what two people could make twice, and no position tells how much of it is left.
    TMadeOfSame MadeOfSame;
};

/// A document or an order while somebody works on it: the shell of its header, with its positions as the first detail.
/// It needs no window, and any number can be open at once.
///
///     document.NewDoc = {.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 2};
///     if (document.ActivateByState(omNew)) {
///         ... fields and positions ...
///         document.ApplyChanges();
///     }
class TINgPoCOM : public TShlOperacje
{
    Q_OBJECT
public:
    TINgPoCOM();

    TNgTransact NewDoc;
    /// Only its header is begun: somebody else goes on with it, and saves it.
    bool OnlyBegins = false;
    /// For the next activation only.
    void SetSource(IDocumentSource *source) { FSource = source; }
    /// Begins a new one from NewDoc, or opens one with its positions. False when it may not be, or is not there; the
    /// user has been told, and it is closed. With omEdit it is locked for other workstations until it is closed, and
    /// may turn out to be read-only; omOther only shows it.
    bool ActivateByState(TOpenMode mode, const QVariant &key = {});

    TClientDataSet *GetNgDataSet() const { return GetDataSet(); }
    /// Null for those that never have positions.
    TShlPo *GetPoShell() const { return qobject_cast<TShlPo *>(GetDetailShell(0)); }
    TClientDataSet *GetPoDataSet() const { return GetPoShell() ? GetPoShell()->GetDataSet() : nullptr; }
    TSubOper_Pozycje &Pozycje() { return FPozycje; }

    TSubOper_KontrahOP Kontrah;

    QString GetHeaderGUID() const { return FieldByName("GUID")->AsString(); }
    /// The server does not have it yet.
    bool IsNew() const { return GetDataSet()->State() == dsInsert || GetDataSet()->UpdateStatus() == usInserted; }
    /// Whether its positions are differences to another document.
    bool IsCorrection() const;
    bool IsForeignCurrency() const;
    bool IsInvoiceFromWZ() const;

    /// What new positions call their goods, a TSymbolKind.
    int SymbolType = 0;

    /// Warns of those checks that fail, and tells them.
    TPositionChecks CheckPositions(TPositionChecks checks);
    /// Whether there is stock for the unsaved positions. When not, the user is told and may have them corrected.
    virtual bool ComputeStockDelta() { return true; }
    /// Positions that were brought to nothing but still have their second quantity.
    int CountZeroQuantityWithDelivery() const;

protected:
    QVariant NewKeyValue() override { return NewDoc.GUID.isEmpty() ? TShlOperacje::NewKeyValue() : NewDoc.GUID; }
    void NewRecord() override;
    /// False refuses a document that has just been opened or begun.
    virtual bool AfterActivate() { return true; }
    bool IsOwnRecord() override;
    bool CanApply() override;
    void AddNamed() override;
    /// The document's goods are locked.
    void ApplyRecord() override;
    bool CheckPermission(TAccessKind kind, const QVariant &data, TDBAppShellModify &shell, TOpenMode mode) override;
    void UpdatePositionCounts();
    /// After a save: what the server has made of it. Should a save around this one fail, its new numbers have gone
    /// back.
    void ReadSaved();

private:
    bool CheckCanEdit(bool locked);

    TDocumentLock FLock;
    bool FWarnedOfClosedPeriod = false;
    TSubOper_Pozycje FPozycje{*this};
    IDocumentSource *FSource = nullptr;
    TMadeOfSame FMadeOfSame;
};

/// A document of the table "opng": trade, warehouse, cash, bank and settlement documents.
class TINgPoCOMDokumenty : public TINgPoCOM
{
    Q_OBJECT
public:
    TINgPoCOMDokumenty();

protected:
    void NewRecord() override;
    bool AfterActivate() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
    void CreateExtraFields() override;
    void CalcFieldsHook() override;

private:
    void InitHeaderDates();
    void InitHeaderRate();
    QString GetRateText() const;

    TLookupList FCurrencies, FWarehouses;
};
