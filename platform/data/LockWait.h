#pragma once

#include <functional>

#include "TSqlText.h"

/// A save that waits for rows which somebody else has locked says so after half a second, and can be given up.
struct TLockWait
{
    /// Asks the server for whom a connection waits. The answer is NULL for nobody, '' for somebody without a name.
    static inline std::function<TSqlText(qint64 connection)> Question;
    /// Tells it in the waiting window.
    static inline std::function<void(const QString &holder)> Tell;
};

/// How to end what a connection does in a routine of the database: the server lets nobody but its owner do so.
struct TRoutineEnd
{
    static inline std::function<TSqlText(qint64 connection)> Command;
};
