#include "C_WorkTimeStatements.h"
#include "E_AgregatorWizard.h"
#include "E_RDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCAkordDRP : public TFDBChild
{
public:
    explicit TFDBCAkordDRP(TShellAkordDRP &list) : TFDBChild("FDBCAkordDRP", siAkordDRP, &list), FList(list)
    {
        FGL()->GL()->SetEmptyText("W tym okresie nikt nie złożył raportu");
        FGL()->OnGetCellParams = [&list](TCellParams &cell) {
            if (list.IsClosed() && cell.Field->FieldName() == "NrEwidencyjny")
                cell.Icon = QIcon::fromTheme("lock");
        };
        const Right closes{BrigadeReportsRight, rlEdit};
        const auto any = [&list] { return list.HasRecords(); };
        AddAction({.Caption = "Zamknij bieżącą pozycję",
                   .Needs = closes,
                   .Execute = [this] { Close({FList.ReportGUID()}, "Zamknij bieżącą pozycję"); },
                   .Icon = "lock",
                   .Enabled = [&list] { return list.HasRecords() && !list.IsClosed(); }});
        AddAction({.Caption = "Otwórz bieżącą pozycję",
                   .Needs = Right{ReopenReportsRight},
                   .Execute = [this] { Open(); },
                   .Icon = "unlock",
                   .Enabled = [&list] { return list.IsClosed(); }});
        AddAction({.Caption = "Zamknij pozycje w widoku",
                   .Needs = closes,
                   .Execute = [this] { CloseAll(); },
                   .Icon = "document-encrypt",
                   .Enabled = any});
        AddAction({.Caption = "Agregator",
                   .Needs = Right{"Agregator_3"},
                   .Execute = [] { ExecuteAggregatorWizard(amSumUp); },
                   .Icon = "office-chart-bar"},
                  "Agregatory");
        AddAction({.Caption = "Zmiana statusu",
                   .Execute =
                       [this] {
                           if (ExecuteAggregatorWizard(amChangeState))
                               FList.ReopenKeepPosition();
                       },
                   .Icon = "view-calendar-month"},
                  "Agregatory");
    }

protected:
    void LoadReportMenu() override
    {
        AddWorkTimeStatements(PresenterItems());
        TFDBChild::LoadReportMenu();
    }

    void PresentReport(int number, TPrintKind kind) override
    {
        if (!PrintWorkTimeStatement(number, FList, kind))
            TFDBChild::PresentReport(number, kind);
    }

private:
    void Close(const QVariantList &reports, const QString &caption)
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL log_Insert('INS.Session', @log, ?, ?, 130, '', '', ?, '')", User->GetUserGUID(),
                          QString::number(siAkordDRP), caption});
        SqlWork->ExecSQL({"UPDATE akord_drp_ng SET zamkniety = 1 WHERE GUID IN (?)", reports});
        save.Commit();
        FList.ReopenKeepPosition();
    }

    void CloseAll()
    {
        const QVariantList reports = FList.OpenReports();
        if (!reports.isEmpty() &&
            DBScreenApp->AskYesNo(
                QString("Czy zamknąć wszystkie otwarte raporty w widoku (%1)?\nOtworzyć je może potem tylko "
                        "osoba, która ma do tego uprawnienie.")
                    .arg(reports.size()),
                false))
            Close(reports, "Zamknij pozycje w widoku");
    }

    void Open()
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL pr_drp_Open(?)", FList.ReportGUID()});
        SqlWork->ExecSQL({"CALL log_Insert('INS.Session', @log, ?, ?, 130, ?, '', 'Otwórz bieżącą pozycję', '')",
                          User->GetUserGUID(), QString::number(siAkordDRP), FList.ReportGUID()});
        save.Commit();
        FList.ReopenKeepPosition();
    }

    TShellAkordDRP &FList;
};

/// A new report begins with the wizard, which proposes what the report under the cursor has.
class TDBPlacesAkordDRP : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// A report that is left without workers goes.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        const QString report =
            mode == omEdit && GetLevel() >= rlEdit ? KeyOrCurrent(key).toString().left(38) : QString();
        const bool changed = TDBPlaces::ModifyItem(key, mode, extra);
        if (!report.isEmpty() && SqlWork->GetIntegerValue({"CALL pr_drp_Delete_Empty(?)", report}))
            RefreshAll();
        return changed;
    }

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        if (mode == omNew) {
            TBrigadeReportStart start;
            if (const TClientDataSetBrowseShell &list = *GetShell(); list.HasRecords())
                start = {.DivisionGUID = list["GUID_division"]->AsString(),
                         .BrigadeGUID = list["GUID_workgroup"]->AsString(),
                         .Account = list["konto_zlecenia"]->AsString(),
                         .Kind = list["rodzaj"]->AsInteger(),
                         .Day = list["data_wykonania"]->AsDate()};
            if (!RunBrigadeReportWizard(start))
                return false;
            static_cast<TShellEAkordDRPNg &>(record).Start = start;
        }
        // The list's rows are workers: their keys begin with that of the report.
        const QVariant worker = mode == omNew ? key : KeyOrCurrent(key);
        if (!TDBPlaces::PrepareEdit(record, mode == omNew ? key : worker.toString().left(38), mode))
            return false;
        if (const TClientDataSetBrowseShell &list = *GetShell(); list.HasRecords() && list.KeyValue() == worker)
            static_cast<TShellEAkordDRPNg &>(record).Workers.Locate("GUID_pracownika",
                                                                    list["GUID_pracownika"]->Value());
        return true;
    }

    /// On one of its workers
    bool StandsOn(const TClientDataSetBrowseShell &list, const TClientDataSetBrowseShell &record) const override
    {
        return list["GUID"]->Value() == record.KeyValue();
    }
};

TAreaPlaces BrigadePlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesAkordDRP>(
        {.SysId = siAkordDRP,
         .Caption = "Raporty dzienne brygad",
         .Icon = "user-group-properties",
         .Right = BrigadeReportsRight,
         .Menu = amProdukcja,
         .Turn = 42,
         .List = ListOf<TFDBCAkordDRP, TShellAkordDRP>(),
         .Card = CardOf<TEDRPAkord, TShellEAkordDRPNg>(),
         .Names = {"SELECT CONCAT_WS(' ', DATE_FORMAT(data_wykonania, '%Y-%m-%d'), konto_zlecenia) FROM akord_drp_ng "
                   "WHERE GUID = ?"}});
});

} // namespace
