#pragma once

#include "JClasses.h"

/// Levels of a right. Each allows what those before it do.
enum TRightLevel {
    rlNone = 0,    // "Nieaktywna"
    rlView = 1,    // "Tylko oglądanie"
    rlCreate = 2,  // "Wprowadzanie"
    rlEditOwn = 3, // "Edycja poz.własnych"
    rlEdit = 4,    // "Edycja"
    rlDelete = 5   // "Usuwanie"
};

/// The person at the keyboard: who he is and what he may do. Rights go by the name of a place, such as
/// "Kartoteka_operacji" or "opng|rodzaj|KS". A colleague may take over the keyboard: ask each time, keep nothing.
class IUser
{
public:
    virtual ~IUser() = default;

    virtual QString GetLogin() const = 0;
    virtual QString GetFullName() const = 0;
    virtual QString GetUserGUID() const = 0;
    virtual QString GetGroupGUID() const = 0;
    virtual QString GetSessionGUID() const = 0;
    virtual bool IsInGroup(const QString &groupGUID) const = 0;

    /// 0 to 5; a place about which nothing is said has the level of "*", at first 0 for everybody, and is allowed only
    /// without that too. Administrators have 5 everywhere. With tell, a refusal is shown to the user.
    virtual int GetLevel(const QString &place, bool tell = false) const = 0;
    /// The level of a right without regard to administrators, for "rights" that change what the program does.
    virtual int GetLevelNoAdmin(const QString &place) const = 0;
    /// Something is said about the place, for him or a group he belongs to. That nothing is said allows nothing.
    virtual bool HasPlace(const QString &place) const = 0;
    bool HasRight(const QString &place) const { return GetLevel(place) > rlNone; }
    bool LevelEquals(const QString &place, int level, bool tell = false) const
    {
        return IsAdminModeActive() || GetLevel(place, tell) == level;
    }
    /// The user is an administrator, or one has lent him his rights for a while.
    virtual bool IsAdminModeActive() const = 0;
};
