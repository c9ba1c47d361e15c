#include "C_UserLinks.h"

#include "crm/events/C_Commisions.h"
#include "crm/log/C_ComsLog.h"
#include "crm/reminders/C_Reminders.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/persons/C_Osoby.h"

void AddCommisionUserLink(const QString &event, const QString &person, int level, int linkType)
{
    SqlWork->ExecSQL({"DO crm_Insert_crm_usr_links(?, ?, ?, ?)", event, person, level, linkType});
}

void EnsureCommisionCreator(const QString &event)
{
    const TSqlText creators{"SELECT COUNT(*) FROM crm_usr_links WHERE commisionGUID = ? AND poziom = ?", event,
                            int(plCreator)};
    if (SqlWork->GetIntegerValue(creators) == 0)
        AddCommisionUserLink(event, User->GetUserGUID(), plCreator);
}

void MoveReminders(const QString &event, qint64 seconds)
{
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET AlertAt = AlertAt + INTERVAL ? SECOND "
                      "WHERE commisionGUID = ? AND Alert IN (?, ?)",
                      seconds, event, int(alScreen), int(alMail)});
}

bool IsCommisionCreator(const QString &event)
{
    return SqlWork->GetIntegerValue(
               {"SELECT COUNT(*) FROM crm_usr_links WHERE commisionGUID = ? AND osoba = ? AND poziom = ?", event,
                User->GetUserGUID(), int(plCreator)}) > 0;
}

QString PersonLevelCaption(int level)
{
    static const QStringList captions = {"Przyjmujący", "Odpowiedzialni (np.rozlicza innych) ",
                                         "Wykonują/zainteresowani/zaprosz.na spotk.", "Do wiadomości (związani)",
                                         "Klient, zgłosił, postulował"};
    return captions.value(level);
}

QString PersonLevelCode(int level)
{
    static const QStringList codes = {"WŁ", "ODP", "WYK", "CC", "KL+ZG"};
    return codes.value(level);
}

// The links of a record

TUser_linksShellPersist::TUser_linksShellPersist()
{
    SetupShell(kmList, "cl", "idn");
    Permissions |= spDelete;
    GetDataSet()->SetTempKeys(true, "idn");
    FieldDefs() = {Col("NazwiskoImie", "Osoba...", 26).ReadOnly(),
                   Col("KontrahNazwa", "Kontrahent", 24).ReadOnly(),
                   Col("nazwa_dzialu", "Dział", 16).ReadOnly(),
                   Col("KontrahSymbol", "Symbol kontrah.", 10).ReadOnly().Hidden(),
                   Col("w_terminarzu", "W terminarzu?", 10).OneOf({" ", "Terminarz"}).Hidden(),
                   Col("stawka_h", "Stawka", 10).Format("###,##0.00\"/h\"").Hidden(),
                   Percent("wydajnosc", "Wydajność").Hidden(),
                   Col("Alert_Tryb", "Typ alertu").Hidden()};
}

/// Whoever is invited with a group and has taken the event out of his own calendar is marked as that.
TSqlText TUser_linksShellPersist::GetDefaultSQL()
{
    QVariantList events{EventGUID()};
    if (const auto *const master = GetMasterShell(); master && master->HasRecords()) {
        TArrayIN keys;
        keys.AddFieldValues(*master->GetDataSet(), master->KeyFieldName);
        events += keys.Values();
    }
    return {
        "SELECT cl.idn, cl.commisionGUID, cl.osoba, cl.poziom, cl.stan, cl.typ, cl.Alert, cl.Alert_Tryb, "
        "cl.AlertAt, cl.w_terminarzu, cl.wydajnosc, cl.stawka_h, cl.KontrGUID, IFNULL(o.rodzaj, 1) AS Rodzaj, "
        "o.nazwa_dzialu, CONCAT(IFNULL(TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)), cl.osoba), "
        "IF(cl.w_terminarzu = 0 AND EXISTS (SELECT 1 FROM crm_usr_links w JOIN grupy_osob g ON g.grupaGUID = w.osoba "
        "WHERE w.commisionGUID = cl.commisionGUID AND w.poziom = cl.poziom AND w.w_terminarzu = 1 "
        "AND w.osoba <> cl.osoba AND g.osobaGUID = cl.osoba), ' (poza terminarzem)', '')) AS NazwiskoImie, "
        "K.Symbol AS KontrahSymbol, K.nazwa AS KontrahNazwa "
        "FROM crm_usr_links cl LEFT JOIN osoby o ON o.GUID = cl.osoba LEFT JOIN kontrah K ON K.GUID = cl.KontrGUID "
        "WHERE cl.commisionGUID IN (?) ORDER BY cl.poziom, cl.idn",
        QVariant(events)};
}

void TUser_linksShellPersist::CreateExtraFields()
{
    TDBAppShellModify::CreateExtraFields();
    // That somebody has read the event or put off his reminder meanwhile is no reason to refuse a save.
    for (TField *const field : GetDataSet()->FieldList("stan;Alert;Alert_Tryb;AlertAt"))
        field->SetProviderFlags(pfInUpdate);
}

void TUser_linksShellPersist::SetEventGUID(const QString &event)
{
    FEvent = event;
    Close();
    Reopen();
}

QString TUser_linksShellPersist::EventGUID() const
{
    return GetMasterShell() ? GetMasterShell()->KeyValue().toString() : FEvent;
}

void TUser_linksShellPersist::NewRecordHook()
{
    GetDataSet()->SetFieldValues("commisionGUID;typ;wydajnosc", QVariantList{EventGUID(), LinkType, 100});
    TDBAppShellModify::NewRecordHook();
}

bool TUser_linksShellPersist::LocatePerson(const QString &person, int level)
{
    OpenIfClosed();
    return Locate("commisionGUID;osoba;poziom", QVariantList{EventGUID(), person, level});
}

QList<int> TUser_linksShellPersist::OwnRows()
{
    OpenIfClosed();
    const TDataSet &links = *GetDataSet();
    QList<int> own;
    for (int row = 0; row < links.RecordCount(); ++row)
        if (links.ValueAt(row, links["commisionGUID"]) == EventGUID() &&
            links.ValueAt(row, links["osoba"]) == User->GetUserGUID())
            own += row;
    return own;
}

int TUser_linksShellPersist::OwnRow()
{
    const QList<int> own = OwnRows();
    const TDataSet &links = *GetDataSet();
    const auto first = std::ranges::min_element(own, {}, [&](int row) {
        return std::pair(links.ValueAt(row, links["Alert"]).toInt() == alNone,
                         links.ValueAt(row, links["poziom"]).toInt());
    });
    return first == own.end() ? -1 : *first;
}

bool TUser_linksShellPersist::IsInOwnCalendar()
{
    const QList<int> own = OwnRows();
    const TDataSet &links = *GetDataSet();
    return std::ranges::any_of(own, [&](int row) { return links.ValueAt(row, links["w_terminarzu"]).toInt() != 0; });
}

void TUser_linksShellPersist::SetInOwnCalendar(bool shown)
{
    for (const int row : OwnRows()) {
        GetDataSet()->SetRecNo(row + 1);
        EditIfNeeded();
        FieldByName("w_terminarzu")->SetValue(int(shown));
        Post();
    }
}

QStringList TUser_linksShellPersist::PersonsOf(int level)
{
    OpenIfClosed();
    const TDataSet &links = *GetDataSet();
    QStringList persons;
    for (int row = 0; row < links.RecordCount(); ++row)
        if (links.ValueAt(row, links["commisionGUID"]) == EventGUID() && links.ValueAt(row, links["poziom"]) == level)
            persons += links.ValueAt(row, links["osoba"]).toString();
    persons.removeAll(QString());
    return persons;
}

/// In a template "[KONTRAHENT]" and the like stand for somebody who is not known yet.
void TUser_linksShellPersist::FillFromPerson(const QString &person, const QString &contractor)
{
    const TPersonInfo info = GetPersonInfo(person, contractor).value_or(TPersonInfo{.FullName = person, .Kind = 1});
    GetDataSet()->SetFieldValues(
        "osoba;stan;NazwiskoImie;nazwa_dzialu;Rodzaj;stawka_h;KontrGUID;KontrahNazwa;KontrahSymbol",
        QVariantList{person, int(person == User->GetUserGUID()), info.FullName, info.Department, info.Kind,
                     QVariant::fromValue(info.HourlyRate), info.ContractorKey, info.ContractorName,
                     info.ContractorSymbol});
    Post();
}

void TUser_linksShellPersist::AddPerson(const QString &person, int level, const QString &contractor)
{
    if (person.isEmpty() || LocatePerson(person, level))
        return;
    GetDataSet()->Append();
    GetDataSet()->SetFieldValues("poziom;w_terminarzu", QVariantList{level, int(IsInCalendar(level))});
    FillFromPerson(person, contractor);
}

void TUser_linksShellPersist::ReplacePerson(const QString &person)
{
    if (!HasRecords() || person == FieldByName("osoba")->AsString())
        return;
    if (PersonsOf(FieldByName("poziom")->AsInteger()).contains(person))
        return GetDataSet()->Delete();
    EditIfNeeded();
    FillFromPerson(person);
}

void TUser_linksShellPersist::SetPersons(int level, const QStringList &persons)
{
    for (const QString &linked : PersonsOf(level))
        if (!persons.contains(linked) && LocatePerson(linked, level))
            GetDataSet()->Delete();
    for (const QString &person : persons)
        AddPerson(person, level);
}

void TUser_linksShellPersist::LoadChoiceOsoby(TChoiceOsoby &choice)
{
    for (TOsobaPoziomItem &item : choice) {
        item.Caption = GetLevelName(item.Level);
        item.Keys.Clear();
        item.Keys.AddValues(QVariant(PersonsOf(item.Level)).toList());
    }
}

void TUser_linksShellPersist::ApplyChoiceOsoby(TChoiceOsoby &choice)
{
    for (const TOsobaPoziomItem &item : choice)
        SetPersons(item.Level, QVariant(item.Keys.Values()).toStringList());
}

// Those of events

TEcrm_usr_linksShell::TEcrm_usr_linksShell(TShlComsPersist_ *events) : FEvents(events)
{
    SetMasterShell(events);
}

int TEcrm_usr_linksShell::EventKind() const
{
    return FEvents->HasRecords() ? FEvents->GetRodzaj() : FEvents->DefaultKind.Kind;
}

QString TEcrm_usr_linksShell::GetLevelName(int level) const
{
    return level >= 0 && level < PersonLevelCount ? KindDefinition(EventKind()).LevelNames[level] : QString();
}

bool TEcrm_usr_linksShell::IsInCalendar(int level) const
{
    return SqlWork->GetIntegerValue({"SELECT _Is_In_Calendar(?, ?)", EventKind(), level}) != 0;
}

/// Who stands on each level, as the log shows it. Groups are bold.
static QString SnapshotPersons(const QString &event, int kind)
{
    const auto links = SqlWork->OpenClientDataSet(
        {"SELECT u.poziom, o.rodzaj, TRIM(CONCAT(o.Nazwisko, ' ', o.Imie1)) AS osoba FROM crm_usr_links u "
         "JOIN osoby o ON o.GUID = u.osoba WHERE u.commisionGUID = ? AND u.poziom BETWEEN ? AND ? ORDER BY 3",
         event, int(plResponsible), int(plClient)});
    std::map<int, QStringList> levels;
    for (; !links->Eof(); links->Next()) {
        const QString name = (*links)["osoba"]->AsString();
        levels[(*links)["poziom"]->AsInteger()] += (*links)["rodzaj"]->AsInteger() == 0 ? "<b>" + name + "</b>" : name;
    }
    QStringList lines;
    for (const auto &[level, names] : levels)
        lines += QString("  • <b>%1</b>\n     %2").arg(KindDefinition(kind).LevelNames[level], names.join(", "));
    return lines.join(u'\n');
}

void TEcrm_usr_linksShell::ApplyRecord()
{
    struct TChangedEvent
    {
        int Kind = 0;
        QString Persons;
        bool Performers = false;
    };
    std::map<QString, TChangedEvent> events;
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        events[FieldByName("commisionGUID")->AsString()].Performers |=
            FieldByName("poziom")->AsInteger() == plPerformer;
    });
    for (auto &[guid, event] : events) {
        event.Kind = FEvents->GetDataSet()->Lookup("GUID", guid, "Rodzaj").toInt();
        event.Persons = SnapshotPersons(guid, event.Kind);
    }
    TUser_linksShellPersist::ApplyRecord();
    for (const auto &[guid, event] : events) {
        if (const QString persons = SnapshotPersons(guid, event.Kind); persons != event.Persons)
            AddLogEntry(guid, {"CHANGE_USERS", event.Persons, persons});
        if (event.Performers && IsPersonalCostKind(event.Kind)) {
            StoreOwnCost(event.Kind, guid);
            UpdateCommisionAggregates(guid);
        }
    }
}

TSqlText TEcrm_usr_linksAlertShell::GetDefaultSQL()
{
    return AddSQLWhere(TUser_linksShellPersist::GetDefaultSQL(), {"cl.osoba = ?", User->GetUserGUID()}) + " LIMIT 1";
}
