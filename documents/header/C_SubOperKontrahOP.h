#pragma once

#include <QMap>
#include <QString>

class TDataSet;

/// The marks of the tax file with or without "TP", the one of related parties.
QString WithRelatedMark(const QString &jpkFlags, bool related);

/// What a header takes from his card as it stands there now, by its fields; nothing from that of passers-by.
QMap<QString, QString> IdentityOnCard(const QString &contractor);

/// Many buy on the card of passers-by, which has no tax number: who it was stands typed in the document that this one
/// is made from.
void KeepTypedBuyer(TDataSet &header, const TDataSet &madeFrom);

/// A contractor was put on the document; nothing is told when he is the former one. Where its positions go on with
/// orders that were not his, the clerk says whether they are to, at the prices agreed there: a branch may order what
/// its owner pays for. True when he wants the prices of the new one.
bool AgreesToNewPrices(TDataSet &header, TDataSet &positions, const QString &told);

/// Puts a contractor on a document: his name, address and terms are copied into the header as they are on that day.
/// One whose sales are blocked, or who owes too much, is refused.
class TSubOper_KontrahOP
{
public:
    /// The header has got another "KontrGUID". False when he is refused, which the user has been told; the header has
    /// no contractor then. It is edited, and not posted.
    bool KontrGUIDChange(TDataSet &header, bool checkLimits = true);
    /// False after a refusal.
    bool ContractorAccepted = true;

    /// By which symbols the last contractor calls goods.
    int GetSymbolType() const { return FSymbolType; }

private:
    int FSymbolType = 0;
};
