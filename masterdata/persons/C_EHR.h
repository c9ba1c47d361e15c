#pragma once

#include "C_HR.h"

/// A person as his card edits him, with his contacts.
class TShellEHR : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellEHR(TClientDataSet *dataSet);

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
    void CalcFieldsHook() override;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    void ComposeAddresses();
    bool IsPESELFree() const;
};

/// The contacts of the person or contractor being edited.
class TShellEKontakty : public TShellKontakty
{
    Q_OBJECT
public:
    TShellEKontakty(TClientDataSet *dataSet, TDBAppShellModify *master, const QString &masterLinkField);

protected:
    void NewRecordHook() override;
};
