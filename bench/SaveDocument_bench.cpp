#include "TBench.h"
#include "TBenchCompany.h"
#include "TStart.h"

#include "documents/buffer/D_OpngE.h"
#include "documents/sales/D_Sprzedaz.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"

namespace {

/// The program at work in one of the two companies, with an invoice for the hundred goods that have the longest
/// history.
class TInvoice
{
public:
    explicit TInvoice(const TConnectionParams &company) : FConnection(company)
    {
        const auto busiest = SqlWork->OpenQuery(
            "SELECT idntowr FROM oppo_wycena GROUP BY idntowr ORDER BY COUNT(*) DESC, idntowr LIMIT 100");
        for (; !busiest->Eof(); busiest->Next())
            FGoods += (*busiest)["idntowr"]->AsString();
        // So that there is something to sell, and the first save of the day is behind the connection.
        Fill({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1});
        Save();
        Fill({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
    }

    double Save()
    {
        return Milliseconds([&] {
            if (!FModule->GetDocObject().ApplyChanges())
                throw EError("The document was not saved.");
        });
    }

    /// The same goods, typed into the server's buffer before.
    double SaveFromBuffer()
    {
        SqlWork->ExecSQL("SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'mistrz')");
        TDOpngE document;
        document.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1});
        for (const QString &goods : std::as_const(FGoods))
            document.AddPosition(goods, 1, 1);
        const double time = Milliseconds([&] { document.Header.ApplyBuffer(); });
        document.Close();
        return time;
    }

    /// A document's rows, each by a statement, and a statement for each stock row. They are taken out again afterwards.
    double SavePlainly()
    {
        TINgPoCOMSprzed &document = FModule->GetDocObject();
        QList<TSqlText> statements{"START TRANSACTION", Insert("opng", *document.GetNgDataSet())};
        document.Positions.ReadEachPosition([&] {
            statements << Insert("oppo", *document.GetPoDataSet())
                       << TSqlText("UPDATE TowrPo SET ilosc = ilosc - 1 WHERE idntowr = ? AND magazyn = 1",
                                   document.Positions["idntowr"]->Value());
        });
        statements += "COMMIT";
        const double time = Milliseconds([&] {
            for (const TSqlText &statement : std::as_const(statements))
                FConnection.Execute(statement);
        });
        FConnection.Execute(
            {"DELETE n, p FROM opng n JOIN oppo p ON p.idnoper = n.GUID WHERE n.GUID = ?", document.GetHeaderGUID()});
        FConnection.Execute({"UPDATE TowrPo SET ilosc = ilosc + 1 WHERE idntowr IN (?) AND magazyn = 1",
                             QVariantList(FGoods.cbegin(), FGoods.cend())});
        return time;
    }

private:
    static QString Contractor(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM kontrah WHERE Symbol = ?", symbol});
    }

    static TSqlText Insert(const QString &table, const TDataSet &row)
    {
        QList<TSqlText> columns;
        QVariantList values;
        for (const TField *const field : row.Fields())
            if (field->OriginTable() == table && field->FieldName() != "idn" && !field->IsNull()) {
                columns += TSqlText::Name(field->OriginColumn());
                values += field->Value();
            }
        return "INSERT INTO " + TSqlText::Name(table) + " (" + TSqlText::Joined(columns, ", ") + ") VALUES (" +
               TSqlText::List(values) + ")";
    }

    void Fill(const TNgTransact &start)
    {
        FModule.emplace().NewDocument(start);
        for (const QString &goods : std::as_const(FGoods))
            FModule->AddPosition(goods, 1, 1);
    }

    const TStart FProgram;
    TBenchCompany FConnection;
    QStringList FGoods;
    std::optional<TDSprzedaz> FModule;
};

const TBench Saving(
    "saving an invoice of 100 positions with its valuation, ms", 7, [] { return TInvoice(BenchParams()).Save(); },
    [] { return TInvoice(BenchParams()).SavePlainly(); });
const TBench SavingBuffer(
    "saving an invoice of 100 positions from the server's buffer, ms", 5,
    [] { return TInvoice(BenchParams()).SaveFromBuffer(); }, [] { return TInvoice(BenchParams()).SavePlainly(); });
const TBench History(
    "saving that invoice among 640,000 positions against 7,000, ms", 1.5, [] { return TInvoice(BenchParams()).Save(); },
    [] { return TInvoice(SmallBenchParams()).Save(); });

} // namespace
