#pragma once

#include "production/construction/GUI_TOB.h"

/// The technology. Its card is the editor of one object's operations.
class TDBPlacesTOP : public TDBPlacesOfTree
{
public:
    using TDBPlacesOfTree::TDBPlacesOfTree;

    // Operations that the server plans for a whole sub-order. The first two show them in the editor afterwards.
    void EditIndicatorOperations(const QString &caseGUID);
    void EditCoatingOperations(const QString &caseGUID);
    /// Anew, from the quantities to mark.
    void CreateMarkingOperations(const QString &caseGUID);

protected:
    /// An object is made in the construction, never here.
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override;
};

TDBPlacesTOP *DBPlacesTOP();
