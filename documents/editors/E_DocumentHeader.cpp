#include "E_DocumentHeader.h"

#include <QScopedValueRollback>

#include "FR_PositionsPreview.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_NgPo.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/stock/D_OperDelta.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/props/JClasses.h"
#include "masterdata/currencies/D_Waluty.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "platform/forms/Later.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

/// Whom receipts are issued to, unless the clerk names somebody.
static const TSetting<QString> ContractorOfReceipts("", "UstawDomyslnyKontrahDlaSTZS",
                                                    "{20000000-0000-4000-8002-000000000001}");

TEDocumentHeader::TEDocumentHeader(const QString &name, TDataSet &header, int sysId, bool isNew)
    : TEData(name), FHeader(header), FParty(*DS(), sysId), FBeginsNew(isNew)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    SetSysId(sysId);
    CanAppend = false; // lists make documents: their kind has to be chosen
    FEditing = {.Kind = kind,
                .HasPositions = HasPositions(kind),
                .HasVat = kind.Taxed,
                .HasContractor = NeedsContractor(kind),
                .CanChange = [this] { return CanModify(); },
                .CanChangeCurrency = [this] { return IsFree(); },
                .ChangeCurrency = [this] { ChangeWaluta(); },
                .GetRate = [this] { GetKurs(); }};
    FParty.CanChange = [this] { return CanModify(); };
    FParty.KontrahChosen = [this] { GoOnWithGoods(); };
    if (!ContractorRole(kind).isEmpty())
        FParty.Role = ContractorRole(kind);

    for (const TGUIPresentType prints : {vptPrint, vptPreview})
        EnablePresent(prints, CanPrintDocuments());
    AddAction({.Caption = "&Pokaż pozycje",
               .Key = "F12",
               .Execute =
                   [this] {
                       if (TFPositionsPreview *const rows = Preview())
                           rows->BeginAnew();
                       ShowPozycje();
                   },
               .Icon = "view-list-details",
               .Visible = [this] { return FEditing.HasPositions; },
               .Enabled = [this] { return !FIsCorrected; }});
    TPersistForm::AddAction({.Caption = "Wybierz kontrahenta",
                             .Execute = [this] { View()->TakeOver() && FParty.ChooseKontrah(); },
                             .Visible = [this] { return FEditing.HasContractor; },
                             .Enabled = [this] { return FParty.CanChange(); }},
                            DocumentMenu());
    TPersistForm::AddAction({.Caption = "Zmień walutę",
                             .Key = "F7",
                             .Execute = [this] { ChangeWaluta(); },
                             .Enabled = [this] { return FEditing.CanChangeCurrency(); }},
                            DocumentMenu());
    // Step by step it would take back the header alone, and leave the positions as they have followed it.
    delete StandardCommands().Undo;
}

TEDocumentHeader::~TEDocumentHeader()
{
    DS()->disconnect(&FParty);
}

// What is seen

void TEDocumentHeader::UpdateCaption()
{
    TEData::UpdateCaption();
    const TDocKindRec &kind = DocKinds(FHeader["rodzaj"]->AsInteger());
    setWindowTitle(kind.Symbol + " - " + kind.Name);
}

QString TEDocumentHeader::HeadText() const
{
    if (!FHeader.Active())
        return {};
    const QString number = !IsNew()                          ? DocumentNumberOf(FHeader)
                           : FEditing.Kind.Group == dgOrders ? "(nowe)"
                                                             : "(nowy dokument)";
    QStringList parts{FEditing.Kind.Name + " " + number, FHeader["kontrnazwa"]->AsString(),
                      FHeader["Tymczasowa"]->AsInteger() ? "Oper. Tymczasowa" : ""};
    parts.removeAll({});
    return parts.join("  ·  ");
}

void TEDocumentHeader::AfterFormShow()
{
    TEData::AfterFormShow();
    FParty.ShowIn(*View());
}

/// A document that was never saved leaves nothing behind.
void TEDocumentHeader::AfterShowModal(const QVariant &key, TEditMode mode)
{
    TEData::AfterShowModal(key, mode);
    if (IsNew())
        FParty.Addresses.DeleteAll();
}

void TEDocumentHeader::BeginWork(bool hasItsGoods, bool isCorrection)
{
    const bool hasUsualBuyer = IsNew() && FEditing.Kind.Kind == dkParagon &&
                               FHeader["KontrGUID"]->AsString().isEmpty() && !ContractorOfReceipts().isEmpty();
    if (hasUsualBuyer)
        SetValue("KontrGUID", ContractorOfReceipts());
    // A new one begins on its first page, wherever the last one was left.
    if (!FEditing.HasContractor)
        Later(this, [this] { GoBehindNumber(); });
    else if (IsNew()) {
        // Who invoices a delivery note has its supplier already, and types the number of his paper.
        const bool isKnown = IsPurchase(FEditing.Kind) && !FHeader["KontrGUID"]->AsString().isEmpty();
        Later(this, [this, isKnown] { View()->GoTo(isKnown ? "nrdokfin" : FParty.KontrahField); });
    } else if (!FParty.CanChange()) // else the number would be the first thing to be typed over
        Later(this, [this] { GoToPositions(); });
    const bool needsOrder = IsNew() && InternalMovesNeedOrder() && FHeader["zlecenieGUID"]->AsString().isEmpty() &&
                            FEditing.Kind.OfOrder && TPlaces::CanOpen(siZlec);
    const bool namesNobody = hasUsualBuyer || !FEditing.HasContractor;
    const bool beginsWithGoods = IsNew() && FEditing.HasPositions && (isCorrection || (namesNobody && !hasItsGoods));
    if (!needsOrder && !beginsWithGoods)
        return;
    Later(this, [=, this] {
        if (needsOrder)
            TPlaces::Place(siZlec)->ChoiceForField(FHeader["zlecenieGUID"], "Wybór numeru zlecenia");
        if (beginsWithGoods)
            ShowPozycje();
    });
}

/// A supplier's paper has a number and dates to be copied first; of our own the goods come next.
void TEDocumentHeader::GoOnWithGoods()
{
    const bool isOurs =
        FEditing.Kind.StockDir == sdIssue || FEditing.Kind.Group == dgOrders || FEditing.Kind.Group == dgWarehouse;
    if (IsNew() && FEditing.HasPositions && isOurs && PositionRows().IsEmpty())
        ShowPozycje();
    else if (IsNew() && IsPurchase(FEditing.Kind) && View()->ControlOf(FParty.KontrahField) == focusWidget())
        View()->GoTo("nrdokfin"); // he was chosen from the list; behind a typed one Enter has led there
}

void TEDocumentHeader::GoBehindNumber()
{
    View()->GoTo(FEditing.Kind.Group == dgOrders ? "nrzamwkontr" : "opis");
}

// Saving

bool TEDocumentHeader::PostHeader()
{
    if (!View()->TakeOver())
        return false;
    GetBrowseShell()->PostIfEditing();
    ShowAllRowsIn(*this); // what follows is about the whole document
    return true;
}

bool TEDocumentHeader::MayStayEmpty() const
{
    return !IsNew() || !FEditing.HasPositions || IsCorrectionDocument(FHeader) || !PositionRows().IsEmpty() ||
           DBScreenApp->AskYesNo("Brak pozycji w dokumencie\nCzy mimo to nadać mu numer i go zapisać?", false);
}

bool TEDocumentHeader::ApplyUpdates()
{
    const QScopedValueRollback printsNext(TMessageDialog::OfferFollows, true);
    if (!PostHeader() || !MayStayEmpty())
        return false;
    PositionRows().setProperty(PositionsToMend, {});
    if (!SaveDocument()) {
        if (FEditing.HasContractor && FHeader["KontrGUID"]->AsString().isEmpty())
            View()->GoTo(FParty.KontrahField);
        if (!PositionRows().property(PositionsToMend).toList().isEmpty()) // there is too little for these
            Later(this, [this] { ShowPozycje(); });
        return false;
    }
    FIsSaved = true;
    FParty.Addresses.DropOthers();
    View()->Refresh();
    return true;
}

// Commands

/// On paper stands what is in the database.
bool TEDocumentHeader::GetPresentEnabled(TGUIPresentType type) const
{
    return TEData::GetPresentEnabled(type) && ((type != vptPrint && type != vptPreview) || (!IsNew() && !HasChanges()));
}

void TEDocumentHeader::DoPresent(int kind)
{
    DocumentPrinter->Print(FHeader["GUID"]->AsString(), TPrintKind(kind));
}

void TEDocumentHeader::ShowPozycje()
{
    const bool isThere = focusWidget() == Preview();
    if (!MayTypePositions() || !TypePositions())
        return;
    Q_EMIT DS()->DataChange(nullptr); // what is unsaved may be theirs alone
    // A key, a scan or a symbol too many must not become a text of the document. A supplier's correction still lacks
    // its number.
    if (IsCorrectionDocument(FHeader) && IsPurchase(FEditing.Kind) && FHeader["nrdokfin"]->AsString().isEmpty())
        View()->GoTo("nrdokfin");
    else if (isThere && focusWidget() != Preview())
        return; // he has gone on already, by the letter of a field
    else if (TFPositionsPreview *const rows = GoToPositions())
        rows->GoOn();
}

TFPositionsPreview *TEDocumentHeader::Preview() const
{
    for (TGridList *const rows : findChildren<TGridList *>())
        if (auto *const preview = dynamic_cast<TFPositionsPreview *>(rows))
            return preview;
    return nullptr;
}

TFPositionsPreview *TEDocumentHeader::GoToPositions()
{
    TFPositionsPreview *const rows = Preview();
    if (rows)
        View()->GoTo(rows);
    return rows;
}

/// What is typed in the home currency is worth the same in any other.
static bool ArePricesInItsCurrency(const TDataSet &positions)
{
    const TField *const mode = positions.FindField("Rodzaj_Przeliczenia");
    for (int row = 0; row < positions.RecordCount(); ++row)
        if (const int now = positions.ValueAt(row, mode).toInt(); now == rmGrossValue || now == rmNetValueAndVat)
            return false;
    return !positions.IsEmpty();
}

void TEDocumentHeader::ChangeWaluta()
{
    const int former = FHeader["Waluta"]->AsInteger();
    QVariant currency = former;
    if (!MayChangeCurrency() || !PostHeader() || !TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę...") ||
        currency.toInt() == former)
        return;
    // Who has typed a customer's prices before he noticed the currency would find them divided by its rate.
    const QString wanted = DWaluty->GetCurrencySymbol(currency.toInt());
    const TModalResult converts =
        FEditing.HasPositions && ArePricesInItsCurrency(PositionRows())
            ? DBScreenApp->MessageBoxKind(
                  QString("Czy przeliczyć ceny z %1 na %2?").arg(DWaluty->GetCurrencySymbol(former), wanted),
                  QString("Nie: ceny pozycji są już w %1.").arg(wanted), mkYesNoCancel)
            : mrYes;
    if (converts == mrCancel)
        return;
    SetCurrency(currency.toInt(), converts == mrYes);
    if (currency.toInt() == 0 || !qobject_cast<QAbstractButton *>(focusWidget()))
        return;
    View()->Refresh(); // only now there is a rate, and the paper tells it
    View()->GoTo("kurs");
}

void TEDocumentHeader::SetCurrency(int currency, bool converts)
{
    ChangeCurrency(FHeader, PositionRows(), currency, 0, converts);
    RecalcTotals();
}

void TEDocumentHeader::GetKurs()
{
    if (PostHeader() && ChoosePublishedRate(FHeader))
        PostHeader();
}
