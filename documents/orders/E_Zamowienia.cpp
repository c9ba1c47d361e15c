#include "E_Zamowienia.h"

#include "C_PlacesZamowienia.h"
#include "D_Zamowienia.h"
#include "documents/editors/FR_PositionsPreview.h"
#include "documents/positions/E_OppoZmpo.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "shell/places/SysIds.h"

TEZamowienie::TEZamowienie(TDZamowienia &module)
    : TEDocumentHeader("EZamowienie", *module.GetDocObject().GetNgDataSet(), siEdycjaZamowien,
                       module.GetDocObject().IsNew()),
      FOrder(module.GetDocObject())
{
}

TDataSet &TEZamowienie::PositionRows() const
{
    return *FOrder.GetPoDataSet();
}

// What is seen

QString TEZamowienie::SumsText() const
{
    if (!FOrder.IsActive())
        return {};
    const auto money = [this](const char *field) { return FormatNumber(MoneyFormat, FOrder[field]->AsDecimal()); };
    return QString("Netto: %1      VAT: %2      Brutto: %3").arg(money("netto"), money("vat"), money("brutto"));
}

void TEZamowienie::Describe(TEditorPages &pages)
{
    const bool priced = SeesPricesOf(FEditing.Kind);
    const THeaderPages shared(*DataSet(), FParty, FEditing);
    pages.Head = {Text([this] { return HeadText(); }).Heading()};
    pages.Page(" &1 Zamówienie ", FParty.KontrahRow(), Row{Order(shared), Dates(), Warehouses(), shared.Currency()},
               Column{Control(new TFPositionsPreview(*FOrder.GetNgDataSet(), *FOrder.GetPoDataSet(), priced,
                                                     [this] { ShowPozycje(); }))},
               Text([this] { return SumsText(); }).Heading().Visible([priced] { return priced; }));
    if (TDocumentAddresses::AreKept())
        FParty.ShowAddresses(FOrder.GetHeaderGUID(), "zmng");
    pages.Page(" &2 Klient ", FParty.Describe());
    pages.Page(" &3 Informacje dodatkowe ", Information(shared));
}

TFormElement TEZamowienie::Order(const THeaderPages &shared) const
{
    return Group{"Zamówienie",
                 Field("nrzamw", "Numer:").Width(18).Hint("Puste pole: numer zostanie nadany przy zapisie"),
                 Field("nrzamwkontr", "Nr &u kontrahenta:").Width(18), shared.PaymentMethod("Płatność:"),
                 Field("Tymczasowa", "Tymczasowe")
                     .As(ekCheck)
                     .Hint("Zamówienie tymczasowe niczego nie zamawia ani nie rezerwuje")
                     .Enabled([] { return User->HasRight("Wystawianie_Dokumentow_Nietymczasowych"); })};
}

TFormElement TEZamowienie::Dates() const
{
    return Group{"Terminy", Field("datawystaw", "Data wystaw.:").Required(), Field("datawplywu", "Data wpływu:"),
                 Field("terminrealizacji", "Termin &realizacji:").As(ekDate).Required(),
                 Field("terminrealizacji_plan", "Planowany:")};
}

TFormElement TEZamowienie::Warehouses() const
{
    const bool isInternal = FOrder.Kind().Kind == dkZamowienieWewnetrzne;
    const bool issues = StockDirectionOfKind(FOrder.Kind()) == mtIssue;
    const auto warehouse = [](const char *name, const QString &caption) {
        return Lookup(name, caption, Lookups::Warehouses).Width(28);
    };
    return Group{
        "Magazyny", warehouse("idnmagazyn", isInternal ? "Z magazynu:" : "Magazyn:"),
        warehouse("magazynwys", isInternal                                 ? "Na magazyn:"
                                : issues || FOrder.Kind().Kind == dkOferta ? "Wysyłkowy:"
                                                                           : "Przyjęcia:"),
        Field("rezerwacja", "Rezerwuj towar").As(ekCheck).Visible([issues] { return issues; }),
        Field("zamwpermn", "Zamówienie stałe").As(ekCheck).Hint("Zamówienie stałe można realizować wiele razy")};
}

TFormElement TEZamowienie::Information(const THeaderPages &shared)
{
    Column page{Field("uwagi", "Uwagi:").Lines(4), shared.Forwarding(),
                Field("warunki_dostawy", "Warunki dostawy:").Wide(), Field("zamawiajacy", "Zamawiający:").Width(40),
                Lookup("ZlecenieGUID", "Zlecenie:", Lookups::CostOrders)
                    .Width(40)
                    .Choose(FromPlace(siZlec, "ZlecenieGUID", "Wybór numeru zlecenia"))
                    .Hint("Kontrakt albo zlecenie: dokumenty, które zrealizują to zamówienie, przejmą je")};
    const auto info = [](int number) {
        return Field(QString("info%1").arg(number), QString("Info %1:").arg(number)).Wide();
    };
    for (int number = 1; number <= 6; number += 2)
        page.Children.push_back(Row{info(number), info(number + 1)});
    const std::vector<TFormElement> responsibility = shared.Responsibility();
    page.Children.insert(page.Children.end(), responsibility.begin(), responsibility.end());
    page.Children.push_back(Lookup("lang_id", "Język:", Lookups::Languages));
    return page;
}

void TEZamowienie::AfterFormShow()
{
    TEDocumentHeader::AfterFormShow();
    BeginWork(!PositionRows().IsEmpty(), false);
    if (FOrder.Context == QString(ForPositions))
        Later(this, [this] { GoToPositions()->GoOn(); });
}

// Commands

bool TEZamowienie::TypePositions()
{
    const qint64 before = FOrder.GetPoDataSet()->SavePoint();
    ShowOppoZmpo(FOrder, FOrder.GetPoFieldList());
    if (FOrder.GetPoDataSet()->SavePoint() == before)
        return false;
    RecalcTotals();
    return true;
}

void TEZamowienie::RecalcTotals()
{
    FOrder.RecalcHeaderTotals();
}
