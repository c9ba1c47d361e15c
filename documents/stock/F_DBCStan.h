#pragma once

#include "framework/lists/TFDBChild.h"

class TShlStockRows;
class TStatementShell;

/// A list whose rows are about goods: Enter opens their card.
class TFDBCAboutGoods : public TFDBChild
{
    Q_OBJECT
protected:
    /// The field holds the key of the goods; without one there is no card to open.
    TFDBCAboutGoods(const QString &name, int sysId, TPersistentDataSetBrowseShell &list, const QString &goodsField,
                    const QStringList &views);
    void DoEdit() override;

private:
    const QString FGoodsField;
};

/// Stock beside its minimum.
class TFDBCStockRows : public TFDBCAboutGoods
{
    Q_OBJECT
public:
    explicit TFDBCStockRows(TShlStockRows &list);
};

/// Any of the statements. It begins with the statement's questions and filters.
class TFDBCStockStatement : public TFDBCAboutGoods
{
    Q_OBJECT
public:
    TFDBCStockStatement(const QString &name, int sysId, TStatementShell &statement, const QString &goodsField,
                        const QStringList &views);

protected:
    void InitView() override;

private:
    TStatementShell &FStatement;
};
