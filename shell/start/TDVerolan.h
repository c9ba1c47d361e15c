#pragma once

#include <QTimer>

#include "TModule.h"

/// The product's general module. Its making logs the user in.
class TDVerolan : public QObject
{
    Q_OBJECT
public:
    TDVerolan();

    /// Rights and settings as they are by now. Runs every quarter of an hour, too.
    void RefreshModel();

private:
    QTimer FTimerUprawnien;
};

extern TModule<TDVerolan> DVerolan;
