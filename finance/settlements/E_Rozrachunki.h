#pragma once

#include "E_Kwota.h"

class TINgPoCOMRozrachunki;

/// The editor of settlement documents proper.
class TERozrachunki : public TEKwota
{
    Q_OBJECT
public:
    explicit TERozrachunki(TINgPoCOMRozrachunki &document);

protected:
    TFormElement Particulars() override;

private:
    void ChangeCurrency();
};
