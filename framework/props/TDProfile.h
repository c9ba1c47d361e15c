#pragma once

#include <QList>
#include <QObject>
#include <QTimer>

#include <deque>
#include <functional>

class TProfileStored;
class TSQLConnection;
class TDProfile;
class TUpodobania;

struct TProfileInfo
{
    QString Idn;
    QString Name;
    bool LastUsed = false; // in use now
};

/// The windows over profiles; without them the commands that need them are hidden.
class IProfileDialogs
{
public:
    virtual ~IProfileDialogs() = default;
    virtual void ShowProfile(TDProfile &profiles, TProfileStored &object) = 0;
    /// The templates of the object, the user's own and those of others. Gives the key of the user's row chosen, empty
    /// for none. When managing, templates are renamed and deleted.
    virtual QString ChooseTemplate(TDProfile &profiles, const TProfileStored &object, bool manage) = 0;
    /// True when the user changed them.
    virtual bool EditPreferences(TUpodobania &preferences) = 0;
};

extern IProfileDialogs *ProfileDialogs;

/// The logged-in user's settings of windows, lists, filters and preferences: named profiles, one of them in use for
/// each object and kind. They are read once; changes are saved a moment later and when the program ends.
class TDProfile : public QObject
{
    Q_OBJECT
public:
    TDProfile(TSQLConnection &connection, const QString &userIdn, const QString &ownerGUID);
    ~TDProfile() override;

    const QString &UserIdn() const { return FUserIdn; }
    const QString &OwnerGUID() const { return FOwnerGUID; }

    /// Loads from the profile in use. Without one the user gets the default one, made of the object's present settings.
    void LoadStored(TProfileStored &object);
    /// Loads from the profile whose key the object carries; false when it is gone.
    bool LoadById(TProfileStored &object);
    /// Saves into the profile the object was loaded from, which becomes the one in use.
    void SaveStored(TProfileStored &object);
    /// Into the default profile, which is the one loaded next time. The profile the object was loaded from stays as it
    /// is.
    void SaveLastUsed(TProfileStored &object);
    /// Into a profile of that name, from then on the object's; false when the user keeps an older one of the same name.
    bool SaveStoredAs(TProfileStored &object, const QString &name);
    /// Saves under another name, but the object stays with its profile.
    bool SaveCopyAs(TProfileStored &object, const QString &name);
    void RenameStored(TProfileStored &object, const QString &name);
    /// The user's profiles of one object, by name.
    QList<TProfileInfo> ListProfiles(int type, const QString &idStored) const;

    // The same with questions to the user; false when he changed his mind.
    bool SaveProfileAs(TProfileStored &object);
    bool SaveTemplate(TProfileStored &object);
    bool ChooseProfile(TProfileStored &object);
    bool RenameProfile(TProfileStored &object);
    void ShowProfileDialog(TProfileStored &object);
    /// Takes a template over into the object.
    bool EditProfiles(TProfileStored &object);
    void ManageProfiles(TProfileStored &object);

    /// Saves now what is waiting.
    void ApplyProfiles();

private:
    struct TProfile
    {
        QString Idn;
        int Type = 0;
        QString IdStored;
        QString Name;
        QString Text;
        bool LastUsed = false;
        bool Changed = false;

        bool IsOf(const TProfileStored &object) const;
    };

    void Load();
    void Reload();
    void Autosave();

    TProfile *Find(const TProfileStored &object, const std::function<bool(const TProfile &)> &fits);
    TProfile *FindOwn(const TProfileStored &object);
    TProfile *FindNamed(const TProfileStored &object, const QString &name);
    TProfile &InUse(const TProfileStored &object);
    QString NewKey(const TProfileStored &object, const QString &name) const;
    TProfile &Add(const TProfileStored &object, const QString &name);
    void Changed(TProfile &profile);
    void Take(TProfile &profile, TProfileStored &object);
    void Attach(TProfile &profile, TProfileStored &object);
    void UseNext(TProfile &profile, const TProfileStored &object);
    TProfile *SaveNamed(TProfileStored &object, const QString &name);
    QString ChooseTemplate(TProfileStored &object, bool manage);

    TSQLConnection &FConnection;
    QString FUserIdn, FOwnerGUID;
    std::deque<TProfile> FProfiles;
    QTimer FTimer;
};
