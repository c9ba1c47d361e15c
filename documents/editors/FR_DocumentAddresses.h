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
    /// Shows the addresses of that record of that table, which are this contractor's.
    void Open(const QString &objectGUID, const QString &objectTable, const QString &contractor);
    bool IsOpen() const { return FLinks.IsActive(); }
    /// The record names another one now. His predecessor's come back with him, or go when the record is saved.
    void ShowOf(const QString &contractor);
    void DropOthers();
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
    void ReadLinks();

    TFlatCDSShell FLinks;
    QString FObject, FTable, FContractor;
    QMap<QString, QString> FWhose; // the contractor of each
};
