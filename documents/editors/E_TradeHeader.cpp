#include "E_TradeHeader.h"

#include "E_OpngJPKDlg.h"
#include "documents/header/C_HeaderRules.h"
#include "documents/sales/C_NgPoSprzed.h"
#include "documents/settlement/C_Settling.h"
#include "documents/vat/FR_Vat.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static const char *const EdiScenario = "STZTMGZM_EXPORT_XML";

TETradeHeader::TETradeHeader(const QString &name, TDataSet &header, const THeaderRules &rules, bool isNew)
    : TEDocumentHeader(name, header, siSprzedaz, isNew),
      FCorrects(IsCorrectionDocument(header) && !header["KontrGUID"]->AsString().isEmpty())
{
    FIsCorrected = !isNew && !IsCorrectionDocument(header) && HasCorrectedPositions(header["GUID"]->AsString());
    FEditing.CanChangeCurrency = [this] { return IsFree() && !FCorrects; };
    FEditing.DrawInternalNumber = [this](const QString &field) { DrawNumber(field); };
    FParty.CanChange = [this] { return CanModify() && ((!FIsCorrected && !FCorrects) || User->IsAdminModeActive()); };
    connect(&rules, &THeaderRules::VatDateIsTyped, this, [this] { ExecuteWindowCommand("SetFocus_DataVat"); });
}

void TETradeHeader::DrawNumber(const QString &field)
{
    if (!PostHeader())
        return;
    if (!FHeader[field]->AsString().isEmpty())
        return DBScreenApp->ShowInfo("To pole ma już numer. Aby nadać następny, najpierw je wyczyść.");
    GiveNumber(field);
}

void TETradeHeader::AddDocumentCommands(const TCommand &source)
{
    const auto isFree = [this] { return IsFree(); };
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
        source,
        {.Caption = "Przelicz tabelkę VAT",
         .Key = "F6",
         .Execute = [this] { RecalcTotals(); },
         .Visible = [this] { return FEditing.HasVat; },
         .Enabled = isFree},
        {.Caption = "Dopisz Nr dok. fin do opisu",
         .Key = "F2",
         .Execute = [this] { AppendNumberToDescription(); },
         .Enabled = [this] { return CanModify() && !(FVat && FVat->isAncestorOf(focusWidget())); }},
        {.Caption = "Zmień walutę rozliczeń",
         .Execute = [this] { ChangeWalutaRozliczen(); },
         .Visible = [this] { return FEditing.Kind.SettlementKind != seNone; },
         .Enabled = isFree},
        {.Caption = "Rozlicz",
         .Execute = [this] { Settle(); },
         .Visible = [this] { return RozliczeniaGUI && FEditing.Kind.SettlementKind != seNone; }},
        ofWarehouse("Zmień magazyn źródłowy", true),
        ofWarehouse("Zmień magazyn docelowy", false),
        {.Caption = "Załączniki dokumentu",
         .Key = "Ctrl+O",
         .Execute = [this] { ShowAttachments("opng", FHeader["GUID"]->AsString()); },
         .Visible = CanSeeAttachments,
         .Enabled = [this] { return !IsNew(); }}}; // others must already see the document
    for (const TCommand &command : commands)
        TPersistForm::AddAction(command, DocumentMenu());
}

void TETradeHeader::AddEdiCommand()
{
    TPersistForm::AddAction(
        {.Caption = "Faktura EDI do pliku XML...",
         .Execute = [this] { DocumentPrinter->Print(FHeader["GUID"]->AsString(), pkPrint, EdiScenario); },
         .Visible = [this] { return FEditing.Kind.Group == dgSales && MayPrintDocumentsWith(EdiScenario); },
         .Enabled = [this] { return GetPresentEnabled(vptPrint); }},
        DocumentMenu());
}

// What is seen

/// The VAT table stands beside the header where its amounts are typed, else for who may see them.
bool TETradeHeader::HasVatTable(bool isReadOnly) const
{
    const bool typesAmounts = !FEditing.HasPositions && !isReadOnly;
    return typesAmounts || ((FEditing.HasVat || !FEditing.HasPositions) && SeesPricesOf(FEditing.Kind));
}

void TETradeHeader::PlaceVatTable(TVatRows &rows)
{
    FVat = new TFRVat(rows);
    FVat->CanChange = [this] { return CanModify(); };
    FVat->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FEditing.Tables.push_back(Control(FVat));
}

void TETradeHeader::DescribeHeader(TEditorPages &pages)
{
    if (FEditing.HasContractor && TDocumentAddresses::AreKept())
        FParty.ShowAddresses(FHeader["GUID"]->AsString(), "opng");
    THeaderPages(*DataSet(), FParty, FEditing).Describe(pages);
}

void TETradeHeader::AfterFormShow()
{
    TEDocumentHeader::AfterFormShow();
    for (const char *const corrected : {"korektanrdokfin", "korektadata", "korektatytulem", "korekta_data_potw"})
        if (QWidget *const field = View()->ControlOf(corrected)) // Enter leads on as in the other documents
            field->setProperty(Signs::CanWait, true);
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

void TETradeHeader::AfterShowModal(const QVariant &key, TEditMode mode)
{
    TEDocumentHeader::AfterShowModal(key, mode);
    if (IsNew())
        DropOpngJPK(key.toString());
}

bool TETradeHeader::ExecuteWindowCommand(const QString &command)
{
    if (command == u"SetFocus_DataVat")
        View()->GoTo("data_vat");
    return true;
}

// Commands

bool TETradeHeader::MayTypePositions()
{
    if (!TEDocumentHeader::MayTypePositions())
        return false;
    // His prices are the ones to be typed.
    if (FEditing.Kind.Group != dgSales || IsCorrectionDocument(FHeader) || !FHeader["KontrGUID"]->AsString().isEmpty())
        return true;
    DBScreenApp->ShowWarning("Nie został przypisany kontrahent!");
    View()->GoTo(FParty.KontrahField);
    return false;
}

bool TETradeHeader::MayChangeCurrency()
{
    const char *const refusal = FHeader["CRozliczone"]->AsDecimal() != 0
                                    ? "Nie można zmieniać waluty dla dokumentu rozliczonego "
                                : FHeader["fvrudowz"]->AsInteger() != 0 && !PositionRows().IsEmpty()
                                    ? "Nie można zmienić waluty faktury, na której są dokumenty magazynowe.\n"
                                      "Odłącz je (F8), zmień walutę i dołącz je na nowo."
                                    : nullptr;
    if (refusal)
        DBScreenApp->ShowWarning(refusal);
    return !refusal;
}

void TETradeHeader::ChangeWalutaRozliczen()
{
    if (FHeader["CRozliczone"]->AsDecimal() != 0)
        return DBScreenApp->ShowWarning("Nie można zmieniać waluty rozliczeń dla dokumentu rozliczonego ");
    QVariant currency = FHeader["Waluta_rozliczen"]->Value();
    if (PostHeader() && TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę..."))
        SetSettlementCurrency(currency.toInt());
}

/// Settlements know only what is stored.
void TETradeHeader::Settle()
{
    if (!PostHeader())
        return;
    if (IsNew() || HasChanges())
        return DBScreenApp->ShowWarning("Przed rozliczeniem dokument wymaga zapisu w bazie. ");
    TINgPoCOMSprzed stored;
    if (OpenAndSettle(stored, FHeader["GUID"]->AsString()))
        ReadSettled();
}

/// A warehouse document is posted as its order says, where that says anything.
void TETradeHeader::TakePostingTemplateOfOrder()
{
    const QString posting = SqlWork->GetStringValue(
        {"SELECT CASE ? WHEN 11 THEN wzordekrRW WHEN 13 THEN wzordekrPW WHEN 14 THEN wzordekrZW ELSE '' END FROM zlec "
         "WHERE GUID = ?",
         FEditing.Kind.Kind, FHeader["zlecenieGUID"]->AsString()});
    if (!posting.isEmpty())
        SetValue("wzordekr", posting);
}

void TETradeHeader::AppendNumberToDescription()
{
    if (!View()->TakeOver())
        return;
    SetValue("opis", (FHeader["opis"]->AsString() + " " + FHeader["nrdokfin"]->AsString()).trimmed());
    View()->GoTo("opis");
}
