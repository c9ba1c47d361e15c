#include "TSampleCard.h"

#include "support/TTestServer.h"

static TClientDataSet *Rows(QObject *owner, TSQLConnection &connection, const TSqlText &sql)
{
    auto *const source = new TSQLDataSet(owner, &connection);
    auto *const rows = new TClientDataSet(owner);
    rows->SetProvider(new TDataSetProvider(owner, source));
    rows->SetCommandText(sql);
    return rows;
}

TSampleCard::TSampleCard(const TSqlText &record)
{
    FConnection.SetParams(TTestServer::Instance().Params());
    FConnection.Open();
    Source.SetDataSet(::Rows(&FOwner, FConnection, record));
    Source.DataSet()->Open();
}

TLookupList TSampleCard::List(const TSqlText &sql, const QString &key, const QString &shown)
{
    return {::Rows(&FOwner, FConnection, sql), key, shown};
}

TFormElement TSampleCard::Rows(const TSqlText &sql)
{
    TClientDataSet *const rows = ::Rows(&FOwner, FConnection, sql);
    rows->Open();
    return Grid(new TDataSource(&FOwner, rows));
}

TLookupList TSampleCard::Dictionary(const QString &name)
{
    return List(TSqlText("SELECT Value, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = ") +
                    TSqlText::Value(name),
                "Value", "DisplayValue");
}
