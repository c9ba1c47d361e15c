#include "D_Kalendarz.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "platform/data/EError.h"

namespace {

const QStringList KindsOfDays{"Dzień ustalony przez firmę", "Święto", "Dzień kościelny"};

TFormElement FieldsOfDay(TEEditRecord &)
{
    return Form{Field("data", "Data:").Required(), Field("opis", "Opis:").Width(50),
                Field("RodzSwieta", "Rodzaj:")
                    .Choices({{0, KindsOfDays[0]}, {1, KindsOfDays[1]}, {2, KindsOfDays[2]}})
                    .Hint("Sam dzień kościelny nie zmienia tego, czy się pracuje"),
                Row{Field("roboczy", "Roboczy").As(ekCheck).Required(), Field("swieto", "Święto").As(ekCheck)}};
}

void KeepFeast(const QVariant &day)
{
    if (TDKalendarz::ComesBack(day.toDate()))
        throw EError("Święta i dni kościelne wracają do kalendarza same.\n"
                     "Jeżeli firma wtedy pracuje, zaznacz w karcie tego dnia \"Roboczy\".");
}

/// Another date would leave the feast where it was, and have it twice.
void CheckDay(TField *day)
{
    if (const QVariant former = day->OldValue(); !former.isNull() && former != day->Value())
        KeepFeast(former);
}

/// The days that the company works or does not, apart from what the week says.
class TShlKalendarz : public TShlSlownik
{
public:
    TShlKalendarz()
        : TShlSlownik({.SysId = siKalendarzPracy,
                       .Caption = "Kalendarz pracy",
                       .Group = "Organizacja",
                       .Icon = "view-calendar-month",
                       .Right = "PL_SL_KALEND_PRACY",
                       .Select =
                           "SELECT K.*, ELT(WEEKDAY(K.data) + 1, 'poniedziałek', 'wtorek', 'środa', 'czwartek', "
                           "'piątek', 'sobota', 'niedziela') AS DayHeader, IF(K.roboczy <> 0, 'pracujemy', "
                           "IF(K.swieto = 0 AND K.RodzSwieta = 2, 'jak zwykle', 'wolne')) AS praca FROM kalendarz K "
                           "WHERE K.data >= MAKEDATE(YEAR(CURRENT_DATE), 1)",
                       .Alias = "K",
                       .Key = "data",
                       .Order = "data",
                       .Columns = {Col("data", "Data", 11).Required().OnSetText(SetPlannedDay).OnValidate(CheckDay),
                                   Col("DayHeader", "Dzień", 13).ReadOnly(), Col("opis", "Opis", 46),
                                   Col("praca", "Praca", 11).ReadOnly(),
                                   Col("RodzSwieta", "Rodzaj", 26).OneOf(KindsOfDays).Default("0"),
                                   Unseen("roboczy").Default("0"), Unseen("swieto").Default("0")},
                       .Fields = FieldsOfDay})
    {
    }

protected:
    void BeforeOpenHook() override
    {
        SysKalendarz->IsFeast(QDate::currentDate()); // whoever asks first adds the feasts of the coming years
        TShlSlownik::BeforeOpenHook();
    }
    void BeforeDeleteHook() override
    {
        KeepFeast(FieldByName("data")->Value());
        TShlSlownik::BeforeDeleteHook();
    }
    void AfterApplyChanges() override
    {
        TShlSlownik::AfterApplyChanges();
        SysKalendarz->ReadAgain();
    }
};

} // namespace

static TAreaPlaces CalendarPlaces([](TAreaPlaces &places) { places.Add(DictionaryPlace<TShlKalendarz>()); });
