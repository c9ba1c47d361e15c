#pragma once

#include "framework/forms/TApplicationSupport_.h"

/// What the product says about itself, and the error reports it sends to those who help.
class TApplicationSupport_Verolan : public TApplicationSupport_
{
public:
    QString GetDiagnosticReport() const override;
    bool CanSendErrorReport() const override;

protected:
    bool DeliverErrorReport(const QString &diagnostics, const QString &report, const QString &title) override;
};
