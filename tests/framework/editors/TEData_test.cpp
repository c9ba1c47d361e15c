#include "framework/editors/TEData.h"
#include "platform/forms/TDBGridMT.h"

#include <QtTest/QTest>

#include "framework/data/TestShells.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/forms/TFormView.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

/// A contractor's card with two pages and his telephones.
class TCard : public ::TEData
{
public:
    TCard() : ::TEData("ECard") { SetDisplayField("nazwa"); }
    using ::TEData::View;

    /// What happened before the card was closed.
    static std::function<void(TCard &card)> Used;

protected:
    void Describe(TEditorPages &pages) override
    {
        pages.Page(
            "  &1 Dane ogólne  ",
            Row{Field("Symbol", "&Symbol").Enabled([this] { return (*Shell())["uwagi"]->AsString() != "stały"; }),
                Field("nazwa", "&Nazwa").Wide().Required()},
            Field("kredyt", "Kredyt własny").Format("###,##0.00"));
        pages.Page("&2 Uwagi", Field("uwagi", "Uwagi").Lines(4));
    }
    void showEvent(QShowEvent *event) override
    {
        ::TEData::showEvent(event);
        QTimer::singleShot(0, this, [this] {
            activateWindow();
            EXPECT_TRUE(QTest::qWaitForWindowActive(this));
            if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
                grab().save(folder + "/TEData.png");
            if (const auto used = std::exchange(Used, {}))
                used(*this);
            if (isVisible()) {
                ADD_FAILURE() << "the card was left open";
                hide();
            }
        });
    }
};
std::function<void(TCard &)> TCard::Used;

/// All contractors stand above the fields of the current one, and his remarks in a form of the card's own.
class TCardWithList : public TCard
{
protected:
    void Describe(TEditorPages &pages) override
    {
        auto *const remarks = new TFormView(Form{Field("uwagi", "Uwagi").Lines(4)}, nullptr, ValuesOf(DS()));
        pages.Page("Kontrahenci", Grid(DS(), {Field("Symbol")}).ReadOnly(), Field("Symbol", "&Symbol"),
                   Field("nazwa", "&Nazwa").Wide().Required(), Control(remarks));
    }
};

class TEData : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Guid = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE dostawca = 1 ORDER BY idn LIMIT 1");
        Connection.Execute(TSqlText("UPDATE kontrah SET nazwa = 'Prąd i Obrót', kredyt = 100 WHERE GUID = ?", Guid));
    }

    void Open(const std::function<void(TCard &card)> &used, TEditMode mode = emEdit)
    {
        TCard::Used = used;
        OpenEditWindow<TCard>(mode == emNew ? QVariant() : Guid, mode, &Shell);
    }
    static void Enter(TCard &card, const QString &field, const QString &text)
    {
        card.View()->GoTo(field);
        static_cast<QLineEdit *>(card.View()->ControlOf(field))->selectAll();
        TTestUser::Type(card, text);
    }
    void Answer(const QString &text, const QString &button)
    {
        User.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text));
            TTestUser::Press(dialog, button);
        });
    }
    QString Stored(const char *field)
    {
        return SqlWork->GetStringValue("SELECT " + TSqlText::Name(field) +
                                       TSqlText(" FROM kontrah WHERE GUID = ?", Guid));
    }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
    TContractorEditor Shell;
    QString Guid;
};

TEST_F(TEData, SavesWhatWasTypedByKeyboardAlone)
{
    Open([](TCard &card) {
        EXPECT_EQ(card.windowTitle(), "Prąd i Obrót");
        EXPECT_TRUE(card.View()->ControlOf("Symbol")->hasFocus());
        TTestUser::Key(card, Qt::Key_Backspace, Qt::AltModifier);
        EXPECT_FALSE(card.HasChanges()) << "there is nothing to undo";
        Enter(card, "nazwa", "Prąd i Obrót Energia");
        EXPECT_TRUE(card.HasChanges());
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Stored("nazwa"), "Prąd i Obrót Energia");
}

TEST_F(TEData, ItsShellIsInteractiveAndF5ReadsTheDetailsToo)
{
    TContactsEditor contacts(Shell);
    Open([&](TCard &card) {
        EXPECT_TRUE(Shell.Interactive);
        Colleague.Execute({"INSERT INTO kontakty (GUID, kontrGUID, adres) VALUES ('{F5}', ?, '+48555')", Guid});
        TTestUser::Key(card, Qt::Key_F5);
        EXPECT_TRUE(contacts.LocateKey("{F5}"));
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_FALSE(Shell.Interactive);
}

TEST_F(TEData, F5TellsWhatAColleagueHasMadeOfWhatIsTypedInTheDetails)
{
    Colleague.Execute(
        {"INSERT INTO kontakty (GUID, kontrGUID, adres, opis) VALUES ('{F5-2}', ?, '+48555', 'biuro')", Guid});
    TContactsEditor contacts(Shell);
    Open([&](TCard &card) {
        contacts.LocateKey("{F5-2}");
        contacts.EditIfNeeded();
        contacts["opis"]->SetValue("kadry");
        contacts.PostIfEditing();
        Enter(card, "kredyt", "5000");
        Colleague.Execute(TSqlText("UPDATE kontrah SET kredyt = 700 WHERE GUID = ?", Guid));
        Colleague.Execute("UPDATE kontakty SET opis = 'serwis' WHERE GUID = '{F5-2}'");
        Answer("jest \"700,00\"\n\nJeśli mimo to", "OK");
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
        WaitForErrors();
        TTestUser::TurnTo(card);
        User.Expect([](QDialog &warning) {
            EXPECT_TRUE(TTestUser::Sees(warning, "było \"biuro\", jest \"serwis\""));
            EXPECT_FALSE(TTestUser::Sees(warning, "700")) << "he knows that";
            TTestUser::Press(warning, "OK");
        });
        TTestUser::Key(card, Qt::Key_F5);
        TTestUser::TurnTo(card);
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT opis FROM kontakty WHERE GUID = '{F5-2}'"), "kadry");
}

TEST_F(TEData, LeavesSavingToWhoOwnsTheUpdates)
{
    Open([](TCard &card) {
        card.OwnsUpdates = false;
        Enter(card, "nazwa", "Prąd i Gaz");
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Stored("nazwa"), "Prąd i Obrót");
    EXPECT_TRUE(Shell.ApplyChanges());
    EXPECT_EQ(Stored("nazwa"), "Prąd i Gaz");
}

TEST_F(TEData, AsksBeforeChangesAreLost)
{
    Open([this](TCard &card) {
        Enter(card, "nazwa", "Inna");
        Answer("Czy chcesz zachować dokonane zmiany ?", "Anuluj");
        card.close();
        EXPECT_TRUE(card.isVisible());
        EXPECT_EQ(static_cast<QLineEdit *>(card.View()->ControlOf("nazwa"))->text(), "Inna");

        Answer("Czy chcesz zachować dokonane zmiany ?", "Nie");
        card.close();
    });
    EXPECT_EQ(Stored("nazwa"), "Prąd i Obrót");

    Open([this](TCard &card) {
        Enter(card, "nazwa", "Inna");
        Answer("Czy chcesz anulować dokonane zmiany i zamknąć okno edycji ?", "Nie");
        TTestUser::Key(card, Qt::Key_F4, Qt::AltModifier);
        EXPECT_TRUE(card.isVisible());
        Answer("Czy chcesz zachować dokonane zmiany ?", "Tak");
        card.close();
    });
    EXPECT_EQ(Stored("nazwa"), "Inna");

    Open([](TCard &card) { card.close(); });
    Open(
        [](TCard &card) {
            Enter(card, "nazwa", "Pomyłka");
            for (QAction *const action : card.actions())
                if (action->text() == "Cofnij zmiany")
                    action->trigger();
            EXPECT_FALSE(card.HasChanges());
            EXPECT_TRUE(card.View()->ControlOf("nazwa")->isEnabled()) << "the new card begins once more";
            card.close();
        },
        emNew);
}

TEST_F(TEData, UndoTakesBackOneThingAtATimeAndNeverTheNewRecord)
{
    TContactsEditor contacts(Shell);
    const auto undo = [this](TCard &card) {
        for (QAction *const action : card.actions())
            if (action->text() == "Cofnij zmiany")
                action->trigger();
        return Shell["Symbol"]->AsString() + "|" + Shell["nazwa"]->AsString() + "|" + Shell["kredyt"]->AsString();
    };
    Open(
        [&](TCard &card) {
            const QString key = Shell["GUID"]->AsString();
            EXPECT_NE(key, "");
            Enter(card, "Symbol", "HUTA");
            Enter(card, "nazwa", "Huta i Stal");
            Enter(card, "kredyt", "900");
            EXPECT_EQ(undo(card), "HUTA|Huta i Stal|");
            card.View()->GoTo("uwagi");
            EXPECT_EQ(undo(card), "HUTA||");
            EXPECT_TRUE(card.View()->ControlOf("nazwa")->hasFocus()) << "it shows what has changed";
            EXPECT_EQ(undo(card), "||");
            EXPECT_EQ(undo(card), "||");
            EXPECT_EQ(Shell.GetDataSet()->State(), dsInsert);
            EXPECT_EQ(Shell["GUID"]->AsString(), key);

            Enter(card, "nazwa", "Huta i Stal");
            card.View()->GoTo("Symbol");
            ++HandPresses; // then somebody adds an address
            contacts.Append();
            contacts["adres"]->SetValue("+48555");
            contacts.Post();
            EXPECT_EQ(undo(card), "|Huta i Stal|");
            EXPECT_TRUE(contacts.GetDataSet()->IsEmpty());

            contacts.Append();
            contacts.Post();
            ++HandPresses;
            Shell.GetDataSet()->SetFieldValues("nazwa", QVariantList{"Stalownia"});
            contacts.GetDataSet()->Edit();
            contacts["adres"]->SetValue("+48777"); // which follows from it
            contacts.Post();
            EXPECT_EQ(undo(card), "|Huta i Stal|") << "one press, one change";
            EXPECT_EQ(contacts["adres"]->AsString(), "");
            Answer("Czy chcesz", "Nie");
            card.close();
        },
        emNew);
}

TEST_F(TEData, WhatStandsInADetailOfANewRecordIsAChangeToo)
{
    TContactsEditor contacts(Shell);
    Open(
        [&](TCard &card) {
            EXPECT_FALSE(card.HasChanges());
            contacts.Append();
            contacts["adres"]->SetValue("+48555");
            EXPECT_TRUE(card.HasChanges());
            Answer("Czy chcesz zachować dokonane zmiany ?", "Nie");
            card.close();
        },
        emNew);
}

TEST_F(TEData, ANewRecordIsNotLeftForAnotherOneOfItsList)
{
    Shell.KeyMode = kmList;
    Shell.Reopen();
    TCard::Used = [this](TCard &card) {
        EXPECT_TRUE(card.View()->ControlOf("Symbol")->hasFocus());
        TTestUser::Type(card, "NOWY");
        TTestUser::Key(card, Qt::Key_Backtab, Qt::ShiftModifier);
        EXPECT_FALSE(card.View()->ControlOf("Symbol")->hasFocus());
        TTestUser::Type(card, "Stal");
        TTestUser::Key(card, Qt::Key_Up);
        EXPECT_EQ(Shell["Symbol"]->AsString(), "NOWY");
        Answer("Czy chcesz zachować dokonane zmiany ?", "Nie");
        TTestUser::Key(card, Qt::Key_Escape);
    };
    OpenEditWindow<TCardWithList>({}, emNew, &Shell);

    TCard::Used = [this](TCard &card) {
        card.View()->findChild<TFormView *>()->GoTo("uwagi");
        TTestUser::Type(card, "Dzwonić rano");
        Answer("Czy chcesz zachować dokonane zmiany ?", "Tak");
        TTestUser::Key(card, Qt::Key_Escape);
    };
    OpenEditWindow<TCardWithList>(Guid, emEdit, &Shell);
    EXPECT_EQ(Stored("uwagi"), "Dzwonić rano");
}

TEST_F(TEData, WhoChangesRowsOneByOneComesToTheNextHeSaw)
{
    Shell.KeyMode = kmList;
    Shell.Reopen();
    TClientDataSet &rows = *Shell.GetDataSet();
    rows.SetIndexFieldNames("nazwa");
    rows.First();
    const QString next = rows.ValueAt(1, rows["nazwa"]).toString();
    TCard::Used = [&](TCard &card) {
        Enter(card, "nazwa", "Żuraw"); // goes to the end of the list
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(Shell["nazwa"]->AsString(), next);
        Answer("Czy chcesz potwierdzić zmiany na serwerze ?", "Nie");
        TTestUser::Key(card, Qt::Key_Escape);
    };
    OpenEditWindow<TCardWithList>(rows["GUID"]->Value(), emEdit, &Shell);
}

/// The card's own rows come in another order, and without a filter.
TEST_F(TEData, ACardOfManyRowsGoesThroughThemAsTheListDoes)
{
    TContractors list;
    list.Reopen();
    TClientDataSet &seen = *list.GetDataSet();
    seen.SetIndexFieldNames("nazwa");
    seen.SetFilter("Symbol < 'M'");
    seen.SetFiltered(true);
    seen.First();
    const int count = seen.RecordCount();
    Shell.KeyMode = kmList;
    Shell.Reopen();
    Shell.GetDataSet()->SetIndexFieldNames("Symbol");
    Shell.LocateKey(list.KeyValue());
    TCard::Used = [&](TCard &card) {
        card.View()->GoTo("nazwa");
        for (int row = 0; row < count; ++row) {
            EXPECT_EQ(Shell.KeyValue(), seen.ValueAt(row, list["GUID"])) << row;
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        }
        EXPECT_EQ(Shell.KeyValue(), seen.ValueAt(count - 1, list["GUID"])) << "the others are none of his";
        card.close();
    };
    TCardWithList card;
    card.HasOwnRows = true;
    card.SetNavigateList(&list);
    card.OpenRecord(Shell);
}

TEST_F(TEData, StaysOpenWhenTheSaveIsRefused)
{
    Open([this](TCard &card) {
        Enter(card, "kredyt", "dużo");
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
        EXPECT_TRUE(card.isVisible());
        EXPECT_TRUE(TTestUser::Sees(card, "„dużo”") || TTestUser::Sees(card, "\"dużo\""));

        Enter(card, "kredyt", "5000");
        Colleague.Execute(TSqlText("UPDATE kontrah SET kredyt = 700 WHERE GUID = ?", Guid));
        Answer("Kredyt własny: było \"100,00\", jest \"700,00\"\n\nJeśli mimo to", "OK");
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
        WaitForErrors();
        EXPECT_TRUE(card.isVisible());
        EXPECT_EQ(Shell["kredyt"]->AsInteger(), 5000) << "what was typed stays";

        TTestUser::TurnTo(card);
        // He has read what the colleague wrote, takes the record as it is now, and means his own.
        TTestUser::Key(card, Qt::Key_F5);
        EXPECT_EQ(Shell["kredyt"]->OldValue().toDouble(), 700);
        EXPECT_EQ(Shell["kredyt"]->AsInteger(), 5000);
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Stored("kredyt").toDouble(), 5000);
}

TEST_F(TEData, WhoTakesEscapeBackReplacesHisSlip)
{
    Open([this](TCard &card) {
        card.View()->GoTo("kredyt");
        TTestUser::Type(card, "5000");
        Answer("Czy chcesz zachować dokonane zmiany ?", "Anuluj");
        TTestUser::Key(card, Qt::Key_Escape);
        TTestUser::TurnTo(card);
        TTestUser::Type(card, "500");
        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Stored("kredyt").toDouble(), 500);
}

TEST_F(TEData, GoesThroughTheListItWasOpenedFrom)
{
    TContractors list;
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(Guid));
    const auto name = [&](int step) {
        return list.GetDataSet()->ValueAt(list.GetDataSet()->RecNo() - 1 + step, list["nazwa"]);
    };
    const QString next = name(1).toString();
    TCard::Used = [&](TCard &card) {
        Enter(card, "nazwa", "Inna");
        Answer("Czy chcesz zachować dokonane zmiany ?", "Anuluj");
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(Shell.KeyValue(), Guid) << "he wants to go on here";
        TTestUser::TurnTo(card);
        Answer("Czy chcesz zachować dokonane zmiany ?", "Tak");
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(card.windowTitle(), next);
        TTestUser::TurnTo(card);
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        EXPECT_EQ(card.windowTitle(), "Inna");
        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
        EXPECT_NE(Shell.KeyValue(), Guid);
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        EXPECT_EQ(Shell.KeyValue(), Guid) << "back from a new one";
        card.close();
    };
    EXPECT_TRUE(OpenEditWindow<TCard>(Guid, emEdit, &Shell, &list));
    EXPECT_EQ(Stored("nazwa"), "Inna");
}

/// Also where it depends on the record whether it may be changed. What the next one doesn't take goes into no other
/// field.
TEST_F(TEData, TheNextRecordIsTypedInTheSameField)
{
    TContractors list;
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(Guid));
    const auto guid = [&](int step) {
        return list.GetDataSet()->ValueAt(list.GetDataSet()->RecNo() - 1 + step, list["GUID"]);
    };
    Connection.Execute({"UPDATE kontrah SET uwagi = 'stały' WHERE GUID = ?", guid(2)});
    const QVariant next = guid(1), last = guid(2);
    TCard::Used = [&](TCard &card) {
        card.View()->GoTo("Symbol");
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(card.focusWidget(), card.View()->ControlOf("Symbol"));
        TTestUser::Type(card, "NOWY-1");
        Answer("Czy chcesz zachować dokonane zmiany ?", "Tak");
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        TTestUser::TurnTo(card);
        EXPECT_EQ(Shell.KeyValue(), last);
        TTestUser::Type(card, "NOWY-2");
        EXPECT_FALSE(card.HasChanges());
        card.close();
    };
    OpenEditWindow<TCard>(Guid, emEdit, &Shell, &list);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", next}), "NOWY-1");
}

/// Groups stand in the order of their values, and the rows in each in the list's.
TEST_F(TEData, GoesThroughTheGroupsThatPeopleSee)
{
    Connection.Execute({"UPDATE kontrah SET kredyt = IF(GUID = ?, 1, 2 + idn % 2)", Guid});
    TContractors list;
    list.Reopen();
    TDataSource rows;
    rows.SetDataSet(list.GetDataSet());
    TDBGridMT grid;
    grid.SetDataSource(&rows);
    grid.Model()->SetGroups({"kredyt"});
    grid.show();
    ASSERT_TRUE(list.LocateKey(Guid));
    const int count = list.GetDataSet()->RecordCount();
    TCard::Used = [&](TCard &card) {
        EXPECT_TRUE(TTestUser::Sees(card, QString("Pozycja 1 z %1").arg(count)));
        int before = 1;
        for (int line = 2; line <= count; ++line) {
            TTestUser::TurnTo(card);
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
            EXPECT_TRUE(TTestUser::Sees(card, QString("Pozycja %1 z %2").arg(line).arg(count)));
            const int credit = list["kredyt"]->AsInteger();
            EXPECT_LE(std::exchange(before, credit), credit);
        }
        EXPECT_EQ(before, 3);
        card.close();
    };
    OpenEditWindow<TCard>(Guid, emEdit, &Shell, &list);
}

TEST_F(TEData, LosesNothingAtTheEndOfTheSession)
{
    Open([this](TCard &lower) {
        Enter(lower, "nazwa", "Dolna");
        TContractorEditor other;
        TCard::Used = [this](TCard &upper) {
            Enter(upper, "nazwa", "Górna");
            Answer("Czy chcesz zachować dokonane zmiany ?", "Nie");
            Answer("Czy chcesz zachować dokonane zmiany ?", "Anuluj");
            EXPECT_FALSE(::TEData::CloseAllModal()) << "somebody still wants to work";
            EXPECT_FALSE(upper.isVisible());
        };
        OpenEditWindow<TCard>(Guid, emEdit, &other);
        EXPECT_TRUE(lower.isVisible());
        Answer("Czy chcesz zachować dokonane zmiany ?", "Tak");
        EXPECT_TRUE(::TEData::CloseAllModal());
    });
    EXPECT_EQ(Stored("nazwa"), "Dolna");
}

} // namespace
