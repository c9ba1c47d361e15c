#pragma once

#include "C_CommisionTimes.h"
#include "C_Commisions.h"
#include "crm/links/C_UserLinks.h"
#include "crm/log/C_ComsLog.h"

/// Base of the shells that change events. It keeps their times in order, and one save writes all of this: the rows,
/// their places in the tree, their persons, the other details, log and history, costs, and the sums of all ancestors.
///
/// To put an event under another, set its ParentGUID. A record that shares an event's key, such as that of a contract,
/// is an ordinary detail. Every SELECT reads C.* of crm_commisions C.
class TShlEComsTaskPersist : public TShlComsPersist_
{
    Q_OBJECT
public:
    /// Who makes an event is linked to it as its creator, unless another is.
    TEcrm_usr_linksShell Persons{this};
    int HoursPerDay = 24;

    /// False when there is no such event, or it may not be opened. From now on the user has read it.
    bool OpenEvent(const QString &guid);

    // The current row
    /// Rejecting a contract or an order also marks it deleted, any other status brings it back.
    void SetStatus(int status);
    /// Goes into log and history with the next save, for which it is change enough.
    void SetPendingComment(const QString &text, TLogFlags flags = {});
    QString PendingComment() const { return FComments.value(CommentKey()).Text; }
    TLogFlags PendingCommentFlags() const { return FComments.value(CommentKey()).Flags; }
    /// Adds a comment to the event and saves it at once.
    bool AddCommisionComment(const QString &text, TLogFlags flags = {});
    /// The hours of its time sheets become its actual duration.
    void SetTimeSheet();
    /// Saves a status that the user has chosen. Like the save of a card, it raises when the children put another in
    /// its place.
    bool ApplyChosenStatus(int status);

    int GetChangeCount() const override;
    void CancelChanges() override;
    void RefreshRecord() override;

protected:
    TShlEComsTaskPersist(TKeyMode keyMode, TKindKey defaultKind);

    /// Events with the names of those whom they are for, and further columns, each behind a comma.
    static TSqlText RecordSQL(const TSqlText &columns = {});
    /// The values of a new row.
    virtual void InitNewCommision();
    /// To a new event that has just been written: its own cost is theirs.
    virtual void AddPersonsTo(const QString &event);

    void CreateExtraFields() override;
    void BeforeEditEvents() override;
    /// Whether the user has made the event.
    bool IsOwnRecord() override;
    void AfterEditEvents() override;
    void CalcFieldsHook() override;
    void NewRecordHook() override;
    /// In hours
    virtual TDecimal UsualDuration() const;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;
    void AfterCloseHook() override;

private:
    struct TSavedEvent;
    struct TPendingComment
    {
        QString Text;
        TLogFlags Flags;
    };

    /// The planned or the actual ones, by the prefix of their fields.
    TTimeTriple TimesOf(const QString &prefix) const;
    void CheckTimes() const;
    void KeepInOrder(const QString &prefix, TTripleChange change);
    void FollowStatus();
    void KeepDeadline();
    void CompleteActualTimes();
    QList<TSavedEvent> EventsToSave();
    TSavedEvent DescribeCurrentRow(TUpdateStatus status) const;
    void FinishSave(const TSavedEvent &event);
    void ReadSavedRows();

    QString CommentKey() const { return HasRecords() ? GetKeyValue() : QString(); }

    QHash<QString, TPendingComment> FComments; // by event
    QVariantList FCopiedTimes;                 // the event, and the actual times that its last post took from the plan
    QVariant FOwnDeadline;                     // the end of the event, when it was last posted
    bool FOrderingTimes = false, FStatusChosen = false;
    QString FEndTypedFirst; // the event, and which of its times
    QSet<QString> FTypedEnds;
    std::pair<QString, QVariant> FProgress; // of the event, before it was done
};

/// One event of any kind.
///
///     TShlEComsPersist event(SubOrderKind);
///     event.NewEvent();
///     event["Temat"]->SetValue("Słupy");
///     event["ParentGUID"]->SetValue(order);
///     event.Persons.AddPerson(foreman, plResponsible);
///     event.ApplyChanges();
class TShlEComsPersist : public TShlEComsTaskPersist
{
    Q_OBJECT
public:
    explicit TShlEComsPersist(TKindKey defaultKind = {rzRequest});

    /// Begins an event of the default kind. It has its key from the start, and for good: a new one, or that of the
    /// record which it goes with.
    bool NewEvent(const QString &guid = {});

protected:
    QVariant NewKeyValue() override;
    void InitNewCommision() override;

private:
    QString FGivenKey;
};
