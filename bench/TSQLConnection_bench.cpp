#include "TBench.h"

#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

#include <mysql.h>

namespace {
constexpr char Goods[] = "SELECT * FROM TowrNg";

double Ours()
{
    TSQLConnection connection;
    connection.SetParams(BenchParams());
    connection.Open();
    return Milliseconds([&] { connection.Select(TSqlText(Goods)); });
}

double Reference()
{
    const TConnectionParams params = BenchParams();
    MYSQL *const connection = mysql_init(nullptr);
    mysql_options(connection, MYSQL_SET_CHARSET_NAME, "utf8mb4");
    if (!mysql_real_connect(connection, nullptr, qPrintable(params.UserName), nullptr, qPrintable(params.Database), 0,
                            params.Socket.toUtf8(), 0))
        throw std::runtime_error(mysql_error(connection));
    const double time = Milliseconds([&] {
        mysql_query(connection, Goods);
        mysql_free_result(mysql_store_result(connection));
    });
    mysql_close(connection);
    return time;
}

const TBench Reading("reading 200,000 goods, ms", 1.2, Ours, Reference);
} // namespace
