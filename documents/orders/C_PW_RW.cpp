#include "C_PW_RW.h"

#include "C_PlacesZamowienia.h"
#include "D_Zamowienia.h"
#include "documents/sources/C_OrderSource.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/recipes/C_Receptury.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> TellsOfMissingRecipes("Produkcja", "Informuj_o_braku_receptury_dla_towru", true);

TShellPW_RW::TShellPW_RW()
{
    SetupShell(kmList, {}, "lp");
    FieldDefs() = {Col("PZStatus", "Status", 9).OneOf({"rozchód", "przychód"}),
                   Col("Symbol", "Symbol towaru", 13),
                   Col("Nazwa", "Nazwa towaru", 36),
                   Quantity("Ilosc", "Ilość", 10).Format("###,##0.######"),
                   Col("JednostkaStr", "Jedn.", 6),
                   Quantity("Ilosc_W_Magazynie", "W magazynie", 10).ZeroAs("(brak)"),
                   Quantity("Braki", "Braki?", 9).Format("\"+\";-###,##0.######;\" \""),
                   Col("MagazynStr", "Magazyn", 20),
                   Quantity("Zamowiono", "Zamówiono", 11).ZeroAs("-"),
                   Quantity("IloscBrak", "Brakuje", 9).ZeroAs(" ").Hidden(),
                   Col("status", "Stan", 8).OneOf({"Gotowy", "Braki"}).Hidden(),
                   Col("Receptura", "Receptura", 24).Hidden()};
}

// What is wanted

bool TShellPW_RW::FromDataSet(const TDataSet &wanted)
{
    static const char *const taken[] = {"RecepturaGUID", "ZamowienieGUID", "OsobaGUID", "TerminRealizacji",
                                        "Wydzial",       "Komentarz",      "uwagi",     "domagazynu"};
    QList<TSqlText> rows;
    for (int row = 0; row < wanted.RecordCount(); ++row) {
        const auto quantity = ToDecimal(wanted.ValueAt(row, wanted["ilosc"]));
        if (quantity.value_or(0) <= 0)
            continue;
        QList<TSqlText> values{TSqlText::Value(wanted.ValueAt(row, wanted["idnTowr"])),
                               TSqlText::Value(QVariant::fromValue(*quantity))};
        for (const char *const name : taken) {
            const TField *const field = wanted.FindField(name);
            const QVariant value = field ? wanted.ValueAt(row, field) : QVariant();
            values += value.isNull() ? TSqlText("DEFAULT") : TSqlText::Value(value);
        }
        rows += "(" + TSqlText::Joined(values, ", ") + ")";
    }
    SqlWork->ExecSQL("CALL pr_realizacja_tools('INIT', '', 0)");
    if (!rows.isEmpty())
        SqlWork->ExecSQL("INSERT INTO t_pw_wanted (idntowr, ilosc, RecepturaGUID, ZamowienieGUID, OsobaGUID, "
                         "TerminRealizacji, Wydzial, Komentarz, uwagi, domagazynu) VALUES " +
                         TSqlText::Joined(rows, ", "));
    return Explode();
}

static void AddWanted(const QVariant &goods, const TDecimal &quantity, const QString &recipe)
{
    SqlWork->ExecSQL({"INSERT INTO t_pw_wanted (idntowr, ilosc, RecepturaGUID) VALUES (?, ?, ?)", goods,
                      QVariant::fromValue(quantity), recipe});
}

bool TShellPW_RW::FromGoods(const QVariant &goods, const TDecimal &quantity, const QString &recipe)
{
    SqlWork->ExecSQL("CALL pr_realizacja_tools('INIT', '', 0)");
    AddWanted(goods, quantity, recipe);
    return Explode();
}

bool TShellPW_RW::FromOrder(const QVariant &order)
{
    Order = SqlWork->GetStringValue({"SELECT nrzamw FROM zmng WHERE GUID = ?", order});
    SqlWork->ExecSQL("CALL pr_realizacja_tools('INIT', '', 0)");
    SqlWork->ExecSQL({"CALL pr_realizacja_tools('FROM.ORDER', ?, 0)", order});
    return Explode();
}

bool TShellPW_RW::FromGrowth(const QList<TChangedProduct> &products, const QList<TProductionLine> &lines)
{
    FOnly = lines;
    SqlWork->ExecSQL("CALL pr_realizacja_tools('INIT', '', 0)");
    for (const TChangedProduct &product : products)
        if (product.Now > product.Before)
            AddWanted(product.Goods, product.Now - product.Before, product.Recipe);
    return Explode();
}

/// Goods with several recipes are asked about. Those without one are left out, and so are those for which the user
/// chooses none.
bool TShellPW_RW::NameRecipes() const
{
    QStringList without, wrong;
    for (const auto open = SqlWork->OpenQuery("CALL pr_realizacja_tools('RECIPES', '', 0)"); !open->Eof();
         open->Next()) {
        const QString name = (*open)["towrnazwa"]->AsString();
        QString recipe;
        if ((*open)["recipes"]->AsInteger() == 0)
            without += name;
        else if (!(*open)["RecepturaGUID"]->AsString().isEmpty())
            wrong += name;
        else if (!ChooseRecipeForGoods((*open)["idntowr"]->Value(), recipe, rcAskOfManyOrNone, name) &&
                 !RecipesOfGoods((*open)["idntowr"]->Value())->HasRecords())
            without += name; // none that he may see
        if (!recipe.isEmpty())
            SqlWork->ExecSQL({"UPDATE t_pw_wanted SET RecepturaGUID = ? WHERE lp = ?", recipe, (*open)["lp"]->Value()});
    }
    if (!without.isEmpty() && TellsOfMissingRecipes())
        DBScreenApp->ShowMessage("Brak receptury dla tego towaru : " + without.join(", "));
    if (!wrong.isEmpty())
        DBScreenApp->ShowWarning("Wybrana receptura nie daje już tego towaru albo jest nieaktywna : " +
                                 wrong.join(", "));
    return SqlWork->GetIntegerValue("SELECT EXISTS (SELECT 1 FROM t_pw_wanted WHERE RecepturaGUID <> '')") != 0;
}

bool TShellPW_RW::Explode()
{
    Close();
    if (NameRecipes()) {
        DefaultSQL = {"CALL pr_realizacja_tools(?, '', ?)", QString(IssueWarehouse > 0 ? "ISSUE" : "ORDER"),
                      IssueWarehouse > 0 ? IssueWarehouse : UsualWarehouse};
        Reopen();
    }
    if (!HasRecords()) {
        DBScreenApp->ShowMessage("Brak pozycji do realizacji");
        return false;
    }
    TellOfCircles();
    return IssueWarehouse == 0 || AcceptsShortages();
}

void TShellPW_RW::TellOfCircles() const
{
    const TDataSet &lines = *GetDataSet();
    QStringList recipes;
    for (int row = 0; row < lines.RecordCount(); ++row)
        if (lines.ValueAt(row, lines["krag"]).toInt() != 0)
            recipes += lines.ValueAt(row, lines["Receptura"]).toString();
    recipes.removeDuplicates();
    if (!recipes.isEmpty())
        DBScreenApp->ShowWarning("Te receptury zawierają same siebie, więc ich półprodukty trzeba wydać z magazynu:\n" +
                                 recipes.join("\n"));
}

bool TShellPW_RW::AcceptsShortages()
{
    const TDataSet &lines = *GetDataSet();
    for (int row = 0; row < lines.RecordCount(); ++row)
        if (lines.ValueAt(row, lines["status"]).toInt() != 0)
            return DBScreenApp->AskYesNo("Nie można zrealizować takiego zlecenia.\nNiektóre pozycje mają braki w "
                                         "magazynie i nie mają zamienników\nCzy realizować to zlecenie?");
    return true;
}

// What an order needs when its products change

/// As documents count it: what they could not issue to the last digit would stay open for ever.
static TDecimal AsOrdered(const TDecimal &needed)
{
    const int places = OPNGInfo.IloscPrecision();
    return std::max(RoundToDecimals(places, needed), TDecimal::FromUnits(1, places));
}

static void AddNeeds(TProductionNeeds &needs, QList<TChangedProduct> products, TDecimal TChangedProduct::*quantity,
                     int sign)
{
    products.removeIf([&](const TChangedProduct &product) { return product.*quantity * sign <= 0; });
    if (products.isEmpty())
        return;
    SqlWork->ExecSQL("CALL pr_realizacja_tools('INIT', '', 0)");
    for (const TChangedProduct &product : std::as_const(products))
        AddWanted(product.Goods, product.*quantity * sign, product.Recipe);
    for (const auto lines = SqlWork->OpenQuery("CALL pr_realizacja_tools('ORDER', '', 1)"); !lines->Eof();
         lines->Next())
        needs[{(*lines)["IdnTowr"]->AsString(), (*lines)["PZStatus"]->AsInteger() != 0 ? mtReceipt : mtIssue}] +=
            AsOrdered((*lines)["Ilosc"]->AsDecimal()) * sign;
}

TProductionNeeds NeedsOf(const QList<TChangedProduct> &products, TDecimal TChangedProduct::*quantity)
{
    TProductionNeeds needs;
    for (const int sign : {1, -1})
        AddNeeds(needs, products, quantity, sign);
    return needs;
}

TProductionNeeds NeedsOfChange(const QList<TChangedProduct> &products)
{
    TProductionNeeds more = NeedsOf(products, &TChangedProduct::Now);
    for (const auto &[line, amount] : NeedsOf(products, &TChangedProduct::Before).asKeyValueRange())
        more[line] -= amount;
    return more;
}

void CountRunsOnce(QList<TChangedProduct> &products, TProductionNeeds ordered)
{
    std::map<QString, QString> counted;
    products.removeIf([&](const TChangedProduct &product) {
        return counted.try_emplace(product.Recipe, product.Goods).first->second != product.Goods;
    });
    std::ranges::stable_partition(products, &TChangedProduct::IsForOthers); // else that would be set up once more
    for (TChangedProduct &product : products) {
        const TDecimal taken = ordered.take({product.Goods, mtIssue});
        product.Before -= taken;
        product.Now -= taken;
    }
}

TProductionNeeds RealisedBeyondNeed(const QString &order, const QList<TChangedProduct> &products)
{
    TProductionNeeds beyond;
    for (const auto realised =
             SqlWork->OpenQuery({"SELECT idntowr, MagTyp, SUM(LEAST(ilosc, zrealizowano)) AS ilosc "
                                 "FROM zmpo "
                                 "WHERE idnNG = ? AND zrealizowano > 0 AND (MagTyp = ? OR RecepturaGUID <> '') "
                                 "GROUP BY idntowr, MagTyp",
                                 order, int(mtIssue)});
         !realised->Eof(); realised->Next())
        beyond[{(*realised)["idntowr"]->AsString(), (*realised)["MagTyp"]->AsInteger()}] =
            (*realised)["ilosc"]->AsDecimal();
    if (!beyond.isEmpty())
        for (const auto &[line, need] : NeedsOf(products, &TChangedProduct::Before).asKeyValueRange())
            if (beyond.contains(line))
                beyond[line] -= need;
    beyond.removeIf([](const auto &line) { return line.value() <= 0; });
    return beyond;
}

void TMadeByOrder::Add(const TDataSet &position, bool isChanged)
{
    const QString goods = position["idntowr"]->AsString(), recipe = position["RecepturaGUID"]->AsString();
    const TDecimal quantity = position["ilosc"]->AsDecimal(),
                   fewer = position["Ilosc_Pierwotna"]->AsDecimal() - quantity;
    const int direction = position["MagTyp"]->AsInteger();
    Ordered[{goods, direction}] += quantity;
    THalfProduct &half = HalfProducts[goods];
    if (direction == mtIssue)
        half.Spare += fewer;
    else if (direction == mtReceipt && !isChanged && !recipe.isEmpty()) {
        Products += {goods, recipe, quantity, quantity, Ordered.contains({goods, mtIssue})}; // behind what takes it
        half.Recipe = recipe;
        half.Made += position["zrealizowano"]->AsDecimal();
        half.Spare -= std::max(fewer, TDecimal());
    }
}

QList<TChangedProduct> TMadeByOrder::FollowHalfProducts()
{
    CountRunsOnce(Products, Ordered);
    QList<TChangedProduct> left;
    for (auto &&[goods, half] : HalfProducts.asKeyValueRange())
        if (const TProductionLine taken(goods, mtIssue); half.Made > 0 && Ordered.contains(taken)) {
            half.Spare = std::max(std::min(half.Spare, half.Made - Ordered[taken]), TDecimal());
            left += {goods, half.Recipe, 0, 0};
        }
    if (left.isEmpty())
        return left;
    const TProductionNeeds before = NeedsOf(Products, &TChangedProduct::Before);
    // They may be made of one another.
    for (qsizetype level = 0; level < left.size(); ++level) {
        const TProductionNeeds now = NeedsOf(Products + left, &TChangedProduct::Now);
        for (TChangedProduct &half : left) {
            const TProductionLine line(half.Goods, mtReceipt);
            const auto &[recipe, made, spare] = *HalfProducts.find(half.Goods);
            half.Now = std::max(half.Now + std::min(made, before.value(line)) - now.value(line), -spare);
        }
    }
    return left;
}

TProductionNeeds TMadeByOrder::NeedsOfHalfProducts(QList<TChangedProduct> left) const
{
    if (left.isEmpty())
        return {};
    const TProductionNeeds now = NeedsOf(Products, &TChangedProduct::Now);
    for (TChangedProduct &half : left) {
        half.Before = now.value({half.Goods, mtReceipt});
        half.Now += half.Before;
    }
    return NeedsOfChange(left);
}

// The document

TNgTransact TShellPW_RW::Start() const
{
    const TDataSet &lines = *GetDataSet();
    int product = UsualWarehouse;
    for (int row = lines.RecordCount() - 1; row >= 0; --row)
        if (const int warehouse = lines.ValueAt(row, lines["Magazyn"]).toInt();
            warehouse > 0 && lines.ValueAt(row, lines["PZStatus"]).toInt() != 0)
            product = warehouse;
    if (IssueWarehouse > 0)
        return {.Kind = dkRW, .SourceWarehouse = IssueWarehouse};
    return {.Kind = dkZlecenieProdukcyjne,
            .SourceWarehouse = UsualWarehouse,
            .TargetWarehouse = product,
            .Temporary = Temporary ? std::optional(1) : std::nullopt};
}

/// What the order has already of the needs of products that come to it.
TProductionNeeds TShellPW_RW::ThereFor(const QString &order) const
{
    TMadeByOrder made;
    for (const auto positions = SqlWork->OpenQuery({"SELECT idntowr, MagTyp, RecepturaGUID, ilosc, Ilosc_Pierwotna, "
                                                    "zrealizowano FROM zmpo WHERE idnNG = ? ORDER BY Lp",
                                                    order});
         !positions->Eof(); positions->Next())
        made.Add(*positions, false);
    const TDataSet &lines = *GetDataSet();
    for (int row = 0; row < lines.RecordCount(); ++row)
        lines.ReadRow(row, [&] {
            if (lines["zadany"]->AsInteger() == 0)
                return;
            const QString goods = lines["IdnTowr"]->AsString();
            made.Products += {goods, lines["RecepturaGUID"]->AsString(), 0, lines["Ilosc"]->AsDecimal()};
            made.HalfProducts.remove(goods); // these are wanted besides
        });
    const QList<TChangedProduct> spare = made.FollowHalfProducts();
    TProductionNeeds there = RealisedBeyondNeed(order, made.Products);
    for (const auto &[line, change] : made.NeedsOfHalfProducts(spare).asKeyValueRange())
        there[line] -= change;
    return there;
}

bool TShellPW_RW::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    const bool isOrder = IssueWarehouse == 0;
    if (mode == omNew && isOrder && DueDate.isValid())
        document.Set("terminrealizacji", DueDate.startOfDay());
    if (!isOrder && !Order.isEmpty())
        document.Set("dotyczy", ConcernsOrder(Order));
    TShlPo &position = *document.GetPoShell();
    const TDataSet &lines = *GetDataSet();
    Products.clear();
    TProductionNeeds beyond;
    if (mode != omNew && isOrder && FOnly.isEmpty())
        beyond = ThereFor(document.GetHeaderGUID());
    for (int row = 0; row < lines.RecordCount(); ++row)
        lines.ReadRow(row, [&] {
            const bool isProduct = lines["PZStatus"]->AsInteger() != 0, isWanted = lines["zadany"]->AsInteger() != 0;
            const TProductionLine line{lines["IdnTowr"]->AsString(), isProduct ? mtReceipt : mtIssue};
            TDecimal needed = lines["Ilosc"]->AsDecimal();
            if (const auto there = beyond.find(line); !isWanted && there != beyond.end()) {
                const TDecimal part = std::min(needed, *there);
                needed -= part;
                *there -= part;
            }
            if (needed.IsZero() || (!FOnly.isEmpty() && (isWanted || !FOnly.contains(line))))
                return;
            const int warehouse = lines["Magazyn"]->AsInteger();
            position.Append();
            position.Set("idntowr", lines["IdnTowr"]->Value());
            if (isOrder) {
                position.Set("MagTyp", line.second);
                position.Set("idnmagazyn", warehouse);
                position.Set("magazynwys", warehouse);
                position.Set("pr_ilosc_add", lines["TPZ"]->Value());
                const TField &own = *lines["TerminRealizacji"]; // of the plan
                if (const QDate day = own.IsNull() ? DueDate : own.AsDate(); day.isValid())
                    position.Set("terminrealizacji", day.startOfDay());
                if (isProduct) {
                    position.Set("towrnazwa", ProductText(lines["IdnTowr"]->Value(), lines["RecepturaGUID"]->Value()));
                    position.Set("ilewopakowaniu", lines["opakowanie_d"]->Value());
                    position.Set("reserve", 0); // it is not there yet
                }
            }
            position.SetIfThere("rcpoGUID", lines["GUID"]->Value());
            // Orders count departments from 0.
            const int department = lines["Wydzial"]->AsInteger();
            position.SetIfThere("wydzial", isOrder ? std::max(department - 1, 0) : department);
            for (const char *const name : {"RecepturaGUID", "RcNgGuid", "ZamowienieGUID", "OsobaGUID", "Komentarz",
                                           "uwagi", "kreuj_instancje", "nr_seryjny_do_instancji", "idnfazy"})
                if (!lines[name]->IsNull())
                    position.SetIfThere(name, lines[name]->Value());
            position.SetIfThere("info4", lines["opislong"]->Value());
            position.Set("ilosc", AsOrdered(needed));
            position.Set("cenanet", lines["cena"]->Value());
            position.Post();
            if (auto *const order = qobject_cast<TINgPoCOMZamowienia *>(&document))
                order->MadeFor[position["GUID"]->AsString()] = position["ilosc"]->AsDecimal();
            if (isOrder && isProduct)
                Products += {line.first, lines["RecepturaGUID"]->AsString(), position["GUID"]->AsString(),
                             position["ilosc"]->AsDecimal(), isWanted};
        });
    return true;
}

QString BuildProductionOrder(TShellPW_RW &needs, const QString &existing, const std::function<void()> &alongWith)
{
    TDZamowienia order;
    TINgPoCOMZamowienia &document = order.GetDocObject();
    document.SetSource(&needs);
    document.AlsoWrite = alongWith;
    {
        DBScreenApp->ProgressWait("Przygotowanie dokumentu zlecenia produkcyjnego");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        DBScreenApp->ProgressText("Przygotowanie pozycji rozchodów/przychodów");
        if (!(existing.isEmpty() ? order.NewDocument(needs.Start()) : order.OpenDocument(existing)))
            return {};
    }
    document.RecalcHeaderTotals();
    const QString key = document.GetHeaderGUID();
    return EditOrder(order) ? key : QString();
}
