#pragma once

#include <QObject>
#include <QStringList>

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

    /// What it leaves, as lists and their printouts name it.
    QString Caption;

    /// Text and state take effect.
    void ApplyToShell();

    /// The captions of all that hide rows of a shell's list.
    static QStringList CaptionsOf(const TPersistentDataSetShell &shell);
    /// Ends those that have one.
    static void ClearAll(TPersistentDataSetShell &shell);

Q_SIGNALS:
    /// Whoever offers the choice shows that there is none.
    void Cleared();

private:
    friend class TPersistentDataSetShell;

    TPersistentDataSetShell *FShell = nullptr;
    TSqlText FFilterText;
    bool FActive = false;
};
