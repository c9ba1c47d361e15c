#include "framework/data/SqlWork.h"
#include "platform/reports/TReportPreview.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"
#include "support/TTestMenu.h"
#include "support/Waits.h"

namespace {

class TNewCustomer : public TTestMasterdata
{
protected:
    TNewCustomer() : TTestMasterdata("biuro") {}

    /// With the card that opens above those that are there.
    static void InNextCard(const std::function<void()> &open, const std::function<void(TEData &window)> &work)
    {
        QWidget *const below = QApplication::activeModalWidget();
        QTimer timer;
        timer.callOnTimeout([&] {
            auto *const window = qobject_cast<TEData *>(QApplication::activeModalWidget());
            if (!window || window == below)
                return;
            timer.stop();
            TTestUser::TurnTo(*window);
            work(*window);
            if (window->isVisible()) {
                TTestUser::TakePicture(*window);
                ADD_FAILURE() << "left open: " << qPrintable(window->windowTitle());
                window->hide();
            }
        });
        timer.start(20);
        open();
        EXPECT_FALSE(timer.isActive()) << "nothing opened";
        if (below)
            TTestUser::TurnTo(*below);
    }
    static void Write(TEData &card, const char *field, const QString &text)
    {
        TTestCard::Enter(card, field, text);
        TTestUser::Key(card, Qt::Key_Tab);
    }
    void Answer(const QString &seen, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, seen)) << qPrintable(seen);
            TTestUser::Press(dialog, button);
        });
    }
    void AddPerson(TEData &card, const QString &surname, const QString &name)
    {
        Person.Expect([=](QDialog &wizard) {
            TTestUser::Type(wizard, surname);
            TTestUser::Key(wizard, Qt::Key_Return);
            TTestUser::Type(wizard, name);
            for (int step = 0; step < 12 && wizard.isVisible(); ++step)
                TTestUser::Key(wizard, Qt::Key_Return);
        });
        InNextCard([&] { TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier); }, TTestCard::Save);
    }
};

TEST_F(TNewCustomer, WasThereAlreadyIsMergedAndGetsHisTerms)
{
    const TTestModules printing({&RAutoPresentRep});
    TTestMain main(AppCenter->Find(siKontrahent)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siKontrahent);

    TTestCard::With(main, Qt::Key_N, [&](TEData &card) {
        Write(card, "Symbol", "HALE");
        Write(card, "nazwa", "Hale i Magazyny");
        Write(card, "nip", "895-938-27-37");
        EXPECT_TRUE(TTestUser::Sees(card, "HALMET")) << "she overlooks it";
        TTestUser::Key(card, Qt::Key_5, Qt::AltModifier);
        Write(card, "W_ulica", "Magazynowa 8");
        Write(card, "W_ZipCode", "25-565");

        Answer("należy zapisać", "Tak");
        Answer("Czy mimo to zapisać dane?", "Tak");
        InNextCard([&] { TTestUser::Press(card, "Rachunki bankowe"); },
                   [](TEData &accounts) {
                       Write(accounts, "NazwaKonta", "Inwestycyjny");
                       Write(accounts, "NrRachunku", "96 9990 0012 0000 0000 0000 0001");
                       TTestCard::Save(accounts);
                   });

        TTestUser::Key(card, Qt::Key_8, Qt::AltModifier);
        AddPerson(card, "Dźwigarek", "Olgierd");
        AddPerson(card, "Płatwińska", "Bożena");
        TTestCard::Save(card);
    });
    ASSERT_EQ(list["Symbol"]->AsString(), "HALE");

    Person.Expect([&](QDialog &wizard) {
        Answer("Halmet Hale i Magazyny", "Tak");
        TTestUser::Key(wizard, Qt::Key_Return);
    });
    ChooseFromDataMenu(main, {"Scalenie kontrahentów"});
    ASSERT_EQ(list["Symbol"]->AsString(), "HALMET");
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(W_ulica) FROM kontrah WHERE nip = '8959382737'"),
              "Magazynowa 8")
        << "nor is the empty card found by it";
    EXPECT_EQ(SqlWork->GetStringValue("SELECT firma FROM osoby WHERE Nazwisko = 'Dźwigarek'"),
              list["nazwa"]->AsString());

    Person.Expect([](QDialog &choice) {
        const auto &reports = *choice.findChild<QAbstractItemView *>();
        for (int step = 0; step < 20 && !reports.currentIndex().data().toString().contains("z kontaktami"); ++step)
            TTestUser::Key(choice, Qt::Key_Down);
        TTestUser::Key(choice, Qt::Key_Return);
    });
    Person.Expect([](QDialog &preview) {
        for (const char *const text : {"Halmet Hale", "Dźwigarek", "Płatwińska", "Inwestycyjny", "Rachunek podstawowy"})
            EXPECT_TRUE(preview.findChild<TReportPreview *>()->Find(text)) << text;
        TTestUser::TakePicture(preview);
        TTestUser::Key(preview, Qt::Key_Escape);
    });
    ChooseFromDataMenu(main, {"Podgląd wydruku"});
    ExpectBooksInOrder();
}

} // namespace
