#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "platform/forms/Form.h"

/// Where the goods of a document or an order go, and where they are picked up, if that is not the contractor's own
/// address. What is chosen here is written at once.
class TDocumentAddresses
{
public:
    TDocumentAddresses();

    /// Whether the company keeps such addresses at all.
    static bool AreKept();
    /// Those of that record of that table.
    void Open(const QString &objectGUID, const QString &objectTable);
    bool IsOpen() const { return FLinks.IsActive(); }
    /// The record was never saved, and will not be.
    void DeleteAll();

    TFormElement Describe(const std::function<QString()> &contractor, const std::function<bool()> &canChange);

private:
    struct TPurpose
    {
        const char *Type, *Action;
    };
    void Choose(const TPurpose &purpose, const QString &contractor);
    void Delete(const QVariant &link);

    TFlatCDSShell FLinks;
    QString FObject, FTable;
};
