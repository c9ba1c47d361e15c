#include "masterdata/contractors/F_DBCKontrahent.h"

#include <QtTest/QTest>

#include "documents/turnover/E_KontrahRozrachInfo.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/lists/TFRAggregates.h"
#include "masterdata/contacts/FR_DetalPim.h"
#include "masterdata/contractors/C_ContractorInfo.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "platform/reports/ReportPages.h"
#include "platform/reports/TReport.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestLogin.h"
#include "support/TTestMain.h"
#include "support/TTestModules.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

/// The lists of the sample company, and somebody in front of them.
class TFDBCKontrahentTest : public testing::Test
{
protected:
    TTestLogin Login;
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

} // namespace

TEST_F(TFDBCKontrahentTest, ClerkDeletesContractorsAndBringsThemBack)
{
    TTestMain main;
    auto *const list = new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent));
    main.MergeChild(list);
    TGridList &grid = *list->FGL()->GL();
    const int all = grid.DataSet()->RecordCount();
    EXPECT_TRUE(grid.hasFocus());

    EXPECT_TRUE(grid.DataSet()->Locate("Symbol", "BIURKO"));
    SqlWork->ExecSQL("UPDATE opng SET nierozliczony = 0 WHERE platnikGUID IN (SELECT GUID FROM (SELECT GUID FROM "
                     "kontrah WHERE Symbol >= 'BIURKO' ORDER BY Symbol LIMIT 3) three)"); // they owe nothing
    SqlWork->ExecSQL("INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, `Status`) VALUES ('of-biurko', 12, 1, 11)");
    SqlWork->ExecSQL(
        "INSERT INTO zmng (GUID, rodzaj, nrzamw, kontrGUID) SELECT 'of-biurko', 73, 'P1', GUID FROM kontrah "
        "WHERE Symbol = 'BIURKO'"); // a sub-order that is settled
    SqlWork->ExecSQL("INSERT INTO zmpo (GUID, idnNG, rodzaj, ilosc) VALUES ('of-biurko', 'of-biurko', 73, 3)");
    TTestUser::Key(main, Qt::Key_Down, Qt::ShiftModifier);
    TTestUser::Key(main, Qt::Key_Down, Qt::ShiftModifier);
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Liczba pozycji do usunięcia: 3."));
        TTestUser::Press(dialog, "Tak");
    });
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(all - 3, grid.DataSet()->RecordCount());

    list->ShowDeleted(true);
    EXPECT_EQ(3, grid.DataSet()->RecordCount());
    EXPECT_FALSE(list->GetPresentEnabled(vprNew)) << "nothing new in the recycle bin";
    TTestUser::TakePicture(main);
    grid.selectAll();
    for (QAction *const action : list->actions())
        if (action->text() == "Przywróć ten rekord ")
            action->trigger();
    EXPECT_TRUE(TTestUser::Sees(main, "Kosz jest pusty ..."));
    list->ShowDeleted(false);
    EXPECT_EQ(all, grid.DataSet()->RecordCount());
}

/// What he bought, still owes and ordered last; and the positions of all that.
TEST_F(TFDBCKontrahentTest, AContractorAtAGlance)
{
    const QString agroleg = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'AGROŁĘG'");
    const auto pageOf = [](QDialog &dialog, const char *name) {
        auto *const pages = dialog.findChild<QTabWidget *>();
        for (int page = 0; page < pages->count(); ++page)
            if (pages->tabText(page).remove('&').contains(QString::fromUtf8(name)))
                pages->setCurrentIndex(page);
        return pages->currentWidget();
    };
    TShlKontrah list;
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(agroleg));
    const std::unique_ptr<QWidget> window(ShowContractorInfoFollowing("GUID", *list.DS(), nullptr));
    QStringList rows;
    for (const TGridList *const table :
         pageOf(dynamic_cast<QDialog &>(*window), "Zestawienia")->findChildren<TGridList *>())
        rows += QString::number(table->DataSet()->RecordCount());
    EXPECT_EQ(rows.size(), 3);
    EXPECT_EQ(rows.last(), "1") << "his last order";

    User.Expect([&](QDialog &dialog) {
        const TDataSet &positions = *pageOf(dialog, "Dotychczasowe operacje")->findChild<TGridList *>()->DataSet();
        EXPECT_FALSE(positions.IsEmpty());
        EXPECT_EQ(positions["kontrGUID"]->AsString(), agroleg);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ShowContractorSummary(agroleg));
}

/// He types the next contractor where he has just read a number.
TEST_F(TFDBCKontrahentTest, EnterOpensNoContactsBehindAWordThatIsNotAmongThem)
{
    TTestMain main;
    auto *const list = new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent));
    main.MergeChild(list);
    auto &contacts = *list->findChild<TFRDetalPim *>();
    EXPECT_SOON(contacts.HasData());
    contacts.GL()->setFocus();
    TTestUser::Type(main, "HALMET");
    EXPECT_EQ((*list->Shell())["Symbol"]->AsString(), "HALMET") << "he is found in the list above";
    contacts.GL()->setFocus();
    TTestUser::Type(main, "HALMAX");
    TTestUser::Key(main, Qt::Key_Return); // nobody expects a dialog
    EXPECT_TRUE(list->FGL()->GL()->Search().IsLost());
}

TEST_F(TFDBCKontrahentTest, ChecksRowsAndAddsThemUp)
{
    TTestMain main;
    auto *const list = new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent));
    main.MergeChild(list);
    TTestUser::Key(main, Qt::Key_Space);
    TTestUser::Key(main, Qt::Key_Space);
    EXPECT_EQ((QList<int>{0, 1}), list->Shell()->CheckedRows());

    list->FGL()->ExecuteGUI(gtShowSummaryArea);
    auto *const sums = list->findChild<TFRAggregates *>();
    ASSERT_TRUE(sums);
    EXPECT_TRUE(sums->AllText().startsWith("Kredyt - suma: ")) << sums->AllText().toStdString();
    EXPECT_TRUE(sums->AllText().contains(" | zazn.: "));
    TTestUser::TakePicture(*sums);
    list->FGL()->ExecuteGUI(gtEditorProperties);
    TTestUser::TakePicture(*list->findChild<QWidget *>("FRecord"));
}

TEST_F(TFDBCKontrahentTest, ATemplateOfTheCompanysPrintsTheContactsOfEachContractor)
{
    SqlWork->ExecSQL("INSERT INTO kontakty (GUID, kontrGUID, adres, priorytet) SELECT Symbol, GUID, CONCAT('tel. ', "
                     "Symbol), 99 FROM kontrah WHERE Symbol IN ('BIURKO', 'HALMET')");
    TShlKontrah list;
    list.Reopen();
    TFDBCKontrahent window(list);
    TDBReportDataSet rows("Rows", list.GetDataSet());
    TReport report;
    report.LoadFromText(R"(<Report><Page><GroupHeader Condition="Rows.&quot;Symbol&quot;"/><Data DataSet="Rows"/>
        <GroupFooter Name="GroupFooter1" Height="5"><Memo Width="100" Height="5"
        >[Rows."Symbol"]: [frxDBDatasetKontrahKontakty."adres"]</Memo></GroupFooter></Page></Report>)");
    report.AddDataSet(&rows);
    report.OnBeforePrint = [&](TReportObject &object) { window.ReportObjectPrint(object); };
    window.ReportPrepared(report);
    report.Prepare();
    const QString text = PageTexts(*report.Pages()).join('\n');
    for (const char *const line : {"BIURKO: tel. BIURKO", "HALMET: tel. HALMET"})
        EXPECT_TRUE(text.contains(line)) << text.toStdString();
}

TEST_F(TFDBCKontrahentTest, SaysWhyAListIsEmptyWhenItsQueryFails)
{
    struct TBroken : TClientDataSetBrowseShell
    {
        TBroken() { SetupShell(&DataSet, kmList, {}, "idn"); }
        TSqlText GetDefaultSQL() override { return "SELECT nic FROM nigdzie"; }
        TBroxSQLClientDataSet DataSet;
    } shell;
    TTestMain main;
    auto *const list = new TFDBChild("FDBCBroken", -1, &shell);
    EXPECT_THROW(main.MergeChild(list), EDatabaseError);
    EXPECT_TRUE(list->isVisible());
    TTestUser::TakePicture(main);
    // Nothing that can be clicked now does any harm.
    for (QAction *const action : list->actions())
        if (auto *const command = dynamic_cast<TActionCore *>(action))
            command->Refresh();
    EXPECT_FALSE(list->GetPresentEnabled(vptEdit));
}

TEST_F(TFDBCKontrahentTest, AUserFindsHisColumnsAgain)
{
    TTestMain main;
    const auto firstTitle = [](TFDBCKontrahent *list) { return list->FGL()->GL()->Model()->Caption(0); };
    auto *list = new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent));
    main.MergeChild(list);
    const QString own = firstTitle(list);
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Key(main, Qt::Key_F6, Qt::ControlModifier);
    const QString changed = firstTitle(list);
    EXPECT_NE(changed, own);

    // Wider columns are kept soon after, whatever becomes of the program.
    const auto stored = [] {
        return ::SqlWork->GetStringValue("SELECT valuex FROM profile WHERE typ = 201 AND IdStored = 'FDBCKontrahent'");
    };
    const QString before = stored();
    list->FGL()->GL()->horizontalHeader()->resizeSection(0, 400);
    EXPECT_TRUE(QTest::qWaitFor([&] { return stored() != before; }, 10000));
    delete list;

    list = new TFDBCKontrahent(TPlaces::Shell<TShlKontrah>(siKontrahent));
    main.MergeChild(list);
    EXPECT_EQ(firstTitle(list), changed);
}
