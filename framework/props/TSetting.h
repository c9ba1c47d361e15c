#pragma once

#include "TDRegOvra.h"

/// What every setting has, whatever its type.
class TSettingBase
{
public:
    TSettingBase(const TSettingBase &) = delete;
    TSettingBase &operator=(const TSettingBase &) = delete;

    /// All that the program declares. A test holds them against the database's fixed rows, and against each other.
    static const QList<const TSettingBase *> &All();

    const TSettingType Type;
    const QString Path, Key;
    const QVariant Default;

protected:
    TSettingBase(TSettingType type, const char *path, const char *key, const QVariant &value);
    /// The default while the program has no database.
    QVariant Value(std::optional<int> year = {}) const;
    void SetValue(const QVariant &value) const;
};

/// A setting of the company. It is declared once, beside the rule that it steers, with its path, key and default:
///
///     static const TSetting<bool> ChecksTwinSymbols("OPNGINFOPATH", "KontrolaPowtorzeniaSymboluTowarowego", true);
///     if (ChecksTwinSymbols())
///
/// One that several sources read stands "inline" in a header. Types: bool, int, TDecimal, QString, QDate, QTime and
/// QByteArray; long texts are a TMemoSetting.
template <class T, TSettingType Kind = std::is_same_v<T, bool>         ? stBool
                                       : std::is_same_v<T, int>        ? stInteger
                                       : std::is_same_v<T, TDecimal>   ? stFloat
                                       : std::is_same_v<T, QDate>      ? stDate
                                       : std::is_same_v<T, QTime>      ? stTime
                                       : std::is_same_v<T, QByteArray> ? stBlob
                                                                       : stString>
class TSetting : public TSettingBase
{
public:
    TSetting(const char *path, const char *key, const T &value)
        : TSettingBase(Kind, path, key, QVariant::fromValue(value))
    {
    }

    T operator()() const { return Value().template value<T>(); }
    /// The value that another accounting year has.
    T OfYear(int year) const { return Value(year).template value<T>(); }
    /// Sets the value for everybody, at once.
    void Set(const T &value) const { SetValue(QVariant::fromValue(value)); }
};

using TMemoSetting = TSetting<QString, stMemo>;
