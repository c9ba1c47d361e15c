#pragma once

#include <QIcon>

#include "framework/data/TLookupSql.h"

// What all windows of the construction share: the kinds of objects, and what their fields choose from.

inline constexpr char ConstructionRight[] = "Tesmar_TOB_NDE", TechnologyRight[] = "Tesmar_TOP_NDE";

/// A row of pr_techn_def_obj.
struct TObjectKind
{
    int IDN = 0;
    QString Nazwa, Symbol;
    QString Kind;       // "M" the whole, "R" drawing, "E" element, "D" detail, "SE", "PZ", "OD"
    int Parent_Obj = 0; // the kind below which it stands; 0 for a root
    bool UnVisible = false;
    int Img_Idx = -1;
};

/// Which kinds of objects there are, and which stand below which.
class TM_Tesmar
{
public:
    explicit TM_Tesmar(const QList<TObjectKind> &kinds) : FKinds(kinds) {}

    const QList<TObjectKind> &Kinds() const { return FKinds; }
    /// An empty one when there is no such kind.
    TObjectKind KindOf(int kind) const;
    /// The kinds that are offered below that one; of 0 the roots.
    QList<TObjectKind> ChildKinds(int kind) const;

    struct TChildKindFlags
    {
        bool HasDetails = false, HasOthers = false;
    };
    /// What may stand right below it, hidden kinds included.
    TChildKindFlags GetChildKindFlags(int kind) const;
    /// Among several the user chooses, if he is to be asked; else it is the first. -1 when there is none.
    int ChooseRootKind(bool ask) const;

    int GetKindImageIndex(int kind) const { return KindOf(kind).Img_Idx; }
    QIcon KindIcon(int kind) const;

private:
    const QList<TObjectKind> FKinds;
};

/// The company's kinds, read when they are first needed.
const TM_Tesmar &M_Tesmar();

namespace Lookups {
extern const TLookupSql Assortments;
} // namespace Lookups

// What one sub-order has, for wizards and filters
/// GUID and Nazwa.
TSqlText OrderAssortments(const QString &caseGUID);
/// GUID, Symbol and Nazwa of its objects of one kind.
TSqlText OrderObjects(const QString &caseGUID, int kind);
