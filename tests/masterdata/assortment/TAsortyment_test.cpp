#include "framework/data/SqlWork.h"
#include "masterdata/assortment/C_Asortyment.h"
#include "masterdata/assortment/FR_Asortyment.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"

namespace {

TEST(TAsortyment, FoldersAndItems)
{
    const TTestLogin login;
    TTestUser user;
    const TTestModules modules{AreaModules()};
    SqlWork->ExecSQL("DELETE FROM erp_asort_types WHERE GUID <> '*'");
    TTestMain main(AppCenter->Find(siErp_Asort_Types)->NewWindow());
    TShellAsortymentFolders &folders = TPlaces::Shell<TShellAsortymentFolders>(siErp_Asort_Types);
    TShellEAsortyment &items = folders.Items;
    const auto choose = [&main](const QString &caption) {
        for (TActionCore *const action : main.findChildren<TActionCore *>())
            if (action->text() == caption) {
                action->Refresh();
                return action->trigger();
            }
    };

    TTestCard::With([&] { choose("Edytuj strukturę grup"); },
                    [&](TEData &card) {
                        EXPECT_EQ(QStringList(), DoubleKeys(card));
                        for (const char *const symbol : {"BL", "PR"}) {
                            TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                            TTestCard::Enter(card, "Symbol", symbol);
                            TTestCard::Enter(card, "Nazwa", QString("Grupa ") + symbol);
                        }
                        TTestUser::TakePicture(card);
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(Symbol, ParentGUID, IS_Folder ORDER BY Symbol) "
                                      "FROM erp_asort_types WHERE GUID <> '*'"),
              "BL*1,PR*1");

    ASSERT_TRUE(folders.Locate("Symbol", "BL"));
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        EXPECT_EQ(QStringList(), DoubleKeys(card));
        TTestCard::Enter(card, "Symbol", "BLG");
        TTestCard::Enter(card, "Nazwa", "Blacha gorącowalcowana");
        TTestCard::Enter(card, "w_teor", "");
        TTestUser::Key(card, Qt::Key_Delete);
        TTestUser::Key(card, Qt::Key_Tab);
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT CONCAT_WS(' ', w_teor + 0e0, w_pow + 0e0, ParamInt1) FROM erp_asort_types "
                                "WHERE Symbol = 'BLG' AND IS_Folder = 0"),
        "0 1 -2");
    ASSERT_TRUE(folders.Locate("Symbol", "PR"));
    TTestCard::With(main, Qt::Key_E, [](TEData &card) { // it has none yet, though others are still shown
        TTestCard::Enter(card, "Symbol", "HEB140");
        TTestCard::Save(card);
    });
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Symbol", "BLG");
        TTestUser::Key(card, Qt::Key_Tab);
        EXPECT_TRUE(TTestUser::Sees(card, "„BLG” już jest w tym słowniku.")) << "in another folder";
        TTestCard::Enter(card, "Symbol", "HEB160");
        TTestCard::Save(card);
    });
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(F.Symbol, ' ', A.Symbol ORDER BY A.Symbol) FROM "
                                      "erp_asort_types A JOIN erp_asort_types F ON F.GUID = A.ParentGUID WHERE "
                                      "A.IS_Folder = 0"),
              "BL BLG,PR HEB140,PR HEB160");
    ASSERT_TRUE(folders.Locate("Symbol", "BL"));
    EXPECT_EQ(folders["Symbol"]->DisplayText(), "BL    (1)");
    EXPECT_EQ(folders.WhyNotDelete(folders.KeyValue()), "Nie można usunąć niepustego katalogu!");

    // An item that moves to another folder leaves this one, and is found there.
    auto *const frame = main.findChild<TFRAsortyment *>();
    const QVariant sheet = SqlWork->GetValue("SELECT GUID FROM erp_asort_types WHERE Symbol = 'BLG'");
    frame->LocateItem(sheet);
    ASSERT_EQ(items["Symbol"]->AsString(), "BLG");
    items.EditIfNeeded();
    items["ParentGUID"]->SetValue(folders.GetDataSet()->Lookup("Symbol", "PR", "GUID"));
    ASSERT_TRUE(items.ApplyChanges());
    EXPECT_FALSE(items.HasRecords());
    frame->LocateItem(sheet);
    EXPECT_EQ(folders["Symbol"]->AsString(), "PR");
    EXPECT_EQ(items.KeyValue(), sheet);
    TTestUser::TakePicture(main);

    TTestUser::TurnTo(main);
    frame->findChild<QLineEdit *>()->setFocus();
    TTestUser::Type(main, "Grupa PR");
    TTestUser::Key(main, Qt::Key_Return);
    EXPECT_TRUE(frame->Items()->GL()->hasFocus()) << "nobody has chosen the first one of the group";
}

} // namespace
