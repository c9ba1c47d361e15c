#pragma once

#include "platform/data/TDataSource.h"
#include "platform/forms/TPause.h"

/// Tells the frames below a list or an editor which record of the master they belong to:
///
///     auto *const listener = new TBxMasterDataListener(this, &Contractors, "GUID");
///     listener->AddListenerFrame(ContactsFrame);
///
/// Somebody who scrolls through the master is not held up: the frames hear of the record he stays on.
class TBxMasterDataListener : public QObject
{
    Q_OBJECT
public:
    /// The master must have the field. Without deferred the frames follow every record at once.
    TBxMasterDataListener(QObject *owner, TDataSource *master, const QString &keyField, bool deferred = true);

    /// A frame has a method SetMasterKey(const QString &key, bool masterEmpty). It hears of the current record at once.
    template <class TFrame>
    void AddListenerFrame(TFrame *frame)
    {
        connect(this, &TBxMasterDataListener::MasterChanged, frame, &TFrame::SetMasterKey, Qt::UniqueConnection);
        frame->SetMasterKey(FKeyValue, FMasterEmpty);
    }

    const QString &KeyValue() const { return FKeyValue; }
    /// The details of the same record are others now.
    void RefreshListener();
    /// Refreshes once the master has been read again too.
    void RefreshSoon();

Q_SIGNALS:
    void MasterChanged(const QString &key, bool masterEmpty);

private:
    class TLink : public TDataLink
    {
    public:
        explicit TLink(TBxMasterDataListener &owner) : FOwner(owner) {}

    private:
        void ActiveChanged() override { FOwner.ReadKey(); }
        void RecordChanged(TField *) override { FOwner.ReadKey(); }

        TBxMasterDataListener &FOwner;
    };

    void ReadKey();

    const QString FKeyField;
    QString FKeyValue;
    bool FMasterEmpty = true;
    TPause FTimer;
    TLink FLink;
};
