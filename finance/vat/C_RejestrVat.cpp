#include "C_RejestrVat.h"

#include "documents/register/C_Operacje.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

TShellRejestrVat::TShellRejestrVat()
{
    SetupShell(kmList, "O", "GUID");
    DefaultSQL =
        "SELECT O.GUID, O.idn, O.rodzaj, ROW_NUMBER() OVER (ORDER BY O.data_vat, O.idn) AS Lp, O.data_vat, "
        "O.datawystaw, "
        "D.nazwa AS Dokument, O.nrdokfin AS Numer, O.nrwewn, O.kontrnazwa, O.kontrnip, "
        "O.tabwartnetto10 AS netto23, O.tabwartvat10 AS vat23, O.tabwartnetto11 AS netto8, O.tabwartvat11 AS vat8, "
        "O.netto - O.tabwartnetto10 - O.tabwartnetto11 AS pozostale, "
        "O.vat - O.tabwartvat10 - O.tabwartvat11 AS pozostalyvat, O.netto, "
        "O.vat - O.vat_bez_odliczenia_paliwo - O.vat_bez_odliczenia_pojazd AS vat, "
        "O.bezodliczen + O.vat_bez_odliczenia_paliwo + O.vat_bez_odliczenia_pojazd AS bezodliczen, O.brutto, "
        "CONCAT_WS(',', (SELECT GROUP_CONCAT('[', CONCAT_WS(',', idVat, netto, vat, brutto), ']') FROM opng_vat "
        "WHERE idnoper = O.GUID), CONCAT('[-1,0,', -O.vat_bez_odliczenia_paliwo - O.vat_bez_odliczenia_pojazd, ',', "
        "O.bezodliczen, ']')) AS stawki "
        "FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj ORDER BY O.data_vat, O.idn";
    FieldDefs() = {
        Col("Lp", "Lp.", 4).Frozen(),
        Col("data_vat", "Data VAT"),
        Col("Dokument", "Dokument", 9),
        Col("Numer", "Numer", 17),
        Col("kontrnazwa", "Kontrahent", 26),
        Col("kontrnip", "NIP", 13),
        Money("netto23", "23%|Netto").ZeroAs(" ").Sum(),
        Money("vat23", "23%|VAT", 11).ZeroAs(" ").Sum(),
        Money("netto8", "8%|Netto", 11).ZeroAs(" ").Sum(),
        Money("vat8", "8%|VAT", 10).ZeroAs(" ").Sum(),
        Money("pozostale", "Inne|Netto", 11).ZeroAs(" ").Sum(),
        Money("pozostalyvat", "Inne|VAT", 10).ZeroAs(" ").Sum(),
        Money("netto", "Razem|Netto").Sum(),
        Money("vat", "Razem|VAT", 11).Sum(),
        Money("bezodliczen", "Razem|Bez odliczenia", 11).ZeroAs(" ").Sum(),
        Money("brutto", "Razem|Brutto").Sum(),
        Col("nrwewn", "Nr wewnętrzny", 14).Hidden(),
        Col("datawystaw", "Wystawiony").Hidden(),
        Unseen("stawki"),
    };
    DefineFilters(
        "cdsRejestrVat",
        {Filter("O.data_vat", "Data VAT").Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween),
         DocumentKindFilter("O.rodzaj", {dgSales, dgPurchases, dgOtherSales, dgOtherPurchases}),
         Filter("O.kontrnazwa", "Kontrahent").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
         Filter("O.kontrnip", "NIP").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin)});
}

static const char AllRegisters[] = "SELECT idn, nazwa FROM rejestry_vat ORDER BY idn <> 2021, idn <> 2020, lp, idn";

QStringList TShellRejestrVat::Registers()
{
    QStringList names;
    const auto rows = SqlWork->OpenQuery(AllRegisters);
    for (; !rows->Eof(); rows->Next())
        names += (*rows)["nazwa"]->AsString();
    return names;
}

static int RegisterNumber(int place)
{
    const auto rows = SqlWork->OpenQuery(AllRegisters);
    rows->SetRecNo(place + 1);
    return (*rows)["idn"]->AsInteger();
}

bool TShellRejestrVat::OpenRegister(int number)
{
    const auto rows = SqlWork->OpenQuery(AllRegisters);
    for (int place = 0; !rows->Eof(); rows->Next(), ++place)
        if ((*rows)["idn"]->AsInteger() == number) {
            SetOpenParam(place, false);
            Reopen();
            return true;
        }
    DBScreenApp->ShowMessage("Nie wybrano rejestru VAT");
    return false;
}

TSqlText TShellRejestrVat::PrepareBaseSQL()
{
    return AddSQLWhere(AddSQLWhere(TClientDataSetBrowseShell::PrepareBaseSQL(),
                                   {"O.RV_Id = ? AND O.data_vat IS NOT NULL AND O.deleted = 0 AND O.Tymczasowa = 0",
                                    RegisterNumber(GetOpenParam())}),
                       VisibleDocuments("O", GroupsWithSeenTotals(TradeDocGroups)));
}

void TShellRejestrVat::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == USERCHANGED)
        FPeriodProposed = false;
    TClientDataSetBrowseShell::Notify(message, p1, p2);
}

/// Last time's period would hide this month's documents.
void TShellRejestrVat::PrepareFilterHook()
{
    const QDate today = QDate::currentDate();
    if (!FPeriodProposed)
        SetPeriod({today.year(), today.month(), 1}, {today.year(), today.month(), today.daysInMonth()});
}

/// Only some purchases have VAT that may not be deducted.
void TShellRejestrVat::PrepareViewHook()
{
    if (IsActive())
        ShowWhileNeeded(*FieldByName("bezodliczen"), HasVatNotDeducted());
}

bool TShellRejestrVat::HasVatNotDeducted() const
{
    bool has = false;
    ReadEachRow(*GetDataSet(), [&] { has = has || !FieldByName("bezodliczen")->AsDecimal().IsZero(); });
    return has;
}

/// A document that comes, goes or has another day changes the numbers of those behind it.
void TShellRejestrVat::RecordsChanged(int place, const QVariantList &keys)
{
    if (place != siSprzedaz)
        return;
    RefreshRowsByKeys(keys);
    if (!NumberAgain(keys))
        return ReopenKeepPosition();
    PrepareViewHook();
    Q_EMIT Reopened(); // the sums are others
}

/// The rows with these keys came without their numbers. False when others have another one now, too.
bool TShellRejestrVat::NumberAgain(const QVariantList &keys)
{
    TClientDataSet rows;
    rows.CloneCursor(GetDataSet(), true); // however the user sorts and narrows the list
    std::pair<QDate, int> last;
    for (int lp = 1; !rows.Eof(); rows.Next(), ++lp) {
        const std::pair place(rows["data_vat"]->AsDate(), rows["idn"]->AsInteger());
        if (place < last)
            return false;
        last = place;
        if (rows["Lp"]->AsInteger() == lp)
            continue;
        if (!keys.contains(rows["GUID"]->Value()))
            return false;
        rows.MarkRow("Lp", lp);
    }
    return true;
}

void TShellRejestrVat::SetPeriod(QDate from, QDate to)
{
    FPeriodProposed = true;
    TFilterItem &period = *GetFilters()->Filters.FindByField("data_vat");
    period.Active = true;
    period.Neg = false;
    period.Flag = ffBetween;
    period.ValueDown = from;
    period.ValueUp = to;
}

TSqlText TShellRejestrVat::RatesSQL() const
{
    QStringList rates;
    ReadEachRow(*GetDataSet(), [&] { rates += FieldByName("stawki")->AsString(); });
    return {"SELECT IFNULL(R.shortname, 'Bez odliczenia') AS Stawka, "
            "SUM(V.netto) AS netto, SUM(V.vat) AS vat, SUM(V.brutto) AS brutto "
            "FROM JSON_TABLE(?, '$[*]' COLUMNS (ID int PATH '$[0]', netto decimal(18,4) PATH '$[1]', "
            "vat decimal(18,4) PATH '$[2]', brutto decimal(18,4) PATH '$[3]')) V LEFT JOIN v_erp_vat R ON R.ID = V.ID "
            "GROUP BY V.ID HAVING V.ID >= 0 OR vat <> 0 OR brutto <> 0 ORDER BY R.ID IS NULL, R.IdOrder",
            '[' + rates.join(',') + ']'};
}
