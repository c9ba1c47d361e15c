#include "framework/forms/EDateRange.h"

#include "support/TTestUser.h"

TEST(EDateRange, PagesGiveTheirSpans)
{
    int kind = 1;
    QDate from(2020, 3, 1), to(2020, 3, 31);
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Wybierz zakres dat ...  w przeciągu marca 2020 roku"));
        TTestUser::Key(dialog, Qt::Key_K, Qt::AltModifier);
        EXPECT_TRUE(TTestUser::Sees(dialog, "w przeciągu I kwartału 2020 roku"));
        dialog.findChild<QTabWidget *>()->currentWidget()->findChild<QComboBox *>()->setFocus();
        TTestUser::Key(dialog, Qt::Key_Down);
        EXPECT_TRUE(TTestUser::Sees(dialog, "Od 1 kwietnia 2020 do 30 czerwca 2020"));
        TTestUser::Press(dialog, "Wybierz");
    });
    EXPECT_TRUE(EDateRangeExecute("Okres", kind, from, to));
    EXPECT_EQ(kind, 2);
    EXPECT_EQ(from, QDate(2020, 4, 1));
    EXPECT_EQ(to, QDate(2020, 6, 30));

    user.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_R, Qt::AltModifier);
        TTestUser::Key(dialog, Qt::Key_Escape);
    });
    EXPECT_FALSE(EDateRangeExecute("Okres", kind, from, to));
    EXPECT_EQ(from, QDate(2020, 4, 1));

    kind = 1;
    from = to = QDate(2020, 2, 10);
    user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Wybierz"); });
    EXPECT_TRUE(EDateRangeExecute("Okres", kind, from, to));
    EXPECT_EQ(from, QDate(2020, 2, 1));
    EXPECT_EQ(to, QDate(2020, 2, 29));
}

TEST(EDateRange, EnterBehindTheLastDateTakesBoth)
{
    int kind = 0;
    QDate from(2020, 3, 1), to(2020, 3, 31);
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        for (const char *const day : {"28.12.2026", "31.12.2026"}) {
            TTestUser::Type(dialog, day);
            TTestUser::Key(dialog, Qt::Key_Return);
        }
    });
    EXPECT_TRUE(EDateRangeExecute("Okres", kind, from, to));
    EXPECT_EQ(from, QDate(2026, 12, 28));
    EXPECT_EQ(to, QDate(2026, 12, 31));
}
