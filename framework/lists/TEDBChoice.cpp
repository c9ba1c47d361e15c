#include "TEDBChoice.h"

#include <QKeyEvent>
#include <QToolTip>

#include "TFGridList.h"
#include "framework/data/JDB.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TypedRow.h"

TEDBChoice::TEDBChoice(const QString &caption, TPersistentDataSetShell &shell)
    : TFormDialog(caption), FShell(shell), FGrid(new TFGridList)
{
    const int line = fontMetrics().height();
    setObjectName(QStringLiteral("EDBChoice"));
    FGrid->setMinimumSize(line * 30, line * 16);
    FGrid->SetShell(&shell);
    FGrid->GL()->SetIndicators({});
    SetForm(Form{Control(FGrid), Text([this] { return FPosition; })});
    AddButton(QStringLiteral("OK"), mrOk)->setToolTip("Ctrl+F10");
    AddButton(QStringLiteral("Anuluj"), mrCancel);

    for (const TDBGUIType type :
         {gtRefreshF5, gtRefreshAll, gtEditCopy, gtEditSelectAll, gtEditorProperties, gtEditorSort, gtEditorColumns})
        StandardAction(this, type);
    FindAction(this);
    FindNextAction(this);
    FGrid->AddMenuActions({new TActionCore(this, {.Caption = "Drukuj",
                                                  .Key = "Ctrl+P",
                                                  .Execute = [this] { FGrid->PrintDataSet(windowTitle(), pkPrint); },
                                                  .Icon = "document-print"}),
                           new TActionCore(this, {.Caption = "Podgląd wydruku",
                                                  .Execute = [this] { FGrid->PrintDataSet(windowTitle(), pkPreview); },
                                                  .Icon = "document-print-preview"})});
    connect(FGrid->GL(), &QAbstractItemView::doubleClicked, this, [this] {
        if (FGrid->GL()->Options().testFlag(dgEditing))
            return;
        Accept();
    });
    connect(FGrid->DS(), &TDataSource::DataChange, this, &TEDBChoice::ShowPosition);
    ShowPosition();
}

IDBGUIViewer *TEDBChoice::MainViewer()
{
    return FGrid;
}

void TEDBChoice::ShowPosition()
{
    const TDataSet *const dataSet = FGrid->GL()->DataSet();
    FPosition =
        !dataSet ? QString() : QStringLiteral("Pozycja %1 z %2").arg(dataSet->RecNo()).arg(GetDataSetCount(*dataSet));
    if (FCheckMode)
        FPosition += QStringLiteral("  ·  Spacja zaznacza i prowadzi do następnej");
    View()->Refresh();
}

void TEDBChoice::SetEditable()
{
    FGrid->GL()->SetOption(dgEditing, true);
    FGrid->GL()->DisableDownKeyAppend = true;
}

void TEDBChoice::OfferDelete()
{
    if (!FShell.Permissions.testFlag(spInsert))
        return;
    FGrid->GL()->AllowDelete = true;
    FGrid->AddMenuActions({new TActionCore(this, {.Caption = "&Usuń",
                                                  .Key = "Ctrl+D",
                                                  .Execute = [this] { FGrid->GL()->DeleteSelected(); },
                                                  .Icon = "edit-delete",
                                                  .Enabled = [this] { return FGrid->HasData(); }})});
}

bool TEDBChoice::CanAccept()
{
    if (FGrid->GL()->Options().testFlag(dgEditing))
        FGrid->GL()->TellGivenUp(), FShell.PostIfEditing();
    else if (!FCheckMode && !FGrid->HasData() && FShell.GetDataSet()->HidesRows())
        return false; // the list says why there is nothing to choose
    if (!FFoundBy.isEmpty() && FGrid->GL()->Search().Typed().compare(FFoundBy, Qt::CaseInsensitive) == 0) {
        QToolTip::showText(FGrid->mapToGlobal(QPoint()), "Ten tekst pasuje do każdego wiersza. Wskaż właściwy.", this);
        return false;
    }
    if (!FNeedsTick || !FShell.CheckedRows().isEmpty())
        return true;
    DBScreenApp->ShowInfo("Nic nie jest zaznaczone.\nWiersz, na którym stoisz, zaznacza spacja.");
    return false;
}

bool TEDBChoice::focusNextPrevChild(bool next)
{
    if (FFoundBy.isEmpty() || !next || !FGrid->GL()->hasFocus())
        return TFormDialog::focusNextPrevChild(next);
    Accept();
    return true;
}

bool TEDBChoice::event(QEvent *event)
{
    const bool isKey = !FFoundBy.isEmpty() && event->type() == QEvent::KeyPress;
    const auto *const key = isKey ? static_cast<QKeyEvent *>(event) : nullptr;
    if (!key || key->key() != Qt::Key_F10 || key->modifiers() != Qt::ControlModifier)
        return TFormDialog::event(event);
    QToolTip::showText(FGrid->mapToGlobal(QPoint()), "Nic nie jest zapisane: Enter wybiera wiersz, Esc rezygnuje.",
                       this);
    event->accept();
    return true;
}

bool TEDBChoice::Execute(const QString &locateText)
{
    FGrid->SetCheckMarks(FCheckMode);
    const bool onlyTicks = FCheckMode && !FGrid->GL()->Options().testFlag(dgEditing);
    FGrid->GL()->setProperty(Signs::OnlyTicks, onlyTicks);
    // What he has ticked before he came, he goes on from.
    if (const QList<int> ticked = onlyTicks ? FShell.CheckedRows() : QList<int>();
        ticked.value(0) > 0 && FShell.GetDataSet()->RecNo() == 1)
        FShell.GetDataSet()->SetRecNo(ticked.constFirst() + 1);
    ShowPosition();
    const TSoughtText field = SoughtText();
    if (const QString text = locateText.isEmpty() && field.IsRefused ? field.Text : locateText; !text.isEmpty())
        Later(FGrid, [this, text] { FGrid->GL()->SearchText(text); });
    if (exec() != mrOk)
        return false;
    field.Chosen();
    return true;
}

// The common cases

static bool Run(TEDBChoice &dialog, const TChoiceLook &look)
{
    if (!look.Icon.isNull())
        dialog.setWindowIcon(look.Icon);
    if (!look.Size.isEmpty())
        dialog.FGL()->setMinimumSize(look.Size);
    dialog.FGL()->OnGetCellParams = look.OnGetCellParams;
    dialog.SetFoundBy(look.FoundBy);
    dialog.setProperty(Signs::Found, !look.FoundBy.isEmpty());
    return dialog.Execute(look.LocateText);
}

bool EDBChoiceExecute(const QString &caption, TPersistentDataSetShell &shell, const TChoiceLook &look)
{
    TEDBChoice dialog(caption, shell);
    return Run(dialog, look);
}

bool EDBChoiceExecuteDataSet(const QString &caption, TClientDataSet &dataSet, const TChoiceLook &look)
{
    // The dataset is only shown through this shell: the one that it has keeps it, now and afterwards.
    auto *const rows = qobject_cast<TJClientDataSet *>(&dataSet);
    const auto giveBack = [rows, owner = rows ? rows->Shell() : nullptr] {
        if (rows)
            rows->SetShell(owner);
    };
    const auto afterwards = qScopeGuard(giveBack);
    TClientDataSetBrowseShell shell;
    shell.SetDataSet(&dataSet);
    giveBack();
    return EDBChoiceExecute(caption, shell, look);
}

bool EDBChoiceExecuteChecked(const QString &caption, TPersistentDataSetShell &shell, const TChoiceLook &look)
{
    TEDBChoice dialog(caption, shell);
    dialog.SetCheckMode(look.NeedsTick);
    return Run(dialog, look);
}

bool EDBChoiceExecuteEditable(const QString &caption, TClientDataSetBrowseShell &shell, const QString &editableText,
                              const TChoiceLook &look)
{
    TField *const checked = shell.FindField(shell.CheckFieldName);
    if (!checked)
        return false;
    QList<QPointer<TField>> changed;
    for (TField *const field : shell.GetDataSet()->Fields()) {
        const bool locked = field != checked && !field->FieldName().contains(editableText, Qt::CaseInsensitive);
        if (field->ReadOnly() != locked) {
            field->SetReadOnly(locked);
            changed += field;
        }
    }
    checked->SetVisible(false);
    const auto restore = qScopeGuard([&] {
        for (TField *const field : changed)
            if (field)
                field->SetReadOnly(!field->ReadOnly());
    });
    const TDataSource rows(nullptr, shell.GetDataSet());
    QObject::connect(&rows, &TDataSource::DataChange, &rows, [checked](TField *typed) {
        if (typed && typed != checked && !typed->ReadOnly() && typed->AsDecimal() > 0 && checked->AsInteger() == 0)
            checked->SetValue(1); // whoever types a quantity wants it
    });
    TEDBChoice dialog(caption, shell);
    dialog.SetCheckMode();
    dialog.SetEditable();
    dialog.OfferDelete();
    return Run(dialog, look);
}

bool EDBChoiceExecuteDeletable(const QString &caption, TPersistentDataSetShell &shell, const TChoiceLook &look)
{
    TEDBChoice dialog(caption, shell);
    dialog.SetEditable();
    dialog.OfferDelete();
    return Run(dialog, look);
}
