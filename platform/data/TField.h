#pragma once

#include <QObject>
#include <QVariant>

#include <functional>

class TClientDataSet;
class TDataSet;
class TDecimal;

enum TFieldType {
    ftUnknown,
    ftString,
    ftSmallint,
    ftInteger,
    ftLargeint,
    ftBoolean,
    ftFloat,    // double
    ftCurrency, // decimal with four places
    ftFMTBcd,   // decimal as the column has it
    ftDate,
    ftTime,
    ftDateTime,
    ftTimeStamp, // date and time with parts of a second
    ftMemo,      // long text
    ftBlob       // bytes, pictures
};

enum TFieldKind {
    fkData,       // a column of the rows
    fkCalculated, // worked out by CalcFields, row by row
    fkLookup,     // taken from another dataset by key
    fkAggregate   // a sum over the rows
};

enum TProviderFlag {
    pfInUpdate = 1, // written by a save
    pfInWhere = 2,  // its old value is compared by a save
    pfInKey = 4,    // identifies the row
    pfHidden = 8,   // never sent
    pfLater = 16    // changes wait for another save: see TTempUpdateFlags
};
Q_DECLARE_FLAGS(TProviderFlags, TProviderFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(TProviderFlags)

/// Turns a value into the one that fields of a type hold. Texts are read as people type them, an empty one is nothing
/// for everything but a text. False when it is no such value; it stays as it was then.
bool ConvertValue(QVariant &value, TFieldType type);

/// One column of a dataset. Reads and writes the value of the dataset's current row, knows how it is shown, typed and
/// checked. Values are QVariant: QString, int, qint64, bool, double, TDecimal, QDate, QTime, QDateTime, QByteArray;
/// an invalid one is NULL.
///
/// Persistent fields are made by the program before the dataset opens and keep their settings; the others are made
/// from the result when it opens and go when it closes.
class TField : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString FieldName READ FieldName WRITE SetFieldName)
    Q_PROPERTY(QString DisplayLabel READ DisplayLabel WRITE SetDisplayLabel)
    Q_PROPERTY(int DisplayWidth READ DisplayWidth WRITE SetDisplayWidth)
    Q_PROPERTY(Qt::Alignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(QString DisplayFormat READ DisplayFormat WRITE SetDisplayFormat)
    Q_PROPERTY(QString EditFormat READ EditFormat WRITE SetEditFormat)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(bool Required READ Required WRITE SetRequired)
    Q_PROPERTY(int Tag READ Tag WRITE SetTag)
public:
    /// Made without a dataset a field is nobody's; SetDataSet attaches it, last in order.
    explicit TField(TFieldType type, QObject *owner = nullptr);
    ~TField() override;

    // The value in the dataset's current row.
    virtual QVariant Value() const;
    /// Converts to the field's type; what cannot be converted raises EDatabaseError with the field's label.
    virtual void SetValue(const QVariant &value);
    bool IsNull() const { return !Value().isValid(); }
    void Clear() { SetValue(QVariant()); }
    /// Value before the changes not yet applied.
    QVariant OldValue() const;
    /// Somebody has typed it, since the row was read or saved.
    bool IsTyped() const;

    QString AsString() const;
    int AsInteger() const;
    qint64 AsInt64() const;
    double AsFloat() const;
    TDecimal AsDecimal() const;
    bool AsBoolean() const;
    QDate AsDate() const;
    QDateTime AsDateTime() const;

    /// As shown: by the get-text event, else by DisplayFormat.
    QString DisplayText() const { return TextOf(true); }
    /// As typed into an editor, and taken from there. An unreadable text raises EDatabaseError, the value stays.
    QString Text() const { return TextOf(false); }
    void SetText(const QString &text);

    // What it is
    QString FieldName() const { return FFieldName; }
    void SetFieldName(const QString &name);
    TFieldType DataType() const { return FDataType; }
    void SetDataType(TFieldType type) { FDataType = type; }
    TFieldKind FieldKind() const { return FFieldKind; }
    void SetFieldKind(TFieldKind kind) { FFieldKind = kind; }
    /// Most characters of a text, places after the point of a decimal; 0 means any.
    int Size() const { return FSize; }
    void SetSize(int size) { FSize = size; }
    TDataSet *DataSet() const { return FDataSet; }
    void SetDataSet(TDataSet *dataSet);
    int Index() const;
    void SetIndex(int index);
    bool IsNumeric() const;
    bool IsDateOrTime() const;
    bool IsText() const { return FDataType == ftString || FDataType == ftMemo; }
    bool IsBlob() const { return FDataType == ftMemo || FDataType == ftBlob; }

    // How it is shown
    QString DisplayLabel() const { return HasDisplayLabel() ? FDisplayLabel : FFieldName; }
    void SetDisplayLabel(const QString &label);
    bool HasDisplayLabel() const { return !FDisplayLabel.isEmpty(); }
    /// The width in characters; unset it follows type and size.
    int DisplayWidth() const;
    void SetDisplayWidth(int characters);
    bool HasDisplayWidth() const { return FDisplayWidth > 0; }
    Qt::Alignment Alignment() const;
    void SetAlignment(Qt::Alignment alignment);
    bool HasAlignment() const { return FAlignment != 0; }
    QString DisplayFormat() const { return FDisplayFormat; }
    virtual void SetDisplayFormat(const QString &format);
    QString EditFormat() const { return FEditFormat; }
    void SetEditFormat(const QString &format);
    bool Visible() const { return FVisible; }
    void SetVisible(bool visible);

    // What may be written
    /// For the user; the program may still write it.
    bool ReadOnly() const { return FReadOnly; }
    void SetReadOnly(bool readOnly) { FReadOnly = readOnly; }
    bool Required() const { return FRequired; }
    void SetRequired(bool required) { FRequired = required; }
    bool AutoIncrement() const { return FAutoIncrement; }
    void SetAutoIncrement(bool automatic) { FAutoIncrement = automatic; }
    /// Whether the user may change it now.
    bool CanModify() const;
    TProviderFlags ProviderFlags() const { return FProviderFlags; }
    void SetProviderFlags(TProviderFlags flags) { FProviderFlags = flags; }
    /// Value of new rows, as SQL writes a constant.
    QString DefaultExpression() const { return FDefaultExpression; }
    void SetDefaultExpression(const QString &expression) { FDefaultExpression = expression; }

    /// Free for whoever uses the field.
    int Tag() const { return FTag; }
    void SetTag(int tag) { FTag = tag; }

    /// Table and column of the database the values come from; empty for expressions.
    QString OriginTable() const { return FOriginTable; }
    QString OriginColumn() const { return FOriginColumn; }
    void SetOrigin(const QString &table, const QString &column) { FOriginTable = table, FOriginColumn = column; }

    /// Where a lookup field gets its value: that of ResultField in that dataset's row whose LookupKeyFields equal this
    /// row's KeyFields. Lists of names have ";" between them.
    struct TLookup
    {
        TDataSet *DataSet = nullptr;
        QString KeyFields;
        QString LookupKeyFields;
        QString ResultField;
    };
    const TLookup &Lookup() const { return FLookup; }
    void SetLookup(const TLookup &lookup) { FLookup = lookup; }

    // Events of the program that uses the field.
    std::function<void(TField *field, QString &text, bool display)> OnGetText;
    std::function<void(TField *field, const QString &text)> OnSetText;
    /// Raises an error to refuse the new value.
    std::function<void(TField *field)> OnValidate;
    std::function<void(TField *field)> OnChange;

protected:
    /// Text of the value for display or editing, before the get-text event.
    virtual void GetText(QString &text, bool display) const;
    virtual void SetTextValue(const QString &text);
    /// Tells the views that this field is shown differently now.
    void PropertyChanged(bool layoutAffected);

private:
    friend class TClientDataSet;
    friend class TDataSet;
    friend class TRowView;
    QString TextOf(bool display) const;
    bool ShowsDurations() const;

    TDataSet *FDataSet = nullptr;
    QString FFieldName;
    TFieldType FDataType;
    TFieldKind FFieldKind = fkData;
    int FSize = 0;
    int FColumn = -1; // place in the rows of the open dataset, or among what it calculates
    QString FDisplayLabel;
    int FDisplayWidth = 0;
    Qt::Alignment FAlignment;
    QString FDisplayFormat;
    QString FEditFormat;
    bool FVisible = true;
    bool FReadOnly = false;
    bool FRequired = false;
    bool FAutoIncrement = false;
    TProviderFlags FProviderFlags = pfInUpdate | pfInWhere;
    QString FDefaultExpression;
    QString FOriginTable;
    QString FOriginColumn;
    int FTag = 0;
    TLookup FLookup;
};

// The kinds of fields business code names.

class TStringField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TStringField(QObject *owner = nullptr) : TField(ftString, owner) {}
};

class TIntegerField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TIntegerField(QObject *owner = nullptr) : TField(ftInteger, owner) {}
};

class TFloatField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TFloatField(QObject *owner = nullptr) : TField(ftFloat, owner) {}
};

/// Exact decimals: money, quantities, rates.
class TFMTBCDField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TFMTBCDField(QObject *owner = nullptr) : TField(ftFMTBcd, owner) {}
};

class TDateField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TDateField(QObject *owner = nullptr) : TField(ftDate, owner) {}
};

class TTimeField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TTimeField(QObject *owner = nullptr) : TField(ftTime, owner) {}
};

class TDateTimeField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TDateTimeField(QObject *owner = nullptr) : TField(ftDateTime, owner) {}
};

class TSQLTimeStampField : public TField
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TSQLTimeStampField(QObject *owner = nullptr) : TField(ftTimeStamp, owner) {}
};

/// A sum over the rows a client dataset shows, kept up to date: "Sum(netto)", "Count(*)", "Max(data)",
/// "Sum(ilosc * cena)". It is no column: Fields() leaves it out, TClientDataSet::AggregateFields() holds it.
class TAggregateField : public TField
{
    Q_OBJECT
    Q_PROPERTY(QString Expression READ Expression WRITE SetExpression)
public:
    Q_INVOKABLE explicit TAggregateField(QObject *owner = nullptr) : TField(ftUnknown, owner)
    {
        SetFieldKind(fkAggregate);
    }

    QString Expression() const { return FExpression; }
    void SetExpression(const QString &expression);
    QVariant Value() const override;

private:
    QString FExpression;
};
