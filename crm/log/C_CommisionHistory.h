#pragma once

#include "C_ComsLog.h"

/// What one save has to tell about one event: the entries of its log, and the block that goes to the top of the history
/// which the event itself keeps as formatted text (Log_memo).
struct TCommisionChanges
{
    QList<TLogEntry> Entries;
    QStringList Lines;
    QString Comment;

    /// Ticked as public, it makes the changes that come with it public too, also when it says nothing. A private one stays out of the history, which
    /// everybody reads.
    void AddComment(const QString &text, TLogFlags flags);
};

/// Compares the current row with what it was.
TCommisionChanges DescribeCommisionChanges(const TDataSet &row, TUpdateStatus status);
/// The lines and the comment, under the time and the user's name.
void WriteCommisionHistory(const QString &event, const TCommisionChanges &changes);

/// The history with a further block at its top.
QString ExtendHistory(const QString &history, const QString &heading, const QStringList &lines, const QString &comment);
