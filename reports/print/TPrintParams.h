#pragma once

#include <QHash>
#include <QString>

/// What callers and sections say about a printout: names with their values, as "name=value" lines. Capital and small
/// letters of names are the same.
class TPrintParams
{
public:
    TPrintParams() = default;
    explicit TPrintParams(const QString &text, QChar separator = u'\n')
    {
        for (const QString &line : text.split(separator, Qt::SkipEmptyParts)) {
            const qsizetype equals = line.indexOf(u'=');
            if (equals > 0)
                Set(line.left(equals).trimmed(), line.mid(equals + 1).trimmed());
        }
    }

    /// Empty without one.
    QString operator[](const QString &name) const { return FValues.value(name.toLower()); }
    bool IsOn(const QString &name) const { return (*this)[name] == u"1"; }
    void Set(const QString &name, const QString &value) { FValues[name.toLower()] = value; }

private:
    QHash<QString, QString> FValues;
};
