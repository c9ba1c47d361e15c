#pragma once

#include "framework/data/Columns.h"
#include "framework/data/TJClientDataSet.h"
#include "masterdata/dictionaries/C_Slowniki.h"

/// The number of a category column, for people counted from 1.
TColumnDef ColumnNumber();

/// A list of values that people have named themselves, as its card opens it: a dictionary of their own, or one of the
/// category columns that sort contractors, goods and accounts. A context names the category where a new one is filed.
class TShellESlownPierwDef : public TDBAppShellModify
{
    Q_OBJECT
public:
    enum TKind { Dictionary, CategoryColumn };
    explicit TShellESlownPierwDef(TKind kind);

    const TKind Kind;
    /// Who may name such lists and say what holds for them.
    const QString DefinitionRight;
    /// Who may change no such list, whatever his other rights.
    static bool OnlyLooks();
    TDBAppShellModify &Values() const { return *FValues; }

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void AfterApplyChanges() override;
    void AfterApplyErrors(const EDatabaseError &error) override;

private:
    std::unique_ptr<TDBAppShellModify> FValues;
};

/// Values of a dictionary. Those that the program itself relies on can only be looked at.
class TShellESlownPierw : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellESlownPierw(TShellESlownPierwDef *dictionary);

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;

private:
    void CheckNotSystem() const;
};

/// Values of a category column. Records hold their numbers.
class TShellECatCol : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellECatCol(TShellESlownPierwDef *column);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetMasterCondition() override;
    void CopyMasterKey() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
};
