#pragma once

#include "framework/editors/TEData.h"
#include "framework/forms/TActionCore.h"

class IDBExtRecord;
class TFDBChild;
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

/// In the menu of a list, for the record it stands on: its features, and "Dodaj cechę", a new class of them.
void AddFeatureCommands(TFDBChild &list, const IDBExtRecord &record, const QString &caption, const Right &needs,
                        const QString &submenu);
