#include "StatementSheet.h"

#include "C_Statements.h"

namespace {

constexpr double UprightWidth = 186, TurnedWidth = 273, LetterWidth = 1.7; // mm

double LettersOf(const TStatementTable &table)
{
    double letters = 0;
    for (const TStatementColumn &column : table.Columns)
        letters += column.Width;
    return letters;
}

/// The bands of one table, as a template has them.
class TTableBands
{
public:
    TTableBands(const TStatementTable &table, const QString &dataSet, double width)
        : FTable(table), FDataSet(dataSet),
          FLetter(qMin(width / LettersOf(table), table.Caption.isEmpty() ? width : 2.0))
    {
    }

    QString Text() const
    {
        const auto has = [this](TStatementColumn::TSum least) {
            return std::ranges::any_of(FTable.Columns,
                                       [=](const TStatementColumn &column) { return column.Sum >= least; });
        };
        const QString empty = Line(R"(Top="2" Height="6" Italic="yes")", "Zlecenie nie ma takich pozycji.");
        return Header() + (FTable.Grouped ? GroupHeader() : "") + Rows() + Band("NoData", 8, empty) +
               (FTable.Grouped
                    ? Band("GroupFooter", 6.5,
                           has(TStatementColumn::GroupSum) ? Sums(TStatementColumn::GroupSum, "Sum", "Razem") : "")
                    : "") +
               (has(TStatementColumn::Total)
                    ? Band("DataFooter", 7, Sums(TStatementColumn::Total, "Total", TotalCaption()),
                           QString(R"(VisibleIf="COUNT(%1Rows) > 0")").arg(FDataSet))
                    : "");
    }

private:
    static QString Band(const QString &kind, double height, const QString &content, const QString &more = {})
    {
        return QString("<%1 Height=\"%2\" %3>\n%4</%1>\n").arg(kind, QString::number(height), more, content);
    }
    static QString Memo(double left, double width, const QString &look, const QString &text)
    {
        return QString("<Memo Left=\"%1\" Width=\"%2\" %3>%4</Memo>\n")
            .arg(QString::number(left, 'f', 2), QString::number(width, 'f', 2), look, text);
    }
    QString Line(const QString &look, const QString &text) const
    {
        return Memo(0, LettersOf(FTable) * FLetter, look, text);
    }
    QString Value(const QString &field) const { return FDataSet + u'.' + field; }

    using TCell = std::function<QString(const TStatementColumn &column, double left, double width)>;
    QString Cells(const TCell &cell) const
    {
        QString cells;
        double left = 0;
        for (const TStatementColumn &column : FTable.Columns) {
            cells += cell(column, left, column.Width * FLetter);
            left += column.Width * FLetter;
        }
        return cells;
    }
    static QString Aligned(const TStatementColumn &column)
    {
        return column.IsNumber()                        ? R"(HAlign="Right" )"
               : column.Kind == TStatementColumn::Blank ? R"(HAlign="Center" )"
                                                        : R"(PaddingX="4" )";
    }

    QString Header() const
    {
        const double top = FTable.Caption.isEmpty() ? 0 : 12;
        const QString titles = Cells([top](const TStatementColumn &column, double left, double width) {
            return Memo(left, width,
                        Aligned(column) +
                            QString(R"(Top="%1" Height="8" Style="Header" VAlign="Bottom" WordWrap="yes" Shrink="yes")")
                                .arg(top),
                        QString(column.Title).replace(u'[', u'(').replace(u']', u')').toHtmlEscaped());
        });
        const QString caption = top ? Line(R"(Top="6" Height="6" Style="Title" FontSize="10")", FTable.Caption) : "";
        return Band("DataHeader", top + 8.5, caption + titles,
                    top ? R"(Repeat="yes" KeepTogether="yes")" : R"(Repeat="yes")");
    }
    QString GroupHeader() const
    {
        return Band("GroupHeader", 5.5,
                    Line(R"(Height="5.5" Style="Group" PaddingX="4" VAlign="Middle" WordWrap="yes" Grow="yes")",
                         u'[' + Value("Grupa") + u']'),
                    QString(R"(Condition="%1" Repeat="yes")").arg(Value("Grupa")));
    }
    QString Rows() const
    {
        const bool isWrittenOn = std::ranges::count(FTable.Columns, TStatementColumn::Blank, &TStatementColumn::Kind);
        const double height = isWrittenOn ? 7 : 4.8;
        const QString mark =
            FTable.MarkedIf.isEmpty()
                ? ""
                : QString(R"(<When Test="%1 = 1" Bold="yes" TextColor="#b00020"/>)").arg(Value(FTable.MarkedIf));
        const QString cells = Cells([&](const TStatementColumn &column, double left, double width) {
            const QString look =
                Aligned(column) + QString(R"(Height="%1" FillHeight="yes" VAlign="Middle" )").arg(height);
            if (column.Kind == TStatementColumn::Blank)
                return Memo(left, width, look + R"(Style="Blank")", {});
            const QString kind = column.Kind == TStatementColumn::Text ? R"(WordWrap="yes" Grow="yes")"
                                                                       : QString(R"(Format="%1")").arg(column.Format());
            return Memo(left, width, look + kind + QString(R"( Style="Row" Text="[%1]")").arg(Value(column.Field)),
                        mark);
        });
        return Band("Data", height, cells, QString(R"(Name="%1Rows" DataSet="%1")").arg(FDataSet));
    }

    QString TotalCaption() const
    {
        return FTable.Counted.isEmpty() ? "Ogółem" : QString("%1[COUNT(%2Rows)]").arg(FTable.Counted, FDataSet);
    }
    QString Sums(TStatementColumn::TSum least, const QString &style, const QString &caption) const
    {
        const QString look = QString(R"(Height="5" VAlign="Middle" Style="%1" )").arg(style);
        return Line(look + R"(PaddingX="4")", caption) +
               Cells([&](const TStatementColumn &column, double left, double width) {
                   return column.Sum < least
                              ? QString()
                              : Memo(left, width, look + QString(R"(HAlign="Right" Format="%1")").arg(column.Format()),
                                     QString("[SUM(%1)]").arg(Value(column.Field)));
               });
    }

    const TStatementTable &FTable;
    const QString FDataSet;
    const double FLetter; // mm
};

} // namespace

QByteArray LayOutStatement(const QByteArray &sheet, const TStatement &statement, bool forNeedles)
{
    const QByteArray place = "<!-- Tabele -->";
    if (!sheet.contains(place))
        return {};
    const bool turned = LettersOf(statement.Table) * LetterWidth * (forNeedles ? 1.1 : 1) > UprightWidth;
    const double width = turned ? TurnedWidth : UprightWidth;
    QString bands = TTableBands(statement.Table, "frxDBUniversalOne", width).Text();
    if (!statement.Summary.Code.isEmpty())
        bands += TTableBands(statement.Summary, "frxDBUniversalTwo", width).Text();

    QString text = QString::fromUtf8(sheet);
    if (turned)
        text.replace("\"Portrait\"", "\"Landscape\"")
            .replace(QString("Width=\"%1\"").arg(UprightWidth), QString("Width=\"%1\"").arg(width));
    if (forNeedles)
        text.replace(R"("Noto Sans")", R"("Monospace")")
            .remove(QRegularExpression(R"( Color="#\w+")"))
            .replace(QRegularExpression(R"(Color="#\w+")"), R"(Color="black")");
    return text.replace(place, bands).toUtf8();
}
