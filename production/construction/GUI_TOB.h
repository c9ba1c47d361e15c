#pragma once

#include "shell/places/TDBPlaces.h"

/// A place whose list is the tree of one sub-order.
class TDBPlacesOfTree : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The key is that of an object, or of a sub-order.
    void GoToItem(const QVariant &key) override;
};

/// The construction. Its card is the editor of the whole tree, which opens on the object asked for; the extra value is
/// the sub-order, for when there is no such object.
class TDBPlacesTOB : public TDBPlacesOfTree
{
public:
    using TDBPlacesOfTree::TDBPlacesOfTree;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;

    // The tree alone, to be rearranged: as it is built, and as it is made. False when nothing was saved.
    bool EditTOBTree(const QString &caseGUID, const QString &guid);
    bool EditTOPTree(const QString &caseGUID, const QString &guid);

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override;
    bool EditItem(TClientDataSetBrowseShell &record) override;

private:
    enum TEditor { withLists, beginningWithNew, structure, technology };
    bool Edit(TEditor editor, const QVariant &key, const QVariant &caseGUID);

    TEditor FEditor = withLists; // that is being opened
};

TDBPlacesTOB *DBPlacesTOB();
