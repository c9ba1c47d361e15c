#pragma once

#include "masterdata/dictionaries/C_Slowniki.h"

/// The industries of the contractor whose key is the Context, each with its share in his business.
class TShlKontrahBranze : public TShlSlownik
{
    Q_OBJECT
public:
    TShlKontrahBranze();

protected:
    TSqlText PrepareBaseSQL() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    /// Who may change the contractor may take an industry from him.
    void BeforeDeleteHook() override;
    void ApplyRecord() override;
};
