#include "C_PositionColumns.h"

#include "framework/data/Columns.h"
#include "framework/data/JDB.h"

static TFieldDefsCollection PositionColumns(bool foreignCurrency, bool stockTaking)
{
    const QString home = foreignCurrency ? " PLN" : "";
    return {Col("towrsymb", "Symbol", 15),
            Col("towrnazwa", "Nazwa", 30),
            Quantity("ilosc", stockTaking ? "+/-" : "Ilość", 8),
            Col("JednostkaStr", "J.m.", 4).ReadOnly(),
            Quantity("iloscdo", "Ilość do", 6),
            Quantity("IleOpakowan", "Opak.", 5),
            Quantity("IloscJednPom", "Ilość w j.pom.", 8),
            Quantity("ilewopakowaniu", "W opak.", 7).ReadOnly(),
            Quantity("iloscbylo", "Ile było").ReadOnly(),
            Quantity("iloscjest", "Ile jest"),
            Quantity("wydano", "Wydano").ReadOnly(),
            Price("cenanet", stockTaking ? "Cena zakupu" : "Cena netto", 9),
            Price("cenabrt", "Cena brutto", 10),
            Percent("rabat", "Rabat", 7),
            Price("CenaNetWalzRab", "Po rabacie", 9),
            Money("wartnetWal", foreignCurrency ? "Wart net wal" : "Netto", 10),
            Money("wartnet", "Netto PLN", 10).ReadOnly(),
            Col("IdnVat", "VAT", 6),
            Money("wartvat", "Kwota VAT" + home, 9),
            Money("wartbrt", "Brutto" + home, 10),
            Percent("stawkacla", "Stawka cła"),
            Money("WartClo", "Cło", 10).ReadOnly(),
            Price("Calc_CenaZakupu", "Cena zakupu", 10).ReadOnly(),
            Col("lokalizacja", "Lokalizacja", 14).ReadOnly(),
            Col("nrseryjny", "Numery seryjne", 20),
            Col("termin_waznosci", "Termin ważności"),
            Col("uwagi", "Uwagi", 30)};
}

/// Lists name copies of the figures, made for showing; here the figures themselves are shown.
static QString FigureBehind(const QString &name)
{
    static const QHash<QString, QString> figures{{"ccenanetzrab", "CenaNetWalzRab"},
                                                 {"cwartnet", "wartnet"},
                                                 {"cwartvat", "wartvat"},
                                                 {"cwartbrt", "wartbrt"},
                                                 {"ccenabrt", "cenabrt"}};
    return figures.value(name.toLower(), name);
}

void ShowPositionColumns(TDataSet &positions, const QString &fieldList, bool foreignCurrency)
{
    const TDataSetPosition quietly(&positions);
    for (const auto &column : PositionColumns(foreignCurrency, fieldList == QLatin1String(StockTakingColumns)))
        if (TField *const field = positions.FindField(column->FieldName)) {
            field->SetDisplayLabel(column->DisplayLabel);
            field->SetDisplayWidth(column->DisplayWidth);
            field->SetDisplayFormat(column->DisplayFormat);
            field->SetReadOnly(column->ReadOnly);
        }
    for (TField *const field : positions.Fields())
        field->SetVisible(false);
    int place = 0;
    const auto show = [&](const QString &name) {
        if (TField *const field = positions.FindField(name); field && !field->Visible()) {
            field->SetVisible(true);
            field->SetIndex(place++);
        }
    };
    for (const QString &listed : fieldList.split(u';', Qt::SkipEmptyParts)) {
        const QString name = FigureBehind(listed).toLower();
        if (name == u"wartvat")
            show("IdnVat");
        if (name != u"wartnet" || foreignCurrency) // in the home currency it says the same twice
            show(name);
        // Whoever types sees at once what she has got, and in what it is counted.
        if (name == u"towrsymb")
            show("towrnazwa");
        else if (name == u"ilosc")
            show("JednostkaStr");
    }
}
