#pragma once

#include <QHash>

#include <memory>
#include <vector>

class TClientDataSet;
class TDataSet;
class TField;
class TSqlText;

/// Rows of a shell obey the company's rules of that kind, while somebody edits them. Positions are saved with their
/// header, when their own window is closed: rules for a save hold for them as long as the header's do.
void CheckByRules(TDataSet *rows, const char *coreId, const TDataSet *header = nullptr);

/// The rules that a company has set up for its records of one kind: which fields must be filled in, how long a text is,
/// which values go together. They are kept in the database and read when first needed.
class TFieldValidator
{
public:
    /// The kind: "K_" contractors, "O_n_" headers of sales documents.
    explicit TFieldValidator(const QString &coreId, const TFieldValidator *header = nullptr);
    ~TFieldValidator();

    /// Switched on for this kind, and the company wants its rules checked at all.
    bool IsActive() const;
    void SetValidationOn(bool on) { FValidationOn = on; }
    /// Somebody has changed the rules.
    void ReloadRules();

    // Each raises an error when a rule is broken. Where a rule says no more than that, the user is warned or asked.
    /// A value has been typed.
    void ValidateField(const TField &field);
    /// The current row is about to be posted, and once all its values are there.
    void ValidateRecord(const TDataSet &dataSet);
    void CheckConstraints(const TDataSet &dataSet);
    /// The changes are about to be saved; or all rows, when the changes lie in the server's buffer already.
    void ValidateBeforeApply(TClientDataSet &dataSet, bool allRows = false);

private:
    struct TRule;
    struct TFindings;
    using TRules = std::vector<TRule>;

    static TRules ReadRules(const TSqlText &condition);
    const TRules &Rules();
    bool IsMetBy(const QString &ruleSet, const TDataSet &dataSet);
    void Check(const TDataSet &dataSet, int mode, TFindings &findings);

    const QString FCoreId;
    const TFieldValidator *const FHeader;
    bool FValidationOn = false;
    std::unique_ptr<TRules> FRules;
    QHash<QString, std::shared_ptr<TRules>> FRuleSets; // that rules depend on
};
