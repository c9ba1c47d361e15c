#include "R_STZTMGPresentRep.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"

static const TSetting<QString> CompanyCountry("DaneFirmy", "Kraj", "PL");
static const TSetting<bool> HeaderFromServer("Wydruki", "STZM_NG CALL", false);
static const TSetting<bool> OrdersFromServer("Wydruki", "Zapytania do wydrukow ZM CALL", false);
static const TSetting<bool> ProductionFromServer("Wydruki", "Zapytania do wydrukow ZP CALL", false);
static const TSetting<QString> OrderOfPositions("Wydruki\\FV", "Sortowanie pozycji dokumentu FV", "P.Lp");
static const TSetting<bool> AllowsNoPositions("Wydruki", "Dopuszczaj_zerowe_pozycje_na_wydrukach", false);
static const TSetting<bool> PrintsUnchanged("Wydruki", "Pokaz_wszystkie_pozycje_korekty", false);
static const TMemoSetting
    ChangedPositions("Wydruki", "Having_pozycji_wydruku_korekty",
                     " HAVING ilosc<>ilosc_jest or (idnvat<>idnvat_jest and wartvat<>wartvat_jest) or "
                     "cenabrt<>cenabrt_jest or wartbrt_jest<>wartbrt or pkwiu_bylo <> pkwiu_jest or "
                     "wartnetWal_jest<>wartnetWal or towrnazwa_jest<>towrnazwa_bylo or Jednostka<>Jednostka_bylo ");
static const TSetting<QString> OrderOfCorrections("", "Wydruk_korekt_wymus_sortowanie_cds", "Lp");
static const TMemoSetting OwnPositions("Wydruki", "CALL_Wydruk_OP", "");
static const TSetting<bool> ShowsPostings("Wydruk", "Konta_Na_FV_Widoczne", false);
static const TMemoSetting OwnPostings("Wydruk", "Dekretka_FV_SQL", "");

bool TRSTZTMGPresentRep::IsWithoutGoods() const
{
    const TDocGroup group = KindGroup(FDocument.Kind);
    return group == dgOtherSales || group == dgOtherPurchases || group == dgInternal;
}

/// Rows that few templates want are read when one asks for them. Those that a section brings go before them.
void TRSTZTMGPresentRep::OpenMore()
{
    const QString key = GetObjectKeyText();
    const auto offer = [&](const QString &name, const TSqlText &sql) {
        std::unique_ptr<TClientDataSet> &rows = FOnDemand[name];
        rows = SqlWork->NewClientDataSet();
        rows->SetCommandText(sql);
        AddReportData(name, rows.get());
    };
    const auto call = [&](const QString &action) {
        return TSqlText("CALL fr_kelt_OP(?, ?, ?, '', 0, '', '', '', '')", (FDocument.IsOrder ? "ZM_" : "OP_") + action,
                        key, Scenario);
    };
    for (const auto &[name, action] : {std::pair("frOPNgCall", "NG_DEFAULT"),
                                       {"frOPPoCall", "PO_DEFAULT"},
                                       {"frOPVatCall", "NG_VAT"},
                                       {"frOPDekrCall", "NG_DEKRETKA"},
                                       {"frOPZaleglosciCall", "NG_ZALEGLOSCI"},
                                       {"frOPNgSpec1Call", "NG_SPEC1"},
                                       {"frOPNgSpec2Call", "NG_SPEC2"},
                                       {"frOPNgSpec3Call", "NG_SPEC3"}})
        offer(name, call(action));
    offer("frDBDekretka",
          "SELECT '' AS symbol_fmt, '' AS strona, 0 AS kwota FROM DUAL WHERE FALSE"); // without postings
    // What an advance was paid for. The tax of an order is that of its rates, not the sum of its lines.
    const TSqlText orders("(SELECT GUID "
                          "FROM JSON_TABLE(_Orders_Of_Document(?), "
                          "'$[*]' COLUMNS (GUID char(38) COLLATE utf8mb4_polish_ci PATH '$')) o)",
                          key);
    offer("frxDBZamowione",
          "SELECT z.* FROM v_print_zmpo z WHERE z.usluga <> 8 AND z.idnNG IN " + orders + " ORDER BY z.nrzamw, z.LP");
    offer("frxDBWartoscZamowien", "SELECT * "
                                  "FROM (SELECT SUM(netto_dok) AS netto, SUM(vat_dok) AS vat, "
                                  "SUM(brutto_dok) AS brutto FROM v_print_zmng WHERE GUID IN " +
                                      orders + ") n WHERE netto IS NOT NULL");
    // And what an order wants to be paid in advance
    offer(
        "frxDBZaliczkiZamowienia",
        {"SELECT * FROM v_print_zmpo WHERE idnNG = ? AND GUID NOT IN (SELECT GUID FROM v_zmpo_liczone WHERE idnNG = ?)",
         key, key});
    offer("frxDBSTNgWyrozniki", {"CALL kelt_oper_pres_tools('FV_Tab_Wyroz_dla_oper', ?, '', '', '', '')", key});
    constexpr int borrowed = 46, lent = 47;
    const bool isInternal = QSet{int(dkMM), int(dkRW), borrowed, lent}.contains(FDocument.Kind);
    const auto lists = [&](const char *positions, bool usually) {
        const QString setting =
            QString("%1_%2_%3_poz_aktywne").arg(FDocument.Kind).arg(FDocument.SubKind).arg(positions);
        return (isInternal ? SettingsRegistry->ReadBool(setting, usually, "Wydruki") : usually) ? "1" : "0";
    };
    offer("frDBSTZTMGCallValue", Scenario == "STPRN_RFV_Specyfikacja"
                                     ? TSqlText("CALL kelt_pr_specyfikacja('', ?, '', '', '', '')", key)
                                     : TSqlText("CALL fr_kelt_doc_serw('SERW1', ?, ?, ?, '')", key,
                                                lists("Anulowane", true), lists("Usuniete", false)));
    // Who gets what: a detail of each position (Link="guid_oppo=frDBPo.GUID")
    offer(
        "frxDBUniversalOneInstancje",
        FDocument.IsOrder
            ? TSqlText(
                  "SELECT P.GUID AS guid_oppo, CONCAT(O.Nazwisko, ' ', O.Imiona) AS osobaImieNazwisko, O.nazwa_dzialu, "
                  "'' AS kod_kreskowy, '' AS nr_seryjny, '' AS uwagi, '' AS opis, P.ilosc FROM zmpo P "
                  "JOIN osoby O ON O.GUID = P.osobaGUID WHERE P.idnNG = ? ORDER BY O.Nazwisko, O.Imiona",
                  key)
            : TSqlText("SELECT I.guid_oppo, CONCAT(O.Nazwisko, ' ', O.Imiona) AS osobaImieNazwisko, "
                       "O.nazwa_dzialu, T.kod_kreskowy, T.nr_seryjny, T.uwagi, T.opis, I.ilosc "
                       "FROM oppo P JOIN oppo_instancje I ON I.guid_oppo = P.GUID "
                       "LEFT JOIN towrng_instancje T ON T.GUID = I.guid_instancji "
                       "LEFT JOIN osoby O ON O.GUID = I.osobaguid "
                       "WHERE P.idnoper = ? AND I.deleted = 0 AND I.ilosc <> 0 ORDER BY O.Nazwisko, O.Imiona",
                       key));
    // What has paid for the document, or what it paid for
    offer("frxDBUniversalTwo",
          {"SELECT O.rodzaj, "
           "CONCAT(OD.nazwa, ' ', COALESCE(NULLIF(O.nrdokkas, ''), NULLIF(O.nrdokfin, ''), O.nrraportu)) AS nr, "
           "ABS(R.kwotawal) AS kwotawal, O.datawystaw, ABS(R.kwota) AS kwota "
           "FROM rozrach R JOIN opng O ON O.GUID = R.idnoper2 JOIN operdoc OD ON OD.rodzaj = O.rodzaj "
           "WHERE R.idnoper = ? ORDER BY O.datawystaw, O.idn",
           key});
}

/// Statements that the printout's first section brings along, and the detailed list behind an invoice.
void TRSTZTMGPresentRep::OpenOwnCalls()
{
    if (Scenario.startsWith("R_CMR"))
        OpenConsignment();
    if (IsScenario("STPRN_RFV_Specyfikacja"))
        OpenSpecification();
    AnswerQuestion("transza_zamow", DialogOptionB.toString());
    if (IsScenario("STZTMGZM_FV_SPEC"))
        for (const int set : {1, 2})
            OpenCallValue(
                set, {"CALL fr_kelt_fv_spec(?, ?, '', '', '')", "SPEC" + QString::number(set), GetObjectKeyText()});
    for (int call = 1; call <= 4 && !Collector.Items.empty(); ++call) {
        const QString statement = Collector.Items.front().Params["CALL" + QString::number(call)];
        if (!statement.isEmpty())
            OpenCallValue(call, SectionStatement(statement));
    }
}

/// What a carrier takes over: of an invoice also the goods of its delivery notes, but no services.
void TRSTZTMGPresentRep::OpenConsignment()
{
    if (SourceShell)
        AddReportData("frxDBUniversalOne_OP", SourceShell->GetDataSet());
    const QString key = GetObjectKeyText();
    OpenCallValue(1, {"SELECT P.towrnazwa, P.Jednostka, P.pcn, SUM(P.ilosc) AS ilosc, SUM(P.waga) AS waga, "
                      "SUM(IF(P.ilewopakowaniu > 1, P.IleOpakowan, 0)) AS opakowan FROM v_print_packed P "
                      "WHERE P.idnoper = ? OR P.idnoperfin = ? "
                      "GROUP BY P.idntowr, P.towrnazwa, P.Jednostka, P.pcn HAVING ilosc <> 0 "
                      "ORDER BY MIN(P.data_wz), MIN(P.idn_wz), MIN(P.LP)",
                      key, key});
    OpenCallValue(2, {"SELECT c.*, (SELECT CONCAT(NAZWA, ' (', idn_kraju, ')') FROM Kraje WHERE idn_kraju = ?) AS kraj "
                      "FROM v_print_consignment c WHERE c.GUID = ?",
                      CompanyCountry(), key});
}

/// What an invoice is packed of. Whoever prints it looks the positions over first, and gets them by colour.
void TRSTZTMGPresentRep::OpenSpecification()
{
    const QString key = GetObjectKeyText();
    if (!IsNoDialog()) {
        TFlatCDSShell positions(
            {"SELECT GUID, LP, towrsymb, towrnazwa, info, pcn, ilosc, Jednostka, waga, nr_wz FROM v_print_oppo "
             "WHERE idnoper = ? OR idnWZ = ? ORDER BY data_wz, idn_wz, LP, GUID",
             key, key});
        positions.FieldDefs() = {
            Col("LP", "Lp.", 4),         Col("towrsymb", "Symbol", 16), Col("towrnazwa", "Nazwa", 40),
            Col("info", "Info", 14),     Col("pcn", "Kod CN", 12),      Quantity("ilosc", "Ilość"),
            Col("Jednostka", "J.m.", 6), Quantity("waga", "Waga"),      Col("nr_wz", "Nr WZ", 16)};
        positions.Reopen();
        if (!EDBChoiceExecute("Wszystkie pozycje dokumentu", positions, {.Size = QSize(1150, 420)}))
            throw EAbort();
    }
    OpenCallValue(1, {"CALL kelt_pr_specyfikacja(?, ?, '', '', '', '')", IsNoDialog() ? "" : "TOLMIR_KOLOR", key});
}

/// A printout that is about no document at all brings its rows in its sections.
bool TRSTZTMGPresentRep::OpenDocument()
{
    if (const auto opened = OpenStatement())
        return *opened;
    OpenOwnCalls();
    const QString key = GetObjectKeyText();
    if (key.isEmpty())
        return true;
    TSqlText header("SELECT * FROM v_print_opng WHERE GUID = ?", key);
    if (FDocument.IsOrder && FDocument.Kind == dkZlecenieProdukcyjne && ProductionFromServer())
        header = {"CALL fr_kelt_ZP('ZP_ALL_NG_DEFAULT', ?, ?, '', '', '', '')", key, Scenario};
    else if (FDocument.IsOrder && OrdersFromServer())
        header = {"CALL fr_kelt_ZM('0', 'ZM_ALL_NG_DEFAULT', ?, ?, '', '', '')", key, Scenario};
    else if (FDocument.IsOrder)
        header = {"SELECT * FROM v_print_zmng WHERE GUID = ?", key};
    else if (HeaderFromServer())
        header = {"CALL fr_kelt_OP('OP_NG_DEFAULT', ?, ?, '', 0, '', '', '', '')", key, Scenario};
    if (!OpenHeader(header))
        return false;
    if (FDocument.IsOrder && FDocument.Amount("kurs").IsZero())
        DBScreenApp->ShowMessage("Kurs waluty jest zerowy - proszę poprawić!");
    if (FDocument.IsOfMoney()) {
        if (!FDocument.Amount("CKwota").IsZero())
            return true;
        DBScreenApp->ShowInfo("Ten dokument jest zerowy");
        return false;
    }
    OpenVatTable();
    if (IsScenario("STZTMGZM_CERTYFIKAT"))
        return OpenCertificate();
    if (FDocument.IsCorrection())
        OpenCorrectedPositions();
    if (!(FDocument.IsOrder ? OpenOrderPositions() : OpenPositions()) && !HasPositions())
        return false;
    OpenPostings();
    return true;
}

bool TRSTZTMGPresentRep::OpenPositions()
{
    QString order = FDocument.Kind == dkRW ? SettingsRegistry->ReadString("Sortowanie pozycji dokumentu RV",
                                                                          "P.towrsymb, P.Lp", "Wydruki\\FV")
                                           : OrderOfPositions();
    const bool ofNotes = FDocument.Number("FVRUdoWZ") != 0,
               corrects = KindGroup(FDocument.Kind) == dgWarehouse && !FDocument.Text("KorektaGUID").isEmpty();
    if (ofNotes && order.startsWith("P.Lp", Qt::CaseInsensitive)) // each note begins with the first
        order.prepend("P.data_wz, P.idn_wz, ");
    const QString own = OwnPositions();
    TClientDataSet &positions = OpenReportData(
        "frDBPo", !own.isEmpty() ? SectionStatement(own)
                                 : TSqlText("SELECT P.* "
                                            "FROM v_print_oppo P "
                                            "WHERE (P.usluga <> 2 OR P.wartnet <> 0) "
                                            "AND (P.opakowanie_zwrotne = 0 OR _Prints_Packaging(?)) AND ",
                                            GetObjectKeyText()) +
                                       (ofNotes || corrects ? "(P.ilosc <> 0 OR P.wartnet <> 0) AND " : "") +
                                       (ofNotes ? "P.idnoperfin" : "P.idnoper") +
                                       TSqlText(" = ? ORDER BY ", GetObjectKeyText()) + TSqlText(order) + ", P.GUID");
    FDocument.Positions = &positions;
    if (positions.IsEmpty() && IsWithoutGoods())
        OpenDescription(positions);
    HideCosts(positions);
    if (own.isEmpty() && OPNGInfo.DokDrukowacGrupujac() &&
        !QSet{int(dkParagon), int(dkRachunek)}.contains(FDocument.Kind) &&
        (KindGroup(FDocument.Kind) == dgSales || FDocument.Kind == dkWZ))
        GroupByGoods();
    FDocument.SingleGoods = positions.SavePoint();
    ShowUnder({"frDBPoCall", "frxDBCertyfPo"}, positions);
    return !positions.IsEmpty();
}

/// What was sold without a list of goods stands in the header: a line for each rate.
void TRSTZTMGPresentRep::OpenDescription(TClientDataSet &positions)
{
    positions.Close();
    positions.SetCommandText(TSqlText(
        "SELECT N.GUID, 1 AS LP, 1 AS usluga, '' AS towrsymb, "
        "IFNULL(NULLIF(N.opis, ''), N.dotyczy) AS towrnazwa, '' AS pkwiu, 1 AS ilosc, '' AS Jednostka, "
        "0 AS rabat, v.*, v.wartnet AS cenanet, v.wartnet AS CenaNetWalzRab, v.wartbrt AS cenabrt "
        "FROM opng N "
        "JOIN (SELECT t.idnoper, t.IdVatOrder, t.Stawka AS VatStr, IF(n.kurs <> 1, t.NettoWal, t.Netto) AS wartnet, "
        "IF(n.kurs <> 1, t.VatWal, t.Vat) AS wartvat, IF(n.kurs <> 1, t.BruttoWal, t.Brutto) AS wartbrt "
        "FROM v_print_vat t JOIN opng n ON n.GUID = t.idnoper WHERE t.idnoper = ?) v ON v.idnoper = N.GUID "
        "ORDER BY v.IdVatOrder",
        GetObjectKeyText()));
    positions.Open();
}

/// And what a correction of such a sale changes.
static TSqlText CorrectedDescription(const QString &document)
{
    return {"SELECT N.GUID, 1 AS LP, 1 AS usluga, '' AS towrsymb, D.opis AS towrnazwa, "
            "D.opis AS towrnazwa_jest, D.opis AS towrnazwa_bylo, '' AS pkwiu_jest, '' AS pkwiu_bylo, "
            "0 AS rabat_jest, 0 AS rabat_bylo, '' AS Jednostka, '' AS Jednostka_bylo, "
            "1 AS ilosc_bylo, 1 AS ilosc_jest, 0 AS ilosc_zmiana, v.*, v.wartnet_bylo AS cenanet_bylo, "
            "v.wartnet_bylo + v.wartnet_zmiana AS cenanet_jest, v.wartbrt_bylo AS cenabrt_bylo, "
            "v.wartbrt_bylo + v.wartbrt_zmiana AS cenabrt_jest, v.wartnet_bylo + v.wartnet_zmiana AS wartnet_jest, "
            "v.wartvat_bylo + v.wartvat_zmiana AS wartvat_jest, v.wartbrt_bylo + v.wartbrt_zmiana AS wartbrt_jest "
            "FROM opng N JOIN opng D ON D.GUID = N.KorektaGUID JOIN (SELECT k.GUID AS idnoper, r.IdOrder, "
            "_Print_Rate(r.ID, r.shortname) AS VatStr_bylo, _Print_Rate(r.ID, r.shortname) AS VatStr_jest, "
            "SUM(IF(c.GUID = k.GUID, 0, IF(c.kurs <> 1, t.NettoWal, t.netto))) AS wartnet_bylo, "
            "SUM(IF(c.GUID = k.GUID, 0, IF(c.kurs <> 1, t.VatWal, t.vat))) AS wartvat_bylo, "
            "SUM(IF(c.GUID = k.GUID, 0, IF(c.kurs <> 1, t.BruttoWal, t.brutto))) AS wartbrt_bylo, "
            "SUM(IF(c.GUID <> k.GUID, 0, IF(c.kurs <> 1, t.NettoWal, t.netto))) AS wartnet_zmiana, "
            "SUM(IF(c.GUID <> k.GUID, 0, IF(c.kurs <> 1, t.VatWal, t.vat))) AS wartvat_zmiana, "
            "SUM(IF(c.GUID <> k.GUID, 0, IF(c.kurs <> 1, t.BruttoWal, t.brutto))) AS wartbrt_zmiana "
            "FROM opng k JOIN opng c ON c.GUID IN (k.GUID, k.KorektaGUID) OR c.KorektaGUID = k.KorektaGUID "
            "AND c.deleted = 0 AND c.idn < k.idn JOIN opng_vat t ON t.idnoper = c.GUID "
            "JOIN v_erp_vat r ON r.ID = t.idVat WHERE k.GUID = ? AND k.KorektaGUID <> '' GROUP BY r.ID "
            "HAVING wartnet_zmiana <> 0 OR wartvat_zmiana <> 0) v ON v.idnoper = N.GUID ORDER BY v.IdOrder",
            document};
}

/// The order's services that a certificate for fire extinguishers is given for.
bool TRSTZTMGPresentRep::OpenCertificate()
{
    TClientDataSet &rows = OpenReportData(
        "frxDBCertyfPo",
        {"SELECT c.towrnazwa, SUM(P.ilosc) AS Ilosc, IFNULL(MAX(k.valuex), '') AS wystawil "
         "FROM (SELECT 1 AS lp, 'przegląd gaśnic proszkowych ' AS towrnazwa, 'S.GP[0-9a-z-]+' AS wzorzec "
         "UNION ALL SELECT 2, 'przegląd gaśnic śniegowych ', 'S.GS[0-9a-z-]+' UNION ALL SELECT 3, "
         "'przegląd gaśnic pianowych ', 'S.GW[0-9a-z-]+' UNION ALL SELECT 4, 'przegląd agregatów ', '^S[.](ASL|AP)' "
         "UNION ALL SELECT 5, 'przegląd systemu gaśniczego ', '^S[.](ALS|SUG)' "
         "UNION ALL SELECT 6, 'przegląd czystego urządzenia gaśniczego ', '^S[.]CUG' "
         "UNION ALL SELECT 7, 'przegląd gaśnicy halonowej  FE 36 ', '^S[.]GH') c "
         "JOIN v_print_zmpo P ON P.idnNG = ? AND P.towrsymb RLIKE c.wzorzec "
         "LEFT JOIN (SELECT klucz, MAX(valuex) AS valuex FROM katcols "
         "WHERE typ = 1 AND colnr = 1 AND klucz <> 0 GROUP BY klucz) k ON k.klucz = P.kat5 " // a name for each year
         "GROUP BY c.lp, c.towrnazwa HAVING Ilosc > 0 ORDER BY c.lp",
         GetObjectKeyText()});
    if (rows.IsEmpty())
        DBScreenApp->ShowHelpMessage("W dokumencie nie znaleziono pozycji wymagającej certyfikowania.",
                                     "HELP_ZM_Certyfikat");
    return !rows.IsEmpty();
}

/// Rows with the same key become the first of them, with their sums.
static void JoinRows(TClientDataSet &rows, const std::function<QString()> &key)
{
    static const QStringList sums{"ilosc",      "wartnet",    "wartvat",    "wartbrt", "wartnetpln", "wartvatpln",
                                  "wartbrtpln", "wartnetWal", "wartbrtWal", "waga",    "wartmag"};
    struct TGroup
    {
        QString First;
        QList<TDecimal> Sums = QList<TDecimal>(sums.size());
        int Rows = 0;
    };
    QHash<QString, TGroup> groups;
    ReadEachRow(rows, [&] {
        TGroup &group = groups[key()];
        if (++group.Rows == 1)
            group.First = rows["GUID"]->AsString();
        for (int i = 0; i < sums.size(); ++i)
            group.Sums[i] += rows[sums[i]]->AsDecimal();
    });
    ForEachRow(rows, [&] {
        const TGroup &group = groups[key()];
        if (group.First != rows["GUID"]->AsString())
            return rows.Delete();
        if (group.Rows == 1)
            return;
        rows.Edit();
        for (int i = 0; i < sums.size(); ++i)
            rows[sums[i]]->SetValue(QVariant::fromValue(group.Sums[i]));
    });
    rows.First();
}

/// Positions of the same goods at the same terms become one.
void TRSTZTMGPresentRep::GroupByGoods()
{
    TClientDataSet &rows = *FDocument.Positions;
    static const QStringList terms{"idntowr", "towrnazwa", "cenanet", "rabat", "idnvat", "grp_GUID"};
    JoinRows(rows, [&] {
        QStringList own;
        for (const QString &term : terms)
            own += rows[term]->AsString();
        return own.join(QChar(1));
    });
}

/// The customer sees the clerk's groups, each as one position; the storeman sees the goods.
void TRSTZTMGPresentRep::ShowGroups(bool wanted)
{
    TClientDataSet *const positions = FDocument.Positions;
    if (!positions || !positions->FindField("grp_GUID") || FDocument.Kind == dkZlecenieProdukcyjne)
        return;
    TClientDataSet &rows = *positions;
    rows.SetSavePoint(FDocument.SingleGoods);
    if (!wanted)
        return rows.First();
    JoinRows(rows, [&] { return rows[rows["grp_GUID"]->AsString().isEmpty() ? "GUID" : "grp_GUID"]->AsString(); });
    ForEachRow(rows, [&] {
        if (rows["grp_GUID"]->AsString().isEmpty())
            return;
        const TDecimal quantity = rows["grp_Ilosc"]->AsDecimal();
        const auto price = [&](const char *value) {
            constexpr int places = 4;
            return quantity.IsZero() ? TDecimal() : rows[value]->AsDecimal().DividedBy(quantity, places);
        };
        const std::pair<const char *, QVariant> values[]{{"towrsymb", rows["grp_TowrSymb"]->Value()},
                                                         {"towrnazwa", rows["grp_TowrNazwa"]->Value()},
                                                         {"Jednostka", rows["grp_JednostkaStr"]->Value()},
                                                         {"ilosc", QVariant::fromValue(quantity)},
                                                         {"rabat", 0},
                                                         {"cenanet", QVariant::fromValue(price("wartnet"))},
                                                         {"CenaNetWalzRab", QVariant::fromValue(price("wartnet"))},
                                                         {"cenabrt", QVariant::fromValue(price("wartbrt"))}};
        rows.Edit();
        for (const auto &[name, value] : values)
            rows[name]->SetValue(value);
        if (!FDocument.Number("Przeliczenie_B_N")) { // as the table of VAT counts it, and not grosz by grosz
            const TDecimal net = rows["wartnet"]->AsDecimal(), tax = (net * rows["Vat_Value"]->AsDecimal()).Rounded(2);
            rows["wartvat"]->SetValue(QVariant::fromValue(tax));
            rows["wartbrt"]->SetValue(QVariant::fromValue(net + tax));
        }
    });
}

bool TRSTZTMGPresentRep::OpenOrderPositions()
{
    const QString key = GetObjectKeyText(), part = Params["Transza"];
    TSqlText sql("SELECT * "
                 "FROM v_print_zmpo "
                 "WHERE idnNG = ? AND opakowanie_zwrotne = 0 "
                 "AND GUID IN (SELECT GUID FROM v_zmpo_liczone WHERE idnNG = ?)",
                 key, key);
    if (FDocument.Kind == dkZlecenieProdukcyjne && ProductionFromServer())
        sql = {"CALL fr_kelt_ZP('ZP_ALL_PO_DEFAULT', ?, ?, ?, '', '', '')", key, Scenario, part};
    else if (OrdersFromServer())
        sql = {"CALL fr_kelt_ZM('0', 'ZM_ALL_PO_DEFAULT', ?, ?, ?, '', '')", key, Scenario, part};
    else
        sql += (part.isEmpty() ? TSqlText() : TSqlText(" AND transza_zamow = ?", part.toInt())) +
               (Params["KatCol0"].isEmpty() ? TSqlText() : TSqlText(" AND kat5 = ?", Params["KatCol0"].toInt())) +
               (FDocument.Kind == dkZlecenieProdukcyjne ? " ORDER BY MagTyp, LP, GUID" : " ORDER BY LP, GUID");
    TClientDataSet &positions = OpenReportData("frDBPo", sql);
    FDocument.Positions = &positions;
    FDocument.SingleGoods = positions.SavePoint();
    ShowUnder({"frDBPoCall", "frxDBCertyfPo"}, positions);
    return !positions.IsEmpty();
}

/// What each position was, and what it is now.
bool TRSTZTMGPresentRep::OpenCorrectedPositions()
{
    SqlWork->ExecSQL({"CALL fr_kelt_korekta(?)", GetObjectKeyText()});
    SqlWork->ExecSQL({"CALL fr_kelt_korekta_grup(?)", GetObjectKeyText()});
    TClientDataSet &rows = OpenReportData(
        "frxDBSTPoCorr", "SELECT * FROM t_print_korekta" +
                             TSqlText(PrintsUnchanged() ? QString() : ChangedPositions()) + " ORDER BY LP, GUID");
    if (rows.IsEmpty() && IsWithoutGoods()) {
        rows.Close();
        rows.SetCommandText(CorrectedDescription(GetObjectKeyText()));
        rows.Open();
    }
    rows.SetIndexFieldNames(OrderOfCorrections());
    FDocument.Corrections = &rows;
    ShowUnder({"frxDBSTPoCorrCall"}, rows);
    return !rows.IsEmpty();
}

/// A document that never has positions is told by its table of VAT.
bool TRSTZTMGPresentRep::HasPositions()
{
    if (AllowsNoPositions() || IsWithoutGoods() || KindGroup(FDocument.Kind) == dgEstimates ||
        std::ranges::any_of(Collector.Items,
                            [](const TFRCollectorItem &item) { return item.Params.IsOn("IgnoreEmptyPo"); }))
        return true;
    DBScreenApp->ShowWarning("Niniejszy dokument nie zawiera pozycji.\nOperacja wydruku została anulowana.");
    return false;
}

void TRSTZTMGPresentRep::OpenVatTable()
{
    TClientDataSet &rows = OpenReportData(
        "frDBVat", {"SELECT * FROM v_print_vat WHERE idnoper = ? ORDER BY IdVatOrder", GetObjectKeyText()});
    rows.First();
}

/// How the accountant books it, on the company's own copies.
void TRSTZTMGPresentRep::OpenPostings()
{
    constexpr int shortest = 4;
    QString own = OwnPostings();
    if (FDocument.IsOrder || (!ShowsPostings() && own.size() < shortest))
        return;
    if (own.size() >= shortest)
        OpenReportData("frDBDekretka",
                       SectionStatement(own.replace("[_idnoper_]", "[GUID]").replace("[_GUID_]", "[GUID]")));
    else
        OpenReportData("frDBDekretka",
                       {"SELECT IFNULL(_Account_Text(k.kontofk, N.datawystaw), 'b/d') AS symbol_fmt, 'WN' AS strona, "
                        "N.brutto AS kwota FROM opng N LEFT JOIN kontrah k ON k.GUID = N.KontrGUID WHERE N.GUID = ? "
                        "UNION ALL "
                        "SELECT '2212', 'MA', vat FROM opng WHERE GUID = ?",
                        GetObjectKeyText(), GetObjectKeyText()});
    FDocument.HasPostings = true;
}
