#include "platform/forms/Mnemonics.h"

#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>

#include "platform/forms/TFormView.h"
#include "support/TTestUser.h"

/// The captions of a window as they are after every one has got a key.
static QStringList Assigned(const TFormElement &form)
{
    QVariantMap values{{"sztuk", 5}};
    TFormView view(form, nullptr, ValuesOf(values));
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
    bool isTemporary = false;
    EXPECT_EQ(Assigned(Form{Input(isTemporary, "Tymczasowa"), field("Termin:")}), (QStringList{"&Termin:"}));
    EXPECT_EQ(Assigned(Form{Shown("sztuk", "Do wykonania:"), field("Data:")}).join("|").count("&"), 1);
    // Pages are seen one at a time.
    EXPECT_EQ(Assigned(Form{Pages{Page("&1 Dane", field("Ulica:")), Page("&2 Adres", field("Ulica:"))}}),
              (QStringList{"&Ulica:", "&Ulica:", "&1 Dane", "&2 Adres"}));
}

TEST(Mnemonics, AButtonKeepsTheKeyThatItHas)
{
    QWidget window;
    QPushButton search("Szukaj...", &window), other("Nowe", &window);
    search.setShortcut(Qt::Key_F9);
    AssignMnemonics(&window);
    EXPECT_EQ(search.shortcut(), QKeySequence(Qt::Key_F9));
    EXPECT_EQ(other.text(), "&Nowe");
}

TEST(Mnemonics, EveryEntryOfAMenuHasALetter)
{
    QMenu menu;
    for (const char *const entry : {"Usuń", "&Ustaw", "Dodaj\tCtrl+D", "Dodaj"})
        menu.addAction(QString::fromUtf8(entry));
    menu.popup({});
    QStringList entries;
    for (const QAction *const entry : menu.actions())
        entries += entry->text();
    EXPECT_EQ(entries, (QStringList{"U&suń", "&Ustaw", "&Dodaj\tCtrl+D", "D&odaj"}));
}

TEST(Mnemonics, ALetterOpensOneMenu)
{
    QMainWindow window;
    for (const char *const menu : {"&Dane", "&Dla zaznacz.", "&Widok"})
        window.menuBar()->addMenu(QString::fromUtf8(menu));
    AssignMnemonics(&window);
    QStringList menus;
    for (const QAction *const menu : window.menuBar()->actions())
        menus += menu->text();
    EXPECT_EQ(menus, (QStringList{"&Dane", "Dla &zaznacz.", "&Widok"}));
}

TEST(Mnemonics, ALetterWithAltIsNeverTyped)
{
    QString buyer = "SERWERY";
    TFormView view(Form{Input(buyer, "&Nabywca:")});
    view.show();
    view.FocusFirst();
    for (const Qt::Key key : {Qt::Key_M, Qt::Key_N, Qt::Key_7})
        TTestUser::Key(view, key, Qt::AltModifier);
    EXPECT_TRUE(view.TakeOver());
    EXPECT_EQ(buyer, "SERWERY");
}
