#include "platform/forms/Mnemonics.h"

#include "platform/forms/TFormView.h"

/// The captions of a window as they are after every one has got a key.
static QStringList Assigned(const TFormElement &form)
{
    QString text;
    TFormView view(form);
    AssignMnemonics(&view);
    QStringList captions;
    for (const QLabel *label : view.findChildren<QLabel *>())
        captions += label->text();
    for (const QTabBar *tabs : view.findChildren<QTabBar *>())
        for (int i = 0; i < tabs->count(); ++i)
            captions += tabs->tabText(i);
    return captions;
}

TEST(Mnemonics, GivenKeysStayTheOthersFindAFreeLetter)
{
    QString text;
    const auto field = [&](const char *caption) { return Input(text, caption); };

    EXPECT_EQ(Assigned(Form{field("&Nazwa:"), field("&Numer:"), field("Nip:"), field("Ślad:")}),
              (QStringList{"&Nazwa:", "N&umer:", "N&ip:", "Ś&lad:"}));
    EXPECT_EQ(Assigned(Form{field("A && B:"), field("AB:"), field("A:")}), (QStringList{"&A && B:", "A&B:", "A:"}));
    // Pages are seen one at a time.
    EXPECT_EQ(Assigned(Form{Pages{Page("&1 Dane", field("Ulica:")), Page("&2 Adres", field("Ulica:"))}}),
              (QStringList{"&Ulica:", "&Ulica:", "&1 Dane", "&2 Adres"}));
}

TEST(Mnemonics, AButtonWithAKeyOfItsOwnKeepsIt)
{
    QWidget window;
    QPushButton search("Szukaj...", &window), close("Zamknij", &window);
    search.setShortcut(Qt::Key_F9);
    AssignMnemonics(&window);
    EXPECT_EQ(search.shortcut(), QKeySequence(Qt::Key_F9));
    EXPECT_EQ(close.text(), "&Zamknij");
}
