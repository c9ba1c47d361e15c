#include "C_Magazyny.h"

#include "E_EditRecord.h"
#include "framework/data/Columns.h"
#include "framework/data/RecordUses.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/ParameterFields.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> WarehousesGoByGroups("", "uprawnienia_magazynow_wg_grup", false);

/// Nothing comes into a closed warehouse, and what lies there is easily forgotten.
static bool ClosesEmptyWarehouse(const TDataSet &warehouse)
{
    const TField &closed = *warehouse["Status"];
    if (closed.AsInteger() == 0 || closed.Value() == closed.OldValue())
        return true;
    const QVariantList goods =
        SqlWork->GetRowValues({"SELECT SUM(ilosc <> 0), SUM(zamowiono > 0) FROM TowrPo WHERE magazyn = ?",
                               warehouse["IdnMagazynu"]->Value()});
    QStringList reasons;
    if (goods.value(0).toInt() > 0)
        reasons += QString("W tym magazynie są jeszcze towary (%1).").arg(goods[0].toInt());
    if (goods.value(1).toInt() > 0)
        reasons += QString("Zamówione towary (%1) mają do niego dopiero przyjść.").arg(goods[1].toInt());
    return reasons.isEmpty() || DBScreenApp->AskYesNo(reasons.join(u'\n') + "\nCzy mimo to go zamknąć?", false);
}

static TDictionary Warehouses()
{
    return {
        .SysId = siMagazyny,
        .Caption = "Magazyny",
        .Group = "Towary",
        .Icon = "package",
        .Right = "SL_TOWARY",
        .Select = "SELECT m.* FROM Magazyny m",
        .Alias = "m",
        .Key = "IdnMagazynu",
        .Order = "IdnMagazynu",
        .Active = "m.`Status` = 0",
        .Columns = {Col("IdnMagazynu", "Magazyn Nr.").Required(), Col("Opis", "Opis", 40).Required(),
                    Col("symbol", "Symbol", 10), Col("grupa", "Grupa"), YesNo("wybor_dostawy", "Wybór dostawy"),
                    YesNo("Status", "Nieaktywny"), Unseen("ugrpguid").Default("'ALL'")},
        .Fields =
            [](TEEditRecord &) {
                return WithParameterFields(
                    {Row{Field("IdnMagazynu", "Magazyn nr:").Required(), Field("symbol", "Symbol:").Width(10)},
                     Field("Opis", "Opis:").Width(50).Required(),
                     Row{Field("grupa", "Grupa:").Hint("Według niej można nadawać uprawnienia i numery dokumentów"),
                         Field("grupa_dekretacji", "Grupa dekretacji:")},
                     Field("pozabilans", "Klasa pozabilansowa:").Hint("Przesuwać towar można tylko w obrębie klasy"),
                     Lookup("ugrpguid", "Grupa użytkowników:", Lookups::AccessGroups),
                     Field("primarymag", "Magazyn domyślny grupy").As(ekCheck),
                     Field("wybor_dostawy", "Wybór dostawy przy rozchodzie").As(ekCheck),
                     Field("Status", "Nieaktywny").As(ekCheck)});
            },
        .CanApply = ClosesEmptyWarehouse};
}

TShlMagazyny::TShlMagazyny(QObject *owner)
    : TShlRowRights(Warehouses(),
                    {{"magazyny|%1|rozchod", "magazyny|rozchod", "Magazyny %1 - rozchód", "upr_roz"},
                     {"magazyny|%1|przychod", "magazyny|przychod", "Magazyny %1 - przychód", "upr_prz"}},
                    owner)
{
}

/// A company may give its rights by groups of warehouses.
int TShlMagazyny::RightNumber(const TDataSet &row) const
{
    const bool byGroups = WarehousesGoByGroups();
    return byGroups ? row["grupa"]->AsInteger() : TShlRowRights::RightNumber(row);
}

QString TShlMagazyny::GetWarehouseName(int warehouse)
{
    return All().Lookup(KeyFieldName, warehouse, "Opis").toString();
}

bool TShlMagazyny::IsDeliveryChoice(int warehouse)
{
    return All().Lookup(KeyFieldName, warehouse, "wybor_dostawy").toInt() == 1;
}

int TShlMagazyny::GetFirstPrimaryWarehouse(const QString &groupGUID)
{
    TClientDataSet &all = All();
    const bool isThere = LocateRow(all, [&] {
        return all["primarymag"]->AsBoolean() && all["Status"]->AsInteger() == 0 && HasRight(all, Issue) &&
               (groupGUID == u"ALL" || all["ugrpguid"]->AsString() == groupGUID);
    });
    return isThere ? all[KeyFieldName]->AsInteger() : 0;
}

void TShlMagazyny::BeforeDeleteHook()
{
    const int warehouse = FieldByName(KeyFieldName)->AsInteger();
    if (SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT idn FROM oppo WHERE zmagazynu = ? OR domagazynu = ? LIMIT 1)",
                                  warehouse, warehouse}))
        throw EError("Wskazanego magazynu nie można usunąć,\ngdyż zarejestrowano na nim obroty!");
    TShlRowRights::BeforeDeleteHook();
}

// Cash desks

static TDictionary CashDesks()
{
    return {.SysId = siKasy,
            .Caption = "Kasy",
            .Group = "Finanse",
            .Icon = "view-financial-account-cash",
            .Right = "SL_FINANSE",
            .Select = "SELECT k.*, w.Symbol AS WalutaLK FROM kasy k LEFT JOIN waluty w ON w.IDN = k.waluta",
            .Alias = "k",
            .Order = "nazwakasy",
            .Active = "k.nieaktywna = 0",
            .Columns = {Col("idn", "Nr").ReadOnly(), Col("nazwakasy", "Nazwa kasy", 30).Required(),
                        Col("symbol", "Symbol", 10), Col("WalutaLK", "Waluta").ReadOnly(),
                        Col("kontoFK", "Konto FK", 20), Col("rodzajdowodu", "Rodzaj dowodu", 16),
                        YesNo("nieaktywna", "Nieaktywna"),
                        Unseen("waluta").Default("0").OnValidate(
                            KeptOnceUsed("SELECT EXISTS (SELECT 1 FROM opng WHERE nrkasy = ? AND grupaoper = 6)",
                                         "Ta kasa ma już dowody, więc jej waluta nie może się zmienić."))},
            .Fields = [](TEEditRecord &card) {
                return Form{Field("nazwakasy", "Nazwa kasy:").Width(40).Required(),
                            Field("symbol", "Symbol:").Width(10),
                            Lookup("waluta", "Waluta:", Lookups::Currencies).Required(),
                            Lookup("buffer_of", "Bufor kasy:", Lookups::CashDesks),
                            Field("kontoFK", "Konto FK:")
                                .Width(20)
                                .Choose(card.FromPlace(siPlanKont, "kontoFK", "Wybierz konto", "symbol")),
                            Lookup("rodzajdowodu", "Rodzaj dowodu:", Lookups::EvidenceKinds).AnyText(),
                            Field("nieaktywna", "Nieaktywna").As(ekCheck)};
            }};
}

TShlKasy::TShlKasy(QObject *owner)
    : TShlRowRights(CashDesks(),
                    {{"kasy|%1|KP", "", "Kasy %1 - KP", "upr_kp"}, {"kasy|%1|KW", "", "Kasy %1 - KW", "upr_kw"}}, owner)
{
}
