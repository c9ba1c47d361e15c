#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TJClientDataSet.h"

/// The filled-in forms of a business record, kept in versions: a row for each field and version.
class TShellXMLDataPersist : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellXMLDataPersist(QObject *owner = nullptr);

    QString Model;       // the kind of form
    QString Parent_GUID; // the record it belongs to
    int IsDef = 0;       // 1: defaults of the definition
    QString Ver;

    /// Makes the newest version the current one. Versions are in the order of the numbers at their ends.
    void LastVersion();
    void NextVersion() { Ver = VersionAfter(Ver); }
    /// A new version like that one, which becomes the current one.
    void CloneVersion(const QString &version);

    /// "" gives 1, 7 gives 8, wer2 gives wer3, A09 gives A10, x gives x1.
    static QString VersionAfter(const QString &version);

private:
    TBroxSQLClientDataSet FDataSet;
};

/// The rows of one version.
class TShellXMLData : public TShellXMLDataPersist
{
    Q_OBJECT
public:
    using TShellXMLDataPersist::TShellXMLDataPersist;
    void OpenVersion(const QString &version);

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
};

/// The versions there are, a row for each.
class TShellXMLDataList : public TShellXMLDataPersist
{
    Q_OBJECT
public:
    using TShellXMLDataPersist::TShellXMLDataPersist;

    /// What stands before the version in its name.
    QString NamePrefix = QStringLiteral("Dokument wer.");

protected:
    TSqlText GetDefaultSQL() override;
    void AfterOpenHook() override;
};
