#include "TFAbout.h"

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Host.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"
#include "framework/reports/C_PrinterOper.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/reports/ReportPrinting.h"
#include "shell/login/Sign.h"
#include "shell/login/TDMain.h"
#include "shell/start/Diagnostics.h"

#include <QDesktopServices>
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

TFAbout::TFAbout() : TFormDialog(QStringLiteral("O systemie..."))
{
    auto *const logo = new QLabel;
    auto *const printers = new TQueryList(
        {"SELECT p.Printer_Name, a.Nazwa FROM station_printers p LEFT JOIN printer_alias a ON a.GUID = p.Printer_Alias "
         "WHERE p.MacAddress = ? ORDER BY p.Printer_Name",
         GetFirstMacAddress()},
        {{"Printer_Name", "Drukarka", 40}, {"Nazwa", "Drukarka logiczna", 30}});
    printers->SetEmptyText(QStringLiteral("Firma nie zna jeszcze drukarek tego stanowiska."));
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
        Pages{
            Page("&Baza danych", Control(Table("SQL"))),
            Page("&Informacje systemowe", Control(Table("SYSTEM")), Control(Table("SCREEN"))),
            Page(
                "Zalogowane &osoby",
                Control(new TQueryList(
                    "CALL _sys_connection_Tool('tool/Select active connections', '', '', 'SELECT', '', '', '', '', '')",
                    {{"Zalogowany_na", "Użytkownik", 24},
                     {"USER_CALL", "Login", 12},
                     {"LAST_USED_AT", "Zalogowany od...", 18},
                     {"Ile_logowan_na", "Ile zalogowań?", 12},
                     {"Aplikacje", "Aplikacje", 30}}))),
            Page("Ostatnio użyte &szablony wydruków",
                 Control(new TQueryList(
                     "SELECT FileName, Last_Use, Type, GUID FROM system_files ORDER BY Last_Use DESC",
                     {{"FileName", "Szablon", 40}, {"Last_Use", "Ostatnio użyty", 18}, {"Type", "Rodzaj", 8}}))),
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
        },
    });
    AddSideButton(
        QStringLiteral("&Kopiuj..."), [this] { CopyVersion(); }, "edit-copy");
    AddSideButton(
        QStringLiteral("Przygotuj &maila"), [this] { PrepareMail(); }, "mail-message-new");
    AddButton(QStringLiteral("OK"), mrOk);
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
    mail.setPath(SettingsRegistry->ReadString("System_raport_mail", {}, "Mail"));
    QUrlQuery query;
    query.addQueryItem(QStringLiteral("subject"), QStringLiteral("problem"));
    query.addQueryItem(
        QStringLiteral("body"),
        QStringLiteral("Wersja programu: %1\nSQL Zmiany: %2\n--------\n\n")
            .arg(GetProgramVersionText(), SqlWork->GetStringValue("SELECT CONCAT(nr, '/', nr51) FROM wersja")));
    mail.setQuery(query);
    QDesktopServices::openUrl(mail);
}
