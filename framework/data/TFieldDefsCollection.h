#pragma once

#include <functional>

#include "TNumericEditCalculator.h"
#include "framework/props/TCollection.h"
#include "platform/data/TField.h"
#include "platform/forms/Form.h"

// What the program knows of a column, said in one place. Lists, editors, filters, printouts and exports read it here,
// and what a user changes about a column is kept in the same form. Columns.h is the way to declare one.

enum TAlignment { taByType = -1, taLeftJustify, taRightJustify, taCenter };

/// The sums of a column: below the list, and of its groups in their heads and feet.
enum TBxSummaryKind { jskNone, jskSum, jskMin, jskMax, jskCount, jskAverage };

class TFieldDefsSummaryOptions
{
    Q_GADGET
    Q_PROPERTY(QString AggExpression MEMBER AggExpression)
    Q_PROPERTY(QString FooterFormat MEMBER FooterFormat)
    Q_PROPERTY(TBxSummaryKind FooterKind MEMBER FooterKind)
    Q_PROPERTY(QString GroupFooterFormat MEMBER GroupFooterFormat)
    Q_PROPERTY(TBxSummaryKind GroupFooterKind MEMBER GroupFooterKind)
    Q_PROPERTY(QString GroupFormat MEMBER GroupFormat)
    Q_PROPERTY(TBxSummaryKind GroupKind MEMBER GroupKind)
public:
    TBxSummaryKind FooterKind = jskNone, GroupFooterKind = jskNone, GroupKind = jskNone;
    QString FooterFormat, GroupFooterFormat, GroupFormat; // empty: as the column
    QString AggExpression;                                // instead of the footer's kind: "Sum(ilosc * cena)"
    bool HasFooter() const { return FooterKind != jskNone || !AggExpression.isEmpty(); }
    bool operator==(const TFieldDefsSummaryOptions &) const = default;
};

/// What people may do with a column in a list.
class TFieldDefsOptions
{
    Q_GADGET
    Q_PROPERTY(bool Editing MEMBER Editing)
    Q_PROPERTY(bool Focusing MEMBER Focusing)
    Q_PROPERTY(bool IncSearch MEMBER IncSearch)
    Q_PROPERTY(bool Moving MEMBER Moving)
    Q_PROPERTY(bool ShowEditButtons MEMBER ShowEditButtons)
    Q_PROPERTY(bool Sorting MEMBER Sorting)
    Q_PROPERTY(bool Grouping MEMBER Grouping)
    Q_PROPERTY(bool NeverVisible MEMBER NeverVisible)
    Q_PROPERTY(bool IsSystemField MEMBER IsSystemField)
public:
    bool Editing = true, Focusing = true, IncSearch = true, Moving = true, Sorting = true, Grouping = true;
    bool CanWait = false; // as a tick: its value is proposed, and Enter passes over it
    // Either keeps the column from everybody's eyes; nobody can switch it on.
    bool NeverVisible = false, IsSystemField = false;
    bool ShowEditButtons = false; // in every row that can be edited, not only in the current cell
    bool Frozen = false;          // it stays in sight, with all before it, while the others scroll
    QString Under;                // the column below which it stands in records of several lines
    bool operator==(const TFieldDefsOptions &) const = default;
};

/// Whether a text that is not among those to choose from may be typed: only with jlsEditList.
enum TBxEditDropDownListStyle { jlsEditFixedList, jlsEditList, jlsFixedList };

/// How a column is edited, in lists and in forms.
class TFieldDefsEditorOptions
{
    Q_GADGET
    Q_PROPERTY(TEditKind EditorProps MEMBER EditorProps)
    Q_PROPERTY(QStringList ComboItems MEMBER ComboItems)
    Q_PROPERTY(QStringList ComboValues MEMBER ComboValues)
    Q_PROPERTY(bool ImmediatePost MEMBER ImmediatePost)
    Q_PROPERTY(bool AutoSelect MEMBER AutoSelect)
    Q_PROPERTY(TBxEditDropDownListStyle DropDownListStyle MEMBER DropDownListStyle)
    Q_PROPERTY(int DropDownRows MEMBER DropDownRows)
    Q_PROPERTY(int DropDownWidth MEMBER DropDownWidth)
    Q_PROPERTY(QString LookupKeyFields MEMBER LookupKeyFields)
    Q_PROPERTY(QString LookupListFieldNames MEMBER LookupListFieldNames)
    Q_PROPERTY(QStringList Images MEMBER Images)
public:
    TEditKind EditorProps = ekAuto;
    QStringList ComboItems;                  // texts to choose from
    QStringList ComboValues;                 // what they stand for in the data; people see the texts everywhere
    bool ImmediatePost = false;              // a change is saved without leaving the row
    bool AutoSelect = true;                  // typing replaces what the cell held
    int DropDownRows = 0, DropDownWidth = 0; // 0: as the list needs; the width in pixels
    QStringList Images;                      // names of the icons that stand beside the items
    TBxEditDropDownListStyle DropDownListStyle = jlsEditFixedList;

    // The field holds a key of these rows; people read and type what the list fields hold.
    TDataSet *LookupDataSet = nullptr;
    QString LookupKeyFields, LookupListFieldNames;
    TLookupList List() const { return {LookupDataSet, LookupKeyFields, LookupListFieldNames}; }

    /// With the values as the field holds them.
    TChoices Choices(const TField &field) const;
    bool operator==(const TFieldDefsEditorOptions &) const = default;
};

/// How older definitions say that a number is a duration; today its display format alone does.
class TTimeFieldController
{
    Q_GADGET
    Q_PROPERTY(bool Active MEMBER Active)
    Q_PROPERTY(QString TimeFormat MEMBER TimeFormat)
public:
    bool Active = false;
    QString TimeFormat;
};

/// One column.
class TFieldDefsItem
{
    Q_GADGET
    Q_PROPERTY(TFieldType DataType MEMBER DataType)
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(TAlignment Alignment MEMBER Alignment)
    Q_PROPERTY(QString DisplayLabel READ StoredLabel WRITE SetStoredLabel)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(int DisplayWidth MEMBER DisplayWidth)
    Q_PROPERTY(int Size MEMBER Size)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(QString Descr MEMBER Descr)
    Q_PROPERTY(QString EditMask MEMBER EditMask)
    Q_PROPERTY(TFieldDefsOptions ExtOptions MEMBER ExtOptions)
    Q_PROPERTY(TFieldDefsEditorOptions EditorOptions MEMBER EditorOptions)
    Q_PROPERTY(TFieldDefsSummaryOptions SummaryOptions MEMBER SummaryOptions)
    Q_PROPERTY(TTimeFieldController TimeOptions READ TimeOptions WRITE SetTimeOptions)
    Q_PROPERTY(TNumericEditCalculator NumericCalculator MEMBER NumericCalculator)
    Q_PROPERTY(QString Version MEMBER Version)
public:
    QString FieldName; // "*" stands for every column without a definition

    bool Optional = false; // the SELECT may lack it; any other name that it does not have raises

    // How it is shown. What is left open follows from the data.
    QString DisplayLabel;
    int DisplayWidth = 0; // in characters
    QString DisplayFormat;
    TAlignment Alignment = taByType;
    bool Visible = true;
    QString Descr; // for those who want to know more
    /// Only who has all of them is shown the column, wherever it stands, and its values in the log.
    QStringList Rights;

    // What may be written
    bool ReadOnly = false, Required = false;
    bool NotCopied = false;    // people type it, but a copy of the row gets its own
    QString DefaultExpression; // of new rows, as SQL writes a constant
    QString CustomConstraint;  // what every row must obey, written as a filter is
    QString ConstraintErrorMessage;
    QString EditMask; // of a text; see TEditMask
    int Size = 0;     // a text takes at least so many characters, whatever the SELECT makes of it

    // Fields that are no columns of the SELECT
    TFieldKind FieldKind = fkData;
    TFieldType DataType = ftUnknown;
    TField::TLookup Lookup;

    TFieldDefsOptions ExtOptions;
    TFieldDefsEditorOptions EditorOptions;
    TFieldDefsSummaryOptions SummaryOptions;
    TNumericEditCalculator NumericCalculator; // shows and reads measured quantities

    // Handed to a field that has none of its own.
    std::function<void(TField *field, QString &text, bool display)> OnGetText;
    std::function<void(TField *field, const QString &text)> OnSetText;
    std::function<void(TField *field)> OnValidate;
    std::function<void(TField *field)> OnChange;
    /// Gives its cells the button "…".
    std::function<void(TField *field)> OnEditButtonClick;

    /// Set to a later one whenever the program's look is to replace what users have kept. Versions are compared as
    /// texts: a day such as "2026-12-26" serves best.
    QString Version;

    /// Whether the column's values are not for this user.
    bool IsForbidden() const;
    /// Whether he may see it.
    bool CanBeSeen() const { return !IsForbidden() && !ExtOptions.IsSystemField; }

    // What is summed up below the list and in the headings and footers of groups, such as "Sum(`ilosc`)"; empty for
    // nothing.
    QString FooterSum() const;
    QString GroupSum() const;
    QString GroupFooterSum() const;

    /// Completes what a table or a form says of the field.
    void Describe(TElementProps &element, const TField &field) const;
    /// The look of a field as it is now.
    void AssignFromField(const TField &field);
    void ApplyToField(TField &field) const;

    // For stored texts
    const QString &StoredLabel() const { return DisplayLabel; }
    void SetStoredLabel(const QString &label);
    TTimeFieldController TimeOptions() const { return {}; }
    void SetTimeOptions(const TTimeFieldController &options);
};

/// What is taken over from other definitions; numbered as users are offered it.
enum TLayoutPart { lpAll, lpColumns, lpLook, lpVisibility, lpPosition, lpWidth };

/// The columns of a dataset, in the order in which they are shown.
class TFieldDefsCollection : public TCollectionOf<TFieldDefsItem>
{
public:
    TFieldDefsCollection() = default;
    TFieldDefsCollection(std::initializer_list<TFieldDefsItem> columns);
    /// A dataset's columns as they are shown now; before it has any fields, as its own definitions say.
    static TFieldDefsCollection Of(const TDataSet &dataSet);

    using TCollectionOf::operator[];
    TFieldDefsItem &operator[](int index) { return *FItems[index]; }
    /// The column of that name, added when there is none. Names are compared without regard to case.
    TFieldDefsItem &operator[](const QString &fieldName);
    /// Null when there is none.
    TFieldDefsItem *FindFieldDef(const QString &fieldName) const;
    int IndexOfFieldName(const QString &fieldName) const;
    /// Whether columns without a definition are not shown.
    bool HidesOthers() const;
    /// Only who has one of the rights sees these columns.
    void Protect(const QStringList &columns, const QStringList &rights);

    /// Shows the fields so, in this order and before all others.
    void ApplyToDataSet(TDataSet &dataSet) const;
    /// Describes fields just made from a SELECT: adds those that are no columns of it, and hides every column that has
    /// no definition here.
    void CompleteDataSet(TDataSet &dataSet) const;
    /// Has the dataset keep the sums below its list, each in an aggregate field: "SUM" and the column's name.
    void CreateAggregateFields(TDataSet &dataSet) const;
    /// The one below a column; null when there is none.
    static TField *FindAggregateField(const TDataSet &dataSet, const QString &fieldName);

    /// What a user has made of the columns. A column whose version is newer keeps the program's look.
    void CopyLayoutFrom(const TFieldDefsCollection &layout, TLayoutPart part = lpAll);
};
