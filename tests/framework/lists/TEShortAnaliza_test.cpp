#include "framework/lists/TEShortAnaliza.h"

#include "../data/TestShells.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/lists/TFGridList.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestUser.h"

namespace {

/// Numbers up to one that may change.
class TNumbers : public TEShortAnaliza
{
public:
    TNumbers() : TEShortAnaliza("Liczby", new QLabel("Wykres")), FRows(nullptr, SqlWork->GetConnection())
    {
        SetDataSet(&FRows);
    }
    int Last = 2;

protected:
    bool BeforeReload() override
    {
        FRows.SetCommandText({"SELECT seq liczba, seq * 1.5 kwota FROM seq_1_to_1000000 WHERE seq <= ?", Last});
        return Last > 0;
    }

private:
    TSQLDataSet FRows;
};

class TEShortAnalizaTest : public TShellTest
{
protected:
    TDefaultDBScreenApplication Screen;
    TTestUser User;
};

} // namespace

TEST_F(TEShortAnalizaTest, ShowsItsRowsAnewWhenAsked)
{
    TNumbers numbers;
    User.Expect([&](QDialog &dialog) {
        EXPECT_EQ(numbers.FGL()->GetDataSet()->RecordCount(), 2);
        numbers.Last = 7;
        TTestUser::Key(dialog, Qt::Key_F5);
        EXPECT_EQ(numbers.FGL()->GetDataSet()->RecordCount(), 7);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(numbers.ShowAnalysis());
    numbers.Last = 0;
    EXPECT_FALSE(numbers.ShowAnalysis()) << "nothing opens";
}
