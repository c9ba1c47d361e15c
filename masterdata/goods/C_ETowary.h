#pragma once

#include "framework/data/TDBAppShellModify.h"

/// Goods or a service as their card edits them.
class TShellETowary : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellETowary();

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
    bool IsOwnRecord() override;
    bool CanApply() override;
};
