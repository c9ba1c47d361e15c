#include "TFieldDefsCollection.h"

#include "JDB.h"
#include "Rights.h"
#include "SeenFields.h"
#include "TEditMask.h"
#include "TJClientDataSet.h"
#include "framework/props/PublishedProps.h"
#include "platform/data/EError.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/Formats.h"

// ---- Names in stored texts

static const QList<std::pair<const char *, int>> EditorKinds{
    {"epNone", ekAuto},
    {"epTextEdit", ekText},
    {"epCalcEdit", ekNumber},
    {"epDateEdit", ekDate},
    {"epTimeEdit", ekTime},
    {"epMemo", ekMemo},
    {"epSpinEdit", ekSpin},
    {"epCheckBox", ekCheck},
    {"epImageComboBox", ekChoice},
    {"epComboBox", ekCombo},
    {"epRadioGroup", ekList},
    {"epCheckComboBox", ekCheckList},
    {"epInteger", ekInteger},
    {"epDateTime", ekDateTime},
    {"epRadio", ekRadio},
    {"epLookup", ekLookup},
    {"epDuration", ekDuration},
    {"epImage", ekPicture},
    {"epShown", ekShown},
    // As older definitions have them.
    {"epCurrencyEdit", ekNumber},
    {"epLookUpComboBox", ekChoice},
    {"epExtLookUpComboBox", ekChoice},
    {"epMRUEdit", ekCombo},
    {"epBlob", ekMemo},
    {"epRichEdit", ekMemo},
    {"epMaskEdit", ekText},
    {"epButtonEdit", ekText},
    {"epPopupEdit", ekText},
    {"epHyperLink", ekText},
    {"epLabel", ekText},
    {"epColorComboBox", ekText},
    {"epFontNameComboBox", ekText},
    {"epShellComboBox", ekText},
    {"epProgressBar", ekNumber},
    {"epTrackBar", ekSpin},
};

[[maybe_unused]] static const bool Published = [] {
    PublishEnum(QMetaType::fromType<TEditKind>(), EditorKinds);
    PublishEnum(QMetaType::fromType<TAlignment>(),
                {{"taLeftJustify", taLeftJustify}, {"taRightJustify", taRightJustify}, {"taCenter", taCenter}});
    PublishEnum(QMetaType::fromType<TBxSummaryKind>(), {{"jskNone", jskNone},
                                                        {"jskSum", jskSum},
                                                        {"jskMin", jskMin},
                                                        {"jskMax", jskMax},
                                                        {"jskCount", jskCount},
                                                        {"jskAverage", jskAverage}});
    PublishEnum(QMetaType::fromType<TBxEditDropDownListStyle>(),
                {{"jlsEditFixedList", jlsEditFixedList}, {"jlsEditList", jlsEditList}, {"jlsFixedList", jlsFixedList}});
    return true;
}();

// ---- One column

TChoices TFieldDefsEditorOptions::Choices(const TField &field) const
{
    TChoices choices;
    for (qsizetype i = 0; i < ComboItems.size(); ++i) {
        QVariant value = ComboValues.isEmpty() ? ComboItems[i] : ComboValues.value(i);
        ConvertValue(value, field.DataType());
        choices += {value, ComboItems[i], Images.value(i).isEmpty() ? QIcon() : QIcon::fromTheme(Images[i])};
    }
    return choices;
}

/// Older texts have an apostrophe before each "ó".
void TFieldDefsItem::SetStoredLabel(const QString &label)
{
    DisplayLabel = QString(label).replace(QStringLiteral("'ó"), QStringLiteral("ó"));
}

/// Duration formats begin with what the value counts, which markers switched on later once pushed to the end.
void TFieldDefsItem::SetTimeOptions(const TTimeFieldController &options)
{
    if (!options.Active || options.TimeFormat.isEmpty())
        return;
    const QString unit = options.TimeFormat.contains(u"TM") ? "TM" : "TH";
    DisplayFormat = unit + QString(options.TimeFormat).remove(unit);
}

void TFieldDefsItem::Describe(TElementProps &element, const TField &field) const
{
    const bool saysEditor = element.Edit != ekAuto;
    if (!saysEditor)
        element.Edit = EditorOptions.LookupDataSet ? ekLookup : EditorOptions.EditorProps;
    if (EditorOptions.LookupDataSet && !element.List.DataSet) {
        element.List = EditorOptions.List();
        // What is no longer offered is called in its editor as in its cell.
        element.List.TextOf = [rows = field.DataSet(), name = FieldName](const QVariant &key) {
            const TField &held = *rows->FieldByName(name);
            return CompareValues(held.Value(), key) == 0 ? held.DisplayText() : LookupText({}, key);
        };
    }
    if (element.Choices.isEmpty())
        element.Choices = EditorOptions.Choices(field);
    if (!saysEditor && !element.Choices.isEmpty() && (element.Edit == ekAuto || element.Edit == ekCombo)) {
        const bool anyText = EditorOptions.ComboValues.isEmpty() && EditorOptions.DropDownListStyle == jlsEditList;
        element.Edit = anyText ? ekCombo : ekChoice;
    }
    if (OnEditButtonClick && element.SideButtons.empty()) {
        const auto press = [click = OnEditButtonClick, rows = field.DataSet(), name = FieldName] {
            click(rows->FieldByName(name));
        };
        element.SideButtons.push_back({"…", {}, press, true});
    }
    if (IsForbidden())
        element.Visible = [] { return false; };
    element.ReadOnly |= !ExtOptions.Editing;
    element.CanWait |= ExtOptions.CanWait;
    if (element.Hint.isEmpty())
        element.Hint = Descr;
    const TColumnProps own = element.InTable;
    element.InTable = {.Under = own.Under.isEmpty() ? ExtOptions.Under : own.Under,
                       .Frozen = own.Frozen || ExtOptions.Frozen,
                       .Focusing = ExtOptions.Focusing,
                       .Moving = ExtOptions.Moving,
                       .ImmediatePost = EditorOptions.ImmediatePost,
                       .AutoSelect = EditorOptions.AutoSelect,
                       .ShowEditButtons = ExtOptions.ShowEditButtons,
                       .DropDownRows = EditorOptions.DropDownRows,
                       .DropDownWidth = EditorOptions.DropDownWidth};
}

bool TFieldDefsItem::IsForbidden() const
{
    return ExtOptions.NeverVisible || !HasRights(Rights);
}

void TFieldDefsItem::AssignFromField(const TField &field)
{
    FieldName = field.FieldName();
    DisplayLabel = field.DisplayLabel();
    // What follows from the data goes on doing so.
    DisplayWidth = field.HasDisplayWidth() ? field.DisplayWidth() : 0;
    DisplayFormat = field.DisplayFormat();
    Alignment = !field.HasAlignment()                          ? taByType
                : field.Alignment().testFlag(Qt::AlignRight)   ? taRightJustify
                : field.Alignment().testFlag(Qt::AlignHCenter) ? taCenter
                                                               : taLeftJustify;
    Visible = IsWanted(field);
    ReadOnly = field.ReadOnly();
    Required = field.Required();
    DefaultExpression = field.DefaultExpression();
}

namespace {

/// People see and type the texts that stand for the values.
void ShowChoices(TField &field, const TChoices &choices)
{
    field.OnGetText = [choices](TField *field, QString &text, bool display) {
        for (const TChoice &choice : choices)
            if (display && CompareValues(choice.Value, field->Value()) == 0)
                text = choice.Text;
    };
    field.OnSetText = [choices](TField *field, const QString &text) {
        for (const TChoice &choice : choices)
            if (choice.Text.compare(text.trimmed(), Qt::CaseInsensitive) == 0)
                return field->SetValue(choice.Value);
        field->SetValue(text);
    };
}

void ShowLookedUp(TField &field, const TLookupList &list)
{
    field.OnGetText = [list](TField *field, QString &text, bool display) {
        if (display)
            text = LookupText(list, field->Value());
    };
}

void ShowQuantity(TField &field, const TNumericEditCalculator &calculator)
{
    field.OnGetText = [calculator](TField *field, QString &text, bool display) {
        if (!field->IsNull())
            text = calculator.ValueToText(field->AsDecimal(), display);
    };
    field.OnSetText = [calculator](TField *field, const QString &text) {
        const auto value = calculator.TextToValue(text);
        if (!value)
            throw EDatabaseError(
                QStringLiteral("Pole \"%1\": \"%2\" to nie ilość w jego jednostkach.").arg(LabelInText(*field), text));
        field->SetValue(text.trimmed().isEmpty() ? QVariant() : QVariant::fromValue(*value));
    };
}

void ShowMasked(TField &field, const TEditMask &mask)
{
    field.OnGetText = [mask](TField *field, QString &text, bool) { text = mask.Shown(field->AsString()); };
    if (field.OnSetText)
        return;
    field.OnSetText = [mask](TField *field, const QString &text) {
        const auto stored = mask.Stored(text);
        if (!stored)
            throw EDatabaseError(
                QString("Pole \"%1\": \"%2\" nie pasuje do wzoru %3.").arg(LabelInText(*field), text, mask.Pattern()));
        field->SetValue(*stored);
    };
}

/// Numbers that a definition calls amounts are shown as such, and nothing for zero.
QString FormatOf(const TFieldDefsItem &column)
{
    const bool isAmount = column.DataType == ftFloat || column.DataType == ftCurrency || column.DataType == ftFMTBcd;
    return column.DisplayFormat.isEmpty() && isAmount ? QStringLiteral("###,##0.00;-###,##0.00;\"\"")
                                                      : column.DisplayFormat;
}

template <class T>
void HandOver(const T &own, T &ofField)
{
    if (own && !ofField)
        ofField = own;
}

} // namespace

void TFieldDefsItem::ApplyToField(TField &field) const
{
    static constexpr Qt::Alignment alignments[] = {{}, Qt::AlignLeft, Qt::AlignRight, Qt::AlignHCenter};
    field.SetDisplayLabel(DisplayLabel);
    field.SetDisplayWidth(DisplayWidth);
    field.SetDisplayFormat(FormatOf(*this));
    field.SetAlignment(alignments[Alignment - taByType]);
    SetWanted(field, Visible);
    if (!CanBeSeen())
        ShowWhileNeeded(field, false);
    field.SetReadOnly(ReadOnly);
    field.SetRequired(Required);
    field.SetDefaultExpression(DefaultExpression);
    if (field.DataType() == ftString && field.Size() > 0)
        field.SetSize(std::max(field.Size(), Size));
    HandOver(OnGetText, field.OnGetText);
    HandOver(OnSetText, field.OnSetText);
    HandOver(OnValidate, field.OnValidate);
    HandOver(OnChange, field.OnChange);
    if (field.OnGetText)
        return;
    if (!EditorOptions.ComboValues.isEmpty())
        ShowChoices(field, EditorOptions.Choices(field));
    else if (EditorOptions.LookupDataSet)
        ShowLookedUp(field, EditorOptions.List());
    else if (NumericCalculator.MultiplyFormat != TNumericEditCalculator::mfNone)
        ShowQuantity(field, NumericCalculator);
    else if (!EditMask.isEmpty() && field.DataType() == ftString)
        ShowMasked(field, TEditMask(EditMask));
}

// ---- All of them

TFieldDefsCollection::TFieldDefsCollection(std::initializer_list<TFieldDefsItem> columns)
{
    for (const TFieldDefsItem &column : columns)
        *Add() = column;
}

TFieldDefsCollection TFieldDefsCollection::Of(const TDataSet &dataSet)
{
    const auto *const client = qobject_cast<const TJClientDataSet *>(&dataSet);
    const TFieldDefsCollection own = client ? client->FieldDefs : TFieldDefsCollection();
    if (dataSet.Fields().isEmpty())
        return own;
    TFieldDefsCollection columns;
    for (const TField *field : dataSet.Fields()) {
        const TFieldDefsItem *const known = own.FindFieldDef(field->FieldName());
        if (!known && own.HidesOthers())
            continue;
        TFieldDefsItem &column = *columns.Add();
        if (known)
            column = *known;
        column.AssignFromField(*field);
        const auto *const sum = static_cast<TAggregateField *>(FindAggregateField(dataSet, field->FieldName()));
        if (!sum)
            continue;
        column.SummaryOptions.AggExpression = sum->Expression();
        if (sum->DisplayFormat() != field->DisplayFormat())
            column.SummaryOptions.FooterFormat = sum->DisplayFormat();
    }
    return columns;
}

int TFieldDefsCollection::IndexOfFieldName(const QString &fieldName) const
{
    const auto found = std::find_if(begin(), end(), [&](const auto &column) {
        return column->FieldName.compare(fieldName, Qt::CaseInsensitive) == 0;
    });
    return found == end() ? -1 : int(found - begin());
}

TFieldDefsItem *TFieldDefsCollection::FindFieldDef(const QString &fieldName) const
{
    const int index = IndexOfFieldName(fieldName);
    return index < 0 ? nullptr : &(*this)[index];
}

TFieldDefsItem &TFieldDefsCollection::operator[](const QString &fieldName)
{
    if (TFieldDefsItem *const known = FindFieldDef(fieldName))
        return *known;
    TFieldDefsItem *const added = Add();
    added->FieldName = fieldName;
    return *added;
}

bool TFieldDefsCollection::HidesOthers() const
{
    return Count() > 0 && !FindFieldDef(QStringLiteral("*"));
}

void TFieldDefsCollection::Protect(const QStringList &columns, const QStringList &rights)
{
    for (const QString &column : columns)
        (*this)[column].Rights = rights;
}

static void ShowSum(TField &sum, const TFieldDefsItem &column)
{
    const QString &own = column.SummaryOptions.FooterFormat;
    sum.SetDisplayFormat(own.isEmpty() ? FormatOf(column) : own);
}

void TFieldDefsCollection::ApplyToDataSet(TDataSet &dataSet) const
{
    const TDataSetPosition quietly(&dataSet);
    int place = 0;
    for (const auto &column : *this)
        if (TField *const field = dataSet.FindField(column->FieldName); field && field->FieldKind() != fkAggregate) {
            column->ApplyToField(*field);
            field->SetIndex(place++);
            if (TField *const sum = FindAggregateField(dataSet, column->FieldName))
                ShowSum(*sum, *column);
        }
}

void TFieldDefsCollection::CompleteDataSet(TDataSet &dataSet) const
{
    for (TField *const field : dataSet.Fields())
        field->SetVisible(!HidesOthers());
    for (const auto &column : *this) {
        if (column->FieldKind == fkData && !column->Optional && column->FieldName != "*")
            dataSet.FieldByName(column->FieldName);
        if (const QString &upper = column->ExtOptions.Under; !upper.isEmpty() && !FindFieldDef(upper))
            dataSet.FieldByName(upper);
        if (column->FieldKind == fkData || dataSet.FindField(column->FieldName))
            continue;
        const TDataSet *const lookedUp = column->Lookup.DataSet;
        const TField *const shown =
            lookedUp && !lookedUp->Fields().isEmpty() ? (*lookedUp)[column->Lookup.ResultField] : nullptr;
        auto *const field = new TField(shown ? shown->DataType() : column->DataType);
        field->SetLookup(column->Lookup);
        AddDataSetField(field, &dataSet, column->FieldName, column->FieldKind, {}, {});
    }
    ApplyToDataSet(dataSet);
}

static QString SumOf(TBxSummaryKind kind, const QString &fieldName)
{
    static const QHash<TBxSummaryKind, const char *> functions{
        {jskSum, "Sum(%1)"}, {jskMin, "Min(%1)"}, {jskMax, "Max(%1)"}, {jskCount, "Count(*)"}, {jskAverage, "Avg(%1)"}};
    return QString(functions.value(kind)).replace("%1", u'`' + fieldName + u'`');
}

QString TFieldDefsItem::FooterSum() const
{
    return SummaryOptions.AggExpression.isEmpty() ? SumOf(SummaryOptions.FooterKind, FieldName)
                                                  : SummaryOptions.AggExpression;
}

/// Unless it is said otherwise, groups sum up what the whole list does.
QString TFieldDefsItem::GroupSum() const
{
    return SummaryOptions.GroupKind == jskNone ? FooterSum() : SumOf(SummaryOptions.GroupKind, FieldName);
}

QString TFieldDefsItem::GroupFooterSum() const
{
    return SummaryOptions.GroupFooterKind == jskNone ? GroupSum() : SumOf(SummaryOptions.GroupFooterKind, FieldName);
}

/// A column may have the first name itself.
static const char *const AggregatePrefixes[] = {"SUM", "_"};

TField *TFieldDefsCollection::FindAggregateField(const TDataSet &dataSet, const QString &fieldName)
{
    for (const char *const prefix : AggregatePrefixes)
        if (TField *const sum = dataSet.FindField(prefix + fieldName); sum && sum->FieldKind() == fkAggregate)
            return sum;
    return nullptr;
}

void TFieldDefsCollection::CreateAggregateFields(TDataSet &dataSet) const
{
    for (const auto &column : *this) {
        const QString expression = column->FooterSum();
        if (expression.isEmpty())
            continue;
        TField *sum = FindAggregateField(dataSet, column->FieldName);
        for (const char *const prefix : AggregatePrefixes)
            if (const QString name = prefix + column->FieldName; !sum && !dataSet.FindField(name))
                sum = CreateAggregateField(&dataSet, name, column->DisplayLabel, expression);
        if (!sum)
            continue;
        static_cast<TAggregateField *>(sum)->SetExpression(expression);
        ShowSum(*sum, *column);
    }
}

void TFieldDefsCollection::CopyLayoutFrom(const TFieldDefsCollection &layout, TLayoutPart part)
{
    const auto takes = [part](TLayoutPart single) {
        return part == lpAll || part == single || (part == lpColumns && single != lpLook);
    };
    std::unordered_map<const TFieldDefsItem *, int> places;
    int place = -1;
    for (const auto &column : *this) {
        const int index = layout.IndexOfFieldName(column->FieldName);
        const bool isKept = index >= 0 && column->Version <= layout[index].Version;
        // One that the layout does not know stays behind its neighbour.
        places[column.get()] = isKept ? place = index : place;
        if (!isKept)
            continue;
        const TFieldDefsItem &kept = layout[index];
        if (takes(lpVisibility) && column->CanBeSeen()) // else it was no wish of his
            column->Visible = kept.Visible;
        if (takes(lpWidth))
            column->DisplayWidth = kept.DisplayWidth;
        if (takes(lpLook)) {
            if (!kept.DisplayLabel.isEmpty())
                column->DisplayLabel = kept.DisplayLabel;
            column->DisplayFormat = kept.DisplayFormat;
            column->Alignment = kept.Alignment;
            column->SummaryOptions.FooterFormat = kept.SummaryOptions.FooterFormat;
        }
    }
    if (takes(lpPosition))
        std::stable_sort(FItems.begin(), FItems.end(),
                         [&](const auto &a, const auto &b) { return places[a.get()] < places[b.get()]; });
}
