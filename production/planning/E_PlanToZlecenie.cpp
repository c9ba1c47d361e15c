#include "E_PlanToZlecenie.h"

#include "documents/orders/C_PW_RW.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Later.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TEPlanToZlecenieWizard : public TEWizardPersist
{
public:
    /// Makes orders of a plan, or of goods.
    TEPlanToZlecenieWizard(const QString &plan, const QVariant &goods, bool onlyPreview);
    ~TEPlanToZlecenieWizard() override
    {
        for (QWidget *const rows : std::initializer_list<QWidget *>{FMarkers, FPositions, FPreview, FOrders})
            if (!rows->parent()) // this time without its page
                delete rows;
    }

    TShellPW_RW Needs;
    QString Marker() const
    {
        return FMarkers->Rows.HasRecords() ? FMarkers->Rows["wyroznik_zlecenia"]->AsString() : "";
    }
    const TDataSet &Wanted() const { return *FPositions->Rows.GetDataSet(); }
    QString ExistingOrder() const { return FAddsToOrder ? FOrders->Key() : QString(); }

private:
    enum TQuantity { qtDifference, qtPlanned };

    void AddPlanPages();
    void AddPreviewPage();
    void AddLastPage();
    bool BeforeExecute() override;
    bool ApplyResult() override;

    void ReadPositions();
    void CopyQuantity(bool all);
    bool IsInStock() const;
    bool Explode();
    QString WantedElsewhere() const;
    void ShowOnly();
    bool IsOfPlan() const { return !FPlan.isEmpty(); }

    const QString FPlan;
    const QVariant FGoods;
    const bool FOnlyPreview;
    static inline int FStockWarehouse = 1; // as it was chosen last
    int FQuantity = qtDifference, FShown = 0;
    TDecimal FPieces = 1;
    bool FTemporary = false, FAddsToOrder = false;
    QDate FDueDate, FProposedDate;
    QString FElsewhere;

    TFRWizardRows *const FMarkers = new TFRWizardRows("EPlanToZlecenie_Wyrozniki", "wyroznik_zlecenia",
                                                      {Col("wyroznik_zlecenia_Str", "Wyróżnik zlecenia", 40)});
    TFRWizardRows *const FPositions = new TFRWizardRows(
        "EPlanToZlecenie_Pozycje", "GUID",
        {Col("towrsymb", "Symbol towaru", 13).ReadOnly(), Col("towrnazwa", "Nazwa produktu", 34).ReadOnly(),
         Col("Receptura", "Receptura", 24).ReadOnly(), Quantity("IloscPlan", "Ilość na planie").ReadOnly(),
         Quantity("IloscMag", "Mag.Ilość").ZeroAs(" ").ReadOnly(),
         Quantity("Ilosc", "Ilość").Rule("Ilosc >= 0", "Ilość nie może być ujemna."),
         Col("terminrealizacji", "Data realizacji planu", 12).ReadOnly(),
         Col("komentarz", "Komentarz", 20).ReadOnly()});
    TFRGridView *const FPreview = new TFRGridView("EPlanToZlecenie_Zlecenie");
    TFRWizardRows *const FOrders =
        new TFRWizardRows("EPlanToZlecenie_Zlecenia", "GUID",
                          {Col("nrzamw", "Nr zamowienia", 16), Col("nrzamwkontr", "Nr zam. kontrah.", 16),
                           Col("datawystaw", "Data wystawienia", 11), Col("kontrsymbol", "Symbol kontrah", 12),
                           Col("uwagi", "Uwagi", 30)});
};

TEPlanToZlecenieWizard::TEPlanToZlecenieWizard(const QString &plan, const QVariant &goods, bool onlyPreview)
    : TEWizardPersist("EPlanToZlecenieWizard", "Budowanie zlecenia produkcyjnego ..."), FPlan(plan), FGoods(goods),
      FOnlyPreview(onlyPreview)
{
    if (IsOfPlan()) {
        setWindowTitle("Budowanie zlecenia produkcyjnego z planu " +
                       SqlWork->GetStringValue({"SELECT Nazwa FROM planprodng WHERE GUID = ?", FPlan}));
        AddPlanPages();
    } else
        AddPage({.Title = "Edycja zestawu danych",
                 .SubTitle = QString("Zlecenie pr.dla towaru \"%1\"")
                                 .arg(SqlWork->GetStringValue({"SELECT Nazwa FROM TowrNg WHERE GUID = ?", FGoods})),
                 .Form = Form{Input(FPieces, "Podaj ilość towaru:").Format(",0.######").Width(14)},
                 .Next = [this] { return Explode(); }});
    AddPreviewPage();
    if (!FOnlyPreview)
        AddLastPage();
    SetFinishCaption(FOnlyPreview ? "OK" : "Buduj zlec.");
}

void TEPlanToZlecenieWizard::AddPlanPages()
{
    TFormElement warehouse = Input(FStockWarehouse, "Magazyn:").As(ekLookup).Width(34);
    warehouse.P.List = Lookups::Warehouses;
    AddPage({.Title = "Wybierz wyróżnik planu", .Form = Form{Control(FMarkers)}, .Enabled = [this] {
                 return FMarkers->Rows.GetDataSet()->RecordCount() > 1;
             }});
    AddPage(
        {.Title = "Stan w magazynie",
         .SubTitle = "Wybierz magazyn dla którego sprawdzasz aktualną ilość produktów",
         .Form = Form{warehouse, Input(FQuantity, "Ilość produkcji inicjuj jako  ...")
                                     .As(ekList)
                                     .Choices({{int(qtDifference), "&1 różnicę ilości na planie i stanu w magazynie"},
                                               {int(qtPlanned), "&2 ilość z planu produkcji"}})},
         .Next = [this] {
             ReadPositions();
             return FPositions->HasChoice("Brak pozycji do realizacji");
         }});
    FPositions->SetEditable(true);
    FPositions->Keep("Ilosc");
    FPositions->GL()->DisableDownKeyAppend = true;
    FPositions->OnGetCellParams = [this](TCellParams &cell) { cell.Bold = IsInStock(); };
    FPositions->AddMenuActions(
        {new TActionCore(this, {"Przepisz ilość", "F6", {}, [this] { CopyQuantity(false); }}),
         new TActionCore(this, {"Dla wszystkich - przepisz ilość", "Ctrl+F6", {}, [this] { CopyQuantity(true); }})});
    AddPage({.Title = "Edycja zestawu danych",
             .Form = Form{Text("Wytłuszczonych produktów jest w magazynie dość, a mimo to proponowana jest cała ilość "
                               "z planu. Ctrl+F6 zostawia samą różnicę.")
                              .Heading()
                              .Visible([this] {
                                  bool any = false;
                                  ReadEachRow(*FPositions->Rows.GetDataSet(), [&] { any |= IsInStock(); });
                                  return any;
                              }),
                          Control(FPositions), Text([this] {
                              return QString("Edycja ilości przed zbudowaniem zlecenia. Liczba produktów: %1.\n")
                                         .arg(FPositions->Rows.GetDataSet()->RecordCount()) +
                                     (FQuantity == qtDifference
                                          ? "F6: Przepisz ilość z różnicy planu i stanu mag.      "
                                            "Ctrl+F6: Dla wszystkich - przepisz ilość z różnicy planu i stanu mag."
                                          : "F6: Przepisz ilość z planu.      "
                                            "Ctrl+F6: Dla wszystkich - przepisz ilość z planu.");
                          })},
             .Next = [this] {
                 FPositions->Rows.PostIfEditing();
                 return Explode();
             }});
}

void TEPlanToZlecenieWizard::AddPreviewPage()
{
    FPreview->SetShell(&Needs);
    FPreview->setMinimumSize(FOrders->minimumSize() * 1.3);
    FPreview->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FPreview->OnGetCellParams = [](TCellParams &cell) {
        cell.Bold = (*cell.Field->DataSet())["PZStatus"]->AsInteger() != 0;
    };
    AddPage(
        {.Title = "Zlecenie produkcyjne",
         .SubTitle = "Postać zlecenia produkcyjnego",
         .Form = Form{Row{Input(FShown)
                              .As(ekRadio)
                              .Choices({{0, "Wszystkie"}, {1, "Tylko rozchodowe"}, {2, "Tylko przychodowe"}})
                              .OnChange([this] { ShowOnly(); }),
                          Text([this] {
                              return QString("Łączna pozycji na zleceniu: %1").arg(Needs.GetDataSet()->RecordCount());
                          })},
                      Control(FPreview),
                      Text([this] { return FElsewhere; }).Heading().Visible([this] { return !FElsewhere.isEmpty(); }),
                      Input(FTemporary, "Kreuj zlecenie jako tymczasowe").Visible([this] { return !FOnlyPreview; })},
         .Next = [this] {
             FShown = 0;
             ShowOnly();
             return true;
         }});
}

void TEPlanToZlecenieWizard::AddLastPage()
{
    AddPage(
        {.Title = "Kreowanie, uzupełnianie istniejącego zlecenia",
         .SubTitle = "Czy kreować nowe zlecenie, czy uzupełnić istniejące.",
         .Form = Form{Row{Input(FDueDate, "Termin realizacji:").Planned(),
                          Text("Pozycje zachowują terminy z planu.").Visible([this] { return IsOfPlan(); })},
                      Input(FAddsToOrder, "&Dopisz do istniejącego zlecenia! Czy uzupełnić istniejące zlecenie? (wybór "
                                          "z listy zleceń)")
                          .OnChange([this] {
                              if (FAddsToOrder) // its number is typed next
                                  Later(FOrders, [this] { FOrders->GL()->setFocus(); });
                          }),
                      Control(FOrders).Visible([this] { return FAddsToOrder; })},
         .Enter =
             [this] {
                 FOrders->Read(TSqlText("SELECT N.nrzamw, N.nrzamwkontr, N.datawystaw, "
                                        "N.kontrsymbol, LEFT(N.uwagi, 100) AS uwagi, N.GUID "
                                        "FROM zmng N "
                                        "WHERE N.rodzaj = ? AND N.deleted = 0 "
                                        "AND N.status & 6 = 0 AND N.ilepoz > N.ilepozzreal "
                                        "AND NOT EXISTS (SELECT 1 FROM crm_commisions C WHERE C.GUID = N.GUID) AND ",
                                        int(dkZlecenieProdukcyjne)) +
                               VisibleOrders("N") + " ORDER BY N.nrzamw");
                 if (!IsOfPlan() || FDueDate != FProposedDate)
                     return;
                 QDate first = // when the first customer waits for what is made
                     SqlWork->GetValue({"SELECT terminrealizacji FROM planprodng WHERE GUID = ?", FPlan}).toDate();
                 ReadEachRow(*Needs.GetDataSet(), [&] {
                     if (const TField &day = *Needs["TerminRealizacji"]; !day.IsNull())
                         first = std::min(first, day.AsDate());
                 });
                 FDueDate = FProposedDate = first;
             },
         .Next =
             [this] {
                 if (FDueDate.isValid())
                     return !FAddsToOrder || FOrders->HasChoice("Nie ma zlecenia, które można uzupełnić.");
                 DBScreenApp->ShowError("Uzupełnij Termin realizacji!");
                 return false;
             }});
}

bool TEPlanToZlecenieWizard::BeforeExecute()
{
    if (IsOfPlan())
        FMarkers->Read({"SELECT DISTINCT wyroznik_zlecenia, "
                        "IF(wyroznik_zlecenia = '', '<Domyślny>', wyroznik_zlecenia) AS wyroznik_zlecenia_Str "
                        "FROM planprodpo "
                        "WHERE idnNG = ? AND GuidZleceniaPo = '' ORDER BY wyroznik_zlecenia",
                        FPlan});
    return true;
}

/// Summed by product and recipe, unless the goods card wants each by itself. Rows of one product share its stock; where
/// there is enough for all, the stock stays and the plan is made.
void TEPlanToZlecenieWizard::ReadPositions()
{
    FPositions->Read(
        {"SELECT R.*, R.Proponowana AS Ilosc, "
         "(SELECT N.nazwa FROM rcng N WHERE N.GUID = R.RecepturaGUID) AS Receptura "
         "FROM (SELECT S.*, IF(? = 0 AND S.razem > S.IloscMag, S.IloscDelta, S.IloscPlan) AS Proponowana "
         "FROM (SELECT G.*, SUM(G.IloscPlan) OVER (PARTITION BY G.idnTowr) AS razem, GREATEST(G.dotad - G.IloscMag, "
         "0) - IF(G.dotad > G.IloscPlan, GREATEST(G.dotad - G.IloscPlan - G.IloscMag, 0), 0) AS IloscDelta "
         "FROM (SELECT W.*, SUM(W.IloscPlan) OVER (PARTITION BY W.idnTowr ORDER BY W.terminrealizacji, "
         "W.GUID) AS dotad FROM (SELECT P.GUID, P.idnTowr, P.towrsymb, P.towrnazwa, P.RecepturaGUID, P.Wydzial, "
         "P.komentarz, P.ZamowienieGUID, P.osobaguid, P.uwagi, H.domagazynu, "
         "MIN(P.terminrealizacji) AS terminrealizacji, "
         "SUM(P.ilosc) AS IloscPlan, IFNULL(MAX(S.ilosc), 0) AS IloscMag FROM planprodpo P "
         "JOIN planprodng H ON H.GUID = P.idnNG "
         "JOIN TowrNg T ON T.GUID = P.idnTowr LEFT JOIN TowrPo S ON S.idntowr = P.idnTowr AND S.magazyn = ? "
         "WHERE P.idnNG = ? AND P.GuidZleceniaPo = '' AND P.wyroznik_zlecenia = ? GROUP BY P.idnTowr, "
         "P.RecepturaGUID, IF(T.nie_agg_z_planer_do_zlec, P.GUID, '') HAVING IloscPlan > 0) W) G) S) R "
         "ORDER BY R.towrsymb, R.terminrealizacji, R.GUID",
         FQuantity, FStockWarehouse, FPlan, Marker()});
}

void TEPlanToZlecenieWizard::CopyQuantity(bool all)
{
    TClientDataSetBrowseShell &rows = FPositions->Rows;
    const auto copy = [&] {
        rows.EditIfNeeded();
        rows["Ilosc"]->SetValue(rows[FQuantity == qtDifference ? "IloscDelta" : "IloscPlan"]->Value());
        rows.Post();
    };
    if (all)
        ForEachRow(*rows.GetDataSet(), copy);
    else if (FPositions->IsRowMeant())
        copy();
}

/// There is enough of the current product, but all of it would be made once more.
bool TEPlanToZlecenieWizard::IsInStock() const
{
    const TDataSet &row = *FPositions->Rows.GetDataSet();
    return FQuantity == qtDifference && row["razem"]->AsDecimal() <= row["IloscMag"]->AsDecimal() &&
           row["Ilosc"]->AsDecimal() > row["IloscDelta"]->AsDecimal();
}

bool TEPlanToZlecenieWizard::Explode()
{
    if (Needs.IsActive()) {
        FShown = 0;
        ShowOnly();
    }
    FPreview->GL()->SetBusy(true, "Budowanie zlecenia produkcyjnego...proszę czekać!");
    const auto ready = qScopeGuard([this] { FPreview->GL()->SetBusy(false); });
    if (!IsOfPlan())
        return Needs.FromGoods(FGoods, FPieces);
    if (!Needs.FromDataSet(*FPositions->Rows.GetDataSet()))
        return false;
    FElsewhere = WantedElsewhere();
    return true;
}

/// An order receives a product in one warehouse, for however many the plan makes it.
QString TEPlanToZlecenieWizard::WantedElsewhere() const
{
    QMultiHash<QString, int> received;
    ReadEachRow(*Needs.GetDataSet(), [&] {
        if (Needs["zadany"]->AsInteger() != 0)
            received.insert(Needs["IdnTowr"]->AsString(), Needs["Magazyn"]->AsInteger());
    });
    QMap<QString, QStringList> elsewhere;
    for (const auto wanted = SqlWork->OpenQuery({"SELECT P.idnTowr, P.towrsymb, P.domagazynu, M.Opis, "
                                                 "SUM(P.ilosc) AS ilosc "
                                                 "FROM planprodpo P JOIN Magazyny M ON M.IdnMagazynu = P.domagazynu "
                                                 "WHERE P.idnNG = ? AND P.GuidZleceniaPo = '' "
                                                 "AND P.wyroznik_zlecenia = ? AND P.ilosc > 0 "
                                                 "GROUP BY P.idnTowr, P.domagazynu ORDER BY P.towrsymb",
                                                 FPlan, Marker()});
         !wanted->Eof(); wanted->Next())
        if (const QString goods = (*wanted)["idnTowr"]->AsString();
            received.contains(goods) && !received.contains(goods, (*wanted)["domagazynu"]->AsInteger()))
            elsewhere[(*wanted)["Opis"]->AsString()] += QString("%1 (%2)").arg(
                (*wanted)["towrsymb"]->AsString(), FormatNumber(QuantityFormat, (*wanted)["ilosc"]->AsDecimal()));
    if (elsewhere.isEmpty())
        return {};
    QString told = "Plan chce tych produktów w innym magazynie, niż je przyjmie zlecenie:\n";
    for (const auto &[warehouse, products] : elsewhere.asKeyValueRange())
        told += warehouse + ": " + products.join(", ") + "\n";
    return told + "Zmień \"Mag. dla PW\" planu albo po przyjęciu wyślij je tam poleceniem \"Wystaw MM-ke z zamowień na "
                  "dzień (magazyn)\".";
}

void TEPlanToZlecenieWizard::ShowOnly()
{
    Needs.GetDataSet()->SetFilter(FShown == 2 ? "PZStatus = 1" : "PZStatus = 0");
    Needs.GetDataSet()->SetFiltered(FShown != 0);
}

bool TEPlanToZlecenieWizard::ApplyResult()
{
    Needs.DueDate = FDueDate;
    Needs.Temporary = FTemporary;
    return true;
}

/// The materials come from where the plan says.
int MaterialsWarehouse(const QString &plan)
{
    return std::max(SqlWork->GetIntegerValue({"SELECT zmagazynu FROM planprodng WHERE GUID = ?", plan}), 1);
}

} // namespace

bool BuildOrderFromPlan(const QString &plan)
{
    TEPlanToZlecenieWizard wizard(plan, {}, false);
    wizard.Needs.UsualWarehouse = MaterialsWarehouse(plan);
    if (!wizard.Execute())
        return false;
    return !BuildProductionOrder(wizard.Needs, wizard.ExistingOrder(), [&] {
                MarkAsOrdered(plan, wizard.Wanted(), wizard.Needs);
            }).isEmpty();
}

void MarkAsOrdered(const QString &plan, const TDataSet &wanted, const TShellPW_RW &needs)
{
    // The planner may have changed them in the order, too.
    QHash<QString, TDecimal> saved, lowered, open;
    QVariantList keys;
    for (const auto &product : needs.Products)
        keys += product.Position;
    for (const auto now = SqlWork->OpenQuery({"SELECT GUID, ilosc FROM zmpo WHERE GUID IN (?)", keys}); !now->Eof();
         now->Next())
        saved[(*now)["GUID"]->AsString()] = (*now)["ilosc"]->AsDecimal();
    for (const auto &product : needs.Products) {
        lowered[product.Position] = product.Quantity - saved.value(product.Position);
        open[product.Position] = product.Quantity;
    }
    QList<QVariantList> rows;
    for (int row = wanted.RecordCount() - 1; row >= 0; --row) {
        const auto value = [&](const char *name) { return wanted.ValueAt(row, wanted[name]); };
        const auto quantity = [&](const char *name) { return ToDecimal(value(name)).value_or(0); };
        const TDecimal planned = quantity("IloscPlan"), proposed = quantity("Proponowana");
        TDecimal ordered = quantity("Ilosc");
        // Rows of one product may stand on the order one by one, or together.
        const auto fit = [&](const TShellPW_RW::TProduct &product) {
            return std::pair(product.Recipe == value("RecepturaGUID").toString(), open[product.Position] > 0);
        };
        const TShellPW_RW::TProduct *made = nullptr;
        for (const auto &product : needs.Products)
            if (product.IsWanted && product.Goods == value("idnTowr").toString() && saved.contains(product.Position) &&
                (!made || fit(product) >= fit(*made)))
                made = &product;
        if (!made || (ordered > 0 ? open[made->Position] <= 0 : proposed > 0))
            continue;
        open[made->Position] -= ordered;
        const TDecimal less = std::clamp(lowered[made->Position], std::min(ordered - proposed, TDecimal()), ordered);
        lowered[made->Position] -= less;
        ordered -= less;
        rows += {value("GUID"), QVariant::fromValue(planned),
                 QVariant::fromValue(std::clamp(proposed - ordered, TDecimal(), planned)), QVariant::fromValue(ordered),
                 made->Position};
    }
    if (rows.isEmpty())
        return;
    SqlWork->ExecSQL("CALL kelt_planner_prod_WIZ_Tools('to.order', '', '', '', '', '')");
    SqlWork->ExecSQL(BuildInsertSQL("t_plan_to_order", {"GUID", "ilosc", "zostaje", "zlecono", "zmpoGUID"}, rows));
    SqlWork->ExecSQL({"CALL kelt_planner_prod_WIZ_Tools('ordered', '', '', ?, '', '')", plan});
}

void PreviewOrderOfPlan(const QString &plan)
{
    TEPlanToZlecenieWizard wizard(plan, {}, true);
    wizard.Needs.UsualWarehouse = MaterialsWarehouse(plan);
    wizard.Execute();
}

bool BuildOrderForGoods(const QVariant &goods)
{
    TEPlanToZlecenieWizard wizard({}, goods, false);
    return wizard.Execute() && !BuildProductionOrder(wizard.Needs, wizard.ExistingOrder()).isEmpty();
}
