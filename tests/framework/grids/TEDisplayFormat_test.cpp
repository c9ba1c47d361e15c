#include <QVariantList>

#include "framework/grids/TEDisplayFormat.h"

#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "support/TTestUser.h"

TEST(TEDisplayFormat, ShowsWhatFormatsMakeOfValues)
{
    const std::pair<const char *, const char *> cases[] = {
        {"Firma: %s", "Firma: Brzezina Sp. z o.o."},
        {"#,##0.0#;-#,##0.0#;\"brak\"", "87 656,51 / ułamek 0,37 / 0 jako brak"},
        {"#,##0.00;-#,##0.00;\"<brak>\"", "87 656,51 / ujemna:   -2 345,10 / 0 jako:   <brak>"},
        {"0.00\"%\"", "96,51% / 87,37% / 0 jako:   0,00%"},
        {"TH#w#d#pd8#pw5\"brak\"", "6,5 godz. - 6,5 godz. / 136 godz. - 136 godz. / 0 jako brak"},
        {"#Fmt2", "6,5 godz. - 0.6:30 / 66 godz. - 2.18 / 0 jako 0"},
    };
    TDisplayFormats formats;
    for (const auto &[format, examples] : cases) {
        ASSERT_TRUE(formats.Locate("DisplayFormat", format)) << format;
        EXPECT_EQ(formats["Example"]->AsString().replace(u'\u00A0', u' '), examples);
    }
}

TEST(TEDisplayFormat, NumbersArePutTogetherFromTheirParts)
{
    TDisplayFormats formats;
    const auto compose = [&](const char *field, const QString &text) {
        DataSetEditIfNeeded(&formats);
        formats[field]->SetText(text);
        formats.Post();
        return formats["DisplayFormat"]->AsString();
    };
    ASSERT_TRUE(formats.Locate("Type;Custom", QVariantList{"FLOAT", true}));
    compose("Separator", "1");
    compose("Prefix", "ok. ");
    compose("Suffix", " kg");
    EXPECT_EQ(compose("Prec", "3"), "\"ok. \"#,##0.000\" kg\"");
    EXPECT_EQ(compose("DisplayFormat", "0.0;-0.0;\"brak; nic\""), "0.0;-0.0;\"brak; nic\"");
    EXPECT_EQ(compose("Prefix", ""), "#,##0.000\" kg\";-0.0;\"brak; nic\"");
    ASSERT_TRUE(formats.Locate("Type;Custom", QVariantList{"INTEGER", true}));
    EXPECT_EQ(compose("Prec", "4"), "0");
    ASSERT_TRUE(formats.Locate("Type;Custom", QVariantList{"DURATION", true}));
    EXPECT_EQ(compose("Prec", "4"), "TH#d");
}

TEST(TEDisplayFormat, IsUsedByKeyboardAlone)
{
    TTestUser user;
    QString format = "0.0";
    user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    EXPECT_FALSE(EditDisplayFormat(format));
    EXPECT_EQ(format, "0.0");
    user.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Tab);
        for (int i = 0; i < 8; ++i)
            TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(EditDisplayFormat(format));
    EXPECT_EQ(format, "#,##0.0#;-#,##0.0#;\"brak\"");
}
