#pragma once

#include "C_CommisionList.h"

// Lists of events that a routine of the server puts together. They cannot read single rows again, so they read all
// whenever an event is saved.

class TShlComsQuery : public TShlComsPersist
{
    Q_OBJECT
protected:
    TShlComsQuery();

    TSqlText PrepareBaseSQL() override { return GetDefaultSQL(); }
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override { return sql; }
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// Holds for events "C" that say these words, or in whose comments somebody does: private ones are read by their author
/// alone. Empty without words.
TSqlText EventsThatSay(const QString &words);

/// An event with what the user sees below it, as a tree by ID and ParentID.
class TShlComsTree : public TShlComsQuery
{
    Q_OBJECT
public:
    /// All events below the root, and not only its children.
    bool WithDescendants = false;
    /// Reads the events below it.
    void SetRootGUID(const QString &root);

protected:
    TSqlText GetDefaultSQL() override;

private:
    QString FRoot;
};

/// The user's events of all kinds that hold the words of a phrase, or the one whose number it gives ("id=15"), and obey
/// the filters and the status view.
class TShlCRMSearch : public TShlComsQuery
{
    Q_OBJECT
public:
    TShlCRMSearch();

    QString Phrase;

protected:
    TSqlText GetDefaultSQL() override;
};

/// The children and parts of an event that the user sees, of the Kinds given.
class TShellCRMDetal : public TShlComsQuery
{
    Q_OBJECT
public:
    /// Reads them.
    void SetEventGUID(const QString &event);

protected:
    TSqlText GetDefaultSQL() override;

private:
    QString FEvent;
};
