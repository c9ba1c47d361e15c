#pragma once

#include <QLineEdit>
#include <QString>
#include <functional>

/// What somebody proves himself by: his login, and of his password only the digest that the server keeps.
struct TCredentials
{
    QString Login;
    QString Password;
};

/// MD5 of a text, as 32 lower-case digits.
QString DigestStrHex(const QString &text);
/// As the server's AES_DECRYPT takes it, with the MD5 of a salt as key; hexadecimal.
QString Enciphered(const QString &text, const QString &salt);
/// The other way round; empty when it was enciphered with another salt.
QString Revealed(const QString &text, const QString &salt);

class ILoginProvider
{
public:
    virtual ~ILoginProvider() = default;
    /// Asks the person at the keyboard, beginning with the login given; false when he gives up.
    virtual bool AskCredentials(const QString &database, TCredentials &credentials) = 0;
    /// From now on he may say that he has forgotten his password: remind takes his login and answers what was done.
    virtual void ShowRemindButton([[maybe_unused]] const std::function<QString(const QString &login)> &remind) {}
};

/// Where passwords are typed. Nobody else gets to see them.
class TPasswordEdit : public QLineEdit
{
public:
    explicit TPasswordEdit(QWidget *owner = nullptr);
    ~TPasswordEdit() override { Forget(); }

    QString Digest() const { return DigestStrHex(text()); }
    /// Else it takes the focus: nobody has an empty password, and an Enter too many is no wrong one.
    bool IsGiven();
    /// Wipes the text out of memory.
    void Forget();

    QSize sizeHint() const override { return {fontMetrics().averageCharWidth() * 30, QLineEdit::sizeHint().height()}; }
};
