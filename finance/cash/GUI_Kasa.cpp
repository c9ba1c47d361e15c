#include <QLabel>

#include "C_KasaBank.h"
#include "C_PlacesKasa.h"
#include "documents/register/C_Operacje.h"
#include "finance/settlements/C_PlacesRozrachunki.h"
#include "finance/settlements/D_Rozlicz.h"
#include "framework/data/Columns.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "platform/forms/TApplication.h"

namespace {

/// Documents of cash desks or bank accounts, report by report.
class TFDBCKasa : public TFDBChild
{
public:
    explicit TFDBCKasa(TShellKasaBank &list)
        : TFDBChild(list.Group() == dgCash ? "FDBCKasa" : "FDBCBank", list.Group() == dgCash ? siKasa : siBank, &list),
          FList(list)
    {
        SetViews(TShellKasaBank::Views());
        FGL()->OnGetCellParams = [this](TCellParams &cell) {
            if (DocKinds(FList["rodzaj"]->AsInteger()).SettlementKind == seNone) // an opening balance
                cell.Bold = true;
        };
        connect(FGL()->GL()->Model(), &TDataSetModel::CursorMoved, this, [this] {
            if (FGL()->GL()->Search().IsOn())
                CashPlace().LookedUp = FList.KeyValue();
        });
        const bool cash = list.Group() == dgCash;
        const Right edits{cash ? "opng|rodzaj|KS" : "opng|rodzaj|BN", rlCreate};
        Tasks()->AddTaskButtons({
            AddAction(ForCurrent({.Caption = "Rozlicz dokument...",
                                  .Key = "F8",
                                  .Execute = [this] { DRozlicz->SettleDocument(FList.KeyValueAsString()); },
                                  .Icon = "view-financial-transfer-reconcile",
                                  .Visible = TDRozlicz::MaySettle})),
            AddAction({cash ? "Zamknij raport kasowy..." : "Zamknij wyciąg...", "Shift+F9", edits,
                       [this] { CloseRaport(); }, "object-locked"}),
            AddAction(ForCurrent({.Caption = cash ? "Drukuj raport kasowy" : "Drukuj wyciąg",
                                  .Execute = [this] { TDBPlacesKasa::PrintReport(FList.KeyValue()); },
                                  .Icon = "document-print-preview"})),
        });
        if (!cash)
            return;
        Tasks()->AddExtraButtons(
            {AddAction({"Wystaw KP za faktury...", "F9", edits, [] { PayInvoices(); }, "wallet-open"})});
        AddStatement({.Caption = "Wpłaty od handlowców...", .Execute = [] { TDBPlacesKasa::ShowCashStateWizard(); }});
    }

    /// The window's own right only lets people in; what they may do there goes by the kinds of documents.
    bool GetPresentVisible(TGUIPresentType type) const override
    {
        if (type != vprNew && type != vptDelete)
            return TFDBChild::GetPresentVisible(type);
        return !KindsWithRight({FList.Group()}, type == vprNew ? rlCreate : rlDelete).isEmpty();
    }

protected:
    void LoadReportMenu() override
    {
        if (CanPrintDocuments())
            PresenterItems().AddReport({.Caption = "Wydruk dokumentu", .Number = PrintoutOfCurrent, .Default = true});
        LoadSysMenuReports(FList.GetBrowserCode());
    }

    void PresentReport(int number, TPrintKind kind) override
    {
        if (number != PrintoutOfCurrent)
            return TFDBChild::PresentReport(number, kind);
        if (FList.HasRecords())
            DocumentPrinter->Print(FList.KeyValueAsString(), kind);
    }

    /// The newest documents stand at the end, as in a book. Where there are several, it opens in the first one: to that
    /// goes what is typed next.
    void InitView() override
    {
        const bool opens = !FList.IsActive();
        TFDBChild::InitView();
        if (!opens || !FList.HasRecords())
            return;
        GoToEndOf(FList.GetDataSet()->ValueAt(0, FList["nrkasy"]));
    }

    /// Others are named by their first columns. Here these are the same for a whole report.
    void DoDelete() override
    {
        const QList<int> rows = FList.ChosenRows();
        const QVariantList documents = FList.KeysAt(rows);
        const auto nameOf = [&](qsizetype i) {
            QStringList parts;
            for (const char *const column : {"Dokument", "Numer", "datawystaw", "kontrsymbol", "wplata", "wyplata"})
                parts += FList.GetDataSet()->DisplayTextAt(rows[i], FList[column]).trimmed();
            parts.removeAll(QString());
            return parts.join(", ") + ' ' + FList.GetDataSet()->DisplayTextAt(rows[i], FList["WalutaSymbol"]);
        };
        const QString question =
            rows.size() < 2 ? "Czy chcesz usunąć ten dokument?" : "Czy chcesz usunąć te dokumenty?";
        if (rows.isEmpty() || !DBScreenApp->AskYesNo(question + "\n\n" + NamesInLines(rows.size(), nameOf), false))
            return;
        const auto refresh = qScopeGuard([this, desk = FList["nrkasy"]->Value()] {
            TApplication::Safely([&] {
                FList.CloseReopenKeepPosition();
                if (FList.HasRecords() && FList["nrkasy"]->Value() != desk)
                    GoToEndOf(desk); // where the right one is typed instead
                CashPlace().LookedUp = FList.KeyValue();
            });
        });
        FList.MarkRowsDeleted(documents, true, true);
    }

private:
    enum { PrintoutOfCurrent = 1 };

    TDBPlacesKasa &CashPlace() const { return *static_cast<TDBPlacesKasa *>(TPlaces::Place(GetSysId())); }

    void GoToEndOf(const QVariant &desk)
    {
        TDataSet &rows = *FList.GetDataSet();
        int last = rows.RecordCount();
        while (last > 0 && rows.ValueAt(last - 1, FList["nrkasy"]) != desk)
            --last;
        if (last > 0)
            rows.SetRecNo(last);
        CashPlace().LookedUp = FList.KeyValue();
    }

    void CloseRaport()
    {
        TDesk desk{FList.Group()};
        if (FList.HasRecords() ? (desk = FList.Desk(), true) : DKasaBank->ChooseDesk(desk, "Wybierz kasę"))
            CashPlace().CloseRaport(desk);
    }

    static void PayInvoices()
    {
        if (QVariant payer; TPlaces::Place(siKontrahent)->Choose(payer, "Wybierz kontrahenta, który płaci"))
            DBPlacesRozrachunki()->ShowCashForInvoices(payer);
    }

    TShellKasaBank &FList;
};

} // namespace

static TAreaPlaces CashPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKasa>({.SysId = siKasa,
                               .Caption = "Kasa",
                               .Icon = "wallet-open",
                               .Right = "opng|rodzaj|KS|visible",
                               .Menu = amEwidencja,
                               .Turn = 30,
                               .InPane = true,
                               .List = ListOf<TFDBCKasa, TShellKasaBank>(dgCash),
                               .Names = {"SELECT nrdokkas FROM opng WHERE GUID = ?"},
                               .SearchFields = "Numer;kontrsymbol"});
    places.Add<TDBPlacesBank>({.SysId = siBank,
                               .Caption = "Bank",
                               .Icon = "view-bank",
                               .Right = "opng|rodzaj|BN|visible",
                               .Menu = amEwidencja,
                               .Turn = 31,
                               .InPane = true,
                               .List = ListOf<TFDBCKasa, TShellKasaBank>(dgBank),
                               .Names = {"SELECT nrraportu FROM opng WHERE GUID = ?"},
                               .SearchFields = "nrraportu;kontrsymbol"});
});
