#include "TBench.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"

#include <mysql.h>

namespace {
constexpr char Goods[] =
    "SELECT idn, GUID, symbol, Nazwa, wwwsortorder, TreeNode, jednostka, cenaewid, cenazkpnet, cena_minimalna, usluga, "
    "sww, pkwiu, opis, vat, opakowanie, ilewopakowaniu, waga, wyroznik, promocja_status FROM TowrNg ORDER BY idn "
    "LIMIT 10000";

/// Every goods item gets another place in the order, and the next time its old one.
QString Toggled(const QString &place)
{
    return place.startsWith('+') ? place.mid(1) : '+' + place;
}

double Ours()
{
    TSQLConnection connection;
    connection.SetParams(BenchParams());
    connection.Open();
    TSQLDataSet source(nullptr, &connection);
    TDataSetProvider provider(nullptr, &source);
    TClientDataSet goods;
    goods.SetProvider(&provider);
    goods.SetCommandText(Goods);
    goods.Open();
    TField *const place = goods["wwwsortorder"];
    for (; !goods.Eof(); goods.Next()) {
        goods.Edit();
        place->SetValue(Toggled(place->AsString()));
        goods.Post();
    }
    return Milliseconds([&] { goods.ApplyUpdates(); });
}

/// The same statements, ready to be sent.
double Reference()
{
    const TConnectionParams params = BenchParams();
    MYSQL *const connection = mysql_init(nullptr);
    mysql_options(connection, MYSQL_SET_CHARSET_NAME, "utf8mb4");
    if (!mysql_real_connect(connection, nullptr, qPrintable(params.UserName), nullptr, qPrintable(params.Database), 0,
                            params.Socket.toUtf8(), CLIENT_FOUND_ROWS))
        throw std::runtime_error(mysql_error(connection));
    mysql_query(connection, Goods);
    MYSQL_RES *const rows = mysql_store_result(connection);
    QByteArrayList updates;
    while (const MYSQL_ROW row = mysql_fetch_row(rows))
        updates += "UPDATE TowrNg SET wwwsortorder = '" + Toggled(row[4]).toUtf8() + "' WHERE idn = " + row[0] +
                   " AND wwwsortorder <=> '" + row[4] + "' COLLATE utf8mb4_nopad_bin";
    mysql_free_result(rows);
    const double time = Milliseconds([&] {
        mysql_query(connection, "START TRANSACTION");
        for (const QByteArray &update : updates)
            if (mysql_real_query(connection, update, ulong(update.size())) || mysql_affected_rows(connection) != 1)
                throw std::runtime_error(mysql_error(connection));
        mysql_query(connection, "COMMIT");
    });
    mysql_close(connection);
    return time;
}

const TBench Saving("saving 10,000 changed rows, ms", 1.5, Ours, Reference);
} // namespace
