#include "PhoneCall.h"

#include "framework/props/JClasses.h"

#include <QDesktopServices>

constexpr int Local = 7, National = 9;

QString NumberToDial(const QString &number, bool mobile)
{
    static const QRegularExpression noDigits(QStringLiteral("\\D"));
    // An extension is asked for once somebody has answered.
    static const QRegularExpression extension(QStringLiteral("(#|w|wew|wewn)[\\s.]*\\d+\\s*$"),
                                              QRegularExpression::CaseInsensitiveOption);
    QString digits = QString(number).remove(extension).remove(noDigits);
    if (digits.size() < (mobile ? National : Local))
        return {};
    // A country's number comes first, an area's in brackets.
    const qsizetype bracket = mobile ? -1 : number.indexOf(u')');
    if (number.startsWith(u'+') && !digits.startsWith(u"48"))
        digits.prepend(QStringLiteral("00"));
    else if (bracket >= 0)
        digits = number.left(bracket).remove(noDigits) + digits.right(Local);
    else
        digits = digits.right(National);
    const QString access =
        QSettings()
            .value(mobile ? QStringLiteral("Telephony/LongDistanceAccess") : QStringLiteral("Telephony/OutsideAccess"))
            .toString();
    return access + digits;
}

bool DialContact(const QString &phone, const QString &mobile)
{
    if (phone.isEmpty() && mobile.isEmpty()) {
        DBScreenApp->ShowMessage(QStringLiteral("Brak numeru telefonu"));
        return false;
    }
    int choice = phone.isEmpty() ? 1 : 0;
    if (!phone.isEmpty() && !mobile.isEmpty())
        choice = DBScreenApp->ChooseRadio(QStringLiteral("Wybierz numer telefonu"),
                                          {QStringLiteral("Telefon: ") + phone, QStringLiteral("GSM: ") + mobile});
    if (choice < 0)
        return false;
    const QString number = NumberToDial(choice == 0 ? phone : mobile, choice == 1);
    if (number.isEmpty()) {
        DBScreenApp->ShowMessage(QStringLiteral("Błędnie wprowadzony numer telefonu."));
        return false;
    }
    if (QDesktopServices::openUrl(QUrl(QStringLiteral("tel:") + number)))
        return true;
    DBScreenApp->ShowMessage(QStringLiteral("Na tym komputerze nie ma programu do telefonowania."));
    return false;
}
