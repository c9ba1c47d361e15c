#pragma once

#include <functional>
#include <memory>

#include "TDBTreeController.h"
#include "TFieldDefsCollection.h"
#include "platform/data/TClientDataSet.h"

class TFieldValidator;
class TShellHooks;

/// The dataset of a list or an editor: its shell takes part in every step, its columns are described in one place, its
/// records obey the rules that the company has set up, and it may hold a tree.
class TJClientDataSet : public TClientDataSet
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TJClientDataSet(QObject *owner = nullptr);
    ~TJClientDataSet() override;

    TShellHooks *Shell() const { return FShell; }
    void SetShell(TShellHooks *shell) { FShell = shell; }

    /// In force whenever fields are made from a SELECT. Without any, all columns are shown as they come.
    TFieldDefsCollection FieldDefs;
    TDBTreeController TreeController;
    /// Somebody wants to choose a record for the field.
    std::function<void(TField *field)> ChoiceForField;

    /// Checks records by the company's rules whose key begins so ("K_" contractors, "O_n_" headers of documents). They
    /// are switched on by whoever edits.
    void SetValidator(const QString &coreId, const TFieldValidator *header = nullptr);
    /// Null without rules.
    TFieldValidator *FieldValidator() const { return FValidator.get(); }

    /// A new row shows "Nowy" for its number until the server has given one.
    void SetTempKeys(bool on, const QString &keyFieldName = {}) override;
    /// As an open form shows it, else by the column's own choices.
    std::optional<QString> NameOf(const TField &field, const QVariant &value) const override;

protected:
    void CreateExtraFields() override;
    void ValidateField(TField *field) override;
    void CheckRecord() override;

    void DoBeforeOpen() override;
    void DoAfterOpen() override;
    void DoAfterClose() override;
    void DoAfterScroll() override;
    void DoOnCalcFields() override;
    void DoBeforeInsert() override;
    void DoOnNewRecord() override;
    void DoBeforePost() override;
    void DoAfterPost() override;
    void DoBeforeDelete() override;

private:
    void ShowTempKeys();

    TShellHooks *FShell = nullptr;
    std::unique_ptr<TFieldValidator> FValidator;
};

/// Rows with columns and hooks on the main connection.
class TBroxSQLClientDataSet : public TJClientDataSet
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TBroxSQLClientDataSet(QObject *owner = nullptr);

protected:
    void DoBeforeOpen() override;
};
