#pragma once

#include "C_EventRow.h"
#include "crm/events/C_CommisionQueries.h"
#include "framework/lists/TFRGridView.h"

/// The events of some kinds below the current one of another list, as far as the user sees them, with the commands for
/// them. It reads only what somebody looks at.
class TFRCrmDetal : public TFRGridView
{
    Q_OBJECT
public:
    /// The user's columns are kept under that name.
    TFRCrmDetal(const QString &storedId, const TKindSet &kinds);
    ~TFRCrmDetal() override;

    /// For TBxMasterDataListener.
    void SetMasterKey(const QString &key, bool masterEmpty);
    const TShellCRMDetal &Rows() const { return FRows; }

protected:
    void showEvent(QShowEvent *event) override;

private:
    void AddCommands();
    void Read();

    TShellCRMDetal FRows;
    QString FMaster;
    bool FStale = true;
};

/// What stands below an event in most lists.
inline const TKindSet SubordinateKinds{rzStage,  rzRequest, rzConclusion, rzMeeting, rzVisit,         rzNote,
                                       rzLetter, rzTask,    rzAgreement,  rzOrder,   rzCorrespondence};
