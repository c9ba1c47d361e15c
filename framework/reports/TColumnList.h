#pragma once

#include <QSizeF>
#include <QStringList>

#include <vector>

#include "TPrintStyles.h"
#include "platform/forms/Form.h"

class IDBReportOwner;
class TGridList;
class TMemoView;
class TReport;
class TReportBand;
class TUpodobania;

/// How long texts in the rows are treated.
enum TWordWrapMemoType { wwmtNone, wwmtCell, wwmtRow };

/// A list on paper: takes the columns as they are on the screen, and puts them into the bands of the template that all
/// printed lists share, the way its user wants them.
class TColumnList
{
public:
    explicit TColumnList(const TGridList &grid);

    QString FilterMemo;              // what the rows were chosen by
    IDBReportOwner *Owner = nullptr; // the window, if it takes part

    // What the user decides; the page and the title are not kept.
    QString Title;
    QSizeF Paper{210, 297};                                                      // millimetres, as it lies
    double LeftMargin = 12, TopMargin = 12, RightMargin = 12, BottomMargin = 10; // millimetres
    bool PrintDateStamp; // at first as the company's printouts have it
    bool PrintPageNo = true;
    QString StyleId;
    TPrintStyles Styles;
    bool ShowLP = true;   // rows are numbered
    bool LocalLP = false; // anew in every group
    bool FitLastColumn = true;
    bool WordWrapTitle = true;
    int WordWrapMemoType = wwmtRow;
    bool SumAgg_Active = true;   // sums so far, at the foot of every page
    bool SumFolio_Active = true; // sums of the page
    /// Prints the sums of all columns with amounts, not only of those that the list sums.
    bool PrintNumericFieldAsSummary = false;
    bool Group_Active = false;
    QString Group_Field;
    bool Group_ShowFooter = true;
    bool Group_BreakPage = false;
    bool Group_ShowFieldInHeader = true;
    bool Group_ShowFieldLabelInHeader = true;

    /// As the user printed the list of that name the last time.
    void LoadSettings(const QString &reportName);
    void SaveSettings(const QString &reportName) const;

    TChoices GetGroupFieldCandidates() const;
    bool HasSums() const;

    /// Fills a report that has read the template. Its rows are the data set "Rows".
    void BuildLayout(TReport &report) const;
    QVariant ValueOf(const QString &name) const;
    /// What is to be worked out over the rows of a group when the report asks for that name; empty for other names.
    QString GroupSum(const QString &name) const;

private:
    struct TColumnInfo
    {
        int Number;
        QString FieldName, Caption, Format;
        QString Sum;        // as the list computes it, with the fields as templates name them
        QString GroupSum;   // as the list computes it
        double Left, Width; // 1/96 inch
        bool Right, CanGroup, IsAmount;
    };
    using TCellText = std::function<QString(const TColumnInfo &column)>;

    void ExchangeSettings(TUpodobania &stored, bool save);
    QString SumOf(const TColumnInfo &column, int scope) const;
    QString GroupSumOf(const TColumnInfo &column) const;
    bool IsGrouped() const { return Group_Active && !Group_Field.isEmpty(); }
    double PageWidth() const;
    std::vector<TColumnInfo> Placed() const;
    QStringList LeftOut() const;
    TMemoView *AddCell(TReportBand &band, const QString &style, double left, double width, const QString &text) const;
    void AddRow(TReportBand *band, const std::vector<TColumnInfo> &columns, const QString &style, const QString &number,
                const TCellText &text) const;
    void AddSums(TReportBand *band, const std::vector<TColumnInfo> &columns, const QString &label, int scope) const;
    void BuildGroups(TReport &report, const std::vector<TColumnInfo> &columns) const;
    void BuildFooter(TReport &report, double width) const;
    void BuildSums(TReportBand *band, const std::vector<TColumnInfo> &columns) const;

    std::vector<TColumnInfo> FColumns;
    bool FTitles; // a list without them is printed without
};
