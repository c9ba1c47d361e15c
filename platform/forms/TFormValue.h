#pragma once

#include <QVariant>
#include <QVariantMap>

#include <functional>
#include <memory>

#include "Form.h"

class TDataSource;
class TField;

/// The value behind one field of a form. Controls know nothing else: a variable, an entry of a map and a dataset's
/// field are edited by the same ones.
class TFormValue
{
public:
    virtual ~TFormValue() = default;

    virtual QVariant Value() const = 0;
    /// Raises an error to refuse the value.
    virtual void SetValue(const QVariant &value) = 0;
    /// As people read it; and as they type it, which is the same as long as that can be read back.
    virtual QString Text(bool display) const = 0;
    virtual void SetText(const QString &text) = 0;
    /// Whether the value makes its own of a text: an hour may mean the next day.
    virtual bool ReadsTexts() const { return false; }
    /// An optional field that the data do not have.
    virtual bool IsAbsent() const { return false; }
    /// There is no row yet, or none any more: nothing can be missing in it.
    virtual bool IsWithoutRow() const { return false; }
    virtual bool CanModify() const { return true; }
    /// The dataset whose current row has it; null for a variable.
    virtual const void *Rows() const { return nullptr; }
    /// False while its record is being read.
    virtual bool IsOpen() const { return true; }
    /// The user begins to change it.
    virtual void BeginEdit() {}
    /// False once what he typed has become void, as by a cancelled row.
    virtual bool IsEditing() const { return true; }

    // What the form wants to be told.
    /// The value changed by other hands: it is to be shown again.
    std::function<void()> Changed;
    /// The value belongs to another row now.
    std::function<void()> Moved;
    /// Somebody needs the value now: take over what is being typed, or raise.
    std::function<void()> Collect;
};

/// Where a form's named fields get their values; may complete the description by what it knows of them.
using TFormSource = std::function<std::unique_ptr<TFormValue>(TElementProps &field)>;

TFormSource ValuesOf(QVariantMap &map);
TFormSource ValuesOf(TDataSource *source);
/// A value of the field as an open form would show it: the name that a key stands for, "Tak" for a tick. Nothing when
/// no form knows more about it than the field itself.
std::optional<QString> NameInForms(const TField &field, const QVariant &value);

/// A value outside any dataset, read and written by the functions of its description.
std::unique_ptr<TFormValue> VariableOf(const TElementProps &field);

/// The value a typed text stands for; a text that is none raises an error that says what was expected. A number
/// may have the unit that another one has in the field.
QVariant ReadTyped(const QString &text, TEditKind kind, const QString &sample = {});
/// The typed text without that unit, or without the weekday before a day and with points between its figures. Raises
/// when two numbers can be meant.
QString BareText(const QString &text, const QString &sample, bool isNumber);
/// Whether people can type what is shown for the value: "1 250,00 zł", but not "marzec 2026 r."
bool CanBeTyped(const QString &shown, const QVariant &value);
/// Reads a duration; an empty text is none.
QVariant ReadDuration(const QString &text, const QString &format);
