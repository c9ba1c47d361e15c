// A row that was copied from one record and pasted into another, of another kind and another owner. Nobody can tell it
// from the same row typed there.

#include "TWalk.h"

#include "crm/events/C_ETasks.h"
#include "documents/buffer/D_OpngE.h"
#include "documents/orders/C_Zamowienia.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/positions/C_PositionColumns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TCardTable.h"
#include "framework/grids/RowsClipboard.h"
#include "framework/grids/TGridList.h"
#include "masterdata/contacts/C_PimAdr.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/recipes/C_Receptury.h"
#include "platform/data/Formats.h"
#include "production/planning/C_PlannerProd.h"
#include "production/technology/C_TOP.h"
#include "support/TTestDocuments.h"
#include "support/Waits.h"

namespace {

class Pasting : public TTestDocuments
{
protected:
    Pasting() : TTestDocuments("admin") {}

    /// By column; its keys and the time are of no interest.
    static QMap<QString, QString> ValuesOf(const TDataSet &row)
    {
        QMap<QString, QString> values;
        for (const TField *const field : row.Fields())
            if (!QStringList{"GUID", "idn", "localtime", "alocaltime", "przeliczono"}.contains(field->FieldName(),
                                                                                               Qt::CaseInsensitive))
                values[field->FieldName()] =
                    field->IsNumeric() ? field->AsDecimal().Trimmed().ToString() : PlainText(field->Value());
        return values;
    }

    /// The current row of one table goes into the other, and is typed there once more.
    static void ExpectAsTyped(const TPersistentDataSetShell &copied, TPersistentDataSetShell &table,
                              const std::function<void()> &type)
    {
        TClientDataSet &rows = *table.GetDataSet();
        const int count = rows.RecordCount();
        CopyRowsToClipboard(copied.GetDataSet(), {copied.GetDataSet()->Bookmark()});
        PasteRowsFromClipboard(&rows);
        ASSERT_EQ(rows.RecordCount(), count + 1);
        const auto pasted = ValuesOf(rows);
        rows.Delete();
        type();
        table.PostIfEditing();
        const auto typed = ValuesOf(rows);
        for (const auto &[column, value] : typed.asKeyValueRange())
            EXPECT_EQ(pasted[column], value) << column.toStdString();
    }

    /// As the window of positions shows them.
    static void ShowColumns(TDBAppShellModify &positions, int kind)
    {
        ShowPositionColumns(static_cast<TJClientDataSet &>(*positions.GetDataSet()), PositionFieldsOf(DocKinds(kind)),
                            false, true);
    }
};

TEST_F(Pasting, AnOrderedPositionIsThatOfItsOrder)
{
    const struct
    {
        int From, To;
        bool KeepsPrice = true;
    } cases[]{{dkOferta, dkZamowienieOdbiorcy},
              {dkZamowienieOdbiorcy, dkOferta},
              {dkZamowienieOdbiorcy, dkZamowienieOdbiorcy},
              {dkZamowienieDoDostawcy, dkZamowienieOdbiorcy, false}};
    for (const auto &[from, to, keepsPrice] : cases) {
        SCOPED_TRACE(DocKinds(from).Symbol.toStdString() + " -> " + DocKinds(to).Symbol.toStdString());
        TDZamowienia copied, order;
        ASSERT_TRUE(
            copied.NewDocument({.Kind = from,
                                .KontrGUID = Contractor(from == dkZamowienieDoDostawcy ? "STAHLWALD" : "WIELBUD"),
                                .SourceWarehouse = 1,
                                .TargetWarehouse = 1}));
        copied.GetDocObject().Set("wersja", 2);
        copied.GetDocObject().Set("terminrealizacji", QDate(2025, 3, 1).startOfDay());
        copied.AddPosition(Goods("BLG-0001"), 3, D("123.45"));
        copied.Positions().Set("towrnazwa", "Blacha na wymiar");
        copied.Positions().Set("zrealizowano", 1);
        copied.Positions().Post();
        ASSERT_TRUE(order.NewDocument(
            {.Kind = to, .KontrGUID = Contractor("HUTHURT"), .SourceWarehouse = 2, .TargetWarehouse = 2}));
        ShowColumns(order.Positions(), to);
        ExpectAsTyped(copied.Positions(), order.Positions(), [&, keepsPrice = keepsPrice] {
            order.AddPosition(Goods("BLG-0001"), 3, keepsPrice ? std::optional(D("123.45")) : std::nullopt);
            order.Positions().Set("towrnazwa", "Blacha na wymiar");
        });
    }
}

/// A price that nobody has typed is the contractor's own.
TEST_F(Pasting, EachContractorPaysByHisOwnPriceList)
{
    TDZamowienia copied, order;
    const auto begin = [](TDZamowienia &document, const char *contractor) {
        ASSERT_TRUE(document.NewDocument({.Kind = dkZamowienieOdbiorcy,
                                          .KontrGUID = Contractor(contractor),
                                          .SourceWarehouse = 1,
                                          .TargetWarehouse = 1}));
    };
    begin(copied, "HALMET");
    copied.AddPosition(Goods("BLG-0001"), 3);
    copied.GetDocObject().ApplyChanges();
    begin(order, "HUTHURT");
    ShowColumns(order.Positions(), dkZamowienieOdbiorcy);
    ExpectAsTyped(copied.Positions(), order.Positions(), [&] { order.AddPosition(Goods("BLG-0001"), 3); });
    EXPECT_NE(order.Positions()["CenaNetWalzRab"]->AsDecimal(), copied.Positions()["CenaNetWalzRab"]->AsDecimal());
}

TEST_F(Pasting, GoodsFromTheirRegisterBecomeAPosition)
{
    TShellTowary list;
    list.Reopen();
    ASSERT_TRUE(list.Locate("symbol", "BLG-0001"));
    TDZamowienia order;
    ASSERT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy,
                                   .KontrGUID = Contractor("HUTHURT"),
                                   .SourceWarehouse = 1,
                                   .TargetWarehouse = 1}));
    ShowColumns(order.Positions(), dkZamowienieOdbiorcy);
    ExpectAsTyped(list, order.Positions(), [&] { order.AddPosition(Goods("BLG-0001"), 1); });
}

TEST_F(Pasting, APositionIsWorthAsMuchInAnotherCurrency)
{
    const auto start = [](int kind, const char *customer, const char *supplier) {
        const bool buys = DocKinds(kind).Buys();
        return TNgTransact{.Kind = kind,
                           .KontrGUID = Contractor(buys ? supplier : customer),
                           .SourceWarehouse = !buys,
                           .TargetWarehouse = buys};
    };
    for (const auto &[kind, currency] :
         {std::pair{dkFaktura, 0}, {dkFaktura, 978}, {dkFakturaZakupu, 0}, {dkFakturaZakupu, 978}}) {
        SCOPED_TRACE(DocKinds(kind).Symbol.toStdString() + ' ' + std::to_string(currency));
        TDSprzedaz copied;
        ASSERT_TRUE(copied.NewDocument(start(kind, "WIELBUD", "STAHLWALD")));
        copied.AddPosition(Goods("BLG-0001"), 4, D("988.20"));
        const auto type = [](TShlOperacje &positions) {
            positions.Set("idnvat", 16);
            positions.Set("towrnazwa", "Blacha na wymiar");
            positions.Post();
        };
        type(copied.Positions());
        copied.Positions().Set("waga_jedn", 99); // what its card said then
        copied.Positions().Set("kat5", 99);
        copied.Positions().Post();
        TDOpngE invoice;
        TNgTransact other = start(kind, "HUTHURT", "HUTHURT");
        other.Currency = currency;
        ASSERT_TRUE(invoice.NewDocument(other));
        ShowColumns(invoice.Positions, kind);
        const TDecimal rate = invoice.Header["kurs"]->AsDecimal();
        EXPECT_EQ(rate != 1, currency != 0);
        ExpectAsTyped(copied.Positions(), invoice.Positions, [&] {
            invoice.AddPosition(Goods("BLG-0001"), 4, D("988.20").DividedBy(rate, currency != 0 ? 4 : 2));
            type(invoice.Positions);
        });
        invoice.Close();
    }
}

/// With the rate, the name and the price that somebody has typed, and not with those of the card.
TEST_F(Pasting, APositionStaysAsItIsWithinItsDocument)
{
    for (const int kind : {dkFaktura, dkFakturaZakupu}) {
        TDOpngE invoice;
        ASSERT_TRUE(invoice.NewDocument({.Kind = kind,
                                         .KontrGUID = Contractor("HUTHURT"),
                                         .SourceWarehouse = kind == dkFaktura,
                                         .TargetWarehouse = kind != dkFaktura}));
        ShowColumns(invoice.Positions, kind);
        invoice.AddPosition(Goods("BLG-0001"), 4, D("988.20"));
        invoice.Positions.Set("idnvat", 16);
        invoice.Positions.Set("towrnazwa", "Blacha na wymiar");
        invoice.Positions.Post();
        TClientDataSet &rows = *invoice.Positions.GetDataSet();
        const auto typed = ValuesOf(rows);
        CopyRowsToClipboard(&rows, {rows.Bookmark()});
        PasteRowsFromClipboard(&rows);
        ASSERT_EQ(rows.RecordCount(), 2);
        const auto pasted = ValuesOf(rows);
        for (const auto &[column, value] : typed.asKeyValueRange())
            EXPECT_TRUE(pasted[column] == value || column.startsWith("lp", Qt::CaseInsensitive))
                << column.toStdString() << ": " << value.toStdString() << ", " << pasted[column].toStdString();
        invoice.Close();
    }
}

TEST_F(Pasting, ALineBelowAListIsThatOfItsCard)
{
    TShellZamowienia list;
    ASSERT_TRUE(list.ShowDocument(SqlWork->GetStringValue(
        "SELECT n.GUID FROM zmng n JOIN zmpo p ON p.idnNG = n.GUID WHERE n.waluta = 978 AND n.deleted = 0 LIMIT 1")));
    list.Positions.Reopen();
    TDZamowienia card, order;
    ASSERT_TRUE(card.OpenDocument(list.KeyValueAsString()));
    ASSERT_TRUE(card.Positions().LocateKey(list.Positions.KeyValue()));
    ASSERT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy,
                                   .KontrGUID = Contractor("HUTHURT"),
                                   .SourceWarehouse = 2,
                                   .TargetWarehouse = 2}));
    ShowColumns(order.Positions(), dkZamowienieOdbiorcy);
    ExpectAsTyped(list.Positions, order.Positions(), [&] {
        CopyRowsToClipboard(card.Positions().GetDataSet(), {card.Positions().GetDataSet()->Bookmark()});
        PasteRowsFromClipboard(order.Positions().GetDataSet());
    });
}

TEST_F(Pasting, AnIssueBearsTheNumberOfItsOwnOrder)
{
    TDSprzedaz copied, issue;
    const auto begin = [](TDSprzedaz &document, const char *order) {
        ASSERT_TRUE(document.NewDocument({.Kind = dkRW, .SourceWarehouse = 1}));
        document.GetDocObject().Set("zlecenieGUID",
                                    SqlWork->GetValue({"SELECT GUID FROM zlec WHERE nr_zlecenia = ?", order}));
    };
    begin(copied, "K-101");
    begin(issue, "Z-101/1");
    copied.AddPosition(Goods("BLG-0001"), 3, 0);
    ShowColumns(issue.Positions(), dkRW);
    ExpectAsTyped(copied.Positions(), issue.Positions(), [&] { issue.AddPosition(Goods("BLG-0001"), 3, 0); });
    EXPECT_EQ(issue.Positions()["info"]->AsString(), "Z-101/1");
}

TEST_F(Pasting, AnOperationIsWorkOfItsSubOrder)
{
    const auto hall = [](int number) {
        return QString("{74000000-0000-4000-8000-%1}").arg(number, 12, 10, QChar(u'0'));
    };
    TShellETOB_TOP copied, object;
    ASSERT_TRUE(copied.OpenForKeyWithDetails(hall(3010100), omEdit));
    ASSERT_TRUE(object.OpenForKeyWithDetails(hall(5020100), omEdit));
    ASSERT_TRUE(copied.Operations.HasRecords());
    ExpectAsTyped(copied.Operations, object.Operations, [&] {
        object.Operations.Append();
        for (const char *const typed :
             {"rcpoGUID", "pr_ilosc_in", "pr_ilosc_mul", "pr_ilosc_add", "areaGUID", "towrnazwa", "uwagi"})
            object.Operations[typed]->SetValue(copied.Operations[typed]->Value());
    });
}

TEST_F(Pasting, ATaskIsStillToBeDoneForItsEvent)
{
    const auto event = [](TKindKey kind) {
        TShlEComsPersist made(kind);
        EXPECT_TRUE(made.NewEvent() && made.ApplyChanges());
        return made.GetKeyValue();
    };
    TShlEItems copied({rzStage}), tasks;
    copied.SetMasterGUID(event({rzPlan}));
    tasks.SetMasterGUID(event({rzRequest}));
    for (TShlEItems *const list : {&copied, &tasks})
        ASSERT_TRUE(list->OpenForKeyWithDetails({}, omEdit));
    const auto add = [](TShlEItems &list) {
        list.Append();
        for (const char *const time : {"StartTime", "DeadLine"})
            list[time]->SetValue(QDate(2027, 3, 1).startOfDay());
        list["Temat"]->SetValue("Spawanie");
        list["Opis"]->SetValue("Spoiny czołowe");
        list["Duration"]->SetValue(12);
        list.Post();
    };
    add(copied);
    copied.EditIfNeeded();
    copied["nrwewn"]->SetValue("E-1");
    copied["Status"]->SetValue(int(csDone));
    copied["Work_Duration"]->SetValue(11);
    copied["Koszt"]->SetValue(500);
    copied.Post();
    ASSERT_TRUE(copied.ApplyChanges());
    ExpectAsTyped(copied, tasks, [&] { add(tasks); });
}

TEST_F(Pasting, AnInputOfARecipeStandsInForNoOther)
{
    TShellERecepturyNg copied, recipe;
    ASSERT_TRUE(copied.OpenForKeyWithDetails("{91000000-0000-4000-8000-000000000002}", omEdit));
    ASSERT_TRUE(recipe.OpenForKeyWithDetails("{91000000-0000-4000-8000-000000000001}", omEdit));
    ASSERT_TRUE(copied.Items.Locate("przychod", 0));
    copied.Items.EditIfNeeded();
    copied.Items["idnfazy"]->SetValue("a phase");
    copied.Items["pomin"]->SetValue(1);
    copied.Items["opislong"]->SetValue("na wymiar");
    copied.Items.Post();
    ExpectAsTyped(copied.Items, recipe.Items, [&] {
        recipe.Items.Append();
        for (const char *const typed :
             {"IdnTowr", "idnng_merge", "Ilosc", "pomin", "opislong", "Magazyn", "NieKompensowac", "katcol0"})
            recipe.Items[typed]->SetValue(copied.Items[typed]->Value());
    });
}

TEST_F(Pasting, ARecipeIsNoInputOfAnother)
{
    TShellRecepturyNg list;
    list.Reopen();
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails("{91000000-0000-4000-8000-000000000001}", omEdit));
    const int count = recipe.Items.GetDataSet()->RecordCount();
    CopyRowsToClipboard(list.GetDataSet(), {list.GetDataSet()->Bookmark()});
    EXPECT_THROW(PasteRowsFromClipboard(recipe.Items.GetDataSet()), EError);
    EXPECT_EQ(recipe.Items.GetDataSet()->RecordCount(), count);
}

TEST_F(Pasting, APlannedPositionIsStillToBeOrdered)
{
    TShellEPlanProdNg copied, plan;
    const auto add = [](TShellEPlanProdNg &to) {
        to.Positions.Append();
        to.Positions["idnTowr"]->SetValue(Goods("PRZ-0002"));
        to.Positions["ilosc"]->SetValue(5);
        to.Positions["terminrealizacji"]->SetValue(QDate(2027, 3, 1));
        to.Positions["uwagi"]->SetValue("ocynk");
        to.Positions.Post();
    };
    for (TShellEPlanProdNg *const each : {&copied, &plan})
        ASSERT_TRUE(each->OpenForKeyWithDetails({}, omNew));
    add(copied);
    ASSERT_TRUE(copied.ApplyChanges());
    copied.Positions.EditIfNeeded();
    for (const char *const order : {"GuidZleceniaPo", "ZamowienieGUID"})
        copied.Positions[order]->SetValue("an order");
    copied.Positions["zlecono"]->SetValue(5);
    copied.Positions.Post();
    ExpectAsTyped(copied.Positions, plan.Positions, [&] { add(plan); });
}

TEST_F(Pasting, AContactBelongsToWhoeverHasItNow)
{
    TShellEPimExt firm(okKontrahent, Contractor("WIELBUD")),
        person(okOsoba, SqlWork->GetStringValue("SELECT GUID FROM osoby WHERE idnuser = 'biuro' AND rodzaj = 1"));
    const auto add = [](TShellEPimExt &contacts) {
        contacts.Append();
        contacts["typ_medium"]->SetValue(3);
        contacts["adres"]->SetValue("biuro@example.com");
        contacts["opis"]->SetValue("sekretariat");
        contacts.Post();
    };
    ASSERT_TRUE(firm.OpenForKeyWithDetails({}, omEdit));
    add(firm);
    ASSERT_TRUE(person.OpenForKeyWithDetails({}, omEdit));
    ExpectAsTyped(firm, person, [&] { add(person); });
}

/// Looks on while rows are copied.
class TCopier : public TWalker
{
    void Heard(const QString &, TMessageKind) override {}
};

using PastingWalk = TWalk<TCopier>;

/// Whatever a row needs comes along.
TEST_F(PastingWalk, EveryTableOfACardTakesACopyOfItsRow)
{
    int pasted = 0;
    TApplication::ShowError = [](const std::exception &error) {
        EXPECT_TRUE(QString(error.what()).contains("już")) << error.what(); // some things are there once
    };
    Walker.OnPage = [&](QWidget &card) {
        for (TCardTable *const table : card.findChildren<TCardTable *>()) {
            if (!table->isVisible() || !table->CanAdd() || table->GetDataSet()->IsEmpty())
                continue;
            const int count = table->GetDataSet()->RecordCount();
            table->GL()->setFocus();
            for (const Qt::Key key : {Qt::Key_Home, Qt::Key_C, Qt::Key_V})
                TTestUser::Key(card, key, Qt::ControlModifier);
            WaitForErrors();
            pasted += table->GetDataSet()->RecordCount() > count;
        }
    };
    OpenFirstCards();
    EXPECT_GT(pasted, 0);
}

} // namespace
