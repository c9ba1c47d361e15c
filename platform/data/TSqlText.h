#pragma once

#include <QMetaType>
#include <QString>
#include <QVariant>
#include <QVariantList>

class TParams;

/// A value that the server gets but no log and no error message: a password, a digest, a key.
struct TSecret
{
    QString Text;
    bool operator==(const TSecret &) const = default;
};

Q_DECLARE_METATYPE(TSecret)

/// A statement or a piece of one as a value: text with gaps, and the values that fill them.
///
///     TSqlText("SELECT * FROM osoby WHERE GUID = ? AND nazwisko LIKE ?", guid, StartsWith(typed))
///
/// Pieces are joined and cut like texts; each gap keeps its value wherever it moves. The connection alone writes the
/// values in, escaped, when it sends the statement. Two are equal only with equal values.
class TSqlText
{
public:
    TSqlText() = default;
    /// SQL written in the code. With values, every "?" outside quotes and comments takes one of them, in order.
    TSqlText(const char *sql) : FText(QString::fromUtf8(sql)) {}
    template <class... V>
    TSqlText(const char *sql, const V &...values) : TSqlText(QString::fromUtf8(sql), QVariantList{ToVariant(values)...})
    {
    }
    TSqlText(const QString &sql, const QVariantList &values);
    /// SQL that the program has put together itself. Explicit: a value never becomes SQL by accident.
    explicit TSqlText(const QString &sql);

    /// One value as a piece of its own.
    static TSqlText Value(const QVariant &value);
    /// The values of an IN condition, with commas and without brackets; none give NULL, which nothing equals. A "?"
    /// filled with a list gives the same.
    static TSqlText List(const QVariantList &values) { return Value(values); }
    /// A table's or column's name in backquotes ("t.idn" gives `t`.`idn`).
    static TSqlText Name(const QString &name);
    static TSqlText Joined(const QList<TSqlText> &pieces, const char *separator);

    bool IsEmpty() const { return FText.isEmpty(); }
    /// The text with a mark in each gap. A routine that cuts and rearranges it gives its result to WithText.
    const QString &Text() const { return FText; }
    /// The same values behind another arrangement of this text; marks that are gone take their values along.
    TSqlText WithText(const QString &text) const;
    /// The values of the gaps in the order of the text.
    const QVariantList &Values() const { return FValues; }

    /// The parameters written ":name" outside quotes and comments become gaps with their values.
    TSqlText Bound(const TParams &params) const;

    /// The text as the server gets it, values written as literals.
    QByteArray ToServer() const { return Written(true); }
    /// The text for people and logs, without secrets.
    QString ToString() const { return QString::fromUtf8(Written(false)); }

    TSqlText &operator+=(const TSqlText &other);
    friend TSqlText operator+(TSqlText a, const TSqlText &b) { return a += b; }
    friend bool operator==(const TSqlText &a, const TSqlText &b)
    {
        return a.FText == b.FText && a.FValues == b.FValues;
    }

private:
    template <class V>
    static QVariant ToVariant(const V &value)
    {
        if constexpr (std::is_convertible_v<V, const char *> && !std::is_class_v<V>) // bytes stay bytes
            return QString::fromUtf8(value);
        else
            return QVariant::fromValue(value);
    }

    QByteArray Written(bool secrets) const;

    QString FText; // its marks are numbered in order
    QVariantList FValues;
};

Q_DECLARE_METATYPE(TSqlText)

/// A value as MySQL reads it: numbers bare, dates and texts quoted and escaped, bytes as x'..', nothing as NULL, lists
/// with commas. A TSqlText becomes a quoted text: that is how a routine is handed a condition.
QByteArray SqlLiteral(const QVariant &value);
/// A text's characters escaped for use between quotes.
QString MySQLEscapeString(const QString &text);

// Patterns for LIKE in which "%", "_" and "\" of the text stand for themselves.
QString EscapeLike(const QString &text);
inline QString StartsWith(const QString &text)
{
    return EscapeLike(text) + QLatin1Char('%');
}
inline QString ContainsText(const QString &text)
{
    return QLatin1Char('%') + EscapeLike(text) + QLatin1Char('%');
}
