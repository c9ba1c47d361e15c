#include "D_ModelCRM.h"

#include <QActionGroup>

#include "crm/events/C_CommisionLooks.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TClientDataSet.h"

TModule<TM_CRM> M_CRM{ssModules};

constexpr int EveryKindBrowser = -1000;

TSqlText TKindBrowser::Condition(bool ofRows) const
{
    const TSqlText kinds = IntSetToSQLIn(0, CommisionKindCount - 1, Kinds, ofRows ? "Rodzaj" : "C.Rodzaj");
    return SubKind ? kinds + TSqlText(ofRows ? " AND PodRodzaj = ?" : " AND C.PodRodzaj = ?", *SubKind) : kinds;
}

static TKindInfo KindInfoOf(const TDataSet &row)
{
    const TKindKey key{row["Rodzaj"]->AsInteger(), row["PodRodzaj"]->AsInteger()};
    const int color = row["Color"]->AsInteger(); // red in the low byte
    return {.Key = key,
            .Nazwa = row["Nazwa"]->AsString(),
            .Opis = row["Opis"]->AsString(),
            .Komentarz = row["Komentarz"]->AsString(),
            .ImageIndex = CommisionKindImageIndex(key.Kind, key.SubKind),
            .Color = QColor(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF),
            .Duration = row["Duration"]->AsDecimal(),
            .TimeFormat = row["Time_Format"]->AsString(),
            .IsKontrah = row["IsKontrah"]->AsInteger() != 0,
            .NoParticipateInCalcParent = row["no_participate_in_calc_parent"]->AsInteger() != 0,
            .NoCalcChildren = row["no_calc_children"]->AsInteger() != 0};
}

/// The server's lists take the numbers of the pictures from the table, so it learns them here.
void TM_CRM::Reload()
{
    QList<TKindInfo> kinds;
    const auto rows = SqlWork->OpenClientDataSet("SELECT * FROM crm_rodzaje ORDER BY Rodzaj, PodRodzaj");
    for (; !rows->Eof(); rows->Next()) {
        const TKindInfo &kind = kinds.emplace_back(KindInfoOf(*rows));
        if ((*rows)["Img_Idx"]->AsInteger() != kind.ImageIndex)
            SqlWork->ExecSQL({"UPDATE crm_rodzaje SET Img_Idx = ? WHERE Rodzaj = ? AND PodRodzaj = ?", kind.ImageIndex,
                              kind.Key.Kind, kind.Key.SubKind});
    }
    FKinds = kinds;
}

QList<TKindInfo> TM_CRM::SubKinds(int kind) const
{
    QList<TKindInfo> found = FKinds;
    found.removeIf([kind](const TKindInfo &one) { return one.Key.Kind != kind; });
    return found;
}

TKindInfo TM_CRM::Kind(TKindKey key) const
{
    if (const auto found = std::ranges::find(FKinds, key, &TKindInfo::Key); found != FKinds.end())
        return *found;
    return {.Key = key, .ImageIndex = SubKinds(key.Kind).value(0).ImageIndex};
}

QList<TKindBrowser> TM_CRM::Browsers(const TKindSet &kinds) const
{
    const QString families = "Przeglądarki";
    QList<TKindBrowser> browsers = {{EveryKindBrowser, families, "Wszystkie", AllKindsImageIndex},
                                    {-1,
                                     families,
                                     "Zgłoszenia, wnioski",
                                     rzRequest,
                                     {rzRequest, rzConclusion, rzMeeting, rzVisit, rzNote, rzLetter, rzAgreement,
                                      rzOrder, rzOther, rzCorrespondence}},
                                    {-2, families, "Spotkania, wizyty", rzMeeting, {rzMeeting, rzVisit}},
                                    {-3, families, "Oferty, umowy, etc.", rzAgreement, {rzAgreement, rzOrder}},
                                    {-4,
                                     families,
                                     "Korespondencja",
                                     CommisionKindImageIndex(rzCorrespondence, 0),
                                     {rzRequest, rzLetter, rzCorrespondence}},
                                    {-5, families, "Zlecenia, kontrakty", rzPlan, {rzPlan, rzOrder}}};
    for (const TKindInfo &kind : FKinds)
        if (kinds.empty() || kinds.contains(kind.Key.Kind))
            browsers += TKindBrowser{kind.Key.Kind * 1000 + kind.Key.SubKind,
                                     "Rodzaje",
                                     kind.Nazwa,
                                     kind.ImageIndex,
                                     {kind.Key.Kind},
                                     kind.Key.SubKind};
    return browsers;
}

/// One of those of which one is checked, the first to begin with.
static QAction *AddChoice(QActionGroup &group, const QString &caption, const QIcon &icon, int tag,
                          const std::function<void()> &chosen)
{
    QAction *const action = group.addAction(icon, caption);
    action->setData(tag);
    action->setCheckable(true);
    action->setChecked(group.actions().size() == 1);
    QObject::connect(action, &QAction::triggered, action, chosen);
    return action;
}

QList<QAction *> TM_CRM::BuildKindActions(QObject *owner, const TKindSet &kinds,
                                          const std::function<void(const TKindBrowser &)> &chosen) const
{
    auto *const group = new QActionGroup(owner);
    for (const TKindBrowser &browser : Browsers(kinds)) {
        const bool isAll = browser.ID == EveryKindBrowser;
        if (isAll || browser.SubKind || kinds.empty())
            AddChoice(*group, isAll ? "Wszystkie zdarzenia" : browser.Caption, CommisionKindIcon(browser.ImageIndex),
                      browser.ID, [=] { chosen(browser); });
    }
    return group->actions();
}

QList<QAction *> TM_CRM::SetupViewActions(QObject *owner, const std::function<void(TStatusView)> &chosen)
{
    auto *const group = new QActionGroup(owner);
    for (int index = 0; const TStatusViewDefinition &view : StatusViews()) {
        AddChoice(*group, " · " + view.Caption, CommisionStatusIcon(view.ImageIndex), index, [=] {
            chosen(TStatusView(index));
        })->setToolTip(view.Hint);
        ++index;
    }
    return group->actions();
}
