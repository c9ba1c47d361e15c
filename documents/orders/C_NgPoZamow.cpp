#include "C_NgPoZamow.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "C_PW_RW.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/values/C_RowChanges.h"
#include "documents/vat/C_ShellVatTable.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFieldValidator.h"
#include "framework/props/IUser.h"
#include "masterdata/currencies/C_ExchangeRates.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/prices/D_VatRates.h"
#include "masterdata/recipes/C_Receptury.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

// Positions

void InitOrderPositionFromHeader(TDataSet &position, const TDataSet &header)
{
    if (!header.IsEmpty()) {
        for (const char *const field : {"idnmagazyn", "magazynwys", "rodzaj", "Tymczasowa"})
            PutValue(position, field, header[field]->Value());
        if (!header["terminrealizacji"]->IsNull())
            PutValue(position, "terminrealizacji", header["terminrealizacji"]->Value());
        PutValue(position, "permanentne", header["zamwpermn"]->Value());
        PutValue(position, "wersja", header["wersja"]->Value());
    }
    PutValue(position, "MagTyp", int(StockDirectionOfKind(DocKinds(position["rodzaj"]->AsInteger()))));
    for (const char *const field : {"zrealizowano", "zlecono", "Ilosc_Zmiana", "Ilosc_ZmianaWydano"})
        PutValue(position, field, 0);
    PutValue(position, "Ilosc_Pierwotna", position["ilosc"]->Value());
}

TShlZmPo::TShlZmPo(TINgPoCOM &header) : TShlPo(header)
{
    SetupShell(kmList, "P", "GUID");
    MasterLinkField = "idnNG";
    DefaultSQL =
        "SELECT P.*, ROUND(P.cenanet * P.kurs, 4) AS CCenaNetPL, "
        "CAST(IF(P.ilewopakowaniu > 0, CEILING(P.ilosc / P.ilewopakowaniu), 1) AS DECIMAL(18,6)) AS IleOpakowan, "
        "T.cena_minimalna, T.pkwiu, T.wyroznik, T.kod_kreskowy, "
        "CONCAT(T.lokalizacja1, ' ', T.lokalizacja2, ' ', T.lokalizacja3, ' ', T.lokalizacja4) AS lokalizacja "
        "FROM zmpo P LEFT JOIN TowrNg T ON T.GUID = P.idntowr ORDER BY P.Lp, P.idn";
}

/// Not the operations of a sub-order's technology, nor what earlier versions of the order said.
TSqlText TShlZmPo::GetMasterCondition()
{
    return TShlPo::GetMasterCondition() + " AND P.TobGUID = ''" +
           TSqlText(" AND P.wersja = ?", Header["wersja"]->AsInteger());
}

void TShlZmPo::CreateExtraFields()
{
    FUnits = Lookups::Units;
    AddCalcField("JednostkaStr", ftString, "J.m.");
    AddCalcField("Osoba", ftString, "Dla kogo");
    LeaveToServer("zrealizowano;localtime");
    FieldByName("terminrealizacji")->OnSetText = SetPlannedDay;
    TShlPo::CreateExtraFields();
}

void TShlZmPo::CalcFieldsHook()
{
    TShlPo::CalcFieldsHook();
    FieldByName("JednostkaStr")->SetValue(LookupText(FUnits, FieldByName("jednostka")->Value()));
    if (const QString person = FieldByName("osobaGUID")->AsString(); !person.isEmpty()) {
        const TLookupSql holder(
            {"SELECT GUID, CONCAT_WS(' ', Nazwisko, Imiona) AS Osoba FROM osoby WHERE GUID = ?", person}, "GUID",
            "Osoba");
        FieldByName("Osoba")->SetValue(LookupText(holder, person));
    }
}

void TShlZmPo::NewRecord()
{
    TShlPo::NewRecord();
    for (TField *const value :
         GetDataSet()->FieldList("wartnet;wartnetWal;wartvat;wartbrt;wartbrtWal;cenabrt;iloscdo;status"))
        value->SetValue(0);
    InitOrderPositionFromHeader(*GetDataSet(), *Header.GetDataSet());
    Set("reserve", Header["rezerwacja"]->Value());
}

void TShlZmPo::BeforePostHook()
{
    TShlPo::BeforePostHook();
    Set("kurs", Header["kurs"]->Value());
    Set("Tymczasowa", Header["Tymczasowa"]->Value());
    Set("kontrguid", Header["KontrGUID"]->Value());
    Set("idn_kontrah", Header["kontridn"]->Value());
    // What people change before the order is first saved is no change of it.
    if (GetDataSet()->State() == dsInsert || GetDataSet()->UpdateStatus() == usInserted)
        Set("Ilosc_Pierwotna", FieldByName("ilosc")->Value());
}

static QString BelowRealised(const QString &symbol, const TDecimal &realised)
{
    return realised == 0 ? QString("Ilość pozycji \"%1\" nie może być ujemna.").arg(symbol)
                         : QString("Z pozycji \"%1\" zrealizowano już %2. Jej ilość nie może być mniejsza.")
                               .arg(symbol, FormatNumber(QuantityFormat, realised));
}

bool TShlZmPo::CanPost()
{
    const TDecimal quantity = FieldByName("ilosc")->AsDecimal(), realised = FieldByName("zrealizowano")->AsDecimal();
    if (quantity < realised && FieldByName("ilosc")->OldValue() != FieldByName("ilosc")->Value()) {
        DBScreenApp->ShowWarning(BelowRealised(FieldByName("towrsymb")->AsString(), realised));
        throw EAbort(*FieldByName("ilosc"));
    }
    return TShlPo::CanPost();
}

/// Documents name it: without it, what they have moved would belong to no order.
void TShlZmPo::BeforeDeleteHook()
{
    Header.Pozycje().CheckNotRealised();
}

// The order

TINgPoCOMZamowienia::TINgPoCOMZamowienia()
{
    SetupShell(kmRecord, "N", "GUID");
    PlaceId = LogId = siZamowienia;
    WriteChangeLog = true;
    CheckByRules(GetNgDataSet(), "ZM_n_");
    CheckByRules(GetPoDataSet(), "ZM_p_", GetNgDataSet());
    // Named first, the terms are written under the names that documents have for them.
    DefaultSQL = "SELECT N.klasacenowa AS kontrklasacenowa, N.rabat AS kontrrabat, N.idn_kontrah AS kontridn, N.* "
                 "FROM zmng N";
}

void TINgPoCOMZamowienia::NewRecord()
{
    TINgPoCOM::NewRecord();
    const TDocKindRec &kind = Kind();
    const QDate day = NewDoc.Date.isValid() ? NewDoc.Date : QDate::currentDate();
    const TStockFlow flow = KindStockFlow(kind.Kind);
    const int warehouse = flow.Issue ? NewDoc.SourceWarehouse : NewDoc.TargetWarehouse;
    const bool reserves = StockDirectionOfKind(kind) == mtIssue && OPNGInfo.Rezerwacja();
    const std::pair<const char *, QVariant> values[]{
        {"idnuser", User->GetLogin()},
        {"grupaoper", int(kind.Group)},
        {"datawystaw", day},
        {"datawplywu", day},
        {"terminrealizacji", day.addDays(OPNGInfo.ZamDniRealizacji()).startOfDay()},
        {"idnmagazyn", warehouse},
        {"magazynwys", flow == TStockFlow{true, true} ? NewDoc.TargetWarehouse : warehouse},
        {"rodzaj2", int(dkFaktura)},
        {"kontrklasacenowa", 1},
        {"rezerwacja", int(reserves)}};
    for (const auto &[field, value] : values)
        Set(field, value);
    for (TField *const field : GetDataSet()->FieldList("ilepoz;ilepozzreal;deleted;netto;vat;brutto;nettowal;status;"
                                                       "status_obieg;wersja;zamwpermn;Idn_tab_kurs;transza_zamow"))
        field->SetValue(0);
    TDecimal rate = NewDoc.Rate == 0 ? 1 : NewDoc.Rate;
    if (NewDoc.Currency != 0 && rate == 1) {
        rate = GetExchangeRateBefore(NewDoc.Currency, 0, day);
        Set("tabela_kursow", GetRateTableNumberBefore(NewDoc.Currency, 0, day));
        Set("datawaluty", GetRateDateBefore(NewDoc.Currency, 0, day));
    }
    Set("waluta", NewDoc.Currency);
    Set("kurs", rate);
}

bool TINgPoCOMZamowienia::AfterActivate()
{
    if (OpenMode() == omNew && !NewDoc.KontrGUID.isEmpty())
        Set("KontrGUID", NewDoc.KontrGUID);
    return Kontrah.ContractorAccepted;
}

void TINgPoCOMZamowienia::CreateExtraFields()
{
    FCurrencies = Lookups::Currencies;
    FWarehouses = Lookups::Warehouses;
    for (const char *const name : {"WalutaSymbol", "LabelInfo1", "LabelInfo2"})
        AddCalcField(name, ftString);
    LeaveToServer("ilepoz;ilepozzreal;zrealizowane;localtime");
    for (TField *const day : GetDataSet()->FieldList("terminrealizacji;terminrealizacji_plan"))
        day->OnSetText = SetPlannedDay;
    TINgPoCOM::CreateExtraFields();
}

void TINgPoCOMZamowienia::CalcFieldsHook()
{
    const TDataSet &row = *GetDataSet();
    const int source = row["idnmagazyn"]->AsInteger(), target = row["magazynwys"]->AsInteger();
    row["WalutaSymbol"]->SetValue(LookupText(FCurrencies, row["waluta"]->AsInteger()));
    row["LabelInfo1"]->SetValue(DocumentInfoText(row));
    row["LabelInfo2"]->SetValue(WarehouseFlowText(Kind(), {source, LookupText(FWarehouses, source)},
                                                  {target, LookupText(FWarehouses, target)}));
}

QString TINgPoCOMZamowienia::GetPoFieldList() const
{
    return QString("Osoba;towrsymb;ilosc;IleOpakowan;cenanet;rabat;CCenaNetzRab;Ccenabrt;wartnetwal;Cwartnet;CWartvat;"
                   "CWartbrt;TerminRealizacji;zrealizowano") +
           QString(StockDirectionOfKind(Kind()) == mtIssue ? ";reserve" : "");
}

// Totals

TVatTable TINgPoCOMZamowienia::VatTable() const
{
    return VatTableOf(SumPositions(*GetPoDataSet()), VatFromGross(*GetNgDataSet()), VatRateOfIdnVat);
}

void TINgPoCOMZamowienia::RecalcHeaderTotals()
{
    if (ReadOnly())
        return;
    Positions.CompleteAllPositions();
    const TVatRow total = VatTotals(VatTable());
    Set("netto", total.Home.Net);
    Set("vat", total.Home.Vat);
    Set("brutto", total.Home.Gross);
    Set("nettowal", total.InCurrency.Net);
    Set("waga", Positions.HasRecords() ? GetPoDataSet()->Aggregate("Sum(waga)") : QVariant(0));
}

// The save

bool TINgPoCOMZamowienia::CheckHeader()
{
    const TDocKindRec &kind = Kind();
    const int warehouse = FieldByName("idnmagazyn")->AsInteger();
    QString refusal, field; // to a missing contractor the editor leads by itself
    if (NeedsContractor(kind) && FieldByName("KontrGUID")->AsString().isEmpty()) {
        refusal = "Kontrahent nie został wybrany";
    } else if (warehouse == 0) {
        refusal = "Magazyny nie zostały zdeklarowane!";
        field = "idnmagazyn";
    } else if (kind.Kind == dkZamowienieWewnetrzne && warehouse == FieldByName("magazynwys")->AsInteger()) {
        refusal = "Towar można zamówić tylko z innego magazynu.";
        field = "magazynwys";
    }
    DBScreenApp->ShowError(refusal);
    return refusal.isEmpty() ? AcceptsDueDate() : RefuseFor(field);
}

/// Nothing is ready before it was ordered, unless it is entered afterwards.
bool TINgPoCOMZamowienia::AcceptsDueDate()
{
    const TField &due = *FieldByName("terminrealizacji"), &issued = *FieldByName("datawystaw");
    const bool isTyped = IsNew() || due.Value() != due.OldValue() || issued.Value() != issued.OldValue();
    return !Interactive || !isTyped || due.IsNull() || due.AsDate() >= issued.AsDate() ||
           DBScreenApp->AskYesNo(QString("Termin realizacji (%1) jest wcześniejszy niż data wystawienia (%2).\n"
                                         "Czy mimo to zapisać?")
                                     .arg(due.AsDate().toString("dd.MM.yyyy"), issued.AsDate().toString("dd.MM.yyyy")),
                                 false) ||
           RefuseFor(due.FieldName());
}

bool TINgPoCOMZamowienia::IsNumberTaken(const QString &number) const
{
    return SqlWork->GetIntegerValue(
               {"SELECT _Number_Is_Taken(?, 'nrzamw', ?, ?, 0)", GetHeaderGUID(), number, Kind().Kind}) != 0;
}

/// Only a number that somebody has typed can be one that is taken.
bool TINgPoCOMZamowienia::CheckNumber()
{
    const TField &number = *FieldByName("nrzamw");
    if (number.AsString().isEmpty() || (!IsNew() && number.OldValue() == number.Value()) ||
        !IsNumberTaken(number.AsString()))
        return true;
    DBScreenApp->ShowError(QString("Zamówienie o numerze \"%1\" już istnieje").arg(number.AsString()));
    return RefuseFor(number.FieldName());
}

bool TINgPoCOMZamowienia::CanApply()
{
    if (!TINgPoCOM::CanApply() || !CheckHeader() || !CheckNumber())
        return false;
    OfferMaterials();
    if (!FollowProducts())
        return false;
    Positions.CompleteAllPositions();
    Positions.DeletePositions(
        [this] { return Positions["ilosc"]->AsDecimal() == 0 && Positions["zrealizowano"]->AsDecimal() == 0; });
    RecalcHeaderTotals();
    Positions.RenumberLp();
    PostIfEditing();
    // What is realised after this look at the server fails the save.
    return CheckDeletedPositions() && CheckReducedPositions() && AcceptsWorkInVain() && AcceptsLateWork();
}

/// Documents may have realised one while the order was open here.
bool TINgPoCOMZamowienia::CheckDeletedPositions()
{
    QVariantList deleted;
    GetPoDataSet()->ForEachChange([&](TUpdateStatus status) {
        if (status == usDeleted)
            deleted += Positions["GUID"]->OldValue();
    });
    const QString symbols =
        deleted.isEmpty() ? QString()
                          : SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT towrsymb SEPARATOR ', ') FROM oppo "
                                                     "WHERE GUIDzm IN (?) AND ilosc <> 0",
                                                     deleted});
    if (symbols.isEmpty())
        return true;
    DBScreenApp->ShowError("Usunięte pozycje zrealizowano w tym czasie na innym stanowisku: " + symbols +
                           ".\nZamknij zamówienie bez zapisywania i otwórz je ponownie.");
    return false;
}

/// Refuses quantities below what has been realised meanwhile. more was taken than had been realised.
bool TINgPoCOMZamowienia::CheckReducedPositions()
{
    QHash<QString, TDecimal> reduced;
    GetPoDataSet()->ForEachChange([&](TUpdateStatus status) {
        const TDecimal quantity = Positions["ilosc"]->AsDecimal();
        if (status == usModified && quantity < Positions["ilosc"]->OldValue().value<TDecimal>())
            reduced[Positions["GUID"]->AsString()] = quantity;
    });
    if (reduced.isEmpty())
        return true;
    const QStringList keys = reduced.keys();
    for (const auto now = SqlWork->OpenQuery({"SELECT GUID, towrsymb, zrealizowano FROM zmpo WHERE GUID IN (?)",
                                              QVariantList(keys.begin(), keys.end())});
         !now->Eof(); now->Next())
        if (const TDecimal realised = (*now)["zrealizowano"]->AsDecimal();
            reduced[(*now)["GUID"]->AsString()] < realised) {
            DBScreenApp->ShowError(BelowRealised((*now)["towrsymb"]->AsString(), realised));
            Positions.LocateKey((*now)["GUID"]->Value());
            throw EAbort(*Positions["ilosc"]);
        }
    return true;
}

/// A position that makes more or less, and its place in the order.
struct TINgPoCOMZamowienia::TChangedPosition
{
    QString Key;
    TChangedProduct Product;
    QDate Day;
    int Lp;
};

/// Whoever types products alone gets what the recipes take for them. Materials that he has typed are his.
void TINgPoCOMZamowienia::OfferMaterials()
{
    PostIfEditing();
    if (!Interactive || Kind().Kind != dkZlecenieProdukcyjne)
        return;
    struct TTyped
    {
        QString Position, Symbol;
        std::pair<QString, QString> Product; // with its recipe
    };
    QList<TTyped> products;
    QMap<std::pair<QString, QString>, TDecimal> more; // whoever divides a position makes none
    bool hasTyped = false;
    GetPoDataSet()->ForEachChange([&](TUpdateStatus status) {
        const auto value = [&](const char *name) {
            return status == usDeleted ? Positions[name]->OldValue() : Positions[name]->Value();
        };
        const TTyped position{value("GUID").toString(),
                              value("towrsymb").toString(),
                              {value("idntowr").toString(), value("RecepturaGUID").toString()}};
        const bool isTyped = status == usInserted && !MadeFor.contains(position.Position) &&
                             !value("ilosc").value<TDecimal>().IsZero(); // else it is struck out
        if (value("MagTyp").toInt() != mtReceipt) {
            hasTyped |= isTyped;
            return;
        }
        if (status != usDeleted)
            more[position.Product] += value("ilosc").value<TDecimal>();
        if (status != usInserted)
            more[position.Product] -= Positions["ilosc"]->OldValue().value<TDecimal>();
        if (isTyped)
            products += position;
    });
    products.removeIf([&](const TTyped &product) {
        return more[product.Product] <= 0 || !RecipesOfGoods(product.Product.first)->HasRecords();
    });
    QStringList symbols;
    for (const TTyped &product : std::as_const(products))
        symbols += product.Symbol;
    if (products.isEmpty() || hasTyped ||
        !DBScreenApp->AskYesNo("Na zleceniu nie ma materiałów na: " + symbols.join(", ") +
                               ".\nCzy dopisać materiały i robociznę według receptur?"))
        return;
    for (auto &[position, symbol, product] : products)
        if (product.second.isEmpty() && !ChooseRecipeForGoods(product.first, product.second, rcAskOfMany, symbol))
            throw EAbort(); // nothing is saved without what he has just wanted
    for (const TTyped &product : std::as_const(products))
        MakeByRecipe(product.Position, product.Product.second);
}

bool TINgPoCOMZamowienia::HasMaterialsOf(const TChangedProduct &product)
{
    const TProductionNeeds needs = NeedsOf({product}, &TChangedProduct::Now);
    bool has = false;
    Positions.ReadEachPosition([&] {
        has |= Positions["MagTyp"]->AsInteger() == mtIssue &&
               needs.contains({Positions["idntowr"]->AsString(), int(mtIssue)});
    });
    return has;
}

/// Whoever makes more, or less, needs other quantities of all that it is made of. False when he has seen that they are
/// wrong.
bool TINgPoCOMZamowienia::FollowProducts()
{
    const auto madeFor = MadeFor;
    PostIfEditing();
    GetPoDataSet()->Notify(ShowHiddenRows);
    QMap<std::pair<QString, QString>, TChangedProduct>
        changes; // a position may have been divided, or joined to another
    QMap<std::pair<QString, QString>, QString> symbols;
    QStringList names, replaced; // positions that make another product now
    QList<TChangedPosition> positions;
    const auto follow = [&](TUpdateStatus status) {
        const auto value = [&](const char *name) {
            return status == usDeleted ? Positions[name]->OldValue() : Positions[name]->Value();
        };
        const QString key = value("GUID").toString(), recipe = value("RecepturaGUID").toString();
        const bool isNew = status == usInserted && !MadeFor.contains(key);
        const TDecimal saved = isNew ? TDecimal() : Positions["ilosc"]->OldValue().value<TDecimal>();
        const QString made = value("idntowr").toString(), former = Positions["idntowr"]->OldValue().toString(),
                      formerRecipe = Positions["RecepturaGUID"]->OldValue().toString();
        const auto changePosition = [&](const TChangedProduct &position) {
            TChangedProduct &product = changes[{position.Goods, position.Recipe}];
            product = {position.Goods, position.Recipe, product.Before + position.Before, product.Now + position.Now};
            if (position.Now != position.Before)
                positions += {key, position, value("terminrealizacji").toDate(), value("lp").toInt()};
        };
        const bool isOther = made != former || (!recipe.isEmpty() && recipe != formerRecipe);
        if (status == usModified && value("MagTyp").toInt() == mtReceipt && isOther && !formerRecipe.isEmpty() &&
            MadeFor.value(key, saved) > 0) {
            changePosition({former, formerRecipe, MadeFor.value(key, saved), 0});
            symbols[{former, formerRecipe}] = Positions["towrnazwa"]->OldValue().toString();
            names += QString("%1: %2, było 0")
                         .arg(Positions["towrnazwa"]->AsString(),
                              FormatNumber(QuantityFormat, Positions["ilosc"]->AsDecimal()));
            MadeFor[key] = 0;
            replaced += key;
        }
        if (value("MagTyp").toInt() != mtReceipt || recipe.isEmpty() || replaced.contains(key))
            return;
        const TDecimal now = status == usDeleted ? TDecimal() : value("ilosc").value<TDecimal>();
        changePosition({made, recipe, MadeFor.value(key, saved), now});
        MadeFor[key] = now;
        if (!isNew) // those of a new one were offered, or typed
            symbols[{made, recipe}] = value("towrsymb").toString();
    };
    if (Kind().Kind == dkZlecenieProdukcyjne)
        GetPoDataSet()->ForEachChange(follow);
    QList<TChangedProduct> products;
    for (const auto &[key, symbol] : symbols.asKeyValueRange())
        if (TChangedProduct &product = changes[key]; product.Before != product.Now) {
            TDecimal all; // also in positions that stay as they are
            Positions.ReadEachPosition([&] {
                if (Positions["MagTyp"]->AsInteger() == mtReceipt &&
                    key == std::pair(Positions["idntowr"]->AsString(), Positions["RecepturaGUID"]->AsString()))
                    all += Positions["ilosc"]->AsDecimal();
            });
            names += QString("%1: %2, było %3")
                         .arg(symbol, FormatNumber(QuantityFormat, all),
                              FormatNumber(QuantityFormat, all - product.Now + product.Before));
            if (product.Now > product.Before && !HasMaterialsOf(product)) {
                product.Before = 0; // they were left out, for all of them
                for (TChangedPosition &position : positions)
                    if (position.Product.Goods == product.Goods && position.Product.Recipe == product.Recipe)
                        position.Product.Before = 0;
            }
            products += product;
        }
    if (products.isEmpty())
        return true;
    CountRunsOnce(products, {});
    TProductionNeeds more = NeedsOfChange(products);
    for (const TChangedProduct &product : std::as_const(products))
        more[{product.Goods, mtReceipt}] -= product.Now - product.Before; // as was typed
    more.removeIf([](const auto &need) { return need.value().IsZero(); });
    if (more.isEmpty() && replaced.isEmpty())
        return true;
    const TModalResult answer =
        DBScreenApp->MessageBoxKind("Zmieniono ilość produktów na zleceniu:\n" + names.join(u'\n') +
                                        "\n\nCzy według receptur zmienić też ilość materiałów i robocizny?",
                                    {}, mkYesNoCancel);
    if (answer == mrCancel)
        MadeFor = madeFor;
    if (answer != mrYes)
        return answer == mrNo;
    positions.removeIf([&](const TChangedPosition &position) {
        return !symbols.contains({position.Product.Goods, position.Product.Recipe});
    });
    FPlanned.clear();
    for (const auto plans = SqlWork->OpenQuery({"SELECT Z.GUID, SUM(P.zlecono) AS ilosc FROM zmpo Z "
                                                "JOIN planprodpo P ON P.GuidZleceniaPo = Z.GUID WHERE Z.idnNG = ? "
                                                "GROUP BY Z.GUID",
                                                GetHeaderGUID()});
         !plans->Eof(); plans->Next())
        FPlanned[(*plans)["GUID"]->AsString()] = (*plans)["ilosc"]->AsDecimal();
    TProductionNeeds following = ChangeMaterials(products, positions);
    for (const QString &position : std::as_const(replaced)) {
        const auto now = [&](const char *name) { return GetPoDataSet()->Lookup("GUID", position, name); };
        MakeByRecipe(position, now("RecepturaGUID").toString());
        const TChangedProduct product{now("idntowr").toString(), now("RecepturaGUID").toString(), 0,
                                      now("ilosc").value<TDecimal>()};
        for (const auto &[line, need] : NeedsOf({product}, &TChangedProduct::Now).asKeyValueRange())
            if (following.contains(line))
                following[line] += need;
    }
    BringTo(following, positions);
    return true;
}

/// A position, the recipe that it names, and that of the product for which it is there.
struct TINgPoCOMZamowienia::TOrderRow
{
    QString Key, Recipe, Product;
    TProductionLine Line;
    int Lp;
    QDate Day;
    TDecimal Quantity, Free, Realised; // free: not realised
    bool IsThere;                      // else it was just deleted
    bool IsTyped = false;              // else it follows the products
    bool IsProduct = false;            // else a material, or made for others of the order
    bool IsWork = false;               // which is set up for each position that it was ordered with
    TDecimal Planned;                  // plans count on these
    bool IsForPlans() const { return Planned > 0 && Quantity <= Planned; }
};

/// Materials name their recipe. Half-products, which several products may take, stand with their own materials behind
/// those of the product: before that they are wanted for themselves.
QList<TINgPoCOMZamowienia::TOrderRow> TINgPoCOMZamowienia::RowsByProduct(const QList<TChangedPosition> &changed)
{
    QList<TOrderRow> rows;
    const auto add = [&](bool isThere) {
        const int direction = Positions["MagTyp"]->AsInteger();
        const TDecimal quantity = isThere ? Positions["ilosc"]->AsDecimal() : TDecimal();
        TOrderRow row{Positions["GUID"]->AsString(),
                      Positions[direction == mtReceipt ? "RecepturaGUID" : "RcNgGuid"]->AsString(),
                      {},
                      {Positions["idntowr"]->AsString(), direction},
                      Positions["lp"]->AsInteger(),
                      Positions["terminrealizacji"]->AsDate(),
                      quantity,
                      quantity - Positions["zrealizowano"]->AsDecimal(),
                      Positions["zrealizowano"]->AsDecimal(),
                      isThere};
        row.IsWork = direction == mtIssue && Positions["usluga"]->AsInteger() > 0;
        row.Planned = FPlanned.value(row.Key);
        const auto typed = std::ranges::find(changed, row.Key, &TChangedPosition::Key);
        row.IsTyped = typed != changed.end();
        if (row.IsTyped) { // it may make another product now, which has nothing yet
            row.Recipe = typed->Product.Recipe;
            row.Line.first = typed->Product.Goods;
            row.Quantity = MadeFor[row.Key];
        }
        rows += row;
    };
    Positions.ReadEachPosition([&] { add(true); });
    GetPoDataSet()->ForEachChange([&](TUpdateStatus status) {
        const QString key = Positions["GUID"]->AsString();
        if (status == usDeleted)
            add(false);
        else if (const auto row = std::ranges::find(rows, key, &TOrderRow::Key);
                 row != rows.end() && row->Line.second == mtIssue)
            row->IsTyped = row->Quantity != (status == usInserted || MadeFor.contains(key)
                                                 ? MadeFor.value(key)
                                                 : Positions["ilosc"]->OldValue().value<TDecimal>());
    });
    std::ranges::stable_sort(rows, {}, &TOrderRow::Lp); // people may see them sorted otherwise
    QSet<QString> taken;
    QHash<QString, QList<int>> products;                    // the places of those made by a recipe
    QHash<std::pair<QString, QString>, int> left, supplied; // rows of a material for a recipe
    for (TOrderRow &row : rows)
        if (const auto &[goods, direction] = row.Line; direction == mtIssue) {
            taken += goods;
            ++left[{row.Recipe, goods}];
        } else if (!taken.contains(goods)) {
            row.IsProduct = true;
            products[row.Recipe] += row.Lp;
        }
    QString product;
    QSet<QString> made; // for this product
    for (TOrderRow &row : rows) {
        const QList<int> places = products.value(row.Recipe);
        bool isDirect = row.IsProduct; // else made or taken for another recipe
        if (row.Line.second == mtReceipt && !isDirect)
            made += row.Recipe;
        else if (!isDirect) {
            // Each of those products has the material once. What else there is of it belongs to half-products that have
            // no row, behind the materials of what takes them.
            const std::pair material(row.Recipe, row.Line.first);
            const qsizetype wanting = places.size() - supplied[material], rest = left[material]--;
            const QList<int> current = products.value(product, {0});
            int &has = supplied[{product + row.Recipe, row.Line.first}];
            isDirect = wanting > 0 && (has >= current.size() || (!made.contains(row.Recipe) &&
                                                                 (rest <= wanting || places.last() <= current.last())));
            ++(isDirect ? supplied[material] : has);
        }
        if (isDirect && product != row.Recipe) {
            product = row.Recipe;
            made.clear();
        }
        row.Product = row.Recipe.isEmpty() ? QString() : product;
    }
    return rows;
}

/// As far as the quantities of its positions were rounded.
static TDecimal Rounding(qsizetype positions)
{
    return TDecimal::FromUnits(positions, OPNGInfo.IloscPrecision());
}

/// What the order takes and makes after the change, of whatever follows its products: there was as much as all of them
/// take together, or as was issued already. Anything else somebody has typed.
TProductionNeeds TINgPoCOMZamowienia::FollowingNeeds(const QList<TChangedPosition> &changed)
{
    const QList<TOrderRow> rows = RowsByProduct(changed);
    TProductionNeeds there, realised, following;
    QHash<QString, TDecimal> taken;
    std::map<std::pair<QString, QString>, TChangedProduct> products;
    for (const TOrderRow &row : rows) {
        const auto &[goods, direction] = row.Line;
        there[row.Line] += row.Quantity;
        realised[row.Line] += row.Realised;
        if (direction == mtIssue)
            taken[goods] += row.Quantity;
        else if (!row.Recipe.isEmpty()) {
            TChangedProduct &product = products[{goods, row.Recipe}];
            product = {goods, row.Recipe, product.Before + row.Quantity, product.Now + row.Quantity};
        }
    }
    TMadeByOrder made;
    Positions.ReadEachPosition([&] {
        const QString key = Positions["GUID"]->AsString();
        made.Add(*GetPoDataSet(), std::ranges::find(changed, key, &TChangedPosition::Key) != changed.end());
    });
    for (const auto &[goods, half] : std::as_const(made.HalfProducts).asKeyValueRange()) // it took them once
        taken[goods] += std::clamp(half.Spare, TDecimal(), std::max(half.Made - taken[goods], TDecimal()));
    for (auto &[key, product] : products) { // half-products that it takes itself follow from the others
        TDecimal &own = taken[product.Goods];
        const TDecimal part = std::clamp(own, TDecimal(), std::max(product.Before, TDecimal()));
        own -= part;
        product.Before -= part;
        product.Now -= part;
    }
    for (const auto &[key, product, day, lp] : changed)
        products[{product.Goods, product.Recipe}].Now += product.Now - product.Before;
    const auto allBut = [&](const QString &goods) {
        QList<TChangedProduct> all;
        for (const auto &[key, product] : products)
            if (product.Goods != goods)
                all += product;
        return all;
    };
    // A typed quantity of half-products is all that is made of them, besides what others make for plans, unless other
    // positions follow what takes them: then it is all that is made for that product.
    for (auto &[key, half] : products) {
        const TProductionLine line(half.Goods, mtReceipt);
        const bool isAll = std::ranges::all_of(rows, [&](const TOrderRow &row) {
            return row.Line != line || row.IsTyped || !row.IsThere || row.IsForPlans();
        });
        TDecimal typed, besides;
        for (const TOrderRow &row : rows)
            if (row.Line == line && !row.IsTyped)
                besides += row.Quantity;
            else if (const auto position = std::ranges::find(changed, row.Key, &TChangedPosition::Key);
                     row.Line == line && position != changed.end()) {
                typed += position->Product.Now;
                for (const auto &[taker, product] : products)
                    if (!isAll && !row.IsProduct && product.Recipe == row.Product)
                        half.Now -= NeedsOfChange({product}).value(line);
            }
        if (isAll && typed > 0)
            half.Now = typed + besides - NeedsOf(allBut(half.Goods), &TChangedProduct::Now).value(line);
    }
    const auto needsOf = [&](TDecimal TChangedProduct::*quantity) {
        QList<TChangedProduct> all = allBut({});
        TProductionNeeds needs = NeedsOf(all, quantity);
        // Half-products that are made stay, with what they took, and may be made of one another.
        for (qsizetype level = 0; level < all.size(); ++level)
            for (const TChangedProduct &half : std::as_const(all))
                if (const TProductionLine line(half.Goods, mtReceipt); realised.value(line) > needs.value(line))
                    for (const auto &[more, quantity] :
                         NeedsOfChange({{half.Goods, half.Recipe, needs.value(line), realised.value(line)}})
                             .asKeyValueRange())
                        needs[more] += quantity;
        return needs;
    };
    TProductionNeeds now = needsOf(&TChangedProduct::Now), before = needsOf(&TChangedProduct::Before);
    const auto positionsOf = [&](const TProductionLine &line) {
        return std::ranges::count_if(rows, [&](const TOrderRow &row) { return row.IsThere && row.Line == line; });
    };
    const auto isFor = [&](const TProductionNeeds &needs, const TProductionLine &line) {
        const TDecimal need = std::max(needs.value(line), realised.value(line));
        return (there.value(line) - need).Abs() <= Rounding(positionsOf(line));
    };
    QList<TProductionLine> changing = there.keys();
    changing.removeIf(
        [&](const TProductionLine &line) { return line.second != mtIssue || now.value(line) == before.value(line); });
    const auto areFor = [&](const TProductionNeeds &needs) {
        return std::ranges::all_of(changing, [&](const TProductionLine &line) { return isFor(needs, line); });
    };
    // Who has refused earlier changes has materials for other quantities, if all of them tell the same ones.
    if (changing.size() > 1 && !areFor(before)) {
        for (auto &[key, product] : products) {
            TProductionNeeds own;
            for (const TOrderRow &row : rows)
                if (row.IsThere && row.Line.second == mtIssue && row.Recipe == product.Recipe)
                    own[row.Line] += row.Quantity;
            const TProductionNeeds needs = NeedsOf({product}, &TChangedProduct::Before);
            const QList<TProductionLine> lines = own.keys();
            const auto most = std::ranges::max_element(lines, {}, [&](const auto &line) { return needs.value(line); });
            if (most == lines.end() || needs.value(*most) <= 0)
                continue;
            const TDecimal served = RoundToDecimals(OPNGInfo.IloscPrecision(),
                                                    (product.Before * own[*most]).DividedBy(needs.value(*most), 6));
            if (product.Now == product.Before)
                product.Now = served; // what was refused for it stays refused
            product.Before = served;
        }
        if (const TProductionNeeds others = needsOf(&TChangedProduct::Before); areFor(others)) {
            before = others;
            now = needsOf(&TChangedProduct::Now);
        }
    }
    for (const auto &[line, quantity] : there.asKeyValueRange()) {
        const auto isOfLine = [&](const TOrderRow &row) { return row.IsThere && row.Line == line; };
        // These may have been typed without their materials.
        if (positionsOf(line) > 0 && (isFor(before, line) || isFor(now, line)))
            following[line] = now.value(line);
        else if (quantity > before.value(line) &&
                 std::ranges::any_of(rows, [&](const TOrderRow &row) { return isOfLine(row) && row.IsWork; }) &&
                 std::ranges::none_of(rows, [&](const TOrderRow &row) { return isOfLine(row) && row.IsTyped; }))
            following[line] = std::max(quantity + now.value(line) - before.value(line), now.value(line));
    }
    return following;
}

/// Whatever the positions of the products could not give, or have too much of, others have or give.
void TINgPoCOMZamowienia::BringTo(TProductionNeeds needs, const QList<TChangedPosition> &changed)
{
    TProductionNeeds there, realised;
    QHash<TProductionLine, int> positions;
    Positions.ReadEachPosition([&] {
        const TProductionLine line(Positions["idntowr"]->AsString(), Positions["MagTyp"]->AsInteger());
        there[line] += Positions["ilosc"]->AsDecimal();
        realised[line] += Positions["zrealizowano"]->AsDecimal();
        ++positions[line];
    });
    for (auto &&[line, need] : needs.asKeyValueRange())
        need = std::max(need, realised.value(line)) - there.value(line);
    needs.removeIf([&](const auto &need) { return need.value().Abs() <= Rounding(positions.value(need.key())); });
    QList<TOrderRow> rows = RowsByProduct(changed);
    rows.removeIf([](const TOrderRow &row) { return row.IsTyped; });
    ShareOut(needs, changed.last(), changed.last().Product.Recipe, rows);
}

/// What the order has for that product beyond what this still takes. Of what is missing somebody has struck out, it can
/// do without nothing. What is typed stays.
TProductionNeeds TINgPoCOMZamowienia::SpareOf(const TChangedProduct &changed, const QString &product,
                                              const QList<TOrderRow> &rows)
{
    TProductionNeeds spare;
    for (const TOrderRow &row : rows)
        if (row.IsThere && row.Product == product)
            spare[row.Line] += row.Quantity;
    const TProductionNeeds stays = NeedsOf({changed}, &TChangedProduct::Now);
    for (auto &&[line, rest] : spare.asKeyValueRange())
        rest = std::max(rest - stays.value(line), TDecimal());
    return spare;
}

/// Each product changes what the order has for it, first those that are made more of, last half-products that somebody
/// has typed besides what takes them. What follows the products is counted for all of them together; of the rest, each
/// keeps what was typed for it, whatever the recipes were when the order was made.
TProductionNeeds TINgPoCOMZamowienia::ChangeMaterials(const QList<TChangedProduct> &products,
                                                      QList<TChangedPosition> changed)
{
    std::ranges::stable_sort(changed, {}, [&](const TChangedPosition &position) {
        const TChangedProduct &product = position.Product;
        const QVariantList taken{product.Goods, int(mtIssue)};
        return std::pair(GetPoDataSet()->Lookup("idntowr;MagTyp", taken, "GUID").isValid(),
                         product.Before - product.Now);
    });
    for (const TChangedPosition &position : std::as_const(changed))
        MadeFor[position.Key] = position.Product.Before;
    const TProductionNeeds following = FollowingNeeds(changed);
    QHash<QString, QList<TProductionLine>> missing;
    for (const TChangedPosition &position : std::as_const(changed)) {
        TChangedProduct change{position.Product.Goods, position.Product.Recipe}; // set up once, if it was divided
        for (const auto &[key, product, day, lp] : std::as_const(changed))
            if (product.Goods == change.Goods && product.Recipe == change.Recipe) {
                change.Before += MadeFor[key];
                change.Now += key == position.Key ? product.Now : MadeFor[key];
            }
        TProductionNeeds needs = NeedsOfChange({change});
        needs.remove({position.Product.Goods, mtReceipt}); // as was typed
        MadeFor[position.Key] = position.Product.Now;
        const QList<TOrderRow> rows = RowsByProduct(changed);
        QString product = position.Product.Recipe;
        if (const auto row = std::ranges::find(rows, position.Key, &TOrderRow::Key); row != rows.end())
            product = row->Product; // of a half-product that somebody has typed: what takes it
        const TProductionNeeds spare = SpareOf(position.Product, product, rows);
        for (auto &&[line, need] : needs.asKeyValueRange())
            if (!following.contains(line) && need < 0)
                need = -std::min(-need, spare.value(line));
            else if (!following.contains(line) && !spare.contains(line)) {
                missing[position.Product.Recipe] += line;
                need = 0;
            }
        ShareOut(needs, position, product, rows);
    }
    // A recipe may take something since then that the order doesn't have.
    for (const TChangedProduct &product : products)
        if (product.Now > product.Before && missing.contains(product.Recipe)) {
            TShellPW_RW needs;
            needs.UsualWarehouse = std::max(FieldByName("idnmagazyn")->AsInteger(), 1);
            if (needs.FromGrowth({product}, missing[product.Recipe]))
                needs.FillDocument(omEdit, *this);
        }
    return following;
}

/// Products were added to the order with their materials behind them, and for a day of their own, which may have been
/// moved since. What one position can't give, because it is issued, the next of the same goods does. Whose quantity
/// somebody has typed is made as often as he wants.
void TINgPoCOMZamowienia::ShareOut(TProductionNeeds &needs, const TChangedPosition &changed, const QString &product,
                                   QList<TOrderRow> rows)
{
    std::ranges::stable_sort(rows, {}, [&](const TOrderRow &row) {
        return std::tuple(row.IsForPlans(), row.IsProduct || changed.Lp >= row.Lp, row.Product != product,
                          row.Day != changed.Day, std::abs(changed.Lp - row.Lp));
    });
    QHash<QString, TDecimal> parts;
    for (const bool fromPlans : {false, true}) // these give pieces up last
        for (TOrderRow &row : rows)
            if (const auto need = needs.find(row.Line); row.IsThere && need != needs.end() && !need->IsZero()) {
                const TDecimal most = fromPlans ? row.Free : std::min(row.Free, row.Quantity - row.Planned);
                const TDecimal part = row.IsTyped ? *need : std::max(*need, -std::max(most, TDecimal()));
                *need -= part;
                if (!row.IsTyped) {
                    parts[row.Key] += part;
                    row.Quantity += part;
                    row.Free += part;
                } else if (row.Line.second == mtReceipt)
                    MadeFor[row.Key] += part;
            }
    Positions.ForEachPosition([&] {
        const QString key = Positions["GUID"]->AsString();
        if (parts.value(key).IsZero())
            return;
        Positions.EditIfNeeded();
        Positions.Set("ilosc", QVariant::fromValue(RoundToDecimals(OPNGInfo.IloscPrecision(),
                                                                   Positions["ilosc"]->AsDecimal() + parts[key])));
        MadeFor[key] = Positions["ilosc"]->AsDecimal();
    });
}

/// A position that only names another product, or recipe, gets its price, and the order all that it takes.
void TINgPoCOMZamowienia::MakeByRecipe(const QString &position, const QString &recipe)
{
    const auto goTo = [this](const QString &key) { GotoRow(*GetPoDataSet(), "GUID", key); };
    goTo(position);
    TShellPW_RW needs;
    needs.UsualWarehouse = std::max(FieldByName("idnmagazyn")->AsInteger(), 1);
    if (!needs.FromGoods(Positions["idntowr"]->Value(), Positions["ilosc"]->AsDecimal(), recipe))
        return;
    needs.FillDocument(omEdit, *this);
    for (const auto &product : std::as_const(needs.Products)) {
        if (!product.IsWanted)
            continue;
        goTo(product.Position);
        QMap<QString, QVariant> values;
        for (const char *const name : {"towrnazwa", "RecepturaGUID", "RcNgGuid", "rcpoGUID", "cenanet"})
            values[name] = Positions[name]->Value();
        GetPoDataSet()->Delete();
        goTo(position);
        Positions.EditIfNeeded();
        for (const auto &[name, value] : values.asKeyValueRange())
            Positions.Set(name, value);
        Positions.Post();
        MadeFor[position] = product.Quantity;
    }
}

/// Production orders may be making what the customer doesn't want any more.
bool TINgPoCOMZamowienia::AcceptsWorkInVain()
{
    QHash<QString, TDecimal> wanted, change;
    GetPoDataSet()->ForEachChange([&](TUpdateStatus status) {
        if (status != usInserted)
            change[Positions["idntowr"]->OldValue().toString()] -= Positions["ilosc"]->OldValue().value<TDecimal>();
        if (status != usDeleted)
            change[Positions["idntowr"]->AsString()] += Positions["ilosc"]->AsDecimal();
    });
    if (!Interactive || std::ranges::none_of(change, [](const TDecimal &more) { return more < 0; }))
        return true;
    Positions.ReadEachPosition([&] { wanted[Positions["idntowr"]->AsString()] += Positions["ilosc"]->AsDecimal(); });
    QStringList inVain;
    for (const auto made = SqlWork->OpenQuery(
             {"SELECT P.idnTowr, P.towrsymb, SUM(V.ilosc) AS ilosc, "
              "GROUP_CONCAT(DISTINCT N.nrzamw SEPARATOR ', ') AS numery "
              "FROM zmpo Z JOIN v_planprodpo_zam V ON V.zmpoGUID = Z.GUID JOIN planprodpo P ON P.GUID = V.planpoGUID "
              "JOIN zmpo M ON M.GUID = V.GuidZleceniaPo JOIN zmng N ON N.GUID = M.idnNG "
              "WHERE Z.idnNG = ? GROUP BY P.idnTowr",
              GetHeaderGUID()});
         !made->Eof(); made->Next()) {
        const QString goods = (*made)["idnTowr"]->AsString();
        if (change.value(goods) < 0 && (*made)["ilosc"]->AsDecimal() > wanted.value(goods))
            inVain +=
                QString("%1: %2 na %3")
                    .arg((*made)["towrsymb"]->AsString(), FormatNumber(QuantityFormat, (*made)["ilosc"]->AsDecimal()),
                         (*made)["numery"]->AsString());
    }
    return inVain.isEmpty() ||
           DBScreenApp->AskYesNo("Produkcja robi już dla tego zamówienia więcej, niż ma w nim zostać:\n" +
                                     inVain.join(u'\n') + "\n\nCzy mimo to zapisać?",
                                 false);
}

/// Positions that the customer wants earlier now than somebody has planned to make them.
bool TINgPoCOMZamowienia::AcceptsLateWork()
{
    QHash<QString, QDate> earlier;
    GetPoDataSet()->ForEachChange([&](TUpdateStatus status) {
        const QDate day = Positions["terminrealizacji"]->AsDate();
        if (status == usModified && day.isValid() && day < Positions["terminrealizacji"]->OldValue().toDate())
            earlier[Positions["GUID"]->AsString()] = day;
    });
    if (!Interactive || earlier.isEmpty())
        return true;
    const QStringList keys = earlier.keys();
    QStringList late;
    for (const auto made = SqlWork->OpenQuery(
             {"SELECT V.zmpoGUID, P.towrsymb, DATE(IFNULL(M.terminrealizacji, P.terminrealizacji)) AS dzien, "
              "IFNULL(N.nrzamw, '') AS numer FROM v_planprodpo_zam V JOIN planprodpo P ON P.GUID = V.planpoGUID "
              "LEFT JOIN zmpo M ON M.GUID = V.GuidZleceniaPo LEFT JOIN zmng N ON N.GUID = M.idnNG "
              "WHERE V.zmpoGUID IN (?) AND V.ilosc > V.wydano AND (M.GUID IS NULL OR M.zrealizowano < M.ilosc) "
              "ORDER BY dzien, P.towrsymb",
              QVariantList(keys.begin(), keys.end())});
         !made->Eof(); made->Next())
        if (const QDate day = (*made)["dzien"]->AsDate(); day > earlier[(*made)["zmpoGUID"]->AsString()])
            late += QString("%1: %2 %3")
                        .arg((*made)["towrsymb"]->AsString(), day.toString("dd.MM.yyyy"), (*made)["numer"]->AsString())
                        .trimmed();
    late.removeDuplicates();
    return late.isEmpty() || DBScreenApp->AskYesNo("Produkcja ma dla tego zamówienia późniejsze terminy:\n" +
                                                       late.join(u'\n') + "\n\nCzy mimo to zapisać?",
                                                   false);
}

void TINgPoCOMZamowienia::CancelChanges()
{
    MadeFor.clear();
    TINgPoCOM::CancelChanges();
}

void TINgPoCOMZamowienia::ApplyRecord()
{
    QStringList goods;
    Positions.ReadEachPosition([&] { goods += Positions["idntowr"]->AsString(); });
    SqlWork->ExecSQL({"CALL zmng_tools('BEFORE.APPLY', ?, ?)", GetHeaderGUID(),
                      QString::fromUtf8(QJsonDocument(QJsonArray::fromStringList(goods)).toJson())});
    TINgPoCOM::ApplyRecord();
    WriteVatRows();
    if (AlsoWrite)
        AlsoWrite();
    SqlWork->ExecSQL({"CALL kelt_ng_tools('ZMNG.after.apply', ?, '', '', '', '', '')", GetHeaderGUID()});
}

void TINgPoCOMZamowienia::AfterApplyChanges()
{
    if (LastApplyOK()) {
        MadeFor.clear();
        ReadSaved();
    }
    TINgPoCOM::AfterApplyChanges();
}

void TINgPoCOMZamowienia::WriteVatRows() const
{
    const QString order = GetHeaderGUID();
    QList<QVariantList> rows;
    for (const auto &[idnVat, row] : VatTable().asKeyValueRange())
        rows += {order, idnVat, QVariant::fromValue(row.Home.Net), QVariant::fromValue(row.Home.Vat),
                 QVariant::fromValue(row.Home.Gross)};
    // Deleting nothing would lock a gap, into which two new orders then both want to insert.
    if (SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM zmng_vat WHERE idnNG = ?", order}) > 0)
        SqlWork->ExecSQL({"DELETE FROM zmng_vat WHERE idnNG = ?", order});
    if (!rows.isEmpty())
        SqlWork->ExecSQL(BuildInsertSQL("zmng_vat", {"idnNG", "IdVat", "netto", "vat", "brutto"}, rows));
}
