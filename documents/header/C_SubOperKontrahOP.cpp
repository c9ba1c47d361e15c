#include "C_SubOperKontrahOP.h"

#include "C_HeaderRules.h"
#include "documents/engine/C_KindRules.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/props/JClasses.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"

namespace {

const TSetting<bool> TakesReceiver(TOPNGInfo::Path, "PrzenosOdbierajacegoZKartyKontrahenta", false);
const TSetting<bool> GrossByPriceClass("E_Sprzedaz", "Przeliczenie_B_N_z_klasy_cen", false);
const TSetting<bool> TakesCategories("", "Przepisz_katcol_kontrah_do_opng", true);
const TSetting<bool> PurchasesTakePayment("Edit", "Zakup_inicjuj_sposob_platnosci_z_karty_kontrah", true);
const TSetting<bool> TakesRemarks(TOPNGInfo::Path, "przepisz_uwagi_kontrah_do_oper", false);
const TSetting<bool> TakesCardRemarksToo(TOPNGInfo::Path, "przepisz_dodatkowe_uwagi_kontrah_do_oper", true);
const TSetting<bool> TakesAccessGroup(TOPNGInfo::Path, "przepisz_ugrpGUID_z_kontrah", false);

QString JoinFilled(QStringList parts, const QString &separator)
{
    parts.removeAll(QString());
    return parts.join(separator);
}

std::unique_ptr<TDataSet> CardOf(const TSqlText &which)
{
    return SqlWork->OpenQuery(
        "SELECT k.idn, k.GUID, k.Ulica, k.ZipCode, k.NazwaMiasta, k.Nazwa, k.Symbol, k.NIP, k.rabat, k.klasacenowa, "
        "k.PodzialNip, k.platnikGUID, k.Upowaznienie, k.Blokujsprzedaz, k.KatCol0, k.KatCol1, k.KatCol2, "
        "k.KatCol3, k.KatCol4, k.TypSymbolow, k.odbierajacy, k.UwagiNaFV, k.uwagi, k.spedycja, k.AkwizytorGUID, "
        "k.sposplat, k.kontofk, k.kontofk2, k.rodzaj2, k.SplitPayment, k.powiazany, k.lang_id, k.idn_tab_kurs, "
        "k.ugrpGUID, k.MK, k.DomyslnyOpisFakturZP, c.czy_ceny_brt, IF(p.at_once, 0, 1) AS platne_pozniej "
        "FROM kontrah k LEFT JOIN platnosc p ON p.idn = k.sposplat LEFT JOIN klasycen c ON c.idn = k.klasacenowa "
        "WHERE " +
        which);
}

/// A card without a name is that of passers-by, whose names are typed into the document.
QMap<QString, QString> IdentityOf(const TDataSet &card)
{
    const auto text = [&card](const char *column) { return card[column]->AsString(); };
    if (text("Nazwa").isEmpty())
        return {};
    const QString town = JoinFilled({text("ZipCode"), text("NazwaMiasta")}, " ");
    return {{"kontrnazwa", text("Nazwa")},
            {"kontradres", JoinFilled({text("Ulica"), town}, ", ")},
            {"kontrnip", text("NIP")}};
}

/// One contractor on his way into one header. What the header's table lacks is left out.
class TContractorCopy
{
public:
    TContractorCopy(const TDataSet &contractor, TDataSet &header)
        : FContractor(contractor), FHeader(header), FKind(DocKinds(header["rodzaj"]->AsInteger()))
    {
        if (const int former = header["kontridn"]->AsInteger())
            FFormer = CardOf({"k.idn = ?", former});
    }

    void Run()
    {
        Identity();
        Terms();
        Bookkeeping();
        if (TakesCategories())
            for (const char *const category : {"KatCol0", "KatCol1", "KatCol2", "KatCol3", "KatCol4"})
                CopyTerm(category, category);
        if (TakesRemarks())
            Put("uwagi", JoinFilled({TakesCardRemarksToo() ? Text("uwagi") : QString(), Text("UwagiNaFV")}, "\n"));
        // What the supplier of electricity or water always bills.
        if (FKind.Group == dgOtherPurchases)
            CopyTerm("opis", "DomyslnyOpisFakturZP");
        if (TakesAccessGroup())
            Copy("ugrpGUID", "ugrpGUID");
    }

private:
    void Identity()
    {
        Copy("kontridn", "idn");
        Copy("kontrsymbol", "Symbol");
        Put("platnikGUID", Text(Text("platnikGUID").isEmpty() ? "GUID" : "platnikGUID"));
        const QMap<QString, QString> identity = IdentityOf(FContractor);
        for (const auto &[field, value] : identity.asKeyValueRange())
            Put(field.toLatin1(), value);
        if (!identity.isEmpty()) {
            Copy("kontrpodzialnip", "PodzialNip");
            Copy("kontrupowaznienie", "Upowaznienie");
            CopyTerm("spedycja", "spedycja");
        }
        Put("ogk_GUID", QString("")); // was one of the former contractor's people
        Put("odbierajacy", !IsSet("Upowaznienie") && TakesReceiver() ? Text("odbierajacy") : QString(""));
        for (const char *const field : {"lang_id", "AkwizytorGUID"})
            if (!Text(field).isEmpty())
                Copy(field, field);
    }

    void Terms()
    {
        Copy("kontrklasacenowa", "klasacenowa");
        if (GrossByPriceClass())
            Put("Przeliczenie_B_N", int(IsSet("czy_ceny_brt")));
        Copy("kontrrabat", "rabat");
        Copy("idn_tab_kurs", "idn_tab_kurs");
        Copy("rodzaj2", "rodzaj2");
        if (!IsPurchase(FKind) || PurchasesTakePayment()) {
            const QDate due = FHeader.FindField("dataplatnosci") ? TypedDueDate(FHeader) : QDate();
            CopyTerm("sposobplatn", "sposplat");
            if (due.isValid())
                Put("dataplatnosci", due);
        }
        if (IsPurchase(FKind) || FKind.Group == dgSales)
            CopyTerm("split_payment", "SplitPayment");
    }

    void Bookkeeping()
    {
        const QSet<int> ofCustomers{seReceivable, seReceivableCorrection, sePaymentIn, sePaymentInCorrection};
        if (FKind.SettlementKind != seNone)
            CopyTerm("kontofk", ofCustomers.contains(FKind.SettlementKind) ? "kontofk" : "kontofk2");
        // "1": the supplier accounts for VAT by the cash method.
        if (IsPurchase(FKind) && (IsSet("MK") || FHeader["jpkTyp"]->AsString() == "1"))
            Put("jpkTyp", QString(IsSet("MK") ? "1" : "0"));
        if (const TField *const flags = FHeader.FindField("jpkflags"))
            Put("jpkflags", WithRelatedMark(flags->AsString(), IsSet("powiazany")));
    }

    QString Text(const char *column) const { return FContractor[column]->AsString(); }
    bool IsSet(const char *column) const { return FContractor[column]->AsInteger() != 0; }
    void Copy(const char *field, const char *column) { Put(field, FContractor[column]->Value()); }
    /// What somebody has chosen himself stays; what was the former contractor's goes with him.
    void CopyTerm(const char *field, const char *column)
    {
        const QString stands = FHeader.FindField(field) ? FHeader[field]->AsString() : QString();
        if (QStringList{"", "0", "-1"}.contains(stands) ||
            (FFormer && (FFormer->IsEmpty() || stands == (*FFormer)[column]->AsString())))
            Copy(field, column);
    }
    void Put(const char *field, const QVariant &value)
    {
        if (FHeader.FindField(field))
            PutValue(FHeader, field, value);
    }

    const TDataSet &FContractor;
    TDataSet &FHeader;
    const TDocKindRec &FKind;
    std::unique_ptr<TDataSet> FFormer; // none for the document's first contractor
};

bool AcceptsContractor(const TDataSet &contractor, const TDataSet &header, bool checkLimits, bool &paysLater)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    // What goes back to a supplier is no sale.
    if (kind.StockDir == sdIssue && kind.Partner != dpSupplier && contractor["Blokujsprzedaz"]->AsInteger() != 0) {
        DBScreenApp->ShowMessage(
            QString("Kontrahent: %1\nSymbol: \"%2\"\nMa zablokowaną sprzedaż w systemie!\n"
                    "W celu umożliwienia sprzedaży należy zdjąć blokadę w karcie tego kontrahenta.")
                .arg(contractor["Nazwa"]->AsString(), contractor["Symbol"]->AsString()));
        return false;
    }
    if (!checkLimits || !KindUsesCredit(kind.Kind) || IntegerOrZero(header, "paragon_printed") != 0 ||
        IntegerOrZero(header, "FVRUdoWZ") != 0) // the goods have left
        return true;
    const QString guid = contractor["GUID"]->AsString();
    const bool within = MayBeginDocument(guid, header["GUID"]->AsString(), paysLater);
    ShowRemark(CheckAdvances(guid), mkWarning);
    return within;
}

} // namespace

QString WithRelatedMark(const QString &jpkFlags, bool related)
{
    QStringList marks = jpkFlags.split(';', Qt::SkipEmptyParts);
    if (!related)
        marks.removeAll("TP");
    else if (!marks.contains("TP"))
        marks += "TP";
    return marks.join(';');
}

void KeepTypedBuyer(TDataSet &header, const TDataSet &madeFrom)
{
    const QString typed = madeFrom["kontrnazwa"]->AsString();
    if (!typed.isEmpty() && typed != header["kontrnazwa"]->AsString() && header["kontrnip"]->AsString().isEmpty() &&
        header["KontrGUID"]->AsString() == madeFrom["KontrGUID"]->AsString())
        for (const char *const field : {"kontrnazwa", "kontradres", "kontrnip"})
            PutValue(header, field, madeFrom[field]->Value());
}

static bool PricesMayFollow(const TDataSet &header, const TDataSet &positions)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    // A supplier's prices are what he has written, and those of a shop's register what its customers have paid.
    if (DataSetIsEmpty(&positions) || kind.StockDir == sdReceipt || kind.Kind == dkZlecenieProdukcyjne ||
        TDocGroups{dgPurchases, dgOtherPurchases}.contains(kind.Group) ||
        SqlWork->GetIntegerValue(
            {"SELECT EXISTS (SELECT 1 FROM kasyfiskalne_sprzedaz WHERE odczyt = ?)", header["GUID"]->Value()}))
        return false;
    if (IntegerOrZero(header, "fvrudowz") == 0)
        return true;
    // An invoice made from delivery notes keeps their prices.
    ShowRemark("Zmienił się kontrahent\nCeny nie zostaną przeliczone", mkWarning);
    return false;
}

bool AgreesToNewPrices(TDataSet &header, TDataSet &positions, const QString &told)
{
    const bool mayFollow = !told.isEmpty() && PricesMayFollow(header, positions);
    QVariantList ordered;
    if (positions.Active() && positions.FindField("GUIDzm") &&
        IntegerOrZero(header, "fvrudowz") == 0) { // delivery notes stay what they are
        positions.Notify(ShowHiddenRows);
        ReadEachRow(positions, [&] { ordered += positions["GUIDzm"]->Value(); });
    }
    if (ordered.isEmpty() && !mayFollow)
        return false;
    QSet<QString> ofOthers;
    QMap<QString, QString> orders; // by their numbers
    for (const auto rows = SqlWork->OpenQuery(
             {"SELECT z.GUID, n.nrzamw, n.kontrsymbol FROM zmpo z JOIN zmng n ON n.GUID = z.idnNG WHERE z.GUID IN (?) "
              "AND n.kontrGUID <> '' AND ? NOT IN (n.kontrGUID, n.platnikGUID)",
              ordered, header["KontrGUID"]->Value()});
         !rows->Eof(); rows->Next()) {
        const QString number = (*rows)["nrzamw"]->AsString();
        ofOthers += (*rows)["GUID"]->AsString();
        orders[number] = number + " (" + (*rows)["kontrsymbol"]->AsString() + ')';
    }
    if (ofOthers.isEmpty())
        return mayFollow && DBScreenApp->AskYesNo(told + "\nCzy przeliczyć dla niego ceny?");
    if (!DBScreenApp->AskYesNo(
            "Pozycje realizują zamówienia innego kontrahenta: " + QStringList(orders.values()).join(", ") +
            ".\nCzy odłączyć je od tych zamówień" + (mayFollow ? " i przeliczyć ceny?" : "?")))
        return false;
    ForEachRow(positions, [&] {
        if (ofOthers.contains(positions["GUIDzm"]->AsString()))
            for (const char *const name : {"GUIDzm", "GUID_ZmPo_MM"})
                PutValue(positions, name, QString(""));
    });
    // His papers don't name them either.
    const QString concerns = header["dotyczy"]->AsString();
    if (std::ranges::any_of(orders.keys(), [&](const QString &number) {
            return !number.isEmpty() && SqlWork->GetIntegerValue({"SELECT _Names_Number(?, ?)", concerns, number}) != 0;
        }))
        PutValue(header, "dotyczy", QString(""));
    return mayFollow;
}

QMap<QString, QString> IdentityOnCard(const QString &contractor)
{
    const auto card = CardOf({"k.GUID = ?", contractor});
    return card->IsEmpty() ? QMap<QString, QString>() : IdentityOf(*card);
}

bool TSubOper_KontrahOP::KontrGUIDChange(TDataSet &header, bool checkLimits)
{
    const auto contractor = CardOf({"k.GUID = ?", header["KontrGUID"]->AsString()});
    const bool isCredit = (*contractor)["platne_pozniej"]->AsBoolean();
    bool paysLater = isCredit;
    ContractorAccepted = contractor->IsEmpty() || AcceptsContractor(*contractor, header, checkLimits, paysLater);
    if (!ContractorAccepted) {
        // Nothing of the one before him may stay on a document that has no contractor.
        for (const char *const field :
             {"KontrGUID", "platnikGUID", "kontrsymbol", "kontrnazwa", "kontradres", "kontrnip"})
            PutValue(header, field, QString(""));
    } else if (!contractor->IsEmpty()) {
        FSymbolType = contractor->FieldByName("TypSymbolow")->AsInteger();
        const int payment = IntegerOrZero(header, "sposobplatn");
        TContractorCopy(*contractor, header).Run();
        if (paysLater != isCredit)
            PutValue(header, "sposobplatn", PaidAtOnce(payment));
    }
    return ContractorAccepted;
}
