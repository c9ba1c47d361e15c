#pragma once

#include "framework/data/Columns.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/lists/TFRGridView.h"

/// Rows on a page of a wizard, to choose one of or to tick some.
class TFRWizardRows : public TFRGridView
{
public:
    enum TChoosing { OneRow, TickedRows };
    TFRWizardRows(const QString &storedId, const QString &keyField, const TFieldDefsCollection &columns,
                  TChoosing choosing = OneRow);

    void Read(const TSqlText &sql);
    /// Of the current row; empty without one.
    QString Key() const { return Rows.KeyValueAsString(); }
    QStringList TickedKeys() const;

    QSize sizeHint() const override;

    TClientDataSetBrowseShell &Rows;
};
