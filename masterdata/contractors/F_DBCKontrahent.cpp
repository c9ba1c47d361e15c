#include "F_DBCKontrahent.h"

#include "C_ContractorInfo.h"
#include "C_KontrahSettings.h"
#include "C_Kontrahent.h"
#include "C_OrderProgram.h"
#include "C_PlacesKontrahent.h"
#include "E_ScalenieKontrahWizard.h"
#include "ICrm.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/contacts/C_SerialMail.h"
#include "masterdata/contacts/FR_DetalPim.h"
#include "masterdata/features/E_ERP_cechy.h"
#include "platform/reports/TReport.h"
#include "reports/print/TRAutoPresentRep.h"

static const TSetting<bool> OffersMerging("", "MenuScalenieKontrahVisible", false);

enum TContractorReport {
    crLabels = 1,
    crTradeTerms = 2,
    crStatementOfCurrent = 31,
    crStatementOfChecked,
    crStatementOfAll,
    crStatements = 1000
};

/// The panel on the left has room for few words.
static QAction *OnPanel(const QString &text, QAction *action)
{
    action->setIconText(text);
    return action;
}

TFDBCKontrahent::TFDBCKontrahent(TShlKontrah &list) : TFDBChild("FDBCKontrahent", siKontrahent, &list), FList(list)
{
    SetViews(TShlKontrah::Views());
    SetUpGrid();
    AddDetail(new TFRDetalPim(list.Kontakty), "Kontakty");
    QWidget *const events = Crm->NewEventList(list.DS());
    events->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Preferred); // the contacts need their room
    AddDetail(events, "Zdarzenia");
    AddContractorCommands();
    AddStatements();
    AddToolCommands();
    AddBulkCommands();
    if (CanSeeAttachments() && User->HasRight("K_DOK_KONTRAHENTA"))
        AcceptDrops([this](const TDropped &dropped) {
            if (FList.HasRecords() && !dropped.Files.isEmpty())
                Attach(dropped.Files);
        });
    OfferPreferences(DBPlacesKontrahent()->Preferences());
    Tasks()->setToolTip("Teczka kontrahentów to jedna z głównych kartotek systemu Verolan.\nKartoteka zawierająca dane "
                        "wszystkich kontrahentów - zarówno dostawców jak i odbiorców.\nPozwala oprócz typowych danych, "
                        "zapamiętywać dane dodatkowe tj. telefony, faksy,\nadresy e-mail oraz samodzielnie definiowane "
                        "kategorie poszczególnych kontrahentów");
    auto *const current = new QLabel;
    current->setWordWrap(true);
    connect(list.DS(), &TDataSource::DataChange, current, [current, &list] {
        current->setText(
            list.HasRecords()
                ? QString("Kontrahent: %1\nSymbol: \"%2\"").arg(list.GetCaption(), list["Symbol"]->AsString())
                : QString());
    });
    Tasks()->AddDetail(current);
}

TFDBCKontrahent::~TFDBCKontrahent() = default;

void TFDBCKontrahent::SetUpGrid()
{
    FGL()->OnGetCellParams = [this](TCellParams &cell) {
        if (FList["Blokujsprzedaz"]->AsBoolean()) // nothing may be sold to them
            cell.Color = Qt::red;
        if (cell.Field->FieldName() == "IleDoc" && cell.Field->AsInteger() > 0)
            cell.Icon = QIcon::fromTheme("mail-attachment");
    };
    FGL()->OnLayoutChanged = [this] {
        if (!ShowsContractNumber())
            FList["data_waznosci_umowy_do"]->SetVisible(false);
    };
    FList.FollowColumnsOf(*FGL());
    TGridSearch &search = FGL()->GL()->Search();
    search.KeyFieldName = "GUID";
    search.SimilarSQL = [](const QString &text) {
        return TSqlText("CALL PIM_Tools('SEARCH_KONTRAH_LIKE', ?, '', '', '', '', '', '')", text);
    };
}

// Commands

TCommand TFDBCKontrahent::PlaceCommand(const QString &caption, const QString &key, const QString &icon,
                                       int command) const
{
    return ForCurrent({.Caption = caption,
                       .Key = key,
                       .Execute = [=, this] { DBPlacesKontrahent()->ExecuteCommand(FList.KeyValue(), command); },
                       .Icon = icon,
                       .Visible = [=] { return TDBPlacesKontrahent::CanExecute(command); }});
}

TCommand TFDBCKontrahent::OtherPlace(const QString &caption, const QString &key, const Right &needs, int place) const
{
    return ForCurrent({.Caption = caption,
                       .Key = key,
                       .Needs = needs,
                       .Execute = [=, this] { TPlaces::Place(place)->Browse(FList.KeyValue()); },
                       .Visible = [=] { return TPlaces::CanOpen(place); }});
}

void TFDBCKontrahent::AddContractorCommands()
{
    const QString menu = "Kontrahenta...";
    Tasks()->AddTaskButtons({
        OnPanel(
            "Osoby związane",
            AddAction(PlaceCommand("Zasoby ludzkie, osoby lub grupy związane", {}, "system-users", ccPersons), menu)),
        OnPanel("Adresy i numery",
                AddAction(PlaceCommand("Adresy i numery kontaktowe", {}, "view-pim-contacts", ccContacts), menu)),
        OnPanel("Kontakty i osoby",
                AddAction(ForCurrent({"Edytuj kontakty i osoby kontrahenta",
                                      {},
                                      {"kontrah|poziom", rlEdit},
                                      [this] { DBPlacesKontrahent()->ModifyPersonsOf(FList.KeyValue()); }}),
                          menu)),
        AddAction(PlaceCommand("Rachunki bankowe", "Ctrl+B", "view-bank", ccBankAccounts), menu),
        AddAction(ForCurrent({.Caption = "Dokumenty kontrahenta",
                              .Key = "Ctrl+O",
                              .Needs = {"K_DOK_KONTRAHENTA"},
                              .Execute = [this] { Attach({}); },
                              .Visible = CanSeeAttachments}),
                  menu),
    });
    AddFeatureCommands(*this, FList, "Cechy kontrahenta", {"kontrah|poziom", rlEdit}, menu);
    AddAction(PlaceCommand("Pokaż rabaty dla kontrahenta", {}, {}, ccDiscounts), menu);
    AddAction(OtherPlace("Pokaż zdarzenia związane z kontrahentem", {}, {}, siZdarzeniaKontrahenta), menu);
    const Right settlements{"opng|rodzaj|RO|visible"};
    AddAction(
        ForCurrent({"Pokaż rozliczenia kontrahenta", "Ctrl+F7", settlements, [this] { ShowTurnover(ccSettlements); }}),
        menu);
    AddAction(OtherPlace("Rozrachunki kontrahenta", {}, {}, siRozrachunki), menu);
    AddAction(
        ForCurrent(
            {"Limity kontrahenta", {}, settlements, [this] { DBPlacesKontrahent()->ShowLimits(FList.KeyValue()); }}),
        menu);
    AddAction(ForCurrent({"Pokaż informacje o kontrah.", {}, {}, [this] { ShowInfo(); }, "help-about"}), menu);
    AddAction({.Caption = "Pokaż LOG systemowy dla tego kontrahenta",
               .Execute = [this] { EventLog->ShowLog(siKontrahent, FList.KeyValueAsString()); },
               .Icon = "view-history",
               .Visible = [] { return EventLog != nullptr; },
               .Enabled = [this] { return FList.HasRecords(); }},
              menu);
    AddAction({.Caption = "Operacje, zdarzenia kontrahentów ",
               .Execute = [] { AppCenter->ExecuteSysId(siZdarzeniaKontrahenta); },
               .Visible = [] { return IsNodeVisible(siZdarzeniaKontrahenta); }});
}

void TFDBCKontrahent::AddStatements()
{
    if (TPlaces::Find(siObrotyZamowien))
        AddStatement(ForCurrent({"Pokaż obroty zamówień kontrahenta", "F8", Right{"Obroty_Zamowien"},
                                 [this] { TPlaces::Place(siObrotyZamowien)->ExecuteCommand(FList.KeyValue(), 0); }}));
    AddStatement(PlaceCommand("Pokaż sprzedaż (zysk)", {}, {}, ccProfit));
    AddStatement(ForCurrent({"Z&estaw", {}, Right{"opng|rodzaj|RO|visible"}, [this] { ShowTurnover(ccSummary); }}));
    if (!TPlaces::Find(siObrotyTowaru))
        return;
    AddStatement(PlaceCommand("Pokaż obroty kontrahenta", "F7", {}, ccTurnover));
    AddStatement(ForCurrent({"Centrum zestawień dla kontrahenta", "Ctrl+I", Right{"Obroty_Kontrahenta"},
                             [this] { ShowTurnover(ccCentre); }}));
    // The turnover's commands from 0 on are these periods.
    const QStringList periods{"tygodniowe", "miesieczne", "kwartalne", "roczne"};
    for (int period = 0; period < periods.size(); ++period)
        AddStatement(ForCurrent({periods[period], QString("Ctrl+%1").arg(period + 1), Right{"Obroty_Kontrahenta"},
                                 [=, this] { ShowTurnover(period); }}));
}

void TFDBCKontrahent::ShowTurnover(int command)
{
    TPlaces::Place(siObrotyTowaru)->ExecuteCommand(FList.KeyValue(), command);
}

void TFDBCKontrahent::AddToolCommands()
{
    AddAction({"Szukaj wg wzorca", "Ctrl+Shift+F", {}, [this] { FindSimilar(); }, "edit-find"});
    AddAction(ForCurrent({.Caption = "Wybierz numer telefonu....",
                          .Execute = [this] { ChooseAndDialContact(FList.KeyValueAsString()); },
                          .Icon = "call-start"}));
    const auto writeSettings = [this] { // and gives the contractor a password
        WriteOrderProgramSettings(FList.KeyValueAsString(),
                                  QCoreApplication::applicationDirPath() + "/KeltZamowienie.ini");
        DBScreenApp->ShowMessage("Wygenerowano plik KeltZamowienie.ini znajdujący się w katalogu startowym Verolany");
    };
    AddAction(ForCurrent({.Caption = "Generuj plik INI dla Mirvoku Verolany",
                          .Needs = {"kontrah|poziom", rlEdit},
                          .Execute = writeSettings,
                          .Visible = [] { return User->HasRight("Generowanie_pliku_ini_dla_Mirvoku"); },
                          .ForOne = true}));
    const auto serialMail = [this](TSerialMailMode mode) {
        TShlKontrahMailing addresses(FList);
        addresses.Reopen();
        if (EDBChoiceExecuteChecked("Wybierz adresy", addresses, {.Size = QSize(800, 350)}))
            SendSerialMail({}, {}, addresses.GetDataSet(), mode);
    };
    Tasks()->AddExtraButtons({
        OnPanel("Poczta seryjna", AddAction({"Seryjna poczta elektroniczna",
                                             {},
                                             {"kontrah|poziom", rlEdit},
                                             [=] { serialMail(smSend); },
                                             "mail-send"})),
        OnPanel(
            "Adresy e-mail do pliku",
            AddAction(
                {"Przygotowanie adresów e-mail'owych", {}, {}, [=] { serialMail(smSaveToFile); }, "document-save"})),
    });
    AddAction(ForCurrent({.Caption = "Scalenie kontrahentów",
                          .Needs = {"kontrah|poziom", rlEdit},
                          .Execute = [this] { Merge(); },
                          .Icon = "merge",
                          .Visible = [] { return OffersMerging(); },
                          .ForOne = true}));
}

void TFDBCKontrahent::AddBulkCommands()
{
    // The card keeps some fields for those with a right of their own.
    const auto add = [this](const QString &caption, void (TFDBCKontrahent::*change)(), const QString &right = {}) {
        return AddAction(ForChosen({.Caption = caption,
                                    .Needs = {"kontrah|poziom", rlEdit},
                                    .Execute = [=, this] { (this->*change)(); },
                                    .Icon = "document-edit",
                                    .Visible = [=] { return right.isEmpty() || User->HasRight(right); }}),
                         "Zmiany hurtowe");
    };
    Tasks()->AddExtraButtons({
        add("Przypisz katcol w widoku", &TFDBCKontrahent::SetCategories,
            "Kontrahent-modyfikacja_kategorii_kolumnowych"),
        OnPanel("Przypisz klasyfikację", add("Przypisz klasyfikację kontrahenta w widoku", &TFDBCKontrahent::SetClass)),
    });
    add("Zmiana osoby odpowiedzialnej dla zaznaczonych", &TFDBCKontrahent::SetResponsible,
        "Edycja_odpowiada_kontrahenta");
    add("Zmiana akwizytora dla zaznaczonych", &TFDBCKontrahent::SetRepresentative);
    add("Zmiana daty nast. kontaktu dla zaznaczonych", &TFDBCKontrahent::SetNextContact);
}

/// Without files his documents are shown.
void TFDBCKontrahent::Attach(const QStringList &files)
{
    const QString key = FList.KeyValueAsString();
    files.isEmpty() ? ShowAttachments("kontrah", key) : AttachFiles("kontrah", key, files);
    DBPlacesKontrahent()->RefreshRows({key}); // a column counts them
}

/// One window at a time; it follows the list.
void TFDBCKontrahent::ShowInfo()
{
    delete FInfo;
    FInfo = ShowContractorInfoFollowing(FList.KeyFieldName, *FList.DS(), this);
}

void TFDBCKontrahent::FindSimilar()
{
    if (QVariant key; DBPlacesKontrahent()->FindSimilar(key) && !FList.LocateKey(key))
        DBScreenApp->ShowMessage("Nie ma tej pozycji w aktualnym widoku");
}

void TFDBCKontrahent::Merge()
{
    const QString target = ScalKontrahExecute(FList.KeyValueAsString(), FList["nip"]->AsString());
    if (target.isEmpty())
        return;
    FList.RefreshChanged();
    DBPlacesKontrahent()->RefreshChanged(); // this one may be a chooser
    FList.LocateKey(target);
}

// Many at once

/// The column is seldom in sight.
static void TellChanged(int contractors)
{
    DBScreenApp->ShowMessage(QString("Pomyślnie ustawiono wartość dla %1 kontrahentów").arg(contractors));
}

void TFDBCKontrahent::SetInView(const QString &column, const QVariant &value, const QString &logText)
{
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        QString("Czy wprowadzić zmiany tylko dla zaznaczonych kontrahentów?\n\nTak: zaznaczeni (%1)\nNie: wszyscy w "
                "widoku (%2)")
            .arg(FList.MarkedKeys().size())
            .arg(FList.GetDataSet()->RecordCount()),
        {}, mkYesNoCancel);
    if (answer != mrYes && answer != mrNo)
        return;
    TellChanged(
        FList.BulkUpdateField(answer == mrYes ? FList.MarkedKeys() : FList.ShownKeys(), column, value, logText));
}

void TFDBCKontrahent::SetCategories()
{
    for (const auto &[column, value] : AskCategories(cctContractors))
        SetInView(column, value, "przypisz katcol w widoku");
}

void TFDBCKontrahent::SetClass()
{
    if (QString path = FList["TreeNode"]->AsString(); TDBPlacesKontrahent::ChooseClass(path))
        SetInView("TreeNode", path, "klasyfikacja " + path);
}

void TFDBCKontrahent::SetResponsible()
{
    if (FList.MarkedRows().isEmpty())
        return DBScreenApp->ShowHelpMessage("Brak zaznaczonych pozycji.\nOperacja anulowana",
                                            "HELP_PrzypiszKlasyfKontrah");
    TFlatCDSShell users("SELECT loginname, user_name FROM userlist WHERE loginname <> '' ORDER BY user_name");
    users.KeyFieldName = "loginname";
    users.FieldDefs() = {Col("user_name", "Osoba", 36), Col("loginname", "Login", 16)};
    users.Reopen();
    if (EDBChoiceExecute("Wybierz osobę", users))
        TellChanged(FList.BulkUpdateField(FList.MarkedKeys(), "odpowiada", users.KeyValue(),
                                          "odpowiada " + users.KeyValueAsString()));
}

void TFDBCKontrahent::SetRepresentative()
{
    TDBPlacesKontrahent &place = *DBPlacesKontrahent();
    if (QVariant key = FList["AkwizytorGUID"]->Value(); place.ChooseAkwizytor(key, "Wybierz akwizytora"))
        TellChanged(
            FList.BulkUpdateField(FList.ChosenKeys(), "AkwizytorGUID", key, "akwizytor " + place.GetDisplayText(key)));
}

void TFDBCKontrahent::SetNextContact()
{
    if (QDate day = QDate::currentDate(); DBScreenApp->EditPlannedDate("Podaj datę nast. kontaktu", day))
        TellChanged(FList.BulkUpdateField(FList.ChosenKeys(), "nast_kontakt", day,
                                          "nast. kontakt " + day.toString(Qt::ISODate)));
}

// Printouts

void TFDBCKontrahent::LoadReportMenu()
{
    TPopupPresenterItems &reports = PresenterItems();
    reports.AddReport({"Nalepki", crLabels});
    reports.AddReport({"Karta Uzgodnień", crTradeTerms});
    reports.AddReport({"Oświadczenie do samofakturowania", crStatements});
    reports.AddReport({"... dla wskazanego", crStatementOfCurrent, crStatements});
    reports.AddReport({"... dla zaznaczonych", crStatementOfChecked, crStatements, pkPrint | pkPreview});
    reports.AddReport({"... dla wszystkich", crStatementOfAll, crStatements, pkPrint | pkPreview});
    LoadSysMenuReports(FList.GetBrowserCode());
}

void TFDBCKontrahent::ReportPrepared(TReport &report)
{
    report.AddDataSet(&FPrintedContacts);
}

/// The contacts of the contractor whose group ends.
void TFDBCKontrahent::ReportObjectPrint(TReportObject &object)
{
    if (object.Name() != "GroupFooter1")
        return;
    FContacts =
        SqlWork->OpenClientDataSet({"SELECT * FROM kontakty WHERE kontrGUID = ? AND nieaktywny = 0 ORDER BY osobaGUID, "
                                    "priorytet DESC, typ_medium LIMIT 5",
                                    FList.KeyValue()});
    FPrintedContacts.SetDataSet(FContacts.get());
}

void TFDBCKontrahent::PresentReport(int number, TPrintKind kind)
{
    const auto mode = TPresentMode(PrintKindToReportMode(kind));
    const QString statement = "KONTR_OSWIADCZENIE";
    switch (number) {
    case crLabels:
        return void(RAutoPresentRep->PresentShell("KONTR_NALEPKI", &FList, {}, {}, {}, mode));
    case crTradeTerms:
        return void(RAutoPresentRep->PresentObject("KontrahPresent_KUWH", FList.KeyValue(), {}, {}, {}, mode));
    case crStatementOfCurrent:
        return void(RAutoPresentRep->PresentObject(statement, FList.KeyValue(), {}, {}, {}, mode));
    case crStatementOfChecked:
        return void(RAutoPresentRep->PresentShell(statement, &FList, {}, FList.MarkedKeys(), {}, mode));
    case crStatementOfAll:
        return void(RAutoPresentRep->PresentShell(statement, &FList, {}, FList.ShownKeys(), {}, mode));
    default:
        TFDBChild::PresentReport(number, kind);
    }
}
