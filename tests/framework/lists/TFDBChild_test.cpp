#include "framework/lists/TFDBChild.h"

#include <QtTest/QTest>

#include "../data/TestShells.h"
#include "framework/data/RowKeys.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/TDRegOvra.h"
#include "platform/reports/ReportPages.h"
#include "platform/reports/TReportPreview.h"
#include "support/TTestMain.h"
#include "support/TTestUser.h"

namespace {

struct TScreen : TDefaultDBScreenApplication
{
    bool ShellOpen(const QString &target) override
    {
        Opened += target;
        return true;
    }
    QStringList Opened;
};

class TFDBChildTest : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Settings = std::make_unique<TDRegOvra>(Connection);
        SettingsRegistry = Settings.get();
    }
    void TearDown() override
    {
        SettingsRegistry = nullptr;
        Settings.reset();
        TShellTest::TearDown();
    }

    TScreen Screen;
    TTestUser User;
    std::unique_ptr<TDRegOvra> Settings;
};

struct TContacts : TDBAppShellModify
{
    explicit TContacts(TContractors &master)
    {
        SetupShell(kmList, {}, "GUID");
        DefaultSQL = "SELECT GUID, kontrGUID, adres FROM kontakty";
        MasterLinkField = "kontrGUID";
        SetMasterShell(&master);
    }
};

} // namespace

TEST_F(TFDBChildTest, AFileIsForTheRowItIsDroppedOn)
{
    struct TList : TFDBChild
    {
        explicit TList(TContractors &rows) : TFDBChild("FDBCDrop", -1, &rows)
        {
            AcceptDrops([this](const TDropped &dropped) { Files = dropped.Files; });
        }
        QStringList Files;
    };
    TContractors contractors;
    contractors.Reopen();
    auto *const list = new TList(contractors);
    TTestMain main(list);
    QWidget &rows = *list->FGL()->GL()->viewport();
    QMimeData file;
    file.setUrls({QUrl::fromLocalFile("/tmp/Umowa.pdf")});
    TTestUser::Drop(rows, file);
    EXPECT_TRUE(QTest::qWaitFor([&] { return list->Files == QStringList{"/tmp/Umowa.pdf"}; }));
    EXPECT_EQ(contractors.DataSet.RecNo(), list->FGL()->GL()->indexAt(rows.rect().center()).row() + 1);
    EXPECT_GT(contractors.DataSet.RecNo(), 1);
}

TEST_F(TFDBChildTest, DetailsFollowWhatIsSavedWithTheirRecord)
{
    struct TList : TFDBChild
    {
        TList(TContractors &rows, TContacts &contacts) : TFDBChild("FDBCSaved", -1, &rows)
        {
            AddDetail(contacts, "Kontakty");
        }
    };
    TContractors contractors;
    contractors.Reopen();
    TContacts contacts(contractors);
    const TTestMain main(new TList(contractors, contacts));
    ASSERT_TRUE(QTest::qWaitFor([&] { return contacts.IsActive(); }));
    const QString saved = contractors.KeyValueAsString();
    SqlWork->ExecSQL({"INSERT INTO kontakty SET GUID = 'of-saved', kontrGUID = ?", saved});
    TPlaces::Broadcast(RECORDSCHANGED, -1, QVariantList{saved});
    EXPECT_TRUE(QTest::qWaitFor([&] { return contacts.LocateKey("of-saved"); }));
    SqlWork->ExecSQL("DELETE FROM kontakty WHERE GUID = 'of-saved'");
}

/// The keyboard has stayed below, where he has clicked for the record before.
TEST_F(TFDBChildTest, ANameThatADetailLacksIsFoundInTheListAbove)
{
    struct TList : TFDBChild
    {
        TList(TContractors &rows, TContacts &contacts) : TFDBChild("FDBCAbove", -1, &rows)
        {
            Below = AddDetail(contacts, "Kontakty");
        }
        TFGridList *Below;
    };
    TContractors contractors;
    contractors.Reopen();
    TContacts contacts(contractors);
    auto *const list = new TList(contractors, contacts);
    const TTestMain main(list);
    contractors.Last();
    const QString last = contractors["Symbol"]->AsString();
    contractors.First();
    ASSERT_TRUE(QTest::qWaitFor([&] { return contacts.IsActive(); }));
    list->Below->GL()->setFocus();
    TTestUser::Type(*list, last);
    EXPECT_EQ(contractors["Symbol"]->AsString(), last);
    EXPECT_TRUE(list->FGL()->GL()->hasFocus());
}

TEST_F(TFDBChildTest, AMarkedRecordIsPrintedWhereverAColleagueHasMovedItMeanwhile)
{
    struct TList : TFDBChild
    {
        explicit TList(TContractors &rows) : TFDBChild("FDBCPrinted", -1, &rows) {}
        void PresentReport(int, TPrintKind) override { Printed = Shell()->ChosenKeys(); }
        QVariantList Printed;
    };
    TContractors contractors;
    contractors.Reopen();
    auto *const list = new TList(contractors);
    const TTestMain main(list);
    contractors.DataSet.SetIndexFieldNames("Symbol");
    contractors.Last();
    const QString last = contractors.KeyValueAsString(), symbol = contractors["Symbol"]->AsString();
    contractors.DataSet.SetRecNo(3);
    const QVariant marked = contractors.KeyValue();
    SqlWork->ExecSQL({"UPDATE kontrah SET Symbol = '0', `localtime` = NOW(3) WHERE GUID = ?", last});
    list->PresenterItems().OnExecuteItem(0, pkPreview);
    SqlWork->ExecSQL({"UPDATE kontrah SET Symbol = ? WHERE GUID = ?", symbol, last});
    EXPECT_EQ(contractors.DataSet.RecNo(), 4);
    EXPECT_EQ(list->Printed, QVariantList{marked});
}

TEST_F(TFDBChildTest, WhoHasSavedARecordIsBesideThoseThatHeTickedBefore)
{
    TContractors contractors;
    contractors.Reopen();
    auto *const list = new TFDBChild("FDBCTicked", -1, &contractors);
    const TTestMain main(list);
    contractors.CheckCurrent();
    contractors.DataSet.SetRecNo(3);
    EXPECT_FALSE(list->FGL()->IsBesideTicked());
    list->FGL()->ShowSaved(contractors.KeyValue());
    EXPECT_TRUE(list->FGL()->IsBesideTicked());
}

TEST_F(TFDBChildTest, MoreAboutARecordStandsAtTheCompanysAddress)
{
    struct TBySymbol : TContractors
    {
        TBySymbol() { KeyFieldName = "klucz"; }
        TSqlText GetDefaultSQL() override { return "SELECT 'A&B=%s #1' AS klucz, K.* FROM kontrah K LIMIT 1"; }
    } contractors;
    contractors.Reopen();
    const auto open = [&](const char *address) {
        Settings->WriteString("ExternalInfoURL", address);
        TFDBChild list("FDBCInfo", 1000, &contractors);
        for (QAction *const action : list.findChildren<QAction *>())
            if (action->text() == "Dodatkowe informacje")
                static_cast<TActionCore *>(action)->Refresh(), action->trigger();
    };
    open("https://info.example/%s?miejsce=%s&klucz=%s");
    EXPECT_EQ(QStringList("https://info.example/?miejsce=1000&klucz=A%26B%3D%25s%20%231"), Screen.Opened);

    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Opcja niedostępna w tej wersji."));
        TTestUser::Press(dialog, "OK");
    });
    open("file:///usr/bin/%s%s%s");
    EXPECT_EQ(1, Screen.Opened.size());
}

namespace {

/// Some of them are still needed.
struct TNeededContractors : TContractors
{
    bool CanMarkDeleted(const QVariant &key, bool) override
    {
        return !Kept.contains(::SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", key}));
    }
    QStringList Kept;
};

/// The contractors in front of somebody.
class TListInUse : public TFDBChildTest
{
protected:
    void SetUp() override
    {
        TFDBChildTest::SetUp();
        Filters.Filters.Define({Filter("K.Symbol", "Symbol").Flags({ffLikeBegin}), Filter("K.nazwa", "Nazwa")});
        Contractors.SetFilters(&Filters);
        Contractors.DataSet.FieldDefs = {{.FieldName = "Symbol", .DisplayLabel = "Symbol"},
                                         {.FieldName = "nazwa", .DisplayLabel = "Nazwa"}};
    }
    void TearDown() override
    {
        Main.reset();
        TFDBChildTest::TearDown();
    }
    void Open()
    {
        Main = std::make_unique<TTestMain>();
        Main->MergeChild(List = new TFDBChild("FDBCKontrahent", 1000, &Contractors));
    }
    void Key(Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        TTestUser::TurnTo(*Main);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // as between two keys of a person
        TTestUser::Key(*Main, key, modifiers);
    }
    QString Symbol() const { return Contractors["Symbol"]->AsString(); }

    TFilterConteners Filters;
    TNeededContractors Contractors;
    std::unique_ptr<TTestMain> Main;
    TFDBChild *List = nullptr;
};

} // namespace

TEST_F(TListInUse, PastingAddsNoRow)
{
    Open();
    const int count = Contractors.DataSet.RecordCount();
    Key(Qt::Key_C, Qt::ControlModifier);
    Key(Qt::Key_V, Qt::ControlModifier);
    EXPECT_TRUE(QGuiApplication::clipboard()->text().contains(Symbol()));
    EXPECT_EQ(Contractors.DataSet.RecordCount(), count);
    EXPECT_FALSE(List->HasChanges());
}

TEST_F(TListInUse, DeletesTheTickedRowsAndNamesThem)
{
    Open();
    QStringList ticked;
    for (int row = 0; row < 2; ++row) {
        ticked += Symbol();
        Key(Qt::Key_T, Qt::ControlModifier);
    }
    Key(Qt::Key_Down);
    const QString current = Symbol();
    ASSERT_FALSE(ticked.contains(current));
    User.Expect([&](QDialog &dialog) {
        for (const QString &shown : ticked + QStringList("Liczba pozycji do usunięcia: 2."))
            EXPECT_TRUE(TTestUser::Sees(dialog, shown)) << shown.toStdString();
        EXPECT_FALSE(TTestUser::Sees(dialog, current));
        TTestUser::Press(dialog, "Tak");
    });
    Key(Qt::Key_D, Qt::ControlModifier);
    EXPECT_FALSE(Contractors.Locate("Symbol", ticked[0]) || Contractors.Locate("Symbol", ticked[1]));
    EXPECT_EQ(Symbol(), current);

    User.Expect([&](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, current + " – " + Contractors["nazwa"]->AsString()));
        TTestUser::Press(dialog, "Nie");
    });
    Key(Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(Symbol(), current);
}

/// Whoever collects rows finds them, and whoever has forgotten a tick does nothing to a row that he can't see. What he
/// types in the filter row counts at once.
TEST_F(TListInUse, AsksWhichAreMeantWhenTickedRowsAreOutOfSight)
{
    Open();
    Key(Qt::Key_Home, Qt::ControlModifier);
    const QString ticked = Symbol();
    Key(Qt::Key_T, Qt::ControlModifier);
    const QString other = Symbol();
    Key(Qt::Key_Up, Qt::AltModifier);
    TTestUser::Type(*Main, other);
    Key(Qt::Key_Return);
    for (const auto &[answer, chosen] : {std::pair("Tylko widoczne", other), {"Wszystkie zaznaczone", ticked}}) {
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, other) && TTestUser::Sees(question, ticked));
            TTestUser::Press(question, answer);
        });
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, chosen));
            EXPECT_NE(TTestUser::Sees(question, other), TTestUser::Sees(question, ticked));
            TTestUser::Press(question, "Nie");
        });
        Key(Qt::Key_D, Qt::ControlModifier);
    }
    User.Expect([&](QDialog &question) { TTestUser::Press(question, "Anuluj"); });
    Key(Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(Contractors.CheckedRows().size(), 1) << "he goes on collecting";
    User.Expect([&](QDialog &question) {
        EXPECT_FALSE(TTestUser::Sees(question, other)) << "nobody has ticked it";
        TTestUser::Press(question, "Tylko widoczne");
    });
    EXPECT_EQ(MeantKeysOf(Contractors).size(), 0);

    Key(Qt::Key_T, Qt::ControlModifier); // the other one too, so all are meant
    User.Expect([&](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, other) && TTestUser::Sees(question, ticked));
        TTestUser::Press(question, "Nie");
    });
    Key(Qt::Key_D, Qt::ControlModifier);
}

/// Against ticked rows out of sight stands the whole view, not the row where he happens to be.
TEST_F(TListInUse, FilesAndPapersOfTheListAskLikeEveryCommand)
{
    Open();
    const int all = Contractors.GetDataSet()->RecordCount();
    Key(Qt::Key_Home, Qt::ControlModifier);
    const QString ticked = Symbol();
    Key(Qt::Key_T, Qt::ControlModifier);
    const auto exported = [&] { return int(List->FGL()->GL()->RowsToExport().Lines.size()); };
    EXPECT_EQ(exported(), 1) << "he sees it";

    Key(Qt::Key_Up, Qt::AltModifier);
    TTestUser::Type(*Main, Symbol());
    Key(Qt::Key_Return);
    Contractors.CheckCurrent(); // the other one is hidden all the same
    for (const auto &[answer, count] : {std::pair("Tylko widoczne", 1), {"Wszystkie zaznaczone", 2}}) {
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, ticked));
            TTestUser::Press(question, answer);
        });
        EXPECT_EQ(exported(), count);
        Key(Qt::Key_Home, Qt::ControlModifier);
    }
    EXPECT_EQ(Contractors.GetDataSet()->RecordCount(), all) << "nothing hides what is written";

    Contractors.UncheckAll();
    Contractors.CheckCurrent();
    Key(Qt::Key_Up, Qt::AltModifier);
    Contractors.Last();
    const QString last = Symbol();
    TTestUser::Type(*Main, last);
    Key(Qt::Key_Return);
    User.Expect([&](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "cały widok (1)"));
        TTestUser::Press(question, "Tylko widoczne");
    });
    User.Expect([](QDialog &settings) { TTestUser::Press(settings, "OK"); });
    QString paper;
    User.Expect([&](QDialog &preview) {
        paper = PageTexts(*preview.findChild<TReportPreview *>()->Pages()).join(u'\n');
        preview.reject();
    });
    List->FGL()->PrintDataSet("Kontrahenci", pkPreview);
    EXPECT_TRUE(paper.contains(last) && !paper.contains("Tylko zaznaczone")) << paper.toStdString();
}

TEST_F(TListInUse, TickedRowsAreCopied)
{
    Open();
    Key(Qt::Key_Home, Qt::ControlModifier);
    const QString ticked = Symbol();
    Key(Qt::Key_T, Qt::ControlModifier);
    Key(Qt::Key_C, Qt::ControlModifier);
    const QString copied = QGuiApplication::clipboard()->text();
    EXPECT_TRUE(copied.contains(ticked) && !copied.contains(Symbol())) << copied.toStdString();
}

TEST_F(TListInUse, ACommandIsForTheRowThatTheFilterRowIsAboutToFind)
{
    Open();
    const QString sought = Symbol();
    Key(Qt::Key_Up, Qt::AltModifier);
    TTestUser::Type(*Main, "żaden");
    Key(Qt::Key_Return);
    ASSERT_FALSE(Contractors.HasRecords());
    Key(Qt::Key_Up, Qt::AltModifier);
    TTestUser::Type(*Main, sought);
    User.Expect([&](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, sought));
        TTestUser::Press(question, "Nie");
    });
    Key(Qt::Key_D, Qt::ControlModifier);
}

/// The list waits a moment whether a space behind a name ticks its row; a command doesn't.
TEST_F(TListInUse, ATickCountsForTheCommandRightBehindIt)
{
    Open();
    TTestUser::TurnTo(*Main);
    TTestUser::Type(*Main, "halmet");
    TTestUser::Key(*Main, Qt::Key_Space);
    User.Expect([&](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "HALMET"));
        TTestUser::Press(question, "Nie");
    });
    TTestUser::Key(*Main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(Contractors.CheckedRows().size(), 1);
    EXPECT_NE(Symbol(), "HALMET") << "he goes on with the next one";
}

/// Space leads on to the next row, which nobody has chosen.
TEST_F(TListInUse, ACommandForOneRecordIsAboutTheOneJustTicked)
{
    Open();
    Key(Qt::Key_Home, Qt::ControlModifier);
    const QString first = Symbol();
    QStringList done;
    List->AddAction({.Caption = "Realizuj",
                     .Key = "F9",
                     .Execute = [&] { done += Symbol(); },
                     .Enabled = [&] { return done.size() > 0 || Symbol() == first; }});
    Key(Qt::Key_Space);
    const QString second = Symbol();
    ASSERT_NE(first, second);
    Key(Qt::Key_F9);
    EXPECT_EQ(done, QStringList(first));
    EXPECT_EQ(Symbol(), first) << "where he sees what was done";
    Key(Qt::Key_Space);
    Key(Qt::Key_Space);
    Key(Qt::Key_Up);
    Key(Qt::Key_F9);
    EXPECT_EQ(done, QStringList({first, second})) << "he has gone there himself";

    Key(Qt::Key_Home, Qt::ControlModifier);
    Key(Qt::Key_Space);
    for (const char *const answer : {"Nie", "Tak"}) {
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, first) && !TTestUser::Sees(question, second));
            TTestUser::Press(question, answer);
        });
        Key(Qt::Key_F9);
    }
    EXPECT_EQ(done, QStringList({first, second, first})) << "one of several";
}

/// Whoever only looks at one may be collecting others.
TEST_F(TListInUse, WhoChangesOneRecordWhileOthersAreTickedSaysThatHeMeansIt)
{
    Open();
    QStringList seen, done;
    List->AddAction(List->ForCurrent({.Caption = "Karta", .Key = "F7", .Execute = [&] { seen += Symbol(); }}));
    List->AddAction({.Caption = "Realizuj", .Key = "F9", .Execute = [&] { done += Symbol(); }, .ForOne = true});
    Key(Qt::Key_Home, Qt::ControlModifier);
    Key(Qt::Key_F9);
    EXPECT_EQ(done, QStringList(Symbol())) << "nothing is ticked";
    done.clear();
    const QString ticked = Symbol();
    Key(Qt::Key_Space);
    Key(Qt::Key_Down);
    const QString current = Symbol();
    Key(Qt::Key_F7);
    EXPECT_EQ(seen, QStringList(current));
    for (const char *const answer : {"Nie", "Tak"}) {
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, current) && !TTestUser::Sees(question, ticked));
            TTestUser::Press(question, answer);
        });
        Key(Qt::Key_F9);
    }
    EXPECT_EQ(done, QStringList(current));
    Contractors.UncheckAll();
    Key(Qt::Key_Down, Qt::ShiftModifier);
    User.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
    Key(Qt::Key_F9);
    EXPECT_EQ(done.size(), 1) << "two are selected";
}

/// His tick may be an hour old.
TEST_F(TListInUse, WhoHasGoneToAnotherRowSinceHisTickSaysWhichIsMeant)
{
    Open();
    Key(Qt::Key_Home, Qt::ControlModifier);
    const QString ticked = Symbol();
    Key(Qt::Key_Space);
    EXPECT_EQ(Contractors.ChosenRows(), Contractors.CheckedRows()) << "the tick has led on";
    Key(Qt::Key_Down);
    const QString current = Symbol();
    for (const auto &[answer, meant] : {std::pair("Tak", current), {"Nie", ticked}}) {
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, ticked) && TTestUser::Sees(question, current));
            TTestUser::Press(question, answer);
        });
        const QList<int> rows = Contractors.ChosenRows();
        ASSERT_EQ(rows.size(), 1);
        EXPECT_TRUE(List->FGL()->RowName(rows[0]).startsWith(meant));
        EXPECT_EQ(Contractors.ChosenRows(), rows) << "asked once";
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

TEST_F(TListInUse, WhoTicksSomeAndLooksForOneMoreChoosesBoth)
{
    TFDBChild chooser("FDBCKontrahent", 1000, &Contractors);
    chooser.MakeChooser(
        [&] {
            QTimer::singleShot(0, &chooser, [&] {
                TTestUser::Key(chooser, Qt::Key_Home, Qt::ControlModifier);
                TTestUser::Key(chooser, Qt::Key_Space);
                TTestUser::Type(chooser, "halmet");
                User.Expect([](QDialog &question) {
                    EXPECT_TRUE(TTestUser::Sees(question, "HALMET"));
                    TTestUser::Press(question, "Tak");
                });
                TTestUser::Key(chooser, Qt::Key_Return);
            });
        },
        true);
    EXPECT_EQ(ShowDBChildModal(chooser, TFDBChild::dmChoose), mrOk);
    EXPECT_EQ(Contractors.CheckedRows().size(), 2);
    EXPECT_TRUE(Contractors.IsChecked() && Symbol() == "HALMET");
}

/// The same keys again are about the same rows.
TEST_F(TListInUse, WhatMayNotBeDeletedStaysTicked)
{
    for (const char *const checkField : {"", "checked"}) {
        Contractors.CheckFieldName = checkField;
        Contractors.Kept.clear();
        Open();
        Key(Qt::Key_Home, Qt::ControlModifier);
        for (int row = 0; row < 3; ++row) {
            if (row != 1)
                Contractors.Kept += Symbol();
            Key(Qt::Key_T, Qt::ControlModifier);
        }
        const QString current = Symbol();
        for (const char *const question : {"Liczba pozycji do usunięcia: 3.", "Liczba pozycji do usunięcia: 2."}) {
            User.Expect([&](QDialog &dialog) {
                for (const QString &shown : Contractors.Kept + QStringList(question))
                    EXPECT_TRUE(TTestUser::Sees(dialog, shown)) << shown.toStdString();
                TTestUser::Press(dialog, "Tak");
            });
            Key(Qt::Key_D, Qt::ControlModifier);
            EXPECT_EQ(Symbol(), current);
        }
    }
}

TEST_F(TListInUse, AHeadingStandsForAllRowsOfItsGroup)
{
    Contractors.DataSet.FieldDefs["checked"].DisplayLabel = "Wybrani"; // none is, so they are one group
    Open();
    TGridList &rows = *List->FGL()->GL();
    rows.SetGroups({"checked"});
    const QModelIndex heading = rows.model()->index(0, 0);
    const qsizetype count = rows.Model()->PlacesOf(heading).size();
    ASSERT_TRUE(rows.Model()->IsHeading(heading) && count > 1);
    for (const bool open : {true, false}) {
        rows.Model()->SetOpen(heading, open);
        rows.setCurrentIndex(heading);
        EXPECT_EQ(Contractors.ChosenKeys().size(), count);
        User.Expect([&](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, QString("Liczba pozycji do usunięcia: %1.").arg(count)));
            TTestUser::Press(dialog, "Nie");
        });
        Key(Qt::Key_D, Qt::ControlModifier);
    }
}

TEST_F(TListInUse, SaysWhatItIsFilteredByAndWhatFallsOutside)
{
    Filters.Filters.SetAllActive(true); // the name has no value: it leaves nobody out
    Filters.Filters.FindByName("Symbol")->ValueDown = "HAL";
    Open();
    EXPECT_TRUE(TTestUser::Sees(*Main, "Filtr: Symbol zaczyna się na \"HAL\""));
    EXPECT_FALSE(TTestUser::Sees(*Main, "Nazwa ="));

    const QString outside = SqlWork->GetStringValue("SELECT MAX(GUID) FROM kontrah WHERE Symbol > 'K' AND deleted = 0");
    List->FGL()->ShowSaved(outside);
    EXPECT_TRUE(TTestUser::Sees(*Main, "nie spełnia warunków filtra"));
    TTestUser::TakePicture(*Main);

    TTestUser::Press(*Main, "Wyłącz filtr");
    EXPECT_EQ(Contractors.KeyValueAsString(), outside);
    EXPECT_FALSE(TTestUser::Sees(*Main, "Filtr:") || TTestUser::Sees(*Main, "nie spełnia"));
}

TEST_F(TListInUse, ACommandBehindARecordThatFellOutsideIsForNoOther)
{
    Filters.Filters.FindByName("Symbol")->ValueDown = "HAL";
    Filters.Filters.SetAllActive(true);
    Open();
    int given = 0;
    List->AddAction({.Caption = "Realizuj", .Key = "F9", .Execute = [&] { ++given; }, .Enabled = [] { return true; }});
    List->FGL()->ShowSaved(SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'TARTAK'"));
    Key(Qt::Key_F9);
    EXPECT_EQ(given, 0);
    Key(Qt::Key_Down);
    Key(Qt::Key_F9);
    EXPECT_EQ(given, 1) << "he has gone to a row himself";
}

TEST_F(TListInUse, ForgetsWhatFellOutsideOnceItIsShown)
{
    Open();
    const QString saved = SqlWork->GetStringValue("SELECT MAX(GUID) FROM kontrah WHERE deleted = 0");
    SqlWork->ExecSQL({"UPDATE kontrah SET deleted = 1 WHERE GUID = ?", saved});
    Contractors.ReopenKeepPosition();
    List->FGL()->ShowSaved(saved);
    EXPECT_TRUE(TTestUser::Sees(*Main, "nie należy do tego widoku"));

    SqlWork->ExecSQL({"UPDATE kontrah SET deleted = 0 WHERE GUID = ?", saved});
    Contractors.ReopenKeepPosition();
    EXPECT_FALSE(TTestUser::Sees(*Main, "nie należy do tego widoku"));
}

TEST_F(TListInUse, TheCompanyMayPreferTheOlderSearch)
{
    Settings->WriteBool("Szukanie_inkrementalne_po_staremu", true);
    Open();
    List->FGL()->GL()->Search().SetSearchMode(gsmdFind);
    User.Expect([&](QDialog &dialog) {
        EXPECT_FALSE(TTestUser::Sees(dialog, "Szukaj pośród")) << "the list itself is in sight";
        TTestUser::Type(dialog, "alm");
        TTestUser::Press(dialog, "Pokaż listę");
        EXPECT_TRUE(TTestUser::Sees(dialog, "Szukaj pośród"));
        EXPECT_TRUE(QTest::qWaitFor([&] { return Symbol() == "HALMET"; }));
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "Anuluj");
    });
    TTestUser::Type(*Main, "h");
    EXPECT_EQ(Symbol(), "HALMET");
    Settings->WriteBool("Szukanie_inkrementalne_po_staremu", false);
}
