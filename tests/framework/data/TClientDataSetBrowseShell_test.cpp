#include <QVariantList>

#include "TestShells.h"
#include "framework/data/RowKeys.h"

#include "framework/data/CheckedRows.h"
#include "framework/data/JSql.h"
#include "framework/data/RowKeys.h"
#include "framework/data/TLocalFilterPersist.h"
#include "framework/data/TShellViewsLookupDS.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IEventLog.h"
#include "framework/props/TDProfile.h"

namespace {

struct TClientDataSetBrowseShell : TShellTest
{
    /// A contractor of the test's own.
    QString Add(const QString &symbol, const QString &name)
    {
        const QString guid = "{" + symbol + "}";
        Colleague.Execute(TSqlText("REPLACE INTO kontrah (GUID, Symbol, nazwa) VALUES (?, ?, ?)", guid, symbol, name));
        return guid;
    }
    /// The symbols a list shows, in order.
    static QString Symbols(TPersistentDataSetShell &shell)
    {
        QStringList symbols;
        for (shell.First(); !shell.Eof(); shell.Next())
            symbols += shell["Symbol"]->AsString();
        return symbols.join(u' ');
    }

    TContractors Contractors;
};

TEST_F(TClientDataSetBrowseShell, ShowsWhatItsFiltersSay)
{
    const QString name = R"(O'Hara \ "100%_" 🙂)";
    Add("OHARA", name);
    Add("OHARB", R"(O'Hara \ "100 _" 🙂)");
    TFilterConteners filters;
    filters.Filters.Define({Filter("K.nazwa", "Nazwa").Flags({ffEqu, ffLike}), Filter("K.kredyt", "Kredyt")});
    Contractors.SetFilters(&filters);
    EXPECT_EQ(Contractors.GetFilterCaption(), "(brak filtru)");
    filters.Filters.SetEqualFilter("nazwa", name);
    Contractors.Reopen();
    EXPECT_EQ(Symbols(Contractors), "OHARA");
    EXPECT_TRUE(Contractors.GetFilterCaption().contains(name)) << Contractors.GetFilterCaption().toStdString();

    EXPECT_TRUE(Contractors.SetDeletedFlag("{OHARA}", true));
    EXPECT_FALSE(Contractors.SetDeletedFlag("{nie ma}", true));
    Contractors.Reopen();
    EXPECT_EQ(Symbols(Contractors), "");
    Contractors.ShowDeleted = true;
    Contractors.Reopen();
    EXPECT_EQ(Symbols(Contractors), "OHARA");
    Contractors.MarkRowsDeleted({Contractors.KeyValue()}, false, false);
    Contractors.RefreshCurrent();
    EXPECT_EQ(Symbols(Contractors), "") << "it is back among the others";
}

TEST_F(TClientDataSetBrowseShell, TwoPeopleMayChangeDifferentThingsOfOneRecord)
{
    TFilterConteners filters;
    filters.Filters.Define({Filter("T.Nazwa", "Nazwa").Flags({ffLikeBegin}).On()});
    filters.Filters.FindByName("Nazwa")->ValueDown = "Blacha ryflowana";
    TGoods goods;
    goods.SetFilters(&filters);
    goods.Reopen();
    ASSERT_TRUE(goods.HasRecords());
    goods.EditIfNeeded();
    goods["waga"]->SetValue(7);
    Colleague.Execute(TSqlText("UPDATE TowrNg SET cenaewid = 12.5 WHERE GUID = ?", goods.KeyValue()));
    EXPECT_TRUE(goods.ApplyChanges());
    goods.RefreshCurrent();
    EXPECT_EQ(goods["waga"]->AsInteger(), 7);
    EXPECT_EQ(goods["cenaewid"]->AsFloat(), 12.5);
}

TEST_F(TClientDataSetBrowseShell, OpensAsItWasLeft)
{
    struct TChoice : IFiltersEditor
    {
        bool Edit(TFilterConteners &filters) override
        {
            if (!Symbol.isEmpty())
                filters.Filters.SetEqualFilter("Symbol", Symbol);
            return !Symbol.isEmpty();
        }
        QString Symbol;
    } user;
    Add("WRACA", "Kontrahent");
    Colleague.Execute("DELETE FROM profile WHERE useridn = 'jan'");
    for (const bool nextDay : {false, true}) {
        TDProfile profiles(Connection, "jan", "{JAN}");
        const QScopedValueRollback store(ProfileStore, &profiles);
        TFilterConteners filters("FDBCKontrah");
        filters.Filters.Define({Filter("K.Symbol", "Symbol")});
        filters.SaveProfileAfterDlg = true;
        TContractors contractors;
        contractors.SetFilters(&filters);
        contractors.FilterEditor = &user;
        contractors.OpenLastUsedFilters();
        contractors.Reopen(true);
        EXPECT_TRUE(contractors.Cancelled && !contractors.IsActive()) << "he changed his mind";
        if (!nextDay) {
            user.Symbol = "WRACA";
            contractors.Reopen(true);
            contractors.SaveCurrentKey();
            user.Symbol.clear();
            contractors.ProcessChanges(ckRefresh);
            EXPECT_TRUE(contractors.Cancelled) << "he has seen his filters";
        } else {
            contractors.Reopen();
            EXPECT_EQ(Symbols(contractors), "WRACA");
            filters.Filters.SetAllActive(false);
            contractors.Reopen();
            contractors.LoadSavedKey();
            EXPECT_EQ(contractors.KeyValue(), "{WRACA}");
        }
    }
}

TEST_F(TClientDataSetBrowseShell, ReadsOnlyWhatHasChangedAndKeepsWhatWasTyped)
{
    Add("R1", "Pierwszy");
    Add("R2", "Drugi");
    Add("R3", "Trzeci");
    Contractors.Reopen();
    const auto rows = Contractors.GetDataSet()->Result();
    ASSERT_TRUE(Contractors.LocateKey("{R2}"));
    Contractors.EditIfNeeded();
    Contractors["kredyt"]->SetValue(700);
    Contractors.Post();

    Colleague.Execute("UPDATE kontrah SET nazwa = 'Drugi nowy' WHERE GUID = '{R2}'");
    Colleague.Execute("UPDATE kontrah SET deleted = 1 WHERE GUID = '{R3}'");
    Add("R4", "Czwarty");
    Contractors.Reopen();
    EXPECT_EQ(Contractors.GetDataSet()->Result(), rows) << "the list was not read anew";
    EXPECT_EQ(Contractors["nazwa"]->AsString(), "Drugi nowy");
    EXPECT_EQ(Contractors["kredyt"]->AsInteger(), 700);
    EXPECT_FALSE(Contractors.LocateKey("{R3}"));
    EXPECT_TRUE(Contractors.LocateKey("{R4}"));

    EXPECT_THROW(Contractors.CloseReopenKeepPosition(), EDatabaseError) << "the credit is not saved yet";
    EXPECT_TRUE(Contractors.ApplyChanges());
    Contractors.CloseReopenKeepPosition();
    EXPECT_NE(Contractors.GetDataSet()->Result(), rows);
    EXPECT_EQ(Contractors.KeyValue(), "{R4}");
}

TEST_F(TClientDataSetBrowseShell, F5WaitsForNoRowsThatAreStillOnTheirWay)
{
    struct TLongList : TContractors
    {
        TSqlText GetFirstKeysSQL(const QString &) override { return "SELECT GUID FROM kontrah ORDER BY Symbol"; }
    } list;
    for (int number = 100; number < 250; ++number)
        Add(QString("0-%1").arg(number), "Dawna");
    list.Reopen();
    ASSERT_TRUE(list.LocateKey("{0-150}"));
    Add("0-150", "Nowa");
    list.ReopenKeepPosition();
    EXPECT_FALSE(list.GetDataSet()->IsComplete());
    EXPECT_EQ(list["Symbol"]->AsString() + list["nazwa"]->AsString(), "0-150Nowa");
    Colleague.Execute("DELETE FROM kontrah WHERE GUID LIKE '{0-%'");
}

TEST_F(TClientDataSetBrowseShell, WhatAColleagueHasDeletedLeavesTheList)
{
    const QString kept = Add("R1", "Pierwszy"), gone = Add("R2", "Drugi");
    Contractors.Reopen();
    ASSERT_TRUE(Contractors.LocateKey(kept));
    Contractors.CheckCurrent();
    Colleague.Execute(TSqlText("DELETE FROM kontrah WHERE GUID = ?", gone));
    Contractors.Reopen();
    EXPECT_EQ(Contractors.KeyValue(), kept);
    EXPECT_EQ(Contractors.CheckedRows().size(), 1);
    EXPECT_FALSE(Contractors.LocateKey(gone));
}

TEST_F(TClientDataSetBrowseShell, WhatAnotherTablePutsIntoTheListTakesNobodysPlace)
{
    struct TReachable : TContractors
    {
        TSqlText GetDefaultSQL() override
        {
            return AddSQLWhere(TContractors::GetDefaultSQL(),
                               "K.GUID IN (SELECT kontrGUID FROM kontakty WHERE adres = 'r@x.example')");
        }
    } reachable;
    for (const QString number : {"1", "2", "3", "4"}) {
        const QString guid = Add("R" + number, "Osiągalny " + number);
        Colleague.Execute(TSqlText("INSERT INTO kontakty (GUID, kontrGUID, adres) VALUES (?, ?, ?)", guid, guid,
                                   number == u"4" ? "" : "r@x.example"));
    }
    Colleague.Execute("UPDATE kontrah SET `localtime` = '2020-01-01'"); // all is old news
    reachable.Reopen();
    const auto rows = reachable.GetDataSet()->Result();
    reachable.Reopen();
    EXPECT_EQ(reachable.GetDataSet()->Result(), rows) << "nothing was read again";
    Colleague.Execute("UPDATE kontakty SET kontrGUID = '{R4}' WHERE GUID = '{R1}'");
    reachable.Reopen();
    EXPECT_EQ(Symbols(reachable), "R2 R3 R4");
}

TEST_F(TClientDataSetBrowseShell, ANewDayIsSeenThoughNobodyTouchedTheRows)
{
    struct TPayments : TContractors
    {
        TSqlText GetDefaultSQL() override { return "SELECT K.GUID, K.`localtime`, CURRENT_DATE AS day FROM kontrah K"; }
    } payments;
    payments.CheckFieldName.clear();
    payments.Reopen();
    const QDate day = payments["day"]->AsDate();
    payments.Reopen();
    EXPECT_EQ(payments["day"]->AsDate(), day);
    ::SqlWork->ExecSQL("SET timestamp = UNIX_TIMESTAMP(CURRENT_DATE + INTERVAL 1 DAY) + 60");
    payments.Reopen();
    ::SqlWork->ExecSQL("SET timestamp = DEFAULT");
    EXPECT_EQ(payments["day"]->AsDate(), day.addDays(1));
}

TEST_F(TClientDataSetBrowseShell, AListFollowsWhatIsSavedInAnEditor)
{
    const QString guid = Add("LINK", "Przed zmianą");
    Contractors.Reopen();
    TContractorEditor editor;
    editor.LinkedShell = &Contractors;
    ASSERT_TRUE(editor.OpenForKey(guid, omEdit));
    editor.EditIfNeeded();
    editor["nazwa"]->SetValue("Po zmianie");
    ASSERT_TRUE(editor.ApplyChanges());
    EXPECT_EQ(Contractors.KeyValue(), guid);
    EXPECT_EQ(Contractors["nazwa"]->AsString(), "Po zmianie");

    ASSERT_TRUE(editor.OpenForKey({}, omNew));
    editor["Symbol"]->SetValue("NOWY");
    ASSERT_TRUE(editor.ApplyChanges());
    EXPECT_EQ(Contractors["Symbol"]->AsString(), "NOWY");
    EXPECT_EQ(editor.ChangedKeys().Inserted, QVariantList{editor.KeyValue()});
    editor.Permissions |= spDelete;
    EXPECT_TRUE(editor.Delete());
    ASSERT_TRUE(editor.ApplyChanges());
    EXPECT_FALSE(Contractors.Locate("Symbol", "NOWY"));
}

TEST_F(TClientDataSetBrowseShell, WhatTheSaveAroundItUndoesNeverReachesAList)
{
    TContractorEditor editor;
    editor.PlaceId = Contractors.PlaceId = 4711;
    Contractors.Reopen();
    for (const bool stays : {false, true}) {
        TSaveScope save(*::SqlWork->GetConnection());
        ASSERT_TRUE(editor.OpenForKey({}, omNew));
        editor["Symbol"]->SetValue("PRÓBA");
        ASSERT_TRUE(editor.ApplyChanges());
        EXPECT_FALSE(Contractors.Locate("Symbol", "PRÓBA"));
        if (stays)
            save.Commit();
    }
    EXPECT_TRUE(Contractors.Locate("Symbol", "PRÓBA"));
}

TEST_F(TClientDataSetBrowseShell, AnotherListShowsTheSameRowsInItsOwnWay)
{
    const QString name = R"(Kl'on \ "100%_" 🙂)";
    Add("KLON1", name);
    Add("KLON2", name);
    TContractors clone;
    clone.SetCloneSource(&Contractors);
    EXPECT_FALSE(clone.IsActive());
    Contractors.Reopen();
    TLocalFilterPersist clones, second;
    for (TLocalFilterPersist *filter : {&clones, &second}) {
        filter->SetShell(&clone);
        filter->SetActive(true);
    }
    clones.SetFilterText({"nazwa = ?", name});
    second.SetFilterText("Symbol LIKE '%2' OR Symbol = ''");
    second.ApplyToShell();
    EXPECT_EQ(Symbols(clone), "KLON2");
    EXPECT_GT(Contractors.GetDataSet()->RecordCount(), 2);

    clone.EditIfNeeded();
    clone["kredyt"]->SetValue(20);
    Contractors.PostIfEditing();
    EXPECT_TRUE(Contractors.ApplyChanges());
    EXPECT_EQ(::SqlWork->GetIntegerValue("SELECT kredyt FROM kontrah WHERE GUID = '{KLON2}'"), 20);
    Contractors.Close();
    EXPECT_FALSE(clone.IsActive());
}

TEST_F(TClientDataSetBrowseShell, CheckedRowsGoToTheServerAsShown)
{
    for (const char *checkField : {"checked", ""}) {
        Contractors.CheckFieldName = checkField;
        Contractors.Reopen();
        TLocalFilterPersist filter;
        filter.SetShell(&Contractors);
        filter.SetFilterText("Symbol LIKE 'M%'");
        filter.SetActive(true);
        filter.ApplyToShell();
        const auto stored = [] {
            return ::SqlWork->GetStringValue("SELECT GROUP_CONCAT(lp ORDER BY lp) FROM tb_kontrah");
        };

        EXPECT_FALSE(CopyCheckedRowsToTempTable(Contractors));
        EXPECT_TRUE(CopyCheckedRowsToTempTable(Contractors, {}, icCurrentRow));
        EXPECT_EQ(stored(), "1");
        Contractors.First();
        Contractors.CheckCurrent(true);
        Contractors.ToggleCurrent(true);
        EXPECT_TRUE(CopyCheckedRowsToTempTable(Contractors, {}, icAllRows));
        EXPECT_EQ(stored(), "1,2");
        Contractors.CheckAll();
        EXPECT_EQ(Contractors.CheckedRows().size(), Contractors.GetDataSet()->RecordCount());
        EXPECT_EQ(Contractors.GetChangeCount(), 0) << "marks are nothing to save";
        filter.SetActive(false);
        filter.ApplyToShell();
        EXPECT_LT(Contractors.CheckedRows().size(), Contractors.GetDataSet()->RecordCount());
        Contractors.UncheckAll();
        EXPECT_TRUE(Contractors.CheckedRows().isEmpty());
        QVariantList ticked;
        for (const int row : {3, 1, 2}) {
            Contractors.GetDataSet()->SetRecNo(row);
            Contractors.CheckCurrent();
            ticked += Contractors.KeyValue();
        }
        EXPECT_EQ(CheckedKeysOf(Contractors), ticked) << "in that order";
        Contractors.UncheckAll();
        DropTempKeyTable(Contractors);
        EXPECT_THROW(stored(), ESqlError);
    }
    Contractors.KeyFieldName = "Symbol";
    Contractors.First();
    Contractors.CheckCurrent();
    EXPECT_TRUE(StoreCheckedInTempTable(Contractors));
    EXPECT_EQ(::SqlWork->GetStringValue("SELECT GROUP_CONCAT(GUID) FROM temp_checked_kontrah"),
              Contractors["Symbol"]->AsString());
    DropCheckedTempTable(Contractors);
}

TEST_F(TClientDataSetBrowseShell, TheCompanySeesWhoDidWhat)
{
    struct TLog : IEventLog
    {
        TLog() { EventLog = this; }
        ~TLog() override { EventLog = nullptr; }
        void WriteText(int place, int action, const QString &info, const QString &table, const QString &guid) override
        {
            Entries += QString("%1/%2 %3 %4 %5").arg(place).arg(action).arg(info, table, guid);
        }
        void WriteDelta(int, int, TClientDataSet &, const QString &, const QString &) override {}
        QString DescribeChanges(TClientDataSet &changed) override { return QString::number(changed.ChangeCount()); }
        void ShowLog(int, const QString &) override {}
        QStringList Entries;
    } log;
    Add("LOG", "Kontrahent");
    TContractorEditor editor;
    editor.DeletedFieldName = "deleted";
    editor.LogId = 7;
    editor.WriteChangeLog = true;
    editor.LogKeyFieldName = "Symbol";
    editor.OpenForKey("{LOG}", omEdit);
    editor.EditIfNeeded();
    editor["kredyt"]->SetValue(1);
    editor.ApplyChanges();
    editor.OpenForKey("{LOG}", omDelete);
    editor.SetDeletedFlag("{LOG}", true);
    editor.SetDeletedFlag({}, false);
    EXPECT_EQ(log.Entries, (QStringList{"7/5 1 kontrah LOG", "7/4 Usuwam kontrah LOG", "7/4 Przywracam kontrah LOG"}))
        << "to open a record for deletion is no deletion";
}

TEST_F(TClientDataSetBrowseShell, AComboBoxChoosesWhatTheListShows)
{
    struct TChosen : TContractors
    {
        void FilterTextChanged() override { Texts += GetFilterText(); }
        QStringList Texts;
    } contractors;
    TShellViewsLookupDS lookup(contractors);
    lookup.SetID("_");
    lookup.SetID("_");
    lookup.SetID("{A}");
    EXPECT_EQ(contractors.Texts, (QStringList{"_", "{A}"}));
    EXPECT_EQ(lookup.GetID(), "{A}");
}

} // namespace
