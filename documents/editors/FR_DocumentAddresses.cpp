#include "FR_DocumentAddresses.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TLookupSql.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "platform/data/EachRow.h"
#include "shell/places/SysIds.h"

static bool IsGlobalOn(const char *key)
{
    static const TLookupSql globals("SELECT `Key`, `Value` FROM _db_globals WHERE `Key` LIKE 'DOC\\_with\\_%'", "Key",
                                    "Value");
    return LookupText(globals, key) == u"1";
}

static TSqlText AddressesSql(const QString &action, const QString &owner)
{
    return {"CALL geo_int_adr_link_NED_SELECT(?, ?, '', '', '', '', '', '')", action, owner};
}

/// The chosen address's key, which is empty for the contractor's own address; none when the user chose none.
static std::optional<QString> ChooseAddress(const QString &caption, const QString &action, const QString &contractor)
{
    TFlatCDSShell addresses(AddressesSql(action, contractor));
    addresses.FieldDefs() = {Col("Inf", "Inf.", 28), Col("Adres", "Adres", 55)};
    addresses.Reopen();
    if (!EDBChoiceExecute(caption, addresses))
        return {};
    return addresses.KeyValueAsString();
}

TDocumentAddresses::TDocumentAddresses()
{
    FLinks.FieldDefs() = {Col("inf", "Inf.", 14), Col("adres_text", "Adres", 40)};
    FLinks.GetDataSet()->SetOnFilterRecord(
        [this](TDataSet *) { return FWhose.value(FLinks.KeyValueAsString()) == FContractor; });
}

bool TDocumentAddresses::AreKept()
{
    return IsGlobalOn("DOC_with_AdrLink");
}

void TDocumentAddresses::Open(const QString &objectGUID, const QString &objectTable, const QString &contractor)
{
    FObject = objectGUID;
    FTable = objectTable;
    FContractor = contractor;
    FLinks.DefaultSQL = AddressesSql("SELECT.ObjGUID.ADR.List", objectGUID);
    ReadLinks();
}

/// New ones are of the present contractor.
void TDocumentAddresses::ReadLinks()
{
    FLinks.GetDataSet()->SetFiltered(false);
    FLinks.Reopen();
    FLinks.WithAllRows([this] {
        ReadEachRow(*FLinks.GetDataSet(), [this] {
            if (const QString link = FLinks.KeyValueAsString(); !FWhose.contains(link))
                FWhose[link] = FContractor;
        });
    });
    FLinks.GetDataSet()->SetFiltered(true);
}

void TDocumentAddresses::ShowOf(const QString &contractor)
{
    FContractor = contractor;
    ReapplyFilter(FLinks.GetDataSet());
}

void TDocumentAddresses::DropOthers()
{
    for (const QString &link : FWhose.keys())
        if (FWhose[link] != FContractor)
            Delete(link);
}

TFormElement TDocumentAddresses::Describe(const std::function<QString()> &contractor,
                                          const std::function<bool()> &canChange)
{
    auto *const list = new TGridList;
    list->SetDataSource(FLinks.DS());
    list->SetEmptyText("<Brak adresów>");
    list->SetAutoFitColWidths(true);
    list->setFocusPolicy(Qt::ClickFocus);
    list->setFixedHeight(list->verticalHeader()->defaultSectionSize() * 7 / 2);
    const auto choice = [&](const QString &caption, TPurpose purpose) {
        return Button(caption, [=, this] { Choose(purpose, contractor()); }).Enabled([=] {
            return canChange() && !contractor().isEmpty();
        });
    };
    const auto remove = [this] {
        if (FLinks.HasRecords() && DBScreenApp->AskYesNo("Czy usunąć adres?\n\n" + FLinks["adres_text"]->AsString()))
            Delete(FLinks.KeyValue());
    };
    return Group{" Adresy   ", Control(list),
                 Row{choice("Adres dostawy", {"Dost", "SELECT.adr_dostawy_for_kontrah"}),
                     choice("Adres odbioru", {"Odbior", "SELECT.adr_odbioru_for_kontrah"})
                         .Visible([kept = IsGlobalOn("DOC_with_AdrLink_Odbior")] { return kept; }),
                     Button("Usuń", remove).Enabled([=, this] { return canChange() && FLinks.HasRecords(); })}}
        .Visible([this] { return IsOpen(); });
}

void TDocumentAddresses::Choose(const TPurpose &purpose, const QString &contractor)
{
    std::optional<QString> address = ChooseAddress("Wybór adresu", purpose.Action, contractor);
    if (address == "INNY_KONTRAHENT") {
        const auto other = TPlaces::Place(siKontrahent)->ChooseRecord({});
        if (!other)
            return;
        address = ChooseAddress("Wybór adresu " + (*other)["Nazwa"]->AsString(), QString(purpose.Action) + ".Inny",
                                other->KeyValueAsString());
    }
    if (!address)
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL geo_int_adr_link_NED('REC.CLONE', ?, '', '', '', '', ?, ?, ?, '', '')",
                      address->isEmpty() ? "DEFAULT" : *address, FObject, FTable, purpose.Type});
    save.Commit();
    ReadLinks();
}

void TDocumentAddresses::Delete(const QVariant &link)
{
    SqlWork->ExecSQL({"CALL geo_int_adr_link_NED('REC.DELETE', ?, '', '', '', '', '', '', '', '', '')", link});
    FWhose.remove(link.toString());
    ReadLinks();
}

void TDocumentAddresses::DeleteAll()
{
    for (const QString &link : FWhose.keys())
        Delete(link);
}
