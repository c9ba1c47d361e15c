#include "TEFieldDefsItems.h"

#include <QVariantList>

#include "TFRecord.h"
#include "framework/data/JDB.h"
#include "framework/grids/TEDisplayFormat.h"
#include "framework/grids/TEFormatField.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "platform/data/EachRow.h"

// ---- The columns as rows

TEFieldDefsItems::TRows::TRows()
{
    const std::pair<const char *, const char *> texts[]{{"FieldName", "Pole"},
                                                        {"DisplayLabel", "  Edytowane pole:"},
                                                        {"DisplayFormat", "Format pola"},
                                                        {"DisplayFormatFooter", "Format podsumowań"}};
    for (const auto &[name, label] : texts)
        CreateDataSetField<TStringField>(this, name, fkData, {}, label);
    const std::pair<const char *, const char *> numbers[]{{"DisplayWidth", "Szerokość"},
                                                          {"Index", "Pozycja"},
                                                          {"Visible", "Widoczna?"},
                                                          {"Alignment", ""},
                                                          {"Footer", ""}};
    for (const auto &[name, label] : numbers)
        CreateDataSetField<TIntegerField>(this, name, fkData, {}, label);
    SetLogChanges(false);
    SetIndexFieldNames("Index");
    CreateDataSet();
}

/// Keys and the like: the program neither shows them nor has a name for them.
static bool IsTechnical(const TFieldDefsItem &column, const TFieldDefsCollection &defaults)
{
    const TFieldDefsItem *const own = defaults.FindFieldDef(column.FieldName);
    return own && !own->Visible && own->DisplayLabel == own->FieldName;
}

void TEFieldDefsItems::TRows::Load(const TFieldDefsCollection &columns, const TFieldDefsCollection &defaults)
{
    const TDataSetPosition quietly(this);
    EmptyDataSet();
    for (const auto &column : columns) {
        if (!column->CanBeSeen() || column->FieldName == u"*" || IsTechnical(*column, defaults))
            continue;
        Append();
        SetFieldValues("FieldName;DisplayLabel;DisplayFormat;DisplayFormatFooter;DisplayWidth;Index;Visible;Alignment;"
                       "Footer",
                       QVariantList{column->FieldName, column->DisplayLabel, column->DisplayFormat,
                                    column->SummaryOptions.FooterFormat, column->DisplayWidth, RecordCount(),
                                    int(column->Visible), int(column->Alignment),
                                    int(column->SummaryOptions.HasFooter())});
        Post();
    }
    First();
}

/// Columns that nobody sees go behind the others.
void TEFieldDefsItems::TRows::Save(TFieldDefsCollection &columns)
{
    TFieldDefsCollection sorted;
    ReadEachRow(*this, [&] {
        TFieldDefsItem &column = *sorted.Add();
        column = columns[FieldByName("FieldName")->AsString()];
        column.DisplayLabel = FieldByName("DisplayLabel")->AsString();
        column.DisplayFormat = FieldByName("DisplayFormat")->AsString();
        column.SummaryOptions.FooterFormat = FieldByName("DisplayFormatFooter")->AsString();
        column.DisplayWidth = FieldByName("DisplayWidth")->AsInteger();
        column.Visible = FieldByName("Visible")->AsBoolean();
        column.Alignment = TAlignment(FieldByName("Alignment")->AsInteger());
    });
    for (const auto &column : columns)
        if (!sorted.FindFieldDef(column->FieldName))
            *sorted.Add() = *column;
    columns = sorted;
}

void TEFieldDefsItems::TRows::MoveTo(int place)
{
    DataSetPostIfEditing(this);
    const QString moved = Bookmark();
    int next = 1;
    ForEachRow(*this, [&] {
        const bool isMoved = Bookmark() == moved;
        next += !isMoved && next == place;
        Edit();
        FieldByName("Index")->SetValue(isMoved ? place : next++);
    });
}

// ---- The dialog

TEFieldDefsItems::TEFieldDefsItems(const TFieldDefsCollection &columns, const TFieldDefsCollection &defaults)
    : TEOkCancelDlg(QStringLiteral("Edytor właściwości prezentowanych kolumn")), FColumns(columns), FDefaults(defaults),
      FSource(nullptr, &FRows), FList(new TGridList)
{
    setObjectName(QStringLiteral("TEFieldDefsItems"));
    FRows.Load(FColumns, FDefaults);
    FShell.SetDataSet(&FRows);
    FShell.CheckFieldName = QStringLiteral("Visible");
    MakeList();
    const auto move = [this](const char *caption, int distance) {
        return Button(caption, [this, distance] { Move(distance); }).Enabled([this, distance] {
            const int place = FRows.RecNo() + distance;
            return place >= 1 && place <= FRows.RecordCount();
        });
    };
    SetForm(Form{Row{Column{Text("  Zaznacz aby była widoczna"), Control(FList),
                            Row{move("W &górę", -1), move("W &dół", 1)}},
                     Settings()}},
            ValuesOf(&FSource));
    View()->EnterMovesOn = false; // most people only tick columns
    connect(&FRows, &TDataSet::AfterScroll, View(), &TFormView::Refresh);
    FList->setFocus();
    if (FDefaults.Count() > 0)
        AddSideButton(QStringLiteral("Przywróc ustawienia domyślne"), [this] { RestoreDefaults(); });
}

void TEFieldDefsItems::MakeList()
{
    FList->SetIndicators(inCheck);
    FList->SetOption(dgTitles, false);
    FList->SetColumns({Field("DisplayLabel")});
    FList->SetDataSource(&FSource);
    FList->SetAutoFitColWidths(true);
    FList->Search().ListFieldName = QStringLiteral("DisplayLabel");
    FList->Model()->IsChecked = [this](int row) { return FShell.IsCheckedAt(row); };
    FList->Model()->SetChecked = [this](int, bool checked) {
        checked ? FShell.CheckCurrent() : FShell.UncheckCurrent();
    };
    FList->setMinimumSize(fontMetrics().averageCharWidth() * 28, fontMetrics().lineSpacing() * 16);
    FList->setContextMenuPolicy(Qt::ActionsContextMenu);
    AddAction("Przesuń w górę", Qt::CTRL | Qt::Key_PageUp, [this] { Move(-1); });
    AddAction("Przesuń w dół", Qt::CTRL | Qt::Key_PageDown, [this] { Move(1); });
    for (const auto &[arrow, distance] : {std::pair(Qt::Key_Left, -1), {Qt::Key_Right, 1}})
        connect(new QShortcut(arrow, FList, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated, this,
                [this, distance = distance] { Move(distance); });
    AddAction("Format pola", {}, [this] { ChooseFormat("DisplayFormat", EditDisplayFormat); });
    FList->addActions({FindAction(this), FindNextAction(this)});
    AddAction("&Poprzednia", Qt::CTRL | Qt::Key_Up, [this] { FRows.Prior(); });
    AddAction("&Następna", Qt::CTRL | Qt::Key_Down, [this] { FRows.Next(); });
    AddAction("Przejdź do listy", Qt::ALT | Qt::Key_P, [this] { FList->setFocus(); });
    AddAction("Informacje o polu...", {}, [this] { (new TFRecord(&FSource, this))->show(); });
    AddAction("Zaznacz wszystkie", Qt::CTRL | Qt::SHIFT | Qt::Key_T, [this] { FShell.CheckAll(); });
    AddAction("Odznacz wszystkie", Qt::CTRL | Qt::SHIFT | Qt::Key_U, [this] { FShell.UncheckAll(); });
    AddAction("Zmień zaznaczenie wszystkich", Qt::CTRL | Qt::SHIFT | Qt::Key_X, [this] { ToggleAll(); });
}

void TEFieldDefsItems::AddAction(const QString &caption, const QKeySequence &key, const std::function<void()> &action)
{
    auto *const added = new QAction(caption, FList);
    added->setShortcut(key);
    connect(added, &QAction::triggered, this, action);
    addAction(added);
    FList->addAction(added);
}

TFormElement TEFieldDefsItems::Settings()
{
    const auto post = [this] { Post(); };
    const TChoices alignments{{taByType, "według danych"},
                              {taLeftJustify, "do &lewej"},
                              {taCenter, "&centruj"},
                              {taRightJustify, "do p&rawej"}};
    const auto hasFooter = [this] { return FRows["Footer"]->AsBoolean(); };
    return Column{
        Text([this] { return QStringLiteral("Kolumna: \"%1\"").arg(FRows["DisplayLabel"]->AsString()); }).Heading(),
        Group{"Ustawienia kolumny...",
              Field("Index", "&Numer pozycji:").As(ekSpin).Range(1, FRows.RecordCount()).OnChange([this] {
                  FRows.MoveTo(FRows["Index"]->AsInteger());
              }),
              Field("Visible", "Pole &widoczne?").Marks("1", "0").As(ekCheck).OnChange(post),
              Field("DisplayLabel", "N&azwa wyświetlana:").Width(24).OnChange(post),
              Field("DisplayWidth", "&Szerokość kolumny:")
                  .As(ekSpin)
                  .Range(0, 500)
                  .Hint("W znakach; 0: według treści")
                  .OnChange(post)},
        Group{"Wyrównanie tekstu w kolumnie...", Field("Alignment").Choices(alignments).As(ekRadio).OnChange(post)},
        Group{"Format danych w kolumnie",
              Field("DisplayFormat")
                  .Wide()
                  .OnChange(post)
                  .Choose([this] { ChooseFormat("DisplayFormat", EditDisplayFormat); }, "Format pola")
                  .Button("&Zaawansowane ", [this] { ChooseFormat("DisplayFormat", EditFieldFormat); }),
              Text("Format podsumowań (agregatów):").Visible(hasFooter),
              Field("DisplayFormatFooter")
                  .Wide()
                  .OnChange(post)
                  .Choose([this] { ChooseFormat("DisplayFormatFooter", EditDisplayFormat); })
                  .Visible(hasFooter)},
    };
}

IDBGUIViewer *TEFieldDefsItems::MainViewer()
{
    return FList;
}

void TEFieldDefsItems::Move(int distance)
{
    const int place = FRows.RecNo() + distance;
    if (place >= 1 && place <= FRows.RecordCount())
        FRows.MoveTo(place);
}

void TEFieldDefsItems::ToggleAll()
{
    ForEachRow(FRows, [this] { FShell.ToggleCurrent(); });
}

void TEFieldDefsItems::ChooseFormat(const QString &field, bool (*choose)(QString &format))
{
    QString format = FRows[field]->AsString();
    if (!choose(format))
        return;
    FShell.EditIfNeeded();
    FRows[field]->SetValue(format);
    Post();
}

void TEFieldDefsItems::RestoreDefaults()
{
    const int part =
        DBScreenApp->ChooseRadio(QStringLiteral("Wybierz opcję..."),
                                 {"Wszystkie wartości domyślne", "Porządek kolumn - widoczność, położenie i rozmiar",
                                  "Wizualne - etykieta, formatowanie kolumny, wyrównanie", "Tylko widoczność",
                                  "Tylko położenie", "Tylko rozmiar"});
    if (part < 0)
        return;
    Post();
    FRows.Save(FColumns);
    FColumns.CopyLayoutFrom(FDefaults, TLayoutPart(part));
    FRows.Load(FColumns, FDefaults);
}

bool TEFieldDefsItems::ApplyResult()
{
    Post();
    FRows.Save(FColumns);
    return true;
}

bool EditColumnDefinitions(TFieldDefsCollection &columns, const TFieldDefsCollection &defaults)
{
    TEFieldDefsItems dialog(columns, defaults);
    if (!dialog.Execute())
        return false;
    columns = dialog.Columns();
    return true;
}

bool EPropFieldsExecute(TDataSet *dataSet, const TFieldDefsCollection &defaults)
{
    if (!dataSet || dataSet->Fields().isEmpty())
        return false;
    TFieldDefsCollection columns = TFieldDefsCollection::Of(*dataSet);
    if (!EditColumnDefinitions(columns, defaults))
        return false;
    columns.ApplyToDataSet(*dataSet);
    return true;
}
