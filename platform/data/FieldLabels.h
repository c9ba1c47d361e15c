#pragma once

#include <QRegularExpression>

#include "TField.h"

/// What texts call a field: in titles, "|" separates what stands one below the other.
inline QString LabelInText(const TField &field)
{
    return field.DisplayLabel().replace(u'|', u' ');
}

/// What shows a field calls it so, if nobody has named it before: messages and the log call it that, too.
inline void SuggestLabel(TField &field, const QString &caption)
{
    static const QRegularExpression marks(QStringLiteral("&|[:.\\s]+$"));
    if (!field.HasDisplayLabel() && !caption.isEmpty())
        field.SetDisplayLabel(QString(caption).remove(marks));
}
