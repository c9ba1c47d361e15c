#include "TJClientDataSetDetail.h"

#include <QEvent>
#include <QVariantList>
#include <QWidget>

#include "JDB.h"
#include "JSql.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlClauses.h"
#include "platform/forms/TApplication.h"

using namespace std::chrono_literals;

TJClientDataSetDetail::TJClientDataSetDetail(QObject *owner) : TBroxSQLClientDataSet(owner), FLink(*this)
{
    FTimer.setParent(this);
    FTimer.setInterval(50ms);
    FTimer.callOnTimeout(this, &TJClientDataSetDetail::RefreshIfNeeded);
}

void TJClientDataSetDetail::SetMasterDataSource(TDataSource *source)
{
    if (source && source->DataSet() == this)
        throw EDatabaseError(QStringLiteral("Zbiór danych nie może zależeć sam od siebie."));
    FLink.SetDataSource(source);
}

/// For the master's current row.
TSqlText TJClientDataSetDetail::Statement() const
{
    const TDataSet &master = *FLink.DataSet();
    TSqlText sql = CommandText();
    if (OnDetailNeedSQL)
        OnDetailNeedSQL(master, sql);
    TParams linked;
    for (const TParam &param : TParams::Parsed(sql.Text()))
        if (const TField *const field = master.FindField(param.Name))
            linked.Set(param.Name, field->Value());
    if (linked.Count() == 0 && !OnDetailNeedSQL)
        throw EUnknownField("Zapytanie nie wskazuje żadnego pola danych nadrzędnych:\n" + sql.ToString());
    return sql.Bound(linked);
}

bool TJClientDataSetDetail::IsOutdated() const
{
    return Active() && DataSetHasRecords(FLink.DataSet()) && FRead != Statement();
}

void TJClientDataSetDetail::OpenCursor()
{
    const TSqlText command = CommandText();
    const bool hasMaster = DataSetHasRecords(FLink.DataSet());
    FWaitsForMaster = command.IsEmpty() && OnDetailNeedSQL && !FLink.Active();
    if (FWaitsForMaster)
        return;
    TSqlText sql = hasMaster || (command.IsEmpty() && FLink.Active()) ? Statement() : command;
    FRead = hasMaster ? std::optional(sql) : std::nullopt;
    if (!hasMaster && TSqlClauses(sql).IsSelect())
        sql = AddSQLWhere(sql, "0=1");
    Params() = TParams::Parsed(sql.Text(), Params());
    Provider()->DataSet()->SetCommandText(sql); // without a command it tells where changes go
    SetCommandText(sql);
    const auto restore = qScopeGuard([&] { SetCommandText(command); });
    TBroxSQLClientDataSet::OpenCursor();
}

void TJClientDataSetDetail::DoAfterOpen()
{
    if (!FRead)
        EmptyDataSet();
    TBroxSQLClientDataSet::DoAfterOpen();
}

void TJClientDataSetDetail::MasterChanged()
{
    if (FWaitsForMaster && FLink.Active())
        return Open();
    if (!IsOutdated()) {
        FTimer.stop();
        if (Active() && !DataSetHasRecords(FLink.DataSet()) && std::exchange(FRead, std::nullopt))
            EmptyDataSet();
    } else if (UseTimer) {
        FTimer.start();
    } else {
        RefreshIfNeeded();
    }
}

void TJClientDataSetDetail::RefreshIfNeeded()
{
    if (!IsHidden() && IsOutdated())
        RefreshDetail();
}

void TJClientDataSetDetail::RefreshDetail()
{
    if (!Active() || !DataSetHasRecords(FLink.DataSet()))
        return;
    FTimer.stop();
    try {
        Refresh();
    } catch (...) {
        if (ChangeCount() == 0)
            EmptyDataSet(); // rows of another master would deceive people
        throw;
    }
}

// Where it is shown

void TJClientDataSetDetail::RegisterGridFrame(QWidget *view)
{
    if (FViews.contains(view))
        return;
    FViews += view;
    view->installEventFilter(this);
    connect(view, &QObject::destroyed, this, [this, view] { FViews.removeOne(view); });
    RefreshIfNeeded();
}

bool TJClientDataSetDetail::IsHidden() const
{
    return !FViews.isEmpty() &&
           std::none_of(FViews.begin(), FViews.end(), [](const QWidget *view) { return view->isVisible(); });
}

bool TJClientDataSetDetail::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Show)
        TApplication::Safely([this] { RefreshIfNeeded(); });
    return TBroxSQLClientDataSet::eventFilter(watched, event);
}
