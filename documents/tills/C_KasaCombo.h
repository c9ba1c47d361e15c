#pragma once

#include <functional>

#include "C_KasaFiskalna.h"

// Posnet Combo registers are served by the program sk_d.exe, which stays in memory. It watches a folder for each
// register, takes the requests put there and leaves the answers in another.

enum TComboRequest { crGoods, crReadSales, crReadAndZeroSales };

/// The folders of one register.
class TComboFolders
{
public:
    /// Raises when the company has not said where they are.
    explicit TComboFolders(const TKasaFiskalna &kasa);

    /// Starts the program unless it runs. False when the user gave up.
    bool StartProgram(const std::function<bool()> &stopped) const;

    QString Answer(TComboRequest request) const;
    /// Removes the answer of last time, so that the next one is this request's.
    void Send(TComboRequest request, const QStringList &records = {}) const;
    /// False when the user gave up; the program is not to begin with the request any more then.
    bool WaitForAnswer(TComboRequest request, const std::function<bool()> &stopped) const;
    /// For people who look into what a register said. It does not matter if it cannot be kept.
    void KeepAnswer(TComboRequest request) const;

private:
    QString Input(TComboRequest request) const;

    QString FRoot, FNumber;
};

/// A process of that program runs, whoever started it. One that was started from another folder serves other registers.
bool IsProcessRunning(const QString &program);

/// The code that the register has for a symbol: its last five digits.
QString ComboCode(const QString &symbol);
/// In hundredths: "1250".
QString FormatComboPrice(const TDecimal &amount);
QString ComboUnitCode(int unit);
QString GoodsLineCombo(const TKasaGoods &goods);

QList<TKasaSale> LoadSalesFileCombo(const QString &fileName);
/// Sales whose code belongs to exactly one of our goods get its key.
void FindGoodsForCombo(QList<TKasaSale> &sales);
