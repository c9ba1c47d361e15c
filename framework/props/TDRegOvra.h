#pragma once

#include <QDate>
#include <QVariant>

#include <memory>

#include "platform/data/TDecimal.h"

class TSQLConnection;

/// What a setting is, which tells the column of its value.
enum TSettingType { stString, stInteger, stBool, stFloat, stDate, stTime, stMemo, stBlob };

/// The company's settings as one accounting year sees them: its own values first, then those of year 0, which serve
/// every year. Keys and paths are compared without regard to case.
class TSettingsOfYear
{
public:
    // A setting that nobody has stored yet is stored with the value its first reader gives.
    QString ReadString(const QString &key, const QString &value = {}, const QString &path = {}) const
    {
        return Read(stString, key, value, path).toString();
    }
    /// Texts of any length.
    QString ReadMemo(const QString &key, const QString &value = {}, const QString &path = {}) const
    {
        return Read(stMemo, key, value, path).toString();
    }
    int ReadInteger(const QString &key, int value = 0, const QString &path = {}) const
    {
        return Read(stInteger, key, value, path).toInt();
    }
    bool ReadBool(const QString &key, bool value = false, const QString &path = {}) const
    {
        return Read(stBool, key, value, path).toBool();
    }
    TDecimal ReadFloat(const QString &key, const TDecimal &value = 0, const QString &path = {}) const
    {
        return Read(stFloat, key, QVariant::fromValue(value), path).value<TDecimal>();
    }
    QDate ReadDate(const QString &key, QDate value = {}, const QString &path = {}) const
    {
        return Read(stDate, key, value, path).toDate();
    }
    QTime ReadTime(const QString &key, QTime value = {}, const QString &path = {}) const
    {
        return Read(stTime, key, value, path).toTime();
    }
    QByteArray ReadBlob(const QString &key, const QByteArray &value = {}, const QString &path = {}) const
    {
        return Read(stBlob, key, value, path).toByteArray();
    }

    // Saved at once, for this year alone.
    void WriteString(const QString &key, const QString &value, const QString &path = {})
    {
        Write(stString, key, value, path);
    }
    void WriteMemo(const QString &key, const QString &value, const QString &path = {})
    {
        Write(stMemo, key, value, path);
    }
    void WriteInteger(const QString &key, int value, const QString &path = {}) { Write(stInteger, key, value, path); }
    void WriteBool(const QString &key, bool value, const QString &path = {}) { Write(stBool, key, value, path); }
    void WriteFloat(const QString &key, const TDecimal &value, const QString &path = {})
    {
        Write(stFloat, key, QVariant::fromValue(value), path);
    }
    void WriteDate(const QString &key, QDate value, const QString &path = {}) { Write(stDate, key, value, path); }
    void WriteTime(const QString &key, QTime value, const QString &path = {}) { Write(stTime, key, value, path); }
    void WriteBlob(const QString &key, const QByteArray &value, const QString &path = {})
    {
        Write(stBlob, key, value, path);
    }

    QVariant Read(TSettingType type, const QString &key, const QVariant &value, const QString &path) const;
    void Write(TSettingType type, const QString &key, const QVariant &value, const QString &path);

    int Year() const { return FYear; }

protected:
    friend class TDRegOvra;
    class TTable;

    TSettingsOfYear(std::shared_ptr<TTable> table, int year) : FTable(std::move(table)), FYear(year) {}

    std::shared_ptr<TTable> FTable;
    int FYear;
};

/// The company's settings, shared by all workstations. They are read once as a whole and answered from memory; what
/// others have changed since is seen after Refresh.
class TDRegOvra : public TSettingsOfYear
{
public:
    explicit TDRegOvra(TSQLConnection &connection);

    void Refresh();
    bool KeyExists(const QString &key, const QString &path = {}) const;

    void SetYear(int year) { FYear = year; }
    TSettingsOfYear OfYear(int year) const { return TSettingsOfYear(FTable, year); }

    /// Writes the company's data, with codes turned into names, to where printouts look for it.
    void LoadOwnerCompanyData();
};

/// Null until the program has its database.
extern TDRegOvra *SettingsRegistry;
