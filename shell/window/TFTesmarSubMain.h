#pragma once

#include <QMainWindow>

#include "shell/start/TModule.h"

/// The main window.
class TFTesmarSubMain : public QMainWindow
{
    Q_OBJECT
public:
    TFTesmarSubMain();
    ~TFTesmarSubMain() override;

private:
    void ShowPersons();
};

extern TModule<TFTesmarSubMain> FTesmarSubMain;
