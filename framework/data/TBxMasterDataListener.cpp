#include "TBxMasterDataListener.h"

#include "platform/data/TDataSet.h"

using namespace std::chrono_literals;

TBxMasterDataListener::TBxMasterDataListener(QObject *owner, TDataSource *master, const QString &keyField,
                                             bool deferred)
    : QObject(owner), FKeyField(keyField), FLink(*this)
{
    FTimer.setParent(this);
    FTimer.setInterval(deferred ? 290ms : 0ms);
    FTimer.callOnTimeout(this, &TBxMasterDataListener::RefreshListener);
    FLink.SetDataSource(master);
    ReadKey();
    FTimer.stop(); // frames hear of this record when they are added
}

void TBxMasterDataListener::ReadKey()
{
    const bool isEmpty = !FLink.Active() || FLink.DataSet()->IsEmpty();
    const QString key = isEmpty ? QString() : FLink.DataSet()->FieldByName(FKeyField)->AsString();
    if (isEmpty == FMasterEmpty && key == FKeyValue)
        return;
    FKeyValue = key;
    FMasterEmpty = isEmpty;
    if (isEmpty || FTimer.interval() == 0)
        RefreshListener();
    else
        FTimer.start();
}

void TBxMasterDataListener::RefreshListener()
{
    FTimer.stop();
    Q_EMIT MasterChanged(FKeyValue, FMasterEmpty);
}

void TBxMasterDataListener::RefreshSoon()
{
    FTimer.start();
}
