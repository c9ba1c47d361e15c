#pragma once

#include <QHash>
#include <QObject>

#include "platform/data/TDecimal.h"
#include "shell/start/TModule.h"

/// 23 %
constexpr int DefaultIdnVat = 15;

/// As a fraction: 0.23. Rates of earlier years are known too; an unknown one raises.
TDecimal VatRateOfIdnVat(int idnVat);

/// The rows of "erp_vat". A number keeps its rate for ever, so they are read again only for a number not seen yet.
class TDVatRates : public QObject
{
    Q_OBJECT
public:
    TDecimal Rate(int idnVat);

private:
    QHash<int, TDecimal> FRates;
};

extern TModule<TDVatRates> DVatRates;
