#pragma once

#include "framework/data/JSql.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/goods/C_Towary.h"

/// What the register of goods shows below its list, for goods that somebody names.
template <class TShell>
class TOfGoods : public TShell
{
public:
    TOfGoods(const char *column, const QString &goods) : TShell(nullptr), FColumn(column), FGoods(goods) {}

protected:
    TSqlText GetDefaultSQL() override
    {
        return AddSQLWhere(TShell::GetDefaultSQL(), TSqlText::Name(FColumn) + TSqlText(" = ?", FGoods));
    }

private:
    const QString FColumn;
    const QString &FGoods;
};

/// A list about the goods of the current position. It reads only while somebody sees it.
class TFGLGoods : public TFGridList
{
public:
    ~TFGLGoods() override;

    /// For TBxMasterDataListener.
    void SetMasterKey(const QString &goods, bool masterEmpty);

protected:
    void Show(std::unique_ptr<TClientDataSetBrowseShell> rows, const QString &storedId);
    virtual void Read();
    void showEvent(QShowEvent *event) override;

    QString FGoods;

private:
    std::unique_ptr<TClientDataSetBrowseShell> FRows;
    bool FStale = false;
};

/// The stock of goods in each warehouse; that of the document stands out.
class TFGLTowrPo : public TFGLGoods
{
public:
    explicit TFGLTowrPo(int warehouse);

    /// For orders: how the goods are packed, and what whoever orders them from a supplier should know.
    void ShowPackaging(bool withSupplierInfo);

protected:
    void Read() override;

private:
    void Paint(TCellParams &cell) const;

    const int FWarehouse;
    QLabel *FPackaging = nullptr;
    bool FWithSupplierInfo = false;
};

/// The prices of goods.
class TFGLTowrCennik : public TFGLGoods
{
public:
    TFGLTowrCennik();
};
