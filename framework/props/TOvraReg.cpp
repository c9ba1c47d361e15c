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

TOvraReg::TOvraReg(const QString &path)
{
    for (const QString &group : ("Ovra\\" + path).split('\\', Qt::SkipEmptyParts))
        FSettings.beginGroup(Known(group, FSettings.childGroups()));
}

QVariant TOvraReg::Read(const QString &key, const QVariant &value)
{
    const QVariant stored = FSettings.value(Known(key, FSettings.childKeys()));
    if (!stored.isValid())
        Write(key, value);
    return stored.isValid() ? stored : value;
}

void TOvraReg::Write(const QString &key, const QVariant &value)
{
    FSettings.setValue(Known(key, FSettings.childKeys()), value);
}
