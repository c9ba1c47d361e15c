#include "E_Klonowanie.h"
#include "E_KlonowanieWizard.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/grids/TGridList.h"
#include "production/construction/C_TOBRules.h"
#include "production/construction/D_TOB.h"

namespace {

class TEKolonowanieTOPWizard : public TEKlonowanieWizard
{
public:
    explicit TEKolonowanieTOPWizard(const QString &caseGUID);

private:
    enum TKind { ckTickedDrawings, ckDrawingToDrawing };
    enum TStep { csBegin, csMarkDrawing, csElements, csMarkElement, csTargets, csTargetDrawing, csClone, csStatus };

    static TFRWizardRows *NewDrawingList();
    void AddElementPage();
    void AddStatusPage();
    TSqlText Step(TStep step, const QString &object = "", int flag = 0) const;
    void SendTicks(TStep step, const TFRWizardRows &list);
    bool MarkDrawings();
    void Clone() override;
    QString Question() const override;

    TFRWizardRows *const FDrawings = NewDrawingList(), *const FTargetDrawings = NewDrawingList();
    int FKind = ckTickedDrawings, FScope = 0;
    TFRWizardRows *const FElements =
        new TFRWizardRows("EKolonowanieTOPWizard_Elementy", "Element_GUID",
                          {Col("Rysunek_Symbol", "Symbol rys", 12), Col("Rysunek_Nazwa", "Nazwa rys", 24),
                           Col("Element_symbol", "Symbol elem", 12), Col("Element_nazwa", "Nazwa elem", 30)});
    const TSessionTables FSessionTables{"clone_wizard_top", "@clone_top."};
};

TEKolonowanieTOPWizard::TEKolonowanieTOPWizard(const QString &caseGUID)
    : TEKlonowanieWizard("EKolonowanieTOPWizard", "Klonowanie technologii ", caseGUID)
{
    const TChoices kinds{{ckTickedDrawings, "Wszystkich wybranych rysunków"},
                         {ckDrawingToDrawing, "Z rysunku do rysunku"}};
    AddPage({"Rodzaj klonowania", {}, Form{Group{"   Rodzaj klonowania   ", Input(FKind).Choices(kinds).As(ekList)}}});
    AddOrderPage("Wybór zlecenia do kolonowania", FSource, [this] {
        FDrawings->Read(Step(csBegin, "", FKind));
        FDrawings->TickIn(FKind == ckTickedDrawings ? "checked" : "");
    });
    AddPage({.Title = "Wybór rysunku do klonowania", .Form = Form{Control(FDrawings)}, .Next = [this] {
                 return MarkDrawings();
             }});
    AddElementPage();
    AddOrderPage("Wybór zlecenia docelowego ", FTarget, [this] { FTargetDrawings->Read(Step(csTargets)); });
    AddPage({.Title = "Wybór rysunku docelowego",
             .Form = Form{Control(FTargetDrawings)},
             .Enabled = [this] { return FKind == ckDrawingToDrawing; },
             .Next =
                 [this] {
                     SqlWork->ExecSQL(Step(csTargetDrawing, FTargetDrawings->Key(), 1));
                     return FTargetDrawings->HasChoice("To zlecenie nie ma rysunków.");
                 }});
    AddStatusPage();
}

TFRWizardRows *TEKolonowanieTOPWizard::NewDrawingList()
{
    auto *const list =
        new TFRWizardRows("EKolonowanieTOPWizard_Rysunki", "Rysunek_GUID",
                          {Col("Rysunek_Symbol", "Symbol rys", 16), Col("Rysunek_Nazwa", "Nazwa rys", 40)});
    list->OnGetCellParams = [](TCellParams &cell) {
        if (cell.Field->FieldName() == "Rysunek_Symbol")
            cell.Icon = M_Tesmar().KindIcon(tobDrawing);
    };
    return list;
}

void TEKolonowanieTOPWizard::AddElementPage()
{
    FElements->OnGetCellParams = [](TCellParams &cell) {
        cell.Bold = cell.Field->FieldName() == "Element_symbol";
        if (cell.Bold)
            cell.Icon = M_Tesmar().KindIcon(tobElement);
    };
    AddPage({.Title = "Wybór elementu  do klonowania",
             .Form = Form{Control(FElements), Button("W&szystkie", [this] { FElements->Rows.CheckAll(); })},
             .Next = [this] {
                 SendTicks(csMarkElement, *FElements);
                 return FElements->HasTicks("Zaznacz elementy, których technologia ma być sklonowana.");
             }});
}

void TEKolonowanieTOPWizard::AddStatusPage()
{
    const TChoices scopes{{0, "Dla wszystkich"},
                          {tobElement, "Tylko dla Elementów (podzespołów)"},
                          {tobDetail, "Tylko dla Detali (serii)"}};
    AddPage({"Ustaw status", "Które pozycje dostaną status \"Sklonowane\"",
             Form{Input(FScope).Choices(scopes).As(ekList)}});
}

TSqlText TEKolonowanieTOPWizard::Step(TStep step, const QString &object, int flag) const
{
    return {"CALL pr_Clone_TOP_Wizard(?, ?, ?, ?, ?)",
            int(step),
            (step < csTargets ? FSource : FTarget)->Key(),
            object,
            flag,
            FScope};
}

void TEKolonowanieTOPWizard::SendTicks(TStep step, const TFRWizardRows &list)
{
    const QVariantList ticked = list.TickedKeys();
    for (const QVariant &key : list.Keys())
        SqlWork->ExecSQL(Step(step, key.toString(), ticked.contains(key)));
}

bool TEKolonowanieTOPWizard::MarkDrawings()
{
    if (!FDrawings->HasChoice("To zlecenie nie ma rysunków."))
        return false;
    if (FKind == ckDrawingToDrawing)
        SqlWork->ExecSQL(Step(csMarkDrawing, FDrawings->Key(), 1));
    else if (FDrawings->HasTicks("Zaznacz rysunki do sklonowania."))
        SendTicks(csMarkDrawing, *FDrawings);
    else
        return false;
    FElements->Read(Step(csElements));
    FElements->TickIn("checked");
    return true;
}

void TEKolonowanieTOPWizard::Clone()
{
    SqlWork->ExecSQL(Step(csClone));
    SqlWork->ExecSQL(Step(csStatus));
}

QString TEKolonowanieTOPWizard::Question() const
{
    const int replaced = SqlWork->GetIntegerValue("CALL pr_Clone_TOP_Replaced()");
    return replaced ? QString("Pozycje docelowe mają już operacje: %1. Czy zastąpić je sklonowanymi?").arg(replaced)
                    : QString();
}

} // namespace

bool ExecuteCloneTOPWizard(const QString &caseGUID)
{
    return TEKolonowanieTOPWizard(caseGUID).Execute();
}
