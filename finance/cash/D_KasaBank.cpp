#include "D_KasaBank.h"

#include <QRegularExpression>

#include "C_KasaBank.h"
#include "documents/settlement/C_SettlementAmounts.h"
#include "finance/settlements/D_Rozlicz.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"
#include "shell/start/TDVerolan.h"

TModule<TDKasaBank> DKasaBank{ssModules};

// One document

TINgPoCOMKasaBank::TINgPoCOMKasaBank(const TRaport &raport)
    : TINgPoCOMKwota(raport.Desk.Group == dgCash ? siKasa : siBank), FRaport(raport)
{
}

static int PaymentKind(TDocGroup group, bool comes)
{
    return group == dgCash ? (comes ? dkKP : dkKW) : (comes ? dkWplataDoBanku : dkWyplataZBanku);
}

bool TINgPoCOMKasaBank::NewPayment(bool comes, const QString &contractor, QDate day)
{
    const TSqlText source(IsCash() ? "SELECT waluta, rodzajdowodu FROM kasy WHERE idn = ?"
                                   : "SELECT Waluta, RodzajDowodu FROM banki WHERE Idn = ?",
                          FRaport.Desk.Number);
    const QVariantList desk = SqlWork->GetRowValues(source);
    NewDoc = {.Kind = PaymentKind(FRaport.Desk.Group, comes),
              .RodzajDowodu = desk.value(1).toString(),
              .KontrGUID = contractor,
              .Currency = desk.value(0).toInt(),
              .CashDesk = FRaport.Desk.Number,
              .Date = std::max(day, FRaport.Day)};
    return ActivateByState(omNew);
}

bool TINgPoCOMKasaBank::AfterActivate()
{
    if (IsNew()) {
        Set("nrraportu", FRaport.Number);
    } else {
        FRaport = DKasaBank->RaportOf(GetHeaderGUID());
        PlaceId = LogId = IsCash() ? siKasa : siBank;
        FIsCarriedOver =
            IsOpening() &&
            SqlWork->GetIntegerValue(
                {"SELECT EXISTS (SELECT 1 FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND idn < ?)",
                 int(FRaport.Desk.Group), FRaport.Desk.Number, FieldByName("idn")->AsInteger()}) != 0;
        SetReadOnly(ReadOnly() || !FRaport.IsOpen || FIsCarriedOver);
    }
    return MayUseDesk() && TINgPoCOMKwota::AfterActivate();
}

/// Each cash desk has its people, for receipts and for payments.
bool TINgPoCOMKasaBank::MayUseDesk()
{
    const int kind = Kind().Kind, desk = FieldByName("nrkasy")->AsInteger();
    const int right = kind == dkKP ? TShlKasy::CashIn : kind == dkKW ? TShlKasy::CashOut : TShlKasy::AnyRight;
    if (Kind().Group != dgCash || DSlowniki->ShlKasy.IsAllowed(desk, right))
        return true;
    if (!IsNew() && DSlowniki->ShlKasy.IsAllowed(desk)) {
        SetReadOnly(true);
        return true;
    }
    DBScreenApp->ShowWarning("Nie masz uprawnień do takich dokumentów w tej kasie.");
    return false;
}

void TINgPoCOMKasaBank::BeforePostHook()
{
    TINgPoCOMKwota::BeforePostHook();
    if (!IsCash() && IsOpening() && FieldByName("zaplacono")->AsDecimal() < 0)
        TakeOtherSide();
    CalcCashBankAmounts(*GetDataSet());
}

/// An account that the company has overdrawn begins with what it owes the bank.
void TINgPoCOMKasaBank::TakeOtherSide()
{
    constexpr int held = 38, owed = 63;
    Set("rodzaj", Kind().Kind == held ? owed : held);
    Set("zaplacono", -FieldByName("zaplacono")->AsDecimal());
    Set("TempWn", 0);
    Set("TempMa", 0);
}

/// The first opening balance may be moved to an earlier day, and goes along with the first document: a bank's statement
/// is of yesterday.
QString TINgPoCOMKasaBank::MisplacedDay() const
{
    const QDate day = FieldByName("datawystaw")->AsDate();
    if (!IsOpening()) {
        if (day >= FRaport.Day || DKasaBank->IsJustBegun(FRaport))
            return {};
        const QString before = DKasaBank->RaportBefore(FRaport);
        const bool mayDelete = DVerolan->DocumentKindLevel(IsCash() ? dkBilansKasy : 38).Level >= rlDelete;
        return QString("Raport %1 zaczyna się dnia %2. Dokument nie może mieć wcześniejszej daty.")
                   .arg(FRaport.Number, FRaport.Day.toString("dd.MM.yyyy")) +
               (before.isEmpty()
                    ? QString()
                    : QString("\nRaport %1 otworzy się na nowo, gdy %2 z listy stan początkowy raportu %3.")
                          .arg(before, mayDelete ? "usuniesz" : "administrator usunie", FRaport.Number));
    }
    const QDate first = SqlWork
                            ->GetValue({"SELECT MIN(datawystaw) FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? "
                                        "AND nrraportu = ? AND NOT bilans",
                                        int(FRaport.Desk.Group), FRaport.Desk.Number, FRaport.Number})
                            .toDate();
    return !first.isValid() || day <= first
               ? QString()
               : QString("Raport %1 ma już dokument z dnia %2. Nie może zacząć się później.")
                     .arg(FRaport.Number, first.toString("dd.MM.yyyy"));
}

/// A colleague may have closed the report while the document was being typed.
void TINgPoCOMKasaBank::FollowOpenRaport()
{
    const TRaport open = IsNew() && !IsOpening() ? DKasaBank->OpenRaport(FRaport.Desk) : FRaport;
    if (open.Number == FRaport.Number)
        return;
    if (Interactive)
        DBScreenApp->ShowInfo(
            QString("Raport %1 zamknięto w tym czasie.\nDokument należy teraz do otwartego raportu %2.")
                .arg(FRaport.Number, open.Number));
    if (FieldByName("datawystaw")->AsDate() == NewDoc.Date) { // as it was proposed
        NewDoc.Date = std::max(open.Day, NewDoc.Date);
        Set("datawystaw", NewDoc.Date);
    }
    FRaport = open;
    Set("nrraportu", open.Number);
}

bool TINgPoCOMKasaBank::CanApply()
{
    if (FieldByName("zaplacono")->AsDecimal() < 0 || (!IsOpening() && FieldByName("zaplacono")->AsDecimal().IsZero()))
        throw EError("Kwota musi być większa od zera.", AmountField());
    // An opening balance is there before any rate.
    if (FieldByName("Waluta")->AsInteger() != 0 && FieldByName("kurs")->AsDecimal() == 1 &&
        !FieldByName("zaplacono")->AsDecimal().IsZero())
        throw EError("Podaj kurs waluty z dnia dokumentu. Kurs 1 ma tylko złoty.", "kurs");
    FollowOpenRaport();
    if (const QString misplaced = MisplacedDay(); !misplaced.isEmpty())
        throw EError(misplaced, "datawystaw");
    // It is paid by being made out.
    Set("dataplatnosci", FieldByName("datawystaw")->Value());
    return (!Interactive || AcceptsDoubts()) && TINgPoCOMKwota::CanApply();
}

/// What is hardly ever meant, but may have to be entered all the same.
bool TINgPoCOMKasaBank::AcceptsDoubts()
{
    const auto isNew = [this](const char *field) {
        return IsNew() || FieldByName(field)->Value() != FieldByName(field)->OldValue();
    };
    QStringList doubts;
    // The first statement begins with its first document, but hardly ever weeks before it was opened.
    constexpr int usualDelay = 14;
    if (const QDate day = FieldByName("datawystaw")->AsDate(); isNew("datawystaw") && day > QDate::currentDate())
        doubts += "Dokument ma datę " + day.toString("dd.MM.yyyy") + ", która dopiero nadejdzie.";
    else if (isNew("datawystaw") && !IsOpening() && day < FRaport.Day.addDays(-usualDelay))
        doubts +=
            QString("Dokument ma datę %1, a raport %2 zaczyna się dnia %3. Jego początek przejdzie na tamten dzień.")
                .arg(day.toString("dd.MM.yyyy"), FRaport.Number, FRaport.Day.toString("dd.MM.yyyy"));
    const bool isAboutDay = !doubts.isEmpty();
    if (IsCash() && !IsOpening()) {
        const TDecimal amount = FieldByName("zaplacono")->AsDecimal();
        doubts += DKasaBank->CashShortage(
            FRaport, GetHeaderGUID(), FieldByName("datawystaw")->AsDate(), Kind().Kind == dkKW ? -amount : amount,
            QString("po tym dokumencie (%1 na %2)").arg(Kind().Name, FormatNumber(MoneyFormat, amount)));
        if (isNew("zaplacono") && ExceedsCashLimit())
            doubts += "Firmy mogą płacić sobie gotówką najwyżej 15 000,00 zł za jedną transakcję.";
    }
    doubts.removeAll({});
    return doubts.isEmpty() ||
           DBScreenApp->AskYesNo(doubts.join('\n') + "\nCzy mimo to zapisać dokument " + Kind().Name + "?", false) ||
           RefuseFor(isAboutDay ? "datawystaw" : AmountField());
}

/// The limit is that of one transaction: several invoices are several.
bool TINgPoCOMKasaBank::ExceedsCashLimit() const
{
    constexpr int limit = 15000;
    TDecimal most = Settles.isEmpty() ? FieldByName("zaplacono")->AsDecimal() : TDecimal();
    for (const TSettlement &one : Settles)
        most = std::max(most, one.Amount);
    return !FieldByName("kontrnip")->AsString().isEmpty() && most * FieldByName("kurs")->AsDecimal() > limit;
}

/// Every balance behind the document is another one.
static void ShowBalancesAnew(TDocGroup group)
{
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), [group] {
        if (IDBPlacesPersistant *const lists = TPlaces::Find(group == dgCash ? siKasa : siBank))
            lists->RefreshAll();
    });
}

void TINgPoCOMKasaBank::ApplyRecord()
{
    SqlWork->ExecSQL({"CALL kelt_kasa_tools('CHECK', ?, ?, ?, ?, '')", GetHeaderGUID(), int(FRaport.Desk.Group),
                      FRaport.Desk.Number, FRaport.Number});
    const QDate day = FieldByName("datawystaw")->AsDate();
    if (!IsOpening() && day < FRaport.Day)
        SqlWork->ExecSQL(
            {"UPDATE opng SET datawystaw = ?, datasprzed = ?, datawplywu = ? WHERE GUID = ? AND datawystaw > ?", day,
             day, day, DKasaBank->OpeningOf(FRaport.Desk), day});
    TINgPoCOMKwota::ApplyRecord();
    if (IsOpening() || day < FRaport.Day)
        NumberRaportWithin(day.year());
    ShowBalancesAnew(FRaport.Desk.Group);
}

/// In which it begins by now.
void TINgPoCOMKasaBank::NumberRaportWithin(int year)
{
    const QString before = QString::number(FRaport.Day.year()), now = QString::number(year);
    if (now != before && FRaport.Number.endsWith(before))
        SqlWork->ExecSQL({"UPDATE opng SET nrraportu = ? WHERE grupaoper = ? AND nrkasy = ? AND nrraportu = ?",
                          FRaport.Number.chopped(before.size()) + now, int(FRaport.Desk.Group), FRaport.Desk.Number,
                          FRaport.Number});
}

void TINgPoCOMKasaBank::AfterApplyChanges()
{
    if (LastApplyOK())
        FRaport = DKasaBank->RaportOf(GetHeaderGUID());
    TINgPoCOMKwota::AfterApplyChanges();
}

// Reports

QString NextRaportNumber(const QString &last, int year)
{
    static const QRegularExpression number(R"((\d+)(\D+)(\d{4})$)");
    const QRegularExpressionMatch found = number.match(last);
    if (!found.hasMatch())
        return QString("1/%1").arg(year);
    const int next = found.captured(3).toInt() == year ? found.captured(1).toInt() + 1 : 1;
    return last.left(found.capturedStart()) + QString::number(next) + found.captured(2) + QString::number(year);
}

QString TDKasaBank::OpeningOf(const TDesk &desk)
{
    return SqlWork->GetStringValue(
        {"SELECT GUID FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND bilans ORDER BY idn DESC LIMIT 1",
         int(desk.Group), desk.Number});
}

TRaport TDKasaBank::OpenRaport(const TDesk &desk)
{
    if (const QString last = OpeningOf(desk); !last.isEmpty())
        return RaportOf(last);
    const QDate today = QDate::currentDate();
    CloseRaportKasowy({desk}, (desk.Group == dgCash ? "RK " : "WB ") + NextRaportNumber({}, today.year()), today);
    return OpenRaport(desk);
}

TRaport TDKasaBank::RaportOfDay(const TDesk &desk, QDate day)
{
    const TRaport open = OpenRaport(desk);
    if (desk.Group != dgCash)
        return open;
    const QDate month(day.year(), day.month(), 1), last = LastDay(open);
    if (last >= month || DVerolan->DocumentKindLevel(dkBilansKasy).Level < rlCreate ||
        !DBScreenApp->AskYesNo(QString("W raporcie %1 ostatni dokument ma datę %2.\n"
                                       "Czy zamknąć ten raport i zacząć następny od dnia %3?")
                                   .arg(open.Number, last.toString(Qt::ISODate), month.toString(Qt::ISODate))))
        return open;
    CloseRaportKasowy(open, NextRaportNumber(open.Number, month.year()), month);
    return OpenRaport(desk);
}

TRaport TDKasaBank::RaportOf(const QString &document)
{
    const QVariantList found = SqlWork->GetRowValues(
        {"SELECT O.grupaoper, O.nrkasy, O.nrraportu, B.datawystaw, NOT EXISTS (SELECT 1 FROM v_kasa_bank N "
         "WHERE N.grupaoper = O.grupaoper AND N.nrkasy = O.nrkasy AND N.bilans AND N.idn > B.idn) "
         "FROM opng O JOIN v_kasa_bank B ON B.grupaoper = O.grupaoper "
         "AND B.nrkasy = O.nrkasy AND B.nrraportu = O.nrraportu AND B.bilans "
         "WHERE O.GUID = ?",
         document});
    if (found.isEmpty())
        return {};
    return {{TDocGroup(found[0].toInt()), found[1].toInt()}, found[2].toString(), found[3].toDate(), found[4].toBool()};
}

QString TDKasaBank::RaportBefore(const TRaport &open)
{
    return SqlWork->GetStringValue({"SELECT nrraportu FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND bilans "
                                    "ORDER BY idn DESC LIMIT 1, 1",
                                    int(open.Desk.Group), open.Desk.Number});
}

QDate TDKasaBank::LastDay(const TRaport &raport)
{
    return SqlWork
        ->GetValue({"SELECT MAX(datawystaw) FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND nrraportu = ?",
                    int(raport.Desk.Group), raport.Desk.Number, raport.Number})
        .toDate();
}

bool TDKasaBank::IsJustBegun(const TRaport &raport)
{
    return SqlWork->GetIntegerValue(
               {"SELECT COUNT(*) < 2 AND IFNULL(SUM(wplata - wyplata), 0) = 0 FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? "
                "AND bilans",
                int(raport.Desk.Group), raport.Desk.Number}) != 0;
}

TDecimal TDKasaBank::Balance(const TRaport &raport)
{
    return SqlWork->GetFloatValue(
        {"SELECT SUM(wplata - wyplata) FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND nrraportu = ?",
         int(raport.Desk.Group), raport.Desk.Number, raport.Number});
}

TDecimal TDKasaBank::LowestBalance(const TRaport &raport, QDate from, const QString &document, QDate day,
                                   const TDecimal &amount)
{
    return SqlWork->GetFloatValue(
        {"SELECT MIN(stan) FROM (SELECT SUM(SUM(kwota)) OVER (ORDER BY dzien) AS stan "
         "FROM (SELECT GREATEST(datawystaw, ?) AS dzien, wplata - wyplata AS kwota FROM v_kasa_bank "
         "WHERE grupaoper = ? AND nrkasy = ? AND nrraportu = ? AND GUID <> ? UNION ALL SELECT ?, ?) dowody "
         "GROUP BY dzien) AS dni",
         from, int(raport.Desk.Group), raport.Desk.Number, raport.Number, document, std::max(from, day), amount});
}

QString TDKasaBank::CashShortage(const TRaport &raport, const QString &document, QDate day, const TDecimal &amount,
                                 const QString &change)
{
    const QDate before = SqlWork->GetValue({"SELECT datawystaw FROM v_kasa_bank WHERE GUID = ?", document}).toDate();
    const bool isMoved = before.isValid() && before != day;
    const QDate from = isMoved ? std::min(before, day) : day;
    const TDecimal now = LowestBalance(raport, from), then = LowestBalance(raport, from, document, day, amount);
    if (then >= 0 || then >= now)
        return {};
    const QString where = now == Balance(raport) && !isMoved
                              ? "W kasie jest"
                              : "Od dnia " + from.toString(Qt::ISODate) + " w kasie jest najmniej";
    return QString("%1 %2, a %3 byłoby %4.")
        .arg(where, FormatNumber(MoneyFormat, now), change, FormatNumber(MoneyFormat, then));
}

QString TDKasaBank::DoubtAboutNext(const TRaport &open, QDate day)
{
    const QVariantList later = SqlWork->GetRowValues(
        {"SELECT SUM(datawystaw >= ?), MAX(datawystaw) > ?, SUM(IF(datawystaw < ?, wplata - wyplata, 0)) "
         "FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND nrraportu = ?",
         day, day, day, int(open.Desk.Group), open.Desk.Number, open.Number});
    if (later.value(1).toBool() && day > open.Day)
        return QString("Raport %1 ma już dokumenty od dnia %2 (%3). Przejdą do następnego, a ten zamknie się kwotą %4."
                       "\nCzy tak ma być?")
            .arg(open.Number, day.toString("dd.MM.yyyy"), later[0].toString(),
                 FormatNumber(MoneyFormat, later[2].value<TDecimal>()));
    // In the evening the next one may begin tomorrow.
    return day <= QDate::currentDate().addDays(1)
               ? QString()
               : QString("Następny raport zacznie się dopiero dnia %1, a wcześniejszych dokumentów nie przyjmie."
                         "\nCzy tak ma być?")
                     .arg(day.toString("dd.MM.yyyy"));
}

void TDKasaBank::CloseRaportKasowy(const TRaport &open, const QString &nextNumber, QDate nextDay)
{
    constexpr int created = 2;
    const TDesk &desk = open.Desk;
    const QString opening = NewGUIDString();
    TSaveScope save(*SqlWork->GetConnection());
    if (!open.Number.isEmpty()) // somebody else may have closed it
        SqlWork->ExecSQL({"CALL kelt_kasa_tools('CHECK', '', ?, ?, ?, '')", int(desk.Group), desk.Number, open.Number});
    SqlWork->ExecSQL({"CALL kelt_kasa_tools('NEXT.REPORT', ?, ?, ?, ?, ?)", opening, int(desk.Group), desk.Number,
                      nextNumber.trimmed(), nextDay});
    if (EventLog)
        EventLog->WriteText(desk.Group == dgCash ? siKasa : siBank, created, "Otwarcie raportu " + nextNumber.trimmed(),
                            "opng", opening);
    ShowBalancesAnew(desk.Group);
    save.Commit();
}

// Desks

bool MayCloseDesk(const TDataSet &card, TDocGroup group)
{
    const TField &closed = *card["nieaktywna"];
    if (closed.AsInteger() == 0 || closed.Value() == closed.OldValue())
        return true;
    const bool isCash = group == dgCash;
    const TRaport open = DKasaBank->RaportOf(DKasaBank->OpeningOf({group, card["idn"]->AsInteger()}));
    const TDecimal money = DKasaBank->Balance(open);
    const int entries = SqlWork->GetIntegerValue(
        {"SELECT COUNT(*) FROM v_kasa_bank WHERE grupaoper = ? AND nrkasy = ? AND nrraportu = ? AND NOT bilans",
         int(group), open.Desk.Number, open.Number});
    QStringList reasons;
    if (money != 0)
        reasons += QString(isCash ? "W tej kasie jest jeszcze %1 %2." : "Na tym rachunku jest jeszcze %1 %2.")
                       .arg(FormatNumber(MoneyFormat, money), card["WalutaLK"]->AsString());
    if (entries > 0)
        reasons += QString(isCash ? "Raport %1 jest otwarty, a ma już dowody (%2)."
                                  : "Wyciąg %1 jest otwarty, a ma już operacje (%2).")
                       .arg(open.Number, QString::number(entries));
    return reasons.isEmpty() ||
           DBScreenApp->AskYesNo(
               reasons.join(u'\n') + (isCash ? "\nCzy mimo to ją zamknąć?" : "\nCzy mimo to go zamknąć?"), false);
}

QList<TDesk> TDKasaBank::AllowedDesks(TDocGroup group, std::optional<int> currency)
{
    TSqlText sql =
        group == dgCash ? "SELECT idn FROM kasy WHERE nieaktywna = 0" : "SELECT Idn FROM banki WHERE nieaktywna = 0";
    if (group == dgCash && !User->IsAdminModeActive())
        sql += " AND " + DSlowniki->ShlKasy.Condition("idn");
    if (currency)
        sql += TSqlText(" AND waluta = ?", *currency);
    QList<TDesk> desks;
    const auto rows = SqlWork->OpenQuery(sql + " ORDER BY 1");
    for (; !rows->Eof(); rows->Next())
        desks += {group, rows->Fields()[0]->AsInteger()};
    return desks;
}

/// One of them that somebody names by an arrow or its letters: an Enter alone chooses none.
static bool ChooseUnproposed(TClientDataSetBrowseShell &desks, const QString &caption)
{
    QStringList names;
    ReadEachRow(*desks.GetDataSet(),
                [&] { names += QString("%1 (%2)").arg(desks["nazwa"]->AsString(), desks["waluta"]->AsString()); });
    const int chosen = DBScreenApp->ChooseRadio(caption, names, -1);
    if (chosen >= 0)
        desks.GetDataSet()->SetRecNo(chosen + 1);
    return chosen >= 0;
}

bool TDKasaBank::ChooseDesk(TDesk &desk, const QString &caption, std::optional<int> currency, bool proposes)
{
    const QList<TDesk> allowed = AllowedDesks(desk.Group, currency);
    if (allowed.isEmpty()) {
        const QString missing = desk.Group == dgCash ? "Brak pozycji w słowniku Kas" : "Brak pozycji w słowniku Banków";
        const QString way = desk.Group == dgCash ? "Dopisz w nim kasę w tej walucie albo poproś o prawo do niej."
                                                 : "Dopisz w nim rachunek w tej walucie.";
        DBScreenApp->ShowMessage(
            !currency ? missing
                      : QString("%1 dla waluty %2.\n%3").arg(missing, LookupText(Lookups::Currencies, *currency), way));
        return false;
    }
    if (allowed.size() > 1) {
        QVariantList numbers;
        for (const TDesk &one : allowed)
            numbers += one.Number;
        TFlatCDSShell rows(
            desk.Group == dgCash
                ? TSqlText("SELECT K.idn, K.nazwakasy AS nazwa, K.symbol AS opis, W.Symbol AS waluta FROM kasy K "
                           "LEFT JOIN waluty W ON W.IDN = K.waluta WHERE K.idn IN (?) ORDER BY K.idn",
                           numbers)
                : TSqlText(
                      "SELECT B.Idn AS idn, B.NazwaKonta AS nazwa, B.Konto AS opis, W.Symbol AS waluta FROM banki B "
                      "LEFT JOIN waluty W ON W.IDN = B.Waluta WHERE B.Idn IN (?) ORDER BY B.Idn",
                      numbers));
        rows.KeyFieldName = "idn";
        rows.FieldDefs() = {Col("nazwa", "Nazwa", 28), Col("opis", desk.Group == dgCash ? "Symbol" : "Konto", 30),
                            Col("waluta", "Waluta", 6)};
        rows.Reopen();
        rows.LocateKey(desk.Number);
        if (!(proposes ? EDBChoiceExecute(caption, rows) : ChooseUnproposed(rows, caption)))
            return false;
        desk.Number = rows["idn"]->AsInteger();
        return true;
    }
    desk = allowed.first();
    return true;
}

// Payments

/// Money of a day that is counted already is handed over today.
static QDate DayOfPayment(const TDesk &desk, QDate wanted)
{
    return wanted >= DKasaBank->OpenRaport(desk).Day ? OpenDay(desk.Group, wanted) : QDate::currentDate();
}

std::unique_ptr<TINgPoCOMKasaBank> TDKasaBank::BeginPayment(const QStringList &documents, TDocGroup group, QDate day,
                                                            std::optional<TDecimal> atMost)
{
    const auto rows = SqlWork->OpenQuery({"SELECT GUID, KontrGUID, platnikGUID, Waluta_rozliczen, CPozostaloWal, Numer "
                                          "FROM v_rozrachunki_otwarte "
                                          "WHERE GUID IN (?) ORDER BY dataplatnosci, idn",
                                          QVariantList(documents.begin(), documents.end())});
    const TDataSet &row = *rows;
    if (row.IsEmpty())
        throw EError("Te dokumenty są już rozliczone albo jeszcze tymczasowe.");
    const QString payer = row["platnikGUID"]->AsString();
    const int currency = row["Waluta_rozliczen"]->AsInteger(), side = row["CPozostaloWal"]->AsDecimal().Sign();
    QList<TSettlement> settles;
    QStringList numbers;
    TDecimal amount;
    for (; !rows->Eof(); rows->Next()) {
        const TDecimal open = row["CPozostaloWal"]->AsDecimal();
        if (row["platnikGUID"]->AsString() != payer || row["Waluta_rozliczen"]->AsInteger() != currency ||
            open.Sign() != side)
            throw EError("Jeden dokument może zapłacić tylko należności albo tylko zobowiązania jednego płatnika, w "
                         "jednej walucie.");
        const TDecimal paid = atMost ? std::min(open.Abs(), *atMost - amount) : open.Abs();
        settles += {row["GUID"]->AsString(), paid};
        numbers += row["Numer"]->AsString();
        amount += paid;
    }
    TDesk desk{group};
    if (!ChooseDesk(desk, group == dgCash ? "Wybierz kasę" : "Wybierz rachunek bankowy", currency))
        return {};
    if (day != QDate::currentDate())
        day = DayOfPayment(desk, day);
    auto payment = std::make_unique<TINgPoCOMKasaBank>(RaportOfDay(desk, day));
    if (!payment->NewPayment(side > 0, payer, day))
        return {};
    KeepTypedBuyer(*payment->GetNgDataSet(),
                   *SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", settles.first().Document}));
    payment->Set("zaplacono", amount);
    payment->Set("opis", "Zapłata za " + numbers.join(", "));
    payment->Settles = settles;
    return payment;
}

QString TDKasaBank::CreatePayment(const QStringList &documents, TDocGroup group, QDate day,
                                  std::optional<TDecimal> atMost)
{
    const auto payment = BeginPayment(documents, group, day, atMost);
    if (!payment)
        return {};
    payment->Interactive = true; // who pays sits in front of it, though he sees no window
    try {
        return payment->ApplyChanges() ? payment->GetHeaderGUID() : QString();
    } catch (const EAbort &) { // he was asked, and would rather not
        return {};
    }
}

/// "KP/00012 z dnia 30.12.2026 (123,00)"
static QString PaymentText(const TDataSet &payment, const char *amount)
{
    return QString("%1 z dnia %2 (%3)")
        .arg(payment["Numer"]->AsString(), payment["datawystaw"]->AsDate().toString("dd.MM.yyyy"),
             FormatNumber(MoneyFormat, payment[amount]->AsDecimal()));
}

/// Kinds of methods that are paid at once ("rodzaj" of "platnosc"); others are cash.
constexpr int CardPayment = 2;

/// A settlement that was taken back has left its payment behind: money is not handed over twice for one document.
/// Leaves what such payments don't cover; false when the user would rather not pay now. Only the same amount is
/// proposed: another one is hardly meant for it.
static bool SettleWithFormerPayments(const QString &guid, int kind, TDecimal &amount)
{
    const auto rows = SqlWork->OpenQuery(
        {"SELECT P.GUID, P.Numer, P.datawystaw, ABS(P.CPozostaloWal) AS Otwarte "
         "FROM v_rozrachunki O JOIN v_rozrachunki_otwarte P ON P.platnikGUID = O.platnikGUID "
         "AND P.Waluta_rozliczen = O.Waluta_rozliczen AND P.rodzaj = ? JOIN kontrah K ON K.GUID = O.platnikGUID "
         "WHERE O.GUID = ? AND (K.nip <> '' OR _Names_Number(P.opis, O.Numer)) "
         "ORDER BY ABS(P.CPozostaloWal) <> ?, P.idn",
         kind, guid, amount});
    const TDataSet &row = *rows;
    QList<TSettlement> settles;
    QStringList former;
    TDecimal covered, paid;
    for (; !rows->Eof() && covered < amount; rows->Next()) {
        const TDecimal open = row["Otwarte"]->AsDecimal();
        settles += {row["GUID"]->AsString(), std::min(open, amount - covered)};
        former += PaymentText(row, "Otwarte");
        covered += settles.last().Amount;
        paid += open;
    }
    if (settles.isEmpty())
        return true;
    TMessageDialog question("Z tym płatnikiem nie rozliczono jeszcze: " + former.join(", ") +
                                ".\nCzy to jest zapłata za ten dokument?\n\"Nie\" wystawi następny dowód zapłaty.",
                            {}, mkYesNoCancel);
    question.SetDefaultResult(paid == amount ? mrYes : mrNo);
    const TModalResult answer = question.Ask();
    if (answer == mrYes) {
        DRozlicz->Settle(guid, settles);
        amount -= covered;
    }
    return answer == mrYes || answer == mrNo;
}

void TDKasaBank::CreatePaymentForDocument(const QString &guid)
{
    const QVariantList how =
        SqlWork->GetRowValues({"SELECT P.rodzaj, O.datawystaw, O.Numer FROM v_rozrachunki_otwarte O JOIN platnosc P "
                               "ON P.idn = O.sposobplatn WHERE O.GUID = ? AND P.at_once "
                               "AND O.grupaoper NOT IN (6, 9, 11)",
                               guid});
    if (how.isEmpty())
        return;
    // Of a correction: what is open of it together with all that it corrects, when that is less.
    const QVariantList open =
        SqlWork->GetRowValues({"SELECT MAX(IF(O.GUID = N.GUID, O.CPozostaloWal, NULL)), SUM(O.CPozostaloWal) "
                               "FROM opng N JOIN opng C ON C.GUID = N.GUID OR N.KorektaGUID <> '' "
                               "AND (C.GUID = N.KorektaGUID OR C.KorektaGUID = N.KorektaGUID) "
                               "JOIN v_rozrachunki O ON O.GUID = C.GUID AND O.deleted = 0 "
                               "WHERE N.GUID = ?",
                               guid});
    const TDecimal own = open[0].value<TDecimal>(), all = open[1].value<TDecimal>();
    if (own.Sign() != all.Sign())
        return;
    const TDocGroup group = how[0].toInt() == CardPayment ? dgBank : dgCash;
    const TDocKindRec &payment = DocKinds(PaymentKind(group, own.Sign() > 0));
    TDecimal amount = std::min(own.Abs(), all.Abs());
    const bool may = DVerolan->DocumentKindLevel(payment.Kind).Level >= rlCreate;
    try {
        if (SettleWithFormerPayments(guid, payment.Kind, amount) &&
            (amount.IsZero() || (may && !CreatePayment({guid}, group, how[1].toDate(), amount).isEmpty())))
            return;
    } catch (const EError &refusal) {
        DBScreenApp->ShowWarning(refusal.Message());
    }
    // Who is merely refused believes that nothing was saved, and types it again.
    DBScreenApp->ShowInfo(
        QString("Dokument %1 jest zapisany.\nNie ma tylko dowodu jego zapłaty (%2)%3")
            .arg(how[2].toString(), payment.Name, may ? "." : ": musi go wystawić ktoś, kto ma do tego uprawnienia."));
}

void TDKasaBank::TakeBackFormerPayment(const QString &guid, int formerMethod)
{
    // Whoever pays several documents at once has brought money. What was made out for this one alone may be a mistake.
    const auto rows = SqlWork->OpenQuery(
        {"SELECT P.GUID, P.Numer, P.datawystaw, P.rodzaj, ABS(P.CKwotaWal) AS Kwota, D.Numer AS Dokument "
         "FROM v_rozrachunki D JOIN platnosc B ON B.idn = ? AND B.at_once "
         "JOIN platnosc A ON A.idn = D.sposobplatn AND (A.at_once = 0 OR A.rodzaj <> B.rodzaj) "
         "JOIN rozrach R ON R.idnoper = D.GUID JOIN v_rozrachunki P ON P.GUID = R.idnoper2 "
         "AND P.grupaoper = IF(B.rodzaj = ?, ?, ?) AND ABS(P.CKwotaWal) = ABS(R.kwotawal) "
         "WHERE D.GUID = ? ORDER BY P.idn",
         formerMethod, CardPayment, int(dgBank), int(dgCash), guid});
    if (rows->IsEmpty())
        return;
    const TDataSet &row = *rows;
    const TDocKindRec &kind = DocKinds(row["rodzaj"]->AsInteger());
    const QString document = row["Dokument"]->AsString();
    QStringList payments, names;
    for (; !rows->Eof(); rows->Next()) {
        payments += row["GUID"]->AsString();
        names += PaymentText(row, "Kwota");
    }
    const QString told = QString("Dokument %1 ma teraz inny sposób płatności, ale nadal rozlicza go zapłata: %2.")
                             .arg(document, names.join(", "));
    if (!TDRozlicz::MaySettle())
        return DBScreenApp->ShowInfo(
            told + "\nJeśli pieniędzy nie było, rozliczenie musi cofnąć ktoś, kto ma do tego uprawnienia.");
    const bool mayDelete = DVerolan->DocumentKindLevel(kind.Kind).Level >= rlDelete;
    if (!DBScreenApp->AskYesNo(
            told + (mayDelete ? "\nCzy cofnąć rozliczenie i usunąć tę zapłatę?"
                              : "\nCzy cofnąć rozliczenie? Samą zapłatę musi potem usunąć ktoś, kto ma do tego "
                                "uprawnienia."),
            false))
        return;
    DRozlicz->Settle(guid, {}, payments);
    TShellKasaBank desk(kind.Group);
    for (qsizetype i = 0; mayDelete && i < payments.size(); ++i)
        if (!desk.SetDeletedFlag(payments[i], true)) // it has said why
            DBScreenApp->ShowInfo("Rozliczenie jest cofnięte, ale zapłata pozostaje: " + names[i]);
    if (IDBPlacesPersistant *const lists = TPlaces::Find(kind.Group == dgCash ? siKasa : siBank))
        lists->RefreshRows(QVariantList(payments.begin(), payments.end()));
}
