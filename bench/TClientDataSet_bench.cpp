#include "TBench.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"

#include <mysql.h>

namespace {
constexpr char Goods[] =
    "SELECT idn, GUID, symbol, Nazwa, wwwsortorder, TreeNode, jednostka, cenaewid, cenazkpnet, cena_minimalna, usluga, "
    "sww, pkwiu, opis, vat, opakowanie, ilewopakowaniu, waga, wyroznik, promocja_status FROM TowrNg";

/// All goods on a list, the way windows open them.
struct TGoodsList : TClientDataSet
{
    TGoodsList()
    {
        Connection.SetParams(BenchParams());
        Connection.Open();
        SetProvider(&Provider);
        SetCommandText(Goods);
    }

    TSQLConnection Connection;
    TSQLDataSet Source{nullptr, &Connection};
    TDataSetProvider Provider{nullptr, &Source};
};

double Open()
{
    TGoodsList goods;
    return Milliseconds([&] { goods.Open(); });
}

/// Something done to the open list.
TBench::TMeasure WithGoods(const std::function<void(TGoodsList &)> &work)
{
    return [work] {
        TGoodsList goods;
        goods.Open();
        return Milliseconds([&] { work(goods); });
    };
}

/// The same rows read by plain code.
double ReadPlainly(double (*measure)(const std::function<void()> &read))
{
    const TConnectionParams params = BenchParams();
    MYSQL *const connection = mysql_init(nullptr);
    mysql_options(connection, MYSQL_SET_CHARSET_NAME, "utf8mb4");
    if (!mysql_real_connect(connection, nullptr, qPrintable(params.UserName), nullptr, qPrintable(params.Database), 0,
                            params.Socket.toUtf8(), 0))
        throw std::runtime_error(mysql_error(connection));
    MYSQL_RES *rows = nullptr;
    const double figure = measure([&] {
        mysql_query(connection, Goods);
        rows = mysql_store_result(connection);
    });
    mysql_free_result(rows);
    mysql_close(connection);
    return figure;
}

double Held(const std::function<void()> &read)
{
    const double before = HeldMegabytes();
    read();
    return HeldMegabytes() - before;
}

double HeldByList()
{
    TGoodsList goods;
    return Held([&] { goods.Open(); });
}

double LookUp()
{
    TGoodsList goods;
    goods.Open();
    const TField *const key = goods["GUID"];
    QStringList keys;
    for (int i = 0; i < 10000; ++i)
        keys += goods.ValueAt(i * 7919 % goods.RecordCount(), key).toString();
    goods.Locate("GUID", keys[0]);
    goods.Locate("GUID", keys[1]);
    return Milliseconds([&] {
        for (const QString &wanted : keys)
            if (!goods.Locate("GUID", wanted))
                throw std::runtime_error("not found");
    });
}

const TBench Figures[] = {
    {"opening a list of 200,000 goods, ms", 1.2, Open, [] { return ReadPlainly(Milliseconds); }},
    {"memory the list holds, MB", 1.3, HeldByList, [] { return ReadPlainly(Held); }},
    {"sorting it by name against opening it, ms", 1, WithGoods([](auto &goods) { goods.SetIndexFieldNames("Nazwa"); }),
     Open},
    {"sorting it by price, ms", 0.2, WithGoods([](auto &goods) { goods.SetIndexFieldNames("cenaewid"); }), Open},
    {"filtering it, ms", 0.2, WithGoods([](auto &goods) {
         goods.SetFilter("Nazwa LIKE '%a%'");
         goods.SetFiltered(true);
     }),
     Open},
    {"making an index by key, ms", 0.3, WithGoods([](auto &goods) {
         // The first search reads the rows up to the one it finds, the second makes the index.
         goods.Locate("GUID", goods["GUID"]->Value());
         goods.Locate("GUID", goods["GUID"]->Value());
     }),
     Open},
    {"10,000 look-ups by key, ms", 0.05, LookUp, Open},
};
} // namespace
