#include "C_KlasyRabatowe.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "masterdata/AccountingYear.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "shell/places/SysIds.h"

static TLookupSql DiscountClassesOf(const QString &type)
{
    return {{"SELECT idn, nazwa FROM klasyrabatowe WHERE typ = ? ORDER BY SortOrder, nazwa", type}, "idn", "nazwa"};
}

const TLookupSql Lookups::GoodsDiscountClasses = DiscountClassesOf("T");
const TLookupSql Lookups::ContractorDiscountClasses = DiscountClassesOf("K");

void SynchroniseDiscountTable()
{
    SqlWork->ExecSQL({"INSERT INTO tabrabat (klasarabattowar, klasarabatkontrah, cennik, waznosc) "
                      "SELECT T.idn, K.idn, IFNULL((SELECT MIN(idn) FROM klasycen WHERE idn > 0), 0), ? "
                      "FROM klasyrabatowe T JOIN klasyrabatowe K ON K.typ = 'K' WHERE T.typ = 'T' "
                      "ON DUPLICATE KEY UPDATE cennik = tabrabat.cennik",
                      QDate(AccountingYear() + 1, 12, 31)});
    SqlWork->ExecSQL(
        "DELETE FROM tabrabat WHERE klasarabattowar NOT IN (SELECT idn FROM klasyrabatowe WHERE typ = 'T') "
        "OR klasarabatkontrah NOT IN (SELECT idn FROM klasyrabatowe WHERE typ = 'K')");
}

// The classes

TShlKlasyRabatowe::TShlKlasyRabatowe()
    : TShlSlownik(
          {.SysId = siKlasyRabatowe,
           .Caption = "Klasy rabatowe",
           .Group = "Towary",
           .Right = "SL_TOWARY",
           .Select = "SELECT idn, nazwa, typ, SortOrder FROM klasyrabatowe ORDER BY SortOrder, nazwa",
           .Columns = {Col("nazwa", "Nazwa", 40).Required(),
                       Col("typ", "Typ", 20).OneOf({"klasa towarów", "klasa kontrahentów"}, {"T", "K"}).Required(),
                       Col("SortOrder", "Sortowanie").Default("0")}})
{
}

TSqlText TShlKlasyRabatowe::PrepareBaseSQL()
{
    return AddSQLWhere(TShlSlownik::PrepareBaseSQL(), Context.isValid() ? TSqlText("typ = ?", Context) : TSqlText());
}

void TShlKlasyRabatowe::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    FieldByName("typ")->SetValue(Context.isValid() ? Context : "T");
}

void TShlKlasyRabatowe::BeforePostHook()
{
    TShlSlownik::BeforePostHook();
    const QString saved = SqlWork->GetStringValue({"SELECT typ FROM klasyrabatowe WHERE idn = ?", KeyValue()});
    if (!saved.isEmpty() && saved != FieldByName("typ")->AsString())
        throw EError("Typu zapisanej klasy rabatowej nie można zmienić: przepadłyby jej rabaty.", *FieldByName("typ"));
}

void TShlKlasyRabatowe::ApplyRecord()
{
    TShlSlownik::ApplyRecord();
    SynchroniseDiscountTable();
}

// The table

TShlTabRabat::TShlTabRabat()
{
    SetupShell(kmList, {}, "klasarabattowar;klasarabatkontrah");
    DefaultSQL = "SELECT klasarabattowar, klasarabatkontrah, procent, cennik, waznosc FROM tabrabat";
    FieldDefs() = {Percent("procent", "Rabat").Rule("procent <= 100", DiscountTooHigh), Col("cennik", "Cennik")};
}

bool TShlTabRabat::LocatePair(int goodsClass, int contractorClass)
{
    return LocateKey(QVariantList{goodsClass, contractorClass});
}

int TShlTabRabat::AddDiscountClass(const QString &type, const QString &name)
{
    if (name.trimmed().isEmpty())
        throw EError("Klasa rabatowa musi mieć nazwę.");
    PostIfEditing();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"INSERT INTO klasyrabatowe (nazwa, typ) VALUES (?, ?)", name.trimmed(), type});
    const int added = SqlWork->GetIntegerValue("SELECT LAST_INSERT_ID()");
    SynchroniseDiscountTable();
    save.Commit();
    RefreshLookups();
    RefreshAllRows();
    return added;
}

void TShlTabRabat::CopyDiscountClassValues(const QString &type, int source, int target)
{
    static const QString values = "cennik;procent;waznosc";
    const bool ofContractors = type == "K";
    const char *const own = ofContractors ? "klasarabatkontrah" : "klasarabattowar";
    const char *const other = ofContractors ? "klasarabattowar" : "klasarabatkontrah";
    QMap<int, QVariant> copied;
    ReadEachRow(*GetDataSet(), [&] {
        if (FieldByName(own)->AsInteger() == source)
            copied[FieldByName(other)->AsInteger()] = GetDataSet()->FieldValues(values);
    });
    for (const auto &[partner, terms] : copied.asKeyValueRange())
        if (ofContractors ? LocatePair(partner, target) : LocatePair(target, partner)) {
            EditIfNeeded();
            GetDataSet()->SetFieldValues(values, terms);
            Post();
        }
}
