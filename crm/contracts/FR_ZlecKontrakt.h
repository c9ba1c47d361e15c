#pragma once

#include "C_ZlecKontrakt.h"
#include "platform/forms/Form.h"

// What a card shows of a contract or an order, whether the card is that of the row itself or of its event.

/// Number, description and contractor.
struct TFRKontrakty : TFormElement
{
    explicit TFRKontrakty(TShellEKontrakty &contract);
};

/// The fields of an order: the same, with the contract, the closing date and "inactive".
struct TFRZlecenie : TFormElement
{
    explicit TFRZlecenie(TShellEZlec &order);
};

/// What a cost order is planned to cost and to bring. Surcharges and purchase costs are worked out by its shell.
struct TFRKalkulacja : TFormElement
{
    explicit TFRKalkulacja(TShellEZlec &order);
};

/// How it is posted, and what accountants want to know besides.
struct TFRKsiegowanie : TFormElement
{
    explicit TFRKsiegowanie(TShellEZlec &order);
};
