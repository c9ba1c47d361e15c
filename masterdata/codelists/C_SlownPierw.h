#pragma once

#include "framework/data/TJClientDataSet.h"
#include "masterdata/dictionaries/C_Slowniki.h"

/// A list of values that people have named themselves, as its card opens it: a dictionary of their own, or one of the
/// category columns that sort contractors, goods and accounts. Its values are the detail shell.
class TShellESlownPierwDef : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellESlownPierwDef(TClientDataSet *dataSet);

    /// Who may name such lists and say what holds for them.
    QString DefinitionRight;
    /// Where new ones are filed.
    QString Category;

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
};

/// Values of a dictionary. Those that the program itself relies on can only be looked at.
class TShellESlownPierw : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellESlownPierw(TJClientDataSet *dataSet, TShellESlownPierwDef *dictionary);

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
    TShellECatCol(TJClientDataSet *dataSet, TShellESlownPierwDef *column);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetMasterCondition() override;
    void CopyMasterKey() override;
    void NewRecordHook() override;
    void BeforePostHook() override;

private:
    void CheckFree(const QString &field) const;
};
