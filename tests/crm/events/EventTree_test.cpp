#include "TTestEvents.h"
#include "crm/events/C_CommisionList.h"
#include "crm/links/C_CommisionLinks.h"
#include "support/TTestBooks.h"

namespace {

class EventTree : public TTestEvents
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }
};

TEST_F(EventTree, DatesHoursProgressAndCostClimb)
{
    const QString plan = Event({rzPlan}, {}, {{"Duration", 1}, {"Koszt", 5}});
    const QString stage = Event({rzStage}, plan, {{"Duration", 0}});
    TShlComsPersist plans({rzPlan});
    plans.Reopen();
    ASSERT_TRUE(plans.LocateKey(plan));

    const QString first =
        Event({rzTask}, stage, {{"StartTime", At("2030-03-04 08:00")}, {"Duration", 2}, {"Koszt", 100}});
    const QString second =
        Event({rzTask}, stage, {{"StartTime", At("2030-03-05 08:00")}, {"Duration", 6}, {"Koszt", 20}});
    ASSERT_TRUE(SetCommisionStatus(first, csDone));
    EXPECT_EQ(Saved(plan, "AGG_StartTime"), At("2030-03-04 08:00"));
    EXPECT_EQ(Saved(plan, "AGG_EndTime"), At("2030-03-05 14:00"));
    EXPECT_EQ(Amount(plan, "AGG_Duration"), 9);
    EXPECT_EQ(Amount(plan, "koszt_calkowity"), 125);
    EXPECT_EQ(plans["AGG_Progress"]->AsDecimal(), 25) << "an open list follows";
    EXPECT_EQ(plans["Status"]->AsInteger(), csInProgress);

    // A template of a child counts for nothing.
    const QString copy = CopyCommisionAsTemplate(second);
    EXPECT_TRUE(IsCommisionTemplate(copy));
    ASSERT_TRUE(SetCommisionStatus(second, csDone));
    EXPECT_EQ(Amount(plan, "AGG_Progress"), 100);
    EXPECT_EQ(Amount(plan, "AGG_Duration"), 9);
    EXPECT_EQ(Saved(plan, "Status"), csDone);
}

TEST_F(EventTree, StatusFollowsTheChildren)
{
    const struct
    {
        int Kind;
        QList<int> Children;
        int Status;
    } cases[] = {{rzRequest, {3, 3, 7}, 7}, {rzRequest, {3, 4, 8}, 3}, {rzRequest, {1, 1}, 1}, {rzRequest, {1, 5}, 2},
                 {rzRequest, {7, 1}, 2},    {rzRequest, {9}, 9},       {rzVisit, {3, 3}, 1},   {rzRequest, {13}, 7},
                 {rzRequest, {11, 11}, 3},  {rzRequest, {12, 1}, 2}};
    for (const auto &one : cases) {
        const QString parent = Event({one.Kind});
        for (const int status : one.Children)
            Event({rzTask}, parent, {{"Status", status}});
        Event({rzTask}, parent, {{"Status", 2}, {"no_participate_in_calc_parent", 1}});
        EXPECT_EQ(Saved(parent, "Status").toInt(), one.Status) << &one - cases;
    }
}

TEST_F(EventTree, WhatIsOpenAgainOrRejectedIsNotDone)
{
    const QString request = Event({rzRequest}), task = Event({rzTask}, request, {{"Progress", 40}});
    for (const int status : {csReported, csRejected}) {
        ASSERT_TRUE(SetCommisionStatus(task, csDone));
        EXPECT_EQ(Amount(task, "Progress"), 100);
        EXPECT_EQ(Amount(request, "Progress"), 100);
        ASSERT_TRUE(SetCommisionStatus(task, status));
        EXPECT_EQ(Amount(task, "Progress"), 0);
        EXPECT_EQ(Amount(request, "Progress"), 0);
    }
    TShlEComsPersist card;
    ASSERT_TRUE(card.OpenEvent(Event({rzTask}, {}, {{"Progress", 40}})));
    card.EditIfNeeded();
    for (const int chosen : {csDone, csInProgress})
        card["Status"]->SetValue(chosen);
    EXPECT_EQ(card["Progress"]->AsInteger(), 40) << "a slip costs nothing";
}

TEST_F(EventTree, WhoeverWantsItsOwnStatusKeepsIt)
{
    const QString request = Event({rzRequest}, {}, {{"no_calc_children", 1}});
    Event({rzTask}, request);
    ASSERT_TRUE(SetCommisionStatus(request, csSuspended));
    EXPECT_EQ(Saved(request, "Status"), int(csSuspended));
}

TEST_F(EventTree, ARequestGoesWhenNothingOpenIsBelowIt)
{
    const QString request = Event({rzRequest}), task = Event({rzTask}, request), other = Event({rzTask}, request);
    TShlComsPersist list;
    EXPECT_THROW(list.SetDeletedFlag(request, true), EError);
    EXPECT_EQ(Logged(request), "CREATE") << "nothing was done";
    ASSERT_TRUE(SetCommisionStatus(task, csDone) && SetCommisionStatus(other, csRejected));
    EXPECT_EQ(Saved(request, "Status"), int(csDone));
    ASSERT_TRUE(list.SetDeletedFlag(request, true));
    EXPECT_EQ(Saved(request, "Status"), int(csRejected));
    EXPECT_TRUE(list.SetDeletedFlag(request, false));
}

TEST_F(EventTree, MovedAndDeletedEventsLeaveTheirParentsSums)
{
    const QString from = Event({rzPlan}, {}, {{"Duration", 0}}), to = Event({rzPlan}, {}, {{"Duration", 0}});
    const QString part = Event({rzPlan}, from, {{"Duration", 3}});
    Event({rzTask}, part, {{"Duration", 1}});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(part));
    event.EditIfNeeded();
    event["ParentGUID"]->SetValue(to);
    ASSERT_TRUE(event.ApplyChanges());
    EXPECT_EQ(Amount(from, "AGG_Duration"), 0);
    EXPECT_EQ(Amount(to, "AGG_Duration"), 4);
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Link_To) FROM crm_commision_link WHERE Link_From = ?", part}),
        to);

    TShlComsPersist plans({rzPlan});
    plans.Reopen();
    ASSERT_TRUE(plans.SetDeletedFlag(part, true));
    EXPECT_FALSE(plans.LocateKey(part));
    EXPECT_EQ(Saved(part, "Status"), csRejected) << "whatever its child is";
    EXPECT_EQ(Amount(to, "AGG_Duration"), 0);
    ASSERT_TRUE(plans.SetDeletedFlag(part, false));
    EXPECT_TRUE(plans.LocateKey(part));
    EXPECT_EQ(Amount(to, "AGG_Duration"), 4);

    RemoveCommisionLink(part, to);
    EXPECT_EQ(Saved(part, "ParentGUID"), "");
}

TEST_F(EventTree, NoEventBecomesItsOwnAncestor)
{
    const QString top = Event({rzPlan}), middle = Event({rzStage}, top), bottom = Event({rzTask}, middle);
    const QString beside = Event({rzPlan});
    AddCommisionLink(bottom, beside); // it stays a part of the stage
    EXPECT_THROW(MoveCommisionLink(top, top), EDatabaseError);
    EXPECT_THROW(MoveCommisionLink(top, bottom), EDatabaseError);
    EXPECT_THROW(AddCommisionLink(beside, bottom), EDatabaseError);

    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(top));
    event.EditIfNeeded();
    event["ParentGUID"]->SetValue(middle);
    event.SetPendingComment("Przenoszę");
    EXPECT_THROW(event.ApplyChanges(), EDatabaseError);
    EXPECT_EQ(Logged(top), "CREATE");
    EXPECT_EQ(event.PendingComment(), "Przenoszę") << "what was typed stays";
}

TEST_F(EventTree, ColleagueWhoBeganEarlierSeesWhatWasSavedMeanwhile)
{
    const QString a = Event({rzPlan}), b = Event({rzPlan});
    const QString mine = Event({rzTask}, a), his = Event({rzTask}, a);
    TSQLConnection colleague;
    colleague.SetParams(TTestServer::Instance().Params());
    colleague.Open();
    TSaveScope save(colleague);
    colleague.Select("SELECT COUNT(*) FROM crm_commisions"); // from now on his plain reads show the past

    MoveCommisionLink(a, b);
    ASSERT_TRUE(SetCommisionStatus(mine, csDone));

    EXPECT_THROW(colleague.Execute({"CALL crm_LinkToParentGUID(?, ?)", b, a}), EDatabaseError);
    colleague.Execute({"CALL crm_web_tools('ZmienStatusDlaGUID', ?, '3', ?, '')", his, Colleague()});
    save.Commit();
    EXPECT_EQ(Saved(b, "Status"), csDone);
    EXPECT_EQ(Logged(his), "CREATE CHANGE_STATUS");
}

TEST_F(EventTree, SumsEndInACircleThatSomebodyMadeByHand)
{
    const QString a = Event({rzPlan}), b = Event({rzStage}, a);
    SqlWork->ExecSQL({"UPDATE crm_commisions SET ParentGUID = ? WHERE GUID = ?", b, a});
    UpdateCommisionAggregates(a);
    UpdateCommisionAggregates(a, true);
    MoveCommisionLink(a, {});
    UpdateCommisionAggregates(a, true);
}

} // namespace
