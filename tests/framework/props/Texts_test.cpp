#include <QVariantList>

#include "framework/props/Texts.h"

TEST(Texts, JoinedAndFilled)
{
    EXPECT_EQ(ConcatWithSeparator("a", "b", ", "), "a, b");
    EXPECT_EQ(ConcatWithSeparator("a", "", ", "), "a");
    EXPECT_EQ(ConcatWithSeparator("", "b", ", "), "b");
    EXPECT_EQ(FixedWidthLeft("śruba", 3) + '|' + FixedWidthLeft("śruba", 7, '.'), "śru|śruba..");
    EXPECT_EQ(FixedWidthRight("12345", 3) + '|' + FixedWidthRight("12", 4, '0'), "345|0012");
    EXPECT_EQ(PadLeftNonEmpty("7", 3, '0') + PadLeftNonEmpty("", 3, '0'), "007");
    EXPECT_EQ(DigitsOnly("PL 526-10-40-828"), "5261040828");
    EXPECT_EQ(DeleteCharSet("{a}/b", u"{}/"), "ab");
    EXPECT_EQ(ReplaceCharSet("a b/c", u" /", '_'), "a_b_c");
    EXPECT_EQ(CapitalizeFirst("łódź"), "Łódź");
}

TEST(Texts, Wildcards)
{
    static const struct
    {
        QString Pattern, Text;
        bool Matches;
    } cases[] = {
        {"a*c", "ABC", true},      {"a*c", "abcd", false},     {"a?", "a", false},   {"[!a]*", "b1", true},
        {"[^a-c]", "b", false},    {"[a-cx]9", "X9", true},    {"[-a]", "-", true},  {"[a^]", "^", true},
        {"[]", "a", false},        {"[a-]", "a", false},       {"[ab", "a", false},  {"ś*\nb", "Ściana\nb", true},
        {"a.c(+)", "abc+", false}, {"a.c(+)", "a.c(+)", true}, {"[\\]", "\\", true},
    };
    for (const auto &one : cases)
        EXPECT_EQ(IsMatch(one.Pattern, one.Text), one.Matches) << one.Pattern.toStdString();
}

TEST(Texts, PasswordPolicy)
{
    EXPECT_EQ(CheckPasswordPolicy("Tajne-haslo1", 11), "");
    EXPECT_EQ(CheckPasswordPolicy("Abcdefghij1", 11), "Ciąg nie zawiera znaku specjalnego");
    EXPECT_EQ(CheckPasswordPolicy("Aa1!", 11), "Ciąg jest za krótki");
    EXPECT_EQ(CheckPasswordPolicy("Aa1!Aa1!", 0, 7), "Ciąg jest za długi");
    EXPECT_EQ(CheckPasswordPolicy("Aa1! Aa1! łaa", 11), "Ciąg zawiera niedozwolone znaki");
    EXPECT_EQ(CheckPasswordPolicy("", 1).count('\n'), 4);
}

TEST(Texts, DocumentNumbers)
{
    const QVariantList values{42, 7, 3, 2026, "%NN", 5, "OK"};
    const auto number = [&](const QString &mask) { return FormatNumberingMask(mask, "NDMYAWO", values); };
    EXPECT_EQ(number("%NNNN/%MM/%YY"), "0042/03/26");
    EXPECT_EQ(number("FV %N/%YYYY %A %OOO %WW"), "FV 42/2026 %NN OK 05");
    EXPECT_EQ(number("100% %X %N%D"), "100% %X 427");
}

TEST(Texts, HistoryOfAnEventAsHtml)
{
    const QString history =
        "{\\rtf1\\ansi\\ansicpg1252\\deff0{\\fonttbl{\\f0\\fswiss\\fprq2\\fcharset238 Tahoma;}}"
        "\\viewkind4\\uc1\\pard\\lang1045\\b\\f0\\fs16 pon. 5 maja 2026  [ Jan <Kowalski> ]\\b0\\f1\\par\r\n"
        "\\pard\\li142\\f0 Dokonano zmian:\\par\r\n"
        "\\pard{\\pntext\\f2\\'B7\\tab}{\\*\\pn\\pnlvlblt\\pnf2\\pnindent0{\\pntxtb\\'B7}}\\fi-284\\li284\\f0 "
        "Stan\\f1\\par\r\n"
        "\\pard\\f0 \\f1\\pard\\li142\\ul\\f0 Komentarz\\ulnone :\\par\r\n"
        "Za\\'bf\\'f3\\'b3\\'e6 \\u378? \\{ok\\} ęą 🙂\\par\r\n\\pard\\f0 \\f1\\par\r\n\\par }";
    EXPECT_EQ(RtfToSimpleHtml(history), "<B>pon. 5 maja 2026  [ Jan &lt;Kowalski&gt; ]</B><BR>"
                                        "Dokonano zmian:<BR>"
                                        "<li>Stan</li>"
                                        "<U>Komentarz</U>:<BR>"
                                        "Zażółć ź {ok} ęą 🙂<BR>");
    EXPECT_EQ(RtfToSimpleHtml("zwykły\ntekst <1>"), "zwykły<BR>tekst &lt;1&gt;");
}
