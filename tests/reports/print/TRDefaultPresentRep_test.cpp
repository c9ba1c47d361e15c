#include "reports/print/TRDefaultPresentRep.h"

#include "TPresentTest.h"
#include "reports/print/TRAutoPresentRep.h"
#include "reports/print/TRCallPresentRep.h"

namespace {

using TRDefaultPresentRepTest = TPresentTest;

TEST_F(TRDefaultPresentRepTest, WhatACostOrderHasCost)
{
    SqlWork->ExecSQL("REPLACE INTO zlec (GUID, nr_zlecenia, nazwa, stawka_godz) VALUES ('{Z}', 'Z/7', 'Wiata', 40)");
    SqlWork->ExecSQL("REPLACE INTO opng (GUID, nrdokmag, datawystaw, rodzaj, zlecenieGUID) VALUES "
                     "('{D1}', 'RW/1', '2026-05-04', 11, '{Z}'), ('{D2}', 'RW/2', '2026-05-05', 11, '{Z}')");
    SqlWork->ExecSQL("REPLACE INTO oppo (GUID, idnoper, rodzaj, wartmag, Tymczasowa) VALUES "
                     "('{P1}', '{D1}', 11, 1200.50, 0), ('{P2}', '{D2}', 11, 99.50, 0)");
    SqlWork->ExecSQL(
        "REPLACE INTO akord_drp_ng (GUID, podzlecGUID, data_wykonania) VALUES ('{N}', '{Z}', '2026-05-05')");
    SqlWork->ExecSQL("REPLACE INTO akord_drp_po (GUID, GUID_ng, GUID_pracownika, godz) "
                     "SELECT '{P}', '{N}', GUID, 450 FROM osoby WHERE Nazwisko = 'Wójcik' LIMIT 1");
    SqlWork->ExecSQL("REPLACE INTO zapisy (idn, konto, rok, idnoper, kwota, stronawn) VALUES "
                     "(900001, '*|501', 2026, '{D1}', 1200.5, 1)");
    TRDefaultPresentRep presenter;
    const QString text = Print("SL_ZLEC_KOSZTOWE", "{Z}", &presenter);
    for (const char *const part : {"Z/7 – Wiata", "1 600,00 PLN", "RW/2", "Wójcik Piotr 7,5", "*|501"})
        EXPECT_TRUE(text.contains(part)) << part << " in " << text.toStdString();
}

TEST_F(TRDefaultPresentRepTest, WhatWasWeighed)
{
    SqlWork->ExecSQL("REPLACE INTO opng (GUID, nrdokmag, datawystaw, rodzaj, grupaoper) VALUES ('{W}', 'WZ/1', "
                     "'2026-05-04', 10, 2)");
    SqlWork->ExecSQL("REPLACE INTO wazenia_po (GUID, opngGUID, Nr_rej, waga_brutto, waga_tara, waga_netto) VALUES "
                     "('{W1}', '{W}', 'GD 1', 20.5, 8, 12.5), ('{W2}', '{W}', 'GD 2', 9, 8, 1)");
    TRDefaultPresentRep presenter;
    const QString text = Print("Kelt_WAZENIE", "{W}", &presenter);
    EXPECT_TRUE(text.contains("GD 1") && text.contains("13,500")) << text.toStdString();
}

TEST_F(TRDefaultPresentRepTest, TemplatesOfTheCompanyFindTheRowsUnderTheirNames)
{
    SqlWork->ExecSQL("REPLACE INTO opng (GUID, nrdokmag, datawystaw, rodzaj, grupaoper) VALUES ('{W}', 'WZ/1', "
                     "'2026-05-04', 10, 2)");
    AddSection("proba1.fr3", "[frDBNalepki.\"nrwewn\"] [frDBTowrCallValue.\"a\"] [frDBTowrCallValue2.\"b\"]",
               "CALL1=SELECT 'pierwszy' a\nCALL2=SELECT 'drugi' b");
    struct TPresenter : TRDefaultPresentRep
    {
        void BeforePresent() override { GroupKey = "Kelt_WAZENIE"; }
    } presenter;
    EXPECT_EQ(Print("PROBA", "{W}", &presenter), "Próba WZ/1 pierwszy drugi");
}

TEST_F(TRDefaultPresentRepTest, ConfirmationsOfOffices)
{
    RCallPresentRep.Create();
    SqlWork->ExecSQL("DELETE FROM e_dekl");
    EXPECT_EQ(Print("UPO", {}, &*RCallPresentRep), "") << "none is waiting";
    SqlWork->ExecSQL(
        "INSERT INTO e_dekl (GUID, typ, rok, miesiac, nr_ref, upo, upo_do_druku) VALUES "
        "('{U1}', 'JPK_V7M', 2026, 4, 'abc1', 'Przyjęto', 1), ('{U2}', 'JPK_V7M', 2026, 3, 'abc2', 'Przyjęto', 0)");
    const QString waiting = Print("UPO", {}, &*RCallPresentRep);
    EXPECT_TRUE(waiting.contains("04/2026") && waiting.contains("abc1") && !waiting.contains("abc2"))
        << waiting.toStdString();

    TRAutoPresentRep any;
    EXPECT_TRUE(Print("UPO_Z_WERSJI_DOK", "{U2}", &any).contains("abc2")) << "by whose printout it is";
    RCallPresentRep.Destroy();
}

TEST_F(TRDefaultPresentRepTest, ObjectsArePrintedAsTheirPresentersUsuallyDo)
{
    struct TDocuments : TRPresentRepPersist
    {
        TDocuments() { TRAutoPresentRep::SetPresenter(DocumentFamily, this); }
        bool ResolveScenario() override
        {
            Scenario = "PROBA";
            return true;
        }
    } documents;
    AddSection("proba1.fr3", "x");
    SqlWork->ExecSQL("REPLACE INTO opng (GUID, nrdokmag, datawystaw, rodzaj, grupaoper) VALUES ('{W}', 'WZ/1', "
                     "'2026-05-04', 10, 2)");
    TRAutoPresentRep any;
    EXPECT_EQ(Print({}, "{W}", &any), "Próba x");
    EXPECT_EQ(Print({}, "{nothing}", &any), "");
}

} // namespace
