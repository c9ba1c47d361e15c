#pragma once

#include "TFGridList.h"

class TDBAppShellModify;

/// The list of what belongs to the current record of another one: stock of a goods item, contacts of a contractor. It
/// reads only what somebody sees. The shell knows its master (SetMasterShell) and the column with its key.
class TFDetailList : public TFGridList
{
    Q_OBJECT
public:
    explicit TFDetailList(TDBAppShellModify &shell);

    /// For TBxMasterDataListener.
    void SetMasterKey(const QString &key, bool masterEmpty);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void Read();

    TDBAppShellModify &FDetails;
    QString FKey;
    bool FStale = true;
};
