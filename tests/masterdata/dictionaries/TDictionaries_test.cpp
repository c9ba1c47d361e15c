#include <QToolTip>

#include "framework/data/JSql.h"
#include "framework/data/RecordUses.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "masterdata/calendar/D_Kalendarz.h"
#include "masterdata/contractors/C_EKontrah.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/C_Odsetki.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/dictionaries/PlainDictionaries.h"
#include "masterdata/goods/C_ETowary.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSqlResult.h"
#include "platform/forms/TDBGridMT.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/start/TDVerolan.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

TShlSlownik &Shell(int sysId)
{
    return static_cast<TShlSlownik &>(*TPlaces::Place(sysId)->GetShell());
}

class TDictionaries : public TTestMasterdata
{
};

TEST_F(TDictionaries, WhoSavesBetweenTwoNewRowsTypesTheSecondOne)
{
    TTestMain main(AppCenter->Find(siOdsetki)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "nazwa", "Nowe");
        auto &rates = *card.findChild<TDBGridMT *>();
        rates.setFocus();
        const auto type = [&card](const QStringList &values) {
            for (const QString &value : values) {
                TTestUser::Type(card, value);
                TTestUser::Key(card, Qt::Key_Return);
            }
        };
        rates.DataSet()->Append();
        rates.BeginRow();
        type({"01.02.2027", "9,25", "01.03.2027", "9,5"});
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        type({"01.04.2027", "9,75"});
        TTestCard::Save(card);
    });
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT GROUP_CONCAT(MONTH(data), ':', procent + 0 ORDER BY data) FROM tabodsetki "
                                "WHERE tabelaGUID = (SELECT GUID FROM tabeleodsetek WHERE nazwa = 'Nowe')"),
        "2:9.2500,3:9.5000,4:9.7500");
}

TEST_F(TDictionaries, RowsAreKeptInTheirWindow)
{
    TTestMain main(AppCenter->Find(siJednostki)->NewWindow());
    TShlSlownik &units = Shell(siJednostki);
    TLookupList choice = Lookups::Units;
    choice.DataSet->Open();
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Nazwa", "paleta");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(units["Nazwa"]->AsString(), "paleta");
    EXPECT_EQ(units["precyzja"]->AsInteger(), 3);
    const QString number = units["idn"]->AsString();
    EXPECT_GT(number.toInt(), 0);
    EXPECT_FALSE(choice.DataSet->Active()) << "others read the list again";

    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TTestCard::Enter(card, "Opis", "paleta drewniana");
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(main);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT Opis FROM Jednostki WHERE Nazwa = 'paleta'"), "paleta drewniana");

    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
    TTestUser::TurnTo(main);
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM Jednostki WHERE Nazwa = 'paleta'"), 0);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(czynnosc ORDER BY idn) FROM log WHERE miejsce = ? "
                                       "AND guidlink = ?",
                                       int(siJednostki), number}),
              "2,5,5,4,5")
        << "made, changed and deleted, under the number that the server gave";
}

TEST_F(TDictionaries, AnAllergenIsCalledByItsValue)
{
    TTestMain main(AppCenter->Find(siAlergeny)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Value", "kiwi");
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT DisplayValue FROM slowniki_pierwotne WHERE `Value` = 'kiwi'"), "kiwi");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
    TTestUser::TurnTo(main);
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM slowniki_pierwotne WHERE `Value` = 'kiwi'"), 0);
}

TEST_F(TDictionaries, ANameOfPaymentNamesItsDaysOnce)
{
    TTestMain main(AppCenter->Find(siPlatnosc)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "nazwa", "Przelew 45 dni");
        TTestCard::Save(card);
    });
    EXPECT_EQ(Shell(siPlatnosc)["NazwaLong"]->AsString(), "Przelew 45 dni");
    EXPECT_EQ(Shell(siPlatnosc)["dni"]->AsInteger(), 45);
}

TEST_F(TDictionaries, ASecondBankOfOneSortCodeIsAskedAbout)
{
    TTestMain main(AppCenter->Find(siBankiDef)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [this](TEData &card) {
        TTestCard::Enter(card, "nazwa", "Lechicki");
        TTestCard::Enter(card, "idnbanku", "99900012");
        ExpectTold(Person, "ma już bank Bank Lechicki SA", "Nie");
        TTestCard::Save(card);
        EXPECT_TRUE(card.isVisible());
        TTestCard::Enter(card, "idnbanku", "99900013");
        TTestCard::Save(card);
    });
}

TEST_F(TDictionaries, ARenamedKeyStandsInTheListOnce)
{
    TTestMain main(AppCenter->Find(siMiasta)->NewWindow());
    TShlSlownik &towns = Shell(siMiasta);
    const int count = towns.GetDataSet()->RecordCount();
    ASSERT_TRUE(towns.LocateKey("Witkowo")); // nobody is there
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TTestCard::Enter(card, "NazwaMiasta", "Zupełnie Nowe");
        TTestCard::Save(card);
    });
    EXPECT_EQ(towns.KeyValue(), "Zupełnie Nowe");
    EXPECT_EQ(towns.GetDataSet()->RecordCount(), count);
}

TEST_F(TDictionaries, ADayDeclaredFreeIsFreeAtOnce)
{
    const QDate monday(2031, 2, 3);
    EXPECT_TRUE(SysKalendarz->IsWorkingDay(monday));
    TTestMain main(AppCenter->Find(siKalendarzPracy)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "data", "03.02.2031");
        TTestCard::Save(card);
    });
    EXPECT_FALSE(SysKalendarz->IsWorkingDay(monday));
}

TEST_F(TDictionaries, AFeastKeepsItsDayAndOneOfTheCompanyMayMove)
{
    TTestMain main(AppCenter->Find(siKalendarzPracy)->NewWindow());
    TShlSlownik &days = Shell(siKalendarzPracy);
    ASSERT_TRUE(days.LocateKey(QDate(2031, 5, 3)));
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TTestCard::Enter(card, "data", "05.05.2031");
        EXPECT_FALSE(card.findChild<TFormView *>()->TakeOver()) << "it would be there twice";
        TTestUser::Key(card, Qt::Key_Escape); // the text
        TTestUser::Key(card, Qt::Key_Escape);
    });
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "data", "05.05.2031");
        TTestCard::Enter(card, "RodzSwieta", "Święto");
        TTestCard::Save(card);
    });
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TTestCard::Enter(card, "data", "06.05.2031");
        TTestCard::Save(card);
    });
    EXPECT_EQ(days.KeyValue().toDate(), QDate(2031, 5, 6));
    EXPECT_FALSE(days.GetDataSet()->Locate("data", QDate(2031, 5, 5)));
}

TEST_F(TDictionaries, EnterLeadsToWhetherADayIsWorkedAndThenToTheButton)
{
    const QDate saturday(2031, 2, 8);
    TTestMain main(AppCenter->Find(siKalendarzPracy)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestUser::Type(card, "08.02.2031");
        for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Return, Qt::Key_Return, Qt::Key_Space, Qt::Key_Return})
            TTestUser::Key(card, key);
        TTestUser::Key(card, Qt::Key_Space);
        EXPECT_TRUE(card.isVisible()) << "it was meant for the next tick";
        QToolTip::hideText();
        TTestUser::Type(card, "9");
        EXPECT_TRUE(QToolTip::text().startsWith("To przycisk.")) << QToolTip::text().toStdString();
        TTestCard::Save(card);
    });
    EXPECT_TRUE(SysKalendarz->IsWorkingDay(saturday));
}

/// Every dictionary opens, and so does its editor for a row that is not there yet.
TEST_F(TDictionaries, AllOfThemOpen)
{
    QList<int> all{siMagazyny, siKasy, siBanki, siOdsetki, siAmortyzacja, siStatus,
                   siType,     siSev,  siApp,   siVer,     siMod,         siFoundIn};
    for (const TDictionary &dictionary : PlainDictionaries())
        all += dictionary.SysId;
    for (const int sysId : all) {
        const TAppNode &node = *AppCenter->Find(sysId);
        SCOPED_TRACE(node.Caption.toStdString());
        TTestMain main(node.NewWindow());
        const TClientDataSetBrowseShell &rows = *TPlaces::Place(node.SysId)->GetShell();
        EXPECT_TRUE(rows.IsActive());
        TTestUser::TakePicture(main);
        TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
            TTestUser::TakePicture(card);
            EXPECT_FALSE(card.HasChanges());
            card.close();
        });
        EXPECT_EQ(rows.GetChangeCount(), 0);
    }
}

TEST_F(TDictionaries, RowsHaveNames)
{
    for (IDBPlacesPersistant *const place : TPlaces::All())
        EXPECT_NO_THROW(place->GetDisplayText("1")) << place->GetSysId();
    EXPECT_EQ(TPlaces::Place(siKraje)->GetDisplayText("PL"), "Polska");
}

TEST_F(TDictionaries, RowsInUseStay)
{
    TTestMain main(AppCenter->Find(siJednostki)->NewWindow());
    ASSERT_TRUE(Shell(siJednostki).Locate("Nazwa", "szt"));
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "towary i usługi"));
        TTestUser::Press(dialog, "OK");
    });
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    WaitForErrors();
    EXPECT_TRUE(Shell(siJednostki).Locate("Nazwa", "szt"));
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM Jednostki WHERE Nazwa = 'szt'"), 1);
}

/// Whichever way it deletes: in its list, or through the shell of its card.
TEST_F(TDictionaries, EveryPlaceKeepsTheRowsThatOthersUse)
{
    QStringList tried;
    for (IDBPlacesPersistant *const place : TPlaces::All()) {
        TClientDataSetBrowseShell *const list = place->CanDelete() ? place->GetShell() : nullptr;
        const QString table = list ? list->GetMainTableName() : QString();
        if (!SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM _db_references WHERE parent_table = ?)", table}))
            continue;
        SCOPED_TRACE(table.toStdString());
        list->OpenIfClosed();
        const bool isAnyUsed = LocateRow(*list->GetDataSet(), [&] {
            const TSqlText row = BuildSQLKeyCondition(list->KeyFieldName, list->KeyValue());
            return SqlWork->GetConnection()
                       ->Select({"CALL _Record_Uses(?, ?, '')", table, QVariant::fromValue(row)})
                       ->RowCount() > 0;
        });
        if (!isAnyUsed)
            continue;
        EXPECT_THROW(place->DeleteConfirmed(list->KeyValue()), EError);
        tried += table;
    }
    EXPECT_TRUE(tried.contains("erp_cechy_def")) << tried.join(' ').toStdString();
}

/// A colleague may have deleted it since it was chosen. What others name can't have gone meanwhile: a company may have
/// lost it years ago, and its customers' cards go on.
TEST_F(TDictionaries, NobodyNamesWhatIsGone)
{
    const QString supplier = NewGUIDString();
    SqlWork->ExecSQL(
        {"INSERT INTO kontrah (GUID, Symbol, nazwa, ugrpGUID) VALUES (?, 'Znika', 'Znika', 'ALL')", supplier});
    const auto refused = [&](TDBAppShellModify &card, const char *told) {
        try {
            card.ApplyChanges();
            ADD_FAILURE() << "saved";
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains(told)) << error.what();
        }
    };
    TShellETowary goods;
    ASSERT_TRUE(goods.OpenForKeyWithDetails({}, omNew));
    goods.EditIfNeeded();
    goods["symbol"]->SetValue("ZNIKA");
    goods["nazwa"]->SetValue("Znika");
    goods["jednostka"]->SetValue(777);
    goods["DostawcaGUID"]->SetValue(supplier);
    refused(goods, "„jednostki miary”");
    SqlWork->ExecSQL("INSERT INTO Jednostki (idn, Nazwa) VALUES (777, 'znika')");
    SqlWork->ExecSQL({"UPDATE kontrah SET deleted = 1 WHERE GUID = ?", supplier});
    refused(goods, "„Znika”");
    SqlWork->ExecSQL({"UPDATE kontrah SET deleted = 0 WHERE GUID = ?", supplier});
    EXPECT_TRUE(goods.ApplyChanges());

    TShlEKontrah contractor;
    ASSERT_TRUE(contractor.OpenForKeyWithDetails(supplier, omEdit));
    contractor.EditIfNeeded();
    contractor["klasacenowa"]->SetValue(777);
    refused(contractor, "„klasy cen”");
    contractor.EditIfNeeded();
    contractor["klasacenowa"]->SetValue(0);
    contractor["Spedycja"]->SetValue(777);
    refused(contractor, "„sposoby dostawy”");
    SqlWork->ExecSQL("UPDATE kontrah SET Spedycja = 777 WHERE Symbol = 'WIELBUD'");
    EXPECT_TRUE(contractor.ApplyChanges());
    SqlWork->ExecSQL("UPDATE kontrah SET Spedycja = 0 WHERE Spedycja = 777");
}

/// Others find a row by its key: whoever types over it would part them from it.
TEST_F(TDictionaries, NobodyRetypesAKeyThatOthersHold)
{
    static const struct
    {
        int SysId;
        QVariant Row;
        const char *Field;
        QVariant Typed;
    } cases[]{{siMagazyny, 1, "IdnMagazynu", 88},
              {siWaluty, 978, "IDN", 979},
              {siKraje, "DE", "idn_kraju", "GE"},
              {siMiasta, "Gniezno", "NazwaMiasta", "Gnieźno"},
              {siStatusOper, QVariantList{"OperStatus", "0"}, "Value", "33"}};
    for (const auto &row : cases) {
        SCOPED_TRACE(row.Field);
        TShlSlownik &shell = Shell(row.SysId);
        shell.Reopen();
        ASSERT_TRUE(shell.LocateKey(row.Row));
        shell.EditIfNeeded();
        shell[row.Field]->SetValue(row.Typed);
        EXPECT_THROW(CheckUnused(shell), EError) << "nor does typing set it free";
        EXPECT_THROW(shell.Post(), EError);
        shell.CancelChanges();
    }
}

/// The money of a cash desk would become another, and a currency would be found by the name of another.
TEST_F(TDictionaries, WhatGivesFiguresTheirMeaningStays)
{
    for (const auto &[sysId, field, typed] : {std::tuple{siKasy, "waluta", QVariant(978)},
                                              {siBanki, "Waluta", QVariant(840)},
                                              {siWaluty, "Symbol", QVariant("EUR")}}) {
        SCOPED_TRACE(field);
        TShlSlownik &shell = Shell(sysId);
        shell.Reopen();
        ASSERT_TRUE(shell.LocateKey(sysId == siWaluty ? 840 : 1));
        shell.EditIfNeeded();
        EXPECT_THROW(shell[field]->SetValue(typed), EError);
        shell.CancelChanges();
    }
    for (const auto &[sysId, field, taken] : {std::tuple{siWaluty, "Symbol", "EUR"}, {siJednostki, "Nazwa", "szt"}}) {
        SCOPED_TRACE(field);
        TShlSlownik &shell = Shell(sysId);
        shell.Reopen();
        shell.GetDataSet()->Append();
        EXPECT_THROW(shell[field]->SetValue(taken), EError) << "in a new row";
        shell.CancelChanges();
    }
    TShlSlownik &classes = Shell(siKlasyCen);
    classes.Reopen();
    ASSERT_TRUE(classes.LocateKey(1));
    classes.EditIfNeeded();
    classes["czy_ceny_brt"]->SetValue(!classes["czy_ceny_brt"]->AsBoolean());
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "W tej klasie są już ceny"));
        TTestUser::Press(dialog, "Nie");
    });
    EXPECT_FALSE(classes.ApplyChanges());
    classes.CancelChanges();
}

TEST_F(TDictionaries, WhoeverClosesWhatIsInUseIsAskedBefore)
{
    const struct
    {
        int SysId;
        const char *Field, *Question;
    } cases[]{{siMagazyny, "Status", "W tym magazynie są jeszcze towary"},
              {siKasy, "nieaktywna", "W tej kasie jest jeszcze"},
              {siBanki, "nieaktywna", "Na tym rachunku jest jeszcze"}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Question);
        TShlSlownik &shell = Shell(one.SysId);
        shell.Reopen();
        ASSERT_TRUE(shell.LocateKey(1));
        shell.EditIfNeeded();
        shell[one.Field]->SetValue(1);
        Person.Expect([&](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, one.Question));
            TTestUser::TakePicture(dialog);
            TTestUser::Press(dialog, "Nie");
        });
        EXPECT_FALSE(shell.ApplyChanges());
        shell.CancelChanges();
    }
}

/// No card offers it any more, and the cards that hold it go on telling its name.
TEST_F(TDictionaries, WhatIsClosedKeepsItsName)
{
    SqlWork->ExecSQL("UPDATE Magazyny SET `Status` = 1 WHERE IdnMagazynu = 2");
    RefreshLookups();
    const TLookupList warehouses = Lookups::Warehouses;
    warehouses.DataSet->Open();
    EXPECT_FALSE(warehouses.DataSet->Locate("IdnMagazynu", 2));
    EXPECT_EQ(LookupText(warehouses, 2), SqlWork->GetStringValue("SELECT Opis FROM Magazyny WHERE IdnMagazynu = 2"));
    EXPECT_EQ(LookupText(warehouses, 0), "");
}

TEST_F(TDictionaries, RowsThatAreOnlyMarkedAsDeletedStayToo)
{
    TShlSlownik &places = Shell(siErp_Area_Nodes);
    places.Reopen();
    const QVariant used = SqlWork->GetValue("SELECT areaGUID FROM pr_krwork WHERE areaGUID <> '' LIMIT 1");
    ASSERT_TRUE(places.LocateKey(used));
    EXPECT_THROW(places.SetDeletedFlag(used, true), EError);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT deleted FROM erp_area_nodes WHERE GUID = ?", used}), 0);
}

TEST_F(TDictionaries, ADiscountClassGoesWithItsDiscounts)
{
    const auto discounts = [](const QVariant &ofClass) {
        return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM tabrabat WHERE klasarabattowar = ?", ofClass});
    };
    TShlSlownik &classes = Shell(siKlasyRabatowe);
    classes.Reopen();
    classes.Append();
    classes["nazwa"]->SetValue("Pomyłka");
    ASSERT_TRUE(classes.ApplyChanges());
    const QVariant added = SqlWork->GetIntegerValue("SELECT MAX(idn) FROM klasyrabatowe");
    EXPECT_GT(discounts(added), 0);
    classes.Reopen();
    ASSERT_TRUE(classes.LocateKey(added));
    classes.GetDataSet()->Delete();
    EXPECT_TRUE(classes.ApplyChanges());
    EXPECT_EQ(discounts(added), 0);
}

TEST_F(TDictionaries, WhatTheProgramReliesOnStays)
{
    TShlSlownik &statuses = Shell(siStatusOper);
    statuses.Reopen();
    ASSERT_TRUE(statuses.Locate("Value", "2"));
    statuses.EditIfNeeded();
    statuses["DisplayValue"]->SetValue("Zamknięta");
    EXPECT_ANY_THROW(statuses.Post());
    statuses.CancelChanges();
    EXPECT_ANY_THROW(statuses.GetDataSet()->Delete());
    statuses.Append();
    statuses["Value"]->SetValue("32");
    statuses["DisplayValue"]->SetValue("Sprawdzona");
    EXPECT_TRUE(statuses.ApplyChanges());
    EXPECT_TRUE(DSlowniki->IsStatusEditable("OperStatus", 32));
}

TEST_F(TDictionaries, AColleagueWasFaster)
{
    TTestMain main(AppCenter->Find(siJednostki)->NewWindow());
    ASSERT_TRUE(Shell(siJednostki).Locate("Nazwa", "kpl"));
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        SqlWork->ExecSQL("UPDATE Jednostki SET Opis = 'zestaw' WHERE Nazwa = 'kpl'");
        TTestCard::Enter(card, "Opis", "komplet części");
        Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
        TTestCard::Save(card);
        WaitForErrors();
        EXPECT_TRUE(card.isVisible()) << "what was typed is still there";
        Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Nie"); });
        card.close();
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT Opis FROM Jednostki WHERE Nazwa = 'kpl'"), "zestaw");
}

TEST_F(TDictionaries, DepreciationNeedsRates)
{
    TShlOdsetkiNg tables(TShlOdsetkiNg::Depreciation);
    tables.OpenIfClosed();
    ASSERT_TRUE(tables.OpenForKeyWithDetails({}, omNew));
    tables["nazwa"]->SetValue("Samochody");
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Należy podać przynajmniej jedną wartość stawki!"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(tables.ApplyChanges());
    TDBAppShellModify &rates = *tables.GetDetailShell(0);
    rates.Append();
    rates["procent"]->SetValue(QVariant::fromValue(*TDecimal::Parse(u"1.67")));
    EXPECT_TRUE(tables.ApplyChanges());
    EXPECT_EQ(
        SqlWork->GetIntegerValue("SELECT COUNT(*) FROM tabodsetki o JOIN tabeleodsetek t ON t.GUID = o.tabelaGUID "
                                 "WHERE t.nazwa = 'Samochody'"),
        1);
    EXPECT_EQ(TShlOdsetkiNg::Rates("{ODSETKI}")[QDate(2022, 9, 8)], TDecimal::Parse(u"12.25"));
}

/// Somebody who has no rights but those he is given.
class TDictionariesOfClerk : public TTestMasterdata
{
protected:
    TDictionariesOfClerk() : TTestMasterdata("biuro") {}

    static void SetLevels(std::initializer_list<std::pair<const char *, int>> levels)
    {
        for (const auto &[right, level] : levels) {
            SqlWork->ExecSQL({"INSERT IGNORE INTO uprawnienia_dict (miejsce) VALUES (?)", right});
            TTestServer::Instance().Administer(
                {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)", User->GetUserGUID(), right,
                 level});
        }
        DVerolan->RefreshModel();
    }
};

TEST_F(TDictionariesOfClerk, UsesTheWarehousesHeIsGiven)
{
    TShlMagazyny &warehouses = DSlowniki->ShlMagazyny;
    TTestServer::Instance().Administer("DELETE FROM uprawnienia WHERE miejsce LIKE 'magazyny%'"); // his group's
    SetLevels({{"magazyny|rozchod", 0}, {"magazyny|2|rozchod", 3}, {"magazyny|przychod", 0}});
    EXPECT_EQ(warehouses.Allowed(TShlMagazyny::Issue), QList<int>{2});
    EXPECT_TRUE(warehouses.IsAllowed(2));
    EXPECT_FALSE(warehouses.IsAllowed(2, TShlMagazyny::Receipt));
    const auto admitted = [&](int right) {
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(IdnMagazynu) FROM Magazyny WHERE " +
                                       warehouses.Condition("IdnMagazynu", right));
    };
    EXPECT_EQ(admitted(TShlMagazyny::AnyRight), "2");
    EXPECT_EQ(admitted(TShlMagazyny::Receipt), "") << "no right admits no document";

    warehouses.Reopen();
    ASSERT_TRUE(warehouses.LocateKey(2));
    EXPECT_EQ(warehouses["upr_roz"]->AsInteger(), 3);
    SetLevels({{"magazyny|2|rozchod", 0}, {"magazyny|1|rozchod", 5}});
    EXPECT_EQ(warehouses.Allowed(), QList<int>{1});
    EXPECT_EQ(warehouses["upr_roz"]->AsInteger(), 0);
}

TEST_F(TDictionariesOfClerk, ChangesInATreeOnlyWhatHisLevelAllows)
{
    SetLevels({{"SL_ERP_WYDZIALY", rlCreate}});
    TShlSlownik &departments = Shell(siErp_Division_Schema);
    departments.Reopen();
    departments.EditIfNeeded();
    departments["Nazwa"]->SetValue("Inna");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_THROW(departments.Post(), EAbort);
    departments.CancelChanges();
}

class TPlacesOfGuest : public TTestMasterdata
{
protected:
    TPlacesOfGuest() : TTestMasterdata("gosc") {}
};

TEST_F(TPlacesOfGuest, NothingOpens)
{
    for (IDBPlacesPersistant *const place : TPlaces::All()) {
        SCOPED_TRACE(place->GetSysId());
        EXPECT_FALSE(IsNodeVisible(place->GetSysId()));
        const auto refused = [&] {
            Person.Expect([](QDialog &dialog) {
                EXPECT_TRUE(TTestUser::Sees(dialog, "Nie masz uprawnień"));
                TTestUser::Press(dialog, "OK");
            });
        };
        if (place->GetShell()) {
            refused();
            EXPECT_FALSE(place->Browse());
        }
        if (place->HasCard()) {
            refused();
            EXPECT_FALSE(place->ModifyItem({}, omNew));
        }
    }
}

TEST_F(TDictionariesOfClerk, MaySeeButNotChange)
{
    SetLevels({{"SL_MIASTA", 1}});
    TTestMain main(AppCenter->Find(siMiasta)->NewWindow());
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "możesz wyłącznie przeglądać"));
        TTestUser::Press(dialog, "OK");
    });
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        EXPECT_TRUE(card.IsReadOnly());
        card.close();
    });
}

} // namespace
