#pragma once

#include <QSqlDatabase>
#include <QSqlQuery>

#include <functional>
#include <future>

#include "platform/data/EError.h"

/// The outside database has not begun with a statement: nothing of it can have happened there.
class EOutsideNotBegun : public EDatabaseError
{
public:
    using EDatabaseError::EDatabaseError;
};

/// The rows that an outside database answers with. A row that cannot be fetched raises: it is never the end of the
/// rows.
class TOutsideRows : public QSqlQuery
{
public:
    explicit TOutsideRows(QSqlQuery query) : QSqlQuery(std::move(query)) {}
    bool next();
};

class TOutsideValues;

/// A database of another maker's program, reached through Qt's ODBC driver by a data source named in the settings. Its
/// errors have the driver's own words. Values are bound; a TDecimal travels as its text, an empty QVariant as NULL.
class TOutsideDatabase
{
public:
    /// `source`: a data source's name, or a whole connection string ("DRIVER=...;...").
    explicit TOutsideDatabase(QString source, QString user = {}, QString password = {});
    ~TOutsideDatabase(); // closes, and takes back what was not committed
    TOutsideDatabase(const TOutsideDatabase &) = delete;
    TOutsideDatabase &operator=(const TOutsideDatabase &) = delete;

    void Open(); // may be called again
    void Close();
    bool IsOpen() const { return FDatabase.isOpen(); }

    /// Asked again and again while the other server is called or works, which the windows survive; true ends that and
    /// raises EAbort.
    std::function<bool()> Cancelled;

    TOutsideRows Query(const QString &sql, const QVariantList &values = {});
    /// How many rows it touched.
    int Execute(const QString &sql, const QVariantList &values = {});

    void Begin();
    void Commit();
    void Rollback();
    /// All that the work writes, or nothing of it when it raises.
    void Together(const std::function<void()> &work);

private:
    void Connect();
    void Wait(const std::future<bool> &done, const std::function<void()> &cancel) const;
    TOutsideValues Prepare(QSqlQuery &query, const QString &sql, const QVariantList &values);
    bool Run(void *statement, const std::function<bool()> &work) const;

    const QString FSource, FUser, FPassword;
    QString FName; // of the connection
    QSqlDatabase FDatabase;
};
