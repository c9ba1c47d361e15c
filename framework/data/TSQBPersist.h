#pragma once

#include "TBxParams.h"
#include "TFieldDefsCollection.h"

// What a saved query consists of. Its files hold it as XML (ObjectXML.h).

/// A saved query: its statements, what it is called and how its result is shown.
class TSQBInfo
{
    Q_GADGET
    Q_PROPERTY(QString Descryption MEMBER Descryption)
    Q_PROPERTY(QString Version MEMBER Version)
    Q_PROPERTY(QString VersionGUI MEMBER VersionGUI)
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(QString InternalId MEMBER InternalId)
    Q_PROPERTY(QString ExternalFileName MEMBER ExternalFileName)
    Q_PROPERTY(bool UseDefaultDataBase MEMBER UseDefaultDataBase)
    Q_PROPERTY(bool UseFilters MEMBER UseFilters)
    Q_PROPERTY(bool ShowFilters MEMBER ShowFilters)
    Q_PROPERTY(bool ShowParams MEMBER ShowParams)
    Q_PROPERTY(bool SQBReadOnly MEMBER SQBReadOnly)
    Q_PROPERTY(TSQBType SQBType MEMBER SQBType)
    Q_PROPERTY(QStringList Rights MEMBER Rights)
    Q_PROPERTY(QStringList SQL MEMBER SQL)
    Q_PROPERTY(QStringList SQLInit MEMBER SQLInit)
    Q_PROPERTY(QStringList SQLFinal MEMBER SQLFinal)
    Q_PROPERTY(bool View_Grouping MEMBER View_Grouping)
    Q_PROPERTY(bool View_Filtered MEMBER View_Filtered)
    Q_PROPERTY(bool View_Navigator MEMBER View_Navigator)
    Q_PROPERTY(bool View_Indicator MEMBER View_Indicator)
    Q_PROPERTY(bool View_Footer MEMBER View_Footer)
    Q_PROPERTY(bool View_Header MEMBER View_Header)
public:
    enum TSQBType { sqtQuery, sqtExecute, sqtStoredProc };
    Q_ENUM(TSQBType)

    QString Title, Descryption, Version, VersionGUI;
    QString InternalId;       // tells it from every other
    QString ExternalFileName; // where it came from
    TSQBType SQBType = sqtQuery;
    QStringList Rights;            // it runs only for those who have all of them
    QStringList SQL;               // the query itself
    QStringList SQLInit, SQLFinal; // scripts that run before it and after it

    bool UseDefaultDataBase = true;
    bool UseFilters = true, ShowFilters = true, ShowParams = true; // shown: the user changes them before it runs
    bool SQBReadOnly = false;
    bool View_Grouping = false, View_Filtered = false, View_Navigator = false, View_Indicator = false;
    bool View_Footer = false, View_Header = true;

    /// A new query.
    void Clear();
    bool operator==(const TSQBInfo &) const = default;
};

class TSQBParamPersist : public TBxParamPersist
{
    Q_GADGET
    Q_PROPERTY(QString DisplayLabel MEMBER DisplayLabel)
public:
    QString DisplayLabel; // what the parameter window calls it
};

class TSQBParams : public TCollectionOf<TSQBParamPersist>
{
public:
    /// How many parameters are filled from the list's filters, and how many people type.
    int CountFilterParams() const;
    int CountInputParams() const { return Count() - CountFilterParams(); }
    /// For whoever puts them into a statement.
    operator TBxParams() const;
};

class TSQBPersist
{
    Q_GADGET
    Q_PROPERTY(TSQBInfo Properties MEMBER Properties)
    Q_PROPERTY(TCollection *FieldDefsCollection READ Columns)
    Q_PROPERTY(TCollection *Params READ BoundParams)
    Q_PROPERTY(TCollection *ParamsHash READ Placeholders)
public:
    TSQBInfo Properties;
    TFieldDefsCollection FieldDefsCollection;
    TSQBParams Params;     // written ":name"
    TSQBParams ParamsHash; // written "#name#"

private:
    TCollection *Columns() { return &FieldDefsCollection; }
    TCollection *BoundParams() { return &Params; }
    TCollection *Placeholders() { return &ParamsHash; }
};
