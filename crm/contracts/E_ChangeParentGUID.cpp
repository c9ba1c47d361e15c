#include "E_ChangeParentGUID.h"

#include "C_EKontraktyZlecenia.h"
#include "crm/links/C_CommisionLinks.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"

namespace {

/// Says which event it is about, above what is chosen for it.
class TEChangeParentGUID : public TEOkCancelDlg
{
public:
    TEChangeParentGUID(const QString &caption, TClientDataSetBrowseShell &events, const TFormElement &choice)
        : TEOkCancelDlg(caption)
    {
        const QString name = events["NrWewn"]->AsString() + "  " + events["Temat"]->AsString();
        SetForm(Form{Group{"  Zdarzenie podległe", Text(name.trimmed()).Heading()}, choice});
    }
};

TKindKey KindOf(const TClientDataSetBrowseShell &events)
{
    return {events["Rodzaj"]->AsInteger(), events["PodRodzaj"]->AsInteger()};
}

} // namespace

bool ChangeParent(TClientDataSetBrowseShell &events)
{
    const QString key = events.KeyValueAsString(), former = events["ParentGUID"]->AsString();
    TClientDataSetBrowseShell parents;
    parents.SetupShell(kmList, {}, "GUID");
    parents.SetCloneSource(&events);
    parents.GetDataSet()->SetIndexFieldNames("NrWewn");
    parents.GetDataSet()->SetFilter(ConditionOfParents(KindOf(events)));
    parents.GetDataSet()->SetFiltered(true);
    parents.LocateKey(former);

    auto *const list = new TFGridList;
    list->GL()->SetColumns({Field("NrWewn", "Nr Zlec/Kontr./etc.").Width(20), Field("Temat", "Temat/Nazwa").Width(44),
                            Field("KontrSymbol", "Kontrahent").Width(14)});
    list->SetShell(&parents);
    list->setFocusProxy(list->GL());
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    list->setMinimumSize(list->fontMetrics().averageCharWidth() * 100, list->fontMetrics().lineSpacing() * 20);
    TEChangeParentGUID dialog("Zmień nadrzędne zdarzenie", events,
                              Group{"  Szukaj zdarzenia nadrzędnego ...", Control(list)});
    QObject::connect(list->GL(), &QAbstractItemView::doubleClicked, &dialog, &TFormDialog::Accept);
    if (!dialog.Execute() || !parents.HasRecords() || parents.KeyValueAsString() == former)
        return false;
    MoveCommisionLink(key, parents.KeyValueAsString());
    return true;
}

bool ChangeKind(TClientDataSetBrowseShell &events)
{
    const QList<TKindKey> kinds{ContractKind, OrderKind, SubOrderKind};
    const int former = int(kinds.indexOf(KindOf(events)));
    int chosen = former;
    TChoices choices{
        {0, "» Kontrakt"}, {1, "       » Zlecenie "}, {2, "              » Podzlecenie (zlec. do produkcji)"}};
    if (former < 0) // a list always stands on something
        choices.prepend({former, "(bez zmiany)"});
    const TFormElement choice = Input(chosen).Choices(choices).As(ekList);
    return TEChangeParentGUID("Wybierz rodzaj zdarzenia", events, Group{"Zmiana rodzaju zdarzenia", choice})
               .Execute() &&
           chosen != former && SetCommisionKind(events.KeyValueAsString(), kinds[chosen]);
}
