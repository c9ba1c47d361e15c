#pragma once

#include "C_Slowniki.h"

/// The dictionaries that are their columns and nothing else.
QList<TDictionary> PlainDictionaries();
