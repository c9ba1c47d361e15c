#include "TFRecord.h"

#include <QTableWidgetItem>

#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/forms/TActionCore.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/TDataSet.h"

// TDBGridV

TDBGridV::TDBGridV(QWidget *owner) : QTableWidget(owner)
{
    setColumnCount(2);
    setHorizontalHeaderLabels({QStringLiteral("Opis pola"), QStringLiteral("Aktualna wartość pola")});
    horizontalHeader()->setStretchLastSection(true);
    verticalHeader()->hide();
    setEditTriggers(NoEditTriggers);
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setAlternatingRowColors(true);
    setShowGrid(false);
    setWordWrap(true);
}

void TDBGridV::SetHideInvisible(bool hide)
{
    FHideInvisible = hide;
    Rebuild();
}

void TDBGridV::SetUseDisplayText(bool displayText)
{
    FUseDisplayText = displayText;
    RecordChanged(nullptr);
}

void TDBGridV::Rebuild()
{
    QList<const TField *> fields;
    if (Active())
        for (const TField *const field : DataSet()->Fields())
            if (MayBeSeen(*field) && (field->Visible() || (!FHideInvisible && field->HasDisplayLabel())))
                fields += field;
    FFieldNames.clear();
    setRowCount(fields.size());
    const int line = fontMetrics().height() * 4 / 3;
    for (int row = 0; row < fields.size(); ++row) {
        FFieldNames += fields[row]->FieldName();
        setItem(row, 0, new QTableWidgetItem(LabelInText(*fields[row])));
        setItem(row, 1, new QTableWidgetItem);
        setRowHeight(row, fields[row]->DataType() == ftMemo ? line * 3 : line);
    }
    resizeColumnToContents(0);
    RecordChanged(nullptr);
}

QString TDBGridV::TextOf(const TField *field) const
{
    // A column may have words of its own for a missing value.
    const QString text = FUseDisplayText ? field->DisplayText() : field->AsString();
    return field->IsNull() && text.isEmpty() ? QStringLiteral(" (brak)") : text;
}

void TDBGridV::ShowValue(int row)
{
    try {
        const TField *const field = FieldOf(row);
        const QString text = field ? TextOf(field) : QString();
        item(row, 1)->setText(text);
        item(row, 1)->setToolTip(text);
    } catch (...) {
        // What cannot be read now keeps the text it had.
    }
}

void TDBGridV::RecordChanged(TField *field)
{
    for (int row = 0; row < FFieldNames.size(); ++row)
        if (!field || field == FieldOf(row))
            ShowValue(row);
    Q_EMIT RecordShown();
}

QString TDBGridV::AllText() const
{
    constexpr int nameWidth = 20;
    QStringList lines;
    for (int row = 0; row < rowCount(); ++row) {
        const QString value = item(row, 1)->text();
        const QString name = item(row, 0)->text().leftJustified(nameWidth);
        lines += value.isEmpty() ? name : name + QLatin1Char('=') + value;
    }
    return lines.join(QLatin1Char('\n'));
}

QString TDBGridV::CurrentValueText() const
{
    return currentRow() < 0 ? QString() : item(currentRow(), 1)->text();
}

// TFRecord

TFRecord::TFRecord(TDataSource *source, QWidget *window)
    : QWidget(window, Qt::Tool), FGrid(new TDBGridV), FBottom(new QWidget), FPosition(new QLabel)
{
    const int line = fontMetrics().height();
    setObjectName(QStringLiteral("FRecord"));
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(FGrid);
    auto *const bottom = new QHBoxLayout(FBottom);
    bottom->setContentsMargins(line / 3, 0, line / 3, line / 3);
    column->addWidget(FBottom);
    const auto add = [&](const char *icon, const QString &hint, void (TDataSet::*move)()) {
        auto *const button = new QToolButton;
        button->setIcon(QIcon::fromTheme(QString::fromLatin1(icon)));
        button->setToolTip(hint);
        button->setAutoRaise(true);
        connect(button, &QToolButton::clicked, this, [this, move] {
            if (FGrid->DataSet())
                (FGrid->DataSet()->*move)();
        });
        bottom->addWidget(button);
    };
    add("go-first-view", QStringLiteral("Pierwsza"), &TDataSet::First);
    add("go-previous-view", QStringLiteral("Poprzednia"), &TDataSet::Prior);
    add("go-next-view", QStringLiteral("Następna"), &TDataSet::Next);
    add("go-last-view", QStringLiteral("Ostatnia"), &TDataSet::Last);
    bottom->addWidget(FPosition, 1, Qt::AlignRight);
    connect(FGrid, &TDBGridV::RecordShown, this, &TFRecord::ShowPosition);
    // Columns that are read only on demand, once somebody stays on a row.
    FRest.setSingleShot(true);
    FRest.setInterval(200);
    connect(FGrid, &TDBGridV::RecordShown, &FRest, qOverload<>(&QTimer::start));
    FRest.callOnTimeout(this, [this] {
        TDataSet *const rows = FGrid->DataSet();
        if (isVisible() && rows && rows->Active() && !rows->IsEmpty() && !rows->IsEditing())
            ReadColumns(rows, FGrid->FieldNames(), {rows->Bookmark()});
    });
    connect(FGrid, &QAbstractItemView::doubleClicked, this, [this] { ShowOnlyVignette(!FBottom->isHidden()); });
    AddMenu();
    FGrid->SetDataSource(source);
    resize(line * 24, line * 28);
}

void TFRecord::ShowPosition()
{
    const TDataSet *const dataSet = FGrid->DataSet();
    const bool isOpen = dataSet && dataSet->Active();
    const int number = isOpen ? dataSet->RecNo() : 0;
    const QString count = isOpen ? GetDataSetCount(*dataSet) : QStringLiteral("0");
    setWindowTitle(QStringLiteral("Podgląd rekordów ... %1:%2").arg(number).arg(count));
    FPosition->setText(QStringLiteral("Pozycja %1 z %2").arg(number).arg(count));
}

void TFRecord::ShowOnlyVignette(bool only)
{
    const QRect place = geometry();
    FBottom->setHidden(only);
    setWindowFlag(Qt::FramelessWindowHint, only); // that hides it
    setGeometry(place);
    show();
}

void TFRecord::AddMenu()
{
    const auto copy = [](const QString &text) { QGuiApplication::clipboard()->setText(text); };
    new TActionCore(this, {.Caption = "Pokaż tylko winietę",
                           .Execute = [this] { ShowOnlyVignette(!FBottom->isHidden()); },
                           .Checked = [this] { return FBottom->isHidden(); }});
    new TActionCore(this, {.Caption = "Ukrywaj niewidoczne pola",
                           .Execute = [this] { FGrid->SetHideInvisible(!FGrid->HideInvisible()); },
                           .Checked = [this] { return FGrid->HideInvisible(); }});
    new TActionCore(this, {.Caption = "Wyświetlaj tekst pola",
                           .Execute = [this] { FGrid->SetUseDisplayText(true); },
                           .Checked = [this] { return FGrid->UseDisplayText(); }});
    new TActionCore(this, {.Caption = "Wyświetlaj tylko wartość pola",
                           .Execute = [this] { FGrid->SetUseDisplayText(false); },
                           .Checked = [this] { return !FGrid->UseDisplayText(); }});
    new TActionCore(this, {.Caption = "Kopiuj do schowka",
                           .Key = "Ctrl+Shift+C",
                           .Execute = [this, copy] { copy(FGrid->AllText()); },
                           .Icon = "edit-copy"});
    new TActionCore(this, {.Caption = "Kopiuj do schowka wartość jednego pola",
                           .Key = "Ctrl+C",
                           .Execute = [this, copy] { copy(FGrid->CurrentValueText()); }});
    new TActionCore(this, {.Caption = "Zamknij", .Key = "Esc", .Execute = [this] { close(); }});
    setContextMenuPolicy(Qt::ActionsContextMenu);
    FGrid->setContextMenuPolicy(Qt::NoContextMenu); // it is the window's
}
