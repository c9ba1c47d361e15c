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
    const auto tellCount = [this](QWidget *page, const QString &caption, const TDataSource *rows) {
        connect(rows, &TDataSource::StateChange, this, [=, this] {
            const TDataSet *const set = rows->DataSet();
            const int count = set && set->Active() ? set->RecordCount() : 0;
            setTabText(indexOf(page), QString("%1 (%2)").arg(caption, count > 0 ? QString::number(count) : "brak"));
        });
    };
    tellCount(FDetails, "Zdarzenia podległe", FDetails->DS());
    tellCount(FLog, "Wykonane czynności", FLog->DS());
    FLog->ReadUnseen();
}

TFRDetalCrmAll::~TFRDetalCrmAll()
{
    FDetails->DS()->disconnect(this);
    FLog->DS()->disconnect(this);
}

void TFRDetalCrmAll::SetDetailsVisible(bool visible)
{
    setTabVisible(indexOf(FDetails), visible);
}
