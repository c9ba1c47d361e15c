#pragma once

#include <QString>

#include <optional>

/// How a text is written, place by place: "000-000-00-00;0". A place takes a digit (0, 9), a letter (L, l), either
/// (A, a) or anything (C, c); those of the second kind may stay empty. Behind ">" letters are capital, behind "<"
/// small, behind "<>" as typed. Everything else, and what follows a backslash, stands for itself; ";0" at the end says
/// that these signs are not stored.
class TEditMask
{
public:
    explicit TEditMask(const QString &mask);

    /// A stored text that does not fit is shown as it is.
    QString Shown(const QString &stored) const { return Fit(stored, true).value_or(stored); }
    /// What is stored for a text typed with the signs or without; nothing when it does not fit.
    std::optional<QString> Stored(const QString &typed) const { return Fit(typed.trimmed(), FStoresSigns); }
    /// For people: "000-000-00-00".
    QString Pattern() const;

private:
    struct TPlace
    {
        QChar Code;
        bool IsSign;
        QChar Case;
        bool Takes(QChar typed) const;
    };
    std::optional<QString> Fit(QStringView text, bool withSigns) const;

    QList<TPlace> FPlaces;
    bool FStoresSigns = true;
};
