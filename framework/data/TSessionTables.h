#pragma once

#include <QMap>
#include <QObject>
#include <QPointer>
#include <QVariant>

#include <memory>

class TSQLConnection;
class TSqlResult;

/// Temporary tables in which the server keeps what a window has chosen so far. They end with the connection: one that
/// breaks gets them again as they stood when the window was last at rest, so nobody begins anew. A window that works
/// with such tables has one of these, and names them; "@clone." stands for all variables that begin so:
///
///     const TSessionTables FSessionTables{"t_krw_orders", "t_krw_cards"};
class TSessionTables : public QObject
{
    Q_OBJECT
public:
    TSessionTables(std::initializer_list<const char *> names);

private:
    struct TTable
    {
        QString Name, Definition; // empty while there is none
        std::shared_ptr<TSqlResult> Rows;
    };

    void Keep();
    void PutBack();
    static QString DefinitionOf(const QString &name);

    const QPointer<TSQLConnection> FConnection;
    QList<TTable> FTables;
    QStringList FPrefixes;
    QMap<QString, QVariant> FVariables;
    bool FAreGone = false;
};
