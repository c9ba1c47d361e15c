#pragma once

#include <platform/data/TDecimal.h>
#include <platform/reports/TReport.h>

#include <QProcess>

#include "support/TRows.h"

inline QVariant Money(const char *text)
{
    return QVariant::fromValue(*TDecimal::Parse(QString::fromLatin1(text)));
}

/// A page as it is read: a line for each height, "|" between what stands side by side.
inline QString PageText(const TPreparedPages &pages, int index)
{
    std::map<int, std::map<int, QString>> lines;
    for (const TPageItem &item : pages.Page(index).Items)
        if (!item.Text.isEmpty())
            lines[qRound(item.Y)][qRound(item.X)] = item.Text;
    QStringList text;
    for (const auto &[top, cells] : lines) {
        QStringList line;
        for (const auto &[left, cell] : cells)
            line += cell;
        text += line.join(u'|');
    }
    return text.join(u'\n').replace(QChar::Nbsp, u' ');
}

inline QStringList PageTexts(const TPreparedPages &pages)
{
    QStringList texts;
    for (int i = 0; i < pages.PageCount(); ++i)
        texts += PageText(pages, i);
    return texts;
}

/// What another program makes of a printout.
inline QString OutputOf(const QString &program, const QStringList &arguments)
{
    QProcess process;
    process.start(program, arguments);
    EXPECT_TRUE(process.waitForFinished(-1)) << program.toStdString();
    return QString::fromUtf8(process.readAllStandardOutput());
}
