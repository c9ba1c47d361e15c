#include "E_Klonowanie.h"
#include "E_KlonowanieWizard.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "production/construction/C_TOBRules.h"

QString CloneWarning(int sourceKind, int targetKind)
{
    if (sourceKind == tobWhole)
        return " U W A G A! Nie można klonować całego obiektu tą opcja ";
    if (sourceKind == tobDrawing && targetKind != tobWhole)
        return " U W A G A! Rysunek powinien być klonowany tylko pod cały obiekt ";
    if (sourceKind == tobElement && targetKind != tobDrawing)
        return " U W A G A! Element powinien być klonowany tylko pod rysunek ";
    if (sourceKind == tobDetail && targetKind != tobElement)
        return " U W A G A! Detal powinien być klonowany tylko pod element ";
    return {};
}

namespace {

class TEKolonowanieTOBWizard : public TEKlonowanieWizard
{
public:
    explicit TEKolonowanieTOBWizard(const QString &caseGUID);

private:
    enum TMode { cmDrawings, cmPosition, cmWhole };
    enum TStep {
        csBegin = 0,
        csAlsoClone = 5,
        csSources = 10,
        csMark = 20,
        csTargets = 30,
        csParent = 40,
        csClone = 80
    };

    static TFRWizardRows *NewPositionList();
    void AddMethodPage();
    void AddParentPage();
    TSqlText Step(TStep step, const QString &object = "", int flag = 0) const;
    void Begin();
    bool ListPositions();
    bool MarkPositions();
    QString Warning() const;
    QString Question() const override;
    void Clone() override;

    TFRWizardRows *const FPositions = NewPositionList(), *const FParents = NewPositionList();
    int FMode = cmDrawings, FMarker = -1;
    bool FSeries = false, FSubAssemblies = false, FTechnology = false;
    const TSessionTables FSessionTables{"clone_wizard_tob", "@clone_tob."};
};

TEKolonowanieTOBWizard::TEKolonowanieTOBWizard(const QString &caseGUID)
    : TEKlonowanieWizard("EKolonowanieTOBWizard", "Klonowanie zleceń", caseGUID)
{
    AddMethodPage();
    AddOrderPage("Wybór zlecenia do klonowania", FSource, [this] { Begin(); });
    AddPage(
        {.Title = "Znacznik TOB",
         .SubTitle = "Wybór znacznika TOB",
         .Form = Form{Input(FMarker)
                          .Choices(TChoices{{-1, "Wszystkie"}, {0, "Tylko aktywne"}, {1, "Tylko aktywne i kooperacja"}})
                          .As(ekList)},
         .Next = [this] { return ListPositions(); }});
    AddPage({.Title = "Wybór TOB-a do klonowania",
             .SubTitle = "Wybór TOB-a do klonowania z wybranego zlecenia",
             .Form = Form{Control(FPositions)},
             .Enabled = [this] { return FMode != cmWhole; },
             .Next = [this] { return MarkPositions(); }});
    AddOrderPage("Wybór zlecenia do którego zostanie sklonowane", FTarget, [this] {
        if (FMode == cmPosition)
            FParents->Read(Step(csTargets));
    });
    AddParentPage();
}

TFRWizardRows *TEKolonowanieTOBWizard::NewPositionList()
{
    return new TFRWizardRows(
        "EKolonowanieTOBWizard_Pozycje", "GUID",
        {Col("Symbol", "Symbol", 24), Col("Nazwa", "Nazwa", 40), Col("NazwaFull", "Pełna nazwa", 40).Hidden(),
         Col("Rysunek_Symbol", "Rys symbol", 12).Hidden(), Col("Rysunek_Nazwa", "Rys nazwa", 24).Hidden(),
         Col("Element_Symbol", "Element symbol", 12).Hidden(), Col("Element_Nazwa", "Element nazwa", 24).Hidden()});
}

void TEKolonowanieTOBWizard::AddMethodPage()
{
    const TChoices modes{{cmDrawings, "Zaznaczone rysunki"},
                         {cmPosition, "Wybrane pozycje dokumentacji"},
                         {cmWhole, "Całe obiekty zlecenia"}};
    AddPage(
        {"Metoda klonowania", "Wybór metody klonowania TOB-ów",
         Form{Group{"   Metoda klonowania   ", Input(FMode).Choices(modes).As(ekList)},
              Group{"   Klonuj uwzględniając ...   ", Input(FSeries, "&Serie"), Input(FSubAssemblies, "&Podzespoły")},
              Group{"   Klonowanie technologii   ", Input(FTechnology, "&Klonuj również technologię")}}});
}

void TEKolonowanieTOBWizard::AddParentPage()
{
    auto *const warning = new QLabel;
    warning->setStyleSheet("color: red; font-weight: bold");
    const auto showWarning = [this, warning] { warning->setText(Warning()); };
    connect(FParents->DS(), &TDataSource::DataChange, warning, showWarning);
    FParents->SetTree("GUID", "ParentGUID");
    AddPage({.Title = "Wybór TOB-a do któego ma być sklonowane",
             .Form = Form{Control(FParents), Control(warning)},
             .Enabled = [this] { return FMode == cmPosition; },
             .Enter =
                 [this, showWarning] {
                     FParents->GL()->Model()->SetOpenLevels(1);
                     showWarning();
                 },
             .Next =
                 [this] {
                     if (FPositions->Rows["Def_Obj"]->AsInteger() != tobWhole)
                         return true;
                     DBScreenApp->ShowWarning(Warning().trimmed());
                     return false;
                 }});
}

TSqlText TEKolonowanieTOBWizard::Step(TStep step, const QString &object, int flag) const
{
    return {"CALL pr_Clone_TOB_Wizard(?, ?, ?, ?, ?, ?, ?)",
            int(step),
            FMode,
            (step < csTargets ? FSource : FTarget)->Key(),
            object,
            flag,
            FMarker,
            int(FTechnology)};
}

void TEKolonowanieTOBWizard::Begin()
{
    SqlWork->ExecSQL(Step(csBegin));
    SqlWork->ExecSQL(Step(csAlsoClone, "S", FSeries));
    SqlWork->ExecSQL(Step(csAlsoClone, "P", FSubAssemblies));
}

bool TEKolonowanieTOBWizard::ListPositions()
{
    if (FMode == cmWhole) {
        SqlWork->ExecSQL(Step(csSources));
        return true;
    }
    FPositions->Read(Step(csSources));
    FPositions->TickIn(FMode == cmDrawings ? "Checked" : "");
    FPositions->SetTree("GUID", "ParentGUID");
    if (FMode == cmDrawings)
        FPositions->SetViewKind(TFRGridView::vkTable);
    else
        FPositions->GL()->Model()->SetOpenLevels(2);
    return FPositions->HasChoice("To zlecenie nie ma takich pozycji dokumentacji.");
}

bool TEKolonowanieTOBWizard::MarkPositions()
{
    if (FMode == cmPosition) {
        constexpr int theOnlyOne = -1;
        SqlWork->ExecSQL(Step(csMark, FPositions->Key(), theOnlyOne));
        return true;
    }
    const QVariantList ticked = FPositions->TickedKeys();
    for (const QVariant &drawing : FPositions->Keys())
        SqlWork->ExecSQL(Step(csMark, drawing.toString(), ticked.contains(drawing)));
    return FPositions->HasTicks("Zaznacz rysunki do sklonowania.");
}

QString TEKolonowanieTOBWizard::Warning() const
{
    if (!FPositions->Rows.HasRecords() || !FParents->Rows.HasRecords())
        return {};
    return CloneWarning(FPositions->Rows["Def_Obj"]->AsInteger(), FParents->Rows["Def_Obj"]->AsInteger());
}

QString TEKolonowanieTOBWizard::Question() const
{
    const QString doubled = SqlWork->GetStringValue(
        {"SELECT GROUP_CONCAT(DISTINCT t.Symbol ORDER BY t.Symbol SEPARATOR ', ') FROM clone_wizard_tob w "
         "JOIN pr_tob s ON s.GUID = w.GUID JOIN pr_tob t ON t.Def_Obj = s.Def_Obj AND t.Symbol = s.Symbol "
         "WHERE t.Case_GUID = ? AND t.Symbol <> '' AND ? IN ('', t.ParentGUID)",
         FTarget->Key(), FMode == cmPosition ? FParents->Key() : QString("")});
    return doubled.isEmpty() ? QString()
                             : QString("W zleceniu docelowym jest już: %1. Czy sklonować drugi raz?").arg(doubled);
}

void TEKolonowanieTOBWizard::Clone()
{
    SqlWork->ExecSQL(FMode == cmPosition ? Step(csParent, FParents->Key()) : Step(csTargets));
    SqlWork->ExecSQL(Step(csClone));
}

} // namespace

bool ExecuteCloneTOBWizard(const QString &caseGUID)
{
    return TEKolonowanieTOBWizard(caseGUID).Execute();
}
