#include <QTemporaryDir>

#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TextFiles.h"
#include "platform/data/TClientDataSet.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/desks/C_NadzorProd.h"
#include "production/statements/C_PrintZest.h"
#include "production/statements/R_TOBPresentRep.h"
#include "support/TTestRegister.h"

namespace {

/// The columns, half done.
const QString Order = "{60000000-0000-4000-8000-000000000003}";

class TShopFloorStatements : public TTestRegister
{
protected:
    /// Something that can be asked for, if there is any.
    static QVariant Example(const TFilterItem &filter)
    {
        if (const std::shared_ptr<TClientDataSet> choices = filter.GetLookUpDataSet();
            !filter.LookUpFieldName.isEmpty())
            return choices->RecordCount() ? choices->FieldByName(filter.LookUpFieldName)->Value() : QVariant("-");
        return filter.FieldType() == ftDate      ? QDate::currentDate()
               : filter.FieldType() == ftInteger ? 12
                                                 : QVariant("P-101");
    }
    static TDecimal SumOf(TClientDataSetBrowseShell &rows, std::initializer_list<const char *> fields)
    {
        rows.Reopen();
        TDecimal sum;
        for (rows.First(); !rows.Eof(); rows.Next())
            for (const char *const field : fields)
                sum += rows[field]->AsDecimal();
        return sum.Rounded(2);
    }
};

TEST_F(TShopFloorStatements, EveryOnePrintsAndKnowsItsFilters)
{
    const QTemporaryDir folder;
    const QString pictures = qEnvironmentVariable("TEST_PICTURES");
    for (const TStatement &statement : ShopFloorStatementList()) {
        SCOPED_TRACE(qPrintable(statement.Id));
        TShellZestPrint rows(statement);
        EXPECT_EQ(rows.GetFilters()->Filters.Count(), statement.Filters.size());
        rows.Reopen();
        const QString file = ";ExportFilename=" + statement.Id + ";OutputPath=";
        ASSERT_TRUE(
            RTOBPresentRep->PresentShell(statement.Id, &rows, "PrintMode=HTML" + file + folder.path(), "NoDialog"));
        const QFileInfo written = QDir(folder.path()).entryInfoList({"*.html"}).value(0);
        const QString text = ReadTextFile(written.filePath());
        QFile::remove(written.filePath());
        EXPECT_FALSE(text.contains("frxDB") || text.contains("[V_") || text.contains("###"));
        if (!pictures.isEmpty())
            RTOBPresentRep->PresentShell(statement.Id, &rows, "PrintMode=PDF" + file + pictures, "NoDialog");
        for (const auto &filter : rows.GetFilters()->Filters) {
            SCOPED_TRACE(qPrintable(filter->Name));
            filter->Active = true;
            filter->ValueDown = filter->ValueUp = Example(*filter);
            EXPECT_NO_THROW(rows.Reopen());
        }
    }
}

TEST_F(TShopFloorStatements, AnOrderHasTheSameHoursAndMassEverywhere)
{
    TShellZestPrint progress(StatementById("PR_ZEST_Z01"), Order);
    const TDecimal hours = SumOf(progress, {"karty_godz"}), reported = SumOf(progress, {"drp_godz"}),
                   planned = SumOf(progress, {"karty_godz_techn_razem"});
    EXPECT_GT(hours, 0);
    EXPECT_GT(reported, 0);
    TShellLista_Zlecen_Czynnych closing;
    TShell_GniazdaOkres centres;
    const auto narrow = [](TClientDataSetBrowseShell &rows, const char *filter, const QString &value = "P-101/1/1") {
        TFilterItem &item = *rows.GetFilters()->Filters.FindByName(filter);
        item.Active = true;
        item.ValueDown = value;
    };
    narrow(closing, "nrwewn");
    narrow(centres, "ad.NrPodZlec");
    EXPECT_EQ(SumOf(closing, {"GPrac_Przepr_Narast"}), hours);
    EXPECT_EQ(SumOf(closing, {"GP_Narast"}), reported);
    for (const char *const view : {"", "G", "P"}) {
        centres.ViewCode = view;
        EXPECT_EQ(SumOf(centres, {"TimeDone_ALL"}), hours) << view;
    }
    EXPECT_EQ(centres.GetDataSet()->RecordCount(), 1);

    // What has come in and what the scales have corrected.
    const TDecimal finished = SumOf(closing, {"Masa_Zlec_wyk_narast"});
    for (const char *const statement : {"PR_ZEST_Z02", "PR_ZEST_Z06", "PR_ZEST_Z07"}) {
        TShellZestPrint masses(StatementById(statement), Order);
        EXPECT_EQ(SumOf(masses, {"masa"}), finished) << statement;
    }
    TShellZestPrint painted(StatementById("PR_ZEST_Z14"), Order);
    EXPECT_EQ(SumOf(painted, {"masa", "korekty"}), finished);

    // The departments together are the order: nothing is lost in their bays.
    TDecimal ofAll, plannedByAll;
    for (const char *const department : {"W-1", "W-2", "W-3"}) {
        narrow(closing, "WydzialGUID", department);
        ofAll += SumOf(closing, {"GPrac_Przepr_Narast"});
        plannedByAll += SumOf(closing, {"GTechnZ", "GTechnOBUNZ"});
    }
    EXPECT_EQ(ofAll, hours);
    EXPECT_EQ(plannedByAll.Rounded(1), planned.Rounded(1));
}

} // namespace
