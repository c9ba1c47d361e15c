#include "TDProfile.h"

#include <QUuid>

#include "JClasses.h"
#include "TProfileStored.h"
#include "Values.h"

#include "platform/data/Formats.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

using namespace std::chrono_literals;

IProfileDialogs *ProfileDialogs = nullptr;

static const QString Version = QStringLiteral("6.0");

// ---- The stored form: the text between ">/" and "/<"

/// A "/<" of the text itself gets a character in between that is taken out again.
static const QChar Apart(0x1a);

static QByteArray Wrapped(const QString &text)
{
    static const QRegularExpression end("/(\\x1a*)<");
    return (">/" + QString(text).replace(end, QString("/") + Apart + "\\1<") + "/<").toUtf8();
}

static QString Unwrapped(const QByteArray &stored)
{
    static const QRegularExpression apart("/\\x1a(\\x1a*)<");
    const QString whole = QString::fromUtf8(stored);
    const qsizetype mark = whole.indexOf(">/");
    const qsizetype start = mark < 0 ? 0 : mark + 2;
    const qsizetype end = whole.indexOf("/<", start);
    return whole.mid(start, end < 0 ? -1 : end - start).replace(apart, "/\\1<");
}

// ---- The rows

TDProfile::TDProfile(TSQLConnection &connection, const QString &userIdn, const QString &ownerGUID)
    : FConnection(connection), FUserIdn(userIdn), FOwnerGUID(ownerGUID)
{
    Load();
    FTimer.setSingleShot(true);
    FTimer.setInterval(2s);
    connect(&FTimer, &QTimer::timeout, this, &TDProfile::Autosave);
}

TDProfile::~TDProfile()
{
    Autosave();
}

/// Every start begins with the default profiles. Rows of older versions may lack their owner; they get him when saved.
void TDProfile::Load()
{
    QSet<QString> inUse;
    for (const TProfile &profile : FProfiles) {
        if (profile.LastUsed)
            inUse.insert(profile.Idn);
    }
    const auto rows = FConnection.Select(TSqlText("SELECT idn, typ, IdStored, name, valuex FROM profile "
                                                  "WHERE useridn = ? AND OwnerGUID IN (?, '') AND wersja = ? "
                                                  "ORDER BY utworzona, idn",
                                                  FUserIdn, FOwnerGUID, Version));
    FProfiles.clear();
    for (const TSqlResult::TRow row : rows->Rows()) {
        TProfile &profile = FProfiles.emplace_back();
        profile.Idn = rows->Value(row, 0).toString();
        profile.Type = rows->Value(row, 1).toInt();
        profile.IdStored = rows->Value(row, 2).toString();
        profile.Name = rows->Value(row, 3).toString();
        profile.Text = Unwrapped(rows->Value(row, 4).toByteArray());
        profile.LastUsed = inUse.isEmpty() ? profile.Name == DefaultProfileName : inUse.contains(profile.Idn);
    }
}

void TDProfile::Reload()
{
    ApplyProfiles();
    Load();
}

void TDProfile::ApplyProfiles()
{
    QList<TSqlText> rows;
    std::vector<TProfile *> changed;
    for (TProfile &profile : FProfiles) {
        if (!profile.Changed)
            continue;
        rows.append(TSqlText("(?, ?, ?, ?, ?, ?, ?, ?, ?, '', NOW())", profile.Idn, FUserIdn, FOwnerGUID, profile.Type,
                             profile.IdStored, profile.Name, Wrapped(profile.Text), int(profile.LastUsed), Version));
        changed.push_back(&profile);
        profile.Changed = false; // it may change again while the server is at it
    }
    if (rows.isEmpty())
        return;
    try {
        FConnection.Execute(TSqlText("INSERT INTO profile (idn, useridn, OwnerGUID, typ, IdStored, name, valuex, "
                                     "lastused, wersja, uwagi, utworzona) VALUES ") +
                            TSqlText::Joined(rows, ", ") +
                            " ON DUPLICATE KEY UPDATE OwnerGUID = VALUES(OwnerGUID), name = VALUES(name), "
                            "valuex = VALUES(valuex), lastused = VALUES(lastused)");
    } catch (...) {
        for (TProfile *const profile : changed)
            profile->Changed = true;
        throw;
    }
}

/// Nobody is waiting for this: what cannot be saved now is tried again with the next change.
void TDProfile::Autosave()
{
    if (FConnection.Busy() || FConnection.InTransaction()) {
        FTimer.start();
        return;
    }
    try {
        ApplyProfiles();
    } catch (const EError &error) {
        qWarning().noquote() << "Nie zapisano profili użytkownika:" << error.Message();
    }
}

// ---- Profiles of an object

bool TDProfile::TProfile::IsOf(const TProfileStored &object) const
{
    return Type == object.Stored_Type && IdStored == object.Stored_IdStored;
}

TDProfile::TProfile *TDProfile::Find(const TProfileStored &object, const std::function<bool(const TProfile &)> &fits)
{
    const auto found = std::find_if(FProfiles.begin(), FProfiles.end(),
                                    [&](const TProfile &profile) { return profile.IsOf(object) && fits(profile); });
    return found == FProfiles.end() ? nullptr : &*found;
}

TDProfile::TProfile *TDProfile::FindOwn(const TProfileStored &object)
{
    return Find(object, [&](const TProfile &profile) { return profile.Idn == object.ProfileIdn; });
}

TDProfile::TProfile *TDProfile::FindNamed(const TProfileStored &object, const QString &name)
{
    return Find(object, [&](const TProfile &profile) { return profile.Name == name; });
}

/// The default profile gets the same key wherever the user works, so that two workstations do not make two of them.
QString TDProfile::NewKey(const TProfileStored &object, const QString &name) const
{
    const QStringList parts{FOwnerGUID, QString::number(object.Stored_Type), object.Stored_IdStored};
    const QString key = QUuid::createUuidV5(QUuid(), parts.join('\n')).toString().toUpper();
    const bool isTaken =
        std::any_of(FProfiles.begin(), FProfiles.end(), [&](const TProfile &profile) { return profile.Idn == key; });
    return name == DefaultProfileName && !isTaken ? key : NewGUIDString();
}

/// The server gets the default profile with its first text: most windows have nothing to keep.
TDProfile::TProfile &TDProfile::Add(const TProfileStored &object, const QString &name)
{
    const QString key = NewKey(object, name);
    TProfile &profile = FProfiles.emplace_back();
    profile.Idn = key;
    profile.Type = object.Stored_Type;
    profile.IdStored = object.Stored_IdStored;
    profile.Name = name;
    if (name != DefaultProfileName)
        Changed(profile);
    return profile;
}

TDProfile::TProfile &TDProfile::InUse(const TProfileStored &object)
{
    TProfile *profile = Find(object, [](const TProfile &candidate) { return candidate.LastUsed; });
    if (!profile)
        profile = FindNamed(object, DefaultProfileName);
    if (!profile)
        profile = &Add(object, DefaultProfileName);
    profile->LastUsed = true;
    return *profile;
}

void TDProfile::Take(TProfile &profile, TProfileStored &object)
{
    const QString text = object.GetPropsText();
    if (profile.Text != text) {
        profile.Text = text;
        Changed(profile);
    }
}

void TDProfile::Changed(TProfile &profile)
{
    profile.Changed = true;
    FTimer.start();
}

/// The object goes on with this profile.
void TDProfile::Attach(TProfile &profile, TProfileStored &object)
{
    object.ProfileIdn = profile.Idn;
    object.Stored_Name = profile.Name;
    if (object.GetSupportLastUsed())
        UseNext(profile, object);
}

void TDProfile::UseNext(TProfile &profile, const TProfileStored &object)
{
    for (TProfile &other : FProfiles) {
        if (other.IsOf(object))
            other.LastUsed = &other == &profile;
    }
}

void TDProfile::LoadStored(TProfileStored &object)
{
    TProfile &profile = InUse(object);
    object.ProfileIdn = profile.Idn;
    if (profile.Text.isEmpty())
        Take(profile, object);
    else
        object.SetPropsText(profile.Text);
}

bool TDProfile::LoadById(TProfileStored &object)
{
    TProfile *const profile = FindOwn(object);
    if (!profile)
        return false;
    object.SetPropsText(profile->Text);
    Attach(*profile, object);
    return true;
}

void TDProfile::SaveStored(TProfileStored &object)
{
    TProfile *const own = FindOwn(object);
    TProfile &profile = own ? *own : InUse(object);
    Take(profile, object);
    Attach(profile, object);
}

void TDProfile::SaveLastUsed(TProfileStored &object)
{
    TProfile *const known = FindNamed(object, DefaultProfileName);
    TProfile &profile = known ? *known : Add(object, DefaultProfileName);
    Take(profile, object);
    UseNext(profile, object);
}

static void CheckName(const QString &name)
{
    if (name.size() > 100)
        throw EError(QStringLiteral("Nazwa profilu może mieć najwyżej 100 znaków."));
}

TDProfile::TProfile *TDProfile::SaveNamed(TProfileStored &object, const QString &name)
{
    CheckName(name);
    TProfile *profile = FindNamed(object, name);
    const QString question = "Profil o nazwie \"%1\" już istnieje.\nCzy chcesz zastąpić go nowymi danymi?";
    if (profile && DBScreenApp && !DBScreenApp->AskYesNo(question.arg(name)))
        return nullptr;
    if (!profile)
        profile = &Add(object, name);
    Take(*profile, object);
    return profile;
}

bool TDProfile::SaveStoredAs(TProfileStored &object, const QString &name)
{
    TProfile *const profile = SaveNamed(object, name);
    if (profile)
        Attach(*profile, object);
    return profile;
}

bool TDProfile::SaveCopyAs(TProfileStored &object, const QString &name)
{
    return SaveNamed(object, name);
}

void TDProfile::RenameStored(TProfileStored &object, const QString &name)
{
    CheckName(name);
    TProfile *const own = FindOwn(object);
    TProfile &profile = own ? *own : InUse(object);
    const TProfile *const namesake = FindNamed(object, name);
    if (namesake && namesake != &profile)
        throw EError(QStringLiteral("Profil o takiej nazwie już istnieje."));
    profile.Name = name;
    Changed(profile);
    Attach(profile, object);
}

QList<TProfileInfo> TDProfile::ListProfiles(int type, const QString &idStored) const
{
    QList<TProfileInfo> list;
    for (const TProfile &profile : FProfiles) {
        if (profile.Type == type && profile.IdStored == idStored)
            list.append({profile.Idn, profile.Name, profile.LastUsed});
    }
    std::sort(list.begin(), list.end(),
              [](const TProfileInfo &a, const TProfileInfo &b) { return CompareValues(a.Name, b.Name) < 0; });
    return list;
}

// ---- With questions

static bool AskForName(const QString &caption, QString &name)
{
    return DBScreenApp->InputQuery(caption, "Podaj nazwę:", name) && !name.trimmed().isEmpty();
}

bool TDProfile::SaveProfileAs(TProfileStored &object)
{
    QString name = object.Stored_Name;
    if (!AskForName("Zapisz profil jako...", name) || !SaveStoredAs(object, name))
        return false;
    ApplyProfiles();
    return true;
}

bool TDProfile::SaveTemplate(TProfileStored &object)
{
    QString name = "Wzorzec 1";
    if (!AskForName("Zapisz profil jako...", name))
        return false;
    if (name == DefaultProfileName) {
        DBScreenApp->ShowMessage("Nie można utworzyć wzorca o nazwie \"<domyślny>\"");
        return false;
    }
    if (!SaveCopyAs(object, name))
        return false;
    ApplyProfiles();
    return true;
}

bool TDProfile::RenameProfile(TProfileStored &object)
{
    QString name = object.Stored_Name;
    if (!AskForName("Zmiana nazwy profilu", name))
        return false;
    RenameStored(object, name);
    return true;
}

bool TDProfile::ChooseProfile(TProfileStored &object)
{
    const QList<TProfileInfo> profiles = ListProfiles(object.Stored_Type, object.Stored_IdStored);
    QStringList names;
    int current = 0;
    for (const TProfileInfo &profile : profiles) {
        if (profile.LastUsed)
            current = int(names.size());
        names.append(QString(profile.Name).replace('&', "&&"));
    }
    const int chosen = DBScreenApp->ChooseRadio("Wybierz profil...", names, current);
    if (chosen < 0)
        return false;
    object.ProfileIdn = profiles[chosen].Idn;
    return LoadById(object);
}

void TDProfile::ShowProfileDialog(TProfileStored &object)
{
    if (ProfileDialogs)
        ProfileDialogs->ShowProfile(*this, object);
}

bool TDProfile::EditProfiles(TProfileStored &object)
{
    const QString idn = ChooseTemplate(object, false);
    const TProfile *const chosen = Find(object, [&](const TProfile &profile) { return profile.Idn == idn; });
    if (chosen)
        object.SetPropsText(chosen->Text);
    return chosen;
}

void TDProfile::ManageProfiles(TProfileStored &object)
{
    ChooseTemplate(object, true);
}

/// The window works on the table itself.
QString TDProfile::ChooseTemplate(TProfileStored &object, bool manage)
{
    if (!ProfileDialogs)
        return {};
    ApplyProfiles();
    const QString idn = ProfileDialogs->ChooseTemplate(*this, object, manage);
    Reload();
    return idn;
}
