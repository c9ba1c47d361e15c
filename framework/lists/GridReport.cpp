#include "GridReport.h"

#include "framework/data/JDB.h"
#include "framework/data/TDBSortAgent.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "framework/reports/IApplicationMailSender.h"
#include "framework/reports/IDBReportOwner.h"
#include "framework/reports/PageFooter.h"
#include "framework/reports/TColumnList.h"
#include "framework/reports/TECustomWDReport.h"
#include "framework/reports/TPrintProgress.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/data/Formats.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/ReportPrinting.h"
#include "platform/reports/TReport.h"

IApplicationMailSender *ApplicationMailSender = nullptr;

namespace {

/// All rows of a list, or those that are checked. Those of a tree stand below their parents, indented.
class TPrintedRows : public TDBReportDataSet
{
public:
    TPrintedRows(const TGridList &grid, bool meansChecked, bool inGroups)
        : TDBReportDataSet("Rows", grid.DataSet()), FModel(*grid.Model())
    {
        for (int column = 0; column < FModel.columnCount(); ++column)
            if (FModel.HasOwnTexts(column))
                FOwnTexts.insert(FModel.FieldAt(column)->FieldName(), column);
        const auto &isChecked = grid.Model()->IsChecked;
        if (FModel.HasLevels() && !inGroups)
            FollowTree();
        for (int row = 0; meansChecked && isChecked && row < grid.DataSet()->RecordCount(); ++row) {
            if (const int place = FTree.value(row, row); isChecked(place))
                FPlaces += place;
        }
        FCheckedCount = int(FPlaces.size());
        if (FPlaces.isEmpty())
            FPlaces = FTree;
    }

    /// How many rows stand for the whole list; 0: all.
    int CheckedCount() const { return FCheckedCount; }

    bool MoveTo(int row) override
    {
        if (FPlaces.isEmpty())
            return TDBReportDataSet::MoveTo(row);
        return TDBReportDataSet::MoveTo(FPlaces[std::min(row, int(FPlaces.size()) - 1)]) && row < FPlaces.size();
    }

    QString DisplayText(const QString &field) const override
    {
        const int column = FOwnTexts.value(field, -1);
        const int place = DataSet()->RecNo() - 1, level = FLevels.value(place);
        const QString indent(level > 0 && FModel.ColumnOf(field) == 0 ? 3 * level : 0, QChar::Nbsp);
        return indent + (column < 0 ? TDBReportDataSet::DisplayText(field) : FModel.CellText(place, column));
    }

    /// The sum over the group that ends with the current row.
    QVariant GroupSum(const QString &fieldName, const QString &expression) const
    {
        const TField *const group = DataSet()->FieldByName(fieldName);
        const int last = DataSet()->RecNo() - 1;
        std::vector<int> places;
        for (int row = FPlaces.isEmpty() ? last : int(FPlaces.indexOf(last)); row >= 0; --row) {
            const int place = FPlaces.value(row, row);
            if (PlainText(DataSet()->ValueAt(place, group)) != PlainText(group->Value()))
                break;
            places.push_back(place);
        }
        return qobject_cast<const TClientDataSet *>(DataSet())->AggregateOf(places, expression);
    }

private:
    void FollowTree()
    {
        for (const TDataSetModel::TLine &line : FModel.Lines()) {
            FTree += line.Place;
            FLevels.insert(line.Place, line.Level);
        }
    }

    const TDataSetModel &FModel;
    QHash<QString, int> FOwnTexts; // the columns whose fields give other texts than the list shows
    QList<int> FPlaces, FTree;
    QHash<int, int> FLevels; // by place
    int FCheckedCount = 0;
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

/// A long list takes its time.
void Prepare(TReport &report)
{
    TPrintProgress progress("Przygotowanie stron do wydruku");
    report.OnProgress = [&](int pages) { return progress.Tell(QString("Strona %1").arg(pages)); };
    report.Prepare();
}

void Print(TReport &report)
{
    Prepare(report);
    TPrintOptions options;
    if (!AskPrintOptions(*report.Pages(), options))
        return;
    TPrintProgress progress("Drukowanie...");
    options.OnProgress = progress.TellPages("Drukuje stronę");
    PrintPages(*report.Pages(), options);
}

void SendMail(TReport &report, const QString &caption)
{
    Prepare(report);
    ClearTempSubFolder("Ovra_Prn");
    const QString file =
        GetTempSubFolder("Ovra_Prn") + '/' + SanitizeFileName(QString(caption).replace('/', '_')) + ".pdf";
    ExportPdf(*report.Pages(), file);
    ApplicationMailSender->SendInteractive({.Subject = "Wysłanie dokumentu " + caption, .Attachments = {file}});
}

} // namespace

void PrintGrid(const TGridList &grid, const TGridReport &about, TPrintKind kind)
{
    TDataSet *const dataSet = grid.DataSet();
    if (!dataSet || dataSet->IsEmpty())
        return;
    const QString file = FindReportFile("DBReport_.fr3", true, false);
    if (!QFile::exists(file))
        return;
    TColumnList list(grid);
    list.Title = about.Caption;
    list.FilterMemo = about.Filter;
    list.Owner = about.Owner;
    list.LoadSettings(about.Name);
    const std::pair usual(list.Group_Active, list.Group_Field);
    const QStringList &groups = grid.Model()->Groups();
    if (!groups.isEmpty()) {
        list.Group_Active = true;
        list.Group_Field = groups.first();
        list.Group_ShowFooter |= grid.Options().testFlag(dgGroupFooters);
    }
    if (!TECustomWDReport(list, about.SysId).Execute())
        return;
    TColumnList kept = list;
    if (!groups.isEmpty()) // they are the list's; next time it may stand otherwise
        std::tie(kept.Group_Active, kept.Group_Field) = usual;
    kept.SaveSettings(about.Name);

    const TDataSetPosition position(dataSet);
    const TGroupOrder order(dataSet, list);
    TPrintedRows rows(grid, about.MeansChecked, list.Group_Active);
    if (rows.CheckedCount() > 0) // else its sums are taken for those of the list
        list.FilterMemo = ConcatWithSeparator(
            list.FilterMemo,
            QString("Tylko zaznaczone pozycje: %1 z %2").arg(rows.CheckedCount()).arg(dataSet->RecordCount()), "\n");
    TReport report;
    report.LoadFromFile(file);
    report.AddDataSet(&rows);
    report.OnGetValue = [&](const QString &name, QVariant &value) {
        if (const QVariant known = list.ValueOf(name); known.isValid())
            value = known;
        else if (const QString sum = list.GroupSum(name); !sum.isEmpty())
            value = rows.GroupSum(list.Group_Field, sum);
        else if (name == "Report_Signature")
            value = GetReportSignature(report);
        if (about.Owner)
            about.Owner->SupplyReportValue(name, value);
    };
    if (about.Owner) {
        report.OnBeforePrint = [&](TReportObject &object) { about.Owner->ReportObjectPrint(object); };
        about.Owner->ReportPrepared(report);
    }
    list.BuildLayout(report);
    if (kind == pkPreview)
        TPrintViewer().Show(report, {});
    else if (kind == pkSendMail)
        SendMail(report, about.Caption);
    else
        Print(report);
}
