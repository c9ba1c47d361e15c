#pragma once

#include "framework/data/TDBAppShellModify.h"

class TChoiceOsoby;
class TShlComsPersist_;

// The persons and groups of an event, crm_usr_links, each on a level (TPersonLevel). Without a link nobody sees an
// event; one to a group holds for all its members. The performers of meetings, visits and terms have them in their
// calendars, however they were linked.

/// At once and without a word in the log, unless he is linked on that level already.
void AddCommisionUserLink(const QString &event, const QString &person, int level, int linkType = 0);
/// Links the user as its creator, unless it has one.
void EnsureCommisionCreator(const QString &event);

/// Everybody's, by as much as the event has been moved.
void MoveReminders(const QString &event, qint64 seconds);

/// The user has made it: for who may change only his own events.
bool IsCommisionCreator(const QString &event);

/// What a level is called whatever the kind, and its short code in lists: "ODP".
QString PersonLevelCaption(int level);
QString PersonLevelCode(int level);

/// The links of one record on all levels, changed in memory. It opens when it is first needed.
class TUser_linksShellPersist : public TDBAppShellModify
{
    Q_OBJECT
public:
    TUser_linksShellPersist();

    /// The type of new links.
    int LinkType = 0;

    /// Whose links they are. As a detail it needs no telling: they are those of its master's current row.
    void SetEventGUID(const QString &event);
    QString EventGUID() const;
    virtual QString GetLevelName(int level) const { return PersonLevelCaption(level); }

    QStringList PersonsOf(int level);
    /// With his hourly rate and his contractor, or the one that he stands for here. Nobody stands on a level twice.
    void AddPerson(const QString &person, int level, const QString &contractor = {});
    /// Gives the current link to another.
    void ReplacePerson(const QString &person);
    /// Links these persons and nobody else. Those who stay keep their rates and reminders.
    void SetPersons(int level, const QStringList &persons);

    // Every level that the choice has
    void LoadChoiceOsoby(TChoiceOsoby &choice);
    void ApplyChoiceOsoby(TChoiceOsoby &choice);

    /// Goes to that link of the event.
    bool LocatePerson(const QString &person, int level);
    /// The place of the user's own link that carries his reminder; without one that on the lowest level. -1 when he has
    /// to do with the event through a group alone.
    int OwnRow();
    /// By any of his own links on that event. Setting it changes all of them.
    bool IsInOwnCalendar();
    void SetInOwnCalendar(bool shown);

protected:
    TSqlText GetDefaultSQL() override;
    void CreateExtraFields() override;
    void NewRecordHook() override;
    /// Whether a new link on that level shows the record in the person's calendar.
    virtual bool IsInCalendar(int /*level*/) const { return false; }

private:
    QList<int> OwnRows();
    void FillFromPerson(const QString &person, const QString &contractor = {});

    QString FEvent;
};

/// The persons of the events in an edit shell. A save notes in the log who came and went, and has the cost follow.
class TEcrm_usr_linksShell : public TUser_linksShellPersist
{
    Q_OBJECT
public:
    explicit TEcrm_usr_linksShell(TShlComsPersist_ *events);

    /// As the kind of the event calls it.
    QString GetLevelName(int level) const override;
    bool IsInCalendar(int level) const override;

protected:
    void ApplyRecord() override;

private:
    int EventKind() const;

    TShlComsPersist_ *const FEvents;
};

/// The one link that carries the user's reminder of an event: his own, on the lowest level.
class TEcrm_usr_linksAlertShell : public TUser_linksShellPersist
{
    Q_OBJECT
protected:
    TSqlText GetDefaultSQL() override;
};
