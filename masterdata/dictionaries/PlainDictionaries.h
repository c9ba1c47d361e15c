#pragma once

#include "C_Slowniki.h"

/// The dictionaries that are their columns and nothing else.
QList<TDictionary> PlainDictionaries();
/// By the number in `rodzaj` of a way of payment, and of an account that serves it.
QStringList PaymentKinds();
/// For a field that holds the number of a bank account.
void CheckAccount(const QVariant &account);
