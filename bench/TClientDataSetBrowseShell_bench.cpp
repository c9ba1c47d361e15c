#include <QThread>

#include "TBench.h"
#include "TBenchCompany.h"

#include "framework/data/TFlatCDSShell.h"

namespace {

/// All goods on a list, as the company's people have it.
struct TGoodsList : TFlatCDSShell
{
    TGoodsList()
        : TFlatCDSShell("SELECT idn, GUID, symbol, Nazwa, wwwsortorder, TreeNode, jednostka, cenaewid, cenazkpnet, "
                        "cena_minimalna, usluga, sww, pkwiu, opis, vat, opakowanie, ilewopakowaniu, waga, wyroznik, "
                        "`localtime` FROM TowrNg")
    {
        TimeFieldName = "localtime";
        // Just loaded, all goods are news. In the morning they are not.
        while (SqlWork->GetIntegerValue("SELECT COUNT(*) FROM TowrNg WHERE `localtime` > NOW() - INTERVAL 11 SECOND") >
               1000)
            QThread::sleep(1);
    }

    TBenchCompany Connection{BenchParams()};
};

double Open()
{
    TGoodsList goods;
    return Milliseconds([&] { goods.Reopen(); });
}

double ReadChanged()
{
    TGoodsList goods;
    goods.Reopen();
    goods.Connection.Execute("UPDATE TowrNg SET wyroznik = UUID() WHERE idn % 1000 = 7 LIMIT 100");
    return Milliseconds([&] { goods.Reopen(); });
}

/// Five sums, before or after a row has changed.
double SumUp(bool again)
{
    TGoodsList goods;
    for (const char *column : {"cenaewid", "cenazkpnet", "cena_minimalna", "ilewopakowaniu", "waga"})
        goods.FlatDataSet.FieldDefs[column].SummaryOptions.FooterKind = jskSum;
    goods.Reopen();
    const auto read = [&] {
        for (const TAggregateField *sum : goods.FlatDataSet.AggregateFields())
            sum->DisplayText();
    };
    if (!again)
        return Milliseconds(read);
    read();
    return Milliseconds([&] {
        goods.EditIfNeeded();
        goods["cenaewid"]->SetValue(12);
        goods.Post();
        read();
    });
}

const TBench Figures[] = {
    // The keys of all are compared, too: some may have gone, or others come in their place.
    {"reading 100 changed goods of 200,000 again, ms", 0.2, ReadChanged, Open},
    {"five sums over 200,000 goods, ms", 0.2, [] { return SumUp(false); }, Open},
    {"five sums after a changed row, ms", 0.001, [] { return SumUp(true); }, Open},
};

} // namespace
