// Goes through everything that is registered, as the administrator of the sample company, and fails on every error,
// warning and refused statement. It names no list, card or entry: a new one is visited as soon as it is registered.

#include <QComboBox>
#include <QTabWidget>
#include <QTest>

#include "../../app/StartModules.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/filters/TEFilters.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/filters/TFilterItem.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/Files.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormDialog.h"
#include "reports/print/TRAutoPresentRep.h"
#include "reports/print/TRDefaultPresentRep.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestScreen.h"
#include "support/TTestUser.h"

namespace {

/// Has every page painted: that is when cells are read and details opened.
void LookAt(QWidget &window)
{
    TTestUser::TakePicture(window);
    window.grab();
    for (const QPointer<QTabWidget> pages : window.findChildren<QTabWidget *>())
        for (int page = 0; pages && page < pages->count(); ++page)
            if (pages->isTabVisible(page) && pages->isTabEnabled(page)) {
                pages->setCurrentIndex(page);
                QCoreApplication::processEvents();
                TTestUser::TakePicture(window);
                window.grab();
            }
}

/// Looks at every window that opens above the main one, and leaves it again.
class TWalker : public TDefaultDBScreenApplication
{
public:
    int Cards = 0, Previews = 0;
    bool MayBeWarned = false;
    bool Confirms = false; // takes what a dialog proposes instead of cancelling it

    TWalker()
    {
        TApplication::ShowError = [](const std::exception &error) { ADD_FAILURE() << error.what(); };
        FTimer.callOnTimeout([this] { Meet(); });
        FTimer.start(10);
    }

private:
    void Meet()
    {
        const QPointer<QWidget> window = QApplication::activeModalWidget();
        if (!window || window->cursor().shape() == Qt::BusyCursor)
            return;
        if (qobject_cast<TEData *>(window)) {
            ++Cards;
            EXPECT_EQ(TooLargeForSmallScreens(*window).join('\n'), "");
        }
        EXPECT_EQ(DoubleKeys(*window).join("; "), "") << qPrintable(window->windowTitle());
        Previews += bool(dynamic_cast<TPrintViewer *>(window.data()));
        LookAt(*window);
        if (auto *const dialog = qobject_cast<TFormDialog *>(window); dialog && Confirms)
            dialog->Accept();
        if (window && window->isVisible() && !window->close()) {
            ADD_FAILURE() << "cannot be left: " << qPrintable(window->windowTitle());
            window->hide();
        }
    }

    bool AskYesNo(const QString &, bool) override { return true; }
    TModalResult MessageBoxKind(const QString &text, const QString &detail, TMessageKind kind) override
    {
        // Also the question whether to save what nobody has touched.
        EXPECT_TRUE(kind == mkInfo || (kind == mkWarning && MayBeWarned)) << qPrintable(text + detail);
        return mrNo;
    }
    void ShowErrorReport(const QString &text, const std::exception *error) override
    {
        ADD_FAILURE() << qPrintable(text) << (error ? error->what() : "");
    }

    QTimer FTimer;
};

class TWalk : public testing::Test
{
protected:
    TWalk()
    {
        FiltersEditor = &FFiltersEditor;
        QObject::connect(SqlWork->GetConnection(), &TSQLConnection::StatementFailed,
                         [](const ESqlError &error) { ADD_FAILURE() << qPrintable(error.Statement); });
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
    TWalker Walker;

private:
    TStartedModules FModules{ModulesAfterLogin()};
};

QVariant SampleValue(const TFilterItem &filter)
{
    switch (filter.GetEditorKind()) {
    case vkDate:
        return QDate::currentDate();
    case vkLookUp:
        if (const auto rows = filter.GetLookUpDataSet(); !rows->IsEmpty()) {
            rows->FieldList(filter.LookUpResultFieldName);
            return rows->FieldValues(filter.LookUpFieldName);
        }
        [[fallthrough]];
    default:
        return "1";
    }
}

void TryFilters(TFilterCollection &filters, const std::function<void(const QString &filter)> &read)
{
    for (const auto &filter : filters) {
        TryFilters(filter->NestedFilters, read);
        if (filter->HasNestedFilters() || filter->KindFilter == kfParam)
            continue;
        const TFilterItem before = *filter;
        filter->Active = true;
        filter->ValueDown = filter->ValueUp = SampleValue(*filter);
        filter->ValueArrayIN.AddValue(filter->ValueDown);
        for (const TFilterFlag flag : before.AvaibleFlags) {
            filter->Flag = flag;
            read(filter->GetDisplayLabel() + ' ' + TextsOf(flag).Caption);
        }
        filter->TakeState(before);
    }
}

TEST_F(TWalk, EveryEntryOpensWithAllItsViewsAndFilters)
{
    int views = 0, filters = 0;
    for (const TAppNode &node : QList(AppCenter->Nodes())) {
        SCOPED_TRACE(node.Caption.toStdString());
        // Here, though another main window may have been opened on the way.
        Step("opening", [&] { FTesmarSubMain->OpenSysId(node.SysId); });
        if (!node.NewWindow)
            continue;
        TFormMerge *const window = FTesmarSubMain->ActiveChild();
        ASSERT_TRUE(window && window->GetSysId() == node.SysId);
        EXPECT_EQ(DoubleKeys(*FTesmarSubMain).join("; "), "");
        Step("looking", [&] { LookAt(*window); });
        auto *const list = qobject_cast<TFDBChild *>(window);
        if (!list || !list->Shell())
            continue;
        for (QComboBox *const choice : FTesmarSubMain->findChildren<QComboBox *>("Views"))
            for (int view = choice->count() - 1; choice->isVisible() && view >= 0; --view, ++views)
                Step(choice->itemText(view), [&] {
                    choice->setCurrentIndex(view);
                    Q_EMIT choice->activated(view);
                    list->grab();
                });
        if (list->CanShowDeleted())
            for (const bool bin : {true, false})
                Step("recycle bin", [&] { list->ShowDeleted(bin); });
        if (TFilterConteners *const conditions = list->Shell()->GetFilters()) {
            Step("window of filters", [&] { list->Shell()->Reopen(true); });
            Step("filters", [&] {
                TryFilters(conditions->Filters, [&](const QString &filter) {
                    ++filters;
                    Step(filter, [&] { list->Shell()->Reopen(), list->Shell()->GetFilterCaption(); });
                });
                list->Shell()->Reopen();
            });
        }
    }
    EXPECT_GT(views, 0);
    EXPECT_GT(filters, 0);
}

TEST_F(TWalk, EveryPlaceShowsItsChooserANewCardAndAnExistingOne)
{
    for (IDBPlacesPersistant *const place : TPlaces::All()) {
        SCOPED_TRACE(
            QString("%1 %2").arg(place->GetSysId()).arg(AppCenter->GetCaption(place->GetSysId())).toStdString());
        TClientDataSetBrowseShell *const list = place->GetShell();
        if (list) {
            Step("list", [&] { list->OpenIfClosed(), place->GetDisplayText(list->KeyValue()); });
            Step("chooser", [&] { place->ChooseRecord({}); });
        }
        if (!place->HasCard())
            continue;
        Step("new card", [&] { place->ModifyItem({}, omNew); });
        if (!list || !list->HasRecords())
            continue;
        // Some records say that they cannot be changed: the first one that can.
        const QScopedValueRollback warned(Walker.MayBeWarned, true);
        const int before = Walker.Cards;
        for (list->First(); !list->Eof() && Walker.Cards == before; list->Next())
            Step("card", [&] { place->ModifyItem(list->KeyValue(), omEdit); });
        EXPECT_GT(Walker.Cards, before) << "no record has a card";
    }
    EXPECT_GT(Walker.Cards, 0);
}

/// A scenario is printed for the first record of its family, by the presenter that has registered for that.
TEST_F(TWalk, EveryScenarioWhoseTemplateIsThereIsPreviewed)
{
    const QHash<QString, const char *> tables{{"TOWR", "TowrNg"},
                                              {"CRM", "crm_commisions"},
                                              {"KONTRAH", "kontrah"},
                                              {"KARTY_PRACY", "crm_commisions WHERE Rodzaj = 14 AND PodRodzaj = 6"}};
    const QHash<QString, const char *> ofDefaultPresenter{{"Kelt_WAZENIE", "opng"}, {"SL_ZLEC_KOSZTOWE", "zlec"}};
    // The sample company has sent nothing to an office, and nobody has planned a trip. The others are about what is
    // ticked in a list, or about goods that it lacks; they have tests of their own.
    const QRegularExpression withoutRows("^(UPO|JPK_V7|CRMWniosWystPolWyjSluzb|R_KELT_|R_OP_ROZBIEZNOSCI|STZTMGZM_("
                                         "NOTA_KOR|ZFRON|CERTYFIKAT)|TW_ETYKIETY|"
                                         "OP_ZEST_DLA_KIEROWCOW|ROZPISKA_AKWIZYTORA)"),
        aboutOrders("^(CALL_(ZESTPROD|PAKOWACZ|KROJCZY)|PR_ETYKIETYPALET|STZTMGZM_(DRUK_WYKON|TELEFAX|UMOWY))");
    const char *const withAgreement =
        "crm_commisions WHERE GUID IN (SELECT Parent_GUID FROM xml_form_values) AND Rodzaj = ";
    const QHash<QString, int> aboutAgreements{
        {"CRM_PRN_OFERTA", 11}, {"CRM_PRN_OFERTA_NEW", 11}, {"CRM_PRN_ZLECENIE", 12}, {"CRM_PRN_KONTRAKT_ZLECENIE", 0}};
    // The other printouts of that family are about orders, plans or fixed assets, and have a test with such rows.
    const QStringList aboutGoods{"TOWR_NALEPKI_TW", "TW_SZCZRAPTOWMAG", "STPRN_TW_ARKUSZ_SPISOWY"};
    const auto scenarios =
        SqlWork->OpenQuery("SELECT s.GUID, s.Prezenter, MIN(f.FileName) AS FileName FROM rep_scenariusze s "
                           "JOIN rep_sekcje k ON k.scenario = s.GUID JOIN system_files f ON f.GUID = k.file "
                           "WHERE k.Not_Used = 0 GROUP BY s.GUID");
    Walker.Confirms = true;
    for (; !scenarios->Eof(); scenarios->Next()) {
        if (!QFile::exists(FindReportFile((*scenarios)["FileName"]->AsString(), false, false)))
            continue;
        const QString scenario = (*scenarios)["GUID"]->AsString(), family = (*scenarios)["Prezenter"]->AsString();
        if (family == "TOWR" && !aboutGoods.contains(scenario))
            continue;
        const TSqlText table = aboutAgreements.contains(scenario)
                                   ? withAgreement + TSqlText("?", aboutAgreements[scenario])
                               : aboutOrders.match(scenario).hasMatch()
                                   ? TSqlText("zmng")
                                   : TSqlText(ofDefaultPresenter.value(scenario, tables.value(family, "opng")));
        TRPresentRepPersist *presenter = &*RAutoPresentRep;
        if (ofDefaultPresenter.contains(scenario))
            presenter = &*RDefaultPresentRep;
        const int before = Walker.Previews;
        Step(scenario,
             [&] { presenter->PresentObject(scenario, SqlWork->GetValue("SELECT MIN(GUID) FROM " + table)); });
        EXPECT_EQ(Walker.Previews > before, !withoutRows.match(scenario).hasMatch())
            << "preview of " << qPrintable(scenario);
    }
    EXPECT_GT(Walker.Previews, 0);
}

} // namespace
