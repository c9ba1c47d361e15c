#include "TFilterItem.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/props/Texts.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TLikePattern.h"
#include "platform/data/TSqlClauses.h"
#include "platform/data/TSqlScanner.h"

static constexpr int MostNames = 25;

namespace {

struct TFlagTexts : TFilterFlagTexts
{
    const char *Relation;      // in descriptions, between the field and the value
    const char *Says, *Denies; // the same in sentences
};

// People know these by heart: they stay as they always were.
const TFlagTexts FlagTexts[] = {
    {{"rowne jest ...", "Pole \"%1\" równe jest ustalonej wartości"}, "=", "=", "≠"},
    {{"jest mniejsze lub równe ...", "Pole \"%1\" jest mniejsze lub równe od ustalonej wartości"}, "<=", "≤", ">"},
    {{"jest większe lub równe ...", "Pole \"%1\" jest większe lub równe od ustalonej wartości"}, ">=", "≥", "<"},
    {{"przyjmuje wartości od ...", "Pole \"%1\" zawiera się między ustalonymi wartościami"},
     "od",
     "od",
     "poza zakresem od"},
    {{"jest jednym z wybranych elementów (wybór z listy)...",
      "Pole \"%1\" jest jednym z wybranych elementów (wybór z listy)"},
     "zawiera",
     "to",
     "to nie"},
    {{"jest częścią ...", "Pole \"%1\" jest częścią ustalonej wartości"}, "i", "zawiera", "nie zawiera"},
    {{"zawiera tekst...", "Pole \"%1\" ...zawiera tekst..."}, "zawiera się w", "zawiera", "nie zawiera"},
    {{"zaczyna się od...", "Pole \"%1\" zaczyna się od..."}, "zaczyna się na", "zaczyna się na", "nie zaczyna się na"},
    {{"spełania warunek", "Zachodzi \"%1\" - logiczne"}, "spełnia warunek", "– tak", "– nie"},
    {{"spełania warunek", "Zachodzi \"%1\" - logiczne"}, "spełnia warunek", "– tak", "– nie"},
};

bool IsEmpty(const QVariant &value)
{
    return value.isNull() || PlainText(value).isEmpty();
}

/// A condition on such a field may be a number of days from today.
bool IsMoment(TFieldType type)
{
    return type == ftDate || type == ftDateTime || type == ftTimeStamp;
}

QString FirstName(const QString &fields)
{
    return fields.section(u';', 0, 0).trimmed();
}

// ---- What is compared

enum TComparison { coEqual, coAtLeast, coAtMost, coBefore, coLike, coOneOf, coHolds };

/// Written for the server and tested here by the same terms; a condition is true when all of them are.
struct TTerm
{
    TComparison Comparison;
    QVariant Value;
};
using TTerms = QList<TTerm>;

/// A day lasts until the next one begins, a moment given to the minute until the next minute.
QVariant FirstAfter(const QVariant &moment)
{
    const QDateTime time = moment.toDateTime();
    if (moment.typeId() == QMetaType::QDate || time.time() == QTime(0, 0))
        return time.date().addDays(1);
    return time.addSecs(60);
}

TTerms DateTerms(TFilterFlag flag, const QVariant &low, const QVariant &high)
{
    switch (flag) {
    case ffLess:
        return {{coBefore, FirstAfter(low)}};
    case ffGreater:
        return {{coAtLeast, low}};
    default:
        return {{coAtLeast, low}, {coBefore, FirstAfter(flag == ffBetween ? high : low)}};
    }
}

TTerms ValueTerms(TFilterFlag flag, const QVariant &low, const QVariant &high)
{
    switch (flag) {
    case ffLess:
        return {{coAtMost, low}};
    case ffGreater:
        return {{coAtLeast, low}};
    case ffBetween:
        return {{coAtLeast, low}, {coAtMost, high}};
    default:
        return {{coEqual, low}};
    }
}

/// A "%" or "_" typed by somebody who looks for a part of a text makes it a pattern of his own.
QString PatternOf(TFilterFlag flag, const QString &text)
{
    if (flag == ffLikeBegin)
        return StartsWith(text);
    const bool isPattern = text.contains(u'%') || text.contains(u'_');
    return isPattern ? QString(text).replace(u'\\', QLatin1String("\\\\")) : ContainsText(text);
}

TTerms WordTerms(const QString &words)
{
    TTerms terms;
    for (const QString &word : words.split(u';')) {
        if (!word.trimmed().isEmpty())
            terms += TTerm{coHolds, QString(u';' + word.trimmed() + u';')};
    }
    return terms;
}

TSqlText ToSQL(const TTerm &term, const TSqlText &field)
{
    const TSqlText value = TSqlText::Value(term.Value);
    switch (term.Comparison) {
    case coAtLeast:
        return field + " >= " + value;
    case coAtMost:
        return field + " <= " + value;
    case coBefore:
        return field + " < " + value;
    case coLike:
        return field + " LIKE " + value;
    case coOneOf:
        return field + " in (" + value + ")";
    case coHolds:
        return "Locate(" + value + ", CONCAT(';', " + field + ", ';')) > 0";
    default:
        return field + " = " + value;
    }
}

bool IsTrue(const TTerm &term, const QVariant &value, bool caseSensitive)
{
    const Qt::CaseSensitivity sensitivity = caseSensitive ? Qt::CaseSensitive : Qt::CaseInsensitive;
    switch (term.Comparison) {
    case coAtLeast:
        return VarGreaterOrEqual(value, term.Value, caseSensitive);
    case coAtMost:
        return VarLessOrEqual(value, term.Value, caseSensitive);
    case coBefore:
        return CompareVariants(value, term.Value, caseSensitive).value_or(0) < 0;
    case coLike:
        return TLikePattern(term.Value.toString(), sensitivity).Matches(PlainText(value));
    case coOneOf: {
        const QVariantList values = term.Value.toList();
        return std::any_of(values.begin(), values.end(),
                           [&](const QVariant &one) { return VarEquals(value, one, caseSensitive); });
    }
    case coHolds:
        return QString(u';' + PlainText(value) + u';').contains(term.Value.toString(), sensitivity);
    default:
        return VarEquals(value, term.Value, caseSensitive);
    }
}

// ---- Statements with gaps

TSqlText Replaced(const TSqlText &sql, const QString &mark, const TSqlText &piece)
{
    TSqlText result;
    qsizetype start = 0;
    for (qsizetype at = sql.Text().indexOf(mark); at >= 0; at = sql.Text().indexOf(mark, start)) {
        result += sql.WithText(sql.Text().mid(start, at - start)) + piece;
        start = at + mark.size();
    }
    return result + sql.WithText(sql.Text().mid(start));
}

/// The condition goes into the SELECT, or into the first one in brackets: "(SELECT COUNT(*) FROM ...) = 2".
TSqlText WithCondition(const TSqlText &sql, const TSqlText &condition)
{
    const QString &text = sql.Text();
    TSqlScanner scanner(text);
    int depth = 0, selectDepth = 0;
    qsizetype start = 0;
    for (TSqlToken token = scanner.NextThatMatters(); token.Kind != TSqlToken::End; token = scanner.NextThatMatters()) {
        if (token.IsSymbol('(')) {
            ++depth;
            if (selectDepth == 0 && TSqlScanner(scanner).NextThatMatters().IsWord("SELECT")) {
                selectDepth = depth;
                start = token.Stop();
            }
        } else if (token.IsSymbol(')') && depth-- == selectDepth) {
            const TSqlText select = sql.WithText(text.mid(start, token.Start - start));
            return sql.WithText(text.left(start)) + AddSQLWhere(select, condition) +
                   sql.WithText(text.mid(token.Start));
        } else if (depth == 0 && token.IsWord("SELECT")) {
            break;
        }
    }
    return AddSQLWhere(sql, condition);
}

} // namespace

const TFilterFlagTexts &TextsOf(TFilterFlag flag)
{
    return FlagTexts[flag];
}

// ---- Definition

/// The table's alias is what stands before the last point, unless the field is an expression.
TFilterItem::TFilterItem(const QString &field, const QString &label) : DisplayLabel(label)
{
    const qsizetype point = field.contains(u'(') ? -1 : field.lastIndexOf(u'.');
    AliasName = field.left(qMax<qsizetype>(point, 0));
    FieldName = field.mid(point + 1);
    Name = FieldName;
}

TFilterItem &TFilterItem::Type(TFieldType type)
{
    FFieldType = type;
    for (QVariant *const value : {&ValueDown, &ValueUp})
        if (!(IsMoment(type) && value->typeId() == QMetaType::Int) && !ConvertValue(*value, type))
            value->clear();
    return *this;
}

TFilterItem &TFilterItem::Flags(const QList<TFilterFlag> &flags, std::optional<TFilterFlag> first)
{
    AvaibleFlags = flags;
    if (flags.contains(ffLike) && !flags.contains(ffLikeBegin))
        AvaibleFlags += ffLikeBegin;
    std::sort(AvaibleFlags.begin(), AvaibleFlags.end());
    Flag = first.value_or(AvaibleFlags.value(0));
    return *this;
}

TFilterItem &TFilterItem::LookUp(const QString &keyField, const QString &resultFields,
                                 std::function<TClientDataSet *()> dataSet)
{
    LookUpFieldName = keyField;
    LookUpResultFieldName = resultFields;
    OnGetLookUpDataSet = std::move(dataSet);
    return *this;
}

TFilterItem &TFilterItem::LookUp(const QString &keyField, const QString &resultFields, const TSqlText &sql)
{
    LookUpSQL = sql;
    return LookUp(keyField, resultFields, std::function<TClientDataSet *()>());
}

TFilterItem &TFilterItem::Nested(std::initializer_list<TFilterItem> items, TOrAnd connector, const TSqlText &sql)
{
    NestedFilters.Define(items);
    NestedOrAnd = connector;
    LookUpSQL = sql;
    return *this;
}

// ---- What it is now

bool TFilterItem::IsActive() const
{
    return HasNestedFilters() ? NestedFilters.HasActive() : Active;
}

bool TFilterItem::GetVisible() const
{
    return HasNestedFilters() ? NestedFilters.CountVisible() > 0 : Visible;
}

QString TFilterItem::GetQualifiedFieldName() const
{
    const bool hasPoint = AliasName.indexOf(u'.', 1) > 0;
    return AliasName.isEmpty() || hasPoint ? AliasName + FieldName : AliasName + u'.' + FieldName;
}

TFilterValueKind TFilterItem::GetEditorKind() const
{
    if (Flag == ffLogic || Flag == ffLogicSQL)
        return vkLogic;
    if (!LookUpFieldName.isEmpty() && !LookUpResultFieldName.isEmpty() && (OnGetLookUpDataSet || !LookUpSQL.IsEmpty()))
        return vkLookUp;
    switch (FFieldType) {
    case ftSmallint:
    case ftInteger:
    case ftLargeint:
    case ftBoolean:
    case ftFloat:
    case ftCurrency:
    case ftFMTBcd:
        return vkNumber;
    case ftDate:
    case ftTime:
    case ftDateTime:
    case ftTimeStamp:
        return vkDate;
    default:
        return vkText;
    }
}

QVariantList TFilterItem::Keys() const
{
    return Flag == ffIN ? ValueArrayIN.Values() : QVariantList{ValueDown, ValueUp};
}

QString TFilterItem::GetValueDownText() const
{
    return FNames.Down.isEmpty() || FNames.Values != Keys() ? TextOf(ValueDown) : FNames.Down;
}

QString TFilterItem::GetValueUpText() const
{
    return FNames.Up.isEmpty() || FNames.Values != Keys() ? TextOf(ValueUp) : FNames.Up;
}

QString TFilterItem::TextOf(const QVariant &value) const
{
    if (Flag != ffIN)
        return FormatVariant({}, DayOf(value));
    QStringList texts;
    for (const QVariant &one : ValueArrayIN.Values())
        texts += FormatVariant({}, one);
    return texts.isEmpty() ? QStringLiteral("-") : texts.join(u';');
}

static QString Worded(const TFilterItem &item, const char *relation)
{
    const auto quoted = [](const QString &text) { return QString(QStringLiteral(" \"") + text + u'"'); };
    QString text = item.GetDisplayLabel() + u' ' + QString::fromUtf8(relation);
    if (item.GetEditorKind() != vkLogic)
        text += quoted(item.GetValueDownText());
    return item.Flag == ffBetween ? text + QStringLiteral(" do") + quoted(item.GetValueUpText()) : text;
}

QString TFilterItem::GetDescription() const
{
    if (FieldName.isEmpty())
        return {};
    if (HasNestedFilters())
        return " • " + GetDisplayLabel() + u':' + NestedFilters.GetDescriptionText(QString());
    return (Neg ? " • neg. " : " • ") + Worded(*this, FlagTexts[Flag].Relation);
}

QString TFilterItem::GetSentence() const
{
    if (!HasNestedFilters())
        return Worded(*this, Neg ? FlagTexts[Flag].Denies : FlagTexts[Flag].Says);
    QStringList sentences;
    for (const auto &item : NestedFilters)
        if (item->Narrows())
            sentences += item->GetSentence();
    const bool counts = LookUpSQL.Text().contains("%d"); // as many rows as there are conditions
    return GetDisplayLabel() + ": " + sentences.join(NestedOrAnd == oaOR && !counts ? " lub " : " i ");
}

// ---- The condition

/// A day that nobody chose follows the calendar.
QVariant TFilterItem::DayOf(const QVariant &value) const
{
    return IsMoment(FFieldType) && (IsEmpty(value) || value.typeId() == QMetaType::Int)
               ? QVariant(QDate::currentDate().addDays(value.toInt()))
               : value;
}

QVariant TFilterItem::Typed(const QVariant &value) const
{
    QVariant typed = DayOf(value);
    if (!ConvertValue(typed, FFieldType))
        throw EError(QStringLiteral("Filtr \"%1\": nie można odczytać wartości \"%2\".")
                         .arg(GetDisplayLabel(), PlainText(value)));
    return typed;
}

/// What the values ask for; nothing when there are none.
static TTerms TermsOf(const TFilterItem &item)
{
    switch (item.Flag) {
    case ffIN: {
        QVariantList values;
        for (const QVariant &value : item.ValueArrayIN.Values())
            values += item.Typed(value);
        return values.isEmpty() ? TTerms() : TTerms{{coOneOf, values}};
    }
    case ffAND:
        return WordTerms(PlainText(item.ValueDown));
    case ffLike:
    case ffLikeBegin:
        return IsEmpty(item.ValueDown) ? TTerms() : TTerms{{coLike, PatternOf(item.Flag, PlainText(item.ValueDown))}};
    default:
        break;
    }
    const QVariant low = item.Typed(item.ValueDown);
    const QVariant high = item.Flag == ffBetween ? item.Typed(item.ValueUp) : QVariant();
    const bool isMoment = low.typeId() == QMetaType::QDate || low.typeId() == QMetaType::QDateTime;
    TTerms terms = isMoment ? DateTerms(item.Flag, low, high) : ValueTerms(item.Flag, low, high);
    terms.removeIf([](const TTerm &term) { return term.Value.isNull(); });
    return terms;
}

bool TFilterItem::Narrows() const
{
    if (HasNestedFilters())
        return std::any_of(NestedFilters.begin(), NestedFilters.end(),
                           [](const auto &item) { return item->Narrows(); });
    return Active && (GetEditorKind() == vkLogic || OnCustomSQLStatement || !TermsOf(*this).isEmpty());
}

TSqlText TFilterItem::Comparison(const QString &objectKey) const
{
    const TSqlText field(GetQualifiedFieldName());
    if (Flag == ffLogic)
        return "(" + field + ")";
    if (Flag == ffLogicSQL)
        return LookUpSQL;
    const TTerms terms = TermsOf(*this);
    if (terms.isEmpty())
        return {};
    // In the order of texts capital and small letters stand side by side, also for who tells them apart.
    const bool isOrder = Flag == ffLess || Flag == ffGreater || Flag == ffBetween;
    const bool tellsCase = CaseSensitive && !isOrder && (FFieldType == ftString || FFieldType == ftMemo);
    QList<TSqlText> pieces;
    for (const TTerm &term : terms)
        pieces += ToSQL(term, tellsCase ? "BINARY " + field : field);
    const TSqlText condition = "(" + TSqlText::Joined(pieces, " AND ") + ")";
    if (Flag != ffIN || SubSelectSQL.IsEmpty())
        return condition;
    return Replaced(Replaced(SubSelectSQL, QStringLiteral("#FilterItem#"), condition), QStringLiteral("#objGUID#"),
                    TSqlText(objectKey));
}

TSqlText TFilterItem::NestedCondition() const
{
    const TSqlText condition = NestedFilters.BuildWhere(NestedOrAnd, GetQualifiedFieldName());
    if (LookUpSQL.IsEmpty() || condition.IsEmpty())
        return condition;
    const auto count =
        std::count_if(NestedFilters.begin(), NestedFilters.end(), [](const auto &item) { return item->Narrows(); });
    return WithCondition(Replaced(LookUpSQL, QStringLiteral("%d"), TSqlText(QString::number(count))), condition);
}

TSqlText TFilterItem::GetSQLCondition(const QString &objectKey) const
{
    if (KindFilter == kfLocal || KindFilter == kfParam)
        return {};
    if (HasNestedFilters())
        return NestedCondition();
    TSqlText condition = Comparison(objectKey);
    if (Neg && !condition.IsEmpty())
        condition = "not " + condition;
    if (!ExtraAndStatement.IsEmpty() && !condition.IsEmpty())
        condition = "(" + ExtraAndStatement + " AND " + condition + ")";
    if (OnCustomSQLStatement)
        OnCustomSQLStatement(*this, condition);
    return condition;
}

bool TFilterItem::AcceptRecord(const TDataSet &dataSet) const
{
    if (KindFilter != kfLocal || HasNestedFilters() || Flag == ffLogic || Flag == ffLogicSQL)
        return true;
    const TTerms terms = TermsOf(*this);
    if (terms.isEmpty())
        return true;
    const QVariant value = dataSet.FieldByName(FieldName)->Value();
    const bool fits =
        std::all_of(terms.begin(), terms.end(), [&](const TTerm &term) { return IsTrue(term, value, CaseSensitive); });
    return !value.isNull() && fits != Neg;
}

// ---- Names of keys

std::shared_ptr<TClientDataSet> TFilterItem::GetLookUpDataSet() const
{
    if (TClientDataSet *const known = OnGetLookUpDataSet ? OnGetLookUpDataSet() : nullptr; known && known->Active())
        return std::shared_ptr<TClientDataSet>(known, [](TClientDataSet *) {});
    if (LookUpSQL.IsEmpty() || HasNestedFilters() || Flag == ffLogicSQL)
        return nullptr;
    auto rows = SqlWork->NewClientDataSet();
    rows->SetCommandText(LookUpSQL);
    // A long list opens with those that stand on top.
    TSqlClauses first(LookUpSQL);
    if (first.Body(scOrderBy).Text().trimmed() == FirstName(LookUpResultFieldName) && !first.Has(scLimit)) {
        first.SetBody(scLimit, "200");
        rows->SetFirstRows(first.Joined(), FirstName(LookUpFieldName));
    }
    rows->Open();
    // What has been chosen needn't wait for the others.
    const QString key = FirstName(LookUpFieldName);
    QVariantList chosen = Keys();
    chosen.removeIf([](const QVariant &value) { return IsEmpty(value); });
    if (!rows->IsComplete() && !chosen.isEmpty())
        rows->RefreshRows("SELECT * FROM (" + LookUpSQL + ") L WHERE " + TSqlText::Name("L." + key) +
                              TSqlText(" IN (?)", chosen),
                          key, {});
    return rows;
}

void TFilterItem::RefreshLookupTexts(const TDataSet *lookUp)
{
    for (const auto &item : NestedFilters)
        item->RefreshLookupTexts();
    if (GetEditorKind() != vkLookUp || FNames.Values == Keys())
        return;
    const auto own = lookUp ? nullptr : GetLookUpDataSet();
    const TDataSet *const rows = lookUp ? lookUp : own.get();
    if (!rows)
        return;
    const QString key = FirstName(LookUpFieldName), name = FirstName(LookUpResultFieldName);
    const auto nameOf = [&](const QVariant &value) {
        return IsEmpty(value) ? QString() : rows->Lookup(key, value, name).toString();
    };
    QStringList chosen;
    for (const QVariant &value : Flag == ffIN ? Keys().mid(0, MostNames) : QVariantList{ValueDown})
        chosen += nameOf(value);
    chosen.removeAll(QString());
    FNames = {Keys(), chosen.join(u','), nameOf(ValueUp)};
}

// ---- State

void TFilterItem::TakeState(const TFilterItem &source)
{
    // What the program has switched on out of the user's sight is not his.
    if (!Visible && Active)
        return;
    Active = source.Active && Visible;
    if (AvaibleFlags.contains(source.Flag))
        Flag = source.Flag;
    Neg = source.Neg;
    CaseSensitive = source.CaseSensitive;
    ValueDown = source.ValueDown;
    ValueUp = source.ValueUp;
    Type(FFieldType);
    ValueArrayIN = source.ValueArrayIN;
    FNames = source.FNames;
    FOrder = source.FOrder;
    NestedFilters.TakeState(source.NestedFilters);
}

void TFilterItem::MarkChanged()
{
    static int last = 0;
    FOrder = --last;
}
