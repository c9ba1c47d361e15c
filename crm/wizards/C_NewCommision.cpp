#include "C_NewCommision.h"

#include "C_PlanElements.h"
#include "crm/links/C_CommisionLinks.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/offers/C_EventOrders.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"

static const TSetting<bool> TopicNamesParent("CRM", "Opis_zdarzenia_podleglego_z_id", true);
static const TSetting<bool> DescriptionFromParent("CRM", "Opis_zdarzenia_podleglego_z_ojca", true);
static const TSetting<bool> UserReports("", "CRM_init_user_jako_zglaszajacy", true);
static const TSetting<bool> ClientOnlyWhenMissing("", "CRM_dodawaj_zglaszajacego_tylko_gdy_brak", false);
static const TSetting<bool> UserReportsForOwnFirm("", "CRM_user_zglasz_tylko_poza_nasza_firme", false);

TShlENewCommision::TShlENewCommision(const TInitCommsFlags &init) : TShellEKontraktyZlecenia({rzRequest}), Init(init)
{
    NewEvent(init.GUID);
    FProposedDuration = FieldByName("Duration")->Value();
    for (const auto &[field, text] : {std::pair{"Temat", init.Temat}, {"Opis", init.Opis}, {"nrwewn", init.nrwewn}})
        if (!text.isEmpty())
            FieldByName(field)->SetValue(text);
    if (init.Data.isValid())
        FieldByName("Data")->SetValue(init.Data);
    if (init.StartTime.isValid())
        SetTimes(init.StartTime, init.EndTime);
    TakeFromParent();
}

void TShlENewCommision::TakeFromParent()
{
    const QVariantList parent =
        SqlWork->GetRowValues({"SELECT IDN, Temat, Opis, nrwewn FROM crm_commisions WHERE GUID = ?", Init.ParentGUID});
    if (parent.isEmpty())
        return;
    const QString topic = parent[1].toString();
    FParentNumber = parent[3].toString();
    GetDataSet()->SetFieldValues(
        "Temat;Opis;nrwewn;ParentGUID",
        QVariantList{
            TopicNamesParent() ? QString("Dot.zd Id=%1 \"%2\"").arg(parent[0].toString(), topic).left(255) : topic,
            DescriptionFromParent() ? parent[2] : ".", FParentNumber, Init.NoParent ? QString() : Init.ParentGUID});
}

void TShlENewCommision::SetTimes(const QDateTime &start, const QDateTime &end)
{
    EditIfNeeded();
    GetDataSet()->SetFieldValues("EndTime;StartTime", QVariantList{end, start}); // an end that comes last would stay
    FProposedDuration = FieldByName("Duration")->Value();
}

/// The duration of its kind or template, unless the event was drawn in the calendar or somebody has typed another.
void TShlENewCommision::ProposeDuration(const QVariant &hours)
{
    TField *const duration = FieldByName("Duration");
    if (Init.StartTime.isValid() || duration->Value() != FProposedDuration)
        return;
    duration->SetValue(hours);
    FProposedDuration = duration->Value();
}

/// The template's, if there is one.
TDecimal TShlENewCommision::UsualDuration() const
{
    const TDecimal hours = SqlWork->GetFloatValue({"SELECT Duration FROM crm_commisions WHERE GUID = ?", FTemplate});
    return hours > 0 ? hours : TShlEComsTaskPersist::UsualDuration();
}

void TShlENewCommision::SetKind(TKindKey kind)
{
    UseTemplate({});
    EditIfNeeded();
    GetDataSet()->SetFieldValues("Rodzaj;PodRodzaj", QVariantList{kind.Kind, kind.SubKind});
    const TKindInfo info = M_CRM->Kind(kind);
    GetDataSet()->SetFieldValues("no_participate_in_calc_parent;no_calc_children",
                                 QVariantList{int(info.NoParticipateInCalcParent), int(info.NoCalcChildren)});
    ProposeDuration(QVariant::fromValue(info.Duration));
    // No two cost orders have one number.
    if (TField *const number = FieldByName("nrwewn"); CostOrder() && number->AsString() == FParentNumber)
        number->SetValue(QString());
}

void TShlENewCommision::UseTemplate(const QString &key)
{
    if (key == FTemplate)
        return;
    QVariantList values = SqlWork->GetRowValues(
        {"SELECT C.Temat, C.Opis, C.Duration, C.view_type FROM crm_commisions C WHERE C.GUID = ?", key});
    const QString found = values.isEmpty() ? QString() : key;
    if (std::exchange(FTemplate, found) == found)
        return;
    if (values.isEmpty())
        values = {".", ".", QVariant::fromValue(M_CRM->Kind(GetKind()).Duration), 0};
    EditIfNeeded();
    if (Init.Temat.isEmpty())
        TakeText("Temat", values[0].toString());
    if (Init.Opis.isEmpty())
        TakeText("Opis", values[1].toString());
    ProposeDuration(values[2]);
    FieldByName("view_type")->SetValue(values[3]);
}

/// In place of the former template's. What somebody has typed stays.
void TShlENewCommision::TakeText(const QString &name, const QString &text)
{
    TField *const field = FieldByName(name);
    QString &former = FTextsOfTemplate[name];
    if (Init.ParentGUID.isEmpty() && QStringList{"", ".", former}.contains(field->AsString()))
        field->SetValue(former = text);
}

// Persons

void TShlENewCommision::AddDefaultPersons()
{
    TakeBack(0);
    Propose(User->GetUserGUID(), plCreator);
    if (const QString reporter = UserReports() ? User->GetUserGUID() : Init.OsobaGUID; !reporter.isEmpty())
        Propose(reporter, plClient);
    AddPersonsOf(Init.ParentGUID);
    AddPersonsOf(FTemplate);
}

bool TShlENewCommision::DropPersonsOf(const QString &client)
{
    if (client.isEmpty() || client == GetPersonContractor(User->GetUserGUID())) // those are colleagues
        return false;
    bool dropped = false;
    Persons.OpenIfClosed();
    ForEachRow(*Persons.GetDataSet(), [&] {
        if (Persons["KontrGUID"]->AsString() != client)
            return;
        Persons.GetDataSet()->Delete();
        dropped = true;
    });
    return dropped;
}

/// Takes back the persons proposed after so many.
void TShlENewCommision::TakeBack(qsizetype proposed)
{
    while (FProposed.size() > proposed)
        if (const auto [person, level] = FProposed.takeLast(); Persons.LocatePerson(person, level))
            Persons.GetDataSet()->Delete();
}

void TShlENewCommision::Propose(const QString &person, int level, const QString &contractor)
{
    if (person.isEmpty() || Persons.LocatePerson(person, level))
        return;
    Persons.AddPerson(person, level, contractor);
    FProposed.append({person, level});
}

/// A template may name roles instead of persons. One that nobody stands for is left out, and so are people of another
/// client than the one chosen: he would get letters about this one. Who has changed firms since stands for the former
/// one here as well.
void TShlENewCommision::AddPersonsOf(const QString &event)
{
    const auto links = SqlWork->OpenQuery({"SELECT L.Poziom, L.Osoba, L.KontrGUID, C.template_osoba "
                                           "FROM crm_usr_links L JOIN crm_commisions C ON C.GUID = L.commisionGUID "
                                           "WHERE L.commisionGUID = ? AND L.Poziom > 0 AND L.Poziom < 5 ORDER BY L.idn",
                                           event});
    const QString own = GetPersonContractor(User->GetUserGUID());
    for (TDataSet &link = *links; !link.Eof(); link.Next()) {
        const QHash<QString, QString> roles{{"[ZALOGOWANY]", User->GetUserGUID()},
                                            {"[KONTRAHENT]", ContractorPerson},
                                            {"[WŁAŚCICIEL SZABL.]", link["template_osoba"]->AsString()}};
        const QString firm = link["KontrGUID"]->AsString(), named = link["Osoba"]->AsString();
        const int level = link["Poziom"]->AsInteger();
        if (AsksContractor && level == plClient && !QStringList{"", Contractor, own}.contains(firm))
            continue;
        if (const QString person = roles.value(named, named); !person.isEmpty())
            Propose(person, level, firm);
    }
}

void TShlENewCommision::AddClient()
{
    if (Contractor.isEmpty() || (ClientOnlyWhenMissing() && !Persons.PersonsOf(plClient).isEmpty()))
        return;
    const QString user = User->GetUserGUID(),
                  person = ContractorPerson.isEmpty() ? CreateRepresentative(Contractor) : ContractorPerson;
    const bool isOwnFirm = UserReports() && UserReportsForOwnFirm() && GetPersonContractor(user) == Contractor;
    Propose(isOwnFirm ? user : person, plClient);
}

/// Where nobody else carries out a task, whoever is responsible does.
static QStringList PerformersToAdd(TUser_linksShellPersist &persons, int kind)
{
    return kind == rzTask && persons.PersonsOf(plPerformer).isEmpty() ? persons.PersonsOf(plResponsible)
                                                                      : QStringList();
}

/// What somebody has drawn there, or what he arranges and nobody else carries out, stands in his own calendar.
void TShlENewCommision::MarkInCalendar()
{
    const bool isOnlyHis = Persons.IsInCalendar(plResponsible) && Persons.PersonsOf(plResponsible).isEmpty() &&
                           Persons.PersonsOf(plPerformer).isEmpty();
    if (!Persons.LocatePerson(User->GetUserGUID(), plCreator))
        return;
    Persons.EditIfNeeded();
    Persons["w_terminarzu"]->SetValue(int(isOnlyHis || Init.EndTime.isValid() || Persons.IsInCalendar(plCreator)));
    Persons.Post();
}

// Saving

void TShlENewCommision::BeforePostHook()
{
    TField *const end = FieldByName("EndTime"), *const deadline = FieldByName("DeadLine");
    const bool follows = deadline->IsNull() || deadline->Value() == FDeadlineOfEnd;
    if (follows && (deadline->IsNull() || end->AsDateTime() > deadline->AsDateTime()))
        deadline->SetValue(end->Value());
    TShellEKontraktyZlecenia::BeforePostHook();
    FDeadlineOfEnd = follows ? deadline->Value() : QVariant();
}

bool TShlENewCommision::Save()
{
    const bool bornDone = IsBornDone(GetRodzaj());
    EditIfNeeded();
    GetDataSet()->SetFieldValues("Status;Progress", QVariantList{bornDone ? csDone : csReported, bornDone ? 100 : 0});
    if (bornDone || Init.AsNote)
        FieldByName("Duration")->SetValue(0);
    if (IsNote())
        FieldByName("Temat")->SetValue(TopicOfNote(FieldByName("Opis")->AsString()));
    // Only some kinds are asked for these; what was answered for another one doesn't count.
    if (!CostOrder())
        FieldByName("nrwewn")->SetValue(FParentNumber.isEmpty() ? Init.nrwewn : FParentNumber);
    if (GetKind() != OfferKind)
        FieldByName("waluta")->SetValue(0);
    FieldByName("Work_StartTime")->SetValue(FieldByName("StartTime")->Value());
    Post();
    MarkInCalendar();
    // Refused, it may still become another client's.
    const qsizetype proposed = FProposed.size();
    bool saved = false;
    const auto refused = qScopeGuard([&] {
        if (!saved)
            TakeBack(proposed);
    });
    for (const QString &person : PerformersToAdd(Persons, GetRodzaj()))
        Propose(person, plPerformer);
    TSaveScope save(*SqlWork->GetConnection());
    AddClient();
    BeginCostOrder(Contractor);
    saved = ApplyChanges();
    if (saved)
        save.Commit();
    return saved;
}

void TShlENewCommision::ApplyRecord()
{
    TShellEKontraktyZlecenia::ApplyRecord();
    SetReadState(GetKeyValue(), true);
    for (int i = 0; i < Elements.size(); ++i)
        SaveElement(Elements[i], i + 1);
    // An offer goes by the number of its order document.
    if (const QString number = PrepareEventOrder(GetKeyValue(), Contractor); !number.isEmpty())
        SqlWork->ExecSQL(
            {"UPDATE crm_commisions SET nrwewn = ? WHERE GUID = ? AND nrwewn = ''", number, GetKeyValue()});
}

/// The element has the times and the persons of the whole, but for one that has a day of its own.
void TShlENewCommision::SaveElement(const TNewElement &element, int number)
{
    TShlEComsPersist part({GetRodzaj() == rzPlan ? rzStage : rzTask});
    part.NewEvent();
    const QString times = "Data;StartTime;Duration;DeadLine;Work_StartTime";
    CopyFieldValuesByLists(GetDataSet(), part.GetDataSet(), times, times);
    const QDateTime start = FieldByName("StartTime")->AsDateTime(), end = FieldByName("EndTime")->AsDateTime();
    if (element.Day && start.time() < end.time()) {
        const QDateTime begins = start.addDays(*element.Day);
        part.GetDataSet()->SetFieldValues("StartTime;EndTime;Work_StartTime",
                                          QVariantList{begins, QDateTime(begins.date(), end.time()), begins});
    }
    part.GetDataSet()->SetFieldValues("ParentGUID;Temat;Opis",
                                      QVariantList{GetKeyValue(), element.Temat.left(255), element.Opis});
    ReadEachRow(*Persons.GetDataSet(), [&] {
        part.Persons.AddPerson(Persons["osoba"]->AsString(), Persons["poziom"]->AsInteger(),
                               Persons["KontrGUID"]->AsString());
    });
    for (const QString &person : PerformersToAdd(part.Persons, part.GetRodzaj()))
        part.Persons.AddPerson(person, plPerformer);
    part.ApplyChanges();
    AddCommisionLink(part.GetKeyValue(), GetKeyValue(), PartLinkType, number);
}
