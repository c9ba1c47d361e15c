#include "E_AreaGUIDLoc.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/lists/TEDBChoice.h"
#include "masterdata/addresses/FR_geo_int.h"
#include "masterdata/dictionaries/C_Lookups.h"

namespace {

/// The address of a record: none when it has none yet, and nothing when the user would not choose.
std::optional<QString> ChooseAddress(const QString &object, const QString &table)
{
    const auto addresses = SqlWork->OpenClientDataSet(
        TSqlText("SELECT GUID, AdrTyp AS Inf, Adres FROM geo_int_adr_link WHERE objGUID = ? AND objTable = ? "
                 "AND provisional = 0 ORDER BY LENGTH(Adres)",
                 object, table));
    if (addresses->IsEmpty())
        return QString();
    addresses->FieldByName("GUID")->SetVisible(false);
    if (addresses->RecordCount() > 1 && !EDBChoiceExecuteDataSet("Wybór adresu", *addresses))
        return {};
    return addresses->FieldByName("GUID")->AsString();
}

class TShellLocation : public TDBAppShellModify
{
public:
    TShellLocation(TClientDataSet *dataSet, const QString &contractor) : FContractor(contractor)
    {
        SetupShell(dataSet, kmRecord, {}, "GUID");
        DefaultSQL = "SELECT * FROM erp_area_nodes";
    }

protected:
    void NewRecordHook() override
    {
        TDBAppShellModify::NewRecordHook();
        GetDataSet()->SetFieldValues("Type;KontrGUID;Symbol;GLN", QVariantList{"LOC", FContractor, "Biuro", ""});
    }

private:
    const QString FContractor;
};

class TEAreaGUIDLoc : public TEOkCancelDlg
{
public:
    TEAreaGUIDLoc(const QString &contractor, const QString &location, const QString &address)
        : TEOkCancelDlg("Lokalizacja"), FShell(&FRow, contractor), FFrame(new TFRgeo_int),
          FIsNewAddress(address.isEmpty())
    {
        setObjectName("EAreaGUIDLoc");
        FShell.OpenForKey(location.isEmpty() ? QVariant() : location, location.isEmpty() ? omNew : omEdit);
        FAddress = FIsNewAddress
                       ? TShellE_geo_int_adr_link::InsertAddressLink(FShell.KeyValueAsString(), "erp_area_nodes")
                       : address;
        FFrame->LoadAddress(FAddress);
        const TLookupList kinds = TLookupSql(
            "CALL erp_area_nodes_tools('select.lokalizacje.podtypy', '', '', '', '', '')", "symbol", "symbol");
        SetForm(Form{Row{Lookup("Symbol", "Symbol:", kinds).AnyText().Required(), Field("GLN", "GLN :").Width(14)},
                     Field("Nazwa", "Nazwa:").Wide(), Field("info", "Info.:").Wide(), Control(FFrame)},
                ValuesOf(&FSource));
    }

protected:
    /// The location is called by its address when nobody gave it a name.
    bool CanAccept() override
    {
        TSaveScope save(*SqlWork->GetConnection());
        if (!FFrame->SaveAddress())
            return false;
        FShell.EditIfNeeded();
        if (FShell["Nazwa"]->AsString().trimmed().isEmpty())
            FShell["Nazwa"]->SetValue(QString(FShell["Symbol"]->AsString() + " - " +
                                              SqlWork->GetStringValue(TSqlText(
                                                  "SELECT Adres FROM geo_int_adr_link WHERE GUID = ?", FAddress)))
                                          .left(FShell["Nazwa"]->Size()));
        if (!FShell.ApplyChanges())
            return false;
        save.Commit();
        return true;
    }
    void CancelResult() override
    {
        if (FIsNewAddress)
            TShellE_geo_int_adr_link::FinishAddressLink(false, FAddress);
    }

private:
    TBroxSQLClientDataSet FRow;
    TShellLocation FShell;
    TDataSource FSource{nullptr, &FRow};
    TFRgeo_int *const FFrame;
    const bool FIsNewAddress;
    QString FAddress;
};

} // namespace

bool EditAreaLocation(const QString &contractorGUID, const QString &locationGUID)
{
    const std::optional<QString> address =
        locationGUID.isEmpty() ? QString() : ChooseAddress(locationGUID, "erp_area_nodes");
    return address && TEAreaGUIDLoc(contractorGUID, locationGUID, *address).Execute();
}

bool EditContractorAddress(const QString &contractorGUID)
{
    std::optional<QString> address = ChooseAddress(contractorGUID, "kontrah");
    return address && EditAddress(*address, contractorGUID, "kontrah");
}
