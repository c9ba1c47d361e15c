#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TFGridList.h"

/// The positions of a document or an order as they stand on paper: groups and single ones, with what is in the current
/// group below. The server keeps them.
class TFRGV_po_grup_e : public QWidget
{
    Q_OBJECT
public:
    enum TOwner { ofDocument, ofOrder };

    explicit TFRGV_po_grup_e(const QString &guid, bool withPrices, TOwner owner = ofDocument,
                             QWidget *parent = nullptr);
    ~TFRGV_po_grup_e() override;

    void Reload();

Q_SIGNALS:
    /// Positions have joined a group or left it.
    void Changed();

private:
    bool IsGroup() const;
    QString GroupKey() const;
    void Edit();
    void Ungroup();
    void UpdateActions();
    void ShowMembers();

    const QString FGuid;
    const TOwner FOwner;
    TFlatCDSShell FGroups, FMembers;
    TFGridList FGroupList, FMemberList;
    QAction *FNew, *FEdit, *FDelete;
};
