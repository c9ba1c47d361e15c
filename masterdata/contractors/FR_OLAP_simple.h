#pragma once

#include <QWidget>

#include "framework/data/TJClientDataSet.h"
#include "platform/data/TDataSource.h"

class TGridList;

/// A small table under its name, which the server works out for one record: a contractor's turnover, his last order.
/// It is as high as its rows, so a window stacks several; each follows a TBxMasterDataListener.
class TFROLAP_simple : public QWidget
{
    Q_OBJECT
public:
    /// One of the table olap_funkcje.
    explicit TFROLAP_simple(const QString &functionId, QWidget *owner = nullptr);

    // Another value asks the server again.
    void SetKeyValue(const QString &key);
    void SetMasterKey(const QString &key, bool) { SetKeyValue(key); }
    void Refresh();

private:
    const QString FFunctionId;
    QString FKeyValue;
    TBroxSQLClientDataSet FRows;
    TDataSource FSource{nullptr, &FRows};
    TGridList *FGrid;
};
