#include "framework/grids/TEFormatField.h"

#include "support/TTestUser.h"

TEST(TEFormatField, PutsFormatsTogether)
{
    using F = TFieldFormat;
    const QString year = QString::number(QDate::currentDate().year()) + " r.";
    const struct
    {
        TFieldFormat Chosen;
        QString Format, Example;
    } cases[] = {
        {{.Kind = F::General}, "", "AAAAaaaaBBBBbbbbCCCcccc"},
        {{.Kind = F::Number, .Decimals = 0, .Separator = false}, "0", "12346"},
        {{.Kind = F::Number, .Decimals = 3, .PostFix = " kg"}, "#,##0.000\" kg\"", "12 345,679 kg"},
        {{.Kind = F::Accounting, .Currency = "zł"}, "#,##0.00\" zł\";-#,##0.00\" zł\";\" \"", "12 345,68 zł"},
        {{.Kind = F::Percent, .PostFix = "VAT"}, "#,##0.00\"% VAT\"", "12 345,68% VAT"},
        {{.Kind = F::Date, .DatePattern = "yyyy", .PostFix = " r."}, "yyyy\" r.\"", year},
    };
    for (const auto &[chosen, format, example] : cases) {
        EXPECT_EQ(chosen.Format(), format);
        EXPECT_EQ(chosen.Example().replace(u'\u00A0', u' '), example);
    }
}

TEST(TEFormatField, AsksForWhatBelongsToTheKind)
{
    TTestUser user;
    QString format = "0.0";
    user.Expect([](QDialog &dialog) {
        EXPECT_FALSE(TTestUser::Sees(dialog, "Waluta:"));
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Down);
        EXPECT_TRUE(TTestUser::Sees(dialog, "Waluta:"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditFieldFormat(format));
    EXPECT_EQ(format, "#,##0.00;-#,##0.00;\" \"");
}
