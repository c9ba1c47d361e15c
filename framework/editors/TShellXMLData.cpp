#include "TShellXMLData.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"

TShellXMLDataPersist::TShellXMLDataPersist(QObject *owner) : TClientDataSetBrowseShell(owner)
{
    SetupShell(&FDataSet, kmList, {}, "GUID");
}

/// The number at the end, and what stands before it.
static std::pair<QString, QString> Split(const QString &version)
{
    qsizetype end = version.size();
    while (end > 0 && version[end - 1].isDigit())
        --end;
    return {version.left(end), version.mid(end)};
}

QString TShellXMLDataPersist::VersionAfter(const QString &version)
{
    const auto [prefix, number] = Split(version);
    return prefix + QString::number(number.toLongLong() + 1);
}

void TShellXMLDataPersist::LastVersion()
{
    const QString newest = SqlWork->GetStringValue(
        TSqlText("SELECT Ver FROM xml_form_values WHERE Model = ? AND IsDef = ? AND Parent_GUID = ? "
                 "ORDER BY CAST(CONCAT('0', REGEXP_SUBSTR(Ver, '[0-9]+$')) AS UNSIGNED) DESC, Ver DESC LIMIT 1",
                 Model, IsDef, Parent_GUID));
    if (!newest.isEmpty())
        Ver = newest;
}

void TShellXMLDataPersist::CloneVersion(const QString &version)
{
    Ver = version;
    LastVersion();
    NextVersion();
    SqlWork->ExecSQL(
        TSqlText("CALL xml_form_values_tools('CLONE_VER', ?, ?, ?, ?, '')", Model, Parent_GUID, version, Ver));
}

void TShellXMLData::OpenVersion(const QString &version)
{
    Close();
    Ver = version;
    Reopen();
}

TSqlText TShellXMLData::GetDefaultSQL()
{
    return TSqlText("SELECT * FROM xml_form_values WHERE Model = ? AND IsDef = ? AND Ver = ? AND Parent_GUID = ?",
                    Model, IsDef, Ver, Parent_GUID);
}

void TShellXMLData::NewRecordHook()
{
    GetDataSet()->SetFieldValues("GUID;Model;IsDef;Ver;Parent_GUID",
                                 QVariantList{NewKeyValue(), Model, IsDef, Ver, Parent_GUID});
}

TSqlText TShellXMLDataList::GetDefaultSQL()
{
    return TSqlText("SELECT CONCAT(?, ' ', x.Ver) AS Name, x.* FROM xml_form_values x "
                    "WHERE x.Model = ? AND x.IsDef = ? AND x.Parent_GUID = ? GROUP BY x.Ver "
                    "ORDER BY CAST(CONCAT('0', REGEXP_SUBSTR(x.Ver, '[0-9]+$')) AS UNSIGNED), x.Ver",
                    NamePrefix, Model, IsDef, Parent_GUID);
}

void TShellXMLDataList::AfterOpenHook()
{
    for (TField *const field : GetDataSet()->Fields())
        field->SetVisible(field->FieldName() == u"Name");
    FieldByName("Name")->SetDisplayLabel(QStringLiteral("Dokument"));
}
