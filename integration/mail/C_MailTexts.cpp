#include "C_MailTexts.h"

#include "framework/data/SqlWork.h"
#include "platform/data/TSQLDataSet.h"

static QString SalutationOf(const TAddressee &addressee)
{
    if (addressee.Kind == TAddressee::Nobody)
        return {};
    if (addressee.Kind != TAddressee::Person || addressee.Gender == TAddressee::Unknown)
        return "Szanowni Państwo";
    return addressee.Gender == TAddressee::Woman ? "Szanowna Pani" : "Szanowny Pan";
}

QString PersonaliseText(QString text, const TAddressee &addressee)
{
    for (const char *const gap : {"[Szanowny_Pan]", "[Szanowna_Pani]", "[Szanowni_Panstwo]"})
        text.replace(gap, SalutationOf(addressee));
    const bool isPerson = addressee.Kind == TAddressee::Person;
    const QString firstNames = isPerson ? addressee.Name.section(u' ', 0, -2) : QString();
    return text
        .replace("[Imie_Nazwisko]",
                 isPerson && addressee.Gender == TAddressee::Unknown ? addressee.ContractorName : addressee.Name)
        .replace("[Imie]", firstNames)
        .replace("[Imiona]", firstNames)
        .replace("[Nazwisko]", isPerson ? addressee.Name.section(u' ', -1) : QString());
}

void LoadDocumentMailInfo(TMail &mail, const QString &documentKey, const QString &kind)
{
    const auto info =
        SqlWork->OpenQuery({"CALL kelt_document_by_mail_tool('INFO', ?, ?, '', '', '', '')", documentKey, kind});
    mail.Subject = (*info)["m_temat"]->AsString();
    mail.Body = (*info)["m_body"]->AsString();
    mail.EditMessage = (*info)["m_edit"]->AsBoolean();
}
