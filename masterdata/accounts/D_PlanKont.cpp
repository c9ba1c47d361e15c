#include "D_PlanKont.h"

#include "framework/data/Columns.h"
#include "masterdata/AccountingYear.h"

TDPlanKont::TDPlanKont()
{
    SetupShell(kmList, "P", "symbol");
    Permissions = {};
    FieldDefs() = {Col("symbol_fmt", "Konto", 20), Col("nazwa", "Nazwa", 50), YesNo("rozrach", "Rozrachunkowe"),
                   YesNo("pozabilans", "Pozabilansowe"),
                   Col("nazwa_full", "Pełna nazwa").Size(400).Calculated(ftString).Hidden()};
}

QString TDPlanKont::FormatSymbol(const QString &symbol)
{
    QStringList parts = symbol.split(u'|', Qt::SkipEmptyParts);
    parts.removeOne("*");
    return parts.join(u'-');
}

TSqlText TDPlanKont::GetDefaultSQL()
{
    return {"SELECT P.* FROM plankont P WHERE P.symbol <> '*' "
            "AND P.Rok = (SELECT MAX(Rok) FROM plankont WHERE Rok <= ?) ORDER BY P.symbol_fmt",
            AccountingYear()};
}

void TDPlanKont::CalcFieldsHook()
{
    const QString symbol = FieldByName("symbol_fmt")->AsString(), own = FieldByName("analityka")->AsString();
    QString text = symbol + " - " + FieldByName("nazwa")->AsString();
    if (FieldByName("poziom")->AsInteger() > 1)
        text.prepend(symbol.left(qMax(0, symbol.size() - own.size())) + "(" + own + ") • ");
    FieldByName("nazwa_full")->SetValue(text);
}
