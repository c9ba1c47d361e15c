#include "ServerErrors.h"

#include <QRegularExpression>

#include <errmsg.h>
#include <mysqld_error.h>

namespace {

/// What a clerk reads when the server refuses something. "%1" is the server's own text.
struct TServerText
{
    int First, Last;
    const char *Text;
};
constexpr char AccountRefused[] =
    "Serwer bazy danych odrzucił konto programu. Administrator skopiuje pliki verolan.key i "
    "verolan.ekg z działającego stanowiska do katalogu, w którym leży dbxconnections.ini.";
const TServerText ServerTexts[] = {
    {CR_SOCKET_CREATE_ERROR, CR_UNKNOWN_HOST, "Serwer bazy danych nie odpowiada. Sprawdź sieć i adres serwera.\n%1"},
    {CR_SERVER_GONE_ERROR, CR_SERVER_GONE_ERROR, "Połączenie z serwerem bazy danych zostało przerwane."},
    {CR_SERVER_LOST, CR_SERVER_LOST, "Połączenie z serwerem bazy danych zostało przerwane."},
    {CR_SERVER_LOST_EXTENDED, CR_SERVER_LOST_EXTENDED, "Połączenie z serwerem bazy danych zostało przerwane."},
    {ER_CONNECTION_KILLED, ER_CONNECTION_KILLED, "Serwer bazy danych zakończył to połączenie."},
    {ER_SERVER_SHUTDOWN, ER_SERVER_SHUTDOWN, "Serwer bazy danych jest właśnie wyłączany."},
    {ER_CON_COUNT_ERROR, ER_CON_COUNT_ERROR, "Serwer bazy danych nie przyjmuje więcej połączeń. Spróbuj za chwilę."},
    {ER_TOO_MANY_USER_CONNECTIONS, ER_TOO_MANY_USER_CONNECTIONS,
     "Ten użytkownik ma już za dużo połączeń z serwerem bazy danych."},
    {ER_HOST_IS_BLOCKED, ER_HOST_NOT_PRIVILEGED, "Serwer bazy danych nie przyjmuje połączeń z tego komputera.\n%1"},
    {ER_ACCESS_DENIED_ERROR, ER_ACCESS_DENIED_ERROR, AccountRefused},
    {ER_ACCESS_DENIED_NO_PASSWORD_ERROR, ER_ACCESS_DENIED_NO_PASSWORD_ERROR, AccountRefused},
    {TlsRequired, TlsRequired,
     "Serwer bazy danych wymaga szyfrowanego połączenia (TLS). Administrator wskaże certyfikat jego urzędu "
     "certyfikacji "
     "w pliku dbxconnections.ini, w wierszu SSLCA."},
    {CR_SSL_CONNECTION_ERROR, CR_SSL_CONNECTION_ERROR,
     "Nie udało się nawiązać szyfrowanego połączenia: serwer go nie oferuje albo jego certyfikat nie pasuje do nazwy "
     "serwera lub do pliku z wiersza SSLCA w dbxconnections.ini.\n%1"},
    {ER_DBACCESS_DENIED_ERROR, ER_DBACCESS_DENIED_ERROR, "Ten użytkownik nie ma dostępu do bazy danych.\n%1"},
    {ER_BAD_DB_ERROR, ER_BAD_DB_ERROR, "Na serwerze nie ma takiej bazy danych.\n%1"},
    {ER_TABLEACCESS_DENIED_ERROR, ER_COLUMNACCESS_DENIED_ERROR, "Serwer bazy danych nie pozwala na to polecenie.\n%1"},
    {ER_PROCACCESS_DENIED_ERROR, ER_PROCACCESS_DENIED_ERROR, "Serwer bazy danych nie pozwala na to polecenie.\n%1"},
    {ER_QUERY_INTERRUPTED, ER_QUERY_INTERRUPTED, "Przerwano wykonywanie polecenia."},
    {ER_STATEMENT_TIMEOUT, ER_STATEMENT_TIMEOUT, "Serwer przerwał polecenie, bo trwało za długo."},
    {ER_LOCK_DEADLOCK, ER_LOCK_DEADLOCK,
     "Ktoś inny zapisuje w tej chwili te same dane. Niczego nie zmieniono, spróbuj ponownie."},
    {ER_LOCK_WAIT_TIMEOUT, ER_LOCK_WAIT_TIMEOUT,
     "Dane są zajęte: ktoś inny właśnie je zapisuje. Niczego nie zmieniono, spróbuj ponownie za chwilę."},
    {ER_TOO_BIG_ROWSIZE, ER_TOO_BIG_ROWSIZE, "Zapisywany wiersz jest za duży.\n%1"},
    {ER_NET_PACKET_TOO_LARGE, ER_NET_PACKET_TOO_LARGE, "Zapisywane dane są za duże dla serwera."},
    {CR_NET_PACKET_TOO_LARGE, CR_NET_PACKET_TOO_LARGE, "Zapisywane dane są za duże dla serwera."},
    {ER_DISK_FULL, ER_DISK_FULL, "Na serwerze bazy danych brakuje miejsca na dysku. Zawiadom administratora."},
    {ER_RECORD_FILE_FULL, ER_RECORD_FILE_FULL,
     "Na serwerze bazy danych brakuje miejsca na dysku. Zawiadom administratora."},
    {ER_DUP_ENTRY, ER_DUP_ENTRY, "Taki wpis już istnieje.\n%1"},
    {ER_DATA_OUT_OF_RANGE, ER_DATA_OUT_OF_RANGE, "Wynik obliczenia jest za duży. Sprawdź wpisane liczby."},
    {ER_DIVISION_BY_ZERO, ER_DIVISION_BY_ZERO, "Obliczenie wymaga dzielenia przez zero. Sprawdź wpisane liczby."},
};

/// What people read of a value that does not suit its column. "%1" is the column's caption.
const std::pair<int, const char *> ColumnTexts[] = {
    {ER_DATA_TOO_LONG, "Pole \"%1\": wpisany tekst jest za długi."},
    {ER_WARN_DATA_OUT_OF_RANGE, "Pole \"%1\": wpisana liczba jest za duża albo za mała."},
    {ER_BAD_NULL_ERROR, "Pole \"%1\" musi być wypełnione."},
    {ER_NO_DEFAULT_FOR_FIELD, "Pole \"%1\" musi być wypełnione."},
    {WARN_DATA_TRUNCATED, "Pole \"%1\" nie może mieć takiej wartości."},
    {ER_TRUNCATED_WRONG_VALUE, "Pole \"%1\" nie może mieć takiej wartości."},
    {ER_TRUNCATED_WRONG_VALUE_FOR_FIELD, "Pole \"%1\" nie może mieć takiej wartości."},
};

const char *ColumnText(int code)
{
    const auto found = std::ranges::find(ColumnTexts, code, &std::pair<int, const char *>::first);
    return found == std::end(ColumnTexts) ? nullptr : found->second;
}

/// The value and the key's name.
QRegularExpressionMatch Repeated(int code, const QString &server)
{
    static const QRegularExpression entry("^Duplicate entry '(.*)' for key '([^']*)'$",
                                          QRegularExpression::DotMatchesEverythingOption);
    return code == ER_DUP_ENTRY ? entry.match(server) : QRegularExpressionMatch();
}

} // namespace

QString RefusedColumn(int code, const QString &server)
{
    // The last name in the text: before it may stand what was typed.
    static const QRegularExpression column(
        R"(['`]([^'`]+)['`] (at row \d+|cannot be null|doesn't have a default value)$)");
    return ColumnText(code) ? column.match(server).captured(1) : QString();
}

QString RepeatedKey(int code, const QString &server)
{
    return Repeated(code, server).captured(2);
}

QString ServerErrorText(int code, const QString &state, const QString &server, const QStringList &captions)
{
    if (state == QLatin1String("45000")) // raised by our routines, in Polish
        return server;
    if (const QString column = RefusedColumn(code, server); !column.isEmpty())
        return QString(ColumnText(code)).arg(captions.value(0, column));
    if (const auto repeated = Repeated(code, server); repeated.hasMatch())
        return QString("Taki wpis już istnieje. %1: \"%2\".")
            .arg(captions.isEmpty() ? "Powtarza się wartość" : captions.join(", "), repeated.captured(1));
    // A full disk also comes as error 28 of the storage engine or of a file.
    if ((code == ER_GET_ERRNO || code == ER_ERROR_ON_WRITE) && server.contains(QLatin1String("28")))
        code = ER_DISK_FULL;
    for (const TServerText &text : ServerTexts)
        if (code >= text.First && code <= text.Last)
            return QString::fromUtf8(text.Text).replace(QLatin1String("%1"), server);
    return QStringLiteral("Serwer bazy danych odrzucił polecenie.\n%1").arg(server);
}

bool MeansConnectionLost(int code)
{
    return (code >= CR_SOCKET_CREATE_ERROR && code <= CR_SERVER_GONE_ERROR) || code == CR_SERVER_LOST ||
           code == CR_SERVER_LOST_EXTENDED || code == ER_CONNECTION_KILLED || code == ER_SERVER_SHUTDOWN ||
           code == ER_NORMAL_SHUTDOWN;
}
