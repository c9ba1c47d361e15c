#pragma once

#include <QString>

/// A text as it stands in an RTF file whose head says \uc1.
inline QByteArray RtfEscaped(const QString &text)
{
    QByteArray result;
    for (const QChar c : text)
        if (c == u'\\' || c == u'{' || c == u'}')
            result += '\\' + QByteArray(1, c.toLatin1());
        else if (c == u'\n' || c == QChar::LineSeparator)
            result += "\\line ";
        else if (c == u'\t')
            result += "\\tab ";
        else if (c.unicode() < 0x80)
            result += c.toLatin1();
        else
            result += "\\u" + QByteArray::number(qint16(c.unicode())) + '?';
    return result;
}
