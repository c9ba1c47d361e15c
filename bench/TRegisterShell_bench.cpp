#include "TBenchList.h"

#include "documents/register/C_Operacje.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/goods/C_Towary.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"

namespace {

/// Sorted, with the sums below it.
template <class TList>
double Opening(TRegister<TList> &company)
{
    return Milliseconds([&] {
        ReadWhole(*company.List);
        for (const TAggregateField *const sum : company.List->GetDataSet()->AggregateFields())
            sum->Value();
    });
}

template <class TList>
double Ours()
{
    TRegister<TList> company(BenchParams());
    return Opening(company);
}

/// A thousand of them: the benches that save invoices leave theirs in the large company.
template <TConnectionParams (*Company)()>
double Documents()
{
    TRegister<TShellOperacje> company(Company());
    return Opening(company) * 1000 / company.List->GetDataSet()->RecordCount();
}

/// The list's columns that the table has, as they stand there.
template <class TList>
double Reference()
{
    TRegister<TList> company;
    company.List->Reopen();
    const QString read = company.List->GetSQL().ToString();
    QList<TSqlText> columns;
    const TSqlText from = " FROM " + TSqlText::Name(company.List->GetTableName());
    const auto table = SqlWork->OpenQuery("SELECT *" + from + " LIMIT 0");
    for (const TField *const column : table->Fields())
        if (company.List->FindField(column->FieldName()) &&
            !read.contains("NULL) AS `" + column->FieldName() + '`', Qt::CaseInsensitive))
            columns += TSqlText::Name(column->FieldName());
    return Milliseconds([&] { company.Connection.Select("SELECT " + TSqlText::Joined(columns, ", ") + from); });
}

const TBench Contractors("opening the list of 50,000 contractors, ms", 3, Ours<TShlKontrah>, Reference<TShlKontrah>);
const TBench Goods("opening the register of 200,000 goods with stock and prices, ms", 3, Ours<TShellTowary>,
                   Reference<TShellTowary>);
const TBench ThisMonth("opening 1,000 of this month's documents with 640,000 positions in the books against 7,000, ms",
                       1.5, Documents<BenchParams>, Documents<SmallBenchParams>);

} // namespace
