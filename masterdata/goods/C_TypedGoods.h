#pragma once

#include "platform/data/TSqlText.h"

/// Before the barcode of a single instance of goods.
constexpr QChar InstancePrefix = u'#';

/// The condition that the goods T may be put into documents, by this user.
TSqlText OfferedGoods();

/// The goods that have just this symbol or barcode, among those the user may see; empty when there are none, or
/// several.
QString GoodsOfCode(const QString &code);

enum TTypedGoodsResult { tgFound, tgNone, tgGivenUp };
/// What a clerk has typed or scanned for a position: a symbol, a barcode, or words of a name. Where several goods fit
/// she chooses among them, and sees their stock in that warehouse (0: in all).
TTypedGoodsResult FindTypedGoods(const QString &text, int warehouse, QString &goods);
/// The goods typed into a cell, which keeps what it had when there is no answer.
QString TypedGoods(const QString &text);
