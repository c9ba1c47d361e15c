#include "ReportPages.h"

#include <platform/reports/TReportPreview.h>

namespace {

/// A list of a thousand names, forty on a page.
struct TList
{
    TList()
    {
        for (int i = 1; i <= 1000; ++i)
            Rows.Add({QString("Nazwa %1").arg(i)});
        Report.AddDataSet(&Data);
        Report.LoadFromText(R"(<Report><Page TopMargin="8" BottomMargin="0">
            <Data DataSet="ds" Height="7"><Memo Name="MNazwa" Width="80" Height="7">[ds."nazwa"]</Memo></Data>
            <PageFooter Height="9"><Memo Width="80" Height="9">[Page]/[TotalPages] [V_Brak]</Memo></PageFooter></Page></Report>)");
        Preview.resize(900, 700);
        Preview.show();
    }

    TRows Rows{{{"nazwa", ftString}}};
    TDBReportDataSet Data{"ds", &Rows};
    TReport Report;
    TReportPreview Preview;
};

} // namespace

TEST(TReportPreview, ShowsTheFirstPageWhileTheOthersAreMade)
{
    TList list;
    QList<int> counts;
    QString firstFooter;
    QObject::connect(&list.Preview, &TReportPreview::PageChanged, [&] {
        if (!list.Preview.Pages())
            return;
        counts += list.Preview.Pages()->PageCount();
        if (counts.size() == 1)
            firstFooter = PageText(*list.Preview.Pages(), 0).section(u'\n', -1);
    });
    EXPECT_TRUE(list.Preview.Prepare(list.Report));
    EXPECT_EQ(counts.constFirst(), 1);
    EXPECT_EQ(counts.constLast(), 25);
    EXPECT_EQ(firstFooter, "1/… [V_Brak]");
    EXPECT_EQ(PageText(*list.Preview.Pages(), 0).section(u'\n', -1), "1/25 [V_Brak]");
    EXPECT_EQ(list.Preview.findChild<QLabel *>()->text(), "Nikt nie zna nazwy V_Brak, o którą pyta szablon.");
}

TEST(TReportPreview, CanBeCancelledAtTheFirstPage)
{
    TList list;
    QObject::connect(&list.Preview, &TReportPreview::PageChanged, &list.Preview, &TReportPreview::Cancel);
    EXPECT_FALSE(list.Preview.Prepare(list.Report));
    EXPECT_EQ(list.Preview.Pages()->PageCount(), 1);
}

TEST(TReportPreview, PeopleFindTheirWay)
{
    TList list;
    TReportPreview &preview = list.Preview;
    preview.Prepare(list.Report);
    EXPECT_EQ(preview.CurrentPage(), 1);
    EXPECT_TRUE(preview.Find("nazwa 99"));
    EXPECT_EQ(preview.CurrentPage(), 3);
    EXPECT_TRUE(preview.Find("nazwa 99")); // 990
    EXPECT_EQ(preview.CurrentPage(), 25);
    EXPECT_TRUE(preview.Find("nazwa 99", true));
    EXPECT_EQ(preview.CurrentPage(), 3);
    EXPECT_FALSE(preview.Find("nie ma"));

    preview.SetCurrentPage(10);
    for (const int percent : {200, 50, 100}) {
        preview.SetZoom(TReportPreview::Percent, percent);
        EXPECT_EQ(preview.ZoomPercent(), percent);
        EXPECT_EQ(preview.CurrentPage(), 10);
    }
    preview.SetZoom(TReportPreview::WholePage);
    EXPECT_LT(preview.ZoomPercent(), 70);
    EXPECT_EQ(preview.CurrentPage(), 10);

    QString object, text;
    QObject::connect(&preview, &TReportPreview::ObjectClicked, [&](const QString &name, const QString &shown) {
        object = name;
        text = shown;
    });
    preview.SetZoom(TReportPreview::Percent, 100);
    preview.SetCurrentPage(1);
    QMouseEvent click(QEvent::MouseButtonRelease, QPointF(90, 60), QPointF(90, 60), Qt::RightButton, Qt::NoButton, {});
    QCoreApplication::sendEvent(preview.viewport(), &click);
    EXPECT_EQ(object, "MNazwa");
    EXPECT_EQ(text, "Nazwa 1");
}
