#include "TFilterLookUp.h"

#include <QVariantList>

#include "TFilterItem.h"
#include "framework/grids/TGridList.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"

TFilterLookUp::TFilterLookUp(TFilterItem &item)
    : FItem(item), FKey(item.LookUpFieldName.section(u';', 0, 0).trimmed()),
      FName(item.LookUpResultFieldName.section(u';', 0, 0).trimmed()), FNames(item.GetLookUpDataSet()),
      FSource(nullptr, &FRows)
{
    if (FNames) {
        FRows.SetIndexFieldNames(FName);
        FRows.CloneCursor(FNames.get(), false, true);
        GoToValue();
    }
    connect(&FRows, &TDataSet::AfterScroll, this, [this] {
        if (!FMoving)
            TakeCurrent();
    });
}

TFilterLookUp::~TFilterLookUp()
{
    FRows.disconnect(this);
}

static void AddShortcut(QWidget *widget, const QKeySequence &keys, const std::function<void()> &action)
{
    auto *const shortcut = new QAction(widget);
    shortcut->setShortcut(keys);
    shortcut->setShortcutContext(Qt::WidgetShortcut);
    widget->addAction(shortcut);
    QObject::connect(shortcut, &QAction::triggered, widget, action);
}

QWidget *TFilterLookUp::MakeWidget()
{
    FList = new TGridList;
    std::vector<TFormElement> columns;
    for (const QString &name : FItem.LookUpResultFieldName.split(u';', Qt::SkipEmptyParts))
        columns.push_back(Field(name.trimmed()));
    FList->SetColumns(columns);
    FList->SetOptions(columns.size() > 1 ? dgTitles | dgColumnResize | dgMultiSelect : TDBGridOptions(dgMultiSelect));
    FList->SetAutoFitColWidths(true);
    FList->SetDataSource(&FSource);
    connect(FList, &QAbstractItemView::clicked, this, &TFilterLookUp::TakeCurrent);
    connect(FList, &QAbstractItemView::doubleClicked, this, &TFilterLookUp::Add);
    AddShortcut(FList, Qt::Key_Insert, [this] { Add(); });
    FList->Model()->IsChecked = [this](int row) {
        return FItem.ValueArrayIN.Contains(FRows.ValueAt(row, FRows.FieldByName(FKey)));
    };
    FList->Model()->SetChecked = [this](int row, bool) {
        const QVariant value = FRows.ValueAt(row, FRows.FieldByName(FKey));
        FItem.ValueArrayIN.ToggleValue(value);
        Set(FItem.ValueArrayIN.Values());
    };

    FChosen = new QListWidget;
    FChosen->setSelectionMode(QAbstractItemView::ExtendedSelection);
    AddShortcut(FChosen, Qt::CTRL | Qt::Key_Delete, [this] { Remove(); });

    const auto hasChosen = [this] { return FItem.ValueArrayIN.Count() > 0; };
    FSeveral = new TFormView(Form{
        Text(QStringLiteral("Wybrane wartości pola \"%1\":").arg(FItem.GetDisplayLabel())),
        Control(FChosen),
        Row{Button("&Dodaj", [this] { Add(); }).Hint("Insert"),
            Button("&Usuń", [this] { Remove(); }).Hint("Ctrl+Del").Enabled(hasChosen),
            Button("C&zyść", [this] { Set({}); }).Enabled(hasChosen)},
    });
    auto *const both = new QWidget;
    both->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto *const row = new QHBoxLayout(both);
    row->setContentsMargins(0, 0, 0, 0);
    FAll = new TFormView(Form{Text([this] { return Heading(); }), Control(FList)});
    row->addWidget(FAll, 3);
    row->addWidget(FSeveral, 2);
    return both;
}

/// The value chosen may not be among the rows any more.
QString TFilterLookUp::Heading() const
{
    if (TakesSeveral())
        return QStringLiteral("Lista wyboru:");
    return QStringLiteral("Wybrana wartość pola \"%1\": %2").arg(FItem.GetDisplayLabel(), FItem.GetValueDownText());
}

bool TFilterLookUp::TakesSeveral() const
{
    return FItem.Flag == ffIN;
}

void TFilterLookUp::Refresh()
{
    FSeveral->setVisible(TakesSeveral());
    FList->SetIndicators(TakesSeveral() ? inCheck : TIndicators());
    if (FItem.Active && PlainText(FItem.ValueDown).isEmpty())
        TakeCurrent();
    ShowChosen();
    FAll->Refresh();
}

/// A value that is no longer in the list stays until another one is chosen.
void TFilterLookUp::GoToValue()
{
    const QVariant value = TakesSeveral() ? FItem.ValueArrayIN.GetValue(0) : FItem.ValueDown;
    const QScopedValueRollback moving(FMoving, true);
    if (FRows.Active() && !PlainText(value).isEmpty())
        FRows.Locate(FKey, value);
}

void TFilterLookUp::TakeCurrent()
{
    if (TakesSeveral() || !FRows.Active() || FRows.IsEmpty())
        return;
    const QVariant value = FRows.FieldByName(FKey)->Value();
    if (value == FItem.ValueDown)
        return;
    FItem.ValueDown = value;
    FItem.RefreshLookupTexts(&FRows);
    Q_EMIT Changed();
}

void TFilterLookUp::Set(const QVariantList &values)
{
    FItem.ValueArrayIN.Clear();
    FItem.ValueArrayIN.AddValues(values);
    FItem.RefreshLookupTexts(&FRows);
    ShowChosen();
    FList->viewport()->parentWidget()->update();
    Q_EMIT Changed();
}

void TFilterLookUp::Add()
{
    if (!TakesSeveral() || !FRows.Active() || FRows.IsEmpty())
        return;
    TArrayIN values = FItem.ValueArrayIN;
    values.AddFromBookmarks(FRows, FKey, true, FList->SelectedRows());
    FRows.Next();
    Set(values.Values());
}

void TFilterLookUp::Remove()
{
    TArrayIN values = FItem.ValueArrayIN;
    for (const QListWidgetItem *const item : FChosen->selectedItems())
        values.RemoveValue(item->data(Qt::UserRole));
    Set(values.Values());
}

void TFilterLookUp::ShowChosen()
{
    const int row = FChosen->currentRow();
    FChosen->clear();
    for (const QVariant &value : FItem.ValueArrayIN.Values()) {
        const QString name = FNames ? FRows.Lookup(FKey, value, FName).toString() : QString();
        auto *const item = new QListWidgetItem(name.isEmpty() ? PlainText(value) : name, FChosen);
        item->setData(Qt::UserRole, value);
    }
    if (FChosen->count() == 0) {
        auto *const none = new QListWidgetItem(QStringLiteral("(Brak elementów)"), FChosen);
        none->setFlags(Qt::NoItemFlags);
    }
    FChosen->setCurrentRow(qMin(qMax(row, 0), FChosen->count() - 1));
    FSeveral->Refresh();
}

TLookupList TFilterLookUp::List()
{
    return {FNames ? &FRows : nullptr, FKey, FItem.LookUpResultFieldName};
}

void TFilterLookUp::Focus()
{
    FList->setFocus();
}

void TFilterLookUp::Search(const QString &text)
{
    Focus();
    FList->SearchText(text);
}
