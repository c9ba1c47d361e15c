#include "../events/TTestEvents.h"
#include "crm/events/C_CommisionRegisters.h"
#include "crm/offers/E_Umowy.h"
#include "framework/grids/TGridList.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestPost.h"

namespace {

class OfferCard : public TTestEvents
{
protected:
    static QString OfferInState(int status)
    {
        return SqlWork->GetStringValue(
            {"SELECT GUID FROM crm_commisions WHERE Rodzaj = 11 AND PodRodzaj = 1 AND `Status` = ?", status});
    }
    static void TurnToPage(TEData &card, const QString &caption)
    {
        for (auto *const tabs : card.findChildren<QTabWidget *>())
            for (int page = 0; page < tabs->count(); ++page)
                if (tabs->isVisible() && tabs->tabText(page).remove(u'&').trimmed() == caption)
                    return tabs->setCurrentIndex(page), TTestUser::TakePicture(card);
        ADD_FAILURE() << "no page " << caption.toStdString();
    }
    void WithCard(const QString &key, const std::function<void(TEUmowy &card)> &work)
    {
        TShlEUmowy event;
        ASSERT_TRUE(event.OpenEvent(key));
        TEUmowy card(event);
        TTestCard::With([&] { card.OpenRecord(event); }, [&](TEData &) { work(card); });
    }
    static void Run(TEUmowy &card, const QString &caption)
    {
        for (QAction *const action : card.findChildren<QAction *>())
            if (action->text() == caption && action->isVisible()) {
                EXPECT_TRUE(action->isEnabled()) << caption.toStdString();
                return action->trigger();
            }
        ADD_FAILURE() << "no command " << caption.toStdString();
    }
    static int VersionsOf(const QString &event)
    {
        return SqlWork->GetIntegerValue(
            {"SELECT COUNT(DISTINCT Ver) FROM xml_form_values WHERE Parent_GUID = ?", event});
    }
};

TEST_F(OfferCard, TermsAreFilledInAndKeptInVersions)
{
    const QString offer = OfferInState(csReported);
    WithCard(offer, [&](TEUmowy &card) {
        TurnToPage(card, "Pozycje oferty");
        TurnToPage(card, "Uzgodnienia dodatkowe");
        Person.Expect([](QDialog &form) {
            EXPECT_TRUE(TTestUser::Sees(form, "Adresat"));
            TTestUser::TakePicture(form);
            TTestUser::Press(form, "Akceptuj");
        });
        Run(card, "Uzgodnienia dodatkowe");
        EXPECT_EQ(VersionsOf(offer), 1);
        SqlWork->ExecSQL({"UPDATE xml_form_values SET ftString = 'Wiata', ftBlob = 'Wiata' WHERE Parent_GUID = ? AND "
                          "Pak_FieldName = 'Dotyczy'",
                          offer});
        Person.Expect([](QDialog &form) { TTestUser::Press(form, "Akceptuj"); });
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        Run(card, "Uzgodnienia dodatkowe");
        EXPECT_EQ(VersionsOf(offer), 2);
        TTestUser::Key(card, Qt::Key_Escape);
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT ftString FROM xml_form_values WHERE Parent_GUID = ? AND Ver = 2 AND "
                                       "Pak_FieldName = 'Nr_Oferty'",
                                       offer}),
              Saved(offer, "nrwewn"));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT ftString FROM xml_form_values WHERE Parent_GUID = ? AND Ver = 2 AND "
                                       "Pak_FieldName = 'Dotyczy'",
                                       offer}),
              "Wiata")
        << "somebody has typed it";
}

/// Also when the clerk who took the enquiry stands before them.
TEST_F(OfferCard, IsAddressedToTheClient)
{
    const QString client =
        SqlWork->GetStringValue("SELECT GUID FROM osoby WHERE kontrGUID <> '' AND rodzaj = 1 LIMIT 1");
    TShlEComsPersist offer(OfferKind);
    ASSERT_TRUE(offer.NewEvent());
    offer.Persons.AddPerson(User->GetUserGUID(), plClient);
    offer.Persons.AddPerson(client, plClient);
    ASSERT_TRUE(offer.ApplyChanges());
    WithCard(offer.GetKeyValue(), [&](TEUmowy &card) {
        Person.Expect([](QDialog &form) { TTestUser::Press(form, "Akceptuj"); });
        Run(card, "Uzgodnienia dodatkowe");
        TTestUser::Key(card, Qt::Key_Escape);
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT ftString FROM xml_form_values WHERE Parent_GUID = ? AND Pak_FieldName = "
                                       "'AdresatOferty'",
                                       offer.GetKeyValue()}),
              SqlWork->GetStringValue({"SELECT CONCAT(Imiona, ' ', Nazwisko) FROM osoby WHERE GUID = ?", client}));
}

TEST_F(OfferCard, WhatIsAgreedNamesTheCustomerTypedJustBefore)
{
    const QString order = CreateCostOrder(
        {"Z", {}, "Z-950", "Wiata", SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'MOSTBUD'")});
    WithCard(order, [&](TEUmowy &card) {
        TTestClerk::Pick(card, "kontrguid", "WIELBUD");
        TurnToPage(card, "Uzgodnienia dodatkowe");
        Person.Expect([](QDialog &form) { TTestUser::Press(form, "Akceptuj"); });
        Run(card, "Nowy dokument");
        TTestUser::Key(card, Qt::Key_Escape);
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT ftString FROM xml_form_values WHERE Parent_GUID = ? AND Pak_FieldName = "
                                       "'Inwestor'",
                                       order}),
              SqlWork->GetStringValue("SELECT nazwa FROM kontrah WHERE Symbol = 'WIELBUD'"));
}

TEST_F(OfferCard, WhatHasGoneOutCanBeSeenAgain)
{
    TTestPost post;
    const QString offer = OfferInState(csInProgress);
    WithCard(offer, [&](TEUmowy &card) {
        Run(card, "Wyślij ofertę email");
        EXPECT_EQ(post.Sent.size(), 1);
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT bylo FROM crm_log WHERE commissionguid = ? AND zmiana_dotyczy = "
                                           "'DOC_VER_PRINTED'",
                                           offer}),
                  "0.1");
        EXPECT_GT(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM zmpo WHERE idnNG = ? AND wersja < 0", offer}), 0)
            << "kept as it was sent";
        SqlWork->ExecSQL(
            {"UPDATE crm_log SET bylo = '7.1' WHERE commissionguid = ? AND zmiana_dotyczy = 'DOC_VER_PRINTED'", offer});
        Person.Expect([](QDialog &versions) {
            TTestUser::TakePicture(versions);
            TTestUser::Key(versions, Qt::Key_Return);
        });
        Person.Expect([](QDialog &told) {
            EXPECT_TRUE(TTestUser::Sees(told, "Brak wersji wersji \"7.1\"!"));
            TTestUser::Press(told, "OK");
        });
        Run(card, "Podgląd wersji...");
        TTestUser::Key(card, Qt::Key_Escape);
    });
}

TEST_F(OfferCard, WhoComesToItsPositionsStandsThere)
{
    WithCard(OfferInState(csReported), [&](TEUmowy &card) {
        TTestCard::With([&] { Run(card, "Część handlowa"); },
                        [](TEData &order) {
                            EXPECT_SOON(qobject_cast<TGridList *>(order.focusWidget()));
                            TTestUser::Key(order, Qt::Key_Escape);
                        });
        TTestUser::Key(card, Qt::Key_Escape);
    });
}

/// Among orders in the same list; what was agreed follows.
TEST_F(OfferCard, GoesToTheNextOffer)
{
    TShlUmowy list;
    list.Reopen();
    const QString first = OfferInState(csDone), second = OfferInState(csInProgress);
    ASSERT_TRUE(list.LocateKey(first));
    const int from = list.GetDataSet()->RecNo();
    ASSERT_TRUE(list.LocateKey(second));
    const bool forward = list.GetDataSet()->RecNo() > from;
    list.LocateKey(first);
    TShlEUmowy event;
    ASSERT_TRUE(event.OpenEvent(first));
    TEUmowy card(event);
    card.SetNavigateList(&list);
    TTestCard::With([&] { card.OpenRecord(event); },
                    [&](TEData &) {
                        Run(card, forward ? "Następna pozycja" : "Poprzednia pozycja");
                        EXPECT_EQ(event.GetKind(), OfferKind);
                        EXPECT_NE(event.GetKeyValue(), first);
                        EXPECT_EQ(event.Oferta.KeyValue(), event.KeyValue());
                        TTestUser::Key(card, Qt::Key_Escape);
                    });
}

TEST_F(OfferCard, ShowsWhatBelongsToTheKind)
{
    const std::pair<const char *, QStringList> cases[] = {{"Z-101/1", {"Dane zlecenia", "Uzgodnienia dodatkowe"}},
                                                          {"K-101", {"Dane kontraktu", "Uzgodnienia dodatkowe"}}};
    for (const auto &[number, pages] : cases)
        WithCard(SqlWork->GetStringValue({"SELECT GUID FROM zlec WHERE nr_zlecenia = ?", number}),
                 [&, &pages = pages](TEUmowy &card) {
                     for (const QString &page : pages)
                         TurnToPage(card, page);
                     TTestUser::Key(card, Qt::Key_Escape);
                 });
    WithCard(Event({rzAgreement, 0}), [&](TEUmowy &card) {
        TurnToPage(card, "Załączone umowy");
        TTestUser::Key(card, Qt::Key_Escape);
    });
}

} // namespace
