#include "framework/data/SqlWork.h"
#include "framework/lists/TFDBChild.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"

namespace {

class TPersonnel : public TTestMasterdata
{
protected:
    using TTestMasterdata::TTestMasterdata;
    void TearDown() override { ExpectBooksInOrder(); }

    /// Fills in a new card; the list stands on it afterwards.
    static TClientDataSetBrowseShell &Add(int place, const QList<std::pair<QString, QString>> &fields,
                                          const QVariant &context = {})
    {
        TClientDataSetBrowseShell &list = TPlaces::Shell(place);
        list.Reopen();
        TTestCard::With([&] { TPlaces::Place(place)->ModifyItem({}, omNew, context); },
                        [&](TEData &card) {
                            for (const auto &[field, text] : fields) {
                                TTestCard::Enter(card, field, text);
                                TTestUser::Key(card, Qt::Key_Tab);
                            }
                            TTestCard::Save(card);
                        });
        return list;
    }
};

class TPersonnelOffice : public TPersonnel
{
protected:
    TPersonnelOffice() : TPersonnel("biuro") {}
};

TEST_F(TPersonnelOffice, ANewLicenceHasTheDatesOfItsClassAndIsSeenByItsGroup)
{
    constexpr int licences = 1;
    EXPECT_EQ(Add(siCechyPrac, {{"opis", "Wózki widłowe"}}, licences)["tekst_data2"]->AsString(), "koniec ważności");
    TClientDataSetBrowseShell &skills = Add(
        siUmiejetnosci, {{"GUID_Pracownika", "Kowal Robert"}, {"IdnDetalu", "Wózki"}, {"DataNadania", "1.02.2026"}});
    EXPECT_EQ(skills["Nazwisko"]->AsString() + u' ' + skills["OC_opis"]->AsString(), "Kowal Wózki widłowe");
    EXPECT_EQ(skills["DataNadania"]->DisplayText() + u' ' + skills["DataWaznosci"]->DisplayText(), "01.02.2026 brak");

    const QDate from = QDate::currentDate().addDays(20), to = from.addYears(1).addDays(-1);
    EXPECT_EQ(Add(siUmiejetnosci, {{"GUID_Pracownika", "Kowal Robert"},
                                   {"IdnDetalu", "Wózki"},
                                   {"DataNadania", from.toString("d.MM.yyyy")},
                                   {"DataWaznosci", to.toString("d.MM")}})["DataWaznosci"]
                  ->AsDate(),
              to);

    const QVariant key = skills.KeyValue();
    SqlWork->ExecSQL({"UPDATE umiejetnosci SET ugrpGUID = 'KIEROWCY' WHERE idn = ?", key});
    skills.Reopen();
    EXPECT_FALSE(skills.LocateKey(key));
}

TEST_F(TPersonnel, APositionGoesWithItsClassificationButNotWhileItIsHeld)
{
    const QVariant position = Add(siStanowiska, {{"stanowisko", "Szlifierz"}}).KeyValue();
    EXPECT_EQ(
        Add(siKlasyfikacjaStanowisk, {{"GUID_stanowiska", "Szlifierz"}, {"cecha", "Hałas"}})["klasa_cech"]->Value(),
        SqlWork->GetValue("SELECT idn_klasy_cech FROM cechy_stanowisk WHERE opis = 'Hałas'"));
    EXPECT_TRUE(TPlaces::Place(siStanowiska)->DeleteConfirmed(position));
    EXPECT_EQ(
        SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM klasyfikacja_stanowisk WHERE GUID_stanowiska = ?", position}),
        0);
    EXPECT_THROW(TPlaces::Place(siStanowiska)
                     ->DeleteConfirmed(SqlWork->GetValue("SELECT GUID FROM stanowiska WHERE stanowisko = 'Spawacz'")),
                 EError);
}

TEST_F(TPersonnel, ABrigadeWithoutADepartmentLeavesTheWorkerHis)
{
    const QVariant worker = SqlWork->GetValue("SELECT GUID FROM osoby WHERE idnuser = 'zcwik'");
    TTestCard::With([&] { TPlaces::Place(siPracownicy)->ModifyItem(worker, omEdit, {}); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "GUID_workgroup", "B-NOWA");
                        TTestUser::Key(card, Qt::Key_Tab);
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT(W.Symbol, ' ', P.GUID_division) FROM Pracownicy P "
                                       "JOIN erp_workgroups W ON W.GUID = P.GUID_workgroup WHERE P.GUID = ?",
                                       worker}),
              "B-NOWA FIRMA");
}

TEST_F(TPersonnel, ABrigadeBringsItsDepartmentWhereNobodyHasTypedAnother)
{
    const QVariant worker = SqlWork->GetValue("SELECT GUID FROM osoby WHERE idnuser = 'zcwik'");
    for (const auto &[typed, kept] : {std::pair("", "W-2"), {"W-3", "W-3"}}) {
        TTestCard::With(
            [&] { TPlaces::Place(siPracownicy)->ModifyItem(worker, omEdit, {}); },
            [&](TEData &card) {
                for (const auto &[field, text] : {std::pair("GUID_division", typed), {"GUID_workgroup", "B-SP2"}}) {
                    TTestCard::Enter(card, field, text);
                    TTestUser::Key(card, Qt::Key_Tab);
                }
                TTestCard::Save(card);
            });
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT D.Symbol FROM Pracownicy P JOIN erp_division_schema D "
                                           "ON D.GUID = P.GUID_division WHERE P.GUID = ?",
                                           worker}),
                  kept);
    }
}

TEST_F(TPersonnel, APlaceOfEmploymentTakesItsCodesFromTheCommune)
{
    const TClientDataSetBrowseShell &places =
        Add(siMiejscaZatrudnienia,
            {{"symbol", "PO"}, {"nazwa", "Biuro w Pozaniu"}, {"nazwa", "Biuro w Poznaniu"}, {"gminaGUID", "Poznań"}});
    EXPECT_EQ(places["nazwa_skrocona"]->AsString(), "Biuro w Poznaniu");
    EXPECT_EQ(places["SymbolTeryt"]->AsString().size(), 7);
    EXPECT_EQ(places["SymbolTeryt"]->Value(), places["kod_gminy"]->Value());
}

} // namespace
