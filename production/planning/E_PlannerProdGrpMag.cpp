#include "E_PlannerProdGrpMag.h"

#include "C_PlannerProd.h"
#include "E_RozbicieNaZlecenia.h"
#include "R_PlanSheet.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Dates.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/recipes/C_Receptury.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormDialog.h"
#include "production/technology/FR_WizardRows.h"

namespace {

struct TPivotRow
{
    QString Goods, Recipe, Symbol, Name;
    QMap<int, TDecimal> Quantities; // by warehouse
    TDecimal Before;                // what the recipe makes already, when a product is split
};

class TEPlannerProdGrpMag : public TFormDialog
{
public:
    /// Shares out all positions, or of one product without recipes.
    TEPlannerProdGrpMag(TShellEPlanProdNg &plan, const QString &splitGoods);

    void WriteBack();

private:
    bool CanAccept() override;
    void CollectRows();
    void CollectRecipes();
    void ReadRows();
    TFieldDefsCollection Columns() const;
    static QString CellName(int warehouse) { return "F" + QString::number(warehouse); }
    QString WithoutRecipe() const;
    TDecimal QuantityIn(int row, int warehouse) const;

    void ChangePosition(const TPivotRow &row, int warehouse, const TDecimal &quantity, std::optional<int> giver);
    void GiveToRecipe(const TPivotRow &row, int warehouse, TDecimal quantity);
    void SaveSheet();
    void LoadFile();
    void SaveFile();

    TShellEPlanProdNg &FPlan;
    TShellEPlanProdPo &FPositions;
    const QString FSplitGoods;
    QList<int> FWarehouses;
    QList<TPivotRow> FPivot;
    TFRWizardRows *FList = nullptr;
};

TEPlannerProdGrpMag::TEPlannerProdGrpMag(TShellEPlanProdNg &plan, const QString &splitGoods)
    : TFormDialog("Układ wg magazynów"), FPlan(plan), FPositions(plan.Positions), FSplitGoods(splitGoods)
{
    setObjectName("EPlannerProdGrpMag");
    CollectRows();
    if (!FSplitGoods.isEmpty())
        CollectRecipes();
    FList = new TFRWizardRows(FSplitGoods.isEmpty() ? "EPlannerProdGrpMag" : "EPlannerProdGrpMag_Receptury", "lp",
                              Columns());
    FList->SetEditable(true);
    FList->GL()->DisableDownKeyAppend = true;
    FList->GL()->SetEmptyText(FSplitGoods.isEmpty() ? "Wszystkie pozycje planu są już na zleceniach"
                                                    : "Ten produkt nie ma receptur");
    ReadRows();
    SetForm(Form{Text([this] { return WithoutRecipe(); }).Heading().Visible([this] { return !FSplitGoods.isEmpty(); }),
                 Control(FList)});
    AddSideButton(
        "&Drukuj", [this] { SaveSheet(); }, "x-office-spreadsheet");
    AddSideButton(
        "Załaduj \"grupowanie\" z pliku", [this] { LoadFile(); }, "document-open");
    AddSideButton(
        "Zapisz plan grupowania do pliku", [this] { SaveFile(); }, "document-save-as");
    AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
}

void TEPlannerProdGrpMag::CollectRows()
{
    FPositions.PostIfEditing();
    const TDataSet &rows = *FPositions.GetDataSet();
    for (int i = 0; i < rows.RecordCount(); ++i) {
        const auto value = [&](const char *name) { return rows.ValueAt(i, rows[name]); };
        const QString goods = value("idnTowr").toString(), recipe = value("RecepturaGUID").toString();
        const int warehouse = value("domagazynu").toInt();
        if (!value("GuidZleceniaPo").toString().isEmpty() || (!FSplitGoods.isEmpty() && goods != FSplitGoods))
            continue;
        if (warehouse > 0 && !FWarehouses.contains(warehouse))
            FWarehouses += warehouse;
        const auto same = [&](const TPivotRow &row) { return row.Goods == goods && row.Recipe == recipe; };
        auto row = std::ranges::find_if(FPivot, same);
        if (row == FPivot.end())
            row = FPivot.insert(FPivot.end(),
                                {goods, recipe, value("towrsymb").toString(), value("towrnazwa").toString(), {}, {}});
        row->Quantities[warehouse] += ToDecimal(value("ilosc")).value_or(0);
    }
}

/// Each recipe of the product starts with nothing new.
void TEPlannerProdGrpMag::CollectRecipes()
{
    const QList<TPivotRow> planned = std::exchange(FPivot, {});
    const auto recipes = RecipesOfGoods(FSplitGoods);
    ReadEachRow(*recipes->GetDataSet(), [&] {
        TPivotRow row{
            FSplitGoods, recipes->KeyValueAsString(), planned.value(0).Symbol, (*recipes)["Nazwa"]->AsString(), {}, {}};
        for (const TPivotRow &before : planned)
            if (before.Recipe == row.Recipe)
                row.Before = std::accumulate(before.Quantities.begin(), before.Quantities.end(), TDecimal());
        FPivot += row;
    });
}

TFieldDefsCollection TEPlannerProdGrpMag::Columns() const
{
    const TLookupList warehouses = Lookups::Warehouses;
    TFieldDefsCollection columns;
    columns = {Col("towrsymb", "Symbol", 13).ReadOnly().Frozen(),
               Col("TowrNazwa", FSplitGoods.isEmpty() ? "Produkt" : "Receptura", 40).ReadOnly().Frozen(),
               Quantity("TowrCalc", "Łącznie produktu").Calculated(ftFMTBcd)};
    if (!FSplitGoods.isEmpty())
        *columns.Add() = Quantity("Ilosc_Dotychczasowa", "Dotychczas.").ZeroAs(" ").ReadOnly();
    for (const int warehouse : FWarehouses)
        *columns.Add() = Quantity(CellName(warehouse), LookupText(warehouses, warehouse), 12)
                             .ZeroAs("brak")
                             .Rule(CellName(warehouse) + " >= 0", "Ilość nie może być ujemna.")
                             .Sum();
    return columns;
}

void TEPlannerProdGrpMag::ReadRows()
{
    QList<TSqlText> rows;
    for (int i = 0; i < FPivot.size(); ++i) {
        const TPivotRow &row = FPivot[i];
        TSqlText line("SELECT ? AS lp, CAST(? AS char(100)) AS towrsymb, "
                      "CAST(? AS char(255)) AS TowrNazwa, CAST(? AS decimal(18,6)) AS Ilosc_Dotychczasowa",
                      i, row.Symbol, row.Name, QVariant::fromValue(row.Before));
        for (const int warehouse : std::as_const(FWarehouses))
            line +=
                TSqlText(", CAST(? AS decimal(18,6)) AS ",
                         QVariant::fromValue(FSplitGoods.isEmpty() ? row.Quantities.value(warehouse) : TDecimal())) +
                TSqlText::Name(CellName(warehouse));
        rows += line;
    }
    QObject::connect(FList->Rows.GetDataSet(), &TDataSet::CalcFields, this, [this](TDataSet *row) {
        TDecimal sum;
        for (const int warehouse : std::as_const(FWarehouses))
            sum += (*row)[CellName(warehouse)]->AsDecimal();
        (*row)["TowrCalc"]->SetValue(QVariant::fromValue(sum));
    });
    FList->Read(rows.isEmpty() ? TSqlText("SELECT 0 AS lp, '' AS towrsymb, '' AS TowrNazwa, 0 AS Ilosc_Dotychczasowa") +
                                     [this] {
                                         TSqlText cells;
                                         for (const int warehouse : std::as_const(FWarehouses))
                                             cells += ", 0 AS " + TSqlText::Name(CellName(warehouse));
                                         return cells;
                                     }() +
                                     " LIMIT 0"
                               : TSqlText::Joined(rows, " UNION ALL "));
}

QString TEPlannerProdGrpMag::WithoutRecipe() const
{
    QStringList parts;
    const TDataSet &rows = *FPositions.GetDataSet();
    const QVariantList open = FPositions.OpenPositions(FSplitGoods, QString());
    for (int i = 0; i < rows.RecordCount(); ++i)
        if (open.contains(rows.ValueAt(i, rows["GUID"])))
            parts += LookupText(Lookups::Warehouses, rows.ValueAt(i, rows["domagazynu"])) + ": " +
                     FormatNumber(QuantityFormat, ToDecimal(rows.ValueAt(i, rows["ilosc"])).value_or(0));
    return "Bez receptury w poszczególnych mag.: " + (parts.isEmpty() ? "(brak)" : parts.join(", "));
}

TDecimal TEPlannerProdGrpMag::QuantityIn(int row, int warehouse) const
{
    const TDataSet &rows = *FList->Rows.GetDataSet();
    return ToDecimal(rows.ValueAt(row, rows[CellName(warehouse)])).value_or(0);
}

// What was changed

/// What was typed last is checked, too. A product may be made beyond what there was to share out, but not unnoticed.
bool TEPlannerProdGrpMag::CanAccept()
{
    FList->Rows.PostIfEditing();
    if (FSplitGoods.isEmpty())
        return true;
    TDecimal shared, before;
    for (int row = 0; row < FList->Rows.GetDataSet()->RecordCount(); ++row)
        for (const int warehouse : std::as_const(FWarehouses))
            shared += QuantityIn(row, warehouse);
    const TDataSet &rows = *FPositions.GetDataSet();
    const QVariantList open = FPositions.OpenPositions(FSplitGoods, QString());
    for (int row = 0; row < rows.RecordCount(); ++row)
        if (open.contains(rows.ValueAt(row, rows["GUID"])))
            before += ToDecimal(rows.ValueAt(row, rows["ilosc"])).value_or(0);
    return shared <= before || AcceptsShares(shared, before);
}

void TEPlannerProdGrpMag::WriteBack()
{
    const TDataSetPosition position(FPositions.GetDataSet());
    const TDataSet &rows = *FList->Rows.GetDataSet();
    for (int i = 0; i < rows.RecordCount(); ++i) {
        const TPivotRow &row = FPivot[rows.ValueAt(i, rows["lp"]).toInt()];
        std::optional<int> giver;
        for (const int warehouse : std::as_const(FWarehouses))
            if (QuantityIn(i, warehouse) < row.Quantities.value(warehouse))
                giver = warehouse;
        for (const int warehouse : std::as_const(FWarehouses)) {
            const TDecimal quantity = QuantityIn(i, warehouse);
            if (!FSplitGoods.isEmpty())
                GiveToRecipe(row, warehouse, quantity);
            else if (quantity != row.Quantities.value(warehouse))
                ChangePosition(row, warehouse, quantity, giver);
        }
    }
}

/// The first position of the cell takes what is more, the last ones lose what is less. What comes from another
/// warehouse becomes a position of its own, which takes over the orders that it is made for.
void TEPlannerProdGrpMag::ChangePosition(const TPivotRow &row, int warehouse, const TDecimal &quantity,
                                         std::optional<int> giver)
{
    QVariantList cell = FPositions.OpenPositions(row.Goods, row.Recipe, warehouse);
    const auto quantityOf = [this](const QVariant &position) {
        GotoRow(*FPositions.GetDataSet(), "GUID", position);
        return FPositions["ilosc"]->AsDecimal();
    };
    TDecimal more = quantity - row.Quantities.value(warehouse);
    if (more > 0 && (cell.isEmpty() || giver)) {
        const QVariantList like = giver ? FPositions.OpenPositions(row.Goods, row.Recipe, *giver)
                                        : FPositions.OpenPositions(row.Goods, row.Recipe);
        return FPositions.AppendLike(like.isEmpty() ? FPositions.OpenPositions(row.Goods).value(0) : like.first(),
                                     {{"ilosc", QVariant::fromValue(more)},
                                      {"ilosc_pre", QVariant::fromValue(more)},
                                      {"domagazynu", warehouse}});
    }
    if (more > 0)
        return FPositions.SetQuantity(cell.first(), quantityOf(cell.first()) + more);
    while (more < 0 && !cell.isEmpty()) {
        const QVariant last = cell.takeLast();
        const TDecimal has = quantityOf(last), left = std::max(has + more, TDecimal());
        more += has - left;
        // It stays, so that its orders are not proposed to somebody else while it is shared out otherwise.
        FPositions.EditIfNeeded();
        FPositions["ilosc"]->SetValue(QVariant::fromValue(left));
        FPositions.Post();
    }
}

/// From what has no recipe yet: first in the same warehouse. Each part is made for the customers of what it was taken
/// from. The rest stays as it is.
void TEPlannerProdGrpMag::GiveToRecipe(const TPivotRow &row, int warehouse, TDecimal quantity)
{
    if (quantity <= 0)
        return;
    const auto append = [&](const QVariant &like, const TDecimal &part) {
        FPositions.AppendLike(like, {{"ilosc", QVariant::fromValue(part)},
                                     {"ilosc_pre", QVariant::fromValue(part)},
                                     {"domagazynu", warehouse},
                                     {"towrnazwa", ProductText(row.Goods, row.Recipe)},
                                     {"RecepturaGUID", row.Recipe}});
    };
    QVariantList sources = FPositions.OpenPositions(row.Goods, QString(), warehouse);
    for (const QVariant &other : FPositions.OpenPositions(row.Goods, QString()))
        if (!sources.contains(other))
            sources += other;
    for (const QVariant &source : std::as_const(sources)) {
        GotoRow(*FPositions.GetDataSet(), "GUID", source);
        const TDecimal has = FPositions["ilosc"]->AsDecimal(), taken = std::min(has, quantity);
        if (taken <= 0)
            continue;
        quantity -= taken;
        append(source, taken);
        FPositions.SetQuantity(source, has - taken);
    }
    if (quantity <= 0)
        return;
    // More than there was to share out
    const QVariantList made = FPositions.OpenPositions(row.Goods, row.Recipe, warehouse);
    if (made.isEmpty())
        return append(FPositions.OpenPositions(row.Goods).value(0), quantity);
    GotoRow(*FPositions.GetDataSet(), "GUID", made.first());
    FPositions.SetQuantity(made.first(), FPositions["ilosc"]->AsDecimal() + quantity);
}

// Files

void TEPlannerProdGrpMag::SaveSheet()
{
    FList->Rows.PostIfEditing();
    QString name = "PLANER";
    if (!DBScreenApp->SaveFileDialog(name, "xlsx", "Arkusz (*.xlsx)|*.xlsx"))
        return;
    TPlanSheet sheet{
        .Title =
            QString("Plan produkcyjny na dzień: %1").arg(FormatDatePolish(FPlan["terminrealizacji"]->AsDate(), true)),
        .SubTitle = QString("Wygenerowany dnia: %1").arg(FormatDatePolish(QDateTime::currentDateTime(), true, true))};
    for (const int warehouse : std::as_const(FWarehouses))
        sheet.Warehouses += LookupText(Lookups::Warehouses, warehouse);
    const TDataSet &rows = *FList->Rows.GetDataSet();
    for (int i = 0; i < rows.RecordCount(); ++i) {
        TPlanSheet::TLine line{
            rows.ValueAt(i, rows["towrsymb"]).toString() + "/" + rows.ValueAt(i, rows["TowrNazwa"]).toString(), {}};
        for (const int warehouse : std::as_const(FWarehouses))
            line.Quantities += QuantityIn(i, warehouse);
        sheet.Lines += line;
    }
    WritePlanSheet(sheet, name);
    DBScreenApp->ShellOpen(name);
}

/// With the keys of products and recipes, by which another plan finds its rows.
void TEPlannerProdGrpMag::SaveFile()
{
    FList->Rows.PostIfEditing();
    QString name = "Grupowanie";
    if (!DBScreenApp->SaveFileDialog(name, "xml", "XML format (*.xml)|*.xml"))
        return;
    QList<TSqlText> lines;
    const TDataSet &rows = *FList->Rows.GetDataSet();
    for (int i = 0; i < rows.RecordCount(); ++i) {
        const TPivotRow &row = FPivot[rows.ValueAt(i, rows["lp"]).toInt()];
        TSqlText line("SELECT CAST(? AS char(38)) AS IdnTowr, CAST(? AS char(38)) AS recepturaGUID", row.Goods,
                      row.Recipe);
        for (const int warehouse : std::as_const(FWarehouses))
            line += TSqlText(", CAST(? AS decimal(18,6)) AS ", QVariant::fromValue(QuantityIn(i, warehouse))) +
                    TSqlText::Name(CellName(warehouse));
        lines += line;
    }
    if (!lines.isEmpty())
        SqlWork->OpenClientDataSet(TSqlText::Joined(lines, " UNION ALL "))->SaveToFile(name, true);
}

void TEPlannerProdGrpMag::LoadFile()
{
    QString name;
    if (!DBScreenApp->OpenFileDialog(name, "xml", "XML format (*.xml)|*.xml"))
        return;
    TClientDataSet file;
    file.LoadFromFile(name);
    const TField *const goods = file["IdnTowr"], *const recipe = file["recepturaGUID"];
    TClientDataSetBrowseShell &rows = FList->Rows;
    for (int line = 0; line < file.RecordCount(); ++line)
        for (int i = 0; i < FPivot.size(); ++i) {
            if (FPivot[i].Goods != file.ValueAt(line, goods).toString() ||
                FPivot[i].Recipe != file.ValueAt(line, recipe).toString() || !rows.LocateKey(i))
                continue;
            rows.EditIfNeeded();
            for (const int warehouse : std::as_const(FWarehouses))
                if (const TField *const cell = file.FindField(CellName(warehouse)))
                    rows[CellName(warehouse)]->SetValue(file.ValueAt(line, cell));
            rows.Post();
        }
}

bool Show(TShellEPlanProdNg &plan, const QString &splitGoods)
{
    TEPlannerProdGrpMag dialog(plan, splitGoods);
    if (dialog.exec() != mrOk)
        return false;
    dialog.WriteBack();
    return true;
}

} // namespace

bool ShowPlanByWarehouses(TShellEPlanProdNg &plan)
{
    return Show(plan, {});
}

bool ShowPlanSplitByRecipes(TShellEPlanProdNg &plan)
{
    return Show(plan, plan.Positions["idnTowr"]->AsString());
}
