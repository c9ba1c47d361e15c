#include "E_TOB_ROZWizard.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TArrayIN.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"
#include "production/construction/C_TOB.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TETOB_ROZWizard : public TEWizardPersist
{
public:
    TETOB_ROZWizard(TPersistentDataSetBrowseShell &shell, TRevisionMode mode);

private:
    TFRWizardRows *NewPositionList() const;
    void AddDetailsPage();
    QString Summary() const;
    bool BeforeExecute() override;
    bool ApplyResult() override;

    TPersistentDataSetBrowseShell &FShell;
    const bool FOfObjects;
    TFRWizardRows *const FKinds =
        new TFRWizardRows("ETOB_ROZWizard_Typy", "Value", {Col("Value", "Rodzaj", 8), Col("DisplayValue", "Opis", 40)});
    TFRWizardRows *const FPositions = NewPositionList();
    QString FKindText, FNumber;
    TDecimal FIncrement = TDecimal(1).DividedBy(10, 1);
};

TETOB_ROZWizard::TETOB_ROZWizard(TPersistentDataSetBrowseShell &shell, TRevisionMode mode)
    : TEWizardPersist("ETOB_ROZWizard", "rewizja/odstępstwa/zmiany"), FShell(shell), FOfObjects(mode == rmConstruction)
{
    AddPage({.Title = "Typ zmian", .Form = Form{Control(FKinds)}, .Next = [this] {
                 return FKinds->HasChoice("Słownik rodzajów kart zmian jest pusty.");
             }});
    AddDetailsPage();
    AddPage(
        {.Title = FOfObjects ? "Wybór pozycji TOB podlegających zmianom" : "Wybór pozycji TOP podlegających zmianom",
         .Form = Form{Control(FPositions)},
         .Next = [this] { return FPositions->HasTicks("Zaznacz pozycje, których dotyczy zmiana."); }});
    AddPage({"Przetwarzanie", {}, Form{Text([this] { return Summary(); })}});
}

TFRWizardRows *TETOB_ROZWizard::NewPositionList() const
{
    const TColumnDef version = Col("ver", "Wersja", 7), number = Col("nr_zmiany", "Nr zmiany", 10),
                     kind = Col("typ_zmiany", "Typ zmiany", 7);
    if (!FOfObjects)
        return new TFRWizardRows("ETOB_ROZWizard_TOP", "GUID",
                                 {Col("lp_vc", "Lp", 7), Col("towrnazwa", "Opis", 36), version, number, kind});
    return new TFRWizardRows("ETOB_ROZWizard_TOB", "GUID",
                             {Col("Symbol", "Symbol", 20), version, Col("Nazwa", "Nazwa", 26), number, kind,
                              Col("status", "Status", 11), Col("Numery_Kart", "Numery kart", 12)});
}

void TETOB_ROZWizard::AddDetailsPage()
{
    const auto number = [this](const char *kind, const char *caption) {
        return Input(FNumber, caption).Width(20).MaxLength(64).Visible([this, kind] { return FKinds->Key() == kind; });
    };
    const auto inTenths = [](const QVariant &value) {
        const TDecimal step = value.value<TDecimal>();
        if (step <= 0 || step != step.Rounded(1))
            throw EError("Wersja rośnie co najmniej o 0,1, w pełnych dziesiątych.");
    };
    AddPage({.Title = "Informacje szczegółowe",
             .Form = Form{Input(FKindText, "Typ zmiany:").As(ekShown).Wide(), number("R", "Numer rewizji:"),
                          number("O", "Numer karty odstępstw:"),
                          Input(FIncrement, "Zwiększ nr wersji o:").Width(6).Format("0.0").Check(inTenths)},
             .Enter = [this] {
                 const QString kind = FKinds->Key() + " - " + FKinds->Rows["DisplayValue"]->AsString();
                 if (std::exchange(FKindText, kind) != kind)
                     FNumber.clear();
             }});
}

QString TETOB_ROZWizard::Summary() const
{
    return QString("Typ zmiany: %1\nNr zmiany: %2\nZaznaczonych pozycji: %3\n\n"
                   "Ich obecny stan trafi do archiwum, a numer wersji zostanie zwiększony.")
        .arg(FKindText, FNumber.isEmpty() ? "brak" : FNumber)
        .arg(FPositions->Rows.CheckedRows().size());
}

bool TETOB_ROZWizard::BeforeExecute()
{
    FKinds->Read("SELECT * FROM slowniki_pierwotne WHERE Slownik_GUID = 'PROD_KARTY_ODST' ORDER BY lp, `Value`");
    FKinds->LocateKey("R");
    if (FOfObjects) {
        // With the details, which the caller's tree may not have.
        FPositions->SetTree("GUID", "ParentGUID");
        FPositions->Read(
            {"SELECT t.GUID, t.ParentGUID, t.Def_Obj, t.Symbol, t.Nazwa, t.ver, t.nr_zmiany, t.typ_zmiany, "
             "t.Numery_Kart, s.DisplayValue AS status, 0 AS Checked FROM pr_tob t "
             "LEFT JOIN slowniki_pierwotne s ON s.Slownik_GUID = 'PROD_STATUSY_TOB' "
             "AND s.`Value` = CAST(t.Status_Tob AS CHAR) WHERE t.Case_GUID = ? AND t.Def_Obj > 0 "
             "ORDER BY IF(t.Nr_Poz = '', t.Symbol, LPAD(t.Nr_Poz, 12, '0'))",
             FShell["Case_GUID"]->Value()});
        FPositions->GL()->Model()->SetOpenLevels(2);
    } else {
        TArrayIN operations;
        operations.AddFieldValues(*FShell.GetDataSet(), "GUID");
        FPositions->Read({"SELECT GUID, lp_vc, towrnazwa, ver, nr_zmiany, typ_zmiany, 0 AS Checked FROM zmpo "
                          "WHERE GUID IN (?) ORDER BY lp_int",
                          operations.Values()});
    }
    FPositions->TickIn("Checked");
    FPositions->LocateKey(FShell["GUID"]->Value());
    return true;
}

bool TETOB_ROZWizard::ApplyResult()
{
    const QVariantList keys = FPositions->TickedKeys();
    const TSqlText table = FOfObjects ? "pr_tob" : "zmpo", object = FOfObjects ? "GUID" : "TobGUID";
    const TSqlText chosen(" WHERE GUID IN (?)", keys);
    TSaveScope save(*SqlWork->GetConnection());
    const auto objects =
        SqlWork->OpenQuery("SELECT DISTINCT " + object + " AS GUID FROM " + table + chosen + " FOR UPDATE");
    for (; !objects->Eof(); objects->Next())
        SqlWork->ExecSQL({"CALL pr_Rewizje_TOBToArch(?)", (*objects)["GUID"]->Value()});
    SqlWork->ExecSQL("UPDATE " + table +
                     TSqlText(" SET typ_zmiany = ?, nr_zmiany = IFNULL(?, ''), ver = pr_Rewizje_Next_Version(ver, ?)",
                              FKinds->Key(), FNumber, FIncrement) +
                     chosen);
    save.Commit();
    FOfObjects ? TobChanged() : FShell.RefreshRowsByKeys(keys);
    return true;
}

} // namespace

bool ExecuteRevisionWizard(TPersistentDataSetBrowseShell &shell, TRevisionMode mode)
{
    if (!shell.HasRecords())
        return false;
    shell.PostIfEditing();
    if (shell.GetChangeCount() > 0) {
        DBScreenApp->ShowWarning("Należy zapisać dokumentację przed dokonaniem wprowadzania zmian wersji!");
        return false;
    }
    return TETOB_ROZWizard(shell, mode).Execute();
}
