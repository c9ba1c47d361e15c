#include "FR_DetalCrmAll.h"

#include "FR_CrmDetal.h"
#include "FR_CrmLog.h"
#include "FR_CrmOpis.h"
#include "framework/data/TBxMasterDataListener.h"

TFRDetalCrmAll::TFRDetalCrmAll(const QString &storedId, TDataSource &events)
    : FDetails(new TFRCrmDetal(storedId + "_FFRCrmDetal1", SubordinateKinds)),
      FLog(new TFRLogTasks(storedId + "_FFRCrmLog1", &events))
{
    setDocumentMode(true);
    addTab(new TFRCrmOpis(events), "Opis zdarzenia");
    addTab(FDetails, "Zdarzenia podległe");
    addTab(FLog, "Wykonane czynności");
    (new TBxMasterDataListener(this, &events, "GUID"))->AddListenerFrame(FDetails);
    connect(FDetails->DS(), &TDataSource::StateChange, this, [this] {
        const TDataSet *const rows = FDetails->Rows().GetDataSet();
        const int count = rows->Active() ? rows->RecordCount() : 0;
        setTabText(indexOf(FDetails),
                   QString("Zdarzenia podległe (%1)").arg(count > 0 ? QString::number(count) : "brak"));
    });
}

TFRDetalCrmAll::~TFRDetalCrmAll()
{
    FDetails->DS()->disconnect(this);
}

void TFRDetalCrmAll::SetDetailsVisible(bool visible)
{
    setTabVisible(indexOf(FDetails), visible);
}
