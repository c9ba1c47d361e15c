#include "C_KartyPracy.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "platform/data/Formats.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "shell/places/SysIds.h"

TDecimal WorkedPercent(const TDecimal &hours, const TDecimal &left)
{
    return left <= 0 ? TDecimal() : (hours * 100).DividedBy(left, 2);
}

TDecimal WorkedHours(const TDecimal &percent, const TDecimal &left)
{
    return percent == 100 ? left : (left * percent).Rounded(2).DividedBy(100, 4);
}

bool MayBookHours(const QString &cardGUID, const TDecimal &hours)
{
    if (hours <= 0)
        return true;
    const auto text = [](const TDecimal &number) { return FormatNumber("#,##0.##", number); };
    const TDecimal left =
        SqlWork->GetFloatValue({"SELECT Duration - Work_Duration FROM crm_commisions WHERE GUID = ?", cardGUID});
    return hours <= left || DBScreenApp->AskYesNo(QString("Na karcie zostało %1 godz. Czy rozliczyć %2 godz.?")
                                                      .arg(text(left < 0 ? TDecimal() : left), text(hours)),
                                                  false);
}

QDate TWorkDay::Propose(const QDate &initial)
{
    const QDate day = FDay.ValueOr(initial);
    const bool isOfPile = day == FPile && !FPileEnds.hasExpired();
    FDoubted = day == QDate::currentDate() || isOfPile ? QDate() : day;
    FMeant = {};
    return day;
}

void TWorkDay::Choose(const QDate &day)
{
    FDay.Choose(day);
    if (day != FPile)
        FPile = {};
    if (day == FDoubted)
        FMeant = day;
}

QDate TWorkDay::Meant(const QDate &day, const QString &field)
{
    const bool isDoubted = day.isValid() && day == FDoubted;
    if (isDoubted && !FMeant.isValid())
        FMeant = Ask(day, field);
    const QDate meant = isDoubted ? FMeant : day;
    if (meant == FPile)
        FPileEnds.setRemainingTime(Pause);
    return meant;
}

QDate TWorkDay::Ask(const QDate &day, const QString &field)
{
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Data pracy została z poprzedniej karty: " + day.toString("dd.MM.yyyy") + '.',
        "Czy ta praca i następne też są z tego dnia? „Nie” zapisze ją z dzisiejszą datą.", mkYesNoCancel);
    if (answer != mrYes && answer != mrNo)
        throw EAbort(field);
    const QDate meant = answer == mrYes ? day : QDate::currentDate();
    FDay.Choose(meant);
    FPile = answer == mrYes ? day : QDate();
    return meant;
}

void WorkDayTyped(const QDate &day, const QDate &issued)
{
    WorkDay.Choose(day);
    if (day.isValid() && day < issued.addMonths(-1))
        ShowRemark(QString("Sprawdź datę pracy: %1. Kartę wystawiono później: %2.")
                       .arg(day.toString("dd.MM.yyyy"), issued.toString("dd.MM.yyyy")),
                   mkWarning);
}

void BookOnWorkCard(const TWorkCardBooking &booking)
{
    if (booking.Hours.IsZero() && booking.PoolChange.IsZero() && !booking.IsDone)
        throw EError("Podaj, ile godzin rozliczyć.");
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_KartaPracy_Log_Insert(?, ?, ?, ?, ?, ?)", booking.CardGUID, booking.PoolChange,
                      booking.Hours, booking.AreaGUID, int(booking.Correction), booking.Day.toString(Qt::ISODate)});
    SqlWork->ExecSQL({"CALL pr_KartaPracy_Log_Resume(?, ?)", booking.CardGUID, booking.IsDone});
    save.Commit();
    WorkCardsChanged({booking.CardGUID});
}

void ConfirmTransfers(const QVariantList &keys)
{
    TSaveScope save(*SqlWork->GetConnection());
    for (const QVariant &key : keys)
        SqlWork->ExecSQL({"CALL pr_PMW_Tool('CONFIRM', ?)", key});
    save.Commit();
    TransfersChanged();
}

void WorkCardsChanged(const QVariantList &keys)
{
    TPlaces::Broadcast(RECORDSCHANGED, int(siKartyPracy), keys);
}

TShellE_KartyPracy::TShellE_KartyPracy()
{
    SetupShell(kmRecord, "C", "GUID");
    DefaultSQL = "SELECT C.GUID, C.idn, C.nrwewn, C.Temat, C.case_guid, C.deleted FROM crm_commisions C "
                 "WHERE C.Rodzaj = 14 AND C.PodRodzaj IN (6, 7)";
    FieldDefs() = {Col("nrwewn", "Nr wewn."), Col("Temat", "Temat")};
    Permissions = spEdit | spDelete;
}

int TShellE_KartyPracy::KartaPracyIDN() const
{
    return HasRecords() ? FieldByName("idn")->AsInteger() : -1;
}

QString TShellE_KartyPracy::FindKartaPracyGUID(int idn)
{
    return SqlWork->GetStringValue({"SELECT GUID FROM v_pr_work_cards WHERE idn = ? AND deleted = 0", idn});
}

QString TShellE_KartyPracy::FindKartaPracy(int idn)
{
    QString number = idn > 0 ? QString::number(idn) : QString();
    while (DBScreenApp->InputQuery("Szukaj kartę pracy", "Podaj identyfikator:", number) &&
           !number.trimmed().isEmpty()) {
        if (const QString guid = FindKartaPracyGUID(number.trimmed().toInt()); !guid.isEmpty())
            return guid;
        DBScreenApp->ShowWarning("Nie znaleziono karty pracy o podanym identyfikatorze.");
    }
    return {};
}
