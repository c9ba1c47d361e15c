#include <QStatusBar>

#include "TEData.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/TFieldValidator.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRecord.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedWork.h"

// The commands of a card: its menus and tool bars, and what it answers to the standard ones.

void TEData::AddCommands()
{
    const auto canSave = [this] { return !IsReadOnly() && GetBrowseShell(); };
    const auto editing = [this] {
        const TDataSet *const rows = GetActiveDataSource()->DataSet();
        return rows && rows->IsEditing();
    };
    QAction *const saveAndClose = TPersistForm::AddAction({.Caption = "Zapisz w bazie i  zamknij",
                                                           .Key = "Ctrl+F10",
                                                           .Execute = [this] { ApplyAndClose(); },
                                                           .Icon = "dialog-ok-apply",
                                                           .Enabled = canSave});
    QAction *const save = TPersistForm::AddAction({.Caption = "Zapisz w bazie",
                                                   .Key = "Ctrl+F9",
                                                   .Execute =
                                                       [this] {
                                                           if (WorkOnTheWay([this] { return ApplyAndStay(); }))
                                                               FView->EndRecord();
                                                           ShowHead();
                                                       },
                                                   .Icon = "document-save",
                                                   .Enabled = canSave});
    QAction *const cancel = TPersistForm::AddAction({.Caption = "Anuluj i zamknij",
                                                     .Key = "Alt+F4",
                                                     .Execute = [this] { CancelAndClose(); },
                                                     .Icon = "dialog-cancel"});
    QAction *const saveAndNew = TPersistForm::AddAction({.Caption = "Zachowaj i stwórz nowy",
                                                         .Key = "Ctrl+F8",
                                                         .Execute = [this] { ApplyAndInsert(), ShowHead(); },
                                                         .Icon = "document-new",
                                                         .Visible = [this] { return FOffersInsert && CanModify(); }});
    QAction *const post = TPersistForm::AddAction({.Caption = "Zachowaj",
                                                   .Key = "Ctrl+S",
                                                   .Execute =
                                                       [this] {
                                                           WorkOnTheWay([this] {
                                                               if (TCardTable *const detail = ActiveDetail())
                                                                   detail->KeepRow();
                                                               else if (TakeOver())
                                                                   PostRecord();
                                                               return true;
                                                           });
                                                       },
                                                   .Enabled = editing});
    QAction *const undo = TPersistForm::AddAction({.Caption = "Cofnij zmiany",
                                                   .Key = "Alt+Backspace",
                                                   .Execute = [this] { UndoLastChange(); },
                                                   .Icon = "edit-undo",
                                                   .Enabled = [this] { return CanUndo(); }});
    FCommands = {saveAndClose, save, cancel, undo};
    for (QAction *const one : {post, undo}) // where there is nothing to do, he goes on all the same
        one->setProperty(Signs::StaysHere, true);
    QAction *const close = TPersistForm::AddAction(
        {.Caption = "Zam&knij", .Key = "Alt+X", .Execute = [this] { this->close(); }, .Icon = "window-close"});

    for (QAction *const one : {cancel, undo, close}) // what is typed is given up, or asked about
        one->setProperty(Signs::Discards, true);

    const auto go = [this](const char *caption, const char *key, const char *icon, TNavigate where) {
        const auto execute = [this, where] {
            const QScopedValueRollback byRecords(FGoesByRecords, !std::exchange(FIsByKey, false));
            setProperty(Signs::ShowsNext, !DetailAsList()); // also one of the card's own, as in a tree
            setProperty(Signs::TypesOne, FView && FView->TypesOne());
            if (FView && where == nvPrior)
                FView->NoteLeft();
            Navigate(where);
        };
        const auto enabled = [this, where] {
            const QScopedValueRollback byRecords(FGoesByRecords, true);
            return CanNavigate(where) || (FGoesByRecords = false, CanNavigate(where)) ||
                   (FView && FView->IsTyping()); // whoever types and finds none has still ended his value
        };
        QAction *const action = TPersistForm::AddAction({.Caption = QString::fromUtf8(caption),
                                                         .Key = QString::fromLatin1(key),
                                                         .Execute = execute,
                                                         .Icon = QString::fromLatin1(icon),
                                                         .Enabled = enabled});
        action->installEventFilter(this);
        return action;
    };
    QAction *const first = go("Idź do pierwszej pozycji", "", "go-first", nvFirst);
    QAction *const prior = go("Poprzednia pozycja", "Ctrl+Up", "go-previous", nvPrior);
    QAction *const next = go("Następna pozycja", "Ctrl+Down", "go-next", nvNext);
    QAction *const last = go("Idź do ostatniej pozycji", "", "go-last", nvLast);

    QAction *const keepPage = TPersistForm::AddAction(
        {.Caption = "Ustaw tę zakładkę jako domyślną",
         .Execute = [this] { FPageAutoSave = false, RememberActivePage(); },
         .Checked = [this] { return !FPageAutoSave && FView && PageControl()->currentIndex() == FActivePage; }});
    QAction *const followPage = TPersistForm::AddAction({.Caption = "Zapamiętuj numer zakładki",
                                                         .Execute = [this] { FPageAutoSave = true; },
                                                         .Checked = [this] { return FPageAutoSave; }});
    QAction *const validate = TPersistForm::AddAction({.Caption = "Kontrola poprawności wprowadzania.",
                                                       .Execute =
                                                           [this] {
                                                               FValidates = !FValidates;
                                                               Validator()->SetValidationOn(FValidates);
                                                           },
                                                       .Visible = [this] { return Validator(); },
                                                       .Checked = [this] { return FValidates; }});
    QAction *const help = TPersistForm::AddAction({.Caption = "Pomoc",
                                                   .Key = "F1",
                                                   .Execute = [this] { OpenHelpWikiPage(GetStoredId()); },
                                                   .Icon = "help-contents",
                                                   .Visible = [] { return !HelpServer.isEmpty(); }});

    const auto standard = [this](auto type) { return StandardAction(this, type); };
    const auto fill = [](QWidget *place, std::initializer_list<QAction *> actions) {
        for (QAction *const action : actions) {
            if (!action) {
                auto *const line = new QAction(place);
                line->setSeparator(true);
                place->addAction(line);
            } else {
                place->addAction(action);
            }
        }
    };
    fill(Menu("&Plik"), {standard(vprNew), nullptr, standard(vptPrint), standard(vptPreview), nullptr, close});
    fill(Menu("&Edycje"),
         {undo, standard(vptDelete), nullptr, standard(gtEditCut), standard(gtEditCopy), standard(gtEditPaste),
          standard(gtEditSelectAll), nullptr, FindAction(this), FindNextAction(this), standard(gtExport)});
    QMenu *const checks = Menu("&Edycje")->addMenu("Zaznaczanie pozycji...");
    fill(checks, {standard(gtCheck), standard(gtUnCheck), standard(gtCheckAll), standard(gtUnCheckAll)});
    connect(Menu("&Edycje"), &QMenu::aboutToShow, this,
            [this, checks] { checks->menuAction()->setVisible(TableInSight()); });
    QToolBar *const bar = addToolBar(QStringLiteral("Pasek narzędzi"));
    const auto show = [this](const char *caption, QWidget *part) {
        return TPersistForm::AddAction({.Caption = QString::fromUtf8(caption),
                                        .Execute = [part] { part->setVisible(part->isHidden()); },
                                        .Checked = [part] { return !part->isHidden(); }});
    };
    fill(Menu("&Widok"),
         {standard(gtRefreshF5), standard(gtEditorProperties), standard(gtEditorSort), standard(gtEditorColumns),
          nullptr, show("Pokaż pasek narzędzi", bar), show("Pokaż pasek stanu", statusBar())});
    fill(Menu("&Widok")->addMenu("Zakładki..."), {keepPage, followPage});
    fill(Menu("&Dane"),
         {first, prior, next, last, nullptr, post, save, saveAndClose, saveAndNew, cancel, nullptr, validate});
    fill(Menu("Pomo&c"), {help});
    Menu("Pomo&c")->menuAction()->setVisible(!HelpServer.isEmpty());

    bar->setObjectName(QStringLiteral("ToolBarOper"));
    bar->setMovable(false);
    fill(bar, {saveAndClose, save, saveAndNew, cancel, nullptr, standard(vprNew), undo, nullptr, prior, next});
    for (QAction *const action : {saveAndClose, save, saveAndNew, cancel})
        static_cast<QToolButton *>(bar->widgetForAction(action))->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
}

TActionCore *TEData::AddAction(const TCommand &given)
{
    // What a command asks before it is on is a question about the current row, which a closed group hides.
    TCommand command = given;
    if (given.Enabled) {
        command.Enabled = [this, enabled = given.Enabled] {
            const TCardTable *const table = TableInSight();
            return !(table && table->GL()->Model()->IsHeading(table->GL()->currentIndex())) && enabled();
        };
        command.Execute = [this, execute = given.Execute] {
            if (EndSearches(*this))
                execute();
        };
    }
    if (!FOwnBar) {
        FOwnBar = addToolBar(QStringLiteral("Polecenia"));
        FOwnBar->setObjectName(QStringLiteral("ToolBarCustom"));
        FOwnBar->setMovable(false);
        FOwnBar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        Menu("&Dane")->addSeparator();
    }
    TActionCore *const action = TPersistForm::AddAction(command, Menu("&Dane"));
    FOwnBar->addAction(action);
    return action;
}

std::function<void()> TEData::FromPlace(int sysId, const QString &field, const QString &caption, const QString &column)
{
    if (!TPlaces::CanOpen(sysId))
        return {};
    return [=, this] { TPlaces::Place(sysId)->ChoiceForField(DataSet()->FieldByName(field), caption, column); };
}

// Standard commands

bool TEData::IsGUIEnabled(TDBGUIType type) const
{
    return type == gtRefreshF5 || type == gtEditorProperties || (TableInSight() && TableInSight()->IsGUIEnabled(type));
}

void TEData::UpdateGUIAction(QAction *action, TDBGUIType type, bool execute)
{
    if (type != gtRefreshF5 && type != gtEditorProperties)
        return TableInSight()->UpdateGUIAction(action, type, execute);
    if (execute)
        return ExecuteGUI(type);
    action->setEnabled(HasData());
    if (type == gtEditorProperties)
        action->setChecked(FRecordViewer && FRecordViewer->isVisible());
}

void TEData::ExecuteGUI(TDBGUIType type)
{
    if (type == gtEditorProperties)
        ToggleRecordViewer();
    else if (type != gtRefreshF5)
        TableInSight()->ExecuteGUI(type);
    else
        WorkOnTheWay([this] { return RefreshRecord(), true; });
}

bool TEData::HasData() const
{
    return DataSet() && !DataSet()->IsEmpty();
}

void TEData::ToggleRecordViewer()
{
    if (!FRecordViewer)
        FRecordViewer = new TFRecord(&FSource, this);
    FRecordViewer->setVisible(FRecordViewer->isHidden());
}
