#pragma once

#include <QSet>
#include <QTimer>

#include "framework/forms/TActionCore.h"

class TDataSource;
class TShlComsPersist;

// The commands that every list of events has for its current one.

/// The list that people work in just now.
using TEventRow = std::function<TShlComsPersist &()>;

/// A command that needs a row.
TCommand ForEvent(const TEventRow &row, TCommand command);
/// "Osoby zdarzenia...", F8
TCommand EventPersonsCommand(const TEventRow &row, const Right &needs);
/// "Zdarzenia podległe" and "Podłączne do..."
QList<TCommand> EventLinkCommands(const TEventRow &row, const Right &needs);
TCommand EventDocumentsCommand(const TEventRow &row, const QString &caption, const QString &key = {});
/// "Wyślij e-maila" and "Wybierz numer", to those who have to do with it.
QList<TCommand> EventContactCommands(const TEventRow &row);
/// By the wizard of statuses, which proposes that one. What it has made to follow the event is told to the function.
TCommand EventStatusCommand(const TEventRow &row, const QString &caption, const QString &key, const Right &needs,
                            int status, const std::function<void(const QString &made)> &follow = {});

/// An event that somebody looks at for three seconds has been read, unless he has marked it as unread himself.
class TEventReader : public QObject
{
public:
    /// The window is in sight while people look at its rows.
    TEventReader(QWidget *window, const TEventRow &row, const TDataSource &rows);

    void Mark(bool read);
    /// "Oznacz jako przeczytane", "Oznacz jako nie przeczytane"
    QList<TCommand> Commands();

private:
    const TEventRow FRow;
    QSet<QString> FKeptUnread;
    QTimer FTimer;
};
