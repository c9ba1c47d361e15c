#pragma once

#include <QDateTime>
#include <QVariant>

#include "Formats.h"
#include "TExpressionGrammar.h"

// Values as SQL sees them; shared by its operators and functions.

enum class TTruth { False, True, Unknown };

inline bool IsText(const QVariant &value)
{
    return value.typeId() == QMetaType::QString;
}

inline bool IsMoment(const QVariant &value)
{
    return value.typeId() == QMetaType::QDate || value.typeId() == QMetaType::QDateTime;
}

inline QVariant FromDecimal(const TDecimal &value)
{
    return QVariant::fromValue(value);
}

TTruth Truth(const QVariant &value);
/// The number that a value or its text is; EExpressionError when it is none.
TDecimal NumberFrom(const QVariant &value);
/// Dates, and texts and times of today; nothing for other values.
std::optional<QDateTime> MomentFrom(const QVariant &value);
/// Texts as the server compares them. Where only equality matters, Polish order is spared.
int SqlOrder(const QVariant &a, const QVariant &b, bool equalityMatters = false);

std::span<const TExpressionGrammar::TBuiltIn> SqlFunctions();
