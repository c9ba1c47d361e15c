#include "platform/data/Durations.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TDataSource.h"

#include "TFormValue.h"

namespace {

TEditKind KindOf(const TField &field)
{
    switch (field.DataType()) {
    case ftSmallint:
    case ftInteger:
    case ftLargeint:
        return ekInteger;
    case ftBoolean:
        return ekCheck;
    case ftFloat:
    case ftCurrency:
    case ftFMTBcd:
        return ekNumber;
    case ftDate:
        return ekDate;
    case ftTime:
        return ekTime;
    case ftDateTime:
    case ftTimeStamp:
        return ekDateTime;
    case ftMemo:
        return ekMemo;
    default:
        return ekText;
    }
}

/// A field in the dataset's current row. Typing puts the row into editing; what is typed reaches it when the control is
/// left, or when somebody posts the row before that.
class TFieldValue : public TFormValue, private TDataLink
{
public:
    TFieldValue(TDataSource *source, const TElementProps &field)
        : FName(field.Name), FCaption(field.Caption), FFormat(field.Format)
    {
        SetDataSource(source);
        GiveLabel();
    }

    QVariant Value() const override { return Row() ? Row()->Value() : QVariant(); }

    void SetValue(const QVariant &value) override
    {
        // Old columns keep yes and no as the texts "1" and "0".
        if (value.typeId() == QMetaType::Bool && Row()->DataType() != ftBoolean)
            Row()->SetValue(value.toInt());
        else if (value.typeId() == QMetaType::QTime && Row()->DataType() != ftTime)
            Row()->SetValue(QDateTime(QDate::currentDate(), value.toTime()));
        else
            Row()->SetValue(value);
    }

    QString Text(bool display) const override
    {
        if (!Row())
            return {};
        if (IsDurationFormat(FFormat))
            return Row()->IsNull() ? QString() : FormatDurationText(FFormat, Row()->AsDecimal(), display);
        if (display && !FFormat.isEmpty() && !Row()->OnGetText && !Row()->IsNull())
            return FormatVariant(FFormat, Row()->Value());
        return display ? Row()->DisplayText() : Row()->Text();
    }
    void SetText(const QString &text) override
    {
        if (IsDurationFormat(FFormat))
            Row()->SetValue(ReadDuration(text, FFormat));
        else
            Row()->SetText(text);
    }

    bool CanModify() const override { return Row() && Row()->CanModify(); }

    void BeginEdit() override
    {
        if (!DataSet()->IsEditing())
            DataSet()->Edit();
    }

    bool IsEditing() const override { return Active() && DataSet()->IsEditing(); }

private:
    /// The field, when there is a row to show.
    TField *Row() const { return Active() ? DataSet()->FindField(FName) : nullptr; }

    /// Messages call a field what the form calls it, if nobody has named it before.
    void GiveLabel()
    {
        static const QRegularExpression marks(QStringLiteral("&|[:.\\s]+$"));
        if (TField *const field = Row(); field && !field->HasDisplayLabel() && !FCaption.isEmpty())
            field->SetDisplayLabel(QString(FCaption).remove(marks));
    }

    void ActiveChanged() override
    {
        GiveLabel();
        RecordChanged(nullptr);
    }
    void EditingChanged() override { RecordChanged(nullptr); }
    void RecordChanged(TField *field) override
    {
        if (Changed && (!field || field == Row()))
            Changed();
    }
    void UpdateData() override
    {
        if (Collect)
            Collect();
    }

    QString FName, FCaption, FFormat;
};

} // namespace

TFormSource ValuesOf(TDataSource *source)
{
    return [source](TElementProps &field) {
        const TDataSet *const dataSet = source->DataSet();
        if (const TField *const known = dataSet ? dataSet->FindField(field.Name) : nullptr) {
            if (field.Edit == ekAuto)
                field.Edit = KindOf(*known);
            if (field.Width == 0 && field.Edit != ekMemo && field.Edit != ekLookup)
                field.Width = qBound(4, known->DisplayWidth(), 40);
            field.Required |= known->Required() && !known->AutoIncrement();
            if (field.MaxLength == 0 && known->DataType() == ftString)
                field.MaxLength = known->Size();
        }
        return std::make_unique<TFieldValue>(source, field);
    };
}
