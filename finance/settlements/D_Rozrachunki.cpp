#include "D_Rozrachunki.h"

#include <list>

#include "D_Rozlicz.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

static const TSetting<QString> SettlementAccount("FK", "GenerujZapisyRODlaKont", "20");
static const TMemoSetting SettlementAccounts("FK", "GenerujZapisy_RO_DlaKont", "");

TINgPoCOMRozrachunki::TINgPoCOMRozrachunki() : TINgPoCOMKwota(siRozrachunki) {}

bool TINgPoCOMRozrachunki::CanApply()
{
    if (Interactive && FieldByName("KontrGUID")->AsString().isEmpty())
        throw EError("Kontrahent lub płatnik nie został wybrany", "KontrGUID");
    const TDecimal amount = FieldByName(AmountField())->AsDecimal();
    if (Interactive && amount.IsZero())
        throw EError("Należy podać kwotę.", AmountField());
    // A debt with a minus is a correction. A repayment would count as one with a plus.
    if (Interactive && amount < 0 && (Kind().SettlementKind == sePaymentIn || Kind().SettlementKind == sePaymentOut))
        throw EError("Kwota musi być większa od zera.", AmountField());
    return TINgPoCOMKwota::CanApply();
}

int KindOfEntry(bool debit, const TDecimal &amount, bool repayments)
{
    static constexpr int kinds[2][2][2]{// credit, then debit; positive, then negative; a debt, then its repayment
                                        {{44, 55}, {49, 88}},
                                        {{43, 56}, {48, 89}}};
    return kinds[debit][amount < 0][repayments];
}

namespace {

constexpr int Liability = 44, RepaymentToSupplier = 56;

/// With its header's fields; the rest follows from the kind.
QString CreateSettlementDocument(const TNgTransact &start, const QList<std::pair<const char *, QVariant>> &values,
                                 const QList<TSettlement> &settles = {})
{
    TINgPoCOMRozrachunki document;
    document.NewDoc = start;
    if (!document.ActivateByState(omNew))
        throw EError("Nie można wystawić dokumentu rozrachunkowego.");
    for (const auto &[field, value] : values)
        document.Set(field, value);
    document.Settles = settles;
    if (!document.ApplyChanges())
        throw EError("Dokument rozrachunkowy nie został zapisany.");
    return document.GetHeaderGUID();
}

QStringList AccountPrefixes()
{
    QStringList prefixes;
    for (const QString &line : SettlementAccounts().split(u'\n'))
        if (!line.trimmed().isEmpty())
            prefixes += line.trimmed();
    return prefixes.isEmpty() ? QStringList{SettlementAccount()} : prefixes;
}

TSqlText OnSettlementAccount(const TSqlText &column, const QString &before)
{
    QList<TSqlText> any;
    for (const QString &prefix : AccountPrefixes())
        any += column + TSqlText(" LIKE ?", StartsWith(before + prefix));
    return "(" + TSqlText::Joined(any, " OR ") + ")";
}

bool HasLiveDocument(const QVariant &guid)
{
    return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM opng WHERE GUID = ? AND deleted = 0", guid}) > 0;
}

void CreateFromEntry(const TDataSet &entry, bool repayments)
{
    const QVariant day = entry["datawystaw"]->Value();
    const TDecimal amount = entry["brutto"]->AsDecimal();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"DELETE FROM opng WHERE GUID = ? AND deleted = 1", entry["guid"]->Value()});
    CreateSettlementDocument({.Kind = KindOfEntry(entry["stronawn"]->AsBoolean(), amount, repayments),
                              .KontrGUID = entry["kontrguid"]->AsString(),
                              .Date = entry["datawystaw"]->AsDate(),
                              .GUID = entry["guid"]->AsString()},
                             {{"datadekretacji", day},
                              {"dataplatnosci", entry["data_oper"]->Value()},
                              {"opis", entry["opis"]->Value()},
                              {"nrdokfin", entry["nrdokfin"]->Value()},
                              {"kontofk", entry["kontofk"]->Value()},
                              {"RodzajDowodu", entry["rodzajdowodu"]->Value()},
                              {repayments ? "zaplacono" : "brutto", QVariant::fromValue(amount)},
                              {"zaksiegowana", 1}});
    save.Commit();
}

} // namespace

// Advances

QString TDRozrachunki::AdvanceRefusal(const TDataSet &invoice)
{
    if (!DocKinds(invoice["rodzaj"]->AsInteger())
             .IsOneOf({dkFakturaZakupu, dkRachunekZakupu, dkZakupPozostaly, dkRachunekPozostaly}))
        return "Nieprawidłowy dokument. Funkcja jest dostępna tylko dla dokumentów ZP i ZT";
    if (invoice["Is_RO"]->AsInteger() >= 1)
        return "Rozliczenie dla zaliczkobiorcy już zostało stworzone.";
    if (!invoice["CRozliczoneWal"]->AsDecimal().IsZero())
        return "Dokument jest już rozliczony!";
    if (invoice["KontrGUID"]->AsString() != invoice["platnikGUID"]->AsString())
        return "Pola \"kontrahent\" i \"płatnik\" muszą być takie same!";
    return {};
}

bool TDRozrachunki::SettleAdvance(const QString &guid, const std::function<bool(QVariant &holder)> &choose)
{
    const auto row = SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ? AND deleted = 0", guid});
    const TDataSet &invoice = *row;
    if (invoice.IsEmpty())
        return false;
    if (const QString refusal = AdvanceRefusal(invoice); !refusal.isEmpty()) {
        DBScreenApp->ShowMessage(refusal);
        return false;
    }
    QVariant holder;
    if (!choose(holder))
        return false;

    const QVariant gross = invoice["brutto"]->Value();
    const QDate day = OpenDay(dgSettlements, invoice["datawystaw"]->AsDate());
    const auto document = [&](int kind, const QVariant &contractor) {
        return TNgTransact{.Kind = kind, .KontrGUID = contractor.toString(), .Date = day};
    };
    const std::pair<const char *, QVariant> number{"nrdokfin", invoice["nrdokfin"]->Value()},
        ownNumber{"nrwewn", invoice["nrwewn"]->Value()}, sold{"datasprzed", invoice["datasprzed"]->Value()};
    // Paid in the home currency, it pays an invoice in the same.
    QList<TSettlement> paid;
    if (invoice["Waluta_rozliczen"]->AsInteger() == 0 && invoice["rozrachunek"]->AsInteger() != 0)
        paid += {guid, std::min(invoice["CKwotaWal"]->AsDecimal(), invoice["brutto"]->AsDecimal())};

    TSaveScope save(*SqlWork->GetConnection());
    const QString owed =
        CreateSettlementDocument(document(Liability, holder), {number,
                                                               ownNumber,
                                                               sold,
                                                               {"brutto", gross},
                                                               {"opis", invoice["opis"]->Value()},
                                                               {"dataplatnosci", invoice["dataplatnosci"]->Value()}});
    const QString holderName = SqlWork->GetStringValue({"SELECT kontrnazwa FROM opng WHERE GUID = ?", owed});
    CreateSettlementDocument(
        document(RepaymentToSupplier, invoice["KontrGUID"]->Value()),
        {number, ownNumber, sold, {"zaplacono", gross}, {"opis", "Rozliczenie zaliczki " + holderName}}, paid);
    if (!SetIsRO(guid, true)) // while the holder was being chosen
        throw EError("Zaliczkę za ten dokument rozliczono w tym czasie na innym stanowisku.");
    save.Commit();
    TPlaces::Place(siSprzedaz)->RefreshRows({guid});
    return true;
}

// Entries of the bookkeeping

bool TDRozrachunki::HasSettlementEntries(const QString &operation)
{
    return SqlWork->GetIntegerValue(
               TSqlText("SELECT COUNT(*) AS IleKontRozrach FROM zapisy z WHERE z.idnoper = ? AND ", operation) +
               OnSettlementAccount("z.konto", "*|")) > 0;
}

void TDRozrachunki::GenerateEntriesRO(const QString &key, bool byEntry, bool repayments)
{
    TFProgressWizard &progress = ProgressWizard();
    progress.Start("Generowanie zapisów RO MA i RO WN na podstawie dekretu",
                   "Sprawdzenie powiązania zapisu z operacją.");
    const auto end = qScopeGuard([&] { progress.Close(); });
    if (HasLiveDocument(key))
        return progress.FinishWarning("Te zapisy są już powiązane z operacją");
    progress.AddStep("Tworzenie zestawu danych.");
    const auto entries = SqlWork->OpenQuery(
        "SELECT DISTINCT z.rodzajdowodu, z.guid, z.data_dowodu AS datawystaw, z.data_oper, z.konto AS kontofk, "
        "z.kwota AS brutto, z.stronawn, z.opis, z.numer_dok AS nrdokfin, k.GUID AS kontrguid FROM zapisy z "
        "JOIN plankont p ON p.symbol = z.konto AND p.Rok = z.rok JOIN kontrah k ON k.GUID = p.obcyGUID WHERE " +
        TSqlText(byEntry ? "z.guid = ? AND " : "z.idnoper = ? AND ", key) + OnSettlementAccount("p.symbol_fmt", {}));
    progress.AddLine("Wartość klucza `GenerujZapisyRODlaKont`: \"" + AccountPrefixes().join(", ") + '"');
    if (entries->IsEmpty())
        progress.AddNotice("Brak zapisów dla kont rozrachunkowych.");
    else if (entries->RecordCount() == 1)
        progress.AddLine("Zostanie utworzony tylko jeden zapis.");
    progress.SetMax(entries->RecordCount());
    int repeated = 0;
    for (; !entries->Eof(); entries->Next()) {
        progress.StepBy(1);
        if (HasLiveDocument((*entries)["guid"]->Value())) {
            ++repeated;
            continue;
        }
        try {
            CreateFromEntry(*entries, repayments);
        } catch (const EError &) { // the others go on
            progress.AddExceptionError(
                QString("Wystąpił błąd przy zapisie o nr dok fin'%1'").arg((*entries)["nrdokfin"]->AsString()));
        }
    }
    progress.FinishInfo(QString("Zakończenie przenoszenia %1 rekordów. Zostało powtórzonych %2 rekordów ")
                            .arg(entries->RecordCount())
                            .arg(repeated));
}

// Single documents

/// Who has settled an employee's advance has made two documents and closed an invoice: their GUIDs and numbers, when
/// this is one of the two.
static QVariantList RestOfAdvance(const QString &guid)
{
    return SqlWork->GetRowValues(
        {"SELECT P.GUID, (SELECT Numer FROM v_rozrachunki WHERE GUID = P.GUID), I.GUID, "
         "(SELECT Numer FROM v_rozrachunki WHERE GUID = I.GUID) FROM opng D "
         "JOIN opng P ON P.nrdokfin = D.nrdokfin AND P.datawystaw = D.datawystaw AND P.deleted = 0 "
         "AND P.rodzaj = ? - D.rodzaj AND P.brutto + P.zaplacono = D.brutto + D.zaplacono "
         "JOIN opng I ON I.nrdokfin IN ('', D.nrdokfin) AND I.datasprzed <=> D.datasprzed AND I.deleted = 0 "
         "AND I.Is_RO AND I.KontrGUID IN (D.KontrGUID, P.KontrGUID) AND I.brutto = D.brutto + D.zaplacono "
         "WHERE D.GUID = ? AND D.rodzaj IN (?, ?)",
         Liability + RepaymentToSupplier, guid, Liability, RepaymentToSupplier});
}

bool TDRozrachunki::DeleteRO(const QString &guid)
{
    if (!HasLiveDocument(guid))
        return false;
    const QVariantList rest = RestOfAdvance(guid);
    const QString other = rest.value(0).toString(), invoice = rest.value(2).toString();
    if (!rest.isEmpty() &&
        !DBScreenApp->AskYesNo(QString("Ten dokument rozlicza zaliczkę pracownika razem z dokumentem %1.\n"
                                       "Czy usunąć oba? Dokument %2 będzie znów do zapłaty.")
                                   .arg(rest[1].toString(), rest[3].toString())))
        return false;
    std::list<TINgPoCOMRozrachunki> documents;
    for (const QString &one : rest.isEmpty() ? QStringList{guid} : QStringList{guid, other}) {
        TINgPoCOMRozrachunki &document = documents.emplace_back();
        if (!document.ActivateByState(omEdit, one)) // it may ask about one that is booked
            return false;
        if (document.ReadOnly()) {
            DBScreenApp->ShowWarning("Tego dokumentu nie można usunąć, bo można go tylko oglądać.");
            return false;
        }
    }
    TSaveScope save(*SqlWork->GetConnection());
    if (!rest.isEmpty()) {
        DRozlicz->Settle(invoice, {}, {guid, other});
        SetIsRO(invoice, false);
    }
    for (TINgPoCOMRozrachunki &document : documents) {
        document.Set("brutto", 0);
        document.Set("zaplacono", 0);
        if (!document.ApplyChanges())
            return false;
        SqlWork->ExecSQL({"UPDATE opng SET deleted = 1 WHERE GUID = ?", document.GetHeaderGUID()});
    }
    save.Commit();
    return true;
}

bool TDRozrachunki::SetIsRO(const QString &document, bool value)
{
    return SqlWork->ExecSQL(
               {"UPDATE opng SET Is_RO = ? WHERE GUID = ? AND Is_RO <> ?", int(value), document, int(value)}) > 0;
}
