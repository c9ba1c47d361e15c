#pragma once

#include <QTimer>

#include "TUprawnieniaList.h"
#include "framework/props/IUser.h"

class TJConnectionObj;

/// The logged-in user with his rights. For a while others can stand behind him: an administrator, whose consent allows
/// everything, or a colleague, whose rights then count instead of his.
class TIUser60 : public QObject, public IUser
{
    Q_OBJECT
public:
    explicit TIUser60(TJConnectionObj &connection);
    ~TIUser60() override;

    QString GetLogin() const override;
    QString GetFullName() const override;
    QString GetUserGUID() const override;
    QString GetGroupGUID() const override;
    QString GetSessionGUID() const override;
    bool IsInGroup(const QString &groupGUID) const override;

    int GetLevel(const QString &place, bool tell = false) const override;
    int GetLevelNoAdmin(const QString &place) const override;
    bool HasPlace(const QString &place) const override;
    bool IsAdminModeActive() const override;
    /// Whether the user is an administrator himself.
    bool IsAdministrator() const;

    /// Reads the rights anew and tells everybody.
    void ReloadRights();

    // Both ask for the other one's login and password; false when nothing has changed. They end by Leave, with another
    // user at the keyboard, and the administrator's by itself after a quarter of an hour.
    bool EnterAdminMode();
    bool EnterAuthorizationMode();
    void LeaveModes();
    bool HasModes() const { return !FAdminLogin.isEmpty() || !FColleague.GUID.isEmpty(); }
    QString GetAdminLogin() const { return FAdminLogin; }

private:
    struct TColleague
    {
        QString GUID;
        bool IsAdministrator = false;
    };
    std::optional<TColleague> AskColleague(const QString &caption, QString &login);
    const TUprawnieniaList &Rights() const { return FColleague.GUID.isEmpty() ? FOwnRights : FColleagueRights; }

    TJConnectionObj &FConnection;
    TUprawnieniaList FOwnRights, FColleagueRights;
    TColleague FColleague;
    QString FAdminLogin;
    QTimer FAdminModeEnds;
};
