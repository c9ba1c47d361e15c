#pragma once

#include "SqlScript.h"
#include "framework/props/TStoredComponent.h"

/// Statements that somebody has written, one of them the current one. They are kept in his profile or in files *.sqh.
class TSQLTextHistory : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(TCollection *SQLTextCollection READ Statements)
    Q_PROPERTY(int Current READ Current WRITE SetCurrent)
public:
    Q_INVOKABLE explicit TSQLTextHistory(QObject *owner = nullptr) : TStoredComponent(owner) {}

    static QString GetFileExtension() { return QStringLiteral(".sqh"); }
    static bool IsHistoryFile(const QString &fileName)
    {
        return fileName.endsWith(GetFileExtension(), Qt::CaseInsensitive);
    }

    TSQLTextCollection SQLTextCollection;
    /// -1 without any statement.
    int Current() const
    {
        return SQLTextCollection.Count() == 0 ? -1 : qBound(0, FCurrent, SQLTextCollection.Count() - 1);
    }
    void SetCurrent(int index) { FCurrent = index; }
    /// The text of the current entry.
    QString GetSQLText() const { return Current() < 0 ? QString() : SQLTextCollection[Current()].Text(); }
    void SetSQLText(const QString &sql);

private:
    TCollection *Statements() { return &SQLTextCollection; }

    int FCurrent = 0;
};
