#include <QVariantList>

#include "framework/props/ObjectText.h"

#include "StoredTypes.h"

static void Arrange(TTestLayout &layout)
{
    layout.Title = "Ceny d'Arc";
    layout.Height = -5;
    layout.Zoom = 1.5;
    layout.Limit = *TDecimal::Parse(u"1234.50");
    layout.Since = QDate(2026, 12, 26);
    layout.Order = TTestLayout::soDescending;
    layout.Options = TTestLayout::loColors | TTestLayout::loSums;
    layout.SQL = {"SELECT *", "", "FROM towrng"};
    layout.Picture = "PNG";
    layout.Style.Size = 12;
    layout.TitleStyle.Bold = true;
    layout.Secret = "hasło";
    layout.Columns.Add()->FieldName = "symbol";
    layout.Columns[0].DataType = ftString;
    layout.Columns.Add()->Width = 5;
}

static const QString Arranged = "object Layout1: TTestLayout\r\n"
                                "  Title = 'Ceny d'#39'Arc'\r\n"
                                "  Height = -5\r\n"
                                "  Zoom = 1.5\r\n"
                                "  Limit = 12345000c\r\n"
                                "  Since = 46382d\r\n"
                                "  Order = soDescending\r\n"
                                "  Options = [loColors, loSums]\r\n"
                                "  SQL.Strings = (\r\n"
                                "    'SELECT *'\r\n"
                                "    ''\r\n"
                                "    'FROM towrng')\r\n"
                                "  Picture = {504E47}\r\n"
                                "  Style.Size = 12\r\n"
                                "  TitleStyle.Bold = True\r\n"
                                "  Columns = <\r\n"
                                "    item\r\n"
                                "      FieldName = 'symbol'\r\n"
                                "      DataType = ftString\r\n"
                                "    end\r\n"
                                "    item\r\n"
                                "      Width = 5\r\n"
                                "    end>\r\n"
                                "end\r\n";

TEST(ObjectText, SaysWhatDiffersFromANewObjectAndReadsItBack)
{
    TTestLayout layout;
    EXPECT_EQ(ComponentToText(&layout), "object Layout1: TTestLayout\r\nend\r\n");
    Arrange(layout);
    EXPECT_EQ(ComponentToText(&layout), Arranged);

    TTestLayout other;
    other.Columns.Add()->FieldName = "goes away";
    TextToComponent(&other, Arranged);
    EXPECT_EQ(ComponentToText(&other), Arranged);
    EXPECT_EQ(other.Limit, layout.Limit);
    EXPECT_EQ(other.Secret, "");
}

TEST(ObjectText, AnEmptiedCollectionStaysEmpty)
{
    struct TWithColumn : TTestLayout
    {
        TWithColumn() { Columns.Add()->FieldName = "nazwa"; }
    } layout;
    layout.Columns.Clear();
    layout.Title = "";
    layout.SQL.clear();
    const QString text =
        "object Layout1: TTestLayout\r\n  Title = ''\r\n  SQL.Strings = ()\r\n  Columns = <>\r\nend\r\n";
    TWithColumn other;
    other.SQL = {"SELECT 1"};
    TextToComponent(&other, text);
    EXPECT_EQ(other.Columns.Count(), 0);
    EXPECT_EQ(other.Title, "");
    EXPECT_EQ(other.SQL, QStringList());
}

TEST(ObjectText, EveryTextReadsBackExactly)
{
    for (const QString &text : TroublesomeTexts) {
        TTestLayout layout, other;
        layout.Title = text;
        layout.SQL = {text, "", text};
        layout.Columns.Add()->Value = text;
        const QString stored = ComponentToText(&layout);
        TextToComponent(&other, QString::fromUtf8(stored.toUtf8()));
        EXPECT_EQ(other.Title, text) << stored.toStdString();
        EXPECT_EQ(other.SQL, layout.SQL) << stored.toStdString();
        EXPECT_EQ(other.Columns[0].Value, QVariant(text)) << stored.toStdString();
    }
}

TEST(ObjectText, ValuesOfAnyTypeKeepTheirType)
{
    const QVariantList values{5,
                              5'000'000'000LL,
                              5.0,
                              1e300,
                              0.1,
                              true,
                              QDate(2026, 2, 28),
                              QDateTime(QDate(2026, 2, 28), QTime(0, 0)),
                              QDateTime(QDate(1850, 2, 28), QTime(23, 59, 59, 999)),
                              QTime(14, 30, 15),
                              QVariant::fromValue(*TDecimal::Parse(u"0.123456")),
                              QVariant()};
    TTestLayout layout, other;
    for (const QVariant &value : values)
        layout.Columns.Add()->Value = value;
    TextToComponent(&other, ComponentToText(&layout));
    for (int i = 0; i < values.size(); ++i) {
        EXPECT_EQ(other.Columns[i].Value, values[i]);
        EXPECT_EQ(other.Columns[i].Value.typeId(), values[i].typeId()) << i;
    }
}

TEST(ObjectText, LongTextsGoOverSeveralLines)
{
    TTestLayout layout;
    layout.Title = QString(100, 'x');
    EXPECT_EQ(ComponentToText(&layout), "object Layout1: TTestLayout\r\n  Title = \r\n    '" + QString(64, 'x') +
                                            "' +\r\n    '" + QString(36, 'x') + "'\r\nend\r\n");
}

TEST(ObjectText, ReadsTextsOfOlderVersions)
{
    const struct
    {
        const char *Stored, *Text;
    } cases[] = {
        {"'abc'#243''", "abcó"},    // one way of writing a Polish letter
        {"'MIELEC''Ó'", "MIELECÓ"}, // another: runs side by side
        {"'MIELEC''ÓW''Ó'#13#10", "MIELECÓWÓ\r\n"},
        {"'it''s'", "it's"},
        {"#55357#56898' '#261", "🙂 ą"},
        {"\r\n    'a' +\r\n    'b'", "ab"},
    };
    for (const auto &[stored, text] : cases) {
        TTestLayout layout;
        TextToComponent(&layout,
                        QString("inherited Layout1: TTestLayout [3]\n  Left = 8\n  title = %1\nend").arg(stored));
        EXPECT_EQ(layout.Title, text) << stored;
    }
}

TEST(ObjectText, ADamagedTextChangesNothing)
{
    for (qsizetype length = 0; length < Arranged.size() - 5; ++length) {
        TTestLayout layout;
        EXPECT_THROW(TextToComponent(&layout, Arranged.left(length)), EPropsError) << length;
        EXPECT_EQ(ComponentToText(&layout), "object Layout1: TTestLayout\r\nend\r\n");
    }
    TTestLayout layout;
    EXPECT_THROW(TextToComponent(&layout, "object A: B\n" + QString("Columns = <item ").repeated(100'000)),
                 EPropsError);
}

TEST(ObjectText, AValueThatMakesNoSenseLeavesThePropertyAlone)
{
    TTestLayout layout;
    TextToComponent(&layout, "object Layout1: TTestLayout\n"
                             "  Height = 99999999999\n"
                             "  Zoom = 'wide'\n"
                             "  Order = soSideways\n"
                             "  Since = 'kiedyś'\n"
                             "  Options = [loSums, loGone]\n"
                             "  Secret = 'from outside'\n"
                             "  Title = 'nowy'\n"
                             "end\n");
    EXPECT_EQ(layout.Height, 100);
    EXPECT_EQ(layout.Zoom, 1);
    EXPECT_EQ(layout.Order, TTestLayout::soNone);
    EXPECT_EQ(layout.Since, QDate());
    EXPECT_EQ(layout.Options, TTestLayout::loSums);
    EXPECT_EQ(layout.Secret, "");
    EXPECT_EQ(layout.Title, "nowy");
}

TEST(ObjectText, OneTextHoldsSeveralObjects)
{
    TTestLayout first, tenth;
    first.setObjectName("Grid1");
    first.Title = "pierwszy\r\nend";
    tenth.setObjectName("Grid10");
    tenth.Title = "dziesiąty";
    const QString text = ComponentToText(&tenth) + ComponentToText(&first);
    EXPECT_EQ(WithoutObject(text, &first), ComponentToText(&tenth));
    EXPECT_EQ(WithoutObject(text, &tenth), ComponentToText(&first));

    TTestLayout window;
    EXPECT_FALSE(LoadComponentFromObjectText(&window, text));
    EXPECT_TRUE(LoadComponentFromObjectText(&window, text, "Grid1"));
    EXPECT_EQ(window.Title, first.Title);
    EXPECT_EQ(window.objectName(), "Layout1");

    const QString renamed = EnsureObjectTextHeader(ComponentToText(&tenth), &window);
    EXPECT_TRUE(LoadComponentFromObjectText(&window, renamed));
    EXPECT_EQ(window.Title, tenth.Title);
    EXPECT_EQ(EnsureObjectTextHeader(renamed, &window), renamed);
}

TEST(ObjectText, OwnedComponentsFollowWhenAskedFor)
{
    TTestLayout window;
    auto *const filters = new TTestLayout(&window);
    filters->setObjectName("SQBFilters");
    filters->Height = 7;
    const QString text = ComponentToText(&window, true);
    EXPECT_EQ(text,
              "object Layout1: TTestLayout\r\n  object SQBFilters: TTestLayout\r\n    Height = 7\r\n  end\r\nend\r\n");
    filters->Height = 1;
    TextToComponent(&window, text);
    EXPECT_EQ(filters->Height, 7);
}
