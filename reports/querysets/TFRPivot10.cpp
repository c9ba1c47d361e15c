#include "TFRPivot10.h"

#include "framework/forms/TextFiles.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

#include <QUuid>
#include <QtCharts>

/// More bars than these tell nothing.
static constexpr int MostBars = 30, MostSeries = 12;
/// Lines within lines within lines.
static constexpr size_t MostLevels = 3;

TFRPivot10::TFRPivot10(const TSQD &definition, TDataSet &rows)
    : FDataSet(rows), FTools(new QToolBar), FPages(new QStackedWidget), FTable(new QTableView), FChart(new QChartView)
{
    AddChoices(definition);
    TChoices amounts;
    for (const TAmount &amount : FAmounts)
        amounts += {int(amounts.size()), amount.Caption, {}};
    Form choices{};
    AddChoosers(choices, FRows, "&Wiersze:");
    AddChoosers(choices, FColumns, "&Kolumny:");
    AddChoosers(choices, FPageSide, "&Strony:");
    choices.Children.push_back(Chooser(FAmount, amounts, "W&artości:"));
    auto *const panel = new TFormView(choices);
    const int margin = fontMetrics().height() / 2;
    panel->setContentsMargins(margin, margin, margin, margin);
    FTable->setModel(&FModel);
    FTable->setSelectionMode(QAbstractItemView::ContiguousSelection);
    FTable->verticalHeader()->setDefaultSectionSize(fontMetrics().height() * 3 / 2);
    FTable->verticalHeader()->setHighlightSections(false);
    FChart->setRenderHint(QPainter::Antialiasing);
    FPages->addWidget(FTable);
    FPages->addWidget(FChart);
    BuildTools(panel);

    auto *const result = new QWidget;
    auto *const paged = new QVBoxLayout(result);
    paged->setContentsMargins(0, 0, 0, 0);
    paged->addLayout(BuildPagers());
    paged->addWidget(FPages, 1);
    auto *const across = new QSplitter;
    across->addWidget(panel);
    across->addWidget(result);
    across->setStretchFactor(1, 1);
    across->setChildrenCollapsible(false);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(FTools);
    column->addWidget(across, 1);
}

void TFRPivot10::BuildTools(QWidget *panel)
{
    FTools->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    auto *const pages = new QActionGroup(this);
    const auto add = [this](const char *icon, const char *caption, const std::function<void(bool on)> &execute) {
        QAction *const action = FTools->addAction(QIcon::fromTheme(icon), QString::fromUtf8(caption));
        connect(action, &QAction::triggered, this, [execute](bool on) { TApplication::Safely([&] { execute(on); }); });
        return action;
    };
    const auto addPage = [&](const char *icon, const char *caption, int page) {
        QAction *const action = add(icon, caption, [this, page](bool) {
            FPages->setCurrentIndex(page);
            ShowChart();
        });
        action->setCheckable(true);
        action->setChecked(page == 0);
        pages->addAction(action);
    };
    addPage("table", "Pokaż zestawienie", 0);
    addPage("office-chart-bar", "Pokaż wykres", 1);
    FTools->addSeparator();
    QAction *const panelAction =
        add("view-sidetree", "Pokazuj panel Pivota", [panel](bool on) { panel->setVisible(on); });
    panelAction->setCheckable(true);
    panelAction->setChecked(true);
    add("text-html", "Html", [this](bool) { ExportHtml(); });
}

// ---- Choices

/// What the query names for lines, for columns and for sums; the user may exchange them.
void TFRPivot10::AddChoices(const TSQD &definition)
{
    const auto &items = definition.ViewDimCollection;
    const bool someIncluded = std::any_of(items.begin(), items.end(), [](const auto &item) { return item->Include; });
    FDimensions.push_back({{}, "(brak)"});
    for (const auto &item : items) {
        const TField *const field = FDataSet.FindField(item->FieldName);
        if (field && item->ViewDimPane == TViewDimItem::dvpSum)
            AddAmount(*item, *field);
        else if (field)
            AddDimension(*item, *field, item->Include || !someIncluded);
    }
    FAmounts.push_back({{}, "Liczba pozycji"});
    FRows.resize(MostLevels);
    FColumns.resize(MostLevels);
    FPageSide.resize(MostLevels);
}

/// Dates may be divided by every period.
void TFRPivot10::AddDimension(const TViewDimItem &item, const TField &field, bool inUse)
{
    static const std::pair<TSQLPeriod, const char *> periods[] = {
        {spYear, "rocznie"}, {spQuarter, "kwart."}, {spMonth, "miesięcz."}, {spWeek, "tygod."}, {spDay, "na dzień"}};
    const QString caption = item.DisplayName.isEmpty() ? field.DisplayLabel() : item.DisplayName;
    const bool isDate = field.DataType() == ftDate || field.DataType() == ftDateTime || field.DataType() == ftTimeStamp;
    int chosen = int(FDimensions.size());
    if (!isDate)
        FDimensions.push_back({{item.FieldName, {}, item.DisplayFormat}, caption});
    for (const auto &[period, suffix] : periods) {
        if (!isDate)
            break;
        if (period == item.SQLDateRangeType)
            chosen = int(FDimensions.size());
        FDimensions.push_back({{item.FieldName, period}, caption + ' ' + QString::fromUtf8(suffix)});
    }
    TSide &side = item.IsPage ? FPageSide : item.ViewDimPane == TViewDimItem::dvpCol ? FColumns : FRows;
    if (inUse && side.size() < MostLevels)
        side.push_back(chosen);
}

void TFRPivot10::AddAmount(const TViewDimItem &item, const TField &field)
{
    static const char *const functions[] = {"", " (liczba)", " (średnio)", " (najmniej)", " (najwięcej)"};
    const QString caption = item.DisplayName.isEmpty() ? field.DisplayLabel() : item.DisplayName;
    FAmounts.push_back(
        {{item.FieldName, item.AggType, item.DisplayFormat}, caption + QString::fromUtf8(functions[item.AggType])});
}

TFormElement TFRPivot10::Chooser(int &choice, const TChoices &texts, const QString &caption)
{
    return Input(choice, caption).Choices(texts).Wide().OnChange([this] { Refresh(); });
}

/// Behind each dimension in use another one can be chosen.
void TFRPivot10::AddChoosers(TFormElement &form, TSide &side, const QString &caption)
{
    TChoices texts;
    for (const TDimension &dimension : FDimensions)
        texts += {int(texts.size()), dimension.Caption, {}};
    for (size_t level = 0; level < side.size(); ++level) {
        TFormElement chooser = Chooser(side[level], texts, level == 0 ? caption : QString("a w nich:"));
        if (level > 0)
            chooser.Visible([&side, level] {
                const auto end = side.begin() + ptrdiff_t(level);
                return std::find(side.begin(), end, 0) == end;
            });
        form.Children.push_back(chooser);
    }
}

QList<TPivotDimension> TFRPivot10::DimensionsOf(const TSide &side) const
{
    QList<TPivotDimension> dimensions;
    for (const int choice : side) {
        if (choice == 0)
            break;
        dimensions += FDimensions[choice];
    }
    return dimensions;
}

// ---- Pages

QLayout *TFRPivot10::BuildPagers()
{
    auto *const bar = new QHBoxLayout;
    for (size_t level = 0; level < MostLevels; ++level) {
        const TPager &pager = FPagers.emplace_back(TPager{new QLabel, new QComboBox});
        pager.Caption->setBuddy(pager.Values);
        pager.Values->setSizeAdjustPolicy(QComboBox::AdjustToContents);
        connect(pager.Values, &QComboBox::activated, this, [this] { TApplication::Safely([this] { Count(); }); });
        for (QWidget *const part : std::initializer_list<QWidget *>{pager.Caption, pager.Values}) {
            bar->addWidget(part);
            part->hide();
        }
    }
    bar->addStretch();
    return bar;
}

/// A value stays chosen as long as there are rows with it.
void TFRPivot10::FillPagers()
{
    const QList<TPivotDimension> dimensions = DimensionsOf(FPageSide);
    for (int level = 0; level < int(FPagers.size()); ++level) {
        TPager &pager = FPagers[level];
        const int dimension = level < dimensions.size() ? FPageSide[level] : 0;
        const QVariant chosen =
            std::exchange(pager.Dimension, dimension) == dimension ? pager.Values->currentData() : QVariant();
        pager.Caption->setText(FDimensions[dimension].Caption + ':');
        pager.Values->clear();
        pager.Values->addItem("(wszystkie)");
        for (const QString &label : dimension ? TPivotModel::ValuesOf(FDataSet, dimensions[level]) : QStringList())
            pager.Values->addItem(label.isEmpty() ? "(brak)" : label, label);
        pager.Values->setCurrentIndex(chosen.isValid() ? std::max(0, pager.Values->findData(chosen)) : 0);
        pager.Caption->setVisible(dimension != 0);
        pager.Values->setVisible(dimension != 0);
    }
}

QList<TPivotPage> TFRPivot10::ChosenPages() const
{
    QList<TPivotPage> pages;
    for (const TPager &pager : FPagers) {
        if (pager.Values->currentIndex() > 0)
            pages += {FDimensions[pager.Dimension], pager.Values->currentData().toString()};
    }
    return pages;
}

/// What is counted, and of which rows.
QString TFRPivot10::Title() const
{
    QStringList parts{FAmounts[FAmount].Caption};
    for (const TPager &pager : FPagers) {
        if (pager.Values->currentIndex() > 0)
            parts += pager.Caption->text() + ' ' + pager.Values->currentText();
    }
    return parts.join(", ");
}

// ---- Results

void TFRPivot10::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    TApplication::Safely([this] { Count(); }); // the list may have been filtered meanwhile
}

void TFRPivot10::Refresh()
{
    if (isVisible())
        Count();
}

void TFRPivot10::Count()
{
    if (!FDataSet.Active())
        return;
    FillPagers();
    FModel.Fill(FDataSet, DimensionsOf(FRows), DimensionsOf(FColumns), FAmounts[FAmount], ChosenPages());
    FTable->resizeColumnsToContents();
    ShowChart();
}

void TFRPivot10::ShowChart()
{
    if (FPages->currentWidget() != FChart)
        return;
    const std::unique_ptr<QChart> before(FChart->chart());
    FChart->setChart(MakeChart());
}

/// Charts read every text as markup.
static QString ChartText(const QString &text)
{
    return text.toHtmlEscaped();
}

/// Parts of a whole stand in one bar; what makes no whole, beside each other.
QChart *TFRPivot10::MakeChart() const
{
    auto *const chart = new QChart;
    chart->setTitle(ChartText(Title()));
    const QList<int> allRows = FModel.rowCount() ? FModel.MainRows() : QList<int>();
    const QList<int> rows = allRows.mid(0, MostBars), columns = FModel.MainColumns().mid(0, MostSeries);
    if (rows.isEmpty() || FModel.ShowsDays())
        return chart;
    if (rows.size() < allRows.size())
        chart->setTitle(QString("%1 (pierwsze %2 z %3)").arg(chart->title()).arg(rows.size()).arg(allRows.size()));

    const bool isWhole = FAmounts[FAmount].AggType == atSum || FAmounts[FAmount].AggType == atCount;
    QAbstractBarSeries *const bars =
        isWhole ? static_cast<QAbstractBarSeries *>(new QHorizontalStackedBarSeries) : new QHorizontalBarSeries;
    auto *const names = new QBarCategoryAxis;
    for (auto row = rows.crbegin(); row != rows.crend(); ++row) // they are drawn from below
        names->append(ChartText(FModel.headerData(*row, Qt::Vertical, Qt::DisplayRole).toString().trimmed()));
    for (const int column : columns) {
        QString caption = FModel.headerData(column, Qt::Horizontal, Qt::DisplayRole).toString();
        auto *const set = new QBarSet(ChartText(caption.remove("\nrazem").replace('\n', ' ')));
        for (auto row = rows.crbegin(); row != rows.crend(); ++row)
            *set << FModel.Amount(*row, column).value_or(0).ToDouble();
        bars->append(set);
    }
    names->setTruncateLabels(false);
    QFont small = font();
    small.setPointSizeF(small.pointSizeF() * 0.8);
    names->setLabelsFont(small);
    auto *const amounts = new QValueAxis;
    amounts->setLabelFormat("%.0f");
    chart->setLocalizeNumbers(true);
    chart->setLocale(ChartLocale());
    chart->addSeries(bars);
    chart->addAxis(names, Qt::AlignLeft);
    chart->addAxis(amounts, Qt::AlignBottom);
    bars->attachAxis(names);
    bars->attachAxis(amounts);
    amounts->applyNiceNumbers();
    chart->legend()->setVisible(columns.size() > 1);
    chart->legend()->setAlignment(Qt::AlignBottom);
    return chart;
}

/// For mails and spreadsheets.
void TFRPivot10::ExportHtml()
{
    const auto cell = [](const QString &tag, const QString &text, bool bold) {
        const QString html = text.toHtmlEscaped().replace('\n', "<br>").replace("    ", "&emsp;");
        return QString("<%1%2>%3</%1>").arg(tag, bold ? " class=\"s\"" : "", html);
    };
    QString html = QString("<!DOCTYPE html><meta charset=\"utf-8\"><title>%1</title>\n"
                           "<style>table{border-collapse:collapse} td,th{border:1px solid #999;padding:3px 8px}\n"
                           "td{text-align:right} tr :first-child{text-align:left} .s{font-weight:bold}</style>\n"
                           "<table>\n<tr><th>%1</th>")
                       .arg(Title().toHtmlEscaped());
    for (int column = 0; column < FModel.columnCount(); ++column)
        html += cell("th", FModel.headerData(column, Qt::Horizontal, Qt::DisplayRole).toString(), false);
    for (int row = 0; row < FModel.rowCount(); ++row) {
        const QVariant isTotal = FModel.headerData(row, Qt::Vertical, Qt::FontRole);
        html += "</tr>\n<tr>" +
                cell("td", FModel.headerData(row, Qt::Vertical, Qt::DisplayRole).toString(), isTotal.isValid());
        for (int column = 0; column < FModel.columnCount(); ++column)
            html += cell("td", FModel.index(row, column).data().toString(), FModel.IsTotal(row, column));
    }
    const QString file =
        QString("%1/%2.html").arg(GetTempSubFolder("Zestawienia"), QUuid::createUuid().toString(QUuid::WithoutBraces));
    WriteTextFile(file, html + "</tr>\n</table>\n");
    DBScreenApp->ShellOpen(file);
}
