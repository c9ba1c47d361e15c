#include "FR_EComsEx.h"

#include "C_Budzet.h"
#include "FR_ComsLink.h"
#include "FR_CrmTreeETab.h"
#include "crm/attachments/FR_Dokumenty.h"
#include "crm/events/C_ECommision.h"
#include "crm/events/C_WorkCosts.h"
#include "framework/data/Columns.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"

namespace {

/// The documents of the card's current event. A new one can have none before it is saved.
class TFREventDocuments : public TFRDokumenty
{
public:
    explicit TFREventDocuments(TShlEComsTaskPersist &event) : FEvents(event)
    {
        setWindowFlags(Qt::Widget);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        (new TBxMasterDataListener(this, event.DS(), "GUID"))->AddListenerFrame<TFREventDocuments>(this);
    }

    void SetMasterKey(const QString &, bool)
    {
        if (isVisible())
            Follow();
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        TFRDokumenty::showEvent(event);
        Follow();
    }

private:
    void Follow()
    {
        const bool isSaved = FEvents.HasRecords() && FEvents.GetDataSet()->UpdateStatus() != usInserted &&
                             FEvents.GetDataSet()->State() != dsInsert;
        ReadOnly = FEvents.ReadOnly() || !isSaved;
        const QString key = isSaved ? FEvents.GetKeyValue() : QString();
        if (std::exchange(FShown, key) != key)
            Activate({.Table = "crm_commisions", .Key = key});
    }

    TShlEComsTaskPersist &FEvents;
    std::optional<QString> FShown;
};

/// Read only when somebody looks at them.
template <class TShell>
class TFREventRows : public TFRGridView
{
public:
    TFREventRows(const QString &storedId, TShlEComsTaskPersist &event, const QString &whenEmpty)
        : TFRGridView(storedId), FEvents(event)
    {
        SetToolsVisible(false);
        GL()->SetEmptyText(whenEmpty);
        setMinimumHeight(fontMetrics().height() * 8);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        (new TBxMasterDataListener(this, event.DS(), "GUID"))->AddListenerFrame<TFREventRows>(this);
    }
    ~TFREventRows() override { SetShell(nullptr); }

    void SetMasterKey(const QString &, bool)
    {
        if (isVisible())
            Follow();
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        TFRGridView::showEvent(event);
        Follow();
    }

private:
    void Follow()
    {
        const QString key = FEvents.HasRecords() ? FEvents.GetKeyValue() : QString();
        if (FRows && FShown == key)
            return;
        SetShell(nullptr);
        FRows.reset(); // if the next ones cannot be read, they are asked for again
        FRows = std::make_unique<TShell>(FShown = key);
        SetShell(FRows.get());
    }

    TShlEComsTaskPersist &FEvents;
    std::unique_ptr<TShell> FRows;
    QString FShown;
};

int LastExtrasTabIndex = 0;

} // namespace

static TFormElement BudgetForm(TShlEComsTaskPersist &event, TShlBudzet &budget, const std::function<bool()> &save)
{
    struct TPlanned // until another event is current
    {
        QString Event;
        TDecimal Cost;
    };
    const auto planned = std::make_shared<TPlanned>();
    const auto byPlan = [planned, &event](const QString &caption, const std::function<TDecimal(TDecimal)> &value) {
        TFormElement field = Shown({}, caption).Format(MoneyFormat).Width(14);
        field.P.Get = [=, &event] {
            const bool isKnown = event.HasRecords() && planned->Event == event.GetKeyValue();
            return isKnown ? QVariant::fromValue(value(planned->Cost)) : QVariant();
        };
        return field;
    };
    const auto recalculate = [planned, save, &event] {
        if (!save())
            return;
        ReckonEventMoney(event.GetKeyValue());
        event.RefreshRecord();
        *planned = {event.GetKeyValue(), GetPlannedCost(event.GetKeyValue())};
    };
    const auto mayChange = [&event] { return event.HasRecords() && !event.ReadOnly(); };
    const auto isPersonal = [&event] { return event.HasRecords() && IsPersonalCostKind(event.GetRodzaj()); };
    const auto ownCost = [save, &event] {
        if (!save()) // those who have just been added cost something, too
            return;
        event.EditIfNeeded();
        event["koszt_wlasny"]->SetValue(QVariant::fromValue(GetPersonalCost(event.GetRodzaj(), event.GetKeyValue())));
    };
    const auto seesWork = [=] { return !isPersonal() || MaySeePersonalData(); };
    const auto amount = [](const QString &name, const QString &caption) {
        return Field(name, caption).Format(MoneyFormat).Width(14);
    };
    // With those of all below it, as the total has them.
    TFormElement realCost = Shown({}, "Koszty rzeczywiste:").Format(MoneyFormat).Visible(std::not_fn(isPersonal));
    realCost.P.Get = [&event] {
        return event.HasRecords() ? QVariant::fromValue(event["koszt_calkowity"]->AsDecimal() -
                                                        event["Koszt"]->OldValue().value<TDecimal>())
                                  : QVariant();
    };
    return Column{
        Row{Group{" Budżet i realizacja ", realCost,
                  amount("koszt_wlasny", "Koszty rzeczywiste:").Visible([=] { return isPersonal() && seesWork(); }),
                  amount("Koszt", "Koszty pozostałe:"), Shown("koszt_calkowity", "Koszt całkowity:").Visible(seesWork),
                  amount("Kwota", "Kwota zlecenia:").Enabled([&event] {
                      return event.HasRecords() && event.GetKind() != OfferKind;
                  }),
                  Shown("kwota_zysk", "Zysk:"),
                  Button("Nalicz koszt własny", ownCost).Visible(isPersonal).Enabled(mayChange)},
            Group{"Według dokumentów", byPlan("Budżet:", std::identity()), Shown("sprzedaz_calkowita", "Sprzedaż:"),
                  byPlan("Zysk wg budżetu:", [&event](TDecimal cost) { return event["Kwota"]->AsDecimal() - cost; }),
                  Button("Zapisz i przelicz budżet", recalculate).Enabled(mayChange)}},
        Pages{Page(" Budżet  ", Grid(budget.DS(), {Lookup("katcol9", "Nazwa", TShlBudzet::Categories).Width(24),
                                                   Field("netto", "Netto"), Field("nettozreal", "Netto zreal."),
                                                   Field("uwagi", "Uwagi").Width(40),
                                                   Field("info", "Dodatkowe informacje").Width(40)})),
              Page(" Stan magazynowy   ",
                   Control(new TFREventRows<TShlStanMagZdarzenia>("FRComsEx_StanMag", event,
                                                                  "Na to zdarzenie nie było dokumentów z towarami"))),
              Page(" Zamówienia   ",
                   Control(new TFREventRows<TShlZamowieniaZdarzenia>("FRComsEx_Zamowienia", event, "Brak zamówień")))}};
}

static TFormElement WebForm()
{
    const TChoices states{{0, "Ukryty", {}},      {1, "Publiczny", {}}, {2, "Poufny", {}},
                          {3, "Wdrozeniowe", {}}, {4, "Szkolenia", {}}, {5, "Analityka", {}}};
    return Column{Field("www_public", "Status www:").Choices(states),
                  Group{"Opis ...", Field("www_tag_text").Lines(10).Wide()}};
}

TFREComsEx::TFREComsEx(TShlEComsTaskPersist &event, QObject *owner, const std::function<bool()> &save)
    : TFormElement(fePages), Documents(new TFREventDocuments(event))
{
    const auto mayChange = [&event] { return !event.ReadOnly(); };
    auto *const below = new TFRCrmTreeETab;
    below->MayChange = mayChange;
    (new TBxMasterDataListener(below, event.DS(), "GUID"))->AddListenerFrame<TFRCrmTreeETab>(below);
    Pages parts{Page("Dokumenty", Control(Documents)), Page("Zdarzenia podległe", Control(below)),
                Page("Dodatkowe", WebForm())};

    // Where several events are edited at once, each has these in its own card.
    if (event.KeyMode == kmRecord) {
        constexpr int looseLink = 2;
        auto *const links = new TEcrm_commision_linkShell(TEcrm_commision_linkShell::ToWholes, owner);
        links->LinkType = looseLink;
        links->KindCategory = lcAllKinds;
        links->SetMasterShell(&event);
        auto *const others = new TFRComsLink(*links);
        others->MayChange = mayChange;
        auto *const budget = new TShlBudzet(event, owner);
        budget->Reopen();
        parts.Children.insert(
            parts.Children.end() - 1,
            {Page("Zdarzenia powiązane", Group{"Zdarzenie to jest powiązane nie bezpośrenio z ... ", Control(others)}),
             Page("Budżet", BudgetForm(event, *budget, save)).Visible(SeesCosts)});
    }
    TFormElement::operator=(parts.Current(LastExtrasTabIndex));
}
