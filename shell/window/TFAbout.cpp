#include "TFAbout.h"

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "shell/login/Sign.h"
#include "shell/login/TDMain.h"
#include "shell/start/Diagnostics.h"

#include <QDesktopServices>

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

struct TColumn
{
    const char *Field, *Label;
    int Width;
};

/// Read when the page comes in sight.
class TQueryList : public TGridList
{
public:
    TQueryList(const char *sql, const QList<TColumn> &columns) : FSql(sql), FColumns(columns)
    {
        SetDataSource(&FSource);
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        TGridList::showEvent(event);
        if (FRows)
            return;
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

private:
    const TSqlText FSql;
    const QList<TColumn> FColumns;
    std::unique_ptr<TClientDataSet> FRows;
    TDataSource FSource;
};

TFAbout::TFAbout() : TFormDialog(QStringLiteral("O systemie..."))
{
    auto *const logo = new QLabel;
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
