#pragma once

#include "TPivotModel.h"
#include "TSQBFilters.h"
#include "framework/data/TSQBPersist.h"
#include "framework/data/TTempTables.h"

class TSQB;

/// A column of the result by which it is looked at across, or whose values are summed.
class TViewDimItem
{
    Q_GADGET
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayName MEMBER DisplayName)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(QString ID_Field MEMBER ID_Field)
    Q_PROPERTY(QString ParentID_Field MEMBER ParentID_Field)
    Q_PROPERTY(QString Name_Field MEMBER Name_Field)
    Q_PROPERTY(bool Include MEMBER Include)
    Q_PROPERTY(int Group MEMBER Group)
    Q_PROPERTY(TCollection *Composite READ GetComposite)
    Q_PROPERTY(QStringList SQLDimensionTable MEMBER SQLDimensionTable)
    Q_PROPERTY(TViewDimPane ViewDimPane MEMBER ViewDimPane)
    Q_PROPERTY(QString AttributeFields MEMBER AttributeFields)
    Q_PROPERTY(TAggType AggType MEMBER AggType)
    Q_PROPERTY(TSQLPeriod SQLDateRangeType MEMBER SQLDateRangeType)
    Q_PROPERTY(bool IsPage MEMBER IsPage)
public:
    enum TViewDimPane { dvpRow, dvpCol, dvpSum };
    Q_ENUM(TViewDimPane)

    QString FieldName;
    QString DisplayName; // empty: as the list calls it
    QString DisplayFormat;
    TViewDimPane ViewDimPane = dvpRow;
    bool IsPage = false;  // in no pane: one of its values is chosen above the table
    bool Include = false; // in use from the start; so are all when no one says it
    TAggType AggType = atSum;
    TSQLPeriod SQLDateRangeType = spYear; // of a column with dates

    // Kept for other readers of the file
    int Group = 0;
    QString ID_Field, ParentID_Field, Name_Field, AttributeFields;
    QStringList SQLDimensionTable;
    TCollectionOf<TViewDimItem> Composite;

private:
    TCollection *GetComposite() { return &Composite; }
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
    Q_PROPERTY(TSQBFilters *FilterConteners READ GetFilters)
    Q_PROPERTY(TCollection *ViewDimCollection READ Dimensions)
    Q_PROPERTY(TCollection *InitFinalSQL READ Steps)
    Q_PROPERTY(TCollection *TempTables READ Tables)
    Q_PROPERTY(QString IndexInfo MEMBER IndexInfo)
public:
    TSQBFilters FilterConteners;
    TCollectionOf<TViewDimItem> ViewDimCollection;
    TCollectionOf<TInitFinalSQLItem> InitFinalSQL;
    TTempTables TempTables; // only their parameters are asked for
    QString IndexInfo;      // the order in which the rows are shown at first: "nazwa=0;cena=1"

    /// Reads a query set, also of the older form (.SQB). A name without a folder is looked for among the reports.
    /// EError when it cannot be read; this one stays as it was then.
    void LoadFromFile(const QString &fileName);
    /// Always the newer form.
    void SaveToFile(const QString &fileName);
    void AssignFromSQB(const TSQB &sqb);

    /// Parameters that the statements use and the file does not describe are texts called by their names.
    void CollectParams();

    /// What has to run before the query, and afterwards: its own scripts, or else the steps.
    QStringList InitScripts() const;
    QStringList FinalScripts() const;

private:
    TSQBFilters *GetFilters() { return &FilterConteners; }
    TCollection *Dimensions() { return &ViewDimCollection; }
    TCollection *Steps() { return &InitFinalSQL; }
    TCollection *Tables() { return &TempTables; }
};
