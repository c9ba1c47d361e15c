#include "FR_KontrahTasks.h"
#include "crm/attachments/C_DocumentStore.h"
#include "crm/events/C_Commisions.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "masterdata/contractors/ICrm.h"

static class TCrm : public ICrm
{
public:
    TCrm() { Crm = this; }
    QWidget *NewEventList(TDataSource *contractors, bool deferred) override
    {
        return new TFRKontrahTasks(contractors, deferred);
    }
    bool MayAddEvents() override { return MayAddToEvents(); }
    void NewNote(const QString &contractor, const QString &text) override
    {
        NewEvent({.Kind = rzNote,
                  .AllowedKinds = {rzNote},
                  .Opis = text,
                  .StartTime = QDateTime::currentDateTime(),
                  .KontrGUID = contractor});
    }
    QString StoreTerms(const QString &contractor, const QString &name, const QByteArray &content) override
    {
        return StoreDocument({"kontrah", contractor}, {.Name = name, .Content = content, .Family = FormFamily});
    }
} OwnCrm;
