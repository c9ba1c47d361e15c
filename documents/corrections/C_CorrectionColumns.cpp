#include "C_CorrectionColumns.h"

#include "documents/positions/C_PositionColumns.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/Columns.h"
#include "framework/data/TLookupSql.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TDataSet.h"

const TChoices CorrectionModes{{int(rmNetPrice), "Klasyczne od ceny netto"},
                               {int(rmNetValue), "Od wartości netto do ceny netto"},
                               {int(rmNetValueDiscount), "Od wartości netto do rabatu"},
                               {int(rmNetPriceViaGross), "Od brutto do netto (fiskalny)"},
                               {int(rmGrossValue), "Wychodzące od wart.Brutto"},
                               {int(rmGrossPrice), "Wychodzące od ceny Brutto"},
                               {int(rmNetValueAndVat), "Od netto wal do cena net. z edycja vat"},
                               {int(rmGrossPriceRounded), "Od ceny brutto do netto POS"}};

std::vector<TFormElement> CorrectionColumns(const TDataSet &rows, const TCorrectionNames &names, bool foreignCurrency,
                                            bool withPrices)
{
    std::vector<TFormElement> columns{Field(names.Is("towrsymb"), "Symbol").Width(13).ReadOnly().Frozen()};
    const auto add = [&](const QString &name, const QString &title, int width, const QString &format,
                         bool withDifference = false, bool isShown = true) {
        const QString was = names.Was(name), is = names.Is(name), difference = names.Difference(name);
        if (!format.isEmpty())
            for (const QString &field : {was, is, withDifference ? difference : is})
                rows[field]->SetDisplayFormat(format);
        if (!isShown) // the next document may show it, and formats are kept from window to window
            return;
        const auto line = [&](const QString &field, const char *caption) {
            TFormElement column = name == u"idnvat" ? Lookup(field, title + '|' + caption, Lookups::ShortVatRates)
                                                    : Field(field, title + '|' + caption).Format(format);
            return column.Width(width);
        };
        columns.push_back(line(was, "Było").ReadOnly());
        columns.push_back(line(is, "Jest").Under(was));
        if (withDifference)
            columns.push_back(line(difference, "Zmiana").Under(was).ReadOnly());
    };
    add("towrnazwa", "Nazwa", 28, {});
    rows[names.Is("towrnazwa")]->OnSetText = SetPositionName;
    add("ilosc", "Ilość", 9, QuantityFormat, true);
    if (withPrices) {
        add("cenanet", "Cena netto", 10, PriceFormat);
        add("rabat", "Rabat", 7, PercentFormat);
        if (rows.FindField(names.Is("CenaNetWalzRab")))
            add("CenaNetWalzRab", "Po rabacie", 10, PriceFormat);
        add("wartnetWal", foreignCurrency ? "Netto w walucie" : "Netto", 11, MoneyFormat, true);
        add("wartnet", "Netto PLN", 11, MoneyFormat, true, foreignCurrency);
        add("idnvat", "VAT", 6, {});
        add("wartvat", "Kwota VAT", 10, MoneyFormat, true);
        add("wartbrt", "Brutto", 11, MoneyFormat, true);
        add("cenabrt", "Cena brutto", 10, PriceFormat, true);
        add("kurs", "Kurs", 8, "0.0000##", false, foreignCurrency);
    }
    add("pkwiu", "PKWiU", 10, {});
    return columns;
}
