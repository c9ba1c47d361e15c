#include "E_SprzedazPozycjeCorr.h"

#include <QStatusBar>

#include "C_CorrectionColumns.h"
#include "C_KorektaPo.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/positions/E_KeltUwagi.h"
#include "documents/positions/E_Positions.h"
#include "documents/sales/C_NgPoSprzed.h"
#include "documents/turnover/C_PlacesZObrotyTowaru.h"
#include "documents/vat/C_ShellVatTable.h"
#include "documents/vat/D_VatRates.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/goods/C_PlacesTowary.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormView.h"

TESprzedazPozycjeCorr::TESprzedazPozycjeCorr(TINgPoCOMSprzed &document)
    : TEData("ESprzedazPozycjeCorr"), FDocument(document), FChanges(*document.Changes()),
      FOpenedAt(document.GetPoDataSet()->SavePoint())
{
    SetSysId(siSprzedaz);
    OwnsUpdates = CanAppend = false;
    ShowPresent(vprNew, false);
    EnablePresent(vptDelete);
    resize(QSize(88, 44) * fontMetrics().height()); // as far as the screen allows
    RenameSaveCommands(*this);
    AddPositionCommands();
}

TESprzedazPozycjeCorr::~TESprzedazPozycjeCorr()
{
    DS()->disconnect(this);
}

TGridList &TESprzedazPozycjeCorr::GL() const
{
    return *Tables().first()->GL();
}

// What is seen

void TESprzedazPozycjeCorr::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle("Pozycje korekty");
}

void TESprzedazPozycjeCorr::Describe(TEditorPages &pages)
{
    const auto named = [](const char *suffix) { return [suffix](const QString &field) { return field + suffix; }; };
    pages.Head = {Text([this] { return FDocument["dotyczy"]->AsString(); }).Heading()};
    pages.Page("&2 Pozycje korekty",
               Column{Grid(DS(), CorrectionColumns(*FChanges.GetDataSet(), {named("_Bylo"), named(""), named("Diff")},
                                                   FDocument.IsForeignCurrency(), SeesPricesOf(FDocument.Kind())))
                          .Lines(7)},
               Text([this] { return SumsText(); }).Heading().Visible([this] { return SeesPricesOf(FDocument.Kind()); }),
               Row{Field("Rodzaj_Przeliczenia", "Rodzaj przeliczenia:").Choices(CorrectionModes).Visible([this] {
                   return FDocument.Kind().Group != dgWarehouse;
               })});
}

QString TESprzedazPozycjeCorr::SumsText() const
{
    const TVatRow total = VatTotals(VatTableOf(SumPositionChanges(*FChanges.GetDataSet()),
                                               VatFromGross(*FDocument.GetNgDataSet()), VatRateOfIdnVat));
    const auto money = [](const TDecimal &amount) { return FormatNumber(MoneyFormat, amount); };
    return QString("Zmiana netto: %1      VAT: %2      brutto: %3")
        .arg(money(total.Home.Net), money(total.Home.Vat), money(total.Home.Gross));
}

void TESprzedazPozycjeCorr::AfterFormShow()
{
    TEData::AfterFormShow();
    statusBar()->hide();
    GL().SetFooterRowCount(0);
    GL().Model()->OnGetCellParams = [this](TCellParams &cell) {
        cell.Bold = FChanges.IsChanged() && !cell.Field->FieldName().endsWith(u"_Bylo", Qt::CaseInsensitive);
    };
    connect(DS(), &TDataSource::DataChange, this, [this] {
        LockColumns();
        View()->Refresh();
    });
    LockColumns();
    DataSet()->First();
    GL().FocusFieldColumn("ilosc");
}

void TESprzedazPozycjeCorr::LockColumns()
{
    static const QHash<int, QStringList> given{{rmNetPrice, {"cenanet"}},
                                               {rmNetValue, {"wartnetWal"}},
                                               {rmNetValueDiscount, {"cenanet", "wartnetWal"}},
                                               {rmNetPriceViaGross, {"cenanet"}},
                                               {rmGrossValue, {"wartbrt"}},
                                               {rmGrossPrice, {"cenabrt"}},
                                               {rmNetValueAndVat, {"wartnetWal", "wartvat"}},
                                               {rmGrossPriceRounded, {"cenabrt"}}};
    QStringList free{"ilosc"};
    if (FDocument.Kind().Group != dgWarehouse && !FChanges.GetDataSet()->IsEmpty())
        free += QStringList{"rabat", "idnvat", "pkwiu", "towrnazwa", "kurs"} +
                given[FChanges["Rodzaj_Przeliczenia"]->AsInteger()];
    for (const char *const name : {"ilosc", "rabat", "idnvat", "pkwiu", "towrnazwa", "kurs", "cenanet", "cenabrt",
                                   "wartnetWal", "wartnet", "wartvat", "wartbrt", "CenaNetWalzRab"})
        GL().DisableColumnEdit(name, !free.contains(name));
}

// Rows

bool TESprzedazPozycjeCorr::HasChanges() const
{
    return FDocument.GetPoDataSet()->SavePoint() != FOpenedAt || FChanges.GetDataSet()->Modified();
}

void TESprzedazPozycjeCorr::CancelUpdates()
{
    FChanges.CancelIfEditing();
    FDocument.GetPoDataSet()->SetSavePoint(FOpenedAt);
    FChanges.ReadCorrected();
}

bool TESprzedazPozycjeCorr::CloseQuery()
{
    if (!View()->TakeOver())
        return false;
    FChanges.PostIfEditing();
    return true;
}

bool TESprzedazPozycjeCorr::GetPresentEnabled(TGUIPresentType type) const
{
    return type == vptDelete ? CanModify() && !DataSet()->IsEmpty() : TEData::GetPresentEnabled(type);
}

void TESprzedazPozycjeCorr::DoDelete()
{
    FChanges.CancelIfEditing();
    if (!FChanges.IsChanged() ||
        DBScreenApp->AskYesNo("Pozycja nie jest wyzerowana. Czy napewno chcesz ją usunąć?", false))
        FChanges.DropCorrection();
}

// Commands

void TESprzedazPozycjeCorr::AddPositionCommands()
{
    const auto hasPosition = [this] { return CanModify() && !DataSet()->IsEmpty(); };
    AddAction({.Caption = "Dodaj uwagi i uwagi2",
               .Key = "Ctrl+W",
               .Execute = [this] { EditNotes(); },
               .Icon = "note-new",
               .Enabled = hasPosition});
    AddAction({.Caption = "Podłącz dostawę",
               .Execute = [this] { ConnectDelivery(); },
               .Icon = "link",
               .Enabled = [this, hasPosition] { return hasPosition() && FChanges.IssuesMore(); }});
    TPersistForm::AddAction({.Caption = "Ilość w jednostce pomocniczej",
                             .Key = "Alt+Down",
                             .Execute =
                                 [this] {
                                     TDBPlacesTowary::EnterQuantityInAuxUnit(&GL(), FChanges["idntowr"]->Value(),
                                                                             FChanges["ilosc"]);
                                 },
                             .Enabled = hasPosition},
                            Menu("P&ozycje"));
}

void TESprzedazPozycjeCorr::EditNotes()
{
    QString note = FChanges["uwagi"]->AsString(), second = FChanges["uwagi2"]->AsString();
    if (!EditPositionNotes(note, second))
        return;
    FChanges.Set("uwagi", note);
    if (PositionsHaveSecondNote())
        FChanges.Set("uwagi2", second);
    FChanges.PostIfEditing();
}

void TESprzedazPozycjeCorr::ConnectDelivery()
{
    FChanges.PostIfEditing();
    const int warehouse = std::max(FDocument["domagazynu"]->AsInteger(), FDocument["zmagazynu"]->AsInteger());
    QString delivery = FChanges.Delivery(), goods = FChanges["idntowr"]->AsString();
    TDecimal all;
    if (TDBPlacesZObrotyTowaru::ChooseDeliveryForIssue(warehouse, delivery, all, dkFaktura, goods, "Podłącz dostawę"))
        FChanges.SetDelivery(delivery);
}
