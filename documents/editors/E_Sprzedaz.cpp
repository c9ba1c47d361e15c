#include "E_Sprzedaz.h"

#include "FR_PositionsPreview.h"
#include "documents/buffer/E_OpngJPKDlg.h"
#include "documents/corrections/E_SprzedazPozycjeCorr.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/engine/C_KindRules.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/positions/E_OppoZmpo.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/settlement/C_Settling.h"
#include "documents/sources/C_InvoiceSource.h"
#include "documents/vat/FR_Vat.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "printing/documents/C_PrintDocument.h"
#include "shell/places/SysIds.h"

bool EditDocument(TDSprzedaz &module)
{
    TINgPoCOMSprzed &document = module.GetDocObject();
    const QString guid = document.GetHeaderGUID();
    const bool isNew = document.IsNew();
    const int kind = document.Kind().Kind;
    const bool saved = kind == dkZakupKancelarii ? TEZakupSimple(module).OpenRecord(document)
                                                 : TESprzedaz(module).OpenRecord(document);
    if (saved)
        FinishDocument(guid, kind, isNew);
    return saved;
}

void FinishDocument(const QString &guid, int kind, bool isNew)
{
    if (RozliczeniaGUI) // it is saved, whatever becomes of its payment
        TApplication::Safely([&] { RozliczeniaGUI->PayAtOnce(guid); });
    if (isNew) // or of its printout
        TApplication::Safely([&] { PrintAfterIssue(guid, kind); });
}

TCommand EdiInvoiceCommand(const std::function<QString()> &document, const TDocKindRec &kind,
                           const std::function<bool()> &isSaved)
{
    static const char *const edi = "STZTMGZM_EXPORT_XML";
    return {.Caption = "Faktura EDI do pliku XML...",
            .Execute = [=] { PrintDocument(document(), pkPrint, edi); },
            .Visible = [isSale = kind.Group == dgSales] { return isSale && MayPrintDocumentsWith(edi); },
            .Enabled = isSaved};
}

TESprzedaz::TESprzedaz(TDSprzedaz &module, const QString &name)
    : TEData(name), FDocument(module.GetDocObject()), FParty(*DS(), siSprzedaz),
      FPositions(nullptr, FDocument.GetPoDataSet()), FIsStored(!FDocument.IsNew())
{
    const TDocKindRec &kind = FDocument.Kind();
    SetSysId(siSprzedaz);
    CanAppend = false; // the register makes documents: their kind has to be chosen
    ShowPresent(vprNew, false);
    for (const TGUIPresentType prints : {vptPrint, vptPreview})
        EnablePresent(prints, CanPrintDocuments());
    FIsCorrected = FIsStored && !FDocument.IsCorrection() && HasCorrectedPositions(FDocument.GetHeaderGUID());
    FEditing = {.Kind = kind,
                .HasPositions = HasPositions(kind),
                .HasVat = KindHasVat(kind),
                .HasContractor = NeedsContractor(kind),
                .CanChangeCurrency = [this] { return IsFree(); },
                .ChangeCurrency = [this] { ChangeWaluta(); },
                .GetRate = [this] { GetKurs(); }};
    FParty.CanChange = [this] { return CanModify() && (!FIsCorrected || User->IsAdminModeActive()); };
    // A supplier's paper has a number and dates to be copied first; of our own the goods come next.
    FParty.KontrahChosen = [this] {
        if (!FIsStored && FEditing.HasPositions && FEditing.Kind.StockDir == sdIssue && FPositions.DataSet()->IsEmpty())
            ShowPozycje();
    };
    if (!ContractorRole(kind).isEmpty())
        FParty.Role = ContractorRole(kind);
    AddDocumentCommands();
    // Step by step it would take back the header's currency, and leave the positions in the other one.
    RemoveCommands(*this, {"Cofnij zmiany"});
    connect(&FDocument, &TINgPoCOMSprzed::WindowCommand, this, &TESprzedaz::ExecuteWindowCommand);
}

TESprzedaz::~TESprzedaz()
{
    DS()->disconnect(&FParty);
}

void TESprzedaz::AddDocumentCommands()
{
    const auto isFree = [this] { return IsFree(); };
    const auto hasPositions = [this] { return FEditing.HasPositions; };
    AddAction({.Caption = "&Pokaż pozycje",
               .Key = "F12",
               .Execute = [this] { ShowPozycje(); },
               .Icon = "view-list-details",
               .Visible = hasPositions,
               .Enabled = [this] { return !FIsCorrected; }});
    const auto ofWarehouse = [this](const QString &caption, bool issuing) {
        return TCommand{.Caption = caption,
                        .Execute = [=, this] { ChangeWarehouse(issuing); },
                        .Visible =
                            [=, this] {
                                return FDocument[issuing ? "zmagazynu" : "domagazynu"]->AsInteger() != 0 &&
                                       (FDocument["Tymczasowa"]->AsInteger() ||
                                        User->HasRight("zmiana_mag_w_edycji_operacji"));
                            },
                        .Enabled = [this] { return IsFree(); }};
    };
    for (const TCommand &command : std::initializer_list<TCommand>{
             {.Caption = "Wybierz kontrahenta",
  .Execute = [this] { View()->TakeOver() && FParty.ChooseKontrah(); },
  .Visible = [this] { return FEditing.HasContractor; },
  .Enabled = FParty.CanChange},
             {.Caption = "Dokumenty magazynowe na fakturze",
             .Key = "F8",
             .Execute = [this] { ChooseDeliveryNotes(); },
             .Visible = [this] { return FDocument.IsInvoiceFromWZ(); },
             .Enabled = isFree},
             {.Caption = "Przelicz tabelkę VAT",
             .Key = "F6",
             .Execute = [this] { RecalcVatTable(); },
             .Visible = [this] { return FEditing.HasVat; },
             .Enabled = isFree},
             {.Caption = "Dopisz Nr dok. fin do opisu",
             .Key = "F2",
             .Execute = [this] { AppendNumberToDescription(); },
             .Enabled = [this] { return CanModify() && !(FVat && FVat->isAncestorOf(focusWidget())); }},
             {.Caption = "Zmień walutę", .Key = "F7", .Execute = [this] { ChangeWaluta(); }, .Enabled = isFree},
             {.Caption = "Zmień walutę rozliczeń",
             .Execute = [this] { ChangeWalutaRozliczen(); },
             .Visible = [this] { return FEditing.Kind.SettlementKind != seNone; },
             .Enabled = isFree},
             ofWarehouse("Zmień magazyn źródłowy", true),
             ofWarehouse("Zmień magazyn docelowy", false)})
        TPersistForm::AddAction(command, Menu("D&okument"));
    TPersistForm::AddAction(EdiInvoiceCommand([this] { return FDocument["GUID"]->AsString(); }, FEditing.Kind,
                                              [this] { return GetPresentEnabled(vptPrint); }),
                            Menu("D&okument"));
}

// What is seen

void TESprzedaz::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle(FDocument.Kind().Symbol + " - " + FDocument.Kind().Name);
}

void TESprzedaz::Describe(TEditorPages &pages)
{
    if (FEditing.HasPositions)
        FEditing.Tables.push_back(
            Control(new TFPositionsPreview(*FDocument.GetNgDataSet(), *FDocument.GetPoDataSet(),
                                           SeesPricesOf(FEditing.Kind), [this] { ShowPozycje(); })));
    const bool typesAmounts = !FEditing.HasPositions && !FDocument.ReadOnly();
    if (typesAmounts || ((FEditing.HasVat || !FEditing.HasPositions) && SeesPricesOf(FEditing.Kind))) {
        FVat = new TFRVat(FDocument.VatTable);
        FVat->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        FEditing.Tables.push_back(Control(FVat));
    }
    if (FEditing.HasContractor && TDocumentAddresses::AreKept())
        FParty.ShowAddresses(FDocument["GUID"]->AsString(), "opng");
    pages.Head = {Text([this] { return HeadText(); }).Heading()};
    THeaderPages(*DataSet(), FParty, FEditing).Describe(pages);
}

QString TESprzedaz::HeadText() const
{
    if (!FDocument.IsActive())
        return {};
    const QString number = DocumentNumberOf(*FDocument.GetNgDataSet());
    QStringList parts{FEditing.Kind.Name + " " + (FIsStored ? number : "(nowy dokument)"),
                      FDocument["kontrnazwa"]->AsString(),
                      FDocument["Tymczasowa"]->AsInteger() ? "Oper. Tymczasowa" : ""};
    parts.removeAll({});
    return parts.join("  ·  ");
}

void TESprzedaz::AfterFormShow()
{
    TEData::AfterFormShow();
    FParty.ShowIn(*View());
    if (FVat) { // a supplier's paper may differ by a grosz from what its positions give
        FVat->SetReadOnly(IsReadOnly() || FEditing.HasPositions);
        FVat->ShowEditButton(!IsReadOnly() && IsPurchase(FEditing.Kind));
    }
    if (FIsCorrected && CanModify() && User->IsAdminModeActive())
        Later(this, [] { DBScreenApp->ShowInfo("UWAGA !\nJako admin warunkowo masz dostęp do edycji."); });
    const bool hasUsualBuyer = !FIsStored && FEditing.Kind.Kind == dkParagon &&
                               FDocument["KontrGUID"]->AsString().isEmpty() && !ContractorOfReceipts().isEmpty();
    if (hasUsualBuyer)
        SetValue("KontrGUID", ContractorOfReceipts());
    if (FIsStored && !FEditing.HasContractor) // the first field is its number, which a stray key would replace
        Later(this, [this] { View()->GoTo("opis"); });
    // Where there is nobody to name, the work begins with the goods.
    if (!FIsStored && FEditing.HasPositions && (hasUsualBuyer || !FEditing.HasContractor || FDocument.Changes()))
        Later(this, [this] { ShowPozycje(); });
}

bool TESprzedaz::ExecuteWindowCommand(const QString &command)
{
    if (command == u"SetFocus_DataVat")
        View()->GoTo("data_vat");
    return true;
}

// Saving

bool TESprzedaz::ApplyUpdates()
{
    if (!View()->TakeOver())
        return false;
    FDocument.VatTable.PostIfEditing();
    const bool wouldBeEmpty = !FIsStored && FEditing.HasPositions && FPositions.DataSet()->IsEmpty();
    if (wouldBeEmpty &&
        !DBScreenApp->AskYesNo("Brak pozycji w dokumencie\nCzy mimo to nadać mu numer i go zapisać?", false))
        return false;
    if (!TEData::ApplyUpdates()) {
        if (FEditing.HasContractor && FDocument["KontrGUID"]->AsString().isEmpty())
            View()->GoTo(FParty.KontrahField);
        return false;
    }
    FIsStored = true;
    View()->Refresh();
    return true;
}

void TESprzedaz::AfterShowModal(const QVariant &key, TEditMode mode)
{
    TEData::AfterShowModal(key, mode);
    if (FIsStored)
        return;
    FParty.Addresses.DeleteAll();
    DropOpngJPK(key.toString());
}

// Commands

/// On paper stands what is in the database.
bool TESprzedaz::GetPresentEnabled(TGUIPresentType type) const
{
    return TEData::GetPresentEnabled(type) &&
           ((type != vptPrint && type != vptPreview) || (FIsStored && !HasChanges()));
}

void TESprzedaz::DoPresent(int kind)
{
    PrintDocument(FDocument["GUID"]->AsString(), TPrintKind(kind));
}

bool TESprzedaz::PostHeader()
{
    if (!View()->TakeOver())
        return false;
    FDocument.PostIfEditing();
    return true;
}

void TESprzedaz::ShowPozycje()
{
    if (FIsCorrected || !PostHeader())
        return;
    const TDocKindRec &kind = FEditing.Kind;
    // His prices are the ones to be typed.
    if (kind.Group == dgSales && !FDocument.IsCorrection() && FDocument["KontrGUID"]->AsString().isEmpty()) {
        DBScreenApp->ShowWarning("Nie został przypisany kontrahent!");
        return View()->GoTo(FParty.KontrahField);
    }
    if (FDocument.IsInvoiceFromWZ() && FPositions.DataSet()->IsEmpty())
        return ChooseDeliveryNotes();
    const qint64 before = FDocument.GetPoDataSet()->SavePoint();
    if (FDocument.Changes())
        TESprzedazPozycjeCorr(FDocument).OpenRecord(*FDocument.Changes());
    else
        ShowOppoZmpo(FDocument, FDocument.GetPoFieldList());
    if (FDocument.GetPoDataSet()->SavePoint() == before)
        return;
    RecalcVatTable();
    if (!FIsStored) // a key or a scan too many must not become its number
        View()->GoTo("opis");
}

void TESprzedaz::ChooseDeliveryNotes()
{
    if (PostHeader() && !FDocument["KontrGUID"]->AsString().isEmpty() && ChooseWarehouseDocuments(FDocument))
        RecalcVatTable();
}

void TESprzedaz::RecalcVatTable()
{
    if (PostHeader())
        FDocument.RecalcHeaderTotals();
}

void TESprzedaz::ChangeWaluta()
{
    if (FDocument["CRozliczone"]->AsDecimal() != 0)
        return DBScreenApp->ShowWarning("Nie można zmieniać waluty dla dokumentu rozliczonego ");
    if (FDocument.IsInvoiceFromWZ() && !FPositions.DataSet()->IsEmpty())
        return DBScreenApp->ShowWarning("Nie można zmieniać waluty dla dokumentu z podpiętymi dokumentami WZ.\n"
                                        "Odłącz dokumenty WZ. Zapisz, a następnie zmień walutę dokumentu");
    QVariant currency = FDocument["Waluta"]->Value();
    if (!PostHeader() || !TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę...") ||
        currency.toInt() == FDocument["Waluta"]->AsInteger())
        return;
    ::ChangeCurrency(*DataSet(), *FPositions.DataSet(), currency.toInt());
    RecalcVatTable();
}

void TESprzedaz::ChangeWalutaRozliczen()
{
    if (FDocument["CRozliczone"]->AsDecimal() != 0)
        return DBScreenApp->ShowWarning("Nie można zmieniać waluty rozliczeń dla dokumentu rozliczonego ");
    QVariant currency = FDocument["Waluta_rozliczen"]->Value();
    if (PostHeader() && TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę..."))
        ChangeSettlementCurrency(*DataSet(), currency.toInt());
}

void TESprzedaz::GetKurs()
{
    if (PostHeader())
        TakePublishedRate(*DataSet());
}

void TESprzedaz::ChangeWarehouse(bool issuing)
{
    if (PostHeader())
        FDocument.ChangeWarehouse(issuing);
}

void TESprzedaz::AppendNumberToDescription()
{
    if (!View()->TakeOver())
        return;
    SetValue("opis", (FDocument["opis"]->AsString() + " " + FDocument["nrdokfin"]->AsString()).trimmed());
    View()->GoTo("opis");
}
