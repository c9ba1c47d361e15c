#include "CompanyLogo.h"

#include "framework/props/Files.h"
#include "platform/reports/TReport.h"

const TSetting<bool> LogoOnTheRight("Wydruki", "Logo po prawej", false);
const TSetting<int> LogoWidth("Wydruki\\Logo", "Logo na wydrukach - szerokosc", 0);
const TSetting<int> LogoHeight("Wydruki\\Logo", "Logo na wydrukach - wysokosc", 0);
static const TSetting<QString> LogoFile("", "Logo na wydrukach", "LogoGif.bmp");

QString PrintedLogo()
{
    const QString file = FindReportFile(LogoFile(), false, true);
    return QFile::exists(file) ? file : QString();
}

static void Mirror(TReportView &view, double width)
{
    const auto turn = [](TTextLook::THAlign &align) {
        if (align == TTextLook::Left || align == TTextLook::Right)
            align = align == TTextLook::Left ? TTextLook::Right : TTextLook::Left;
    };
    view.Left = width - view.Right();
    if (auto *const memo = qobject_cast<TMemoView *>(&view))
        turn(memo->Look.HAlign);
    else if (auto *const picture = qobject_cast<TPictureView *>(&view))
        turn(picture->HAlign);
}

void PlaceLogo(TReport &report)
{
    const auto length = [](const TSetting<int> &setting, double usual) {
        const int own = setting();
        return own > 0 ? own * ReportCm / 100 : usual;
    };
    for (TPictureView *const logo : report.findChildren<TPictureView *>()) {
        auto *const band = qobject_cast<TReportBand *>(logo->parent());
        if (!band || band->Kind != TReportBand::ReportTitle || logo->Left != 0 || logo->File != u"[V_Logo]")
            continue;
        const double wider = length(LogoWidth, logo->Width) - logo->Width,
                     higher = length(LogoHeight, logo->Height) - logo->Height, right = logo->Right();
        const QList<TReportView *> views = ReportChildren<TReportView>(band);
        double width = 0;
        for (TReportView *const view : views) {
            width = std::max(width, view->Right());
            if (view->Left >= right) {
                view->Left += wider;
                view->Width -= wider;
            }
        }
        logo->Width += wider;
        logo->Height += higher;
        band->Height += std::max(higher, 0.0);
        if (LogoOnTheRight())
            for (TReportView *const view : views)
                Mirror(*view, width);
    }
}
