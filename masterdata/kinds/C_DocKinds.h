#pragma once

#include <functional>

#include <QSet>
#include <QStringList>

#include "platform/data/TSqlText.h"

class TDataSet;

enum TDocGroup {
    dgSales,
    dgPurchases,
    dgWarehouse,
    dgOtherSales,
    dgOtherPurchases,
    dgInternal,
    dgCash,
    dgOrders,
    dgProduction,
    dgBank,
    dgEstimates,
    dgSettlements,
    dgService,
    dgCalculation,
    dgReports,
    dgFixedAssets,
    dgAgreements,
    dgNone
};
using TDocGroups = QSet<TDocGroup>;

/// By TDocGroup.
extern const QStringList DocKindGroupNames;

enum TStockDir { sdReceipt, sdTransfer, sdIssue, sdOrder, sdNone };

enum TDocSubType {
    dtOrdinary,
    dtCorrection,
    dtStockTaking,
    dtOrder,
    dtOther,
    dtEstimate,
    dtProduction,
    dtService,
    dtCalculation,
    dtRevaluation
};

enum TSettlementKind {
    seNone,
    seReceivable,
    seReceivableCorrection,
    sePayable,
    sePayableCorrection,
    sePaymentIn,
    sePaymentOut,
    sePaymentInCorrection,
    sePaymentOutCorrection
};

enum TDocPartner { dpNone, dpCustomer, dpSupplier };

enum TCurrencyMode { cmNeverAsked, cmAskedByOption, cmAlwaysAsked };

/// The kinds that rules call by name: values of the column "rodzaj".
enum TDocKind {
    dkParagon = 0,
    dkFaktura = 1,
    dkRachunek = 2,
    dkKorektaFaktury = 3,
    dkKorektaRachunku = 4,
    dkFakturaZakupu = 5,
    dkRachunekZakupu = 6,
    dkKorektaZakupu = 7,
    dkKorektaRachunkuZakupu = 8,
    dkMM = 9,
    dkWZ = 10,
    dkRW = 11,
    dkPZ = 12,
    dkPW = 13,
    dkMinusRW = 14,
    dkMinusPW = 15,
    dkMinusWZ = 16,
    dkMinusPZ = 17,
    dkKP = 20,
    dkKW = 21,
    dkBilansKasy = 22,
    dkZakupPozostaly = 23,
    dkRachunekPozostaly = 24,
    dkKorektaPozostalego = 25,
    dkKorektaRachunkuPozostalego = 26,
    dkZamowienieOdbiorcy = 27,
    dkZamowienieDoDostawcy = 28,
    dkWplataDoBanku = 36,
    dkWyplataZBanku = 37,
    dkInwentaryzacja = 39,
    dkFakturaEksportowa = 50,
    dkBilansMagazynu = 51,
    dkZamowienieEksportowe = 52,
    dkKancelaria = 61,
    dkImport = 62,
    dkRoznicaDostawy = 64,
    dkNiedoborDostawy = 65,
    dkNadwyzkaDostawy = 66,
    dkNadwyzka = 67,
    dkNiedobor = 68,
    dkZwrot = 70,
    dkZlecenieProdukcyjne = 73,
    dkZamowienieImportowe = 74,
    dkZakupInwestycyjny = 75,
    dkKorektaInwestycji = 78,
    dkUmowa = 79,
    dkDostawaUE = 80,
    dkNabycieUE = 81,
    dkNabycieUslugUE = 82,
    dkFakturaWewnetrzna = 83,
    dkKorektaWewnetrzna = 84,
    dkKorektaDostawyUE = 85,
    dkKorektaNabyciaUE = 86,
    dkOferta = 87,
    dkKorektaEksportu = 90,
    dkZamowienieWewnetrzne = 91,
    dkSprzedazSrodka = 92,
    dkPrzekazWydzialowy = 98,
    dkZlecenieKosztowe = 101,
    dkZakupKancelarii = 104,
    dkKorektaZbiorcza = 105,
    dkZapotrzebowanie = 108
};

/// All that differs between two kinds of documents: a row of "operdoc".
struct TDocKindRec
{
    int Kind = 0;
    TDocGroup Group = dgNone;
    TStockDir StockDir = sdNone;
    TStockDir Side = sdNone; // of turnover; what moves the other way is taken off it
    TDocPartner Partner = dpNone;
    int Positions = 0; // 1 has some, 2 where the company wants it
    bool Taxed = false;
    bool Corrects = true; // the positions that its own name; claims and returns leave them as they are
    bool Abroad = false;
    bool OfOrder = false; // its positions bear the number of the header's cost order
    bool Retail = false;  // counted from gross prices, printed by the fiscal printer
    bool OwnUse = false;  // the company itself uses or makes the goods
    int SalePrices = 0;   // 1 new positions get those, 2 where the document names a price class
    QString Symbol, Name;
    TDocSubType SubType = dtOrdinary;
    TSettlementKind SettlementKind = seNone;
    int CorrectionKind = -1;          // the kind that corrects this one; below 0 none
    int LinkedKind = -1;              // the warehouse document that goes with it; below 0 none
    int RaisesAs = -1, LowersAs = -1; // the kinds of positions on a document of differences; below 0 it is none
    TCurrencyMode CurrencyMode = cmNeverAsked;
    bool WarehouseBasis = false; // may be issued on the basis of a warehouse document
    bool Listed = false;         // offered for new documents
    int VatRegister = 0;
    int KPR = 0; // column of the revenue-and-expense book
    QString UserGroup;

    bool IsOneOf(std::initializer_list<int> kinds) const { return std::ranges::count(kinds, Kind) > 0; }
    /// About what a supplier has delivered too much or too little of.
    bool IsDeliveryDifference() const { return !Corrects && Partner == dpSupplier; }
    /// An invoice for goods from another country.
    bool IsImport() const { return Abroad && Group == dgPurchases && SubType == dtOrdinary; }
    /// A warehouse document whose positions an invoice takes over.
    bool IsNote() const { return Group == dgWarehouse && Partner != dpNone; }
    /// What a customer brings back, or a supplier gets back; its quantities are taken off.
    bool TakesBack() const { return (IsNote() || Kind == dkKorektaZbiorcza) && Side != StockDir; }
    /// A warehouse document that gets an invoice. What a note is typed to take back goes onto that of its note.
    bool IsInvoiced() const { return IsNote() && CorrectionKind >= 0; }
    /// Goods come from a supplier, at a price.
    bool Buys() const { return Partner == dpSupplier && StockDir == sdReceipt && SubType == dtOrdinary; }
    /// By it goods leave for a customer.
    bool Delivers() const { return Partner == dpCustomer && StockDir == sdIssue; }
    /// Not what was only offered or asked for.
    bool IsOrderOf(TDocPartner partner) const { return Group == dgOrders && Side != sdNone && Partner == partner; }
};

/// An unknown kind raises.
const TDocKindRec &DocKinds(int kind);

TDocGroup KindGroup(int kind);
/// "-" for an unknown one.
QString RodzajSymbol(int kind);
bool IsCorrectionKind(int kind);

/// Which warehouses a new document is asked for: the one it issues from, the one it receives into.
struct TStockFlow
{
    bool Issue = false, Receipt = false;
    bool operator==(const TStockFlow &) const = default;
};
TStockFlow KindStockFlow(int kind);

using TKindTest = std::function<bool(const TDocKindRec &)>;
/// In ascending order.
QList<int> KindsThat(const TKindTest &fit);
/// "(O.rodzaj in (20,21,22))"; empty when there are none.
TSqlText IsKindThat(const TKindTest &fit, const QString &alias = {});
QList<int> KindsOfGroups(const TDocGroups &groups);
QString KindListOfGroups(const TDocGroups &groups, const QString &separator);
TSqlText KindsOfGroupsCondition(const TDocGroups &groups, const QString &alias = {});
TSqlText AreOrdersOf(TDocPartner partner, const QString &alias);
/// The number by which people know a document "O". A purchase has none until that of the supplier is typed.
inline constexpr char DocumentNumberSQL[] =
    "CASE O.grupaoper WHEN 2 THEN O.nrdokmag WHEN 6 THEN O.nrdokkas WHEN 9 THEN O.nrraportu ELSE O.nrdokfin END";

// What the current document of a list is
/// Whether the current document corrects another; also a warehouse document that takes back a part of another one.
bool IsCorrectionDocument(const TDataSet &documents);
bool IsDeliveryDifferenceKind(const TDataSet &documents);
/// The one whose stock it moves, of a transfer the source; 0 when it moves none.
int DocumentWarehouse(const TDataSet &documents);

/// The picture for the bits of a document's status.
int StatusIconIndex(int status);
