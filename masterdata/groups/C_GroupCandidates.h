#pragma once

#include <QVariantList>

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TLocalFilterPersist.h"

/// The keys in a table with tabs between its columns and their names in the first line.
struct TKeysOfFile
{
    bool ArePersons = false; // else contractors
    QVariantList Keys;
};
/// The keys of the column osobaGUID, else of kontrGUID, else of the first.
TKeysOfFile ReadKeysOfFile(const QString &text);

/// Contractors whose persons may join a group.
class TShellGrupyHRKontrah : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellGrupyHRKontrah();

    void OpenAll() { OpenWhere("TRUE"); }
    void OpenListed(const QVariantList &contractorKeys);

private:
    void OpenWhere(const TSqlText &condition);
};

/// Persons who may join a group. All that are shown are ticked at first.
class TShellGrupyHROsob : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellGrupyHROsob();

    /// Who has been taken off the list stays off it when other contractors are chosen.
    void OpenOfContractors(const QVariantList &contractorKeys);
    void OpenListed(const QVariantList &personKeys);

    bool OnlyCorrespondence = false, OnlyTopPriority = false;
    /// The two take effect.
    void ApplyFilter();

private:
    void OpenBy(const TSqlText &sql);

    TLocalFilterPersist FFilter;
};
