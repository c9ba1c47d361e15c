#pragma once

#include <QString>

/// Who may open a place or an entry, and what he may do there: the name of a right, or one of the constants below. It
/// has no default, so that nobody can forget it.
class TPlaceRight
{
public:
    constexpr TPlaceRight(const char *name) : FName(name) {}
    enum TWho { All, Admins };
    constexpr explicit TPlaceRight(TWho who) : FWho(who) {}

    /// Empty for the constants.
    QString Name() const { return QString::fromUtf8(FName); }
    /// The level of the person at the keyboard: 0 to 5.
    int Level() const;

private:
    const char *FName = nullptr;
    TWho FWho = All;
};

constexpr TPlaceRight Everybody{TPlaceRight::All}, Administrators{TPlaceRight::Admins};
