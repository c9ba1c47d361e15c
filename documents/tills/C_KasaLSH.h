#pragma once

#include <functional>
#include <optional>

#include "C_KasaFiskalna.h"

// Registers that are served by the program LSH457.EXE: it runs once for each exchange, with files in its own folder.

/// What it is told to do; the numbers are its modes.
enum TLSHMode { lmSendGoods = 2, lmReadSales = 3, lmReportAndZero = 4 };

/// Raises when the company has not said where the program is.
QString FileOfLSH457(const QString &name);
/// Runs the register's program. Its result code, 0 for success; none when the user gave up.
std::optional<int> RunLSH457(const TKasaFiskalna &kasa, const QString &fileName, TLSHMode mode,
                             const std::function<bool()> &stopped);
/// For people. Also for codes that nobody knows.
QString KasaErrorText(int code);

/// The code by which such a register knows the goods. Raises when it cannot know them, without a text when nobody wants
/// to hear of it.
QString ValidateKasaCodes(const TKasaGoods &goods);
/// As the program takes it, exact to the column.
QString GoodsLineLSH(const QString &code, const TKasaGoods &goods);

QList<TKasaSale> LoadSalesFileLSH(const QString &fileName);
/// Sales whose code belongs to exactly one of our goods get its key. Codes that we have sent may differ from those by
/// which the register tells its sales.
void FindGoodsForKasa(QList<TKasaSale> &sales, bool asSent = false);
