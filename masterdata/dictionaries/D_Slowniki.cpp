#include "D_Slowniki.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/data/TLookupSql.h"
#include "framework/props/JClasses.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSqlResult.h"
#include "reports/querysets/TSqdbExecutorPresenter.h"

TModule<TDSlowniki> DSlowniki{ssModules};

TDSlowniki::TDSlowniki()
{
    QueryConditions()["Magazyny"] = [this](const QString &column) { return ShlMagazyny.Condition(column); };
}

// Single rows

bool TDSlowniki::IsStatusEditable(const QString &statuses, const QVariant &status)
{
    return !SqlWork
                ->GetStringValue({"SELECT ParamExtra FROM slowniki_pierwotne WHERE Slownik_GUID = ? AND `Value` = ?",
                                  statuses, status.toString()})
                .contains("NoEdit");
}

bool TDSlowniki::ChooseBrands(QString &brands)
{
    const auto known = SqlWork->GetConnection()->Select("SELECT nazwa FROM marki WHERE nazwa <> '' ORDER BY nazwa");
    QStringList names, chosen, others = brands.split(u';', Qt::SkipEmptyParts);
    for (int row = 0; row < known->RowCount(); ++row) {
        names += known->Value(row, "nazwa").toString();
        if (others.removeOne(names.last()))
            chosen += names.last();
    }
    if (!DBScreenApp->ChooseCheckList(chosen, names, "Wybierz marki pasujące do tego towaru"))
        return false;
    // What is no brand of the dictionary stays.
    brands = (others + chosen).join(u';');
    return true;
}

// The tax file

static TSqlText MarksOfTaxFile(const char *dictionary)
{
    return {"SELECT 0 AS checked, `value`, DisplayValue, param1 FROM slowniki_pierwotne WHERE Slownik_GUID = ?",
            dictionary};
}

std::unique_ptr<TClientDataSet> TDSlowniki::OpenJPKGTU()
{
    return SqlWork->OpenClientDataSet(MarksOfTaxFile("JPKGTU") + " ORDER BY lp, `value`");
}

/// "param1" names the groups by number; a mark without any is for all.
std::unique_ptr<TClientDataSet> TDSlowniki::OpenJPKFlags(int group)
{
    return SqlWork->OpenClientDataSet(MarksOfTaxFile("JPKFLAGS") +
                                      TSqlText(" AND (? < 0 OR param1 = '' OR param1 REGEXP CONCAT('(^|[^0-9])', ?, "
                                               "'([^0-9]|$)')) ORDER BY lp, `value`",
                                               group, group));
}
