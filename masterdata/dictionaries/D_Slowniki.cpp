#include "D_Slowniki.h"

#include <QVariantList>

#include "PlainDictionaries.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSqlResult.h"

TModule<TDSlowniki> DSlowniki;

TDSlowniki::TDSlowniki()
{
    for (const TDictionary &dictionary : PlainDictionaries())
        new TShlSlownik(dictionary, this);
    for (TShlSlownik *const dictionary : Dictionaries())
        connect(dictionary, &TShlSlownik::Saved, this, &TDSlowniki::Refresh);
}

QList<TShlSlownik *> TDSlowniki::Dictionaries() const
{
    return findChildren<TShlSlownik *>(QString(), Qt::FindDirectChildrenOnly);
}

// Single rows

QString TDSlowniki::GetDeliveryText(int method)
{
    constexpr int courier = 3;
    const QVariantList row = SqlWork->GetRowValues(
        {"SELECT S.RodzajSpedycji, R.DisplayValue, T.DisplayValue, P.DisplayValue FROM spedycje S "
         "LEFT JOIN slowniki_pierwotne R ON R.Slownik_GUID = 'RODZ_SPED' AND R.`Value` = S.RodzajSpedycji "
         "LEFT JOIN slowniki_pierwotne T ON T.Slownik_GUID = 'TYP_TRANSPORT' AND T.`Value` = S.TypTransportu "
         "LEFT JOIN slowniki_pierwotne P ON P.Slownik_GUID = 'PLATNOSC_SPED' AND P.`Value` = S.PlatnoscSpedycji "
         "WHERE S.idn = ?",
         method});
    if (row.isEmpty())
        return {};
    QString text = "Dostawa: " + row[1].toString();
    if (const int kind = row[0].toInt(); kind != 0 && kind != courier)
        text += QString(" (transport:%1)\nOpłata: %2").arg(row[2].toString(), row[3].toString());
    return text;
}

int TDSlowniki::GetPaymentKind(int payment)
{
    return SqlWork->GetIntegerValue({"SELECT rodzaj FROM platnosc WHERE idn = ?", payment}, 1);
}

TBankAccountVerificationRec TDSlowniki::VerifyBankAccount(int idn, const QString &kontrGUID, const QString &accountNo)
{
    const QVariantList last =
        SqlWork->GetRowValues({"SELECT data_weryfikacji, status_weryfikacji FROM rachbankowe "
                               "WHERE idn = ? OR (KontrGUID = ? AND NrRachunku = ?) ORDER BY idn = ? DESC LIMIT 1",
                               idn, kontrGUID, accountNo, idn});
    return last.isEmpty() ? TBankAccountVerificationRec()
                          : TBankAccountVerificationRec{last[0].toDateTime(), last[1].toString()};
}

bool TDSlowniki::IsStatusEditable(const QString &statuses, const QVariant &status)
{
    return !SqlWork
                ->GetStringValue({"SELECT ParamExtra FROM slowniki_pierwotne WHERE Slownik_GUID = ? AND `Value` = ?",
                                  statuses, status.toString()})
                .contains("NoEdit");
}

void TDSlowniki::AddCorrectionReasons(const QStringList &reasons)
{
    for (const QString &reason : reasons)
        SqlWork->ExecSQL({"INSERT INTO powody_korekty (nazwa) SELECT ? FROM DUAL "
                          "WHERE NOT EXISTS (SELECT 1 FROM powody_korekty WHERE nazwa = ?)",
                          reason, reason});
    Refresh();
}

bool TDSlowniki::ChooseBrands(QString &brands)
{
    const auto known = SqlWork->GetConnection()->Select("SELECT nazwa FROM marki WHERE nazwa <> '' ORDER BY nazwa");
    QStringList names, chosen, others = brands.split(u';', Qt::SkipEmptyParts);
    for (int row = 0; row < known->RowCount(); ++row) {
        names += known->Value(row, "nazwa").toString();
        if (others.removeOne(names.last()))
            chosen += names.last();
    }
    if (!DBScreenApp->ChooseCheckList(chosen, names, "Wybierz marki pasujące do tego towaru"))
        return false;
    // What is no brand of the dictionary stays.
    brands = (others + chosen).join(u';');
    return true;
}

TSqlText PaymentName(const char *table)
{
    const TSqlText name = TSqlText::Name(QLatin1String(table) + ".nazwa");
    const TSqlText days = TSqlText::Name(QLatin1String(table) + ".dni");
    return "IF(LOCATE('%d', " + name + ") > 0, REPLACE(" + name + ", '%d', " + days + "), IF(" + days +
           " > 0, CONCAT(" + name + ", ' ', " + days + ", ' dni'), " + name + "))";
}

TLookupList TDSlowniki::List(const TSqlText &sql, const QString &key, const QString &shown)
{
    using namespace std::chrono_literals;
    const QString name = sql.ToString();
    TDataSet *&rows = FLists[name];
    if (!rows) {
        auto *const list = new TBroxSQLClientDataSet(this);
        list->SetCommandText(sql);
        rows = list;
    }
    // What colleagues have saved meanwhile is there for the next editor.
    if (FStale[name].hasExpired()) {
        rows->Close();
        FStale[name] = QDeadlineTimer(3min);
    }
    return {rows, key, shown};
}

void TDSlowniki::Refresh()
{
    for (TDataSet *const list : FLists)
        list->Close();
}

TLookupList TDSlowniki::AccessGroups()
{
    return List("SELECT GUID, Nazwisko FROM osoby WHERE rodzaj = 0 AND deleted = 0 ORDER BY Nazwisko", "GUID",
                "Nazwisko");
}

TLookupList TDSlowniki::Banks()
{
    return List("SELECT Idn, NazwaKonta FROM banki WHERE nieaktywna = 0 ORDER BY NazwaKonta", "Idn", "NazwaKonta");
}

TLookupList TDSlowniki::BankDefinitions()
{
    return List("SELECT GUID, nazwa, oddzial, idnbanku FROM bankidef ORDER BY nazwa, oddzial", "GUID",
                "nazwa;oddzial;idnbanku");
}

TLookupList TDSlowniki::CashDesks()
{
    return List("SELECT idn, nazwakasy FROM kasy WHERE nieaktywna = 0 ORDER BY nazwakasy", "idn", "nazwakasy");
}

TLookupList TDSlowniki::CorrectionReasons()
{
    return List("SELECT nazwa FROM powody_korekty ORDER BY nazwa", "nazwa", "nazwa");
}

TLookupList TDSlowniki::Countries()
{
    return List("SELECT idn_kraju, NAZWA FROM Kraje ORDER BY idn_kraju <> 'PL', NAZWA", "idn_kraju", "NAZWA;idn_kraju");
}

TLookupList TDSlowniki::Currencies()
{
    return List("SELECT IDN, Symbol, Opis FROM waluty ORDER BY IDN <> 0, Symbol", "IDN", "Symbol;Opis");
}

TLookupList TDSlowniki::Departments()
{
    return List("SELECT idn, opis FROM dzialy ORDER BY opis", "idn", "opis");
}

TLookupList TDSlowniki::Deposits()
{
    return List("SELECT GUID, symbol, Nazwa FROM TowrNg WHERE usluga = 2 AND deleted = 0 ORDER BY symbol", "GUID",
                "symbol;Nazwa");
}

TLookupList TDSlowniki::DiscountClasses()
{
    return List("SELECT idn, nazwa FROM klasyrabatowe ORDER BY SortOrder, nazwa", "idn", "nazwa");
}

TLookupList TDSlowniki::EvidenceKinds()
{
    return List("SELECT symbol, nazwa FROM rodzaje_dowodow ORDER BY symbol", "symbol", "symbol;nazwa");
}

TLookupList TDSlowniki::GoodsStatuses()
{
    return List("SELECT idn, nazwa FROM status_zapisu WHERE rodzaj = 0 ORDER BY idn", "idn", "nazwa");
}

TLookupList TDSlowniki::Languages()
{
    return List("SELECT lang_id, name FROM languages WHERE active = 1 ORDER BY name", "lang_id", "name");
}

TLookupList TDSlowniki::PaymentMethods()
{
    return List("SELECT idn, " + PaymentName("platnosc") + " AS nazwa FROM platnosc ORDER BY nazwa, dni", "idn",
                "nazwa");
}

TLookupList TDSlowniki::PriceClasses()
{
    return List("SELECT idn, nazwa FROM klasycen WHERE ugrpGUID IN (SELECT grupaGUID FROM grupy_osob "
                "WHERE osobaGUID = @`session.CurrOsobaGUID`) ORDER BY idn",
                "idn", "nazwa");
}

TLookupList TDSlowniki::TaxOfficeCodes()
{
    return List("SELECT Kod_urzedu, Akronim, Kod_pocztowy FROM urzedy_skarbowe ORDER BY Kod_urzedu", "Kod_urzedu",
                "Kod_urzedu;Akronim;Kod_pocztowy");
}

TLookupList TDSlowniki::TownNumbers()
{
    return List("SELECT idn, NazwaMiasta FROM Miasta ORDER BY NazwaMiasta", "idn", "NazwaMiasta");
}

TLookupList TDSlowniki::Towns()
{
    return List("SELECT NazwaMiasta FROM Miasta ORDER BY NazwaMiasta", "NazwaMiasta", "NazwaMiasta");
}

TLookupList TDSlowniki::Units()
{
    return List("SELECT idn, Nazwa, Opis FROM Jednostki ORDER BY Nazwa", "idn", "Nazwa;Opis");
}

TLookupList TDSlowniki::Users()
{
    return List("SELECT loginname, user_name FROM userlist WHERE loginname <> '' ORDER BY user_name", "loginname",
                "user_name;loginname");
}

TLookupList TDSlowniki::VatRates()
{
    return List("SELECT ID, name FROM erp_vat WHERE visible = 1 AND not_used = 0 ORDER BY IdOrder", "ID", "name");
}

TLookupList TDSlowniki::VoivodeshipNames()
{
    return List("SELECT nazwa FROM wojewodztwa ORDER BY nazwa", "nazwa", "nazwa");
}

TLookupList TDSlowniki::Voivodeships()
{
    return List("SELECT idn, nazwa FROM wojewodztwa ORDER BY nazwa", "idn", "nazwa");
}

TLookupList TDSlowniki::Warehouses()
{
    return List("SELECT IdnMagazynu, Opis FROM Magazyny ORDER BY Opis", "IdnMagazynu", "Opis");
}

TLookupList TDSlowniki::Dictionary(const QString &name)
{
    return List(
        TSqlText("SELECT Value, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = ? ORDER BY lp, Value", name),
        "Value", "DisplayValue");
}

TLookupList TDSlowniki::ValuesUsed(const QString &table, const QString &column)
{
    const TSqlText name = TSqlText::Name(column);
    return List("SELECT DISTINCT " + name + " FROM " + TSqlText::Name(table) + " WHERE " + name + " <> '' ORDER BY 1",
                column, column);
}

TLookupList TDSlowniki::Contractors(const QString &role)
{
    TSqlText contractors = "SELECT GUID, Symbol, nazwa, NazwaMiasta FROM kontrah WHERE deleted = 0";
    if (!role.isEmpty())
        contractors += " AND " + TSqlText::Name(role) + " > 0";
    const QString key = "K:" + role;
    TDataSet *&rows = FLists[key];
    if (!rows)
        rows = new TBroxSQLClientDataSet(this);
    auto *const found = static_cast<TBroxSQLClientDataSet *>(rows);
    found->SetCommandText(contractors + " ORDER BY Symbol LIMIT 200");
    const auto search = [found, contractors](const QString &typed) {
        TSqlText sql = contractors;
        for (const QString &word : typed.split(QLatin1Char(' '), Qt::SkipEmptyParts))
            sql += TSqlText(" AND CONCAT_WS(' ', Symbol, nazwa, NazwaMiasta) LIKE ?", ContainsText(word));
        found->Close();
        found->SetCommandText(sql + TSqlText(" ORDER BY Symbol LIKE ? DESC, Symbol LIMIT 200", StartsWith(typed)));
        found->Open();
    };
    const auto textOf = [](const QVariant &guid) {
        return SqlWork->GetStringValue(TSqlText("SELECT Symbol FROM kontrah WHERE GUID = ?", guid));
    };
    return {found, "GUID", "Symbol;nazwa;NazwaMiasta", search, textOf};
}
