#include "TColumnList.h"

#include "framework/data/TJClientDataSet.h"
#include "framework/grids/TGridList.h"
#include "framework/props/CompanySettings.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "platform/reports/TReport.h"

#include "IDBReportOwner.h"
#include "PageFooter.h"

static const TSetting<bool> PrintsTimeInFooter("Wydruki", "Drukuj czas w stopce", false);

namespace {

constexpr double NumberWidth = 9 * ReportMm, CharacterWidth = 1.6 * ReportMm, CellPadding = 3 * ReportMm;
/// Wider lists are printed smaller, but not so small that nobody can read them: their last columns are left out, and
/// the head of the page tells which.
constexpr double Smallest = 0.55;
/// In characters. A wider column is as wide as its texts, which may be much shorter.
constexpr int Widest = 60;
/// The width of the label of sums, in heights of its line.
constexpr double LabelWidth = 6.5;

/// Which rows a sum covers, as templates number it.
enum TScope { OfGroup, OfPage, SoFar };

/// The list itself works out the sums of groups: some rows hold what others hold too.
constexpr QLatin1StringView GroupSumName("GroupSum");

QString InTemplates(const QString &fieldName)
{
    return "<Rows.\"" + fieldName + "\">";
}

/// The words of an expression: quoted texts, names (with the bracket behind them when they are called), single signs.
QRegularExpressionMatchIterator WordsOf(const QString &expression)
{
    static const QRegularExpression word(
        R"('[^']*'|<Rows\."[^"]*">|`(?<quoted>[^`]+)`|\[(?<bracketed>[^\]]+)\]|(?<called>\w+)\s*\(|(?<name>\w+)|.)",
        QRegularExpression::UseUnicodePropertiesOption | QRegularExpression::DotMatchesEverythingOption);
    return word.globalMatch(expression);
}

QString WithTemplateFields(const QString &expression, const TDataSet &rows)
{
    QString text;
    for (const QRegularExpressionMatch &word : WordsOf(expression)) {
        const QString name = word.captured("name") + word.captured("quoted") + word.captured("bracketed");
        const TField *const field = name.isEmpty() ? nullptr : rows.FindField(name);
        text += field ? InTemplates(field->FieldName()) : word.captured();
    }
    return text;
}

/// Tells each total of an expression which rows it covers.
QString WithScope(QString expression, int scope)
{
    static const QRegularExpression ofAllRows(R"(COUNT\s*\(\s*\*\s*\))", QRegularExpression::CaseInsensitiveOption);
    static const QStringList totals{"SUM", "MIN", "MAX", "AVG", "COUNT"};
    const QString rows = QString(", MasterData1, %1").arg(scope);
    QString text;
    QList<bool> closesTotal; // of each open bracket
    for (const QRegularExpressionMatch &word : WordsOf(expression.replace(ofAllRows, "SUM(1)"))) {
        if (word.captured().endsWith('('))
            closesTotal += totals.contains(word.captured("called"), Qt::CaseInsensitive);
        else if (word.captured() == ")" && !closesTotal.isEmpty() && closesTotal.takeLast())
            text += rows;
        text += word.captured();
    }
    return text;
}

bool IsAmount(const TField &field)
{
    switch (field.DataType()) {
    case ftFloat:
    case ftCurrency:
    case ftFMTBcd:
        return true;
    default:
        return false;
    }
}

/// Text that is no expression, whatever stands in it.
QString Plain(QString text)
{
    return text.replace('[', '(').replace(']', ')');
}

int CharactersOf(const TDataSetModel &model, int column)
{
    const int width = model.Width(column);
    if (width <= Widest)
        return width;
    constexpr int enough = 1000; // rows
    qsizetype longest = model.Caption(column).size();
    for (int row = 0; row < std::min(model.rowCount(), enough) && longest < Widest; ++row)
        longest = std::max(longest, model.index(row, column).data().toString().size());
    return int(std::min<qsizetype>(longest + 2, Widest)); // capitals are wide
}

double RowHeight(const TReport &report, const char *style)
{
    const TReportStyle *const look = report.Styles.Find(style);
    return (look ? look->FontSize : 8) * 96 / 72 * 1.4 + 3;
}

} // namespace

TColumnList::TColumnList(const TGridList &grid)
    : PrintDateStamp(PrintsTimeInFooter()), FTitles(grid.Options().testFlag(dgTitles))
{
    const TDataSetModel &model = *grid.Model();
    const bool hasSums = grid.OnAggregateField && (grid.Options() & (dgFooter | dgGroupFooters));
    for (int place = 0; place < model.columnCount(); ++place) {
        const int column = grid.horizontalHeader()->logicalIndex(place);
        TField *const field = model.FieldAt(column);
        if (!field)
            continue;
        const auto *const sum = hasSums ? qobject_cast<const TAggregateField *>(grid.OnAggregateField(field)) : nullptr;
        const QString ofList = sum ? sum->Expression() : QString();
        const auto *const rows = qobject_cast<const TJClientDataSet *>(field->DataSet());
        const TFieldDefsItem *const known = rows ? rows->FieldDefs.FindFieldDef(field->FieldName()) : nullptr;
        const QString ofGroup = hasSums && known ? known->GroupFooterSum() : QString();
        FColumns.push_back({.Number = int(FColumns.size()),
                            .FieldName = field->FieldName(),
                            .Caption = model.Caption(column).replace('|', ' '),
                            .Format = field->DisplayFormat(),
                            .Sum = WithTemplateFields(ofList, *field->DataSet()),
                            .GroupSum = ofGroup.isEmpty() ? ofList : ofGroup,
                            .Left = 0,
                            .Width = CharactersOf(model, column) * CharacterWidth + CellPadding,
                            .Right = field->Alignment().testFlag(Qt::AlignRight),
                            .CanGroup = field->FieldKind() == fkData && !field->IsBlob(),
                            .IsAmount = IsAmount(*field)});
    }
    const double width = std::accumulate(FColumns.begin(), FColumns.end(), NumberWidth,
                                         [](double sum, const TColumnInfo &column) { return sum + column.Width; });
    if (width > 186 * ReportMm)
        Paper.transpose();
    StyleId = Styles.Names().constFirst();
}

// ---- The user's choices

void TColumnList::ExchangeSettings(TUpodobania &stored, bool save)
{
    const std::pair<const char *, bool *> switches[] = {{"LP", &ShowLP},
                                                        {"LocalLP", &LocalLP},
                                                        {"FitLastColumn", &FitLastColumn},
                                                        {"SumAgg_Active", &SumAgg_Active},
                                                        {"SumFolio_Active", &SumFolio_Active},
                                                        {"Group_Active", &Group_Active},
                                                        {"Group_ShowFooter", &Group_ShowFooter},
                                                        {"Group_BreakPage", &Group_BreakPage},
                                                        {"Group_ShowFieldInHeader", &Group_ShowFieldInHeader},
                                                        {"Group_ShowFieldLabelInHeader", &Group_ShowFieldLabelInHeader},
                                                        {"PrintNumericFieldAsSummary", &PrintNumericFieldAsSummary},
                                                        {"WordWrapTitle", &WordWrapTitle}};
    for (const auto &[name, value] : switches)
        save ? stored.WriteBool(name, *value) : void(*value = stored.ReadBool(name, *value));
    for (const auto &[name, value] : {std::pair("StyleId", &StyleId), {"Group_Field", &Group_Field}})
        save ? stored.WriteString(name, *value) : void(*value = stored.ReadString(name, *value));
    save ? stored.WriteInteger("WordWrapMemoType", WordWrapMemoType)
         : void(WordWrapMemoType = stored.ReadInteger("WordWrapMemoType", WordWrapMemoType));
}

static TUpodobania SettingsOf(const QString &reportName)
{
    return TUpodobania(2111, "DBReport_" + reportName);
}

void TColumnList::LoadSettings(const QString &reportName)
{
    if (!ProfileStore)
        return;
    TUpodobania stored = SettingsOf(reportName);
    ProfileStore->LoadStored(stored);
    ExchangeSettings(stored, false);
    const TChoices groups = GetGroupFieldCandidates();
    if (std::none_of(groups.begin(), groups.end(), [this](const TChoice &group) { return group.Value == Group_Field; }))
        Group_Field.clear();
    StyleId = Styles.Find(StyleId).Name;
}

void TColumnList::SaveSettings(const QString &reportName) const
{
    if (!ProfileStore)
        return;
    TUpodobania stored = SettingsOf(reportName);
    ProfileStore->LoadStored(stored);
    const_cast<TColumnList *>(this)->ExchangeSettings(stored, true);
    ProfileStore->SaveStored(stored);
    Styles.Save();
}

TChoices TColumnList::GetGroupFieldCandidates() const
{
    TChoices fields;
    for (const TColumnInfo &column : FColumns) {
        if (column.CanGroup)
            fields += {column.FieldName, column.Caption, {}};
    }
    return fields;
}

/// Empty for a column without a sum.
QString TColumnList::SumOf(const TColumnInfo &column, int scope) const
{
    if (scope == OfGroup)
        return GroupSumOf(column).isEmpty() ? QString() : QString("[%1%2]").arg(GroupSumName).arg(column.Number);
    QString sum = column.Sum;
    if (sum.isEmpty() && PrintNumericFieldAsSummary && column.IsAmount)
        sum = "SUM(" + InTemplates(column.FieldName) + ')';
    return sum.isEmpty() ? sum : '[' + WithScope(sum, scope) + ']';
}

QString TColumnList::GroupSumOf(const TColumnInfo &column) const
{
    return column.GroupSum.isEmpty() && PrintNumericFieldAsSummary && column.IsAmount
               ? "SUM(`" + column.FieldName + "`)"
               : column.GroupSum;
}

QString TColumnList::GroupSum(const QString &name) const
{
    return name.startsWith(GroupSumName) ? GroupSumOf(FColumns.at(name.mid(GroupSumName.size()).toInt())) : QString();
}

bool TColumnList::HasSums() const
{
    return std::any_of(FColumns.begin(), FColumns.end(),
                       [this](const TColumnInfo &column) { return !SumOf(column, OfGroup).isEmpty(); });
}

// ---- The report

double TColumnList::PageWidth() const
{
    return (Paper.width() - LeftMargin - RightMargin) * ReportMm;
}

/// Columns where they are printed on the page.
std::vector<TColumnList::TColumnInfo> TColumnList::Placed() const
{
    const double width = PageWidth();
    std::vector<TColumnInfo> columns;
    double left = ShowLP ? NumberWidth : 0;
    for (TColumnInfo column : FColumns) {
        column.Left = left;
        left += column.Width;
        if (columns.empty() || left <= width / Smallest)
            columns.push_back(column);
    }
    if (FitLastColumn && left < width && !columns.empty())
        columns.back().Width += width - left;
    return columns;
}

QStringList TColumnList::LeftOut() const
{
    QStringList captions;
    for (size_t column = Placed().size(); column < FColumns.size(); ++column)
        captions += FColumns[column].Caption;
    return captions;
}

/// In a new line below what the band holds; the band's height is left to the caller.
TMemoView *TColumnList::AddCell(TReportBand &band, const QString &style, double left, double width,
                                const QString &text) const
{
    const auto *const report = qobject_cast<TReport *>(band.parent()->parent());
    auto *const cell = new TMemoView(&band);
    cell->SetBounds(left, band.Height, width, RowHeight(*report, style.toUtf8()));
    cell->Text = text;
    cell->SetStyle(style);
    cell->Look.VAlign = band.Kind == TReportBand::DataHeader ? TTextLook::Bottom : TTextLook::Middle;
    cell->Look.PaddingX = 4;
    return cell;
}

void TColumnList::AddRow(TReportBand *band, const std::vector<TColumnInfo> &columns, const QString &style,
                         const QString &number, const TCellText &text) const
{
    if (!band) // a template of the company's may do without
        return;
    const bool isHeader = band->Kind == TReportBand::DataHeader;
    double bottom = band->Height;
    const auto add = [&](double left, double width, bool right, const QString &content) {
        TMemoView *const cell = AddCell(*band, style, left, width, content);
        cell->Look.HAlign = right ? TTextLook::Right : TTextLook::Left;
        cell->FillHeight = isHeader || WordWrapMemoType != wwmtCell;
        bottom = cell->Bottom();
        return cell;
    };
    if (ShowLP)
        add(0, NumberWidth, true, number);
    for (const TColumnInfo &column : columns) {
        TMemoView *const cell = add(column.Left, column.Width, column.Right, text(column));
        // Numbers stay in one piece.
        cell->Look.WordWrap = cell->Grow = isHeader ? WordWrapTitle : WordWrapMemoType != wwmtNone && !column.Right;
    }
    band->Height = bottom;
}

/// The label takes the place of the columns before the first sum; where that is too little, a line of its own.
void TColumnList::AddSums(TReportBand *band, const std::vector<TColumnInfo> &columns, const QString &label,
                          int scope) const
{
    const auto first = std::find_if(columns.begin(), columns.end(),
                                    [&](const TColumnInfo &column) { return !SumOf(column, scope).isEmpty(); });
    if (!band || columns.empty() || (first == columns.end() && scope != OfGroup))
        return;
    const double room = first == columns.end() ? columns.back().Left + columns.back().Width : first->Left;
    TMemoView *const caption = AddCell(*band, "Summary", 0, room, label);
    const double height = caption->Height;
    if (room < LabelWidth * height) {
        caption->Width = std::max(columns.back().Left + columns.back().Width, LabelWidth * height);
        band->Height += height;
        if (room > 0)
            AddCell(*band, "Summary", 0, room, {});
    }
    for (auto column = first; column != columns.end(); ++column) {
        TMemoView *const cell = AddCell(*band, "Summary", column->Left, column->Width, SumOf(*column, scope));
        cell->Look.HAlign = column->Right ? TTextLook::Right : TTextLook::Left;
        cell->Format = column->Format;
        if (Owner)
            cell->OnFormat = [owner = Owner, field = column->FieldName](const TMemoView &, const QVariant &value,
                                                                        QString &text, const QString &) {
                owner->FormatReportValue(field, value, text);
            };
    }
    band->Height += height;
}

void TColumnList::BuildSums(TReportBand *band, const std::vector<TColumnInfo> &columns) const
{
    if (band && IsGrouped()) // apart from the group that happens to end the page
        band->Height += 2 * ReportMm;
    if (SumFolio_Active && !IsGrouped())
        AddSums(band, columns, "Suma strony", OfPage);
    if (SumAgg_Active)
        AddSums(band, columns, "[IIF(LastPage, 'Suma całkowita', 'Suma narastająco')]", SoFar);
}

void TColumnList::BuildGroups(TReport &report, const std::vector<TColumnInfo> &columns) const
{
    auto *const header = report.Find<TReportBand>("GroupHeader1"), *const footer =
                                                                       report.Find<TReportBand>("GroupFooter1");
    if (!IsGrouped() || !header) {
        delete header;
        delete footer;
        return;
    }
    const QString field = QString("Rows.\"%1\"").arg(Group_Field);
    header->Condition = field;
    header->StartNewPage = Group_BreakPage;
    if (Group_ShowFieldInHeader) {
        QString label;
        for (const TChoice &group : GetGroupFieldCandidates()) {
            if (group.Value == Group_Field && Group_ShowFieldLabelInHeader)
                label = Plain(group.Text) + ": ";
        }
        auto *const cell = new TMemoView(header);
        cell->Text = label + '[' + field + ']';
        cell->SetStyle("Summary");
        cell->AutoWidth = true;
        cell->Look.PaddingX = 4;
        header->Height = RowHeight(report, "Summary") * 1.5;
        cell->SetBounds(0, header->Height / 3, 100, header->Height * 2 / 3);
    }
    const QString total = HasSums() ? "Suma grupy [%1] ([Line])" : "[%1], pozycji: [Line]";
    if (Group_ShowFooter)
        AddSums(footer, columns, total.arg(field), OfGroup);
}

/// As wide as the columns, in the same look.
void TColumnList::BuildFooter(TReport &report, double width) const
{
    AddPageFooter(report, {.Top = 1, .Language = AppLanguages->TargetLanguage, .Width = width});
    for (const char *const name : {"MFooterText", "MPageCell", "MReport_Signature"}) {
        if (auto *const memo = report.Find<TMemoView>(name)) {
            memo->Look.Frame = TReportLook::None;
            memo->SetStyle("PageFooter");
        }
    }
    if (auto *const number = report.Find<TMemoView>("MPageCell"); number && !PrintPageNo)
        number->Text.clear();
}

void TColumnList::BuildLayout(TReport &report) const
{
    report.Title = Title;
    report.Styles = Styles.Find(StyleId);
    TReportPage *const page = report.Sheets().constFirst();
    page->PaperWidth = Paper.width();
    page->PaperHeight = Paper.height();
    page->LeftMargin = LeftMargin;
    page->TopMargin = TopMargin;
    page->RightMargin = RightMargin;
    page->BottomMargin = BottomMargin;
    const double width = PageWidth();
    for (TMemoView *const memo : page->findChildren<TMemoView *>()) {
        memo->SetStyle(memo->Style());
        memo->Width = width - memo->Left;
    }

    const std::vector<TColumnInfo> columns = Placed();
    BuildGroups(report, columns);
    if (FTitles)
        AddRow(report.Find<TReportBand>("MasterHeader1"), columns, "Header", "L.p.",
               [](const TColumnInfo &column) { return Plain(column.Caption); });
    AddRow(report.Find<TReportBand>("MasterData1"), columns, "Body", LocalLP && IsGrouped() ? "[Line]" : "[Line#]",
           [](const TColumnInfo &column) { return QString("[Rows.\"%1\"]").arg(column.FieldName); });
    if (HasSums())
        BuildSums(report.Find<TReportBand>("ColumnFooter1"), columns);
    BuildFooter(report, std::max(width, columns.empty() ? 0 : columns.back().Left + columns.back().Width));
}

QVariant TColumnList::ValueOf(const QString &name) const
{
    if (name == "FilterMemo")
        return LeftOut().isEmpty()
                   ? FilterMemo
                   : QString(FilterMemo + "\nNie mieszczą się na stronie: " + LeftOut().join(", ")).trimmed();
    if (name == "PageClientInfo")
        return CompanyName();
    if (name == "FooterText")
        return AppSupport ? AppSupport->GetPrintedByText(PrintDateStamp, GetPrintingUser()) : QString();
    return {};
}
