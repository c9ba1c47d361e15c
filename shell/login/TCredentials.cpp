#include "TCredentials.h"

#include <QCryptographicHash>

#include "platform/data/EError.h"

#include <openssl/evp.h>

QString DigestStrHex(const QString &text)
{
    QByteArray bytes = text.toUtf8();
    const QByteArray digest = QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex();
    bytes.fill('\0');
    return QString::fromLatin1(digest);
}

/// By AES as the server's AES_ENCRYPT and AES_DECRYPT do it; empty when the text doesn't fit the salt.
static QByteArray Translated(const QByteArray &text, const QString &salt, bool encipher)
{
    const QByteArray key = QCryptographicHash::hash(salt.toUtf8(), QCryptographicHash::Md5);
    QByteArray result(text.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    const auto bytes = [](const QByteArray &from) { return reinterpret_cast<const uchar *>(from.constData()); };
    auto *const out = reinterpret_cast<uchar *>(result.data());
    int length = 0, rest = 0;
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    const bool done = EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr, bytes(key), nullptr, encipher) &&
                      EVP_CipherUpdate(cipher.get(), out, &length, bytes(text), int(text.size())) &&
                      EVP_CipherFinal_ex(cipher.get(), out + length, &rest);
    return done ? result.left(length + rest) : QByteArray();
}

QString Enciphered(const QString &text, const QString &salt)
{
    const QByteArray result = Translated(text.toUtf8(), salt, true);
    if (result.isEmpty())
        throw EError(QStringLiteral("Nie można zaszyfrować hasła."));
    return QString::fromLatin1(result.toHex());
}

QString Revealed(const QString &text, const QString &salt)
{
    return QString::fromUtf8(Translated(QByteArray::fromHex(text.toLatin1()), salt, false));
}

TPasswordEdit::TPasswordEdit(QWidget *owner) : QLineEdit(owner)
{
    setEchoMode(Password);
    setInputMethodHints(Qt::ImhHiddenText | Qt::ImhSensitiveData | Qt::ImhNoPredictiveText | Qt::ImhNoAutoUppercase);
}

bool TPasswordEdit::IsGiven()
{
    if (text().isEmpty())
        setFocus();
    return !text().isEmpty();
}

void TPasswordEdit::Forget()
{
    // The edit line shares its text with the copy it gives: writing into that one without a copy of its own reaches
    // both.
    const QString shared = text();
    std::fill_n(const_cast<QChar *>(shared.constData()), shared.size(), QChar(u' '));
    clear();
}
