#include "E_EdycjaWyjazdulDlg.h"

#include "C_OpngE.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TLookupSql.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

namespace {

const TLookupSql TripPlaces("SELECT GUID, Nazwa, Symbol FROM erp_area_nodes ORDER BY Nazwa", "GUID", "Nazwa;Symbol",
                            "deleted = 0 AND isRes = 0");
const TLookupSql TripVehicles("SELECT GUID, CONCAT(Nr_rej, ' (', Opis, ')') AS nazwa FROM erp_vehicles "
                              "WHERE veh_type <> 3 ORDER BY nazwa",
                              "GUID", "nazwa", "veh_status <> 10");
const TLookupSql TripTrailers("SELECT GUID, CONCAT(Nr_rej, ' (', Opis, ')') AS nazwa FROM erp_vehicles "
                              "WHERE veh_type = 3 ORDER BY nazwa",
                              "GUID", "nazwa", "veh_status <> 10");
/// The drivers of the user's own part of the company.
const TLookupSql
    TripDrivers("SELECT k.osobaGUID, k.Kierowca_NazwiskoImie AS nazwa "
                "FROM v_wyjazdy_kierowcy k JOIN osoby o ON o.GUID = k.osobaGUID "
                "WHERE o.nodeGUID = (SELECT nodeGUID FROM osoby WHERE GUID = @session.CurrOsobaGUID) ORDER BY nazwa",
                "osobaGUID", "nazwa");

/// A lorry takes the goods of several documents. Empty for a new one.
QString ChooseTrip()
{
    const auto trips = SqlWork->OpenQuery(
        "SELECT GUID, CONCAT_WS(', ', NULLIF(nrwewn, ''), Temat, DATE_FORMAT(StartTime, '%Y-%m-%d %H:%i')) AS nazwa "
        "FROM v_crm_spedycje WHERE PodRodzaj = 5 AND deleted = 0 AND `Status` <> 8 "
        "AND DATE(IFNULL(EndTime, StartTime)) >= CURRENT_DATE ORDER BY StartTime");
    QStringList keys{QString()}, names{"Nowy wyjazd"};
    for (; !trips->Eof(); trips->Next())
        keys += (*trips)["GUID"]->AsString(), names += (*trips)["nazwa"]->AsString();
    const int choice = keys.size() == 1 ? 0 : DBScreenApp->ChooseRadio("Którym wyjazdem jedzie towar?", names);
    if (choice < 0)
        throw EAbort();
    return keys[choice];
}

class TEEdycjaWyjazdulDlg : public TEOkCancelDlg
{
public:
    TEEdycjaWyjazdulDlg(TShellOpngE &document, const QString &trip)
        : TEOkCancelDlg("Edycja wyjazdu"), FDocument(document)
    {
        FTrip = SqlWork->OpenClientDataSet({"SELECT * FROM v_crm_spedycje WHERE GUID = ?", trip});
        FIsNew = FTrip->IsEmpty();
        if (FIsNew) {
            FTrip->Append();
            for (const auto &[field, value] : {std::pair<const char *, QVariant>{"GUID", document.KeyValue()},
                                               {"Temat", "Nowy wyjazd"},
                                               {"StartTime", QDateTime::currentDateTime()}})
                (*FTrip)[field]->SetValue(value);
            FTrip->Post();
        }
        (*FTrip)["EndTime"]->OnSetText = SetEndOf("StartTime");
        FDriver = Value("KierowcaGUID").toString();
        FWeighed = Scales();
        FSource.SetDataSet(FTrip.get());
        SetForm(Form{Lookup("Start_GUID", "&Lokalizacja", TripPlaces),
                     Row{Field("StartTime", "&Data i godzina wyjazdu").Width(20),
                         Field("EndTime", "Data i godzina &końca wyjazdu").Width(20)},
                     Field("Temat", "&Nazwa wyjazdu").Wide(), Field("nrwewn", "N&r wyjazdu"),
                     Lookup("Veh_GUID", "&Samochód", TripVehicles), Lookup("Veh_GUID_2", "Nacz&epa", TripTrailers),
                     Lookup("KierowcaGUID", "K&ierowca", TripDrivers),
                     Group{"Ważenie samochodu", Field("liczba_glowna", "Waga netto (Tony)").Format("0.000"),
                           Field("liczba_glowna_postep", "Waga brutto (Tony)").Format("0.000"),
                           Row{Shown("pr_ilosc", "Waga"), Button("Nalicz", [this] { Weigh(); })}}},
                ValuesOf(&FSource));
        connect(View(), &TFormView::Changed, this, [this] { setProperty(Signs::Typed, true); });
    }

protected:
    bool CanAccept() override
    {
        if (!IsCounted())
            return false;
        Save(); // while everything is still on the screen
        return true;
    }

private:
    /// The document has the quantity that was counted last.
    bool IsCounted()
    {
        const TDecimal counted = Amount("pr_ilosc"), weight = Weight();
        if (counted.IsZero() || counted == weight || FWeighed == Scales())
            return true;
        const QString question = QString("Dokument ma ilość naliczoną z wagi %1 t, a teraz waga to %2 t."
                                         "\nCzy naliczyć ją jeszcze raz?")
                                     .arg(FormatNumber("0.000", counted), FormatNumber("0.000", weight));
        const TModalResult answer = DBScreenApp->MessageBoxKind(question, {}, mkYesNoCancel);
        if (answer == mrYes)
            Weigh();
        return answer == mrNo || Amount("pr_ilosc") == weight;
    }

    void Save()
    {
        FTrip->CheckBrowseMode();
        const QVariant trip = Value("GUID"), document = FDocument.KeyValue();
        TSaveScope save(*SqlWork->GetConnection());
        if (FIsNew)
            SqlWork->ExecSQL({"INSERT INTO crm_commisions (GUID, Rodzaj, PodRodzaj, Data, Temat, CzasWy) VALUES (?, "
                              "13, 5, NOW(), ?, NOW())",
                              trip, Value("Temat")});
        SqlWork->ExecSQL({"UPDATE crm_commisions "
                          "SET Start_GUID = ?, StartTime = ?, EndTime = ?, Temat = ?, nrwewn = ?, "
                          "liczba_glowna = ?, liczba_glowna_postep = ?, pr_ilosc = ?, Veh_GUID = ?, Veh_GUID_2 = ? "
                          "WHERE GUID = ?",
                          Text("Start_GUID"), Value("StartTime"), Value("EndTime"), Text("Temat"), Text("nrwewn"),
                          Amount("liczba_glowna"), Amount("liczba_glowna_postep"), Amount("pr_ilosc"), Text("Veh_GUID"),
                          Text("Veh_GUID_2"), trip});
        SqlWork->ExecSQL({"CALL crm_UpdateAggTermsParentGUID(?, 0)", trip});
        WriteDriver(trip);
        for (const char *const table : {"opng", "opng_e"})
            SqlWork->ExecSQL("UPDATE " + TSqlText::Name(table) +
                             TSqlText(" SET wyjazdGUID = ? WHERE GUID = ?", trip, document));
        save.Commit();
        FDocument.RefreshAll();
    }

    QVariant Value(const char *field) const { return (*FTrip)[field]->Value(); }
    QString Text(const char *field) const { return (*FTrip)[field]->AsString(); }
    TDecimal Amount(const char *field) const { return (*FTrip)[field]->AsDecimal(); }
    std::pair<TDecimal, TDecimal> Scales() const { return {Amount("liczba_glowna"), Amount("liczba_glowna_postep")}; }
    TDecimal Weight() const { return Scales().second - Scales().first; }

    /// The driver is the person of the trip who carries it out.
    void WriteDriver(const QVariant &trip)
    {
        const QString driver = Text("KierowcaGUID");
        if (driver == FDriver)
            return;
        constexpr int performer = 2;
        SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND osoba = ? AND poziom = ? AND typ = 0",
                          trip, FDriver, performer});
        if (!driver.isEmpty())
            SqlWork->ExecSQL({"DO crm_Insert_crm_usr_links(?, ?, ?, 0)", trip, driver, performer});
    }

    /// The goods that stood on the scales; empty when the user would not say.
    QString ChooseWeighedPosition() const
    {
        const auto positions = SqlWork->OpenQuery({"SELECT GUID, CONCAT(LP, '. ', towrsymb, ' ', towrnazwa) AS nazwa "
                                                   "FROM oppo WHERE idnoper = ? AND usluga = 0 ORDER BY LP",
                                                   FDocument.KeyValue()});
        QStringList keys, names;
        for (; !positions->Eof(); positions->Next())
            keys += (*positions)["GUID"]->AsString(), names += (*positions)["nazwa"]->AsString();
        if (keys.isEmpty())
            throw EError("Ten dokument nie ma towaru, który można zważyć.");
        return keys.value(keys.size() == 1 ? 0 : DBScreenApp->ChooseRadio("Który towar zważono?", names));
    }

    void Weigh()
    {
        if (!View()->TakeOver())
            return;
        const TDecimal weight = Weight();
        if (weight <= 0)
            throw EError("Waga brutto musi być większa od wagi pustego samochodu.");
        const QString position = ChooseWeighedPosition();
        if (position.isEmpty())
            return;
        const TDecimal unit = SqlWork->GetFloatValue(
            {"SELECT K.kg FROM oppo P JOIN v_towr_kg K ON K.GUID = P.idntowr WHERE P.GUID = ?", position});
        if (unit <= 0)
            throw EError("Karta towaru nie mówi, ile waży jego jednostka.");
        const TDecimal quantity = RoundToDecimals(OPNGInfo.IloscPrecision(), Quotient(weight * 1000, unit));
        const auto step = [this](const char *action) {
            TShellOpngE::Change(
                {"CALL C_Kelt_OPZM(?, '', 'OP', 'TE', ?, '', '', '', '', '', '')", action, FDocument.KeyValue()});
        };
        {
            const auto end = qScopeGuard([&] { TApplication::Safely([&] { step("END"); }); });
            TSaveScope save(*SqlWork->GetConnection());
            for (const char *const action : {"recreate.`TE_xxxx`", "INIT.EDIT", "START"})
                step(action);
            SqlWork->ExecSQL(
                {"UPDATE TE_oppo SET ilosc = ?, Iloscdo = ? WHERE GUID = ?", quantity, quantity, position});
            for (const char *const action : {"TE.PO.POST", "TE.NG.POST", "APPLY"})
                step(action);
            save.Commit();
        }
        TPlaces::Broadcast(RECORDSCHANGED, int(siSprzedaz), QVariantList{FDocument.KeyValue()});
        FTrip->Edit();
        (*FTrip)["pr_ilosc"]->SetValue(QVariant::fromValue(weight));
        FTrip->Post();
        FWeighed = Scales();
        FDocument.RefreshAll();
    }

    TShellOpngE &FDocument;
    std::unique_ptr<TClientDataSet> FTrip;
    TDataSource FSource;
    QString FDriver; // as it was
    std::pair<TDecimal, TDecimal> FWeighed;
    bool FIsNew = false;
};

} // namespace

bool EditDispatchTrip(TShellOpngE &document)
{
    document.PostIfEditing();
    if (!SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM opng WHERE GUID = ?", document.KeyValue()})) {
        DBScreenApp->ShowWarning("Przed edycją wyjazdu zapisz dokument w bazie.");
        return false;
    }
    const QString trip = document["wyjazdGUID"]->AsString();
    return TEEdycjaWyjazdulDlg(document, trip.isEmpty() ? ChooseTrip() : trip).Execute();
}
