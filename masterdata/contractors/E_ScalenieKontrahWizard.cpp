#include "E_ScalenieKontrahWizard.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TLookupSql.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IEventLog.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "shell/places/SysIds.h"

namespace {

class TEScalenieKontrahWizard : public TEWizardPersist
{
public:
    TEScalenieKontrahWizard(const QString &guid, const QString &nip)
        : TEWizardPersist("EScalenieKontrahWizard", "Scalenie kontrahentów"), FSource(guid),
          FSourceName(TPlaces::Place(siKontrahent)->GetDisplayText(guid)),
          FTargets(TSqlText("SELECT idn, GUID, Symbol, nazwa, nip, regon, ulica, zipcode, NazwaMiasta FROM kontrah K "
                            "WHERE deleted = 0 AND _Bare_Nip(nip) = _Bare_Nip(?) AND GUID <> ? AND ",
                            nip, guid) +
                   VisibleContractors() + " ORDER BY Symbol")
    {
        FTargets.FieldDefs() = {Col("idn", "ID", 5),
                                Col("Symbol", "Symbol", 14),
                                Col("nazwa", "Nazwa", 36),
                                Col("nip", "Nip", 12),
                                Col("regon", "Regon", 11),
                                Col("ulica", "Ulica", 18),
                                Col("zipcode", "Kod poczt.", 8),
                                Col("NazwaMiasta", "Miasto", 16)};
        FTargets.Reopen();
        auto *const grid = new TGridList;
        grid->SetDataSource(FTargets.DS());
        grid->SetEmptyText("Brak pozycji");
        grid->SetAutoFitColWidths(true);
        setMinimumSize(fontMetrics().height() * 60, fontMetrics().height() * 24);
        AddPage({"Zamień na kontrahenta", "Zamień wybranego kontrahenta na kontrahenta z listy",
                 Form{Text("Wybrany kontrahent: " + FSourceName), Control(grid)}});
    }

    QString MergedInto;

protected:
    bool ApplyResult() override
    {
        if (!FTargets.HasRecords() ||
            !DBScreenApp->AskYesNo(QString("Czy napewno scalić?\n\nWszystko, co dotyczy kontrahenta „%1”, przejdzie na "
                                           "kontrahenta „%2”. Tego nie można cofnąć.")
                                       .arg(FSourceName, FTargets["nazwa"]->AsString()),
                                   false))
            return true;
        if (const QString refusal = Merge(FTargets.KeyValueAsString()); !refusal.isEmpty())
            DBScreenApp->ShowWarning(refusal);
        else
            MergedInto = FTargets.KeyValueAsString();
        return true;
    }

private:
    QString Merge(const QString &target)
    {
        constexpr int edited = 3, deleted = 4;
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL("CALL kelt_kontrah_tools('INIT', '', '', '', '', '', '')");
        SqlWork->ExecSQL({"CALL kelt_kontrah_tools('SCAL.guid', ?, ?, '', '', '', '')", FSource, target});
        const QString refusal = SqlWork->GetStringValue("SELECT IFNULL(@result, '') AS MSG");
        if (refusal.isEmpty() && EventLog) {
            const QString text = QString("Scalenie kontrahentów: %1 %2 zamieniony na %3 %4")
                                     .arg(FSourceName, FSource, FTargets["nazwa"]->AsString(), target);
            EventLog->WriteText(siKontrahent, deleted, text, "kontrah", FSource);
            EventLog->WriteText(siKontrahent, edited, text, "kontrah", target);
        }
        save.Commit();
        return refusal;
    }

    const QString FSource, FSourceName;
    TFlatCDSShell FTargets;
};

} // namespace

QString ScalKontrahExecute(const QString &guid, const QString &nip)
{
    if (nip.isEmpty()) {
        DBScreenApp->ShowError("Brak nip-u. Kontrahent nie może być scalony");
        return {};
    }
    TEScalenieKontrahWizard wizard(guid, nip);
    wizard.Execute();
    if (!wizard.MergedInto.isEmpty())
        RefreshLookups();
    return wizard.MergedInto;
}
