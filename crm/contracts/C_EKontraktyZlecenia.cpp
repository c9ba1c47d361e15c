#include "C_EKontraktyZlecenia.h"

#include "crm/links/C_CommisionLinks.h"
#include "crm/model/C_EventCommands.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TFieldRef.h"
#include "platform/data/TSQLConnection.h"

TShellEKontraktyZlecenia::TShellEKontraktyZlecenia(TKindKey defaultKind) : TShlEComsPersist(defaultKind)
{
    Kontrakt.SetMasterShell(this);
    Zlecenie.SetMasterShell(this);
    for (const TDataSource *const rows : {DS(), Kontrakt.DS(), Zlecenie.DS()})
        connect(rows, &TDataSource::DataChange, this, [this](const TField *field) {
            if (field)
                FollowChange(*field);
        });
}

void TShellEKontraktyZlecenia::FollowChange(const TField &changed)
{
    TShellEZlecPersist *const row = CostOrder();
    if (!row || row->ReadOnly() || !row->HasRecords() ||
        row->GetDataSet()->State() == dsInsert) // that begins with values of its own
        return;
    for (const auto &[ofEvent, ofRow] : {std::pair(FieldByName("nrwewn"), row->FieldByName("nr_zlecenia")),
                                         {FieldByName("Temat"), row->FieldByName(row->SubjectField)}}) {
        if (&changed == ofEvent && ofRow->AsString().left(255) != changed.AsString())
            TFieldRef(ofRow).Assign(changed.Value());
        else if (&changed == ofRow && ofEvent->AsString() != changed.AsString().left(255))
            TFieldRef(ofEvent).Assign(changed.AsString().left(255));
    }
}

TShellEZlecPersist *TShellEKontraktyZlecenia::CostOrder()
{
    if (!HasRecords() || !FieldByName("template_osoba")->AsString().isEmpty())
        return nullptr;
    if (GetKind() == ContractKind)
        return &Kontrakt;
    return GetRodzaj() == rzOrder ? &Zlecenie : nullptr;
}

void TShellEKontraktyZlecenia::BeginCostOrder(const QString &contractor)
{
    Kontrakt.Close();
    Zlecenie.Close();
    TShellEZlecPersist *const row = CostOrder();
    if (!row || !row->OpenForKey({}, omNew))
        return;
    const QString contract =
        row == &Kontrakt
            ? QString()
            : SqlWork->GetStringValue({"SELECT IF(Rodzaj = 1, GUID, KontraktGUID) FROM zlec WHERE GUID = ?",
                                       FieldByName("ParentGUID")->AsString()});
    row->GetDataSet()->SetFieldValues(
        "nr_zlecenia;kontrguid;KontraktGUID;" + row->SubjectField,
        QVariantList{FieldByName("nrwewn")->AsString(), contractor, contract, FieldByName("Temat")->AsString()});
    row->Post();
}

void TShellEKontraktyZlecenia::ApplyRecord()
{
    if (TShellEZlecPersist *const row = CostOrder(); row && row->GetChangeCount() > 0) {
        row->SettleNumber();
        EditIfNeeded();
        FieldByName("nrwewn")->SetValue(row->FieldByName("nr_zlecenia")->AsString());
        FieldByName("Temat")->SetValue(row->FieldByName(row->SubjectField)->AsString().left(255));
        // Not a second warning about its dates, in the middle of the save.
        const QScopedValueRollback quiet(Interactive, false);
        Post();
    }
    TShlEComsPersist::ApplyRecord();
}

// New ones

const QList<TCostOrderKind> &TCostOrderKind::All()
{
    static const QList<TCostOrderKind> kinds{{"K", "Nowy kontrakt", ContractKind, {}},
                                             {"Z", "Nowe samodzielne zlecenie", OrderKind, {}},
                                             {"KZ", "Nowe zlecenie do kontraktu", OrderKind, ContractKind},
                                             {"PZ", "Nowe zlecenie do produkcji", SubOrderKind, OrderKind}};
    return kinds;
}

const TCostOrderKind &TCostOrderKind::Of(const QString &code)
{
    const auto found = std::ranges::find(All(), code, &TCostOrderKind::Code);
    if (found == All().end())
        throw EError(QString("Nie ma zleceń rodzaju \"%1\".").arg(code));
    return *found;
}

void TCostOrderKind::CheckParent(const QString &parent) const
{
    if (!Parent || SqlWork->GetIntegerValue(
                       TSqlText("SELECT COUNT(*) FROM crm_commisions C WHERE GUID = ? AND Rodzaj = ? AND PodRodzaj = ? "
                                "AND deleted = 0 AND ",
                                parent, Parent->Kind, Parent->SubKind) +
                       NoTemplates()))
        return;
    throw EError(Parent == ContractKind
                     ? "Wskaż na liście kontrakt, do którego ma należeć nowe zlecenie."
                     : "Wskaż na liście zlecenie, do którego ma należeć nowe zlecenie do produkcji.");
}

/// A week of work from today, with another to spare.
static void PlanNewCostOrder(TDataSet &event)
{
    const QDateTime today = QDate::currentDate().startOfDay();
    event.SetFieldValues("StartTime;Work_StartTime;Duration;DeadLine",
                         QVariantList{today, today, 168, today.addDays(14)});
}

QString CreateCostOrder(const TNewCostOrder &order)
{
    const TCostOrderKind &kind = TCostOrderKind::Of(order.Code);
    const QString parent = kind.Parent ? order.Parent : QString();
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    kind.CheckParent(parent);

    TShellEKontraktyZlecenia event(kind.Kind);
    event.NewEvent();
    event.GetDataSet()->SetFieldValues("nrwewn;Temat;Opis;ParentGUID",
                                       QVariantList{order.Number.trimmed(), order.Subject, order.Subject, parent});
    PlanNewCostOrder(*event.GetDataSet());
    event.BeginCostOrder(order.Contractor);
    // Whoever has to do with the whole sees its new part.
    TUser_linksShellPersist ofParent;
    ofParent.SetEventGUID(parent);
    for (const int level : {plResponsible, plPerformer, plInformed})
        event.Persons.SetPersons(level, ofParent.PersonsOf(level));
    if (!event.ApplyChanges())
        throw EAbort();

    const QString key = event.GetKeyValue();
    SqlWork->ExecSQL({"CALL crm_LinkZlecPersons(?, ?)", key, order.Contractor});
    SetReadState(key, true);
    save.Commit();
    return key;
}

bool SetCommisionKind(const QString &key, TKindKey kind)
{
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    const auto former = GetEventKind(key);
    if (SqlWork->ExecSQL(
            {"UPDATE crm_commisions SET rodzaj = ?, podrodzaj = ? WHERE GUID = ?", kind.Kind, kind.SubKind, key}) == 0)
        return false;
    CheckPlaceInTree(key);
    if (former && *former != kind)
        AddLogEntry(key, {"CHANGE_KIND", M_CRM->Kind(*former).Nazwa, M_CRM->Kind(kind).Nazwa});
    TShellEKontraktyZlecenia event;
    TShellEZlecPersist *const row = event.OpenEvent(key) ? event.CostOrder() : nullptr;
    if (row && row->HasRecords()) {
        // Events of the other kinds go by the number of their parent.
        if (TField *const number = row->FieldByName("nr_zlecenia"); row->IsNumberTaken(number->AsString())) {
            row->EditIfNeeded();
            number->SetValue(QString(""));
        }
        row->SettleNumber();
        event.ApplyChanges();
    }
    UpdateCommisionAggregates(key);
    save.Commit();
    return true;
}
