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
    /// As its column is described.
    TFormElement FieldOf(const QString &column) const;

protected:
    void Describe(TEditorPages &pages) override;
    /// The fields that the dictionary names, or one for each column that may be written.
    TFormElement Fields();
    /// In the title, instead of what the list is called.
    void SetCaption(const QString &text);
    void UpdateCaption() override;

private:
    TShlSlownik &FDictionary;
    QString FCaption;
};
