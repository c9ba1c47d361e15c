#include "C_TOBRules.h"

#include "framework/data/TNumericEditCalculator.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"

void CheckPieces(int kind, const TDecimal &pieces)
{
    if (pieces <= 0)
        throw EDatabaseError("Ilość musi być większa od zera.");
    if (kind == tobElement && pieces != pieces.Rounded(0))
        throw EDatabaseError("Elementy liczy się w całych sztukach.");
}

static QList<TDecimal> MeasuredOf(const TDimensions &dimensions)
{
    QList<TDecimal> lengths{dimensions.X, dimensions.Y, dimensions.Z};
    lengths.removeAll(TDecimal());
    return lengths;
}

TDecimal TDimensions::Size() const
{
    const QList<TDecimal> lengths = MeasuredOf(*this);
    TDecimal size = lengths.isEmpty() ? 0 : 1;
    for (const TDecimal &length : lengths)
        size *= length;
    return size.Rounded(12);
}

QString TDimensions::Text() const
{
    QStringList texts;
    for (const TDecimal &length : MeasuredOf(*this))
        texts += MillimetresText(length);
    return texts.join(" × ");
}

bool TDimensions::AreOddFor(const QString &unit) const
{
    static const QHash<QString, int> measures{{"m", 1}, {"mb", 1}, {"m2", 2}, {"m²", 2}, {"m3", 3}, {"m³", 3}};
    const qsizetype count = MeasuredOf(*this).size();
    return count > 0 && measures.value(unit.toLower(), int(count)) != count;
}

QString TDimensions::SizeText() const
{
    switch (MeasuredOf(*this).size()) {
    case 1:
        return "L=  " + FormatNumber("#,##0.####", Size()) + " m";
    case 2:
        return "P=  " + FormatAreaM2(Size());
    case 3:
        return "V=  " + FormatVolume(Size());
    }
    return {};
}

QString MillimetresText(const TDecimal &metres)
{
    return metres.IsZero() ? QString() : FormatNumber("#,##0.#", metres * 1000) + " mm";
}

TDecimal TobProduct(const TDecimal &a, const TDecimal &b)
{
    return (a * b).Rounded(6);
}

TDecimal DetailMass(const TDecimal &size, const TDecimal &factor, const TDecimal &correction, const TDecimal &typed)
{
    const TDecimal both = factor * correction;
    return both.IsZero() ? typed : TobProduct(size, both);
}

bool HasTypedMass(bool mayBeTyped, const TDecimal &unitMass, const TDecimal &massOfDetails)
{
    return mayBeTyped && !unitMass.IsZero() && unitMass != massOfDetails;
}

using TNodesByParent = QHash<QString, QList<TTobNode *>>;

static void SumBranch(TTobNode &node, const TDecimal &piecesAbove, const TNodesByParent &children)
{
    node.Pieces = TobProduct(piecesAbove, node.Quantity);
    node.MassBelow = node.AreaBelow = 0;
    for (TTobNode *const child : children.value(node.GUID)) {
        SumBranch(*child, node.Pieces, children);
        node.MassBelow += TobProduct(child->Quantity, child->UnitMass);
        node.AreaBelow += TobProduct(child->Quantity, child->UnitArea);
    }
    if (!node.OwnMass)
        node.UnitMass = node.MassBelow;
    if (!node.OwnArea)
        node.UnitArea = node.AreaBelow;
}

void SumTree(QList<TTobNode> &nodes)
{
    TNodesByParent children;
    for (TTobNode &node : nodes)
        children[node.ParentGUID] += &node;
    for (TTobNode *const root : children.value(QString()))
        SumBranch(*root, 1, children);
}
