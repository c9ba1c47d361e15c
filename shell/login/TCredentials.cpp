#include "TCredentials.h"

#include <QCryptographicHash>

QString DigestStrHex(const QString &text)
{
    QByteArray bytes = text.toUtf8();
    const QByteArray digest = QCryptographicHash::hash(bytes, QCryptographicHash::Md5).toHex();
    bytes.fill('\0');
    return QString::fromLatin1(digest);
}

TPasswordEdit::TPasswordEdit(QWidget *owner) : QLineEdit(owner)
{
    setEchoMode(Password);
    setInputMethodHints(Qt::ImhHiddenText | Qt::ImhSensitiveData | Qt::ImhNoPredictiveText | Qt::ImhNoAutoUppercase);
}

void TPasswordEdit::Forget()
{
    // The edit line shares its text with the copy it gives: writing into that one without a copy of its own reaches
    // both.
    const QString shared = text();
    std::fill_n(const_cast<QChar *>(shared.constData()), shared.size(), QChar(u' '));
    clear();
}
