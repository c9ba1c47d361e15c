#include "C_PlacesTowary.h"

#include "C_GoodsNames.h"
#include "C_TypedGoods.h"
#include "E_SimilarSegmentTowr.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/filters/TFilterCollection.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"

static const TSetting<bool> SearchOffersViews("OPNGINFOPATH", "WyborWidokuWWyszukiwaniuTowarow", false);
static const TSetting<int> SearchOffersOtherWarehouses("OPNGINFOPATH", "WyszukiwanieTowarowInneMagazyny", 0);

constexpr QChar BarcodePrefix = u'#';

static QString BareCode(QString typed)
{
    return typed.remove(BarcodePrefix).trimmed();
}

// By words

bool TDBPlacesTowary::SearchByPattern(QVariant &key, int warehouse, bool interactive)
{
    if (!CheckOperation(roOther, GetLevel(), "towrng|poziom") ||
        (interactive &&
         !(GoodsHaveNameSegments() ? ShowSimilarSegmentDialog(FLastPattern)
                                   : DBScreenApp->InputQuery("Podaj szukany wzorzec", "Wzorzec:", FLastPattern))))
        return false;
    const bool onlyInStock =
        SearchOffersViews() && DBScreenApp->ChooseRadio("Widok", {"Tylko będące na stanie", "Wszystkie"}, 1) != 1;
    const bool everywhere = SearchOffersOtherWarehouses() == 1 && !DBScreenApp->AskYesNo("Tylko magazyn z dokumentu.");
    const TSqlText here =
        warehouse != 0 ? TSqlText("P.magazyn = ?", warehouse) : DSlowniki->ShlMagazyny.Condition("P.magazyn");

    TSqlText sql =
        "SELECT T.GUID, T.symbol, P.magazyn, T.Nazwa, IFNULL(P.ilosc, 0) AS ilosc, J.Nazwa AS jednostka, P.zamowiono, "
        "P.zamowiono_OO, P.zarezerwowano, C.today AS cena, W.Symbol AS Waluta FROM TowrNg T "
        "LEFT JOIN TowrPo P ON P.idntowr = T.GUID AND " +
        (everywhere ? "TRUE" : here) +
        TSqlText(" LEFT JOIN Jednostki J ON J.idn = T.jednostka "
                 "LEFT JOIN v_listed_prices C ON C.idntowr = T.GUID AND C.czyzakup = 0 AND C.klasa = ? "
                 "AND C.waluta = (SELECT MIN(waluta) FROM cennik "
                 "WHERE idntowr = T.GUID AND czyzakup = 0 AND klasa = C.klasa) "
                 "LEFT JOIN waluty W ON W.IDN = C.waluta WHERE ",
                 DefaultPriceClass()) +
        OfferedGoods() + " ORDER BY T.symbol, P.magazyn";
    sql = AddSQLWhere(sql,
                      BuildSearchCondition("T.symbol;T.Nazwa;T.symboludost;T.nrkatalogowylist;T.info", FLastPattern));
    if (everywhere)
        sql = AddSQLWhere(sql, "(P.ilosc <> 0 OR T.usluga = 1 OR " + here + ")");
    else if (onlyInStock)
        sql = AddSQLWhere(sql, "(P.ilosc > 0 OR T.usluga = 1)");

    TFlatCDSShell found(sql);
    found.FieldDefs() = {Col("symbol", "Symbol", 16),
                         Col("magazyn", "Mag.", 5),
                         Col("Nazwa", "Nazwa", 40),
                         Quantity("ilosc", "Ilość", 7),
                         Col("jednostka", "jm.", 7),
                         Quantity("zamowiono", "Zam.DD", 7),
                         Quantity("zamowiono_OO", "Zam.OO", 7),
                         Quantity("zarezerwowano", "Rezerw.", 7),
                         Money("cena", "Cena", 10).Format("###,##0.00;-###,##0.00;\" \""),
                         Col("Waluta", "Waluta", 6)};
    for (const char *const column : {"cena", "Waluta"})
        found.FieldDefs()[column].ExtOptions.NeverVisible = DefaultPriceClass() <= 0;
    found.Reopen();
    if (!found.HasRecords()) {
        DBScreenApp->ShowMessage(" Brak pozycji ");
        return interactive && SearchByPattern(key, warehouse); // else the next words would go into a position
    }
    TFDBChild window("aFDBCSimilarTowr", -1, &found);
    window.setWindowTitle("Szukaj wg wzorca");
    if (ShowDBChildModal(window, TFDBChild::dmChoose) != mrOk || !found.HasRecords())
        return false;
    key = found.KeyValue();
    return true;
}

bool TDBPlacesTowary::SearchSimilar(QVariant &key, int warehouse)
{
    FLastPattern = GetDisplayText(KeyOrCurrent({}));
    return SearchByPattern(key, warehouse);
}

// By numbers and codes

bool TDBPlacesTowary::FindBySerialNumber(const QString &serialNumber, QVariant &goodsKey)
{
    if (serialNumber.isEmpty())
        return false;
    if (const QVariant exact =
            SqlWork->GetValue({"SELECT idntowr FROM oppo WHERE nrseryjny = ? LIMIT 1", serialNumber});
        !exact.toString().isEmpty()) {
        goodsKey = exact;
        return true;
    }
    TFlatCDSShell found({"SELECT MIN(nrseryjny) AS nrseryjny, MIN(towrsymb) AS towrsymb, MIN(towrnazwa) AS towrnazwa, "
                         "idntowr AS GUID FROM oppo WHERE nrseryjny LIKE ? GROUP BY idntowr ORDER BY 1",
                         ContainsText(serialNumber)});
    found.FieldDefs() = {Col("nrseryjny", "Nr seryjny", 30), Col("towrsymb", "Symbol", 20),
                         Col("towrnazwa", "Nazwa", 50)};
    found.Reopen();
    if (!found.HasRecords() || (found.GetDataSet()->RecordCount() > 1 &&
                                !EDBChoiceExecute("Wybierz towar: ", found, {.Size = QSize(800, 600)})))
        return false;
    goodsKey = found.KeyValue();
    return true;
}

bool TDBPlacesTowary::FindByBarcode(const QString &barcode, QVariant &goodsKey)
{
    if (barcode.isEmpty())
        return false;
    QVariant key = GoodsOfCode(barcode);
    if (key.toString().isEmpty())
        key = SqlWork->GetValue(TSqlText("SELECT IF(COUNT(*) = 1, MIN(T.GUID), NULL) "
                                         "FROM TowrNg T "
                                         "WHERE T.Kod_kreskowy LIKE ? AND ",
                                         ContainsText(barcode)) +
                                OfferedGoods());
    if (!key.isNull())
        goodsKey = key;
    return !key.isNull();
}

/// Among the instances whose codes begin alike. One that still bears such a code gets a new one, made of its number.
static bool ChooseAndRecodeInstance(const QString &barcode, QVariant &goodsKey, QVariant &instanceKey)
{
    const QString begins = StartsWith(barcode.left(9));
    const TSqlText newCode = "CONCAT(LPAD(TI.idn, 9, '0'), '0')";
    TFlatCDSShell instances(
        "SELECT TI.GUID, TI.idntowr, TI.kod_kreskowy, "
        "CONCAT(K.extraA, '/', O.nazwa_dzialu, ' ', T.SymbolProducenta) AS symbol, "
        "CONCAT_WS(' ', O.Imiona, O.Nazwisko, O.info1, O.info2) AS osobaImieNazwisko, "
        "TI.nr_seryjny, TI.opis, TI.kod_kreskowy_old, " +
        newCode +
        TSqlText(" AS NewKod_Kreskowy, TI.kod_kreskowy LIKE ? AS do_poprwaki FROM towrng_instancje TI "
                 "LEFT JOIN osoby O ON O.GUID = TI.osobaGUID_przypisana LEFT JOIN kontrah K ON K.GUID = O.kontrGUID "
                 "LEFT JOIN TowrNg T ON T.GUID = TI.idntowr WHERE TI.kod_kreskowy LIKE ? OR TI.kod_kreskowy_old LIKE ? "
                 "ORDER BY TI.kod_kreskowy, TI.kod_kreskowy_old",
                 begins, begins, begins));
    instances.FieldDefs() = {Col("kod_kreskowy", "Kod kreskowy", 15),
                             Col("symbol", "Symbol ", 20),
                             Col("osobaImieNazwisko", "Dane o użytkowniku", 24),
                             Col("nr_seryjny", "Nr seryjny", 10),
                             Col("opis", "Opis", 24),
                             Col("kod_kreskowy_old", "Poprzednie kody kreskowe", 16),
                             Col("NewKod_Kreskowy", "Nowy kod kreskowy", 12),
                             YesNo("do_poprwaki", "Do poprawki"),
                             Col("GUID", "ID instancji", 38).Hidden(),
                             Col("idntowr", "Id Towaru", 38).Hidden()};
    instances.Reopen();
    if (!EDBChoiceExecute("Wybór konkretnej instancji", instances, {.Size = QSize(900, 600)}))
        return false;
    instanceKey = instances.KeyValue();
    goodsKey = instances["idntowr"]->Value();
    const TSqlText chosen(" WHERE TI.GUID = ?", instanceKey);
    if (instances["do_poprwaki"]->AsInteger() == 1)
        SqlWork->ExecSQL("UPDATE towrng_instancje TI SET kod_kreskowy_old = CONCAT_WS(';', kod_kreskowy, "
                         "NULLIF(kod_kreskowy_old, '')), zmiana_kodu = 1, printed = 0, kod_kreskowy = " +
                         newCode + chosen + " AND kod_kreskowy <> " + newCode);
    else
        SqlWork->ExecSQL("UPDATE towrng_instancje TI SET err_count_old_kod = err_count_old_kod + 1" + chosen);
    return true;
}

bool TDBPlacesTowary::FindInstanceByBarcode(const QString &barcode, QVariant &goodsKey, QVariant &instanceKey,
                                            bool checkVerification)
{
    constexpr int shortestCode = 7;
    goodsKey.clear();
    instanceKey.clear();
    if (barcode.size() < shortestCode)
        return false;
    const QVariantList found = SqlWork->GetRowValues(
        {"SELECT COUNT(*), MIN(I.idntowr), MIN(I.GUID) FROM towrng_instancje I JOIN TowrNg T ON T.GUID = I.idntowr "
         "WHERE T.promocja_status <> 2 AND ? IN (I.kod_kreskowy, I.kod_kreskowy_old)",
         barcode});
    const int count = found[0].toInt();
    if (count == 1) {
        goodsKey = found[1];
        instanceKey = found[2];
    } else if (count == 0 || !checkVerification || !ChooseAndRecodeInstance(barcode, goodsKey, instanceKey)) {
        return false;
    }
    return !checkVerification ||
           SqlWork->GetIntegerValue({"SELECT weryfikuj FROM towrng_instancje WHERE GUID = ?", instanceKey}) != 1;
}

bool TDBPlacesTowary::GoToBarcode(TPersistentDataSetShell &list, const QString &initial)
{
    QString code = BareCode(initial);
    if (!DBScreenApp->EditString(code, "Szukany kod kreskowy: "))
        return false;
    QString key;
    {
        DBScreenApp->ProgressWait("Wyszukiwanie kodu na serwerze...");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        key = SqlWork->GetStringValue({"CALL kelt_barcode_search('', ?, '')", BareCode(code)});
    }
    if (key.isEmpty())
        DBScreenApp->ShowError("Brak podanego kodu w bazie.");
    else if (!list.LocateKey(key))
        DBScreenApp->ShowWarning("Brak podanego kodu w filtrowanym zestawie danych.");
    else
        return true;
    return false;
}

void TDBPlacesTowary::GoToSerialNumber(TPersistentDataSetShell &list)
{
    QString number;
    if (!DBScreenApp->EditString(number, "Podaj numer seryjny: "))
        return;
    if (QVariant key; !FindBySerialNumber(number.trimmed(), key))
        DBScreenApp->ShowWarning(QString("Brak towaru o numerze seryjnym <%1>").arg(number));
    else if (!list.LocateKey(key))
        DBScreenApp->ShowWarning("Brak towaru w filtrowanym zestawie danych ");
}

bool TDBPlacesTowary::FindItem(const QString &text)
{
    if (!text.startsWith(BarcodePrefix))
        return TDBPlaces::FindItem(text);
    if (!CheckOperation(roOther, GetLevel(), "towrng|poziom"))
        return false;
    GetShell()->OpenIfClosed();
    return GoToBarcode(*GetShell(), text);
}

bool TDBPlacesTowary::FindForField(const TFieldRef &field, const QString &text)
{
    if (!field || !text.startsWith(BarcodePrefix))
        return TDBPlaces::FindForField(field, text);
    QVariant key;
    FindByBarcode(BareCode(text), key);
    if (!Choose(key, "Szukanie elementu w kartotece"))
        return false;
    field.Assign(key);
    return true;
}

// The auxiliary unit

namespace {

/// So many auxiliary units (L) are so many main ones (M).
struct TAuxUnit
{
    TDecimal L, M;
    QString Name;
    int MainPlaces;
};

std::optional<TAuxUnit> AuxUnitOf(const QVariant &goodsKey)
{
    if (goodsKey.toString().isEmpty())
        return {};
    const auto goods = SqlWork->OpenClientDataSet(
        {"SELECT T.przelicznik_l, T.przelicznik_m, A.Nazwa, J.precyzja "
         "FROM TowrNg T JOIN Jednostki J ON J.idn = T.jednostka LEFT JOIN Jednostki A ON A.idn = T.jednostka_pom "
         "WHERE T.GUID = ?",
         goodsKey});
    const TAuxUnit unit{goods->FieldByName("przelicznik_l")->AsDecimal(),
                        goods->FieldByName("przelicznik_m")->AsDecimal(), goods->FieldByName("Nazwa")->AsString(),
                        goods->FieldByName("precyzja")->AsInteger()};
    const bool isDefined = unit.L > 0 && unit.M > 0;
    if (isDefined && !unit.Name.isEmpty())
        return unit;
    DBScreenApp->ShowError(isDefined ? "Towar nie ma jednostki pomocniczej."
                                     : "Nieprawidłowo zdefiniowany przelicznik");
    return {};
}

bool AskAuxAmount(QWidget *control, const QString &prompt, TDecimal &amount)
{
    auto *const grid = qobject_cast<TGridList *>(control);
    if (!grid)
        return DBScreenApp->EditFloat(amount, prompt);
    QString text = FormatNumber("0.######", amount);
    while (grid->EditValueInline(prompt, text)) { // what is refused is typed anew here, and not into the cell
        if (const auto typed = ParseNumber(text)) {
            amount = *typed;
            return true;
        }
        DBScreenApp->ShowError(QString("\"%1\" nie jest liczbą.").arg(text));
    }
    return false;
}

} // namespace

bool TDBPlacesTowary::EnterQuantityInAuxUnit(QWidget *control, const QVariant &goodsKey, const TFieldRef &quantity)
{
    const auto unit = AuxUnitOf(goodsKey);
    if (!unit)
        return false;
    TDecimal amount = (quantity->AsDecimal() * unit->L).DividedBy(unit->M, OPNGInfo.IloscPrecision());
    const QString ratio = FormatNumber("0.00####", unit->L.DividedBy(unit->M, 6));
    if (!AskAuxAmount(control, QString("Ile w jedn.\"%1\" (%2)").arg(unit->Name, ratio), amount))
        return false;
    quantity.Assign(QVariant::fromValue((amount * unit->M).DividedBy(unit->L, unit->MainPlaces)));
    return true;
}

bool TDBPlacesTowary::EnterPriceInAuxUnit(QWidget *control, const QVariant &goodsKey, const TFieldRef &price)
{
    const auto unit = AuxUnitOf(goodsKey);
    if (!unit)
        return false;
    const int places = OPNGInfo.CenyPrecision();
    TDecimal amount = (price->AsDecimal() * unit->M).DividedBy(unit->L, places);
    const QString prompt = qobject_cast<TGridList *>(control) ? "Cena za jedn.\"%1\" (%2)" : "Cena w jedn.\"%1\" (%2)";
    if (!AskAuxAmount(control, prompt.arg(unit->Name, FormatNumber(PriceFormat, amount)), amount))
        return false;
    constexpr int stored = 6; // a box of 200 screws for 45,50 is to cost that
    price.Assign(QVariant::fromValue((amount * unit->L).DividedBy(unit->M, stored)));
    return true;
}
