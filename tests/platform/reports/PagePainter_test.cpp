#include <QTemporaryDir>

#include <platform/reports/PagePainter.h>

namespace {

QString Shown(const QString &text, double width, double height, bool wrap = false)
{
    TTextLook look;
    look.WordWrap = wrap;
    return TTypesetter::Fit(look, {width, height}, text).Text;
}

/// Where the ink of a text begins and ends, in dots.
std::pair<int, int> InkOf(const QString &text, TTextLook::THAlign align)
{
    TPreparedPages pages;
    TPrintedLook look;
    look.HAlign = align;
    look.Decimals = 3;
    TPreparedPage page{200, 20};
    page.Items.push_back({TPageItem::TKind::Text, pages.AddLook(look), 0, 0, 200, 20, text});
    pages.AddPage(page);
    const QImage image = pages.ToImage(0, 960);
    int first = image.width(), last = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qGray(image.pixel(x, y)) < 128)
                first = std::min(first, x), last = std::max(last, x);
    return {first, last};
}

} // namespace

TEST(PagePainter, ATextTooLongIsShortenedButNeverANumber)
{
    const QString name = "Ościeżnica regulowana z opaskami i uszczelką";
    EXPECT_EQ(Shown(name, 400, 15), name);
    EXPECT_TRUE(Shown(name, 120, 15).endsWith("…")) << Shown(name, 120, 15).toStdString();
    EXPECT_EQ(Shown(name, 120, 50, true), name);
    EXPECT_TRUE(Shown(name, 120, 32, true).startsWith("Ościeżnica regulowana"))
        << Shown(name, 120, 32, true).toStdString();
    EXPECT_TRUE(Shown(name, 120, 32, true).endsWith("…"));

    const QString number = "1 234 567,89";
    EXPECT_EQ(Shown(number, 100, 15), number);
    EXPECT_EQ(Shown(number, 60, 15), number); // in smaller letters
    EXPECT_EQ(Shown(number, 25, 15), "##");
    EXPECT_EQ(Shown("1 234 567,89", 25, 60, true), "##");
    EXPECT_EQ(Shown("12, 13, 14, 15", 40, 60, true), "12, 13, 14, 15");
}

TEST(PagePainter, PointsStandBelowEachOther)
{
    const auto whole = InkOf("12", TTextLook::Decimal), one = InkOf("12,5", TTextLook::Decimal),
               three = InkOf("12,125", TTextLook::Decimal), right = InkOf("12,125", TTextLook::Right);
    EXPECT_NEAR(whole.first, one.first, 1);
    EXPECT_NEAR(whole.first, three.first, 1);
    EXPECT_NEAR(three.second, right.second, 1);
    EXPECT_GT(InkOf("2,5", TTextLook::Decimal).first, one.first);
}

TEST(PagePainter, FramesOfNeighboursAreSingleLines)
{
    TPreparedPages pages;
    TPrintedLook look;
    look.Frame = TReportLook::All;
    const int cell = pages.AddLook(look);
    TPreparedPage page{300, 300};
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 3; ++column)
            page.Items.push_back({TPageItem::TKind::Text, cell, column * 33.33f, row * 14.17f, 33.33f, 14.17f});
    const QList<TPageLines> lines = LinesOf(pages, page);
    ASSERT_EQ(lines.size(), 1);
    EXPECT_EQ(lines[0].Lines.size(), 5 + 4);
}

TEST(PagePainter, ADrawingBringsNoOtherFiles)
{
    const QTemporaryDir folder;
    QImage photo(2, 2, QImage::Format_RGB32);
    photo.fill(Qt::red);
    ASSERT_TRUE(photo.save(folder.filePath("obcy.png")));
    const QString drawing = "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' "
                            "width='9' height='9'><rect width='9' height='9'/>%1</svg>";
    EXPECT_FALSE(ReadPicture(drawing.arg("").toUtf8()).isNull());
    EXPECT_TRUE(
        ReadPicture(
            drawing.arg("<image width='9' height='9' xlink:href='" + folder.filePath("obcy.png") + "'/>").toUtf8())
            .isNull());
}

TEST(PagePainter, TheQuickHeightIsThatOfTheTextAsItIsSet)
{
    TTextLook look;
    look.WordWrap = true;
    for (const QString text : {"", "Śruba M8×20 (ocynk)", "a\nb", "a\tb", "f) f' r\" TT", "Ωμέγα 你好"})
        for (double width = 10; width < 130; width += 0.5)
            ASSERT_EQ(TTypesetter::HeightOf(look, text, width), TTypesetter::Measure(look, text, width).height())
                << text.toStdString() << ' ' << width;
}
