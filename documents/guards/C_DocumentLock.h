#pragma once

#include "platform/data/TSqlText.h"

/// Keeps other workstations from a document while it is edited or deleted. The server holds it for the connection, so
/// it ends with a workstation that dies; the same workstation can take it once more.
class TDocumentLock
{
public:
    TDocumentLock() = default;
    ~TDocumentLock() { Release(); }
    TDocumentLock(const TDocumentLock &) = delete;
    TDocumentLock &operator=(const TDocumentLock &) = delete;

    /// In place of the one it had. False when another workstation has it.
    bool Take(const QString &table, const QString &guid);
    /// Before a save: a lost connection has taken the lock with it. False when another workstation has it by now.
    bool Renew();
    void Release() noexcept;
    /// The name of whoever has the document; empty when that is unknown.
    static QString Holder(const QString &table, const QString &guid);

private:
    TSqlText FName;
};
