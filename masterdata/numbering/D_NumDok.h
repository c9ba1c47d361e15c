#pragma once

#include <QObject>

#include "shell/start/TModule.h"

class TDataSet;
class TField;

/// Numbers of documents, by the masks and counters of their kinds. The server draws them
/// (database/routines/documents/document_numbers.sql) inside the caller's save, so one that is refused leaves no gap.
/// Everybody waits for the counters: draw last.
class TNumDokSupport : public QObject
{
    Q_OBJECT
public:
    /// A document that has just been written gets the numbers that it lacks.
    void AssignNumber(const QString &document);
    /// The next number of a kind, for a record that keeps it elsewhere.
    QString FormatNumber(int kind, bool internal = false);
    /// Before the save of a document, by the clerk's wish: the next internal one.
    void EnterNextNumber(const TDataSet &header, const QString &field);
};

extern TModule<TNumDokSupport> NumDokSupport;

/// Edits the record. Should the save around it fail, the field is empty again, for the number has gone back.
void EnterDrawnNumber(TField *number, const QString &text);
