#pragma once

#include <QStringList>

#include <functional>

/// What somebody is about to do with a record.
enum TRightOperation { roOther = 4, roNew = 17, roEdit = 18, roDelete = 19 };

enum TRecordAccess { raRefused, raReadOnly, raFull };

// Whether the user's level at a place lets him do that. Both tell him when it does not.

bool CheckOperation(TRightOperation operation, int level, const QString &place);
/// For the record itself: with a low level it opens for reading. At the level that allows one's own records only, the
/// last argument tells whether this is one.
TRecordAccess CheckRecordOperation(TRightOperation operation, int level, const QString &place,
                                   const std::function<bool()> &isOwnRecord);

/// For who may change only his own records, those that carry a login. Nobody's are everybody's.
bool IsUsersOwn(const QString &login);

/// Whether the user has all these rights; before anybody has logged in there is nothing to hide.
bool HasRights(const QStringList &places);

/// "Nie masz uprawnień " to what the level stands for.
void ShowPermissionMessage(int level, const QString &place);
