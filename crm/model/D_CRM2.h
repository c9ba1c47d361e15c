#pragma once

#include <QObject>
#include <QStringList>

#include "shell/start/TModule.h"

/// What the CRM's windows share. Their shells they own themselves.
class TDCRM2 : public QObject
{
    Q_OBJECT
public:
    /// What the user has searched for since the program started, each once.
    const QStringList &SearchPhrases() const { return FPhrases; }
    void AddSearchPhrases(const QStringList &phrases);

    /// How a register may write its sums of hours; no mask means as the column does.
    struct TDurationFormat
    {
        QString Caption, Mask;
    };
    static const QList<TDurationFormat> &SumFormats();

private:
    QStringList FPhrases;
};

extern TModule<TDCRM2> DCRM2;
