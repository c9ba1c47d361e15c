#pragma once

#include "C_Obun.h"
#include "framework/lists/TFRGridView.h"

/// A base, so that the rows outlive the grid that shows them.
struct TDeviationRows
{
    TShell_Obun Cards;
};

/// The deviation cards of one sub-order as a part of the construction's window.
class TFGLDP_OBUN : public TDeviationRows, public TFRGridView
{
public:
    TFGLDP_OBUN();

    /// Reads them when somebody sees them.
    void ShowOrder(const QString &caseGUID);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void AddCommands();
    void Read();
    void Edit();

    QString FCaseGUID;
};
