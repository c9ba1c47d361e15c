#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What windows of production say of the order or sub-order that they work on: one row of Nrwewn, Temat, Label,
/// Zlecenie and Kontrakt, or none.
class TZlecTIP : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TZlecTIP(QObject *owner = nullptr);

    /// Another key is read at once.
    void SetZlecGUID(const QString &key);
    /// Zlec.nr: P-101/1/1 - "Słupy"; empty when there is no such order.
    QString GetCaption();

protected:
    TSqlText GetDefaultSQL() override { return {"CALL crm_GetInfoAboutZlec(?)", FZlecGUID}; }

private:
    QString FZlecGUID;
};
