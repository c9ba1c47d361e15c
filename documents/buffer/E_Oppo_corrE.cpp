#include "E_Oppo_corrE.h"

#include "D_OpngE.h"
#include "E_Oppo_corrEGroup.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/Later.h"

void ShowOppo_corrE(TDOpngE &module)
{
    TEOppo_corrE(module).OpenRecord(module.Corrections);
}

static TCorrectionNames NamesWithPrefix()
{
    const auto named = [](const char *prefix) { return [prefix](const QString &field) { return prefix + field; }; };
    return {named("b_"), named("j_"), named("d_")};
}

TEOppo_corrE::TEOppo_corrE(TDOpngE &module)
    : TECorrectedPositions("EOppo_corrE", "Edycja pozycji korekty", module.Corrections, *module.Header.GetDataSet(),
                           NamesWithPrefix()),
      FModule(module), FChanges(module.Corrections)
{
    // The server has it all by now.
    delete StandardCommands().Undo;
    delete StandardCommands().Cancel;
    AddBufferCommands();
    connect(&FChanges, &TShellBufferRows::Answered, this, [this] {
        if (FChanges["ma_egzemplarze"]->AsInteger() != 0) // he may have gone on to the next row by then
            Later(this, [this, row = FChanges.KeyValue()] { FChanges.AskForReturnedPieces(row); });
    });
}

TEOppo_corrE::~TEOppo_corrE()
{
    DS()->disconnect(this);
    FChanges.GetDataSet()->SetFiltered(false);
}

// What is seen

void TEOppo_corrE::PrepareRecord(const QVariant &, TEditMode)
{
    ShowView();
}

void TEOppo_corrE::Describe(TEditorPages &pages)
{
    std::vector<TFormElement> columns = Columns(FModule.Header["Waluta"]->AsInteger() != 0);
    for (const auto &[name, title, width] :
         {std::tuple{"nrdokmag", "Nr dok mag", 16}, {"lokalizacja", "Lokalizacja", 14}, {"GrupaStr", "Grupa", 16}})
        columns.push_back(Field(name, title).Width(width).ReadOnly());
    columns.push_back(Field("Fixed", "Zablokuj").As(ekCheck).Width(8).ReadOnly());
    pages.Head = {Text([this] { return FModule.Header["dotyczy"]->AsString(); }).Heading()};
    pages.Page("&2 Pozycje korekty", Column{Grid(DS(), columns).Lines(6)}, Sums(),
               Row{WayOfCalculating(), Input(FView, "Widok:")
                                           .Choices({{int(vwAll), "Wszystkie"},
                                                     {int(vwCorrected), "Tylko skorygowane"},
                                                     {int(vwDeleted), "Usunięte"}})
                                           .OnChange([this] { ShowView(); })});
}

/// The server keeps the header in step.
TECorrectedPositions::TTotal TEOppo_corrE::Total() const
{
    const TShellOpngE &header = FModule.Header;
    return {header["netto"]->AsDecimal(), header["vat"]->AsDecimal(), header["brutto"]->AsDecimal()};
}

void TEOppo_corrE::ShowView()
{
    static const char *const conditions[]{"deleted = 0", "deleted = 0 AND Changed > 0", "deleted <> 0"};
    FChanges.PostIfEditing();
    FChanges.GetDataSet()->SetFilter(conditions[FView]);
    FChanges.GetDataSet()->SetFiltered(true);
}

bool TEOppo_corrE::IsChanged() const
{
    return FChanges["Changed"]->AsInteger() != 0;
}

bool TEOppo_corrE::CanBeTyped() const
{
    return HasPosition() && FChanges["deleted"]->AsInteger() == 0 && FChanges["Fixed"]->AsInteger() == 0;
}

QStringList TEOppo_corrE::EditableFigures() const
{
    const QString figure = FChanges.EditableFigure();
    return figure.isEmpty() ? QStringList() : QStringList{figure.mid(2)};
}

// Rows

bool TEOppo_corrE::GetPresentEnabled(TGUIPresentType type) const
{
    return type == vptDelete ? HasPosition() && FView != vwDeleted : TECorrectedPositions::GetPresentEnabled(type);
}

void TEOppo_corrE::DoDelete()
{
    FChanges.CancelIfEditing();
    Tables().first()->DeleteMarked([this] { FChanges.Remove(); });
    ReapplyFilter(DataSet());
}

// Commands

void TEOppo_corrE::AddBufferCommands()
{
    const auto hasPosition = [this] { return HasPosition(); };
    AddAction({.Caption = "Przelicz pozycje",
               .Key = "F6",
               .Execute = [this] { FChanges.RecalcAll(); },
               .Icon = "view-refresh",
               .Enabled = hasPosition});
    QMenu *const menu = Menu("P&ozycje");
    const std::initializer_list<TCommand> commands{
        {.Caption = "Ustaw wartości z oryginału",
         .Execute = [this] { FChanges.ResetToOriginal(false); },
         .Enabled = hasPosition},
        {.Caption = "Ustaw wartości z oryginału i zablokuj",
         .Execute = [this] { FChanges.ResetToOriginal(true); },
         .Enabled = hasPosition},
        {.Caption = "Koryguj grupę",
         .Key = "Ctrl+G",
         .Execute = [this] { EditGroup(); },
         .Enabled = [this] { return HasPosition() && !FChanges["b_grp_GUID"]->AsString().isEmpty(); }},
        {.Caption = "Wyłącz grupowanie", .Execute = [this] {
             GL().SetGroups({});
             FChanges.GetDataSet()->SetIndexFieldNames("b_towrsymb");
         }}};
    for (const TCommand &command : commands)
        TPersistForm::AddAction(command, menu);
    AddPositionCommands();
}

void TEOppo_corrE::EditGroup()
{
    FChanges.PostIfEditing();
    const QString group = FChanges["b_grp_GUID"]->AsString();
    const TDataSetPosition position(DataSet());
    if (FChanges.Locate("GUID_orig", group) && EditCorrectedGroup(FChanges))
        FChanges.PostIfEditing();
    else
        FChanges.CancelIfEditing();
}

// Deliveries

bool TEOppo_corrE::IssuesMore() const
{
    return FChanges.IssuesMore();
}

QString TEOppo_corrE::Delivery()
{
    return FChanges["GUID_dostawy"]->AsString();
}

void TEOppo_corrE::SetDelivery(const QString &delivery)
{
    FChanges.Set("GUID_dostawy", delivery);
    FChanges.PostIfEditing();
}
