#pragma once

#include <QObject>

#include "platform/data/TSqlText.h"

class TPersistentDataSetShell;

/// A condition that hides rows of a shell's list without asking the server. Several may belong to one shell: a row is
/// shown when all active ones let it through.
class TLocalFilterPersist : public QObject
{
    Q_OBJECT
public:
    explicit TLocalFilterPersist(QObject *owner = nullptr) : QObject(owner) {}
    ~TLocalFilterPersist() override { SetShell(nullptr); }

    TPersistentDataSetShell *Shell() const { return FShell; }
    virtual void SetShell(TPersistentDataSetShell *shell);
    /// Over fields of the rows.
    const TSqlText &FilterText() const { return FFilterText; }
    void SetFilterText(const TSqlText &condition) { FFilterText = condition; }
    bool Active() const { return FActive; }
    void SetActive(bool active) { FActive = active; }

    /// Text and state take effect.
    void ApplyToShell();

private:
    friend class TPersistentDataSetShell;

    TPersistentDataSetShell *FShell = nullptr;
    TSqlText FFilterText;
    bool FActive = false;
};
