#pragma once

#include "C_Kontakty.h"

/// A person as his card edits him, with his contacts.
class TShellEHR : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEHR();

    TShellEKontakty Kontakty{this, "osobaGUID"};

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
