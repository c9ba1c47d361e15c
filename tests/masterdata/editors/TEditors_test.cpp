#include <QRadioButton>

#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TFDBChild.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/persons/C_EHR.h"
#include "masterdata/persons/C_HR.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TypedRow.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"

namespace {

/// Persons, contractors and goods from their lists, by keyboard alone.
class TEditors : public testing::Test
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    /// Adds, changes and deletes a record: its fields are entered one after another.
    void GoRound(int place, const QList<std::pair<QString, QString>> &fields, const QString &shown)
    {
        TTestMain main(AppCenter->Find(place)->NewWindow());
        TDataSet &rows = *TPlaces::Shell(place).GetDataSet();
        const int before = rows.RecordCount();
        TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
            EXPECT_EQ(QStringList(), DoubleKeys(card));
            for (const auto &[field, text] : fields)
                TTestCard::Enter(card, field, text);
            TTestCard::Save(card);
        });
        EXPECT_EQ(rows.RecordCount(), before + 1);
        EXPECT_TRUE(rows[shown]->AsString().startsWith(fields.first().second)) << "the list stands on the new record";

        TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
            TTestCard::Enter(card, fields.first().first, "ZZ zmiana");
            TTestCard::Save(card);
        });
        EXPECT_TRUE(rows[shown]->AsString().startsWith("ZZ zmiana"));
        const QVariant key = rows["GUID"]->Value();

        User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
        TTestUser::TurnTo(main);
        TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
        EXPECT_EQ(rows.RecordCount(), before);
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(czynnosc ORDER BY idn) FROM log WHERE guidlink = ? "
                                           "AND czynnosc IN (2, 4)",
                                           key}),
                  "2,4")
            << "made and deleted";
    }

    /// Every page at the usual size of type and at the double, with TEST_PICTURES set.
    void Draw(int place, const QVariant &key)
    {
        const QFont usual = QApplication::font();
        for (const int scale : {1, 2}) {
            QFont font = usual;
            font.setPointSizeF(usual.pointSizeF() * scale);
            QApplication::setFont(font);
            QTimer::singleShot(50, [&] {
                auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget());
                card->resize(1400, 900);
                auto *const pages = card->findChild<QTabWidget *>();
                for (int page = 0; page < pages->count(); ++page) {
                    pages->setCurrentIndex(page);
                    QCoreApplication::processEvents();
                    const QString name = QString("%1-%2x%3.png").arg(card->GetStoredId()).arg(page + 1).arg(scale);
                    card->grab().save(qEnvironmentVariable("TEST_PICTURES") + "/" + name);
                }
                card->close();
            });
            TPlaces::Place(place)->ModifyItem(key, omEdit);
        }
        QApplication::setFont(usual);
    }

    TTestLogin Login;
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

TEST_F(TEditors, FromATableOfACardOneGoesToTheNextRecord)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    list.First();
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
        TDBGridMT *contacts = nullptr;
        for (TDBGridMT *const table : card.findChildren<TDBGridMT *>())
            if (table->isVisible())
                contacts = table;
        ASSERT_TRUE(contacts);
        contacts->setFocus();
        contacts->FocusFieldColumn("adres");
        TTestUser::Type(card, "600100300");
        TTestUser::Key(card, Qt::Key_Return);
        EXPECT_NE(contacts->GetCurrentFieldName(), "adres");
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(contacts->GetCurrentFieldName(), "adres") << "where his number comes";
        EXPECT_FALSE(IsNewAndEmpty(contacts->DataSet()));
        const auto add = [&](const QString &number) {
            TTestUser::Key(card, Qt::Key_Insert);
            TTestUser::Type(card, "Tel");
            TTestUser::Key(card, Qt::Key_Tab);
            TTestUser::Type(card, number);
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        };
        add("600100400");
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_FALSE(IsNewAndEmpty(contacts->DataSet())) << "who goes back adds nothing there";
        add("600100500");
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_TRUE(IsNewAndEmpty(contacts->DataSet())) << "what he types next replaces no other number";
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        EXPECT_EQ((*contacts->DataSet())["adres"]->AsString().right(9), "600100500") << "which he may want to mend";
        EXPECT_EQ(contacts->GetCurrentFieldName(), "adres");
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_TRUE(IsNewAndEmpty(contacts->DataSet())) << "and then goes on";
        add("600100600");
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        EXPECT_TRUE(IsNewAndEmpty(contacts->DataSet())) << "what he adds upwards replaces no other number, either";
        EXPECT_EQ(list.GetDataSet()->RecNo(), 2);
        EXPECT_EQ(card.Shell()->KeyValue(), list.KeyValue());
        card.close();
    });
}

TEST_F(TEditors, WhoFillsInSeveralRecordsBeginsEachInTheSameField)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    list.GetDataSet()->SetIndexFieldNames("kredyt");
    for (const Qt::Key way : {Qt::Key_Down, Qt::Key_Up}) {
        way == Qt::Key_Down ? list.First() : list.Last();
        TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
            TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
            QWidget *const credit = card.findChild<TFormView *>()->ControlOf("kredyt");
            credit->setFocus();
            SelectText(credit);
            for (const int limit : {20000, 30000, 40000}) {
                TTestUser::Type(card, QString::number(limit));
                TTestUser::Key(card, Qt::Key_Return); // leads to the next field
                EXPECT_FALSE(credit->isAncestorOf(card.focusWidget()));
                TTestUser::Type(card, "21");
                TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
                EXPECT_EQ(card.Shell()->FieldByName("kredyt")->AsInteger(), limit);
                TTestUser::Key(card, way, Qt::ControlModifier);
            }
            QTest::mouseClick(card.findChild<TFormView *>()->ControlOf("limit_min_przelew"), Qt::LeftButton);
            for (const int least : {10, 20}) { // and then another one
                TTestUser::Type(card, QString::number(least));
                TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
                EXPECT_EQ(card.Shell()->FieldByName("limit_min_przelew")->AsInteger(), least);
                TTestUser::Key(card, way == Qt::Key_Up ? Qt::Key_Down : Qt::Key_Up, Qt::ControlModifier);
            }
            card.close();
        });
    }
}

TEST_F(TEditors, WhoMendsARecordComesBackToHisSeries)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TPlaces::Shell(siKontrahent).GetDataSet()->SetRecNo(2);
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
        QWidget *const credit = card.findChild<TFormView *>()->ControlOf("kredyt");
        credit->setFocus();
        SelectText(credit);
        const auto typeAndGo = [&](const char *value, Qt::Key way) {
            TTestUser::Type(card, value);
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            TTestUser::Key(card, way, Qt::ControlModifier);
        };
        for (const char *const limit : {"20001", "30001"}) {
            TTestUser::Type(card, limit);
            TTestUser::Key(card, Qt::Key_Return);
            typeAndGo("21", Qt::Key_Down);
        }
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        typeAndGo("22", Qt::Key_Down);
        EXPECT_TRUE(credit->isAncestorOf(card.focusWidget()));
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        EXPECT_FALSE(credit->isAncestorOf(card.focusWidget()));
        typeAndGo("23", Qt::Key_Up);
        EXPECT_TRUE(credit->isAncestorOf(card.focusWidget())) << "also beyond the first one";
        card.close();
    });
}

TEST_F(TEditors, WhoTypesOnTwoPagesOfEachRecordBeginsWithTheFirstOne)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TPlaces::Shell(siKontrahent).First();
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        QWidget *const credit = card.findChild<TFormView *>()->ControlOf("kredyt");
        const auto goOn = [&] {
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        };
        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
        auto *const contacts = qobject_cast<TDBGridMT *>(card.focusWidget());
        ASSERT_TRUE(contacts);
        TTestUser::Key(card, Qt::Key_Insert);
        for (const char *const number : {"600100300", "600100400"}) {
            EXPECT_TRUE(contacts->hasFocus() && IsNewAndEmpty(contacts->DataSet())) << number;
            TTestUser::Type(card, "Tel");
            TTestUser::Key(card, Qt::Key_Tab);
            TTestUser::Type(card, number);
            TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
            credit->setFocus();
            SelectText(credit);
            TTestUser::Type(card, "20001");
            goOn();
        }
        TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
        goOn();
        EXPECT_TRUE(credit->isVisible()) << "who types nothing reads this page of each";
        card.close();
    });
}

TEST_F(TEditors, RowsOfTheNextRecordAreNotAddedToTheLastOne)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TPlaces::Shell(siKontrahent).Last();
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
        const auto *const contacts = qobject_cast<TDBGridMT *>(card.focusWidget());
        ASSERT_TRUE(contacts);
        TTestUser::Key(card, Qt::Key_Insert);
        ASSERT_TRUE(IsNewAndEmpty(contacts->DataSet()));
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        TTestUser::Type(card, "Tel");
        EXPECT_TRUE(IsNewAndEmpty(contacts->DataSet()) && contacts->hasFocus());
        card.close();
    });
}

TEST_F(TEditors, WhoHasAlsoTickedSomethingGoesOnWhereHeTyped)
{
    TTestMain main(AppCenter->Find(siHR)->NewWindow());
    TPlaces::Shell(siHR).First();
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        auto &view = *card.findChild<TFormView *>();
        view.GoTo("plec");
        for (QRadioButton *const sex : view.ControlOf("plec")->findChildren<QRadioButton *>())
            if (!sex->isChecked()) {
                sex->setFocus();
                sex->click();
            }
        view.GoTo("stanowisko");
        TTestUser::Type(card, "brygadzista");
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_TRUE(view.ControlOf("stanowisko")->isAncestorOf(card.focusWidget()));
        card.close();
    });
}

/// In the card of the first person
static void InMeasures(const std::function<void(TEData &card, TDBGridMT *measures)> &work)
{
    TTestMain main(AppCenter->Find(siHR)->NewWindow());
    TPlaces::Shell(siHR).First();
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TDBGridMT *measures = nullptr;
        for (TDBGridMT *const table : card.findChildren<TDBGridMT *>())
            if (table->DataSet() && table->DataSet()->FindField("labelka"))
                measures = table;
        ASSERT_TRUE(measures);
        card.findChild<TFormView *>()->setProperty(Signs::PageIsKept, false); // he has looked
        work(card, measures);
        card.close();
    });
}

TEST_F(TEditors, WhoFillsInOneLineOfATableInSeveralRecordsStaysInIt)
{
    InMeasures([&](TEData &card, TDBGridMT *measures) {
        auto &view = *card.findChild<TFormView *>();
        view.GoTo(measures);
        const auto line = [&] { return (*measures->DataSet())["labelka"]->AsString().toStdString(); };
        const auto fillIn = [&](const char *size, Qt::Key way) {
            measures->DataSet()->Locate("labelka", size);
            QTest::mouseClick(measures->viewport(), Qt::LeftButton, {},
                              measures->visualRect(measures->currentIndex()).center());
            for (const QString value : {"90", "87"}) {
                TTestUser::Type(card, value);
                TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
                TTestUser::Key(card, way, Qt::ControlModifier);
                EXPECT_EQ(line(), size);
                EXPECT_EQ(measures->GetCurrentFieldName(), "Opis");
            }
        };
        fillIn("Obwód pasa", Qt::Key_Down);
        fillIn("Obwód bioder", Qt::Key_Up); // back, for the next line
        view.GoTo("info1");
        for (const QString value : {"116", "117"}) {
            TTestUser::Type(card, value);
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
            EXPECT_TRUE(view.ControlOf("info1")->isAncestorOf(card.focusWidget()));
        }
    });
}

TEST_F(TEditors, WhoClicksForANewRowBeginsTheNextRecordWithOne)
{
    SqlWork->ExecSQL("INSERT INTO plan_urlopow (GUID_Pracownika, UrlopOd, UrlopDo) "
                     "SELECT GUID, '2027-03-01', '2027-03-05' FROM osoby");
    InMeasures([&](TEData &card, TDBGridMT *) {
        const auto goOn = [&] {
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        };
        TTestCard::Enter(card, "info1", "0055");
        goOn();
        TDBGridMT *leaves = nullptr;
        for (TDBGridMT *const table : card.findChildren<TDBGridMT *>())
            if (table->DataSet() && table->DataSet()->FindField("UrlopOd"))
                leaves = table;
        ASSERT_TRUE(leaves);
        QTest::mouseClick(leaves->findChild<TNewItemEdge *>(), Qt::LeftButton);
        TTestUser::Type(card, "05.04.2027");
        TTestUser::Key(card, Qt::Key_Return);
        TTestUser::Type(card, "16.04.2027");
        goOn();
        EXPECT_TRUE(leaves->isAncestorOf(card.focusWidget()) || leaves->hasFocus());
        EXPECT_TRUE(IsNewAndEmpty(leaves->DataSet()));
        TTestUser::Key(card, Qt::Key_Up);
        leaves->FocusFieldColumn("UrlopDo");
        TTestUser::Type(card, "08.03.2027"); // who only mends one goes on adding, too
        User.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_TRUE(IsNewAndEmpty(leaves->DataSet()));
    });
}

TEST_F(TEditors, WhoMendsTheSecondLineOfATableBeginsTheNextRecordInTheFirst)
{
    InMeasures([&](TEData &card, TDBGridMT *measures) {
        card.findChild<TFormView *>()->GoTo(measures);
        QTest::mouseClick(measures->viewport(), Qt::LeftButton, {},
                          measures->visualRect(measures->currentIndex()).center());
        const auto goOn = [&](Qt::Key way) {
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            TTestUser::Key(card, way, Qt::ControlModifier);
        };
        TTestUser::Type(card, "172");
        TTestUser::Key(card, Qt::Key_Down);
        TTestUser::Type(card, "92");
        goOn(Qt::Key_Down);
        goOn(Qt::Key_Up);
        EXPECT_EQ(measures->DataSet()->RecNo(), 2);
        TTestUser::Type(card, "93");
        goOn(Qt::Key_Down);
        EXPECT_EQ(measures->DataSet()->RecNo(), 1);
    });
}

TEST_F(TEditors, WhoBeginsARecordWithAFieldComesToItsTableFromAbove)
{
    InMeasures([&](TEData &card, TDBGridMT *measures) {
        auto &view = *card.findChild<TFormView *>();
        for (const QString value : {"116", "117"}) {
            view.GoTo("info1");
            TTestUser::Type(card, value);
            view.GoTo(measures);
            EXPECT_EQ(measures->DataSet()->RecNo(), 1);
            for (const char *const size : {"172", "92"}) {
                TTestUser::Type(card, size);
                TTestUser::Key(card, Qt::Key_Return);
            }
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
            EXPECT_TRUE(view.ControlOf("info1")->isAncestorOf(card.focusWidget()));
        }
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        EXPECT_TRUE(measures->hasFocus()) << "and back to where he was";
        EXPECT_EQ(measures->DataSet()->RecNo(), 3);
    });
}

TEST_F(TEditors, BeforeTheFirstRecordNoOtherRowIsTyped)
{
    InMeasures([&](TEData &card, TDBGridMT *measures) {
        card.findChild<TFormView *>()->GoTo(measures);
        measures->DataSet()->Next();
        TTestUser::Type(card, "90");
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
        TTestUser::Type(card, "80");
        EXPECT_EQ(measures->DataSet()->RecNo(), 2);
        EXPECT_FALSE(card.HasChanges());
    });
}

TEST_F(TEditors, ARefusedValueIsMendedByNoneOfTheNextRecords)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TPlaces::Shell(siKontrahent).First();
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
        const TField &credit = *card.Shell()->FieldByName("kredyt");
        const QVariant key = card.Shell()->KeyValue(), before = credit.Value();
        TTestCard::Enter(card, "kredyt", "1o000");
        for (const char *const next : {"20000", "30000"}) {
            User.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            TTestUser::TurnTo(card);
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
            TTestUser::Type(card, next);
        }
        EXPECT_EQ(card.Shell()->KeyValue(), key);
        EXPECT_EQ(credit.Value(), before);
        TTestUser::Key(card, Qt::Key_Escape);
        TTestUser::Type(card, "10000");
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        EXPECT_EQ(credit.AsInteger(), 10000);
        card.close();
    });
}

/// In the list of contractors; who is none any more leaves it.
static TClientDataSetBrowseShell &ShowSuppliers()
{
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    list.GetFilters()->Filters.FindByField("dostawca")->Active = true;
    list.Reopen();
    list.First();
    return list;
}

TEST_F(TEditors, BehindARecordThatHasLeftTheListComesTheNextOne)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = ShowSuppliers();
    const QVariantList keys = list.KeysAt({0, 1, 2});
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        for (int i = 0; i < 2; ++i) {
            card.Shell()->GetDataSet()->Edit();
            card.Shell()->FieldByName("dostawca")->SetValue(0);
            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
            EXPECT_FALSE(list.LocateKey(keys[i]));
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
            EXPECT_EQ(card.Shell()->KeyValue(), keys[i + 1]);
        }
        for (const int back : {1, 0}) {
            TTestUser::Key(card, Qt::Key_Up, Qt::ControlModifier);
            EXPECT_EQ(card.Shell()->KeyValue(), keys[back]) << "whoever sees his slip goes back";
        }
        card.close();
    });
}

TEST_F(TEditors, BehindARecordThatHasLeftTheListOneDownStaysAndTheNextLeadsOn)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = ShowSuppliers();
    const QVariantList keys = list.KeysAt({1, 2});
    TTestUser::TurnTo(main);
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        card.Shell()->GetDataSet()->Edit();
        card.Shell()->FieldByName("dostawca")->SetValue(0);
        TTestCard::Save(card);
    });
    for (const QVariant &key : keys) {
        TTestUser::TurnTo(main);
        TTestUser::Key(main, Qt::Key_Down);
        EXPECT_EQ(list.KeyValue(), key);
    }
}

TEST_F(TEditors, WhoGoesOnInAListFindsTheNextRecordWhereItWas)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    list.GetDataSet()->SetIndexFieldNames("Symbol");
    list.First();
    for (const QVariant &key : list.KeysAt({0, 1, 2})) {
        EXPECT_EQ(list.KeyValue(), key);
        TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
            TTestCard::Enter(card, "Symbol", "ŻUR-" + card.Shell()->FieldByName("Symbol")->AsString());
            TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
        });
        TTestUser::Key(main, Qt::Key_Down);
    }
}

TEST_F(TEditors, BehindARowThatACommandHasMovedOrTakenAwayComesItsNeighbour)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    list.GetDataSet()->SetIndexFieldNames("kredyt");
    list.First();
    int turn = 0;
    for (const QVariant &key : list.KeysAt({0, 1, 2, 3, 4})) {
        EXPECT_EQ(list.KeyValue(), key);
        User.Expect([&, moves = turn++ % 2 == 0](QDialog &command) {
            SqlWork->ExecSQL({moves ? "UPDATE kontrah SET kredyt = 9999999 WHERE GUID = ?"
                                    : "UPDATE kontrah SET deleted = 1 WHERE GUID = ?",
                              key});
            list.RefreshRowsByKeys({key});
            command.reject();
        });
        TTestUser::TurnTo(main);
        TFormDialog("Limit").exec();
        TTestUser::TurnTo(main);
        User.Expect([](QDialog &reminder) { reminder.reject(); });
        TFormDialog("Przypomnienie").exec(); // comes by itself
        TTestUser::TurnTo(main);
        TTestUser::Key(main, Qt::Key_Down);
    }
}

/// Terms of delivery are put off by some days each.
TEST_F(TEditors, RowsThatACommandHasMovedAreNotMetOnceMoreFartherDown)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    list.GetDataSet()->SetIndexFieldNames("Symbol");
    list.First();
    const QVariantList keys = list.KeysAt({0, 1, 2, 3, 4, 5, 6, 7, 8});
    for (int row = 0; row < 6; ++row) {
        EXPECT_EQ(list.KeyValue(), keys[row]);
        User.Expect([&](QDialog &command) {
            SqlWork->ExecSQL({"UPDATE kontrah k JOIN kontrah b ON b.GUID = ? SET k.Symbol = CONCAT(b.Symbol, ?) "
                              "WHERE k.GUID = ?",
                              keys[row + 2], row, keys[row]});
            row < 3 ? list.RefreshRowsByKeys({keys[row]}) : list.ReopenKeepPosition(); // as balances need
            command.reject();
        });
        TTestUser::TurnTo(main);
        TFormDialog("Symbol").exec();
        TTestUser::TurnTo(main);
        EXPECT_EQ(list.KeysAt({0, 1, 2, 3, 4, 5, 6, 7, 8}), keys) << "as he sees them";
        TTestUser::Key(main, Qt::Key_Down);
    }
}

TEST_F(TEditors, FromANewRecordOneArrowLeadsToItsNeighbour)
{
    TTestMain main(AppCenter->Find(siReceptury)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siReceptury);
    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        TTestUser::Type(card, "Daszek 2");
        TTestCard::Save(card);
    });
    const QVariant made = list.KeyValue();
    EXPECT_EQ(list["nazwa"]->AsString(), "Daszek 2");
    TTestUser::TurnTo(main);
    TTestUser::Key(main, list.GetDataSet()->RecNo() > 1 ? Qt::Key_Up : Qt::Key_Down);
    EXPECT_NE(list.KeyValue(), made);
}

TEST_F(TEditors, ANewRecordHasItsNeighboursOnceItIsSaved)
{
    TTestMain main(AppCenter->Find(siReceptury)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        TTestUser::Type(card, "Daszek");
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        const QVariant made = card.Shell()->KeyValue();
        for (const Qt::Key key : {Qt::Key_Up, Qt::Key_Down})
            TTestUser::Key(card, key, Qt::ControlModifier);
        EXPECT_EQ(card.Shell()->KeyValue(), made);
        card.close();
    });
}

TEST_F(TEditors, Persons)
{
    User.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_Return);
        TTestUser::Type(wizard, "Czapla");
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    GoRound(siHR, {{"Nazwisko", "Żuraw"}, {"Imie1", "Helena"}}, "NazwiskoImie");
}

TEST_F(TEditors, Contractors)
{
    GoRound(siKontrahent, {{"nazwa", "Żuraw i Synowie"}, {"Symbol", "ŻURAW"}, {"NazwaMiasta", "Wrocław"}}, "nazwa");
}

TEST_F(TEditors, Goods)
{
    User.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_Down); // the classic way
        TTestUser::Press(wizard, "Zakończ");
    });
    GoRound(siTowary, {{"Nazwa", "Zawiesie linowe"}, {"Symbol", "ZAW.1"}, {"jednostka", "szt"}}, "Nazwa");
}

TEST_F(TEditors, ACardOfAFewFieldsIsADialogThatEnterFinishes)
{
    TTestCard::With([] { TPlaces::Place(siGminy)->ModifyItem({}, omNew); },
                    [](TEData &card) {
                        EXPECT_FALSE(card.menuWidget()->isVisible());
                        EXPECT_FALSE(TTestUser::Sees(card, "Niezapisane zmiany"));
                        TTestUser::Type(card, "Kowal");
                        for (int field = 0; field < 12 && card.isVisible(); ++field)
                            TTestUser::Key(card, Qt::Key_Return);
                    });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM gminy WHERE Gmina = 'Kowal'"), 1);
}

TEST_F(TEditors, ContactsEnteredInACardStandBelowItsList)
{
    TTestMain main(AppCenter->Find(siHR)->NewWindow());
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        TShellEPimExt &contacts = static_cast<TShellEHR *>(card.Shell())->Kontakty;
        contacts.Append();
        contacts["adres"]->SetValue("600 100 200");
        TTestCard::Save(card);
    });
    TShellDetalPim &below = TPlaces::Shell<TShellHR>(siHR).Kontakty;
    ASSERT_TRUE(QTest::qWaitFor([&] { return below.IsActive(); })); // it follows the list a moment later
    QStringList telephones;
    for (below.First(); !below.Eof(); below.Next())
        telephones += below.Addresses("A_Tel");
    EXPECT_TRUE(telephones.contains("+48 60 010 02 00")) << qPrintable(telephones.join('|'));
}

TEST_F(TEditors, AContactIsTickedInTheCardButTabPassesTheTicks)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        for (const char *const field : {"nazwa", "Symbol"})
            TTestCard::Enter(card, field, "KONTAKTOWY");
        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
        for (const char *const text : {"Telefon", "618001002", "biuro", "Faks", "618001003"}) {
            TTestUser::Type(card, text);
            TTestUser::Key(card, Qt::Key_Tab);
        }
        TTestUser::Type(card, "sklep");
        for (const Qt::Key key : {Qt::Key_Right, Qt::Key_Space})
            TTestUser::Key(card, key);
        TTestCard::Save(card);
    });
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT GROUP_CONCAT(opis, nieaktywny ORDER BY opis) FROM kontakty WHERE kontrGUID "
                                "= (SELECT GUID FROM kontrah WHERE Symbol = 'KONTAKTOWY')"),
        "biuro0,sklep1");
}

TEST_F(TEditors, WhoMendsAContactAboveGoesOnInTheNewOneWhateverItBeginsWith)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    for (const char *const kind : {"Telefon", "Faks"}) { // the first one stands there already
        SCOPED_TRACE(kind);
        const QString symbol = QString("DWA") + kind;
        TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
            const auto type = [&](const QStringList &texts) {
                for (const QString &text : texts) {
                    TTestUser::Type(card, text);
                    TTestUser::Key(card, Qt::Key_Return);
                }
            };
            for (const char *const field : {"nazwa", "Symbol"})
                TTestCard::Enter(card, field, symbol);
            TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
            TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
            type({"Telefon", "614130121", "biuro", kind});
            TTestUser::Key(card, Qt::Key_Up);
            type({"614130122", "614130125", "sklep"});
            TTestCard::Save(card);
        });
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(adres, opis ORDER BY adres) FROM kontakty WHERE "
                                           "kontrGUID = (SELECT GUID FROM kontrah WHERE Symbol = ?)",
                                           symbol}),
                  "+48614130122biuro,+48614130125sklep");
    }
}

/// Does something in the list that opens next to choose from.
void InChooser(const std::function<void(TFDBChild &list)> &work)
{
    auto *const timer = new QTimer(qApp);
    timer->callOnTimeout([timer, work] {
        if (auto *const list = qobject_cast<TFDBChild *>(QApplication::activeModalWidget())) {
            timer->stop();
            timer->deleteLater();
            TTestUser::TurnTo(*list);
            work(*list);
        }
    });
    timer->start(20);
}

TEST_F(TEditors, APayerIsEnteredWhileHisCustomerIs)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    const auto enter = [](TEData &card, const char *name, const char *town) {
        for (const char *const field : {"nazwa", "Symbol"})
            TTestCard::Enter(card, field, name);
        TTestCard::Enter(card, "NazwaMiasta", town);
        TTestCard::Enter(card, "ulica", name);
    };
    TTestCard::With(main, Qt::Key_N, [&](TEData &customer) {
        enter(customer, "KLIENT", "Wrocław");
        InChooser([&](TFDBChild &list) {
            TTestCard::With(list, Qt::Key_N, [&](TEData &payer) {
                enter(payer, "PLATNIK", "Poznań");
                TTestCard::Save(payer);
            });
            TTestUser::TakePicture(list);
            TTestUser::Press(list, "Wybierz");
        });
        TTestUser::Press(*customer.findChild<TFormView *>()->ControlOf("platnikGUID")->parentWidget(), "…");
        TTestUser::TurnTo(customer);
        TTestCard::Save(customer);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT P.nazwa FROM kontrah K JOIN kontrah P ON P.GUID = K.platnikGUID "
                                      "WHERE K.nazwa = 'KLIENT'"),
              "PLATNIK");
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);
    EXPECT_EQ(list["nazwa"]->AsString(), "KLIENT");
    EXPECT_TRUE(list.Locate("nazwa", "PLATNIK"));
}

TEST_F(TEditors, AChooserKnowsNothingOfTheMainList)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &all = TPlaces::Shell(siKontrahent);
    const int count = all.GetDataSet()->RecordCount();
    ASSERT_TRUE(all.Locate("Symbol", "HALMET"));
    QVariant key = all.KeyValue();
    all.CheckAll();
    main.findChild<TFDBChild *>()->ShowDeleted(true);
    InChooser([&](TFDBChild &list) {
        EXPECT_EQ(list.Shell()->GetDataSet()->RecordCount(), count);
        EXPECT_TRUE(list.Shell()->CheckedRows().isEmpty());
        EXPECT_FALSE(list.CanShowDeleted());
        TTestUser::Press(list, "Wybierz");
    });
    EXPECT_TRUE(TPlaces::Place(siKontrahent)->Choose(key));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", key}), "HALMET");
}

TEST_F(TEditors, ACancelledCardIsNotInTheLog)
{
    const int before = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM log");
    TTestCard::With([] { TPlaces::Place(siKontrahent)->ModifyItem({}, omNew); }, [](TEData &card) { card.close(); });
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM log"), before);
}

TEST_F(TEditors, Pictures)
{
    if (qEnvironmentVariableIsEmpty("TEST_PICTURES"))
        return;
    Draw(siKontrahent, SqlWork->GetValue("SELECT GUID FROM kontrah WHERE dostawca = 1 ORDER BY idn LIMIT 1"));
    Draw(siTowary, SqlWork->GetValue("SELECT GUID FROM TowrNg WHERE usluga = 0 ORDER BY idn LIMIT 1"));
    Draw(siHR, SqlWork->GetValue("SELECT GUID FROM osoby WHERE rodzaj = 1 ORDER BY idn LIMIT 1"));
}

} // namespace
