#pragma once

#include "framework/data/TAppLanguagesDBPersist.h"
#include "framework/data/TJClientDataSet.h"
#include "shell/start/TModule.h"

/// The company's translations of the program's own texts. While it lives, it is AppLanguages.
class TAppLanguagesDB : public QObject, public TAppLanguagesDBPersist
{
    Q_OBJECT
public:
    TAppLanguagesDB();
    ~TAppLanguagesDB() override;

    TDataSet *GetLanguages() override;

protected:
    TClientDataSet *LoadTranslations() override;

private:
    TAppLanguagesPersist *const FFormer = AppLanguages;
    TBroxSQLClientDataSet FLanguages, FRows;
};

extern TModule<TAppLanguagesDB> AppLanguagesDB;
