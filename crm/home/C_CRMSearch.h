#pragma once

#include "crm/events/C_CommisionRegisters.h"

/// The user's events of all kinds that hold the words of a phrase, or the one whose number it gives: "id=15".
class TShlSearch : public TShlZdarzeniaKontrahenta
{
    Q_OBJECT
public:
    /// In force from the next opening.
    QString Phrase;

protected:
    TSqlText PrepareBaseSQL() override;
};

/// The number in "id=15" or "IDN = 15"; nothing for any other phrase.
std::optional<int> EventNumberIn(const QString &phrase);
