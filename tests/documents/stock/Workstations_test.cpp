#include <csignal>
#include <deque>
#include <random>
#include <thread>

#include <QApplication>

#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sources/C_InvoiceSource.h"
#include "documents/sources/C_OrderSource.h"
#include "finance/cash/D_KasaBank.h"
#include "finance/settlements/D_Rozlicz.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"
#include "platform/forms/TApplication.h"
#include "support/RunApart.h"
#include "support/TTestDocuments.h"

// Four workstations, each a process of its own, do random work on the same few goods, and some are killed while they
// save. A new kind of trade work is one more function of TWorkstation, named in its Work().

namespace {

// The first two go only from a lower warehouse to a higher one, so that their cost can be reckoned by hand. The last
// goes round, is issued from named deliveries, comes back and is corrected.
const QStringList RushGoods{"RUCH-1", "RUCH-2", "RUCH-3"};
const char RushMark[] = "ruch";

class TWorkstation
{
public:
    explicit TWorkstation(unsigned seed) : FRandom(seed)
    {
        // A document that a colleague has open is told so.
        QObject::connect(&FClosing, &QTimer::timeout, [] {
            if (QWidget *const message = QApplication::activeModalWidget())
                message->close();
        });
        FClosing.start(10);
    }

    /// True when something was saved.
    bool Work()
    {
        using W = TWorkstation;
        constexpr std::array works{&W::Buy,      &W::Buy,      &W::Buy,     &W::Sell,    &W::Sell,     &W::Sell,
                                   &W::Transfer, &W::Transfer, &W::Return,  &W::Change,  &W::BackDate, &W::Change,
                                   &W::Delete,   &W::Order,    &W::Order,   &W::Realise, &W::Realise,  &W::Realise,
                                   &W::Invoice,  &W::Invoice,  &W::Correct, &W::Correct};
        const auto close = qScopeGuard([this] { FDocument.CloseAll(), FOrder.GetDocObject().CloseAll(); });
        FSaved = &FDocument;
        try {
            if (Pick(0, 4) == 0)
                return Pay();
            if (Pick(0, 2) == 0)
                return WorkInBuffer();
            return (this->*works[Pick(0, works.size() - 1)])() && FSaved->ApplyChanges();
        } catch (const EError &error) {
            static const QRegularExpression refusal(
                "^$|^Braki|^Towaru zabrakło|(Wydano z|^Z) dostawy|na innym stanowisku|ktoś|Ktoś|maj?ą? już fakturę|"
                "są już na fakturze|Korygowana wartość|skorygowane|jest rozliczony na|^Rozliczyć można tylko|już "
                "używany|"
                "nie jest już otwarty|zafakturowanej nie można|rozliczono w tym czasie");
            EXPECT_TRUE(error.Message().contains(refusal)) << error.what();
            return false;
        }
    }

    /// The power goes off during the next save: when all but its COMMIT is done, or at any moment.
    void Doom()
    {
        if (Pick(0, 2) == 0) {
            SqlWork->GetConnection()->MarkSave = [] { return std::raise(SIGKILL), std::function<bool()>(); };
            return;
        }
        const std::chrono::microseconds delay(Pick(0, 40'000));
        QObject::connect(FDocument.GetNgDataSet(), &TClientDataSet::BeforeApplyUpdates, [delay] {
            std::thread([delay] { std::this_thread::sleep_for(delay), std::raise(SIGKILL); }).detach();
        });
    }

private:
    int Pick(int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(FRandom); }
    QDate Day() { return QDate::currentDate().addDays(-Pick(0, 9)); }
    TDecimal Quantity(int most) { return Pick(0, 3) ? Pick(1, most) : TDecimal::FromUnits(Pick(1, most * 1000), 3); }
    TDecimal Price() { return TDecimal::FromUnits(Pick(100, 999), 2); }

    bool Begin(int kind, int from, int to)
    {
        const QString contractor = SqlWork->GetStringValue(
            {"SELECT GUID FROM kontrah WHERE Symbol = ?", kind == dkFakturaZakupu ? "STAHLWALD" : "WIELBUD"});
        EXPECT_TRUE(FModule.NewDocument(
            {.Kind = kind, .KontrGUID = contractor, .SourceWarehouse = from, .TargetWarehouse = to, .Date = Day()}));
        FDocument.Set("opis", RushMark);
        return true;
    }

    static QString GoodsOf(int number)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", RushGoods[number]});
    }

    /// One to three, in any order of goods.
    bool AddPositions(int most, int firstGoods = 0)
    {
        for (int count = Pick(1, 3); count > 0; --count) {
            const int goods = Pick(firstGoods, 2);
            FModule.AddPosition(GoodsOf(goods), Quantity(most), Price());
            if (goods == 2 && Pick(0, 1))
                NameSource();
        }
        return true;
    }

    /// An issue names its delivery, a return its issue.
    void NameSource()
    {
        TShlEOpPo &position = FDocument.Positions;
        if (FDocument.Kind().Kind == dkFakturaZakupu)
            return;
        const int from = position["zmagazynu"]->AsInteger();
        position.Set("GUID_dostawy",
                     SqlWork->GetStringValue(
                         {"SELECT GUID FROM oppo WHERE idntowr = ? AND domagazynu = ? ORDER BY RAND(?) LIMIT 1",
                          position["idntowr"]->Value(), from, Pick(0, 9999)}));
        position.PostIfEditing();
    }

    bool Buy() { return Begin(dkFakturaZakupu, 0, Pick(1, 3)) && AddPositions(6); }
    bool Sell() { return Begin(Pick(0, 1) ? dkFaktura : dkWZ, Pick(1, 3), 0) && AddPositions(5); }
    bool Return() { return Begin(dkMinusRW, 0, Pick(1, 3)) && AddPositions(2, 2); }
    bool Transfer()
    {
        const int from = Pick(1, 3), to = (from + Pick(0, 1)) % 3 + 1;
        return Begin(dkMM, from, to) && AddPositions(4, from < to ? 0 : 2);
    }

    /// Anybody's, at one of its positions.
    bool OpenAny()
    {
        const QString guid = SqlWork->GetStringValue(
            {"SELECT GUID FROM opng WHERE opis = ? AND ilepoz > 0 ORDER BY RAND(?) LIMIT 1", RushMark, Pick(0, 9999)});
        if (guid.isEmpty() || !FModule.OpenDocument(guid) || FDocument.ReadOnly() || !FDocument.Positions.HasRecords())
            return false;
        FDocument.GetPoDataSet()->SetRecNo(Pick(1, FDocument.GetPoDataSet()->RecordCount()));
        return true;
    }
    bool Change()
    {
        if (!OpenAny())
            return false;
        Pick(0, 1) ? FDocument.Positions.Set("ilosc", Quantity(6)) : FDocument.Positions.Set("cenanet", Price());
        return true;
    }
    /// Ordered in the warehouses that documents issue from.
    bool Order()
    {
        TINgPoCOM &order = *(FSaved = &FOrder.GetDocObject());
        EXPECT_TRUE(FOrder.NewDocument(
            {.Kind = dkZamowienieOdbiorcy,
             .KontrGUID = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD'"),
             .SourceWarehouse = Pick(1, 3)}));
        order.Set("uwagi", RushMark);
        order.Set("rezerwacja", Pick(0, 1));
        for (int count = Pick(1, 3); count > 0; --count)
            FOrder.AddPosition(GoodsOf(Pick(0, 2)), Quantity(5), Price());
        return true;
    }
    /// Any order, in part or beyond what was ordered.
    bool Realise()
    {
        const QString order = AnyOf("SELECT GUID FROM zmng WHERE uwagi = ?");
        const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", order});
        const auto positions = SqlWork->OpenClientDataSet(
            {"SELECT P.*, R.DoRealizacji, R.MogeZrealizowac FROM zmpo P JOIN v_zmpo_realizacja R ON R.GUID = P.GUID "
             "WHERE P.idnNG = ?",
             order});
        if (header->IsEmpty())
            return false;
        TOrderSource source(*header, *positions);
        TNgTransact start = source.Start();
        start.Kind = Pick(0, 1) ? dkFaktura : dkWZ;
        if (!FModule.NewDocument(start, &source) || !FDocument.Positions.HasRecords())
            return false;
        if (Pick(0, 1))
            FDocument.Positions.Set("ilosc", Quantity(4));
        FDocument.Set("opis", RushMark);
        return true;
    }
    bool Invoice()
    {
        const QString note =
            AnyOf("SELECT GUID FROM opng WHERE rodzaj = 10 AND ilepoz > 0 AND opis = ? AND GUID NOT IN "
                  "(SELECT idnoper FROM oppo WHERE idnWZ <> '')");
        if (note.isEmpty())
            return false;
        TInvoiceSource source({note});
        return FModule.NewDocument(source.Start(), &source);
    }
    /// Goods whose cost nobody reckons by hand.
    bool Correct()
    {
        const QString document = AnyOf("SELECT GUID FROM opng WHERE rodzaj IN (1, 5, 10) AND ilepoz > 0 AND opis = ?");
        if (document.isEmpty())
            return false;
        TCorrectionSource source(document);
        if (!FModule.NewDocument(source.Start(), &source))
            return false;
        TShellKorektaPo &changes = *FDocument.Changes();
        if (!changes.Locate("towrsymb", RushGoods[2]) || changes["ilosc"]->AsDecimal() <= 0)
            return false;
        if (FDocument.Kind().Group == dgWarehouse || Pick(0, 1))
            changes.Set("ilosc", changes["ilosc"]->AsDecimal().DividedBy(2, 3));
        else
            changes.Set("cenanet", Price());
        changes.PostIfEditing();
        return true;
    }
    QString AnyOf(const char *sql)
    {
        return SqlWork->GetStringValue(TSqlText(sql, RushMark) + TSqlText(" ORDER BY RAND(?) LIMIT 1", Pick(0, 9999)));
    }

    bool BackDate() { return OpenAny() && (FDocument.Set("datawplywu", Day()), true); }
    bool Delete()
    {
        if (!OpenAny())
            return false;
        const bool all = Pick(0, 1);
        do
            FDocument.GetPoDataSet()->Delete();
        while (all && FDocument.Positions.HasRecords());
        return true;
    }

    /// The same goods, in the other editor.
    bool WorkInBuffer()
    {
        TDOpngE document;
        const auto close = qScopeGuard([&] { TApplication::Safely([&] { document.Close(); }); });
        const QString stored =
            Pick(0, 1) ? AnyOf("SELECT GUID FROM opng WHERE Calc_Ver = 3 AND ilepoz > 0 AND opis = ?") : QString();
        if (!stored.isEmpty()) {
            if (!document.OpenDocument(stored) || !document.Positions.HasRecords())
                return false;
            document.Positions.GetDataSet()->SetRecNo(Pick(1, document.Positions.GetDataSet()->RecordCount()));
            Pick(0, 1) ? document.Positions.Set("ilosc", Quantity(6)) : document.Positions.Set("cenanet", Price());
            document.Positions.PostIfEditing();
        } else {
            const bool buys = Pick(0, 1);
            const int warehouse = Pick(1, 3);
            EXPECT_TRUE(
                document.NewDocument({.Kind = buys         ? dkFakturaZakupu
                                              : Pick(0, 1) ? dkFaktura
                                                           : dkWZ,
                                      .KontrGUID = SqlWork->GetStringValue({"SELECT GUID FROM kontrah WHERE Symbol = ?",
                                                                            buys ? "STAHLWALD" : "WIELBUD"}),
                                      .SourceWarehouse = buys ? 0 : warehouse,
                                      .TargetWarehouse = buys ? warehouse : 0,
                                      .Date = Day()}));
            document.Header.Set("opis", RushMark);
            document.Header.Post();
            for (int count = Pick(1, 3); count > 0; --count)
                document.AddPosition(GoodsOf(Pick(0, 2)), Quantity(5), Price());
        }
        return document.ApplyChanges();
    }

    /// A part of anybody's invoice or all of it, or takes a payment back.
    bool Pay()
    {
        const QVariantList invoice = SqlWork->GetRowValues(
            {"SELECT GUID, platnikGUID, CPozostaloWal, (SELECT MIN(idnoper2) FROM rozrach WHERE idnoper = O.GUID) "
             "FROM v_rozrachunki O WHERE opis = ? AND CKwotaWal <> 0 ORDER BY RAND(?) LIMIT 1",
             RushMark, Pick(0, 9999)});
        if (invoice.isEmpty())
            return false;
        const QString guid = invoice[0].toString(), payment = invoice[3].toString();
        const TDecimal open = invoice[2].value<TDecimal>(), part = std::min(open.Abs(), Price());
        TSaveScope save(*SqlWork->GetConnection());
        if (!payment.isEmpty() && (open.IsZero() || Pick(0, 3) == 0)) {
            DRozlicz->Settle(guid, {}, {payment});
        } else {
            TINgPoCOMKasaBank document(DKasaBank->OpenRaport({dgBank, 1}));
            if (open.IsZero() || !document.NewPayment(open > 0, invoice[1].toString(), QDate::currentDate()))
                return false;
            document.Set("zaplacono", part);
            document.Settles = {{guid, part}};
            if (!document.ApplyChanges())
                return false;
        }
        save.Commit();
        return true;
    }

    std::mt19937 FRandom;
    TDSprzedaz FModule;
    TINgPoCOMSprzed &FDocument = FModule.GetDocObject();
    TDZamowienia FOrder;
    TINgPoCOM *FSaved = nullptr; // what this work is about
    QTimer FClosing;
};

/// What a process that the test below has started does.
TEST(Workstation, DISABLED_Works)
{
    const TTestLogin login("biuro");
    const TTestModules modules(AreaModules());
    TWorkstation workstation(qEnvironmentVariableIntValue("WORK_SEED"));
    for (int saved = 0; saved < qEnvironmentVariableIntValue("WORK_SAVES");)
        saved += workstation.Work();
    if (qEnvironmentVariableIntValue("WORK_DOOMED") && !HasFailure())
        for (workstation.Doom();;)
            workstation.Work();
}

class Workstations : public TTestDocuments
{
protected:
    /// One desk: its program is killed after some saves and started again, and the last time it ends in peace.
    static void RunDesk(int desk, int seed, int deaths)
    {
        for (int life = 0; life <= deaths; ++life) {
            const bool doomed = life < deaths;
            const TRunApart program("Workstation.DISABLED_Works", {{"WORK_SEED", seed * 100 + desk * 10 + life},
                                                                   {"WORK_SAVES", SavesOfADesk / (deaths + 1)},
                                                                   {"WORK_DOOMED", doomed}});
            EXPECT_TRUE(program.ExitCode == (doomed ? SIGKILL : 0) && program.Said.find("Failure") == std::string::npos)
                << "desk " << desk << " ended with " << program.ExitCode << ":\n"
                << program.Said;
        }
    }

    static std::string LastDeadlock()
    {
        TSQLConnection server;
        server.SetParams(TTestServer::Instance().AdministratorParams());
        server.Open();
        const auto status = server.Select("SHOW ENGINE INNODB STATUS");
        const QString text = status->Value(status->Rows()[0], 2).toString();
        return text.section("LATEST DETECTED DEADLOCK", 1).section("WE ROLL BACK", 0, 0).toStdString();
    }

    /// Warehouse by warehouse, with a queue of deliveries.
    static void ExpectFirstInFirstOut(const QString &goods)
    {
        struct TDelivery
        {
            TDecimal Quantity, Value, Gone = 0;
            TDecimal ValueGone() const { return (Value * Gone).DividedBy(Quantity, 2); }
        };
        const auto rows =
            SqlWork->OpenQuery({"SELECT * FROM oppo WHERE idntowr = ? AND ilosc <> 0 ORDER BY datawplywu, idn", goods});
        const TDataSet &row = *rows;
        QMap<int, TDecimal> costs;
        for (int warehouse = 1; warehouse <= 3; ++warehouse) {
            std::deque<TDelivery> queue;
            for (rows->First(); !rows->Eof(); rows->Next())
                if (row["domagazynu"]->AsInteger() == warehouse)
                    queue.push_back(
                        {row["ilosc"]->AsDecimal(), costs.value(row["idn"]->AsInteger(), row["wartnet"]->AsDecimal())});
            for (rows->First(); !rows->Eof(); rows->Next()) {
                if (row["zmagazynu"]->AsInteger() != warehouse)
                    continue;
                TDecimal &cost = costs[row["idn"]->AsInteger()];
                for (TDecimal wanted = row["ilosc"]->AsDecimal(); wanted > 0;) {
                    ASSERT_FALSE(queue.empty()) << "more has left warehouse " << warehouse << " than came";
                    TDelivery &first = queue.front();
                    const TDecimal taken = std::min(wanted, first.Quantity - first.Gone), before = first.ValueGone();
                    first.Gone += taken;
                    wanted -= taken;
                    cost += first.ValueGone() - before;
                    if (first.Gone == first.Quantity)
                        queue.pop_front();
                }
                ExpectValues(row, "wartmag=" + cost.ToString());
            }
            TDecimal quantity, value;
            for (const TDelivery &left : queue)
                quantity += left.Quantity - left.Gone, value += left.Value - left.ValueGone();
            ExpectValues(
                *SqlWork->OpenQuery({"SELECT * FROM TowrPo WHERE idntowr = ? AND magazyn = ?", goods, warehouse}),
                QString("ilosc=%1 wartosc=%2").arg(quantity.ToString(), value.ToString()));
        }
    }

    static constexpr int SavesOfADesk = 48;
};

TEST_F(Workstations, LeaveTheBooksInOrderWhateverTheyDoAtOnce)
{
    const QStringList goods{NewGoods(RushGoods[0]), NewGoods(RushGoods[1]), NewGoods(RushGoods[2])};
    const int seed = qEnvironmentVariableIntValue("TEST_SEED");
    {
        std::vector<std::jthread> desks;
        for (int desk = 0; desk < 4; ++desk)
            desks.emplace_back(RunDesk, desk, seed, desk);
    }

    EXPECT_GT(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM opng WHERE opis = ?", RushMark}), SavesOfADesk);
    EXPECT_EQ(LastDeadlock(), "");
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM TowrPo WHERE ilosc < 0"), 0);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM oppo d WHERE idntowr = ? AND wydano <> "
                                        "(SELECT IFNULL(SUM(i.ilosc), 0) FROM oppo i WHERE i.GUID_dostawy = d.GUID)",
                                        goods[2]}),
              0);
    ExpectBooksInOrder();
    ExpectFirstInFirstOut(goods[0]);
    ExpectFirstInFirstOut(goods[1]);

    // Piece by piece has come to the same as all at once.
    const TSqlText takings = "SELECT SUM(CRC32(CONCAT_WS(' ', rozchod, dostawa, ilosc, wartosc))) FROM oppo_rozchody";
    const TDecimal before = SqlWork->GetFloatValue(takings);
    const TSaveScope trial(*SqlWork->GetConnection());
    SqlWork->ExecSQL("CALL kelt_ng_tools('VALUE.ALL', '', '', '', '', '', '')");
    EXPECT_EQ(SqlWork->GetFloatValue(takings), before);
}

} // namespace
