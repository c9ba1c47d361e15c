#include "production/statements/C_PrintTOB.h"

#include <QTemporaryDir>

#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TextFiles.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "production/statements/F_DBC_TOBViews.h"
#include "production/statements/R_TOBPresentRep.h"
#include "support/TTestRegister.h"

namespace {

const QString HallColumns = "{60000000-0000-4000-8000-000000000003}";

class TStatements : public TTestRegister
{
protected:
    TStatements() : TTestRegister("zcwik") {}

    static TDecimal SumOf(TShellPrintTOB &rows, const QString &field)
    {
        rows.Reopen();
        TDecimal sum;
        for (rows.First(); !rows.Eof(); rows.Next())
            sum += rows[field]->AsDecimal();
        return sum.Rounded(2);
    }
    static TDecimal SumOf(const QString &id, const QString &field)
    {
        TShellPrintTOB rows(StatementById(id), HallColumns);
        return SumOf(rows, field);
    }
    static TDecimal Stored(const char *select) { return SqlWork->GetFloatValue({select, HallColumns}).Rounded(2); }
    static TFilterItem &Set(TShellPrintTOB &rows, const QString &name, const QVariant &value)
    {
        TFilterItem &item = *rows.GetFilters()->Filters.FindByName(name);
        item.Active = true;
        item.ValueDown = value;
        return item;
    }
};

TEST_F(TStatements, EveryOneShowsTheSameSteelAndTheSameHours)
{
    const TDecimal mass = Stored("SELECT SUM(Ilosc_Seria * Ilosc_J) FROM pr_tob WHERE Case_GUID = ? AND Def_Obj = 3");
    ASSERT_GT(mass, 1000);
    for (const char *const id :
         {"PR_TOB_W1S", "PR_TOB_W3", "PR_TOB_W4", "PR_TOB_W5S", "PR_TOB_W5U", "PR_TOB_W6", "PR_TOB_S1", "PR_TOB_S2",
          "PR_TOB_S4", "PR_TOB_S5", "R_TOB_W1u_SUM", "R_TOB_W5s_SUM", "R_TOB_W6_SUM"})
        EXPECT_EQ(SumOf(id, "Ilosc_C"), mass) << id;
    EXPECT_EQ(SumOf("PR_TOB_W2", "Masa_zlec"), mass);

    const TDecimal hours = Stored("SELECT SUM(ilosc) FROM zmpo WHERE idnNG = ? AND TobGUID <> ''");
    ASSERT_GT(hours, 10);
    const auto of = [](const char *id) { return SumOf(id, "czas_laczny"); };
    const auto near = [](const TDecimal &a, const TDecimal &b) { return (a - b).Abs() * 100 <= 1; };
    EXPECT_EQ(of("PR_TOP_ZZ1"), hours);
    EXPECT_EQ(of("PR_TOP_ZZ1GR"), hours);
    EXPECT_TRUE(near(of("PR_TOP_E3") + of("PR_TOP_D2"), hours));
    EXPECT_TRUE(near(of("PR_TOP_E1_1") + of("PR_TOP_E1_2"), of("PR_TOP_E1A")));
    EXPECT_TRUE(of("PR_TOP_D1") == of("PR_TOP_D2") && of("PR_TOP_D1") == of("PR_TOP_D8"));
    EXPECT_TRUE(of("PR_TOP_E2A") > 0 && of("PR_TOP_E2A") == of("PR_TOP_E2B") && of("PR_TOP_E2A") == of("PR_TOP_E2C"));
    EXPECT_TRUE(of("PR_TOP_D3A") > 0 && of("PR_TOP_D3A") == of("PR_TOP_D3B") && of("PR_TOP_D3A") == of("PR_TOP_D3C"));
    EXPECT_EQ(SumOf("PR_TOP_ZZ1", "wartosc"),
              Stored("SELECT SUM(wartnet) FROM zmpo WHERE idnNG = ? AND TobGUID <> ''"));
}

TEST_F(TStatements, FiltersReachTheServer)
{
    const QStringList drawings =
        Ask({"SELECT GROUP_CONCAT(Symbol) FROM pr_tob WHERE Case_GUID = ? AND Def_Obj = 1", HallColumns}).split(u',');
    TShellPrintTOB details(StatementById("PR_TOP_D1"), HallColumns);
    const TDecimal all = SumOf(details, "czas_laczny");
    TFilterItem &chosen = Set(details, "rysunek_symbol", drawings.first());
    const TDecimal ofOne = SumOf(details, "czas_laczny");
    EXPECT_TRUE(ofOne > 0 && ofOne < all);
    chosen.Flag = ffIN;
    chosen.ValueArrayIN.AddValues(QVariant(drawings).toList());
    EXPECT_EQ(SumOf(details, "czas_laczny"), all);
    chosen.Neg = true;
    EXPECT_THROW(details.Reopen(), EError);

    TShellPrintTOB limit(StatementById("R_TOB_W6_SUM"), HallColumns);
    const TDecimal ofOrder = SumOf(limit, "Ilosc_C");
    Set(limit, "nrwewn",
        Ask({"SELECT LEFT(nrwewn, LENGTH(nrwewn) - 1) FROM crm_commisions WHERE GUID = ?", HallColumns}))
        .Flag = ffLikeBegin;
    const TDecimal ofAll = SumOf(limit, "Ilosc_C");
    EXPECT_GT(ofAll, ofOrder);
    // Whoever has the right to orders is offered those of others, too.
    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ?", HallColumns});
    EXPECT_EQ(SumOf(limit, "Ilosc_C"), ofAll);
    Set(limit, "znacznik_tob", 2);
    EXPECT_EQ(SumOf(limit, "Ilosc_C"), 0);
}

TEST_F(TStatements, AWindowShowsItsGroupsOpen)
{
    TShellPrintTOB rows(StatementById("PR_TOB_W2"), HallColumns);
    TFilterItem &drawing = Set(rows, "rysunek_guid", "{74000000-0000-4000-8000-000003020000}");
    rows.Reopen();
    auto *const window = new TFDBC_TOBViews(rows);
    Main.MergeChild(window);
    window->grab(); // grouped by its first column, which is hidden then
    EXPECT_GT(window->FGL()->GL()->Model()->rowCount(), rows.GetDataSet()->RecordCount());
    drawing.ValueDown = "{74000000-0000-4000-8000-000003010000}";
    rows.Reopen();
    EXPECT_EQ(window->FGL()->GL()->Model()->rowCount(), 4 + 4 * 9);
    delete window;
}

TEST_F(TStatements, APaperOfAPartNamesItsFilter)
{
    const QTemporaryDir folder;
    TShellPrintTOB rows(StatementById("PR_TOP_ZZ1"), HallColumns);
    Set(rows, "rysunek_symbol", "KS-02");
    rows.Reopen();
    ASSERT_TRUE(
        RTOBPresentRep->PresentShell("PR_TOP_ZZ1", &rows, "PrintMode=HTML;OutputPath=" + folder.path(), "NoDialog"));
    const QString text = ReadTextFile(QDir(folder.path()).entryInfoList({"*.html"}).value(0).filePath());
    EXPECT_TRUE(text.contains(QRegularExpression("Filtr: [^<]*KS-02")));
}

TEST_F(TStatements, EveryOneOpensAndPrints)
{
    const QTemporaryDir folder;
    const QString pictures = qEnvironmentVariable("TEST_PICTURES");
    for (const TStatement &statement : ConstructionStatementList() + TechnologyStatementList()) {
        SCOPED_TRACE(qPrintable(statement.Id));
        TShellPrintTOB rows(statement, HallColumns);
        rows.Reopen();
        const QStringList withoutRows{"PR_TOB_W1U_KOO", "PR_TOB_W7", "PR_TOP_D9B", "PR_TOP_OBUN"};
        EXPECT_EQ(rows.HasRecords(), !withoutRows.contains(statement.Id));
        for (const QString &id : {statement.Id, statement.VariantId}) {
            if (id.isEmpty())
                continue;
            const QString file = ";ExportFilename=" + id + ";OutputPath=";
            ASSERT_TRUE(RTOBPresentRep->PresentShell(id, &rows, "PrintMode=HTML" + file + folder.path(), "NoDialog"));
            const QFileInfo written = QDir(folder.path()).entryInfoList({"*.html"}).value(0);
            const QString text = ReadTextFile(written.filePath());
            QFile::remove(written.filePath());
            EXPECT_FALSE(text.contains("frxDB") || text.contains("[V_") || text.contains("###"));
            EXPECT_EQ(text.contains("Ogółem") || text.contains("Rysunków: "), rows.HasRecords());
            if (!pictures.isEmpty())
                RTOBPresentRep->PresentShell(id, &rows, "PrintMode=PDF" + file + pictures, "NoDialog");
        }
    }
}

} // namespace
