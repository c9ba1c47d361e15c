#include "framework/data/SqlWork.h"
#include "platform/forms/TDBGridMT.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"
#include "support/Waits.h"

namespace {

class TEKontrahentStory : public TTestMasterdata
{
protected:
    TEKontrahentStory() : TTestMasterdata("biuro") {}
};

/// She knows what the windows say, and that Enter goes on.
TEST_F(TEKontrahentStory, AClerkEntersTenContractorsWithContactsByKeyboard)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    for (int number = 10; number < 20; ++number)
        TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
            const auto write = [&](const QStringList &texts) {
                for (const QString &text : texts) {
                    TTestUser::Type(card, QString(text).replace('#', QString::number(number)));
                    TTestUser::Key(card, Qt::Key_Return);
                }
            };
            // Symbol, name, tax number, three that she does not know, and the address.
            write({"NOWY#", "Ślusarnia nr #", "", "", "", "", "Długa #", "500#", "Wrocław"});
            TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
            write({"", "", "71 300 00 #", "biuro", "e", "biuro@nr#.example"});
            TTestCard::Save(card);
        });

    EXPECT_EQ(SqlWork->GetStringValue("SELECT COUNT(*) FROM kontrah WHERE Symbol LIKE 'NOWY__'"), "10");
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT CONCAT_WS('|', K.nazwa, ulica, zipcode, NazwaMiasta, W.nazwa) FROM kontrah K "
                                "JOIN wojewodztwa W ON W.idn = K.wojewodztwo WHERE Symbol = 'NOWY19'"),
        "Ślusarnia nr 19|Długa 19|50-019|Wrocław|dolnośląskie");
    const TSqlText contacts = " FROM kontakty C JOIN kontrah K ON K.GUID = C.kontrGUID WHERE K.Symbol LIKE 'NOWY__'";
    EXPECT_EQ(SqlWork->GetStringValue("SELECT COUNT(*)" + contacts), "20");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(C.typ_medium, ' ', C.adres ORDER BY C.typ_medium)" +
                                      contacts + " AND K.Symbol = 'NOWY19'"),
              "0 +48713000019,3 biuro@nr19.example");
}

static void Write(TEData &card, const QStringList &texts)
{
    for (const QString &text : texts) {
        TTestUser::Type(card, text);
        TTestUser::Key(card, Qt::Key_Return);
    }
}

TEST_F(TEKontrahentStory, WhoLooksAtAnotherPageGoesOnWithTheNextContact)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        const auto write = [&card](const QStringList &texts) { Write(card, texts); };
        write({"NOWY", "Ślusarnia"});
        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
        write({"", "", "71 300 00 10", "biuro", "e", "biuro@nowy.example", "biuro"});
        for (const Qt::Key page : {Qt::Key_1, Qt::Key_6}) {
            TTestUser::Key(card, page, Qt::AltModifier);
            WaitForPause(card);
        }
        write({"e", "kadry@nowy.example"});
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(C.adres ORDER BY C.adres) FROM kontakty C "
                                      "JOIN kontrah K ON K.GUID = C.kontrGUID WHERE K.Symbol = 'NOWY'"),
              "+48713000010,biuro@nowy.example,kadry@nowy.example");
}

TEST_F(TEKontrahentStory, ANumberTypedAboveTheNextContactIsMended)
{
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        const auto write = [&card](const QStringList &texts) { Write(card, texts); };
        write({"NOWY2", "Kuźnia"});
        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
        write({"", ""});
        TTestUser::Type(card, "71 300 00 10");
        TTestUser::Key(card, Qt::Key_Down);
        TTestUser::Key(card, Qt::Key_Up);
        write({"71 300 00 11", "biuro", "e", "biuro@nowy.example"});
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(C.adres ORDER BY C.adres) FROM kontakty C "
                                      "JOIN kontrah K ON K.GUID = C.kontrGUID WHERE K.Symbol = 'NOWY2'"),
              "+48713000011,biuro@nowy.example");
}

TEST_F(TEKontrahentStory, NewNumbersAndAddressesAreTypedDownTheirColumn)
{
    const QVariant contractor =
        SqlWork->GetValue("SELECT GUID FROM kontrah WHERE Symbol = 'KOMPOL'"); // with a telephone and an address
    TTestCard::With([&] { TPlaces::Place(siKontrahent)->ModifyItem(contractor, omEdit); },
                    [](TEData &card) {
                        TTestUser::Key(card, Qt::Key_6, Qt::AltModifier);
                        const auto tables = card.findChildren<TDBGridMT *>();
                        TDBGridMT &table = **std::ranges::find_if(tables, &QWidget::isVisible);
                        const int column = table.ColumnIndexOfField("adres");
                        QTest::mouseClick(table.viewport(), Qt::LeftButton, {},
                                          table.visualRect(table.Model()->IndexOf(0, column)).center());
                        for (const char *const text : {"61 222 33 45", "biuro@nowy.example"}) {
                            TTestUser::Type(card, text);
                            TTestUser::Key(card, Qt::Key_Return);
                        }
                        EXPECT_EQ(table.Model()->IndexOf(0, column).data().toString().right(12), "61 222 33 45");
                        EXPECT_EQ(table.Model()->IndexOf(1, column).data().toString(), "biuro@nowy.example");
                        card.CancelUpdates();
                        card.close();
                    });
}

TEST_F(TEKontrahentStory, AZipCodeHasTheFormOfTheCountryTypedBehindIt)
{
    const QString contractor = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD'");
    TTestCard::With([&] { TPlaces::Place(siKontrahent)->ModifyItem(contractor, omEdit); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "zipcode", "15230");
                        TTestCard::Enter(card, "IsoCountryCode", "Niemcy");
                        EXPECT_TRUE(card.ApplyUpdates());
                        card.close();
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT zipcode FROM kontrah WHERE GUID = ?", contractor}), "15230");
}

TEST_F(TEKontrahentStory, AnAmountIsNoDelay)
{
    const QString contractor = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD'");
    TTestCard::With([&] { TPlaces::Place(siKontrahent)->ModifyItem(contractor, omEdit); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "limitopoznienia", "96000");
                        EXPECT_FALSE(card.ApplyUpdates());
                        TTestCard::Enter(card, "limitopoznienia", "90");
                        EXPECT_TRUE(card.ApplyUpdates());
                        card.close();
                    });
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT limitopoznienia FROM kontrah WHERE GUID = ?", contractor}), 90);
}

/// A card comes on the page that was left last, and she may believe to be on the first one.
TEST_F(TEKontrahentStory, ALetterThatTheFirstPageHasTooMeansNoFieldUntilSheHasTypedThere)
{
    const QString contractor = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD'");
    const auto open = [&](const std::function<void(TEData & card)> &work) {
        TTestCard::With([&] { TPlaces::Place(siKontrahent)->ModifyItem(contractor, omEdit); }, work);
    };
    const auto write = [](TEData &card, const char *text) {
        TTestUser::Key(card, Qt::Key_N, Qt::AltModifier);
        TTestUser::Key(card, Qt::Key_End);
        TTestUser::Type(card, text);
    };
    for (const Qt::Key page : {Qt::Key_1, Qt::Key_3})
        open([page](TEData &card) {
            TTestUser::Key(card, page, Qt::AltModifier);
            card.close();
        });
    open([&](TEData &card) {
        write(card, "Sp.k.");
        EXPECT_FALSE(card.HasChanges());
        QTest::mouseClick(card.focusWidget(), Qt::LeftButton); // she has looked
        TTestUser::Type(card, "201-1");
        TTestCard::Save(card);
    });
    open([&](TEData &card) {
        TTestUser::Key(card, Qt::Key_1, Qt::AltModifier);
        TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
        card.close();
    });
    open([&](TEData &card) {
        TTestUser::Key(card, Qt::Key_3, Qt::AltModifier);
        write(card, "a");
        TTestCard::Save(card);
    });
    for (const bool byLetter : {true, false}) // she has typed another field there
        open([&](TEData &card) {
            if (byLetter)
                TTestUser::Key(card, Qt::Key_U, Qt::AltModifier);
            TTestUser::Type(card, "Polna 9");
            EXPECT_FALSE(card.HasChanges());
            card.close();
        });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Analityka_powiazanych FROM kontrah WHERE GUID = ?", contractor}),
              "201-1a");
}

} // namespace
