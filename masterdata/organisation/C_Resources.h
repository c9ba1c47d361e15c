#pragma once

#include "platform/data/TSqlText.h"

// People, goods, rates and places that production plans and costs. Their records stay where they are, and are marked.

/// Where the resources of a kind have their records.
struct TResourceSource
{
    QString Kind; // its value in the dictionary of kinds
    const char *Table;
    int Place;
};
extern const QList<TResourceSource> ResourceSources;

/// Marks records of that table as resources, or no more. Open lists hear of it, that of the resources too. Without a
/// kind they are what their table usually has.
void SetReserved(const QString &table, const QVariantList &keys, bool flag, const QString &kind = {});
