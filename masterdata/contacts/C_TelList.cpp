#include "C_TelList.h"

#include "C_PimAdr.h"

static const QString TelHistoryKey = "PhoneListQuickNotes/PhoneList/History/HistoryPhoneList";

static TMedium TelKindFromLabel(const QString &label)
{
    const std::pair<QString, TMedium> words[]{
        {"FAKS", mdFaks}, {"E-MAIL", mdEmail}, {"WWW", mdWWW}, {"KOMÓRKOWY", mdKomorka}};
    for (const auto &[word, kind] : words)
        if (label.contains(word, Qt::CaseInsensitive))
            return kind;
    return mdTelefon;
}

QString TTelEntry::Caption() const
{
    return (Who + ' ' + Label).trimmed() + ": " + Value;
}

void TTelList::AddLines(const QString &text)
{
    static const QRegularExpression line("^(?:([^=;\r\n]*);)?([0-4])?([^=\r\n]*)=([^\r\n]*)",
                                         QRegularExpression::MultilineOption);
    for (const QRegularExpressionMatch &parts : line.globalMatch(text)) {
        const QString digit = parts.captured(2), label = parts.captured(3);
        append({digit.isEmpty() ? TelKindFromLabel(label) : TMedium(digit.toInt()), label, parts.captured(4),
                parts.captured(1)});
    }
}

QString TTelList::Lines() const
{
    static const QRegularExpression separators("[=;\r\n]");
    QString text;
    for (TTelEntry entry : *this)
        text +=
            entry.Who.remove(separators) + ';' + QString::number(entry.Kind) + entry.Label + '=' + entry.Value + '\n';
    return text;
}

TTelList TelHistory()
{
    TTelList history;
    history.AddLines(QSettings().value(TelHistoryKey).toString());
    return history;
}

void TelActivateEntry(const TTelEntry &entry)
{
    if (entry.Kind == mdWWW)
        OpenWebAddress(entry.Value);
    else if (entry.Kind == mdEmail)
        OpenMailTo(entry.Value);
    else
        DialNumber(entry.Value);

    constexpr int remembered = 5;
    TTelList history = TelHistory();
    if (std::any_of(history.begin(), history.end(), [&](const TTelEntry &known) { return known.Value == entry.Value; }))
        return;
    history.append(entry);
    history.remove(0, qMax(0, history.size() - remembered));
    QSettings().setValue(TelHistoryKey, history.Lines());
}

static void AddTelEntries(QMenu &menu, const TTelList &list, const QString &who)
{
    if (list.isEmpty())
        menu.addAction("(Brak)")->setEnabled(false);
    int number = 0;
    for (TTelEntry entry : list) {
        const QString caption = QString("&%1 %2").arg(++number).arg(entry.Caption().replace('&', "&&"));
        if (entry.Who.isEmpty())
            entry.Who = who;
        menu.addAction(ContactIcon(entry.Kind), caption, [entry] { TelActivateEntry(entry); });
    }
}

void TelListFillPopup(QMenu &menu, const TTelList &list, const QString &who)
{
    AddTelEntries(menu, list, who);
    menu.addSeparator();
    AddTelEntries(*menu.addMenu("&Ostatnio wybierane"), TelHistory(), {});
    menu.addAction("&Nowa rozmowa...", [] { DialNumber({}); })->setStatusTip("Nowa rozmowa telefoniczna");
}
