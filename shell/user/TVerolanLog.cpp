#include "TVerolanLog.h"

#include <QXmlStreamWriter>

#include "framework/data/Confidential.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/props/Host.h"
#include "framework/props/IUser.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/TClientDataSet.h"
#include "shell/log/F_DBCQorvLog.h"
#include "shell/log/LogTexts.h"

/// The record may be gone, or be called otherwise, when somebody reads the entry.
static QString RecordName(int place, const QString &key)
{
    IDBPlacesPersistant *const records = key.isEmpty() ? nullptr : TPlaces::Find(place);
    const QString name = records ? records->GetDisplayText(key) : QString();
    return name.isNull() ? QString("") : name;
}

void TVerolanLog::WriteText(int place, int action, const QString &info, const QString &table, const QString &guid)
{
    static const QString workstation =
        (GetComputerNameStr() + u' ' + GetLocalIPAddress() + u' ' + GetFirstMacAddress()).trimmed();
    TSQLConnection &connection = *SqlWork->GetConnection();
    const TSqlText entry(
        "INSERT INTO log (useridn, osobaguid, ip, miejsce, czynnosc, info, guidlink, sessionid, table_link, pozycja) "
        "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        User->GetLogin(), User->GetUserGUID(), workstation, place, action, info, guid,
        QString::number(connection.ConnectionId()), table, RecordName(place, guid).left(255));
    const bool isOfRecord = !table.isEmpty() && !guid.isEmpty();
    connection.Execute(isOfRecord
                           ? "BEGIN NOT ATOMIC " + entry +
                                 "; CALL log_XML_convert('XML2logpo.idn', LAST_INSERT_ID(), '', '', '', '', '', ''); "
                                 "END"
                           : entry);
}

/// Who reads the log may have other rights than whoever has made the change.
static bool IsForNobody(const TField &field)
{
    return IsNeverVisible(field) && RightsToSee(field).isEmpty();
}

/// What a row of a table begins with tells people which one it is.
static const TField *NameOfRows(const TDataSet &rows)
{
    const auto names = [](const TField *field) {
        return field->Visible() && field->IsText() && field->FieldKind() == fkData && !IsConfidential(*field) &&
               RightsToSee(*field).isEmpty();
    };
    const auto found = std::find_if(rows.Fields().begin(), rows.Fields().end(), names);
    return found == rows.Fields().end() ? nullptr : *found;
}

/// The changed fields of the changed rows as a data packet: new values, and the old ones below them. Of a secret
/// it tells only that it has changed.
static QString ChangesAsXML(TClientDataSet &dataSet)
{
    static const std::map<TUpdateStatus, QString> states = {{usInserted, "4"}, {usModified, "8"}, {usDeleted, "2"}};
    // The server goes through every field that is named, and a document has two hundred.
    QSet<const TField *> changed;
    dataSet.ForEachChange([&](TUpdateStatus status) {
        for (const TField *field : dataSet.Fields())
            if (field->FieldKind() == fkData &&
                (status == usDeleted ||
                 (status == usInserted ? !field->IsNull() : field->Value() != field->OldValue())))
                changed += field;
    });
    QList<const TField *> fields;
    std::copy_if(dataSet.Fields().begin(), dataSet.Fields().end(), std::back_inserter(fields),
                 [&](const TField *field) { return changed.contains(field); });
    QString packet;
    QXmlStreamWriter xml(&packet);
    xml.writeStartElement("DATAPACKET");
    xml.writeStartElement("FIELDS");
    for (const TField *field : fields) {
        xml.writeEmptyElement("FIELD");
        xml.writeAttribute("attrname", field->FieldName());
        if (field->HasDisplayLabel())
            xml.writeAttribute("DisplayLabel", LabelInText(*field));
        if (const QStringList rights = RightsToSee(*field); !rights.isEmpty())
            xml.writeAttribute("Rights", rights.join(u';'));
    }
    xml.writeEndElement();
    xml.writeStartElement("ROWDATA");
    const TField *const name = dataSet.ChangeCount() > 1 ? NameOfRows(dataSet) : nullptr;
    dataSet.ForEachChange([&](TUpdateStatus status) {
        const auto write = [&](const TField *field, const QVariant &value) {
            if (!value.isNull() && (status != usModified || field->Value() != field->OldValue()))
                xml.writeAttribute(field->FieldName(), IsForNobody(*field) ? "***" : LogText(*field, value));
        };
        xml.writeStartElement("ROW");
        xml.writeAttribute("RowState", states.at(status));
        if (name && status == usModified)
            xml.writeAttribute("RowName", name->OldValue().toString());
        for (const TField *field : fields)
            write(field, status == usDeleted ? QVariant() : field->Value());
        xml.writeEmptyElement("ORIGINAL");
        for (const TField *field : fields)
            write(field, status == usInserted ? QVariant() : field->OldValue());
        xml.writeEndElement();
    });
    xml.writeEndDocument();
    return packet;
}

void TVerolanLog::WriteDelta(int place, int action, TClientDataSet &dataSet, const QString &table, const QString &guid)
{
    if (dataSet.ChangeCount() > 0)
        WriteText(place, action, ChangesAsXML(dataSet), table, guid);
}

QString TVerolanLog::DescribeChanges(TClientDataSet &dataSet)
{
    return dataSet.ChangeCount() > 0 ? ChangesAsXML(dataSet) : QString();
}

void TVerolanLog::ShowLog(int place, const QString &guid)
{
    ::ShowLog(place, guid);
}
