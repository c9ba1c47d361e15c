#pragma once

#include "C_ZlecKontrakt.h"
#include "platform/forms/Form.h"

// What a card shows of a contract or an order, whether the card is that of the row itself or of its event.

/// Number, description and contractor.
struct TFRKontrakty : TFormElement
{
    explicit TFRKontrakty(TShellEKontrakty &contract);
};

/// The same, with the contract, the closing date and "inactive".
struct TFRZlecenie : TFormElement
{
    explicit TFRZlecenie(TShellEZlec &order);
};
