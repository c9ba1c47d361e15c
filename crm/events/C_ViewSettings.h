#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What a list window shows, as the one row of a dataset in memory, so that ordinary controls can be bound to it by
/// DS().
class TGUIViewSettingsPersist : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    /// Called after every post. Apply says that something has changed and the list should follow.
    std::function<void(bool apply)> OnSettingsChanged;

    /// A name that is no option's changes nothing.
    void SetValue(const QString &name, const QVariant &value, bool notify = true);
    int GetInteger(const QString &name) const { return FieldByName(name)->AsInteger(); }
    /// Inside OnSettingsChanged: whether this post has changed it.
    bool IsChanged(const QString &name) const { return FChanged.contains(name, Qt::CaseInsensitive); }
    void NotifyChanged(bool apply);

protected:
    /// The options with their first values, whose types they have.
    explicit TGUIViewSettingsPersist(const QList<std::pair<QString, QVariant>> &options);

    void AfterPostHook() override;

private:
    QStringList FChanged;
    bool FSilent = false;
};

/// Of the lists of events. Rodzaj holds a kind times 1000 plus its sub-kind.
class TGUIComsViewSettings : public TGUIViewSettingsPersist
{
    Q_OBJECT
public:
    static constexpr int AllKinds = -1000;

    TGUIComsViewSettings()
        : TGUIViewSettingsPersist({{"Rodzaj", AllKinds}, {"Szuflada", 0}, {"StatusView", 0}, {"KancelariaView", 0}})
    {
    }
};
