#pragma once

#include "C_ERP_cechy.h"
#include "shell/start/TModule.h"

/// Features by which people describe contractors and goods.
class TDERP_cechy : public QObject
{
    Q_OBJECT
public:
    TShellERP_cechy_def Classes;

    // The card of a class
    TBroxSQLClientDataSet cdsERP_cechy_def, cdsERP_cechy;
    TShellEERP_cechy_def EClasses{&cdsERP_cechy_def};
    TShellERP_cechy Features{&cdsERP_cechy, &EClasses};

    /// Classes are shown, and new ones made, for records of that table; empty for all.
    void SetContext(const QString &table);
};

extern TModule<TDERP_cechy> DERP_cechy;
