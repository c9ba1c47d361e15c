#pragma once

#include <QString>

#include <exception>

class TField;

/// Base of all errors the program raises: its message is a text that a clerk understands.
/// Errors are caught in one place and shown there; code in between lets them pass.
class EError : public std::exception
{
public:
    /// With the name of the record's field that is refused: the window leads back to it.
    explicit EError(QString message, QString field = {})
        : Field(std::move(field)), FMessage(std::move(message)), FUtf8(FMessage.toUtf8())
    {
    }
    /// The field of a detail's row, which is the current one now.
    EError(const QString &message, const TField &field);

    const QString &Message() const { return FMessage; }
    const char *what() const noexcept override { return FUtf8.constData(); }

    QString Field;
    const void *Rows = nullptr; // the dataset of the detail

private:
    QString FMessage;
    QByteArray FUtf8;
};

/// Ends what is going on without a message: the user was told already, or asked for it.
class EAbort : public EError
{
public:
    /// With the field that he is led back to.
    explicit EAbort(const QString &field = {}) : EError(QString(), field) {}
    explicit EAbort(const TField &field) : EError(QString(), field) {}
};

/// A dataset, field or connection refused what was asked of it.
class EDatabaseError : public EError
{
public:
    using EError::EError;
};

/// The program names a field that its dataset does not have: a mistake of the program, which nobody passes over.
class EUnknownField : public EDatabaseError
{
public:
    using EDatabaseError::EDatabaseError;
};
