#include "GUI_KartyPracy.h"

#include "E_KartyPracy.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "production/construction/C_TOB.h"

/// A card is issued by the wizard, never begun here.
bool TDBPlacesKartyPracy::PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode)
{
    return mode != omNew && !key.toString().isEmpty() && TDBPlaces::PrepareEdit(record, key, mode);
}

void TDBPlacesKartyPracy::FindAndEditWorkCard(int cardNumber)
{
    if (const QString found = TShellE_KartyPracy::FindKartaPracy(cardNumber); !found.isEmpty())
        ModifyItem(found, omEdit);
}

void TDBPlacesKartyPracy::PrepareWorkCardDelete(int idn)
{
    SqlWork->ExecSQL({"CALL pr_KartyPracy_Delete(2, ?, 0, @T)", idn});
}

void TDBPlacesKartyPracy::EndWorkCardDelete(int idn)
{
    SqlWork->ExecSQL({"CALL pr_KartyPracy_Delete(0, ?, 0, @T)", idn});
}

bool TDBPlacesKartyPracy::RunWorkCardDelete(int type)
{
    static const QString kept = "Karty te nie mogą zostać usunięte!";
    const TSqlText deletion("CALL pr_KartyPracy_Delete(1, 0, ?, @T)", type);
    TClientDataSetBrowseShell refused;
    refused.SetupShell(kmList, {}, "idn");
    refused.FieldDefs() = {Col("idn", "Id", 7), Col("nrwewn", "Nr wewn", 20), Col("Temat", "Temat", 40),
                           Col("NameStatus", "Status", 16), Quantity("Work_Duration", "Wykonane godz.")};
    refused.DefaultSQL = deletion;
    QString reason;
    {
        TSaveScope save(*SqlWork->GetConnection());
        if (type == fromList || type == fromEditor) {
            refused.Reopen();
            reason = SqlWork->GetStringValue("SELECT @T AS Msg");
        } else {
            SqlWork->ExecSQL(deletion);
        }
        if (!refused.HasRecords())
            save.Commit();
    }
    if (!refused.HasRecords()) {
        WorkCardsChanged({});
        TobChanged();
        return true;
    }
    DBScreenApp->ShowWarning(reason.isEmpty() ? kept : reason + "   " + kept);
    EDBChoiceExecute(kept, refused);
    return false;
}

TDBPlacesKartyPracy *DBPlacesKartyPracy()
{
    return static_cast<TDBPlacesKartyPracy *>(TPlaces::Place(siKartyPracy));
}

static TAreaPlaces WorkCardPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKartyPracy>(
        {.SysId = siKartyPracy,
         .Caption = "Karty pracy",
         .Icon = "view-task",
         .Right = WorkCardsRight,
         .Card = CardOf<TEKartyPracy, TShellE_KartyPracy>(),
         .Names = {"SELECT CONCAT_WS(' ', nrwewn, Temat) FROM crm_commisions WHERE GUID = ?"}});
});
