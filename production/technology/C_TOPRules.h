#pragma once

#include <QString>

#include "platform/data/TDecimal.h"

// What an operation takes and costs, as functions of values. The server computes the same (operations.sql).

/// The norm is that of one unit of input, the input that of one piece; the work is set up once.
TDecimal OperationHours(const TDecimal &norm, const TDecimal &input, const TDecimal &pieces, const TDecimal &setUp);
TCurrency OperationValue(const TDecimal &hours, const TDecimal &rate);

/// Numbers go in fives, so that another operation fits between two.
int NextOperationNumber(int highest);
/// The letters of the former text and the number: "A010" and 7 give "A007".
QString OperationNumberText(const QString &former, int number);

/// What the technologist types for one piece.
enum TOperationInput { oiTime, oiArea, oiMass, oiPieces, oiOther };
/// By the unit of the norm: "rbh", "rbh/m2", "godz/t".
TOperationInput OperationInputOf(const QString &normUnit);
