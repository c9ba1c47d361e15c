#include "TTypeStyle.h"

#include "Colours.h"
#include "TDBGridMT.h"

/// Styles are drawn for type of ten points; their measures follow the screen by themselves.
static qreal Scale()
{
    return qMax(1.0, QApplication::font().pointSizeF() / 10);
}

/// Hints and links follow the colours of the windows, whatever those are.
void TTypeStyle::polish(QPalette &palette)
{
    QProxyStyle::polish(palette);
    const QColor base = palette.color(QPalette::Base);
    palette.setColor(QPalette::PlaceholderText, HintColour(palette));
    palette.setColor(QPalette::Link, LegibleOn(base, palette.color(QPalette::Link)));
    palette.setColor(QPalette::ToolTipBase, base);
    palette.setColor(QPalette::ToolTipText, palette.color(QPalette::Text));
}

void TTypeStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                               const QWidget *widget) const
{
    // Tables of datasets paint the whole of each cell themselves.
    if (element != PE_PanelItemViewRow || !qobject_cast<const TDBGridMT *>(widget))
        QProxyStyle::drawPrimitive(element, option, painter, widget);
}

int TTypeStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                          QStyleHintReturn *returnData) const
{
    // Else a menu opened by its key takes the focus, and what "copy" and "cut" in it are for is no longer selected.
    // And the wheel scrolls: it chooses nothing in a list that it happens to pass, or that was chosen from just now.
    return hint == SH_MenuBar_AltKeyNavigation || hint == SH_ComboBox_AllowWheelScrolling
               ? 0
               : QProxyStyle::styleHint(hint, option, widget, returnData);
}

int TTypeStyle::pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const
{
    const int usual = QProxyStyle::pixelMetric(metric, option, widget);
    switch (metric) {
    case PM_SmallIconSize:
    case PM_LargeIconSize:
    case PM_ButtonIconSize:
    case PM_ToolBarIconSize:
    case PM_IndicatorWidth:
    case PM_IndicatorHeight:
    case PM_ExclusiveIndicatorWidth:
    case PM_ExclusiveIndicatorHeight:
    case PM_ScrollBarExtent:
    case PM_ButtonMargin:
    case PM_TabBarTabHSpace:
    case PM_TabBarTabVSpace:
        return qRound(usual * Scale());
    default:
        return usual;
    }
}

QSize TTypeStyle::sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &size,
                                   const QWidget *widget) const
{
    constexpr int narrowestButton = 80;
    QSize result = QProxyStyle::sizeFromContents(type, option, size, widget);
    if (type == CT_PushButton)
        result.setWidth(qMax(result.width(), qRound(narrowestButton * Scale())));
    // As high as the buttons that may stand beside the menus.
    if (type == CT_MenuBarItem)
        result.rheight() += qRound(6 * Scale());
    return result;
}
