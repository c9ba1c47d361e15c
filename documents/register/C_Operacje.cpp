#include "C_Operacje.h"

#include "OperacjeColumns.h"
#include "documents/engine/C_DocTexts.h"
#include "documents/guards/C_DocumentLock.h"
#include "documents/guards/C_EditGuards.h"
#include "framework/data/JSql.h"
#include "framework/data/Rights.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"
#include "shell/start/TDVerolan.h"

static const TSetting<bool> ListsCorrespondence("", "ZPNN_widoczne_w_operacjach", true);
static const TSetting<bool> FindsAccountsInEntries("", "Kartoteka_operacji_filtracja_wg_zapisow", false);

// Who sees what

TFilterItem DocumentKindFilter(const QString &field, const TDocGroups &groups)
{
    QVariantList numbers;
    for (const TDocGroup group : groups)
        numbers += int(group);
    return NumberFilter(field, "Rodzaj dokumentu",
                        {"SELECT rodzaj AS idn, CONCAT(nazwa, '  ', opis) AS nazwa "
                         "FROM operdoc "
                         "WHERE valid = 1 AND grupa IN (?) ORDER BY grupa, rodzaj",
                         numbers});
}

bool SeesProfit()
{
    return HasRights(ProfitRights);
}

namespace {

/// Goods that move within the company bear no VAT, whatever their positions say.
TSqlText IfTaxed(const TSqlText &amount)
{
    const auto staysWithin = [](const TDocKindRec &kind) { return kind.Group == dgWarehouse && !kind.IsNote(); };
    return "IF(" + IsKindThat(staysWithin, "O") + ", NULL, " + amount + ")";
}

TColumnDef BlankForZero(TColumnDef amount)
{
    return amount.Format(MoneyFormat).ZeroAs(" ");
}

TSqlText DocumentsOfView(int view)
{
    switch (view) {
    case ovActive:
        return "O.`status` = 0";
    case ovFinished:
        return "O.`status` & 7 > 0";
    case ovNotInvoiced:
        // A correction's quantities count with the document that it corrects.
        return IsKindThat(&TDocKindRec::IsNote, "O") + " AND O.KorektaGUID = '' AND " + WaitsForInvoice;
    default:
        return {};
    }
}

/// An invoice holds also the positions of its delivery notes. Each side is asked for itself: with OR the server would
/// read all positions of the company for every document.
TFilterItem AmongPositions(const TFilterItem &filter)
{
    const auto own = Among(filter, "oppo P WHERE P.idnoper = O.GUID").OnCustomSQLStatement,
               invoiced = Among(filter, "oppo P WHERE P.idnoperfin = O.GUID").OnCustomSQLStatement;
    TFilterItem either = filter;
    either.OnCustomSQLStatement = [own, invoiced](const TFilterItem &item, TSqlText &condition) {
        if (condition.IsEmpty())
            return;
        TSqlText other = condition;
        own(item, condition);
        invoiced(item, other);
        condition = "(" + condition + (item.Neg ? " AND " : " OR ") + other + ")";
    };
    return either;
}

QString AccountSymbolSQL()
{
    return FindsAccountsInEntries() ? "(SELECT GROUP_CONCAT(PP.symbol_fmt) "
                                      "FROM plankont PP JOIN zapisy Z ON PP.symbol = Z.konto AND PP.Rok = Z.rok "
                                      "WHERE Z.idnoper = O.GUID)"
                                    : "IFNULL((SELECT PP.symbol_fmt FROM plankont PP "
                                      "WHERE PP.symbol = O.kontofk AND O.kontofk <> '' LIMIT 1), '')";
}

} // namespace

// The register

TShellOperacje::TShellOperacje() : TPeriodRegisterShell(siSprzedaz, "Operacja", "datawplywu")
{
    SetupShell(kmList, "O", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
    DefineColumns();
    GetDataSet()->SetIndexFieldNames("datawplywu;idn");
    DefineConditions();
}

/// The company names the usual ones; several at once are told by their bits.
static void StatusGetText(TField *name, QString &text, bool)
{
    text = name->IsNull() ? DocumentStatusText((*name->DataSet())["status"]->AsInteger()) : name->AsString();
}

void TShellOperacje::DefineColumns()
{
    FieldDefs() = {
        Col("Dokument", "Dokument...", 9).Frozen(),
        Col("Numer", "Numer", 16).Frozen(),
        Col("datawplywu", "Wydanie, wpływ"),
        Col("KontrSymbol", "Kontrahent", 13),
        Money("netto", "Netto").Sum(),
        Money("vat", "VAT", 11).Sum(),
        Money("brutto", "Brutto").Sum(),
        BlankForZero(Money("CPozostalo", "Do rozliczenia")).Sum(),
        Money("Zysk", "Zysk", 11).Sum(),
        Col("SymbolWaluty", "Waluta", 5),
        Col("Magazyny", "Magazyn", 9),
        Col("StatusStr", "Status", 13).OnGetText(StatusGetText),
        Col("nrdokmag", "Nr magazynowy", 14),
    };
    const std::vector<TRareColumn> rare = RareDocumentColumns();
    AddRareColumns(rare);
    for (const TRareColumn &one : rare)
        if (one.Column.Item.DisplayFormat == MoneyFormat)
            FRareAmounts += one.Column.Item.FieldName;
}

void TShellOperacje::DefineConditions()
{
    const auto day = [](const QString &field, const QString &label) {
        return Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    };
    const auto text = [](const QString &field, const QString &label) {
        return Filter(field, label).Flags({ffEqu, ffLike, ffLikeBegin}, ffLike);
    };
    const auto holds = [](const QString &name, const QString &condition, const QString &label) {
        return Filter('(' + condition + ')', label).Named(name).Flags({ffLogic});
    };
    const QString open = "O.nierozliczony > 0 AND O.rozrachunek = 1 AND O.Tymczasowa = 0";
    const TSqlText warehouses = "SELECT IdnMagazynu AS idn, Opis AS nazwa FROM Magazyny ORDER BY Opis";
    DefineFilters("cdsOperacje",
                  {
                      day("O.datawplywu", "Data wpływu"),
                      DocumentKindFilter("O.rodzaj"),
                      ContractorFilter("O.KontrGUID", "Kontrahent"),
                      text("O.nrdokfin", "Nr dok. finansowego"),
                      text("O.nrdokmag", "Nr dok. magazynowego"),
                      NumberFilter("O.zmagazynu", "Z magazynu", warehouses),
                      NumberFilter("O.domagazynu", "Do magazynu", warehouses),
                      AmongPositions(text("P.towrsymb", "Zawiera towar o symbolu")),
                      AmongPositions(text("P.towrnazwa", "Zawiera towar o nazwie")),
                      holds("nierozliczone", open, "Nierozliczone"),
                      holds("poterminie", open + " AND O.dataplatnosci < CURRENT_DATE", "Po terminie płatności"),
                      holds("tymczasowe", "O.Tymczasowa > 0", "Tymczasowe"),
                      day("O.datawystaw", "Data wystawienia"),
                      day("O.datasprzed", "Data sprzedaży"),
                      day("O.dataplatnosci", "Termin płatności"),
                      ContractorFilter("O.platnikGUID", "Płatnik"),
                      ContractorFilter("O.AkwizytorGUID", "Akwizytor", "akwizytor"),
                      CodeFilter("O.status", "Status", "OperStatus"),
                      CodeFilter("O.status_obieg", "Status obiegu", "STATUSY_OBIEGU"),
                      NumberFilter("O.sposobplatn", "Sposób płatności",
                                   "SELECT idn, " + PaymentName("platnosc") + " AS nazwa FROM platnosc ORDER BY 2"),
                      NumberFilter("O.Waluta", "Waluta",
                                   "SELECT IDN AS idn, Symbol AS nazwa FROM waluty ORDER BY IDN > 0, Symbol"),
                      NumberFilter("O.RV_Id", "Rejestr VAT", "SELECT idn, nazwa FROM rejestry_vat ORDER BY idn"),
                      text("O.nrwewn", "Nr wewnętrzny"),
                      text("O.opis", "Opis"),
                      text("O.idnuser", "Wystawił"),
                      text(AccountSymbolSQL(), "Konto").Named("konto"),
                      CategoryFilter(cctContractors, "O", 0),
                      CategoryFilter(cctContractors, "O", 1),
                      CategoryFilter(cctContractors, "O", 2),
                      CategoryFilter(cctContractors, "O", 3),
                      CategoryFilter(cctContractors, "O", 4),
                  });
}

QStringList TShellOperacje::Views()
{
    return {"Wszystkie", "Aktywne", "Wysł.,Zreal.,Anulow.", "WZ/PZ niezafakturowane"};
}

TSqlText TShellOperacje::GetDefaultSQL()
{
    FieldDefs().Protect(FRareAmounts, CostRights);
    FieldDefs().Protect({"Zysk", "Marza"}, ProfitRights);
    const QList<TSqlText> columns{
        "O.GUID, 0 AS Checked, O.rodzaj, O.grupaoper, O.`status`, O.nierozliczony, O.KontrGUID, O.platnikGUID, "
        "O.KorektaGUID, O.zmagazynu, O.domagazynu, O.Waluta, O.datawplywu, O.kontrsymbol AS KontrSymbol, O.nrdokmag",
        "(SELECT nazwa FROM operdoc WHERE rodzaj = O.rodzaj) AS Dokument",
        TSqlText(DocumentNumberSQL) + " AS Numer",
        SeenAmount(AsCorrected("IF(O.rodzaj = 9, O.ewidenc, O.netto - O.tabwartnetto13)"), "O") +
            " AS netto", // a transfer is worth its cost
        SeenAmount(IfTaxed("O.vat"), "O") + " AS vat",
        SeenAmount(IfTaxed("IF(O.rodzaj IN (33, 35), 0, O.brutto)"), "O") + " AS brutto",
        SeenAmount(OpenAmountSQL, "O") + " AS CPozostalo",
        ColumnSQL("Zysk", ProfitSQL()),
        "IFNULL((SELECT Symbol FROM waluty WHERE IDN = O.Waluta AND IDN <> 0), '') AS SymbolWaluty",
        // The goods of a correction go back to where they came from, wherever its header stands.
        TSqlText("COALESCE(IF(O.KorektaGUID <> '', (SELECT GROUP_CONCAT(DISTINCT ") + WarehouseSymbolSQL +
            " ORDER BY M.symbol SEPARATOR ', ') "
            "FROM oppo P JOIN Magazyny M ON M.IdnMagazynu = IF(P.domagazynu <> 0, P.domagazynu, P.zmagazynu) "
            "WHERE P.idnoper = O.GUID AND P.ilosc <> 0), NULL), "
            "CONCAT_WS(' → ', (SELECT " +
            WarehouseSymbolSQL +
            " FROM Magazyny M WHERE M.IdnMagazynu = O.zmagazynu), "
            "(SELECT " +
            WarehouseSymbolSQL + " FROM Magazyny M WHERE M.IdnMagazynu = O.domagazynu))) AS Magazyny",
        "(SELECT DisplayValue FROM slowniki_pierwotne "
        "WHERE Slownik_GUID = 'OperStatus' AND `Value` = CONCAT(O.`status`)) AS StatusStr",
    };
    return "SELECT " + TSqlText::Joined(columns, ", ") + RareColumnsSQL() + " FROM opng O";
}

TSqlText TShellOperacje::PrepareBaseSQL()
{
    const TSqlText visible = AddSQLWhere(TPeriodRegisterShell::PrepareBaseSQL(), VisibleDocuments("O"));
    return AddSQLWhere(AddSQLWhere(visible, DocumentsOfView(GetOpenParam())),
                       ListsCorrespondence() ? TSqlText() : TSqlText("O.rodzaj <> ?", int(dkZakupKancelarii)));
}

// Deleting

bool TShellOperacje::CanDeleteDocument(int kind, const QVariant &key)
{
    // Corrections and stock-takings keep the positions that they left as they were.
    const TDocSubType type = DocKinds(kind).SubType;
    const TSqlText counts = type == dtCorrection    ? "(ilosc <> 0 OR wartvat <> 0 OR wartbrt <> 0)"
                            : type == dtStockTaking ? "ilosc <> 0"
                                                    : "TRUE";
    return SqlWork->GetIntegerValue(
        TSqlText("SELECT brutto = 0 AND zaplacono = 0 "
                 "AND NOT EXISTS (SELECT 1 FROM oppo WHERE (idnoper = ? OR idnoperfin = ?) AND ",
                 key, key) +
        counts + TSqlText(") FROM opng WHERE GUID = ?", key));
}

bool TShellOperacje::CanMarkDeleted(const QVariant &key, bool deleted)
{
    const QVariantList header = SqlWork->GetRowValues({"SELECT rodzaj, zaksiegowana FROM opng WHERE GUID = ?", key});
    if (header.isEmpty())
        return false;
    const int kind = header[0].toInt();
    if (!CheckKindRight(kind, roDelete))
        return false;
    if (!deleted || (!header[1].toBool() && CanDeleteDocument(kind, key)))
        return true;
    DBScreenApp->ShowMessage("Nie mogę usunąć tej operacji, gdyż jej wartość jest niezerowa lub jest zadekretowana.");
    return false;
}

/// Under the lock, so that nobody gives it positions between the check and the mark.
bool TShellOperacje::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QVariant document = key.isValid() ? key : KeyValue();
    if (TDocumentLock lock; lock.Take("opng", document.toString()))
        return TPeriodRegisterShell::SetDeletedFlag(document, deleted);
    DBScreenApp->ShowWarning("Nie mogę usunąć tej operacji, gdyż ktoś właśnie nad nią pracuje.");
    return false;
}

// Below the register

TShlOperacjePozycje::TShlOperacjePozycje(TClientDataSetBrowseShell *documents)
{
    SetupShell(kmList, "P", "GUID");
    MasterLinkField = "idnoper";
    SetMasterShell(documents);
    FieldDefs() = {
        Col("LP", "Lp.", 4),
        Col("towrsymb", "Symbol", 12),
        Col("towrnazwa", "Nazwa", 38),
        Quantity("ilosc", "Ilość", 9),
        Col("JednostkaStr", "J.m.", 5),
        Col("Magazyn", "Magazyn", 20),
        Price("cenanet", "Cena netto", 10),
        Percent("rabat", "Rabat", 6).ZeroAs(" "),
        Money("wartnet", "Netto").Sum(),
        Col("VatStr", "VAT", 5),
        Money("wartbrt", "Brutto").Sum(),
        Money("wartmag", "Wartość mag.").Sum(),
        Price("cenanetWal", "Cena w walucie", 10).Hidden(),
        Money("wartnetWal", "Netto w walucie").Sum().Hidden(),
        Price("cenamag", "Cena mag.").Hidden(),
        Col("nrdokmag", "Nr magazynowy", 14).Hidden(),
        Col("nrseryjny", "Nr seryjny", 16).Hidden(),
        Col("termin_waznosci", "Termin ważności").Hidden(),
        Col("idn", "Kod partii").Hidden(),
    };
}

/// Few documents move goods through other warehouses than they name.
void TShlOperacjePozycje::PrepareViewHook()
{
    if (!IsActive())
        return;
    bool isOther = false;
    ReadEachRow(*GetDataSet(), [&] { isOther |= !FieldByName("Magazyn")->AsString().isEmpty(); });
    ShowWhileNeeded(*FieldByName("Magazyn"), isOther);
}

TSqlText TShlOperacjePozycje::GetDefaultSQL()
{
    FieldDefs().Protect({"wartmag", "cenamag"}, CostRights);
    // An invoice for delivery notes has theirs, each numbered from 1.
    return "SELECT P.GUID, P.idn, P.idntowr, IF(O.FVRUdoWZ <> 0 OR P.idnoperfin <> P.idnoper, "
           "ROW_NUMBER() OVER (ORDER BY O.idn, P.LP, P.idn), P.LP) AS LP, P.towrsymb, P.towrnazwa, "
           "J.Nazwa AS JednostkaStr, P.rabat, V.shortname AS VatStr, O.nrdokmag, P.nrseryjny, P.termin_waznosci, "
           "IF(P.usluga > 0, '', _Other_Warehouse(P.zmagazynu, P.domagazynu, O.zmagazynu, O.domagazynu)) AS Magazyn, " +
           AsCorrected("P.ilosc") + " AS ilosc, " + SeenAmount(AsCorrected("(P.wartnet - P.koszt_nabycia)"), "P") +
           " AS wartnet, " + SeenAmount(AsCorrected("(P.wartbrt - P.koszt_nabycia)"), "P") + " AS wartbrt, " +
           SeenAmount(AsCorrected("P.wartnetWal"), "O") + " AS wartnetWal, " + SeenAmount("P.CcenanetPL", "O") +
           " AS cenanet, " + SeenAmount("P.cenanet", "O") + " AS cenanetWal" + TSqlText(", IF(?, ", int(SeesCosts())) +
           AsCorrected("SIGN(P.ilosc) * P.wartmag") +
           TSqlText(", NULL) AS wartmag, IF(?, P.cenamag, NULL) AS cenamag ", int(SeesCosts())) +
           "FROM oppo P JOIN opng O ON O.GUID = P.idnoper LEFT JOIN Jednostki J ON J.idn = P.Jednostka "
           "LEFT JOIN v_erp_vat V ON V.ID = P.IdnVat ORDER BY O.idn, P.LP, P.idn";
}

TSqlText TShlOperacjePozycje::GetMasterCondition()
{
    const QVariant document = GetMasterShell()->KeyValue();
    return {"(P.idnoper = ? OR P.idnoperfin = ?)", document, document};
}
