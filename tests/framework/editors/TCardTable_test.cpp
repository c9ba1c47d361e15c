#include "framework/editors/TCardTable.h"

#include <QPlainTextEdit>

#include "framework/data/TestShells.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "platform/data/EachRow.h"
#include "platform/forms/FormOver.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"

namespace {

/// A contractor with his telephones below his name.
class TCardWithTable : public TEData
{
public:
    explicit TCardWithTable(TClientDataSetBrowseShell &contacts) : TEData("ECardWithTable"), FContacts(contacts) {}
    using TEData::AcceptDrops;
    using TEData::View;
    bool HasRegister = false; // that numbers are chosen from

protected:
    void Describe(TEditorPages &pages) override
    {
        TFormElement number = Field("adres", "Numer");
        if (HasRegister)
            number.Choose([] {});
        pages.Page("Dane", Field("nazwa", "Nazwa").Wide().Required(),
                   Grid(FContacts.DS(), {number, Field("opis", "Opis")}), Field("uwagi", "Uwagi").Lines(2),
                   Over(FContacts.DS(), Field("opis", "Opis numeru")));
    }

private:
    TClientDataSetBrowseShell &FContacts;
};

class TCardTableTest : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Contacts.Permissions |= spDelete;
    }

    /// A new contractor; the keyboard is in his table.
    void Open(const std::function<void()> &work)
    {
        TTestCard::With([this] { Card.OpenRecord({}, emNew, &Contractor); },
                        [&](TEData &) {
                            Write({"Zakład Kotlarski"});
                            work();
                        });
    }
    /// With Enter behind each.
    void Write(const QStringList &texts)
    {
        for (const QString &text : texts) {
            TTestUser::Type(Card, text);
            Key(Qt::Key_Return);
        }
    }
    void Key(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) { TTestUser::Key(Card, key, modifiers); }
    void Answer(const QString &text, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text));
            TTestUser::Press(dialog, button);
        });
    }
    QString Stored()
    {
        return SqlWork->GetStringValue(
            TSqlText("SELECT GROUP_CONCAT(adres, ':', opis ORDER BY adres) FROM kontakty WHERE kontrGUID = ?",
                     Contractor.KeyValue()));
    }

    TDefaultDBScreenApplication Screen;
    TTestUser Person;
    TContractorEditor Contractor;
    TContactsEditor Contacts{Contractor};
    TCardWithTable Card{Contacts};
};

TEST_F(TCardTableTest, EnterLeadsThroughRowsAndOutBehindAnEmptyOne)
{
    Open([this] {
        EXPECT_EQ(DoubleKeys(Card), QStringList());
        Write({"111", "biuro", "222", "magazyn"});
        EXPECT_TRUE(TTestUser::Sees(Card, "nie są jeszcze zapisane"));
        Write({"", ""});
        EXPECT_EQ(Card.focusWidget()->objectName(), "uwagi");
        Key(Qt::Key_F9, Qt::ControlModifier);
        EXPECT_FALSE(TTestUser::Sees(Card, "nie są jeszcze zapisane"));
        Key(Qt::Key_Escape);
    });
    EXPECT_EQ(Stored(), "111:biuro,222:magazyn");
}

/// Cards listen to their rows, and are half gone when their tables go.
TEST_F(TCardTableTest, RowsThatWereSortedAreBackInTheirOrderBeforeTheCardGoes)
{
    auto card = std::make_unique<TCardWithTable>(Contacts);
    TTestCard::With([&] { card->OpenRecord({}, emNew, &Contractor); },
                    [&](TEData &opened) {
                        for (const char *const text : {"Zakład Kotlarski", "222", "biuro", "111", "magazyn"}) {
                            TTestUser::Type(opened, text);
                            TTestUser::Key(opened, Qt::Key_Return);
                        }
                        SortDataSetByField(Contacts.GetDataSet(), "adres", true);
                        TTestCard::Save(opened);
                    });
    int changes = 0;
    const QObject listener;
    QObject::connect(Contacts.DS(), &TDataSource::DataChange, &listener, [&] { ++changes; });
    card.reset();
    EXPECT_EQ(changes, 0);
}

TEST_F(TCardTableTest, ArrowsLeadOnFromTheCellThatEnterLedTo)
{
    Open([this] {
        Write({"111"});
        Key(Qt::Key_Left);
        TTestUser::Type(Card, "222");
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "222:");
}

TEST_F(TCardTableTest, ASaveTakesTheCellBeingTypedAndNoEmptyRow)
{
    Open([this] {
        Write({"111"});
        TTestUser::Type(Card, "biuro");
        Key(Qt::Key_Up, Qt::ControlModifier);
        TTestUser::Type(Card, "magazyn"); // there is no row for it
        Key(Qt::Key_F9, Qt::ControlModifier);
        EXPECT_EQ(Stored(), "111:biuro");
        Key(Qt::Key_N, Qt::ControlModifier);
        Write({"222"});
        TTestUser::Type(Card, "sklep");
        Key(Qt::Key_Insert);
        Write({"333"});
        TTestUser::Type(Card, "dom");
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "111:biuro,222:sklep,333:dom");
}

TEST_F(TCardTableTest, ARowThatIsBeingTypedIsDeletedWithItsOpenCell)
{
    Open([this] {
        Write({"111", "biuro", "222"});
        TTestUser::Type(Card, "sk");
        Key(Qt::Key_Delete, Qt::ControlModifier);
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "111:biuro");
}

TEST_F(TCardTableTest, WhoDeletesOtherRowsGoesOnInHisOwn)
{
    Open([this] {
        Write({"111", "a", "222", "b", "333", "c"});
        Key(Qt::Key_S, Qt::ControlModifier);
        TDataSet &rows = *Contacts.GetDataSet();
        rows.Last();
        const QString third = rows.Bookmark();
        rows.SetRecNo(2);
        DeleteRows(rows, {rows.BookmarkAt(0), third});
        EXPECT_EQ(Contacts["adres"]->AsString(), "222");
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "222:b");
}

TEST_F(TCardTableTest, ANewRowStaysWhileItsFieldsBelowAreFilledIn)
{
    Open([this] {
        Key(Qt::Key_N, Qt::ControlModifier);
        Card.View()->ControlOf("opis")->setFocus();
        QTest::qWait(0);
        TTestUser::Type(Card, "biuro");
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), ":biuro");
}

TEST_F(TCardTableTest, ARefusedRowLeadsToTheCellThatIsMissing)
{
    Open([this] {
        Write({"111"});
        Contacts["opis"]->SetRequired(true);
        Contacts["opis"]->SetValue({});
        Answer("musi być wypełnione", "OK");
        Key(Qt::Key_Return);
        TTestUser::TurnTo(Card);
        TTestUser::Type(Card, "biuro");
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "111:biuro");
}

TEST_F(TCardTableTest, CommandsAreForTheDetailInFront)
{
    Open([this] {
        Write({"111", "a", "222", "b", "333", "c", "444"});
        TTestUser::Type(Card, "d");
        Key(Qt::Key_S, Qt::ControlModifier);
        EXPECT_FALSE(Contacts.IsEditing());
        EXPECT_TRUE(Contractor.IsEditing());
        Key(Qt::Key_Up, Qt::ControlModifier);
        Answer("usunąć pozycję 3?", "Tak");
        Key(Qt::Key_D, Qt::ControlModifier);
        TTestUser::TurnTo(Card);

        Key(Qt::Key_Up, Qt::ControlModifier);
        Key(Qt::Key_T, Qt::ControlModifier);
        EXPECT_EQ(Contacts["adres"]->AsString(), "444");
        Answer("Czy chcesz usunąć pozycję", "Tak");
        TTestUser::Press(Card, "Usuń");
        TTestUser::TurnTo(Card);

        Key(Qt::Key_F5);
        EXPECT_EQ(Contacts.GetDataSet()->RecordCount(), 2) << "reading again loses nothing";
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "111:a,444:d");
}

TEST_F(TCardTableTest, EscapeGivesUpTheCellAndThenAsks)
{
    Open([this] {
        Write({"111", "biuro", "222"});
        TTestUser::Type(Card, "magazyn");
        Key(Qt::Key_Escape);
        Key(Qt::Key_Escape); // of the same slip
        Answer("Czy chcesz zachować dokonane zmiany ?", "Tak");
        Key(Qt::Key_Escape);
    });
    EXPECT_EQ(Stored(), "111:biuro,222:");
}

TEST_F(TCardTableTest, WhoeverGivesUpARowRenamesNoNeighbour)
{
    Card.HasRegister = true;
    Open([this] {
        Write({"111", "biuro", "222", "magazyn", "333"});
        Key(Qt::Key_Delete, Qt::ControlModifier);
        Write({"kadry"});
        TTestCard::Save(Card);
    });
    EXPECT_EQ(Stored(), "111:biuro,222:kadry");
}

TEST_F(TCardTableTest, ATableOfGivenRowsOffersNoNewOne)
{
    Contacts.Permissions = spEdit;
    Open([this] {
        EXPECT_FALSE(Card.findChild<TNewItemEdge *>()->isVisible());
        TTestCard::Save(Card);
    });
}

TEST_F(TCardTableTest, FilesDroppedOnAFieldAreTheCardsAndTextsTheFields)
{
    QList<TDropped> dropped;
    Card.AcceptDrops([&](const TDropped &what) { dropped += what; });
    Open([&] {
        auto *const name = Card.findChild<QLineEdit *>("nazwa");
        QMimeData file, text;
        file.setUrls({QUrl::fromLocalFile("/tmp/Umowa 7.pdf")});
        text.setText("Od: Jan");
        TTestUser::Drop(*name, file);
        TTestUser::Drop(*Card.findChild<QPlainTextEdit *>("uwagi"), file);
        TTestUser::Drop(*Card.findChild<TGridList *>(), text);
        ASSERT_TRUE(QTest::qWaitFor([&] { return dropped.size() == 3; }));
        EXPECT_EQ(dropped[0].Files, QStringList{"/tmp/Umowa 7.pdf"});
        EXPECT_EQ(dropped[2].Text, "Od: Jan");
        EXPECT_EQ(name->text(), "Zakład Kotlarski");
        TTestUser::Drop(*name, text);
        EXPECT_TRUE(name->text().contains("Od: Jan"));
        TTestCard::Save(Card);
    });
}

} // namespace
