#include "../tools/TTestTools.h"
#include "framework/lists/TFDBChild.h"
#include "platform/reports/TReportPreview.h"
#include "production/execution/D_KRz.h"
#include "reports/print/TRCallPresentRep.h"
#include "support/TTestClerk.h"

namespace {

const QString Girders = "P-101/1/2";

/// Somebody at work until his shift ends.
class TShift : public TTestTools
{
public:
    using TTestTools::TTestTools;

protected:
    /// An entry of the program in the main window.
    void OpenEntry(int sysId)
    {
        ASSERT_TRUE(IsNodeVisible(sysId));
        Main.emplace(AppCenter->Find(sysId)->NewWindow());
        TTestUser::TakePicture(*Main);
    }
    /// A large button of a desk, or a line of the menu that it opens.
    void PressDesk(const QString &caption, const QString &line = {})
    {
        TTestUser::TurnTo(*Main);
        for (QToolButton *const button : Main->findChildren<QToolButton *>())
            if (button->text().replace(u'\n', u' ') == caption) {
                ASSERT_TRUE(button->isVisible() && button->isEnabled()) << qPrintable(caption);
                if (line.isEmpty())
                    return button->click();
                for (QAction *const action : button->defaultAction()->menu()->actions())
                    if (action->text() == line)
                        return action->trigger();
            }
        ADD_FAILURE() << "no button " << qPrintable(caption);
    }
    void ExpectOrder()
    {
        Person.Expect([](QDialog &list) {
            TTestUser::Type(list, Girders);
            TTestUser::Key(list, Qt::Key_Return);
        });
    }
    void ExpectPreview(const QString &text)
    {
        Person.Expect([text](QDialog &preview) {
            auto *const pages = preview.findChild<TReportPreview *>();
            ASSERT_TRUE(pages) << qPrintable(preview.windowTitle());
            EXPECT_SOON(!pages->IsPreparing());
            EXPECT_TRUE(pages->Find(text)) << qPrintable(text);
            TTestUser::TakePicture(preview);
            TTestUser::Key(preview, Qt::Key_Escape);
        });
    }

private:
    void TestBody() override {}
};

class TTechnologistsShift : public TShift
{
public:
    TTechnologistsShift() : TShift("zcwik") {}

    /// Adds work that the drawings lacked.
    void WriteDeviationCard()
    {
        EXPECT_FALSE(IsNodeVisible(siMistrzowka));
        TTestCard::With([] { TPlaces::Place(siObun)->ModifyItem({}, omNew, SubOrder(Girders)); },
                        [](TEData &card) {
                            TTestCard::Enter(card, "nr_zmiany", "OD-7");
                            TTestCard::Enter(card, "Nazwa", "Dodatkowe żebra podpór");
                            TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
                            TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                            TTestClerk::Keys(card, "SP\n12\n\n");
                            TTestUser::TakePicture(card);
                            TTestUser::TurnTo(card);
                            TTestCard::Save(card);
                        });
        EXPECT_EQ(Answer("SELECT COUNT(*) FROM zmpo o JOIN pr_tob t ON t.GUID = o.TobGUID WHERE t.nr_zmiany = 'OD-7'"),
                  "1");
    }
};

class TForemansShift : public TShift
{
public:
    TForemansShift() : TShift("mistrz") {}

    /// For the welders from the review of the order, for the cutters the other kind.
    void IssueCards()
    {
        ExpectOrder();
        OpenEntry(siCase_Zlecenia);
        EXPECT_SOON(Main->findChild<TFDBChild *>()->Shell()->IsActive());
        Person.Expect([](QDialog &wizard) {
            GoTo(wizard, "NrWewn", Girders), Next(wizard);
            GoTo(wizard, "Wydzial", "W-2"), Next(wizard);
            Next(wizard), Next(wizard);
        });
        Command("Karty pracy", "Stwórz karty pracy");
        EXPECT_EQ(
            Answer("SELECT COUNT(*) FROM crm_commisions WHERE Rodzaj = 14 AND PodRodzaj = 7 AND pr_nr_zmiany = 'OD-7'"),
            "1");
        Person.Expect([](QDialog &wizard) {
            for (int step = 0; step < 7; ++step)
                Next(wizard);
        });
        EXPECT_TRUE(ExecuteKRzWizard("D"));
    }

    /// Hours go on a work card, in the window that takes one scanned card after another.
    void BookHours()
    {
        const QVariantList card = SqlWork->GetRowValues({"SELECT idn, GUID FROM crm_commisions WHERE Rodzaj = 14 AND "
                                                         "PodRodzaj = 6 AND case_guid = ? ORDER BY idn LIMIT 1",
                                                         SubOrder(Girders)});
        Person.Expect([&card](QDialog &desk) {
            TTestClerk::Keys(desk, card[0].toString() + "\n");
            TTestUser::Key(desk, Qt::Key_F4);
            TTestClerk::Keys(desk, "3,5\n");
            TTestUser::Key(desk, Qt::Key_F9);
            TTestUser::TurnTo(desk);
            desk.close();
        });
        Command("Karty pracy", "Rozliczanie kart pracy");
        EXPECT_EQ(Answer({"SELECT ROUND(Work_Duration, 1) FROM crm_commisions WHERE GUID = ?", card[1]}), "3.5");
    }

    /// Scans a position of a card at his desk: part of a series is booked, one piece taken back, then all the rest.
    void SettleAtTheDesk()
    {
        OpenEntry(siMistrzowka);
        const QVariantList position = SqlWork->GetRowValues(
            {"SELECT IDN, ROUND(Seria) FROM pr_krpo WHERE PodzlecGUID = ? AND Seria > 5 ORDER BY IDN LIMIT 1",
             SubOrder(Girders)});
        ASSERT_FALSE(position.isEmpty());
        for (const auto &[pieces, done] :
             {std::pair<QString, QString>{"3", "3"}, {"-1", "2"}, {"", position[1].toString()}}) {
            Person.Expect([pieces](QDialog &window) {
                if (pieces.isEmpty()) {
                    TTestUser::Key(window, Qt::Key_F4);
                } else {
                    window.findChild<TFormView *>()->GoTo(QString("New_SeriaDone"));
                    TTestUser::Type(window, pieces);
                }
                TTestUser::TakePicture(window);
                TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
            });
            TTestUser::TurnTo(*Main);
            TTestClerk::Keys(*Main, position[0].toString() + "\n");
            EXPECT_EQ(Answer({"SELECT ROUND(SeriaDone) FROM pr_krpo WHERE IDN = ?", position[0]}), done);
        }
    }

    /// The desk knows which of all its papers is scanned. A scanner holds Shift for each capital letter.
    void ScanPapers()
    {
        const std::pair<const char *, QString> papers[] = {
            {"SELECT NrWewn FROM pr_krng ORDER BY idn LIMIT 1", "Realizuj serie i czas pozycji karty"},
            {"SELECT idn FROM crm_commisions WHERE Rodzaj = 14 AND PodRodzaj = 6 ORDER BY idn LIMIT 1",
             "Rozliczanie kart pracy"},
            {"SELECT idn FROM crm_commisions WHERE Rodzaj = 14 AND PodRodzaj = 4 ORDER BY idn LIMIT 1",
             "Zatwierdzenie przekazu międzywydziałowego"}};
        for (const auto &[number, title] : papers) {
            Person.Expect([title](QDialog &window) {
                EXPECT_TRUE(window.windowTitle().startsWith(title)) << qPrintable(window.windowTitle());
                TTestUser::Key(window, Qt::Key_Escape);
            });
            TTestUser::TurnTo(*Main);
            for (const QChar c : Answer(number)) {
                if (c.isUpper())
                    TTestUser::Key(*Main, Qt::Key_Shift);
                TTestClerk::Keys(*Main, c);
            }
            TTestClerk::Keys(*Main, "\n");
        }
    }

    /// Details go to the welders but for one, and later that too; then the elements to the store.
    void HandOn()
    {
        HandOn("W-1", "W-2", 1, true);
        EXPECT_EQ(Incomplete(), 1);
        HandOn("W-1", "W-2", 1, false);
        EXPECT_EQ(Incomplete(), 0);
        Person.Expect([](QDialog &wizard) {
            GoTo(wizard, "NrWewn", Girders), Next(wizard);
            for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Space})
                TTestUser::Key(wizard, key);
            Next(wizard);
        });
        PressDesk("Zatwierdź przekaz");
        EXPECT_EQ(Answer({"SELECT COUNT(*) FROM v_pr_moved WHERE caseguid = ? AND `Status` <> 3", SubOrder(Girders)}),
                  "0");
        HandOn("W-2", "MWG", 0, false);
    }

    /// A parcel rides on a shipment, which has its delivery note.
    void Ship()
    {
        const QString order = SubOrder("Z-101/1");
        Person.Expect([](QDialog &kind) { TTestUser::Key(kind, Qt::Key_Return); });
        TTestCard::With([&] { TPlaces::Place(siKolie)->ModifyItem({}, omNew, order); },
                        [](TEData &parcel) {
                            TTestCard::Enter(parcel, "Nr_kolii", "D-1");
                            TTestUser::Key(parcel, Qt::Key_2, Qt::AltModifier);
                            TTestUser::Key(parcel, Qt::Key_F6);
                            TTestUser::TakePicture(parcel);
                            TTestCard::Save(parcel);
                        });
        OpenEntry(siCase_Zlecenia);
        auto *const views = Main->findChild<QComboBox *>("Views");
        views->setFocus();
        TTestUser::Key(*Main, Qt::Key_End);
        TTestCard::With([&] { Command("Spedycja/Kolie...", "Stwórz spedycje"); },
                        [](TEData &shipment) {
                            TTestCard::Enter(shipment, "nr_wz", "WZ 7");
                            TTestUser::Key(shipment, Qt::Key_2, Qt::AltModifier);
                            TTestUser::Key(shipment, Qt::Key_F6);
                            TTestUser::TakePicture(shipment);
                            TTestCard::Save(shipment);
                        });
        EXPECT_EQ(
            Answer("SELECT COUNT(*) FROM pr_kolie_ng k JOIN spedycje s ON s.GUID = k.GUID_WZ WHERE s.nr_wz = 'WZ 7'"),
            "1");
        ExpectPreview("WZ 7");
        Command("Podgląd wydruku", "Wersja polska");
    }

    /// Both departments are done with the girders, and Z01 tells how it went.
    void Close()
    {
        OpenEntry(siNadzorProd);
        Person.Expect([](QDialog &dialog) {
            EXPECT_TRUE(ListOf<TFRGridView>(dialog).Shell()->Locate("NrWewn", Girders));
            TTestUser::Key(dialog, Qt::Key_F8);
            TTestUser::Key(dialog, Qt::Key_F9);
            TTestUser::TakePicture(dialog);
            TTestUser::Press(dialog, "OK");
        });
        PressDesk("Analiza zamykania zleceń");
        EXPECT_EQ(Answer({"SELECT `Status` FROM crm_div_links WHERE commisionGUID = ? AND divGUID = 'W-1'",
                          SubOrder(Girders)}),
                  "1");
        ExpectPreview(Girders);
        PressDesk("Zestawienia", "Z01 - Informacja o realizacji zlecenia");
    }

private:
    const TTestModules Printing{{&RCallPresentRep}};

    /// All that is left of elements (0) or details (1), or all but the last one.
    void HandOn(const QString &from, const QString &to, int kind, bool keepsOne)
    {
        Person.Expect([=, this](QDialog &wizard) {
            GoTo(wizard, "NrWewn", Girders), Next(wizard);
            GoTo(wizard, "Symbol", from), Next(wizard);
            GoTo(wizard, "Symbol", to), Next(wizard);
            if (kind)
                TTestUser::Key(wizard, Qt::Key_Down);
            TTestUser::Key(wizard, Qt::Key_Tab);
            TTestUser::Type(wizard, "P/1");
            Next(wizard);
            TTestUser::Press(wizard, "Zaznacz wszystkie");
            if (keepsOne) {
                ListOf<TFRGridView>(wizard).GL()->setFocus();
                TTestUser::Key(wizard, Qt::Key_End, Qt::ControlModifier);
                TTestUser::Key(wizard, Qt::Key_Space);
            }
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); }); // no paper
            TTestUser::Press(wizard, "Zakończ");                                         // Enter is for the table
        });
        PressDesk("Nowy przekaz");
    }

    static int Incomplete()
    {
        SqlWork->ExecSQL({"CALL pr_Kompletacja_GetView(2, 0, ?, '', '', '')", SubOrder(Girders)});
        return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM temp_pr_kompletacja_elementy");
    }
};

/// From the first card to the lorry.
TEST(TShopFloorStory, GirdersAreCutWeldedAndSent)
{
    TTechnologistsShift().WriteDeviationCard();
    TForemansShift foreman;
    foreman.IssueCards();
    foreman.BookHours();
    foreman.SettleAtTheDesk();
    foreman.ScanPapers();
    foreman.HandOn();
    foreman.Ship();
    foreman.Close();
    ExpectBooksInOrder();
}

} // namespace
