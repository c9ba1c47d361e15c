#pragma once

#include <QList>
#include <QString>

#include "platform/data/TDecimal.h"

// What objects of the construction measure, weigh and come to, as functions of values. Lengths are in metres, masses in
// kilograms. The server computes the same when a tree is saved (construction_sums.sql).

/// pr_tob.Def_Obj. Those below 1 belong to the technology, and add nothing to what stands above them.
enum TTobKind {
    tobDeviation = -4,
    tobSubAssembly = -3,
    tobSeries = -2,
    tobDrawing = 1,
    tobElement = 2,
    tobDetail = 3,
    tobWhole = 8
};

/// Refuses what an object can't be there in.
void CheckPieces(int kind, const TDecimal &pieces);

/// The dimensions of a detail; 0 is a dimension that it is not measured by.
struct TDimensions
{
    TDecimal X, Y, Z;

    /// The detail's length, area or volume: the product of those that it has.
    TDecimal Size() const;
    /// "1 200 mm × 300 mm"
    QString Text() const;
    /// A material that is counted in that unit, as a profile is in metres, has another number of dimensions than these.
    bool AreOddFor(const QString &unit) const;
    /// "L=  1,2 m", "P=  0,36 m2", "V=  3 dm3"
    QString SizeText() const;
};

/// "1 200 mm"; nothing for 0.
QString MillimetresText(const TDecimal &metres);
/// Times, to the six places that are kept.
TDecimal TobProduct(const TDecimal &a, const TDecimal &b);
/// The mass of one piece. When a factor is 0 it is the mass that was typed.
TDecimal DetailMass(const TDecimal &size, const TDecimal &factor, const TDecimal &correction, const TDecimal &typed);
/// An element that may be given a mass by hand still follows its details until it has another one than they.
bool HasTypedMass(bool mayBeTyped, const TDecimal &unitMass, const TDecimal &massOfDetails);

/// An object in the sums of its tree.
struct TTobNode
{
    QString GUID, ParentGUID;
    TDecimal Quantity;           // in one piece of its parent
    TDecimal UnitMass, UnitArea; // computed unless they are its own
    bool OwnMass = false, OwnArea = false;

    // Computed
    TDecimal Pieces;               // in the whole sub-order
    TDecimal MassBelow, AreaBelow; // of what one piece holds
};

/// Pieces down the tree, masses and areas up.
void SumTree(QList<TTobNode> &nodes);
