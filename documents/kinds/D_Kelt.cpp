#include "D_Kelt.h"

#include "D_98_Decl.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TClientDataSet.h"

TModule<TM_Kelt> M_Kelt{ssModules};

TM_Kelt::TM_Kelt() = default;
TM_Kelt::~TM_Kelt() = default;

TClientDataSet &TM_Kelt::KindTypes()
{
    if (!FKindTypes)
        FKindTypes = SqlWork->OpenClientDataSet("SELECT *, CONCAT(nazwa, ' | ', opis) AS nazwaopis FROM operdoc_typy "
                                                "WHERE disabled = 0 ORDER BY rodzaj, typ");
    return *FKindTypes;
}

QByteArray TM_Kelt::GetKindsData()
{
    TClientDataSet kinds;
    D98_Decl->CloneOperdoc(kinds);
    return kinds.Data();
}

QString TM_Kelt::GetKindTypeName(int kind, int type)
{
    return KindTypes().Lookup("Rodzaj;Typ", QVariantList{kind, type}, "Nazwa").toString();
}

QString TM_Kelt::GetKindTypeDescription(int kind, int type)
{
    return KindTypes().Lookup("Rodzaj;Typ", QVariantList{kind, type}, "Opis").toString();
}
