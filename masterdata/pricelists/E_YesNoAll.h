#pragma once

#include <QString>

/// Asks the same question about one thing after another, until the user has answered for all or given up.
class TEYesNoAll
{
public:
    explicit TEYesNoAll(const QString &caption) : FCaption(caption) {}

    bool Ask(const QString &info);
    /// "Nie na wszystkie" or "Anuluj": nothing more is to be changed.
    bool Ended() const { return FAnswer == NoToAll || Cancelled(); }
    bool Cancelled() const { return FAnswer == Cancel; }

private:
    enum TAnswer { Yes = 100, No, YesToAll, NoToAll, Cancel };

    const QString FCaption;
    int FAnswer = No;
};
