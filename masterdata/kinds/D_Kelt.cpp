#include "D_Kelt.h"

#include "framework/data/SqlWork.h"
#include "platform/data/TClientDataSet.h"

TModule<TM_Kelt> M_Kelt{ssModules};

TM_Kelt::TM_Kelt() = default;
TM_Kelt::~TM_Kelt() = default;

TClientDataSet &TM_Kelt::KindTypes()
{
    if (!FKindTypes)
        FKindTypes = SqlWork->OpenClientDataSet("SELECT * FROM operdoc_typy WHERE disabled = 0 ORDER BY rodzaj, typ");
    return *FKindTypes;
}

QString TM_Kelt::GetKindTypeDescription(int kind, int type)
{
    return KindTypes().Lookup("Rodzaj;Typ", QVariantList{kind, type}, "Opis").toString();
}
