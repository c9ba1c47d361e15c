#include "framework/data/SqlWork.h"
#include "framework/lists/TFDBChild.h"
#include "masterdata/GUI_Verolan.h"
#include "masterdata/contractors/D_Kontrahent.h"
#include "masterdata/contractors/F_DBCKontrahent.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/goods/D_Towary.h"
#include "masterdata/goods/F_DBCTowary.h"
#include "masterdata/persons/D_HR.h"
#include "masterdata/persons/F_DBCHR.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestScreen.h"

namespace {

/// Persons, contractors and goods from their lists, by keyboard alone.
class TEditors : public testing::Test
{
protected:
    TEditors()
    {
        for (TModuleBase *const module : Modules)
            module->Create();
    }
    ~TEditors() override
    {
        std::for_each(std::rbegin(Modules), std::rend(Modules), [](TModuleBase *module) { module->Destroy(); });
    }

    /// Adds, changes and deletes a record: its fields are entered one after another.
    void GoRound(TFDBChild *list, const QList<std::pair<QString, QString>> &fields, const QString &shown)
    {
        TTestMain main(list);
        TDataSet &rows = *list->Shell()->GetDataSet();
        const int before = rows.RecordCount();
        TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
            EXPECT_EQ(QStringList(), DoubleKeys(card));
            for (const auto &[field, text] : fields)
                TTestCard::Enter(card, field, text);
            TTestCard::Save(card);
        });
        EXPECT_EQ(rows.RecordCount(), before + 1);
        EXPECT_TRUE(rows[shown]->AsString().startsWith(fields.first().second)) << "the list stands on the new record";

        TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
            TTestCard::Enter(card, fields.first().first, "ZZ zmiana");
            TTestCard::Save(card);
        });
        EXPECT_TRUE(rows[shown]->AsString().startsWith("ZZ zmiana"));

        User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Tak"); });
        TTestUser::TurnTo(main);
        TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
        EXPECT_EQ(rows.RecordCount(), before);
    }

    /// Every page at the usual size of type and at the double, with TEST_PICTURES set.
    void Draw(int place, const QVariant &key)
    {
        const QFont usual = QApplication::font();
        for (const int scale : {1, 2}) {
            QFont font = usual;
            font.setPointSizeF(usual.pointSizeF() * scale);
            QApplication::setFont(font);
            QTimer::singleShot(50, [&] {
                auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget());
                card->resize(1400, 900);
                auto *const pages = card->findChild<QTabWidget *>();
                for (int page = 0; page < pages->count(); ++page) {
                    pages->setCurrentIndex(page);
                    QTest::qWait(20);
                    const QString name = QString("%1-%2x%3.png").arg(card->GetStoredId()).arg(page + 1).arg(scale);
                    card->grab().save(qEnvironmentVariable("TEST_PICTURES") + "/" + name);
                }
                card->close();
            });
            TPlaces::Place(place)->ModifyItem(key, omEdit);
        }
        QApplication::setFont(usual);
    }

    TTestLogin Login;
    TTestUser User;
    const QList<TModuleBase *> Modules = MasterdataModules();
};

TEST_F(TEditors, Persons)
{
    GoRound(new TFDBCHR, {{"Nazwisko", "Żuraw"}, {"Imie1", "Helena"}}, "NazwiskoImie");
}

TEST_F(TEditors, Contractors)
{
    GoRound(new TFDBCKontrahent, {{"nazwa", "Żuraw i Synowie"}, {"Symbol", "ŻURAW"}, {"NazwaMiasta", "Wrocław"}},
            "nazwa");
}

TEST_F(TEditors, Goods)
{
    GoRound(new TFDBCTowary, {{"Nazwa", "Zawiesie linowe"}, {"Symbol", "ZAW.1"}, {"jednostka", "szt"}}, "Nazwa");
}

TEST_F(TEditors, ContactsEnteredInACardStandBelowItsList)
{
    TTestMain main(new TFDBCHR);
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        DHR->ShellEKontakty.Append();
        DHR->ShellEKontakty["adres"]->SetValue("600 100 200");
        TTestCard::Save(card);
    });
    EXPECT_TRUE(DHR->ShellKontakty.Locate("adres", "600 100 200"));
}

TEST_F(TEditors, EveryCardFitsASmallScreen)
{
    int cards = 0;
    QTimer look;
    look.callOnTimeout([&] {
        QWidget *const window = QApplication::activeModalWidget();
        if (qobject_cast<TEData *>(window)) {
            ++cards;
            EXPECT_EQ(TooLargeForSmallScreens(*window), QStringList());
            window->close();
        }
    });
    look.start(20);
    for (const TAppNode &node : AppCenter->Nodes())
        if (IDBPlacesPersistant *const place = TPlaces::Place(node.SysId); place && place->GetEditShell())
            place->ModifyItem({}, omNew);
    EXPECT_GT(cards, 20);
}

TEST_F(TEditors, Pictures)
{
    if (qEnvironmentVariableIsEmpty("TEST_PICTURES"))
        return;
    Draw(siKontrahent, SqlWork->GetValue("SELECT GUID FROM kontrah WHERE dostawca = 1 ORDER BY idn LIMIT 1"));
    Draw(siTowary, SqlWork->GetValue("SELECT GUID FROM TowrNg WHERE usluga = 0 ORDER BY idn LIMIT 1"));
    Draw(siHR, SqlWork->GetValue("SELECT GUID FROM osoby WHERE rodzaj = 1 ORDER BY idn LIMIT 1"));
}

} // namespace
