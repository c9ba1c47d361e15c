#pragma once

#include <QDate>

#include "platform/data/TDecimal.h"
#include "platform/data/TFieldRef.h"
#include "shell/start/TModule.h"

/// Currencies and what they are worth. Rates are those of the home currency for one unit.
class TDWaluty : public QObject
{
    Q_OBJECT
public:
    /// The rate of exactly this day. When it is missing the user may enter it; nothing is valued without a rate.
    std::optional<TDecimal> GetExchangeRate(int currency, int table, QDate day);
    /// Documents take the rate of the day before.
    std::optional<TDecimal> GetPreviousDayRate(int currency, int table);
    /// The user chooses one of the currency's rates; it begins with that of the day given. False when he did not.
    bool ChooseRate(int currency, int table, QDate &day, QString &tableNo, TDecimal &rate);
    /// Writes the rate into the fields of a document.
    bool FillRateFields(int currency, int table, const TFieldRef &day, const TFieldRef &tableNo, const TFieldRef &rate);
    /// Empty for an unknown one.
    QString GetCurrencySymbol(int currency);

private:
    bool IsHomeCurrency(int currency);
};

extern TModule<TDWaluty> DWaluty;
