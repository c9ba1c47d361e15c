#include <QTemporaryDir>

#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_AppLanguages.h"
#include "masterdata/goods/C_ETowary.h"
#include "masterdata/goods/C_GoodsNames.h"
#include "masterdata/goods/C_Zamienniki.h"
#include "masterdata/goods/FR_LangTranslations.h"
#include "masterdata/goods/FR_LookUpAsortyment.h"
#include "masterdata/goods/FR_TowrNgPhoto.h"
#include "platform/data/EError.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"

namespace {

class TGoodsCard : public testing::Test
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    static QString Service(int number)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg ORDER BY usluga DESC, idn LIMIT ?, 1", number});
    }

    TTestLogin Login;
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

TEST(GoodsNames, AreMadeOfTheirParts)
{
    EXPECT_EQ(GoodsSymbolOf("12", "5", ""), "000012005");
    EXPECT_EQ(GoodsSymbolOf("ABCDEFGH", "1234", ""), "CDEFGH234");
    EXPECT_EQ(GoodsSymbolOf("12", "10", "20"), "000012-20");
    EXPECT_EQ(GoodsNameOf({"ABCPL* X", "", "6"}), "ABC 6");
    EXPECT_EQ(GoodsNameOf({"PL* X", "2"}), "PL* X 2");
    EXPECT_EQ(GoodsPatternOf({"A", "", "C", "", "", "x"}), "A Cx");
}

TEST_F(TGoodsCard, SavedIngredientsStayPlainAndGetTheirTags)
{
    const QString goods = Service(0), plain = "Mleko, sojalina <1%, d'łubin";
    for (const QString &text : {QString("woda"), plain})
        TTestCard::With([&] { TPlaces::Place(siTowary)->ModifyItem(goods, omEdit); },
                        [&](TEData &card) {
                            TTestUser::Key(card, Qt::Key_F3);
                            TTestUser::Key(card, Qt::Key_A, Qt::ControlModifier);
                            TTestUser::Type(card, text);
                            TTestCard::Save(card);
                        });
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT sklad, sklad_tag, sklad_Alert FROM TowrNg WHERE GUID = ?", goods});
    EXPECT_EQ(row[0].toString(), plain);
    EXPECT_TRUE(row[1].toString().contains("<b>Mleko</b></font>, sojalina &lt;1%")) << row[1].toString().toStdString();
    EXPECT_EQ(row[2].toInt(), 2);
}

TEST_F(TGoodsCard, AScannedCodeLosesItsPrefix)
{
    const QString goods = Service(0);
    TTestCard::With([&] { TPlaces::Place(siTowary)->ModifyItem(goods, omEdit); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "kod_kreskowy1", "#5901234123457");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT kod_kreskowy1 FROM TowrNg WHERE GUID = ?", goods}), "5901234123457");
}

TEST_F(TGoodsCard, GoodsAreFiledUnderAClassThatThereIs)
{
    const QString goods = Service(0);
    TTestCard::With([&] { TPlaces::Place(siTowary)->ModifyItem(goods, omEdit); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "treenode", "kszt");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM TowrNg T JOIN TreeDict D ON D.Id = 300 "
                                        "AND D.Symbol = T.TreeNode AND D.GUID = T.GrupaGUID "
                                        "WHERE T.GUID = ? AND D.Symbol LIKE '%|Kształtowniki%'",
                                        goods}),
              1);
}

TEST_F(TGoodsCard, WhoTypesWhatStandsThereHasChangedNothing)
{
    TTestCard::With([] { TPlaces::Place(siTowary)->ModifyItem(Service(0), omEdit); },
                    [](TEData &card) {
                        auto *const view = card.findChild<TFormView *>();
                        const QString name = static_cast<QLineEdit *>(view->ControlOf("Nazwa"))->text();
                        TTestCard::Enter(card, "Nazwa", name + "x");
                        TTestUser::Key(card, Qt::Key_Return);
                        EXPECT_TRUE(TTestUser::Sees(card, "Zmiany nie są jeszcze zapisane"));
                        TTestCard::Enter(card, "Nazwa", name);
                        TTestUser::Key(card, Qt::Key_Return);
                        EXPECT_FALSE(TTestUser::Sees(card, "Zmiany nie są jeszcze zapisane"));
                        card.close();
                    });
}

/// The card stays open, and what is typed next is for the copy.
TEST_F(TGoodsCard, WhoHasCopiedGoodsDoesNotChangeThemUnseen)
{
    const QString goods = Service(0);
    TTestCard::With([&] { TPlaces::Place(siTowary)->ModifyItem(goods, omEdit); },
                    [&](TEData &card) {
                        for (int question = 0; question < 2; ++question)
                            User.Expect([](QDialog &dialog) { TTestUser::Key(dialog, Qt::Key_Return); });
                        User.Expect([](QDialog &dialog) {
                            EXPECT_TRUE(TTestUser::Sees(dialog, "Towar został sklonowany."));
                            TTestUser::Key(dialog, Qt::Key_Return);
                        });
                        TTestUser::Key(card, Qt::Key_F8, Qt::ControlModifier);
                        TTestUser::TurnTo(card);
                        TTestUser::Type(card, "NOWY-1");
                        TTestUser::Key(card, Qt::Key_Return);
                        TTestUser::Type(card, "Nowy towar");
                        EXPECT_FALSE(card.HasChanges());
                        card.close();
                    });
}

/// A till and a collector would not know which of them was sold.
TEST_F(TGoodsCard, WhoeverGivesACodeToOthersIsAsked)
{
    SqlWork->ExecSQL({"UPDATE TowrNg SET kod_kreskowy1 = '5901' WHERE GUID = ?", Service(1)});
    TShellETowary goods;
    ASSERT_TRUE(goods.OpenForKeyWithDetails(Service(0), omEdit));
    for (const char *const answer : {"Nie", "Tak"}) {
        goods.EditIfNeeded();
        goods["Kod_kreskowy"]->SetValue("5901");
        User.Expect([&](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "Kod kreskowy „5901” ma już towar"));
            TTestUser::Press(question, answer);
        });
        EXPECT_EQ(goods.ApplyChanges(), QString(answer) == "Tak");
    }
    goods.EditIfNeeded();
    goods["opis"]->SetValue("x");
    EXPECT_TRUE(goods.ApplyChanges()) << "he has agreed to it";
}

TEST_F(TGoodsCard, NewGoodsAreActiveAndSomeFieldsFollowOthers)
{
    SqlWork->ExecSQL("INSERT INTO status_zapisu (rodzaj, idn, nazwa, param1) VALUES (0, 9, 'Wyprzedaż', 1)");
    TShellETowary card;
    card.OpenForKey({}, omNew);
    card.EditIfNeeded();
    EXPECT_EQ(card["promocja_status"]->AsInteger(), 1);
    card["min_stan_alert"]->SetValue(5);
    card["promocja_status"]->SetValue(2);
    EXPECT_EQ(card["min_stan_alert"]->AsInteger(), 5);
    card["promocja_status"]->SetValue(9);
    EXPECT_EQ(card["min_stan_alert"]->AsInteger(), 0);
    card["promocja_status"]->SetValue(1);
    EXPECT_EQ(card["min_stan_alert"]->AsInteger(), 5) << "that was a slip";
    card["towar_bezzwr"]->SetValue(1);
    EXPECT_EQ(card["is_multi_instancje"]->AsInteger(), 1);
}

TEST_F(TGoodsCard, OurOwnBarcodeHasItsCheckDigit)
{
    const auto free = [] { return SqlWork->GetStringValue("SELECT _Goods_Free_Barcode(9999999901)"); };
    EXPECT_EQ(free(), "2099999999011");
    SqlWork->ExecSQL({"UPDATE TowrNg SET Kod_kreskowy2 = ? WHERE GUID = ?", free(), Service(1)});
    EXPECT_EQ(free(), "2099999999028") << "other goods are found by that code";
    EXPECT_EQ(SqlWork->GetStringValue({"CALL kelt_towr_tool('BARCODE_CREATE', ?, '', '', '', '')", Service(0)}).size(),
              13);
}

TEST_F(TGoodsCard, APairOfSubstitutesIsChangedFromEitherSide)
{
    TShlEZamienniki first(Service(0)), second(Service(1));
    first.Reopen();
    EXPECT_THROW(first.SetSubstitute(Service(0), true), EError);
    first.SetSubstitute(Service(1), true);
    ASSERT_TRUE(first.ApplyChanges());
    second.Reopen();
    EXPECT_THROW(second.SetSubstitute(Service(0), true), EError);
    second.SetSubstitute(Service(2), false);
    ASSERT_TRUE(second.ApplyChanges());

    TShlZamienniki offered(Service(2), 1);
    offered.Reopen();
    EXPECT_EQ(offered.KeyValueAsString(), Service(1));
    SqlWork->ExecSQL({"UPDATE zamienniki SET typ = 'INNY' WHERE idntowr = ?", Service(2)});
    offered.Reopen();
    EXPECT_FALSE(offered.HasRecords());
}

TEST_F(TGoodsCard, AnAssortmentIsChosenByItsCodes)
{
    User.Expect([](QDialog &wizard) {
        for (const char *const text : {"HEA", "C45"}) {
            TTestUser::Type(wizard, text);
            TTestUser::Key(wizard, Qt::Key_Tab);
        }
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "Zakończ");
    });
    TAsortymentChoice choice;
    ASSERT_TRUE(ChooseAsortymentBySymbol(choice));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Symbol FROM erp_asort_types WHERE GUID = ?", choice.AsortymentGUID}),
              "HEA");
    EXPECT_EQ(choice.ParamA + ' ' + choice.DictionaryA, "C45 G_STALI");
}

TEST_F(TGoodsCard, TranslationsOfTextsAreKeptInTheDatabase)
{
    AppLanguages->StoreTranslation("Strona", "de", 0, "Seite");
    AppLanguagesDB.Destroy();
    EXPECT_EQ(AppLanguages->TranslateOrKeep("Strona", "de"), "Strona");
    AppLanguagesDB.Create();
    EXPECT_EQ(AppLanguages->TranslateOrKeep("Strona", "de"), "Seite");
}

TEST_F(TGoodsCard, StockIsToldDayByDay)
{
    SqlWork->ExecSQL("INSERT INTO TowrPo (idntowr, magazyn, ilosc) VALUES ('days', 1, 5)");
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj) VALUES ('in', 12), ('out', 9)");
    SqlWork->ExecSQL("INSERT INTO oppo (GUID, idnoper, idntowr, ilosc, domagazynu, zmagazynu, datawplywu) VALUES "
                     "('d1', 'in', 'days', 10, 1, 0, '2026-03-01'), ('d2', 'out', 'days', 4, 0, 1, '2026-03-02'), "
                     "('d3', 'in', 'days', 1, 1, 0, '2026-03-02'), ('d4', 'out', 'days', 2, 0, 1, '2026-03-09')");
    const auto days = [](const QString &from, const QString &to, const QString &kind) {
        for (const QString action : {"CREATE_TABLE_FOR_MAGAZYNY", "0", "PRZEPISZ_REKORDY"})
            SqlWork->ExecSQL(
                {"CALL kelt_stan_mag_towaru(?, 'days', 1, ?, ?, '', '', ?, '', '')", action, from, to, kind});
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(DAY(data), ': +', ROUND(przychod), ' -', ROUND(rozchod), "
                                       "' = ', ROUND(stan) ORDER BY data SEPARATOR ', ') FROM t_stany_magazyny");
    };
    EXPECT_EQ(days("", "", ""), "1: +10 -0 = 10, 2: +1 -4 = 7, 9: +0 -2 = 5");
    EXPECT_EQ(days("2026-03-02", "2026-03-08", ""), "2: +1 -4 = 7");
    EXPECT_EQ(days("", "", "9"), "2: +0 -4 = 7, 9: +0 -2 = 5");
    SqlWork->ExecSQL("DELETE FROM oppo WHERE idntowr = 'days'");
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID IN ('in', 'out')");
    SqlWork->ExecSQL("DELETE FROM TowrPo WHERE idntowr = 'days'");
}

TEST_F(TGoodsCard, AConverterNeedsBothSides)
{
    TShlPrzeliczniki rows(Service(0), 2);
    rows.Reopen();
    rows.Append();
    rows.GetDataSet()->SetFieldValues("jedn_wej;licz_L;licz_M", QVariantList{1, 2, 0});
    EXPECT_THROW(rows.Post(), EError);
    rows["licz_M"]->SetValue(3);
    rows.Post();
    ASSERT_TRUE(rows.ApplyChanges());
    rows.Reopen();

    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    const TShellPtr chosen = TPlaces::Place(siPrzeliczniki)->ChooseRecord({.Context = QVariantList{Service(0), 2}});
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->KeyValue(), rows.KeyValue());
}

TEST_F(TGoodsCard, HasOneTranslationInALanguage)
{
    TShellLangTranslations rows("TowrNg", Service(0));
    rows.Reopen();
    rows.AddLanguage("de", "Deutsch");
    ASSERT_TRUE(rows.ApplyChanges());
    rows.Reopen();
    EXPECT_THROW(rows.AddLanguage("de", "Deutsch"), EError);
}

TEST_F(TGoodsCard, APhotoIsAJpegWithinTheLimit)
{
    const QTemporaryDir folder;
    for (const auto &[name, size, taken] :
         {std::tuple("a.JPE", 150000, true), {"b.jpg", 150001, false}, {"c.png", 10, false}}) {
        QFile file(folder.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.resize(size));
        EXPECT_EQ(TFRTowrNgPhoto::Refusal(file.fileName()).isEmpty(), taken) << name;
    }
}

} // namespace
