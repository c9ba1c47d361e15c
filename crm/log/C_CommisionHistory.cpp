#include "C_CommisionHistory.h"

#include "crm/dictionaries/D_SlownikiWB.h"
#include "crm/events/C_Commisions.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Dates.h"
#include "framework/props/IUser.h"
#include "platform/data/Durations.h"

// What has changed

namespace {

/// The values of an event as they were, or as they are.
struct TEventVersion
{
    const TDataSet &Row;
    bool Former;

    QVariant operator[](const char *name) const { return Former ? Row[name]->OldValue() : Row[name]->Value(); }
    QString Text(const char *name) const { return (*this)[name].toString(); }
    QString Hours(const char *name) const { return FormatDurationText(HoursFormat, (*this)[name].value<TDecimal>()); }

    QString Status() const { return CommisionStatusName((*this)["Status"].toInt()); }
    QString Priority() const { return CommisionPriorityName((*this)["Priorytet"].toInt()); }
    QString Progress() const { return (*this)["Progress"].value<TDecimal>().Rounded(0).ToString() + " %"; }
    QString Planned() const
    {
        return QString("Od %1 trwa %2")
            .arg((*this)["StartTime"].toDateTime().toString("yyyy-MM-dd hh:mm"), Hours("Duration"));
    }
};

/// One thing whose change is logged.
struct TLoggedChange
{
    const char *Action;
    QList<const char *> Fields;
    QString (*Text)(const TEventVersion &event);
};

const TLoggedChange LoggedChanges[] = {
    {"CHANGE_STATUS", {"Status"}, [](const TEventVersion &event) { return event.Status(); }},
    {"CHANGE_WOREK", {"sackGUID"}, [](const TEventVersion &event) { return event.Text("sackGUID"); }},
    {"CHANGE_PRIORITY", {"Priorytet"}, [](const TEventVersion &event) { return event.Priority(); }},
    {"CHANGE_PROGRESS",
     {"Progress"},
     [](const TEventVersion &event) -> QString { return "Stopień zaawansowania: " + event.Progress(); }},
    {"CHANGE_TITLE",
     {"Temat"},
     [](const TEventVersion &event) { return QString("Tytuł: \"%1\"").arg(event.Text("Temat")); }},
    {"CHANGE_DESCR", {"Opis"}, [](const TEventVersion &event) { return event.Text("Opis"); }},
    {"CHANGE_DATE", {"StartTime", "Duration", "Work_Duration"}, [](const TEventVersion &event) -> QString {
         return event.Planned() + "\nfaktyczny czas realizacji " + event.Hours("Work_Duration");
     }}};

/// Changes as the history tells them, where a sentence stands for the action.
const TLoggedChange ToldChanges[] = {
    {"Zmieniono status zdarzenia", {"Status"}, [](const TEventVersion &event) { return event.Status(); }},
    {"Zmieniono priorytet", {"Priorytet"}, [](const TEventVersion &event) { return event.Priority(); }},
    {"Zmieniono stopień zaawansowania", {"Progress"}, [](const TEventVersion &event) { return event.Progress(); }},
    {"Zmieniono zakres czasowy", {"StartTime", "Duration"}, [](const TEventVersion &event) { return event.Planned(); }},
    {"Zmieniono faktyczny czas realizacji", {"Work_Duration"}, [](const TEventVersion &event) {
         return event.Hours("Work_Duration");
     }}};

} // namespace

TCommisionChanges DescribeCommisionChanges(const TDataSet &row, TUpdateStatus status)
{
    const TEventVersion before{row, true}, after{row, false};
    const auto happened = [&](const TLoggedChange &change) {
        return std::ranges::any_of(change.Fields, [&](const char *name) { return before[name] != after[name]; });
    };
    TCommisionChanges changes;
    if (status == usInserted)
        changes.Entries += TLogEntry{"CREATE", {}, after.Text("Temat")};
    if (status != usModified)
        return changes;
    for (const TLoggedChange &change : LoggedChanges)
        if (happened(change))
            changes.Entries += TLogEntry{change.Action, change.Text(before), change.Text(after)};
    for (const TLoggedChange &change : ToldChanges)
        if (happened(change))
            changes.Lines += QString("%1 (%2)").arg(change.Action, change.Text(after));
    return changes;
}

void TCommisionChanges::AddComment(const QString &text, TLogFlags flags)
{
    for (TLogEntry &entry : Entries)
        entry.Flags = flags & lfPublic;
    if (text.isEmpty())
        return;
    Entries += TLogEntry{"ADD_COMMENT", {}, text, flags};
    if (!flags.testFlag(lfPrivate))
        Comment = text;
}

// The history

static QString RtfText(const QString &text)
{
    QString written;
    for (const QChar c : text) {
        if (c == u'\\' || c == u'{' || c == u'}')
            written += QString(u'\\') + c;
        else if (c == u'\n')
            written += "\\par\r\n";
        else if (c.unicode() > 127)
            written += QString("\\u%1?").arg(qint16(c.unicode()));
        else if (c != u'\r')
            written += c;
    }
    return written;
}

QString ExtendHistory(const QString &history, const QString &heading, const QStringList &lines, const QString &comment)
{
    static const QString blockStart = R"(\viewkind4)", newLine = "\r\n";
    QString block = blockStart + R"(\uc1\pard\lang1045\b\f0\fs16 )" + RtfText(heading) + R"(\b0\f1\par)" + newLine;
    if (!lines.isEmpty()) {
        block += R"(\pard\li142\f0 Dokonano zmian:\par)" + newLine;
        for (const QString &line : lines)
            block += R"(\pard{\pntext\f2\'B7\tab}{\*\pn\pnlvlblt\pnf2\pnindent0{\pntxtb\'B7}}\fi-284\li284\f0 )" +
                     RtfText(line) + R"(\f1\par)" + newLine;
        block += R"(\pard\f0 \f1)";
    }
    if (!comment.isEmpty())
        block += R"(\pard\li142\ul\f0 Komentarz\ulnone :\par)" + newLine + RtfText(comment) + R"(\par)" + newLine;
    block += R"(\pard\f0 \f1\par)" + newLine;

    if (const qsizetype top = history.indexOf(blockStart); top >= 0)
        return QString(history).insert(top, block);
    // What is no history of this making stays below the first block.
    return R"({\rtf1\ansi\ansicpg1252\deff0{\fonttbl{\f0\fswiss\fprq2\fcharset238 Tahoma;}})" + block +
           (history.startsWith(R"({\rtf)") ? history : RtfText(history)) + R"(\par })";
}

void WriteCommisionHistory(const QString &event, const TCommisionChanges &changes)
{
    if (changes.Lines.isEmpty() && changes.Comment.isEmpty())
        return;
    QString heading = FormatDatePolishShort(QDateTime::currentDateTime(), false, true);
    if (!User->GetFullName().isEmpty())
        heading += QString("  [ %1 ]").arg(User->GetFullName());
    // As it is now: a colleague may have added to it since the event was opened.
    const QString history =
        SqlWork->GetStringValue({"SELECT Log_memo FROM crm_commisions WHERE GUID = ? FOR UPDATE", event});
    SqlWork->ExecSQL({"UPDATE crm_commisions SET Log_memo = ? WHERE GUID = ?",
                      ExtendHistory(history, heading, changes.Lines, changes.Comment), event});
}
