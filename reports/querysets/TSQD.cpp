#include "TSQD.h"

#include "framework/forms/TextFiles.h"
#include "framework/props/ObjectXML.h"

/// Older files say "&#xb9;" and mean a byte of their code page.
static QString WithPolishLetters(QString text)
{
    static const QRegularExpression byte("&#x([89a-fA-F][0-9a-fA-F]);");
    if (!text.left(100).contains("iso-8859-1", Qt::CaseInsensitive))
        return text;
    QStringDecoder decoder("windows-1250");
    for (auto found = byte.match(text); found.hasMatch(); found = byte.match(text, found.capturedStart())) {
        const QString letter = decoder(QByteArray(1, char(found.captured(1).toInt(nullptr, 16))));
        text.replace(found.capturedStart(), found.capturedLength(), letter);
    }
    return text.remove(QRegularExpression("^<\\?xml[^>]*\\?>"));
}

void TSQD::LoadFromFile(const QString &fileName)
{
    const QString text = ReadTextFile(fileName);
    if (text.section('\n', 0, 0).contains("object"))
        throw EError(QString("Plik %1 jest zestawieniem w starym formacie SQB.").arg(fileName));
    TSQD read;
    XMLToObject(&read, WithPolishLetters(text));
    if (read.Properties.SQL.isEmpty())
        throw EError(QString("Plik %1 nie zawiera zestawienia.").arg(fileName));
    *this = read;
    Properties.ExternalFileName = fileName;
}

void TSQD::SaveToFile(const QString &fileName)
{
    WriteTextFile(fileName, ObjectToXML(this));
}

QStringList TSQD::InitScripts() const
{
    if (!Properties.SQLInit.isEmpty())
        return {Properties.SQLInit.join('\n')};
    QStringList scripts;
    for (const auto &step : InitFinalSQL) {
        if (step->Active && step->TypeItem != TInitFinalSQLItem::sgAfterSQL)
            scripts += step->SQL.join('\n');
    }
    return scripts;
}

QStringList TSQD::FinalScripts() const
{
    if (!Properties.SQLFinal.isEmpty())
        return {Properties.SQLFinal.join('\n')};
    QStringList scripts;
    for (const auto &step : InitFinalSQL) {
        if (!step->Active)
            continue;
        if (step->TypeItem == TInitFinalSQLItem::sgAfterSQL)
            scripts += step->SQL.join('\n');
        else if (step->TypeItem == TInitFinalSQLItem::sqTempTable && step->DropTableAfterSQD)
            scripts += QString("DROP TEMPORARY TABLE IF EXISTS `%1`").arg(QString(step->TableName).remove('`'));
    }
    return scripts;
}
