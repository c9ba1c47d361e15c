#pragma once

#include <QStringList>

#include "framework/data/TLookupSql.h"
#include "framework/props/TSetting.h"

/// The company puts the names of its goods together from segments.
extern const TSetting<bool> GoodsHaveNameSegments;

/// What goods in use have as that segment, from 1 to 5.
TLookupSql NameSegments(int number);

/// What the first segment has behind "PL*" is for the eyes of clerks.
QString GoodsNameOf(QStringList segments);
/// What to search for: the sixth segment is free text that goes on the last word.
QString GoodsPatternOf(QStringList segments);
/// Six characters of the assortment and three of its parameters.
QString GoodsSymbolOf(const QString &assortment, const QString &paramA, const QString &paramB);
