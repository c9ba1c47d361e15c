#pragma once

#include "framework/data/TSQBPersist.h"
#include "framework/data/TTempTables.h"

/// A column of the result by which it is analysed, or whose values are summed.
class TViewDimItem
{
    Q_GADGET
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayName MEMBER DisplayName)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(TViewDimPane ViewDimPane MEMBER ViewDimPane)
public:
    enum TViewDimPane { dvpRow, dvpCol, dvpSum };
    Q_ENUM(TViewDimPane)

    QString FieldName;
    QString DisplayName; // empty: as the list calls it
    QString DisplayFormat;
    TViewDimPane ViewDimPane = dvpRow;
};

/// What runs before the query or after it; in between its temporary table is there.
class TInitFinalSQLItem
{
    Q_GADGET
    Q_PROPERTY(QString TableName MEMBER TableName)
    Q_PROPERTY(QStringList SQL MEMBER SQL)
    Q_PROPERTY(TInitFinalSQLItemType TypeItem MEMBER TypeItem)
    Q_PROPERTY(bool Active MEMBER Active)
    Q_PROPERTY(bool DropTableAfterSQD MEMBER DropTableAfterSQD)
public:
    enum TInitFinalSQLItemType { sqBeforeSQL, sgAfterSQL, sqTempTable };
    Q_ENUM(TInitFinalSQLItemType)

    QString TableName;
    QStringList SQL;
    TInitFinalSQLItemType TypeItem = sqBeforeSQL;
    bool Active = true;
    bool DropTableAfterSQD = true;
};

/// A saved query in a file of its own (.SQD): what it asks for, what it reads, and how the result may be looked at.
class TSQD : public TSQBPersist
{
    Q_GADGET
    Q_PROPERTY(TCollection *ViewDimCollection READ Dimensions)
    Q_PROPERTY(TCollection *InitFinalSQL READ Steps)
    Q_PROPERTY(TCollection *TempTables READ Tables)
public:
    TCollectionOf<TViewDimItem> ViewDimCollection;
    TCollectionOf<TInitFinalSQLItem> InitFinalSQL;
    TTempTables TempTables;

    /// EError when it cannot be read; this one stays as it was then.
    void LoadFromFile(const QString &fileName);
    void SaveToFile(const QString &fileName);

    /// What has to run before the query, and afterwards: its own scripts, or else the steps.
    QStringList InitScripts() const;
    QStringList FinalScripts() const;

private:
    TCollection *Dimensions() { return &ViewDimCollection; }
    TCollection *Steps() { return &InitFinalSQL; }
    TCollection *Tables() { return &TempTables; }
};
