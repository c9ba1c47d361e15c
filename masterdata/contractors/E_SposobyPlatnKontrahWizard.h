#pragma once

#include <QString>

/// The ways in which a contractor pays for particular branches of goods. True when the user went to the end.
bool EditContractorPaymentMethods(const QString &contractor, const QString &name);
