#pragma once

#include <QVariantList>

#include "platform/data/TDecimal.h"

/// A shop's cash register, as the dictionary has it.
struct TKasaFiskalna
{
    int Key = 0;    // also its folder with programs that have one for each register
    int Family = 0; // 0: that of LSH457, else Posnet Combo
    int Port = 0;   // serial port
    int Number = 0; // on the line
    int PriceClass = 0;
    int NameLength = 0; // longest name of goods; 0: as long as the file has room for
};

/// Goods on their way to a register.
struct TKasaGoods
{
    QString GUID, Symbol, Barcode, Name;
    QString Group;     // "01" where the card names none
    QString VatLetter; // of the rate; "_" when it has none
    int Unit = 0;
    TDecimal GrossPrice;
};

/// What the register gets of those goods, at its prices. Their names fit into so many letters.
QList<TKasaGoods> GoodsForKasa(const QVariantList &keys, const TKasaFiskalna &kasa, int nameLength);

/// What a register has counted for one of its codes since its counters were last zeroed.
struct TKasaSale
{
    QString Code;
    TDecimal Quantity, Value; // gross
    QString Goods;            // their key, once they are found
};

/// A counter as the files have it: digits, in which blanks and dots mean nothing, of so many places.
TDecimal KasaCounter(QString text, int places);
/// Adds what a line says. Codes that have sold nothing are left out; a value without a quantity, or the reverse,
/// raises.
void AddKasaSale(QList<TKasaSale> &sales, const TKasaSale &sale);

/// Digits alone; also an empty text.
bool IsDigitsOnly(const QString &text);
