#pragma once

#include <QTabWidget>
#include <QTest>

#include "../../app/StartModules.h"
#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/filters/TEFilters.h"
#include "framework/forms/TFCOMProgress.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/lists/TFGridList.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormValue.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReportPreview.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestScreen.h"
#include "support/TTestUser.h"

/// Columns of the lists there, shown or not, in which people would read a key.
inline QStringList KeysInColumns(const QWidget &window)
{
    static const QRegularExpression key("^\\{?[0-9A-Fa-f]{8}-[0-9A-Fa-f]{4}-");
    QStringList found;
    for (const TFGridList *const list : window.findChildren<TFGridList *>()) {
        TDataSet *const rows = list->GetDataSet();
        if (!rows || !rows->Active())
            continue;
        QStringList names;
        for (const TField *const field : rows->Fields())
            if (MayBeSeen(*field))
                names += field->FieldName();
        ReadColumns(rows, names);
        for (const QString &name : std::as_const(names)) {
            const TField &field = *rows->FieldByName(name);
            for (int row = 0; row < qMin(rows->RecordCount(), 200); ++row)
                if (key.match(rows->DisplayTextAt(row, &field)).hasMatch() &&
                    key.match(NameInForms(field, rows->ValueAt(row, &field)).value_or("{00000000-0000-")).hasMatch()) {
                    found += field.DisplayLabel() + " (" + name + ")";
                    break;
                }
        }
    }
    return found;
}

/// Looks at every window that opens above the main one, and leaves it again.
class TWalker : public TDefaultDBScreenApplication
{
public:
    int Cards = 0, Previews = 0;
    bool MayBeWarned = false;
    bool LooksForKeys = false; // reads columns that nobody shows
    bool Confirms = false;     // takes what a dialog proposes instead of cancelling it
    /// Hears of every page that is in sight.
    std::function<void(QWidget &window)> OnPage = [](QWidget &window) {
        TTestUser::TakePicture(window);
        window.grab();
    };

    TWalker()
    {
        TApplication::ShowError = [](const std::exception &error) { ADD_FAILURE() << error.what(); };
        Wait();
    }

    /// Has every page painted: that is when cells are read and details opened.
    virtual void LookAt(QWidget &window)
    {
        if (LooksForKeys) {
            EXPECT_EQ(KeysInColumns(window).join("; "), "") << qPrintable(window.windowTitle());
        }
        OnPage(window);
        for (const QPointer<QTabWidget> pages : window.findChildren<QTabWidget *>())
            for (int page = 0; pages && page < pages->count(); ++page)
                if (pages->isTabVisible(page) && pages->isTabEnabled(page)) {
                    pages->setCurrentIndex(page);
                    QCoreApplication::processEvents();
                    OnPage(window);
                }
    }

protected:
    virtual void Heard(const QString &text, TMessageKind kind)
    {
        // Also the question whether to save what nobody has touched.
        EXPECT_TRUE(kind == mkInfo || ((kind == mkWarning || kind == mkError) && MayBeWarned)) << qPrintable(text);
    }
    /// For windows as the program's designers want them.
    virtual void Measure(QWidget &window)
    {
        if (qobject_cast<TEData *>(&window)) {
            EXPECT_EQ(TooLargeForSmallScreens(window).join('\n'), "");
        }
        EXPECT_EQ(DoubleKeys(window).join("; "), "") << qPrintable(window.windowTitle());
    }

private:
    /// Some printouts are previewed here without the window that answers what they ask by name.
    static void LookForFields(const QWidget &window)
    {
        const auto *const preview = window.findChild<TReportPreview *>();
        for (const QString &problem : preview && preview->Pages() ? preview->Pages()->Problems : QStringList())
            EXPECT_FALSE(problem.contains("nie ma pola")) << qPrintable(window.windowTitle() + ": " + problem);
    }
    /// Anew each time: a window may open another one while it is looked at.
    void Wait()
    {
        QTimer::singleShot(10, &FClock, [this] { Wait(), Meet(); });
    }
    void Meet()
    {
        const QPointer<QWidget> window = QApplication::activeModalWidget();
        if (!window || window == FMet || window->cursor().shape() == Qt::BusyCursor ||
            dynamic_cast<TFCOMProgress *>(window.data())) // it goes by itself
            return;
        if (const auto *const work = qobject_cast<TFProgressWizard *>(window); work && work->IsRunning())
            return; // it asks to be read at its end
        const QScopedValueRollback met(FMet, window);
        Cards += bool(qobject_cast<TEData *>(window));
        Previews += bool(dynamic_cast<TPrintViewer *>(window.data()));
        LookForFields(*window);
        Measure(*window);
        LookAt(*window);
        if (auto *const dialog = qobject_cast<TFormDialog *>(window); dialog && Confirms)
            dialog->Accept();
        if (window && window->isVisible() && !window->close())
            TTestUser::Key(*window, Qt::Key_Escape); // he gives up a text that nobody takes
        if (window && window->isVisible() && !window->close()) {
            ADD_FAILURE() << "cannot be left: " << qPrintable(window->windowTitle());
            window->hide();
        }
    }

    bool AskYesNo(const QString &, bool) override { return true; }
    TModalResult MessageBoxKind(const QString &text, const QString &detail, TMessageKind kind) override
    {
        Heard(text + detail, kind);
        return mrNo;
    }
    void ShowErrorReport(const QString &text, const std::exception *error) override
    {
        ADD_FAILURE() << qPrintable(text) << (error ? error->what() : "");
    }

    QObject FClock;
    QPointer<QWidget> FMet;
};

/// The whole program with somebody logged in who goes through everything that is registered.
template <class T = TWalker>
class TWalk : public testing::Test
{
protected:
    explicit TWalk(const QString &login = "admin") : FLogin(login)
    {
        FiltersEditor = &FFiltersEditor;
        QObject::connect(SqlWork->GetConnection(), &TSQLConnection::StatementFailed, [](const ESqlError &error) {
            if (error.Code != 1062) // people are told that there is such a row already
                ADD_FAILURE() << qPrintable(error.Statement);
        });
        FModules.MakeAll();
    }
    ~TWalk() override { FiltersEditor = nullptr; }

    /// An error ends this step alone.
    static void Step(const QString &what, const std::function<void()> &step)
    {
        SCOPED_TRACE(what.toStdString());
        TApplication::Safely(step);
        bool shown = false;
        QTimer::singleShot(0, [&] { shown = true; }); // behind the errors that wait
        while (!shown)
            QCoreApplication::processEvents();
    }

    /// Opens the card of each place with the first record of its list.
    static void OpenFirstCards()
    {
        for (IDBPlacesPersistant *const place : TPlaces::All()) {
            SCOPED_TRACE(place->GetSysId());
            TClientDataSetBrowseShell *const list = place->HasCard() ? place->GetShell() : nullptr;
            if (!list)
                continue;
            Step("list", [&] { list->OpenIfClosed(); });
            if (list->HasRecords())
                Step("card", [&] { place->ModifyItem(list->KeyValue(), omEdit); });
        }
    }

private:
    static QList<TModuleBase *> ModulesAfterLogin()
    {
        QList<TModuleBase *> modules;
        for (const TStartRow &row : StartModules())
            if (row.Stage > ssLogin)
                modules += &row.Module;
        return modules;
    }

    TTestLogin FLogin;
    TCustomFiltersEditor FFiltersEditor;

protected:
    T Walker;

private:
    TStartedModules FModules{ModulesAfterLogin()};
};
