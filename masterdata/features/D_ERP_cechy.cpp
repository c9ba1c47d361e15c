#include "D_ERP_cechy.h"

TModule<TDERP_cechy> DERP_cechy;

void TDERP_cechy::SetContext(const QString &table)
{
    Classes.SetContext(table);
    EClasses.Context = table;
}
