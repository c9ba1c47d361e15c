#pragma once

class TSQLConnection;

/// The state of database/ that a program was built with, as database/version tells it.
struct TProgramSchema
{
    /// When the schema last changed; 0 when that is not known, and any database of the program is then accepted.
    long long Version = 0;
    const char *Digest = "";
};

/// The build fills it for the program alone, so that a changed routine does not link every test anew.
inline TProgramSchema ProgramSchema;

/// Raises when the connection's database is not this program's, is being changed, or is older or newer than the
/// program. Every new connection asks before anything else: people leave the program open while the administrator
/// works.
void CheckSchema(TSQLConnection &connection);
