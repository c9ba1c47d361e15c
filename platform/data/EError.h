#pragma once

#include <QString>

#include <exception>

/// Base of all errors the program raises: its message is a text that a clerk understands.
/// Errors are caught in one place and shown there; code in between lets them pass.
class EError : public std::exception
{
public:
    /// With the name of the field that it refuses: a card leads back to it.
    explicit EError(QString message, QString field = {})
        : Field(std::move(field)), FMessage(std::move(message)), FUtf8(FMessage.toUtf8())
    {
    }

    const QString &Message() const { return FMessage; }
    const char *what() const noexcept override { return FUtf8.constData(); }

    QString Field;

private:
    QString FMessage;
    QByteArray FUtf8;
};

/// Ends what is going on without a message: the user was told already, or asked for it.
class EAbort : public EError
{
public:
    EAbort() : EError(QString()) {}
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
