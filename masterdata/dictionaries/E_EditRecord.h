#pragma once

#include "framework/editors/TEData.h"

class TShlSlownik;

/// The editor of every dictionary: the fields that its description names.
class TEEditRecord : public TEData
{
    Q_OBJECT
public:
    explicit TEEditRecord(TShlSlownik &dictionary);

    // For the descriptions
    using TEData::DataSet;
    using TEData::FromPlace;

protected:
    void Describe(TEditorPages &pages) override;

private:
    TShlSlownik &FDictionary;
};
