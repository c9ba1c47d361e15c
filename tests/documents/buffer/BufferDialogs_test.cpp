#include "TTestBuffer.h"
#include "documents/buffer/E_EdycjaWyjazdulDlg.h"
#include "documents/buffer/E_NewEgzemplarz.h"
#include "documents/buffer/E_Oppo_grup_wizard.h"
#include "documents/buffer/E_SelTowrInst.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"
#include "support/Waits.h"

namespace {

/// What the clerk opens beside a document in the buffer.
class BufferDialogs : public TTestBuffer
{
protected:
    static void Fill(QDialog &dialog, const char *field, const QString &text)
    {
        static_cast<TFormDialog &>(dialog).View()->GoTo(field);
        TTestUser::Type(dialog, text);
    }
    static void Sell(TDOpngE &document, int positions)
    {
        const QString goods = NewGoods("OKNA-" + QString::number(positions));
        ASSERT_TRUE(document.NewDocument({.Kind = dkPW, .TargetWarehouse = 1}));
        for (; positions > 0; --positions)
            document.AddPosition(goods, 10, D("100"));
        ASSERT_TRUE(document.ApplyChanges());
    }
};

TEST_F(BufferDialogs, TripIsMadeOnlyWithOkAndWeighsOneOfTheGoods)
{
    TDOpngE document;
    Sell(document, 2);
    SqlWork->ExecSQL("UPDATE TowrNg SET waga = 500 WHERE symbol = 'OKNA-2'");
    const auto trips = [] { return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM v_crm_spedycje"); };
    const int before = trips();
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    EXPECT_FALSE(EditDispatchTrip(document.Header));
    Person.Expect([this](QDialog &dialog) {
        Fill(dialog, "Temat", "Kruszywo do Gniezna");
        Fill(dialog, "nrwewn", "7");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Key(dialog, Qt::Key_Escape);
    });
    EXPECT_FALSE(EditDispatchTrip(document.Header));
    EXPECT_EQ(trips(), before);

    Person.Expect([this](QDialog &dialog) {
        Fill(dialog, "StartTime", "30.12.2030 22:00");
        Fill(dialog, "EndTime", "2:00");
        Fill(dialog, "Temat", "Kruszywo do Gniezna");
        Fill(dialog, "liczba_glowna", "12");
        Fill(dialog, "liczba_glowna_postep", "11");
        Person.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); }); // lighter than empty
        TTestUser::Press(dialog, "Nalicz");
        QCoreApplication::processEvents(); // the complaint comes after the click
        const auto second = [](QDialog &which) {
            TTestUser::Key(which, Qt::Key_Down), TTestUser::Key(which, Qt::Key_Return);
        };
        Fill(dialog, "liczba_glowna_postep", "25,5");
        Person.Expect(second);
        TTestUser::Press(dialog, "Nalicz");
        Fill(dialog, "liczba_glowna_postep", "15,5"); // corrected
        Person.Expect([](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "Czy naliczyć ją jeszcze raz?"));
            TTestUser::Press(question, "Tak");
        });
        Person.Expect(second);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditDispatchTrip(document.Header));
    EXPECT_EQ(trips(), before + 1);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT(Temat, ' ', EndTime) FROM v_crm_spedycje "
                                       "WHERE GUID = (SELECT wyjazdGUID FROM opng WHERE GUID = ?)",
                                       document.Header.KeyValue()}),
              "Kruszywo do Gniezna 2030-12-31 02:00:00");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ilosc * 1 ORDER BY LP) FROM oppo WHERE idnoper = ?",
                                       document.Header.KeyValue()}),
              "10.000000,7.000000");
    const QVariant trip = document.Header["wyjazdGUID"]->Value();
    document.Close();

    // The lorry has room for the next one.
    TDOpngE second;
    Sell(second, 1);
    Person.Expect([this](QDialog &which) {
        Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
        TTestUser::Key(which, Qt::Key_Down);
        TTestUser::Key(which, Qt::Key_Return);
    });
    EXPECT_TRUE(EditDispatchTrip(second.Header));
    EXPECT_EQ(second.Header["wyjazdGUID"]->Value(), trip);
    second.Close();
    ExpectBooksInOrder();
}

TEST_F(BufferDialogs, ATripThatCannotBeSavedStaysOnTheScreen)
{
    TDOpngE document;
    Sell(document, 1);
    const QVariant key = document.Header.KeyValue();
    Person.Expect([&](QDialog &which) {
        Person.Expect([&](QDialog &dialog) {
            Fill(dialog, "Temat", "Piasek do Wrześni");
            SqlWork->ExecSQL({"INSERT INTO crm_commisions (GUID) VALUES (?)", key}); // so the new one is refused
            Person.Expect([](QDialog &refusal) { TTestUser::Press(refusal, "OK"); });
            TTestUser::Press(dialog, "OK");
            WaitForErrors();
            ASSERT_TRUE(dialog.isVisible());
            SqlWork->ExecSQL({"DELETE FROM crm_commisions WHERE GUID = ?", key});
            TTestUser::Press(dialog, "OK");
        });
        TTestUser::Key(which, Qt::Key_Return); // a new one
    });
    EXPECT_TRUE(EditDispatchTrip(document.Header));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Temat FROM crm_commisions WHERE GUID = ?", key}), "Piasek do Wrześni");
    document.Close();
}

TEST_F(BufferDialogs, PositionsStandAsOneOnPaper)
{
    TDOpngE document;
    Sell(document, 3);
    const QString leader = document.Positions["GUID"]->AsString(), guid = document.Header.KeyValueAsString();
    Person.Expect([](QDialog &dialog) {
        Fill(dialog, "towrnazwa", "Zestaw montażowy");
        TTestUser::Press(dialog, "Zaznacz wszystkie");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditPositionGroup(guid, leader, TFRGV_po_grup_e::ofDocument));
    TFRGV_po_grup_e frame(guid, true);
    frame.resize(1000, 500);
    frame.show();
    frame.Reload();
    TTestUser::TakePicture(frame);
    ASSERT_TRUE(document.ApplyChanges());
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM oppo WHERE idnoper = ? AND grp_GUID = ?", guid, leader}),
              3);
    // The next one leads when the first is gone.
    ASSERT_TRUE(document.Positions.LocateKey(leader));
    document.Positions.GetDataSet()->Delete();
    const QString next =
        SqlWork->GetStringValue({"SELECT GUID FROM oppo_e WHERE idnoper = ? ORDER BY LP LIMIT 1", guid});
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT grp_GUID, grp_TowrNazwa, ROUND(grp_Ilosc)) FROM "
                                       "oppo_e WHERE idnoper = ?",
                                       guid}),
              next + "Zestaw montażowy20");
    SqlWork->ExecSQL({"CALL oppo_grp_tools('NEW.Ungroup', ?, ?, '', '')", guid, next});
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT Need_Update > 0 FROM _ng_e_rec WHERE GUID = ?", guid}), 1);
    document.Close();
}

TEST_F(BufferDialogs, NewPiecesAreTypedAndChosen)
{
    QString goods = NewGoods("OKNA-P"), piece, itsGoods;
    Person.Expect([](QDialog &wizard) {
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Dodaj kolejny egzemplarz");
        TTestUser::Type(wizard, "KOD-1");
        TTestUser::Key(wizard, Qt::Key_Return); // leads to the next cell
        TTestUser::Type(wizard, "SN-7");
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    EXPECT_TRUE(CreateInstances("", goods));
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT CONCAT_WS(' ', kod_kreskowy, nr_seryjny) FROM towrng_instancje WHERE idntowr = ?", goods}),
              "KOD-1 SN-7");
    SqlWork->ExecSQL({"INSERT INTO erp_instancje_uwagi (guid_instancji, Msg) "
                      "SELECT GUID, 'Pęknięta szyba' FROM towrng_instancje WHERE idntowr = ?",
                      goods});
    Person.Expect([](QDialog &list) { TTestUser::Press(list, "OK"); });
    Person.Expect([](QDialog &remarks) {
        EXPECT_EQ(remarks.windowTitle().section(" — ", 0, 0), "Uwagi do instancji");
        TTestUser::Press(remarks, "OK");
    });
    EXPECT_TRUE(ChooseInstance(goods, "", 201, piece, itsGoods));
    EXPECT_EQ(itsGoods, goods);
}

TEST_F(BufferDialogs, ThePiecesComeBackThatTheClerkTicks)
{
    const QString goods = NewGoods("BUF-SZT3");
    const QStringList pieces = MakePieces(goods, 3, NewGUIDString());
    TDOpngE sale, correction;
    ASSERT_TRUE(Begin(sale, dkFaktura, 201));
    sale.AddPosition(goods, 3, 50);
    for (const QString &piece : pieces)
        AddPiece(sale, piece);
    sale.Header.ApplyBuffer();
    TCorrectionSource source(sale.Header.KeyValueAsString());
    sale.Close();
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    correction.Corrections.Set("j_ilosc", 2);
    correction.Corrections.Post();
    correction.Corrections.ReopenKeepGuid();
    const QString first = SqlWork->GetStringValue(
        {"SELECT guid_instancji FROM oppo_instancje WHERE guid_instancji IN (?) AND guid_oppo = ? ORDER BY dataoper, "
         "GUID LIMIT 1",
         pieces, correction.Corrections["GUID_orig"]->Value()});
    Person.Expect([](QDialog &list) {
        EXPECT_TRUE(list.windowTitle().contains("Zaznacz: 1"));
        TTestUser::Key(list, Qt::Key_Space); // the first one
        TTestUser::Press(list, "OK");
    });
    correction.Corrections.AskForReturnedPieces(correction.Corrections.KeyValue());
    ASSERT_TRUE(correction.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT GROUP_CONCAT(GUID) FROM towrng_instancje WHERE idntowr = ? AND magazyn = 201", goods}),
              first);
    correction.Close();
    ExpectBooksInOrder();
}

} // namespace
