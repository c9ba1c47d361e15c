#include "C_ViewSettings.h"

#include "framework/data/TJClientDataSet.h"

TGUIViewSettingsPersist::TGUIViewSettingsPersist(const QList<std::pair<QString, QVariant>> &options)
{
    auto *const row = new TJClientDataSet(this);
    for (const auto &[name, value] : options) {
        auto *const field = new TField(value.typeId() == QMetaType::Int ? ftInteger : ftString, row);
        field->SetFieldName(name);
        field->SetAlignment(Qt::AlignLeft);
        field->SetDataSet(row);
    }
    row->CreateDataSet();
    row->Append();
    for (const auto &[name, value] : options)
        row->FieldByName(name)->SetValue(value);
    row->Post();
    row->MergeChangeLog();
    SetupShell(row);
}

void TGUIViewSettingsPersist::SetValue(const QString &name, const QVariant &value, bool notify)
{
    if (!FindField(name))
        return;
    const QScopedValueRollback silent(FSilent, !notify);
    EditIfNeeded();
    FieldByName(name)->SetValue(value);
    Post();
}

void TGUIViewSettingsPersist::AfterPostHook()
{
    TClientDataSetBrowseShell::AfterPostHook();
    for (const TField *const option : GetDataSet()->Fields())
        if (option->AsString().compare(option->OldValue().toString(), Qt::CaseInsensitive) != 0)
            FChanged += option->FieldName();
    GetDataSet()->MergeChangeLog();
    NotifyChanged(!FChanged.isEmpty() && !FSilent);
}

void TGUIViewSettingsPersist::NotifyChanged(bool apply)
{
    const auto forget = qScopeGuard([this] { FChanged.clear(); });
    if (OnSettingsChanged)
        OnSettingsChanged(apply);
}
