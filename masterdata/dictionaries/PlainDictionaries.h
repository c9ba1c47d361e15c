#pragma once

#include "C_Slowniki.h"

/// The dictionaries that are their columns and nothing else.
QList<TDictionary> PlainDictionaries();
/// By the number in `rodzaj` of a way of payment, and of an account that serves it.
QStringList PaymentKinds();
