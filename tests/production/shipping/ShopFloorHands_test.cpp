// The foreman's hands go on where his work does.
// Processes: 2

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "platform/data/EachRow.h"
#include "platform/forms/TDBGridMT.h"
#include "production/brigades/C_RDB.h"
#include "production/brigades/E_RDB.h"
#include "production/execution/E_KRzRozlicz.h"
#include "production/shipping/C_Kolie.h"
#include "production/shipping/C_Spedycja.h"
#include "production/shipping/E_prKolie.h"
#include "production/shipping/E_prSpedycja.h"
#include "production/taskcards/E_KartyZadaniowe.h"
#include "production/transfers/E_PrzekazyMWWizard.h"
#include "production/workcards/C_KartyPracy.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

class TShopFloorHands : public TTestMasterdata, public testing::WithParamInterface<int>
{
protected:
    TShopFloorHands() : TTestMasterdata("mistrz") {}

    /// Nothing of it is kept.
    template <class TCard, class TRecord>
    void In(TRecord &record, const std::function<void(TTestHands &hands)> &work)
    {
        TCard card(record);
        TTestCard::With([&] { card.OpenRecord(record); },
                        [&](TEData &window) {
                            TTestHands hands(GetParam());
                            work(hands);
                            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
                            window.close();
                        });
    }

    /// A brigade's report, for today.
    static void BeginReport(TShellEAkordDRPNg &report)
    {
        report.Start = {.DivisionGUID = "W-2",
                        .BrigadeGUID = "{41000000-0000-4000-8000-000000000002}",
                        .Account = "O-002",
                        .Kind = 2,
                        .Day = QDate::currentDate()};
        ASSERT_TRUE(report.OpenForKeyWithDetails({}, omNew));
    }

    const QVariant Order = SqlWork->GetValue("SELECT GUID FROM crm_commisions WHERE nrwewn = 'P-101/1/1'");
};

TEST_P(TShopFloorHands, WhatIsTypedOnThePageOfAParcelIsPacked)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Key("F12").Type("SS-3").Key("F6").Type("SS-4").Key("Return").Go();
        EXPECT_EQ(parcel.Content.GetDataSet()->RecordCount(), 2);
        for (const char *const element : {"SS-3", "SS-4"})
            EXPECT_TRUE(parcel.Content.Locate("symbol", element)) << element;
    });
}

TEST_P(TShopFloorHands, AFigureBehindWhatWasPackedCountsItsPieces)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Key("alt+2").Type("ST-1").Key("F6").Type("2").Key("Return").Type("SS-3").Key("F6").Type("1").Key("F6");
        hands.Type("S-2").Key("F6").Type("5").Key("Return").Type("4").Key("Return"); // a slip that he has mended
        hands.Type("S-3").Key("F6").Type("3").Key("BackSpace").Type("2").Key("Return");
        hands.Type("ST-2").Key("F6").Type("4").Key("Escape").Type("3").Key("Return").Go();
        for (const auto &[element, pieces] : {std::pair("ST-1", 2), {"SS-3", 1}, {"S-2", 4}, {"S-3", 2}, {"ST-2", 3}})
            EXPECT_EQ(parcel.Content.GetDataSet()->Lookup("symbol", element, "Ile_Tob").value<TDecimal>(), pieces)
                << element;
    });
}

TEST_P(TShopFloorHands, PiecesStillBeingTypedAreSavedByAClick)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Key("alt+2").Type("S-2").Key("F6").Type("3").Go();
        EXPECT_TRUE(static_cast<TEData *>(QApplication::activeModalWidget())->ApplyUpdates());
        EXPECT_EQ(parcel.Content["Ile_Tob"]->AsDecimal(), 3);
        hands.Type("2").Go(); // the question whether to keep it follows
    });
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_Kolie_Delete(?)", parcel.KeyValue()});
    save.Commit();
}

TEST_P(TShopFloorHands, WhereSymbolsAreNumbersTheNextKeyTellsWhatAFigureIs)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Key("alt+2").Key("alt+k").Type("wszystko").Key("Return").Key("F12");
        hands.Type("S-4").Key("F6").Type("2").Key("Return").Type("3").Key("F6").Type("1").Key("Return");
        hands.Type("1").Key("F6").Type("S-3").Key("Return").Type("1").Key("Return").Go();
        EXPECT_EQ(parcel.Content.GetDataSet()->RecordCount(), 4);
        for (const auto &[object, pieces] : {std::pair("S-4", 2), {"3", 1}, {"1", 7}, {"S-3", 1}})
            EXPECT_EQ(parcel.Content.GetDataSet()->Lookup("symbol", object, "Ile_Tob").value<TDecimal>(), pieces)
                << object;
    });
}

TEST_P(TShopFloorHands, ANameTypedAmongThePackedElementsIsTheNextOne)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        auto &rows = *parcel.Content.GetDataSet();
        hands.Key("alt+2").Type("S-2").Key("F6").Type("3").Key("Return").Type("SS-2").Key("F6").Type("1");
        hands.Key("Return").Go();
        const QList<TDBGridMT *> tables = QApplication::activeModalWidget()->findChildren<TDBGridMT *>();
        const TDBGridMT &table = **std::ranges::find_if(
            tables, [&](const TDBGridMT *each) { return each->isVisible() && each->DataSet() == &rows; });
        const QModelIndex first = table.Model()->IndexOf(0, table.ColumnIndexOfField("Ile_Tob"));
        hands.Click(*table.viewport(), table.visualRect(first).center()).Type("4").Key("Return");
        hands.Type("ST-1").Key("F6").Type("2").Key("Return").Go();
        const auto packed = [&rows] {
            QStringList packed;
            for (int row = 0; row < rows.RecordCount(); ++row)
                packed += rows.ValueAt(row, rows["symbol"]).toString() + ' ' + rows.DisplayTextAt(row, rows["Ile_Tob"]);
            return packed.join(", ");
        };
        EXPECT_EQ(packed(), "S-2 4, SS-2 1, ST-1 2");
        ExpectTold(Person, "Czy chcesz usunąć pozycję 2?", "Tak");
        hands.Type("SS-2").Key("F7").Go();
        EXPECT_EQ(packed(), "S-2 4, ST-1 2");
    });
}

TEST_P(TShopFloorHands, ANewParcelBeginsWithItsNumberWhateverPageWasSeenLast)
{
    TShellEKolieNg parcel;
    ASSERT_TRUE(parcel.OpenForKeyWithDetails(SqlWork->GetValue("SELECT MIN(GUID) FROM pr_kolie_ng WHERE GUID_WZ = ''"),
                                             omEdit));
    In<TEprKolie>(parcel, [](TTestHands &hands) { hands.Key("alt+1").Type("9").Key("alt+2").Go(); });
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Type("7").Key("Tab").Go();
        EXPECT_EQ(parcel["Nr_kolii"]->AsString(), "7");
    });
}

TEST_P(TShopFloorHands, AnAdditionalParcelTakesRowsAlsoWhenItIsBegunInAnother)
{
    TShellEKolieNg parcel;
    ASSERT_TRUE(parcel.OpenForKeyWithDetails(SqlWork->GetValue("SELECT MIN(GUID) FROM pr_kolie_ng WHERE GUID_WZ = ''"),
                                             omEdit));
    TEprKolie card(parcel);
    TTestCard::With([&] { card.OpenRecord(parcel); },
                    [&](TEData &window) {
                        for (QAction *const command : window.findChildren<QAction *>())
                            if (command->text() == "Dodaj nową kolię dodatkową")
                                command->trigger();
                        TTestHands hands(GetParam());
                        hands.Key("alt+2").Key("F8");
                        for (const char *const text : {"1", "Kliny", "10", "2,5", "Z1", "R1", "2", "Liny", "20"})
                            hands.Type(text).Key("Return");
                        hands.Go();
                        ASSERT_EQ(parcel.Content.GetDataSet()->RecordCount(), 2);
                        EXPECT_EQ(parcel.Content["Ile_Tob"]->AsDecimal(), 20);
                        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
                        window.close();
                    });
}

TEST_P(TShopFloorHands, ARowThatBeginsWithItsNameMovesNoValueAside)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    parcel.ParcelType = ptAdditional;
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Key("alt+2").Key("F8").Type("Kliny do ram").Key("Return").Type("24").Key("Return").Type("6,5");
        hands.Key("Return").Go();
        for (const char *const field : {"Lp", "uwagi"})
            EXPECT_EQ(parcel.Content[field]->AsString(), "") << field;
        EXPECT_EQ(parcel.Content["Ile_Tob"]->AsDecimal(), 0);
    });
}

TEST_P(TShopFloorHands, WhoTypesDownAParcelGoesAlongTheRowsThatHeSees)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        for (const char *const element : {"ST-1", "SS-3", "SS-4"})
            hands.Key("alt+2").Type(element).Key("F6");
        hands.Go();
        auto &rows = *parcel.Content.GetDataSet();
        ASSERT_EQ(rows.RecordCount(), 3);
        const QList<TDBGridMT *> tables = QApplication::activeModalWidget()->findChildren<TDBGridMT *>();
        const TDBGridMT &table = **std::ranges::find_if(
            tables, [&](const TDBGridMT *each) { return each->isVisible() && each->DataSet() == &rows; });
        const int column = table.ColumnIndexOfField("Ile_Tob");
        const QHeaderView &titles = *table.horizontalHeader();
        const QPoint title(titles.sectionViewportPosition(column) + 20, titles.height() / 2);
        do
            hands.Click(*titles.viewport(), title).Wait(600).Go();
        while (rows.ValueAt(0, rows["Ile_Tob"]).value<TDecimal>() != 8); // the most at the top
        QStringList seen;
        for (int row = 0; row < 3; ++row)
            seen += rows.ValueAt(row, rows["symbol"]).toString();
        hands.Click(*table.viewport(), table.visualRect(table.Model()->IndexOf(0, column)).center());
        for (const char *const pieces : {"2", "1", "1"})
            hands.Type(pieces).Key("Return");
        hands.Go();
        QStringList stored;
        for (const QString &symbol : seen)
            stored += rows.Lookup("symbol", symbol, "Ile_Tob").value<TDecimal>().Trimmed().ToString();
        EXPECT_EQ(stored, QStringList({"2", "1", "1"}));
    });
}

TEST_P(TShopFloorHands, AClickThatEndsASearchIsForTheElementUnderIt)
{
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    In<TEprKolie>(parcel, [&](TTestHands &hands) {
        hands.Key("alt+2").Go();
        const QWidget &card = *QApplication::activeModalWidget();
        const QList<TDBGridMT *> tables = card.findChildren<TDBGridMT *>();
        const auto elements = std::ranges::find_if(tables, [&](const TDBGridMT *table) {
            return table->isVisible() && table->DataSet() != parcel.Content.GetDataSet();
        });
        ASSERT_NE(elements, tables.end());
        const TDBGridMT &table = **elements;
        const QModelIndex seen = table.Model()->IndexOf(3, table.ColumnIndexOfField("Symbol"));
        const QString symbol = seen.data().toString();
        hands.Click(*card.findChild<TFormView *>()->ControlOf("Szukaj"))
            .Type("ST-3")
            .Click(*table.viewport(), table.visualRect(seen).center())
            .Key("F6")
            .Go();
        EXPECT_EQ(parcel.Content.GetDataSet()->RecordCount(), 1);
        EXPECT_EQ(parcel.Content["symbol"]->AsString(), symbol);
    });
}

TEST_P(TShopFloorHands, WhatIsTypedOnThePageOfAShipmentRides)
{
    SqlWork->ExecSQL("INSERT IGNORE INTO pr_kolie_ng (GUID, Nr_kolii, case_GUID, opis) "
                     "SELECT 'another parcel', '3', case_GUID, 'Stężenia' FROM pr_kolie_ng WHERE GUID_WZ = ''");
    TShellESpedycja shipment;
    ASSERT_TRUE(shipment.OpenForKeyWithDetails(CreateShipmentCommission(Order.toString()), omEdit));
    const auto riding = [&parcels = *shipment.Parcels.GetDataSet()] {
        int count = 0;
        ReadEachRow(parcels, [&] { count += !parcels["GUID_WZ"]->AsString().isEmpty(); });
        return count;
    };
    In<TEprSpedycja>(shipment, [&](TTestHands &hands) {
        hands.Key("alt+2").Key("Return").Go();
        EXPECT_EQ(riding(), 0) << "nobody has looked for one";
        hands.Key("alt+1").Key("alt+2").Type("1").Key("F6").Go();
        ASSERT_TRUE(shipment.Parcels.Locate("Nr_kolii", "1"));
        EXPECT_NE(shipment.Parcels["GUID_WZ"]->AsString(), "");
        hands.Type("3").Key("F6").Key("F7").Go(); // which was the wrong one
        EXPECT_EQ(riding(), 1);
        EXPECT_NE(shipment.Parcels.GetDataSet()->Lookup("Nr_kolii", "1", "GUID_WZ").toString(), "");
        hands.Key("F7").Type("3").Key("F6").Go(); // nor was that the right one
        EXPECT_EQ(riding(), 1);
        EXPECT_NE(shipment.Parcels.GetDataSet()->Lookup("Nr_kolii", "3", "GUID_WZ").toString(), "");
        hands.Type("3").Key("F7").Go();
        EXPECT_EQ(riding(), 0) << "he means it, wherever he has typed it";
    });
}

TEST_P(TShopFloorHands, AReceiverTypedRightAgainHasTheAddressThatWasTyped)
{
    TShellESpedycja shipment;
    ASSERT_TRUE(shipment.OpenForKeyWithDetails(CreateShipmentCommission(Order.toString()), omEdit));
    In<TEprSpedycja>(shipment, [&](TTestHands &hands) {
        const auto &card = *QApplication::activeModalWidget()->findChild<TFormView *>();
        const QWidget &receiver = *card.ControlOf("adresat_GUID");
        hands.Key("alt+1").Go();
        hands.Click(receiver).Type("WIELB").Key("Return").Wait(300).Go();
        EXPECT_NE(shipment.Extension["adresat_adres"]->AsString(), "");
        hands.Click(*card.ControlOf("adresat_adres")).Type("Nowa 6").Key("Return").Go();
        hands.Click(receiver).Type("HALMET").Key("Return").Wait(300).Go();
        EXPECT_NE(shipment.Extension["adresat_adres"]->AsString(), "Nowa 6");
        hands.Click(receiver).Type("WIELB").Key("Return").Wait(300).Go();
        EXPECT_EQ(shipment.Extension["adresat_adres"]->AsString(), "Nowa 6");
    });
}

TEST_P(TShopFloorHands, AReportOfABrigadeBeginsWithItsWorkersAndThenWithTheirHours)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    const auto expectHours = [&report](int minutes) {
        EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", "0004", "godz").toInt(), minutes);
    };
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("0004").Key("Return").Type("7").Key("ctrl+s").Type(",5").Key("Return").Go();
        expectHours(450);
    });

    ASSERT_TRUE(report.OpenForKeyWithDetails({}, omNew));
    report.Workers.Append();
    report.Workers["GUID_pracownika"]->SetValue(
        SqlWork->GetValue("SELECT GUID FROM Pracownicy WHERE NrEwidencyjny = '0004'"));
    report.Workers.Post();
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("6").Key("Return").Go();
        expectHours(360);
    });
}

TEST_P(TShopFloorHands, PiecesThatWereTooManyAreTypedAnewAtOnce)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    for (const char *const first : {"", "Escape"}) {
        Person.Expect([=, this](QDialog &window) {
            const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
            Person.Expect([](QDialog &warning) { TTestUser::Press(warning, "OK"); });
            TTestHands hands(GetParam());
            hands.Type("999").Key("ctrl+F10").Wait(1000);
            if (*first)
                hands.Key(first);
            hands.Type("1").Key("Return").Go();
            EXPECT_EQ(rows["New_SeriaDone"]->AsDecimal(), 1) << first;
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
            TTestUser::Press(window, "Anuluj");
        });
        EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    }
    const QString position =
        SqlWork->GetStringValue({"SELECT p.IDN FROM pr_krpo p JOIN pr_krng n ON n.GUID = p.krngGUID "
                                 "WHERE n.IDN = ? AND p.Seria - p.SeriaDone > 1 LIMIT 1",
                                 card});
    Person.Expect([this](QDialog &window) {
        const auto *const pieces =
            qobject_cast<const QLineEdit *>(window.findChild<TFormView *>()->ControlOf("New_SeriaDone"));
        Person.Expect([](QDialog &warning) { TTestUser::Press(warning, "OK"); });
        TTestHands hands(GetParam());
        hands.Type("999").Key("ctrl+F10").Wait(1000).Key("Escape").Go();
        EXPECT_EQ(pieces->text(), "") << "the figure is given up, and not the window";
        hands.Type("1").Key("Return").Go();
        EXPECT_EQ(pieces->text(), "1");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(position, ksSettle, klPositions, false));
}

TEST_P(TShopFloorHands, ADayTypedForAllPositionsIsNotAskedForAgain)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
        TTestHands hands(GetParam());
        hands.Key("alt+d").Type(QDate::currentDate().toString("dd.MM"));
        hands.Key("alt+s").Type("1").Key("Return").Type("0,1").Key("ctrl+Down").Go();
        hands.Type("2").Key("Return").Go();
        EXPECT_EQ(rows["New_SeriaDone"]->AsDecimal(), 2);
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

/// Pieces and hours of the positions that have work left, as they are read.
static QString Settled(const TDataSet &rows)
{
    QStringList settled;
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (rows.ValueAt(row, rows["SeriaToDo"]).value<TDecimal>() > 0)
            settled += rows.DisplayTextAt(row, rows["New_SeriaDone"]) + '/' +
                       rows.DisplayTextAt(row, rows["New_TimeDone"]).remove(" h");
    return settled.join(' ');
}

TEST_P(TShopFloorHands, WhoDoubtsTheDayOfACardTypesAnother)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    const QDate today = QDate::currentDate();
    WorkDay.Choose(today.addDays(-1));
    Person.Expect([&, this](QDialog &window) {
        const TDataSet &rows = *window.findChild<TGridList *>()->DataSet();
        TTestHands hands(GetParam());
        ExpectTold(Person, "z poprzedniej karty", "Anuluj");
        hands.Type("1").Key("Return").Key("Return").Key("ctrl+F10").Wait(1000);
        hands.Type(today.addDays(-2).toString("dd.MM.yyyy")).Key("Return").Go();
        EXPECT_EQ(rows.Lookup("New_SeriaDone", 1, "DateDone").toDate(), today.addDays(-2));
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    WorkDay.Choose(today);
}

TEST_P(TShopFloorHands, BehindTheDayOfTheWorkStandsTheNextPosition)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        TTestHands hands(GetParam());
        const QString today = QDate::currentDate().toString("dd.MM");
        hands.Key("alt+d").Type(today).Key("Return").Type("1").Key("Return").Type("0,1");
        hands.Key("alt+d").Type(today).Key("Return").Type("2").Key("Return").Type("0,2").Key("Return");
        hands.Key("alt+s").Type("3").Key("Return").Key("Return").Type("1").Key("Return").Type("0,3").Key("Return").Go();
        const QString settled = Settled(*window.findChild<TGridList *>()->DataSet());
        EXPECT_TRUE(settled.startsWith("1/0,1 2/0,2 3/") && settled.contains(" 1/0,3")) << settled.toStdString();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

TEST_P(TShopFloorHands, PiecesAndThenHoursAreTypedDownTheColumnThatWasClicked)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        const TGridList &table = *window.findChild<TGridList *>();
        TTestHands hands(GetParam());
        const QModelIndex first = table.currentIndex();
        const QList<std::pair<const char *, QStringList>> columns{{"New_SeriaDone", {"1", "2", "1"}},
                                                                  {"New_TimeDone", {"0,1", "0,2", "0,1"}}};
        for (const auto &[column, values] : columns) {
            const QModelIndex cell = first.siblingAtColumn(table.ColumnIndexOfField(column));
            hands.Click(*table.viewport(), table.visualRect(cell).center());
            for (const QString &value : values)
                hands.Type(value).Key("Return");
            hands.Go();
        }
        const QString settled = Settled(*table.DataSet());
        EXPECT_TRUE(settled.startsWith("1/0,1 2/0,2 1/0,1")) << settled.toStdString();
        // Who means the hours of that line is told where he types them.
        ExpectTold(Person, "Czy rozliczyć część sztuki?", "Nie");
        hands.Click(*table.viewport(), table.visualRect(first).center());
        hands.Type("2").Key("Return").Type("0,3").Key("Return").Go();
        EXPECT_TRUE(Settled(*table.DataSet()).contains(" 2/0,2 ")) << settled.toStdString();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

TEST_P(TShopFloorHands, WhoMendsAPositionGoesBackToTheOneWhereHeWas)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    for (const bool isClicked : {true, false}) {
        Person.Expect([=, this](QDialog &window) {
            const TGridList &table = *window.findChild<TGridList *>();
            TTestHands hands(GetParam());
            const QModelIndex hours = table.currentIndex().siblingAtColumn(table.ColumnIndexOfField("New_TimeDone"));
            for (const char *const value : {"2", "0,1", "2", "0,1"})
                hands.Type(value).Key("Return");
            hands.Go();
            isClicked ? hands.Click(*table.viewport(), table.visualRect(hours).center())
                      : hands.Key("Up").Key("Up").Key("Right");
            for (const char *const value : {"0,2", "1"})
                hands.Type(value).Key("Return");
            hands.Key("Up").Type("0,3").Key("Return"); // in the middle of a pair
            for (const char *const value : {"0,05", "3", "0,4"})
                hands.Type(value).Key("Return");
            hands.Go();
            const QString settled = Settled(*table.DataSet());
            EXPECT_TRUE(settled.startsWith("2/0,2 2/0,3 1/0,05 3/0,4 ")) << isClicked << settled.toStdString();
            const QModelIndex pieces = hours.siblingAtColumn(table.ColumnIndexOfField("New_SeriaDone"));
            hands.Click(*table.viewport(), table.visualRect(pieces).center());
            for (const char *const value : {"3", "2", "0,5", "2"})
                hands.Type(value).Key("Return");
            hands.Go();
            EXPECT_TRUE(Settled(*table.DataSet()).contains(" 2/0,3 1/0,05 3/0,4 2/0,5 2/"));
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
            TTestUser::Press(window, "Anuluj");
        });
        EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    }
}

TEST_P(TShopFloorHands, WhoMendsSeveralPositionsOrComesBackByAClickGoesOnAsBefore)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        const TGridList &table = *window.findChild<TGridList *>();
        TTestHands hands(GetParam());
        const int first = table.currentIndex().row();
        const auto click = [&](int row, const char *column) -> TTestHands & {
            hands.Go();
            const QModelIndex cell = table.Model()->index(first + row, table.ColumnIndexOfField(column));
            return hands.Click(*table.viewport(), table.visualRect(cell).center());
        };
        const auto type = [&](const QStringList &values) {
            for (const QString &value : values)
                hands.Type(value).Key("Return");
        };
        type({"2", "0,1", "2", "0,1"});
        click(0, "New_TimeDone").Type("0,2");
        click(1, "New_TimeDone");
        click(1, "New_TimeDone"); // which opens it
        type({"0,3", "1", "0,05"});
        click(0, "New_TimeDone").Type("0,15");
        click(3, "New_SeriaDone");
        type({"1", "0,06", "2", "0,4"});
        hands.Go();
        const QString settled = Settled(*table.DataSet());
        EXPECT_TRUE(settled.startsWith("2/0,15 2/0,3 1/0,05 1/0,06 2/0,4")) << settled.toStdString();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

TEST_P(TShopFloorHands, PiecesTypedDownByArrowsAreMendedSoToo)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    for (const bool isClicked : {false, true}) {
        Person.Expect([=, this](QDialog &window) {
            const TGridList &table = *window.findChild<TGridList *>();
            TTestHands hands(GetParam());
            const QModelIndex first = table.currentIndex();
            hands.Type("2").Key("Down").Type("3").Go();
            isClicked ? hands.Click(*table.viewport(), table.visualRect(first).center()) : hands.Key("Up");
            hands.Type("1").Key("Down").Key("Down").Type("4").Key("Down").Type("5").Key("Down").Go();
            QStringList pieces;
            for (int row = 0; row < 4; ++row)
                pieces += first.siblingAtRow(first.row() + row).data().toString();
            EXPECT_EQ(pieces.join(' ').toStdString(), "1 3 4 5") << isClicked;
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
            TTestUser::Press(window, "Anuluj");
        });
        EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    }
}

TEST_P(TShopFloorHands, WhoSkipsPositionsGoesOnWithPiecesAndHours)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        auto &table = *window.findChild<TGridList *>();
        TTestHands hands(GetParam());
        const QModelIndex later = table.currentIndex().siblingAtRow(table.currentIndex().row() + 2);
        hands.Type("2").Key("Return").Type("0,1").Key("Return").Go();
        table.scrollTo(later);
        hands.Click(*table.viewport(), table.visualRect(later).center());
        for (const char *const value : {"3", "0,2", "1", "0,05"})
            hands.Type(value).Key("Return");
        hands.Go();
        const QString settled = Settled(*table.DataSet());
        EXPECT_TRUE(settled.startsWith("2/0,1 / 3/0,2 1/0,05 ")) << settled.toStdString();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

TEST_P(TShopFloorHands, BehindMendedPiecesStandTheirHours)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    for (const bool isClicked : {true, false}) {
        Person.Expect([=, this](QDialog &window) {
            const TGridList &table = *window.findChild<TGridList *>();
            TTestHands hands(GetParam());
            const QModelIndex first = table.currentIndex();
            for (const char *const value : {"2", "0,1", "2", "0,1"})
                hands.Type(value).Key("Return");
            hands.Go();
            isClicked ? hands.Click(*table.viewport(), table.visualRect(first).center()) : hands.Key("Up").Key("Up");
            for (const char *const value : {"3", "0,2", "1", "0,05"})
                hands.Type(value).Key("Return");
            hands.Key("Up").Key("Up").Type("1").Key("Return").Key("Return"); // only these
            for (const char *const value : {"3", "0,4"})
                hands.Type(value).Key("Return");
            hands.Go();
            const QString settled = Settled(*table.DataSet());
            EXPECT_TRUE(settled.startsWith("3/0,2 1/0,1 1/0,05 3/0,4 ")) << isClicked << settled.toStdString();
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
            TTestUser::Press(window, "Anuluj");
        });
        EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
    }
}

TEST_P(TShopFloorHands, WhoHasTypedAllPositionsMendsThemDownTheirColumn)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        const TGridList &table = *window.findChild<TGridList *>();
        TTestHands hands(GetParam());
        for (int row = table.currentIndex().row(); row < table.Model()->rowCount() - 3; ++row)
            hands.Key("Down");
        for (const char *const value : {"2", "0,1", "2", "0,1", "2", "0,1"})
            hands.Type(value).Key("Return");
        hands.Go();
        const QModelIndex last = table.currentIndex(), above = last.siblingAtRow(last.row() - 2);
        hands.Click(*table.viewport(), table.visualRect(above).center());
        hands.Type("0,2").Key("Return").Type("0,3").Key("Return").Type("0,4").Key("Return").Go();
        const QString settled = Settled(*table.DataSet());
        EXPECT_TRUE(settled.endsWith(" 2/0,2 2/0,3 2/0,4")) << settled.toStdString();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

TEST_P(TShopFloorHands, WhoSettlesNoPartOfAPieceIsAskedOnce)
{
    const QString card = SqlWork->GetStringValue("SELECT IDN FROM pr_krng WHERE NrWewn LIKE 'KR00002/%'");
    Person.Expect([this](QDialog &window) {
        const TGridList &table = *window.findChild<TGridList *>();
        TTestHands hands(GetParam());
        const QModelIndex first = table.currentIndex();
        const auto click = [&](const char *column) {
            const QModelIndex cell = first.siblingAtColumn(table.ColumnIndexOfField(column));
            hands.Click(*table.viewport(), table.visualRect(cell).center());
        };
        click("New_SeriaDone");
        ExpectTold(Person, "Czy rozliczyć część sztuki?", "Nie");
        hands.Type("3").Key("Return").Type("0,2").Key("alt+d").Wait(500).Go();
        click("New_TimeDone");
        hands.Type("0,2").Key("Return").Go();
        const QString settled = Settled(*table.DataSet());
        EXPECT_TRUE(settled.startsWith("3/0,2 / ")) << settled.toStdString();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(window, "Anuluj");
    });
    EXPECT_FALSE(ShowKRzRozlicz(card, ksSettle, klCard, false));
}

TEST_P(TShopFloorHands, HoursFollowAWorkerWhoWasChosenWhileSaving)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    const QVariant key = report.KeyValue();
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        Person.Expect([](QDialog &) { TTestHands(GetParam()).Type("0014").Key("Return").Go(); });
        hands.Type("k").Key("ctrl+F9").Go(); // several are called so
        hands.Type("4").Key("Return").Go();
        report.Workers.PostIfEditing();
        EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", "0014", "godz").toInt(), 240);
    });
    SqlWork->ExecSQL(
        {"DELETE n, p FROM akord_drp_ng n JOIN akord_drp_po p ON p.GUID_ng = n.GUID WHERE n.GUID = ?", key});
}

TEST_P(TShopFloorHands, HoursFollowAWorkerTypedByName)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("Mazur").Key("Down").Type("8").Key("Return").Type("Kowal").Key("Tab").Type("6").Key("Return").Go();
        report.Workers.PostIfEditing();
        EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", "0014", "godz").toInt(), 480);
        EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", "0017", "godz").toInt(), 360);
    });
}

TEST_P(TShopFloorHands, BehindHisHoursComesTheNextWorker)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("0004").Key("Return").Type("8").Key("Return").Type("0014").Key("Return").Type("2").Key("Tab");
        hands.Type("1").Key("Return").Key("Up").Key("Tab").Key("Tab").Key("Tab").Type("0,5").Key("Return");
        hands.Type("0015").Key("Return").Type("4").Key("Return").Go();
        report.Workers.PostIfEditing();
        const auto hours = [&](const char *number, const char *field) {
            return report.Workers.GetDataSet()->Lookup("nr_ewid", number, field).toInt();
        };
        EXPECT_EQ(hours("0004", "godz"), 480);
        EXPECT_EQ(hours("0014", "godz"), 120);
        EXPECT_EQ(hours("0014", "GodzNocne"), 60) << "by Tab";
        EXPECT_EQ(hours("0014", "godz150"), 30) << "as he remembers behind it";
        EXPECT_EQ(hours("0015", "godz"), 240);
    });
}

TEST_P(TShopFloorHands, BehindMendedHoursComesTheNextWorker)
{
    for (const bool isClicked : {true, false}) {
        TShellEAkordDRPNg report;
        BeginReport(report);
        In<TEDRPAkord>(report, [&](TTestHands &hands) {
            for (const char *const text : {"0004", "8", "0014", "7"})
                hands.Type(text).Key("Return");
            hands.Go();
            const TDBGridMT &table = *QApplication::activeModalWidget()->findChild<TDBGridMT *>();
            const QModelIndex first = table.Model()->IndexOf(0, table.ColumnIndexOfField("godz"));
            isClicked ? hands.Click(*table.viewport(), table.visualRect(first).center())
                      : hands.Key("Up").Key("Up").Key("Right").Key("Right").Key("Right");
            hands.Type("6").Key("Return").Go();
            if (isClicked) // another one is wrong, too
                hands.Click(*table.viewport(), table.visualRect(first.siblingAtRow(1)).center())
                    .Type("4")
                    .Key("Return");
            for (const char *const text : {"0015", "5"})
                hands.Type(text).Key("Return");
            hands.Go();
            report.Workers.PostIfEditing();
            for (const auto &[number, hours] : {std::pair("0004", 6), {"0014", isClicked ? 4 : 7}, {"0015", 5}})
                EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", number, "godz").toInt(), 60 * hours)
                    << isClicked << number;
        });
    }
}

TEST_P(TShopFloorHands, BehindAListOfWorkersTheirHoursAreTypedDownTheColumn)
{
    for (const bool isClicked : {true, false}) {
        TShellEAkordDRPNg report;
        BeginReport(report);
        In<TEDRPAkord>(report, [&](TTestHands &hands) {
            for (const char *const text : {"0004", "0014", "0015"})
                hands.Type(text).Key("Return").Key("Return");
            hands.Go();
            const TDBGridMT &table = *QApplication::activeModalWidget()->findChild<TDBGridMT *>();
            const QModelIndex first = table.Model()->IndexOf(0, table.ColumnIndexOfField("godz"));
            isClicked ? hands.Click(*table.viewport(), table.visualRect(first).center())
                      : hands.Key("Up").Key("Up").Key("Up").Key("Right").Key("Right").Key("Right");
            for (const char *const text : {"3", "4", "5"})
                hands.Type(text).Key("Return");
            hands.Type("0017").Key("Return").Type("6").Key("Return").Go();
            report.Workers.PostIfEditing();
            for (const auto &[number, hours] : {std::pair("0004", 3), {"0014", 4}, {"0015", 5}, {"0017", 6}})
                EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", number, "godz").toInt(), 60 * hours)
                    << isClicked << number;
        });
    }
}

TEST_P(TShopFloorHands, NumbersTypedDownTheirColumnAreNoHours)
{
    const auto renumber = [](const char *from, const char *to) {
        SqlWork->ExecSQL({"UPDATE Pracownicy SET NrEwidencyjny = ? WHERE NrEwidencyjny = ?", to, from});
    };
    renumber("0004", "7");
    renumber("0014", "12");
    TShellEAkordDRPNg report;
    BeginReport(report);
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("7").Key("Down").Type("12").Key("Down").Type("0015").Key("Down").Go();
        const TDBGridMT &table = *QApplication::activeModalWidget()->findChild<TDBGridMT *>();
        const auto hours = [&](const char *number) {
            return report.Workers.GetDataSet()->Lookup("nr_ewid", number, "godz");
        };
        for (const char *const number : {"7", "12", "0015"})
            EXPECT_EQ(hours(number), 0) << number;
        const QModelIndex first = table.Model()->IndexOf(0, table.ColumnIndexOfField("godz"));
        hands.Click(*table.viewport(), table.visualRect(first).center());
        for (const char *const text : {"12", "7", "8", "0017", "6"})
            hands.Type(text).Key("Return");
        hands.Go();
        report.Workers.PostIfEditing();
        for (const auto &[number, typed] : {std::pair("7", 12), {"12", 7}, {"0015", 8}, {"0017", 6}})
            EXPECT_EQ(hours(number), 60 * typed) << number;
        // He means the hours just typed.
        ExpectTold(Person, "a nie godziny", "Nie");
        hands.Key("Up").Type("12").Key("Return").Wait(500).Go();
        EXPECT_EQ(hours("0017"), 360);
    });
    renumber("7", "0004");
    renumber("12", "0014");
}

TEST_P(TShopFloorHands, TheHoursOfANumberThatNobodyHasAreNobodyElses)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("0004").Key("Return").Type("8").Key("Return").Type("9999").Key("Return").Type("7").Key("Return");
        hands.Key("Escape").Key("Escape").Go();
        const TClientDataSet &workers = *report.Workers.GetDataSet();
        EXPECT_EQ(workers.RecordCount(), 1);
        EXPECT_EQ(workers.Lookup("nr_ewid", "0004", "godz").toInt(), 480);
    });
}

TEST_P(TShopFloorHands, HoursThatWereRefusedAreTypedAnewForTheSameWorker)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        ExpectTold(Person, "ma w raportach tego dnia");
        hands.Type("0004").Key("Return").Type("20").Key("Tab").Type("5").Key("Return");
        hands.Key("Insert").Type("0014").Key("Return").Type("3").Key("Return");
        hands.Key("ctrl+F9").Wait(1000).Type("2").Key("Return").Go();
        report.Workers.PostIfEditing();
        EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", "0004", "godz").toInt(), 120);
        EXPECT_EQ(report.Workers.GetDataSet()->Lookup("nr_ewid", "0014", "godz").toInt(), 180);
    });
}

TEST_P(TShopFloorHands, WhatFollowsRefusedHoursIsForOtherWorkers)
{
    TShellEAkordDRPNg report;
    BeginReport(report);
    In<TEDRPAkord>(report, [&](TTestHands &hands) {
        hands.Type("0004").Key("Return").Type("3:75").Key("Return").Type("2").Key("Return").Wait(1200).Type("1");
        hands.Key("Return").Key("Escape").Go();
        report.Workers.PostIfEditing();
        EXPECT_EQ(report.Workers["nr_ewid"]->AsString(), "0004");
        EXPECT_EQ(report.Workers["godz"]->AsInteger(), 0);
    });
}

TEST_P(TShopFloorHands, BehindANewEventOfATaskCardComesTheWorkersNextOne)
{
    const auto events = [] {
        return SqlWork->GetStringValue(
            "SELECT GROUP_CONCAT(LEFT(K_ZAD_code, 7), DATE_FORMAT(StartTime, ' %H:%i-'), DATE_FORMAT(EndTime, '%H:%i') "
            "ORDER BY StartTime SEPARATOR ', ') FROM pr_k_zad_time_events "
            "WHERE nrewidencyjny = '0019' AND StartTime >= CURRENT_DATE AND deleted = 0");
    };
    const QString recorded = events(),
                  card = SqlWork->GetStringValue("SELECT NrWewn FROM pr_krng WHERE NrWewn LIKE 'KR00001/%'");
    Person.Expect([&](QDialog &window) {
        TTestHands hands(GetParam());
        Person.Expect([](QDialog &) { TTestHands(GetParam()).Type("0019").Key("Return").Go(); });
        hands.Key("F2").Go();
        for (const QString &text : {card, QString("20"), QString("21"), QString("START"), QString("KONIEC"), card,
                                    QString("21"), QString("22:30"), QString("START"), QString("KONIEC")})
            hands.Type(text).Key("Return");
        hands.Go();
        EXPECT_SOON(events() == recorded + ", KR00001 20:00-21:00, KR00001 21:00-22:30");
        window.close();
    });
    ShowKartyZadaniowe();
    SqlWork->ExecSQL("DELETE FROM pr_k_zad_time_events WHERE event_source = '' AND StartTime >= CURRENT_DATE");
}

/// In a cell that nobody fills a name leads to no row, and the current one isn't meant.
TEST_P(TShopFloorHands, PiecesAreHandedOnForTheElementThatIsNamedAndForNoOther)
{
    Person.Expect([&](QDialog &wizard) {
        TTestHands hands(GetParam());
        for (const char *const answer : {"P-101/1/1", "W-2", "W-3", "Element", "P/21"})
            hands.Type(answer).Key("Return");
        hands.Key("Return").Wait(300).Go();
        const auto &table = *qobject_cast<const TDBGridMT *>(wizard.focusWidget());
        const TDataSet &elements = *table.DataSet();
        Person.Expect([](QDialog &) { TTestHands(GetParam()).Type("1").Key("Return").Go(); });
        hands.Type("SS-2").Key("F6").Wait(300).Go();
        EXPECT_EQ(elements.Lookup("TobSymbol", "SS-2", "Ilosc_Wykonaj").value<TDecimal>(), 1);
        ExpectTold(Person, "Wskaż właściwy wiersz");
        const QModelIndex named = table.Model()->IndexOf(2, table.ColumnIndexOfField("Element_Symbol"));
        hands.Click(*table.viewport(), table.visualRect(named).center()).Type("SS-3").Key("F6").Wait(300).Go();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        wizard.close();
    });
    QString order = Order.toString();
    EXPECT_FALSE(ExecutePrzekazyMWWizard(order));
}

INSTANTIATE_TEST_SUITE_P(Pauses, TShopFloorHands, testing::Values(0, 100, 300));

} // namespace
