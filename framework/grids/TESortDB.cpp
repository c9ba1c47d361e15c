#include "TESortDB.h"

#include "TGridList.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TFieldDefsCollection.h"
#include "platform/data/FieldLabels.h"

static QString TitleOf(const TField &field)
{
    return LabelInText(field);
}

TESortDB::TESortDB(TDataSet *dataSet, QString &sortText)
    : TEOkCancelDlg(QStringLiteral("Sortowanie")), FDataSet(dataSet), FSortText(sortText), FFields(new QListWidget),
      FSorted(new QListWidget), FAll(new QAction(QStringLiteral("Pokazuj pola niewidoczne"), this))
{
    setObjectName(QStringLiteral("TESortDB"));
    for (const TEntry &entry : TDBSortAgent::ParseSortText(sortText))
        if (dataSet->FindField(entry.FieldName))
            FSort += entry;
    const QSize size(fontMetrics().averageCharWidth() * 34, fontMetrics().lineSpacing() * 16);
    FFields->setMinimumSize(size);
    FSorted->setMinimumSize(size);
    FFields->setSortingEnabled(true);
    FAll->setCheckable(true);
    FFields->addAction(FAll);
    FFields->setContextMenuPolicy(Qt::ActionsContextMenu);
    connect(FAll, &QAction::toggled, this, [this] { ListFields(); });
    connect(FFields, &QListWidget::itemChanged, this, [this](const QListWidgetItem *item) { Check(*item); });
    connect(FFields, &QAbstractItemView::doubleClicked, this, [this] { Accept(); });
    connect(FSorted, &QAbstractItemView::doubleClicked, this, [this] { ToggleDirection(); });
    connect(new QShortcut(Qt::Key_Space, FSorted, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, this,
            [this] { ToggleDirection(); });
    SetForm(Form{Row{Column{Text(QStringLiteral("Pola:")), Control(FFields)}, Control(MakeTools()),
                     Column{Text(QStringLiteral("Sortuj wg...")), Control(FSorted)}}});
    ListFields();
    ListSort(0);
}

QWidget *TESortDB::MakeTools()
{
    auto *const tools = new QToolBar;
    tools->setOrientation(Qt::Vertical);
    const auto add = [&](const char *icon, const QString &hint, const QKeySequence &key, auto action) {
        QAction *const tool = tools->addAction(QIcon::fromTheme(QString::fromLatin1(icon)), hint);
        tool->setShortcut(key);
        tool->setToolTip(QStringLiteral("%1 (%2)").arg(hint, key.toString(QKeySequence::NativeText)));
        connect(tool, &QAction::triggered, this, action);
        FSorted->addAction(tool);
    };
    FSorted->setContextMenuPolicy(Qt::ActionsContextMenu);
    add("arrow-right", QStringLiteral("Dodaj ..."), Qt::CTRL | Qt::Key_Right, [this] { Add(); });
    add("arrow-left", QStringLiteral("Usuń"), Qt::CTRL | Qt::Key_Left, [this] { Remove(); });
    add("arrow-up", QStringLiteral("Element do góry"), Qt::CTRL | Qt::Key_Up, [this] { Move(-1); });
    add("arrow-down", QStringLiteral("Element w dół"), Qt::CTRL | Qt::Key_Down, [this] { Move(1); });
    add("view-sort-ascending", QStringLiteral("Sortuj  A -> Z"), Qt::CTRL | Qt::Key_Plus,
        [this] { SetDescending(false); });
    add("view-sort-descending", QStringLiteral("Sortuj  Z -> A"), Qt::CTRL | Qt::Key_Minus,
        [this] { SetDescending(true); });
    return tools;
}

QString TESortDB::LabelOf(const QString &fieldName) const
{
    return TitleOf(*FDataSet->FieldByName(fieldName));
}

/// Hidden fields that the list is sorted by stay in its order, whether they are offered or not.
void TESortDB::ListFields()
{
    const QSignalBlocker quiet(FFields);
    FFields->clear();
    for (const TField *field : FDataSet->Fields()) {
        const TFieldDefsItem *const known = DefinitionOf(*field);
        if (!MayBeSeen(*field) || (!field->Visible() && !FAll->isChecked()) || (known && !known->ExtOptions.Sorting))
            continue;
        const bool isSorted = std::any_of(FSort.begin(), FSort.end(), [&](const TEntry &entry) {
            return entry.FieldName.compare(field->FieldName(), Qt::CaseInsensitive) == 0;
        });
        auto *const item = new QListWidgetItem(TitleOf(*field));
        item->setData(Qt::UserRole, field->FieldName());
        item->setCheckState(isSorted ? Qt::Checked : Qt::Unchecked);
        if (!field->Visible())
            item->setForeground(palette().color(QPalette::PlaceholderText));
        FFields->addItem(item);
    }
    int row = 0;
    while (row < FFields->count() - 1 && FFields->item(row)->checkState() != Qt::Checked)
        ++row;
    const bool hasChecked = FFields->count() > 0 && FFields->item(row)->checkState() == Qt::Checked;
    FFields->setCurrentRow(hasChecked ? row : 0);
}

void TESortDB::ListSort(int current)
{
    FSorted->clear();
    for (const TEntry &entry : std::as_const(FSort)) {
        const char *const icon = entry.Descending ? "view-sort-descending" : "view-sort-ascending";
        FSorted->addItem(new QListWidgetItem(QIcon::fromTheme(QString::fromLatin1(icon)), LabelOf(entry.FieldName)));
    }
    FSorted->setCurrentRow(qMin(qMax(0, current), int(FSort.size()) - 1));
}

void TESortDB::Check(const QListWidgetItem &item)
{
    const QString name = item.data(Qt::UserRole).toString();
    FSort.removeIf([&](const TEntry &entry) { return entry.FieldName.compare(name, Qt::CaseInsensitive) == 0; });
    if (item.checkState() == Qt::Checked)
        FSort += {name};
    ListSort(int(FSort.size()) - 1);
}

void TESortDB::Add()
{
    if (QListWidgetItem *const item = FFields->currentItem()) {
        item->setCheckState(Qt::Checked);
        FFields->setCurrentRow(qMin(FFields->currentRow() + 1, FFields->count() - 1));
    }
}

void TESortDB::Remove()
{
    const int row = FSorted->currentRow();
    if (row < 0)
        return;
    FSort.removeAt(row);
    ListFields();
    ListSort(row - 1);
}

void TESortDB::Move(int distance)
{
    const int row = FSorted->currentRow(), there = row + distance;
    if (row < 0 || there < 0 || there >= FSort.size())
        return;
    FSort.move(row, there);
    ListSort(there);
}

void TESortDB::SetDescending(bool descending)
{
    const int row = FSorted->currentRow();
    if (row < 0)
        return;
    FSort[row].Descending = descending;
    ListSort(row);
}

void TESortDB::ToggleDirection()
{
    if (const int row = FSorted->currentRow(); row >= 0)
        SetDescending(!FSort[row].Descending);
}

bool TESortDB::ApplyResult()
{
    FSortText = TDBSortAgent::SortTextOf(FSort);
    return true;
}

bool ShowSortAgent(TDataSet *dataSet, QString &sortText)
{
    return TESortDB(dataSet, sortText).Execute();
}

bool ExecuteSortDialog(TDataSet *dataSet)
{
    if (!qobject_cast<TClientDataSet *>(dataSet) || dataSet->Fields().isEmpty())
        return false;
    TDBSortAgent agent(dataSet);
    QString order = agent.GetSortText();
    if (!ShowSortAgent(dataSet, order))
        return false;
    agent.ApplySortText(order);
    return true;
}
