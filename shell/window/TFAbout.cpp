#include "TFAbout.h"

#include "MakerService.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/grids/TGridList.h"
#include "framework/props/CompanySettings.h"
#include "framework/props/Host.h"
#include "framework/props/IUser.h"
#include "framework/reports/C_PrinterOper.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/reports/ReportPrinting.h"
#include "shell/login/Sign.h"
#include "shell/login/TDMain.h"
#include "shell/start/Diagnostics.h"

#include <QDesktopServices>
#include <QTextBrowser>
#include <QUrlQuery>

/// Captions in one column, values in another.
static QWidget *Table(const QString &section)
{
    auto *const table = new QWidget;
    auto *const rows = new QGridLayout(table);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setColumnStretch(1, 1);
    for (const QString &line : GetDiagnosticSection(section).split(u'\n', Qt::SkipEmptyParts)) {
        auto *const value = new QLabel(line.section(QStringLiteral(": "), 1));
        value->setTextInteractionFlags(Qt::TextSelectableByMouse);
        const int row = rows->rowCount();
        rows->addWidget(new QLabel(line.section(QStringLiteral(": "), 0, 0) + u':'), row, 0);
        rows->addWidget(value, row, 1);
    }
    return table;
}

/// The printers of this workstation become known to the company: its printouts are set to them by their names.
static void FillStationPrinters()
{
    const QString station = GetFirstMacAddress(), host = GetComputerNameStr();
    const QString now = QDateTime::currentDateTime().toString(QStringLiteral("yyyy-MM-dd HH:mm:ss"));
    SqlWork->ExecSQL({"INSERT INTO workstations (MacAddress, Nazwa, Opis) VALUES (?, ?, ?) "
                      "ON DUPLICATE KEY UPDATE Nazwa = ?, Opis = ?",
                      station, host, QStringLiteral("<rekord założony automatycznie: %1>").arg(now), host,
                      QStringLiteral("<rekord uaktual. automatycznie: %1>").arg(now)});
    for (const TPrinter &printer : ListPrinters())
        SqlWork->ExecSQL(
            {"INSERT IGNORE INTO station_printers (MacAddress, Printer_Name) VALUES (?, ?)", station, printer.Name});
}

struct TColumn
{
    const char *Field, *Label;
    int Width;
};

/// Read when the page comes in sight.
class TQueryList : public TGridList
{
public:
    TQueryList(const TSqlText &sql, const QList<TColumn> &columns) : FSql(sql), FColumns(columns)
    {
        SetDataSource(&FSource);
    }

    /// In its menu.
    TQueryList *OfferCopy(const QString &caption, const QString &field)
    {
        setContextMenuPolicy(Qt::CustomContextMenu);
        connect(this, &QWidget::customContextMenuRequested, this, [=, this](const QPoint &place) {
            QMenu menu;
            menu.addAction(QIcon::fromTheme("edit-copy"), caption)->setEnabled(HasData());
            if (menu.exec(viewport()->mapToGlobal(place)))
                QGuiApplication::clipboard()->setText(FRows->FieldByName(field)->AsString());
        });
        return this;
    }

    void Read()
    {
        FSource.SetDataSet(nullptr);
        FRows = SqlWork->OpenClientDataSet(FSql);
        for (TField *const field : FRows->Fields())
            field->SetVisible(false);
        for (const TColumn &column : FColumns) {
            TField *const field = FRows->FieldByName(column.Field);
            field->SetVisible(true);
            field->SetDisplayLabel(QString::fromUtf8(column.Label));
            field->SetDisplayWidth(column.Width);
        }
        FSource.SetDataSet(FRows.get());
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        TGridList::showEvent(event);
        if (!FRows)
            Read();
    }

private:
    const TSqlText FSql;
    const QList<TColumn> FColumns;
    std::unique_ptr<TClientDataSet> FRows;
    TDataSource FSource;
};

/// What the maker tells of the versions since that day.
static QWidget *VersionLog(const QString &since)
{
    auto *const page = new QTextBrowser;
    page->setOpenLinks(false);
    page->setPlaceholderText("Pobieranie informacji o zmianach...");
    GetVersionLog(since, page, [page](const QString &html) {
        page->setPlaceholderText("Informacje o zmianach nie są dostępne: serwis producenta nie odpowiada albo w "
                                 "ustawieniach firmy nie podano jego adresu.");
        page->setHtml(html);
    });
    return page;
}

static QWidget *BuildFeatures()
{
    static const std::pair<const char *, bool> features[] = {
        {"Obsługa zamówień", false},
        {"Obsługa funkcji OLAP", false},
        {"Kontrola cen sprzedaży", true},
        {"Obsługa OPEN_KONTRAH", true},
        {"Obsługa funkcji TymczasowaTylkoDlaZT", false},
        {"Obsługa cen netto w tabeli jako \"Read Only\"", false},
        {"Obsługa cen jednostkowych na FV jako niewidocznych", false},
        {"Obsługa wyłączenia rabatu na FV", false},
        {"Obsługa stawki niepodlegającej", true},
        {"Obsługa cen tylko z klasy 2", false},
        {"Obsługa funkcji rozrachunkowych", false},
        {"Obsługa funkcji IdKlasa", false},
        {"Obsługa funkcji IdBank", false},
        {"Obsługa walut", true},
        {"Obsługa zamówień walutowych ZAMDOFIWALUTY", false},
        {"Obsługa funkcji obliczania prowizji", false},
        {"Obsługa funkcji obsługi rachunków obcych", true},
        {"Obsługa funkcji Finansowo-Księgowych", false},
        {"Obsługa paczek", false},
        {"Obsługa faktoringu", false},
        {"Wyłączenie czasu w stopkach na wydruku", false},
        {"Obsługa CRM/Zgłoszeń", true},
        {"Obsługa logów systemowych", true},
        {"Obsługa eksportu sald do formatu MS EXCEL", false},
        {"Obsługa produkcji", true},
        {"Obsługa zarządzania dokumentami", true},
        {"Obsługa spedycji", true},
    };
    auto *const list = new QListWidget;
    for (const auto &[name, built] : features) {
        auto *const row = new QListWidgetItem(QIcon::fromTheme(built ? "dialog-ok-apply" : "list-remove"), name, list);
        row->setToolTip(built ? "Jest w tej wersji programu" : "Nie ma w tej wersji programu");
    }
    return list;
}

static QString Helper()
{
    return ReportAddress();
}

TFAbout::TFAbout() : TFormDialog(QStringLiteral("O systemie..."))
{
    auto *const logo = new QLabel;
    auto *const printers = new TQueryList(
        {"SELECT p.Printer_Name, a.Nazwa FROM station_printers p LEFT JOIN printer_alias a ON a.GUID = p.Printer_Alias "
         "WHERE p.MacAddress = ? ORDER BY p.Printer_Name",
         GetFirstMacAddress()},
        {{"Printer_Name", "Drukarka", 40}, {"Nazwa", "Drukarka logiczna", 30}});
    printers->SetEmptyText(QStringLiteral("Firma nie zna jeszcze drukarek tego stanowiska."));
    printers->OfferCopy("Kopiuj do schowka", "Printer_Name");
    auto *const persons = new TQueryList(
        "CALL _sys_connection_Tool('tool/Select active connections', '', '', 'SELECT', '', '', '', '', '')",
        {{"Zalogowany_na", "Użytkownik", 24},
         {"USER_CALL", "Login", 12},
         {"LAST_USED_AT", "Zalogowany od...", 18},
         {"Ile_logowan_na", "Ile zalogowań?", 12},
         {"Aplikacje", "Aplikacje", 30}});
    auto *const templates =
        new TQueryList("SELECT FileName, Last_Use, Type, GUID FROM system_files ORDER BY Last_Use DESC",
                       {{"FileName", "Szablon", 40}, {"Last_Use", "Ostatnio użyty", 18}, {"Type", "Rodzaj", 8}});
    auto *const forms =
        new TQueryList("SELECT guid, wazne_od, LEFT(nazwa, 200) AS nazwa FROM ips_ng WHERE no_ips = 0 ORDER BY guid",
                       {{"guid", "Symbol", 20}, {"wazne_od", "Ważny od", 12}, {"nazwa", "Nazwa", 60}});
    forms->SetEmptyText("W bazie nie ma definicji formularzy urzędowych.");
    const int size = fontMetrics().height() * 4;
    logo->setPixmap(SignIcon().pixmap(size, size));
    SetForm(Form{
        Row{
            Control(logo),
            Column{
                Text(AppSupport->GetTitle()).Heading(),
                Text(GetProgramVersionText()),
                Text(QStringLiteral("Wersja dla: ") + GetCustomerName()),
            },
        },
        Text([this] { return FWarning; }).Heading().Visible([this] { return !FWarning.isEmpty(); }),
        Pages{
            Page("&Baza danych", Control(Table("SQL"))),
            Page("&Historia zmian", Control(VersionLog("2014-01-01"))),
            Page("Informacje o &zmianach", Control(VersionLog(GetProgramDate()))),
            Page("&Informacje systemowe", Control(Table("SYSTEM")), Control(Table("SCREEN"))),
            Page("Opcje &kompilacji", Control(BuildFeatures())),
            Page("Zalogowane &osoby", Control(persons->OfferCopy("Kopuj login do schowka", "USER_CALL"))),
            Page("Ostatnio użyte &szablony wydruków",
                 Control(templates->OfferCopy("Kopiuj do schowka nazwę pliku", "FileName"))),
            Page("&Drukarki", Control(printers),
                 Row{Button("&Odśwież",
                            [printers] {
                                FillStationPrinters();
                                printers->Read();
                                DBScreenApp->ShowHelpMessage(QStringLiteral("Stan drukarek dla stanowiska "
                                                                            "został zaktualizowany w bazie."),
                                                             "HELP_FillStationPrinters");
                            }),
                     Button("D&rukarki według rodzaju wydruku...", [] { EditPrintersOper(); })}),
            Page("Formularze \"I&PS\"", Control(forms)),
        },
    });
    AddSideButton(
        QStringLiteral("&Kopiuj..."), [this] { CopyVersion(); }, "edit-copy");
    AddSideButton(
        QStringLiteral("Przygotuj &maila"), [this] { PrepareMail(); }, "mail-message-new");
    if (ApplicationMailSender && !Helper().isEmpty())
        AddSideButton("&Wyślij", &TFAbout::SendReport, "mail-send");
    AddButton(QStringLiteral("OK"), mrOk);
    CheckSQLVersion(SqlWork->GetIntegerValue("SELECT nr FROM wersja"), this, [this](const QString &warning) {
        FWarning = warning;
        View()->Refresh();
    });
}

void TFAbout::CopyVersion()
{
    QGuiApplication::clipboard()->setText(
        QStringLiteral("%1|[DBName:%2][Usr:%3][Firm:%4]")
            .arg(GetProgramVersionText(), DMain->DatabaseName(), User->GetLogin(), GetCustomerName()));
    DBScreenApp->ShowInfo(QStringLiteral("Informacja o wersji została skopiowana do schowka."));
}

void TFAbout::PrepareMail()
{
    QUrl mail;
    mail.setScheme(QStringLiteral("mailto"));
    mail.setPath(Helper());
    QUrlQuery query;
    query.addQueryItem(QStringLiteral("subject"), QStringLiteral("problem"));
    query.addQueryItem(
        QStringLiteral("body"),
        QStringLiteral("Wersja programu: %1\nSQL Zmiany: %2\n--------\n\n")
            .arg(GetProgramVersionText(), SqlWork->GetStringValue("SELECT CONCAT(nr, '/', nr51) FROM wersja")));
    mail.setQuery(query);
    QDesktopServices::openUrl(mail);
}

/// Everything that the program knows of itself goes to whoever helps.
void TFAbout::SendReport()
{
    TFProgressWizard &work = ProgressWizard();
    work.Start("Przygotowanie raportu diagnostycznego", "Zebranie danych programowych");
    try {
        const QString report = GetDiagnosticSection();
        work.AddLine("Wysyłanie raportu na adres " + Helper());
        ApplicationMailSender->SendDirectPlain(
            {.Subject = QString("Informacje o systemie %1 w firmie %2").arg(AppSupport->GetTitle(), GetCustomerName()),
             .Body = report,
             .To = {Helper()},
             .FromCompany = true,
             .NoReadReceipt = true});
    } catch (const std::exception &) {
        work.AddExceptionError("Raport nie został wysłany.");
        return work.FinishError({});
    }
    work.FinishInfo("Proces zakończono");
}
