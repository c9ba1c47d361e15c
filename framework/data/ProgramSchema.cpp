#include "ProgramSchema.h"

#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

/// A dump brings its views last.
static bool IsWhole(TSQLConnection &connection, const QVariant &digest)
{
    constexpr int noSuchTable = 1146;
    try {
        return connection.Select("SELECT digest FROM zz_whole")->Value(0, "digest") == digest;
    } catch (const ESqlError &error) {
        if (error.Code != noSuchTable)
            throw;
        return false;
    }
}

void CheckSchema(TSQLConnection &connection)
{
    const auto refuse = [&](const QString &reason) { throw EDatabaseError(reason.arg(connection.Params().Database)); };
    if (connection
            .Select("SELECT 1 "
                    "FROM information_schema.TABLES "
                    "WHERE TABLE_SCHEMA = DATABASE() AND TABLE_NAME = '_db_globals'")
            ->RowCount() == 0)
        refuse("Baza \"%1\" nie jest bazą tego programu.");
    const auto stored = connection.Select("SELECT MAX(IF(`Key` = 'SCHEMA.Digest', `Value`, NULL)) AS digest, "
                                          "MAX(IF(`Key` = 'SCHEMA.Version', `Value` + 0, 0)) AS version, "
                                          "MAX(IF(`Key` = 'SCHEMA.Release', `Value`, NULL)) AS `release` "
                                          "FROM _db_globals");
    const QVariant digest = stored->Value(0, "digest");
    if (digest.isNull())
        refuse("Baza \"%1\" nie jest bazą tego programu.");
    if (digest.toString().isEmpty())
        refuse("Administrator zmienia właśnie bazę \"%1\". To, co jest na ekranie, zostaje; spróbuj za kilka minut.");
    if (ProgramSchema.Version == 0)
        return;
    if (digest == ProgramSchema.Digest) {
        if (!IsWhole(connection, digest))
            refuse("Kopia bazy \"%1\" nie została wczytana do końca. Administrator wczyta ją jeszcze raz.");
        return;
    }
    const QString release = stored->Value(0, "release").toString();
    const qint64 version = stored->Value(0, "version").toLongLong();
    if (version < ProgramSchema.Version)
        refuse("Baza \"%1\" jest starsza niż ten program. Administrator doprowadzi ją do bieżącej postaci poleceniem "
               "verolan-load.");
    if (version > ProgramSchema.Version)
        refuse("Baza \"%1\" jest nowsza niż ten program, który niczego już w niej nie zapisze. Przepisz to, czego na "
               "ekranie nie chcesz stracić, zamknij program i zainstaluj nowszy" +
               (release.isEmpty() ? "." : QString(" (wersję %1).").arg(release)));
}
