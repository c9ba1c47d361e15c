#pragma once

#include "C_PimAdr.h"

/// How to reach the current record of a list: a row for the company and for each of its people, or those of a person.
///
///     TShellDetalPim Kontakty{this, "kontrGUID"}; // or "osobaGUID"
class TShellDetalPim : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellDetalPim(TClientDataSetBrowseShell *master, const QString &masterLinkField);

    const TOwnerKind OwnerKind;
    QString MasterKey() const { return GetMasterShell()->KeyValueAsString(); }
    /// What the current row has in one of its lists, such as "A_Email".
    QStringList Addresses(const QString &column) const;

protected:
    TSqlText PrepareBaseSQL() override;
    void AfterOpenHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};
