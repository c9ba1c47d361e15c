#include "C_PlacesTowary.h"

#include "C_Towary.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/stock/C_StockRights.h"

TDBPlacesTowary *DBPlacesTowary()
{
    return static_cast<TDBPlacesTowary *>(TPlaces::Place(siTowary));
}

// Commands

bool TDBPlacesTowary::CanExecute(int command)
{
    switch (command) {
    case gcDiscounts:
        return TPlaces::CanOpen(siMacierzRabatow) && User->HasRight("Edycja_Rabatow_Hierarchicznych");
    case gcTurnover:
        return TPlaces::CanOpen(siObrotyTowaru) && User->HasRight("Obroty_Towaru");
    case gcProfit:
        return TPlaces::CanOpen(siSprzedZysk);
    case gcOrders:
        return TPlaces::CanOpen(siObrotyZamowien) && User->HasRight("Obroty_Zamowien");
    case gcShortages:
        return TPlaces::CanOpen(siMagazyny);
    default:
        return false;
    }
}

void TDBPlacesTowary::ExecuteCommand(const QVariant &key, int command)
{
    if (!CanExecute(command))
        return;
    if (command == gcShortages)
        return ShowShortages(TPlaces::Shell<TShellTowary>(siTowary));
    const QVariant goods = KeyOrCurrent(key);
    if (goods.isNull())
        return;
    const int place = command == gcDiscounts ? siMacierzRabatow
                      : command == gcOrders  ? siObrotyZamowien
                      : command == gcProfit  ? siSprzedZysk
                                             : siObrotyTowaru;
    TPlaces::Place(place)->ExecuteCommand(goods, GoodsStatements + command);
}

void TDBPlacesTowary::ShowShortages(TShellTowary &list)
{
    QVariant warehouse;
    if (!ChooseWarehouse(warehouse, "Wybierz magazyn", rlView))
        return;
    TShlBraki shortages(warehouse.toInt());
    TFDBChild window("FDBCBraki", -1, &shortages);
    window.setWindowTitle("Braki w magazynie");
    if (ShowDBChildModal(window, TFDBChild::dmChoose, TPlaces::Place(siMagazyny)->GetDisplayText(warehouse)) != mrOk ||
        !shortages.HasRecords() || !list.IsActive())
        return;
    if (!list.LocateKey(shortages.KeyValue()))
        list.SetTreeNodeFilter({});
    if (!list.LocateKey(shortages.KeyValue()))
        DBScreenApp->ShowMessage("Nie ma tej pozycji w aktualnym widoku");
}

bool TDBPlacesTowary::ChooseGroup(QString &symbol)
{
    QVariant path = symbol;
    if (!TPlaces::Place(siKlasyTowarow)->Choose(path, "Grupy towarowe..."))
        return false;
    symbol = path.toString();
    return true;
}

// Cloning

/// Features and documents go along as the company has it; about the rest the user is asked. None when he gives up.
static std::optional<QStringList> ChooseWhatIsCloned()
{
    static const TSetting<bool> prices("", "towr_klonuj_cennik", true), translations("", "towr_klonuj_transl", true),
        offers("", "towr_klonuj_oferty", true), features("", "towr_klonuj_cechy", false),
        documents("", "towr_klonuj_dokumenty", false);
    const QStringList options{"CENNIK", "TRANSL", "OFERTY"};
    const QStringList questions{"Sklonować cennik ? ", "Sklonować tłumaczenia ? ", "Sklonować oferty ? "};
    const bool usual[] = {prices(), translations(), offers()};
    QStringList ticked;
    for (int i = 0; i < questions.size(); ++i)
        if (usual[i])
            ticked += questions[i];
    if (!DBScreenApp->ChooseCheckList(ticked, questions, "Parametry klonowania"))
        return {};
    QStringList chosen;
    for (const QString &question : std::as_const(ticked))
        chosen += options[questions.indexOf(question)];
    if (features())
        chosen += "CECHY";
    if (documents())
        chosen += "DOKUMENTY";
    return chosen;
}

QVariant TDBPlacesTowary::CloneGoods(const QVariant &key, int count)
{
    if (!CheckOperation(roNew, GetLevel(), "towrng|poziom") ||
        DBScreenApp->MessageBoxKind("Czy chcesz wprowadzić nową pozycję ?", {}, mkGoOn) != mrYes)
        return {};
    const auto options = ChooseWhatIsCloned();
    if (!options)
        return {};
    QVariantList copies;
    const QString logText = "Klon karty " + GetDisplayText(key, 1);
    TSaveScope save(*SqlWork->GetConnection());
    while (copies.size() < count) {
        const QString copy =
            SqlWork->GetStringValue({"CALL kelt_towr_clone('CLONE.TOWR', ?, ?)", key, options->join(u',')});
        if (copy.isEmpty())
            throw EError("Sprawdź w kartotece, czy towar został sklonowany!");
        if (EventLog)
            EventLog->WriteText(siTowary, 2, logText, "TowrNg", copy);
        copies += copy;
    }
    save.Commit();
    RefreshRows(copies);
    return TEData::JustCopied = copies.value(copies.size() - 1);
}

// As others call them

void TDBPlacesTowary::GetGoodsSymbolNameForKontrah(TSymbolKind kind, const QString &goodsGUID, QString &name,
                                                   QString &symbol, const QString &payerGUID,
                                                   const QString &contractorGUID)
{
    TSqlText select;
    if (kind == skOwn) {
        select = {"SELECT symbol, Nazwa FROM TowrNg WHERE GUID = ?", goodsGUID};
    } else if (kind == skProducer || kind == skSupplier) {
        select = "SELECT " + TSqlText::Name(kind == skProducer ? "SymbolProducenta" : "symboludost") +
                 TSqlText(", IF(NazwaUProducenta = '', Nazwa, NazwaUProducenta) FROM TowrNg WHERE GUID = ?", goodsGUID);
    } else {
        // His own offer goes before his payer's, and that before his group's.
        const TSqlText parties =
            TSqlText("?, ?", contractorGUID, payerGUID) +
            (kind == skOffer ? TSqlText(", (SELECT grupaGUID FROM kontrah WHERE GUID = ?)", contractorGUID) : "");
        select = TSqlText("SELECT symbol, nazwa, symbole_alternatywne FROM oferty WHERE idntowr = ?", goodsGUID) +
                 " AND kontrGUID <> '' AND kontrGUID IN (" + parties + ") ORDER BY FIELD(kontrGUID, " + parties +
                 ") LIMIT 1";
    }
    const QVariantList found = SqlWork->GetRowValues(select);
    if (found.isEmpty())
        return;
    name = found[1].toString();
    const QStringList others = found.value(2).toString().replace(u'\r', u'\n').split(u'\n', Qt::SkipEmptyParts);
    if (kind != skOfferAlternative || others.isEmpty())
        symbol = found[0].toString();
    else
        symbol = others.value(DBScreenApp->ChooseRadio(name, others), symbol);
}
