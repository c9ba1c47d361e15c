#include "D_Kalendarz.h"

#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Dates.h"
#include "platform/data/TSQLDataSet.h"

TModule<TDKalendarz> DKalendarz{ssModules};

/// Kinds of days; a church day that is no feast does not stop work.
enum { kdPlain, kdFeast, kdChurchDay };

static const struct
{
    int FromEaster;
    const char *Name;
    bool Feast;
} MovableDays[] = {
    {-52, "Tłusty czwartek", false},  {-50, "Ostatnia sobota karnawału", false},
    {-47, "Ostatki", false},          {-46, "Popielec", false},
    {-7, "Niedziela Palmowa", false}, {-3, "Wielki Czwartek", false},
    {-2, "Wielki Piątek", false},     {-1, "Wielka Sobota", false},
    {0, "Wielkanoc", true},           {1, "Poniedziałek Wielkanocny (Lany Poniedziałek)", true},
    {39, "Wniebowstąpienie", false},  {49, "Zesłanie Ducha Św.- Zielone świątki", false},
    {60, "Boże Ciało", true},
};

TDKalendarz::TDKalendarz() : FFormer(std::exchange(SysKalendarz, this)) {}

TDKalendarz::~TDKalendarz()
{
    SysKalendarz = FFormer;
}

// Days

bool TDKalendarz::IsWorkingDay(QDate date)
{
    const TDay *const day = Find(date);
    if (!day)
        return !IsFreeByWeek(date);
    return day->Worked || (!day->Feast && !IsFreeByWeek(date) && day->Kind == kdChurchDay);
}

bool TDKalendarz::IsWorkingDayStrict(QDate date)
{
    const TDay *const day = Find(date);
    return day ? day->Worked : !IsFreeByWeek(date);
}

bool TDKalendarz::IsHoliday(QDate date)
{
    const TDay *const day = Find(date);
    return IsSundayOrFeast(date) && !(day && day->Worked);
}

bool TDKalendarz::IsFeast(QDate date)
{
    const TDay *const day = Find(date);
    return day && day->Feast;
}

const TDKalendarz::TDay *TDKalendarz::Find(QDate date)
{
    if (FDays.isEmpty())
        ReadAgain();
    const auto day = FDays.constFind(date);
    return day == FDays.constEnd() ? nullptr : &*day;
}

// Reading

/// Until they are all there the former days hold: a window may be painted meanwhile.
void TDKalendarz::ReadAgain()
{
    QHash<QDate, TDay> days;
    const auto rows = SqlWork->OpenQuery("SELECT data, swieto, roboczy, RodzSwieta FROM kalendarz");
    for (; !rows->Eof(); rows->Next())
        days[rows->FieldByName("data")->Value().toDate()] = {rows->FieldByName("swieto")->AsInteger() != 0,
                                                             rows->FieldByName("roboczy")->AsInteger() != 0,
                                                             rows->FieldByName("RodzSwieta")->AsInteger()};
    AddMissingFeasts(days);
    FDays = std::move(days);
}

bool TDKalendarz::ComesBack(QDate date)
{
    const qint64 fromEaster = EasterSunday(date.year()).daysTo(date);
    return std::ranges::any_of(MovableDays, [=](const auto &day) { return day.FromEaster == fromEaster; }) ||
           SqlWork->GetIntegerValue(
               {"SELECT COUNT(*) FROM Kalendarium WHERE RodzSwieta <> 0 AND miesiac = ? AND dzien = ?", date.month(),
                date.day()}) > 0;
}

/// Adds the feasts of the years that people plan and look back on. Days that are there stay as they are, also those
/// that another workstation adds at the same moment.
void TDKalendarz::AddMissingFeasts(QHash<QDate, TDay> &days)
{
    QList<QVariantList> missing;
    const auto add = [&](QDate date, bool feast, const QString &name, int kind) {
        if (!date.isValid() || days.contains(date)) // 29 February
            return;
        days[date] = {feast, false, kind};
        missing += {date, int(feast), 0, name, kind};
    };
    const int year = QDate::currentDate().year(), last = year + 30;
    const auto fixed = SqlWork->OpenQuery(
        "SELECT miesiac, dzien, swieto, NazwaSwieta, RodzSwieta FROM Kalendarium WHERE RodzSwieta <> 0");
    for (; !fixed->Eof(); fixed->Next())
        for (int y = year - 20; y <= last; ++y)
            add(QDate(y, fixed->FieldByName("miesiac")->AsInteger(), fixed->FieldByName("dzien")->AsInteger()),
                fixed->FieldByName("swieto")->AsInteger() != 0, fixed->FieldByName("NazwaSwieta")->AsString(),
                fixed->FieldByName("RodzSwieta")->AsInteger());
    for (int y = std::min(year - 20, 2003); y <= last; ++y)
        for (const auto &day : MovableDays)
            add(EasterSunday(y).addDays(day.FromEaster), day.Feast, QString::fromUtf8(day.Name), kdChurchDay);
    if (!missing.isEmpty())
        SqlWork->ExecSQL(BuildInsertSQL("kalendarz", {"data", "swieto", "roboczy", "opis", "RodzSwieta"}, missing) +
                         " ON DUPLICATE KEY UPDATE data = kalendarz.data");
}
