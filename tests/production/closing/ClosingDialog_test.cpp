#include "../tools/TTestTools.h"
#include "framework/filters/TFilterConteners.h"
#include "platform/data/EachRow.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/closing/E_AnalizaZamykaniaZlecDlg.h"
#include "support/TTestTable.h"

namespace {

class TClosingDialog : public TTestTools
{
protected:
    TClosingDialog() : TTestTools("mistrz") {}

    static TShellLista_Zlecen_Czynnych &OrdersOf(QWidget &dialog)
    {
        return *static_cast<TShellLista_Zlecen_Czynnych *>(ListOf<TFRGridView>(dialog).Shell());
    }
    /// F8 on the columns in the list of a department.
    static void Pick(QDialog &dialog, const QString &department)
    {
        TShellLista_Zlecen_Czynnych &orders = OrdersOf(dialog);
        orders.GetFilters()->Filters.FindByName("WydzialGUID")->ValueDown = department;
        orders.Reopen();
        ASSERT_TRUE(orders.Locate("NrWewn", "P-101/1/1"));
        EXPECT_EQ(orders.Group(), orders.Open) << "picked for one department only";
        TTestUser::Key(dialog, Qt::Key_F8);
        EXPECT_EQ(orders.Group(), orders.ToBeClosed);
    }
    static void ShowPage(QDialog &dialog, int page) { dialog.findChild<QTabWidget *>()->setCurrentIndex(page); }
    QString Closed() const
    {
        return Answer({"SELECT GROUP_CONCAT(divGUID) FROM crm_div_links WHERE commisionGUID = ? AND `Status` = 1",
                       SubOrder("P-101/1/1")});
    }
};

TEST_F(TClosingDialog, WhatADepartmentRefusesStaysPicked)
{
    Person.Expect([this](QDialog &dialog) {
        Pick(dialog, "W-1");
        Pick(dialog, "W-2");
        ShowPage(dialog, 1);
        TClientDataSetBrowseShell &picked = ListOf(dialog).Rows;
        ASSERT_TRUE(picked.Locate("divGUID", "W-2"));
        picked.EditIfNeeded();
        picked["DateClose"]->SetValue(QDate::currentDate().addYears(-1));
        picked.Post();
        TTestUser::TakePicture(dialog);
        ExpectTold(Person, "Nie można zamknąć zlecenia P-101/1/1");
        TTestUser::Key(dialog, Qt::Key_F9);
        WaitForErrors();
        EXPECT_EQ(Closed(), "W-1");
        EXPECT_EQ(picked.GetDataSet()->RecordCount(), 1);
        EXPECT_EQ(picked["divGUID"]->AsString(), "W-2");
        TTestUser::TurnTo(dialog);
        TTestUser::Key(dialog, Qt::Key_Escape);
    });
    QString order;
    EXPECT_FALSE(ExecuteAnalizaZamykaniaZlec(order));
}

TEST_F(TClosingDialog, AnOrderThatIsSoughtIsPickedOrNone)
{
    Person.Expect([](QDialog &dialog) {
        TShellLista_Zlecen_Czynnych &orders = OrdersOf(dialog);
        orders.GetFilters()->Filters.FindByName("WydzialGUID")->ValueDown = "W-2";
        orders.Reopen();
        ListOf<TFRGridView>(dialog).GL()->setFocus();
        const auto pick = [&](const char *number) {
            TTestUser::Type(dialog, number);
            TTestUser::Key(dialog, Qt::Key_F8);
            QStringList picked;
            ReadEachRow(*orders.GetDataSet(), [&] {
                if (orders.Group() == orders.ToBeClosed)
                    picked += orders["NrWewn"]->AsString();
            });
            return picked.join(u' ');
        };
        EXPECT_EQ(pick("P-101/1/9"), "");
        TTestUser::Key(dialog, Qt::Key_Escape); // the search
        EXPECT_EQ(pick("P-101/1/2"), "P-101/1/2");
        dialog.close();
    });
    QString order;
    EXPECT_FALSE(ExecuteAnalizaZamykaniaZlec(order));
}

} // namespace
