#include "C_Obun.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "production/construction/C_TOB.h"
#include "shell/places/SysIds.h"

const TChoices &DeviationKinds()
{
    static const TChoices kinds{{"O", "karta odstępstw"},
                                {"B", "karta braków"},
                                {"U", "karta uzupełnień"},
                                {"N", "(NCR)-non conformances reports"}};
    return kinds;
}

static const TSqlText DeviationCards = "SELECT tob.*, CONCAT_WS(' ', o.Nazwisko, o.Imiona) AS osoba FROM pr_tob tob "
                                       "LEFT JOIN osoby o ON o.GUID = tob.OsobaGUID WHERE tob.Def_Obj = -4";

static TFieldDefsCollection DeviationColumns()
{
    QStringList kinds, letters;
    for (const TChoice &kind : DeviationKinds()) {
        letters += kind.Value.toString();
        kinds += kind.Text;
    }
    return {Col("nr_zmiany", "Nr zmiany", 12),
            Col("Nazwa", "Nazwa", 40),
            Col("Typ_Zmiany", "Typ zmiany", 18).OneOf(kinds, letters),
            Col("date_loco", "Data zmiany", 11).Format("yyyy-mm-dd"),
            Col("ParamA", "Nr rysunku", 14),
            Col("Numery_Kart", "Numery kart", 14),
            Col("osoba", "Kartę wprowadził", 22),
            Col("Uwagi", "Uwagi", 36),
            Col("ver", "Wersja", 7).Hidden(),
            Col("Status", "Status", 7).Hidden()};
}

TShell_Obun::TShell_Obun()
{
    SetupShell(kmList, "tob", "GUID");
    DefaultSQL = DeviationCards;
    FieldDefs() = DeviationColumns();
    DefineFilters("cds_Obun",
                  {Filter("tob.nr_zmiany", "Nr zmiany"), Filter("tob.date_loco", "Data zmiany").Type(ftDate),
                   Filter("tob.ParamA", "Nr rysunku")});
    GetDataSet()->SetIndexFieldNames("nr_zmiany");
}

TSqlText TShell_Obun::GetDefaultSQL()
{
    return DefaultSQL + TSqlText(" AND tob.Case_GUID = ?", CaseGUID());
}

bool TShell_Obun::ChooseCase()
{
    if (!ChooseFromChoiceList(Context, "P", "Wybierz podzlecenie"))
        return false;
    Reopen();
    return true;
}

/// Changes of a technology may make cards.
void TShell_Obun::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == siTOB)
        ReopenKeepPosition();
    else
        TClientDataSetBrowseShell::RecordsChanged(place, keys);
}

int TShell_Obun::AskFilters()
{
    if (CaseGUID().isEmpty() && !ChooseFromChoiceList(Context, "P", "Wybierz podzlecenie"))
        return -1;
    return TClientDataSetBrowseShell::AskFilters();
}

void TShellETOPZmPo_Obun::NewRecordHook()
{
    TShellETOPZmPo::NewRecordHook();
    FieldByName("rodzaj_typ")->SetValue(1);
}

TShellE_Obun::TShellE_Obun()
{
    TFieldDefsItem &pieces = Operations.FieldDefs()["pr_ilosc_seria"]; // a deviation has its own
    pieces.ExtOptions.Focusing = true;
    pieces.OnValidate = [](TField *typed) {
        if (typed->AsDecimal() != typed->AsDecimal().Rounded(0))
            throw EDatabaseError("Seria to liczba sztuk, bez ułamka. Czas przygotowawczy wpisz w kolumnie TPZ.");
    };
    SetupShell(kmRecord, "tob", "GUID");
    DefaultSQL = DeviationCards;
    FieldDefs() = {Col("nr_zmiany", "Nr zmiany").Required(),
                   Col("Nazwa", "Nazwa").Required(),
                   Col("Typ_Zmiany", "Typ zmiany"),
                   Col("date_loco", "Data zmiany"),
                   Col("ParamA", "Nr rysunku"),
                   Col("ParamB", "Obciążyć (kod)"),
                   Col("Uwagi", "Zamiany konstrukcyjne"),
                   Col("uwagi_techn", "Zmiany materiałowe"),
                   Unseen("osoba").ReadOnly()};
    Permissions = spEdit | spInsert | spDelete;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
}

QString TShellE_Obun::CaseGUID() const
{
    return HasRecords() ? FieldByName("Case_GUID")->AsString() : Context.toString();
}

void TShellE_Obun::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const QString whole = GetTOBForCase(Context.toString());
    if (whole.isEmpty())
        throw EError("Karta odstępstw należy do podzlecenia: wybierz je najpierw.");
    GetDataSet()->SetFieldValues(
        "Def_Obj;Case_GUID;ParentGUID;ParentGUID_tech;OsobaGUID;osoba;Typ_Zmiany;date_loco;Ilosc;Ilosc_Seria",
        QVariantList{-4, Context, whole, whole, User->GetUserGUID(), User->GetFullName(), "O",
                     QDateTime(QDate::currentDate(), {}), 1, 1});
}

/// People, lists and work cards know it by its number.
bool TShellE_Obun::CanApply()
{
    if (!TDBAppShellModify::CanApply())
        return false;
    if (!HasRecords() || FieldByName("nr_zmiany")->Value() == FieldByName("nr_zmiany")->OldValue())
        return true;
    const QString number = FieldByName("nr_zmiany")->AsString();
    return SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM pr_tob "
                                     "WHERE Case_GUID = ? AND Def_Obj = -4 AND nr_zmiany = ? AND GUID <> ?)",
                                     CaseGUID(), number, KeyValue()}) == 0 ||
           DBScreenApp->AskYesNo(
               QString("To podzlecenie ma już kartę odstępstw \"%1\".\nCzy mimo to zapisać drugą?").arg(number),
               false) ||
           RefuseFor("nr_zmiany");
}

/// Nobody issues a card for its work meanwhile.
void TShellE_Obun::ApplyRecord()
{
    SqlWork->ExecSQL({"CALL pr_TOB_Lock(?)", CaseGUID()});
    TDBAppShellModify::ApplyRecord();
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), TobChanged);
}

bool DeleteDeviationCard(const QString &guid)
{
    if (!CheckOperation(roDelete, User->GetLevel(DeviationsRight), DeviationsRight))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    const int cards = SqlWork->GetIntegerValue({"SELECT pr_OBUN_Deleted(?, FALSE) AS ilosc", guid});
    save.Commit();
    if (cards < 1) {
        TPlaces::Broadcast(RECORDSCHANGED, int(siObun), QVariantList{guid});
        TobChanged();
        return true;
    }
    DBScreenApp->ShowInfo(QString("Nie moge usunąć pozycji z powodu podłączonej do niej %1 kart(y) pracy ").arg(cards));
    return false;
}
