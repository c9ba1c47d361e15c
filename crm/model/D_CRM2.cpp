#include "D_CRM2.h"

TModule<TDCRM2> DCRM2{ssModules};

void TDCRM2::AddSearchPhrases(const QStringList &phrases)
{
    FPhrases += phrases;
    FPhrases.removeAll(QString());
    FPhrases.removeDuplicates();
}

const QList<TDCRM2::TDurationFormat> &TDCRM2::SumFormats()
{
    static const QList<TDurationFormat> formats = {{"Zgodny z formatem kolumny", ""},
                                                   {"Domyślny", "TH#d#w#pd#pw\"(brak)\""},
                                                   {"Z dniami, ale bez tygodni", "TH#d#pd#pw\"(brak)\""},
                                                   {"Bez dni i bez tygodni (same godziny)", "TH#pd#pw\"(brak)\""}};
    return formats;
}
