#include "framework/lists/TEFieldDefsItems.h"

#include "framework/data/JDB.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "support/TTestKeys.h"
#include "support/TTestUser.h"

namespace {

/// A list of goods with a sum below one column.
struct TEFieldDefsItems : testing::Test
{
    TEFieldDefsItems()
    {
        DBScreenApp = &Screen;
        CreateDataSetField<TStringField>(&Goods, "symbol", fkData, {}, "Symbol");
        CreateDataSetField<TStringField>(&Goods, "nazwa", fkData, {}, "Nazwa towaru");
        CreateDataSetField<TFMTBCDField>(&Goods, "cena", fkData, {}, "Cena")->SetDisplayFormat("#,##0.00");
        CreateDataSetField<TStringField>(&Goods, "GUID")->SetVisible(false);
        CreateAggregateField(&Goods, "SUMcena", "Razem", "Sum(cena)");
        Goods.CreateDataSet();
    }
    ~TEFieldDefsItems() override { DBScreenApp = nullptr; }

    QString Look() const
    {
        QStringList columns;
        for (const TField *field : Goods.Fields())
            columns += (field->Visible() ? "" : "-") + field->DisplayLabel();
        return columns.join(u',');
    }

    ::TDefaultDBScreenApplication Screen;
    TTestUser User;
    TClientDataSet Goods;
};

TEST_F(TEFieldDefsItems, ArrangesTheColumnsOfAList)
{
    const TFieldDefsCollection own = TFieldDefsCollection::Of(Goods);
    User.Expect([](QDialog &dialog) {
        EXPECT_EQ(DoubleKeys(dialog), QStringList());
        TTestUser::Key(dialog, Qt::Key_Space); // hides the symbol, goes to the name
        TTestUser::Key(dialog, Qt::Key_PageUp, Qt::ControlModifier);
        TTestUser::Key(dialog, Qt::Key_Right);
        TTestUser::Key(dialog, Qt::Key_Right);
        TTestUser::Key(dialog, Qt::Key_A, Qt::AltModifier);
        TTestUser::Type(dialog, "Co to jest");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EPropFieldsExecute(&Goods, own));
    EXPECT_EQ(Look(), "-Symbol,Cena,Co to jest,-GUID");

    User.Expect([this](QDialog &dialog) {
        TTestUser::Type(dialog, "cena"); // the column with a sum has one more field beside the list
        EXPECT_TRUE(TTestUser::Sees(dialog, "Kolumna: \"Cena\""));
        User.Expect([](QDialog &choice) {
            TTestUser::Key(choice, Qt::Key_Down);
            TTestUser::Press(choice, "OK");
        });
        TTestUser::Press(dialog, "Przywróc ustawienia domyślne");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EPropFieldsExecute(&Goods, own));
    EXPECT_EQ(Look(), "Symbol,Co to jest,Cena,-GUID");

    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "cena"); // no name goes on with a space
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(EPropFieldsExecute(&Goods, own));
    EXPECT_EQ(Look(), "Symbol,Co to jest,-Cena,-GUID");
}

} // namespace
