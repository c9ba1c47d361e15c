#include "../tools/TTestTools.h"
#include "crm/events/C_CommisionKinds.h"
#include "framework/lists/TFDBChild.h"
#include "platform/data/TDataSetProvider.h"
#include "production/shipping/C_Kolie.h"
#include "production/shipping/C_Spedycja.h"
#include "production/shipping/E_KolieToPrzekazy_Wizard.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "production/transfers/E_Kontrola_KompletnosciDlg.h"
#include "production/transfers/E_PrzekazyMWWizard.h"
#include "production/transfers/F_DBCPrzekazyMW.h"
#include "production/transfers/R_ShopFloorPapers.h"
#include "reports/print/TRCallPresentRep.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestTable.h"

namespace {

/// The foreman of W-1. The columns (sub-order P-101/1/1) are half done.
class TTransfersStory : public TTestTools
{
protected:
    TTransfersStory() : TTestTools("mistrz") {}

    /// Number, status and pieces of a transfer.
    static QString Transfer(const char *number)
    {
        return Answer({"SELECT CONCAT_WS(' ', PodRodzaj, `Status`, ROUND(pr_ilosc)) FROM v_crm_live "
                       "WHERE Rodzaj = 14 AND nrwewn = ?",
                       number});
    }

    /// Elements of the columns for which W-1 still owes details.
    static int Incomplete()
    {
        SqlWork->ExecSQL({"CALL pr_Kompletacja_GetView(2, 3, ?, '', '', '')", SubOrder("P-101/1/1")});
        return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM temp_pr_kompletacja_elementy");
    }

    /// From the first step to the one behind the kind of transfer; begins with W-1, and goes to W-2.
    static void LeadToDetails(QDialog &wizard, const QString &number, int kind = 1)
    {
        Next(wizard), Next(wizard), Next(wizard);
        while (kind-- > 0)
            TTestUser::Key(wizard, Qt::Key_Down);
        TTestUser::Key(wizard, Qt::Key_Tab);
        TTestUser::Type(wizard, number);
        Next(wizard);
    }

    QString Order = SubOrder("P-101/1/1");
};

TEST_F(TTransfersStory, TheControlShowsEveryPageAndTheTransferItWasOpenedFor)
{
    Person.Expect([](QDialog &control) {
        auto *const pages = control.findChild<QTabWidget *>();
        EXPECT_EQ(TooLargeForSmallScreens(control).join('\n'), "");
        for (int page = 0; page < 6; ++page) {
            pages->setCurrentIndex(page);
            WaitForPause(control);
            TTestUser::TakePicture(control);
            EXPECT_TRUE(ListOf<TFRGridView>(control).Shell()->HasRecords()) << page;
        }
        EXPECT_EQ(DoubleKeys(control).join(' '), "");
        TTestUser::Press(control, "OK");
    });
    EXPECT_TRUE(ExecuteKontrola_Kompletnosci(Order));

    const QString transfer = Answer("SELECT GUID FROM crm_commisions WHERE nrwewn = 'E/2'");
    Person.Expect([&](QDialog &control) {
        EXPECT_EQ(ListOf(control).Rows["nrwewn"]->AsString(), "E/2");
        EXPECT_EQ(control.findChild<QTabWidget *>()->isTabVisible(0), false);
        TTestUser::TakePicture(control);
        TTestUser::Press(control, "Anuluj");
    });
    EXPECT_FALSE(ExecuteKontrola_Kompletnosci(Order, csTransfer, transfer));
}

TEST_F(TTransfersStory, TheForemanHandsOnDetailsUntilNoElementIsIncomplete)
{
    EXPECT_GT(Incomplete(), 0);
    Person.Expect([&](QDialog &wizard) {
        LeadToDetails(wizard, "D/4");
        GoTo(wizard, "Element_Symbol", "SS-4");
        Person.Expect([](QDialog &pieces) {
            TTestUser::Key(pieces, Qt::Key_A, Qt::ControlModifier);
            TTestUser::Type(pieces, "3"); // of 4
            TTestUser::Press(pieces, "OK");
        });
        TTestUser::Key(wizard, Qt::Key_F6);
        TTestUser::TurnTo(wizard);
        TTestUser::Press(wizard, "< Wróć"); // to look at the date
        Next(wizard);
        ExpectTold(Person, "Czy drukować przekaz ?", "Nie");
        TTestUser::Press(wizard, "Zakończ"); // Enter is for the table
    });
    EXPECT_TRUE(ExecutePrzekazyMWWizard(Order));
    EXPECT_EQ(Transfer("D/4"), "4 1 3");

    Person.Expect([&](QDialog &wizard) {
        LeadToDetails(wizard, "D/5");
        TTestUser::Key(wizard, Qt::Key_T, Qt::ControlModifier | Qt::ShiftModifier);
        const auto setStatus = [&](int status) { // a colleague's, who ends the sub-order and begins it again
            SqlWork->ExecSQL({"UPDATE crm_commisions SET `Status` = ? WHERE GUID = ?", status, Order});
        };
        setStatus(csFinished);
        ExpectTold(Person, "w tym czasie zamknięto");
        TTestUser::Press(wizard, "Zakończ");
        WaitForErrors();
        EXPECT_EQ(Transfer("D/5"), "");
        setStatus(csInProgress);
        ExpectTold(Person, "Czy drukować przekaz ?", "Nie");
        TTestUser::Press(wizard, "Zakończ"); // Enter is for the table
    });
    EXPECT_TRUE(ExecutePrzekazyMWWizard(Order));
    EXPECT_EQ(Incomplete(), 0);

    // He has counted wrong, and corrects the line in the list of transfers.
    TTestClerk::Next<TFDBChild> list([&](TFDBChild &window) {
        ASSERT_TRUE(window.Shell()->Locate("nrwewn", "D/4"));
        TTestCard::With([&] { TTestUser::Key(window, Qt::Key_E, Qt::ControlModifier); },
                        [this](TEData &card) {
                            EXPECT_SOON(qobject_cast<QTableView *>(card.focusWidget()));
                            TTestUser::Type(card, "-1");
                            TTestUser::Key(card, Qt::Key_Return);
                            TTestUser::TakePicture(card);
                            // A colleague has seen the same, and was quicker.
                            const TDataSet &lines = *card.findChild<TGridList *>()->DataSet();
                            TSaveScope save(*SqlWork->GetConnection());
                            SqlWork->ExecSQL({"CALL pr_PMW_Change_Line(?, -1, 0, '')", lines["GUID"]->Value()});
                            save.Commit();
                            ExpectTold(Person, "2 szt. zamiast 3, po zapisaniu 1", "Nie");
                            TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
                            TTestUser::TurnTo(card);
                            TTestUser::Key(card, Qt::Key_F5);
                            EXPECT_EQ(lines["Ilosc_Curr"]->AsDecimal(), 1);
                            TTestUser::Type(card, "0");
                            TTestUser::Key(card, Qt::Key_Return);
                            TTestCard::Save(card);
                        });
        window.close();
    });
    ShowPrzekazyMWList(Order);
    EXPECT_EQ(Transfer("D/4"), "4 1 2");
    EXPECT_EQ(Incomplete(), 1);
}

TEST_F(TTransfersStory, AConfirmedTransferIsOnlyReadAndOthersTellHowMuchTheyTake)
{
    for (const auto &[number, isConfirmed] : {std::pair("D/1", true), {"D/3", false}}) {
        const QString transfer = Answer({"SELECT GUID FROM crm_commisions WHERE nrwewn = ?", number});
        TTestCard::With([&] { TPlaces::Place(siPrzekazyMW)->ModifyItem(transfer, omEdit); },
                        [&](TEData &card) {
                            EXPECT_SOON(qobject_cast<QTableView *>(card.focusWidget()));
                            EXPECT_EQ(TTestUser::Sees(card, "już zatwierdzony"), isConfirmed) << number;
                            TTestUser::Type(card, "1"); // all are on it
                            TTestUser::Key(card, Qt::Key_Return);
                            TTestUser::TakePicture(card);
                            EXPECT_EQ(TTestUser::Sees(card, "od -2 do 0 szt."), !isConfirmed) << number;
                            for (int escape = 0; escape < 3 && card.isVisible(); ++escape) // the cell first
                                TTestUser::Key(card, Qt::Key_Escape);
                        });
    }
}

TEST_F(TTransfersStory, DetailsAreChosenByWorkCentreOrByTheirLastOperation)
{
    for (const int kind : {2, 3}) {
        Person.Expect([&](QDialog &wizard) {
            LeadToDetails(wizard, "D/6", kind);
            EXPECT_TRUE(ListOf(wizard).Rows.HasRecords());
            Next(wizard);
            EXPECT_TRUE(ListOf(wizard).Rows.FindField("TobSymbol"));
            TTestUser::TakePicture(wizard);
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); }); // what was typed is lost
            TTestUser::Press(wizard, "Anuluj");
        });
        EXPECT_FALSE(ExecutePrzekazyMWWizard(Order));
    }
}

TEST_F(TTransfersStory, MassesOfTheStoreAreCorrected)
{
    Person.Expect([](QDialog &wizard) {
        Next(wizard);
        for (const char *const text : {"KM/1", "", "-12,5", "Ważenie partii"}) {
            TTestUser::Type(wizard, text);
            TTestUser::Key(wizard, Qt::Key_Tab);
        }
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(ExecuteKorektaMasWizard(Order));
    EXPECT_EQ(Answer("SELECT CONCAT_WS(' ', DivisionGUIDFrom, ilosc + 0, ROUND(masa, 1), opis) FROM v_pr_moved "
                     "WHERE nrwewn = 'KM/1'"),
              "MWG 0.000000 -12.5 Ważenie partii");

    TShellE_PrzekazyMW correction;
    const QString guid = Answer("SELECT GUID FROM crm_commisions WHERE nrwewn = 'KM/1'");
    for (const bool isChangedMeanwhile : {true, false}) {
        ASSERT_TRUE(correction.OpenForKeyWithDetails(guid, omEdit));
        correction.EditIfNeeded();
        correction["masa"]->SetValue(-20);
        if (isChangedMeanwhile) {
            SqlWork->ExecSQL("UPDATE pr_przesuniecie_mw SET masa = -15 WHERE opis = 'Ważenie partii'");
            EXPECT_THROW(correction.ApplyChanges(), EUpdateConflict);
            correction.CancelChanges();
        } else {
            EXPECT_TRUE(correction.ApplyChanges());
        }
    }
    EXPECT_EQ(Answer("SELECT ROUND(masa) FROM v_pr_moved WHERE nrwewn = 'KM/1'"), "-20");

    // From one to the next; no others have these fields.
    const TSqlText other = "SELECT ROUND(masa, 1) FROM v_pr_moved WHERE nrwewn = 'K/1'";
    const QString before = Answer(other);
    TTestClerk::Next<TFDBChild> list([&](TFDBChild &window) {
        ASSERT_TRUE(window.Shell()->Locate("nrwewn", "KM/1"));
        TTestCard::With([&] { TTestUser::Key(window, Qt::Key_E, Qt::ControlModifier); },
                        [](TEData &card) {
                            for (int step = 0; step < 2; ++step)
                                TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
                            EXPECT_SOON(TTestUser::Sees(card, "Nr K/1"));
                            TTestUser::Type(card, "-33");
                            TTestUser::TakePicture(card);
                            TTestCard::Save(card);
                        });
        window.close();
    });
    ShowPrzekazyMWList(Order);
    EXPECT_EQ(Answer(other), before);
}

TEST_F(TTransfersStory, ParcelsAreLoadedAndTheDeliveryNoteNamesWhatTheyHold)
{
    // A parcel of what is left of S-2
    TShellEKolieNg parcel;
    parcel.Context = SqlWork->GetValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", Order});
    ASSERT_TRUE(parcel.OpenForKeyWithDetails({}, omNew));
    EXPECT_EQ(parcel["Nr_kolii"]->AsString(), "2");
    TShellEKolieNg other; // of a second packer
    other.Context = parcel.Context;
    ASSERT_TRUE(other.OpenForKeyWithDetails({}, omNew));
    parcel.Content.AddObject(Hall(3010200));
    parcel.Content.AddObject(Hall(3010200)); // is there already
    ASSERT_EQ(parcel.Content.GetDataSet()->RecordCount(), 1);
    parcel.Content.EditIfNeeded();
    for (const double wrong : {8., -1., 2.5})
        EXPECT_THROW(parcel.Content["Ile_Tob"]->SetValue(wrong), EError) << wrong;
    parcel.Content["Ile_Tob"]->SetValue(5);
    parcel.Content.Post();
    EXPECT_EQ(parcel.Objects.FreePieces(Hall(3010200)), 2);
    parcel.Content.AddObject(Hall(3010300));
    parcel.Content.EditIfNeeded();
    parcel.Content["Ile_Tob"]->SetValue(0); // taken out again
    EXPECT_TRUE(parcel.ApplyChanges());
    EXPECT_EQ(parcel.Content.GetDataSet()->RecordCount(), 1);
    const QString key = parcel.KeyValueAsString();
    EXPECT_TRUE(other.ApplyChanges());
    EXPECT_EQ(parcel["Nr_kolii"]->AsString() + " " + other["Nr_kolii"]->AsString(), "2 3");

    // Of seven there are two left: whoever has packed more hears of it, and sees how many.
    other.Content.AddObject(Hall(3010200));
    EXPECT_EQ(other.Content["Ile_Tob"]->AsDecimal(), 7) << "as it was when he began";
    EXPECT_THROW(other.ApplyChanges(), EDatabaseError);
    EXPECT_EQ(other.Objects.FreePieces(Hall(3010200)), -5);
    other.Content.EditIfNeeded();
    other.Content["Ile_Tob"]->SetValue(1);
    other.Content.Post();
    other.RefreshRecord();
    EXPECT_EQ(other.Objects.FreePieces(Hall(3010200)), 1);
    other.CancelChanges();
    other.RefreshRecord();
    EXPECT_EQ(other.Objects.FreePieces(Hall(3010200)), 2);

    // It shows what the server has summed up, and so can be saved again.
    EXPECT_EQ(parcel["Ilosc"]->AsDecimal(), 5);
    parcel.EditIfNeeded();
    parcel["masa_realna"]->SetValue(4000);
    EXPECT_TRUE(parcel.ApplyChanges());

    // The drawing changes while somebody packs: a piece weighs what it says now.
    for (const auto &[pieces, change] : {std::pair(4, 10), {5, -10}}) {
        SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc_J = Ilosc_J + ? WHERE GUID = ?", change, Hall(3010200)});
        parcel.Content.EditIfNeeded();
        parcel.Content["Ile_Tob"]->SetValue(pieces);
        EXPECT_TRUE(parcel.ApplyChanges());
        EXPECT_EQ(Answer({"SELECT GROUP_CONCAT(p.masa_nominalna - ROUND(p.Ile_Tob * t.Ilosc_J, 6)) + 0 FROM "
                          "pr_kolie_po p JOIN pr_tob t ON t.GUID = p.TobGUID WHERE p.GUID_Ng = ?",
                          key}),
                  "0");
    }
    EXPECT_EQ(parcel["masa_realna"]->AsDecimal(), parcel["masa_nominalna"]->AsDecimal()) << "weighed before";

    // Perhaps only the list was wrong.
    parcel.Interactive = true;
    for (const auto &[pieces, answer] : {std::pair(4, "Tak"), {5, "Nie"}}) {
        parcel.EditIfNeeded();
        parcel["masa_realna"]->SetValue(4000);
        ASSERT_TRUE(parcel.ApplyChanges());
        parcel.Content.EditIfNeeded();
        parcel.Content["Ile_Tob"]->SetValue(pieces);
        ExpectTold(Person, "którą już zważono: 4 000 kg", answer);
        ASSERT_TRUE(parcel.ApplyChanges());
        EXPECT_EQ(parcel["masa_realna"]->AsDecimal() == 4000, pieces == 4);
    }
    parcel.Interactive = false;

    TShellEKolieNg stale; // a colleague has it open while it is loaded
    ASSERT_TRUE(stale.OpenForKeyWithDetails(key, omEdit));

    // What nobody has handed over to the store rides all the same when its department has closed the sub-order.
    SqlWork->ExecSQL({"UPDATE crm_div_links SET `Status` = 1, Date_close = CURRENT_DATE - INTERVAL 1 DAY "
                      "WHERE commisionGUID = ?",
                      Order});

    TShellESpedycja shipment, later;
    ASSERT_TRUE(later.OpenForKeyWithDetails(CreateShipmentCommission(Order), omEdit));
    later.Parcels.AttachParcel(key, true);
    ASSERT_TRUE(shipment.OpenForKeyWithDetails(CreateShipmentCommission(Order), omEdit));
    shipment.Parcels.AttachParcel(key, true);
    shipment.Extension.EditIfNeeded();
    shipment.Extension["nr_wz"]->SetValue("WZ-77");
    EXPECT_TRUE(shipment.ApplyChanges());
    EXPECT_EQ(
        Answer({"SELECT CONCAT(ROUND(SUM(ilosc)), ' ', COUNT(DISTINCT GUID_Ng)) FROM v_pr_moved WHERE GUID_WZ = ?",
                shipment.KeyValue()}),
        "10 3"); // three into the store from W-3, two that still were in W-2, and all out of it

    RCallPresentRep.Create();
    const QTemporaryDir folder;
    const QString where = "PrintMode=HTML;ExportFilename=wz;OutputPath=" + folder.path();
    for (const TShopFloorPaper &paper : ShipmentPapers()) {
        EXPECT_TRUE(RCallPresentRep->PresentObject(paper.Scenario, shipment.KeyValue(), where));
        QString text;
        for (const QFileInfo &file : QDir(folder.path()).entryInfoList({"wz*"}, QDir::Files)) {
            QFile page(file.filePath());
            if (page.open(QFile::ReadOnly))
                text += QString::fromUtf8(page.readAll());
            page.remove();
        }
        EXPECT_TRUE(text.contains("WZ-77")) << qPrintable(paper.Scenario);
        EXPECT_EQ(text.contains("S-2"), !paper.Scenario.startsWith("PR_WZM3")) << qPrintable(paper.Scenario);
        EXPECT_FALSE(text.contains("T_")) << qPrintable(paper.Scenario); // a word without a translation
    }

    // It rides on one of them alone.
    EXPECT_THROW(later.ApplyChanges(), EDatabaseError);
    later.RefreshRecord();
    EXPECT_FALSE(later.Parcels.LocateKey(key));
    later.EditIfNeeded();
    later["StartTime"]->SetValue(QDate::currentDate().addDays(12));
    EXPECT_TRUE(later.ApplyChanges());
    EXPECT_EQ(Answer({"SELECT DATEDIFF(Data, CURRENT_DATE) + DATEDIFF(EndTime, CURRENT_DATE) FROM crm_commisions "
                      "WHERE GUID = ?",
                      later.KeyValue()}),
              "24");

    // What rides on a shipment is closed for its parcel.
    stale.Content.EditIfNeeded();
    stale.Content["Ile_Tob"]->SetValue(4);
    stale.Content.Post();
    EXPECT_THROW(stale.ApplyChanges(), EError);
    EXPECT_TRUE(parcel.OpenForKeyWithDetails(key, omEdit));
    EXPECT_TRUE(parcel.IsShipped());
}

} // namespace
