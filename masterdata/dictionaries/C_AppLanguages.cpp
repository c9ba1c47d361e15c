#include "C_AppLanguages.h"

TModule<TAppLanguagesDB> AppLanguagesDB{ssModules};

TAppLanguagesDB::TAppLanguagesDB()
{
    FLanguages.SetCommandText("SELECT lang_id, name FROM languages WHERE active <> 0 ORDER BY name");
    // Rows with an object's name translate that record.
    FRows.SetCommandText("SELECT * FROM lang_translations WHERE object_name = ''");
    AppLanguages = this;
}

TAppLanguagesDB::~TAppLanguagesDB()
{
    AppLanguages = FFormer;
}

TDataSet *TAppLanguagesDB::GetLanguages()
{
    FLanguages.Close();
    FLanguages.Open();
    return &FLanguages;
}

TClientDataSet *TAppLanguagesDB::LoadTranslations()
{
    FRows.Open();
    return &FRows;
}
