#pragma once

#include "framework/props/JClasses.h"

/// What every program built on this framework can say about itself. The product derives from it to add its diagnostics
/// and to send error reports.
class TApplicationSupport_ : public IApplicationSupport
{
public:
    TApplicationSupport_() { AppSupport = this; }
    ~TApplicationSupport_() override { AppSupport = nullptr; }

    QString GetTitle() const override;
    QString GetPrintedByText(bool withDate, const QString &extra) const override;
    QString GetDiagnosticReport() const override { return {}; }
    bool CanSendErrorReport() const override { return false; }
    bool SendErrorReport(const QString &report, const QString &title) override;
    QString GetHostInfo(int kind) const override;
    void Terminate() override;

protected:
    virtual bool DeliverErrorReport(const QString &diagnostics, const QString &report, const QString &title);
};
