#include "C_Rabaty.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "shell/places/SysIds.h"

static QString ShortPath(QString path)
{
    return path.replace(u'|', u'-').replace("*", "...");
}

TShlMatRab::TShlMatRab(const TDiscountContext &context) : For(context)
{
    // Of the two values only the one in force is shown.
    const auto onlyIf = [this](bool amount) {
        return [this, amount](TField *field, QString &text, bool display) {
            const bool inForce = FieldByName("czy_rabat_kwotowy")->AsBoolean() == amount;
            text = inForce ? FormatNumber(display && !amount ? PercentFormat : "0.00##", field->AsDecimal()) : "";
        };
    };
    SetupShell(kmList, "M", "GUID");
    FieldDefs() = {
        Col("StatusT", "Dla towaru", 40).Calculated(ftString).Size(200),
        Col("StatusK", "Dla kontrahenta(ów)", 28).Calculated(ftString).Size(200),
        Percent("procent", "Rabat").Default("0").Rule("procent <= 100", DiscountTooHigh).OnGetText(onlyIf(false)),
        Money("rabat_kwotowy", "Kwota", 9).Default("0").OnGetText(onlyIf(true)),
        Col("cennikLK", "Cennik", 20).Calculated(ftString).Size(120),
        Col("priorytet", "Priorytet", 9).Format("#0;#0;\"domyślny\"").Default("0"),
        Col("waznosc", "Ważny do").OnSetText(SetPlannedDay),
        Col("warunek", "Warunek udzielenia rabatu", 30),
    };
    GetDataSet()->SetIndexFieldNames("towar");
    PlaceId = siMacierzRabatow;
    Permissions |= spDelete;
    SetReadOnly(!User->HasRight("Edycja_Rabatow_Hierarchicznych"));
}

TSqlText TShlMatRab::GetDefaultSQL()
{
    const TSqlText rows = For.Kind == mlOfContractor
                              ? BuildDiscountMatrixListSQL(For.Kind, For.Contractor, For.ContractorPath)
                              : BuildDiscountMatrixListSQL(For.Kind, For.Goods, For.GoodsPath);
    return AddSQLWhere(rows, "(K.GUID IS NULL OR " + VisibleContractors("K") + ")");
}

void TShlMatRab::CalcFieldsHook()
{
    const auto text = [this](const char *field) { return FieldByName(field)->AsString(); };
    const auto orNone = [](const QString &name) { return name.isEmpty() ? "(brak)" : name; };
    const auto className = [&](const char *field) {
        const int key = FieldByName(field)->AsInteger();
        return orNone(key ? ShortPath(LookupText(Lookups::DiscountClasses, key)) : QString());
    };
    const QStringList goods{"dla towaru: " + orNone(text("TowrSymbol")),
                            "dla klasyf. tow.: " + ShortPath(text("towar")),
                            "dla klasy rab.: " + className("klasarabattowar")};
    const QStringList contractors{"dla kontrahenta: " + orNone(text("KontrSymbol")),
                                  "dla klasyf. kontr.: " + ShortPath(text("kontrahent")),
                                  "dla klasy rab.: " + className("klasarabatkontrah")};
    FieldByName("StatusT")->SetValue(goods.value(FieldByName("rodzaj_rabatu_dla_t")->AsInteger()));
    FieldByName("StatusK")->SetValue(contractors.value(FieldByName("rodzaj_rabatu_dla_k")->AsInteger()));
    FieldByName("cennikLK")->SetValue(LookupText(Lookups::PriceClasses, FieldByName("cennik")->Value()));
}

void TShlMatRab::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues(
        "GUID;waznosc;cennik;kontrahent;czy_rabat_kwotowy;rodzaj_rabatu_dla_k;klasarabatkontrah",
        QVariantList{NewGUIDString(), QDate(QDate::currentDate().year() + 2, 12, 31), DefaultPriceClass(),
                     "" + For.ContractorPath, 0, int(scOne), 0});
    SetContractor(For.Contractor);
    if (For.Kind == mlOfGoods)
        SetGoods({scOne, For.Goods, TPlaces::Place(siTowary)->GetDisplayText(For.Goods, 1)});
}

/// Prices follow the percentage, so none may stay behind unseen.
void TShlMatRab::BeforePostHook()
{
    TDBAppShellModify::BeforePostHook();
    if (FieldByName("GuidK")->AsString().isEmpty() && FieldByName("kontrahent")->AsString().isEmpty() &&
        FieldByName("rodzaj_rabatu_dla_k")->AsInteger() == scOne)
        throw EError("Wybierz kontrahenta: bez niego nikt nie dostanie tego rabatu.");
    if (FieldByName("czy_rabat_kwotowy")->AsBoolean())
        FieldByName("procent")->SetValue(0);
}

void TShlMatRab::SetGoods(const TDiscountedGoods &goods)
{
    const auto of = [&](TDiscountScope scope, const QVariant &value, const QVariant &otherwise = QString("")) {
        return goods.Scope == scope ? value : otherwise;
    };
    EditIfNeeded();
    GetDataSet()->SetFieldValues("rodzaj_rabatu_dla_t;GuidT;TowrSymbol;grupaGUID;towar;klasarabattowar",
                                 QVariantList{int(goods.Scope), of(scOne, goods.Key), of(scOne, goods.Name),
                                              of(scBranch, goods.Key), of(scBranch, goods.Name),
                                              of(scClass, goods.Key, 0)});
}

void TShlMatRab::SetContractor(const QString &key)
{
    EditIfNeeded();
    FieldByName("GuidK")->SetValue(key.isEmpty() ? "" : key);
    FieldByName("KontrSymbol")
        ->SetValue(SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", key}, ""));
}

void TShlMatRab::ApplyRecord()
{
    if (EventLog && GetChangeCount() > 0 && !For.Contractor.isEmpty())
        EventLog->WriteText(siMacierzRabatow, 5, "Zmiana w rabatach dla kontrahenta", "matrab", For.Contractor);
    TDBAppShellModify::ApplyRecord();
}
