#include "TTestEvents.h"
#include "crm/dictionaries/D_SlownikiWB.h"
#include "crm/events/C_CommisionQueries.h"
#include "crm/events/C_CommisionRegisters.h"
#include "crm/events/C_ETasks.h"
#include "crm/links/C_CommisionLinkLists.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/filters/TFilterConteners.h"
#include "integration/mail/C_CRM2Historia.h"
#include "support/TTestBooks.h"

namespace {

class EventLists : public TTestEvents
{
protected:
    /// The clerk sees nothing yet but contracts and their orders.
    EventLists()
    {
        SqlWork->ExecSQL("DELETE l FROM crm_usr_links l JOIN crm_commisions C ON C.GUID = l.commisionGUID "
                         "WHERE C.Rodzaj BETWEEN 1 AND 11");
    }
    void TearDown() override { ExpectBooksInOrder(); }

    static QString Named(TKindKey kind, const QString &topic, const QString &parent = {})
    {
        return Event(kind, parent, {{"Temat", topic}});
    }
    static void GiveAway(const QString &event)
    {
        SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), event});
    }
    static QString Shown(TPersistentDataSetShell &list, const char *column = "Temat")
    {
        QStringList values;
        for (list.First(); !list.Eof(); list.Next())
            values += list[column]->AsString();
        return values.join(u' ');
    }
};

TEST_F(EventLists, ShowWhatTheUserIsLinkedTo)
{
    const QString own = Named({rzTask}, "własne"), shared = Named({rzTask}, "wspólne"),
                  others = Named({rzTask}, "cudze");
    GiveAway(shared), GiveAway(others);
    AddCommisionUserLink(shared, "ALL", plPerformer);
    CopyCommisionAsTemplate(own);
    AddLogEntry(own, {"ADD_COMMENT", {}, "jawny"});
    AddLogEntry(own, {"ADD_COMMENT", {}, "tajny", lfPrivate});
    SqlWork->ExecSQL({"UPDATE crm_log SET osobaguid = ? WHERE commissionguid = ?", Colleague(), own});

    TShlTasks tasks;
    tasks.GetDataSet()->SetIndexFieldNames("idn");
    tasks.Reopen();
    EXPECT_EQ(Shown(tasks), "własne wspólne");
    EXPECT_EQ(Shown(tasks, "ost_komentarz"), " ") << "nobody sees it";
    tasks.First();
    ReadColumns(tasks.GetDataSet(), {"ost_komentarz"}, {tasks.GetDataSet()->Bookmark()}); // to copy the row
    EXPECT_EQ(Shown(tasks, "ost_komentarz"), "jawny ");
    ASSERT_TRUE(tasks.LocateKey(own));
    tasks.SetRead(false);
    tasks.CloseReopenKeepPosition();
    EXPECT_EQ(Shown(tasks, "Odczytany"), "0 1");

    tasks.SetOpenParam(TCommisionView{.Role = TCommisionView::Performer}.OpenParam(), true);
    EXPECT_EQ(Shown(tasks), "wspólne");
    tasks.SetOpenParam(svFinished, true);
    EXPECT_EQ(Shown(tasks), "");
    ASSERT_TRUE(tasks.SetDeletedFlag(own, true));
    EXPECT_EQ(Shown(tasks), "własne") << "a deleted task is a rejected one";
}

TEST_F(EventLists, EveryColumnAndFilterOfEveryRegisterCanBeAsked)
{
    const QVariantList client =
        SqlWork->GetRowValues("SELECT GUID, kontrGUID FROM osoby WHERE kontrGUID <> '' LIMIT 1");
    const QString visit = Named({rzVisit}, "u klienta");
    Named({rzVisit}, "inna");
    AddCommisionUserLink(visit, client[0].toString(), plClient);
    TShlPlany plans;
    TShlZgloszenia requests;
    TShlPismaZgloszenia letters;
    TShlZdarzeniaKontrahenta ofContractor;
    TShlWizytySpotkania visits;
    TShlUmowy offers;
    for (TShlComsPersist *const list :
         QList<TShlComsPersist *>{&plans, &requests, &letters, &ofContractor, &visits, &offers}) {
        list->Reopen();
        for (const auto &column : list->FieldDefs())
            list->FieldByName(column->FieldName)->SetVisible(true);
        EXPECT_TRUE(list->ReadShownColumns());
        for (const auto &filter : list->GetFilters()->Filters) {
            TFilterItem &item = filter->HasNestedFilters() ? **filter->NestedFilters.begin() : *filter;
            if (!item.ValueDown.isValid())
                item.ValueDown = "1";
            if (!item.HasNestedFilters() && !item.LookUpFieldName.isEmpty())
                item.GetLookUpDataSet();
            item.Active = true;
            list->Reopen();
            item.Active = false;
        }
    }

    ofContractor.Context = client[1];
    ofContractor.Reopen();
    EXPECT_TRUE(ofContractor.LocateKey(visit));
    TFilterItem &byContractor = **visits.GetFilters()->Filters.begin();
    byContractor.ValueDown = client[1];
    byContractor.Active = true;
    visits.Reopen();
    EXPECT_EQ(Shown(visits), "u klienta");
}

TEST_F(EventLists, SumsCountEachEventOnce)
{
    // The request between them is in another register.
    const QString plan = Named({rzPlan}, "plan"), request = Named({rzRequest}, "zgłoszenie", plan),
                  part = Named({rzPlan}, "część", request);
    TShlPlany plans;
    const auto sum = [&plans](const QString &condition) {
        return plans.GetDataSet()->Aggregate(plans.FieldDefs()["koszt_calkowity"].FooterSum(), condition);
    };
    SqlWork->ExecSQL({"UPDATE crm_commisions SET Koszt = 100 WHERE GUID IN (?, ?)", plan, part});
    UpdateCommisionAggregates(part);
    plans.Reopen();
    EXPECT_EQ(sum("Temat = 'plan' OR Temat = 'część'").value<TDecimal>(), 200);
    const auto sumOf = [&](const QStringList &events) { // in a group
        std::vector<int> places;
        for (const QString &event : events)
            if (plans.LocateKey(event))
                places.push_back(plans.GetDataSet()->RecNo() - 1);
        return plans.GetDataSet()->AggregateOf(places, plans.FieldDefs()["koszt_calkowity"].GroupSum());
    };
    EXPECT_EQ(sumOf({plan, part}).value<TDecimal>(), 200);
    EXPECT_EQ(sumOf({part}).value<TDecimal>(), 100) << "what it belongs to stands in another group";
    plans.GetDataSet()->SetFilter("Temat = 'część'");
    plans.GetDataSet()->SetFiltered(true);
    EXPECT_EQ(sum({}).value<TDecimal>(), 100);
    plans.GetDataSet()->SetFiltered(false);
    EXPECT_EQ(sum("Temat = 'część'").value<TDecimal>(), 0);
    ASSERT_TRUE(plans.SetDeletedFlag(plan, true)); // it leaves the list
    EXPECT_EQ(sum("Temat = 'część'").value<TDecimal>(), 100);
}

/// Who sees all orders does so also from the order above them, whoever works on them.
TEST_F(EventLists, AnOrderShowsAllItsSubOrders)
{
    const QString order = SqlWork->GetStringValue(
        "SELECT ParentGUID FROM v_crm_live WHERE Rodzaj = 12 AND PodRodzaj = 1 GROUP BY 1 HAVING COUNT(*) = 2 LIMIT 1");
    ASSERT_FALSE(order.isEmpty());
    const auto seen = [&] {
        TShellCRMDetal parts;
        parts.SetKinds({rzOrder});
        parts.SetEventGUID(order);
        return std::pair(parts.GetDataSet()->RecordCount(),
                         SqlWork->GetIntegerValue({"CALL crm_SubComms(0, ?)", order}));
    };
    const auto turnAway = [&] { // a second time brings them back
        SqlWork->ExecSQL(
            {"UPDATE crm_usr_links l JOIN crm_commisions C ON C.GUID = l.commisionGUID SET l.osoba = REVERSE(l.osoba) "
             "WHERE C.ParentGUID = ?",
             order});
    };
    const auto before = seen();
    turnAway();
    EXPECT_EQ(seen(), before);
    EXPECT_EQ(before, std::pair(2, 2));
    turnAway();
}

TEST_F(EventLists, TreeSearchAndDetails)
{
    const QString plan = Named({rzPlan}, "plan"), hidden = Named({rzStage}, "ukryty", plan);
    const QString meeting = Named({rzMeeting}, "narada", hidden), note = Named({rzNote}, "notatka", plan);
    GiveAway(hidden);

    TShlComsTree tree;
    tree.SetRootGUID(plan);
    EXPECT_EQ(Shown(tree), "plan notatka");
    tree.WithDescendants = true;
    tree.Reopen();
    ASSERT_TRUE(tree.LocateKey(meeting));
    EXPECT_EQ(tree["ParentID"]->AsString(), plan);
    EXPECT_EQ(
        SqlWork->OpenClientDataSet({"CALL crm_Select_Tools('CRM_SELECT_TREE_DOWN', ?, '', '', FALSE, '', '')", plan})
            ->RecordCount(),
        3);

    TShellCRMDetal notes;
    notes.SetKinds({rzNote});
    notes.SetEventGUID(plan);
    Named({rzNote}, "druga", plan);
    EXPECT_EQ(Shown(notes), "notatka druga");
    notes.SetEventGUID({});
    EXPECT_EQ(Shown(notes), "");

    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(note) && event.AddCommisionComment("Żuraw 'stoi'"));
    TShlCRMSearch search;
    for (const auto &[phrase, view, found] :
         {std::tuple("żuraw 's", svAll, "notatka"), {"żuraw", svOpen, ""}, {"ukryty", svAll, ""}}) {
        search.Phrase = phrase;
        search.SetOpenParam(view, false);
        search.Reopen();
        EXPECT_EQ(Shown(search), found) << phrase;
    }

    // An event that nobody has asked for was not asked for by him.
    TFilterItem &person = *search.GetFilters()->Filters.FindByField("osoba");
    person.ValueDown = Colleague();
    person.Active = person.Neg = true;
    search.Phrase = "żuraw";
    search.SetOpenParam(svAll, false);
    search.Reopen();
    EXPECT_EQ(Shown(search), "notatka");
}

TEST_F(EventLists, TasksAreMadeAndRemovedUnderTheirMaster)
{
    const QString plan = Event({rzPlan}, {}, {{"Duration", 0}});
    TShlEItems items;
    items.SetMasterGUID(plan);
    ASSERT_TRUE(items.OpenForKeyWithDetails({}, omEdit));
    for (const char *const topic : {"cięcie", "spawanie"}) {
        items.Append();
        items["Temat"]->SetValue(topic);
        items["Duration"]->SetValue(4);
        items.Persons.AddPerson(Colleague(), plPerformer);
        items.Post();
    }
    ASSERT_TRUE(items.ApplyChanges());
    EXPECT_EQ(Amount(plan, "AGG_Duration"), 8);

    TShlEZadania tasks;
    tasks.SetMasterGUID(plan);
    tasks.Reopen();
    EXPECT_EQ(Shown(tasks, "OsobaGUID"), Colleague() + ' ' + Colleague());

    ASSERT_TRUE(items.Locate("Temat", "cięcie") && items.Delete() && items.ApplyChanges());
    EXPECT_EQ(Amount(plan, "AGG_Duration"), 4);

    // The plan becomes the company's template of tasks.
    SqlWork->ExecSQL({"UPDATE IReg SET ValueA = ? WHERE idkey = 'CRM_GUID_SZABLONU_ZAD'", plan});
    TShlEZadaniaShort task;
    task.FromTemplate = true;
    const QString key = Event({rzTask});
    ASSERT_TRUE(task.OpenEvent(key) && task.OpenEvent(key));
    tasks.SetMasterGUID(key);
    tasks.Reopen();
    EXPECT_EQ(Shown(tasks) + Shown(tasks, "OsobaGUID"), "spawanie" + Colleague());
}

TEST_F(EventLists, CalendarAndReminder)
{
    const QString term = Event({rzTerm}), meeting = Event({rzMeeting}), attended = Event({rzMeeting});
    AddCommisionUserLink(attended, User->GetUserGUID(), plPerformer);
    TShlETerminy calendar;
    calendar.SetOpenParam(svOpen, true);
    EXPECT_TRUE(calendar.OpenEvent(term) && calendar.OpenEvent(attended));
    EXPECT_FALSE(calendar.OpenEvent(meeting));

    TEcrm_usr_linksAlertShell reminder;
    reminder.SetEventGUID(attended);
    EXPECT_EQ(Shown(reminder, "poziom"), "0");
}

TEST_F(EventLists, LinksOfAnEvent)
{
    const QString plan = Named({rzPlan}, "plan"), other = Named({rzPlan}, "inny");
    const QString child = Named({rzStage}, "dziecko", plan), orphan = Named({rzStage}, "sierota");
    AddCommisionLink(child, plan, PartLinkType, 2);

    TEcrm_commision_linkShell parts(TEcrm_commision_linkShell::FromParts);
    parts.EventGUID = plan;
    parts.Kind = rzPlan;
    parts.AddLink(orphan);
    ASSERT_TRUE(parts.ApplyChanges());
    EXPECT_EQ(Shown(parts), "sierota dziecko");
    EXPECT_EQ(parts["NRE"]->AsString(), "2. ");
    EXPECT_EQ(Saved(orphan, "ParentGUID"), plan);

    TEcrm_commision_linkShell wholes(TEcrm_commision_linkShell::ToWholes);
    wholes.EventGUID = child;
    wholes.AddLink(other);
    ASSERT_TRUE(wholes.ApplyChanges());
    EXPECT_EQ(Saved(child, "ParentGUID"), plan) << "it has a parent already";

    ASSERT_TRUE(parts.Locate("GUID", orphan) && parts.Delete() && parts.ApplyChanges());
    EXPECT_EQ(Saved(orphan, "ParentGUID"), "");
    parts.EventGUID = child;
    parts.Reopen();
    parts.AddLink(other);
    EXPECT_THROW(parts.ApplyChanges(), EDatabaseError) << "a circle";
}

TEST_F(EventLists, MailingsAreNoted)
{
    const QString event = Event({rzRequest}), header = AddContactLogHeader({}, event, "Oferta \"hala\"");
    AddContactLogMail(header, Colleague(), {}, true, "a@firma.example");
    AddContactLogMail(header, {}, "Brak skrzynki", false, "b@firma.example");
    TShell_crm_contact_log log;
    log.SetEventGUID(event);
    EXPECT_EQ(Shown(log, "Sent"), "1 0");
    EXPECT_EQ(log["Name"]->AsString(), "Oferta \"hala\"");
}

TEST_F(EventLists, KindsAreKnownByNameAndChosenFromMenus)
{
    EXPECT_EQ(M_CRM->GetKindName(ContractKind), "Kontrakt");
    EXPECT_EQ(M_CRM->GetKindImageIndex({rzLetter, 99}), M_CRM->GetKindImageIndex({rzLetter, 0}));
    EXPECT_EQ(M_CRM->GetKindDuration({99, 0}), D("0.5"));
    EXPECT_EQ(M_CRM->GetSubkindCount(rzTerm), 8);

    QObject owner;
    int chosen = 0;
    const auto actions =
        M_CRM->BuildKindActions(&owner, {rzMeeting, rzVisit}, [&](const TKindBrowser &kind) { chosen = kind.ID; });
    ASSERT_EQ(actions.size(), 3);
    actions[2]->trigger();
    EXPECT_EQ(chosen, 5000);
}

} // namespace
