#include "TOvraReg.h"

/// The name as it stands among those there are.
static QString Known(const QString &name, const QStringList &names)
{
    for (const QString &known : names) {
        if (known.compare(name, Qt::CaseInsensitive) == 0)
            return known;
    }
    return name;
}

TOvraReg::TOvraReg(const QString &path, const QString &program)
{
    for (const QString &group : (program + u'\\' + path).split('\\', Qt::SkipEmptyParts))
        FSettings.beginGroup(Known(group, FSettings.childGroups()));
}

/// A path may have one value without a key of its own.
static QString KnownKey(const QString &key, const QSettings &settings)
{
    return Known(key.isEmpty() ? QStringLiteral("<DefaultKey>") : key, settings.childKeys());
}

QVariant TOvraReg::Read(const QString &key, const QVariant &value)
{
    const QVariant stored = FSettings.value(KnownKey(key, FSettings));
    if (!stored.isValid())
        Write(key, value);
    return stored.isValid() ? stored : value;
}

void TOvraReg::Write(const QString &key, const QVariant &value)
{
    FSettings.setValue(KnownKey(key, FSettings), value);
}
