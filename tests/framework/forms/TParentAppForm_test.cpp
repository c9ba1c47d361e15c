#include <QMenuBar>
#include <QStatusBar>

#include "framework/forms/TParentAppForm.h"

#include "framework/forms/IAppTree.h"
#include "framework/forms/TFChild.h"
#include "support/TTestUser.h"

namespace {

struct TChild : TFChild
{
    explicit TChild(int sysId) : TFChild("Child")
    {
        SetSysId(sysId);
        auto *const panel = new QWidget;
        AddSlide(panel, "Zadania");
        SetSidePanelVisible(false);
        SetNavigationPanel(Tree);
    }
    void InitView() override { ++Shown; }
    void DeactivateView() override { ++Left; }

    QPointer<QWidget> Tree = new QLabel("Zlecenia");
    int Shown = 0, Left = 0;
};

/// A program of two lists.
struct TMain : TParentAppForm, IAppTree
{
    TMain() : TParentAppForm("Main")
    {
        AppTree = this;
        setCentralWidget(ChildHost());
        Pane = new QWidget(this);
        new QVBoxLayout(Pane);
        SetSidePanel(Pane);
        SetLastMenu(Menu("Pomoc"));
    }
    ~TMain() override { AppTree = nullptr; }

    QString GetCaption(int sysId) const override { return sysId == 1000 ? "Kontrahenci" : "Towary"; }
    QIcon GetIcon(int) const override { return {}; }
    void ExecuteSysId(int sysId) override { OpenChildForSysId(sysId); }
    TFormMerge *FindChildForSysId(int sysId) override { return sysId == 1000 ? &*Contractors : &*Goods; }
    QWidget *DockFor(int sysId) override { return sysId == 1000 ? Pane : nullptr; }

    QStringList Menus() const
    {
        QStringList captions;
        for (const QAction *const menu : menuBar()->actions())
            captions += menu->text();
        return captions;
    }

    QPointer<TChild> Contractors = new TChild(1000), Goods = new TChild(1100);
    QWidget *Pane;
};

} // namespace

TEST(TParentAppForm, HoldsOneWindowAtATimeWithItsMenus)
{
    TMain main;
    TTestUser::TurnTo(main);
    main.ExecuteSysId(1000);
    EXPECT_TRUE(main.Contractors->isVisible());
    EXPECT_EQ((QStringList{"&Edycja", "&Widok", "Pomoc"}), main.Menus()) << "files and options are the program's own";

    main.ExecuteSysId(1100);
    EXPECT_TRUE(main.Goods->isVisible());
    EXPECT_FALSE(main.Contractors->isVisible());
    EXPECT_EQ(1, main.Contractors->Left);
    EXPECT_EQ(3, main.Menus().size());

    main.Goods->SetSidePanelVisible(true);
    EXPECT_FALSE(main.IsSidePanelVisible()) << "there is room for one panel on the left";
    main.Goods->SetSidePanelVisible(false);
    EXPECT_TRUE(main.IsSidePanelVisible()) << "it comes back";
    main.Goods->SetSidePanelVisible(true);
    main.SetSidePanelVisible(true);
    EXPECT_FALSE(main.Goods->IsSidePanelVisible());

    // A window that goes by itself leaves nothing behind.
    delete main.Goods;
    main.ExecuteSysId(1000);
    EXPECT_EQ(3, main.Menus().size());
    EXPECT_EQ(2, main.Contractors->Shown);
}

TEST(TParentAppForm, AWindowsPanelStandsInThePaneWhileThatShowsItsPlace)
{
    TMain main;
    TTestUser::TurnTo(main);
    const QPointer<QWidget> tree = main.Contractors->Tree;
    main.ExecuteSysId(1000);
    EXPECT_TRUE(tree->isVisible() && main.Pane->isAncestorOf(tree));
    main.SetSidePanelVisible(false);
    EXPECT_TRUE(tree->isVisible() && main.Contractors->isAncestorOf(tree)) << "it is never out of reach";
    main.SetSidePanelVisible(true);

    main.ExecuteSysId(1100);
    EXPECT_FALSE(tree->isVisible());
    EXPECT_TRUE(main.Goods->Tree->isVisible() && main.Goods->isAncestorOf(main.Goods->Tree));

    main.ExecuteSysId(1000);
    delete main.Contractors;
    EXPECT_FALSE(tree);
}

TEST(TParentAppForm, GoesBackAndForth)
{
    TMain main;
    for (const int place : {1000, 1100, 1100, 1000})
        main.ExecuteSysId(place);
    THistForm &history = main.History();
    EXPECT_EQ((QList<int>{1000, 1100, 1000}), history.Places());
    main.HistoryBack();
    main.HistoryBack();
    EXPECT_EQ(0, history.Index());
    EXPECT_FALSE(history.CanBack());
    main.HistoryForward();
    EXPECT_EQ(main.Goods, main.ActiveChild());

    QMenu ahead;
    main.SetHistoryMenu(&ahead, false);
    Q_EMIT ahead.aboutToShow();
    ASSERT_EQ(1, ahead.actions().size());
    EXPECT_EQ("Kontrahenci", ahead.actions()[0]->text());
    ahead.actions()[0]->trigger();
    EXPECT_EQ(2, history.Index());
}
