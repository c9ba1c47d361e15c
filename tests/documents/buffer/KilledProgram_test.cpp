#include "documents/buffer/D_OpngE.h"
#include "documents/buffer/E_OpngE.h"
#include "documents/buffer/E_OppoE.h"
#include "documents/register/C_Operacje.h"
#include "documents/register/F_DBCOperacje.h"
#include "platform/data/TSQLDataSet.h"
#include "support/RunApart.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestTable.h"

using namespace TTestClerk;

constexpr int Typed = 40;

/// Somebody at a workstation with the register of documents in front of her.
class OfficeDesk : public TTestDocuments
{
protected:
    void SetUp() override { Main.MergeChild(new TFDBCOperacje(TPlaces::Shell<TShellOperacje>(siSprzedaz))); }
    void PressNew()
    {
        TTestUser::TurnTo(Main);
        TTestUser::Key(Main, Qt::Key_N, Qt::ControlModifier);
    }

    TTestMain Main;
};

/// A program of its own, which the test below starts and which does not live to see the invoice saved.
class DoomedDesk : public OfficeDesk
{
};

TEST_F(DoomedDesk, DISABLED_TypesFortyPositions)
{
    ExpectWizard(Person, {"Sprzedaż towarów", "Faktura VAT", "1"});
    const Next<TEOpngE> header([](TEOpngE &window) {
        const Next<TEOppoE> typing([](TEOppoE &positions) {
            for (int position = 1; position <= Typed; ++position)
                Keys(positions, QString(position > 1 ? "\nBLACHA-%1\n%2\n10\n" : "BLACHA-%1\n%2\n10\n")
                                    .arg(position)
                                    .arg(position));
            EXPECT_SOON(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM oppo_e WHERE ilosc = ?", Typed})); // unfinished
            raise(SIGKILL);
        });
        Keys(window, "wielbud");
        WaitForPause(window);
        Keys(window, "\n");
        WaitForPause(window);
    });
    PressNew();
}

class SurvivingDesk : public OfficeDesk
{
protected:
    static void LetOneDie()
    {
        const TRunApart program("DoomedDesk.DISABLED_TypesFortyPositions");
        EXPECT_EQ(program.ExitCode, SIGKILL) << program.Said;
    }
};

TEST_F(SurvivingDesk, FinishesWhatADeadProgramHadBegun)
{
    TDSprzedaz bought;
    ASSERT_TRUE(
        bought.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 1}));
    for (int number = 1; number <= Typed; ++number)
        bought.AddPosition(NewGoods(QString("BLACHA-%1").arg(number)), 100, 5);
    ASSERT_TRUE(bought.GetDocObject().ApplyChanges());
    SqlWork->ExecSQL("UPDATE kontrah SET no_limit = 1 WHERE Symbol = 'WIELBUD'");
    const int before = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng");
    LetOneDie();
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng"), before); // nobody else has seen it

    const QStringList abandoned = TDOpngE::AbandonedDocuments();
    ASSERT_EQ(abandoned.size(), 1);
    EXPECT_TRUE(TDOpngE::DescribeAbandoned(abandoned[0]).contains("pozycji: 40"));
    Person.Expect([](QDialog &question) {
        for (const Qt::Key key : {Qt::Key_0, Qt::Key_Return, Qt::Key_R, Qt::Key_W, Qt::Key_Return, Qt::Key_Return})
            TTestUser::Key(question, key); // for the next document
        ASSERT_TRUE(question.isVisible());
        TTestUser::Key(question, Qt::Key_Down); // to finish it comes first
        TTestUser::Key(question, Qt::Key_Return);
    });
    const Next<TEOpngE> header([this](TEOpngE &window) {
        TTestUser::TurnTo(window);
        TTestUser::Type(window, "HUTHURT"); // for the next document, too
        ExpectTold(Person, "nie trafiło do żadnego pola");
        TTestCard::Save(window);
        EXPECT_TRUE(window.isVisible());
        window.findChild<TFormView *>()->GoTo("opis");
        TTestCard::Save(window);
    });
    PressNew();

    const auto invoice = SqlWork->OpenQuery("SELECT * FROM opng ORDER BY idn DESC LIMIT 1");
    ExpectValues(*invoice, "ilepoz=40 netto=8200 vat=1886 brutto=10086"); // (1 + ... + 40) x 10
    EXPECT_NE((*invoice)["nrdokfin"]->AsString(), "");
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM _ng_e_rec"), 0);
    ExpectBooksInOrder();
}

TEST_F(OfficeDesk, AsksOnceAboutWhatIsPutOff)
{
    TDOpngE begun;
    ASSERT_TRUE(begun.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    begun.AddPosition(NewGoods("BLACHA-0"), 2, 5);
    SqlWork->ExecSQL("DO RELEASE_ALL_LOCKS()"); // as the server does when the program has died
    Person.Expect([](QDialog &question) {
        for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Down, Qt::Key_Return}) // to begin a new one
            TTestUser::Key(question, key);
    });
    for (int time = 0; time < 2; ++time) {
        Person.Expect([](QDialog &wizard) {
            EXPECT_EQ(wizard.windowTitle(), "Wybór operacji");
            TTestUser::Press(wizard, "Anuluj");
        });
        PressNew();
    }
}
