#pragma once

#include <QSqlRecord>

#include <functional>
#include <memory>

#include "platform/data/EError.h"

/// The outside database has not begun with a statement: nothing of it can have happened there.
class EOutsideNotBegun : public EDatabaseError
{
public:
    using EDatabaseError::EDatabaseError;
};

/// The rows that an outside database has answered with, all of them.
class TOutsideRows
{
public:
    /// The first call leads to the first row.
    bool next() { return ++FRow < FRows.size(); }
    const QSqlRecord &record() const { return FRecord; }
    QVariant value(int column) const { return FRows[FRow].value(column); }
    QVariant value(const QString &column) const { return value(FRecord.indexOf(column)); }

private:
    friend class TOutsideDatabase;
    QSqlRecord FRecord;
    QList<QVariantList> FRows;
    qsizetype FRow = -1;
};

class QSqlDatabase;
class QSqlQuery;
struct TOutsideConnection;

/// A database of another maker's program, reached through Qt's ODBC driver by a data source named in the settings. Its
/// errors have the driver's own words. Values are bound; a TDecimal travels as its text, an empty QVariant as NULL.
class TOutsideDatabase
{
public:
    /// `source`: the name of one of this workstation's data sources, perhaps with
    /// ";UID=...;PWD=...;DATABASE=...;DBQ=...".
    explicit TOutsideDatabase(QString source, QString user = {}, QString password = {});
    ~TOutsideDatabase(); // closes, and takes back what was not committed
    TOutsideDatabase(const TOutsideDatabase &) = delete;
    TOutsideDatabase &operator=(const TOutsideDatabase &) = delete;

    void Open(); // may be called again
    void Close();
    bool IsOpen() const { return FConnection != nullptr; }

    /// Asked again and again while the other server is called or works, which the windows survive; true ends that and
    /// raises EAbort. A server that does not even answer to that is left alone.
    std::function<bool()> Cancelled;

    TOutsideRows Query(const QString &sql, const QVariantList &values = {});
    /// How many rows it touched.
    int Execute(const QString &sql, const QVariantList &values = {});

    /// All that the work writes, or nothing of it when it raises.
    void Together(const std::function<void()> &work);

private:
    void Run(const std::function<void()> &work, const std::function<void()> &stop = {});
    void Run(const QString &sql, const QVariantList &values, const std::function<void(QSqlQuery &query)> &work);
    void Turn(bool (QSqlDatabase::*what)(), const std::function<void()> &stop = {});

    const QString FSource, FUser, FPassword;
    std::shared_ptr<TOutsideConnection> FConnection;
};
