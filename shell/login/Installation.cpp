#include "Installation.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QStandardPaths>

#include "framework/props/JClasses.h"
#include "platform/data/TSqlResult.h"

#include <openssl/evp.h>

// The user's choice is kept under these names.
static const char *const LastDatabase = "DBCONNECT/BDEINI/DATABASE NAME";
static const char *const AllDatabases = "DBCONNECT/BDEINI/ALL DATABASE NAME";

QString InstallationFolder()
{
    const QString given = qEnvironmentVariable("VEROLAN_CONFIG");
    return given.isEmpty()
               ? QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + QStringLiteral("/VEROLAN")
               : given;
}

static QString FileOf(const char *name)
{
    return InstallationFolder() + u'/' + QString::fromLatin1(name);
}

// The choice

/// The one used last comes first.
static QList<TNamedConnection> InUsersOrder(QList<TNamedConnection> connections)
{
    const QStringList order = QSettings().value(AllDatabases).toStringList();
    const auto place = [&](const TNamedConnection &connection) {
        const qsizetype known = order.indexOf(connection.Name);
        return known < 0 ? order.size() : known;
    };
    std::stable_sort(connections.begin(), connections.end(),
                     [&](const auto &a, const auto &b) { return place(a) < place(b); });
    return connections;
}

static void Remember(const QList<TNamedConnection> &connections, int chosen)
{
    QStringList names;
    for (const TNamedConnection &connection : connections)
        names += connection.Name;
    names.move(chosen, 0);
    QSettings().setValue(LastDatabase, names.first());
    QSettings().setValue(AllDatabases, names);
}

static int Choose(const QString &caption, const QStringList &names)
{
    const int chosen = names.size() == 1 ? 0 : DBScreenApp->ChooseRadio(caption, names);
    if (chosen < 0)
        throw EAbort();
    return chosen;
}

/// A connection may leave it open which of the server's databases is meant. Copies that the server keeps of another
/// one's are no choice.
static QString ChooseServerDatabase(TConnectionParams params)
{
    params.Database = QStringLiteral("information_schema");
    ApplyCredentials(params);
    TSQLConnection server;
    server.SetParams(params);
    server.Open();
    const auto found = server.Select("SELECT TABLE_SCHEMA AS name FROM information_schema.TABLES "
                                     "WHERE TABLE_NAME = 'IReg' AND NOT FIND_IN_SET(TABLE_SCHEMA, @@replicate_do_db) "
                                     "ORDER BY TABLE_SCHEMA");
    QStringList names;
    for (int row = 0; row < found->RowCount(); ++row)
        names += found->Value(row, "name").toString();
    if (names.isEmpty())
        throw EError(QStringLiteral("Na serwerze %1 nie ma bazy tego programu.").arg(params.HostName));
    return names[Choose(QStringLiteral("Wybierz bazę (serwer) danych:  [%1] ").arg(params.HostName), names)];
}

TNamedConnection ChooseDatabase()
{
    const QList<TNamedConnection> connections = InUsersOrder(ReadConnectionFile(FileOf("dbxconnections.ini")));
    if (connections.isEmpty())
        throw EError(QStringLiteral("W pliku %1 nie ma żadnej bazy.").arg(FileOf("dbxconnections.ini")));
    QStringList names;
    for (const TNamedConnection &connection : connections)
        names += connection.Name;
    const int chosen = Choose(QStringLiteral("Wybierz bazę (serwer) danych: "), names);
    Remember(connections, chosen);
    TNamedConnection result = connections[chosen];
    if (result.Params.Database == u"*")
        result.Params.Database = ChooseServerDatabase(result.Params);
    return result;
}

// The account

static QByteArray ReadSecret(const char *name)
{
    QFile file(FileOf(name));
    if (!file.open(QFile::ReadOnly))
        throw EError(
            QStringLiteral("Nie można odczytać konta programu w bazie danych (%1): %2.\nAdministrator skopiuje "
                           "ten plik z działającego stanowiska albo utworzy go poleceniem verolan-load.")
                .arg(file.fileName(), file.errorString()));
    return file.readAll().trimmed();
}

/// Undoes "openssl enc -aes-256-cbc -pbkdf2 -md sha256 -base64"; empty when the key does not fit.
static QByteArray Deciphered(const QByteArray &text, const QByteArray &key)
{
    constexpr int MarkSize = 8, SaltSize = 8, KeySize = 32, VectorSize = 16, Rounds = 10000;
    const QByteArray data = QByteArray::fromBase64(text);
    if (!data.startsWith("Salted__") || data.size() < MarkSize + SaltSize)
        return {};
    const auto bytes = [](const QByteArray &from) { return reinterpret_cast<const uchar *>(from.constData()); };
    uchar secret[KeySize + VectorSize];
    PKCS5_PBKDF2_HMAC(key.constData(), int(key.size()), bytes(data) + MarkSize, SaltSize, Rounds, EVP_sha256(),
                      sizeof secret, secret);

    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 &EVP_CIPHER_CTX_free);
    QByteArray plain(data.size(), '\0');
    auto *const out = reinterpret_cast<uchar *>(plain.data());
    int length = 0, rest = 0;
    const bool fits = EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, secret, secret + KeySize) &&
                      EVP_DecryptUpdate(cipher.get(), out, &length, bytes(data) + MarkSize + SaltSize,
                                        int(data.size()) - MarkSize - SaltSize) &&
                      EVP_DecryptFinal_ex(cipher.get(), out + length, &rest);
    OPENSSL_cleanse(secret, sizeof secret);
    return fits ? plain.left(length + rest) : QByteArray();
}

void ApplyCredentials(TConnectionParams &params)
{
    const QByteArray account = Deciphered(ReadSecret("verolan.ekg"), ReadSecret("verolan.key"));
    const QJsonObject values = QJsonDocument::fromJson(account).object();
    params.UserName = values["login"].toString();
    params.Password = values["password"].toString();
    if (params.UserName.isEmpty() || params.Password.isEmpty())
        throw EError(QStringLiteral("Pliki %1 i %2 nie pasują do siebie. Skopiuj oba z tego samego stanowiska.")
                         .arg(FileOf("verolan.key"), FileOf("verolan.ekg")));
}

QString Unsealed(const QString &secret)
{
    const QByteArray plain = secret.isEmpty() ? QByteArray() : Deciphered(secret.toLatin1(), ReadSecret("verolan.key"));
    // One wrong key in 256 seems to fit, but what it gives is no text.
    if (!secret.isEmpty() && (plain.isEmpty() || !plain.isValidUtf8()))
        throw EError(QStringLiteral("Zapisane hasło nie pasuje do pliku %1. Administrator poda je na nowo poleceniem "
                                    "verolan-admin nadawca.")
                         .arg(FileOf("verolan.key")));
    return QString::fromUtf8(plain);
}
