#include "TPlannerSheet.h"

#include <QPicture>

#include "Colours.h"
#include "ViewColours.h"
#include "platform/reports/TPreparedPages.h"

constexpr int DayMinutes = 24 * 60;

// Events

bool TPlannerEvent::IsWholeDay() const
{
    constexpr int day = DayMinutes * 60;
    const qint64 seconds = When.Start.secsTo(When.End);
    return seconds >= day || (When.Start.time() == QTime(0, 0) && seconds >= day - 60);
}

/// One that ends at midnight does not touch the day that begins then. Nor does one that ends at the hour at which it
/// began: it has lasted whole days.
QDate TPlannerEvent::LastDay() const
{
    if (When.End <= When.Start)
        return When.Start.date();
    return When.End.time() == When.Start.time() ? When.End.date().addDays(-1) : When.End.addMSecs(-1).date();
}

QString TPlannerEvent::PeriodText(const QString &dayFormat) const
{
    const QLocale locale;
    const QString first = locale.toString(FirstDay(), dayFormat), last = locale.toString(LastDay(), dayFormat);
    const auto isMidnight = [](const QDateTime &moment) { return moment.addSecs(59).time() < QTime(0, 1); };
    if (IsWholeDay() && When.Start.time() == QTime(0, 0) && isMidnight(When.End))
        return (first == last ? first : first + " - " + last) + ", cały dzień";
    const QString start = When.Start.toString(", HH:mm"), end = When.End.toString("HH:mm");
    const bool isWithinDay = first == last && !IsWholeDay();
    return first + start + " - " + (isWithinDay ? end : locale.toString(When.End.date(), dayFormat) + ", " + end);
}

static int MinutesOf(const QDateTime &moment)
{
    return moment.time().msecsSinceStartOfDay() / 60000;
}

std::vector<TPlannerLane> LanesOf(const std::vector<std::pair<int, int>> &spans)
{
    std::vector<size_t> order(spans.size());
    for (size_t i = 0; i < order.size(); ++i)
        order[i] = i;
    std::ranges::stable_sort(order, [&](size_t a, size_t b) {
        return std::pair(spans[a].first, -spans[a].second) < std::pair(spans[b].first, -spans[b].second);
    });
    std::vector<TPlannerLane> lanes(spans.size());
    for (size_t begin = 0; begin < order.size();) {
        // Those that touch each other, if only through others, share the width.
        size_t end = begin;
        std::vector<int> free; // from when on, by lane
        int last = spans[order[begin]].second;
        for (; end < order.size() && (end == begin || spans[order[end]].first < last); ++end) {
            const auto &span = spans[order[end]];
            const auto lane = std::ranges::find_if(free, [&](int from) { return from <= span.first; });
            lanes[order[end]].Lane = int(lane - free.begin());
            lane == free.end() ? free.push_back(span.second) : void(*lane = span.second);
            last = std::max(last, span.second);
        }
        for (size_t i = begin; i < end; ++i) {
            TPlannerLane &own = lanes[order[i]];
            own.Lanes = int(free.size());
            int until = own.Lanes;
            for (size_t other = begin; other < end; ++other)
                if (lanes[order[other]].Lane > own.Lane && spans[order[other]].first < spans[order[i]].second &&
                    spans[order[i]].first < spans[order[other]].second)
                    until = std::min(until, lanes[order[other]].Lane);
            own.Width = until - own.Lane;
        }
        begin = end;
    }
    return lanes;
}

// Days

static QDate MondayOf(QDate day)
{
    return day.addDays(1 - day.dayOfWeek());
}

QDate TPlannerSheet::FirstDay() const
{
    return Mode == pmDay ? Date : MondayOf(Mode == pmMonth ? QDate(Date.year(), Date.month(), 1) : Date);
}

int TPlannerSheet::DayCount() const
{
    switch (Mode) {
    case pmDay:
        return 1;
    case pmWorkWeek:
        return 5;
    case pmWeek:
        return 7;
    case pmMonth:
        break;
    }
    const QDate last(Date.year(), Date.month(), Date.daysInMonth());
    return int(FirstDay().daysTo(MondayOf(last))) + 7;
}

QDate TPlannerSheet::DateAfter(int periods) const
{
    return Mode == pmDay     ? Date.addDays(periods)
           : Mode == pmMonth ? Date.addMonths(periods)
                             : Date.addDays(7 * periods);
}

// Arranging

int TPlannerSheet::HourHeight(const QFont &font, int room)
{
    return std::max(QFontMetrics(font).height() * 5 / 2, room / (WorkEnds - WorkBegins));
}

void TPlannerSheet::Arrange(const QRect &area, const QFont &font, int hourHeight, int scrolled)
{
    FArea = area;
    FFont = font;
    FLine = QFontMetrics(font).height();
    FHourHeight = hourHeight;
    FScrolled = scrolled;
    FTitle = FLine * 8 / 5;
    FPieces.clear();
    FMore.clear();
    if (Mode == pmMonth) {
        FGutter = 0;
        FHours = FBars = {};
        for (int week = 0; week < DayCount() / 7; ++week) {
            const QRect row = DayRect(week * 7).united(DayRect(week * 7 + 6)).adjusted(0, FLine * 5 / 4, 0, -2);
            LayBars(row, FirstDay().addDays(week * 7), 7, std::max(1, row.height() / (FLine + 4)), true);
        }
        return;
    }
    constexpr int mostBars = 6;
    FGutter = QFontMetrics(font).horizontalAdvance("00:00") + FLine;
    const int bars = std::clamp(RowsNeeded(FirstDay(), DayCount()), 1, mostBars);
    FBars = {area.left() + FGutter, area.top() + FTitle, area.width() - FGutter, bars * (FLine + 4) + 4};
    FHours = {area.left(), FBars.bottom() + 1, area.width(), area.bottom() - FBars.bottom()};
    LayBars(FBars.adjusted(0, 2, 0, -2), FirstDay(), DayCount(), bars, false);
    for (int day = 0; day < DayCount(); ++day)
        LayDay(day);
}

/// In a month with its number, else without its title.
QRect TPlannerSheet::DayRect(int day) const
{
    const int columns = Mode == pmMonth ? 7 : DayCount(), column = day % columns;
    const int width = FArea.width() - FGutter;
    const int left = FArea.left() + FGutter + width * column / columns;
    const int right = FArea.left() + FGutter + width * (column + 1) / columns;
    if (Mode != pmMonth)
        return {left, FHours.top(), right - left, FHours.height()};
    const int weeks = DayCount() / 7, week = day / 7, height = FArea.height() - FTitle;
    const int top = FArea.top() + FTitle + height * week / weeks;
    return {left, top, right - left, FArea.top() + FTitle + height * (week + 1) / weeks - top};
}

int TPlannerSheet::RowsNeeded(QDate first, int days) const
{
    std::vector<std::pair<int, int>> spans;
    for (const TPlannerEvent &event : Events)
        if (event.IsWholeDay() && event.LastDay() >= first && event.FirstDay() < first.addDays(days))
            spans.push_back({int(first.daysTo(event.FirstDay())), int(first.daysTo(event.LastDay())) + 1});
    int rows = 0;
    for (const TPlannerLane &lane : LanesOf(spans))
        rows = std::max(rows, lane.Lanes);
    return rows;
}

void TPlannerSheet::LayBars(const QRect &row, QDate first, int days, int rows, bool all)
{
    std::vector<std::pair<int, int>> spans;
    std::vector<int> events;
    for (int i = 0; i < int(Events.size()); ++i) {
        const TPlannerEvent &event = Events[i];
        if ((!all && !event.IsWholeDay()) || event.LastDay() < first || event.FirstDay() >= first.addDays(days))
            continue;
        events.push_back(i);
        spans.push_back(
            {std::max(0, int(first.daysTo(event.FirstDay()))), std::min(days, int(first.daysTo(event.LastDay())) + 1)});
    }
    // By the hour, the long ones on top.
    std::vector<size_t> order(events.size());
    for (size_t i = 0; i < order.size(); ++i)
        order[i] = i;
    std::ranges::stable_sort(order, {}, [&](size_t i) {
        const TPlannerEvent &event = Events[events[i]];
        return std::tuple(spans[i].first, spans[i].first - spans[i].second, !event.IsWholeDay(), event.When.Start);
    });
    std::vector<std::vector<bool>> taken(days);
    std::vector<int> lanes(events.size()), crowd(days);
    for (const size_t i : order) {
        const auto isTaken = [&](int lane) {
            for (int day = spans[i].first; day < spans[i].second; ++day)
                if (lane < int(taken[day].size()) && taken[day][lane])
                    return true;
            return false;
        };
        while (isTaken(lanes[i]))
            ++lanes[i];
        for (int day = spans[i].first; day < spans[i].second; ++day) {
            taken[day].resize(std::max<size_t>(taken[day].size(), lanes[i] + 1));
            taken[day][lanes[i]] = true;
            crowd[day] = std::max(crowd[day], lanes[i] + 1);
        }
    }
    std::vector<int> hidden(days);
    for (const size_t i : order) {
        const auto [from, to] = spans[i];
        const bool crowded = std::any_of(crowd.begin() + from, crowd.begin() + to, [&](int all) { return all > rows; });
        if (lanes[i] >= (crowded ? rows - 1 : rows)) {
            for (int day = from; day < to; ++day)
                ++hidden[day];
            continue;
        }
        const int column = int(FirstDay().daysTo(first));
        const QRect place = DayRect(column + from).united(DayRect(column + to - 1));
        const TPlannerEvent &event = Events[events[i]];
        FPieces.push_back({events[i],
                           {place.left() + 2, row.top() + lanes[i] * (FLine + 4), place.width() - 5, FLine + 2},
                           true,
                           event.FirstDay() >= first,
                           event.LastDay() < first.addDays(days)});
    }
    for (int day = 0; day < days; ++day)
        if (hidden[day] > 0) {
            const QRect place = DayRect(int(FirstDay().daysTo(first)) + day);
            FMore.push_back({{place.left() + 2, row.top() + (rows - 1) * (FLine + 4), place.width() - 5, FLine + 2},
                             first.addDays(day),
                             hidden[day]});
        }
}

/// Even the shortest event can be read.
void TPlannerSheet::LayDay(int day)
{
    const QDate date = FirstDay().addDays(day);
    std::vector<std::pair<int, int>> spans;
    std::vector<int> events;
    for (int i = 0; i < int(Events.size()); ++i) {
        const TPlannerEvent &event = Events[i];
        if (event.IsWholeDay() || event.FirstDay() > date || event.LastDay() < date)
            continue;
        const int from = event.FirstDay() < date ? 0 : MinutesOf(event.When.Start);
        const int to = event.LastDay() > date || event.When.End.date() > date ? DayMinutes : MinutesOf(event.When.End);
        const int start = std::min(from, DayMinutes - SlotMinutes);
        events.push_back(i);
        spans.push_back({start, std::max(to, start + SlotMinutes)});
    }
    const std::vector<TPlannerLane> lanes = LanesOf(spans);
    const QRect column = DayRect(day).adjusted(2, 0, -FLine / 2, 0);
    for (size_t i = 0; i < events.size(); ++i) {
        const auto y = [&](int minutes) { return FHours.top() - FScrolled + minutes * FHourHeight / 60; };
        const auto x = [&](int lane) { return column.left() + column.width() * lane / lanes[i].Lanes; };
        const auto [from, to] = spans[i];
        FPieces.push_back(
            {events[i],
             {QPoint(x(lanes[i].Lane), y(from) + 1), QPoint(x(lanes[i].Lane + lanes[i].Width) - 2, y(to) - 1)},
             false,
             Events[events[i]].FirstDay() >= date,
             Events[events[i]].LastDay() <= date});
    }
}

// Finding

const TPlannerSheet::TPiece *TPlannerSheet::PieceAt(const QPoint &point) const
{
    for (const TPiece &piece : FPieces)
        if (Visible(piece).contains(point))
            return &piece;
    return nullptr;
}

TPlannerSpan TPlannerSheet::SpanAt(const QPoint &point) const
{
    for (int day = 0; day < DayCount(); ++day) {
        const QRect place = DayRect(day);
        if (point.x() < place.left() || point.x() > place.right() || (Mode == pmMonth && !place.contains(point)))
            continue;
        const QDate date = FirstDay().addDays(day);
        if (!FHours.contains(point))
            return {date.startOfDay(), date.addDays(1).startOfDay()};
        const int slot = (point.y() - FHours.top() + FScrolled) * 60 / FHourHeight / SlotMinutes;
        const QDateTime start(
            date, QTime(0, 0).addSecs(std::clamp(slot, 0, DayMinutes / SlotMinutes - 1) * SlotMinutes * 60));
        return {start, start.addSecs(SlotMinutes * 60)};
    }
    return {};
}

QRect TPlannerSheet::RectOf(const TPlannerSpan &span) const
{
    const int day = int(FirstDay().daysTo(span.Start.date()));
    if (!span.Start.isValid() || day < 0 || day >= DayCount())
        return {};
    const TPlannerEvent event{.When = span};
    if (Mode == pmMonth || event.IsWholeDay()) {
        const int last = std::clamp(int(FirstDay().daysTo(event.LastDay())), day, DayCount() - 1);
        const QRect days = DayRect(day).united(DayRect(Mode == pmMonth ? day : last));
        return Mode == pmMonth ? days : QRect(days.left(), FBars.top(), days.width(), FBars.height());
    }
    const int to = span.End.date() > span.Start.date() ? DayMinutes : MinutesOf(span.End);
    const QRect column = DayRect(day);
    const int top = FHours.top() - FScrolled + MinutesOf(span.Start) * FHourHeight / 60;
    return {column.left(), top, column.width(), (to - MinutesOf(span.Start)) * FHourHeight / 60};
}

QDate TPlannerSheet::DayTitleAt(const QPoint &point) const
{
    for (const TMore &more : FMore)
        if (more.Rect.contains(point))
            return more.Day;
    for (int day = 0; day < DayCount(); ++day) {
        const QRect place = DayRect(day);
        const QRect title = Mode == pmMonth ? QRect(place.topLeft(), QSize(place.width(), FLine * 5 / 4))
                                            : QRect(place.left(), FArea.top(), place.width(), FTitle);
        if (title.contains(point))
            return FirstDay().addDays(day);
    }
    return {};
}

// Painting

static QColor FreeGround(const QPalette &palette)
{
    return Mixed(palette, QPalette::Base, QPalette::Text, 0.045);
}

static QColor ChosenGround(const TPlannerSheet::TLook &look)
{
    QColor chosen = look.Palette.color(QPalette::Highlight);
    chosen.setAlpha(look.Focused ? 90 : 45);
    return chosen;
}

void TPlannerSheet::Paint(QPainter &painter, const TLook &look) const
{
    painter.setFont(FFont);
    painter.fillRect(FArea, look.Palette.color(QPalette::Base));
    if (Mode == pmMonth)
        PaintWeeks(painter, look);
    else
        PaintHours(painter, look);
    PaintTitles(painter, look);
    for (const TPiece &piece : FPieces)
        if (piece.IsBar)
            PaintPiece(painter, piece, look);
    painter.setPen(HintColour(look.Palette));
    for (const TMore &more : FMore)
        painter.drawText(more.Rect.adjusted(FLine / 3, 0, 0, 0), Qt::AlignVCenter,
                         QString("jeszcze %1").arg(more.Count));
    if (Mode == pmMonth)
        return;
    painter.save();
    painter.setClipRect(FHours, Qt::IntersectClip);
    for (const TPiece &piece : FPieces)
        if (!piece.IsBar && piece.Rect.intersects(FHours))
            PaintPiece(painter, piece, look);
    if (const int today = int(FirstDay().daysTo(look.Now.date()));
        look.Now.isValid() && today >= 0 && today < DayCount()) {
        const QRect column = DayRect(today);
        const int y = FHours.top() - FScrolled + MinutesOf(look.Now) * FHourHeight / 60;
        painter.fillRect(column.left(), y, column.width(), 2, ErrorColour);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(ErrorColour);
        painter.drawEllipse(QPointF(column.left(), y + 1), FLine / 4.0, FLine / 4.0);
    }
    painter.restore();
}

void TPlannerSheet::PaintHours(QPainter &painter, const TLook &look) const
{
    const QColor line = RowLineColour(look.Palette), strong = LineColour(look.Palette);
    painter.save();
    painter.setClipRect(FHours, Qt::IntersectClip);
    const auto y = [&](int hour) { return FHours.top() - FScrolled + hour * FHourHeight; };
    for (int day = 0; day < DayCount(); ++day) {
        const QRect column = DayRect(day);
        if (IsFreeDay(FirstDay().addDays(day))) {
            painter.fillRect(column, FreeGround(look.Palette));
            continue;
        }
        painter.fillRect(column.left(), y(0), column.width(), y(WorkBegins) - y(0), FreeGround(look.Palette));
        painter.fillRect(column.left(), y(WorkEnds), column.width(), y(24) - y(WorkEnds), FreeGround(look.Palette));
    }
    const bool choosesDays = TPlannerEvent{.When = look.Chosen}.IsWholeDay();
    if (!look.Current.isValid() && !choosesDays)
        painter.fillRect(RectOf(look.Chosen).adjusted(1, 0, 0, 0), ChosenGround(look));
    for (int hour = 0; hour <= 24; ++hour) {
        painter.setPen(strong);
        painter.drawLine(FHours.left(), y(hour), FHours.right(), y(hour));
        painter.setPen(line);
        painter.drawLine(FHours.left() + FGutter, y(hour) + FHourHeight / 2, FHours.right(), y(hour) + FHourHeight / 2);
        painter.setPen(HintColour(look.Palette));
        painter.drawText(QRect(FHours.left(), y(hour) + 2, FGutter - FLine / 3, FLine), Qt::AlignRight,
                         QString("%1:00").arg(hour));
    }
    painter.restore();
    painter.setPen(strong);
    for (int day = 0; day < DayCount(); ++day)
        painter.drawLine(DayRect(day).left(), FArea.top(), DayRect(day).left(), FArea.bottom());
    painter.drawLine(FArea.left(), FHours.top(), FArea.right(), FHours.top());
    if (!look.Current.isValid() && choosesDays)
        painter.fillRect(RectOf(look.Chosen).adjusted(1, 0, 0, 0), ChosenGround(look));
}

/// The longest that every day has room for.
QString TPlannerSheet::TitleFormat() const
{
    const QFontMetrics metrics(FFont);
    const char *const formats[] = {"dddd, dd MMMM yyyy", "dddd, dd MMM", "ddd, dd MMM", "ddd dd"};
    for (const char *const format : formats) {
        int widest = 0;
        for (int day = 0; day < DayCount(); ++day)
            widest = std::max(widest, metrics.horizontalAdvance(QLocale().toString(FirstDay().addDays(day), format)));
        if (widest < DayRect(0).width() - FLine)
            return format;
    }
    return *std::rbegin(formats);
}

void TPlannerSheet::PaintTitles(QPainter &painter, const TLook &look) const
{
    painter.fillRect(FArea.left(), FArea.top(), FArea.width(), FTitle, look.Palette.color(QPalette::Window));
    const int columns = Mode == pmMonth ? 7 : DayCount();
    const QString format = Mode == pmMonth ? "dddd" : TitleFormat();
    for (int column = 0; column < columns; ++column) {
        const QDate day = FirstDay().addDays(column);
        const QRect place(DayRect(column).left(), FArea.top(), DayRect(column).width(), FTitle);
        const QString text = QLocale().toString(day, format);
        const bool today = Mode != pmMonth && day == look.Now.date();
        QFont font = FFont;
        font.setBold(today);
        painter.setFont(font);
        painter.setPen(today ? look.Palette.color(QPalette::Link) : look.Palette.color(QPalette::WindowText));
        painter.drawText(place, Qt::AlignCenter, text);
        if (today)
            painter.fillRect(place.left() + 1, place.bottom() - 2, place.width() - 1, 3,
                             look.Palette.color(QPalette::Highlight));
    }
    painter.setFont(FFont);
}

void TPlannerSheet::PaintWeeks(QPainter &painter, const TLook &look) const
{
    for (int day = 0; day < DayCount(); ++day) {
        const QRect place = DayRect(day);
        const QDate date = FirstDay().addDays(day);
        const bool today = date == look.Now.date(), other = date.month() != Date.month();
        if (IsFreeDay(date) || other)
            painter.fillRect(place, FreeGround(look.Palette));
        if (!look.Current.isValid() && look.Chosen.Start.date() == date)
            painter.fillRect(place, ChosenGround(look));
        painter.setPen(LineColour(look.Palette));
        painter.drawLine(place.topLeft(), place.topRight());
        painter.drawLine(place.topLeft(), place.bottomLeft());
        QFont font = FFont;
        font.setBold(today);
        painter.setFont(font);
        painter.setPen(today   ? look.Palette.color(QPalette::Link)
                       : other ? HintColour(look.Palette)
                               : look.Palette.color(QPalette::Text));
        painter.drawText(place.adjusted(0, 2, -FLine / 3, 0), Qt::AlignRight | Qt::AlignTop,
                         date.day() == 1 ? QLocale().toString(date, "d MMM") : QString::number(date.day()));
        if (today)
            painter.fillRect(place.left() + 1, place.top(), place.width() - 1, 3,
                             look.Palette.color(QPalette::Highlight));
    }
    painter.setFont(FFont);
}

void TPlannerSheet::PaintPiece(QPainter &painter, const TPiece &piece, const TLook &look) const
{
    const TPlannerEvent &event = Events[piece.Event];
    const bool current = look.Current.isValid() && look.Current == event.Key;
    QPalette tint = look.Palette;
    tint.setColor(QPalette::Highlight, GroundOf(look.Palette, event.Colour));
    const QColor ground = Mixed(tint, QPalette::Base, QPalette::Highlight, 0.35);
    const QColor text = event.Done ? HintColour(look.Palette) : look.Palette.color(QPalette::Text);

    painter.save();
    painter.setClipRect(piece.Rect.adjusted(-2, -2, 2, 2), Qt::IntersectClip);
    painter.fillRect(piece.Rect, ground);
    painter.setPen(current ? QPen(look.Palette.color(QPalette::Highlight), 2) : QPen(LineColour(look.Palette)));
    painter.drawRect(piece.Rect.adjusted(0, 0, -1, -1));
    if (piece.Begins || !piece.IsBar)
        painter.fillRect(piece.Rect.left(), piece.Rect.top(), std::max(3, FLine / 4), piece.Rect.height(),
                         event.Colour);

    QRect room = piece.Rect.adjusted(FLine / 2, 1, -3, -1);
    if (!event.Icon.isNull() && room.width() > FLine * 6) {
        event.Icon.paint(&painter, room.left(), room.top() + 1, FLine - 2, FLine - 2);
        room.setLeft(room.left() + FLine + 2);
    }
    painter.setPen(text);
    const QFontMetrics metrics(FFont);
    const int lines = std::max(1, room.height() / FLine);
    QFont title = FFont;
    title.setStrikeOut(event.Done);
    painter.setFont(title);
    const QRect wrapped = lines > 1 ? metrics.boundingRect(room, Qt::TextWordWrap, event.Title) : room;
    if (lines == 1 || wrapped.height() <= FLine) {
        painter.drawText(room, Qt::AlignTop, metrics.elidedText(event.Title, Qt::ElideRight, room.width()));
    } else {
        painter.setClipRect(QRect(room.left(), room.top(), room.width(), lines * FLine), Qt::IntersectClip);
        painter.drawText(room, Qt::TextWordWrap, event.Title);
    }
    const int used = std::min(lines, std::max(1, (wrapped.height() + FLine / 2) / FLine));
    if (lines > used && !event.Note.isEmpty()) {
        painter.setFont(FFont);
        painter.setPen(HintColour(look.Palette));
        painter.drawText(room.adjusted(0, used * FLine, 0, 0), Qt::AlignTop,
                         metrics.elidedText(event.Note.section(u'\n', 0, 0), Qt::ElideRight, room.width()));
    }
    painter.restore();
}

// Paper

static std::pair<int, int> HoursNeeded(const TPlannerSheet &sheet)
{
    std::pair hours(TPlannerSheet::WorkBegins, TPlannerSheet::WorkEnds);
    const QDate first = sheet.FirstDay(), behind = first.addDays(sheet.DayCount());
    for (const TPlannerEvent &event : sheet.Events) {
        if (event.IsWholeDay() || event.LastDay() < first || event.FirstDay() >= behind)
            continue;
        const bool overnight = event.LastDay() > event.FirstDay();
        hours.first = overnight ? 0 : std::min(hours.first, event.When.Start.time().hour());
        hours.second =
            overnight || event.When.End.date() > event.FirstDay()
                ? 24
                : std::max(hours.second, event.When.End.time().hour() + (event.When.End.time().minute() > 0));
    }
    return hours;
}

std::shared_ptr<TPreparedPages> PlannerPages(TPlannerSheet sheet, const QString &title, QDate from, QDate to)
{
    constexpr int width = 1123, height = 794, margin = 38; // A4 across, in 1/96 inch
    const QRect area(0, 0, width - 2 * margin, height - 2 * margin);
    const QPalette white(Qt::black, QColor(0xf0, 0xf0, 0xf0), Qt::white, Qt::darkGray, Qt::gray, Qt::black, Qt::white);
    auto pages = std::make_shared<TPreparedPages>();
    pages->Title = title;
    // A month begins in the last week of the one before it.
    const auto begins = [&sheet] {
        return sheet.Mode == pmMonth ? QDate(sheet.Date.year(), sheet.Date.month(), 1) : sheet.FirstDay();
    };
    for (sheet.Date = from; begins() <= to; sheet.Date = sheet.DateAfter(1)) {
        QPicture picture;
        QPainter painter(&picture);
        QFont font = QApplication::font();
        font.setPixelSize(17);
        font.setBold(true);
        painter.setFont(font);
        const QDate last = sheet.FirstDay().addDays(sheet.DayCount() - 1);
        const QString period =
            sheet.Mode == pmMonth
                ? QLocale().standaloneMonthName(sheet.Date.month()) + QString(" %1").arg(sheet.Date.year())
            : sheet.Mode == pmDay
                ? QLocale().toString(sheet.Date, "dddd, d MMMM yyyy")
                : QLocale().toString(sheet.FirstDay(), "d MMMM") + " - " + QLocale().toString(last, "d MMMM yyyy");
        painter.drawText(QRect(0, 0, area.width(), 24), Qt::AlignLeft | Qt::AlignVCenter, title);
        painter.drawText(QRect(0, 0, area.width(), 24), Qt::AlignRight | Qt::AlignVCenter, period);
        font.setBold(false);
        // Rather smaller than not there.
        for (int size = 12; size >= 7; --size) {
            font.setPixelSize(size);
            const QRect body = area.adjusted(0, 30, 0, 0);
            const auto [first, end] = HoursNeeded(sheet);
            sheet.Arrange(body, font, 1, 0);
            const int hour = std::max(1, sheet.Hours().height() / (end - first));
            sheet.Arrange(body, font, hour, first * hour);
            if (!sheet.HidesEvents())
                break;
        }
        sheet.Paint(painter, {.Palette = white});
        painter.end();
        TPreparedPage page{.Width = width, .Height = height};
        page.Items.push_back({.Kind = TPageItem::TKind::Drawing,
                              .X = margin,
                              .Y = margin,
                              .Width = float(area.width()),
                              .Height = float(area.height()),
                              .Drawing = QByteArray(picture.data(), int(picture.size()))});
        pages->AddPage(page);
    }
    pages->Complete();
    return pages;
}
