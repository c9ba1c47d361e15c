#include "C_Osoby.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "framework/props/Values.h"
#include "shell/places/SysIds.h"

bool MaySeePersonalData()
{
    return User && HasRights(PersonalDataRights);
}

bool MaySeeHiddenPersons()
{
    return User && User->HasRight("Możliwość oglądania \"niewidocznych\" osób w HR");
}

TSqlText VisiblePersons(const char *table)
{
    return MaySeeHiddenPersons() ? TSqlText("TRUE") : TSqlText::Name(QString(table) + ".niewidoczna_w_HR") + " = 0";
}

TSqlText MembersOf(const char *table)
{
    const TSqlText group = TSqlText::Name(QString(table) + ".GUID");
    return "(SELECT COUNT(*) FROM grupy_osob M JOIN osoby P ON P.GUID = M.osobaGUID AND P.deleted = 0 "
           "WHERE M.grupaGUID = " +
           group + " AND M.osobaGUID <> " + group + ")";
}

TSqlText ReachableHolders(const char *table)
{
    const auto column = [table](const char *name) { return TSqlText::Name(QString(table) + u'.' + name); };
    return "(" + column("GUID") + " IS NULL OR " + column("deleted") + " = 0 AND " + column("nieaktywny") +
           " = 0 AND " + VisiblePersons(table) + ")";
}

std::optional<TPersonInfo> GetPersonInfo(const QString &personKey, const QString &contractorKey)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)), O.nazwa_dzialu, O.rodzaj, O.stawka_h, "
                               "IFNULL(K.GUID, ''), K.nazwa, K.Symbol, O.uGrpGUID FROM osoby O "
                               "LEFT JOIN kontrah K ON K.GUID = IFNULL(NULLIF(?, ''), O.kontrGUID) WHERE O.GUID = ?",
                               contractorKey, personKey});
    if (row.isEmpty())
        return {};
    return TPersonInfo{row[0].toString(), row[1].toString(), row[2].toInt(),    row[3].value<TDecimal>(),
                       row[4].toString(), row[5].toString(), row[6].toString(), row[7].toString()};
}

QString GetPersonContractor(const QString &personKey)
{
    return SqlWork->GetStringValue({"SELECT kontrGUID FROM osoby WHERE GUID = ?", personKey});
}

void EndBusinessContacts(const QVariant &personKey, const QVariant &contractorKey)
{
    SqlWork->ExecSQL({"UPDATE kontakty SET nieaktywny = 1 WHERE osobaGUID = ? AND kontrGUID = ? AND kontrGUID <> ''",
                      personKey, contractorKey});
}

void AddPersonToGroups(const QString &personKey, int kind)
{
    for (const QString &group : kind != 0 ? QStringList{"ALL", personKey} : QStringList{personKey})
        SqlWork->ExecSQL({"INSERT IGNORE INTO grupy_osob SET osobaGUID = ?, grupaGUID = ?", personKey, group});
}

QString CreateRepresentative(const QString &contractorKey)
{
    const QString key = NewGUIDString();
    TSaveScope save(*SqlWork->GetConnection());
    // The contractor is locked, or two clerks would give him one each.
    const QVariantList row = SqlWork->GetRowValues(
        {"SELECT K.Symbol, O.GUID FROM kontrah K LEFT JOIN osoby O ON O.kontrGUID = K.GUID AND O.nieaktywny = 0 "
         "AND O.deleted = 0 WHERE K.GUID = ? LIMIT 1 FOR UPDATE",
         contractorKey});
    const bool needed = !row.isEmpty() && row[1].isNull();
    if (needed) {
        const QString symbol = row[0].toString();
        SqlWork->ExecSQL({"INSERT INTO osoby SET rodzaj = 1, GUID = ?, kontrGUID = ?, idnuser = LEFT(?, 64), "
                          "Nazwisko = LEFT(?, 100), reprezentant = 1",
                          key, contractorKey, symbol, QString("Osoba reprezent.\"%1\"").arg(symbol)});
        AddPersonToGroups(key, 1);
        TSaveScope::AfterCommit(*SqlWork->GetConnection(),
                                [key] { TPlaces::Broadcast(RECORDSCHANGED, int(siHR), QVariantList{key}); });
    }
    save.Commit();
    return needed ? key : QString();
}

bool ChooseContractorRepresentative(QString &contractorKey)
{
    QVariant key = contractorKey;
    if (!TPlaces::Place(siKontrahent)->Choose(key, "Szukaj kontrahenta"))
        return false;
    contractorKey = key.toString();
    CreateRepresentative(contractorKey);
    return true;
}

int SexByName(const QString &name, const QString &former, int sex)
{
    const auto tells = [](const QString &one) {
        return int(!one.isEmpty() && !one.endsWith(u'a', Qt::CaseInsensitive));
    };
    return name.trimmed().isEmpty() || tells(former.trimmed()) != sex ? sex : tells(name.trimmed());
}

// Addresses

QString ComposeAddress(const TAddressParts &parts, const QString &extra)
{
    QString address = ConcatWithSeparator(parts.Street, parts.House, " ");
    address = ConcatWithSeparator(address, parts.Flat, "/");
    address = ConcatWithSeparator(address, ConcatWithSeparator(parts.ZipCode, parts.Town, " "), ", ");
    return extra.isEmpty() ? address : ConcatWithSeparator(address, u'(' + extra + u')', " ");
}
