// Somebody who may only look, at everything, and has a yes to every command, presses whatever he is offered and says
// yes to every question. The server tells what was written: Processes: 6

#include "TWalk.h"

#include <QComboBox>
#include <QLineEdit>
#include <QMenu>
#include <QMimeData>
#include <QTemporaryDir>

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/AppCenter.h"
#include "shell/places/AreaCommands.h"
#include "shell/window/TFTesmarSubMain.h"

namespace {

constexpr int Parts = 6;

/// What the program keeps of itself and its users: views, used templates, settings that were read for the first time,
/// the days of a year when they are needed. Everything else is the company's.
const char *const OwnTables =
    "^(log|logpo|_.*|.*_e|uprawnienia_dict|ireg|workstations|profile|system_files|kalendarz)$";

/// Presses what changes something in the window that has opened, typing a little first.
class TPresser : public TWalker
{
public:
    TPresser()
    {
        OnPage = [](QWidget &) {};
        TApplication::ShowError = [](const std::exception &) {}; // the server may refuse, too
    }

    /// A window's own commands, and the standard ones that do something to records.
    static QList<QPointer<QAction>> CommandsOf(QWidget &window)
    {
        QList<QPointer<QAction>> commands;
        for (TActionCore *const action : window.findChildren<TActionCore *>())
            if (typeid(*action) == typeid(TActionCore))
                commands += action;
        if (auto *const form = qobject_cast<TPersistForm *>(&window))
            for (const TGUIPresentType type : {vprNew, vptEdit, vptDelete, vptCopy})
                commands += StandardAction(form, type);
        return commands;
    }
    static bool IsOffered(QAction &action)
    {
        if (auto *const command = qobject_cast<TActionCore *>(&action))
            command->Refresh();
        return action.isVisible() && action.isEnabled();
    }

protected:
    void Heard(const QString &, TMessageKind) override {}
    void Measure(QWidget &window) override
    {
        const QPointer<QWidget> open = &window;
        constexpr int pages = 12; // of a wizard
        for (int page = 0; page < pages && open && open->isVisible(); ++page) {
            Fill(window);
            if (auto *const card = qobject_cast<TEData *>(&window)) {
                for (const auto &command : CommandsOf(window))
                    if (open && open->isVisible() && command && IsOffered(*command))
                        command->trigger();
                if (open && IsOffered(*card->StandardCommands().Save))
                    card->StandardCommands().Save->trigger();
                return;
            }
            PressDefault(window);
            QCoreApplication::processEvents();
        }
    }

private:
    static void Fill(QWidget &window)
    {
        for (const QPointer<QLineEdit> line : window.findChildren<QLineEdit *>())
            if (line && line->isVisible() && line->isEnabled() && !line->isReadOnly() && line->text().isEmpty()) {
                line->setFocus();
                QTest::keyClicks(line, "1");
            }
        for (const QPointer<QComboBox> choice : window.findChildren<QComboBox *>())
            if (choice && choice->isVisible() && choice->isEnabled() && choice->currentIndex() < 0)
                choice->setCurrentIndex(0), Q_EMIT choice->activated(0);
    }
    static void PressDefault(QWidget &window)
    {
        for (const QPointer<QPushButton> button : window.findChildren<QPushButton *>())
            if (button && button->isVisible() && button->isEnabled() && button->isDefault())
                return button->click();
    }

    TModalResult MessageBoxKind(const QString &text, const QString &, TMessageKind) override
    {
        if (text == "Dane uległy zmianie!")
            return mrNo; // who only looks keeps nothing, and a letter would stay open
        // Whoever is asked the same again cannot have what he wants.
        return std::exchange(FAsked, text) == text ? mrNo : mrYes;
    }
    void ShowErrorReport(const QString &, const std::exception *) override {}
    void ShowInfo(const QString &) override {}
    bool InputQuery(const QString &, const QString &prompt, QString &text) override
    {
        text = "1";
        const bool isSame = FAskedFor == prompt; // it was refused
        FAskedFor = isSame ? QString() : prompt;
        return !isSame;
    }
    bool EditString(QString &text, const QString &, bool) override { return text = "1", true; }
    bool EditMemo(QString &text, const QString &) override { return text = "1", true; }
    int ChooseRadio(const QString &, const QStringList &, int index) override { return std::max(index, 0); }
    bool OpenFileDialog(QString &, const QString &, const QString &) override { return false; }
    bool SaveFileDialog(QString &, const QString &, const QString &) override { return false; }
    int RunAndWait(const QString &, const QStringList &, const QString &) override { return -1; }
    bool ShellOpen(const QString &) override { return false; }

    QString FAsked, FAskedFor;
};

/// These are themselves the rights to what is changed: task cards, months of the brigades, and reports that are closed.
const char *const RightsToEdit = "^(PracaNaKartachZadaniowychEdycja|Agregator_[1-6]|PL_KD_AKORD_DRP_OTWORZ)$";

struct TMayLook
{
    TMayLook()
    {
        TTestServer::Instance().Administer(
            {"INSERT INTO uprawnienia (osobaguid, miejsce, poziom) SELECT a.osobaGUID, d.miejsce, 1 "
             "FROM _user_accounts a JOIN uprawnienia_dict d ON d.rodzaj <> 1 AND d.miejsce NOT REGEXP ? "
             "WHERE a.login = 'gosc' "
             "ON DUPLICATE KEY UPDATE poziom = 1",
             RightsToEdit});
        TTestServer::Instance().Administer("SET GLOBAL userstat = 1");
    }
};

class TOnlyLooks : private TMayLook, public TWalk<TPresser>, public testing::WithParamInterface<int>
{
    const QTemporaryDir FPrinted;

protected:
    int FTried = 0;

    TOnlyLooks() : TWalk("gosc")
    {
        QDir::setCurrent(FPrinted.path());
        // What others have seen of an offer is kept, whoever prints it. Here it is already.
        TSaveScope save(*SqlWork->GetConnection());
        for (const auto offers = SqlWork->OpenQuery("SELECT GUID FROM zmng"); !offers->Eof(); offers->Next())
            SqlWork->ExecSQL({"CALL zmng_Offer_Sent(?, NULL)", (*offers)["GUID"]->Value()});
        save.Commit();
        Written();
    }
    ~TOnlyLooks() override { QDir::setCurrent(QDir::rootPath()); }

    static QString Written()
    {
        const QString tables =
            TTestServer::Instance()
                .Administer({"SELECT GROUP_CONCAT(TABLE_NAME, ' ', ROWS_CHANGED SEPARATOR ', ') "
                             "FROM information_schema.TABLE_STATISTICS WHERE ROWS_CHANGED > 0 AND TABLE_SCHEMA = "
                             "'verolan' AND TABLE_NAME NOT REGEXP ?",
                             OwnTables})
                .toString();
        TTestServer::Instance().Administer("FLUSH TABLE_STATISTICS");
        return tables;
    }

    void Try(const QString &what, const std::function<void()> &step)
    {
        ++FTried;
        Step(what, step);
        if (const QString tables = Written(); !tables.isEmpty())
            ADD_FAILURE() << qPrintable(what) << " has written: " << qPrintable(tables);
    }

    void Press(const QString &where, QAction &action)
    {
        Try(where + " | " + action.text(), [&] { action.trigger(); });
    }

    /// Into the rows themselves, also into those of details, and drops a file on them.
    void Type(QWidget &window, const QString &where)
    {
        QMimeData file;
        file.setUrls({QUrl::fromLocalFile(QCoreApplication::applicationFilePath())});
        for (const QPointer<TFGridList> list : window.findChildren<TFGridList *>())
            for (const Qt::Key key : {Qt::Key_F2, Qt::Key_1, Qt::Key_Space, Qt::Key_Insert, Qt::Key_Delete})
                if (list && list->isVisible())
                    Try(where + " | " + QKeySequence(key).toString(), [&] {
                        list->GL()->setFocus();
                        QTest::keyClick(list->GL(), key);
                        if (list && key == Qt::Key_1)
                            QTest::keyClick(list->GL()->focusWidget() ? list->GL()->focusWidget() : list->GL(),
                                            Qt::Key_Return);
                    });
        if (window.isVisible())
            Try(where + " | drop", [&] { TTestUser::Drop(window, file); });
    }

    /// That row, which the list goes to, and the next.
    static void Tick(TPersistentDataSetShell &list, int row)
    {
        const bool canTick = !list.KeyFieldName.isEmpty();
        if (canTick)
            list.UncheckAll();
        for (const int ticked : {std::min(row + 1, list.GetDataSet()->RecordCount()), row}) {
            list.GetDataSet()->SetRecNo(ticked);
            if (canTick)
                list.CheckCurrent();
        }
    }

    /// On the first row that has it.
    void PressAll(TFormMerge &window, const QString &where)
    {
        const QPointer<QWidget> open = &window;
        auto *const child = qobject_cast<TFDBChild *>(&window);
        const bool hasRows = child && child->Shell() && child->Shell()->IsActive();
        TDataSet *const rows = hasRows ? child->Shell()->GetDataSet() : nullptr;
        for (const auto &command : TPresser::CommandsOf(window)) {
            if (!open || !command)
                continue;
            constexpr int most = 20;
            for (int row = 1; row == 1 || (rows && row <= std::min(most, rows->RecordCount())); ++row) {
                if (rows && !rows->IsEmpty())
                    Tick(*child->Shell(), row);
                if (!TPresser::IsOffered(*command))
                    continue;
                Press(where, *command);
                break;
            }
        }
    }
};

TEST_P(TOnlyLooks, ChangesNothing)
{
    const QList<TAppNode> nodes = AppCenter->Nodes();
    for (int i = GetParam(); i < nodes.size(); i += Parts) {
        const TAppNode &node = nodes[i];
        if (!IsNodeVisible(node.SysId))
            continue;
        Step(node.Caption, [&] { FTesmarSubMain->OpenSysId(node.SysId); });
        if (const QString tables = Written(); !tables.isEmpty())
            ADD_FAILURE() << "opening " << qPrintable(node.Caption) << " has written: " << qPrintable(tables);
        TFormMerge *const window = node.NewWindow ? FTesmarSubMain->ActiveChild() : nullptr;
        if (!window || window->GetSysId() != node.SysId)
            continue;
        const QPointer<QWidget> open = window;
        PressAll(*window, node.Caption);
        if (open && open->isVisible())
            Type(*open, node.Caption);
        delete open;
    }
    for (const TAreaCommands *const area : TAreaCommands::All()) {
        QMenu menu;
        area->Fill(menu);
        for (QAction *const action : menu.actions())
            if (GetParam() == 0 && !action->isSeparator() && TPresser::IsOffered(*action))
                Press("menu", *action);
    }
    EXPECT_GT(FTried, 100);
}

INSTANTIATE_TEST_SUITE_P(Lists, TOnlyLooks, testing::Range(0, Parts));

} // namespace
