#include "R_TowrPresentRep.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/AmountToWords.h"
#include "framework/props/Dates.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/stock/C_StockRights.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/TClientDataSet.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/start/TOwnerApp.h"

// In these %s is the document, [KlasaCen] the default price class and [Scenario] the scenario.
static const TMemoSetting
    OrderLabelsSQL("SQLki", "SQL_NalepkiTowaroweZmNg",
                   "SELECT L.*, O.ilosc, N.datawystaw, O.cenanet, O.cenabrt, O.ilewopakowaniu, "
                   "CEILING(O.ilosc / NULLIF(O.ilewopakowaniu, 0)) AS opakowan "
                   "FROM zmpo O JOIN zmng N ON N.GUID = O.idnNG AND N.wersja = O.wersja "
                   "JOIN v_goods_label L ON L.GUID = O.idntowr AND L.klasa = [KlasaCen] "
                   "WHERE O.idnNG = %s AND O.usluga <= 0 AND _Sees_Group(L.ugrpGUID) ORDER BY O.Lp");
static const TMemoSetting
    DocumentLabelsSQL("SQLki", "SQL_NalepkiTowaroweOpNg",
                      "SELECT L.*, O.ilosc, O.datawystaw, O.termin_waznosci, O.cenanet, O.cenabrt, "
                      "O.ilewopakowaniu, CEILING(O.ilosc / NULLIF(O.ilewopakowaniu, 0)) AS opakowan "
                      "FROM oppo O JOIN v_goods_label L ON L.GUID = O.idntowr AND L.klasa = [KlasaCen] "
                      "WHERE O.idnoper = %s AND O.usluga <= 0 AND _Sees_Group(L.ugrpGUID) ORDER BY O.LP");

static const QString Dots = ".........................";

TModule<TRTowrPresentRep> RTowrPresentRep{ssModules};

TRTowrPresentRep::TRTowrPresentRep()
{
    TRAutoPresentRep::SetPresenter("TOWR", this);
}

bool HasPositionsToPrint(const TClientDataSet &rows)
{
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Brak pozycji spełniających założenia");
    return !rows.IsEmpty();
}

bool HasDataToPrint(const TClientDataSet &rows)
{
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Nie znaleziono danych dla określonych parametrów !");
    return !rows.IsEmpty();
}

/// Strips that were only looked at stay to be printed.
bool TRTowrPresentRep::Execute()
{
    FPositionsToMark.clear();
    const bool done = TRPresentRepPersist::Execute();
    if (done && GetPresentState() != psPrepared && !FPositionsToMark.isEmpty())
        SqlWork->ExecSQL({"UPDATE zmpo SET status = 32 WHERE GUID IN (?)", FPositionsToMark});
    return done;
}

bool TRTowrPresentRep::OpenPresentData()
{
    using Self = TRTowrPresentRep;
    static const QHash<QString, bool (Self::*)()> openers{
        {"TOWR_NALEPKI_TW", &Self::OpenGoodsLabels},
        {"TOWR_NALEPKI", &Self::OpenDocumentLabels},
        {"TOWR_NALEPKI_ZMNG", &Self::OpenOrderLabels},
        {"Kelt_CECHY_TOWR", &Self::OpenFeatures},
        {"TW_SZCZRAPTOWMAG", &Self::OpenStockReport},
        {"STPRN_TW_ARKUSZ_SPISOWY", &Self::OpenGoodsSheet},
        {"STPRN_ST_ARKUSZ_SPISOWY", &Self::OpenAssetsSheet},
        {"STPRN_OP_ARKUSZ_SPISOWY", &Self::OpenDocumentSheet},
        {"Kelt_ALERTYINSTANCJI", &Self::OpenAlerts},
        {"STPRN_PACZKI", &Self::OpenParcel},
        {"HOD_KSREJBYD", &Self::OpenHerd},
        {"STPRN_ST_KARTA_SR_TRW", &Self::OpenAssetCard},
        {"ST_KARTAST02", &Self::OpenAssetHistory},
        {"ST_NALEPKI", &Self::OpenAssetStickers},
        {"ST_NALEPKI_SERYJNIE", &Self::OpenAssetStickers},
        {"ST_PRN_LABEL", &Self::OpenAssetLabel},
        {"ST_PRN_LABELS", &Self::OpenAssetLabels},
        {"STPRN_PASKI_PROD", &Self::AskForStrips},
        {"STPRN_PASKI_PROD_GUID", &Self::AskForStrips},
        {"CALL_PASKI_PROD", &Self::OpenChosenStrips},
        {"PR_CALL_PLANPRODMAG", &Self::OpenLoadingCards},
        {"PR_PLANPRODMAG", &Self::OpenWarehousePlan},
        {"PR_PLANPRODAKWIZYTOR", &Self::OpenAgentPlan},
        {"PR_LISTAPRODUKCYJNA", &Self::OpenProductionList},
        {"CALL_RECEPTURY", &Self::OpenRecipe},
    };
    FValues = {{"Firma", OwnerApp.Name},
               {"V_UserName", User->GetFullName()},
               {"V_DataWykonania", ""},
               {"V_NumerMagazynu", ""}};
    OpenCalls({"frDBTowrCallValue", "frDBTowrCallValue2", "frDBTowrCallValue3"});
    // A company's own variant of a printout has the data of the one that it stands for.
    const auto open = openers.value(Scenario, openers.value(GroupKey));
    return !open || (this->*open)();
}

void TRTowrPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    value = FValues.value(name, value);
    if (FStrips && name == "V_TerminRealizacji")
        value = FormatDatePolish((*FStrips)["termin_pozycji"]->Value().toDate());
    else if (FStrips && name == "V_DataUtworzenia")
        value = FormatDatePolish((*FStrips)["datapozycji"]->Value().toDate());
}

TClientDataSet &TRTowrPresentRep::OpenRows(const TSqlText &sql, const QString &ownName)
{
    TClientDataSet &rows = OpenReportData("frxDBUniversalOne", sql);
    for (const char *const name :
         {"frDBNg", "frxDBNalepki", "frxDBTowrPres_UniversalOne", "frxDBTowrPres_UniversalTwo"})
        AddReportData(name, &rows);
    if (!ownName.isEmpty())
        AddReportData(ownName, &rows);
    return rows;
}

void TRTowrPresentRep::ListGoods(const QString &table, TIfNoneChecked ifNone)
{
    if (!SourceShell || !CopyCheckedRowsToTempTable(*SourceShell, table, ifNone))
        SqlWork->ExecSQL("CREATE OR REPLACE TEMPORARY TABLE " + TSqlText::Name(table) +
                         TSqlText(" AS SELECT 1 AS lp, GUID FROM TowrNg WHERE GUID = ? AND _Sees_Group(ugrpGUID)",
                                  ObjectKey.toString()));
}

// Labels

bool TRTowrPresentRep::OpenGoodsLabels()
{
    const bool many = DialogOptionA == QVariant("SERYJNIE");
    if (many)
        ListGoods("t_towr", icAllRows);
    return HasPositionsToPrint(
        OpenRows({"CALL fr_kelt_etykiety(?, ?, ?, ?, '', '')", QString(many ? "TOWR_NALEPKI_SERYJNIE" : "TOWR_NALEPKI"),
                  GetObjectKeyText(), Scenario, DefaultPriceClass()}));
}

bool TRTowrPresentRep::OpenDocumentLabels()
{
    if (DialogOptionA != QVariant("GUIDOper"))
        return OpenLabelsOf(DocumentLabelsSQL());
    return HasPositionsToPrint(
        OpenRows({"CALL fr_kelt_etykiety('OP2', ?, ?, ?, '', '')", GetObjectKeyText(), Scenario, DefaultPriceClass()}));
}

bool TRTowrPresentRep::OpenOrderLabels()
{
    return OpenLabelsOf(OrderLabelsSQL());
}

bool TRTowrPresentRep::OpenLabelsOf(const QString &statement)
{
    return HasPositionsToPrint(
        OpenRows(SectionStatement(QString(statement).replace("[KlasaCen]", QString::number(DefaultPriceClass())))));
}

// Lists of goods

bool TRTowrPresentRep::OpenFeatures()
{
    ListGoods("t_FDBC_TowrNg", icCurrentRow);
    return HasPositionsToPrint(
        OpenRows("CALL pr_receptury_cechy_tools('select.for.t_FDBC_TowrNg', '', '', '', '', '')"));
}

bool TRTowrPresentRep::OpenStockReport()
{
    ListGoods("t_towr", icAllRows);
    return HasPositionsToPrint(
        OpenRows("SELECT T.GUID, T.symbol, T.Nazwa, J.Nazwa AS JednostkaNazwa, M.Opis AS Magazyn, P.ilosc, "
                 "P.stan_minimalny, " +
                 StockOutlook() +
                 " "
                 "FROM t_towr chosen JOIN TowrNg T ON T.GUID = chosen.GUID "
                 "LEFT JOIN Jednostki J ON J.idn = T.jednostka LEFT JOIN TowrPo P ON P.idntowr = T.GUID "
                 "AND (P.ilosc <> 0 OR P.zamowiono <> 0 OR P.zamowiono_OO <> 0 OR P.zarezerwowano <> 0 OR " +
                 MinimumStock + " > 0) AND " + DSlowniki->ShlMagazyny.Condition("P.magazyn") +
                 " LEFT JOIN Magazyny M ON M.IdnMagazynu = P.magazyn ORDER BY chosen.lp, P.magazyn"));
}

/// A count is made in one warehouse, of all that has ever lain there. The day is filled in by hand; what is dated later
/// than today does not lie there yet.
bool TRTowrPresentRep::OpenGoodsSheet()
{
    TFlatCDSShell warehouses({"SELECT IdnMagazynu, Opis FROM Magazyny WHERE IdnMagazynu IN (?) ORDER BY 1",
                              QVariantList{QVariant(WarehousesOfUser(rlView))}});
    warehouses.KeyFieldName = "IdnMagazynu";
    warehouses.FieldDefs() = {Col("IdnMagazynu", "Nr", 4), Col("Opis", "Magazyn", 34)};
    warehouses.Reopen();
    if (!EDBChoiceExecute("Wybierz magazyn do spisu", warehouses) || !warehouses.HasRecords())
        return false;
    FValues["V_DataWykonania"] = Dots;
    FValues["V_NumerMagazynu"] = warehouses["Opis"]->AsString();
    ListGoods("t_towr", icAllRows);
    return HasPositionsToPrint(
        OpenRows({"SELECT chosen.lp, T.symbol, T.Nazwa, J.Nazwa AS JednostkaNazwa, P.ilosc - IFNULL("
                  "(SELECT SUM(M.ilosc) FROM oppo_mag M WHERE M.idntowr = T.GUID AND M.magazyn = P.magazyn "
                  "AND M.datawplywu > CURRENT_DATE), 0) AS ilosc FROM t_towr chosen "
                  "JOIN TowrNg T ON T.GUID = chosen.GUID JOIN TowrPo P ON P.idntowr = T.GUID AND P.magazyn = ? "
                  "LEFT JOIN Jednostki J ON J.idn = T.jednostka ORDER BY chosen.lp",
                  warehouses.KeyValue()}));
}

bool TRTowrPresentRep::OpenAssetsSheet()
{
    FValues["V_DataWykonania"] = Dots;
    ListGoods("t_towr", icAllRows);
    return HasPositionsToPrint(OpenRows(
        "SELECT chosen.lp, T.symbol, T.Nazwa, J.Nazwa AS JednostkaNazwa, T.st_ilosc AS ilosc FROM t_towr chosen "
        "JOIN TowrNg T ON T.GUID = chosen.GUID LEFT JOIN Jednostki J ON J.idn = T.jednostka "
        "WHERE T.usluga = 5 ORDER BY chosen.lp"));
}

bool TRTowrPresentRep::OpenDocumentSheet()
{
    const QVariantList document = SqlWork->GetRowValues({"SELECT N.datawystaw, M.Opis FROM opng N LEFT JOIN Magazyny M "
                                                         "ON M.IdnMagazynu = N.zmagazynu WHERE N.GUID = ?",
                                                         GetObjectKeyText()});
    FValues["V_DataWykonania"] = document.value(0).toDate().toString(Qt::ISODate);
    FValues["V_NumerMagazynu"] = document.value(1).toString();
    return HasPositionsToPrint(
        OpenRows({"SELECT O.LP AS lp, T.symbol, T.Nazwa, J.Nazwa AS JednostkaNazwa, O.iloscbylo AS ilosc FROM oppo O "
                  "LEFT JOIN TowrNg T ON T.GUID = O.idntowr LEFT JOIN Jednostki J ON J.idn = O.Jednostka "
                  "WHERE O.idnoper = ? ORDER BY T.symbol, O.LP",
                  GetObjectKeyText()}));
}

bool TRTowrPresentRep::OpenAlerts()
{
    if (SourceShell)
        AddReportData("frxDBUniversalOne", SourceShell->GetDataSet());
    return !SourceShell.isNull();
}

/// The form by which the money for a parcel comes back to the company's first account in its own currency.
bool TRTowrPresentRep::OpenParcel()
{
    const TClientDataSet &parcel = OpenRows({"SELECT * FROM PaczkiNg WHERE GUID = ?", GetObjectKeyText()});
    if (!HasDataToPrint(parcel))
        return false;
    const TDecimal fee = parcel["Oplata"]->AsDecimal().Abs();
    const QString account =
        SqlWork->GetStringValue("SELECT Konto FROM banki WHERE nieaktywna = 0 AND Waluta = 0 ORDER BY Idn LIMIT 1");
    FValues.insert({{"V_Telefon", OwnerApp.Phone},
                    {"V_Adres", OwnerApp.Street},
                    {"V_Nazwa", OwnerApp.Name},
                    {"V_Kod", OwnerApp.PostalCode},
                    {"V_Miasto", OwnerApp.City},
                    {"V_NazwaAdres", QString(OwnerApp.Name + "\r\n" + OwnerApp.Street)},
                    {"V_NrKonta", account.split("", Qt::SkipEmptyParts).join(u' ')},
                    {"V_KwotaSlownie", fee == 0 ? QString() : AmountOnPaper("zł.", fee)}});
    return true;
}

bool TRTowrPresentRep::OpenHerd()
{
    return HasDataToPrint(OpenRows({"CALL hodowla_print('KsiegaRejestracjiBydla', ?, '', '')", GetObjectKeyText()}));
}

// Fixed assets

static TSqlText FixedAssetCall(const QString &action, const QString &key)
{
    return {"CALL fr_kelt_ST(?, ?, '', '', '', '', '', '')", action, key};
}

bool TRTowrPresentRep::OpenAssetCard()
{
    return HasDataToPrint(OpenRows(FixedAssetCall("KARTA1_NAGLOWEK", GetObjectKeyText()), "frxDBKartaKS"));
}

bool TRTowrPresentRep::OpenAssetHistory()
{
    OpenReportData("frDBTowrCallValue2", FixedAssetCall("KARTA1_DANE", GetObjectKeyText()));
    return HasDataToPrint(OpenRows(FixedAssetCall("KARTA1_NAGLOWEK", GetObjectKeyText()), "frDBTowrCallValue"));
}

bool TRTowrPresentRep::OpenAssetStickers()
{
    const QString action = IsScenario("ST_NALEPKI") ? "ST_NALEPKI" : "ST_NALEPKI_SERYJNIE";
    return HasPositionsToPrint(OpenRows(FixedAssetCall(action, GetObjectKeyText())));
}

bool TRTowrPresentRep::OpenAssetLabel()
{
    return HasDataToPrint(
        OpenRows({"CALL fr_pr_ST('MetkaST', ?, '', '', '')", GetObjectKeyText()}, "frDBTowrCallValue"));
}

bool TRTowrPresentRep::OpenAssetLabels()
{
    ListGoods("tmp_prn", icNothing);
    return HasDataToPrint(OpenRows("CALL fr_pr_ST('MetkiST', '', '', '', '')", "frDBTowrCallValue"));
}
