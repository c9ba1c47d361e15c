#pragma once

#include "framework/editors/TEData.h"

/// The card of a class of features: how many of them a record may have, what else is said of each, and the features.
class TEERP_cechy_def : public TEData
{
    Q_OBJECT
public:
    TEERP_cechy_def();

protected:
    void Describe(TEditorPages &pages) override;

private:
    TDataSource FFeatures;
};

/// Lets the user choose the features of a record, whose name he reads above them. True when he ended with OK; then they
/// are saved.
bool EditErpCechyLinks(const QVariant &objectGUID, const QString &objectTable, const QString &name = {});
