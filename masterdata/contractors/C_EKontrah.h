#pragma once

#include "masterdata/persons/C_Kontakty.h"

/// A contractor as his card edits him, with his contacts.
class TShlEKontrah : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShlEKontrah();

    TShellEKontakty Kontakty{this, "kontrGUID"};

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    /// Those who may change only their own records: his, or nobody's.
    bool IsOwnRecord() override;
    bool CanApply() override;

private:
    QString FindTwins() const;
};
