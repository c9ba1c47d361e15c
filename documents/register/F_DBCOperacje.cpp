#include "F_DBCOperacje.h"

#include "C_Operacje.h"
#include "C_OperacjeCommands.h"
#include "C_PlacesSprzedaz.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/returns/C_Zwroty.h"
#include "documents/sources/C_AgentsNotes.h"
#include "documents/sources/C_InvoiceSource.h"
#include "documents/stock/C_MagazynFizyczny.h"
#include "documents/stock/C_Wazenia.h"
#include "documents/tills/C_ImportFromKasa.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "reports/print/TRDefaultPresentRep.h"

TFDBCOperacje::TFDBCOperacje(TShellOperacje &list)
    : TFDBCPeriodRegister("FDBCOperacje", siSprzedaz, list, "Wydruk dokumentu"), FList(list)
{
    SetViews(TShellOperacje::Views());
    FGL()->OnGetCellParams = [this](TCellParams &cell) { MarkRow(cell); };
    AddDetail(FList.Positions, "Pozycje dokumentu");
    AddStatusCommands();
    AddSearchCommands();
    AddRelatedCommands();
    AddMakingCommands();
    AddSpecialCommands();
    AddPrintCommands();
    OfferPreferences(DBPlacesSprzedaz()->Preferences());
}

/// Provisional documents are pale, and what is overdue is red.
void TFDBCOperacje::MarkRow(TCellParams &cell) const
{
    // By StatusIconIndex
    static const QStringList statusIcons{"", "mail-send", "object-locked", "dialog-cancel", "", "package"};
    const int status = FList["status"]->AsInteger();
    if (FList["tymczasowa"]->AsInteger() != 0)
        cell.Color = FGL()->GL()->palette().color(QPalette::PlaceholderText);

    const QString column = cell.Field->FieldName();
    if (column == "StatusStr" && !statusIcons[StatusIconIndex(status)].isEmpty())
        cell.Icon = QIcon::fromTheme(statusIcons[StatusIconIndex(status)]);
    else if (column == "IleDoc" && cell.Field->AsInteger() > 0)
        cell.Icon = QIcon::fromTheme("mail-attachment");
    else if (column == "CPozostalo" && FList["dataplatnosci"]->Value().toDate() < QDate::currentDate())
        cell.Color = QColor(Qt::red).darker(130);
}

/// The register's own right only lets people in; what they may do there goes by the kinds of documents.
bool TFDBCOperacje::GetPresentVisible(TGUIPresentType type) const
{
    if (type != vprNew && type != vptDelete)
        return TFDBCPeriodRegister::GetPresentVisible(type);
    return !KindsWithRight(TradeDocGroups, type == vprNew ? rlCreate : rlDelete).isEmpty();
}

// Commands

int TFDBCOperacje::Kind() const
{
    return FList["rodzaj"]->AsInteger();
}

void TFDBCOperacje::AddStatusCommands()
{
    const QString menu = "Status";
    const auto circulation = [this] {
        if (const QVariantList documents = FList.ChosenKeys(); ChangeCirculationStatus(documents, siSprzedaz, false))
            FList.RefreshRowsByKeys(documents);
    };
    // That right only says yes or no: what he may do with the documents themselves counts besides.
    const auto add = [&](TCommand command) {
        command.Needs = {"opng|EditStatus"};
        command.Visible = [] { return !KindsWithRight(TradeDocGroups, rlEditOwn).isEmpty(); };
        return AddAction(command, menu);
    };
    Tasks()->AddTaskButtons({
        add(ForChosen({"Zmień status...", "F6", {}, [this] { ChangeDocumentStatus(FList, siSprzedaz); }, "flag"})),
        add(ForChosen({"Zamknij operację", {}, {}, [this] { CloseOperation(FList, false); }, "object-locked"})),
    });
    add(ForChosen({"Zamknij widoczne operacje...", {}, {}, [this] { CloseOperations(FList); }}));
    add({"Zamknij operację skanerem...", {}, {}, [this] { CloseByScannerIdn(FList); }});
    add(ForChosen({"Zmień status obiegu...", "Shift+F6", {}, circulation}));
    for (const bool printed : {true, false})
        AddAction(WithDocument(
                      {.Caption = printed ? "Oznacz paragon jako wydrukowany" : "Cofnij wydruk paragonu",
                       .Execute = [=, this] { SetFiscalReceiptPrinted(FList, FList.KeyValueAsString(), printed); },
                       .Visible = MayChangeFiscalStatus,
                       .ForOne = true},
                      [=, this] {
                          return KindGroup(Kind()) == dgSales && FList["paragon_printed"]->AsInteger() != int(printed);
                      }),
                  menu);
}

void TFDBCOperacje::AddSearchCommands()
{
    const QString menu = "Szukaj";
    const auto byScanner = [this] {
        if (QString document; AskDocumentByScanner(FList, document))
            GoTo(document);
    };
    AddAction({"Znajdź dokument skanerem...", "Ctrl+J", {}, byScanner, "view-barcode"}, menu);
    AddAction({"Znajdź partię po kodzie kreskowym...", {}, {}, [this] { FindBatch(); }}, menu);
}

void TFDBCOperacje::AddRelatedCommands()
{
    const QString menu = "Powiązane";
    const auto contractor = [this] { return FList["KontrGUID"]->AsString(); };
    const auto goods = [this] {
        return FList.Positions.HasRecords() ? FList.Positions["idntowr"]->AsString() : QString();
    };
    const auto corrections = [this] {
        if (QString chosen; ChooseCorrection(FList.KeyValueAsString(), chosen))
            DBPlacesSprzedaz()->ViewItem(chosen);
    };
    Tasks()->AddExtraButtons({
        AddAction(OpensCard("Karta kontrahenta", "view-pim-contacts", siKontrahent, contractor), menu),
        AddAction(OpensCard("Karta towaru z pozycji", "package", siTowary, goods), menu),
        AddAction(WithDocument({"Pokaż korekty dokumentu", {}, {}, corrections, "document-edit"}), menu),
        AddAction(WithDocument({.Caption = "Załączniki dokumentu",
                                .Key = "Ctrl+O",
                                .Execute = [this] { ShowAttachments("opng", FList.KeyValueAsString()); },
                                .Icon = "mail-attachment",
                                .Visible = CanSeeAttachments}),
                  menu),
    });
}

void TFDBCOperacje::AddSpecialCommands()
{
    const QString menu = "Specjalne...";
    const auto renumber = [this] {
        const QVariantList shown = FList.ShownKeys();
        if (DBScreenApp->AskYesNo(
                QString("Wszystkie dokumenty w widoku (%1) dostaną nowe Lp. w księdze podawczej.\nCzy kontynuować?")
                    .arg(shown.size()),
                false))
            RenumberMailBook(shown);
    };
    AddAction(WithDocument({.Caption = "Przyjmij przesunięcie na magazyn...",
                            .Needs = {"opng|rodzaj|MG", rlEdit},
                            .Execute = [this] { ChangeTargetWarehouse(); },
                            .ForOne = true},
                           [this] { return Kind() == dkMM; }),
              menu);
    AddAction(
        WithDocument({"Nalepki na opakowania...", {}, {}, [this] { LabelPhysicalWarehouse(FList.KeyValueAsString()); }},
                     [this] { return KindGroup(Kind()) <= dgWarehouse; }),
        menu);
    AddAction({"Ważenia...",
               {},
               {},
               [this] {
                   if (const QString document = ChooseWeighedDocument(); !document.isEmpty())
                       GoTo(document);
               }},
              menu);
    AddAction(
        WithDocument(
            {"Specyfikacja ważenia",
             {},
             {},
             [this] { RDefaultPresentRep->PresentObject("Kelt_WAZENIE", FList.KeyValue(), {}, {}, {}, pmPreview); }}),
        menu);
    AddAction(ForChosen({"Przenumeruj księgę podawczą...", {}, {"Kartoteka_operacji", rlEdit}, renumber}), menu);
}

void TFDBCOperacje::AddPrintCommands()
{
    AddSeriesCommands();
    const auto print = [this](const char *caption, const char *scenario, const char *icon,
                              const std::function<bool()> &fits) {
        AddAction(
            WithDocument({.Caption = caption,
                          .Execute = [=, this] { DocumentPrinter->Print(FList.KeyValueAsString(), pkPrint, scenario); },
                          .Icon = icon,
                          .Visible = [=] { return MayPrintDocumentsWith(scenario); },
                          .ForOne = true},
                         fits),
            "Wydruki");
    };
    print("Paragon na drukarce fiskalnej", "STPRN_PARAGON", "document-print",
          [this] { return DocKinds(Kind()).Retail && FList["paragon_printed"]->AsInteger() != 1; });
    print("Faktura EDI do pliku XML...", "STZTMGZM_EXPORT_XML", "document-export",
          [this] { return KindGroup(Kind()) == dgSales && Kind() != dkKorektaZbiorcza; });
}

void TFDBCOperacje::AddMakingCommands()
{
    const QString menu = "Wystaw";
    const auto making = [this](const QString &caption, const QString &icon, const std::function<bool()> &make,
                               const std::function<bool()> &fits) {
        return WithDocument({.Caption = caption,
                             .Execute =
                                 [this, make] {
                                     const QVariant source = FList.KeyValue();
                                     make();
                                     FList.LocateKey(source); // he goes on with the next one
                                 },
                             .Icon = icon,
                             .Visible = [this] { return GetPresentVisible(vprNew); },
                             .ForOne = true},
                            fits);
    };
    const auto isCorrectable = [this] { return CanBeCorrected(*FList.GetDataSet()); };
    const auto isSale = [=, this] { return isCorrectable() && KindGroup(Kind()) == dgSales; };
    const auto toInvoice = [this](TCommand command) {
        command.ForMany = true;
        return WithDocument(command, [this] { return !RowsToInvoice(FList).isEmpty(); });
    };
    Tasks()->AddExtraButtons({
        AddAction(making(
                      "Koryguj dokument...", "document-edit-sign",
                      [this] { return CorrectDocument(FList.KeyValueAsString()); }, isCorrectable),
                  menu),
        AddAction(toInvoice(making("Faktura do WZ/PZ...", "document-new-from-template",
                                   [this] {
                                       const QVariant source = FList.KeyValue();
                                       const bool isMade =
                                           InvoiceWarehouseDocuments(QVariant(FList.ChosenKeys()).toStringList());
                                       if (isMade)
                                           DBPlacesSprzedaz()->ComesBackTo(source);
                                       return isMade;
                                   },
                                   {})),
                  menu),
    });
    AddAction(toInvoice({"Nie do fakturowania...", {}, {"opng|rodzaj|MG", rlEdit}, [this] { SwitchInvoicing(FList); }}),
              menu);
    AddAction(making(
                  "Przyjmij zwrot towaru...", "edit-undo",
                  [this] { return CorrectDocument(FList.KeyValueAsString(), true); }, isSale),
              menu);
    const auto contractor = [this] { return FList.HasRecords() ? FList["KontrGUID"]->AsString() : QString(); };
    const Right ofWarehouse{"opng|rodzaj|MG", rlCreate}, ofSales{"opng|rodzaj|ST", rlCreate};
    AddAction({"Faktury do WZ akwizytora...", {}, ofSales, [] { SettleAgentsNotes(); }}, menu);
    AddAction(
        {.Caption = "Sprzedaż z kasy fiskalnej...",
         .Needs = ofWarehouse,
         .Execute = TRIOKasa::ImportFromKasa,
         .Icon = "view-financial-account-cash",
         .Visible = [] { return TPlaces::CanOpen(siKasyFiskalne) && !KindsWithRight({dgSales}, rlCreate).isEmpty(); }},
        menu);
    const QString returns = "Zwroty";
    AddAction({"Zapisz zwrot w notatniku...", {}, ofWarehouse, [=] { NoteReturns(contractor()); }}, returns);
    AddAction({"Zarejestrowane zwroty...", {}, {}, [=] { ShowNotedReturns(contractor()); }}, returns);
    AddAction({"Dokument zwrotu z notatnika...", {}, ofWarehouse, [=] { IssueReturnDocument(contractor()); }}, returns);
}

void TFDBCOperacje::GoTo(const QVariant &document)
{
    if (!FList.ShowDocument(document))
        DBScreenApp->ShowMessage("Brak takiej pozycji w tym widoku");
}

void TFDBCOperacje::FindBatch()
{
    if (QString position; AskBatchBarcode({}, position))
        GoTo(SqlWork->GetValue({"SELECT idnoper FROM oppo WHERE GUID = ?", position}));
}

void TFDBCOperacje::ChangeTargetWarehouse()
{
    const QString document = FList.KeyValueAsString();
    if (QVariant warehouse = FList["domagazynu"]->Value();
        TPlaces::Place(siMagazyny)->Choose(warehouse, "Wybierz magazyn"))
        TDBPlacesSprzedaz::SetTargetWarehouse(document, warehouse.toInt());
}
