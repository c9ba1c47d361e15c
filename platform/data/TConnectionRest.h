#pragma once

#include <QTimer>

class TSQLConnection;

/// Knows when a connection rests: statements have run, and the program is back in its loop, in the middle of nothing.
/// What breaks then has lost nothing but what the server keeps for the session.
class TConnectionRest : public QObject
{
    Q_OBJECT
public:
    static TConnectionRest &Of(const TSQLConnection &connection);

    bool IsResting() const { return !FEnd.isActive(); }
    /// What is being done began on a connection that is gone, and so is whatever it had put into the session.
    bool LostAtWork() const { return FLostAtWork; }

Q_SIGNALS:
    /// With whether the statements since the last rest were only SELECTs.
    void Begins(bool onlyRead);

private:
    friend class TSQLConnection;
    explicit TConnectionRest(TSQLConnection &connection);
    void Work(bool reads);
    void Lose() { FLostAtWork = true; }

    QTimer FEnd; // timers rest while a statement is waited for
    bool FOnlyRead = true, FLostAtWork = false;
};
