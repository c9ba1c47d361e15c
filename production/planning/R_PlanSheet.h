#pragma once

#include <QDateTime>

#include "platform/data/TDecimal.h"

/// A plan as a table: what each product is to give each warehouse.
struct TPlanSheet
{
    struct TLine
    {
        QString Product;
        QList<TDecimal> Quantities; // of the warehouses in their order; 0 stays empty
    };

    QString Title, SubTitle;
    QStringList Warehouses;
    QList<TLine> Lines;
};

/// Writes it as a spreadsheet named "PLANER" that sums by product and by warehouse.
void WritePlanSheet(const TPlanSheet &plan, const QString &fileName);
