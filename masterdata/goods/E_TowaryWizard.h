#pragma once

#include "FR_LookUpAsortyment.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// The values that one of the two parameters of an assortment may have.
class TShlAsortymentParam : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlAsortymentParam();

    /// Without a dictionary there are none.
    void ShowDictionary(const QString &dictionary);
    /// The field's text in the current goods.
    QString Get(const char *field) const;
};

enum TGoodsWizardResult { gwCancelled = -1, gwCreated = 0, gwClassic = 1 };

/// Fills the new record that the shell has begun from an assortment, and saves it.
TGoodsWizardResult RunGoodsWizard(TClientDataSetBrowseShell &record);
