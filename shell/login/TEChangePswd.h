#pragma once

#include <QString>

/// Digests of the passwords given.
struct TPasswordChange
{
    QString Old, New;
};

/// "Zmiana hasła": the new password is typed twice and has to be a strong one.
bool ChangePasswordDialog(TPasswordChange &change);
