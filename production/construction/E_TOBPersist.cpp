#include "E_TOBPersist.h"

#include "D_TOB.h"
#include "FR_ETOB.h"
#include "FR_TOB.h"
#include "GUI_TOB.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/FormOver.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "production/statements/C_Statements.h"
#include "production/statements/F_DBC_TOBViews.h"
#include "production/technology/E_SeriePodzespolyWizard.h"
#include "shell/places/SysIds.h"

TETOBPersist::TETOBPersist(const QString &name, TShellETOB_ &objects, TFRTOBEdit::TMode mode)
    : TEData(name), Objects(objects), FLists(new TFRTOBEdit(objects, mode))
{
    TZlecTIP order;
    order.SetZlecGUID(objects.CaseGUID());
    FOrderCaption = order.GetCaption();
    SetSysId(mode == TFRTOBEdit::technology ? siTOP : siTOB);
    EnablePresent(vptDelete);
    addToolBarBreak();
    resize(fontMetrics().height() * QSize(76, 48));
    BuildKindActions();

    AddAction({.Caption = "Technologia obiektu   ",
               .Key = "Ctrl+H",
               .Execute = [this] { EditTechnology(); },
               .Icon = "tools",
               .Visible = CanEditTechnology});
    FindNextAction(this)->setShortcut({});
    TPersistForm::AddAction({"Szukaj obiektu", "F3", {}, [this] { FLists->BeginSearch(); }, "edit-find"},
                            Menu("&Widok"));
    TPersistForm::AddAction({.Caption = "Pokaż LOG systemowy dla tej pozycji",
                             .Execute = [this] { EventLog->ShowLog(siTOB, Current().GUID()); },
                             .Icon = "view-history",
                             .Visible = [] { return EventLog != nullptr; }},
                            Menu("&Widok"));
    AddChange({.Caption = "Uzupełnianie towarów wg asortymentu TOB",
               .Execute =
                   [this] {
                       ChangeOnServer([this] {
                           TPlaces::Place(siTOBFillTowrNg)->ModifyItem(Objects.Context, omEdit, Objects.Context);
                           return QString();
                       });
                   },
               .Visible = [] { return TPlaces::CanOpen(siTOBFillTowrNg); }});
    QMenu *const statements = Menu("Widoki TOB");
    for (TCommand command : StatementCommands(ConstructionStatementList(), [this] { return Objects.CaseGUID(); })) {
        // They show what the server has.
        command.Execute = [this, show = command.Execute] { ChangeOnServer([&] { return show(), QString(); }); };
        TPersistForm::AddAction(command, statements);
    }
    FNoList.SetupShell(kmList, {}, {});
    SetNavigateList(&FNoList);
}

TETOBPersist::~TETOBPersist()
{
    Objects.OnRefresh = {};
    FLists->disconnect(this);
    if (!FLists->parent())
        delete FLists;
}

void TETOBPersist::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle((GetSysId() == siTOP ? "Technologia - " : "TOB - ") + FOrderCaption);
}

void TETOBPersist::AfterFormShow()
{
    Objects.OnRefresh = [this] { RefreshTree(); };
    View()->Record = [this] { return Current().GUID(); };
    FLists->MayLeave = [this] {
        const bool may = !View()->IsTyping() || View()->TakeOver();
        FTypedIn.clear();
        return may;
    };
    // A field that is left goes into the tree: the sums follow, and it is one step to undo.
    connect(View(), &TFormView::Changed, this, [this] {
        FNeighbours = Neighbours();
        FTypedIn = Current().GUID();
        Later(this, [this] {
            if (!View()->IsTyping())
                Objects.PostIfEditing();
        });
    });
    Later(this, [this, opened = Key().toString()] {
        FLists->LocateObject(opened);
        Objects.ReadOnly() ? FLists->FocusActive() : EditCurrent();
        ShowDuplicateSymbols(Objects.CaseGUID());
    });
}

/// Whoever opened it goes on from there.
void TETOBPersist::AfterShowModal(const QVariant &, TEditMode)
{
    Objects.LocateKey(FLists->Tree().GUID());
}

QString TETOBPersist::CurrentDrawing() const
{
    return FindDrawing(*Objects.GetDataSet(), Current().GUID(), true);
}

TActionCore *TETOBPersist::AddChange(TCommand command, const QString &submenu)
{
    command.Visible = [this, also = command.Visible] { return !Objects.ReadOnly() && (!also || also()); };
    QMenu *menu = Menu("&Dane");
    if (!submenu.isEmpty())
        menu = FSubmenus.contains(submenu) ? FSubmenus[submenu] : FSubmenus[submenu] = menu->addMenu(submenu);
    return TPersistForm::AddAction(command, menu);
}

// Objects

/// Offered are the kind of the current object, and those that stand below it.
void TETOBPersist::BuildKindActions()
{
    QList<QAction *> actions;
    for (const TObjectKind &kind : M_Tesmar().Kinds()) {
        if (kind.IDN <= 0 || kind.Parent_Obj == 0 || kind.UnVisible)
            continue;
        actions += AddAction(
            {.Caption = "Dodaj " + kind.Nazwa,
             .Execute = [this, kind] { AskAndAdd(kind.IDN); },
             .Visible = [this] { return !Objects.ReadOnly(); },
             .Enabled = [this,
                         kind] { return Current().DefObj() == kind.IDN || Current().DefObj() == kind.Parent_Obj; }});
        actions.last()->setIcon(M_Tesmar().KindIcon(kind.IDN));
    }
    actions += StandardAction(static_cast<TPersistForm *>(this), vptDelete);
    for (TFRTOB *const view : FLists->Views())
        view->AddMenuActions(actions);
}

/// One like the current object; a root gets one below it.
void TETOBPersist::DoNew()
{
    const TObjectKind kind = M_Tesmar().KindOf(Current().DefObj());
    if (kind.IDN > 0 && kind.Parent_Obj != 0)
        AskAndAdd(kind.IDN);
    else if (const QList<TObjectKind> below = M_Tesmar().ChildKinds(kind.IDN); kind.IDN > 0 && !below.isEmpty())
        AskAndAdd(below.first().IDN);
}

void TETOBPersist::AskAndAdd(int kind)
{
    const auto isPossible = [](const QVariant &typed) {
        constexpr int most = 500;
        if (typed.toInt() < 1 || typed.toInt() > most)
            throw EError(QString("Naraz można dodać od 1 do %1 pozycji.").arg(most));
    };
    int count = 1;
    if (View()->TakeOver(true) &&
        TEOkCancelDlg(QString("Nowy: %1 - Ile dodać pozycji?").arg(M_Tesmar().KindOf(kind).Symbol),
                      Form{Input(count).As(ekSpin).Wide().Check(isPossible)})
            .Execute())
        AddObjects(kind, count);
}

void TETOBPersist::AddObjects(int kind, int count)
{
    if (!View()->TakeOver(true))
        return;
    FLists->AddObjects(kind, count);
    EditCurrent();
}

void TETOBPersist::DoDelete()
{
    if (View()->TakeOver() && FLists->DeleteCurrent())
        FLists->FocusActive();
}

/// What is being typed is the last change: it stands in the view of the tree that the user works on, not in the tree.
void TETOBPersist::UndoLastChange()
{
    const TClientDataSet &tree = *Objects.GetDataSet();
    if (View()->GiveUpTyping())
        return;
    const TClientDataSet &edited = *Current().GetDataSet();
    if (const auto last = edited.LastChange(); !last.Field.isEmpty()) {
        while (!edited.LastChange().Field.isEmpty() && edited.LastChange().Number == last.Number)
            Current().UndoLastChange(); // what has followed from the value, too
        if (const QWidget *const field = View()->ControlOf(last.Field); field && field->isVisible())
            View()->GoTo(last.Field);
        return;
    }
    Current().CancelIfEditing();
    const bool removes = tree.LastChange().IsNewRow;
    if (Objects.UndoLastChange() && !removes)
        FLists->LocateObject(Objects.GUID());
    FLists->FocusActive();
}

bool TETOBPersist::CanUndo() const
{
    return HasChanges();
}

/// Whoever types a column of sizes presses the key behind the last one, too.
bool TETOBPersist::CanNavigate(TNavigate) const
{
    return Current().HasRecords();
}

/// As they stood before somebody gave this one another number or symbol, by which they are sorted.
QStringList TETOBPersist::Neighbours() const
{
    const QStringList now = FLists->Alike();
    return FTypedIn == Current().GUID() && FNeighbours.size() == now.size() ? FNeighbours : now;
}

void TETOBPersist::Navigate(TNavigate where)
{
    const QStringList objects = Neighbours();
    const qsizetype now = objects.indexOf(Current().GUID()), last = objects.size() - 1;
    const qsizetype places[] = {0, qMax(0, now - 1), qMin(now + 1, last), last};
    if (!View()->TakeOver(true))
        return;
    if (const auto next = where == nvNext ? FLists->NextNew() : std::nullopt) {
        if (next->isEmpty())
            return View()->StayBehindNext();
        Current().LocateKey(*next);
        return EditCurrent();
    }
    Current().LocateKey(objects[places[where]]);
    if (places[where] == now)
        return View()->StayBehindNext();
    FTypedIn.clear();
    View()->BeginAlike();
    SelectText(focusWidget());
}

// The server

bool TETOBPersist::HasChanges() const
{
    return TEData::HasChanges() || Current().GetDataSet()->Modified();
}

bool TETOBPersist::ApplyUpdates()
{
    const QString current = Current().GUID();
    FSaveRefused = true; // also when it raises
    if (!TEData::ApplyUpdates())
        return false;
    FSaveRefused = false;
    FLists->LocateObject(current);
    SelectText(focusWidget());
    ShowDuplicateSymbols(Objects.CaseGUID());
    return true;
}

/// False when the user would rather go on as he is.
bool TETOBPersist::SaveFirst()
{
    if (!HasChanges())
        return true;
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Dokonano modyfikacji danych!", "Czy chcesz potwierdzić zmiany na serwerze ?", mkYesNoCancel);
    if (answer == mrNo)
        CancelUpdates();
    return answer == mrNo || (answer == mrYes && ApplyUpdates());
}

void TETOBPersist::ChangeOnServer(const std::function<QString()> &work)
{
    const QString current = Current().GUID();
    if (!SaveFirst())
        return;
    // The object may have gone with the changes that were given up.
    const QString next = Current().GUID() == current ? work() : QString();
    Objects.Reread();
    FLists->LocateObject(next.isEmpty() ? current : next);
}

/// After a refused save the changes stay, over what the server holds now: the next save can pass.
void TETOBPersist::RefreshTree()
{
    if (!std::exchange(FSaveRefused, false))
        return ChangeOnServer([] { return QString(); });
    const QString current = Current().GUID();
    Objects.Reread();
    Objects.RecalcTree();
    FLists->LocateObject(current);
}

void TETOBPersist::EditTechnology()
{
    ChangeOnServer([this] {
        EditTechnologyOf(*Current().GetDataSet());
        return QString();
    });
}

// The designer's editor

TETOBEdit::TETOBEdit(TShellETOB_ &objects)
    : TETOBPersist("ETOBEdit", objects, TFRTOBEdit::withLists), FProperties(new TFRETOB(*FLists))
{
    FProperties->setParent(FLists); // the form stands over its data sources
    const auto isDetail = [this] { return Current().DefObj() == tobDetail; };
    AddAction({.Caption = "Następny detal (Insert)",
               .Key = "Ins",
               .Execute = [this] { AddObjects(tobDetail, 1); },
               .Icon = "list-add",
               .Visible = [this] { return !Objects.ReadOnly(); },
               .Enabled = [this, isDetail] { return isDetail() || Current().DefObj() == tobElement; }});
    AddAction({"Edytuj strukturę (F6)", "F6", {}, [this] { OpenStructureEditor(); }, "view-list-tree"});
    QAction *const edit = AddChange({"Zmień", "F2", {}, [this] { EditCurrent(); }, "document-edit"});
    for (TFRTOB *const view : FLists->Views())
        view->AddMenuActions({edit});
    AddChange({.Caption = "Wybierz asortyment",
               .Key = "F7",
               .Execute = [this] { View()->TakeOver() ? FProperties->ChooseAssortment() : void(); },
               .Enabled = isDetail});
    AddSumCommands();
    connect(FLists, &TFRTOBEdit::Activated, this, [this] { EditCurrent(); });
}

TETOBEdit::~TETOBEdit() = default;

void TETOBEdit::AddSumCommands()
{
    const auto onServer = [this](const std::function<void()> &work) {
        return [this, work] { ChangeOnServer([work] { return work(), TobChanged(), QString(); }); };
    };
    const auto is = [this](int kind) { return [this, kind] { return Current().DefObj() == kind; }; };
    FProperties->ComputeAggregates = onServer([this] { RecalcAfterEdit(Objects.CaseGUID()); });
    FProperties->SetGoodsSymbol = onServer([this] { ComputeGoodsSymbols(Objects.CaseGUID(), Current().GUID()); });
    const QString menu = "Dokumentacja...";
    AddChange({.Caption = "Nalicz wartości jednego elementu z detali",
               .Execute = FProperties->ComputeAggregates,
               .Enabled = is(tobElement)},
              menu);
    AddChange({.Caption = "Nalicz wartości elementów z detali", .Execute = FProperties->ComputeAggregates}, menu);
    AddChange(
        {.Caption = "Ustaw symbol towr. asortymentu", .Execute = FProperties->SetGoodsSymbol, .Enabled = is(tobDetail)},
        menu);
    AddChange({.Caption = "Ustaw symbol towr. asortymentu - wszystkie detale",
               .Execute = onServer([this] { ComputeGoodsSymbols(Objects.CaseGUID()); })},
              menu);
}

void TETOBEdit::Describe(TEditorPages &pages)
{
    pages.Page("TOB", Control(FLists), FProperties->Describe());
}

void TETOBEdit::AfterFormShow()
{
    TETOBPersist::AfterFormShow();
    FProperties->ApplyKind(*View());
    connect(FLists, &TFRTOBEdit::CurrentChanged, this, [this] { FProperties->ApplyKind(*View()); });
    if (BeginsWithNew && !IsReadOnly())
        Later(this, [this] {
            DoNew();
            FBegunWith = Current().DefObj();
        });
}

/// Behind a new drawing with its elements comes another drawing.
void TETOBEdit::AfterShowModal(const QVariant &key, TEditMode mode)
{
    TETOBPersist::AfterShowModal(key, mode);
    if (FBegunWith == tobDrawing)
        Objects.LocateKey(CurrentDrawing());
}

void TETOBEdit::EditCurrent()
{
    FProperties->Edit(*View());
}

void TETOBEdit::OpenStructureEditor()
{
    ChangeOnServer([this] {
        DBPlacesTOB()->EditTOBTree(Objects.CaseGUID(), Current().GUID());
        return QString();
    });
}

TETOBTree::TETOBTree(TShellETOB_ &objects) : TETOBPersist("ETOBTree", objects, TFRTOBEdit::structure) {}

void TETOBTree::Describe(TEditorPages &pages)
{
    pages.Page("TOB", Control(FLists),
               Text("Obiekt przeciągnięty myszą na inny zostanie tam skopiowany albo przeniesiony."));
}

// The technologist's editor

TETOPTree::TETOPTree(TShellETOB_ &objects) : TETOBPersist("ETOPTree", objects, TFRTOBEdit::technology)
{
    AddGroupingCommands();
    AddSeriesCommands();
    connect(FLists, &TFRTOBEdit::Activated, this, [this] {
        if (CanEditTechnology())
            EditTechnology();
    });
}

void TETOPTree::AddGroupingCommands()
{
    const auto add = [this](const char *caption, const char *key, TSeriesWizardMode mode,
                            const std::function<QString()> &start) {
        const auto execute = [=, this] {
            ChangeOnServer([mode, guid = start()] { return ExecuteSeriePodzespolyWizard(mode, guid); });
        };
        return AddAction({.Caption = caption,
                          .Key = key,
                          .Needs = {TechnologyRight, rlEdit},
                          .Execute = execute,
                          .Enabled = [start] { return !start().isEmpty(); }});
    };
    FLists->Views().first()->AddMenuActions(
        {add("Dodaj serię", "F12", swSeries, [this] { return Current().GUID(); }),
         add("Dodaj podzespół", "F11", swNewSubAssembly, [this] { return CurrentDrawing(); }),
         add("Elementy podzespołu", "", swElements,
             [this] { return Current().DefObj() == tobSubAssembly ? Current().GUID() : QString(); })});
}

void TETOPTree::AddSeriesCommands()
{
    const auto add = [this](const char *caption, const char *key, bool isInSeries, bool (*change)(const QString &)) {
        const auto execute = [=, this] { ChangeOnServer([=, this] { return change(Current().GUID()), QString(); }); };
        const auto fits = [=, this] {
            return Current().DefObj() == tobDetail && Current()["GUID_serii"]->AsString().isEmpty() != isInSeries;
        };
        return TPersistForm::AddAction(
            {.Caption = caption, .Key = key, .Needs = {TechnologyRight, rlEdit}, .Execute = execute, .Enabled = fits},
            Menu("&Dane"));
    };
    FLists->Views().first()->AddMenuActions({add("Włącz do serii", "Alt+F12", false, AddDetailToSeries),
                                             add("Wyłącz z serii", "Ctrl+F12", true, RemoveDetailFromSeries)});
    TPersistForm::AddAction({.Caption = "Usuwanie serii przez technologa",
                             .Needs = {TechnologyRight, rlDelete},
                             .Execute = [this] { DeleteAsTechnologist(); },
                             .Visible = [] { return User->GetLevel(ConstructionRight) < rlDelete; }},
                            Menu("&Dane"));
}

void TETOPTree::Describe(TEditorPages &pages)
{
    TChoices drawings{{QString(""), " Wszystkie"}};
    for (const auto rows = SqlWork->OpenQuery({"SELECT GUID, CONCAT(Symbol, '  ', Nazwa) AS Name FROM pr_tob "
                                               "WHERE Case_GUID = ? AND Def_Obj = 1 ORDER BY Symbol",
                                               Objects.CaseGUID()});
         !rows->Eof(); rows->Next())
        drawings += {(*rows)["GUID"]->Value(), (*rows)["Name"]->AsString()};
    FLists->AddFilter(new TFormView(Form{Input(FDrawing, "&Rysunek:").Choices(drawings).OnChange([this] {
        FLists->Tree().SetDrawingFilter(FDrawing);
    })}));
    pages.Page("Hierarchia technologiczna", Control(FLists), Over(FLists->Tree().DS(), ObjectCard()));
}

/// Whoever has made something new names it; else he looks around in the tree.
void TETOPTree::EditCurrent()
{
    Current()["Symbol"]->AsString().isEmpty() ? View()->GoTo(QString("Symbol")) : TETOBPersist::EditCurrent();
}

/// As high for every kind, so that the tree above stands still.
TFormElement TETOPTree::ObjectCard()
{
    const auto isPart = [this] { return Current().DefObj() == tobDetail || Current().DefObj() == tobSeries; };
    const auto isElement = [this] { return Current().DefObj() == tobElement; };
    Row allowances{};
    for (const auto &[axis, caption] :
         {std::pair{"X", "Naddatek długości:"}, {"Y", "szerokości:"}, {"Z", "wysokości:"}}) {
        allowances.Children.push_back(Field(QString("naddatek_min") + axis, caption).Hint("min").Enabled(isPart));
        allowances.Children.push_back(Field(QString("naddatek_max") + axis, "do").Hint("max").Enabled(isPart));
    }
    allowances.Children.push_back(Field("shape", "Kształt:").Width(6).MaxLength(5).Enabled(isPart));
    return Column{Column{Row{Field("Symbol", "Symbol:").Width(16), Field("Nazwa", "Nazwa:").Width(30),
                             LayersOfElement().Enabled(isElement),
                             Field("pow_pokr_proc", "Proc. pokr. pow. ").Enabled(isElement)}},
                  Column{allowances}, Column{Field("uwagi_techn", "Uwagi technologiczne:").As(ekMemo).Lines(2)},
                  Column{Row{Shown("Ilosc", "Ilość:"), Shown("Ilosc_Seria", "Razem:"), Shown("Ilosc_J", "Masa jedn.:"),
                             Shown("Ilosc_C", "całk.:"), Shown("Asortyment_Nazwa"), Shown("ParamA_Str"),
                             Shown("ParamB_Str"), Shown("Wymiar_XYZ"), Shown("GUID_serii", "Seria:").Visible(isPart),
                             Shown("ElementyParent", "Elementy:").Wide()}}};
}

void TETOPTree::AfterFormShow()
{
    TETOBPersist::AfterFormShow();
    // The room that there is goes to the tree, not to the remarks.
    View()->ControlOf("uwagi_techn")->setFixedHeight(fontMetrics().height() * 3);
    for (QWidget *card = View()->ControlOf("uwagi_techn"); !card->isAncestorOf(FLists); card = card->parentWidget())
        card->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
}

bool TETOPTree::MayDeleteCurrent() const
{
    if (Current().DefObj() == tobSeries || Current().DefObj() == tobSubAssembly ||
        User->HasRight("Tesmar_HierarchiaTOP_Pelne_Usuwanie"))
        return true;
    DBScreenApp->ShowWarning("Nie masz uprwanień do usuwania technologii.");
    return false;
}

void TETOPTree::DoDelete()
{
    if (MayDeleteCurrent())
        TETOBPersist::DoDelete();
}

/// By his own right, also where he may only read the construction.
void TETOPTree::DeleteAsTechnologist()
{
    if (!MayDeleteCurrent())
        return;
    ChangeOnServer([this] {
        const QString guid = Current().GUID(), next = FLists->NextTo({guid});
        TShellETOB_ own;
        own.RightName = TechnologyRight;
        own.Context = Objects.Context;
        own.PlaceId = own.LogId = siTOB;
        own.WriteChangeLog = true;
        if (own.OpenForKey(guid, omDelete) && own.CanDeleteNode(guid) &&
            DBScreenApp->AskYesNo("Czy usunąć ten element?\n\n" + Current().ObjectName())) {
            own.DeleteNode(guid);
            if (own.ApplyChanges())
                return next;
        }
        return QString();
    });
}
