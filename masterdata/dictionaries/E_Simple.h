#pragma once

#include "framework/editors/TEData.h"

class TShlSlownik;

/// Edits the rows of a dictionary in its list, one after another: for those with few columns and many rows to fill in.
class TESimple : public TEData
{
    Q_OBJECT
public:
    explicit TESimple(TShlSlownik &dictionary);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void DoNew() override;
    void DoDelete() override;

private:
    TShlSlownik &FDictionary;
};
