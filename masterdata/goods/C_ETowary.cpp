#include "C_ETowary.h"

#include <QVariantList>

#include "C_Towary.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "masterdata/prices/D_VatRates.h"
#include "masterdata/trees/C_TreeDict.h"

static const TSetting<bool> NewGoodsAreOnWeb("", "status_www_na_1", true);
static const TSetting<bool> ChecksTwinGoods("OPNGINFOPATH", "KontrolaPowtorzeniaSymboluTowarowego", true);
static const TSetting<bool> RefusesTwinGoodsBriefly("", "towr_blokada_powtorzenia_symbolu", false);

static const QString IngredientTags =
    "SP.1=TOWR_PROD_NIE_AKCEPTOWALNY&SP.2=TOWR_ALERGENY&"
    "Tag.B.1=<font style=\"color:red;text-transform:uppercase;\"><b>&Tag.E.1=</b></font>&"
    "Tag.B.2=<font style=\"text-transform:uppercase;\"><b>&Tag.E.2=</b></font>&";

bool UnlessDenied(const char *right)
{
    return !User->HasPlace(right) || User->GetLevel(right) > 0;
}

bool CardShowsPrices()
{
    return HasPurchasePriceRight() && UnlessDenied("Kartoteka_obrotow_zakupy_widoczne");
}

bool CardShowsPurchasePrices()
{
    return CardShowsPrices() && User->GetLevel("GlobWidocznoscCenZakupu") > 0;
}

/// A scanner sends "#" before the code.
static TColumnDef BarcodeColumn(const char *name)
{
    return Col(name).OnChange([](TField *code) {
        if (code->AsString().startsWith(u'#'))
            code->SetValue(code->AsString().mid(1));
    });
}

/// Goods that are on their way out are not to be ordered again. Who has only slipped gets the minimum back.
void TShellETowary::FollowStatus(const TField &status)
{
    TField &minimum = *FieldByName("min_stan_alert");
    const bool isOnWayOut = SqlWork->GetIntegerValue(
                                {"SELECT param1 FROM status_zapisu WHERE rodzaj = 0 AND idn = ?", status.Value()}) == 1;
    if (minimum.AsDecimal().IsZero() == isOnWayOut)
        return;
    const TDecimal former = std::exchange(FDroppedMinimum, isOnWayOut ? minimum.AsDecimal() : TDecimal());
    minimum.SetValue(QVariant::fromValue(isOnWayOut ? TDecimal() : former));
}

/// A card names its class twice: by the path and by the key.
static void FollowClass(TField *path)
{
    path->DataSet()
        ->FieldByName("GrupaGUID")
        ->SetValue(SqlWork->GetStringValue(
            {"SELECT GUID FROM TreeDict WHERE Id = ? AND Symbol = ?", int(TShlTreeDict::Goods), path->Value()}));
}

static void CountByPiecesIfNotReturned(TField *notReturned)
{
    if (notReturned->AsInteger() == 1)
        notReturned->DataSet()->FieldByName("is_multi_instancje")->SetValue(1);
}

TShellETowary::TShellETowary()
{
    SetupShell(kmRecord, "T", "GUID");
    CheckByRules(GetDataSet(), "T_");
    const auto price = [](const char *name, bool seen, const QStringList &rights) {
        TColumnDef column = Col(name).Needs(rights);
        column.Item.ExtOptions.NeverVisible = !seen;
        return column.Rule(QString(name) + " >= 0", "Cena nie może być ujemna.");
    };
    FieldDefs() = {price("cenaewid", CardShowsPrices(), PurchasePriceRights),
                   price("cenazkpnet", CardShowsPurchasePrices(), CostRights),
                   price("sr_cena_zakupu", CardShowsPurchasePrices(), CostRights),
                   Col("cena_minimalna").Rule("cena_minimalna >= 0", "Cena nie może być ujemna."),
                   BarcodeColumn("Kod_kreskowy"),
                   BarcodeColumn("kod_kreskowy1"),
                   BarcodeColumn("Kod_kreskowy2"),
                   Col("promocja_status").OnChange([this](TField *status) { FollowStatus(*status); }),
                   Col("treenode").OnChange(FollowClass),
                   Col("towar_bezzwr").OnChange(CountByPiecesIfNotReturned),
                   OtherColumns()};
}

TSqlText TShellETowary::GetDefaultSQL()
{
    return "SELECT T.*, A.ParamA_Slownik_GUID, A.ParamB_Slownik_GUID FROM TowrNg T "
           "LEFT JOIN erp_asort_types A ON T.AsortymentGUID = A.GUID";
}

void TShellETowary::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    FDroppedMinimum = 0;
}

void TShellETowary::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const std::pair<const char *, QVariant> values[] = {
        {"data_zalozenia", QDate::currentDate()},
        {"vat", DefaultIdnVat},
        {"promocja_status", 1},
        {"usluga", 0}, // goods
        {"jednostka", 1},
        {"opakowanie", 1},
        {"opakowanie_zbiorcze", 1},
        {"opakowanie_d", 1},
        {"opakowanie_zbiorcze_d", 1},
        {"ilewopakowaniu", 1},
        {"ilewopakowaniu_zbiorczym_d", 1},
        {"przelicznik_l", 1},
        {"przelicznik_m", 1},
        {"idnuser", User->GetLogin()},
        {"ugrpGUID", User->GetGroupGUID().isEmpty() ? "ALL" : User->GetGroupGUID()},
        {"status_www", int(NewGoodsAreOnWeb())},
    };
    for (const auto &[field, value] : values)
        FieldByName(QString::fromLatin1(field))->SetValue(value);
}

bool TShellETowary::IsOwnRecord()
{
    return IsUsersOwn(FieldByName("idnuser")->AsString());
}

bool TShellETowary::HasTurnover() const
{
    return SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM oppo WHERE idntowr = ?) "
                                     "OR EXISTS (SELECT 1 FROM zmpo WHERE idntowr = ?)",
                                     KeyValue(), KeyValue()});
}

QString TShellETowary::TaggedIngredients(const QString &ingredients)
{
    return SqlWork->GetStringValue({"SELECT _Ingredients_Tagged(?, ?)", ingredients, IngredientTags});
}

void TShellETowary::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    for (TField *const price : GetDataSet()->FieldList("cenaewid;cenazkpnet"))
        if (price->IsNull())
            price->SetValue(0);
}

void TShellETowary::ApplyRecord()
{
    const QString ingredients = HasRecords() ? FieldByName("sklad")->AsString() : QString();
    const auto changed = [this](const char *field) {
        return HasRecords() && FieldByName(field)->AsString() != FieldByName(field)->OldValue().toString();
    };
    const bool renamed = changed("symbol"), remade = changed("sklad");
    TDBAppShellModify::ApplyRecord();
    if (renamed) // its recipes call it so too
        SqlWork->GetStringValue({"CALL pr_receptury_tools('towr_update', '', ?, '', '', '', '', '')", KeyValue()});
    if (!remade)
        return;
    SqlWork->ExecSQL({"SET @SkladOrig = ?, @Param = ?", ingredients, IngredientTags});
    SqlWork->ExecSQL({"CALL C_Kelt_TowrNg_Skladniki('Alergeny->TowrNg', ?, '', '', @Param, @SkladOrig)", KeyValue()});
}

/// Nor may a piece have it. A successor takes over the code of goods that are on sale no more.
bool TShellETowary::AgreesToSharedCode() const
{
    QHash<QString, QString> codes{{QString(), QString()}};
    for (const char *const name : {"Kod_kreskowy", "kod_kreskowy1", "Kod_kreskowy2"})
        if (const TField &code = *FieldByName(name); code.Value() != code.OldValue())
            codes[code.AsString()] = name;
    const QVariantList twin = SqlWork->GetRowValues(
        {"SELECT C.code, T.symbol, T.Nazwa FROM (SELECT code, idntowr FROM v_goods_codes UNION ALL "
         "SELECT kod_kreskowy, idntowr FROM towrng_instancje WHERE kod_kreskowy <> '') C "
         "JOIN TowrNg T ON T.GUID = C.idntowr WHERE C.code IN (?) AND T.GUID <> ? AND T.promocja_status <> 2 LIMIT 1",
         QStringList(codes.keys()), KeyValue()});
    return twin.isEmpty() ||
           DBScreenApp->AskYesNo(QString("Kod kreskowy „%1” ma już towar %2 (%3).\n"
                                         "Skaner i kasa nie rozpoznają, o który z nich chodzi.\n"
                                         "Czy mimo to zapisać?")
                                     .arg(twin[0].toString(), twin[1].toString(), twin[2].toString()),
                                 false) ||
           RefuseFor(codes.value(twin[0].toString()));
}

bool TShellETowary::CanApply()
{
    if (!TDBAppShellModify::CanApply() || (HasRecords() && !AgreesToSharedCode()))
        return false;
    if (!HasRecords() || !ChecksTwinGoods())
        return true;
    if (FieldByName("jednostka")->AsInteger() <= 0) {
        DBScreenApp->ShowMessage("Brakuje nadanej podstawowej jednostki miary.");
        return RefuseFor("jednostka");
    }
    const QString symbol = FieldByName("symbol")->AsString();
    const QVariantList twin = SqlWork->GetRowValues(
        TSqlText("SELECT symbol, Nazwa FROM TowrNg WHERE GUID <> ? AND symbol = ? AND deleted = 0 "
                 "AND promocja_status <> 2 LIMIT 1",
                 KeyValue(), symbol));
    if (twin.isEmpty())
        return true;
    const bool brief = RefusesTwinGoodsBriefly();
    DBScreenApp->ShowMessage(
        brief ? QString("Istnieje towar o podanym symbolu \"%1\"\nBrak pozwolenia na zapis!").arg(symbol)
              : QString("Istnieje towar o podanym symbolu: \"%1\"\nDane karty...\n"
                        "Symbol: %2 Nazwa: %3")
                    .arg(symbol, twin[0].toString(), twin[1].toString()));
    return RefuseFor("Symbol");
}
