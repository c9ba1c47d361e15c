#include "TDRegOvra.h"

#include <QVariantList>

#include "IEventLog.h"
#include "Values.h"

#include "framework/data/JDB.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

TDRegOvra *SettingsRegistry = nullptr;

static const QString Root = QStringLiteral("Ovra\\SYSTEM\\VEROLAN");

/// The columns of values and what IdVal calls them, in the order of TSettingType.
static const struct
{
    const char *Column;
    int Code;
} Types[] = {{"ValueA", 1}, {"ValueI", 3},  {"ValueB", 5},  {"ValueN", 6},
             {"ValueD", 9}, {"ValueT", 10}, {"ValueX", 16}, {"ValueBlob", 17}};

// ---- Who changed what

/// The place of the settings in the log, and what is done there.
static constexpr int SettingsPlace = 301, Applied = 5;

/// A setting as the log shows it; pictures are too large for that.
static QString LoggedText(const QVariant &value)
{
    const bool isBlob = value.typeId() == QMetaType::QByteArray;
    return isBlob ? QStringLiteral("%1 B").arg(value.toByteArray().size()) : PlainText(value);
}

static void LogChange(const QString &guid, const QVariantList &setting, const QVariant &old, const QVariant &value)
{
    if (!EventLog || (old.isValid() && LoggedText(old) == LoggedText(value)))
        return;
    static constexpr std::pair<const char *, const char *> fields[] = {
        {"idpath", "Ścieżka"}, {"idkey", "Klucz"}, {"Rok", "Rok"}, {"Value", "Wartość"}};
    TClientDataSet row;
    for (const auto &[name, label] : fields)
        CreateDataSetField<TStringField>(&row, name, fkData, {}, QString::fromUtf8(label));
    row.CreateDataSet();
    row.Append();
    row.SetFieldValues("idpath;idkey;Rok", setting);
    if (old.isValid()) {
        row["Value"]->SetValue(LoggedText(old));
        row.Post();
        row.MergeChangeLog();
        row.Edit();
    }
    row["Value"]->SetValue(LoggedText(value));
    row.Post();
    EventLog->WriteDelta(SettingsPlace, Applied, row, QStringLiteral("IReg"), guid);
}

// ---- The table in memory

class TSettingsOfYear::TTable : public std::enable_shared_from_this<TTable>
{
public:
    explicit TTable(TSQLConnection &connection) : FConnection(connection) {}

    void Load();
    bool Exists(const QString &path, const QString &key);
    /// An invalid value when the setting has none.
    QVariant Find(TSettingType type, const QString &path, const QString &key, int year);
    /// Stores the value unless there is one by now; gives what stands in the table, perhaps a colleague's.
    QVariant Settle(TSettingType type, const QString &path, const QString &key, int year, const QVariant &value);
    void Write(TSettingType type, const QString &path, const QString &key, int year, const QVariant &value);

    TSQLConnection &Connection() const { return FConnection; }

private:
    using TRow = std::array<QVariant, std::size(Types)>;

    static QString KeyOf(const QString &path, const QString &key) { return path.toLower() + '\n' + key.toLower(); }
    QMap<int, TRow> &Years(const QString &path, const QString &key);
    /// Gives the last row.
    TRow Keep(const TSqlResult &result);
    /// Gives the row's key and the value that stands in it.
    std::pair<QString, QVariant> Store(TSettingType type, const QString &path, const QString &key, int year,
                                       const QVariant &value, const char *replacement);

    TSQLConnection &FConnection;
    bool FLoaded = false;
    QHash<QString, QMap<int, TRow>> FRows;
};

void TSettingsOfYear::TTable::Load()
{
    const auto rows = FConnection.Select("SELECT * FROM IReg");
    FRows.clear();
    Keep(*rows);
    FLoaded = true;
}

TSettingsOfYear::TTable::TRow TSettingsOfYear::TTable::Keep(const TSqlResult &result)
{
    const int path = result.ColumnOf("idpath"), key = result.ColumnOf("idkey"), year = result.ColumnOf("Rok");
    std::array<int, std::size(Types)> columns;
    for (size_t i = 0; i < columns.size(); ++i)
        columns[i] = result.ColumnOf(Types[i].Column);
    TRow values;
    for (const TSqlResult::TRow row : result.Rows()) {
        for (size_t i = 0; i < columns.size(); ++i)
            values[i] = result.Value(row, columns[i]);
        values[stFloat] = QVariant::fromValue(TDecimal::FromDouble(values[stFloat].toDouble()));
        FRows[KeyOf(result.Value(row, path).toString(), result.Value(row, key).toString())].insert(
            result.Value(row, year).toInt(), values);
    }
    return values;
}

QMap<int, TSettingsOfYear::TTable::TRow> &TSettingsOfYear::TTable::Years(const QString &path, const QString &key)
{
    if (!FLoaded)
        Load();
    return FRows[KeyOf(path, key)];
}

bool TSettingsOfYear::TTable::Exists(const QString &path, const QString &key)
{
    return !Years(path, key).isEmpty();
}

QVariant TSettingsOfYear::TTable::Find(TSettingType type, const QString &path, const QString &key, int year)
{
    return Years(path, key).value(year)[type];
}

/// One statement whether the row is there or not: two workstations may meet at the same missing setting.
std::pair<QString, QVariant> TSettingsOfYear::TTable::Store(TSettingType type, const QString &path, const QString &key,
                                                            int year, const QVariant &value, const char *replacement)
{
    const QString column = Types[type].Column;
    const QString sql =
        QStringLiteral("INSERT INTO IReg (GUID, idpath, idkey, Rok, IdVal, %1) VALUES (?, ?, ?, ?, ?, ?) "
                       "ON DUPLICATE KEY UPDATE %1 = %2 RETURNING *");
    const auto stored = FConnection.Select(TSqlText(sql.arg(column, QString(replacement).arg(column)),
                                                    {NewGUIDString(), path, key, year, Types[type].Code, value}));
    const TRow values = Keep(*stored);
    if (FConnection.InTransaction())
        TSaveScope::AfterRollback(FConnection, [table = shared_from_this()] { table->FLoaded = false; });
    return {stored->Value(stored->Rows()[0], stored->ColumnOf("GUID")).toString(), values[type]};
}

QVariant TSettingsOfYear::TTable::Settle(TSettingType type, const QString &path, const QString &key, int year,
                                         const QVariant &value)
{
    const QVariant known = Find(type, path, key, year);
    if (known.isValid() || !value.isValid())
        return known;
    try {
        return Store(type, path, key, year, value, "IFNULL(%1, VALUES(%1))").second;
    } catch (const EDatabaseError &) {
        // Whoever reads a setting gets its value, also while the table cannot be written.
        return Years(path, key)[year][type] = value;
    }
}

void TSettingsOfYear::TTable::Write(TSettingType type, const QString &path, const QString &key, int year,
                                    const QVariant &value)
{
    try {
        const QVariant old = Find(type, path, key, year);
        TSaveScope save(FConnection);
        const auto [guid, stored] = Store(type, path, key, year, value, "VALUES(%1)");
        LogChange(guid, {path, key, year}, old, stored);
        save.Commit();
    } catch (const EDatabaseError &error) {
        throw EDatabaseError(QStringLiteral("Błąd w zapisie do bazy !\n") + error.Message());
    }
}

// ---- One year

static QString FullPath(const QString &path)
{
    return path.isEmpty() ? Root : Root + '\\' + path;
}

/// Qt holds an empty date as a value.
static QVariant WithoutEmptyDate(const QVariant &value)
{
    const bool isDate = value.typeId() == QMetaType::QDate || value.typeId() == QMetaType::QTime;
    return isDate && value.toString().isEmpty() ? QVariant() : value;
}

QVariant TSettingsOfYear::Read(TSettingType type, const QString &key, const QVariant &value, const QString &path) const
{
    const QString fullPath = FullPath(path);
    const QVariant own = FTable->Find(type, fullPath, key, FYear);
    if (own.isValid())
        return own;
    const QVariant common = FTable->Settle(type, fullPath, key, 0, WithoutEmptyDate(value));
    return FYear ? FTable->Settle(type, fullPath, key, FYear, common) : common;
}

void TSettingsOfYear::Write(TSettingType type, const QString &key, const QVariant &value, const QString &path)
{
    FTable->Write(type, FullPath(path), key, FYear, value);
}

// ---- The company's settings

TDRegOvra::TDRegOvra(TSQLConnection &connection) : TSettingsOfYear(std::make_shared<TTable>(connection), 0) {}

void TDRegOvra::Refresh()
{
    FTable->Load();
}

bool TDRegOvra::KeyExists(const QString &key, const QString &path) const
{
    return FTable->Exists(FullPath(path), key);
}

// ---- The company's own data

static const QString CompanyData = QStringLiteral("DaneFirmy");
static const QString Owner = QStringLiteral("Owner");

/// Copied as they are. What the company never entered is taken from an older key under "Owner".
static const struct
{
    const char *Key, *OlderKey;
} OwnerTexts[] = {{"Pelna_nazwa", "Name"},
                  {"Nazwa_skrocona", "Nazwa_skrocona"},
                  {"NIP", "NIP"},
                  {"REGON", "Regon"},
                  {"EKD", nullptr},
                  {"Ulica", "Address"},
                  {"Nr_domu", "Nr_domu"},
                  {"Nr_lokalu", "Nr_lokalu"},
                  {"Kod_poczt", "Code"},
                  {"Skr_poczt", nullptr},
                  {"Telefon", "OurPhone"},
                  {"Teleks", nullptr},
                  {"Faks", "OurFax"},
                  {"Numer_konta", nullptr},
                  {"Organ_rejestrowy", nullptr},
                  {"Nazwa_rejestru", nullptr},
                  {"Numer_w_rejestrze", nullptr}};

static const char *const OwnerDates[] = {"Data_rozp_dzialalnosci", "Data_rejestracji"};

/// Codes that become names. A code without a name is replaced by the older key, which holds a name, or a code where it
/// is a number.
static const struct
{
    const char *Key;
    TSettingType Type;
    const char *NameOfCode;
    const char *OlderKey;
    TSettingType OlderType;
} OwnerCodes[] = {
    {"Kraj", stString, "SELECT NAZWA FROM Kraje WHERE idn_kraju = ?", "Kraj", stString},
    {"Miasto", stInteger, "SELECT NazwaMiasta FROM Miasta WHERE idn = ?", "Miasto", stString},
    {"Poczta", stInteger, "SELECT NazwaMiasta FROM Miasta WHERE idn = ?", nullptr, stString},
    {"Powiat", stInteger, "SELECT powiat FROM powiaty WHERE idn = ?", "Powiat", stInteger},
    {"Gmina", stInteger, "SELECT Gmina FROM gminy WHERE idn = ?", "Gmina", stInteger},
    {"Wojewodztwo", stInteger,
     "SELECT ELT(?, 'dolnośląskie', 'kujawsko-pomorskie', 'lubelskie', 'lubuskie', 'łódzkie', 'małopolskie', "
     "'mazowieckie', 'opolskie', 'podkarpackie', 'podlaskie', 'pomorskie', 'śląskie', 'świętokrzyskie', "
     "'warmińsko-mazurskie', 'wielkopolskie', 'zachodniopomorskie')",
     "Wojewodztwo", stInteger},
    {"Bank", stString, "SELECT CONCAT(nazwa, oddzial) FROM bankidef WHERE GUID = ?", "Bank", stString},
    {"Urzad_skarbowy", stString, "SELECT nazwa FROM US WHERE GUID = ?", "Urzad_skarbowy", stString},
    {"Urzad_skarbowy_zlec_obc", stString, "SELECT nazwa FROM US WHERE GUID = ?", "Urzad_skarbowy", stString},
};

void TDRegOvra::LoadOwnerCompanyData()
{
    TSQLConnection &connection = FTable->Connection();
    const auto code = [this](TSettingType type, const char *key, const QString &path) {
        return Read(type, key, type == stInteger ? QVariant(0) : QVariant(QString()), path);
    };
    const auto nameOf = [&](const char *sql, const QVariant &value) {
        const auto names = connection.Select(TSqlText(sql, value));
        return names->RowCount() ? names->Value(names->Rows()[0], 0).toString() : QString();
    };
    const auto write = [this](const char *key, const QString &text) {
        WriteString(QStringLiteral("O_") + key, text, Owner);
    };

    TSaveScope save(connection);
    for (const auto &[key, olderKey] : OwnerTexts) {
        const bool entered = !olderKey || KeyExists(key, CompanyData);
        write(key, entered ? ReadString(key, {}, CompanyData) : ReadString(olderKey, {}, Owner));
    }
    for (const char *const key : OwnerDates)
        WriteDate(QStringLiteral("O_") + key, ReadDate(key, QDate::currentDate(), CompanyData), Owner);
    for (const auto &[key, type, nameOfCode, olderKey, olderType] : OwnerCodes) {
        QString name = nameOf(nameOfCode, code(type, key, CompanyData));
        if (name.isEmpty() && olderKey) {
            const QVariant older = code(olderType, olderKey, Owner);
            name = olderType == stInteger ? nameOf(nameOfCode, older) : older.toString();
        }
        write(key, name);
    }
    save.Commit();
}
