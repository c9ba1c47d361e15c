#include "TFRAggregates.h"

#include <QTableWidget>

#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/forms/TActionCore.h"

static QTableWidgetItem *MakeCell(const QString &text, Qt::Alignment side = Qt::AlignLeft)
{
    auto *const cell = new QTableWidgetItem(text);
    cell->setTextAlignment(side | Qt::AlignVCenter);
    return cell;
}

TFRAggregates::TFRAggregates(TClientDataSetBrowseShell &shell, QWidget *owner)
    : QWidget(owner), FShell(shell), FSums(shell), FTable(new QTableWidget(0, 3)), FCounts(new QLabel)
{
    FTable->setHorizontalHeaderLabels({"Pole", "Wartość pola", "Wartość zaznaczonych"});
    FTable->horizontalHeader()->setSectionResizeMode(QHeaderView::ResizeToContents);
    FTable->horizontalHeader()->setStretchLastSection(true);
    FTable->verticalHeader()->hide();
    FTable->verticalHeader()->setDefaultSectionSize(fontMetrics().height() * 4 / 3);
    FTable->setShowGrid(false);
    FTable->setAlternatingRowColors(true);
    FTable->setEditTriggers(QAbstractItemView::NoEditTriggers);
    FTable->setSelectionBehavior(QAbstractItemView::SelectRows);
    FCounts->setContentsMargins(fontMetrics().height() / 3, 2, 2, 2);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(FTable);
    column->addWidget(FCounts);

    AddCommands();
    // Many changes in a row are added up once.
    FLater.setSingleShot(true);
    FLater.setInterval(100);
    FLater.callOnTimeout(this, [this] { ShowSums(); });
    FSource.SetDataSet(shell.GetDataSet());
    SetDataSource(&FSource);
    ShowSums();
}

TFRAggregates::~TFRAggregates()
{
    SetDataSource(nullptr); // else it hears of the source's end when half of it is gone
}

void TFRAggregates::AddCommands()
{
    const auto copy = [](const QString &text) { QGuiApplication::clipboard()->setText(text); };
    const auto hasChecks = [this] { return !FShell.CheckFieldName.isEmpty() || !FShell.KeyFieldName.isEmpty(); };
    const auto check = [&](const char *caption, const char *key, const std::function<void()> &what) {
        new TActionCore(this, {.Caption = QString::fromUtf8(caption),
                               .Key = QString::fromLatin1(key),
                               .Execute = what,
                               .Visible = hasChecks});
    };
    const auto sort = [&](const char *caption, bool byNames) {
        new TActionCore(this, {.Caption = QString::fromUtf8(caption),
                               .Execute =
                                   [this, byNames] {
                                       FSortByNames = byNames;
                                       ShowSums();
                                   },
                               .Checked = [this, byNames] { return FSortByNames == byNames; }});
    };
    const auto calculate = [&](const char *caption, bool byValues) {
        new TActionCore(this, {.Caption = QString::fromUtf8(caption),
                               .Execute =
                                   [this, byValues] {
                                       FSums.ByFieldValues = byValues;
                                       ShowSums();
                                   },
                               .Checked = [this, byValues] { return FSums.ByFieldValues == byValues; }});
    };
    new TActionCore(this, {.Caption = "Przelicz sumowania", .Key = "F5", .Execute = [this] { ShowSums(); }});
    new TActionCore(this, {.Caption = "Kopiuj do schowka",
                           .Key = "Ctrl+C",
                           .Execute = [this, copy] { copy(AllText()); },
                           .Icon = "edit-copy"});
    new TActionCore(this, {.Caption = "Kopiuj do schowka wartość pola", .Key = "Ctrl+Shift+C", .Execute = [this, copy] {
                               copy(RowText(FTable->currentRow()));
                           }});
    new TActionCore(this, {.Caption = "Następna", .Key = "Ctrl+Down", .Execute = [this] { FShell.Next(); }});
    new TActionCore(this, {.Caption = "Poprzednia", .Key = "Ctrl+Up", .Execute = [this] { FShell.Prior(); }});
    check("Zaznacz", "Ctrl+T", [this] { FShell.CheckCurrent(true); });
    check("Odznacz", "Ctrl+U", [this] { FShell.UncheckCurrent(true); });
    check("Zmień", "Space", [this] { FShell.ToggleCurrent(true); });
    check("Zaznacz wszystkie", "Ctrl+Shift+T", [this] { FShell.CheckAll(); });
    check("Odznacz wszystkie", "Ctrl+Shift+U", [this] { FShell.UncheckAll(); });
    sort("Sortuj wg nazwy pól", true);
    sort("Sortuj wg porządku pól", false);
    calculate("Przeliczaj używając wartości pól", true);
    calculate("Przeliczaj używając wyrażeń", false);
    new TActionCore(this, {.Caption = "Pokaż niewidoczne kolumny sumowań",
                           .Execute =
                               [this] {
                                   FShowHidden = !FShowHidden;
                                   ReadHidden();
                                   ShowSums();
                               },
                           .Checked = [this] { return FShowHidden; }});
    setContextMenuPolicy(Qt::ActionsContextMenu);
    FTable->setContextMenuPolicy(Qt::NoContextMenu); // it is the window's
}

void TFRAggregates::ReadHidden()
{
    QStringList names;
    if (FShowHidden && FShell.IsActive())
        for (const TField *const field : FShell.GetDataSet()->Fields())
            if (FShell.AggLinkFields.FindLinkedField(*field))
                names += field->FieldName();
    ReadColumns(FShell.GetDataSet(), names);
}

/// People see the sum of a hidden column, too, when they ask for it.
void TFRAggregates::ReadLinks()
{
    FSums.clear();
    FSums.AddFromAggregateLinks(FShell.AggLinkFields);
    FSums.removeIf([this](const TAggItem &sum) {
        const TField *const column = FShell.FindField(sum.AssociateField);
        return !FShowHidden && column && !column->Visible();
    });
    if (FSortByNames)
        std::stable_sort(FSums.begin(), FSums.end(), [](const TAggItem &a, const TAggItem &b) {
            return a.DisplayLabel.localeAwareCompare(b.DisplayLabel) < 0;
        });
}

void TFRAggregates::ShowSums()
{
    ReadLinks();
    static const char *const functions[] = {"suma", "ilocz.", "średnia", "min.", "max"};
    FTable->setRowCount(FSums.size());
    for (int row = 0; row < FSums.size(); ++row) {
        const TAggItem &sum = FSums[row];
        FTable->setItem(row, 0,
                        MakeCell(QStringLiteral("%1 - %2:")
                                     .arg(QString(sum.DisplayLabel).replace(u'|', u' '),
                                          QString::fromUtf8(functions[sum.SumFunction]))));
        FTable->setItem(row, 1, MakeCell(FSums.GetDisplayResult(sum), Qt::AlignRight));
        FTable->setItem(row, 2, MakeCell(FSums.GetDisplayResult(sum, true), Qt::AlignRight));
    }
    FCounts->setTextFormat(Qt::RichText);
    FCounts->setText(QStringLiteral("Pozycji: <b>%1</b>, zaznaczonych: <b>%2</b>")
                         .arg(FSums.GetRowCount())
                         .arg(FSums.GetRowCount(true)));
}

QString TFRAggregates::RowText(int row) const
{
    if (row < 0)
        return {};
    const auto text = [&](int column) { return FTable->item(row, column)->text(); };
    const QString checked = text(2);
    return text(0) + QLatin1Char(' ') + text(1) +
           (checked.isEmpty() ? QString() : QStringLiteral(" | zazn.: ") + checked);
}

QString TFRAggregates::AllText() const
{
    QStringList lines;
    for (int row = 0; row < FTable->rowCount(); ++row)
        lines += RowText(row);
    return lines.join(QLatin1Char('\n'));
}

QWidget *ShowSumsWindow(TClientDataSetBrowseShell *shell, QWidget *window)
{
    if (!shell)
        return nullptr;
    auto *const sums = new TFRAggregates(*shell, window);
    const int line = sums->fontMetrics().height();
    sums->setWindowFlag(Qt::Tool);
    sums->setWindowTitle(QStringLiteral("Podsumowanie"));
    sums->resize(line * 30, line * 16);
    sums->show();
    return sums;
}
