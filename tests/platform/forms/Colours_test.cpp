#include "platform/forms/Colours.h"

TEST(Colours, AreLegibleOnLightAndDarkDesktops)
{
    for (const QPalette &palette : {QPalette(QColor(0xef, 0xef, 0xef)), QPalette(QColor(0x31, 0x36, 0x3b))}) {
        const QColor base = palette.color(QPalette::Base);
        EXPECT_GE(Contrast(HintColour(palette), palette.color(QPalette::Window)), 4.5);
        for (const QColor &colour : {QColor(Qt::red), QColor(Qt::yellow), QColor(Qt::gray), QColor(Qt::darkBlue),
                                     QColor(Qt::black), QColor(Qt::white), UnsavedGround}) {
            SCOPED_TRACE(qPrintable(colour.name() + " on " + base.name()));
            const QColor ground = GroundOf(palette, colour);
            EXPECT_GE(Contrast(LegibleOn(base, colour), base), 4.5);
            EXPECT_GE(Contrast(LegibleOn(ground, colour), ground), 4.5);
            EXPECT_GE(Contrast(palette.color(QPalette::Text), ground), 4.5);
        }
        EXPECT_NE(GroundOf(palette, UnsavedGround), GroundOf(palette, ErrorGround));
    }
    EXPECT_EQ(LegibleOn(Qt::white, Qt::darkBlue), Qt::darkBlue) << "what can be read stays as it was chosen";
}
