#include "FieldHistory.h"

#include "framework/data/SqlWork.h"

static QStringList ReadHistory(int sysId, int subId)
{
    static const QRegularExpression lines(QStringLiteral("[\\r\\n]+"));
    return SqlWork->GetStringValue(TSqlText("SELECT history FROM historia WHERE sysid = ? AND subid = ?", sysId, subId))
        .split(lines, Qt::SkipEmptyParts);
}

/// A colleague may have added to it meanwhile: it is read again right before.
static void Keep(int sysId, int subId, const QString &text, bool keep)
{
    QStringList texts = ReadHistory(sysId, subId);
    texts.removeAll(text);
    if (keep)
        texts += text;
    SqlWork->ExecSQL(TSqlText("REPLACE INTO historia (sysid, subid, history) VALUES (?, ?, ?)", sysId, subId,
                              texts.join(QLatin1Char('\n'))));
}

TFormElement Remembered(TFormElement field, int sysId, int subId)
{
    return field.Remembers([=] { return ReadHistory(sysId, subId); },
                           [=](const QString &text, bool keep) { Keep(sysId, subId, text, keep); });
}
