#include "E_TOP.h"

#include "C_DefTOPOper.h"
#include "E_DefTOPOperWizard.h"
#include "FR_ETOPZmpo.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedRow.h"
#include "platform/forms/TypedWork.h"
#include "production/construction/C_TOB.h"
#include "production/construction/C_TOBRules.h"
#include "production/construction/D_TOB.h"
#include "production/construction/FR_ETOB.h"
#include "production/construction/FR_TOB_Info.h"
#include "production/tools/E_TOB_ROZWizard.h"
#include "shell/places/SysIds.h"

TETOP::TETOP(TShellETOB_TOP &object)
    : TEData("ETOP"), FObject(object), FOperations(object.Operations), FInfo(new TFRTOB_Info),
      FNeighbours(new TClientDataSetBrowseShell(this))
{
    CanAppend = false;
    FNeighbours->SetupShell(kmList, {}, "GUID");
}

void TETOP::AddOperationCommands()
{
    const auto isThere = [this] { return FOperations.HasRecords(); };
    const auto mayChange = [this] { return CanModify(); };
    AddAction({.Caption = "Dodaj wskaźnikowe",
               .Execute = [this] { AddIndicatorOperations(); },
               .Icon = "accessories-calculator",
               .Enabled = mayChange});
    FindNextAction(this)->setShortcut({});
    const TCommand commands[] = {{.Caption = "Kopiuj operacje do schowka",
                                  .Execute = [this] { CopyOperations(false); },
                                  .Icon = "edit-copy",
                                  .Enabled = isThere},
                                 {.Caption = "Kopiuj wszystkie operacje do schowka",
                                  .Execute = [this] { CopyOperations(true); },
                                  .Enabled = isThere},
                                 {.Caption = "Wklej operacje",
                                  .Execute = [this] { PasteOperations(); },
                                  .Icon = "edit-paste",
                                  .Enabled = mayChange},
                                 {.Caption = "Wprowadzenie zmian, rewizji, odstępstw",
                                  .Execute = [this] { ExecuteRevisionWizard(FOperations, rmTechnology); },
                                  .Enabled = [this] { return CanModify() && FOperations.HasRecords(); }},
                                 {.Caption = "Szukaj obiektu TOB",
                                  .Key = "F3",
                                  .Execute = [this] { View()->FocusFirst(); },
                                  .Icon = "edit-find"}};
    for (const TCommand &command : commands)
        Tables().first()->AddMenuActions({TPersistForm::AddAction(command, Menu("&Dane"))});
}

// The pages

void TETOP::Describe(TEditorPages &pages)
{
    pages.Head = {Row{ObjectSwitch(), Shown("Nazwa").Wide()}, Control(FInfo)};
    pages.Page("&1 Technologia", Grid(FOperations.DS()), TFRETOPZmpo(FOperations));
    pages.Page("&2 Dane TOB ", ObjectFields());
}

TFormElement TETOP::ObjectSwitch()
{
    TFormElement field = Input(FSwitchTo, "Obiekt TOB (F3):").Named("ObiektTOB").As(ekLookup).Width(24);
    field.P.List = {FNeighbours->GetDataSet(), "GUID", "Symbol;Nazwa"};
    return field.OnChange([this] {
        FClicked = GoneTo();
        Later(this, [this] { SwitchObject(FSwitchTo); });
    });
}

TFormElement TETOP::ObjectFields()
{
    const auto is = [this](QList<int> kinds) { return [this, kinds] { return kinds.contains(FObject.DefObj()); }; };
    const auto onCard = [this](TFormElement field) {
        return field.OnChange([this, name = field.P.Name] { FInfo->ShowTyped(*FObject[name]); });
    };
    const auto allowances = [&](const QString &caption, const QString &axis) {
        return Group{caption, onCard(Field("naddatek_min" + axis, "Min.:").Width(10)),
                     onCard(Field("naddatek_max" + axis, "Maks.:").Width(10))};
    };
    const auto hasOwnArea = [this] {
        return FObject.DefObj() == tobElement && !FObject["pow_pokr_J_auto"]->AsBoolean();
    };
    return Form{Row{allowances("Dług. + nadd.   ", "X"), allowances("Szer. + nadd.   ", "Y"),
                    Group{"Kształt   ", onCard(Field("shape").Width(20))}}
                    .Visible(is({tobDetail, tobSeries})),
                Group{"Pokrycie   ", Row{Field("pow_pokr_J", "Pow. jedn.:").Width(14).Enabled(hasOwnArea),
                                         Field("pow_pokr_C_Agg", "Pow. łączna:").Width(14).ReadOnly(),
                                         Field("pow_pokr_proc", "Procent pokrycia:").Width(7),
                                         LayersOfWhole().Visible(is({tobDrawing, tobWhole})),
                                         LayersOfElement().Visible(is({tobElement}))}},
                Group{"Uwagi technologiczne   ", onCard(Field("uwagi_techn").Lines(3).Wide())}};
}

void TETOP::BindShell()
{
    TEData::BindShell();
    LoadInfo();
}

void TETOP::AfterFormShow()
{
    TEData::AfterFormShow();
    View()->ControlOf("ObiektTOB")->setProperty(Signs::Decides, true);
    AddOperationCommands();
    connect(FOperations.DS(), &TDataSource::DataChange, Tables().first(), [this] { UpdateOperationColumns(); });
    Later(this, [this] { LoadTechnology(); });
}

/// What follows from the operation that the user stands on.
void TETOP::UpdateOperationColumns()
{
    if (!Tables().isEmpty() && FOperations.IsActive())
        FitOperationColumns(FOperations, *Tables().first()->GL());
}

// The object

/// A detail in a series has the technology of its series.
bool TETOP::LocateKey(const QVariant &key)
{
    const QString series = SqlWork->GetStringValue({"SELECT GUID_serii FROM pr_tob WHERE GUID = ?", key});
    if (!TEData::LocateKey(series.isEmpty() ? key : series))
        return false;
    LoadInfo();
    Later(this, [this] { LoadTechnology(); });
    return true;
}

static const QList<int> Drawings{tobWhole, tobDrawing};

bool TETOP::IsDrawing() const
{
    return Drawings.contains(FObject.DefObj());
}

bool TETOP::CanShow(const TDataSet &list, int place) const
{
    const int kind = list.ValueAt(place, list["Def_Obj"]).toInt();
    if (Drawings.contains(kind))
        return IsDrawing() || FCountsDrawings;
    return kind == tobElement || FObject.DefObj() != tobElement || FCountsParts;
}

void TETOP::SwitchObject(const QString &guid)
{
    if (!guid.isEmpty() && guid != FObject.KeyValueAsString() && CloseQuery() && !LocateKey(guid))
        return CloseWith(mrCancel);
    FSwitchTo = FObject.KeyValueAsString();
    View()->Refresh();
    // While the operations were read, their fields had nothing to take, and gave the keyboard away.
    if (FClicked && !FClicked->hasFocus()) {
        FClicked->setFocus();
        SelectText(FClicked);
    }
}

/// Whoever steps to the next object goes on in the same field.
void TETOP::Navigate(TNavigate where)
{
    FClicked = View();
    FCountsDrawings |= IsDrawing();
    FCountsParts |= !IsDrawing() && FObject.DefObj() != tobElement;
    TEData::Navigate(where);
}

void TETOP::LoadInfo()
{
    FSwitchTo = FObject.KeyValueAsString();
    if (!FNeighbours->IsActive() || !FNeighbours->LocateKey(FSwitchTo)) {
        FNeighbours->DefaultSQL = {"CALL pr_GetOneTOBAndChild(?)", FSwitchTo};
        FNeighbours->Reopen();
    }
    FInfo->SetObject(FSwitchTo);
}

void TETOP::LoadTechnology()
{
    auto *const pages = View()->findChild<QTabWidget *>();
    pages->setTabText(1, QString("&2 \"%1\" - Dane ogólne ").arg(M_Tesmar().KindOf(FObject.DefObj()).Nazwa));
    UpdateOperationColumns();
    const QWidget *const clicked = std::exchange(FClicked, nullptr);
    if ((!clicked || !clicked->isVisible()) && !Tables().first()->Holds(focusWidget())) { // he may type already
        View()->GoTo(Tables().first());
        if (!View()->IsLed()) // else he types the same as in the last object
            Tables().first()->GL()->PassSubject();
    }
    if (CanModify())
        FOperations.CheckLabourSeries();
    if (FObject["Status_Top"]->AsInteger() != 0)
        DBScreenApp->ShowInfo(QString("Uwaga!!! status: \"%1\"").arg(FObject["status_top_str"]->AsString()));
}

bool TETOP::ApplyUpdates()
{
    if (!TEData::ApplyUpdates())
        return false;
    FInfo->LoadInfo();
    return true;
}

// Operations. "New" and "delete" are theirs alone, wherever the keyboard is.

static bool IsForOperations(TGUIPresentType type)
{
    return type == vprNew || type == vptDelete;
}

bool TETOP::GetPresentVisible(TGUIPresentType type) const
{
    return IsForOperations(type) || TEData::GetPresentVisible(type);
}

bool TETOP::GetPresentEnabled(TGUIPresentType type) const
{
    if (!IsForOperations(type))
        return TEData::GetPresentEnabled(type);
    const TCardTable *const table = Tables().value(0);
    return table && table->isVisible() && (type == vprNew ? table->CanAdd() : table->CanDelete());
}

void TETOP::ExecutePresent(TGUIPresentType type)
{
    if (IsForOperations(type)) {
        if (!GetPresentEnabled(type) || !View()->TakeOver(type == vprNew))
            return;
        Tables().first()->setFocus();
    }
    TEData::ExecutePresent(type);
}

void TETOP::CopyOperations(bool all)
{
    if ((!HasChanges() || CloseQuery()) && FOperations.HasRecords())
        FOperations.CopyOperationsToClipboard(all);
}

void TETOP::PasteOperations()
{
    if (!View()->TakeOver()) // another object's name may stand above, which was refused
        return;
    View()->GoTo(Tables().first());
    Tables().first()->FinishRow();
    if (FOperations.PasteOperationsFromClipboard() == 0)
        DBScreenApp->ShowInfo("W schowku nie ma operacji.");
    Tables().first()->GL()->PassSubject();
}

/// Indicator operations stand on the root of the tree, which may be this object.
void TETOP::AddIndicatorOperations()
{
    View()->GoTo(Tables().first());
    if (!CloseQuery() || !ExecuteDefTOPOperWizard(FOperations.GetCaseGUID()))
        return;
    FOperations.Reopen();
    FInfo->LoadInfo();
    if (const QString root = GetTOBForCase(FOperations.GetCaseGUID()); root != FObject.KeyValueAsString())
        DBScreenApp->ShowInfo(
            QString("Operacje wskaźnikowe dotyczą całego zlecenia i stoją w technologii obiektu \"%1\".")
                .arg(TPlaces::Place(siTOP)->GetDisplayText(root)));
}
