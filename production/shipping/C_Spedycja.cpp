#include "C_Spedycja.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/TDataSetProvider.h"
#include "production/construction/C_TOBColumns.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "shell/places/SysIds.h"

QString CreateShipmentCommission(const QString &orderGUID)
{
    const QString guid = NewGUIDString();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        {"DO crm_Create_Commision(?, 13, 3, '', '', 0, '', '', crm_GetZlecenie_ForCase_GUID(?), '', '', '', '')", guid,
         orderGUID});
    SqlWork->ExecSQL({"INSERT INTO spedycje (GUID, osoba_wystawil) VALUES (?, ?)", guid, User->GetFullName()});
    save.Commit();
    TPlaces::Broadcast(RECORDSCHANGED, int(siSpedycja), QVariantList{guid});
    return guid;
}

void DeleteShipmentCommission(const QString &guid)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_Kolie_Lock((SELECT case_guid FROM crm_commisions WHERE GUID = ?))", guid});
    if (SqlWork->ExecSQL({"UPDATE crm_commisions SET deleted = 1 WHERE GUID = ? AND NOT EXISTS "
                          "(SELECT 1 FROM pr_kolie_ng WHERE GUID_WZ = crm_commisions.GUID)",
                          guid}) == 0)
        throw EError("Na tę spedycję załadowano tymczasem kolie.");
    UpdateCommisionAggregates(guid);
    save.Commit();
}

// Beside the event

TShellESpedycjaEx::TShellESpedycjaEx(TDBAppShellModify &shipment)
{
    SetupShell(kmList, "s", "GUID");
    DefaultSQL = "SELECT s.* FROM spedycje s";
    MasterLinkField = "GUID";
    LinkToMasterInSQL = true;
    Permissions = spEdit;
    *FieldDefs().Add() = Col("adresat_GUID", "Odbierający").OnChange([this](TField *) { ReceiverChosen(); });
    SetMasterShell(&shipment);
}

void TShellESpedycjaEx::ReceiverChosen()
{
    const QVariantList receiver = SqlWork->GetRowValues(
        {"SELECT nazwa, CONCAT_WS(', ', NULLIF(ulica, ''), NULLIF(CONCAT_WS(' ', zipcode, NazwaMiasta), '')) AS adres "
         "FROM kontrah WHERE GUID = ? AND GUID <> ''",
         FieldByName("adresat_GUID")->Value()});
    if (receiver.isEmpty())
        return;
    FieldByName("adresat_nazwa")->SetValue(receiver[0]);
    FieldByName("adresat_adres")->SetValue(receiver[1]);
}

// Its parcels

TShellKolieNgWSped::TShellKolieNgWSped(TDBAppShellModify &shipment) : FShipment(shipment)
{
    SetupShell(kmList, "k", "GUID");
    Permissions = spEdit;
    NoMasterKeyCopy = true;
    FieldDefs() = {Col("Nr_kolii", "Nr kolii", 8),
                   Col("opis", "Nazwa kolii", 20),
                   Col("uwagi", "Uwagi", 16),
                   Quantity("Ilosc", "Ilość całk.", 9).Sum(),
                   Col("masa_realna", "Masa całk.", 12).Format(MassFormat).Sum(),
                   Unseen("GUID_WZ"),
                   OtherColumns()};
    SetMasterShell(&shipment);
}

TSqlText TShellKolieNgWSped::GetDefaultSQL()
{
    return {"SELECT k.* "
            "FROM pr_kolie_ng k "
            "WHERE k.case_GUID = ? AND k.GUID_WZ IN ('', ?) ORDER BY NATURAL_SORT_KEY(k.Nr_kolii)",
            FShipment["case_guid"]->Value(), FShipment.KeyValue()};
}

void TShellKolieNgWSped::AttachParcel(const QVariant &parcel, bool attached)
{
    GotoRow(*GetDataSet(), KeyFieldName, parcel);
    EditIfNeeded();
    FieldByName("GUID_WZ")->SetValue(attached ? FShipment.KeyValueAsString() : QString(""));
    Post();
}

void TShellKolieNgWSped::CheckStillFree()
{
    QVariantList attached;
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        if (FieldByName("GUID_WZ")->OldValue().toString().isEmpty() && !FieldByName("GUID_WZ")->AsString().isEmpty())
            attached += KeyValue();
    });
    if (attached.isEmpty())
        return;
    const QString taken = SqlWork->GetStringValue(
        {"SELECT GROUP_CONCAT(k.Nr_kolii, ' (spedycja ', C.nrwewn, ')' ORDER BY k.Nr_kolii SEPARATOR ', ') "
         "FROM pr_kolie_ng k JOIN crm_commisions C ON C.GUID = k.GUID_WZ WHERE k.GUID IN (?)",
         attached});
    if (!taken.isEmpty())
        throw EDatabaseError("Ktoś inny załadował tymczasem kolie: " + taken +
                             ". Usuń je z tej spedycji (F7) i zapisz ją ponownie.");
}

// The shipment

TShellESpedycja::TShellESpedycja()
{
    SetupShell(kmRecord, "C", "GUID");
    Permissions = spEdit;
    RightName = ShipmentsRight;
    OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    DefaultSQL = "SELECT C.GUID, C.idn, C.nrwewn, C.Temat, C.Data, C.`Status`, C.Opis, "
                 "C.Rodzaj, C.PodRodzaj, C.case_guid, C.DeadLine, C.StartTime, C.EndTime, C.typ "
                 "FROM crm_commisions C "
                 "WHERE C.Rodzaj = 13 AND C.PodRodzaj = 3 AND C.deleted = 0";
    // Lists and calendars know it as an event of that one day.
    const auto follow = [](TField *issued) {
        for (TField *const day : issued->DataSet()->FieldList("Data;EndTime"))
            day->SetValue(issued->Value());
    };
    FieldDefs() = {Col("nrwewn", "Nr wewn"), Col("StartTime", "Data wystawienia").Format("yyyy-mm-dd").OnChange(follow),
                   Col("DeadLine", "Termin wysyłki").Format("yyyy-mm-dd").OnSetText(SetPlannedDay), OtherColumns()};
}

/// A shipment that came from elsewhere may lack its extension.
void TShellESpedycja::BeforeOpenDetails()
{
    TDBAppShellModify::BeforeOpenDetails();
    if (HasRecords() && !ReadOnly())
        SqlWork->ExecSQL(
            {"INSERT INTO spedycje (GUID) SELECT ? FROM DUAL WHERE NOT EXISTS (SELECT 1 FROM spedycje WHERE GUID = ?)",
             KeyValue(), KeyValue()});
}

void TShellESpedycja::ApplyRecord()
{
    SqlWork->ExecSQL({"CALL pr_Kolie_Lock(?)", OrderGUID()});
    if (SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM crm_commisions WHERE GUID = ? AND deleted = 0", KeyValue()}) ==
        0)
        throw EDatabaseError("Tę spedycję ktoś tymczasem usunął.");
    Parcels.CheckStillFree();
    TDBAppShellModify::ApplyRecord();
    UpdateCommisionAggregates(KeyValueAsString());
    SqlWork->ExecSQL({"CALL pr_przesunieciaMW_Rebuild_Przekazy_z_Sped(0, ?)", KeyValue()});
}

void TShellESpedycja::ApplyEnded(bool ok)
{
    TDBAppShellModify::ApplyEnded(ok);
    if (!ok)
        return;
    TransfersChanged();
    TPlaces::Broadcast(RECORDSCHANGED, int(siKolie), QVariantList());
}
