#pragma once

#include <QStringList>

#include <optional>

#include "platform/data/TDecimal.h"
#include "platform/data/TSqlText.h"

// What the rest of the program asks about persons. Their windows are reached through the place siHR, whose context is
// the key of a contractor: Browse shows his persons, and a new person is made for him.

// Who may see what
/// Home addresses, identifiers, dates of birth, pay and private remarks. Who may not must not even get them from the
/// server.
inline const QStringList PersonalDataRights{"HR_SECURE_DATA_ACCESS"};
bool MaySeePersonalData();
bool MaySeeHiddenPersons();
/// Holds for the rows of osoby, by that name in the SELECT, that the user may see.
TSqlText VisiblePersons(const char *table);
/// How many belong to the group in that table, without the deleted ones.
TSqlText MembersOf(const char *table);
/// For contacts with osoby joined to them by that name: holds for those of a company, and of the persons whom the user
/// may see and who are neither inactive nor deleted.
TSqlText ReachableHolders(const char *table);

struct TPersonInfo
{
    QString FullName, Department;
    int Kind = 0; // 0 a group, 1 a person
    TDecimal HourlyRate;
    QString ContractorKey, ContractorName, ContractorSymbol;
    QString GroupKey; // his group of rights
};
/// His own contractor, or the one that he stands for.
std::optional<TPersonInfo> GetPersonInfo(const QString &personKey, const QString &contractorKey = {});
QString GetPersonContractor(const QString &personKey);
/// Nobody writes to a person any more where she has worked until now.
void EndBusinessContacts(const QVariant &personKey, const QVariant &contractorKey);

/// Everybody belongs to himself, and every person to "ALL": without that nobody sees him, and he sees nothing.
void AddPersonToGroups(const QString &personKey, int kind);
/// Gives a contractor who has no active person one that stands for him. Its key; empty when none was needed.
QString CreateRepresentative(const QString &contractorKey);
/// Has the user choose a contractor, and then one of his people.
bool ChooseContractorRepresentative(QString &contractorKey);

/// What another first name tells, unless somebody has said otherwise of the former one: Kosma is a man (1).
int SexByName(const QString &name, const QString &former, int sex);

// Addresses
struct TAddressParts
{
    QString Street, House, Flat, ZipCode, Town;
};
/// "Długa 12/5, 80-001 Gdańsk (extra)"
QString ComposeAddress(const TAddressParts &parts, const QString &extra = {});
