#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

/// What the header of a document and its positions have in common: rows of a kind, whose fields depend on one another.
class TShlOperacje : public TDBAppShellModify
{
    Q_OBJECT
public:
    /// The kind of the current row.
    const TDocKindRec &Kind() const { return DocKinds(FieldByName("rodzaj")->AsInteger()); }

    /// Begins to edit the row if need be. A value that the field has already changes nothing.
    void Set(const QString &field, const QVariant &value);
    void Set(const QString &field, std::derived_from<TDecimal> auto const &value)
    {
        Set(field, QVariant::fromValue<TDecimal>(value));
    }
    /// For a column that only some tables have.
    void SetIfThere(const QString &field, const QVariant &value);

    /// Begins a row with the values of the current one, but for those fields and the keys. Nothing follows from them.
    void AppendCopy(const QString &leftOut);

    using TFieldHandler = std::function<void(TField *field)>;
    /// Runs whenever one of these fields is written, from the next opening on, after those given before it; but not
    /// while a new row gets its first values. An error takes the change back.
    void OnChange(const QString &fields, const TFieldHandler &handler);
    /// What is written meanwhile stays as it is given: no other field follows.
    void WriteUnheard(const std::function<void()> &write);

protected:
    /// The values of a new row.
    virtual void NewRecord() {}

    void NewRecordHook() final;
    void CreateExtraFields() override;

    /// For CreateExtraFields: the server keeps these up, so a save neither writes nor compares them.
    void LeaveToServer(const QString &fields);
    /// For CreateExtraFields.
    TField *AddCalcField(const QString &name, TFieldType type, const QString &label = {});

private:
    QList<std::pair<QString, TFieldHandler>> FHandlers;
    bool FUnheard = false;
};
