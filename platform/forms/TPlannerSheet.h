#pragma once

#include <QColor>
#include <QDateTime>
#include <QFontMetrics>
#include <QIcon>
#include <QPalette>
#include <QVariant>

#include <functional>
#include <vector>

class QPainter;

struct TPlannerSpan
{
    QDateTime Start, End;
    bool operator==(const TPlannerSpan &) const = default;
};

/// One event of a calendar.
struct TPlannerEvent
{
    QVariant Key;
    TPlannerSpan When;
    QString Title, Note;
    QColor Colour = Qt::darkGray;
    QIcon Icon;
    bool Done = false;

    /// The entry takes whole days, or more than one: it stands above the hours.
    bool IsWholeDay() const;
    QDate FirstDay() const { return When.Start.date(); }
    QDate LastDay() const;
    /// "czw. 31 gru, 08:00 - 12:00", the days in that format.
    QString PeriodText(const QString &dayFormat) const;
};

/// The place of one among those that stand side by side because their times overlap.
struct TPlannerLane
{
    int Lane = 0, Width = 1, Lanes = 1;
    bool operator==(const TPlannerLane &) const = default;
};
/// Each takes as many lanes as nobody else needs. The spans are half open.
std::vector<TPlannerLane> LanesOf(const std::vector<std::pair<int, int>> &spans);

enum TPlannerMode { pmDay, pmWorkWeek, pmWeek, pmMonth };

/// A day, some days or a month with its events as it stands in a rectangle, on the screen or on paper. Days are columns
/// with their hours below each other; a month has a line for each week.
class TPlannerSheet
{
public:
    TPlannerMode Mode = pmDay;
    QDate Date = QDate::currentDate(); // any day of what is shown
    std::vector<TPlannerEvent> Events;
    /// Days on which nobody works; else Saturdays and Sundays.
    std::function<bool(QDate day)> IsFree;
    static constexpr int SlotMinutes = 30, WorkBegins = 7, WorkEnds = 19;

    QDate FirstDay() const;
    int DayCount() const;
    /// The day some periods later or earlier.
    QDate DateAfter(int periods) const;

    /// Says where everything stands. The hours are scrolled up by so many pixels.
    void Arrange(const QRect &area, const QFont &font, int hourHeight, int scrolled);
    /// How high an hour is by type and room.
    static int HourHeight(const QFont &font, int room);
    QRect Hours() const { return FHours; } // in sight; empty in a month
    /// Something does not fit into its day.
    bool HidesEvents() const { return !FMore.empty(); }

    struct TLook
    {
        QPalette Palette;
        QVariant Current;    // the key of an event...
        TPlannerSpan Chosen; // ...or a stretch of time
        QDateTime Now;
        bool Focused = false;
    };
    void Paint(QPainter &painter, const TLook &look) const;

    /// Where an event, or a part of it, stands.
    struct TPiece
    {
        int Event;
        QRect Rect;
        bool IsBar;        // it lies across its days
        bool Begins, Ends; // here
    };
    /// Null where there is none.
    const TPiece *PieceAt(const QPoint &point) const;
    const std::vector<TPiece> &Pieces() const { return FPieces; }
    QRect Visible(const TPiece &piece) const { return piece.IsBar ? piece.Rect : piece.Rect & FHours; }

    /// The slot of time at a point: a whole day where there are no hours. No start outside of all days.
    TPlannerSpan SpanAt(const QPoint &point) const;
    QRect RectOf(const TPlannerSpan &span) const;
    /// The day whose number or title, or whose "jeszcze 3", is at the point.
    QDate DayTitleAt(const QPoint &point) const;

private:
    struct TMore
    {
        QRect Rect;
        QDate Day;
        int Count;
    };

    bool IsFreeDay(QDate day) const { return IsFree ? IsFree(day) : day.dayOfWeek() > Qt::Friday; }
    QRect DayRect(int day) const;
    int RowsNeeded(QDate first, int days) const;
    void LayBars(const QRect &row, QDate first, int days, int rows, bool all);
    void LayDay(int day);
    void PaintHours(QPainter &painter, const TLook &look) const;
    QString TitleFormat() const;
    void PaintTitles(QPainter &painter, const TLook &look) const;
    void PaintWeeks(QPainter &painter, const TLook &look) const;
    void PaintPiece(QPainter &painter, const TPiece &piece, const TLook &look) const;

    QRect FArea, FHours, FBars;
    QFont FFont;
    int FLine = 16, FHourHeight = 40, FGutter = 0, FTitle = 0, FScrolled = 0;
    std::vector<TPiece> FPieces;
    std::vector<TMore> FMore;
};

class TPreparedPages;

/// What the sheet shows from one day to another, a page for each period.
std::shared_ptr<TPreparedPages> PlannerPages(TPlannerSheet sheet, const QString &title, QDate from, QDate to);
