#pragma once

#include "finance/settlements/E_Kwota.h"

class TINgPoCOMKasaBank;

/// The editor of cash and bank documents.
class TEKasaBank : public TEKwota
{
    Q_OBJECT
public:
    explicit TEKasaBank(TINgPoCOMKasaBank &document);

protected:
    TFormElement Particulars() override;
    bool HasContractor() const override;

private:
    TINgPoCOMKasaBank &FDocument;
};

/// Which report follows the one that is closed, and from which day on; false when the user changed his mind. It stays
/// open until it could be closed that way.
bool AskNextRaport(const QString &closed, const QString &balance, QString &number, QDate &day,
                   const std::function<bool()> &close);
