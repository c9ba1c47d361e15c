#pragma once

#include <vector>

#include "TPreparedPages.h"
#include "platform/data/TExpression.h"

/// Answers what the texts of a template ask for while it is printed.
class IReportValues
{
public:
    virtual ~IReportValues() = default;

    virtual QVariant FieldValue(const QString &dataSet, const QString &field) = 0;
    virtual QString FieldText(const QString &dataSet, const QString &field) = 0;
    /// Anything else that has a name; false when nobody knows it.
    virtual bool NamedValue(const QString &name, QVariant &value) = 0;
    virtual QVariant Total(int total) = 0;
    virtual bool FindFunction(const QString &name, TExpression::TFunction &function) = 0;

    /// A sum or count found while an expression is read; what it returns is asked for by Total. Returns -1 when the
    /// arguments are none of a total's.
    virtual int AddTotal(const QString &function, const QStringList &arguments) = 0;
};

/// An expression of a template. Beside everything that TExpression knows it reads <V_Name>, <set."field">,
/// set."field", Page# and totals such as SUM(<set."field">, MasterData1).
class TReportExpression
{
public:
    TReportExpression() = default;
    TReportExpression(const QString &text, IReportValues &values);

    bool IsEmpty() const { return FExpression.IsEmpty(); }
    QVariant Value(IReportValues &values) const;
    bool Test(IReportValues &values) const;

    /// Set when the expression is a single field, or a single value that only the finished page knows.
    bool IsField() const { return FSingle && FNames[0].Kind == TName::TKind::Field; }
    bool IsLate() const { return FSingle && FNames[0].Kind == TName::TKind::Late; }
    QString FieldText(IReportValues &values) const { return values.FieldText(FNames[0].DataSet, FNames[0].Text); }
    QChar Mark() const { return LateMark(FNames[0].Late); }
    /// A single name that nobody knew when it was asked for last.
    bool IsUnknown() const { return FSingle && FNames[0].Unknown; }

private:
    struct TName
    {
        enum class TKind { Named, Field, Total, Late };
        TKind Kind = TKind::Named;
        QString DataSet;
        QString Text;
        int Total = -1;
        TLateValue Late = {};
        mutable bool Unknown = false;
    };
    static TName NameOf(const QString &text);
    QVariant ValueOf(const TName &name, IReportValues &values) const;

    TExpression FExpression;
    std::vector<TName> FNames;
    bool FSingle = false; // nothing but one name
};

/// A text with expressions in brackets.
class TReportText
{
public:
    /// Makes the text of a value that is not a field's alone.
    using TFormat = std::function<QString(const QVariant &value)>;

    TReportText() = default;
    TReportText(const QString &text, IReportValues &values);

    /// With fieldsAsShown a field that stands alone in its brackets appears as it does elsewhere in the program.
    QString Text(IReportValues &values, const TFormat &format, bool fieldsAsShown) const;

private:
    struct TPiece
    {
        QString Literal; // also the source of an expression
        TReportExpression Expression;
    };
    std::vector<TPiece> FPieces;
};
