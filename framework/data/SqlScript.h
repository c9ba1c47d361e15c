#pragma once

#include <QStringList>

#include "TBxParams.h"
#include "framework/props/TCollection.h"

class TParams;
class TSQLConnection;

/// One statement of a script.
class TSQLTextItem
{
    Q_GADGET
    Q_PROPERTY(QStringList Sql MEMBER Sql)
    Q_PROPERTY(TJSQLType SQLType MEMBER SQLType)
public:
    enum TJSQLType {
        sqlQuery,     // reads rows
        sqlExecute,   // does something
        sqlMetaQuery, // tells about the server: SHOW, DESCRIBE
        sqlUnknown
    };
    Q_ENUM(TJSQLType)

    QStringList Sql;
    TJSQLType SQLType = sqlQuery;

    QString Text() const { return Sql.join(u'\n'); }
    /// Told by the statement's first word.
    static TJSQLType TypeOf(const QString &sql);
};

class TSQLTextCollection : public TCollectionOf<TSQLTextItem>
{
public:
    /// Adds the statements of a script, which are separated by ";".
    void SplitScript(const QString &script);
    void AddStatement(const QString &sql);
};

/// What a script wants to have filled in, each name once.
struct TSQLNames
{
    QStringList Params;       // written ":name"
    QStringList Placeholders; // written "#name#"
};
TSQLNames NamesInScript(const QString &script);

/// Runs the statements of a script that do something and leaves out its queries. Placeholders (#name#) and parameters
/// (:name) get their values. Returns the rows of the last statement, -1 when none ran; one that fails ends the run.
qint64 ExecuteSQLScript(TSQLConnection &connection, const QString &script, const TBxParams &placeholders,
                        const TParams &params);
