#include "E_OsobyOdpowPodZlec.h"

#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/search/FR_OsobyChoice.h"
#include "production/technology/FR_WizardRows.h"
#include "shell/places/SysIds.h"

namespace {

class TEOsobyOdpowPodZlec : public TEOkCancelDlg
{
public:
    explicit TEOsobyOdpowPodZlec(const QString &caseGUID);

private:
    void ReadCandidates();
    void ReadResponsible();
    void ReadNames();
    TArrayIN ChosenKeys() const;
    void Save();
    bool CanAccept() override { return Save(), true; }

    const QString FCaseGUID;
    TOsobaPoziomItem FSaved{.Caption = "Odp. za dokumentacje"};
    QString FOfConstruction, FOfTechnology;
    TFRWizardRows *const FCandidates = new TFRWizardRows(
        "EOsobyOdpowPodZlec", "GUID", {Col("NazwiskoImie", "Nawisko, imiona", 30), Col("IdnUser", "Grupa", 10)});
    TFROsobyChoice *FChosen;
    QPushButton *FApply;
};

TEOsobyOdpowPodZlec::TEOsobyOdpowPodZlec(const QString &caseGUID)
    : TEOkCancelDlg("Osoby odpowiedzialne za dokumentację konstrukcyjną i technologiczną  zlecenia"),
      FCaseGUID(caseGUID)
{
    setObjectName("EOsobyOdpowPodZlec");
    ReadCandidates();
    ReadResponsible();
    const auto add = [this] {
        if (FCandidates->IsRowMeant())
            FChosen->AppendKey(FCandidates->Key());
    };
    FChosen = new TFROsobyChoice(FSaved, "F5", add, "Brak osób odpowiedzialnych");
    FChosen->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    connect(FCandidates->GL(), &QAbstractItemView::doubleClicked, this, add);
    SetForm(Form{Control(new TFRZlecInfo(caseGUID)), Row{Control(FCandidates), Control(FChosen)},
                 Group{"Dokumentacje:", Input(FOfConstruction, "Konstrukcyjna:").Wide().ReadOnly(),
                       Input(FOfTechnology, "Technologiczna:").Wide().ReadOnly()}});

    FApply = AddSideButton("&Zastosuj", [this] { Save(), View()->Refresh(); });
    FApply->setEnabled(false);
    connect(FChosen, &TFROsobyChoice::Changed, this,
            [this] { FApply->setEnabled(ChosenKeys().Values() != FSaved.Keys.Values()); });
}

void TEOsobyOdpowPodZlec::ReadCandidates()
{
    FCandidates->setMinimumWidth(fontMetrics().height() * 22);
    FCandidates->OnGetCellParams = [](TCellParams &cell) {
        if (cell.Field->FieldName() == "NazwiskoImie")
            cell.Icon = QIcon::fromTheme("user-identity");
    };
    FCandidates->Read("SELECT o.GUID, GROUP_CONCAT(og.IdnUser ORDER BY og.IdnUser SEPARATOR ', ') AS IdnUser, "
                      "CONCAT_WS(' ', o.Nazwisko, o.Imie1, NULLIF(o.Imie2, '')) AS NazwiskoImie FROM osoby o "
                      "JOIN grupy_osob g ON g.OsobaGUID = o.GUID JOIN osoby og ON og.GUID = g.GrupaGUID "
                      "WHERE g.GrupaGUID IN (@GR_TOB, @GR_TOP) AND o.rodzaj = 1 AND o.deleted = 0 "
                      "GROUP BY o.GUID ORDER BY NazwiskoImie");
}

void TEOsobyOdpowPodZlec::ReadResponsible()
{
    const auto linked = SqlWork->OpenClientDataSet(
        {"SELECT l.osoba FROM crm_usr_links l JOIN osoby o ON o.GUID = l.osoba AND o.rodzaj = 1 "
         "WHERE l.commisionGUID = ? AND l.poziom = 1 "
         "AND l.osoba IN (SELECT OsobaGUID FROM grupy_osob WHERE GrupaGUID IN (@GR_TOB, @GR_TOP)) ORDER BY o.Nazwisko",
         FCaseGUID});
    FSaved.Keys.AddFieldValues(*linked, "osoba");
    ReadNames();
}

void TEOsobyOdpowPodZlec::ReadNames()
{
    SqlWork->ExecSQL(
        {"CALL pr_GetOsobyProw_TOBTOP(?, @_OsobaTOB_GUID, @_OsobaTOB_Str, @_OsobaTOP_GUID, @_OsobaTOP_Str, "
         "@_OsobaAutor_GUID, @_OsobaAutor_Str)",
         FCaseGUID});
    const QVariantList names = SqlWork->GetRowValues("SELECT @_OsobaTOB_Str AS Osoba_TOB, @_OsobaTOP_Str AS Osoba_TOP");
    FOfConstruction = names[0].toString();
    FOfTechnology = names[1].toString();
}

TArrayIN TEOsobyOdpowPodZlec::ChosenKeys() const
{
    TArrayIN keys;
    FChosen->GetKeys(keys);
    return keys;
}

void TEOsobyOdpowPodZlec::Save()
{
    const QVariantList chosen = ChosenKeys().Values();
    QVariantList removed = FSaved.Keys.Values();
    removed.removeIf([&](const QVariant &person) { return chosen.contains(person); });
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        {"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND poziom = 1 AND osoba IN (?)", FCaseGUID, removed});
    for (const QVariant &person : chosen)
        SqlWork->ExecSQL({"DO crm_Insert_crm_usr_links(?, ?, 1, 0)", FCaseGUID, person});
    save.Commit();
    FChosen->GetKeys(FSaved.Keys);
    FApply->setEnabled(false);
    ReadNames();
    TPlaces::Broadcast(RECORDSCHANGED, int(siKontraktyZlecenia), QVariantList{FCaseGUID});
}

} // namespace

bool ExecuteResponsiblePersons(const QString &caseGUID)
{
    return TEOsobyOdpowPodZlec(caseGUID).Execute();
}
