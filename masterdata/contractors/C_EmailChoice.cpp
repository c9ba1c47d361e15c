#include "C_EmailChoice.h"

#include "framework/data/Columns.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IEventLog.h"
#include "shell/places/SysIds.h"

TShlEmailChoice::TShlEmailChoice(TEmailOwner owner, const QString &key, bool onlyFirst)
{
    SetupShell(kmList, "K", "GUID");
    CheckFieldName = "checked";
    DefaultSQL =
        "SELECT K.GUID, 0 AS checked, K.opis LIKE '%efaktur%' AS xlp, KO.nazwa AS KontrNazwa, "
        "K.osobaGUID <> '' AS typ, IF(K.osobaGUID <> '', CONCAT(O.Nazwisko, ' ', O.Imiona), "
        "IF(K.opis LIKE '%efaktur%', 'Wysylka eFAKTUR', 'Adres firmowy')) AS name, K.adres AS email, "
        "K.newsletter, K.priorytet, K.opis, K.kontrGUID, K.osobaGUID, O.stanowisko FROM kontakty K "
        "LEFT JOIN osoby O ON O.GUID = K.osobaGUID LEFT JOIN kontrah KO ON KO.GUID = K.kontrGUID "
        "WHERE K.typ_medium = 3 AND K.nieaktywny = 0 AND IFNULL(O.nieaktywny, 0) = 0 AND " +
        TSqlText(owner == eoPerson ? "K.osobaGUID = ?" : "K.kontrGUID = ?", key) +
        " AND K.adres <> '' GROUP BY K.osobaGUID, K.adres, xlp ORDER BY xlp DESC, typ, K.priorytet DESC, name" +
        (onlyFirst ? " LIMIT 1" : "");
    FieldDefs() = {Col("email", "Adres", 30), Col("name", "Nazwa", 26),      Col("stanowisko", "Stanowisko", 18),
                   Col("opis", "Opis", 24),   Col("priorytet", "Priorytet"), YesNo("newsletter", "Newsletter")};
}

QStringList TShlEmailChoice::CollectEmailAddresses(bool onlyChecked) const
{
    QStringList addresses;
    for (int row = 0; row < GetDataSet()->RecordCount(); ++row)
        if (!onlyChecked || IsCheckedAt(row))
            addresses += GetDataSet()->ValueAt(row, FieldByName("email")).toString();
    addresses.removeDuplicates();
    return addresses;
}

bool ChooseEmailRecipients(QStringList &addresses, bool onlyFirst, bool interactive, const QString &key,
                           TEmailOwner owner)
{
    TShlEmailChoice choice(owner, key, onlyFirst);
    choice.Reopen();
    if (choice.HasRecords() && !interactive)
        choice.CheckCurrent();
    if (choice.HasRecords() && interactive && !EDBChoiceExecuteChecked("Wybierz konto e-mail", choice))
        return false;
    const QStringList ticked = choice.CollectEmailAddresses(true);
    if (ticked.isEmpty()) {
        DBScreenApp->ShowMessage("Nie wybrano z listy żadnego adresu odbiorcy.\nE-mail anulowany.");
        return false;
    }
    constexpr int mailed = 8;
    if (EventLog)
        EventLog->WriteText(owner == eoPerson ? siHR : siKontrahent, mailed, ticked.join(", "),
                            owner == eoPerson ? "osoby" : "kontrah", key);
    addresses += ticked;
    addresses.removeDuplicates();
    return true;
}
