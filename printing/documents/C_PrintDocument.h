#pragma once

#include <QObject>

#include "masterdata/kinds/IDocumentPrinter.h"

/// The one through which all windows print.
class TDocumentPrinter : public QObject, public IDocumentPrinter
{
    Q_OBJECT
public:
    TDocumentPrinter() { DocumentPrinter = this; }
    ~TDocumentPrinter() override { DocumentPrinter = nullptr; }

    bool Print(const QString &guid, TPrintKind kind, const QString &scenario = {}) override;
    bool PrintAs(const QString &guid, TPrintKind kind) override;
    void PrintChecked(TClientDataSetBrowseShell &list, TPrintKind kind) override;
    bool MayPrintWith(const QString &scenario) override;
    void PrintAfterIssue(const QString &guid, int kind) override;
    void PrintChangedLabels(TPrintKind kind) override;
};
