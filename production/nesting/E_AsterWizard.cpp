#include "C_AsterWizard.h"
#include "D_Aster.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/props/JClasses.h"
#include "production/construction/C_TOB.h"
#include "production/tools/FR_SubOrders.h"

namespace {

class TEAsterWizard : public TEWizardPersist
{
public:
    TEAsterWizard(bool isExport, const QString &caseGUID);

private:
    using TSteps = std::initializer_list<std::pair<const char *, std::function<void()>>>;

    void AddExportPages();
    void AddImportPages();
    static bool Run(const TSteps &steps);

    void ActivePageShown(int page) override;
    bool BeforeExecute() override;
    bool ApplyResult() override;

    const QString FCaseGUID; // that the wizard was begun for
    std::optional<TDAster> FAster{std::in_place};
    QVariantList FArticle;
    TFRSubOrders *const FOrders = new TFRSubOrders("EAsterWizard_Zlecenia");
};

TEAsterWizard::TEAsterWizard(bool isExport, const QString &caseGUID)
    : TEWizardPersist("EAsterWizard", "ASTER wizard"), FCaseGUID(caseGUID)
{
    AddPage(
        {.Title = "Wybór bazy Aster",
         .SubTitle = isExport ? "Detale z blachy idą do programu rozkroju" : "Rozkroje wracają do dokumentacji",
         .Form = Form{Text([] { return "Wybrana baza: " + AsterDatabaseName(); }), Button("Wybór bazy Aster",
                                                                                          [this] {
                                                                                              if (ChooseAsterDatabase())
                                                                                                  FAster.emplace();
                                                                                          })},
         .Next = [this] {
             return Run({{"Inicjowanie", [this] { FAster->UpgradeAsterSchema(); }}});
         }});
    AddPage({.Title = "Podzlecenie", .Form = Form{Control(FOrders)}, .Next = [this, isExport] {
                 if (!FOrders->HasChoice("Nie ma żadnego podzlecenia."))
                     return false;
                 FAster->CaseGUID = FOrders->Key();
                 return Run({{"Inicjowanie", [this] { FAster->InitExchange(); }},
                             {"Synchronizacja", [this] { FAster->SyncArticle(); }},
                             {"Wprowdzanie", [this, isExport] {
                                  if (isExport)
                                      FAster->PrepareExport();
                                  FArticle = SqlWork->GetRowValues(FAster->ArticleRows());
                              }}});
             }});
    isExport ? AddExportPages() : AddImportPages();
}

/// In the progress window, which has gone before an error is shown.
bool TEAsterWizard::Run(const TSteps &steps)
{
    DBScreenApp->ProgressStart(akCopyFiles, "Rozpoczęcie");
    const auto after = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressSetRange(0, int(steps.size()));
    DBScreenApp->ProgressSetCancelVisible(true);
    for (const auto &[text, step] : steps) {
        DBScreenApp->ProgressStepBy(1, text);
        if (DBScreenApp->ProgressCancelled())
            throw EAbort();
        step();
    }
    return true;
}

void TEAsterWizard::AddExportPages()
{
    auto *const parts = new TFRWizardRows("EAsterWizard_Detale", "GUID",
                                          {Col("D_Identyfikator", "Detal", 20), Col("D_PartDescription", "Nazwa", 24),
                                           Col("D_CountAnalog", "Sztuk", 7), Col("Material", "Materiał", 11),
                                           Col("Grubosc", "Grubość, mm", 11), Col("G_MinRectX", "Długość, mm", 11),
                                           Col("G_MinRectY", "Szerokość, mm", 12), Col("Shape", "Kształt", 8)});
    auto *const sent = new TFRWizardRows(
        "EAsterWizard_Wyslane", "PartIdx",
        {Col("PartIdx", "Nr", 7), Col("Identyfikator", "Detal", 24), Col("PartDescription", "Nazwa", 28),
         Col("CountAnalog", "Sztuk", 7), Col("CountMirror", "Lustrzanych", 10), Col("PartGeoIdx", "Nr geometrii", 11)});
    const auto article = [this] {
        return QString("Nr podzlecenia: %1    Nazwa: %2    Ilość detali: %3")
            .arg(FArticle.value(0).toString(), FArticle.value(1).toString(), FArticle.value(3).toString());
    };
    AddPage({.Title = "Detale do wysłania",
             .Form = Form{Text(article), Control(parts)},
             .Enter = [this, parts] { parts->Read(FAster->PartRows()); },
             .Next =
                 [this, sent] {
                     Run({{"Eksport", [this] { FAster->ExportParts(); }}});
                     return Run({{"Odczyt", [this, sent] { sent->Read(FAster->AsterPartRows()); }}});
                 }});
    AddPage({.Title = "Wysłane", .SubTitle = "Tak widzi je program rozkroju", .Form = Form{Control(sent)}});
}

void TEAsterWizard::AddImportPages()
{
    auto *const orders = new TFRWizardRows("EAsterWizard_Import", "NrWewn",
                                           {Col("NrWewn", "Nr podzlecenia", 16), Col("ArticleDescription", "Nazwa", 40),
                                            Col("detalcount", "Ilość detali", 11)});
    auto *const geometry = new TFRWizardRows("EAsterWizard_Geometria", "IdxGeoDet",
                                             {Col("Oznaczenie", "Detal", 20), Col("Nazwa", "Nazwa", 24),
                                              Col("MinRectX", "Długość, mm", 11), Col("MinRectY", "Szerokość, mm", 12),
                                              Col("AreaNet", "Pole netto, mm²", 13),
                                              Col("AreaBrt", "Pole brutto, mm²", 13), Col("Weight", "Masa, kg", 9)});
    AddPage({.Title = "Rozkroje do wczytania",
             .Form = Form{Control(orders)},
             .Enter = [this, orders] { orders->Read(FAster->ArticleRows()); },
             .Next =
                 [this, geometry] {
                     Run({{"Import", [this] { FAster->ImportNesting(); }}});
                     TobChanged();
                     geometry->Read(FAster->GeometryRows());
                     return true;
                 }});
    AddPage(
        {.Title = "Wczytane", .SubTitle = "Detale mają wymiary i masy z rozkroju", .Form = Form{Control(geometry)}});
}

/// Enter goes on with the file that was chosen last.
void TEAsterWizard::ActivePageShown(int page)
{
    if (QWidget *const button = page == 0 ? focusWidget() : nullptr)
        button->clearFocus();
}

bool TEAsterWizard::BeforeExecute()
{
    FOrders->ReadOrders();
    FOrders->LocateKey(FCaseGUID);
    return true;
}

bool TEAsterWizard::ApplyResult()
{
    FAster->CloseAsterConnections();
    return true;
}

} // namespace

bool ExecuteAsterWizard(bool isExport, const QString &caseGUID)
{
    return TEAsterWizard(isExport, caseGUID).Execute();
}
