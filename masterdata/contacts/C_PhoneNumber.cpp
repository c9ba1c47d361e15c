#include "C_PhoneNumber.h"

#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/data/EError.h"
#include "shell/start/TOwnerApp.h"

#include <QDesktopServices>

bool IsTelephone(int medium)
{
    return medium <= mdKomorka || medium == mdWewnetrzny;
}

/// Whoever leaves the area out means his own.
static QString AreaOfCompany()
{
    constexpr int national = 9;
    const QString own = DigitsOnly(OwnerApp.Phone).right(national);
    return own.size() == national ? own.left(2) : QStringLiteral("58");
}

TPimAddrFmt TPimAddrFmt::ParseFull(const QString &text)
{
    static const QString homeCountry = "48";
    static const QStringList mobilePrefixes{"50", "51", "60", "66", "69"};
    static const QRegularExpression written(R"(^[\s(]*(\+?)([\d\s().\-/]*)(?:(?:#|w|wew|wewn)[\s.]*(\d{1,6}))?\s*$)",
                                            QRegularExpression::CaseInsensitiveOption);
    constexpr int local = 7, national = 10, longest = 15; // digits

    const QRegularExpressionMatch parts = written.match(text);
    QString digits = DigitsOnly(parts.captured(2).remove("(0)"));
    const bool hasPlus = parts.hasMatch() && parts.capturedLength(1) > 0;
    const bool isInternational = hasPlus || digits.startsWith("00");
    if (!hasPlus && digits.startsWith('0'))
        digits.remove(0, isInternational ? 2 : 1);

    TPimAddrFmt number{.Country = homeCountry, .Extension = parts.captured(3)};
    if (isInternational || digits.size() > national) {
        number.Country = digits.left(2);
        digits.remove(0, 2);
    }
    if (digits.size() < local || number.Country.size() + digits.size() > longest)
        return {};
    const bool atHome = number.Country == homeCountry;
    if (atHome && digits.size() == local)
        digits.prepend(AreaOfCompany());
    number.LandlineStyle = atHome && digits.left(2) < "70" && !mobilePrefixes.contains(digits.left(2));
    number.Area = digits.left(number.LandlineStyle ? 2 : 3);
    number.Subscriber = digits.mid(number.Area.size());
    return number;
}

QString StoredAddress(const QString &typed, int medium)
{
    const TPimAddrFmt number = TPimAddrFmt::ParseFull(typed);
    if (!IsTelephone(medium) || !number.IsReadable())
        return typed.trimmed();
    return number.Number() + (number.Extension.isEmpty() ? QString() : 'w' + number.Extension);
}

QString ShownAddress(const QString &stored, int medium)
{
    static const QRegularExpression number(R"(^\+\d{10,}(w\d+)?$)"), mobile("^(...)(...)(...)"),
        landline("^(...)(..)(...)(..)");
    if (!IsTelephone(medium) || !stored.contains(number))
        return stored;
    QString shown = stored;
    medium == mdKomorka ? shown.replace(mobile, R"(\1 \2 \3 )") : shown.replace(landline, R"(\1 \2 \3 \4 )");
    return shown.replace('w', " wew.");
}

bool OpenLink(const QUrl &link)
{
    if (QDesktopServices::openUrl(link))
        return true;
    DBScreenApp->ShowWarning(
        QString("Na tym komputerze nie ma programu, który otwiera adresy \"%1:\".").arg(link.scheme()));
    return false;
}

bool DialNumber(const QString &number)
{
    const TPimAddrFmt parts = TPimAddrFmt::ParseFull(number);
    return OpenLink(QUrl("tel:" + (parts.IsReadable() ? parts.Number() : DigitsOnly(number))));
}

bool OpenWebAddress(const QString &address)
{
    static const QRegularExpression scheme(R"(^[a-zA-Z][a-zA-Z+\-]*:(?!\d))"); // not a port
    const QString bare = QString(address).remove(' ');
    const QUrl link(bare.contains(scheme) ? bare : "http://" + bare);
    if (!link.isValid() || link.host().isEmpty() || (link.scheme() != "http" && link.scheme() != "https"))
        throw EError(QString("To nie jest adres strony WWW: %1").arg(address));
    return OpenLink(link);
}

bool OpenMailTo(const QString &address)
{
    return OpenLink(QUrl::fromEncoded("mailto:" + QUrl::toPercentEncoding(QString(address).remove(' '), "@")));
}
