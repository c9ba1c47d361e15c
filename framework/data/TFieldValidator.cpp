#include "TFieldValidator.h"

#include "SqlWork.h"
#include "TJClientDataSet.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> ValidatesFields("Verolan", "walidacja_pol_aktywna", false);

namespace {

/// In the order of their names below.
enum TRuleKind {
    rkNotNull,
    rkNotEmpty,
    rkEqual,
    rkNotEqual,
    rkLess,
    rkLessOrEqual,
    rkGreater,
    rkGreaterOrEqual,
    rkIn,
    rkLengthEqual,
    rkLengthMax,
    rkLengthMin
};

constexpr std::pair<const char *, const char *> RuleKinds[]{
    // As rules name them, and as a condition on the field
    {"NOT_NULL", "%1 IS NOT NULL"},
    {"NOT_EMPTY", "IfNull(%1, '') <> ''"},
    {"EQ", "%1 = %2"},
    {"NOT_EQ", "%1 <> %2"},
    {"LESS", "%1 < %2"},
    {"LESS_EQ", "%1 <= %2"},
    {"GREATER", "%1 > %2"},
    {"GREATER_EQ", "%1 >= %2"},
    {"IN", nullptr},
    {"LENGTH_EQ", nullptr},
    {"LENGTH_MAX", nullptr},
    {"LENGTH_MIN", nullptr},
};

/// When a rule is checked.
enum TRuleMode { rmField, rmBeforePost, rmBeforeApply };

enum TRuleLevel { rlError, rlWarning, rlQuestion };

bool IsWhole(const TField &field)
{
    return field.DataType() == ftSmallint || field.DataType() == ftInteger || field.DataType() == ftLargeint;
}

} // namespace

struct TFieldValidator::TRule
{
    QString FieldName;
    TRuleKind Kind;
    QString Value;
    QString Condition; // on the row, written as a filter is
    QString RuleSet;   // of other rules that must hold for this one to apply
    int Mode;
    int Level;
    bool OneIsEnough; // of the rules in its set
    QString Message;

    bool IsMetBy(const TField &field) const;
    bool IsComparisonMetBy(const TField &field) const;
    TCheckConstraint Constraint(const TField &field) const;
    int Length() const;
    QStringList Listed() const;
};

/// What rules have to say about rows; told once all have been looked at.
struct TFieldValidator::TFindings
{
    QStringList Texts[3]; // by level
    QString Field;        // to be mended first

    void Add(const TRule &rule);
    void Tell();
};

// ---- One rule

QStringList TFieldValidator::TRule::Listed() const
{
    static const QRegularExpression between(QStringLiteral("[|;]"));
    QStringList values = Value.split(between);
    for (QString &value : values)
        value = value.trimmed().remove(u'"');
    return values;
}

int TFieldValidator::TRule::Length() const
{
    bool isNumber = false;
    const int length = Value.trimmed().toInt(&isNumber);
    if (!isNumber)
        throw EDatabaseError(
            QStringLiteral("Reguła pola \"%1\" podaje długość \"%2\", a to nie liczba.").arg(FieldName, Value));
    return length;
}

bool TFieldValidator::TRule::IsMetBy(const TField &field) const
{
    const QString text = field.AsString();
    switch (Kind) {
    case rkNotNull:
        return !field.IsNull();
    case rkNotEmpty:
        return IsWhole(field) ? field.AsInt64() != 0 : !text.isEmpty();
    case rkIn:
        return Listed().contains(text);
    case rkLengthEqual:
        return Listed().contains(QString::number(text.size()));
    // Companies have written their rules so: the greatest number that still lets the text through, and the least one.
    case rkLengthMax:
        return Length() <= text.size();
    case rkLengthMin:
        return Length() >= text.size();
    default:
        return IsComparisonMetBy(field);
    }
}

bool TFieldValidator::TRule::IsComparisonMetBy(const TField &field) const
{
    if (Value.contains(u'|'))
        return Listed().contains(field.AsString()) == (Kind != rkNotEqual);
    QVariant value = Value;
    if (!ConvertValue(value, field.DataType()))
        throw EDatabaseError(QStringLiteral("Reguła pola \"%1\" podaje wartość \"%2\", której to pole nie przyjmuje.")
                                 .arg(field.DisplayLabel(), Value));
    const std::optional<int> order = CompareVariants(field.Value(), value, true);
    switch (Kind) {
    case rkEqual:
        return order == 0;
    case rkNotEqual:
        return order != 0;
    case rkLess:
        return order && *order < 0;
    case rkLessOrEqual:
        return order && *order <= 0;
    case rkGreater:
        return order > 0;
    default:
        return order >= 0;
    }
}

/// The rule's own field comes first: that one is to be mended.
TCheckConstraint TFieldValidator::TRule::Constraint(const TField &field) const
{
    const char *const form = Kind == rkNotEmpty && IsWhole(field)         ? "IfNull(%1, 0) <> 0"
                             : Kind == rkNotEmpty && field.IsDateOrTime() ? "%1 IS NOT NULL"
                                                                          : RuleKinds[Kind].second;
    const QString rule = QString(form).arg(u'`' + FieldName + u'`', Value);
    const bool isConditional = !Condition.isEmpty() && Condition.compare(u"FALSE", Qt::CaseInsensitive) != 0;
    return {isConditional ? QStringLiteral("(%2) OR NOT (%1)").arg(Condition, rule) : rule, Message};
}

// ---- What is said of them

void TFieldValidator::TFindings::Add(const TRule &rule)
{
    QStringList &texts = Texts[rule.Level == rlWarning || rule.Level == rlQuestion ? rule.Level : rlError];
    if (texts.isEmpty() && &texts == &Texts[rlError])
        Field = rule.FieldName;
    if (!texts.contains(rule.Message))
        texts += rule.Message;
}

void TFieldValidator::TFindings::Tell()
{
    if (!Texts[rlError].isEmpty())
        throw EDatabaseError((Texts[rlError] + Texts[rlWarning]).join(u'\n'), Field);
    if (!DBScreenApp)
        return;
    if (!Texts[rlWarning].isEmpty())
        DBScreenApp->ShowWarning(Texts[rlWarning].join(u'\n'));
    for (const QString &question : std::as_const(Texts[rlQuestion]))
        if (!DBScreenApp->AskYesNo(question + QStringLiteral("\nCzy mimo to kontynuować?")))
            throw EAbort();
}

// ---- All rules of a kind of record

void CheckByRules(TDataSet *rows, const char *coreId, const TDataSet *header)
{
    const auto *const master = qobject_cast<const TJClientDataSet *>(header);
    qobject_cast<TJClientDataSet *>(rows)->SetValidator(coreId, master ? master->FieldValidator() : nullptr);
}

TFieldValidator::TFieldValidator(const QString &coreId, const TFieldValidator *header)
    : FCoreId(coreId), FHeader(header)
{
}

TFieldValidator::~TFieldValidator() = default;

bool TFieldValidator::IsActive() const
{
    return FValidationOn && ValidatesFields();
}

TFieldValidator::TRules TFieldValidator::ReadRules(const TSqlText &condition)
{
    const auto rows = SqlWork->OpenQuery(
        "SELECT p.fieldname, p.validation_rule_type, p.validation_rule, p.condition_expr, p.condition_ruleset_guid, "
        "p.level, n.rule_mode, n.rule_operator, "
        "IF(p.message_if_not_valid = '', n.message_if_not_valid, p.message_if_not_valid) AS err_message "
        "FROM sys_fld_validator_po p INNER JOIN sys_fld_validator_ng n ON n.GUID = p.GUID_NG WHERE " +
        condition + " ORDER BY p.rule_order, p.fieldname");
    TRules rules;
    for (; !rows->Eof(); rows->Next()) {
        const TSQLDataSet &row = *rows;
        const QString name = row["validation_rule_type"]->AsString();
        const auto kind = std::find_if(std::begin(RuleKinds), std::end(RuleKinds),
                                       [&](const auto &known) { return name == QLatin1StringView(known.first); });
        if (kind == std::end(RuleKinds))
            continue;
        rules.push_back({row["fieldname"]->AsString(), TRuleKind(kind - RuleKinds), row["validation_rule"]->AsString(),
                         row["condition_expr"]->AsString(), row["condition_ruleset_guid"]->AsString(),
                         row["rule_mode"]->AsInteger(), row["level"]->AsInteger(), row["rule_operator"]->AsBoolean(),
                         row["err_message"]->AsString()});
    }
    return rules;
}

void TFieldValidator::ReloadRules()
{
    FRules.reset();
    FRuleSets.clear();
}

const TFieldValidator::TRules &TFieldValidator::Rules()
{
    if (!FRules)
        FRules = std::make_unique<TRules>(ReadRules({"n.coreid = ?", FCoreId}));
    return *FRules;
}

/// Whether the row obeys another rule set. One without rules holds for no row.
bool TFieldValidator::IsMetBy(const QString &ruleSet, const TDataSet &dataSet)
{
    if (!FRuleSets.contains(ruleSet))
        FRuleSets[ruleSet] = std::make_shared<TRules>(ReadRules({"n.GUID = ?", ruleSet}));
    const TRules &rules = *FRuleSets[ruleSet];
    bool holds = !rules.empty(), isFirst = true;
    for (const TRule &rule : rules) {
        const TField *const field = dataSet.FindField(rule.FieldName);
        if (!field)
            continue;
        const bool isMet = rule.IsMetBy(*field);
        holds = std::exchange(isFirst, false) ? isMet : rule.OneIsEnough ? holds || isMet : holds && isMet;
    }
    return holds;
}

void TFieldValidator::ValidateField(const TField &field)
{
    if (!IsActive())
        return;
    for (const TRule &rule : Rules())
        if (rule.Mode == rmField && rule.Kind >= rkLengthEqual &&
            rule.FieldName.compare(field.FieldName(), Qt::CaseInsensitive) == 0 && !rule.IsMetBy(field))
            throw EDatabaseError(rule.Message);
}

void TFieldValidator::CheckConstraints(const TDataSet &dataSet)
{
    if (!IsActive())
        return;
    for (const TRule &rule : Rules()) {
        const TField *const field = rule.Mode == rmField ? dataSet.FindField(rule.FieldName) : nullptr;
        if (field && rule.Kind < rkIn)
            rule.Constraint(*field).Check(dataSet);
    }
}

void TFieldValidator::Check(const TDataSet &dataSet, int mode, TFindings &findings)
{
    for (const TRule &rule : Rules()) {
        const TField *const field = rule.Mode == mode ? dataSet.FindField(rule.FieldName) : nullptr;
        if (field && (rule.RuleSet.isEmpty() || IsMetBy(rule.RuleSet, dataSet)) && !rule.IsMetBy(*field))
            findings.Add(rule);
    }
}

void TFieldValidator::ValidateRecord(const TDataSet &dataSet)
{
    if (!IsActive())
        return;
    TFindings findings;
    Check(dataSet, rmBeforePost, findings);
    findings.Tell();
}

void TFieldValidator::ValidateBeforeApply(TClientDataSet &dataSet, bool allRows)
{
    if (!IsActive() && !(FHeader && FHeader->IsActive()))
        return;
    TFindings findings;
    if (allRows) {
        TClientDataSet rows;
        for (rows.CloneCursor(&dataSet, true); !rows.Eof(); rows.Next())
            Check(rows, rmBeforeApply, findings);
    } else {
        dataSet.ForEachChange([&](TUpdateStatus status) {
            if (status != usDeleted)
                Check(dataSet, rmBeforeApply, findings);
        });
    }
    findings.Tell();
}
