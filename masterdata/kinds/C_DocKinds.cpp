#include "C_DocKinds.h"

#include "D_98_Decl.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"

const QStringList DocKindGroupNames{"Sprzedaż towarów i usług",
                                    "Zakup towarów i usług",
                                    "Operacja Magazynowa",
                                    "Sprzedaż Inna",
                                    "Zakup Pozostały",
                                    "Dowód Wewnętrzny",
                                    "Kasa",
                                    "Zamówienie",
                                    "Produkcja",
                                    "Operacja Bankowa",
                                    "Kosztorysy",
                                    "Operacje rozrachunkowe",
                                    "Serwis",
                                    "Kalkulacja",
                                    "Zgłoszenia",
                                    "Środki trwałe",
                                    "Umowy",
                                    "(brak)"};

const TDocKindRec &DocKinds(int kind)
{
    const auto &kinds = D98_Decl->Kinds();
    const auto found = kinds.find(kind);
    if (found == kinds.end())
        throw EError(QString("Nieznany rodzaj dokumentu: %1.").arg(kind));
    return *found;
}

TDocGroup KindGroup(int kind)
{
    return DocKinds(kind).Group;
}

QString RodzajSymbol(int kind)
{
    return D98_Decl->Kinds().contains(kind) ? DocKinds(kind).Symbol : "-";
}

bool IsCorrectionKind(int kind)
{
    return DocKinds(kind).SubType == dtCorrection;
}

TStockFlow KindStockFlow(int number)
{
    const TDocKindRec &kind = DocKinds(number);
    if (kind.IsOneOf({dkZamowienieOdbiorcy, dkZamowienieEksportowe, dkZlecenieProdukcyjne, dkFakturaWewnetrzna,
                      dkKorektaWewnetrzna, dkOferta, dkSprzedazSrodka, dkZapotrzebowanie}))
        return {.Issue = true};
    if (kind.IsOneOf({dkZamowienieDoDostawcy, dkZamowienieImportowe}))
        return {.Receipt = true};
    const bool both = kind.StockDir == sdTransfer || number == dkZamowienieWewnetrzne;
    return {.Issue = both || kind.StockDir == sdIssue, .Receipt = both || kind.StockDir == sdReceipt};
}

QList<int> KindsThat(const TKindTest &fit)
{
    QList<int> kinds;
    for (const TDocKindRec &kind : D98_Decl->Kinds())
        if (fit(kind))
            kinds += kind.Kind;
    return kinds;
}

static QString JoinedKinds(const QList<int> &kinds, const QString &separator)
{
    QStringList numbers;
    for (const int kind : kinds)
        numbers += QString::number(kind);
    return numbers.join(separator);
}

TSqlText IsKindThat(const TKindTest &fit, const QString &alias)
{
    const QString kinds = JoinedKinds(KindsThat(fit), ",");
    if (kinds.isEmpty())
        return {};
    return TSqlText(QString("(%1rodzaj in (%2))").arg(alias.isEmpty() ? alias : alias + '.', kinds));
}

static TKindTest IsOfOne(const TDocGroups &groups)
{
    return [groups](const TDocKindRec &kind) { return groups.contains(kind.Group); };
}

QList<int> KindsOfGroups(const TDocGroups &groups)
{
    return KindsThat(IsOfOne(groups));
}

QString KindListOfGroups(const TDocGroups &groups, const QString &separator)
{
    return JoinedKinds(KindsOfGroups(groups), separator);
}

TSqlText KindsOfGroupsCondition(const TDocGroups &groups, const QString &alias)
{
    return IsKindThat(IsOfOne(groups), alias);
}

TSqlText AreOrdersOf(TDocPartner partner, const QString &alias)
{
    return IsKindThat([partner](const TDocKindRec &kind) { return kind.IsOrderOf(partner); }, alias);
}

bool IsCorrectionDocument(const TDataSet &documents)
{
    const TField *const corrected = documents.FindField("KorektaGUID");
    return IsCorrectionKind(documents["rodzaj"]->AsInteger()) || (corrected && !corrected->AsString().isEmpty());
}

bool IsDeliveryDifferenceKind(const TDataSet &documents)
{
    return DocKinds(documents["rodzaj"]->AsInteger()).IsDeliveryDifference();
}

int DocumentWarehouse(const TDataSet &documents)
{
    switch (DocKinds(documents["rodzaj"]->AsInteger()).StockDir) {
    case sdReceipt:
        return documents["DoMagazynu"]->AsInteger();
    case sdTransfer:
    case sdIssue:
        return documents["ZMagazynu"]->AsInteger();
    default:
        return 0;
    }
}

int StatusIconIndex(int status)
{
    if (status & 4)
        return 3;
    if ((status & 3) == 3)
        return 2;
    if (status & (1 | 8))
        return 1;
    return status & 16 ? 5 : 0;
}
