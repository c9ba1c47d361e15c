#pragma once

#include "documents/register/C_Operacje.h"
#include "documents/register/F_DBCOperacje.h"
#include "framework/lists/TFDBChild.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"

using namespace TTestClerk;

/// The office buys steel in euro, moves it to another warehouse and sells it at two VAT rates, by keyboard alone. Every
/// figure was worked out by hand, and holds whoever keeps the documents while they are typed.
class TSteelStory : public TTestDocuments
{
protected:
    void Run(bool inBuffer)
    {
        FInBuffer = inBuffer;
        SettingsRegistry->WriteBool("Edycja dokumentow w buforze serwera", inBuffer, "OPNGINFOPATH");
        SqlWork->ExecSQL("UPDATE kursy SET kurs = 4.3215 WHERE idnwaluty = 978 AND data > CURDATE() - INTERVAL 5 DAY");
        Main.MergeChild(new TFDBCOperacje(TPlaces::Shell<TShellOperacje>(siSprzedaz)));
        Buy();
        Move();
        Sell();
        ExpectBooksInOrder();
    }

private:
    void Answer(const QString &seen, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, seen)) << qPrintable(seen);
            TTestUser::Press(dialog, button);
        });
    }
    /// Gives the key of the newest document.
    QString NewDocument()
    {
        TTestUser::TurnTo(Main);
        TTestUser::Key(Main, Qt::Key_N, Qt::ControlModifier);
        return SqlWork->GetStringValue("SELECT GUID FROM opng ORDER BY idn DESC LIMIT 1");
    }

    static void Expect(const TSqlText &row, const QString &values)
    {
        const auto rows = SqlWork->OpenQuery(row);
        ASSERT_EQ(rows->RecordCount(), 1) << qPrintable(values);
        ExpectValues(*rows, values);
    }
    static void ExpectHeader(const QString &document, const QString &values)
    {
        Expect({"SELECT * FROM opng WHERE GUID = ?", document}, values);
    }
    static void ExpectPosition(const QString &document, const char *symbol, const QString &values)
    {
        Expect({"SELECT * FROM oppo WHERE idnoper = ? AND towrsymb = ?", document, symbol}, values);
    }
    static void ExpectStock(const char *symbol, int warehouse, const QString &values)
    {
        Expect({"SELECT P.* FROM TowrPo P JOIN TowrNg T ON T.GUID = P.idntowr WHERE T.symbol = ? AND P.magazyn = ?",
                symbol, warehouse},
               values);
    }

    void Buy();
    void Move();
    void Sell();

    TTestMain Main;
    bool FInBuffer = false;
};

inline void TSteelStory::Buy()
{
    ExpectWizard(Person, {"Zakup towarów", "Faktura VAT", "2"});
    const Next<TEData> editor([&](TEData &header) {
        Keys(header, "huthurt");
        WaitForPause(header);
        Keys(header, "\nR-1207/EUR\n");
        {
            const Next<TFDBChild> currencies(
                [](TFDBChild &list) { Keys(list, "EUR"), WaitForPause(list), Keys(list, "\n"); });
            TTestUser::Key(header, Qt::Key_F7);
            TTestUser::TurnTo(header);
        }
        InPositions<TEPositions>(header, [](TEPositions &positions) {
            Keys(positions, "IPE-0001\n120\n10,5\n\n");
            Keys(positions, "2000000000596\n60\n6,85\n3\n");
            EXPECT_SOON(TTestUser::Sees(positions, "658,67"));
            Keys(positions, "\n");
        });
        FInBuffer ? Answer("Pozycja 1 z 2", "Anuluj") : Answer("ceny zakupu", "Nie"); // it asks about all at once
        TTestCard::Save(header);
    });
    const QString invoice = NewDocument();
    // 120 x 10.50 = 1260.00 and 60 x 6.6445 = 398.67 euro, at 4.3215
    ExpectPosition(invoice, "IPE-0001", "wartnetWal=1260 wartnet=5445.09");
    ExpectPosition(invoice, "RBS-0002", "wartnetWal=398.67 wartnet=1722.85");
    ExpectHeader(invoice, "rodzaj=5 Waluta=978 kurs=4.3215 kurs_rozliczen=4.3215 nettoWal=1658.67 BruttoWal=2040.16 "
                          "netto=7167.94 vat=1648.63 brutto=8816.57");
    ExpectStock("IPE-0001", 2, "ilosc=120 wartosc=5445.09");
    ExpectStock("RBS-0002", 2, "ilosc=60 wartosc=1722.85");
}

inline void TSteelStory::Move()
{
    ExpectWizard(Person, {"Operacja Magazynowa", "MM", "2", "1"});
    // There is nobody to name, so the positions open by themselves.
    std::optional<Next<TEData>> editor;
    const Next<TEPositions> typing([&](TEPositions &positions) {
        Keys(positions, "IPE-0001\n100");
        TTestUser::Key(positions, Qt::Key_Down);
        Keys(positions, "RBS-0002\n40");
        editor.emplace([](TEData &header) { TTestCard::Save(header); });
        TTestCard::Save(positions);
    });
    ExpectHeader(NewDocument(), "rodzaj=9 ewidenc=5686.15");
    // 5445.09 x 100 / 120 and 1722.85 x 40 / 60
    ExpectStock("IPE-0001", 1, "ilosc=100 wartosc=4537.58");
    ExpectStock("IPE-0001", 2, "ilosc=20 wartosc=907.51");
    ExpectStock("RBS-0002", 1, "ilosc=40 wartosc=1148.57");
    ExpectStock("RBS-0002", 2, "ilosc=20 wartosc=574.28");
}

inline void TSteelStory::Sell()
{
    ExpectWizard(Person, {"Sprzedaż towarów", "Faktura VAT", "1"});
    const Next<TEData> editor([&](TEData &header) {
        Keys(header, "wielbud");
        WaitForPause(header);
        const Next<TEPositions> typing([](TEPositions &positions) {
            Keys(positions, "IPE-0001\n30\n\n\n"); // at the price list's 62.78
            Keys(positions, "RBS-0002\n25\n40\n5\n");
            TTestUser::Key(positions, Qt::Key_Up);
            for (int left = 20; left && GridOf(positions).GetCurrentFieldName() != u"IdnVat"; --left)
                TTestUser::Key(positions, Qt::Key_Right);
            Keys(positions, "8");
            WaitForPause(positions);
            Keys(positions, "\n");
            EXPECT_SOON(TTestUser::Sees(positions, "VAT: 509,18"));
            TTestCard::Save(positions);
        });
        Keys(header, "\n"); // with the customer the positions open by themselves
        WaitForPause(header);
        TTestUser::TurnTo(header);
        TTestCard::Save(header);
    });
    const QString invoice = NewDocument();
    // 30 x 62.78 = 1883.40 at 23 %, and 25 x 38.00 = 950.00 at 8 %
    Expect({"SELECT * FROM opng_vat WHERE IdnOper = ? AND IdVat = 15", invoice},
           "Netto=1883.40 Vat=433.18 Brutto=2316.58");
    Expect({"SELECT * FROM opng_vat WHERE IdnOper = ? AND IdVat = 16", invoice}, "Netto=950 Vat=76 Brutto=1026");
    ExpectHeader(invoice, "rodzaj=1 netto=2833.40 vat=509.18 brutto=3342.58 CKwota=3342.58 ewidenc=2079.13");
    EXPECT_TRUE(SqlWork->GetStringValue({"SELECT nrdokfin FROM opng WHERE GUID = ?", invoice}).startsWith("FV/"));
    // 4537.58 x 30 / 100 and 1148.57 x 25 / 40
    ExpectPosition(invoice, "IPE-0001", "wartmag=1361.27");
    ExpectPosition(invoice, "RBS-0002", "wartmag=717.86");
    ExpectStock("IPE-0001", 1, "ilosc=70 wartosc=3176.31");
    ExpectStock("RBS-0002", 1, "ilosc=15 wartosc=430.71");
}
