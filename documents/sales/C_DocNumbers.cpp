#include "C_DocNumbers.h"

#include "documents/engine/C_NgPo.h"
#include "documents/numbering/D_NumDok.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Dates.h"
#include "framework/props/IEventLog.h"

static const TSetting<bool> ChecksFinancialNumber("OPNGINFOPATH", "Ostrzeganie o powtorzeniu numeru dokfin", false);
static const TSetting<bool> ChecksInternalNumber("OPNGINFOPATH", "Ostrzeganie o powtorzeniu numeru wewnetrznego",
                                                 false);
static const TSetting<bool> RefusesInternalTwin("OPNGINFOPATH", "Ostrzeganie restrykcyjne o powtorzeniu numeru wewn",
                                                true);
static const TSetting<bool> ChecksWarehouseNumber("OPNGINFOPATH", "Ostrzeganie o powtorzeniu numeru magazynowego",
                                                  false);
static const TSetting<bool> ChecksMailBookNumber("", "Sprawdz_unikalnosc_lp_ks_podawcza_str", false);

/// Another document of that year has exactly this number in the series of that kind.
static bool IsTakenInSeries(const TINgPoCOM &document, const QString &field, int kind, const QString &number)
{
    QVariantList kinds;
    for (const int other :
         KindsOfGroups({dgSales, dgPurchases, dgWarehouse, dgOtherSales, dgOtherPurchases, dgInternal})) {
        const TDocKindRec &own = DocKinds(other);
        const int numberedAs = field == NumberFieldNameOfKind(other) ? other
                               : field == u"nrdokmag"                ? own.LinkedKind
                                                                     : -1;
        if (numberedAs >= 0 && DocKinds(numberedAs).NumberingKind == DocKinds(kind).NumberingKind)
            kinds += other;
    }
    const TSqlText column = TSqlText::Name(field);
    return SqlWork->GetIntegerValue(
        "SELECT EXISTS (SELECT 1 FROM opng WHERE " + column +
        TSqlText(
            " = ? AND deleted = 0 AND GUID <> ? AND rodzaj IN (?) AND YEAR(datawystaw) = ? AND (? OR FVRUdoWZ = 0))",
            number, document.GetHeaderGUID(), kinds, document["datawystaw"]->AsDate().year(),
            int(field != u"nrdokmag")));
}

/// The kind whose series gives it its "nrdokmag"; below 0 none. An invoice that moves the goods itself is its own
/// delivery note.
static int WarehouseSeriesOf(const TINgPoCOM &document)
{
    const TDocKindRec &kind = document.Kind();
    return document.IsInvoiceFromWZ()                         ? -1
           : kind.Group == dgWarehouse && kind.LinkedKind < 0 ? kind.Kind
                                                              : kind.LinkedKind;
}

// Numbers that were typed

static bool IsTypedAndTaken(const TINgPoCOM &document, const QString &field, int kind)
{
    const TField &number = *document[field];
    const bool typed = !number.AsString().isEmpty() && (document.IsNew() || number.OldValue() != number.Value());
    return typed && kind >= 0 && IsTakenInSeries(document, field, kind, number.AsString());
}

/// Another document for which the condition holds has the same text there. Blanks do not count.
static bool HasTwinNumber(const TINgPoCOM &document, const QString &field, const TSqlText &condition)
{
    const QString number = document[field]->AsString().remove(' ');
    return !number.isEmpty() &&
           SqlWork->GetIntegerValue(
               "SELECT EXISTS (SELECT 1 FROM opng WHERE REPLACE(" + TSqlText::Name(field) +
               TSqlText(", ' ', '') = ? AND deleted = 0 AND GUID <> ? AND ", number, document.GetHeaderGUID()) +
               condition + ")");
}

static TSqlText OfKindInYear(const TINgPoCOM &document, const QString &dateField)
{
    const TDateRange year = YearRange(document[dateField]->AsDate().year());
    return TSqlText::Name(dateField) +
           TSqlText(" BETWEEN ? AND ? AND rodzaj = ?", year.From, year.To, document.Kind().Kind);
}

static bool HasFinancialTwin(const TINgPoCOM &document)
{
    TSqlText condition = OfKindInYear(document, "datawystaw");
    if (IsPurchase(document.Kind()))
        condition += TSqlText(" AND KontrGUID = ?", document["KontrGUID"]->AsString());
    return ChecksFinancialNumber() && document.Kind().Group != dgWarehouse &&
           HasTwinNumber(document, "nrdokfin", condition);
}

static bool CheckFinancialNumberUnique(TINgPoCOM &document)
{
    // Whatever the company checks besides, no number of its own stands twice.
    const bool own = !IsPurchase(document.Kind()) && document.Kind().Group != dgWarehouse;
    if (!HasFinancialTwin(document) && !(own && IsTypedAndTaken(document, "nrdokfin", document.Kind().Kind)))
        return true;
    const QString text =
        QString("Dokument finansowy o numerze \"%1\" już istnieje").arg(document["nrdokfin"]->AsString());
    if (!IsPurchase(document.Kind())) {
        DBScreenApp->ShowMessage(text);
        return false;
    }
    // The supplier's numbers are his own business.
    if (!document.Interactive)
        return true;
    if (!DBScreenApp->AskYesNo(text + ". Czy na pewno zapisać dokument ?"))
        return false;
    constexpr int applied = 5;
    EventLog->WriteText(document.LogId, applied,
                        "Zapisanie dokumentu ze zdublowanym numerem (po akceptacji użytkownika)", "opng",
                        document.GetHeaderGUID());
    return true;
}

static bool CheckInternalNumberUnique(const TINgPoCOM &document)
{
    const QString date = IsPurchase(document.Kind()) ? "datawplywu" : "datawystaw";
    if (!ChecksInternalNumber() || document.Kind().Kind == dkZakupKancelarii ||
        !HasTwinNumber(document, "nrwewn", OfKindInYear(document, date)))
        return true;
    DBScreenApp->ShowMessage(QString("Dokument o numerze \"%1\" już istnieje").arg(document["nrwewn"]->AsString()));
    return !RefusesInternalTwin();
}

static bool CheckWarehouseNumberUnique(const TINgPoCOM &document)
{
    const QString number = document["nrdokmag"]->AsString();
    const QString text = QString("Dokument magazynowy o numerze \"%1\" już istnieje").arg(number);
    // A company that asks for this warning leaves the decision to its clerks.
    if (ChecksWarehouseNumber() && document.Interactive &&
        HasTwinNumber(document, "nrdokmag", {"nrdokmag = ? AND rodzaj = ?", number, document.Kind().Kind}))
        return DBScreenApp->AskYesNo(text + ". Czy napewno zapisać dokument ?");
    if (!IsTypedAndTaken(document, "nrdokmag", WarehouseSeriesOf(document)))
        return true;
    DBScreenApp->ShowMessage(text);
    return false;
}

static bool CheckMailBookNumberUnique(const TINgPoCOM &document)
{
    if (!ChecksMailBookNumber() || document.Kind().Kind != dkZakupKancelarii ||
        !HasTwinNumber(document, "lp_ks_podawcza_str",
                       {"lp_ks_podawcza_str = ?", document["lp_ks_podawcza_str"]->AsString()}))
        return true;
    DBScreenApp->ShowMessage("Zdublowany numer w polu \"Lp. w książce podawczej\".\nProszę poprawić.");
    return false;
}

bool CheckNumbersUnique(TINgPoCOMDokumenty &document)
{
    return CheckFinancialNumberUnique(document) && CheckInternalNumberUnique(document) &&
           CheckWarehouseNumberUnique(document) && CheckMailBookNumberUnique(document);
}
