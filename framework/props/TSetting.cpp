#include "TSetting.h"

static QList<const TSettingBase *> &DeclaredSettings()
{
    static QList<const TSettingBase *> settings;
    return settings;
}

TSettingBase::TSettingBase(TSettingType type, const char *path, const char *key, const QVariant &value)
    : Type(type), Path(path), Key(key), Default(value)
{
    DeclaredSettings() += this;
}

const QList<const TSettingBase *> &TSettingBase::All()
{
    return DeclaredSettings();
}

QVariant TSettingBase::Value(std::optional<int> year) const
{
    if (!SettingsRegistry)
        return Default;
    return SettingsRegistry->OfYear(year.value_or(SettingsRegistry->Year())).Read(Type, Key, Default, Path);
}

void TSettingBase::SetValue(const QVariant &value) const
{
    SettingsRegistry->Write(Type, Key, value, Path);
}
