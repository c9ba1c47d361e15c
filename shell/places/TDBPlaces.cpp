#include "TDBPlaces.h"

#include "framework/data/GoToRecord.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/editors/TEData.h"
#include "framework/grids/TEDBFind.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"

TDBPlaces::TDBPlaces(const TPlace &description) : IDBPlacesPersistant(description.SysId), FPlace(description)
{
    TAppNode entry{.SysId = FPlace.SysId,
                   .Caption = FPlace.Caption,
                   .Icon = FPlace.Icon,
                   .Right = FPlace.Right,
                   .Menu = FPlace.Menu,
                   .Turn = FPlace.Turn,
                   .InPane = FPlace.InPane,
                   .Group = FPlace.Group};
    if (FPlace.List)
        entry.NewWindow = [this] { return FPlace.List.NewWindow(*GetShell()); };
    else
        entry.Execute = [this] { ModifyItem({}, omEdit); };
    AppCenter->Add(entry);
}

TDBPlaces::~TDBPlaces()
{
    AppCenter->Remove(GetSysId());
}

void TDBPlaces::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == UPDATEUPRAWNIENIA)
        RightsChanged();
    else if (message == UPDATEREGSETTINGS)
        RegSettingsChanged();
    else if (message == CATCOLCHANGED)
        CatColChanged();
}

bool TDBPlaces::CheckRight() const
{
    return CheckOperation(roOther, GetLevel(), FPlace.Right.Name());
}

TShellPtr TDBPlaces::NewShell(const std::function<TShellPtr()> &make, const QVariant &context) const
{
    const TShellPtr shell = make();
    if (shell->RightName.isEmpty())
        shell->RightName = FPlace.Right.Name();
    if (shell->LogId == 0)
        shell->LogId = GetSysId();
    shell->WriteChangeLog = true;
    shell->PlaceId = GetSysId();
    shell->Context = context;
    return shell;
}

// The main list

TClientDataSetBrowseShell *TDBPlaces::GetShell()
{
    if (!FShell && FPlace.List) {
        FShell = NewShell(FPlace.List.NewShell, {});
        FShell->RememberFilters();
    }
    return FShell.get();
}

/// Null while none is open.
TClientDataSetBrowseShell *TDBPlaces::ListInFront() const
{
    TClientDataSetBrowseShell *const list = FChooser ? FChooser : FShell.get();
    return list && list->IsActive() ? list : nullptr;
}

QVariant TDBPlaces::KeyOrCurrent(const QVariant &key) const
{
    return key.isNull() && ListInFront() ? ListInFront()->KeyValue() : key;
}

QString TDBPlaces::GetDisplayText(const QVariant &key, int kind)
{
    if (key.toString().isEmpty() || FPlace.Names.isEmpty())
        return {};
    return SqlWork->GetStringValue(TSqlText(FPlace.Names.value(kind, FPlace.Names.first()), QVariantList{key}));
}

void TDBPlaces::GoToItem(const QVariant &key)
{
    if (!GetShell() || !CheckRight())
        return;
    FShell->OpenIfClosed();
    if (!FShell->HasRecords()) {
        DBScreenApp->ShowMessage("Brak danych");
    } else if (!GoToRecord(*FShell, key)) {
        DBScreenApp->ShowMessage("Brak takiej pozycji w tym widoku");
    } else {
        AppCenter->ExecuteSysId(GetSysId());
        FShell->LocateKey(key); // a window that opens for the first time reads its view
    }
}

bool TDBPlaces::FindItem(const QString &text)
{
    if (!GetShell() || !CheckRight())
        return false;
    FShell->OpenIfClosed();
    return FindOrSearch(FShell->GetDataSet(), FPlace.SearchFields.section(u';', 0, 0), text);
}

void TDBPlaces::RefreshRows(const QVariantList &keys)
{
    TPlaces::Broadcast(RECORDSCHANGED, GetSysId(), keys);
}

void TDBPlaces::RefreshChanged()
{
    if (FShell)
        FShell->RefreshChanged();
}

void TDBPlaces::RefreshAll()
{
    if (FShell && FShell->IsActive())
        FShell->CloseReopenKeepPosition();
}

// Changing a record

/// Null when there is no card, or none for this user.
TShellPtr TDBPlaces::NewRecord(const QVariant &context) const
{
    if (!FPlace.Card || !CheckRight())
        return {};
    return NewShell(FPlace.Card.NewShell, context.isValid() || !ListInFront() ? context : ListInFront()->Context);
}

static bool WantsToDelete(const QString &name)
{
    return DBScreenApp->AskYesNo(QString("Czy chcesz usunąć tę pozycję?\n\n" + name).trimmed(), false);
}

/// A list below another one may show it, too.
static void GoToNew(const QVariant &key, int place)
{
    for (QWidget *const widget : QApplication::allWidgets())
        if (const auto *const list = qobject_cast<TFGridList *>(widget); list && list->isVisible())
            if (auto *const rows = qobject_cast<TClientDataSetBrowseShell *>(list->Shell());
                rows && rows->PlaceId == place && rows->IsActive())
                rows->LocateKey(key);
}

bool TDBPlaces::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    if (mode == omDelete && !CanDelete())
        return false;
    const TShellPtr record = NewRecord(extra);
    if (!record || !PrepareEdit(*record, key, mode) ||
        (mode == omDelete && !WantsToDelete(GetDisplayText(record->KeyValue()))))
        return false;
    if (!(mode == omDelete ? DeleteItem(*record) : EditItem(*record)))
        return false;
    if (mode != omDelete && ListInFront() && record->KeyValue().isValid() && !StandsOn(*ListInFront(), *record))
        ListInFront()->LocateKey(record->KeyValue());
    if (mode == omNew && record->KeyValue().isValid())
        GoToNew(record->KeyValue(), GetSysId());
    return AfterModify();
}

bool TDBPlaces::DeleteConfirmed(const QVariant &key)
{
    const TShellPtr record = CanDelete() ? NewRecord({}) : nullptr;
    return record && PrepareEdit(*record, key, omDelete) && DeleteItem(*record) && AfterModify();
}

void TDBPlaces::ViewItem(const QVariant &key)
{
    const TShellPtr record = NewRecord({});
    if (!record)
        return;
    const auto restore = qScopeGuard([&] { record->SetReadOnly(false); }); // it may be the only one
    record->SetReadOnly(true);
    if (PrepareEdit(*record, key, omOther))
        EditItem(*record);
}

bool TDBPlaces::PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode)
{
    const QVariant wanted = mode == omNew ? key : KeyOrCurrent(key);
    if (mode != omNew && wanted.isNull() && FPlace.List)
        return false;
    if (!record.ReadForKey) {
        // It edits a record among the others, and begins a new one beside the list's current one.
        record.ShowDeleted = ListInFront() && ListInFront()->ShowDeleted;
        record.Reopen();
        if (const QVariant current = KeyOrCurrent(key); !current.isNull())
            record.LocateKey(current);
    }
    auto *const withDetails = qobject_cast<TDBAppShellModify *>(&record);
    const bool opened =
        withDetails ? withDetails->OpenForKeyWithDetails(wanted, mode) : record.OpenForKey(wanted, mode);
    if (mode == omNew || wanted.isNull() || !record.IsActive() || record.LocateKey(wanted))
        return opened;
    DBScreenApp->ShowWarning("Tej pozycji już nie ma: ktoś ją usunął.");
    RefreshRows({wanted});
    return false;
}

/// Below another list, or in a card, which shows records of that place, too.
static TClientDataSetBrowseShell *ListWithKeyboard(int place)
{
    for (const QWidget *widget = QApplication::focusWidget(); widget; widget = widget->parentWidget())
        if (const auto *const list = qobject_cast<const TFGridList *>(widget)) {
            auto *const rows = qobject_cast<TClientDataSetBrowseShell *>(list->Shell());
            return rows && rows->PlaceId == place && rows->IsActive() ? rows : nullptr;
        }
    return nullptr;
}

bool TDBPlaces::EditItem(TClientDataSetBrowseShell &record)
{
    const std::unique_ptr<TEData> card(FPlace.Card.NewWindow(record));
    if (card->GetSysId() < 0)
        card->SetSysId(GetSysId());
    // "Next" and "previous" lead through the list if the card was opened from there.
    for (TClientDataSetBrowseShell *const list : {ListWithKeyboard(GetSysId()), ListInFront()})
        if (list && (record.OpenMode() == omNew || StandsOn(*list, record))) {
            card->SetNavigateList(list);
            break;
        }
    return card->OpenRecord(record);
}

bool TDBPlaces::DeleteItem(TClientDataSetBrowseShell &record)
{
    // A record that could not be deleted is there again.
    auto undo = qScopeGuard([&] { record.CancelChanges(); });
    record.GetDataSet()->Delete();
    if (!record.ApplyChanges())
        return false;
    undo.dismiss();
    return true;
}

// Choosing

QString TDBPlaces::ColumnOf(const TRecordChoice &choice, const TClientDataSetBrowseShell &list) const
{
    if (!choice.Column.isEmpty())
        return choice.Column;
    return FPlace.ChoiceColumn.isEmpty() ? list.KeyFieldName : FPlace.ChoiceColumn;
}

QString TDBPlaces::GoToBeginning(TClientDataSetBrowseShell &list, const TRecordChoice &choice,
                                 const TSoughtText &field) const
{
    const QString column = ColumnOf(choice, list);
    if (!field.IsRefused && !choice.Current.isNull() &&
        (column == list.KeyFieldName ? GoToRecord(list, choice.Current) : list.Locate(column, choice.Current)))
        return {};
    const bool isField = field.IsRefused || !PlainText(choice.Current).isEmpty();
    const QString text = choice.Text.isEmpty() && isField ? field.Text : choice.Text;
    if (text.isEmpty()) {
        list.First();
        return {};
    }
    // A whole symbol or name counts for more than its beginning.
    for (const TLocateOptions how : {TLocateOptions(loCaseInsensitive), loCaseInsensitive | loPartialKey})
        for (const QString &field : FPlace.SearchFields.split(u';', Qt::SkipEmptyParts))
            if (list.Locate(field, text, how))
                return {};
    return text;
}

TShellPtr TDBPlaces::ChooseRecord(const TRecordChoice &choice)
{
    if (!FPlace.List || !CheckRight())
        return {};
    const TShellPtr list = NewShell(FPlace.List.NewShell, choice.Context);
    const QScopedValueRollback inFront(FChooser, list.get());
    const TSoughtText field = SoughtText();
    if (!ShowChoice(*list, choice, [&] { return GoToBeginning(*list, choice, field); }) || !list->HasRecords())
        return {};
    field.Chosen();
    return list;
}

bool TDBPlaces::ShowChoice(TClientDataSetBrowseShell &list, const TRecordChoice &choice,
                           const std::function<QString()> &begin)
{
    const std::unique_ptr<TFDBChild> window(FPlace.List.NewWindow(list));
    const auto search = [&] {
        if (const QString text = begin(); !text.isEmpty())
            window->FGL()->GL()->SearchText(text);
    };
    window->MakeChooser(search, choice.Several);
    return ShowDBChildModal(*window, TFDBChild::dmChoose, choice.Caption) == mrOk;
}

std::optional<QVariant> TDBPlaces::ChooseValue(const TRecordChoice &choice)
{
    const TShellPtr chosen = ChooseRecord(choice);
    return chosen ? std::optional(chosen->GetDataSet()->FieldValues(ColumnOf(choice, *chosen))) : std::nullopt;
}

bool TDBPlaces::Choose(QVariant &key, const QString &caption)
{
    const auto value = ChooseValue({.Caption = caption, .Current = key});
    key = value.value_or(key);
    return value.has_value();
}

bool TDBPlaces::ChooseInto(const TFieldRef &field, const TRecordChoice &choice)
{
    const auto value = ChooseValue(choice);
    const QScopedValueRollback byHand(ByHand, hdChosen);
    if (value)
        field.Assign(*value);
    return value.has_value();
}

bool TDBPlaces::ChoiceForField(const TFieldRef &field, const QString &caption, const QString &column)
{
    return field && ChooseInto(field, {.Caption = caption, .Current = field->Value(), .Column = column});
}

bool TDBPlaces::FindForField(const TFieldRef &field, const QString &text)
{
    return field && ChooseInto(field, {.Caption = "Szukanie elementu w kartotece", .Text = text});
}

bool TDBPlaces::Browse(const QVariant &context)
{
    if (!FPlace.List || !CheckRight())
        return false;
    const TShellPtr list = NewShell(FPlace.List.NewShell, context);
    const QScopedValueRollback inFront(FChooser, list.get());
    const std::unique_ptr<TFDBChild> window(FPlace.List.NewWindow(*list));
    window->MakeChooser([&] { list->First(); });
    window->SetDialogMode(TFDBChild::dmClose); // nothing is chosen: Enter opens the card
    window->ShowModal();
    return true;
}

// The places of a folder

TAreaPlaces::TAreaPlaces(void (*declare)(TAreaPlaces &), const char *file)
    : TModuleBase(ssPlaces), FDeclare(declare), FFile(std::strrchr(file, '/') ? std::strrchr(file, '/') + 1 : file)
{
}

void TAreaPlaces::Create()
{
    auto undo = qScopeGuard([this] { Destroy(); });
    FDeclare(*this);
    undo.dismiss();
}
