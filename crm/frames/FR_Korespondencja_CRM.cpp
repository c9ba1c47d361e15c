#include "FR_Korespondencja_CRM.h"

#include <QTextBrowser>

#include "crm/events/C_ECommision.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/reminders/C_EventMails.h"
#include "framework/data/Columns.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TextFiles.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/JClasses.h"
#include "integration/mail/C_CRM2Historia.h"

static QString LetterOf(const TShlEComsTaskPersist &event)
{
    return event.HasRecords() ? LetterAsHtml(event["www_tag_text"]->AsString()) : QString();
}

namespace {

/// What was sent about the current event, mailing by mailing. It reads only what somebody sees.
class TFRKorespondencja_CRM_LOG : public QWidget
{
public:
    explicit TFRKorespondencja_CRM_LOG(TDataSource *events) : FList(new TFRGridView("FRKorespondencja_CRM_LOG"))
    {
        const char *const moment = "ddd yyyy-mm-dd hh:nn";
        FSent.FieldDefs() = {Col("GroupBY", "Kontakt", 30).Hidden(),
                             Col("SendTime", "Wysłano", 18).Format(moment),
                             Col("Nazwisko_Imie", "Osoba", 22),
                             Col("TypeContactStr", "Kontakt", 12),
                             Col("Adress", "Adres", 26),
                             Col("TimeContact", "Data, czas kontaktu", 20).Format("ddd yyyy-mm-dd hh:nn:ss"),
                             Col("KontrSymbol", "Symbol kontr.", 12),
                             Col("KontrNazwa", "Nazwa kontrahenta", 26),
                             YesNo("Sent", "Wysyłka"),
                             Col("ErrorMsg", "Błędy", 30)};
        FList->SetShell(&FSent);
        FList->GL()->SetGroups({"GroupBY"});
        FList->SetGroupByBox(false);
        FList->GL()->SetOption(dgExpandGroups, true);
        FList->GL()->SetEmptyText("Nic jeszcze nie wysłano.");
        auto *const refresh = new TActionCore(
            this,
            {.Caption = "Odśwież", .Key = "Ctrl+F5", .Execute = [this] { FSent.Reopen(); }, .Icon = "view-refresh"});
        refresh->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        FList->AddMenuActions({refresh});
        auto *const column = new QVBoxLayout(this);
        column->setContentsMargins({});
        column->addWidget(FList);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        (new TBxMasterDataListener(this, events, "GUID"))->AddListenerFrame<TFRKorespondencja_CRM_LOG>(this);
    }
    ~TFRKorespondencja_CRM_LOG() override
    {
        delete FList; // before its rows
    }

    void SetMasterKey(const QString &key, bool masterEmpty)
    {
        FEvent = masterEmpty ? QString() : key;
        FStale = true;
        if (isVisible())
            Read();
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        QWidget::showEvent(event);
        Read();
    }

private:
    void Read()
    {
        if (std::exchange(FStale, false))
            FSent.SetEventGUID(FEvent);
    }

    TShell_crm_contact_log FSent;
    TFRGridView *const FList;
    QString FEvent;
    bool FStale = true;
};

/// The letter as it will be read. It may have come as RTF.
class TLetterView : public QTextBrowser
{
public:
    explicit TLetterView(TShlEComsTaskPersist &event) : FEvent(event)
    {
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        setFocusPolicy(Qt::ClickFocus);
        connect(event.DS(), &TDataSource::DataChange, this, [this] { Follow(); });
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        QTextBrowser::showEvent(event);
        Follow();
    }

private:
    void Follow()
    {
        if (isVisible())
            setHtml(LetterOf(FEvent));
    }

    TShlEComsTaskPersist &FEvent;
};

} // namespace

/// Lines without a word are dropped.
static void LoadLetter(TShlEComsTaskPersist &event)
{
    QString file;
    static const QRegularExpression heading("^<u><b>.*</b></u>|<br>"); // which the event has given it
    const QString written = event["www_tag_text"]->AsString().remove(heading).trimmed();
    if ((!written.isEmpty() && !DBScreenApp->AskYesNo("List ma już treść. Czy zastąpić ją tekstem z pliku?", false)) ||
        !DBScreenApp->OpenFileDialog(file, "txt", "*.txt"))
        return;
    QStringList lines = ReadTextFile(file).remove(u'\r').split(u'\n');
    lines.removeAll(QString());
    event.EditIfNeeded();
    event["www_tag_text"]->SetValue(lines.join(u'\n'));
    event.Post();
}

TFRKorespondencja_CRM::TFRKorespondencja_CRM(TShlEComsTaskPersist &event) : TFormElement(fePages)
{
    const auto mayChange = [&event] { return event.HasRecords() && !event.ReadOnly(); };
    TFormElement source = Field({}).Lines(12).Wide().ReadOnly();
    source.P.Get = [&event] { return LetterOf(event); };
    Children = {Page("Edycja korespondencji",
                     ::Button("Zmień szablon", [&event] { LoadLetter(event); }).Enabled(mayChange),
                     Pages{Page("Edytor", Field("www_tag_text").Lines(12).Wide()),
                           Page("widok RTF", ::Control(new TLetterView(event))), Page("widok HTML", source)}),
                Page("Grupy do komunikacji", ::Control(new TFROsobyLink(event.Persons, plInformed))),
                Page("Historia", ::Control(new TFRKorespondencja_CRM_LOG(event.DS())))};
}
