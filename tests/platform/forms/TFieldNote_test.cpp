#include "platform/forms/TFieldNote.h"

#include "support/TTestUser.h"

namespace {

TEST(TFieldNote, WhoeverTypesAnewWhatWentNowhereReadsAllOfIt)
{
    const TShownMain main;
    QStringList values;
    for (int value = 1; value <= 150; ++value)
        values += QString("BLG-%1; 12,%1").arg(value, 4, 10, QChar('0'));
    for (const QString &value : values.mid(0, 30))
        TellUnplaced(main, value);
    TellUnplaced(main, values.mid(30).join("; "));
    QApplication::processEvents();
    const auto *const note = main.findChild<QLabel *>();
    ASSERT_TRUE(note);
    for (const QString &value : std::as_const(values))
        EXPECT_TRUE(note->text().contains(value)) << value.toStdString();
    EXPECT_TRUE(main.rect().contains(note->geometry()));
    EXPECT_GE(note->height(), note->heightForWidth(note->width()));
}

} // namespace
