#include "TSQD.h"

#include <QStringEncoder>

#include "TSQB.h"
#include "framework/data/SqlScript.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/Files.h"
#include "framework/props/ObjectXML.h"

[[maybe_unused]] static const bool Published = [] {
    PublishEnum(QMetaType::fromType<TAggType>(), {{"atSum", atSum},
                                                  {"atCount", atCount},
                                                  {"atAvg", atAvg},
                                                  {"atMin", atMin},
                                                  {"atMax", atMax},
                                                  // Files may name them, but they were summed all the same.
                                                  {"atStdDev", atSum},
                                                  {"atBitOR", atSum},
                                                  {"atBitAND", atSum},
                                                  {"atInternal", atSum},
                                                  {"atNone", atSum}});
    PublishEnum(QMetaType::fromType<TSQLPeriod>(), {{"sdrtWeek", spWeek},
                                                    {"sdrtMonth", spMonth},
                                                    {"sdrtKwartal", spQuarter},
                                                    {"sdrtYear", spYear},
                                                    {"sdrtDate", spDay}});
    return true;
}();

// ---- Files

void TSQD::LoadFromFile(const QString &fileName)
{
    const QString path = fileName.contains('/') ? fileName : FindReportFile(fileName, false, false);
    const QString text = ReadTextFile(path);
    TSQD read;
    if (text.section('\n', 0, 0).contains("object"))
        read.AssignFromSQB(TSQB::FromText(text));
    else
        XMLToObject(&read, text);
    if (read.Properties.SQL.join(QString()).trimmed().isEmpty())
        throw EError(QString("Plik %1 nie zawiera zestawienia.").arg(path));
    *this = read;
    Properties.ExternalFileName = path;
}

/// Letters by their bytes in the Polish code page, as every reader of such files understands them. A text with letters
/// that are not there stays as it is.
static QString WithOlderCodes(const QString &xml)
{
    QStringEncoder encoder("windows-1250");
    QString result = "<?xml version=\"1.0\" encoding=\"iso-8859-1\"?>";
    for (const QChar c : QStringView(xml).mid(xml.indexOf("?>") + 2)) {
        if (c < u'\x80') {
            result += c;
            continue;
        }
        const QByteArray byte = encoder(QStringView(&c, 1));
        if (encoder.hasError() || byte.size() != 1 || byte == "?")
            return xml;
        result += QString("&#x%1;").arg(uchar(byte[0]), 2, 16, QChar('0'));
    }
    return result;
}

void TSQD::SaveToFile(const QString &fileName)
{
    WriteTextFile(fileName, WithOlderCodes(ObjectToXML(this)).replace("\n", "\r\n"));
}

// ---- What it needs

void TSQD::CollectParams()
{
    const auto add = [](TSQBParams &params, const QStringList &names) {
        for (const QString &name : names) {
            const bool known = std::any_of(params.begin(), params.end(), [&](const auto &param) {
                return param->Name.compare(name, Qt::CaseInsensitive) == 0;
            });
            if (!known)
                params.Add()->Name = name;
        }
    };
    QStringList scripts{Properties.SQL.join('\n'), Properties.SQLInit.join('\n'), Properties.SQLFinal.join('\n')};
    for (const auto &step : InitFinalSQL)
        scripts += step->SQL.join('\n');
    for (const auto &table : TempTables)
        scripts += table->TableCreateSQL.join('\n');
    for (const QString &script : scripts) {
        const TSQLNames names = NamesInScript(script);
        add(Params, names.Params);
        add(ParamsHash, names.Placeholders);
    }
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
