#pragma once

#include <QLocalServer>

struct TConnectionParams;

/// Knows whether the user has the program open on this database already, and lets a later one ask it to close.
class TInstances
{
public:
    TInstances();

    /// Asks the user what is to become of an earlier program; from then on this one is the earlier.
    void Join(const QString &user, const TConnectionParams &database);

private:
    void Answer();

    QLocalServer FServer;
};
