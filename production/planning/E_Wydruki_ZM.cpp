#include "E_Wydruki_ZM.h"

#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Dates.h"
#include "framework/props/JClasses.h"
#include "masterdata/TChosenToday.h"
#include "platform/data/TSQLDataSet.h"
#include "production/technology/FR_WizardRows.h"
#include "reports/print/TRAutoPresentRep.h"

namespace {

/// What fr_kelt_ZM_Tool does under its numbers.
enum TPrintoutAction {
    paCollectOrders = 0,
    paListAgents = 10,
    paTickAgent = 11,
    paListTickedAgents = 12,
    paTakeOrdersOfAgents = 30,
    paListOrdersOfAgent = 33,
    paListCategories = 50,
    paTickCategory = 51,
    paTakeOrdersOfCategories = 52,
    paNoteStripsPrinted = 53,
    paListTranches = 60,
    paCollectMarkers = 200,
    paListMarkers = 210,
    paTickMarker = 211,
    paCollectWarehouses = 230,
    paListWarehouses = 240,
    paTickWarehouse = 241
};

/// What is asked for a kind of printout.
enum TAsked { asTranche = 1, asAgents = 2, asCategories = 4, asGoods = 8, asLoading = 16 };

struct TPrintoutKind
{
    QString Kind, Caption; // those without a caption are begun by others
    int Asked;
    QString Scenario; // of all the orders at once
};

const QList<TPrintoutKind> PrintoutKinds{
    {"ZM_KROJCZY", "Krajacz", asTranche | asAgents | asCategories, "CALL_KROJCZY"},
    {"ZM_PAKOWACZ", "Pakowacz", asTranche | asAgents | asCategories, "CALL_PAKOWACZ"},
    {"ZM_AKWIZYTOR_ROZPISKA", "Rozpiska z zamówieniami dla akwizytorów", asTranche | asAgents, {}},
    {"ZM_AKWIZYTOR", "Zamówienia dla akwizytorów", asTranche | asAgents, {}},
    {"ZM_ROZPISKA", "Rozpiska dla akwizytorów", asTranche | asAgents, {}},
    {"ZL_PASKI", "Paski zleceń produkcyjnych", asCategories, "CALL_PASKI_PROD"},
    {"PP_ZALADUNEK", "Załadunek", asCategories | asLoading, {}},
    {"PP_MAGAZYNY", "Plan produkcji według magazynów", asCategories | asLoading, {}},
    {"PP_AKWIZYTORZY", "Plan produkcji według akwizytorów", asTranche | asAgents | asCategories, {}},
    {"ZM_PAKOWACZ2", "Pakowacz II", asTranche | asAgents | asGoods, {}},
    {"ZM_PAKOWACZ3", "Pakowacz III", asTranche | asAgents | asCategories, "CALL_PAKOWACZ3"},
    {"ZM_PAKOWACZ4", "Pakowacz IV", asTranche | asAgents | asGoods, "CALL_PAKOWACZ4"},
    {"ZM_KROJCZY2", {}, asTranche | asAgents | asCategories, "CALL_KROJCZY2"},
    {"ZM_ZESTPROD", {}, asTranche | asAgents | asCategories, "CALL_ZESTPROD"},
    {"ZM_ZESTAKWIZNADZIEN", {}, asTranche | asAgents | asCategories, {}},
    {"ZM_ZESTAKWIZNADZIENMTX", {}, asTranche | asAgents | asCategories, {}},
    {"ZM_ZESTAKWIZNADZIENGRP", {}, asTranche | asAgents | asCategories, {}}};

class TEWydruki_ZM_Wizard : public TEWizardPersist
{
public:
    TEWydruki_ZM_Wizard(const QString &plan, const QString &kind);

private:
    void AddOrderPages();
    void AddLoadingPages();
    bool BeforeExecute() override;
    bool ApplyResult() override;
    void Begin();

    const TPrintoutKind &Kind() const
    {
        return *std::ranges::find(PrintoutKinds, FKind, [](const TPrintoutKind &one) { return one.Kind; });
    }
    std::function<bool()> Asks(int what) const
    {
        return [=, this] { return (Kind().Asked & what) != 0; };
    }
    TSqlText Call(const QVariant &action, const QVariant &key = "", bool checked = false,
                  const QString &group = {}) const;
    /// What is ticked in a list is ticked on the server.
    void SendTicks(TFRWizardRows &list, const QVariant &action, const char *key);
    static TFRWizardRows *NewList(const char *name, const char *key, const TFieldDefsCollection &columns);
    bool Print(const QString &scenario, const QVariant &key = {}, const QString &params = {});
    void PrintPlan(const QString &scenario, const QVariant &key, const QVariant &part);
    void PrintForAgents();
    void PrintMatrices();
    void PrintOrders(const TSqlText &orders, const QString &params);

    const QString FPlan;
    QString FKind;
    TDateRange FDays;
    static inline TChosenToday<TDateRange> ChosenDays;
    bool FPrints = false;

    TFRWizardRows *const FTranches =
        new TFRWizardRows("EWydrukiZM_Transze", "value", {Col("DisplayValue", "Transza", 40)});
    TFRWizardRows *const FAgents =
        NewList("EWydrukiZM_Akwizytorzy", "GUID",
                {Col("Symbol", "Symbol", 14), Col("Nazwa", "Nazwa", 40), Col("Zamowien", "Ilość zamówień", 9)});
    TFRWizardRows *const FCategories =
        NewList("EWydrukiZM_Kategorie", "klucz", {Col("klucz", "ID", 6), Col("valuex", "Opis", 40)});
    TFRWizardRows *const FGoods =
        NewList("EWydrukiZM_Towary", "GUID", {Col("Symbol", "Symbol", 14), Col("Nazwa", "Nazwa", 50)});
    TFRWizardRows *const FMarkers =
        NewList("EWydrukiZM_Wyrozniki", "wyroznik_zlecenia", {Col("DisplayValue", "Wyróżnik zlecenia", 40)});
    TFRWizardRows *const FWarehouses =
        NewList("EWydrukiZM_Magazyny", "idnmagazynu", {Col("Magazyn", "Magazyn", 10), Col("Opis", "Opis", 40)});
};

TFRWizardRows *TEWydruki_ZM_Wizard::NewList(const char *name, const char *key, const TFieldDefsCollection &columns)
{
    auto *const list = new TFRWizardRows(name, key, columns, TFRWizardRows::TickedRows);
    list->TickIn("Checked");
    return list;
}

TEWydruki_ZM_Wizard::TEWydruki_ZM_Wizard(const QString &plan, const QString &kind)
    : TEWizardPersist("EWydruki_ZM_Wizard", "Wizard wydruków"), FPlan(plan),
      FKind(kind.isEmpty() ? PrintoutKinds[0].Kind : kind)
{
    const QDate today = QDate::currentDate();
    FDays = ChosenDays.ValueOr({today, today});
    TChoices kinds;
    for (const TPrintoutKind &one : PrintoutKinds)
        if (!one.Caption.isEmpty() && (!(one.Asked & asLoading) || !plan.isEmpty()))
            kinds += {one.Kind, one.Caption};
    AddPage({.Title = "Termin realizacji",
             .Form = Form{Row{Input(FDays.From, "Data od:").Required(), Input(FDays.To, "Data do:").Required()},
                          Input(FKind, "Wybór wydruku").As(ekList).Choices(kinds).Visible([kind] {
                              return kind.isEmpty();
                          })},
             .Enabled = [kind] { return kind != u"PP_ZALADUNEK"; }, // that is about a plan, whatever the day
             .Next =
                 [this] {
                     if (FDays.To < FDays.From) {
                         DBScreenApp->ShowWarning("Data końcowa jest wcześniejsza od początkowej.");
                         return false;
                     }
                     ChosenDays.Choose(FDays);
                     Begin();
                     return true;
                 }});
    AddOrderPages();
    AddLoadingPages();
    AddPage({.Title = "Wydruk",
             .Form = Form{Input(FPrints, "Wydruk dokumentu").Hint("Bez podglądu, od razu na drukarkę")}});
}

bool TEWydruki_ZM_Wizard::BeforeExecute()
{
    if (Kind().Asked & asLoading)
        Begin();
    return true;
}

/// What the next steps choose from.
void TEWydruki_ZM_Wizard::Begin()
{
    FCategories->Read(Call(paListCategories));
    if (Kind().Asked & asTranche)
        FTranches->Read(Call(paListTranches));
    else
        SqlWork->ExecSQL(Call(paCollectOrders));
    if (Kind().Asked & asLoading) {
        SqlWork->ExecSQL(Call(paCollectMarkers));
        FMarkers->Read(Call(paListMarkers));
    }
}

void TEWydruki_ZM_Wizard::AddOrderPages()
{
    AddPage({.Title = "Transze",
             .SubTitle = "Wybór transzy",
             .Form = Form{Control(FTranches)},
             .Enabled = Asks(asTranche),
             .Next = [this] {
                 if (!FTranches->HasChoice("W tych dniach nie ma zamówień."))
                     return false;
                 SqlWork->ExecSQL(Call(paCollectOrders, "", false, FTranches->Key()));
                 FAgents->Read(Call(paListAgents));
                 return true;
             }});
    AddPage({.Title = "Wybór akwizytora", .Form = Form{Control(FAgents)}, .Enabled = Asks(asAgents), .Next = [this] {
                 SendTicks(*FAgents, paTickAgent, "GUID");
                 SqlWork->ExecSQL(Call(paTakeOrdersOfAgents));
                 if (Kind().Asked & asGoods)
                     FGoods->Read(Call("ZM.GetTowaryZZamowienChk"));
                 return FAgents->HasTicks("Zaznacz akwizytorów.");
             }});
    AddPage({.Title = "Wybór kategorii kolumnowej",
             .Form = Form{Control(FCategories)},
             .Enabled = Asks(asCategories),
             .Next = [this] {
                 SendTicks(*FCategories, paTickCategory, "klucz");
                 SqlWork->ExecSQL(Call(paTakeOrdersOfCategories));
                 return true;
             }});
    AddPage({.Title = "Towary",
             .SubTitle = "Wybierz towar z listy",
             .Form = Form{Control(FGoods)},
             .Enabled = Asks(asGoods),
             .Next = [this] {
                 SendTicks(*FGoods, "UpdateTowrNg", "GUID");
                 return FGoods->HasTicks("Zaznacz towary.");
             }});
}

void TEWydruki_ZM_Wizard::AddLoadingPages()
{
    AddPage({.Title = "Wyróżnik zlecenia",
             .SubTitle = "Wybór wyróżnika zlecenia",
             .Form = Form{Control(FMarkers)},
             .Enabled = Asks(asLoading),
             .Next = [this] {
                 SendTicks(*FMarkers, paTickMarker, "wyroznik_zlecenia");
                 SqlWork->ExecSQL(Call(paCollectWarehouses));
                 FWarehouses->Read(Call(paListWarehouses));
                 return true;
             }});
    AddPage({.Title = "Magazyny kierowców",
             .SubTitle = "Wybór magazynów kierowców",
             .Form = Form{Control(FWarehouses)},
             .Enabled = Asks(asLoading),
             .Next = [this] {
                 SendTicks(*FWarehouses, paTickWarehouse, "idnmagazynu");
                 return FWarehouses->HasTicks("Zaznacz magazyny.");
             }});
}

TSqlText TEWydruki_ZM_Wizard::Call(const QVariant &action, const QVariant &key, bool checked,
                                   const QString &group) const
{
    return {"CALL fr_kelt_ZM_Tool(?, ?, ?, ?, ?, ?, ?, ?, '1', '')",
            action.toString(),
            FPlan,
            key,
            int(checked),
            FDays.From,
            FDays.To,
            QString(FKind == u"ZL_PASKI" ? "PASKI" : ""),
            group.isNull() ? QString("") : group};
}

void TEWydruki_ZM_Wizard::SendTicks(TFRWizardRows &list, const QVariant &action, const char *key)
{
    const TDataSet &rows = *list.Rows.GetDataSet();
    for (int row = 0; row < rows.RecordCount(); ++row)
        SqlWork->ExecSQL(Call(action, rows.ValueAt(row, rows[key]), list.Rows.IsCheckedAt(row)));
}

// Printing

bool TEWydruki_ZM_Wizard::Print(const QString &scenario, const QVariant &key, const QString &params)
{
    return RAutoPresentRep->PresentObject(scenario, key, params, {}, "NoDialog", FPrints ? pmPrint : pmPreview);
}

/// Prints the categories that were ticked.
void TEWydruki_ZM_Wizard::PrintPlan(const QString &scenario, const QVariant &key, const QVariant &part)
{
    RAutoPresentRep->PresentObject(scenario, key, {}, part,
                                   QVariant(FCategories->TickedKeys()).toStringList().join(", "),
                                   FPrints ? pmPrint : pmPreview);
}

void TEWydruki_ZM_Wizard::PrintOrders(const TSqlText &orders, const QString &params)
{
    const auto rows = SqlWork->OpenQuery(orders);
    for (; !rows->Eof(); rows->Next())
        Print({}, (*rows)["GUID"]->Value(), params);
}

/// A breakdown for each agent, his orders, or both.
void TEWydruki_ZM_Wizard::PrintForAgents()
{
    const auto agents = SqlWork->OpenQuery(Call(paListTickedAgents));
    for (; !agents->Eof(); agents->Next()) {
        const QString agent = (*agents)["GUID"]->AsString();
        if (FKind != u"ZM_AKWIZYTOR")
            RAutoPresentRep->PresentObject("CALL_ZESTPROD_SPECAKWIZ", {}, {}, {}, agent, FPrints ? pmPrint : pmPreview);
        if (FKind != u"ZM_ROZPISKA")
            PrintOrders(Call(paListOrdersOfAgent, "", false, agent), "NoDialog=1");
    }
}

/// By agent or by category, most of them with the orders behind them.
void TEWydruki_ZM_Wizard::PrintMatrices()
{
    const bool byCategory = FKind == u"ZM_ZESTAKWIZNADZIENGRP";
    const auto groups =
        SqlWork->OpenQuery(byCategory ? TSqlText("SELECT klucz AS chosen FROM t_prn_zlec_katcols WHERE Checked")
                                      : TSqlText("SELECT GUID AS chosen FROM t_prn_zmng_akwizytor WHERE Checked"));
    for (; !groups->Eof(); groups->Next()) {
        const QString group = (*groups)["chosen"]->AsString();
        RAutoPresentRep->PresentObject(byCategory ? "CALL_ZESTPROD_SPEC" : "CALL_ZESTPROD_SPECAKWIZ", {}, {}, {}, group,
                                       FPrints ? pmPrint : pmPreview);
        if (FKind != u"ZM_ZESTAKWIZNADZIENMTX")
            PrintOrders(Call(byCategory ? "ZM.GetListZamowien" : "ZM.GetListZamowienKontrah", "", false, group),
                        byCategory ? "NoDialog=1\nTransza=0\nKatCol0=" + group : QString("NoDialog=1\nTransza=0"));
    }
}

bool TEWydruki_ZM_Wizard::ApplyResult()
{
    if (FKind == u"PP_ZALADUNEK") {
        for (const QVariant &warehouse : FWarehouses->TickedKeys())
            Print("PR_CALL_PLANPRODMAG", warehouse);
    } else if (FKind == u"PP_MAGAZYNY") {
        for (const QVariant &warehouse : FWarehouses->TickedKeys())
            PrintPlan("PR_PLANPRODMAG", FPlan, warehouse);
    } else if (FKind == u"PP_AKWIZYTORZY") {
        const auto days =
            SqlWork->OpenQuery("SELECT DISTINCT o.akwizytorGUID, DATE(o.terminrealizacji) AS dzien "
                               "FROM t_prn_zmng o JOIN t_prn_zmng_akwizytor a ON a.GUID = o.akwizytorGUID "
                               "WHERE a.Checked AND o.Checked ORDER BY dzien, 1");
        for (; !days->Eof(); days->Next())
            PrintPlan("PR_PLANPRODAKWIZYTOR", (*days)["akwizytorGUID"]->Value(), (*days)["dzien"]->Value());
    } else if (FKind == u"ZM_PAKOWACZ2") {
        for (const QVariant &goods : FGoods->TickedKeys())
            RAutoPresentRep->PresentObject("CALL_PAKOWACZ2", {}, {}, {}, goods, FPrints ? pmPrint : pmPreview);
    } else if (!Kind().Scenario.isEmpty()) {
        const bool isRange = FKind.startsWith("ZM_KROJCZY");
        const bool done = Print(
            Kind().Scenario, {},
            isRange
                ? QString("OdDaty=%1\nDoDaty=%2").arg(FDays.From.toString(Qt::ISODate), FDays.To.toString(Qt::ISODate))
                : QString());
        // Strips that were only looked at stay to be printed; from the preview they can be printed, too.
        if (done && FKind == u"ZL_PASKI" && RAutoPresentRep->GetPresentState() == TRPresentRepPersist::psPrinted)
            SqlWork->ExecSQL(Call(paNoteStripsPrinted));
    } else if (FKind.startsWith("ZM_ZEST")) {
        PrintMatrices();
    } else {
        PrintForAgents();
    }
    return true;
}

} // namespace

bool ExecuteProductionPrintouts(const QString &plan, const QString &kind)
{
    return TEWydruki_ZM_Wizard(plan, kind).Execute();
}
