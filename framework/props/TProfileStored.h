#pragma once

#include <QString>

/// The profile everybody has; it cannot be renamed.
inline const QString DefaultProfileName = QStringLiteral("<domyślny>");

/// Something whose settings the user's profiles keep: whose they are, and one text that holds them all. The profile
/// service never looks inside the text.
class TProfileStored
{
public:
    TProfileStored() = default;
    TProfileStored(int type, const QString &idStored) : Stored_IdStored(idStored), Stored_Type(type) {}
    virtual ~TProfileStored() = default;

    /// The window, list or component whose settings these are.
    QString Stored_IdStored;
    /// The kind of settings: 200 filters, 201 columns of lists, 2201 pages of cards, 2202 preferences of lists, 4000
    /// states of controls ...
    int Stored_Type = 3000;
    /// The profile to be loaded or saved.
    QString Stored_Name = DefaultProfileName;
    /// The key of the profile they were loaded from or saved in.
    QString ProfileIdn;

    virtual QString GetPropsText() = 0;
    /// A damaged text leaves the settings as they are and is reported in the log.
    virtual void SetPropsText(const QString &text) = 0;
    /// Back to the settings the program itself had made.
    virtual void RestoreInitialProps() {}
    /// Whether the profile saved last is the one loaded next time.
    virtual bool GetSupportLastUsed() const { return true; }

    void SaveToFile(const QString &fileName);
    void LoadFromFile(const QString &fileName);
};
