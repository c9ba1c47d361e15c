#include "GridReport.h"

#include "framework/data/JDB.h"
#include "framework/data/TDBSortAgent.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Files.h"
#include "framework/reports/TColumnList.h"
#include "framework/reports/TECustomWDReport.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/reports/ReportPrinting.h"
#include "platform/reports/TReport.h"

namespace {

/// All rows of a list, or those that are checked.
class TPrintedRows : public TDBReportDataSet
{
public:
    explicit TPrintedRows(const TGridList &grid) : TDBReportDataSet("Rows", grid.DataSet())
    {
        const auto &isChecked = grid.Model()->IsChecked;
        for (int row = 0; isChecked && row < grid.DataSet()->RecordCount(); ++row) {
            if (isChecked(row))
                FPlaces += row;
        }
    }

    bool MoveTo(int row) override
    {
        if (FPlaces.isEmpty())
            return TDBReportDataSet::MoveTo(row);
        return TDBReportDataSet::MoveTo(FPlaces[std::min(row, int(FPlaces.size()) - 1)]) && row < FPlaces.size();
    }

private:
    QList<int> FPlaces;
};

/// Rows of one group stand together while the list is printed.
class TGroupOrder
{
public:
    TGroupOrder(TDataSet *dataSet, const TColumnList &list) : FAgent(dataSet), FBefore(FAgent.GetSortText())
    {
        if (list.Group_Active && !list.Group_Field.isEmpty() && FAgent.GetSortField() != list.Group_Field)
            FAgent.ApplySortText(list.Group_Field + "=0;" + FBefore);
    }
    ~TGroupOrder()
    {
        if (FAgent.GetSortText() != FBefore)
            FAgent.ApplySortText(FBefore);
    }

private:
    TDBSortAgent FAgent;
    const QString FBefore;
};

} // namespace

void PrintGrid(const TGridList &grid, const TGridReport &about, TPrintKind kind)
{
    TDataSet *const dataSet = grid.DataSet();
    if (!dataSet || dataSet->IsEmpty())
        return;
    TColumnList list(grid);
    list.Title = about.Caption;
    list.FilterMemo = about.Filter;
    list.LoadSettings(about.Name);
    if (const QStringList &groups = grid.Model()->Groups(); !groups.isEmpty()) {
        list.Group_Active = true;
        list.Group_Field = groups.first();
    }
    if (!TECustomWDReport(list).Execute())
        return;
    list.SaveSettings(about.Name);

    const TDataSetPosition position(dataSet);
    const TGroupOrder order(dataSet, list);
    TPrintedRows rows(grid);
    TReport report;
    report.LoadFromFile(FindReportFile("DBReport_.fr3", true, true));
    report.AddDataSet(&rows);
    report.OnGetValue = [&list](const QString &name, QVariant &value) {
        if (const QVariant known = list.ValueOf(name); known.isValid())
            value = known;
    };
    list.BuildLayout(report);
    if (kind == pkPreview) {
        TPrintViewer().Show(report, {});
        return;
    }
    report.Prepare();
    if (TPrintOptions options; AskPrintOptions(*report.Pages(), options))
        PrintPages(*report.Pages(), options);
}
