#pragma once

#include <QSet>
#include <QString>

#include <memory>

#include "platform/data/TSqlText.h"

class TClientDataSet;
class TDataSet;

// How the program speaks to the server's edit buffer. Branches work over slow links, so whatever belongs together goes
// there in one trip.

/// Statements that change the buffer, parted by ";": all of them hold, or none.
void ChangeBuffer(const TSqlText &statements);
/// Runs statements on the buffer, one of which answers with rows.
std::unique_ptr<TClientDataSet> ReadBuffer(const TSqlText &statements);

/// What the server has to say before it goes on.
struct TServerMessage
{
    QString Text, How, Effect, Field; // which it is about, if it says that

    bool Refuses() const { return Effect == u"Stop" || Effect == u"ReadOnly"; }
    /// A question is answered, and true otherwise.
    bool Show(bool defaultYes = true) const;
};
QList<TServerMessage> ReadMessages(const TSqlText &statements);
/// Runs statements that only ask: outside a save nothing of what they write is kept.
QList<TServerMessage> TryBuffer(const TSqlText &statements);
/// Answers with those that wait for the document: "handle.init", "handle.BEFORE,handle.AFTER"...
TSqlText WaitingMessages(const QString &document, const QString &events);

/// What was posted into these rows and the server does not have yet, as statements that others follow. To send them
/// twice does no harm. Those of a document in memory were read from another table.
TSqlText UnsentRows(TClientDataSet &rows, const QString &table, const QString &readFrom = {});
/// The current row as it stands while it is typed, as a statement that others follow. Once written, a column is written
/// until the row is posted or given up: what was typed back is taken back.
TSqlText TypedRow(const TDataSet &rows, const QString &table, QSet<QString> &columns);
/// Sends them with what follows from them, and gives the answer. The document is marked, and held, before its rows. A
/// refusal calls the column as people know it, and leaves them unsent.
std::unique_ptr<TClientDataSet> SendUnsent(TClientDataSet &rows, const QString &document, const TSqlText &statements);
/// Within the save of a document in memory: its rows go into the server's copy by these statements, in one trip, and
/// count as saved.
void LendRows(TClientDataSet &rows, const TSqlText &statements);
