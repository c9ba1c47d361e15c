#pragma once

#include <QElapsedTimer>

#include <unordered_map>

#include "ReportTotals.h"
#include "TReport.h"

class TReportScript;

/// Fills a template with data and breaks the result into pages. Made for one preparation.
class TReportRunner : public IReportValues
{
public:
    TReportRunner(TReport &report, TPreparedPages &pages);
    ~TReportRunner() override;

    void Run();

    QVariant FieldValue(const QString &dataSet, const QString &field) override;
    QString FieldText(const QString &dataSet, const QString &field) override;
    bool NamedValue(const QString &name, QVariant &value) override;
    QVariant Total(int total) override { return FTotals.Value(total, !FAtPageEdge); }
    bool FindFunction(const QString &name, TExpression::TFunction &function) override;
    int AddTotal(const QString &function, const QStringList &arguments) override;

    TReportScript &Script();

private:
    struct TBlock
    {
        std::vector<TPageItem> Items;
        double Height = 0;
    };

    // The bands of a page as they belong together.
    struct TGroup
    {
        TReportBand *Header;
        QList<TReportBand *> Titles; // column titles inside the group
        TReportBand *Footer = nullptr;
        QString Value;
    };
    struct TLevel
    {
        TReportBand *Data = nullptr;
        QList<TReportBand *> Titles, NoData, Footers;
        std::vector<TGroup> Groups;
        std::vector<TLevel> Details;
        int Line = 0, LineInAll = 0;
        QHash<QString, std::vector<int>> LinkedRows;
        int LinkedVersion = -1;
        TBlock Labels; // of a row that is not full yet
        int Column = 0;
    };
    struct TSheet // a page of the template, or a subreport
    {
        QList<TReportBand *> Titles, Headers, Summaries, ColumnFooters, Footers;
        std::vector<TLevel> Levels;
    };

    // What has been read of an object's texts; read anew when the program changes them.
    struct TReadExpression
    {
        QString Source;
        TReportExpression Expression;
    };
    struct TReadText
    {
        QString Source;
        TReportText Text;
    };
    struct TPlan
    {
        TReadExpression VisibleIf, Other;
        TReadText Text;
        qsizetype Children = -1; // how many there were when these two were listed
        QList<TReportView *> Views;
        std::vector<std::pair<const TLookCondition *, TReadExpression>> Conditions;
        TTextLook Look; // of a text, as the pages know it
        int LookIndex = -1;
    };

    /// Where a page could end inside what is kept together.
    struct TBreak
    {
        size_t Items;
        double Y;
        int From; // number of the band below it
        int Rows; // parts of the totals above it
    };

    /// The strip that bands are printed into: a page, or a subreport that becomes part of its band.
    struct TFlow
    {
        double Left = 0, Width = 0;
        double Y = 0, Top = 0; // next free place; where the page's own bands end
        double Bottom = 0;
        std::vector<TPageItem> Items;
        bool Paged = false;
        // Bands that go to the next page together with the one that does not fit.
        size_t HeldItems = 0;
        double HeldY = 0;
        int HeldFrom = 0;      // number of the first of them
        bool Holding = false;  // the next row still belongs to them
        bool HoldsRow = false; // they begin with a row of data
        // What is kept together goes on below the page until it is complete, or known to be longer than a page.
        int Locked = 0;
        int Broken = 0; // the outermost locks, given up
        std::vector<TBreak> Breaks;

        bool IsLocked() const { return Locked > Broken; }
    };
    struct TOpenHeader
    {
        TReportBand *Band;
        int Number;      // of the band when it was printed
        int Closed = -1; // number of the first band that no longer needs it
    };
    struct TGrown;

    // Reading the template
    TSheet ReadSheet(const QObject *parent);
    void ReadLevelBand(TReportBand *band, std::vector<TLevel> &levels, TLevel &next);
    std::vector<TLevel> ReadDetails(const TReportBand *band);
    void ReadTexts(const QObject *parent);
    TPlan &PlanOf(const TReportObject *object);
    const TReportExpression &Read(TReadExpression &read, const QString &source, const TReportObject *context);
    const TReportText &Read(TReadText &read, const QString &source, const TReportObject *context);
    const TReportBand *BandOf(const QObject *object) const;

    // Values
    bool AskFor(const QString &name, QVariant &value);

    // Walking through the data
    void RunPage(TReportPage *page, bool last);
    void RunSheet(TSheet &sheet);
    static double ScaleOf(const TReportPage &page);
    void RunLevels(std::vector<TLevel> &levels, bool outermost);
    void RunLevel(TLevel &level, bool outermost);
    void RunRows(TLevel &level, TReportDataSet *dataSet, const std::vector<int> *rows);
    bool MoveTo(const TLevel &level, TReportDataSet *dataSet, const std::vector<int> *rows, int row);
    const std::vector<int> &LinkedRows(TLevel &level, TReportDataSet &dataSet);
    void PrintRow(TLevel &level);
    void OpenGroups(TLevel &level, size_t from);
    void CloseGroups(TLevel &level, size_t from);
    size_t ChangedGroup(TLevel &level);
    QString GroupValue(const TGroup &group);

    // Bands and pages
    void PrintBand(TReportBand *band);
    void PrintShown(TReportBand *band);
    void StartNewPage(const TReportBand *band);
    void PrintHeader(TReportBand *band);
    void CloseHeader(const TReportBand *band);
    void PrintLabel(TLevel &level);
    void PrintLabels(TLevel &level);
    void Place(TBlock block, bool atBottom);
    void Append(TBlock &block);
    void AppendAll(const QList<TReportBand *> &bands);
    void Hold(bool always = false);
    bool FollowsRow() const;
    void Unlock();
    void BreakOverflow();
    void BreakLocked();
    void BreakPage(bool newNumbers = false);
    void StartPage();
    void FinishPage(bool last);
    TBlock SplitOff(TBlock &block, double height) const;

    // Views
    bool IsVisible(TReportObject *object);
    void Announce(TReportObject *object);
    TBlock Compose(TReportBand *band);
    void ComposeMemo(TMemoView *memo, TBlock &block, std::vector<TGrown> &grown);
    void ComposeView(TReportView *view, TBlock &block, std::vector<TGrown> &grown);
    void ComposePicture(const TPictureView &view, TBlock &block);
    int PictureFile(const QString &name);
    void ComposeBarcode(const TBarcodeView &view, TBlock &block);
    void ComposeChart(const TChartView &view, TBlock &block);
    double ComposeSubreport(TSubreportView *view, TBlock &block);
    static void Stretch(TReportBand *band, TBlock &block, const std::vector<TGrown> &grown);
    QString MemoText(const TMemoView &memo, TPlan &plan);
    QString FormatValue(const TMemoView &memo, const QVariant &value) const;
    int LookOf(const TMemoView &memo, TPlan &plan);
    void Apply(const TLookCondition &condition, TTextLook &look);
    QString TextOf(const TReportView &view, const QString &source);
    void Tell(const QString &problem);

    TReport &FReport;
    TPreparedPages &FPages;
    std::unique_ptr<TReportScript> FScript;
    TReportTotals FTotals;
    std::unordered_map<const QObject *, TPlan> FPlans;
    const TReportObject *FReading = nullptr;              // whose text is being read
    QHash<const QObject *, const TReportBand *> FDataOf;  // the rows that a band's totals are about
    QHash<const QObject *, const TReportBand *> FSinceOf; // and where they begin

    std::unordered_map<const QObject *, TSheet> FSheets;
    TReportPage *FPage = nullptr;
    TSheet *FSheet = nullptr;
    TFlow FFlow;
    int FBandNumber = 0;
    QHash<const TReportBand *, bool> FBegun; // bands that start pages of their own, once printed
    double FScale = 1;
    QList<TOpenHeader> FHeaders; // that new pages repeat
    const TLevel *FLevel = nullptr;
    bool FPageEnds = false, FAtPageEdge = false, FFirstPage = true, FLastPage = false;
    QDateTime FStarted;
    QElapsedTimer FSinceProgress;
    std::unordered_map<QString, TReadExpression> FVariables;
    QStringList FAsked;         // names whose values wait for each other
    QHash<QString, int> FFiles; // pictures by name
};
