#pragma once

#include "TReportStyle.h"

// What a template consists of: pages hold bands, bands hold views. Each is a QObject whose parent is what it stands in;
// its properties are the attributes of the template's XML and what scripts see.

/// Views and bands are placed in 1/96 inch. Templates give these lengths in millimetres.
constexpr double ReportCm = 96 / 2.54;
constexpr double ReportMm = ReportCm / 10;

/// Anything of a template that is printed.
class TReportObject : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString Name READ objectName WRITE setObjectName)
    Q_PROPERTY(double Height MEMBER Height)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(QString VisibleIf MEMBER VisibleIf)
    Q_PROPERTY(QString BeforePrint MEMBER BeforePrint)
public:
    QString Name() const { return objectName(); }

    double Height = 0;
    bool Visible = true;
    QString VisibleIf;   // an expression
    QString BeforePrint; // a function of the template's script, called with the object

protected:
    using QObject::QObject;
};

/// A strip across the page. The printout is made of them, from top to bottom.
class TReportBand : public TReportObject
{
    Q_OBJECT
    Q_PROPERTY(QString DataSet MEMBER DataSet)
    Q_PROPERTY(QString Link MEMBER Link)
    Q_PROPERTY(int Rows MEMBER Rows)
    Q_PROPERTY(int Columns MEMBER Columns)
    Q_PROPERTY(double ColumnWidth MEMBER ColumnWidth)
    Q_PROPERTY(double ColumnGap MEMBER ColumnGap)
    Q_PROPERTY(QString Condition MEMBER Condition)
    Q_PROPERTY(bool Repeat MEMBER Repeat)
    Q_PROPERTY(bool KeepTogether MEMBER KeepTogether)
    Q_PROPERTY(bool StartNewPage MEMBER StartNewPage)
    Q_PROPERTY(bool ResetPageNumbers MEMBER ResetPageNumbers)
    Q_PROPERTY(bool AtBottom MEMBER AtBottom)
public:
    /// In the order they may stand in a template; the names are those of its elements.
    enum TKind {
        PageHeader,    // on every page
        ReportTitle,   // once, at the top of the first page
        GroupHeader,   // when Condition changes
        DataHeader,    // above the rows; with Repeat again on every page they reach
        Data,          // for every row of DataSet; bands inside it are printed below each row
        NoData,        // instead of the rows when there are none
        DataFooter,    // below the rows
        GroupFooter,   // when Condition has changed
        ReportSummary, // once, below everything
        ColumnFooter,  // on every page, right above the page footer
        PageFooter,    // at the bottom of every page
        Child          // inside a band: printed right below it
    };
    Q_ENUM(TKind)

    TReportBand(TKind kind, QObject *parent, const QString &name = {});

    const TKind Kind;
    QString DataSet;
    QString Link;           // "detail field=master dataset.field; ...": only the rows that belong to the master's
    int Rows = 1;           // printed rows of a Data band without a DataSet
    int Columns = 1;        // rows side by side, as on sheets of labels
    double ColumnWidth = 0; // 0 shares the width of the page
    double ColumnGap = 0;
    QString Condition;
    bool Repeat = false;
    bool KeepTogether = false; // a group, or a row with what is printed below it, moves to the next page whole
    bool StartNewPage = false; // not for the first one on an empty page
    bool ResetPageNumbers = false;
    bool AtBottom = false; // as low on the page as it fits
};

/// Something placed in a band.
class TReportView : public TReportObject
{
    Q_OBJECT
    Q_PROPERTY(double Left MEMBER Left)
    Q_PROPERTY(double Top MEMBER Top)
    Q_PROPERTY(double Width MEMBER Width)
public:
    void SetBounds(double left, double top, double width, double height)
    {
        Left = left, Top = top, Width = width, Height = height;
    }
    double Right() const { return Left + Width; }
    double Bottom() const { return Top + Height; }

    double Left = 0;
    double Top = 0;
    double Width = 0;

protected:
    using TReportObject::TReportObject;
};

/// How a text stands in its box, and everything of the look.
struct TTextLook : TReportLook
{
    Q_GADGET
    Q_PROPERTY(THAlign HAlign MEMBER HAlign)
    Q_PROPERTY(TVAlign VAlign MEMBER VAlign)
    Q_PROPERTY(bool WordWrap MEMBER WordWrap)
    Q_PROPERTY(bool Shrink MEMBER Shrink)
    Q_PROPERTY(double PaddingX MEMBER PaddingX)
    Q_PROPERTY(double PaddingY MEMBER PaddingY)
    Q_PROPERTY(int Rotation MEMBER Rotation)
    Q_PROPERTY(int Decimals MEMBER Decimals)
public:
    enum THAlign { Left, Right, Center, Justify, Decimal };
    Q_ENUM(THAlign)
    enum TVAlign { Top, Middle, Bottom };
    Q_ENUM(TVAlign)

    THAlign HAlign = Left;
    TVAlign VAlign = Top;
    bool WordWrap = false;
    bool Shrink = false; // letters get smaller until the text fits
    double PaddingX = 2;
    double PaddingY = 1;
    int Rotation = 0;  // 90, 180 or 270 degrees, clockwise
    int Decimals = -1; // with Decimal: places kept free after the point; -1 follows the format

    bool operator==(const TTextLook &) const = default;
};

/// Another look under a condition: `<When Test="..." TextColor="red"/>`.
class TLookCondition : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString Test MEMBER Test)
    Q_PROPERTY(QString Style MEMBER Style)
public:
    explicit TLookCondition(QObject *view) : QObject(view) {}

    QString Test;
    QString Style;
    QList<std::pair<QString, QVariant>> Changes; // properties of TTextLook
};

/// A text in which expressions stand in brackets: "Razem: [SUM(<frDBPo."netto">)] zł".
class TMemoView : public TReportView
{
    Q_OBJECT
    Q_PROPERTY(QString Text MEMBER Text)
    Q_PROPERTY(QString Format MEMBER Format)
    Q_PROPERTY(QString Style READ Style WRITE SetStyle)
    Q_PROPERTY(bool Grow MEMBER Grow)
    Q_PROPERTY(bool FillHeight MEMBER FillHeight)
    Q_PROPERTY(bool AutoWidth MEMBER AutoWidth)
    Q_PROPERTY(bool HideZeros MEMBER HideZeros)
public:
    explicit TMemoView(QObject *band, const QString &name = {});

    /// Takes over the look that the report's styles have under this name; what is set afterwards counts on top of it.
    /// Without such a style the look stays.
    void SetStyle(const QString &name);
    QString Style() const { return FStyle; }

    /// May change the text of a formatted value.
    std::function<void(const TMemoView &memo, const QVariant &value, QString &text, const QString &format)> OnFormat;

    QString Text;
    QString Format; // of numbers and dates among the values
    TTextLook Look;
    bool Grow = false;       // gets higher with its text, and its band with it
    bool FillHeight = false; // as high as its band has grown
    bool AutoWidth = false;  // as wide as its text
    bool HideZeros = false;

private:
    QString FStyle;
};

/// A straight line from one corner of its box to the opposite one.
class TLineView : public TReportView
{
    Q_OBJECT
    Q_PROPERTY(double LineWidth MEMBER LineWidth)
    Q_PROPERTY(QColor Color MEMBER Color)
public:
    explicit TLineView(QObject *band) : TReportView(band) {}

    double LineWidth = 0.25; // points
    QColor Color = Qt::black;
};

/// A picture from a field, from a file that the program finds by its name, or from the template itself (Base64).
class TPictureView : public TReportView
{
    Q_OBJECT
    Q_PROPERTY(QString File MEMBER File)
    Q_PROPERTY(QString Field MEMBER Field)
    Q_PROPERTY(bool Stretch MEMBER Stretch)
    Q_PROPERTY(TTextLook::THAlign HAlign MEMBER HAlign)
    Q_PROPERTY(TTextLook::TVAlign VAlign MEMBER VAlign)
public:
    explicit TPictureView(QObject *band) : TReportView(band) {}

    QString File;       // a text with expressions
    QString Field;      // an expression that gives the picture's bytes
    QByteArray Content; // the picture's bytes
    bool Stretch = false;
    TTextLook::THAlign HAlign = TTextLook::Left;
    TTextLook::TVAlign VAlign = TTextLook::Top;
};

/// A barcode as large as its box allows.
class TBarcodeView : public TReportView
{
    Q_OBJECT
    Q_PROPERTY(QString Code MEMBER Code)
    Q_PROPERTY(QString Text MEMBER Text)
    Q_PROPERTY(bool ShowText MEMBER ShowText)
    Q_PROPERTY(TTextLook::THAlign HAlign MEMBER HAlign)
public:
    explicit TBarcodeView(QObject *band) : TReportView(band) {}

    QString Code = QStringLiteral("Code128");
    QString Text; // with expressions; nothing is printed when it is empty
    bool ShowText = true;
    TTextLook::THAlign HAlign = TTextLook::Left;
};

/// One line, bar colour or ring of a chart.
class TChartSeries : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(QString Value MEMBER Value)
    Q_PROPERTY(QColor Color MEMBER Color)
public:
    explicit TChartSeries(QObject *chart) : QObject(chart) {}

    QString Title;
    QString Value; // an expression
    QColor Color;
};

/// A chart over the rows of a dataset, which no band may be walking through meanwhile.
class TChartView : public TReportView
{
    Q_OBJECT
    Q_PROPERTY(TChartKind Chart MEMBER Chart)
    Q_PROPERTY(QString DataSet MEMBER DataSet)
    Q_PROPERTY(QString Category MEMBER Category)
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(bool Legend MEMBER Legend)
public:
    enum TChartKind { Bar, HorizontalBar, StackedBar, Line, Area, Pie };
    Q_ENUM(TChartKind)

    explicit TChartView(QObject *band) : TReportView(band) {}

    TChartKind Chart = Bar;
    QString DataSet;
    QString Category; // an expression
    QString Title;    // with expressions
    bool Legend = true;
};

/// Bands within a band: beside other views and as high as they get. It is held in memory until its band is printed;
/// long lists belong into Data bands.
class TSubreportView : public TReportView
{
    Q_OBJECT
public:
    explicit TSubreportView(QObject *band) : TReportView(band) {}
};

/// One kind of sheet with its bands. All its lengths are in millimetres.
class TReportPage : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString Name READ objectName WRITE setObjectName)
    Q_PROPERTY(QString Paper READ Paper WRITE SetPaper)
    Q_PROPERTY(TOrientation Orientation READ Orientation WRITE SetOrientation)
    Q_PROPERTY(double PaperWidth MEMBER PaperWidth)
    Q_PROPERTY(double PaperHeight MEMBER PaperHeight)
    Q_PROPERTY(double LeftMargin MEMBER LeftMargin)
    Q_PROPERTY(double TopMargin MEMBER TopMargin)
    Q_PROPERTY(double RightMargin MEMBER RightMargin)
    Q_PROPERTY(double BottomMargin MEMBER BottomMargin)
    Q_PROPERTY(int Bin MEMBER Bin)
    Q_PROPERTY(bool Visible MEMBER Visible)
public:
    enum TOrientation { Portrait, Landscape };
    Q_ENUM(TOrientation)

    explicit TReportPage(QObject *report, const QString &name = {});

    /// "A4", "A5", "Letter"...; empty when width and height are no such paper's.
    QString Paper() const;
    void SetPaper(const QString &name);
    TOrientation Orientation() const { return PaperWidth > PaperHeight ? Landscape : Portrait; }
    /// Turns the sheet; margins stay at their sides.
    void SetOrientation(TOrientation orientation);

    double PaperWidth = 210;
    double PaperHeight = 297;
    double LeftMargin = 10;
    double TopMargin = 10;
    double RightMargin = 10;
    double BottomMargin = 10;
    int Bin = -1; // paper source of the printer, from 0
    bool Visible = true;
};

/// What stands directly in a page, band or view, in order.
template <class T>
QList<T *> ReportChildren(const QObject *parent)
{
    return parent->findChildren<T *>(Qt::FindDirectChildrenOnly);
}
