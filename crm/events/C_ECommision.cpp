#include "C_ECommision.h"

#include "C_WorkCosts.h"
#include "crm/links/C_CommisionLinks.h"
#include "crm/links/C_UserLinks.h"
#include "crm/log/C_CommisionHistory.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/data/Columns.h"
#include "framework/data/Confidential.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"

/// The prefixes of the fields of the planned times, and of the actual ones.
static const QString PlannedTimes, ActualTimes = "Work_";

/// What a save has to know of a row after the row has forgotten its changes.
struct TShlEComsTaskPersist::TSavedEvent
{
    QString GUID;
    TUpdateStatus Status;
    int Kind;
    QString Parent, FormerParent;
    qint64 Moved; // seconds by which it begins later than before
    bool CostsAnew;
    std::optional<int> NewStatus;
    TCommisionChanges Changes;
};

/// Without a year it is a coming one, or the nearest of an event that has happened.
static void SetDay(TField *day, const QString &text)
{
    const QString typed = text.trimmed(), date = typed.section(u' ', 0, 0);
    const bool isPast = IsBornDone(day->DataSet()->FieldByName("Rodzaj")->AsInteger());
    const auto nearest = isPast ? ParseDate(date) : std::nullopt;
    SetPlannedDay(day, nearest ? nearest->toString(Qt::ISODate) + typed.mid(date.size()) : text);
}

/// Where it is a day, an hour would be lost.
static void SetDeadline(TField *deadline, const QString &text)
{
    const QTime hour = ParseDateTime(text).value_or(QDateTime()).time();
    if (DeadlineEndsItsDay() && hour > QTime(0, 0) && hour < QTime(23, 59))
        throw EError("Ostateczny termin to cały dzień: wpisz go bez godziny.");
    SetPlannedDay(deadline, text);
}

TShlEComsTaskPersist::TShlEComsTaskPersist(TKeyMode keyMode, TKindKey defaultKind)
    : TShlComsPersist_(keyMode, defaultKind)
{
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL = RecordSQL();
    const auto follow = [this](const QString &prefix, TTripleChange change) {
        return [=, this](TField *) { KeepInOrder(prefix, change); };
    };
    FieldDefs() = {
        Col("idn", "Id").Format("000000").ReadOnly(),
        Col("nrwewn", "Nr wewn.", 20),
        Col("Temat", "Temat", 40),
        Col("Status", "Status").OnChange([this](TField *) { FollowStatus(); }),
        Col("Priorytet", "Priorytet"),
        Col("Progress", "Postęp").Format(ProgressFormat),
        Col("StartTime", "Rozpoczęcie").OnSetText(SetDay).OnChange(follow(PlannedTimes, tcStartMoved)),
        Col("Duration", "Szac. czas").Format(HoursFormat).OnChange(follow(PlannedTimes, tcEndFromDuration)),
        Col("EndTime", "Zakończenie").OnSetText(SetDay).OnChange(follow(PlannedTimes, tcDurationFromEnd)),
        Col("DeadLine", "Ostateczny termin")
            .Format(DeadlineEndsItsDay() ? "dd.mm.yyyy" : "dd.mm.yyyy hh:nn")
            .OnSetText(SetDeadline),
        Col("Work_StartTime", "Fakt. rozpoczęcie").OnChange(follow(ActualTimes, tcStartMoved)),
        Col("Work_Duration", "Fakt. czas").Format(HoursFormat).OnChange(follow(ActualTimes, tcEndFromDuration)),
        Col("Work_EndTime", "Fakt. zakończenie").OnChange(follow(ActualTimes, tcDurationFromEnd)),
        Col("ProgressTime", "Czas jaki upłynął").Format(HoursFormat).Hidden(),
        Col("view_type", "Typ widoku").OneOf({"", "Kancelaria", "Reklamacja"}).Hidden(),
        Col("AGG_Duration", "Szac.czas całk.").Format(HoursFormat).Hidden(),
        Col("AGG_Progress", "Postęp całk.").Format(ProgressFormat).Hidden(),
        Money("Kwota", "Kwota").Hidden(),
        Money("Koszt", "Koszt").Needs(CostRights).Hidden(),
        Money("koszt_wlasny", "Koszt własny").Needs(CostRights).Hidden(),
        Money("koszt_calkowity", "Koszt całkowity").Needs(CostRights).Hidden(),
        Unseen("sprzedaz"),
        Money("sprzedaz_calkowita", "Sprzedaż").Needs(TurnoverRights).Hidden(),
        Money("kwota_zysk", "Kwota zysku").Needs(ProfitRights).Format(ProfitFormat).Hidden(),
        Col("Opoznienie", "Opóźnienie").Calculated(ftFMTBcd).Format(HoursFormat).Hidden(),
        Unseen("LabelInfo").Calculated(ftString).Size(120)};
    for (const char *const beside : {"Opis", "KeyWords", "taskorder"})
        *FieldDefs().Add() = Unseen(beside);
    // A copy has a number of its own, and is still to be done.
    for (const char *const own : {"nrwewn", "Status", "Progress", "ProgressTime", "Work_StartTime", "Work_Duration",
                                  "Work_EndTime", "Koszt", "koszt_wlasny"})
        FieldDefs()[own].NotCopied = true;
}

TSqlText TShlEComsTaskPersist::RecordSQL(const TSqlText &columns)
{
    return "SELECT C.*, (SELECT LEFT(GROUP_CONCAT(DISTINCT kontrNazwa SEPARATOR ', '), 250) FROM v_crm_clients "
           "WHERE commisionGUID = C.GUID) AS KontrahNazwa" +
           columns + " FROM crm_commisions C";
}

void TShlEComsTaskPersist::CreateExtraFields()
{
    TShlComsPersist_::CreateExtraFields();
    // The server keeps these, and changes them whenever a colleague saves a child.
    for (TField *const field :
         GetDataSet()->FieldList("AGG_StartTime;AGG_EndTime;AGG_Duration;AGG_Progress;Duration_ToDo;koszt_calkowity;"
                                 "koszt_calkowity_progress;sprzedaz;sprzedaz_calkowita;kwota_zysk;Log_memo;"
                                 "alocaltime")) {
        field->SetProviderFlags({});
        field->SetReadOnly(true);
    }
    // A moved event has its new parent before its row is written.
    FieldByName("ParentGUID")->SetProviderFlags(pfInUpdate);
}

// Opening

bool TShlEComsTaskPersist::OpenEvent(const QString &guid)
{
    return OpenForKeyWithDetails(guid, omEdit) && LocateKey(guid);
}

void TShlEComsTaskPersist::BeforeEditEvents()
{
    FComments.clear();
    TShlComsPersist_::BeforeEditEvents();
}

bool TShlEComsTaskPersist::IsOwnRecord()
{
    return KeyMode != kmList && HasRecords() && IsCommisionCreator(GetKeyValue());
}

void TShlEComsTaskPersist::AfterEditEvents()
{
    TShlComsPersist_::AfterEditEvents();
    if (HasRecords() && IsPersonalCostKind(GetRodzaj()))
        for (const auto &[column, rights] : WorkCostColumns)
            ProtectValue(*FieldByName(column), rights);
    if (!Cancelled && OpenMode() != omNew && HasRecords())
        SetReadState(GetKeyValue(), true);
}

void TShlEComsTaskPersist::AfterCloseHook()
{
    TShlComsPersist_::AfterCloseHook();
    Persons.Close();
}

// A new event

void TShlEComsTaskPersist::NewRecordHook()
{
    TShlComsPersist_::NewRecordHook();
    InitNewCommision();
}

void TShlEComsTaskPersist::InitNewCommision()
{
    constexpr int normalPriority = 4;
    const QDateTime now = QDateTime::fromSecsSinceEpoch(QDateTime::currentSecsSinceEpoch());
    TDataSet &row = *GetDataSet();
    row.SetFieldValues("GUID;Rodzaj;PodRodzaj", QVariantList{NewKeyValue(), DefaultKind.Kind, DefaultKind.SubKind});
    for (TField *const field : row.FieldList("Data;StartTime;Work_StartTime"))
        field->SetValue(now);
    for (TField *const field :
         row.FieldList("Work_Duration;Progress;www_public;source;typ;waluta;Kwota;Koszt;koszt_wlasny;koszt_calkowity"))
        field->SetValue(0);
    row["Duration"]->SetValue(QVariant::fromValue(TDecimal::FromUnits(5, 1)));
    row.SetFieldValues("Modul;Priorytet;www_tag_text", QVariantList{1, normalPriority, " "});
    const TKindInfo kind = M_CRM->Kind(DefaultKind);
    row.SetFieldValues("no_participate_in_calc_parent;no_calc_children",
                       QVariantList{int(kind.NoParticipateInCalcParent), int(kind.NoCalcChildren)});
    row["Status"]->SetValue(int(IsBornDone(DefaultKind.Kind) ? csDone : csReported));
}

// While it is changed

TTimeTriple TShlEComsTaskPersist::TimesOf(const QString &prefix) const
{
    return {FieldByName(prefix + "StartTime")->AsDateTime(), FieldByName(prefix + "EndTime")->AsDateTime(),
            FieldByName(prefix + "Duration")->AsDecimal()};
}

/// Refuses times that were changed here. Who changes something else is told nothing of how they came.
void TShlEComsTaskPersist::CheckTimes() const
{
    for (const QString &prefix : {PlannedTimes, ActualTimes}) {
        const TField *const start = FieldByName(prefix + "StartTime"), *const end = FieldByName(prefix + "EndTime");
        const bool isMoved = start->Value() != start->OldValue() || end->Value() != end->OldValue();
        if (const QString reason = WhyTimesDisagree(TimesOf(prefix)); isMoved && !reason.isEmpty())
            throw EError(reason, end->FieldName() + (start->AsDate() == end->AsDate() ? ":hh" : ""));
    }
}

TDecimal TShlEComsTaskPersist::UsualDuration() const
{
    return M_CRM->Kind({GetRodzaj(), GetPodRodzaj()}).Duration;
}

void TShlEComsTaskPersist::KeepInOrder(const QString &prefix, TTripleChange change)
{
    if (FOrderingTimes)
        return;
    const QScopedValueRollback ordering(FOrderingTimes, true);
    TField *const start = FieldByName(prefix + "StartTime"), *const end = FieldByName(prefix + "EndTime"),
                  *const duration = FieldByName(prefix + "Duration");
    // Who brings an event forward may begin with its end, which stays. So does one that he has typed before he mends
    // the beginning; from then on the event is moved.
    const QString event = GetKeyValue() + prefix;
    if (change == tcDurationFromEnd)
        FTypedEnds += event;
    else if (change == tcEndFromDuration)
        FTypedEnds -= event;
    else if (const bool isTyped = FTypedEnds.remove(event);
             FEndTypedFirst == event || (isTyped && end->AsDateTime() >= start->AsDateTime()))
        change = tcDurationFromEnd;
    TTimeTriple times = TimesOf(prefix);
    // A whole day that is given an hour to begin with lasts as long as usual.
    const auto isMidnight = [](const QDateTime &time) { return time.time() == QTime(0, 0); };
    if (change == tcStartMoved && times.Duration == 24 && isMidnight(times.End) && !isMidnight(times.Start))
        if (const TDecimal usual = UsualDuration(); usual > 0)
            times.Duration = usual;
    times = UpdateTimeTriple(times, change, HoursPerDay);
    FEndTypedFirst = times.End.isValid() && times.End < times.Start ? event : QString();
    if (times.Start != start->AsDateTime())
        start->SetValue(times.Start);
    if (times.End != end->AsDateTime())
        end->SetValue(times.End);
    if (times.Duration != duration->AsDecimal())
        duration->SetValue(QVariant::fromValue(times.Duration));
}

/// A contract or an order that is rejected is gone: its hours would count as done.
void TShlEComsTaskPersist::FollowStatus()
{
    const int status = FieldByName("Status")->AsInteger();
    TField *const progress = FieldByName("Progress");
    if (progress->AsDecimal() < 100)
        FProgress = {GetKeyValue(), progress->Value()};
    const QVariant before = FProgress.first == GetKeyValue() ? FProgress.second : progress->OldValue();
    progress->SetValue(SqlWork->GetValue({"SELECT _Progress_With_Status(?, ?, ?)", status, progress->Value(), before}));
    if ((GetRodzaj() == rzPlan || GetRodzaj() == rzOrder) && GetPodRodzaj() <= 1)
        FieldByName("deleted")->SetValue(int(status == csRejected));
}

void TShlEComsTaskPersist::SetStatus(int status)
{
    EditIfNeeded();
    FieldByName("Status")->SetValue(status);
    FollowStatus(); // also when it had that status
}

bool TShlEComsTaskPersist::ApplyChosenStatus(int status)
{
    const QScopedValueRollback chosen(FStatusChosen, true);
    EditIfNeeded();
    if (status != FieldByName("Status")->AsInteger())
        FieldByName("Status")->SetValue(status);
    return ApplyChanges();
}

void TShlEComsTaskPersist::SetPendingComment(const QString &text, TLogFlags flags)
{
    FComments[CommentKey()] = {text.trimmed(), flags};
}

bool TShlEComsTaskPersist::AddCommisionComment(const QString &text, TLogFlags flags)
{
    SetPendingComment(text, flags);
    return ApplyChanges();
}

void TShlEComsTaskPersist::SetTimeSheet()
{
    if (const auto hours = GetTimeSheetHours(GetKeyValue())) {
        EditIfNeeded();
        FieldByName("Work_Duration")->SetValue(QVariant::fromValue(*hours));
    }
}

void TShlEComsTaskPersist::CalcFieldsHook()
{
    TShlComsPersist_::CalcFieldsHook();
    const TDelay delay = DelayOf(*GetDataSet());
    GetDataSet()->SetFieldValues("Opoznienie;LabelInfo", QVariantList{QVariant::fromValue(delay.Hours), delay.Text()});
}

/// The public text of an event begins with its topic, unless somebody has given it another beginning.
static QString WithTopicHeading(const QString &text, const QString &topic)
{
    const QString heading = QString("<u><b>%1</b></u><br>").arg(topic.toHtmlEscaped());
    if (text.trimmed().isEmpty())
        return heading + "\n<br>";
    if (!text.startsWith("<u><b>"))
        return text;
    return text.contains(u'\n') ? heading + text.mid(text.indexOf(u'\n')) : heading;
}

void TShlEComsTaskPersist::BeforePostHook()
{
    TShlComsPersist_::BeforePostHook();
    CheckTimes();
    KeepDeadline();
    CompleteActualTimes();
    TDataSet &row = *GetDataSet();
    if (const QString topic = row["Temat"]->AsString(); !topic.isEmpty() && row["www_public"]->AsInteger() != 0)
        row["www_tag_text"]->SetValue(WithTopicHeading(row["www_tag_text"]->AsString(), topic));
}

/// An appointment or a task is to end in time, unless somebody has typed another day.
void TShlEComsTaskPersist::KeepDeadline()
{
    const auto ends = [](const QDateTime &deadline, const QDateTime &end) {
        return deadline == end || deadline == QDateTime(end.date(), QTime(23, 59, 59));
    };
    TField *const deadline = FieldByName("DeadLine"), *const end = FieldByName("EndTime");
    if (deadline->IsNull())
        return;
    const bool follows =
        deadline->Value() == FOwnDeadline ||
        (deadline->Value() == deadline->OldValue() && ends(deadline->AsDateTime(), end->OldValue().toDateTime()));
    if (follows && !ends(deadline->AsDateTime(), end->AsDateTime()) &&
        QList<int>{rzMeeting, rzVisit, rzTask, rzWorkTime, rzTerm}.contains(GetRodzaj()))
        deadline->SetValue(end->Value());
    if (deadline->Value() != deadline->OldValue() && DeadlineEndsItsDay())
        deadline->SetValue(QDateTime(deadline->AsDate(), QTime(23, 59, 59)));
    FOwnDeadline = ends(deadline->AsDateTime(), end->AsDateTime()) ? deadline->Value() : QVariant();
}

/// Only from letters to orders does anybody note actual times. The other kinds take place as planned, unless their time
/// sheets say otherwise. What a task has from its plan follows the plan until it is done.
void TShlEComsTaskPersist::CompleteActualTimes()
{
    TDataSet &row = *GetDataSet();
    const bool notesItsOwn = GetRodzaj() >= rzLetter && GetRodzaj() <= rzOrder;
    const TDecimal actual = row["Work_Duration"]->AsDecimal();
    const bool hasWorked = !actual.IsZero();
    const QVariant start = row["Work_StartTime"]->Value(), planned = row["StartTime"]->OldValue();
    const bool isProposed =
        start == (planned.isNull() ? row["Data"]->Value() : planned) || start == row["StartTime"]->Value();
    const auto times = [&row] {
        return QVariantList{row["GUID"]->Value(), row["Work_StartTime"]->Value(), row["Work_Duration"]->Value()};
    };
    const bool isPlan = row["Progress"]->AsDecimal() < 100 &&
                        (times() == FCopiedTimes ||
                         ((!hasWorked || actual == row["Duration"]->OldValue().value<TDecimal>()) && isProposed));
    if (notesItsOwn && !isPlan && (!start.isNull() || hasWorked))
        return;
    const auto worked = row.UpdateStatus() == usInserted ? std::nullopt : GetTimeSheetHours(GetKeyValue());
    row["Work_StartTime"]->SetValue(row["StartTime"]->Value());
    if (!notesItsOwn || hasWorked || start.isNull())
        row["Work_Duration"]->SetValue(QVariant::fromValue(worked.value_or(row["Duration"]->AsDecimal())));
    FCopiedTimes = worked ? QVariantList() : times();
}

// Saving

int TShlEComsTaskPersist::GetChangeCount() const
{
    return TShlComsPersist_::GetChangeCount() +
           int(std::ranges::count_if(FComments,
                                     [](const TPendingComment &comment) { return !comment.Text.isEmpty(); }));
}

void TShlEComsTaskPersist::CancelChanges()
{
    FComments.clear();
    TShlComsPersist_::CancelChanges();
}

/// What is typed here goes with what a colleague has saved meanwhile: his start, or his duration.
void TShlEComsTaskPersist::RefreshRecord()
{
    TShlComsPersist_::RefreshRecord();
    const auto isTyped = [this](const TField *time) { return time->Value() != time->OldValue(); };
    for (const QString &prefix : {PlannedTimes, ActualTimes})
        if (isTyped(FieldByName(prefix + "StartTime")) || isTyped(FieldByName(prefix + "Duration"))) {
            EditIfNeeded();
            KeepInOrder(prefix, tcStartMoved);
        }
}

/// What has been done for it the server keeps. Only what is planned can go with it, and the user should know.
static bool ConfirmPlannedWork(const QString &key)
{
    const auto order = SqlWork->OpenQuery(
        {"SELECT nrwewn, IF(_Order_Done(GUID) = '', _Order_Planned(GUID), '') AS Planned FROM crm_commisions "
         "WHERE GUID = ? AND Rodzaj = 12",
         key});
    const QString planned = order->IsEmpty() ? QString() : (*order)["Planned"]->AsString();
    return planned.isEmpty() ||
           DBScreenApp->AskYesNo(QString("Razem ze zleceniem \"%1\" zniknie to, co już dla niego zaplanowano:\n%2.\n"
                                         "Czy mimo to je usunąć?")
                                     .arg((*order)["nrwewn"]->AsString(), planned),
                                 false);
}

bool TShlEComsTaskPersist::CanApply()
{
    bool endsLate = false;
    QStringList gone;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const TField *const end = FieldByName("EndTime"), *const deadline = FieldByName("DeadLine");
        const bool isMoved = end->Value() != end->OldValue() || deadline->Value() != deadline->OldValue();
        endsLate |= status != usDeleted && isMoved && EndsAfterDeadline(end->AsDateTime(), deadline->AsDateTime());
        const TField *const deleted = FieldByName("deleted");
        if (status == usModified && deleted->AsInteger() == 1 && deleted->OldValue().toInt() == 0)
            gone += FieldByName("GUID")->AsString();
    });
    return TShlComsPersist_::CanApply() && std::ranges::all_of(gone, ConfirmPlannedWork) &&
           (!Interactive || !endsLate ||
            DBScreenApp->AskYesNo("Data końca zdarzenia jest późniejsza niż deadline\nProszę poprawić\n\n"
                                  "Czy mimo to zapisać?",
                                  false) ||
            RefuseFor("EndTime"));
}

TShlEComsTaskPersist::TSavedEvent TShlEComsTaskPersist::DescribeCurrentRow(TUpdateStatus status) const
{
    const TDataSet &row = *GetDataSet();
    const auto changed = [&row](const char *name) { return row[name]->Value() != row[name]->OldValue(); };
    // An own cost that somebody has typed stays until the hours change.
    const bool costsAnew = row["koszt_wlasny"]->AsDecimal().IsZero() ||
                           (!changed("koszt_wlasny") && (changed("Duration") || changed("Work_Duration")));
    const QDateTime former = status == usModified ? row["StartTime"]->OldValue().toDateTime() : QDateTime();
    return {.GUID = row["GUID"]->AsString(),
            .Status = status,
            .Kind = GetRodzaj(),
            .Parent = row["ParentGUID"]->AsString(),
            .FormerParent = status == usInserted ? QString() : row["ParentGUID"]->OldValue().toString(),
            .Moved = former.isValid() ? former.secsTo(row["StartTime"]->AsDateTime()) : 0,
            .CostsAnew = costsAnew,
            .NewStatus =
                status == usModified && changed("Status") ? std::optional(row["Status"]->AsInteger()) : std::nullopt,
            .Changes = DescribeCommisionChanges(row, status)};
}

/// The changed rows, those with a comment, and the current one when only its details are new.
QList<TShlEComsTaskPersist::TSavedEvent> TShlEComsTaskPersist::EventsToSave()
{
    QList<TSavedEvent> events;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) { events += DescribeCurrentRow(status); });
    const TDataSet &rows = *GetDataSet();
    const bool onlyRows = !HasRecords() || GetChangeCount() == GetDataSet()->ChangeCount();
    for (int row = 0; !onlyRows && row < rows.RecordCount(); ++row)
        if (rows.UpdateStatusAt(row) == usUnmodified &&
            (row == rows.RecNo() - 1 || !FComments.value(rows.ValueAt(row, rows["GUID"]).toString()).Text.isEmpty()))
            rows.ReadRow(row, [&] { events += DescribeCurrentRow(usUnmodified); });
    for (TSavedEvent &event : events) {
        const TPendingComment comment = FComments.value(event.GUID);
        event.Changes.AddComment(comment.Text, comment.Flags);
    }
    return events;
}

void TShlEComsTaskPersist::ApplyRecord()
{
    const QList<TSavedEvent> events = EventsToSave();
    if (!events.isEmpty())
        LockCommisionTree();
    for (const TSavedEvent &event : events) {
        if (event.Status == usModified && event.Parent != event.FormerParent)
            MoveCommisionLink(event.GUID, event.Parent);
        if (event.Moved != 0)
            MoveReminders(event.GUID, event.Moved); // before the links: a time typed in this card stays
        for (const TLogEntry &entry : event.Changes.Entries)
            AddLogEntry(event.GUID, entry);
    }
    TShlComsPersist_::ApplyRecord();
    for (const TSavedEvent &event : events)
        FinishSave(event);
}

void TShlEComsTaskPersist::AddPersonsTo(const QString &event)
{
    EnsureCommisionCreator(event);
}

void TShlEComsTaskPersist::FinishSave(const TSavedEvent &event)
{
    if (event.Status == usDeleted) {
        SqlWork->ExecSQL({"CALL crm_Link_Tools('Forget', ?, ?, '', '')", event.GUID, event.FormerParent});
        return CommisionsChanged({event.GUID, event.FormerParent});
    }
    if (event.Status == usInserted)
        AddPersonsTo(event.GUID);
    WriteCommisionHistory(event.GUID, event.Changes);
    if (event.CostsAnew)
        StoreOwnCost(event.Kind, event.GUID);
    if (event.Status == usInserted && !event.Parent.isEmpty())
        AddCommisionLink(event.GUID, event.Parent); // which has the sums follow
    else
        UpdateCommisionAggregates(event.GUID);
    if (event.NewStatus && (Interactive || FStatusChosen))
        SqlWork->ExecSQL({"CALL crm_CheckStatus(?, ?)", event.GUID, *event.NewStatus});
}

/// This save may have been a part of a larger save, which can still fail.
void TShlEComsTaskPersist::ApplyEnded(bool ok)
{
    if (ok) {
        const QPointer shell(this);
        TSaveScope::AfterRollback(*SqlWork->GetConnection(), [shell, comments = FComments] {
            if (shell)
                shell->FComments = comments;
        });
        TSaveScope::AfterCommit(*SqlWork->GetConnection(), [shell] {
            if (shell)
                TApplication::Safely([&] { shell->ReadSavedRows(); });
        });
        FComments.clear();
        FTypedEnds.clear();
        FProgress = {};
    }
    TShlComsPersist_::ApplyEnded(ok);
}

/// The server has added sums, history and the creator.
void TShlEComsTaskPersist::ReadSavedRows()
{
    if (KeyMode == kmList)
        RefreshRowsByKeys(ChangedKeys().All());
    RefreshRecord();
}

// One event

TShlEComsPersist::TShlEComsPersist(TKindKey defaultKind) : TShlEComsTaskPersist(kmRecord, defaultKind) {}

bool TShlEComsPersist::NewEvent(const QString &guid)
{
    const QScopedValueRollback given(FGivenKey, guid);
    return OpenForKeyWithDetails({}, omNew);
}

QVariant TShlEComsPersist::NewKeyValue()
{
    return FGivenKey.isEmpty() ? TShlEComsTaskPersist::NewKeyValue() : FGivenKey;
}

void TShlEComsPersist::InitNewCommision()
{
    TShlEComsTaskPersist::InitNewCommision();
    GetDataSet()->SetFieldValues("Temat;Opis", QVariantList{".", "."});
}
