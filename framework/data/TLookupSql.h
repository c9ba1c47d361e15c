#pragma once

#include "platform/data/TSqlText.h"
#include "platform/forms/Form.h"

/// Rows that fields of cards choose from, declared once beside the records that they are:
///
///     const TLookupSql Units("SELECT idn, Nazwa, Opis FROM Jednostki ORDER BY Nazwa", "idn", "Nazwa;Opis");
///     Lookup("jednostka", "Jednostka:", Lookups::Units)
///
/// What is no longer offered keeps its name in the records that hold it:
///
///     const TLookupSql Banks("SELECT Idn, NazwaKonta FROM banki", "Idn", "NazwaKonta", "nieaktywna = 0");
///
/// They are read when somebody first needs them, shared by all cards, and read anew for a card opened minutes later.
class TLookupSql
{
public:
    /// Rows to choose from. Of the columns shown, with ";" between them, the first stands for the value. Only rows that
    /// obey the condition are offered.
    TLookupSql(const TSqlText &select, const QString &key, const QString &shown, const TSqlText &offered = {});

    operator TLookupList() const;
    /// For rows too many to be read at once: those are fetched that obey the condition and show every word typed. A
    /// value that the field holds already keeps its text whatever the condition.
    TLookupList Searched(const TSqlText &offered = {}) const;

private:
    TSqlText FSelect, FOffered;
    QString FKey, FShown;
};

/// Somebody has saved what lookups may show: they are read again.
void RefreshLookups();
