#pragma once

#include "VCard.h"

class TShellEHR;

/// As far as the user may see him.
TVCardRec PersonToVCard(TShellEHR &person);
/// Changes only what the card gives; contacts that he has already are not added again. Nothing is saved.
void VCardToPerson(const TVCardRec &card, TShellEHR &person);
