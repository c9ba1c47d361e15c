#pragma once

#include "framework/reports/IApplicationMailSender.h"

/// Whom a letter greets.
struct TAddressee
{
    enum TKind { Nobody = -1, Company, Person };
    enum TGender { Woman, Man, Unknown };

    TKind Kind = Company;
    TGender Gender = Unknown;
    QString Name, ContractorName, PersonKey;
};

/// Fills in "[Szanowny_Pan]" and its like, "[Imie_Nazwisko]", "[Imie]", "[Imiona]" and "[Nazwisko]".
QString PersonaliseText(QString text, const TAddressee &addressee);

/// The subject and text proposed for a trade document or an order, and whether the user sees them first.
void LoadDocumentMailInfo(TMail &mail, const QString &documentKey, const QString &kind = {});

inline constexpr char EnclosureText[] = "Prosimy zapoznać się z załącznikiem / Please check the enclosure\n";
