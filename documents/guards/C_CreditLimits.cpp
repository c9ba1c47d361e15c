#include "C_CreditLimits.h"

#include "documents/turnover/E_KontrahRozrachInfo.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TLookupSql.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/C_Rounding.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

namespace {

const TSetting<bool> ChecksCreditLimit(TOPNGInfo::Path, "Kontrola_limitu_kredytu_kontrah", true);
const TSetting<bool> ChecksOverdueLimit(TOPNGInfo::Path, "Kontrola_limitu_opoznienia_kontrah", true);
const TSetting<bool> ChecksTotalLimit(TOPNGInfo::Path, "Kontrola_limitu_razem_kontrah", true);
const TSetting<bool> ChecksAdvances(TOPNGInfo::Path, "Kontrola_zaliczek_kontrah", false);

constexpr char SellerLimitRight[] = "Przekroczenie_limitu_kredytu";

QString CreditAmountText(const TDecimal &amount)
{
    return FormatNumber("#,##0.00", amount) + " zł";
}

/// After a word that says whose it is, for who may know it. That a limit is exceeded everybody hears.
QString ToldAmount(const TDecimal &amount)
{
    return HasRights(TurnoverRights) ? " (" + CreditAmountText(amount) + ")" : QString();
}

/// The limit of the card: of credit alone, or together with factoring.
bool KeepsCardLimit(const TCreditState &state, const TDecimal &amount, bool paysLater, const TCreditPolicy &policy,
                    TCreditVerdict &verdict)
{
    const bool total = policy.ChecksTotal;
    const TDecimal open = state.OpenCredit + (total ? state.OpenFactoring : 0);
    const TDecimal used = RoundTo2(open + amount),
                   limit = RoundTo2(state.CreditLimit + (total ? state.FactoringLimit : 0));
    if (used <= limit)
        return true;
    const QString exceeds = QString(total ? "Kontrahent%1 przekracza limit ustawiony na jego karcie%2"
                                          : "Kredyt kontrahenta%1 przekracza limit ustawiony na jego karcie%2")
                                .arg(ToldAmount(used), ToldAmount(limit));
    if (policy.SellerLimit && used <= limit + *policy.SellerLimit) {
        verdict.Messages += exceeds + QString(", \nale limit sprzedawcy%1 umożliwia wystawienie dokumentu. ")
                                          .arg(ToldAmount(*policy.SellerLimit));
        return true;
    }
    if (paysLater || !total)
        verdict.Messages += exceeds;
    verdict.AsksSeller = policy.SellerLimit && (paysLater || !open.IsZero());
    return false;
}

TCreditPolicy CompanyCreditPolicy()
{
    TCreditPolicy policy{ChecksOverdueLimit(), ChecksCreditLimit(), ChecksTotalLimit()};
    if (User->HasPlace(SellerLimitRight) && !User->IsAdminModeActive())
        policy.SellerLimit = User->GetLevelNoAdmin(SellerLimitRight);
    return policy;
}

bool ChecksAnything(const TCreditPolicy &policy)
{
    return policy.ChecksOverdue || policy.ChecksCredit || policy.ChecksTotal;
}

TCreditVerdict AskedVerdict(const QString &kontrGUID, const QStringList &documents, const TDecimal &amount,
                            bool paysLater, const TCreditPolicy &policy, bool noQuestion)
{
    TCreditVerdict verdict = CreditByRules(GetContractorCreditState(kontrGUID, documents), amount, paysLater, policy);
    if (verdict.AsksSeller && !noQuestion &&
        DBScreenApp->AskYesNo(
            "Zaległości wybranego kontrahenta przekraczają limit sprzedaży \nCzy mimo to przypisać kontrahenta?",
            false))
        verdict.Passes = true;
    return verdict;
}

bool MayExceedLimits()
{
    return User->HasRight("sprzedaz_pomimo_przekroczenia_limitow");
}

/// Who is beyond his limits gets the document if the user may overrule them, or for cash.
bool DecidesOnDebtor(const TCreditVerdict &verdict, bool paysLater)
{
    if (verdict.Passes)
        return true;
    if (MayExceedLimits())
        return DBScreenApp->AskYesNo("Kontrahent przekracza jeden z limitów!\nCzy mimo to kontynuować?");
    return !paysLater &&
           DBScreenApp->AskYesNo("Kontrahent przekracza jeden z limitów, ale zadeklarowano płatność gotówką "
                                 "lub kartą!\nCzy mimo to kontynuować?");
}

} // namespace

TCreditVerdict CreditByRules(const TCreditState &state, const TDecimal &amount, bool paysLater,
                             const TCreditPolicy &policy)
{
    if (state.NoLimit)
        return {};
    TCreditVerdict verdict;
    const bool factoring = policy.ChecksCredit && !policy.ChecksTotal && state.OpenFactoring > state.FactoringLimit;
    if (factoring)
        verdict.Messages += QString("Faktoring kontrahenta%1 przekracza limit%2")
                                .arg(ToldAmount(state.OpenFactoring), ToldAmount(state.FactoringLimit));
    const bool within =
        !(policy.ChecksTotal || policy.ChecksCredit) || KeepsCardLimit(state, amount, paysLater, policy, verdict);
    const bool overdue = policy.ChecksOverdue && state.OverdueDays > state.OverdueLimit;
    if (overdue)
        verdict.Messages += QString("Kontrahent ma nierozliczone faktury powyżej %1 dni ").arg(state.OverdueLimit);
    const bool owesNothingAndPays = !paysLater && state.OpenCredit.IsZero();
    verdict.Passes = (within && !factoring && !overdue) || owesNothingAndPays;
    return verdict;
}

TCreditState GetContractorCreditState(const QString &kontrGUID, const QStringList &without)
{
    // Late are invoices, what was typed as owed, and money that the company has given and nobody has accounted for.
    const QVariantList others(without.begin(), without.end());
    const auto row = SqlWork->OpenQuery(
        {"SELECT P.kredyt + P.kredyt_tymczasowy AS kredyt, P.faktoring, P.limitopoznienia, "
         "K.no_limit, SUM(IF(S.rodzaj IN (3, 4), O.CPozostalo, 0)) AS CPozostaloFaktoring, "
         "SUM(IF(S.rodzaj IN (3, 4), 0, O.CPozostalo)) AS CPozostaloKredyt, (SELECT IFNULL(SUM(W.wartbrt), 0) "
         "FROM v_wydane_bez_faktury W WHERE W.platnikGUID IN (K.GUID, P.GUID) AND W.GUID NOT IN (?)) AS Dostarczone, "
         "MAX(IF(O.CPozostalo > 0, IFNULL(O.Dni, 0), 0)) AS Dni "
         "FROM kontrah K JOIN kontrah P ON P.GUID = IF(K.platnikGUID <> '', K.platnikGUID, K.GUID) "
         "LEFT JOIN v_rozrachunki_otwarte O ON O.platnikGUID IN (K.GUID, P.GUID) AND O.GUID NOT IN (?) "
         "LEFT JOIN platnosc S ON S.idn = O.sposobplatn "
         "WHERE K.GUID = ?",
         others, others, kontrGUID});
    const TDataSet &found = *row;
    return {.CreditLimit = found["kredyt"]->AsDecimal(),
            .FactoringLimit = found["faktoring"]->AsDecimal(),
            .OverdueLimit = found["limitopoznienia"]->AsInteger(),
            .NoLimit = found["no_limit"]->AsInteger() >= 1,
            .OpenCredit = found["CPozostaloKredyt"]->AsDecimal() + found["Dostarczone"]->AsDecimal(),
            .OpenFactoring = found["CPozostaloFaktoring"]->AsDecimal(),
            .OverdueDays = found["Dni"]->AsInteger()};
}

bool CheckContractorLimits(const QString &kontrGUID, const QStringList &documents, const TDecimal &amount,
                           bool paysLater)
{
    const TCreditPolicy policy = CompanyCreditPolicy();
    if (!ChecksAnything(policy))
        return true;
    const TCreditVerdict verdict = AskedVerdict(kontrGUID, documents, amount, paysLater, policy, false);
    QStringList messages = verdict.Messages;
    if (!verdict.Passes && !MayExceedLimits() && paysLater)
        messages += "Dokument z odroczoną płatnością nie może być wystawiony. Limity stoją na karcie kontrahenta, "
                    "w zakładce \"Rozliczenia\".";
    DBScreenApp->ShowMessage(messages.join('\n'));
    return DecidesOnDebtor(verdict, paysLater);
}

bool MayBeginDocument(const QString &kontrGUID, const QString &document, bool &paysLater, bool noQuestion)
{
    const TCreditPolicy policy = CompanyCreditPolicy();
    if (!ChecksAnything(policy))
        return true;
    const TCreditVerdict verdict = AskedVerdict(kontrGUID, {document}, 0, paysLater, policy, noQuestion);
    if (verdict.Messages.isEmpty())
        return DecidesOnDebtor(verdict, paysLater);
    const bool asItIs = verdict.Passes || !paysLater || MayExceedLimits();
    if (!ShowContractorSettlementWarning(
            kontrGUID, asItIs ? "Zaległości kontrahenta. Czy kontynuować?"
                              : "Zaległości kontrahenta. Sprzedaż tylko za gotówkę lub kartą. Czy kontynuować?"))
        return false;
    paysLater = paysLater && asItIs;
    return true;
}

bool CheckLimitsOfDocument(const TDataSet &header, const QStringList &notes, bool issuesMore)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    const bool corrects = kind.Group == dgSales && kind.SubType == dtCorrection;
    if (!(corrects || KindUsesCredit(kind.Kind)) || IntegerOrZero(header, "paragon_printed") != 0)
        return true;
    const QString contractor = header["KontrGUID"]->AsString();
    const QStringList documents = notes + QStringList{header["GUID"]->AsString()};
    const TDecimal gross = header["brutto"]->AsDecimal();
    if (corrects && gross <= 0)
        return true;
    const bool paysLater = IsPaidLater(header["sposobplatn"]->AsInteger());
    if (issuesMore || !(corrects || IntegerOrZero(header, "FVRUdoWZ") != 0))
        return CheckContractorLimits(contractor, documents, gross, paysLater);
    DBScreenApp->ShowMessage(
        CreditByRules(GetContractorCreditState(contractor, documents), gross, paysLater, CompanyCreditPolicy())
            .Messages.join('\n'));
    return true;
}

void HoldToLimits(const QString &document)
{
    const TCreditPolicy policy = CompanyCreditPolicy();
    if (policy.SellerLimit || MayExceedLimits())
        return;
    const auto read = SqlWork->OpenQuery({"SELECT rodzaj, KontrGUID, platnikGUID, brutto, sposobplatn FROM opng "
                                          "WHERE GUID = ? AND FVRUdoWZ = 0",
                                          document});
    const TDataSet &saved = *read;
    const QString payer = saved["platnikGUID"]->AsString();
    if (payer.isEmpty() || !KindUsesCredit(saved["rodzaj"]->AsInteger()) ||
        !IsPaidLater(saved["sposobplatn"]->AsInteger()))
        return;
    // Saves for the same payer take turns from here on. Some of them hold his row already, so none could
    // lock it for itself.
    if (SqlWork->GetIntegerValue({"SELECT GET_LOCK(?, 60)", payer}) != 1)
        throw EError("Ktoś zapisuje właśnie inny dokument tego płatnika. Spróbuj ponownie za chwilę.");
    for (auto *const after : {&TSaveScope::AfterCommit, &TSaveScope::AfterRollback})
        after(*SqlWork->GetConnection(), [payer] { SqlWork->ExecSQL({"DO RELEASE_LOCK(?)", payer}); });
    if (!CreditByRules(GetContractorCreditState(saved["KontrGUID"]->AsString(), {document}),
                       saved["brutto"]->AsDecimal(), true, policy)
             .Passes)
        throw EError("Temu kontrahentowi wystawiono w tym czasie inny dokument, a oba razem przekraczają jego limit.");
}

bool KindUsesCredit(int kind)
{
    return DocKinds(kind).Delivers();
}

bool IsPaidLater(int paymentMethod)
{
    static const TLookupSql later("SELECT idn, IF(at_once, '', 'x') AS later FROM platnosc", "idn", "later");
    return !LookupText(later, paymentMethod).isEmpty();
}

int PaidAtOnce(int paymentMethod)
{
    return SqlWork->GetIntegerValue(
        {"SELECT idn FROM platnosc WHERE at_once ORDER BY idn = ? DESC, idn LIMIT 1", paymentMethod});
}

QString CheckAdvances(const QString &kontrGUID)
{
    if (!ChecksAdvances())
        return {};
    const TDecimal open = SqlWork->GetFloatValue(
        {"SELECT SUM(o.wartbrt) FROM opng n JOIN oppo o ON o.idnoperfin = n.GUID AND o.usluga = 8 "
         "WHERE n.KontrGUID = ? AND n.deleted = 0 AND n.Tymczasowa = 0",
         kontrGUID});
    return open <= 0 ? QString()
                     : "Kontrahent ma nierozliczone zaliczki" +
                           (HasRights(TurnoverRights) ? " na kwotę " + CreditAmountText(open) : QString());
}
