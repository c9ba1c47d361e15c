#pragma once

#include <QString>

#include <optional>

/// What the tags of a mask stand for, besides the sequence number N.
struct TNumberTags
{
    int Warehouse = 0;                  // M; of cash documents the cash desk
    int Year = 0, Month = 0;            // Y, W
    QString Symbol;                     // A: the warehouse's
    QString ProofKind;                  // O
    QString VatRegister;                // V
    std::optional<int> TargetWarehouse; // G
    QString TargetSymbol;               // F
    QString User;                       // U
};

/// A tag is "%" and a letter, repeated to the width of its number: "FV/%A/%NNNN/%WW/%YY" gives FV/MG1/0007/03/24.
QString FormatNumberMask(const QString &mask, int sequence, const TNumberTags &tags);
/// A stored mask may begin with a label for people: "[FV]%NNNN".
QString MaskWithoutLabel(const QString &mask);
