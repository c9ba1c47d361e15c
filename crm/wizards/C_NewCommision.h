#pragma once

#include "crm/contracts/C_EKontraktyZlecenia.h"

/// What is known of a new event before anybody is asked.
struct TInitCommsFlags
{
    int Kind = rzRequest; // proposed
    TKindSet AllowedKinds = AllCommisionKinds();
    /// Gives its topic, description, number and persons, in place of those below.
    QString ParentGUID;
    bool NoParent = false; // and nothing more: the event does not stand under it
    /// A template, which settles the kind.
    QString SzablonGUID;
    bool AsNote = false; // only a text is asked for, whose first line is the topic
    QString Temat, Opis, nrwewn;
    QDateTime Data, StartTime, EndTime;
    QString OsobaGUID; // who has reported it
    QString KontrGUID; // proposed
    QString GUID;      // of an event that comes from outside with a key of its own
};

/// A stage of a plan, or a task of a request.
struct TNewElement
{
    QString Temat, Opis;
    std::optional<int> Day = {}; // the only one of the whole's that it takes, counted from 0
};

/// A new event while it is being put together. One save writes it with its persons, its cost order and its elements.
class TShlENewCommision : public TShellEKontraktyZlecenia
{
    Q_OBJECT
public:
    explicit TShlENewCommision(const TInitCommsFlags &init);

    const TInitCommsFlags Init;
    /// The contractor chosen, and who stands for him; both empty for none. Where nobody does, a save finds somebody.
    QString Contractor, ContractorPerson;
    bool AsksContractor = false; // then the event has no other client
    QList<TNewElement> Elements;

    /// With the duration and the options that the company has given that kind.
    void SetKind(TKindKey kind);
    /// In place of those proposed or typed before.
    void SetTimes(const QDateTime &start, const QDateTime &end);
    bool IsNote() const { return Init.AsNote || GetRodzaj() == rzNote; }
    /// Takes what the caller has not given. An empty key is no template.
    void UseTemplate(const QString &key);
    /// The user, who has reported it, and the persons of its parent and its template. Those proposed for another
    /// template or client go.
    void AddDefaultPersons();
    /// Those of a client in whose place another one was chosen, whoever has added them; false when there are none.
    bool DropPersonsOf(const QString &client);
    bool Save();

protected:
    TDecimal UsualDuration() const override;
    void BeforePostHook() override;
    void ApplyRecord() override;

private:
    void TakeFromParent();
    void ProposeDuration(const QVariant &hours);
    void TakeText(const QString &name, const QString &text);
    void Propose(const QString &person, int level, const QString &contractor = {});
    void AddPersonsOf(const QString &event);
    void AddClient();
    void MarkInCalendar();
    void TakeBack(qsizetype proposed);
    void SaveElement(const TNewElement &element, int number);

    QString FTemplate, FParentNumber;
    QVariant FProposedDuration;
    QVariant FDeadlineOfEnd; // nobody has typed another one
    QHash<QString, QString> FTextsOfTemplate;
    QList<std::pair<QString, int>> FProposed;
};
