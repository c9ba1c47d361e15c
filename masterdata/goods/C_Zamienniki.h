#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// The goods that can stand for these, with their stock in a warehouse. A pair is found from either side.
class TShlZamienniki : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlZamienniki(const QString &goodsGUID, int warehouse);
};

/// The pairs of substitutes, to be changed.
class TShlEZamienniki : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShlEZamienniki(const QString &goodsGUID);

    /// On the other side of the current pair, or of a new one.
    void SetSubstitute(const QString &goodsGUID, bool newPair);

private:
    const QString FGoods;
};

/// How other units are turned into that one, for these goods.
class TShlPrzeliczniki : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlPrzeliczniki(const QString &goodsGUID, int outputUnit);

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;

private:
    const QString FGoods;
    const int FOutputUnit;
};

/// The list begins at the key, which becomes that of the goods chosen.
bool ChooseSubstitute(const QString &goodsGUID, QVariant &key, int warehouse = 1, const QString &caption = {});
