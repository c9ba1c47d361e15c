#include "TDataSource.h"

#include "TDataSetPrivate.h"

TDataSource::TDataSource(QObject *owner, TDataSet *dataSet) : QObject(owner)
{
    SetDataSet(dataSet);
}

TDataSource::~TDataSource()
{
    if (FDataSet)
        FDataSet->D->Sources.removeOne(this);
    FDataSet = nullptr;
    while (!FLinks.isEmpty()) {
        TDataLink *const link = FLinks.takeLast();
        link->FDataSource = nullptr;
        link->SourceGone();
    }
}

void TDataSource::SetDataSet(TDataSet *dataSet)
{
    if (dataSet == FDataSet)
        return;
    if (FDataSet)
        FDataSet->D->Sources.removeOne(this);
    FDataSet = dataSet;
    if (dataSet)
        dataSet->D->Sources += this;
    TellAll(FLinks, [](TDataLink *link) { link->ActiveChanged(); });
    Q_EMIT StateChange();
    Q_EMIT DataChange(nullptr);
}

TDataLink::~TDataLink()
{
    if (FDataSource)
        FDataSource->FLinks.removeOne(this);
}

void TDataLink::SetDataSource(TDataSource *source)
{
    if (source == FDataSource)
        return;
    if (FDataSource)
        FDataSource->FLinks.removeOne(this);
    FDataSource = source;
    if (source)
        source->FLinks += this;
    ActiveChanged();
}

TDataSet *TDataLink::DataSet() const
{
    return FDataSource ? FDataSource->DataSet() : nullptr;
}

bool TDataLink::Active() const
{
    return DataSet() && DataSet()->Active();
}
