#pragma once

#include "framework/props/TCollection.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TField.h"

// Objects with published properties of every kind that settings are made of.

struct TTestStyle
{
    Q_GADGET
    Q_PROPERTY(int Size MEMBER Size)
    Q_PROPERTY(bool Bold MEMBER Bold)
public:
    int Size = 10;
    bool Bold = false;
    bool operator==(const TTestStyle &) const = default;
};

class TTestColumn
{
    Q_GADGET
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(int Width MEMBER Width)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(QVariant Value MEMBER Value)
    Q_PROPERTY(TFieldType DataType MEMBER DataType)
public:
    QString FieldName;
    int Width = 20;
    bool Visible = true;
    QVariant Value;
    TFieldType DataType = ftUnknown;
};

class TTestLayout : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(int Height MEMBER Height)
    Q_PROPERTY(double Zoom MEMBER Zoom)
    Q_PROPERTY(TDecimal Limit MEMBER Limit)
    Q_PROPERTY(QDate Since MEMBER Since)
    Q_PROPERTY(TSortOrder Order MEMBER Order)
    Q_PROPERTY(TOptions Options READ GetOptions WRITE SetOptions)
    Q_PROPERTY(QStringList SQL MEMBER SQL)
    Q_PROPERTY(QByteArray Picture MEMBER Picture)
    Q_PROPERTY(TTestStyle Style MEMBER Style)
    Q_PROPERTY(TTestStyle *TitleStyle READ GetTitleStyle)
    Q_PROPERTY(TCollection *Columns READ GetColumns)
    Q_PROPERTY(QString Secret MEMBER Secret STORED false)
public:
    enum TSortOrder { soNone, soAscending, soDescending };
    Q_ENUM(TSortOrder)
    enum TOption { loLines = 1, loColors = 2, loSums = 4 };
    Q_DECLARE_FLAGS(TOptions, TOption)
    Q_FLAG(TOptions)

    Q_INVOKABLE explicit TTestLayout(QObject *owner = nullptr) : QObject(owner) { setObjectName("Layout1"); }

    TOptions GetOptions() const { return Options; }
    void SetOptions(TOptions options) { Options = options; }
    TTestStyle *GetTitleStyle() { return &TitleStyle; }
    TCollection *GetColumns() { return &Columns; }

    QString Title = "Towary";
    int Height = 100;
    double Zoom = 1;
    TDecimal Limit;
    QDate Since;
    TSortOrder Order = soNone;
    TOptions Options = loLines;
    QStringList SQL;
    QByteArray Picture;
    TTestStyle Style, TitleStyle;
    TCollectionOf<TTestColumn> Columns;
    QString Secret;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(TTestLayout::TOptions)

/// Texts that people type and formats like to lose.
inline const QStringList TroublesomeTexts{
    "",
    "it's",
    "'",
    "''ó",
    "abcó",
    "ŁÓDŹ KOŃCZY SIĘ NA Ó",
    "Ó",
    "dwie  spacje,   trzy",
    " na brzegach ",
    "$32",
    "a < b && c > d &lt; &amp;lt;",
    "12C",
    "45000.5D",
    "True",
    "nil",
    "[a,b]",
    "linia 1\r\nlinia 2\nlinia 3\rkoniec\n",
    "tab\tzero" + QString(QChar(0)) + "dzwonek\a",
    "end",
    "end>\r\nend\r\nobject Layout1: TTestLayout",
    "emoji 🙂🙂 i 中文",
    QString("połówka ") + QChar(0xD83D) + " emoji",
    "/< >/ /<>/",
    "a=b;c=d\n[StoredSection]\nx=1",
    "\"cudzysłów\", przecinek",
    QString("długi tekst z ogonkami ąęół 'i' 🙂 ").repeated(20),
    "C:\\dane\\%s_100%",
};
