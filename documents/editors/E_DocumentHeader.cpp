#include "E_DocumentHeader.h"

#include "documents/buffer/E_OpngJPKDlg.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_NgPo.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/header/C_HeaderRules.h"
#include "documents/positions/E_Positions.h"
#include "documents/sales/C_NgPoSprzed.h"
#include "documents/vat/FR_Vat.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "printing/documents/C_PrintDocument.h"
#include "shell/places/SysIds.h"

/// Whom receipts are issued to, unless the clerk names somebody.
static const TSetting<QString> ContractorOfReceipts("", "UstawDomyslnyKontrahDlaSTZS",
                                                    "{20000000-0000-4000-8002-000000000001}");
static const char *const EdiScenario = "STZTMGZM_EXPORT_XML";

TEDocumentHeader::TEDocumentHeader(const QString &name, TDataSet &header, const THeaderRules &rules, bool isNew)
    : TEData(name), FParty(*DS(), siSprzedaz),
      FIsCorrected(!isNew && !IsCorrectionDocument(header) && HasCorrectedPositions(header["GUID"]->AsString())),
      FCorrects(IsCorrectionDocument(header) && !header["KontrGUID"]->AsString().isEmpty()), FHeader(header)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    SetSysId(siSprzedaz);
    CanAppend = false; // the register makes documents: their kind has to be chosen
    FEditing = {.Kind = kind,
                .HasPositions = HasPositions(kind),
                .HasVat = KindHasVat(kind),
                .HasContractor = NeedsContractor(kind),
                .CanChangeCurrency = [this] { return IsFree() && !FCorrects; },
                .ChangeCurrency = [this] { ChangeWaluta(); },
                .GetRate = [this] { GetKurs(); }};
    FParty.CanChange = [this] { return CanModify() && ((!FIsCorrected && !FCorrects) || User->IsAdminModeActive()); };
    FParty.KontrahChosen = [this] { GoOnWithGoods(); };
    if (!ContractorRole(kind).isEmpty())
        FParty.Role = ContractorRole(kind);
    connect(&rules, &THeaderRules::VatDateIsTyped, this, [this] { ExecuteWindowCommand("SetFocus_DataVat"); });
}

TEDocumentHeader::~TEDocumentHeader()
{
    DS()->disconnect(&FParty);
}

void TEDocumentHeader::AddDocumentCommands(const TCommand &source)
{
    ShowPresent(vprNew, false);
    for (const TGUIPresentType prints : {vptPrint, vptPreview})
        EnablePresent(prints, CanPrintDocuments());
    const auto isFree = [this] { return IsFree(); };
    AddAction({.Caption = "&Pokaż pozycje",
               .Key = "F12",
               .Execute = [this] { ShowPozycje(); },
               .Icon = "view-list-details",
               .Visible = [this] { return FEditing.HasPositions; },
               .Enabled = [this] { return !FIsCorrected; }});
    const auto ofWarehouse = [=, this](const QString &caption, bool issuing) {
        const auto isThere = [=, this] {
            return FHeader[issuing ? "zmagazynu" : "domagazynu"]->AsInteger() != 0 &&
                   (FHeader["Tymczasowa"]->AsInteger() != 0 || User->HasRight("zmiana_mag_w_edycji_operacji"));
        };
        return TCommand{.Caption = caption,
                        .Execute = [=, this] { ChangeWarehouse(issuing); },
                        .Visible = isThere,
                        .Enabled = isFree};
    };
    const std::initializer_list<TCommand> commands{
        {.Caption = "Wybierz kontrahenta",
         .Execute = [this] { View()->TakeOver() && FParty.ChooseKontrah(); },
         .Visible = [this] { return FEditing.HasContractor; },
         .Enabled = FParty.CanChange},
        source,
        {.Caption = "Przelicz tabelkę VAT",
         .Key = "F6",
         .Execute = [this] { RecalcVatTable(); },
         .Visible = [this] { return FEditing.HasVat; },
         .Enabled = isFree},
        {.Caption = "Dopisz Nr dok. fin do opisu",
         .Key = "F2",
         .Execute = [this] { AppendNumberToDescription(); },
         .Enabled = [this] { return CanModify() && !(FVat && FVat->isAncestorOf(focusWidget())); }},
        {.Caption = "Zmień walutę",
         .Key = "F7",
         .Execute = [this] { ChangeWaluta(); },
         .Enabled = FEditing.CanChangeCurrency},
        {.Caption = "Zmień walutę rozliczeń",
         .Execute = [this] { ChangeWalutaRozliczen(); },
         .Visible = [this] { return FEditing.Kind.SettlementKind != seNone; },
         .Enabled = isFree},
        ofWarehouse("Zmień magazyn źródłowy", true),
        ofWarehouse("Zmień magazyn docelowy", false)};
    for (const TCommand &command : commands)
        TPersistForm::AddAction(command, Menu("D&okument"));
    // Step by step it would take back the header alone, and leave the positions as they have followed it.
    delete StandardCommands().Undo;
}

void TEDocumentHeader::AddEdiCommand()
{
    TPersistForm::AddAction(
        {.Caption = "Faktura EDI do pliku XML...",
         .Execute = [this] { PrintDocument(FHeader["GUID"]->AsString(), pkPrint, EdiScenario); },
         .Visible = [this] { return FEditing.Kind.Group == dgSales && MayPrintDocumentsWith(EdiScenario); },
         .Enabled = [this] { return GetPresentEnabled(vptPrint); }},
        Menu("D&okument"));
}

// What is seen

void TEDocumentHeader::UpdateCaption()
{
    TEData::UpdateCaption();
    const TDocKindRec &kind = DocKinds(FHeader["rodzaj"]->AsInteger());
    setWindowTitle(kind.Symbol + " - " + kind.Name);
}

/// It stands beside the header where its amounts are typed, else for who may see them.
bool TEDocumentHeader::HasVatTable(bool isReadOnly) const
{
    const bool typesAmounts = !FEditing.HasPositions && !isReadOnly;
    return typesAmounts || ((FEditing.HasVat || !FEditing.HasPositions) && SeesPricesOf(FEditing.Kind));
}

void TEDocumentHeader::PlaceVatTable(TVatRows &rows)
{
    FVat = new TFRVat(rows);
    FVat->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FEditing.Tables.push_back(Control(FVat));
}

void TEDocumentHeader::DescribeHeader(TEditorPages &pages)
{
    if (FEditing.HasContractor && TDocumentAddresses::AreKept())
        FParty.ShowAddresses(FHeader["GUID"]->AsString(), "opng");
    THeaderPages(*DataSet(), FParty, FEditing).Describe(pages);
}

void TEDocumentHeader::AfterFormShow()
{
    TEData::AfterFormShow();
    FParty.ShowIn(*View());
    connect(DS(), &TDataSource::DataChange, this, [this](const TField *field) {
        if (field && field->FieldName().compare(u"zlecenieGUID", Qt::CaseInsensitive) == 0)
            TakePostingTemplateOfOrder();
    });
    if (FVat) { // a supplier's paper may differ by a grosz from what its positions give
        FVat->SetReadOnly(IsReadOnly() || FEditing.HasPositions);
        FVat->ShowEditButton(!IsReadOnly() && IsPurchase(FEditing.Kind));
    }
    if (FIsCorrected && CanModify() && User->IsAdminModeActive())
        Later(this, [] { DBScreenApp->ShowInfo("UWAGA !\nJako admin warunkowo masz dostęp do edycji."); });
}

/// One that was never saved leaves nothing behind.
void TEDocumentHeader::AfterShowModal(const QVariant &key, TEditMode mode)
{
    TEData::AfterShowModal(key, mode);
    if (!IsNew())
        return;
    FParty.Addresses.DeleteAll();
    DropOpngJPK(key.toString());
}

void TEDocumentHeader::BeginWork(bool hasItsGoods, bool isCorrection)
{
    const bool hasUsualBuyer = IsNew() && FEditing.Kind.Kind == dkParagon &&
                               FHeader["KontrGUID"]->AsString().isEmpty() && !ContractorOfReceipts().isEmpty();
    if (hasUsualBuyer)
        SetValue("KontrGUID", ContractorOfReceipts());
    if (!IsNew() && !FEditing.HasContractor) // the first field is its number, which a stray key would replace
        Later(this, [this] { View()->GoTo("opis"); });
    const bool needsOrder = IsNew() && InternalMovesNeedOrder() && FHeader["zlecenieGUID"]->AsString().isEmpty() &&
                            FEditing.Kind.IsOneOf({dkRW, dkPZ, dkPW, dkMinusRW, dkZwrot}) && TPlaces::CanOpen(siZlec);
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
    if (IsNew() && FEditing.HasPositions && FEditing.Kind.StockDir == sdIssue && PositionRows().IsEmpty())
        ShowPozycje();
}

bool TEDocumentHeader::ExecuteWindowCommand(const QString &command)
{
    if (command == u"SetFocus_DataVat")
        View()->GoTo("data_vat");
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
    PrintDocument(FHeader["GUID"]->AsString(), TPrintKind(kind));
}

bool TEDocumentHeader::MayStayEmpty() const
{
    return !IsNew() || !FEditing.HasPositions || IsCorrectionDocument(FHeader) || !PositionRows().IsEmpty() ||
           DBScreenApp->AskYesNo("Brak pozycji w dokumencie\nCzy mimo to nadać mu numer i go zapisać?", false);
}

bool TEDocumentHeader::MayTypePositions()
{
    if (FIsCorrected || !PostHeader())
        return false;
    // His prices are the ones to be typed.
    if (FEditing.Kind.Group != dgSales || IsCorrectionDocument(FHeader) || !FHeader["KontrGUID"]->AsString().isEmpty())
        return true;
    DBScreenApp->ShowWarning("Nie został przypisany kontrahent!");
    View()->GoTo(FParty.KontrahField);
    return false;
}

std::optional<int> TEDocumentHeader::ChooseCurrency()
{
    const char *const refusal = FHeader["CRozliczone"]->AsDecimal() != 0
                                    ? "Nie można zmieniać waluty dla dokumentu rozliczonego "
                                : FHeader["fvrudowz"]->AsInteger() != 0 && !PositionRows().IsEmpty()
                                    ? "Nie można zmieniać waluty dla dokumentu z podpiętymi dokuemntami WZ.\n"
                                      "Odłącz dokumenty WZ. Zpisz, a następnie zmień walute dokumentu"
                                    : nullptr;
    if (refusal) {
        DBScreenApp->ShowWarning(refusal);
        return {};
    }
    QVariant currency = FHeader["Waluta"]->Value();
    if (!PostHeader() || !TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę...") ||
        currency.toInt() == FHeader["Waluta"]->AsInteger())
        return {};
    return currency.toInt();
}

std::optional<int> TEDocumentHeader::ChooseSettlementCurrency()
{
    if (FHeader["CRozliczone"]->AsDecimal() != 0) {
        DBScreenApp->ShowWarning("Nie można zmieniać waluty rozliczeń dla dokumentu rozliczonego ");
        return {};
    }
    QVariant currency = FHeader["Waluta_rozliczen"]->Value();
    if (!PostHeader() || !TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę..."))
        return {};
    return currency.toInt();
}

/// A warehouse document is posted as its order says, where that says anything.
void TEDocumentHeader::TakePostingTemplateOfOrder()
{
    const QString posting = SqlWork->GetStringValue(
        {"SELECT CASE ? WHEN 11 THEN wzordekrRW WHEN 13 THEN wzordekrPW WHEN 14 THEN wzordekrZW ELSE '' END FROM zlec "
         "WHERE GUID = ?",
         FEditing.Kind.Kind, FHeader["zlecenieGUID"]->AsString()});
    if (!posting.isEmpty())
        SetValue("wzordekr", posting);
}

void TEDocumentHeader::AppendNumberToDescription()
{
    if (!View()->TakeOver())
        return;
    SetValue("opis", (FHeader["opis"]->AsString() + " " + FHeader["nrdokfin"]->AsString()).trimmed());
    View()->GoTo("opis");
}
