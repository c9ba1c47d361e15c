#pragma once

#include <QMetaType>
#include <QString>

#include <array>
#include <optional>

#include "platform/data/TDecimal.h"

/// How one unit of a duration is written.
class TTimeSecCalc
{
    Q_GADGET
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(QString FmtPre MEMBER FmtPre)
    Q_PROPERTY(QString FmtValue MEMBER FmtValue)
    Q_PROPERTY(QString FmtUnits MEMBER FmtUnits)
    Q_PROPERTY(QString FmtEmptyInfo MEMBER FmtEmptyInfo)
    Q_PROPERTY(bool FmtLongUnits MEMBER FmtLongUnits)
    Q_PROPERTY(bool FmtNeedFrac MEMBER FmtNeedFrac)
public:
    bool Visible = false;                   // the unit takes part
    QString FmtPre;                         // text before the number
    QString FmtValue = QStringLiteral("0"); // number format, with the unit's letter for "0": "HH", "h.#"
    QString FmtUnits;                       // text behind it; empty is the unit's word, "_" none
    QString FmtEmptyInfo;                   // not empty: also a zero is shown
    bool FmtLongUnits = true;               // " godz" instead of "h"
    bool FmtNeedFrac = false;               // half a unit is shown as ",5"
    bool operator==(const TTimeSecCalc &) const = default;
};

/// Writes and reads durations of fields, unit by unit: "2d 3 godz 15 min", "51:15", "1,5 godz".
class TTimeFmtToolPersist
{
    Q_GADGET
    // These two set several of the others, which are therefore read back after them.
    Q_PROPERTY(TDisplayFormatTimeMode DisplayFormatMode READ DisplayFormatMode WRITE SetDisplayFormatMode)
    Q_PROPERTY(QString CustomFormatText READ CustomFormatText WRITE SetCustomFormatText)
    Q_PROPERTY(TTimeUnits TimeUnitsStore MEMBER TimeUnitsStore)
    Q_PROPERTY(TTimeUnits TimeUnitsDefault MEMBER TimeUnitsDefault)
    Q_PROPERTY(TTimeRoundTo RoundTo MEMBER RoundTo)
    Q_PROPERTY(QString ZeroText MEMBER ZeroText)
    Q_PROPERTY(bool UseIntervalWeeks MEMBER UseIntervalWeeks)
    Q_PROPERTY(bool UseIntervalDays MEMBER UseIntervalDays)
    Q_PROPERTY(int DefaultHoursPerWorkDay MEMBER DefaultHoursPerWorkDay)
    Q_PROPERTY(int DefaultDaysPerWorkWeek MEMBER DefaultDaysPerWorkWeek)
    Q_PROPERTY(TEditFormatTimeMode EditFormatMode MEMBER EditFormatMode)
    Q_PROPERTY(TTimeSecCalc FmtSecond READ FmtSecond WRITE SetFmtSecond)
    Q_PROPERTY(TTimeSecCalc FmtMinute READ FmtMinute WRITE SetFmtMinute)
    Q_PROPERTY(TTimeSecCalc FmtHour READ FmtHour WRITE SetFmtHour)
    Q_PROPERTY(TTimeSecCalc FmtDay READ FmtDay WRITE SetFmtDay)
    Q_PROPERTY(TTimeSecCalc FmtWeek READ FmtWeek WRITE SetFmtWeek)
public:
    enum TTimeUnits { tusDay, tusHour, tusMinute, tusSecond };
    Q_ENUM(TTimeUnits)
    enum TTimeRoundTo { trtNone, trtDay, trtHour, trtMinute };
    Q_ENUM(TTimeRoundTo)
    enum TDisplayFormatTimeMode {
        dftCustom,   // by CustomFormatText
        dftSettings, // by the settings of the units
        dftPointDH,  // "2,3": days and hours
        dftPointHM,  // "51,15": hours and minutes
        dftTime_dhms,
        dftTime_dhm,
        dftTime_hms,
        dftTime_hm
    };
    Q_ENUM(TDisplayFormatTimeMode)
    enum TEditFormatTimeMode {
        eftDefault,   // units by their letters: "2d 3g 15m"
        eftOnlyDigit, // a number in TimeUnitsDefault
        eftPointDH,
        eftPointHM
    };
    Q_ENUM(TEditFormatTimeMode)

    TTimeUnits TimeUnitsStore = tusHour;   // what the value counts
    TTimeUnits TimeUnitsDefault = tusHour; // what a number without a unit counts
    TTimeRoundTo RoundTo = trtNone;        // typed values are cut to whole ones
    QString ZeroText;                      // shown for no time at all, instead of 0
    bool UseIntervalDays = false;          // days of DefaultHoursPerWorkDay hours instead of 24
    bool UseIntervalWeeks = false;         // weeks of DefaultDaysPerWorkWeek days instead of 7
    int DefaultHoursPerWorkDay = 8;
    int DefaultDaysPerWorkWeek = 5;
    TEditFormatTimeMode EditFormatMode = eftDefault;

    TDisplayFormatTimeMode DisplayFormatMode() const { return FDisplayFormatMode; }
    void SetDisplayFormatMode(TDisplayFormatTimeMode mode);
    /// Items with ";" between them, in force with dftCustom: what the value counts ("TS", "TM", "TH", "TD"), "#pd" and
    /// "#pw" for days and weeks of work, the zero text in quotes, and each unit as: "text" letters "text". "HH" is the
    /// hour with two digits and its long word, "h.#" with halves and its short one; "/0" behind shows zeros too.
    ///
    ///     #TH;#pd;d;H.#;MM;"(brak)"
    QString CustomFormatText() const { return FCustomFormatText; }
    void SetCustomFormatText(const QString &text);

    const TTimeSecCalc &FmtSecond() const { return FUnits[Second]; }
    const TTimeSecCalc &FmtMinute() const { return FUnits[Minute]; }
    const TTimeSecCalc &FmtHour() const { return FUnits[Hour]; }
    const TTimeSecCalc &FmtDay() const { return FUnits[Day]; }
    const TTimeSecCalc &FmtWeek() const { return FUnits[Week]; }
    void SetFmtSecond(const TTimeSecCalc &format) { FUnits[Second] = format; }
    void SetFmtMinute(const TTimeSecCalc &format) { FUnits[Minute] = format; }
    void SetFmtHour(const TTimeSecCalc &format) { FUnits[Hour] = format; }
    void SetFmtDay(const TTimeSecCalc &format) { FUnits[Day] = format; }
    void SetFmtWeek(const TTimeSecCalc &format) { FUnits[Week] = format; }

    /// As shown, or as the editor begins with it.
    QString ValueToText(const TDecimal &value, bool display = true) const;
    /// Nothing when the text is no duration; an empty one is 0.
    std::optional<TDecimal> TextToValue(const QString &text) const;

    bool operator==(const TTimeFmtToolPersist &) const = default;

private:
    enum TUnit { Second, Minute, Hour, Day, Week, UnitCount };

    static TUnit UnitOf(TTimeUnits unit) { return TUnit(int(Day) - int(unit)); }
    /// In seconds.
    qint64 LengthOf(TUnit unit) const;
    TEditFormatTimeMode EditMode() const;
    void ApplyCustomFormat();
    void ApplyUnitItem(const QString &item);
    QString UnitsText(qint64 seconds) const;
    std::optional<TDecimal> ReadSeconds(const QString &text) const;

    TDisplayFormatTimeMode FDisplayFormatMode = dftCustom;
    QString FCustomFormatText;
    std::array<TTimeSecCalc, UnitCount> FUnits;
};
