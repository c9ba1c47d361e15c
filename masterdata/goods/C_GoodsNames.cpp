#include "C_GoodsNames.h"

#include "framework/props/Texts.h"

const TSetting<bool> GoodsHaveNameSegments("OPNGINFOPATH", "WidoczneSegmentyNazw", false);

TLookupSql NameSegments(int number)
{
    const QString column = QString("nazwa_segment%1").arg(number);
    const TSqlText name = TSqlText::Name(column);
    return {"SELECT DISTINCT " + name + " FROM TowrNg WHERE promocja_status <> 2 AND deleted = 0 AND " + name +
                " <> '' ORDER BY 1",
            column, column};
}

QString GoodsNameOf(QStringList segments)
{
    if (const qsizetype mark = segments.first().indexOf("PL*"); mark > 0)
        segments.first().truncate(mark);
    segments.removeAll(QString());
    return segments.join(u' ');
}

QString GoodsPatternOf(QStringList segments)
{
    const QString freeText = segments.takeLast();
    segments.removeAll(QString());
    return segments.join(u' ') + freeText;
}

QString GoodsSymbolOf(const QString &assortment, const QString &paramA, const QString &paramB)
{
    return assortment.right(6).rightJustified(6, u'0') +
           ConcatWithSeparator(paramA, paramB, "-").right(3).rightJustified(3, u'0');
}
