#include "E_Zamowienia.h"

#include "D_Zamowienia.h"
#include "documents/editors/FR_HeaderPages.h"
#include "documents/editors/FR_PositionsPreview.h"
#include "documents/guards/C_SeenPrices.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/positions/E_OppoZmpo.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/props/IUser.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/contractors/C_TradeTerms.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "printing/documents/C_PrintDocument.h"
#include "shell/places/SysIds.h"

TEZamowienie::TEZamowienie(TDZamowienia &module)
    : TEData("EZamowienie"), FOrder(module.GetDocObject()), FParty(*DS(), siEdycjaZamowien), FIsStored(!FOrder.IsNew())
{
    SetSysId(siEdycjaZamowien);
    CanAppend = false; // the list makes orders: their kind has to be chosen
    ShowPresent(vprNew, false);
    for (const TGUIPresentType prints : {vptPrint, vptPreview})
        EnablePresent(prints, CanPrintDocuments());
    FParty.CanChange = [this] { return CanModify(); };
    FParty.ShowsPlatnik = FParty.ShowsAkwizytor = true;
    if (const QString role = ContractorRole(FOrder.Kind()); !role.isEmpty())
        FParty.Role = role;
    FParty.KontrahChosen = [this] {
        if (!FIsStored && FOrder.GetPoDataSet()->IsEmpty())
            ShowPozycje();
    };
    AddOrderCommands();
    // Step by step it would take back the header's currency, and leave the positions in the other one.
    delete StandardCommands().Undo;
}

TEZamowienie::~TEZamowienie()
{
    DS()->disconnect(&FParty);
}

void TEZamowienie::AddOrderCommands()
{
    AddAction(
        {.Caption = "&Pokaż pozycje", .Key = "F12", .Execute = [this] { ShowPozycje(); }, .Icon = "view-list-details"});
    const auto canModify = [this] { return CanModify(); };
    for (const TCommand &command :
         {TCommand{.Caption = "Wybierz kontrahenta",
         .Execute = [this] { View()->TakeOver() && FParty.ChooseKontrah(); },
         .Enabled = canModify},
          TCommand{
              .Caption = "Zmień walutę", .Key = "F7", .Execute = [this] { ChangeCurrency(); }, .Enabled = canModify}})
        TPersistForm::AddAction(command, Menu("D&okument"));
}

/// On paper stands what is in the database.
bool TEZamowienie::GetPresentEnabled(TGUIPresentType type) const
{
    return TEData::GetPresentEnabled(type) &&
           ((type != vptPrint && type != vptPreview) || (FIsStored && !HasChanges()));
}

void TEZamowienie::DoPresent(int kind)
{
    PrintDocument(FOrder.GetHeaderGUID(), TPrintKind(kind));
}

// What is seen

void TEZamowienie::UpdateCaption()
{
    TEData::UpdateCaption();
    setWindowTitle(FOrder.Kind().Symbol + " - " + FOrder.Kind().Name);
}

QString TEZamowienie::HeadText() const
{
    if (!FOrder.IsActive())
        return {};
    QStringList parts{FOrder.Kind().Name + " " + (FIsStored ? FOrder["nrzamw"]->AsString() : "(nowe)"),
                      FOrder["kontrnazwa"]->AsString(), FOrder["Tymczasowa"]->AsInteger() ? "Oper. Tymczasowa" : ""};
    parts.removeAll({});
    return parts.join("  ·  ");
}

QString TEZamowienie::SumsText() const
{
    if (!FOrder.IsActive())
        return {};
    const auto money = [this](const char *field) { return FormatNumber(MoneyFormat, FOrder[field]->AsDecimal()); };
    return QString("Netto: %1      VAT: %2      Brutto: %3").arg(money("netto"), money("vat"), money("brutto"));
}

void TEZamowienie::Describe(TEditorPages &pages)
{
    const bool priced = SeesPricesOf(FOrder.Kind());
    pages.Head = {Text([this] { return HeadText(); }).Heading()};
    pages.Page(" &1 Zamówienie ", FParty.KontrahRow(), Row{Order(), Dates(), Warehouses(), Currency()},
               Column{Control(new TFPositionsPreview(*FOrder.GetNgDataSet(), *FOrder.GetPoDataSet(), priced,
                                                     [this] { ShowPozycje(); }))},
               Text([this] { return SumsText(); }).Heading().Visible([priced] { return priced; }));
    if (TDocumentAddresses::AreKept())
        FParty.ShowAddresses(FOrder.GetHeaderGUID(), "zmng");
    pages.Page(" &2 Klient ", FParty.Describe());
    pages.Page(" &3 Informacje dodatkowe ", Information());
}

TFormElement TEZamowienie::Order()
{
    return Group{"Zamówienie",
                 Field("nrzamw", "Numer:").Width(18).Hint("Puste pole: numer zostanie nadany przy zapisie"),
                 Field("nrzamwkontr", "Nr u kontrahenta:").Width(18),
                 Lookup("sposobplatn", "Płatność:", Lookups::PaymentMethods)
                     .Width(15)
                     .Choose(FromPlace(siPlatnosc, "sposobplatn", "Wybierz płatność")),
                 Field("Tymczasowa", "Tymczasowe")
                     .As(ekCheck)
                     .Hint("Zamówienie tymczasowe niczego nie zamawia ani nie rezerwuje")
                     .Enabled([] { return User->HasRight("Wystawianie_Dokumentow_Nietymczasowych"); })};
}

TFormElement TEZamowienie::Dates()
{
    return Group{"Terminy", Field("datawystaw", "Data wystaw.:").Required(), Field("datawplywu", "Data wpływu:"),
                 Field("terminrealizacji", "Termin realizacji:").As(ekDate).Required(),
                 Field("terminrealizacji_plan", "Planowany:")};
}

TFormElement TEZamowienie::Warehouses()
{
    const bool isInternal = FOrder.Kind().Kind == dkZamowienieWewnetrzne;
    const bool issues = StockDirectionOfKind(FOrder.Kind()) == mtIssue;
    const auto warehouse = [](const char *name, const QString &caption) {
        return Lookup(name, caption, Lookups::Warehouses).Width(28);
    };
    return Group{
        "Magazyny", warehouse("idnmagazyn", isInternal ? "Z magazynu:" : "Magazyn:"),
        warehouse("magazynwys", isInternal ? "Na magazyn:"
                                : issues   ? "Wysyłkowy:"
                                           : "Przyjęcia:"),
        Field("rezerwacja", "Rezerwuj towar").As(ekCheck).Visible([issues] { return issues; }),
        Field("zamwpermn", "Zamówienie stałe").As(ekCheck).Hint("Zamówienie stałe można realizować wiele razy")};
}

TFormElement TEZamowienie::Currency()
{
    const auto isForeign = [this] { return FOrder["waluta"]->AsInteger() != 0; };
    const auto isRate = [](const QVariant &rate) {
        if (rate.value<TDecimal>() <= 0)
            throw EError("Kurs waluty nie może być zerowy.\nProsimy poprawić");
    };
    return Group{
        "Waluta",
        Row{Lookup("waluta", "Waluta:", Lookups::Currencies).Width(5).ReadOnly(),
            Button("Zmień walutę", [this] { ChangeCurrency(); }).Hint("F7").Enabled([this] { return CanModify(); })},
        Row{Field("kurs", "Kurs:").Format("0.0000##").Width(8).Check(isRate),
            Button("Pobierz kurs", [this] { GetRate(); })}
            .Visible(isForeign)}
        .Visible([this, isForeign] { return FOrder.Kind().CurrencyMode != cmNeverAsked || isForeign(); });
}

TFormElement TEZamowienie::Information()
{
    Column page{Field("uwagi", "Uwagi:").Lines(4), Lookup("spedycja", "Spedycja:", Lookups::Forwardings).Width(40),
                Field("warunki_dostawy", "Warunki dostawy:").Wide(), Field("zamawiajacy", "Zamawiający:").Width(40),
                Lookup("ZlecenieGUID", "Zlecenie:", Lookups::CostOrders)
                    .Width(40)
                    .Choose(FromPlace(siZlec, "ZlecenieGUID", "Wybór numeru zlecenia"))
                    .Hint("Kontrakt albo zlecenie: dokumenty, które zrealizują to zamówienie, przejmą je")};
    for (int number = 1; number <= 6; ++number)
        page.Children.push_back(Field(QString("info%1").arg(number), QString("Info %1:").arg(number)).Wide());
    for (int column = 0; column < 5; ++column)
        if (const QString name = DSlownPierw->GetCatColName(cctContractors, column); !name.isEmpty())
            page.Children.push_back(
                Lookup(QString("KatCol%1").arg(column), name + ":", DSlownPierw->CatColValues(cctContractors, column)));
    page.Children.push_back(Lookup("ugrpGUID", "Grupa odpowiedzialnych:", Lookups::AccessGroups).Required());
    page.Children.push_back(Lookup("lang_id", "Język:", Lookups::Languages));
    return page;
}

bool TEZamowienie::HasContractor() const
{
    return !FOrder.Kind().IsOneOf({dkZlecenieProdukcyjne, dkZamowienieWewnetrzne, dkZapotrzebowanie});
}

void TEZamowienie::AfterFormShow()
{
    TEData::AfterFormShow();
    FParty.ShowIn(*View());
    // Where there is nobody to name, the work begins with the goods.
    if (!FIsStored && !HasContractor() && FOrder.GetPoDataSet()->IsEmpty())
        Later(this, [this] { ShowPozycje(); });
}

// Saving

bool TEZamowienie::ApplyUpdates()
{
    if (!View()->TakeOver())
        return false;
    if (!FIsStored && FOrder.GetPoDataSet()->IsEmpty() &&
        !DBScreenApp->AskYesNo("Brak pozycji w dokumencie\nCzy mimo to nadać mu numer i go zapisać?", false))
        return false;
    if (!TEData::ApplyUpdates()) {
        if (HasContractor() && FOrder["KontrGUID"]->AsString().isEmpty())
            View()->GoTo(FParty.KontrahField);
        return false;
    }
    FIsStored = true;
    FParty.Addresses.DropOthers();
    View()->Refresh();
    return true;
}

void TEZamowienie::AfterShowModal(const QVariant &key, TEditMode mode)
{
    TEData::AfterShowModal(key, mode);
    if (!FIsStored)
        FParty.Addresses.DeleteAll();
}

// Commands

bool TEZamowienie::PostHeader()
{
    if (!View()->TakeOver())
        return false;
    FOrder.PostIfEditing();
    return true;
}

void TEZamowienie::ShowPozycje()
{
    if (!PostHeader())
        return;
    const qint64 before = FOrder.GetPoDataSet()->SavePoint();
    ShowOppoZmpo(FOrder, FOrder.GetPoFieldList());
    if (FOrder.GetPoDataSet()->SavePoint() == before)
        return;
    FOrder.RecalcHeaderTotals();
    if (!FIsStored) // a key or a scan too many must not become its number
        View()->GoTo("nrzamwkontr");
}

void TEZamowienie::ChangeCurrency()
{
    QVariant currency = FOrder["waluta"]->Value();
    if (!PostHeader() || !TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę...") ||
        currency.toInt() == FOrder["waluta"]->AsInteger())
        return;
    ::ChangeCurrency(*DataSet(), *FOrder.GetPoDataSet(), currency.toInt());
    FOrder.RecalcHeaderTotals();
}

void TEZamowienie::GetRate()
{
    if (PostHeader())
        ChoosePublishedRate(*DataSet());
}
