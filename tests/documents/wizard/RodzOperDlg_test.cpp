#include "documents/wizard/E_RodzOperDlg.h"

#include <QtTest/QTest>

#include "documents/register/C_Operacje.h"
#include "documents/wizard/TPickList.h"
#include "framework/props/TDRegOvra.h"
#include "support/TTestDocuments.h"

namespace {

class TNewDocumentWizard : public TTestDocuments
{
protected:
    using TTestDocuments::TTestDocuments;

    /// One step: the list in front offers these numbers (any, when none are given), and she goes down to that one.
    struct TStep
    {
        const char *List;
        int Chosen;
        QList<int> Offered = {};
    };
    static void Take(QDialog &wizard, const TStep &step)
    {
        auto *const list = dynamic_cast<TPickList *>(wizard.focusWidget());
        ASSERT_TRUE(list && list->objectName() == step.List) << step.List;
        QList<int> offered;
        for (int line = 0; line < list->Count(); ++line)
            offered += list->topLevelItem(line)->data(0, Qt::UserRole).toInt();
        EXPECT_TRUE(step.Offered.isEmpty() || offered == step.Offered) << testing::PrintToString(offered);
        TTestUser::Key(wizard, Qt::Key_Home);
        for (int line = 0; line < offered.indexOf(step.Chosen); ++line)
            TTestUser::Key(wizard, Qt::Key_Down);
        EXPECT_EQ(list->Chosen(-1), step.Chosen);
        TTestUser::TakePicture(wizard);
        TTestUser::Key(wizard, Qt::Key_Return);
    }
    /// These are all the steps there are.
    void Go(const QList<TStep> &steps)
    {
        Person.Expect([=](QDialog &wizard) {
            for (const TStep &step : steps)
                Take(wizard, step);
            EXPECT_FALSE(wizard.isVisible());
            wizard.hide();
        });
    }

    TNgTransact Start{.Kind = dkFaktura, .SourceWarehouse = 1, .TargetWarehouse = 1};
};

class TWizardOfWorkshop : public TNewDocumentWizard
{
protected:
    TWizardOfWorkshop() : TNewDocumentWizard("mistrz") {}
};

TEST_F(TNewDocumentWizard, AnInvoiceAsksOnlyWhereItsGoodsComeFrom)
{
    Start.Kind = dkWZ;
    Go({{"LVGrupaOperacji", dgSales},
        {"LVOperacje", dkFaktura, {0, 1, 2, 50, 69, 80, 105}},
        {"GLMagFrom", 3, {1, 2, 3, 4, 5, 6, 201}}});
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, TradeDocGroups), dkFaktura);
    EXPECT_EQ(std::tuple(Start.SourceWarehouse, Start.TargetWarehouse, Start.Currency, *Start.Temporary),
              std::tuple(3, 0, 0, 0));
}

TEST_F(TNewDocumentWizard, TheSameKeysMakeTheSameKindWhateverRowIsCurrent)
{
    for (const auto &[typed, proposed] : {std::pair("sprz", int(dkFaktura)), {"", int(dkRachunek)}}) {
        Start.Kind = dkRachunek;
        Person.Expect([&](QDialog &wizard) {
            for (const char letter : std::string_view(typed))
                QTest::keyClick(wizard.focusWidget(), letter);
            TTestUser::Key(wizard, Qt::Key_Return);
            Take(wizard, {"LVOperacje", dynamic_cast<TPickList &>(*wizard.focusWidget()).Chosen()});
            Take(wizard, {"GLMagFrom", 3});
        });
        EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, TradeDocGroups), proposed) << typed;
    }
}

TEST_F(TNewDocumentWizard, ACurrencyIsAnsweredByItsSymbol)
{
    for (const auto &[typed, currency] : {std::pair("usd", 840), {"pln", 0}}) {
        Person.Expect([&](QDialog &wizard) {
            Take(wizard, {"LVOperacje", 81});
            for (const char letter : std::string_view(typed)) // each where the one before has led to
                QTest::keyClick(wizard.focusWidget(), letter);
            TTestUser::Key(wizard, Qt::Key_Return);
            Take(wizard, {"GLMagTo", 2});
        });
        EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgPurchases}), 81);
        EXPECT_EQ(Start.Currency, currency);
    }
}

TEST_F(TNewDocumentWizard, AWarehouseTypedTooEarlyIsNoCurrency)
{
    Person.Expect([](QDialog &wizard) {
        Take(wizard, {"LVOperacje", 81});
        TTestUser::Type(wizard, "3");
        TTestUser::Key(wizard, Qt::Key_Return);
        EXPECT_TRUE(wizard.findChild<QWidget *>("GLObca")->isVisible());
        wizard.reject();
    });
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgPurchases}), -1);
}

TEST_F(TNewDocumentWizard, OneEnterTakesTheProposedCurrency)
{
    Person.Expect([](QDialog &wizard) {
        Take(wizard, {"LVOperacje", 81});
        TTestUser::Key(wizard, Qt::Key_Down);
        TTestUser::Key(wizard, Qt::Key_Return);
        Take(wizard, {"GLMagTo", 2});
    });
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgPurchases}), 81);
    EXPECT_EQ(Start.Currency, 978);
}

TEST_F(TNewDocumentWizard, APurchaseAbroadAsksForItsCurrencyAndAnInvoiceForItsBasis)
{
    SettingsRegistry->WriteBool("PytajoFVdoPZ", true, "OPNGINFOPATH");
    Person.Expect([](QDialog &wizard) {
        Take(wizard, {"LVOperacje", 81});
        TTestUser::Key(wizard, Qt::Key_Down); // in a currency
        TTestUser::Key(wizard, Qt::Key_Tab);
        Take(wizard, {"GLWaluty", 840});
        TTestUser::Key(wizard, Qt::Key_Down); // for a receipt; chosen last on its page, and not lost
        TTestUser::TakePicture(wizard);
        TTestUser::Key(wizard, Qt::Key_Return);
        Take(wizard, {"GLMagTo", 2});
    });
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgPurchases}), 81);
    EXPECT_EQ(std::tuple(Start.Currency, Start.FromWZ, Start.SourceWarehouse, Start.TargetWarehouse),
              std::tuple(840, true, 0, 2));
}

TEST_F(TNewDocumentWizard, DifferencesAreFoundWhereADeliveryCameIn)
{
    Go({{"LVOperacje", dkRoznicaDostawy}, {"GLMagTo", 2}});
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgPurchases}), dkRoznicaDostawy);
    EXPECT_EQ(std::tuple(Start.SourceWarehouse, Start.TargetWarehouse), std::tuple(0, 2));
}

TEST_F(TWizardOfWorkshop, ATransferStaysWithinItsClassOfWarehouses)
{
    SqlWork->ExecSQL("UPDATE Magazyny SET pozabilans = IdnMagazynu IN (4, 5)");
    SqlWork->ExecSQL("INSERT INTO operdoc_typy (rodzaj, typ, nazwa) VALUES (9, 7, 'Na budowę')");
    // He may issue nothing but warehouse documents, so he is not asked for a group.
    Go({{"LVOperacje", dkMM}, {"GLRodzajTyp", 7, {0, 7}}, {"GLMagFrom", 2}, {"GLMagTo", 3, {1, 3, 6, 201}}});
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, TradeDocGroups), dkMM);
    EXPECT_EQ(std::tuple(Start.KindType, Start.SourceWarehouse, Start.TargetWarehouse), std::tuple(7, 2, 3));

    Go({{"LVOperacje", dkMM}, {"GLRodzajTyp", 0}, {"GLMagFrom", 4}});
    ExecuteRodzajOperacjiDlg(Start, TradeDocGroups);
    EXPECT_EQ(Start.TargetWarehouse, 5) << "the only one";
    SqlWork->ExecSQL("UPDATE Magazyny SET pozabilans = 0");
}

TEST_F(TNewDocumentWizard, ABankDocumentTakesTheCurrencyOfItsAccount)
{
    Go({{"LVOperacje", 36}, {"GLKasy", 2, {1, 2, 3}}});
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgBank}), 36);
    EXPECT_EQ(std::tuple(Start.CashDesk, Start.Currency, Start.SourceWarehouse), std::tuple(2, 978, 0));
}

TEST_F(TNewDocumentWizard, NothingBeginsWithoutACashDeskOrAKind)
{
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = 1");
    Person.Expect([](QDialog &wizard) { Take(wizard, {"LVOperacje", dkKP}); });
    const auto told = [this](const QString &text) {
        Person.Expect([=](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, text));
            message.reject();
        });
    };
    told("Nie posiadasz uprawnień do żadnej kasy.");
    EXPECT_EQ(ExecuteRodzajOperacjiDlg(Start, {dgCash}), -1);
    told("Brak włączonej widoczności operacji");
    EXPECT_EQ(ExecuteChooseKindDlg(Start, {6}), -1) << "the company does not use it";
    EXPECT_EQ(Start.Kind, dkFaktura);
}

TEST_F(TNewDocumentWizard, TheKindAloneCanBeAskedFor)
{
    Go({{"LVOperacje", dkWZ, {0, 1, 10}}});
    EXPECT_EQ(ExecuteChooseKindDlg(Start, {dkParagon, dkFaktura, dkWZ}), dkWZ);
    EXPECT_EQ(Start.SourceWarehouse, 1);
}

TEST_F(TNewDocumentWizard, TheEnterOfAMistypedNameTakesNothing)
{
    Person.Expect([](QDialog &wizard) {
        TTestUser::Type(wizard, "zx");
        TTestUser::Key(wizard, Qt::Key_Return);
        EXPECT_TRUE(wizard.isVisible());
        TTestUser::Key(wizard, Qt::Key_Return);
        EXPECT_FALSE(wizard.isVisible()) << "he has been told";
        wizard.hide();
    });
    EXPECT_EQ(ExecuteChooseKindDlg(Start, {dkParagon, dkFaktura, dkWZ}), dkFaktura);
}

} // namespace
