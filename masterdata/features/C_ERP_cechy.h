#pragma once

#include "framework/data/TJClientDataSet.h"
#include "framework/data/TSessionTables.h"
#include "masterdata/dictionaries/C_Slowniki.h"

/// Classes of features that describe contractors and goods. A context names the table whose classes are shown.
class TShellERP_cechy_def : public TShlSlownik
{
    Q_OBJECT
public:
    TShellERP_cechy_def();

protected:
    TSqlText PrepareBaseSQL() override;
};

/// The features of the class being edited.
class TShellERP_cechy : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellERP_cechy(TDBAppShellModify *definition);

protected:
    void AfterOpenHook() override;
};

/// A class as its card opens it, with its features. A context names the table whose records a new one describes.
class TShellEERP_cechy_def : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEERP_cechy_def();

    TShellERP_cechy Features{this};

protected:
    QVariant NewKeyValue() override { return -1; } // until the server has given one
    void AfterOpenHook() override;
    void NewRecordHook() override;
};

/// The features of one record while they are being chosen. The server keeps them in a table of the session's own, works
/// out what follows from each choice, and writes back what was changed.
class TShellErpCechyLinks : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellErpCechyLinks(const QVariant &objectGUID, const QString &objectTable);

    /// Reads what the record has. Features that were chosen here and not saved are forgotten.
    void Prepare();
    /// Choosing the one option of a class takes it from the others; what is required stays chosen.
    void Choose(bool on);
    /// Ticks the features of the current row's class, or all.
    void ChooseMany(bool on, bool ofClass);
    /// Takes over what is being typed.
    void Recompute();
    bool IsChanged() const { return FChanged; }
    void Save();

    /// What is wrong with the choice as a whole.
    enum TVerdict { vtFine, vtNothingChosen, vtOptionMissing };
    TVerdict Verdict() const { return FVerdict; }

protected:
    void AfterScrollHook() override;
    void BeforePostHook() override;
    void AfterPostHook() override;

private:
    void Do(const char *action);
    void Mark(bool on);
    void PostAndRead();

    const QVariant FObject;
    const QString FTable;
    TBroxSQLClientDataSet FRows;
    TVerdict FVerdict = vtFine;
    bool FPosting = false, FChanged = false;
    const TSessionTables FSessionTables{"t_e_erp_cechy_links"};
};
