#include "FR_CrmLog.h"

#include <QClipboard>
#include <QMimeData>
#include <QTextBrowser>
#include <QToolBar>

#include "E_CrmTimeSheet.h"
#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"
#include "platform/forms/TApplication.h"

static QString CaptionOrAction(const QString &action)
{
    const QString caption = GetLogActionCaption(action);
    return caption.isEmpty() ? action : caption;
}

QString DescribeLogEntry(const TDataSet &log)
{
    if (DataSetIsEmpty(&log))
        return {};
    const QString action = log["zmiana_dotyczy"]->AsString();
    // What people have typed is no markup. Only the lists of persons come with bold words.
    const auto text = [&](const char *field) {
        QString html = log[field]->AsString().toHtmlEscaped().remove(u'\r').replace("\n", "<br>");
        return action == "CHANGE_USERS" ? html.replace("&lt;b&gt;", "<b>").replace("&lt;/b&gt;", "</b>") : html;
    };
    QString what = CaptionOrAction(action).toHtmlEscaped();
    if (action == "TIME_SHEET")
        what += " " + log["Time_Sheet"]->DisplayText();
    const QString head = QString("<b>%1</b><br><b>%2</b><br>").arg(log["modify_date"]->DisplayText(), what);
    if (action == "ADD_COMMENT" || action == "TIME_SHEET")
        return head + "<u>Komentarz: </u><br>" + text("jest") + "<br>";
    const QString before = text("bylo").isEmpty() ? QString() : "<u>Było: </u><br>" + text("bylo") + "<br>";
    return head + "<u>Jest: </u><br>" + text("jest") + "<br>" + before;
}

static void PaintLogCell(TCellParams &cell)
{
    static const QHash<QString, QString> pictures{{"ADD_COMMENT", "edit-comment"},
                                                  {"CHANGE_TITLE", "edit-rename"},
                                                  {"CHANGE_DESCR", "edit-rename"},
                                                  {"TIME_SHEET", "chronometer"}};
    const TDataSet &row = *cell.Field->DataSet();
    if (cell.Field == row["modify_date"])
        cell.Icon = QIcon::fromTheme(pictures.value(row["zmiana_dotyczy"]->AsString(), "view-history"));
    else if (cell.Field == row["NazwiskoImie"] && row["publiczny"]->AsBoolean())
        cell.Icon = QIcon::fromTheme("globe");
}

TFRCrmLog::TFRCrmLog(const QString &storedId) : FList(new TFRGridView(storedId)), FInfo(new QTextBrowser)
{
    DescribeColumns();
    FList->SetShell(&FEntries);
    FList->Title = "Wykonane czynności.   ";
    FList->OnGetCellParams = PaintLogCell;
    FInfo->setFocusPolicy(Qt::ClickFocus);
    const auto describe = [this] { FInfo->setHtml(DescribeLogEntry(*FEntries.GetDataSet())); };
    connect(FList->DS(), &TDataSource::DataChange, FInfo, describe);
    connect(FList->DS(), &TDataSource::StateChange, FInfo, describe);

    const QList<QAction *> changes = ChangeCommands();
    const auto copy = [this] {
        auto *const both = new QMimeData;
        both->setHtml(DescribeLogEntry(*FEntries.GetDataSet()));
        both->setText(FInfo->toPlainText());
        QGuiApplication::clipboard()->setMimeData(both);
    };
    FList->AddMenuActions(
        changes +
        QList<QAction *>{FilterMenu(), new TActionCore(this, {.Caption = "Kopiuj opis do schowka",
                                                              .Execute = copy,
                                                              .Icon = "edit-copy",
                                                              .Enabled = [this] { return FEntries.HasRecords(); }})});
    connect(FList->GL(), &QAbstractItemView::doubleClicked, this, [this] { EditTimeSheetText(); });

    auto *const tools = new QToolBar;
    tools->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    tools->setIconSize(QSize(1, 1) * fontMetrics().height());
    tools->addAction(changes.first());
    auto *const side = new QWidget;
    auto *const column = new QVBoxLayout(side);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(tools);
    column->addWidget(FInfo);
    addWidget(FList);
    addWidget(side);
    setStretchFactor(0, 1);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMinimumHeight(fontMetrics().height() * 9);
}

TFRCrmLog::~TFRCrmLog()
{
    delete FInfo;
    delete FList; // before its rows
}

void TFRCrmLog::DescribeColumns()
{
    const auto caption = [](TField *action, QString &text, bool) { text = CaptionOrAction(action->AsString()); };
    const auto plain = [](TField *words, QString &text, bool) {
        text = words->AsString().left(200).simplified();
        if ((*words->DataSet())["zmiana_dotyczy"]->AsString() == "CHANGE_USERS")
            text.remove("<b>").remove("</b>");
    };
    FEntries.FieldDefs() = {Col("modify_date", "Data zmian", 27).Format("ddd yyyy-mm-dd\" godz.\"hh:nn"),
                            Col("NazwiskoImie", "Osoba zmieniająca", 22),
                            Col("zmiana_dotyczy", "Dotyczy...", 19).OnGetText(caption),
                            Col("Time_Sheet", "Czas pracy", 10).Format("TH\" \""),
                            Col("jest", "Treść", 36).OnGetText(plain),
                            Col("publiczny", "Publiczny").OneOf({"-", "Tak"}),
                            YesNo("log_urgent", "Istotne").Hidden()};
}

QList<QAction *> TFRCrmLog::ChangeCommands()
{
    return {new TActionCore(this, {.Caption = "Dodaj czas pracy ...",
                                   .Execute = [this] { AddTimeSheet(); },
                                   .Icon = "chronometer",
                                   .Enabled = [this] { return CanChange(); }}),
            new TActionCore(this, {.Caption = "Zmień opis czasu pracy",
                                   .Execute = [this] { EditTimeSheetText(); },
                                   .Visible = [this] { return CanChange() && IsTimeSheet(); }}),
            new TActionCore(this, {.Caption = "Przepisz czas z czasów pracy",
                                   .Execute = [this] { TimeSheetTarget(); },
                                   .Visible = [this] { return CanChange() && TimeSheetTarget; }}),
            new TActionCore(
                this, {.Caption = "Publiczny",
                       .Execute = [this] { SwitchPublic(); },
                       .Enabled = [this] { return CanChange() && FEntries.HasRecords(); },
                       .Checked = [this] { return FEntries.HasRecords() && FEntries["publiczny"]->AsBoolean(); }})};
}

QAction *TFRCrmLog::FilterMenu()
{
    static const std::pair<QString, QString> filters[] = {
        {"Pokaż wszystkie", ""},
        {"Pokaż tylko czasy i komentarze",
         "zmiana_dotyczy IN ('ADD_COMMENT', 'TIME_SHEET', 'Ustalenia', 'Zrealizowano zadania', 'Problemy, potrzeby')"},
        {"Pokaż tylko zaznaczone jako \"istotne\"", "(log_urgent = 1)"}};
    TDataSet *const rows = FEntries.GetDataSet();
    auto *const menu = new QMenu("Pokaż ...", this);
    for (const auto &[caption, condition] : filters) {
        const auto apply = [rows, filter = condition] {
            rows->SetFilter(filter);
            rows->SetFiltered(!filter.isEmpty());
        };
        menu->addAction(
            new TActionCore(this, {.Caption = caption, .Execute = apply, .Checked = [rows, filter = condition] {
                                       return rows->Filter() == filter;
                                   }}));
    }
    return menu->menuAction();
}

// Whose log it is

TDataSource *TFRCrmLog::DS() const
{
    return FList->DS();
}

void TFRCrmLog::SetMasterKey(const QString &key, bool masterEmpty)
{
    FEvent = masterEmpty ? QString() : key;
    FStale = true;
    if (isVisible() || FReadsUnseen)
        Read();
}

void TFRCrmLog::showEvent(QShowEvent *event)
{
    QSplitter::showEvent(event);
    if (FStale)
        Read();
}

void TFRCrmLog::ReadUnseen()
{
    FReadsUnseen = true;
    Read();
}

void TFRCrmLog::Read()
{
    FStale = false;
    FEntries.SetLogEvent(FEvent);
}

TFRLogTasks::TFRLogTasks(const QString &storedId, TDataSource *events) : TFRCrmLog(storedId)
{
    (new TBxMasterDataListener(this, events, "GUID"))->AddListenerFrame<TFRCrmLog>(this);
}

// Changes

bool TFRCrmLog::CanChange() const
{
    return !FEvent.isEmpty() && MayChange();
}

bool TFRCrmLog::IsTimeSheet() const
{
    return FEntries.HasRecords() && FEntries["zmiana_dotyczy"]->AsString() == "TIME_SHEET";
}

void TFRCrmLog::SwitchPublic()
{
    SqlWork->ExecSQL({"CALL crm_Tools('CRM_LOG_MAKE_PUBLIC', ?, ?, '', '', '', '', '')", FEntries.KeyValue(),
                      int(!FEntries["publiczny"]->AsBoolean())});
    FEntries.ReopenKeepPosition();
}

void TFRCrmLog::AddTimeSheet()
{
    const QString event = FEvent,
                  topic = SqlWork->GetStringValue({"SELECT Temat FROM crm_commisions WHERE GUID = ?", event});
    TTimeSheetEntry entry;
    // What could not be saved is asked for again as it was.
    for (bool saved = false; !saved;) {
        if (!ExecuteCrmTimeSheet(topic, entry))
            return;
        TApplication::Safely([&] {
            ::AddTimeSheet(event, User->GetUserGUID(), entry.WorkDate, entry.Hours, entry.Comment);
            saved = true;
        });
    }
    if (TimeSheetTarget &&
        DBScreenApp->MessageBoxKind("Czy przepisać czas łączny z Logu do zdarzenia?", {}, mkGoOn) == mrYes)
        TimeSheetTarget();
}

void TFRCrmLog::EditTimeSheetText()
{
    if (!CanChange() || !IsTimeSheet())
        return;
    const QVariant key = FEntries.KeyValue();
    QString text = FEntries["jest"]->AsString();
    if (!DBScreenApp->EditMemo(text, "Czas pracy"))
        return;
    SqlWork->ExecSQL(
        {"CALL crm_Tools('CRM_LOG_CHANGE_OPIS', ?, ?, '', '', '', '', '')", key, text.replace(u'\'', u'"')});
    FEntries.ReopenKeepPosition();
}
