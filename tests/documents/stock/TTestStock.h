#pragma once

#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"

/// Documents of one goods that has never been in stock, dated some days back.
class TTestStock : public TTestDocuments
{
protected:
    struct TEntry
    {
        int Kind, DaysAgo, From, To;
        TDecimal Quantity, Price = 100;
        QVariantMap Fields = {}; // of the position
    };

    void Begin(const TEntry &entry)
    {
        const bool buying = entry.To != 0 && !DocKinds(entry.Kind).IsOneOf({dkZwrot, dkMinusWZ, dkKorektaFaktury});
        EXPECT_TRUE(Module.NewDocument({.Kind = entry.Kind,
                                        .KontrGUID = Contractor(buying ? "STAHLWALD" : "WIELBUD"),
                                        .SourceWarehouse = entry.From,
                                        .TargetWarehouse = entry.To,
                                        .Date = QDate::currentDate().addDays(-entry.DaysAgo)}));
        Module.AddPosition(Goods, entry.Quantity, entry.Price);
        for (const auto &[field, value] : entry.Fields.asKeyValueRange())
            Doc.Positions.Set(field, value);
        Doc.Positions.PostIfEditing();
    }

    /// The key of its position.
    QString Save(const TEntry &entry)
    {
        Begin(entry);
        EXPECT_TRUE(Doc.ApplyChanges());
        return Doc.Positions["GUID"]->AsString();
    }
    QString Buy(int daysAgo, const TDecimal &quantity, const TDecimal &price)
    {
        return Save({dkFakturaZakupu, daysAgo, 0, 1, quantity, price});
    }
    QString Sell(int daysAgo, const TDecimal &quantity, int warehouse = 1)
    {
        return Save({dkFaktura, daysAgo, warehouse, 0, quantity});
    }
    void Open(const QString &position)
    {
        EXPECT_TRUE(
            Module.OpenDocument(SqlWork->GetStringValue({"SELECT idnoper FROM oppo WHERE GUID = ?", position})));
    }

    /// A customer's order of one position that reserves its goods, saved as its editor would; the position's key.
    QString Order(int quantity)
    {
        const QString order = NewGUIDString(), position = NewGUIDString();
        SqlWork->ExecSQL({"INSERT INTO zmng (GUID, rodzaj) VALUES (?, 27)", order});
        OrderHeader = SqlWork->OpenQuery({"SELECT * FROM zmng WHERE GUID = ?", order});
        OrderRows = SqlWork->OpenClientDataSet({"SELECT * FROM zmpo WHERE idnNG = ?", order});
        OrderRows->Append();
        OrderRows->SetFieldValues(
            "GUID;idnNG;rodzaj;idntowr;idnmagazyn;MagTyp;reserve;ilosc;wersja",
            QVariantList{position, order, 27, Goods, 1, 2, 1, quantity, (*OrderHeader)["wersja"]->Value()});
        SaveOrder();
        return position;
    }
    void SaveOrder()
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL zmng_tools('BEFORE.APPLY', ?, JSON_ARRAY(?))", (*OrderHeader)["GUID"]->Value(), Goods});
        OrderRows->ApplyUpdates(0);
        SqlWork->ExecSQL(
            {"CALL kelt_ng_tools('ZMNG.after.apply', ?, '', '', '', '', '')", (*OrderHeader)["GUID"]->Value()});
        save.Commit();
    }

    static void ExpectPosition(const QString &guid, const QString &values)
    {
        ExpectValues(
            *SqlWork->OpenQuery(
                {"SELECT p.*, n.ewidenc FROM oppo p JOIN opng n ON n.GUID = p.idnoper WHERE p.GUID = ?", guid}),
            values);
    }
    void ExpectStock(int warehouse, const QString &values) const
    {
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM TowrPo WHERE idntowr = ? AND magazyn = ?", Goods, warehouse}),
                     values);
    }

    std::unique_ptr<TSQLDataSet> OrderHeader;
    std::unique_ptr<TClientDataSet> OrderRows;
    const QString Goods = NewGoods("T" + NewGUIDString().mid(1, 8));
    TDSprzedaz Module;
    TINgPoCOMSprzed &Doc = Module.GetDocObject();
};

/// A setting of the company for as long as a test needs it.
class TStockSetting
{
public:
    TStockSetting(const QString &key, const QVariant &value) : FSetting(Find(key)) { Write(value); }
    ~TStockSetting() { Write(FSetting.Default); }

private:
    static const TSettingBase &Find(const QString &key)
    {
        return **std::ranges::find(TSettingBase::All(), key, &TSettingBase::Key);
    }
    void Write(const QVariant &value) const
    {
        if (FSetting.Type == stBool)
            static_cast<const TSetting<bool> &>(FSetting).Set(value.toBool());
        else
            static_cast<const TSetting<int> &>(FSetting).Set(value.toInt());
    }

    const TSettingBase &FSetting;
};
