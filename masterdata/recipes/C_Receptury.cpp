#include "C_Receptury.h"

#include <ranges>

#include "framework/data/ChosenColumns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterCollection.h"
#include "framework/filters/TFilterItem.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> BelongsToUsersGroup("Produkcja", "Inicjuj_grupe_upr_receptur", true);
static const TSetting<bool> KeepsProductsApart("Produkcja", "Receptury domyslnie nie kompensowac", true);
static const TSetting<bool> TakesOnlyRecipe("Produkcja", "Receptury_przypisz_podrecepture", true);
static const TSetting<bool> WarnsOfOldPrices("Produkcja", "Kontrola_aktualnosci_cen_zakupu", false);
static const TSetting<bool> ReckonsOnSaving("", "receptury_kalkulacja_po_zapisie", false);

bool HasAveragePrices()
{
    static const TSetting<int> months("", "ilosc_msc_sr_cena_zakupu", 0);
    return months() > 0;
}

const TLookupSql Lookups::ProductionDepartments("SELECT Idn, Nazwa, symbol FROM wydzialy_produkcyjne ORDER BY Nazwa",
                                                "Idn", "Nazwa;symbol");

const TChoices &ResourceTypes()
{
    static const TChoices types{{int(rtGoods), "towar/materiał"},
                                {int(rtLabour), "robocizna"},
                                {int(rtEnergy), "energia"},
                                {int(rtMachines), "maszyny i urządzenia"},
                                {int(rtOutsideWork), "obróbka obca"}};
    return types;
}

// Recipes of goods

std::shared_ptr<TClientDataSetBrowseShell> RecipesOfGoods(const QVariant &goods, const QString &text)
{
    auto recipes = std::make_shared<TClientDataSetBrowseShell>();
    recipes->SetupShell(kmList, {}, "GUID");
    recipes->FieldDefs() = {Col("Nazwa", "Receptura", 44), Col("Priorytet", "Priorytet", 8),
                            Quantity("ilosc", "Ilość")};
    recipes->DefaultSQL =
        TSqlText("SELECT N.GUID, N.nazwa AS Nazwa, N.Priorytet, SUM(P.Ilosc) AS ilosc, N.wartosc_kalkulacyjna "
                 "FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG "
                 "WHERE P.IdnTowr = ? AND P.przychod <> 0 AND N.nieaktywna = 0 AND N.widoczna_w_zam > 0 AND ",
                 goods) +
        InUsersGroups("N") + (text.isEmpty() ? TSqlText() : " AND " + BuildSearchCondition("N.nazwa", text)) +
        " GROUP BY N.GUID ORDER BY N.Priorytet, N.nazwa";
    recipes->Reopen();
    return recipes;
}

QString ProductText(const QVariant &goods, const QVariant &recipe)
{
    return SqlWork->GetStringValue({"SELECT GetProductText(?, ?)", goods, recipe});
}

QString TypedRecipe(const QVariant &goods, const QString &text)
{
    const QString name = text.trimmed();
    if (name.isEmpty())
        return {};
    const auto recipes = RecipesOfGoods(goods, name);
    if (!recipes->HasRecords())
        throw EError(QString("Ten towar nie ma receptury \"%1\".").arg(name));
    if (!recipes->Locate("Nazwa", name, loCaseInsensitive) && recipes->GetDataSet()->RecordCount() > 1 &&
        !EDBChoiceExecute("Wybierz recepturę: " + name, *recipes, {.Size = QSize(560, 400)}))
        throw EAbort();
    return recipes->KeyValueAsString();
}

bool ChooseRecipeForGoods(const QVariant &goods, QString &recipe, TRecipeChoice choice, const QString &goodsName)
{
    const auto recipes = RecipesOfGoods(goods);
    if (!recipes->HasRecords()) {
        if (choice != rcAskOfManyOrNone)
            DBScreenApp->ShowMessage(QString("Brak receptur dla towaru : \"%1\"").arg(goodsName));
        return false;
    }
    recipes->LocateKey(recipe);
    const bool asks = choice == rcAsk || recipes->GetDataSet()->RecordCount() > 1;
    const QString caption =
        choice == rcAskOfManyOrNone
            ? QString("Jest więcej niż jedna receptura do tego towaru \"%1\". Wybierz właściwą.").arg(goodsName)
            : "Wybierz właściwą recepturę dla towaru: " + goodsName;
    if (asks && !EDBChoiceExecute(caption, *recipes, {.Size = QSize(560, 400)}))
        return false;
    recipe = recipes->KeyValueAsString();
    return true;
}

void ReckonRecipes(const QVariantList &recipes)
{
    QString answer;
    {
        DBScreenApp->ProgressWait("Kalkulacja cen dla receptur w widoku");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL("CALL pr_receptury_kalkulacja('KALKULACJA.INIT', '', '', '', '', '')");
        SqlWork->ExecSQL(
            {"INSERT INTO t_kalkulacja_receptur_N_IdnNG (IdnNG) SELECT GUID FROM rcng WHERE GUID IN (?)", recipes});
        answer = SqlWork->GetStringValue("CALL pr_receptury_kalkulacja('KALKULACJA.dla.N.RcNg', '', '', '', '', '')");
        save.Commit();
    }
    TPlaces::Broadcast(RECORDSCHANGED, int(siReceptury), recipes);
    if (HasRights(WorthRights))
        DBScreenApp->ShowMessage(answer);
}

bool ReckonsChanged(bool hasCost)
{
    return ReckonsOnSaving() ||
           (hasCost && DBScreenApp->AskYesNo("Składniki się zmieniły, a wartość kalkulacyjna jest sprzed zmiany.\n"
                                             "Czy skalkulować recepturę od nowa?"));
}

void ReckonHypothetically(const QVariant &recipe)
{
    TSaveScope save(*SqlWork->GetConnection());
    const QString answer = SqlWork->GetStringValue(
        {"CALL pr_receptury_kalkulacja('KALKULACJA.dla.1.RcNg', ?, '', '', '', 'CHECK')", recipe});
    save.Commit();
    DBScreenApp->ShowMessage(answer);
}

bool HasContents()
{
    return SqlWork->GetIntegerValue("SELECT EXISTS (SELECT 1 FROM v_zawartosc_def)") != 0;
}

void ReckonContents(const QVariant &recipe)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_receptury_cechy_tools('calc', ?, '1', '', '', '')", recipe});
    save.Commit();
}

QString ContentsText(const QVariant &recipe)
{
    QStringList lines{"Zawartość w 100 g produktu:"};
    const auto rows =
        SqlWork->OpenQuery({"CALL pr_receptury_cechy_tools('select.for.rcng', ?, '', '', '', '')", recipe});
    for (; !rows->Eof(); rows->Next())
        lines += rows->FieldByName("opis")->AsString() + ": " +
                 FormatNumber("#,##0.####", rows->FieldByName("content")->AsDecimal());
    return lines.size() > 1 ? lines.join('\n') : QString("Na kartach materiałów nie podano, co zawierają.");
}

// The register

/// The condition is about an item of the recipe.
static TFilterItem OfItems(TFilterItem filter, const char *items)
{
    filter.OnCustomSQLStatement = [items](const TFilterItem &, TSqlText &condition) {
        condition = TSqlText("N.GUID IN (SELECT P.idnNG FROM rcpo P LEFT JOIN TowrNg T ON T.GUID = P.IdnTowr WHERE ") +
                    items + condition + ")";
    };
    return filter;
}

/// Whether that is said of a main product.
static TRareColumn OfMainProducts(const char *name, const char *caption, const char *field)
{
    return {Col(name, caption, 13), "(SELECT IF(MAX(P." + TSqlText::Name(field) +
                                        "), 'TAK', '') "
                                        "FROM rcpo P "
                                        "WHERE P.idnNG = N.GUID AND P.przychod = 1 AND P.priorytet = -1)"};
}

TShellRecepturyNg::TShellRecepturyNg() : TRegisterShell(siReceptury, "Receptura")
{
    SetupShell(kmList, "N", "GUID");
    const auto worth = [](const char *name, const char *caption) { return Money(name, caption).Needs(WorthRights); };
    const auto average = [&worth](const char *name, const char *caption) {
        TColumnDef column = worth(name, caption).Hidden();
        column.Item.ExtOptions.NeverVisible |= !HasAveragePrices();
        return column;
    };
    FieldDefs() = {Col("nazwa", "Nazwa receptury", 36),
                   Col("symbol_prod_gl", "Produkt", 14),
                   Col("Kierunek", "Kierunek", 11).Optional(), // of the goods whose recipes these are
                   Quantity("Ilosc_Produktu", "Ilość produktu"),
                   worth("wartosc_kalkulacyjna", "Wartość kalk."),
                   Col("status_calc", "Status kalkulacji", 22),
                   worth("cena_Klakulacyjna", "Cena kalk."),
                   worth("cena_kalk_plus_narzut", "Cena kalk. + narzut"),
                   worth("cena_kalk_plus_narzutBrt", "Cena kalk. + narzut brutto").Hidden(),
                   worth("wart_kalk_plus_narzut", "Wartość kalk. + narzut").Hidden(),
                   worth("wartosc_kalkulacyjna_poprz", "Poprzednia wartość").Hidden(),
                   worth("Roznica_wartosc_kalkulacyjna", "Różnica wartości"),
                   worth("Procent_wartosc_kalkulacyjna", "Różnica [%]"),
                   average("sr_wartosc_kalkulacyjna", "Wartość śr."),
                   average("sr_cena_Kalkulacyjna", "Cena śr."),
                   average("sr_cena_kalk_plus_narzut", "Cena śr. + narzut"),
                   Col("Data_Receptury", "Data receptury", 11).Format("dd.mm.yyyy"),
                   Col("czas_technologiczny", "Czas technologiczny", 14).Format(TechnologicalTimeFormat).Hidden(),
                   Col("Priorytet", "Priorytet", 8),
                   Col("widoczna_w_zam", "Widoczna w zam.", 9).OneOf({"NIE", "TAK"}),
                   Col("nieaktywna", "Nieaktywna", 9).OneOf({"", "TAK"}),
                   Col("numer_wewn", "Nr wewn.", 10),
                   Col("wydzial", "Wydział", 14),
                   Col("weryfikacja", "Weryfikacja", 16),
                   Col("GrupaDostep", "Grupa upr.", 14),
                   Col("Is_Time_Res", "Czy zasób czasowy", 9).OneOf({"", "TAK"}).Hidden(),
                   Quantity("IleDoc", "Dokumenty", 9).ZeroAs("")};
    AddRareColumns({OfMainProducts("SumNieKompensuj", "Nie kompensować", "NieKompensowac"),
                    OfMainProducts("SumPomin", "Pomiń w zleceniu produkcyjnym", "pomin"),
                    OfMainProducts("SumPrzepCeneKalk", "Przepisuje cenę do karty", "przepisac_cene_kalk")});
    const auto ofGoods = [](const char *name, const char *label) {
        return GoodsFilter("P.IdnTowr", label).Named(name);
    };
    const auto ofCategory = [](int column) {
        return OfItems(CategoryFilter(cctGoods, "T", column), "P.przychod = 1 AND ");
    };
    DefineFilters("cdsRecepturyNg",
                  {OfItems(ofGoods("IdnTowr", "Produkt w recepturze"), "P.przychod = 1 AND "),
                   OfItems(ofGoods("IdnTowr2", "Materiał w recepturze"), "P.przychod = 0 AND "),
                   OfItems(ofGoods("idntowrTowar", "Towar"), ""),
                   OfItems(Filter("T.wyroznik", "Wyróżnik")
                               .LookUp("symbol", "symbol;nazwa", "SELECT symbol, nazwa FROM wyrozniki ORDER BY symbol")
                               .Flags({ffEqu, ffIN}),
                           "P.przychod = 1 AND "),
                   ofCategory(0), ofCategory(1), ofCategory(2), ofCategory(3), ofCategory(4),
                   Filter("N.nazwa", "Nazwa receptury").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike)});
    RememberFilters();
}

TSqlText TShellRecepturyNg::GetDefaultSQL()
{
    const TSqlText columns =
        TSqlText(
            "N.*, N.ilosc_produktu_ng AS Ilosc_Produktu, "
            "N.wartosc_kalkulacyjna / N.ilosc_produktu_ng AS cena_Klakulacyjna, "
            "N.sr_wartosc_kalkulacyjna / N.ilosc_produktu_ng AS sr_cena_Kalkulacyjna, N.sr_wartosc_kalkulacyjna "
            "* (1 + N.narzut_kosztow / 100) / N.ilosc_produktu_ng AS sr_cena_kalk_plus_narzut, "
            "N.wartosc_kalkulacyjna * (1 + N.narzut_kosztow / 100) / N.ilosc_produktu_ng AS cena_kalk_plus_narzut, "
            "N.wartosc_kalkulacyjna * (1 + N.narzut_kosztow / 100) "
            "/ N.ilosc_produktu_ng * (1 + N.stawkaVat) AS cena_kalk_plus_narzutBrt, "
            "N.wartosc_kalkulacyjna * (1 + N.narzut_kosztow / 100) AS wart_kalk_plus_narzut, "
            "N.wartosc_kalkulacyjna - N.wartosc_kalkulacyjna_poprz AS Roznica_wartosc_kalkulacyjna, "
            "IFNULL(100 * (N.wartosc_kalkulacyjna - N.wartosc_kalkulacyjna_poprz) "
            "/ NULLIF(N.wartosc_kalkulacyjna_poprz, 0), 100) AS Procent_wartosc_kalkulacyjna, "
            "(SELECT GROUP_CONCAT(DISTINCT P.towrsymb ORDER BY P.lp SEPARATOR ', ') FROM rcpo P "
            "WHERE P.idnNG = N.GUID AND P.przychod = 1 AND P.priorytet = -1) AS symbol_prod_gl, "
            "(SELECT W.Nazwa FROM rcpo P JOIN wydzialy_produkcyjne W ON W.Idn = P.wydzial "
            "WHERE P.idnNG = N.GUID AND P.przychod = 1 LIMIT 1) AS wydzial, "
            "(SELECT COUNT(*) FROM dokumenty D WHERE D.Klucz = N.GUID AND D.Tabela = 'rcng') AS IleDoc, "
            "OO.Nazwisko AS GrupaDostep") +
        RareColumnsSQL() + " FROM rcng N JOIN osoby OO ON OO.GUID = N.ugrpGUID WHERE N.Top_oper_def_type = '' AND " +
        InUsersGroups("N");
    if (Context.toString().isEmpty())
        return "SELECT " + columns + " ORDER BY N.nazwa";
    return TSqlText("SELECT IF(EXISTS (SELECT 1 FROM rcpo P WHERE P.idnNG = N.GUID "
                    "AND P.IdnTowr = ? AND P.przychod = 1), 'PRZYCHÓD', 'ROZCHÓD') AS Kierunek, ",
                    Context) +
           columns + TSqlText(" AND N.GUID IN (SELECT idnNG FROM rcpo WHERE IdnTowr = ?) ORDER BY N.nazwa", Context);
}

/// With all that is made of them, and the half-products of all these: those may cost something else now.
void TShellRecepturyNg::RecordsChanged(int place, const QVariantList &keys)
{
    QVariantList changed = keys;
    if (place == PlaceId && !keys.isEmpty())
        for (const auto rows = SqlWork->OpenQuery(
                 {"WITH RECURSIVE made (GUID) AS (SELECT GUID FROM rcng WHERE GUID IN (?) "
                  "UNION SELECT P.idnNG FROM made M JOIN rcpo P ON P.idnng_merge = M.GUID), "
                  "used (GUID) AS (SELECT GUID FROM made "
                  "UNION SELECT P.idnng_merge FROM used U JOIN rcpo P ON P.idnNG = U.GUID AND P.idnng_merge <> '') "
                  "SELECT GUID FROM used WHERE GUID NOT IN (?)",
                  keys, keys});
             !rows->Eof(); rows->Next())
            changed += rows->FieldByName("GUID")->Value();
    TRegisterShell::RecordsChanged(place, changed);
}

TSqlText TShellRecepturyNg::PrepareBaseSQL()
{
    const TSqlText sql = TRegisterShell::PrepareBaseSQL();
    switch (GetOpenParam()) {
    case 1:
        return AddSQLWhere(sql, "N.nieaktywna = 0");
    case 2:
        return AddSQLWhere(sql, "N.nieaktywna = 1");
    default:
        return sql;
    }
}

// What goes in and what comes out

TShellERecepturyPo::TShellERecepturyPo(TDBAppShellModify &recipe)
{
    SetupShell(kmList, "r", "GUID");
    Permissions |= spDelete;
    DefaultSQL =
        "SELECT r.*, T.Nazwa AS NazwaTowaru, rn.nazwa AS NazwaRecepturyMerge, T.przelicznik_l, T.przelicznik_m, "
        "T.jednostka_pom AS Jednostka_Pom, ROUND(r.cena_kalulacyjna * r.Ilosc, 2) AS WyliczonaWart "
        "FROM rcpo r LEFT JOIN TowrNg T ON T.GUID = r.IdnTowr "
        "LEFT JOIN rcng rn ON rn.GUID = r.idnng_merge AND r.idnng_merge <> '' ORDER BY r.przychod DESC, r.lp, r.idn";
    DefineColumns();
    MasterLinkField = "idnNG";
    LinkToMasterInSQL = true;
    SetMasterShell(&recipe);
}

void TShellERecepturyPo::DefineColumns()
{
    const auto worth = [](TColumnDef column) { return column.ReadOnly().Needs(WorthRights); };
    QStringList types, typeValues;
    for (const TChoice &type : ResourceTypes())
        types += type.Text, typeValues += type.Value.toString();
    FieldDefs() = {
        Col("lp", "Lp", 4).NotCopied(), // with that of another input it would stand in for it
        Col("przychod", "Kierunek", 5).OneOf({"-", "+"}).ImmediatePost().OnChange([this](TField *) {
            FollowDirection();
        }),
        Col("towrsymb", "Symbol", 14)
            .OnSetText([this](TField *, const QString &text) { FindGoods(text.trimmed()); })
            .Button([this](TField *) { TPlaces::Place(GoodsPlace())->ChoiceForField((*this)["IdnTowr"]); }),
        Col("NazwaTowaru", "Nazwa", 42).ReadOnly(),
        Quantity("Ilosc", "Ilość", 9)
            .Format("###,##0." + QString(OPNGInfo.IloscRecepturyPrecision(), u'#'))
            .Rule("Ilosc >= 0", "Ilość nie może być ujemna.")
            .OnChange([this](TField *) {
                FollowQuantity(false);
                ShowWorth();
            }),
        ChosenFrom(Col("jednostka", "Jednostka", 8).OnValidate([this](TField *unit) { CheckUnit(unit->Value()); }),
                   Lookups::Units),
        worth(Price("cena_kalulacyjna", "Cena kalk.", 9).OnChange([this](TField *) { ShowWorth(); })),
        worth(Money("WyliczonaWart", "Wartość wylicz.", 10)),
        Col("NazwaRecepturyMerge", "Podreceptura", 20).ReadOnly(),
        Col("typ_zasobu", "Typ zasobu", 14).OneOf(types, typeValues),
        Col("IloscIsConst", "Stała ilość", 7).OneOf({"", "TAK"}),
        Quantity("iloscJednPom", "Ilość w j.pom.", 9).Hidden().NotCopied().OnChange([this](TField *) {
            FollowQuantity(true);
        }),
        Unseen("IdnTowr").OnChange([this](TField *) { FollowGoods(); }),
        Unseen("idnng_merge").OnChange([this](TField *) { FollowComponent(); }),
        Unseen("priorytet")};
    for (const char *const beside :
         {"jednostka_prod", "jednostka_prod_przelicznik", "jednostka_prod_calcInteger", "NieKompensowac", "pomin",
          "przepisac_cene_kalk", "TPZ", "Magazyn", "wydzial", "opislong"})
        *FieldDefs().Add() = Unseen(beside);
    for (int column = 0; column < 5; ++column)
        if (const QString name = DSlownPierw->GetCatColName(cctGoods, column); !name.isEmpty())
            *FieldDefs().Add() =
                ChosenFrom(Col(QString("katcol%1").arg(column), name, 14).Hidden(),
                           TLookupSql("SELECT klucz, MAX(valuex) AS valuex" + CategoryValuesOf(cctGoods, column) +
                                          " GROUP BY klucz ORDER BY 2",
                                      "klucz", "valuex"));
}

static void SetValues(TDBAppShellModify &shell, const QHash<QString, QVariant> &row)
{
    for (auto value = row.begin(); value != row.end(); ++value)
        if (TField *const field = shell.GetDataSet()->FindField(value.key()))
            field->SetValue(value.value());
}

void TShellERecepturyPo::AppendCopy(const QHash<QString, QVariant> &item)
{
    FFollowing = true;
    const auto after = qScopeGuard([this] { FFollowing = false; });
    Append();
    SetValues(*this, item);
    Post();
}

bool TShellERecepturyPo::HasProduct() const
{
    const TDataSet &rows = *GetDataSet();
    return std::ranges::any_of(std::views::iota(0, rows.RecordCount()),
                               [&](int row) { return rows.ValueAt(row, rows["przychod"]).toInt() != 0; });
}

TResourceType TShellERecepturyPo::ResourceType() const
{
    return HasRecords() ? TResourceType(FieldByName("typ_zasobu")->AsInteger()) : rtGoods;
}

int TShellERecepturyPo::GoodsPlace() const
{
    return ResourceType() == rtLabour || ResourceType() == rtEnergy ? siProdRobociznaMedia : siTowary;
}

/// Outputs and inputs are counted separately.
int TShellERecepturyPo::NextNumber(bool output) const
{
    const TDataSet &rows = *GetDataSet();
    return ::NextNumber(rows, "lp",
                        [&](int row) { return (rows.ValueAt(row, rows["przychod"]).toInt() != 0) == output; });
}

void TShellERecepturyPo::BeforeInsertHook()
{
    TDBAppShellModify::BeforeInsertHook();
    FAddedMeanwhile.RowBegins();
}

/// The next row is most often of the same kind.
void TShellERecepturyPo::NewRecordHook()
{
    const int type = GetDataSet()->RecordCount() > 0
                         ? GetDataSet()->ValueAt(GetDataSet()->RecordCount() - 1, (*GetDataSet())["typ_zasobu"]).toInt()
                         : int(rtGoods);
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues(
        "GUID;przychod;priorytet;lp;Ilosc;jednostka_prod_przelicznik;NieKompensowac;typ_zasobu",
        QVariantList{NewGUIDString(), 0, 1, NextNumber(false), 0, 1, int(KeepsProductsApart()), type});
}

void TShellERecepturyPo::BeforePasteHook(QVariantMap &copied)
{
    if (copied.value("idntowr").toString().isEmpty())
        throw EError("Skopiowane wiersze nie mają towaru, więc nie mogą być składowymi receptury.");
}

void TShellERecepturyPo::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    if (FieldByName("jednostka_prod_przelicznik")->AsDecimal().IsZero())
        FieldByName("jednostka_prod_przelicznik")->SetValue(1);
    if (IsOutput())
        FieldByName("idnng_merge")->SetValue("");
    else
        FieldByName("kreuj_instancje")->SetValue(0);
}

/// No order would have what has no goods, and no cost.
bool TShellERecepturyPo::CanApply()
{
    QVariant empty;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        if (status != usDeleted && FieldByName("IdnTowr")->AsString().isEmpty())
            empty = KeyValue();
    });
    if (LocateKey(empty))
        throw EError(QString("Pozycja %1 receptury nie ma towaru. Wybierz go albo usuń tę pozycję.")
                         .arg(FieldByName("lp")->AsInteger()),
                     *FieldByName("towrsymb"));
    return TDBAppShellModify::CanApply();
}

/// With the number of another input one would stand in for it.
void TShellERecepturyPo::ApplyRecord()
{
    if (const QString added = FAddedMeanwhile.GiveWay(); !added.isEmpty())
        throw EError(added);
    TDBAppShellModify::ApplyRecord();
}

/// By what it is reckoned from: a phase or a description costs nothing.
bool TShellERecepturyPo::ChangesCost() const
{
    static const QStringList reckoned{"IdnTowr", "przychod",    "priorytet",
                                      "Ilosc",   "idnng_merge", "przepisac_cene_kalk"};
    const auto isChanged = [this](const QString &name) {
        return CompareValues(FieldByName(name)->Value(), FieldByName(name)->OldValue()) != 0;
    };
    bool changes = false;
    GetDataSet()->ForEachChange(
        [&](TUpdateStatus status) { changes |= status != usModified || std::ranges::any_of(reckoned, isChanged); });
    return changes;
}

void TShellERecepturyPo::FollowDirection()
{
    if (FFollowing)
        return;
    FieldByName("priorytet")->SetValue(IsOutput() ? -1 : 1);
    FieldByName("lp")->SetValue(0); // not counted itself
    FieldByName("lp")->SetValue(NextNumber(IsOutput()));
}

void TShellERecepturyPo::FindGoods(const QString &text)
{
    const QString goods = GoodsPlace() == siTowary ? TypedGoods(text) : GoodsOfCode(text);
    if (!goods.isEmpty())
        FieldByName("IdnTowr")->SetValue(goods);
    else if (!TPlaces::Place(GoodsPlace())->FindForField((*this)["IdnTowr"], text))
        throw EAbort();
}

/// What is issued, and what it costs, is counted in the unit of the goods card: 50 cm would become 50 m.
void TShellERecepturyPo::CheckUnit(const QVariant &unit) const
{
    const QVariant own =
        SqlWork->GetValue({"SELECT jednostka FROM TowrNg WHERE GUID = ?", FieldByName("IdnTowr")->AsString()});
    if (!FFollowing && own.isValid() && own.toInt() != unit.toInt())
        throw EDatabaseError(
            "Ilość tego towaru podaje się w jednostce z jego karty: " + LookupText(Lookups::Units, own) + ".");
}

/// A new input begins with what the goods card knows, and with the recipe that makes it.
void TShellERecepturyPo::FollowGoods()
{
    const QString goods = FieldByName("IdnTowr")->AsString();
    if (goods.isEmpty() || FFollowing)
        return;
    const auto card =
        SqlWork->OpenQuery({"SELECT symbol, Nazwa, jednostka, przelicznik_l, przelicznik_m, "
                            "jednostka_pom, _Cost_Of_Goods(GUID, cenazkpnet) AS cenazkpnet, sr_cena_zakupu, katcol0, "
                            "katcol1, katcol2, katcol3, katcol4, usluga FROM TowrNg WHERE GUID = ?",
                            goods});
    if (card->IsEmpty())
        return;
    static const std::pair<const char *, const char *> taken[] = {{"towrsymb", "symbol"},
                                                                  {"NazwaTowaru", "Nazwa"},
                                                                  {"jednostka", "jednostka"},
                                                                  {"przelicznik_l", "przelicznik_l"},
                                                                  {"przelicznik_m", "przelicznik_m"},
                                                                  {"Jednostka_Pom", "jednostka_pom"},
                                                                  {"cena_kalulacyjna", "cenazkpnet"},
                                                                  {"sr_cena_kalulacyjna", "sr_cena_zakupu"},
                                                                  {"katcol0", "katcol0"},
                                                                  {"katcol1", "katcol1"},
                                                                  {"katcol2", "katcol2"},
                                                                  {"katcol3", "katcol3"},
                                                                  {"katcol4", "katcol4"}};
    const TField &price = *FieldByName("cena_kalulacyjna");
    const bool keepsPrice = price.IsTyped(); // it is that of the goods which he had meant
    for (const auto &[item, column] : taken)
        if (TField *const field = FieldByName(item); field != &price || !keepsPrice)
            field->SetValue(card->FieldByName(column)->Value());
    const int type = card->FieldByName("usluga")->AsInteger();
    if (type == rtLabour || type == rtEnergy)
        FieldByName("typ_zasobu")->SetValue(type);
    else if (GoodsPlace() != siTowary)
        FieldByName("typ_zasobu")->SetValue(int(rtGoods));
    // What was said of the former goods holds for them alone.
    GetDataSet()->SetFieldValues("jednostka_prod;jednostka_prod_przelicznik;jednostka_prod_calcInteger",
                                 QVariantList{card->FieldByName("jednostka")->Value(), 1, 0});
    FollowQuantity(false);
    QString component = "";
    if (!IsOutput() && Interactive && TakesOnlyRecipe()) {
        if (HasProduct())
            ChooseRecipeForGoods(goods, component, rcAskOfManyOrNone, FieldByName("NazwaTowaru")->AsString());
        else // they may be the product, whose "+" is typed later
            component = RecipesOfGoods(goods)->KeyValueAsString();
    }
    FieldByName("idnng_merge")->SetValue(component == GetMasterShell()->KeyValueAsString() ? QString("") : component);
    if (!IsOutput() && Interactive && WarnsOfOldPrices())
        WarnOfOldPrice();
}

void TShellERecepturyPo::WarnOfOldPrice() const
{
    if (!SqlWork->GetIntegerValue(
            TSqlText("SELECT EXISTS (SELECT 1 FROM oppo WHERE (rodzaj = ? OR ", int(dkBilansMagazynu)) +
            IsKindThat(&TDocKindRec::Buys) +
            TSqlText(") AND idntowr = ? AND datawplywu > CURRENT_DATE - INTERVAL 6 MONTH)",
                     FieldByName("IdnTowr")->Value())))
        ShowRemark("Ostatni zakup miał miejsce ponad 6 miesięcy temu - proszę sprawdzić ceny zakupu!", mkWarning);
}

/// The symbol stays that of the goods, whatever makes them.
void TShellERecepturyPo::FollowComponent()
{
    if (FFollowing)
        return;
    const QString component = FieldByName("idnng_merge")->AsString();
    FieldByName("NazwaRecepturyMerge")
        ->SetValue(component.isEmpty() ? QString("")
                                       : SqlWork->GetStringValue({"SELECT nazwa FROM rcng WHERE GUID = ?", component}));
}

void TShellERecepturyPo::ShowWorth()
{
    FieldByName("WyliczonaWart")
        ->SetValue(QVariant::fromValue(
            (FieldByName("cena_kalulacyjna")->AsDecimal() * FieldByName("Ilosc")->AsDecimal()).Rounded(2)));
}

void TShellERecepturyPo::FollowQuantity(bool inAuxiliaryUnit)
{
    const TDecimal l = FieldByName("przelicznik_l")->AsDecimal(), m = FieldByName("przelicznik_m")->AsDecimal();
    if (FFollowing || m.IsZero() || l.IsZero())
        return;
    FFollowing = true;
    const auto after = qScopeGuard([this] { FFollowing = false; });
    const TField &typed = *FieldByName(inAuxiliaryUnit ? "iloscJednPom" : "Ilosc");
    const TDecimal other =
        inAuxiliaryUnit ? (typed.AsDecimal() * m).DividedBy(l, 6) : (typed.AsDecimal() * l).DividedBy(m, 6);
    FieldByName(inAuxiliaryUnit ? "Ilosc" : "iloscJednPom")->SetValue(QVariant::fromValue(other));
}

void TShellERecepturyPo::ChooseComponentRecipe()
{
    EditIfNeeded();
    QString recipe = FieldByName("idnng_merge")->AsString();
    const QString goods = FieldByName("IdnTowr")->AsString(), own = GetMasterShell()->KeyValueAsString();
    if (!goods.isEmpty()) {
        if (ChooseRecipeForGoods(goods, recipe, rcAskOfMany, FieldByName("NazwaTowaru")->AsString()) && recipe != own)
            FieldByName("idnng_merge")->SetValue(recipe);
        return;
    }
    TClientDataSetBrowseShell recipes, products;
    recipes.SetupShell(kmList, {}, "GUID");
    recipes.FieldDefs() = {Col("Nazwa", "Receptura", 50)};
    recipes.DefaultSQL =
        TSqlText("SELECT N.GUID, N.nazwa AS Nazwa FROM rcng N WHERE N.GUID <> ? AND N.Top_oper_def_type = '' "
                 "AND N.nieaktywna = 0 AND ",
                 own) +
        InUsersGroups("N") + " ORDER BY N.nazwa";
    recipes.Reopen();
    if (!EDBChoiceExecute("Wybierz recepturę składową", recipes) || !recipes.HasRecords())
        return;
    products.SetupShell(kmList, {}, "IdnTowr");
    products.FieldDefs() = {Col("Produkt", "Produkt", 20), Quantity("Ilosc", "Ilość")};
    products.DefaultSQL = {
        "SELECT towrsymb AS Produkt, Ilosc, IdnTowr FROM rcpo WHERE idnNG = ? AND przychod <> 0 ORDER BY priorytet, lp",
        recipes.KeyValue()};
    products.Reopen();
    if (!products.HasRecords())
        return DBScreenApp->ShowMessage("Brak w tej recepturze produktów przychodowych.");
    if (products.GetDataSet()->RecordCount() > 1 &&
        !EDBChoiceExecute("Wybierz produkt do składowej receptury", products))
        return;
    const bool asks = std::exchange(Interactive, false); // which recipe makes it was just said
    const auto after = qScopeGuard([this, asks] { Interactive = asks; });
    FieldByName("IdnTowr")->SetValue(products.KeyValue());
    FieldByName("idnng_merge")->SetValue(recipes.KeyValue());
}

void TShellERecepturyPo::Renumber()
{
    PostIfEditing();
    GetDataSet()->Notify(ShowHiddenRows); // those must not keep numbers that others get
    for (const int direction : {1, 0}) {
        QMap<int, int> numbers;
        ReadEachRow(*GetDataSet(), [&] {
            if (FieldByName("przychod")->AsInteger() == direction)
                numbers.insert(FieldByName("lp")->AsInteger(), 0);
        });
        int next = 0;
        for (int &number : numbers)
            number = ++next;
        ForEachRow(*GetDataSet(), [&] {
            const int former = FieldByName("lp")->AsInteger(), number = numbers.value(former);
            if (FieldByName("przychod")->AsInteger() != direction || number == former)
                return;
            EditIfNeeded();
            FieldByName("lp")->SetValue(number);
        });
    }
}

// The steps of production

TShellErcpofazy::TShellErcpofazy(TDBAppShellModify &recipe)
{
    SetupShell(kmList, "f", "GUID");
    Permissions |= spDelete;
    DefaultSQL = "SELECT f.* FROM rcpofazy f ORDER BY f.nrfazy";
    FieldDefs() = {Col("nrfazy", "Nr fazy", 7).NotCopied(),
                   Col("nazwa", "Nazwa", 30).Required(),
                   ChosenFrom(Col("zmagazynu", "Z magazynu", 20), Lookups::Warehouses),
                   ChosenFrom(Col("domagazynu", "Do magazynu", 20), Lookups::Warehouses),
                   ChosenFrom(Col("wydzial", "Wydział", 16), Lookups::ProductionDepartments),
                   Col("opis", "Opis fazy/etapu", 40)};
    MasterLinkField = "idnng";
    LinkToMasterInSQL = true;
    SetMasterShell(&recipe);
}

void TShellErcpofazy::NewRecordHook()
{
    const int number = NextNumber(*GetDataSet(), "nrfazy");
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("GUID;nrfazy", QVariantList{NewGUIDString(), number});
}

// One recipe

TShellERecepturyNg::TShellERecepturyNg()
{
    SetupShell(kmRecord, "n", "GUID");
    PlaceId = siReceptury;
    RightName = RecipesRight;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL = "SELECT n.* FROM rcng n WHERE " + InUsersGroups("n");
    FieldDefs() = {Quantity("ilosc_produktu_ng", "Ilość produktu").ReadOnly(),
                   Money("wartosc_kalkulacyjna", "Wartość kalkulacyjna").ReadOnly(),
                   Money("sr_wartosc_kalkulacyjna", "Wartość śr. kalkulacyjna").ReadOnly(),
                   Money("wartosc_kalkulacyjna_poprz", "Wartość poprzedniej kalkulacji").ReadOnly(),
                   Percent("narzut_kosztow", "Narzut kosztów"),
                   Percent("narzutDoCenyMin", "Narzut do ceny min (%)"),
                   OtherColumns()};
    FieldDefs().Protect({"wartosc_kalkulacyjna", "sr_wartosc_kalkulacyjna", "wartosc_kalkulacyjna_poprz"}, WorthRights);
}

void TShellERecepturyNg::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const QString group = BelongsToUsersGroup() ? User->GetGroupGUID() : QString();
    GetDataSet()->SetFieldValues(
        "Data_Receptury;widoczna_w_zam;ugrpGUID;Priorytet;czas_technologiczny;narzut_kosztow;narzutDoCenyMin",
        QVariantList{QDate::currentDate(), 1, group.isEmpty() ? "ALL" : group, 0, 0, 0, 0});
}

/// An empty name becomes that of the main product.
void TShellERecepturyNg::NameAfterProduct()
{
    if (!FieldByName("nazwa")->AsString().trimmed().isEmpty())
        return;
    const TDataSet &items = *Items.GetDataSet();
    for (int row = 0; row < items.RecordCount(); ++row)
        if (items.ValueAt(row, items["przychod"]).toInt() == 1 &&
            items.ValueAt(row, items["priorytet"]).toInt() == -1) {
            EditIfNeeded();
            QStringList words{items.ValueAt(row, items["towrsymb"]).toString(),
                              items.ValueAt(row, items["NazwaTowaru"]).toString()};
            words.removeAll("");
            FieldByName("nazwa")->SetValue(words.join(" - "));
            return Post();
        }
}

bool TShellERecepturyNg::MayKeepZeroQuantities()
{
    const TDataSet &items = *Items.GetDataSet();
    for (int row = 0; row < items.RecordCount(); ++row)
        if (ToDecimal(items.ValueAt(row, items["Ilosc"])).value_or(0).IsZero()) {
            if (!Interactive || !DBScreenApp->AskYesNo("W recepturze znajdują się pozycje z zerową ilością.\n"
                                                       "Czy chcesz poprawić pozycje?"))
                return true;
            Items.LocateKey(items.ValueAt(row, items["GUID"]));
            throw EAbort(*items["Ilosc"]);
        }
    return true;
}

/// Every row begins as an input.
bool TShellERecepturyNg::MayMakeNothing() const
{
    if (Items.HasProduct() || !Items.HasRecords() || !Interactive ||
        DBScreenApp->AskYesNo("Z tej receptury nic nie powstaje: żadna pozycja nie ma kierunku \"+\".\n"
                              "Czy mimo to ją zapisać?",
                              false))
        return true;
    throw EAbort(*Items["przychod"]);
}

/// What belonged to a phase that was deleted belongs to none, unless somebody gives it another one.
bool TShellERecepturyNg::MayLosePhases()
{
    const TDataSet &items = *Items.GetDataSet(), &phases = *Phases.GetDataSet();
    QStringList left;
    QVariant first;
    for (int row = 0; row < items.RecordCount(); ++row)
        if (const QString phase = items.ValueAt(row, items["idnfazy"]).toString();
            !phase.isEmpty() && !phases.Lookup("GUID", phase, "GUID").isValid()) {
            left += items.ValueAt(row, items["towrsymb"]).toString();
            if (!first.isValid())
                first = items.ValueAt(row, items["GUID"]);
        }
    if (left.isEmpty() || !Interactive ||
        DBScreenApp->AskYesNo(
            QString("Usunięto fazę, do której należą składowe: %1.\nCzy zapisać je bez fazy?").arg(left.join(", ")),
            false))
        return true;
    Items.LocateKey(first);
    throw EAbort(*items["idnfazy"]);
}

bool TShellERecepturyNg::CanApply()
{
    if (!TDBAppShellModify::CanApply() || !MayKeepZeroQuantities() || !MayMakeNothing() || !MayLosePhases())
        return false;
    NameAfterProduct();
    // Also those of a half-product, or of the recipe that this one is a copy of.
    const QString state = FieldByName("status_calc")->AsString();
    const bool hasChanged = Items.ChangesCost() || (GetChangeCount() > 0 && state == "Zmieniona po kalkulacji");
    // Until then the products of a new one would cost what their cards say.
    const bool isNew = state.isEmpty() && GetDataSet()->UpdateStatus() == usInserted;
    FReckons = Interactive && hasChanged ? isNew || ReckonsChanged(!state.isEmpty()) : ReckonsOnSaving();
    return true;
}

void TShellERecepturyNg::ApplyRecord()
{
    const bool changed = Items.ChangesCost();
    SqlWork->ExecSQL("CALL pr_receptury_Lock()");
    TDBAppShellModify::ApplyRecord();
    for (const QVariant &gone : ChangedKeys().Deleted)
        SqlWork->ExecSQL({"CALL pr_receptury_Deleted(?)", gone});
    if (!HasRecords())
        return;
    SqlWork->ExecSQL({"CALL pr_receptury_Saved(?, ?)", KeyValue(), changed});
    if (FReckons)
        SqlWork->GetStringValue(
            {"CALL pr_receptury_kalkulacja('KALKULACJA.dla.1.RcNg', ?, '', '', '', '')", KeyValue()});
}

/// The server has written what a run gives, the VAT rate and perhaps the cost.
void TShellERecepturyNg::ApplyEnded(bool ok)
{
    TDBAppShellModify::ApplyEnded(ok);
    RefreshLookups(); // plans name their recipes
    if (ok && HasRecords())
        RefreshRecord();
}

void TShellERecepturyNg::Clone(const std::function<bool()> &leave)
{
    PostIfEditing();
    const auto values = [](const TDBAppShellModify &shell, int row, const QStringList &without) {
        QHash<QString, QVariant> copied;
        for (const TField *const field : shell.GetDataSet()->Fields())
            if (!without.contains(field->FieldName(), Qt::CaseInsensitive))
                copied[field->FieldName()] = shell.GetDataSet()->ValueAt(row, field);
        return copied;
    };
    const auto all = [&](const TDBAppShellModify &shell, const QStringList &without) {
        QList<QHash<QString, QVariant>> rows;
        for (int row = 0; row < shell.GetDataSet()->RecordCount(); ++row)
            rows += values(shell, row, without);
        return rows;
    };
    const QHash<QString, QVariant> head = values(*this, 0, {"idn", "GUID", "localtime", "weryfikacja"});
    const auto items = all(Items, {"idn", "GUID", "idnNG", "localtime"}), phases = all(Phases, {"idnng", "alocaltime"});
    const int itemNow = Items.GetDataSet()->RecNo(), phaseNow = Phases.GetDataSet()->RecNo();
    if (!leave())
        return;
    OpenForKeyWithDetails({}, omNew);
    SetValues(*this, head);
    FieldByName("nazwa")->SetValue(FieldByName("nazwa")->AsString() + " kopia");
    QHash<QString, QString> copies;
    for (QHash<QString, QVariant> phase : phases) {
        const QString former = phase.take("GUID").toString();
        Phases.Append();
        SetValues(Phases, phase);
        copies[former] = Phases.KeyValueAsString();
        Phases.Post();
    }
    for (QHash<QString, QVariant> item : items) {
        item["idnfazy"] = copies.value(item.value("idnfazy").toString());
        Items.AppendCopy(item);
    }
    Items.GetDataSet()->SetRecNo(itemNow);
    Phases.GetDataSet()->SetRecNo(phaseNow);
}
