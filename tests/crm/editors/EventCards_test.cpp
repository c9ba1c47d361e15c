#include "../events/TTestEvents.h"
#include "crm/editors/E_Commision.h"
#include "support/TTestCard.h"

namespace {

class EventCards : public TTestEvents
{
protected:
    /// Turns to the page of that caption.
    static void TurnToPage(TEData &card, const QString &caption)
    {
        for (auto *const tabs : card.findChildren<QTabWidget *>())
            for (int page = 0; page < tabs->count(); ++page)
                if (tabs->isVisible() && tabs->tabText(page).remove(u'&').trimmed() == caption)
                    return tabs->setCurrentIndex(page);
        ADD_FAILURE() << "no page " << caption.toStdString();
    }
};

TEST_F(EventCards, RequestIsEditedOnAllPages)
{
    const QString key = Event({rzRequest}, {}, {{"Temat", "Rysa na słupie"}});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(key));
    TECommision card(event);
    TTestCard::With([&] { card.OpenRecord(event); },
                    [&](TEData &) {
                        TTestUser::TakePicture(card);
                        for (const char *const page : {"Osoby związane", "Chronologia", "Pozostałe", "Zdarzenia podległe",
                                                       "Zdarzenia powiązane", "Budżet", "Dodatkowe"}) {
                            TurnToPage(card, page);
                            TTestUser::TakePicture(card);
                        }
                        TTestCard::Enter(card, "Temat", "Rysa na dwóch słupach");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(Saved(key, "Temat"), "Rysa na dwóch słupach");
}

} // namespace
