#include "E_Oppo_corrE.h"

#include <QStatusBar>

#include "D_OpngE.h"
#include "E_Oppo_corrEGroup.h"
#include "documents/corrections/C_CorrectionColumns.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/positions/E_KeltUwagi.h"
#include "documents/positions/E_Positions.h"
#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

void ShowOppo_corrE(TDOpngE &module)
{
    TEOppo_corrE(module).OpenRecord(module.Corrections);
}

TEOppo_corrE::TEOppo_corrE(TDOpngE &module) : TEData("EOppo_corrE"), FModule(module), FChanges(module.Corrections)
{
    SetSysId(siSprzedaz);
    OwnsUpdates = CanAppend = false;
    ShowPresent(vprNew, false);
    EnablePresent(vptDelete);
    resize(QSize(88, 44) * fontMetrics().height()); // as far as the screen allows
    RenameSaveCommands(*this);
    RemoveCommands(*this, {"Cofnij zmiany", "Anuluj i zamknij"}); // the server has it all by now
    AddPositionCommands();
}

TEOppo_corrE::~TEOppo_corrE()
{
    DS()->disconnect(this);
    FChanges.GetDataSet()->SetFiltered(false);
}

TGridList &TEOppo_corrE::GL() const
{
    return *Tables().first()->GL();
}

const TDocKindRec &TEOppo_corrE::Kind() const
{
    return DocKinds(FModule.Header["rodzaj"]->AsInteger());
}

// What is seen

void TEOppo_corrE::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle("Edycja pozycji korekty");
}

void TEOppo_corrE::PrepareRecord(const QVariant &, TEditMode)
{
    ShowView();
}

void TEOppo_corrE::Describe(TEditorPages &pages)
{
    const auto named = [](const char *prefix) { return [prefix](const QString &field) { return prefix + field; }; };
    std::vector<TFormElement> columns =
        CorrectionColumns(*FChanges.GetDataSet(), {named("b_"), named("j_"), named("d_")},
                          FModule.Header["Waluta"]->AsInteger() != 0, SeesPricesOf(Kind()));
    for (const auto &[name, title, width] :
         {std::tuple{"nrdokmag", "Nr dok mag", 16}, {"lokalizacja", "Lokalizacja", 14}, {"GrupaStr", "Grupa", 16}})
        columns.push_back(Field(name, title).Width(width).ReadOnly());
    columns.push_back(Field("Fixed", "Zablokuj").As(ekCheck).Width(8).ReadOnly());
    for (TFormElement &column : columns)
        column.P.InTable.ImmediatePost = true; // the server answers with the rest
    pages.Head = {Text([this] { return FModule.Header["dotyczy"]->AsString(); }).Heading()};
    pages.Page(
        "&2 Pozycje korekty", Column{Grid(DS(), columns).Lines(7)},
        Text([this] { return SumsText(); }).Heading().Visible([this] { return SeesPricesOf(Kind()); }),
        Row{Field("j_Rodzaj_Przeliczenia", "Rodzaj przeliczenia:").Choices(CorrectionModes).Visible([this] {
                return Kind().Group != dgWarehouse;
            }),
            Input(FView, "Widok:")
                .Choices(
                    {{int(vwAll), "Wszystkie"}, {int(vwCorrected), "Tylko skorygowane"}, {int(vwDeleted), "Usunięte"}})
                .OnChange([this] { ShowView(); })});
}

/// The server keeps the header in step.
QString TEOppo_corrE::SumsText() const
{
    const auto money = [this](const char *field) {
        return FormatNumber(MoneyFormat, FModule.Header[field]->AsDecimal());
    };
    return QString("Zmiana netto: %1      VAT: %2      brutto: %3").arg(money("netto"), money("vat"), money("brutto"));
}

void TEOppo_corrE::ShowView()
{
    static const char *const conditions[]{"deleted = 0", "deleted = 0 AND Changed > 0", "deleted <> 0"};
    FChanges.PostIfEditing();
    FChanges.GetDataSet()->SetFilter(conditions[FView]);
    FChanges.GetDataSet()->SetFiltered(true);
}

void TEOppo_corrE::AfterFormShow()
{
    TEData::AfterFormShow();
    statusBar()->hide();
    GL().SetFooterRowCount(0);
    GL().Model()->OnGetCellParams = [this](TCellParams &cell) {
        cell.Bold = FChanges["Changed"]->AsInteger() != 0 && !cell.Field->FieldName().startsWith(u"b_");
    };
    connect(DS(), &TDataSource::DataChange, this, [this] {
        LockColumns();
        View()->Refresh();
    });
    LockColumns();
    DataSet()->First();
    GL().FocusFieldColumn("j_ilosc");
}

void TEOppo_corrE::LockColumns()
{
    QStringList free;
    if (FChanges.HasRecords() && FChanges["deleted"]->AsInteger() == 0 && FChanges["Fixed"]->AsInteger() == 0) {
        free += "j_ilosc";
        if (Kind().Group != dgWarehouse)
            free += QStringList{"j_rabat", "j_idnvat", "j_pkwiu", "j_towrnazwa", "j_kurs", FChanges.EditableFigure()};
    }
    for (const TField *const field : DataSet()->Fields())
        if (field->FieldName().startsWith(u"j_"))
            GL().DisableColumnEdit(field->FieldName(), !free.contains(field->FieldName(), Qt::CaseInsensitive));
}

// Rows

bool TEOppo_corrE::CloseQuery()
{
    if (!View()->TakeOver())
        return false;
    FChanges.PostIfEditing();
    return true;
}

bool TEOppo_corrE::GetPresentEnabled(TGUIPresentType type) const
{
    return type == vptDelete ? CanModify() && FChanges.HasRecords() && FView != vwDeleted
                             : TEData::GetPresentEnabled(type);
}

void TEOppo_corrE::DoDelete()
{
    FChanges.CancelIfEditing();
    FChanges.Remove();
    ReapplyFilter(DataSet());
}

// Commands

void TEOppo_corrE::AddPositionCommands()
{
    const auto hasPosition = [this] { return CanModify() && FChanges.HasRecords(); };
    AddAction({.Caption = "Przelicz pozycje",
               .Key = "F6",
               .Execute = [this] { FChanges.RecalcAll(); },
               .Icon = "view-refresh",
               .Enabled = hasPosition});
    AddAction({.Caption = "Dodaj uwagi i uwagi2",
               .Key = "Ctrl+W",
               .Execute = [this] { EditNotes(); },
               .Icon = "note-new",
               .Enabled = hasPosition});
    AddAction({.Caption = "Podłącz dostawę",
               .Execute = [this] { ConnectDelivery(); },
               .Icon = "link",
               .Visible = [this] { return Kind().StockDir != sdNone; },
               .Enabled = [this, hasPosition] { return hasPosition() && FChanges.IssuesMore(); }});
    QMenu *const menu = Menu("P&ozycje");
    for (const TCommand &command : std::initializer_list<TCommand>{
             {.Caption = "Ustaw wartości z oryginału",
  .Execute = [this] { FChanges.ResetToOriginal(false); },
  .Enabled = hasPosition},
             {.Caption = "Ustaw wartości z oryginału i zablokuj",
             .Execute = [this] { FChanges.ResetToOriginal(true); },
             .Enabled = hasPosition},
             {.Caption = "Koryguj grupę",
             .Key = "Ctrl+G",
             .Execute = [this] { EditGroup(); },
             .Enabled = [=, this] { return hasPosition() && !FChanges["b_grp_GUID"]->AsString().isEmpty(); }},
             {.Caption = "Ilość w jednostce pomocniczej",
             .Key = "Alt+Down",
             .Execute =
                  [this] {
                      TDBPlacesTowary::EnterQuantityInAuxUnit(&GL(), FChanges["j_idnTowr"]->Value(),
                                                              FChanges["j_ilosc"]);
                  },
             .Enabled = hasPosition}})
        TPersistForm::AddAction(command, menu);
}

void TEOppo_corrE::EditNotes()
{
    QString note = FChanges["j_uwagi"]->AsString(), second = FChanges["j_uwagi2"]->AsString();
    if (!EditPositionNotes(note, second))
        return;
    FChanges.Set("j_uwagi", note);
    if (PositionsHaveSecondNote())
        FChanges.Set("j_uwagi2", second);
    FChanges.PostIfEditing();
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

void TEOppo_corrE::ConnectDelivery()
{
    FChanges.PostIfEditing();
    const TShellOpngE &header = FModule.Header;
    const int warehouse = std::max(header["domagazynu"]->AsInteger(), header["zmagazynu"]->AsInteger());
    QString delivery = FChanges["GUID_dostawy"]->AsString(), goods = FChanges["j_idnTowr"]->AsString();
    TDecimal all;
    if (!TDBPlacesZObrotyTowaru::ChooseDeliveryForIssue(warehouse, delivery, all, dkFaktura, goods, "Podłącz dostawę"))
        return;
    FChanges.Set("GUID_dostawy", delivery);
    FChanges.PostIfEditing();
}
