#include "framework/props/TPropsContainer.h"
#include "framework/props/TPropsStorage.h"
#include "framework/props/TStoredContainer.h"

#include "StoredTypes.h"

class TTestStored : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(bool Lines MEMBER Lines)
public:
    Q_INVOKABLE explicit TTestStored(QObject *owner = nullptr) : TStoredComponent(owner) { setObjectName("Grid1"); }

    QString Title;
    bool Lines = true;
};

TEST(TStoredComponent, ReturnsToTheProgramsOwnSettings)
{
    TTestStored grid;
    grid.Title = "Lista towarów"; // as the window sets it up
    grid.Lines = false;
    const QString own = grid.GetPropsText();

    grid.RestoreInitialProps(); // nothing was loaded yet
    EXPECT_EQ(grid.GetPropsText(), own);

    int loaded = 0, restored = 0;
    QObject::connect(&grid, &TTestStored::AfterSetProps, [&] { ++loaded; });
    QObject::connect(&grid, &TTestStored::AfterRestoreInitialProps, [&] { ++restored; });
    TTestStored users;
    users.Title = "Moje";
    grid.SetPropsText(users.GetPropsText());
    EXPECT_EQ(grid.Title, "Moje");
    EXPECT_TRUE(grid.Lines) << "what a text leaves out is as in a new object";
    EXPECT_EQ(loaded, 1);

    grid.RestoreInitialProps();
    EXPECT_EQ(grid.GetPropsText(), own);
    EXPECT_EQ(restored, 1);
}

TEST(TStoredComponent, ADamagedTextChangesNothing)
{
    TTestStored grid;
    grid.Title = "Lista";
    for (const char *const text : {"", "object Grid1: TTestStored\n  Title = 'x", "\x01\x02", "<FORM/>"})
        grid.SetPropsText(text);
    EXPECT_EQ(grid.Title, "Lista");
}

TEST(TStoredComponent, ReadsIniTextOfOlderVersions)
{
    TTestStored grid;
    grid.SetPropsText("[StoredSection]\r\nGrid1_Title=Stare\r\nGrid1_Lines=False\r\n");
    EXPECT_EQ(grid.Title, "Stare");
    EXPECT_FALSE(grid.Lines);
}

TEST(TStoredComponent, KeepsChosenPropertiesOfOtherComponents)
{
    struct TSearch : TStoredComponent
    {
        QLineEdit Edit;
        void RegisterStoredProps(TPropsStorage &storage) override { storage.Add(&Edit, "text"); }
    } search, other;
    search.Edit.setObjectName("EFraza");
    other.Edit.setObjectName("EFraza");
    search.Edit.setText("śruba M8");
    other.SetPropsText(search.GetPropsText());
    EXPECT_EQ(other.Edit.text(), "śruba M8");
}

TEST(TStoredComponent, AContainerKeepsSeveralComponentsApart)
{
    TTestStored grid1, grid10;
    grid10.setObjectName("Grid10");
    grid1.Title = "pierwszy";
    grid10.Title = "dziesiąty";
    TStoredContainer container;
    container.StoreComponent(&grid10);
    container.StoreComponent(&grid1);
    grid1.Title = "zmieniony";
    container.StoreComponent(&grid1);

    TStoredContainer loaded;
    loaded.SetPropsText(container.GetPropsText());
    grid1.Title = grid10.Title = "";
    loaded.RestoreComponent(&grid1);
    loaded.RestoreComponent(&grid10);
    EXPECT_EQ(grid1.Title, "zmieniony");
    EXPECT_EQ(grid10.Title, "dziesiąty");

    TTestStored stranger;
    stranger.setObjectName("Grid");
    stranger.Title = "własny";
    loaded.RestoreComponent(&stranger);
    EXPECT_EQ(stranger.Title, "własny");
    loaded.SetPropsText(loaded.GetPropsText().left(60));
    loaded.RestoreComponent(&grid10);
    EXPECT_EQ(grid10.Title, "dziesiąty");
}

TEST(TStoredComponent, AWindowsControlsComeBackAsTheUserLeftThem)
{
    struct TWindow : QWidget
    {
        QWidget Panel{this};
        QComboBox View{this};
        TPropsContainer Props;
        TWindow()
        {
            Panel.setObjectName("PanelDolny");
            Panel.resize(300, 80);
            View.addItems({"Wszystkie", "Moje"});
            Props.setObjectName("PropsContainer1");
        }
        void Apply()
        {
            Props.ItemOfControl(&Panel)->ApplyToControl(csBounds | csVisible | csActive, &Panel);
            TPropsContainerItem *const view = Props.ItemOfControl(&View);
            if (!view->IsNew)
                View.setCurrentIndex(view->IndexA);
        }
    } first, second;

    first.Apply();
    EXPECT_EQ(first.Panel.size(), QSize(300, 80)) << "nothing kept yet: the window's own state stays";
    EXPECT_FALSE(first.Panel.isHidden() && first.Panel.testAttribute(Qt::WA_WState_ExplicitShowHide));

    first.Panel.hide();
    first.Panel.resize(300, 120);
    first.Props.ItemOfControl(&first.Panel)->ReadFromControl(csBounds | csVisible, &first.Panel);
    first.Props.ItemByName("qcombobox")->IndexA = 1;
    EXPECT_EQ(first.Props.Items()->Count(), 2);

    second.Props.SetPropsText(first.Props.GetPropsText());
    second.Apply();
    EXPECT_TRUE(second.Panel.isHidden());
    EXPECT_EQ(second.Panel.height(), 120);
    EXPECT_EQ(second.View.currentText(), "Moje");
}

#include "TStoredComponent_test.moc"
