#include "TJClientDataSetDetail.h"

#include <QEvent>
#include <QVariantList>
#include <QWidget>

#include "JDB.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"

using namespace std::chrono_literals;

TJClientDataSetDetail::TJClientDataSetDetail(QObject *owner) : TBroxSQLClientDataSet(owner), FLink(*this)
{
    FTimer.setSingleShot(true);
    FTimer.setInterval(50ms);
    FTimer.callOnTimeout(this, &TJClientDataSetDetail::RefreshIfNeeded);
}

void TJClientDataSetDetail::SetMasterDataSource(TDataSource *source)
{
    if (source && source->DataSet() == this)
        throw EDatabaseError(QStringLiteral("Zbiór danych nie może zależeć sam od siebie."));
    FLink.SetDataSource(source);
}

/// Of the fields that the command names; none without a row.
QVariantList TJClientDataSetDetail::MasterValues() const
{
    QVariantList values;
    if (DataSetHasRecords(FLink.DataSet()))
        for (const TParam &param : TParams::Parsed(CommandText().Text()))
            if (const TField *const field = FLink.DataSet()->FindField(param.Name))
                values += field->Value();
    return values;
}

void TJClientDataSetDetail::OpenCursor()
{
    Params() = TParams::Parsed(CommandText().Text(), Params());
    if (DataSetHasRecords(FLink.DataSet()))
        for (TParam &param : Params())
            if (const TField *const field = FLink.DataSet()->FindField(param.Name))
                param.Value = field->Value();
    FReadFor = MasterValues();
    TBroxSQLClientDataSet::OpenCursor();
}

void TJClientDataSetDetail::DoAfterOpen()
{
    if (FReadFor.isEmpty())
        EmptyDataSet();
    TBroxSQLClientDataSet::DoAfterOpen();
}

void TJClientDataSetDetail::MasterChanged()
{
    if (!Active() || MasterValues() == FReadFor)
        return FTimer.stop();
    if (MasterValues().isEmpty()) {
        FTimer.stop();
        FReadFor.clear();
        EmptyDataSet();
    } else if (UseTimer) {
        FTimer.start();
    } else {
        RefreshIfNeeded();
    }
}

void TJClientDataSetDetail::RefreshIfNeeded()
{
    if (Active() && !IsHidden() && MasterValues() != FReadFor)
        RefreshDetail();
}

void TJClientDataSetDetail::RefreshDetail()
{
    if (!Active())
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
