#include "G_OppoZmpo.h"

#include "C_PositionColumns.h"
#include "E_AsortymentZDostaw.h"
#include "E_CalcRabatWstecz.h"
#include "E_KeltUwagi.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_PozycjeRules.h"
#include "documents/prices/C_PositionPrice.h"
#include "documents/sales/C_EOpPo.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "masterdata/goods/C_TypedGoods.h"
#include "masterdata/goods/C_Zamienniki.h"
#include "masterdata/recipes/C_Receptury.h"
#include "platform/data/Formats.h"

static const TSetting<bool> NotesLoseLastBreak("", "Edycja uwag do pozycji bez entera", true);
static const TSetting<bool> GoodsChoiceOpensRegister("ST ZT MG ZM\\Edycja",
                                                     "Pokazuj okno przeglądarki przy wyborze towaru", true);

const TDocKindRec &TGUI_EOppoZmpo::Kind() const
{
    return DocKinds(Header["rodzaj"]->AsInteger());
}

bool TGUI_EOppoZmpo::IsInForeignCurrency() const
{
    return HasCurrency(Kind()) && Header["Waluta"]->AsInteger() > 1;
}

QString TGUI_EOppoZmpo::Value(const QString &field) const
{
    const TField *const found = Position.Active() ? Position.FindField(field) : nullptr;
    return found ? found->AsString() : QString();
}

void TGUI_EOppoZmpo::Post(const QString &field, const QVariant &value)
{
    TFieldRef(Position[field]).Assign(value);
    Position.Post();
}

bool TGUI_EOppoZmpo::IsOrder() const
{
    return Kind().Group == dgOrders || Kind().Kind == dkZlecenieProdukcyjne;
}

int TGUI_EOppoZmpo::Warehouse() const
{
    return IsOrder() ? 0 : DocumentWarehouse(Header);
}

// What keeps a position as it is

bool TGUI_EOppoZmpo::IsIssued() const
{
    return !IsOrder() && !Value("wydano").isEmpty() && Position["wydano"]->AsDecimal() > 0;
}

bool TGUI_EOppoZmpo::IsInvoiced() const
{
    return !IsOrder() && IsOnInvoice(Value("idnWZ")) && !IsOfInvoiceFromWZ();
}

bool TGUI_EOppoZmpo::IsOfInvoiceFromWZ() const
{
    return IntegerOrZero(Header, "fvrudowz") != 0;
}

bool TGUI_EOppoZmpo::IsAttached() const
{
    return IsOfInvoiceFromWZ() && !Value("idnWZ").isEmpty();
}

bool TGUI_EOppoZmpo::IsFixed(const QString &field) const
{
    return (IsIssued() && FixedOnceIssued.contains(field, Qt::CaseInsensitive)) ||
           (IsInvoiced() && FixedOnceInvoiced.contains(field, Qt::CaseInsensitive)) ||
           (IsAttached() && FixedByWarehouse.contains(field, Qt::CaseInsensitive)) ||
           (IsRealised() && field.compare(QLatin1String("towrsymb"), Qt::CaseInsensitive) == 0);
}

/// A part of the order's position is delivered: other goods would seem to be.
bool TGUI_EOppoZmpo::IsRealised() const
{
    return IsOrder() && !Value("zrealizowano").isEmpty() && Position["zrealizowano"]->AsDecimal() > 0;
}

bool TGUI_EOppoZmpo::MayChange(const QString &field) const
{
    if (!IsFixed(field))
        return true;
    if (IsInvoiced())
        DBScreenApp->ShowWarning("Pozycji dok. mag. zafakturowanej nie można edytować");
    else if (IsAttached())
        DBScreenApp->ShowWarning("Nie można zmienić towaru podpiętego z innego dokumentu.");
    else if (IsRealised())
        DBScreenApp->ShowWarning("Pozycja jest już częściowo zrealizowana. Inny towar dopisz jako nową pozycję.");
    return false;
}

// Goods

/// By production, unlike what it uses up: also a half-product, where one of those products takes it from stock. What
/// is made for them anyway is wanted besides.
static bool IsMade(const QVariant &goods, const QStringList &products)
{
    return SqlWork->GetIntegerValue({"SELECT usluga = 8 FROM TowrNg WHERE GUID = ?", goods}) != 0 ||
           (RecipesOfGoods(goods)->HasRecords() &&
            SqlWork->GetIntegerValue(
                {"SELECT COUNT(*) FROM rcpo M JOIN rcpo P USING (idnNG) "
                 "WHERE M.IdnTowr = ? AND M.przychod = 0 AND M.idnng_merge = '' AND P.przychod <> 0 "
                 "AND FIND_IN_SET(P.IdnTowr, ?)",
                 goods, products.join(u',')}) == 0);
}

static QStringList ProductsOf(const TDataSet &order)
{
    QStringList products;
    for (int row = 0; row < order.RecordCount(); ++row)
        if (order.ValueAt(row, order["MagTyp"]).toInt() == mtReceipt)
            products += order.ValueAt(row, order["idntowr"]).toString();
    return products;
}

/// Other goods have another order, delivery, recipe and price. Who has only mistyped himself gets the former ones back,
/// also where the server fills in what they have of themselves.
void TGUI_EOppoZmpo::KeepOfGoods()
{
    if (!HasGoods())
        return;
    QStringList names{"GUIDzm", "GUID_ZmPo_MM", "GUID_dostawy", "RecepturaGUID", "iloscdo"};
    const QString figure = GivenFigure(RecalcModeOf(Value("Rodzaj_Przeliczenia").toInt()));
    if (figure.startsWith(u"cena")) // a value may be that of another quantity by then
        names += {"idncennik", "Rodzaj_Przeliczenia", "rabat", figure};
    QVariantList kept;
    for (const QString &name : std::as_const(names))
        if (!Value(name).isEmpty())
            kept << name << Position[name]->Value();
    Position.setProperty(FormerOf(Value("idntowr")), kept);
}

void TGUI_EOppoZmpo::NoteTyped(const TField &field)
{
    const QString name = field.FieldName();
    if (name != u"rabat" && !name.startsWith(u"cena")) // the others follow from each of them
        return;
    const QVariant noted = Position.property(TypedFigures());
    QStringList typed = noted.toStringList();
    if (typed.contains(name) || !field.IsTyped())
        return;
    Position.setProperty(TypedFigures(), typed << name);
    // A supplier's paper names his discount beside the price: that of his offer was taken off another one.
    if (noted.isValid() && Kind().Buys() && name != u"rabat" && !typed.contains("rabat"))
        TFieldRef(Position["rabat"]).Assign(0);
}

bool TGUI_EOppoZmpo::HasTypedPrice() const
{
    const QStringList typed = Position.property(TypedFigures()).toStringList();
    return std::ranges::any_of(typed, [](const QString &figure) { return figure.startsWith(u"cena"); });
}

void TGUI_EOppoZmpo::SetGoods(const QVariant &goods)
{
    if (IsOfInvoiceFromWZ() && SqlWork->GetIntegerValue({"SELECT usluga FROM TowrNg WHERE GUID = ?", goods}) < 1)
        throw EError(OnlyServicesBesideNotes);
    if (Position.IsEmpty() && !Position.IsEditing())
        Position.Append();
    if (goods.toString() == Value("idntowr"))
        return;
    KeepOfGoods();
    QVariantList former = Position.property(FormerOf(goods.toString())).toList();
    // A price and a discount that he has typed from his paper are those of the goods which he had meant.
    if (former.isEmpty() && HasGoods()) {
        const QStringList typed = Position.property(TypedFigures()).toStringList();
        const QString figure = GivenFigure(RecalcModeOf(Value("Rodzaj_Przeliczenia").toInt()));
        if (typed.contains("rabat"))
            former << "rabat" << Position["rabat"]->Value();
        if (figure.startsWith(u"cena") && typed.contains(figure))
            former << "Rodzaj_Przeliczenia" << Position["Rodzaj_Przeliczenia"]->Value() << figure
                   << Position[figure]->Value();
    }
    TFieldRef(Position["idntowr"]).Assign(goods);
    if (!Position.property(TypedFigures()).isValid()) // its figures are those of the price list
        Position.setProperty(TypedFigures(), QStringList());
    if (!former.isEmpty()) {
        Position.Post(); // which brings what these goods have of themselves
        for (qsizetype i = 0; i < former.size(); i += 2)
            TFieldRef(Position[former[i].toString()]).Assign(former[i + 1]);
    }
    const bool isNew = Position.State() == dsInsert || Position.UpdateStatus() == usInserted;
    if (isNew && Kind().Kind == dkZlecenieProdukcyjne)
        TFieldRef(Position["MagTyp"]).Assign(int(IsMade(goods, ProductsOf(Position)) ? mtReceipt : mtIssue));
}

void TGUI_EOppoZmpo::TakeGoods(const QVariant &goods)
{
    const bool isNew = Position.State() == dsInsert && !HasGoods();
    const auto isZero = [this](int row, const char *name) {
        return ToDecimal(Position.ValueAt(row, Position[name])).value_or(0) == 0;
    };
    for (int row = 0; isNew && Kind().SubType == dtStockTaking && row < Position.RecordCount(); ++row)
        if (Position.ValueAt(row, Position["idntowr"]) == goods && isZero(row, "ilosc") && isZero(row, "iloscdo")) {
            const QVariant listed = Position.ValueAt(row, Position["GUID"]);
            Position.Cancel();
            Position.Locate("GUID", listed);
            return;
        }
    SetGoods(goods);
}

/// What the code counts: that of the bulk package stands for all that is in it.
static TDecimal PiecesOfCode(const QString &code, const QVariant &goods)
{
    return SqlWork->GetFloatValue({"SELECT opakowanie_zbiorcze_d FROM TowrNg WHERE GUID = ? AND Kod_kreskowy2 = ? "
                                   "AND ? NOT IN (Kod_kreskowy, kod_kreskowy1)",
                                   goods, code, code},
                                  1);
}

bool TGUI_EOppoZmpo::SetTypedGoods(const QString &text, bool verifyInstance)
{
    if (!MayChange("towrsymb"))
        return false;
    const bool isBarcode = text.startsWith(InstancePrefix);
    const QString code = isBarcode ? text.mid(1) : text;
    if (QVariant goods, instance;
        isBarcode && TDBPlacesTowary::FindInstanceByBarcode(code, goods, instance, verifyInstance)) {
        SetGoods(goods);
        return true;
    }
    if (isBarcode && verifyInstance) {
        DBScreenApp->ShowWarning("Błąd przy wyszukiwaniu egzemplarza. ");
        return false;
    }
    QString goods;
    const TTypedGoodsResult result = FindTypedGoods(code, Warehouse(), goods);
    if (result == tgFound) {
        TakeGoods(goods);
        const bool isSymbol = code.compare(Value("towrsymb"), Qt::CaseInsensitive) == 0;
        const TDecimal pieces = isSymbol ? TDecimal(1) : PiecesOfCode(code, goods);
        if (pieces > 1 && Kind().SubType != dtStockTaking && Position["ilosc"]->AsDecimal() == 1)
            Post("ilosc", QVariant::fromValue(pieces));
    }
    if (result != tgNone)
        return result == tgFound;
    const QString unknown = QString("Nie ma towaru o symbolu, kodzie ani nazwie \"%1\".").arg(code);
    if (!GoodsChoiceOpensRegister() || isBarcode) {
        DBScreenApp->ShowWarning(unknown);
        return false;
    }
    TMessageDialog::Subject = code;
    // Not unasked: the next Enter of a scanner or a quick hand would take whatever stands first there.
    return DBScreenApp->AskYesNo(unknown + "\nCzy otworzyć listę towarów?", false) && ChooseGoods(true, code);
}

bool TGUI_EOppoZmpo::ChooseGoods(bool replaces, const QString &text)
{
    if (TakesFromDeliveries() && DSlowniki->ShlMagazyny.IsDeliveryChoice(Warehouse()))
        return ChooseDeliveries(text);
    if (replaces && !MayChange("towrsymb"))
        return false;
    const auto chosen =
        DBPlacesTowary()->ChooseRecord({.Caption = "Wybierz towar",
                                        .Current = text.isEmpty() && HasGoods() ? Value("idntowr") : QVariant(),
                                        .Text = text,
                                        .Several = true});
    if (!chosen)
        return false;
    const QVariantList ticked = CheckedKeysOf(*chosen);
    QString first;
    for (const QVariant &goods : ticked.isEmpty() ? QVariantList{chosen->KeyValue()} : ticked) {
        if (replaces && ticked.isEmpty())
            TakeGoods(goods);
        else
            AddGoods(goods);
        if (first.isEmpty())
            first = Position.Bookmark();
    }
    if (ticked.size() > 1) { // he fills them in from the top
        Position.CheckBrowseMode();
        Position.GotoBookmark(first);
    }
    return true;
}

/// Where clerks begin with a delivery, and not with the goods.
bool TGUI_EOppoZmpo::TakesFromDeliveries() const
{
    const TDocKindRec &kind = Kind();
    const bool takes = kind.SubType == dtOrdinary && (kind.StockDir == sdIssue || kind.StockDir == sdTransfer);
    return (takes || kind.IsOneOf({dkMinusRW, dkKorektaZbiorcza})) && !IsOfInvoiceFromWZ(); // these bring it back
}

bool TGUI_EOppoZmpo::ChooseDeliveries(const QString &text)
{
    return MayChange("towrsymb") && ShowDeliveriesWizard(Header, Position, text);
}

void TGUI_EOppoZmpo::AddGoods(const QVariant &goods)
{
    if (HasGoods()) {
        Position.CheckBrowseMode();
        Position.Append();
    }
    TakeGoods(goods);
}

bool TGUI_EOppoZmpo::SearchGoods()
{
    QVariant goods;
    if (!DBPlacesTowary()->SearchByPattern(goods, Warehouse()))
        return false;
    AddGoods(goods);
    return true;
}

bool TGUI_EOppoZmpo::ChooseSubstitute()
{
    QVariant goods;
    if (!MayChange("towrsymb") || !::ChooseSubstitute(Value("idntowr"), goods, Warehouse()))
        return false;
    SetGoods(goods);
    return true;
}

bool TGUI_EOppoZmpo::ChooseBatch()
{
    if (!MayChange("towrsymb"))
        return false;
    TFlatCDSShell deliveries({"SELECT P.GUID, P.idn, P.idntowr, P.towrsymb, P.towrnazwa, P.datawplywu, N.nrdokmag, "
                              "P.termin_waznosci, P.iloscpozost AS wolne FROM oppo P JOIN opng N ON N.GUID = P.idnoper "
                              "WHERE P.domagazynu = ? AND P.iloscpozost > 0 AND ? IN ('', P.idntowr) ORDER BY P.idn",
                              Warehouse(), Value("idntowr")});
    deliveries.FieldDefs() = {Col("idn", "Kod partii", 9),     Col("towrsymb", "Symbol", 16),
                              Col("towrnazwa", "Nazwa", 28),   Col("datawplywu", "Data wpływu"),
                              Col("nrdokmag", "Dokument", 18), Col("termin_waznosci", "Termin ważności"),
                              Quantity("wolne", "Pozostało")};
    deliveries.Reopen();
    if (!EDBChoiceExecute("Wstaw kod partii", deliveries, {.Size = QSize(900, 420)}) || !deliveries.HasRecords())
        return false;
    SetGoods(deliveries["idntowr"]->Value());
    TFieldRef(Position["GUID_dostawy"]).Assign(deliveries.KeyValue());
    TFieldRef(Position["termin_waznosci"]).Assign(deliveries["termin_waznosci"]->Value());
    return true;
}

// Prices

/// None where classes tell no price.
std::optional<TPriceQuestion> TGUI_EOppoZmpo::QuestionOfClass(int priceClass) const
{
    if (!HasGoods() || SqlWork->GetIntegerValue({"SELECT _Has_Evidence_Price(?)", Kind().Kind}))
        return {};
    TPriceQuestion question = PriceQuestionOf(Position, Header);
    question.PriceClass = priceClass;
    question.ClassIsChosen = true;
    question.SalePrices = priceClass != 0 || UsesSalePrices(Kind(), 0);
    return question;
}

void TGUI_EOppoZmpo::KeepPrice()
{
    if (CountsAsChosen || Kind().Partner != dpCustomer)
        return;
    const QScopedValueRollback follows(ByHand, hdNone); // else it would take the value back
    PreferPrice(Position);
    CountFromPrice(Position);
}

bool TGUI_EOppoZmpo::TakePriceOfClass()
{
    const auto question = QuestionOfClass(Position["idncennik"]->AsInteger());
    if (!question)
        return true;
    const auto answer = GetPositionPrice(*question, true);
    if (!answer || !answer->Price)
        return false;
    WritePrice(Position, *answer, Kind().Kind);
    return true;
}

bool TGUI_EOppoZmpo::LacksPriceOfClass(int priceClass) const
{
    const auto question = QuestionOfClass(priceClass);
    return question && std::ranges::none_of(PositionPrices(*question),
                                            [](const TPriceAnswer &answer) { return answer.Price.has_value(); });
}

std::optional<Qt::Key> TGUI_EOppoZmpo::CalcBackwardDiscount(const QString &typed)
{
    TDecimal discount;
    if (!MayChange("rabat"))
        return std::nullopt;
    const auto onward = ::CalcBackwardDiscount(discount, LookupText(Lookups::Currencies, Header["Waluta"]->Value()),
                                               Position["CenaNetWalzRab"]->AsDecimal(), Header["kurs"]->AsDecimal(),
                                               Position["cenanet"]->AsDecimal(), typed);
    if (!onward)
        return std::nullopt;
    DataSetEditIfNeeded(&Position);
    CountFromPrice(Position); // a value typed before would change it again

    // As if typed: her right to give discounts is checked.
    Position["rabat"]->SetText(discount.ToString());
    return onward;
}

// Notes and links

QString NoteAsStored(QString note)
{
    return NotesLoseLastBreak() ? note.remove(QRegularExpression("\r?\n\\z")) : note;
}

void TGUI_EOppoZmpo::EditNotes()
{
    QString note = Value("uwagi"), second = Value("uwagi2");
    if (!EditPositionNotes(note, second))
        return;
    if (PositionsHaveSecondNote())
        TFieldRef(Position["uwagi2"]).Assign(NoteAsStored(second));
    Post("uwagi", NoteAsStored(note));
}

void TGUI_EOppoZmpo::EditSerialNumbers()
{
    QString numbers = Value("nrseryjny").replace(QRegularExpression("; ?"), "\n");
    if (DBScreenApp->EditMemo(numbers, " Dodaj numer seryjny do pozycji"))
        Post("nrseryjny", numbers.split(QRegularExpression("[\r\n]+"), Qt::SkipEmptyParts).join("; "));
}

void TGUI_EOppoZmpo::ChooseRecipe()
{
    const auto recipe =
        TPlaces::Place(siReceptury)->ChooseRecord({.Current = Value("RecepturaGUID"), .Context = Value("idntowr")});
    if (!recipe)
        return;
    TFieldRef(Position["towrnazwa"]).Assign(ProductText(Position["idntowr"]->Value(), recipe->KeyValue()));
    if (Kind().Kind == dkZlecenieProdukcyjne)
        TFieldRef(Position["MagTyp"]).Assign(int(mtReceipt)); // what is chosen a recipe for is made, not used up
    Post("RecepturaGUID", recipe->KeyValue());
}

void TGUI_EOppoZmpo::TakeQuantityFromOrder()
{
    if (!MayChange("ilosc"))
        return;
    const QVariant quantity =
        SqlWork->GetValue({"SELECT ROUND(ilosc_pierwotna, 4) FROM zmpo WHERE ZamowienieGUID = ?", Value("GUIDzm")});
    if (!quantity.isNull())
        Post("ilosc", quantity);
}

void TGUI_EOppoZmpo::DetachFromOrder()
{
    Post("GUIDzm", "");
}
