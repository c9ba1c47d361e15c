#include "platform/data/Durations.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TDataSource.h"

#include "TFormValue.h"
#include "platform/data/FieldLabels.h"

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

class TFieldValue;
QList<const TFieldValue *> OpenValues;

/// A field in the dataset's current row. Typing puts the row into editing; what is typed reaches it when the control is
/// left, or when somebody posts the row before that.
class TFieldValue : public TFormValue, private TDataLink
{
public:
    TFieldValue(TDataSource *source, const TElementProps &field)
        : FName(field.Name), FCaption(field.Caption), FFormat(field.Format), FEdit(field.Edit), FChoices(field.Choices),
          FList(field.List), FChecked(field.Checked), FOptional(field.Optional)
    {
        SetDataSource(source);
        if (TField *const field = Row())
            SuggestLabel(*field, FCaption);
        OpenValues += this;
    }
    ~TFieldValue() override { OpenValues.removeOne(this); }

    std::optional<QString> NameOf(const TField &field, const QVariant &value) const
    {
        if (Row() != &field)
            return {};
        if (FEdit == ekCheck) {
            const bool ticked = FChecked.isEmpty()
                                    ? value.toBool()
                                    : FChecked.split(u';').contains(value.toString(), Qt::CaseInsensitive);
            return ticked ? "Tak" : "Nie";
        }
        for (const TChoice &choice : FChoices)
            if (PlainText(choice.Value) == PlainText(value))
                return choice.Text;
        if (FList.DataSet && FList.DataSet->Active())
            if (const QVariant name = FList.DataSet->Lookup(FList.Key, value, FList.Shown.section(u';', 0, 0));
                name.isValid())
                return name.toString();
        if (const QString name = FList.TextOf ? FList.TextOf(value) : QString(); !name.isEmpty())
            return name;
        if (FFormat.isEmpty())
            return {};
        return IsDurationFormat(FFormat) ? FormatDurationText(FFormat, value.value<TDecimal>(), true)
                                         : FormatVariant(FFormat, value);
    }

    const void *Rows() const override { return DataSet(); }
    QVariant Value() const override { return Row() ? Row()->Value() : QVariant(); }

    void SetValue(const QVariant &value) override
    {
        const QScopedValueRollback byHand(ByHand, HandOf(true));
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
        // A sentence around the value is the label's business.
        const bool isFormatted =
            !FFormat.isEmpty() && !FFormat.contains(u"%s") && !Row()->OnGetText && !Row()->IsNull();
        const QString shown = isFormatted ? FormatVariant(FFormat, Row()->Value()) : Row()->DisplayText();
        return display || (!IsOwn() && CanBeTyped(shown, Row()->Value())) ? shown : Row()->Text();
    }
    void SetText(const QString &text) override
    {
        const QScopedValueRollback byHand(ByHand, HandOf(Row()->OnSetText && !Row()->IsNumeric()));
        const bool isNumber = Row()->IsNumeric() && !IsDurationFormat(Format());
        if (IsDurationFormat(FFormat))
            Row()->SetValue(ReadDuration(text, FFormat));
        else if (!isNumber && !Row()->IsDateOrTime())
            Row()->SetText(text);
        else if (isNumber && !Row()->IsNull() && !ParseNumber(text) && text == Text(false))
            return; // the word that stands for zero
        else
            Row()->SetText(BareText(text, Sample(), isNumber));
    }

    bool ReadsTexts() const override { return Row() && Row()->OnSetText; }
    bool IsAbsent() const override { return Active() && !Row(); }
    bool IsWithoutRow() const override { return Active() && DataSet()->IsEmpty() && !DataSet()->IsEditing(); }
    bool CanModify() const override { return Row() && Row()->CanModify(); }
    bool IsOpen() const override { return Active(); }

    void BeginEdit() override
    {
        if (!DataSet()->IsEditing())
            DataSet()->Edit();
    }

    bool IsEditing() const override { return Active() && DataSet()->IsEditing(); }

private:
    /// The field, when there is a row to show.
    TField *Row() const { return Active() ? DataSet()->FindField(FName) : nullptr; }
    THand HandOf(bool isChoice) const { return isChoice && !Row()->IsDateOrTime() ? hdChosen : hdTyped; }
    /// Whoever writes the text knows what he reads.
    bool IsOwn() const { return Row()->OnGetText && Row()->OnSetText; }
    /// A number with its unit.
    QString Sample() const
    {
        if (IsOwn())
            return {};
        const QString shown = Text(true);
        return Row()->AsDecimal().IsZero() || !CanBeTyped(shown, Row()->Value()) ? FormatNumber(Format(), TDecimal(1))
                                                                                 : shown;
    }
    quint64 RowNow() const
    {
        const int place = Active() ? DataSet()->RecNo() - 1 : -1;
        return place < 0 ? 0 : DataSet()->RowIdAt(place);
    }
    QString Format() const { return FFormat.isEmpty() ? Row()->DisplayFormat() : FFormat; }

    void ActiveChanged() override
    {
        if (Active() && !FOptional)
            DataSet()->FieldByName(FName);
        if (TField *const field = Row())
            SuggestLabel(*field, FCaption);
        FRow = RowNow();
        RecordChanged(nullptr);
    }
    void EditingChanged() override { RecordChanged(nullptr); }
    void DataSetScrolled(int) override
    {
        const quint64 before = std::exchange(FRow, RowNow());
        if (FRow != before && Moved) // else it has only changed its place
            Moved();
        else
            RecordChanged(nullptr);
    }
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

    quint64 FRow = 0;
    QString FName, FCaption, FFormat;
    TEditKind FEdit;
    TChoices FChoices;
    TLookupList FList;
    QString FChecked;
    bool FOptional;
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

std::optional<QString> NameInForms(const TField &field, const QVariant &value)
{
    for (const TFieldValue *const shown : std::as_const(OpenValues))
        if (const auto name = shown->NameOf(field, value))
            return name;
    return {};
}
