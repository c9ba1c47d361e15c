#include "F_DBCQorvLog.h"

#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/lists/TEDBChoice.h"
#include "platform/data/TClientDataSet.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

#include "D_QorvLog.h"

TFDBCQorvLog::TFDBCQorvLog() : TFDBChild("FDBCQorvLog", siLogSys, &DQorvLog->Shell())
{
    ToolBar()->addAction(AddAction({.Caption = "Pokaż szczegóły",
                                    .Key = "F7",
                                    .Execute = [this] { ShowChanges(); },
                                    .Icon = "document-edit-decrypt-verify",
                                    .Enabled = [this] { return IsEntryOfChanges(); }}));
}

/// All there is would be too much: the user says first what he looks for.
void TFDBCQorvLog::InitView()
{
    Shell()->OpenIfClosed(DQorvLog->Shell().GUIDLink.isEmpty());
    TFDBChild::InitView();
}

bool TFDBCQorvLog::IsEntryOfChanges() const
{
    constexpr int edited = 3, applied = 5;
    const TField *const action = Shell()->HasRecords() ? Shell()->FindField("czynnosc") : nullptr;
    return action && (action->AsInteger() == edited || action->AsInteger() == applied);
}

void TFDBCQorvLog::ShowChanges()
{
    const auto changes =
        SqlWork->OpenClientDataSet({"CALL _logpo_tools('select', ?, '', '')", Shell()->KeyValueAsString()});
    // Of what somebody may not know he reads that it was changed.
    for (; !changes->Eof(); changes->Next())
        if (!HasRights((*changes)["prawa"]->AsString().split(u';', Qt::SkipEmptyParts))) {
            changes->Edit();
            for (const char *const value : {"old", "new"})
                (*changes)[value]->SetValue("(poufne)");
            changes->Post();
        }
    changes->First();
    const struct
    {
        const char *Field, *Label;
        int Width;
    } columns[] = {{"idn", nullptr, 0},
                   {"idnng", nullptr, 0},
                   {"prawa", nullptr, 0},
                   {"fld_name", "Nazwa pola w bazie danych", 20},
                   {"fld_DisplayLabel", "Pole", 24},
                   {"old", "Dotych. wartość.", 30},
                   {"new", "Nowa wartość", 30}};
    for (const auto &column : columns) {
        TField *const field = changes->FieldByName(column.Field);
        field->SetVisible(column.Label);
        if (!column.Label)
            continue;
        field->SetDisplayLabel(QString::fromUtf8(column.Label));
        field->SetDisplayWidth(column.Width);
    }
    EDBChoiceExecuteDataSet(QStringLiteral("Szczegóły zmiany"), *changes, {.Size = QSize(770, 300)});
}

void ShowLog(int place, const QString &guid)
{
    TShellLog &shell = DQorvLog->Shell();
    TFilterConteners *const filters = shell.GetFilters();
    const auto show = [&](const QString &link, int placeId, TFilterConteners *filter) {
        shell.Close();
        shell.GUIDLink = link;
        shell.ShownBy = placeId;
        shell.SetFilters(filter);
    };
    const auto everything = qScopeGuard([&] { show({}, 0, filters); });
    show(guid, place, guid.isEmpty() ? filters : nullptr);
    TFDBCQorvLog window;
    const QString caption = AppCenter->GetCaption(place);
    ShowDBChildModal(window, TFDBChild::dmOk, caption.isEmpty() ? caption : u'"' + caption + u'"');
}
