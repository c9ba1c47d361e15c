#pragma once

#include "framework/editors/TEData.h"
#include "framework/forms/TActionCore.h"

class TShellEERP_cechy_def;

/// The card of a class of features: how many of them a record may have, what else is said of each, and the features.
class TEERP_cechy_def : public TEData
{
    Q_OBJECT
public:
    explicit TEERP_cechy_def(TShellEERP_cechy_def &record);

protected:
    void Describe(TEditorPages &pages) override;

private:
    TShellEERP_cechy_def &FRecord;
};

/// Lets the user choose the features of a record, whose name he reads above them. True when he ended with OK; then they
/// are saved.
bool EditErpCechyLinks(const QVariant &objectGUID, const QString &objectTable, const QString &name = {});

/// "Dodaj cechę": a new class of features for the records of that table.
TCommand NewFeaturesCommand(const QString &objectTable);
