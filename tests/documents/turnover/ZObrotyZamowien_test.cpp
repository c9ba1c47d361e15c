#include "documents/turnover/C_ZObrotyZamowien.h"

#include "documents/turnover/C_PlacesZObrotyZamowien.h"
#include "support/TTestRegister.h"

namespace {

/// Twenty ordered from a supplier, of which eight have come; five by a customer, all gone; one that was called off; and
/// what is no order.
class TOrderTurnover : public TTestRegister
{
protected:
    explicit TOrderTurnover(const QString &login = "biuro") : TTestRegister(login)
    {
        Add("o-supplier", 28, "MagTyp = 0, ilosc = 20, zrealizowano = 8, cenanet = 10, wartnet = 200");
        Add("o-customer", 27, "MagTyp = 2, ilosc = 5, zrealizowano = 5, cenanet = 30, wartnet = 150");
        Add("o-deleted", 27, "MagTyp = 2, ilosc = 1", "deleted = 1");
        Add("o-cancelled", 28, "MagTyp = 0, ilosc = 3", "`status` = 4");
        Add("o-old", 27, "MagTyp = 2, ilosc = 1", "wersja = 1");
        Add("o-operation", 73, "MagTyp = 0, ilosc = 1, TobGUID = 'drawing'");
        SqlWork->ExecSQL("INSERT INTO opng SET GUID = 'o-invoice', rodzaj = 5, grupaoper = 1, nrdokfin = 'F/1'");
        SqlWork->ExecSQL(
            "INSERT INTO oppo SET GUID = 'o-invoice', idnoper = 'o-invoice', idnoperfin = 'o-invoice', "
            "rodzaj = 5, idntowr = 'o-goods', domagazynu = 1, ilosc = 8, wartnet = 80, GUIDzm = 'o-supplier'");
    }
    ~TOrderTurnover() override
    {
        for (const char *const table : {"zmng", "zmpo", "opng", "oppo"})
            SqlWork->ExecSQL("DELETE FROM " + TSqlText::Name(table) + " WHERE GUID LIKE 'o-%'");
    }
    /// An order with one position of the goods "o-goods"; both have that key.
    static void Add(const QString &key, int kind, const TSqlText &position, const TSqlText &header = "wersja = 0")
    {
        SqlWork->ExecSQL(TSqlText("INSERT INTO zmng SET GUID = ?, rodzaj = ?, nrzamw = ?, kontrGUID = ?, "
                                  "datawystaw = '2020-03-10', ",
                                  key, kind, key, "k-" + key) +
                         header);
        SqlWork->ExecSQL(
            TSqlText("INSERT INTO zmpo SET GUID = ?, idnNG = ?, rodzaj = ?, idntowr = 'o-goods', ", key, key, kind) +
            position);
    }
    static QString KeysIn(const TShellZObrotyZamowien &list)
    {
        QStringList keys = QVariant(list.ShownKeys()).toStringList();
        keys.sort();
        return keys.join(' ');
    }

    TShellZObrotyZamowien List;
};

class TOrderTurnoverOfWorkshop : public TOrderTurnover
{
protected:
    TOrderTurnoverOfWorkshop() : TOrderTurnover("mistrz") {}
};

} // namespace

TEST_F(TOrderTurnover, TellsWhatIsStillToComeAndWhatHasCome)
{
    const std::pair<int, QString> views[]{{otAll, "o-cancelled o-customer o-supplier"},
                                          {otOpen, "o-supplier"},
                                          {otOpenFromSuppliers, "o-supplier"},
                                          {otOpenForCustomers, ""}};
    for (const auto &[view, keys] : views) {
        List.ShowFor({}, "o-goods", view);
        EXPECT_EQ(KeysIn(List), keys) << view;
    }
    List.ShowFor({}, "o-goods");
    ASSERT_TRUE(List.LocateKey("o-supplier"));
    EXPECT_EQ(List["Zpozostalo_dd"]->AsDecimal(), 12);
    EXPECT_EQ(List["ilosc_oo"]->AsDecimal(), 0);
    List.Realised.Reopen();
    EXPECT_EQ(List.Realised["numer"]->AsString(), "F/1");

    List.ShowFor("k-o-customer", "o-goods");
    EXPECT_EQ(KeysIn(List), "o-customer");
}

TEST_F(TOrderTurnoverOfWorkshop, KeepsWhatTheCompanyPays)
{
    List.ShowFor({}, "o-goods");
    ASSERT_TRUE(List.LocateKey("o-supplier"));
    EXPECT_EQ(List["wartnet_dd"]->AsDecimal(), 0);
    EXPECT_EQ(List["ilosc_dd"]->AsDecimal(), 20);
    ASSERT_TRUE(List.LocateKey("o-customer"));
    EXPECT_EQ(List["wartnet_oo"]->AsDecimal(), 150);
    List.Realised.Reopen();
    EXPECT_FALSE(List.Realised.LocateKey("o-invoice")); // nor what it buys
}
