#include "C_PlannerProd.h"

#include "framework/data/ChosenColumns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TLookupSql.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/recipes/C_Receptury.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

static const TLookupSql KnownRecipes("SELECT GUID, nazwa FROM rcng WHERE Top_oper_def_type = ''", "GUID", "nazwa");

// Positions

/// What an order has already would be ordered again if less of it were planned.
static const char *const StaysAsOrdered =
    "Ta pozycja jest już na zleceniu produkcyjnym. Żeby ją zmienić, najpierw ustaw "
    "pozycje jako nierealizowane.";

TShellEPlanProdPo::TShellEPlanProdPo(TPersistentDataSetBrowseShell &plan)
{
    SetupShell(kmList, "P", "GUID");
    RightName = PlannerRight;
    Permissions = spEdit | spInsert | spDelete;
    DefaultSQL =
        "SELECT P.*, CONCAT(P.towrsymb, ': ', P.towrnazwa) AS symb_nazwa FROM planprodpo P ORDER BY P.towrsymb, "
        "P.RecepturaGUID, P.domagazynu, P.idn";
    const auto keepOrdered = [this](TField *field) {
        if (IsOrdered() && field->Value() != field->OldValue())
            throw EError(StaysAsOrdered);
    };
    FieldDefs() = {
        Col("towrsymb", "Symbol towaru", 12)
            .OnSetText([this](TField *, const QString &text) { (*this)["idnTowr"]->SetValue(TypedGoods(text)); })
            .Button([this](TField *) { TPlaces::Place(siTowary)->ChoiceForField((*this)["idnTowr"]); }),
        Col("towrnazwa", "Nazwa towaru", 34).ReadOnly(),
        Quantity("ilosc", "Ilość do zlecenia", 9)
            .Rule("ilosc >= 0", "Ilość do zlecenia nie może być ujemna.")
            .OnValidate(keepOrdered),
        Quantity("ilosc_pre", "Ilość do zlecenia proponowana", 13).ReadOnly(),
        Quantity("Delta", "Zmieniono", 9).Format("+###,##0.##;-###,##0.##; ").Calculated(ftFMTBcd),
        ChosenFrom(Col("jednostka", "J.m.", 5).ReadOnly(), Lookups::Units),
        Col("RecepturaGUID", "Receptura", 28)
            .OnGetText([](TField *recipe, QString &text, bool) { text = LookupText(KnownRecipes, recipe->Value()); })
            .OnSetText([this](TField *recipe, const QString &text) {
                recipe->SetValue(TypedRecipe((*this)["idnTowr"]->Value(), text));
            })
            .Button([this](TField *) { ChooseRecipe(); })
            .OnChange([this](TField *) { NameProduct(); }),
        ChosenFrom(Col("domagazynu", "Do magazynu", 20), Lookups::Warehouses),
        Col("terminrealizacji", "Termin realizacji", 11).OnSetText(SetPlannedDay),
        Quantity("zlecono", "Ilość zlecona", 9).ZeroAs(" ").ReadOnly(),
        Col("wyroznik_zlecenia", "Wyróżnik zlecenia", 12),
        Quantity("Drugi_Rzut", "Drugi rzut", 8).ZeroAs(" ").Hidden(),
        Col("komentarz", "Komentarz", 20).Hidden(),
        Col("symb_nazwa", "Symbol i nazwa towaru", 40).ReadOnly().Hidden(),
        Unseen("idnTowr").OnValidate(keepOrdered).OnChange([this](TField *) { FollowGoods(); }),
        Unseen("GuidZleceniaPo").NotCopied(),
        Unseen("ZamowienieGUID").NotCopied(),
        Unseen("uwagi")};
    MasterLinkField = "idnNG";
    LinkToMasterInSQL = true;
    SetMasterShell(&plan);
}

void TShellEPlanProdPo::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const TPersistentDataSetBrowseShell &plan = *GetMasterShell();
    for (const char *const taken : {"datawystaw", "terminrealizacji", "zmagazynu", "domagazynu", "Wydzial"})
        FieldByName(taken)->SetValue(plan[taken]->Value());
    FieldByName("GUID")->SetValue(NewGUIDString());
}

void TShellEPlanProdPo::PostIfEditing()
{
    if (IsActive() && GetDataSet()->State() == dsInsert && FieldByName("idnTowr")->AsString().isEmpty())
        GetDataSet()->Cancel();
    TDBAppShellModify::PostIfEditing();
}

bool TShellEPlanProdPo::CanPost()
{
    const auto refuse = [this](const QString &why, const char *field) {
        DBScreenApp->ShowWarning(why);
        throw EAbort(*FieldByName(field));
    };
    if (FieldByName("idnTowr")->AsString().isEmpty())
        refuse("Wybierz towar, który ma być wyprodukowany.", "towrsymb");
    // What is there already may wait without one.
    if (!FFilling && GetDataSet()->State() == dsInsert && FieldByName("ilosc")->AsDecimal().IsZero())
        refuse("Podaj ilość do zlecenia.", "ilosc");
    return TDBAppShellModify::CanPost();
}

void TShellEPlanProdPo::BeforeDeleteHook()
{
    if (IsOrdered())
        throw EError(StaysAsOrdered);
    TDBAppShellModify::BeforeDeleteHook();
}

void TShellEPlanProdPo::CalcFieldsHook()
{
    TDBAppShellModify::CalcFieldsHook();
    FieldByName("Delta")->SetValue(
        QVariant::fromValue(FieldByName("ilosc_pre")->AsDecimal() - FieldByName("ilosc")->AsDecimal()));
}

/// The name tells the recipe that the planner has chosen.
void TShellEPlanProdPo::NameProduct()
{
    if (const QVariant goods = FieldByName("idnTowr")->Value(); !FFilling && !goods.toString().isEmpty())
        FieldByName("towrnazwa")->SetValue(ProductText(goods, FieldByName("RecepturaGUID")->Value()));
}

void TShellEPlanProdPo::FollowGoods()
{
    const QString goods = FieldByName("idnTowr")->AsString();
    if (FFilling || goods.isEmpty())
        return;
    const QVariantList card =
        SqlWork->GetRowValues({"SELECT Nazwa, symbol, jednostka, katcol0, usluga FROM TowrNg WHERE GUID = ?", goods});
    if (!card.isEmpty())
        GetDataSet()->SetFieldValues("towrnazwa;towrsymb;jednostka;katcol;usluga", card);
    FieldByName("ZamowienieGUID")->SetValue(""); // the customer has ordered something else
    // That of the former product makes other goods.
    if (const QString recipe = FieldByName("RecepturaGUID")->AsString();
        !recipe.isEmpty() && !RecipesOfGoods(goods)->LocateKey(recipe))
        FieldByName("RecepturaGUID")->SetValue("");
    else if (!recipe.isEmpty())
        NameProduct();
}

std::optional<TShellEPlanProdPo::TAppendMode> TShellEPlanProdPo::ChooseAppendMode() const
{
    if (!HasRecords())
        return amReplaceAll;
    const int chosen = DBScreenApp->ChooseRadio(
        "Wybierz tryb dopisywania pozycji",
        {"Usuń wszystkie dotychczasowe i dodaj", "Dodaj nowe pozycje", "Zastępuj poprzednie wartości"}, amAddNew);
    return chosen < 0 ? std::nullopt : std::optional(TAppendMode(chosen));
}

bool TShellEPlanProdPo::AppendFromSource(const TDataSet &source, TAppendMode mode)
{
    if (source.IsEmpty())
        return false;
    PostIfEditing();
    GetDataSet()->Notify(ShowHiddenRows); // they are replaced and added to like the others
    FFilling = true;
    const auto after = qScopeGuard([this] { FFilling = false; });
    TClientDataSet &positions = *GetDataSet();
    positions.DisableControls();
    const auto shown = qScopeGuard([&positions] { positions.EnableControls(); });
    if (mode == amReplaceAll)
        ForEachRow(*GetDataSet(), [&] {
            if (!IsOrdered())
                positions.Delete();
        });
    static const char *const taken[] = {
        "datawystaw",    "terminrealizacji", "idnTowr",           "towrnazwa",  "towrsymb",
        "RecepturaGUID", "ilosc_pre",        "komentarz",         "kontrGUID",  "zmagazynu",
        "domagazynu",    "Wydzial",          "jednostka",         "katcol",     "jednostka_prod",
        "Rodzaj",        "usluga",           "wyroznik_zlecenia", "Drugi_Rzut", "uwagi"};
    // A plan file has none, and its quantities are the planner's.
    const TField *const ordered = source.FindField("zmpoGUID");
    // What is saved for customers, or on an order, is not in the source again: it stays, and the rest comes beside it.
    const auto findReplaceable = [&](const QVariantList &same) {
        return std::ranges::any_of(same, [&](const QVariant &position) {
            return LocateKey(position) &&
                   (FieldByName("ZamowienieGUID")->AsString().isEmpty() || positions.UpdateStatus() == usInserted);
        });
    };
    for (int row = 0; row < source.RecordCount(); ++row) {
        const auto value = [&](const char *name) { return source.ValueAt(row, source[name]); };
        const bool isThere = mode != amReplaceAll && findReplaceable(OpenPositions(value("idnTowr").toString(),
                                                                                   value("RecepturaGUID").toString(),
                                                                                   value("domagazynu").toInt()));
        if (isThere && mode == amAddNew)
            continue;
        if (isThere)
            EditIfNeeded();
        else
            Append();
        for (const char *const name : taken)
            if (const TField *const field = source.FindField(name); field || QLatin1String(name) != u"uwagi")
                FieldByName(name)->SetValue(value(name));
        FieldByName("ilosc")->SetValue(value(ordered ? "ilosc_pre" : "ilosc"));
        FieldByName("ZamowienieGUID")->SetValue(value(ordered ? "zmpoGUID" : "ZamowienieGUID"));
        Post();
    }
    positions.First();
    return true;
}

// Where they come from

namespace {

/// What customers have ordered. The server sums it by product and recipe, or also by warehouse. Of a plan that is
/// filled anew, what it has comes back. A plan is for all customers until somebody narrows it: no filter is remembered.
class TShlZamowienia : public TClientDataSetBrowseShell
{
public:
    TShlZamowienia(bool byWarehouse, const QString &plan) : FByWarehouse(byWarehouse), FPlan(plan)
    {
        SetupShell(kmList, {}, "GUID");
        DefineFilters("cdsZamowieniaPlanera",
                      {Filter("DATE(p.terminrealizacji)", "Termin realizacji pozycji")
                           .Named("terminrealizacji")
                           .Type(ftDate)
                           .Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween),
                       NumberFilter("p.magazynwys", "Magazyn wysyłkowy (akwizytora)",
                                    "SELECT IdnMagazynu AS idn, Opis AS nazwa FROM Magazyny ORDER BY Opis"),
                       ContractorFilter("n.AkwizytorGUID", "Akwizytor", "akwizytor"),
                       ContractorFilter("n.KontrGUID", "Kontrahent"),
                       GoodsFilter("p.idntowr", "Dla zamawianego towaru...")});
    }

protected:
    TSqlText GetDefaultSQL() override
    {
        return {"CALL kelt_CreateTemp_ZamowieniaDlaPlannera(?, ?, ?)", int(FByWarehouse), FPlan,
                QVariant::fromValue(GetFilters()->GetSQLWhere())};
    }
    TSqlText PrepareFilteredSQL(const TSqlText &) override { return GetDefaultSQL(); }

private:
    const bool FByWarehouse;
    const QString FPlan;
};

} // namespace

bool TShellEPlanProdPo::AddFromOrders(bool byWarehouse)
{
    const auto mode = ChooseAppendMode();
    if (!mode)
        return false;
    TShlZamowienia orders(byWarehouse, *mode == amReplaceAll ? GetMasterShell()->KeyValueAsString() : QString());
    orders.Reopen(true);
    if (orders.Cancelled)
        return false;
    if (!orders.HasRecords()) {
        const QStringList filters = orders.GetFilters()->Filters.GetSentences();
        DBScreenApp->ShowInfo("Nie ma zamówień, których jeszcze nie zaplanowano." +
                              (filters.isEmpty() ? QString() : "\n\nFiltr: " + filters.join("; ")));
        return true;
    }
    return AppendFromSource(*orders.GetDataSet(), *mode);
}

bool TShellEPlanProdPo::AddFromFile(const QString &fileName)
{
    TClientDataSet file;
    file.LoadFromFile(fileName);
    const auto mode = ChooseAppendMode();
    if (!mode || !AppendFromSource(file, *mode))
        return false;
    FindOrdersAnew();
    return true;
}

/// What was made for customers is made for those who still wait: the plan of the file may be gone, or have them still.
void TShellEPlanProdPo::FindOrdersAnew()
{
    const auto found = SqlWork->OpenClientDataSet("CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, '', '')");
    const TDataSet &orders = *found;
    QHash<QString, TDecimal> taken;
    const auto open = [&] { return orders["Ilosc"]->AsDecimal() - taken[orders["zmpoGUID"]->AsString()]; };
    QStringList unwanted;
    ForEachRow(*GetDataSet(), [&] {
        if (GetDataSet()->UpdateStatus() != usInserted || FieldByName("ZamowienieGUID")->AsString().isEmpty())
            return;
        const auto locate = [&](bool anyRecipe) {
            return LocateRow(*found, [&] {
                return orders["idntowr"]->Value() == FieldByName("idnTowr")->Value() && open() > 0 &&
                       (anyRecipe || orders["RecepturaGUID"]->Value() == FieldByName("RecepturaGUID")->Value());
            });
        };
        const TDecimal planned = qMin(FieldByName("ilosc")->AsDecimal(), FieldByName("ilosc_pre")->AsDecimal());
        const bool isWanted = locate(false) || locate(true);
        const TDecimal part = isWanted ? qMin(planned, open()) : TDecimal();
        const QString group = isWanted ? orders["zmpoGUID"]->AsString() : QString();
        taken[group] += part;
        EditIfNeeded();
        FieldByName("ZamowienieGUID")->SetValue(group);
        if (part == planned)
            return;
        FieldByName("ilosc_pre")->SetValue(QVariant::fromValue(part));
        unwanted += FieldByName("towrsymb")->AsString();
    });
    unwanted.removeDuplicates();
    if (!unwanted.isEmpty())
        DBScreenApp->ShowInfo(QString("Klienci nie czekają już na wszystko, co jest w tym pliku, albo jest to w innym "
                                      "planie:\n%1.\nSprawdź ilości, zanim je zlecisz.")
                                  .arg(unwanted.join(", ")));
}

// Recipes

void TShellEPlanProdPo::ChooseRecipe()
{
    QString recipe = FieldByName("RecepturaGUID")->AsString();
    if (!ChooseRecipeForGoods(FieldByName("idnTowr")->Value(), recipe, rcAsk, FieldByName("towrnazwa")->AsString()))
        return;
    EditIfNeeded();
    FieldByName("RecepturaGUID")->SetValue(recipe);
}

int TShellEPlanProdPo::AssignMissingRecipes(QStringList *alike)
{
    PostIfEditing();
    QVariantList products;
    ReadEachRow(*GetDataSet(), [&] { products += FieldByName("idnTowr")->Value(); });
    // All at once: the first of a product is the preferred one.
    QHash<QString, QStringList> recipes;
    QHash<QString, QList<int>> priorities;
    QSet<QString> inactive;
    for (const auto rows =
             SqlWork->OpenQuery(TSqlText("SELECT DISTINCT P.IdnTowr, N.GUID, N.nazwa, N.nieaktywna, N.Priorytet "
                                         "FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG "
                                         "WHERE P.przychod <> 0 AND N.Top_oper_def_type = '' "
                                         "AND P.IdnTowr IN (?) AND (N.nieaktywna <> 0 OR N.widoczna_w_zam > 0 AND ",
                                         products) +
                                InUsersGroups("N") + ") ORDER BY N.Priorytet, N.nazwa");
         !rows->Eof(); rows->Next())
        if ((*rows)["nieaktywna"]->AsInteger() != 0)
            inactive += (*rows)["GUID"]->AsString();
        else {
            const QString goods = (*rows)["IdnTowr"]->AsString();
            recipes[goods] += (*rows)["GUID"]->AsString();
            priorities[goods] += (*rows)["Priorytet"]->AsInteger();
        }
    int changed = 0;
    ForEachRow(*GetDataSet(), [&] {
        const QString recipe = FieldByName("RecepturaGUID")->AsString();
        const QString preferred = recipes[FieldByName("idnTowr")->AsString()].value(0);
        if (preferred.isEmpty() || IsOrdered() || (!recipe.isEmpty() && !inactive.contains(recipe)))
            return;
        if (!recipe.isEmpty() &&
            !DBScreenApp->AskYesNo(
                QString("Receptura \"%1\" jest nieaktywna \nCzy spróbować przypisać nową recepture? ")
                    .arg(LookupText(KnownRecipes, recipe))))
            return;
        EditIfNeeded();
        // The preferred one need not be named, but where another one was, its name gives way.
        const QScopedValueRollback filling(FFilling, recipe.isEmpty());
        FieldByName("RecepturaGUID")->SetValue(preferred);
        ++changed;
        const QList<int> order = priorities[FieldByName("idnTowr")->AsString()];
        const QString symbol = FieldByName("towrsymb")->AsString();
        if (alike && order.count(order.first()) > 1 && !alike->contains(symbol))
            *alike += symbol;
    });
    return changed;
}

bool TShellEPlanProdPo::CheckRecipes()
{
    PostIfEditing();
    QVariantList named;
    ReadEachRow(*GetDataSet(), [&] { named += FieldByName("RecepturaGUID")->Value(); });
    QSet<QString> good;
    for (const auto rows = SqlWork->OpenQuery(
             {"SELECT DISTINCT CONCAT(P.IdnTowr, N.GUID) AS way "
              "FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG "
              "WHERE P.przychod <> 0 AND N.nieaktywna = 0 AND N.widoczna_w_zam > 0 AND N.GUID IN (?)",
              named});
         !rows->Eof(); rows->Next())
        good += (*rows)["way"]->AsString();
    const bool isWrong = LocateRow(*GetDataSet(), [&] {
        const QString recipe = FieldByName("RecepturaGUID")->AsString();
        return !recipe.isEmpty() && !good.contains(FieldByName("idnTowr")->AsString() + recipe);
    });
    if (isWrong)
        DBScreenApp->ShowWarning(
            QString("Sprawdzono, że dla pozycji : \"%1\" wpisano błędną recepturę.\nWybierz ją pozownie")
                .arg(FieldByName("towrsymb")->AsString()));
    return !isWrong;
}

// Changes of many

void TShellEPlanProdPo::AppendLike(const QVariant &position, const QVariantMap &values)
{
    PostIfEditing();
    GotoRow(*GetDataSet(), "GUID", position);
    FFilling = true;
    const auto after = qScopeGuard([this] { FFilling = false; });
    static const QStringList own{"idn", "GUID", "alocaltime", "zlecono", "GuidZleceniaPo", "GuidUsunietegoPo"};
    QVariantMap copied;
    for (const TField *const field : GetDataSet()->Fields())
        if (field->FieldKind() == fkData && !own.contains(field->FieldName(), Qt::CaseInsensitive))
            copied[field->FieldName()] = field->Value();
    copied.insert(values);
    Append();
    for (const auto &[name, value] : copied.asKeyValueRange())
        FieldByName(name)->SetValue(value);
    Post();
}

QVariantList TShellEPlanProdPo::OpenPositions(const QString &goods, const std::optional<QString> &recipe,
                                              const std::optional<int> &warehouse) const
{
    const TDataSet &rows = *GetDataSet();
    QVariantList found;
    for (int row = 0; row < rows.RecordCount(); ++row) {
        const auto value = [&](const char *name) { return rows.ValueAt(row, rows[name]); };
        if (value("idnTowr").toString() == goods && value("GuidZleceniaPo").toString().isEmpty() &&
            (!recipe || value("RecepturaGUID").toString() == *recipe) &&
            (!warehouse || value("domagazynu").toInt() == *warehouse))
            found += value("GUID");
    }
    return found;
}

void TShellEPlanProdPo::SetQuantity(const QVariant &position, const TDecimal &quantity)
{
    GotoRow(*GetDataSet(), "GUID", position);
    if (FieldByName("ilosc")->AsDecimal() == quantity)
        return;
    if (quantity <= 0)
        return GetDataSet()->Delete();
    EditIfNeeded();
    FieldByName("ilosc")->SetValue(QVariant::fromValue(quantity));
    Post();
}

void TShellEPlanProdPo::JoinWarehouses()
{
    PostIfEditing();
    struct TSum
    {
        QString First, Orders;
        TDecimal Quantity, Proposed;
    };
    FJoined.clear();
    QHash<QString, TSum> sums;
    const auto product = [this] {
        QStringList key;
        for (const char *const field : {"idnTowr", "RecepturaGUID", "wyroznik_zlecenia"})
            key += FieldByName(field)->AsString();
        return key.join('|');
    };
    ReadEachRow(*GetDataSet(), [&] {
        if (IsOrdered())
            return;
        TSum &sum = sums[product()];
        if (sum.First.isEmpty())
            sum.First = KeyValueAsString();
        else
            FJoined += {KeyValueAsString(), sum.First};
        if (sum.Orders.isEmpty())
            sum.Orders = FieldByName("ZamowienieGUID")->AsString();
        sum.Quantity += FieldByName("ilosc")->AsDecimal();
        sum.Proposed += FieldByName("ilosc_pre")->AsDecimal();
    });
    ForEachRow(*GetDataSet(), [&] {
        if (IsOrdered())
            return;
        const TSum &sum = sums[product()];
        if (sum.First != KeyValueAsString())
            return GetDataSet()->Delete();
        if (sum.Quantity == FieldByName("ilosc")->AsDecimal() && sum.Proposed == FieldByName("ilosc_pre")->AsDecimal())
            return;
        EditIfNeeded();
        FieldByName("ZamowienieGUID")->SetValue(sum.Orders);
        FieldByName("ilosc")->SetValue(QVariant::fromValue(sum.Quantity));
        FieldByName("ilosc_pre")->SetValue(QVariant::fromValue(sum.Proposed));
    });
}

/// The positions are still there on the server. A position that came back, because the changes were given up, keeps its
/// own.
void TShellEPlanProdPo::GiveOrdersToJoined()
{
    const TDataSet &rows = *GetDataSet();
    QHash<QString, QVariant> orders;
    for (int row = 0; row < rows.RecordCount(); ++row)
        orders[rows.ValueAt(row, rows["GUID"]).toString()] = rows.ValueAt(row, rows["ZamowienieGUID"]);
    QList<QVariantList> joined;
    for (const auto &[gone, kept] : std::as_const(FJoined))
        if (!orders.contains(gone) && !orders.value(kept).toString().isEmpty())
            joined += {gone, kept, orders[kept]};
    if (joined.isEmpty())
        return;
    SqlWork->ExecSQL("CALL kelt_planner_prod_WIZ_Tools('to.join', '', '', '', '', '')");
    SqlWork->ExecSQL(BuildInsertSQL("t_plan_joined", {"gone", "kept", "grupa"}, joined));
    SqlWork->ExecSQL("CALL kelt_planner_prod_WIZ_Tools('joined', '', '', '', '', '')");
}

void TShellEPlanProdPo::ApplyEnded(bool ok)
{
    if (ok)
        FJoined.clear();
    TDBAppShellModify::ApplyEnded(ok);
}

void TShellEPlanProdPo::MarkAsNotOrdered()
{
    ForEachRow(*GetDataSet(), [this] {
        if (!IsOrdered())
            return;
        EditIfNeeded();
        FieldByName("GuidZleceniaPo")->SetValue("");
        FieldByName("zlecono")->SetValue(0);
    });
}

// A plan

TShellEPlanProdNg::TShellEPlanProdNg()
{
    SetupShell(kmRecord, "N", "GUID");
    PlaceId = siPlanProd;
    RightName = PlannerRight;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL = "SELECT N.* FROM planprodng N";
    FieldDefs() = {Col("terminrealizacji", "Termin realizacji").OnSetText(SetPlannedDay), OtherColumns()};
}

void TShellEPlanProdNg::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const QDate today = QDate::currentDate();
    GetDataSet()->SetFieldValues(
        "Nazwa;datawystaw;terminrealizacji;zmagazynu;domagazynu;Wydzial;Rodzaj;Deleted",
        QVariantList{"Nowy plan produkcji", today.startOfDay(), today.addDays(7), 1, 1, 0, 0, 0});
}

/// A plan that is deleted takes its positions along.
void TShellEPlanProdNg::ApplyRecord()
{
    QVariant deleted;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        if (status == usDeleted)
            deleted = FieldByName("GUID")->OldValue();
    });
    Positions.GiveOrdersToJoined();
    TDBAppShellModify::ApplyRecord();
    SqlWork->ExecSQL({"CALL kelt_planner_prod_WIZ_Tools(?, '', '', ?, '', '')",
                      QString(deleted.isNull() ? "saved" : "delete.from.planprodpo"),
                      deleted.isNull() ? KeyValue() : deleted});
}

// The list

QStringList TShlPlanProdNg::Views()
{
    return {"Wszystkie", "Zrealizowane", "Nierealizowane", "      Częściowo zrealizowane",
            "      Jeszcze nierealizowane"};
}

TShlPlanProdNg::TShlPlanProdNg()
{
    SetupShell(kmList, "N", "GUID");
    RightName = PlannerRight;
    DefaultSQL = "SELECT N.*, S.TerminRealizacjiPozycji, IFNULL(S.IlePozycji, 0) AS IlePozycji, S.IleZreal "
                 "FROM planprodng N LEFT JOIN (SELECT idnNG, MIN(terminrealizacji) AS TerminRealizacjiPozycji, "
                 "COUNT(*) AS IlePozycji, SUM(GuidZleceniaPo <> '') AS IleZreal FROM planprodpo GROUP BY idnNG) S "
                 "ON S.idnNG = N.GUID WHERE N.Deleted = 0 ORDER BY N.terminrealizacji, N.idn";
    FieldDefs() = {Col("Nazwa", "Nazwa planu", 36),
                   Col("datawystaw", "Data powstania", 11).Format("dd.mm.yyyy"),
                   Col("terminrealizacji", "Data realizacji planu", 11),
                   Col("TerminRealizacjiPozycji", "Najbliższy termin pozycji", 11),
                   Col("IlePozycji", "Pozycji", 7),
                   Col("IleZreal", "Pozyc.zrealizowano", 9),
                   ChosenFrom(Col("zmagazynu", "Mag. dla RW", 20), Lookups::Warehouses),
                   ChosenFrom(Col("domagazynu", "Mag. dla PW", 20), Lookups::Warehouses),
                   ChosenFrom(Col("Wydzial", "Wydział prod", 14), Lookups::ProductionDepartments)};
    const auto day = [](const char *field, const char *label) {
        return Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    };
    const TSqlText positions = "planprodpo P WHERE P.idnNG = N.GUID";
    DefineFilters(
        "cdsPlanProdNg",
        {day("DATE(N.datawystaw)", "Data powstania planu produkcji").Named("datawystaw"),
         day("N.terminrealizacji", "Ostateczny termin realizacji planu").Named("terminrealizacji"),
         Among(day("P.terminrealizacji", "Termin realizacji pozycji").Named("TerminRealizacjiPozycji"), positions),
         Among(GoodsFilter("P.idnTowr", "Produkt w planie produkcji"), positions),
         Among(NumberFilter("P.Wydzial", "Wydział produkcyjny",
                            "SELECT Idn AS idn, Nazwa AS nazwa FROM wydzialy_produkcyjne ORDER BY Nazwa"),
               positions),
         Among(Filter("P.wyroznik_zlecenia", "Wyróżnik pozycji zlecenia produkcyjnego")
                   .Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
               positions)});
    RememberFilters();
}

TSqlText TShlPlanProdNg::PrepareBaseSQL()
{
    static const TSqlText views[]{{},
                                  "S.IleZreal = S.IlePozycji",
                                  "S.IleZreal < S.IlePozycji",
                                  "S.IleZreal < S.IlePozycji AND S.IleZreal > 0",
                                  "S.IleZreal = 0"};
    return AddSQLWhere(TClientDataSetBrowseShell::PrepareBaseSQL(), views[GetOpenParam()]);
}

/// Without a period of the user's own, the plans of this month, and those that are begun today.
void TShlPlanProdNg::ProposeFilterHook()
{
    TFilterCollection &filters = GetFilters()->Filters;
    TFilterItem &due = *filters.FindByName("terminrealizacji");
    if (due.Active || filters.FindByName("datawystaw")->Active)
        return;
    const QDate today = QDate::currentDate(), last = today.addDays(7);
    due.Active = true;
    due.Flag = ffBetween;
    due.ValueDown = QDate(today.year(), today.month(), 1);
    due.ValueUp = QDate(last.year(), last.month(), last.daysInMonth());
}
