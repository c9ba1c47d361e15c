#include "F_ADPersistSimple.h"
#include "framework/data/Columns.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/contacts/FR_DetalPim.h"
#include "masterdata/contractors/FR_Kontrah_Stan_Rozrach.h"
#include "platform/forms/TFormView.h"
#include "reports/print/TRAutoPresentRep.h"

namespace {

/// What a contractor is to the company: his card, terms and contacts, and what he bought when.
class TFADKontrah : public TFADPersistSimple
{
public:
    explicit TFADKontrah(const TSalesSubject &subject);
    ~TFADKontrah() override { SetForm(Form{}); } // the old one shows the shells below

protected:
    bool CanPrintOther() const override { return FDiscountList->isVisible(); } // beside his card
    void PrintOther(TPrintKind kind) override;

private:
    TFormElement General();
    TFormElement RoleChoice();

    TClientDataSetBrowseShell FCard, FDiscounts;
    TShellDetalPim FContacts{&FCard, "kontrGUID"};
    TFRGridView *FDiscountList = nullptr;
    int FRole = srBuyer;
};

const QList<TSalesView> SalesByGoods{
    {"Zbiorczo", "select_sprzedaz_wg_towarow", {}, {}, false, true},
    {"Miesięcznie", "select_sprzedaz_wg_miesiecznie_towarow", "datasprzed_Ms", {"towrnazwa"}},
    {"W dni tygodnia Pn,Wt,...", "select_sprzedaz_wg_dnityg_towarow", "datasprzed_DzienTy", {"towrnazwa"}}};

const QList<TSalesView> SalesByClass{
    {"Zbiorczo", "select_sprzedaz_wg_Kat1", {}, {}, false, true},
    {"Tygodniowo", "select_sprzedaz_wg_tygodni_Kat1", {}, {"datasprzed_Ms", "datasprzed_Ty"}, false, true},
    {"Miesięcznie", "select_sprzedaz_wg_miesiecznie_Kat1", {}, {"datasprzed_Ms"}, false, true},
    {"Kwartalnie", "select_sprzedaz_wg_kwartalnie_Kat1", {}, {"datasprzed_Kw"}, false, true},
    {"W dni tygodnia Pn,Wt,...", "select_sprzedaz_wg_dnityg_Kat1", {}, {"datasprzed_DzienTy"}, false, true}};

const TSalesView SalesOfDays{.Statement = "select.sprzedaz.towar.tyg.dzien_do_dnia",
                             .Groups = {"TowrSymb", "datasprzed_Ms"}};
const TSalesView Corrections{.Statement = "select_sprzedaz_wg_miesiecznie_towarow",
                             .Groups = {"datasprzed_Ms"},
                             .Names = true,
                             .Condition = "IleDocKorekty > 0"};

TFADKontrah::TFADKontrah(const TSalesSubject &subject)
    : TFADPersistSimple("TFADKontrah", "Centrum zestawień kontrahenta", subject)
{
    FCard.SetupShell(kmList, "K", "GUID");
    FCard.DefaultSQL = AnalysedContractor(subject.Key);
    FCard.Reopen();
    FDiscounts.SetupShell(kmList, {}, {});
    FDiscounts.DefaultSQL = DiscountsOfContractor(subject.Key);
    FDiscounts.FieldDefs() = {Col("Symbol", "Symbol", 13),
                              Col("Nazwa", "Towar, klasyfikacja lub klasa", 40),
                              Price("Rabat", "Rabat", 9),
                              Price("cena_przed", "Cena|przed").ZeroAs(" "),
                              Price("cena_po", "Cena|po").ZeroAs(" "),
                              Price("cena_spec", "Cena|specjalna").ZeroAs(" "),
                              Col("warunek", "Warunek", 26),
                              Col("waznosc", "Ważny do"),
                              Col("priorytet", "Priorytet").Hidden()};
    FDiscounts.Reopen();
    setWindowTitle(windowTitle() + " - " + FCard["symbol"]->AsString());
    Pages pages{General()};
    const auto add = [&pages](const TFormElement &page) { pages.Children.push_back(page); };
    if (User->HasRight("opng|rodzaj|RO|visible")) {
        auto *const settlements = new TFRKontrah_Stan_Rozrach;
        settlements->SetContractor(subject.Key);
        add(Page("Rozrachunki", Control(settlements).Wide()));
    }
    add(StatementPage("Obroty towarów", sfSales, SalesByGoods));
    add(StatementPage("Sprzedaż z zamówieniami zbiorczo", sfWithOrders, SalesByPeriod(), true));
    add(StatementPage("Grupy towarów - sprzedaż z zamówieniami ", sfWithOrders, SalesByClass));
    add(StatementPage("Towary - sprzedaż z zamówieniami ", sfWithOrders, SalesByGoods));
    add(StatementPage("Obroty sprzedaży w poszczególnych dniach ", sfWeekdays, {SalesOfDays}));
    add(StatementPage("Zwroty korekty miesięcznie", sfCorrections, {Corrections}));
    ShowPages(pages, Row{PeriodChoice(), RoleChoice()});
}

TFormElement TFADKontrah::RoleChoice()
{
    return Input(FRole, "Grupy: ")
        .Choices({{srBuyer, "Zwykły"}, {srPayer, "Płatnik"}, {srAgent, "Akwizytor"}})
        .OnChange([this] {
            FSubject.Role = TSalesRole(FRole);
            SubjectChanged();
        });
}

TFormElement TFADKontrah::General()
{
    const auto money = [](const char *name, const char *caption) { return Shown(name, caption).Format(MoneyFormat); };
    auto *const card = new TFormView(
        Form{Row{Column{Group("Kontrahent", Shown("Nazwa", "Nazwa").Heading(), Shown("symbol", "Symbol"),
                              Row{Shown("nip", "NIP"), Shown("regon", "REGON")}, Shown("Adres", "Adres"),
                              Shown("AdresKor", "Adres korespondencyjny"), Shown("konta_bankowe", "Konta bankowe"),
                              Shown("PlatnikNazwa", "Płatnik"), Shown("AkwizytorSymb", "Akwizytor"),
                              Row{Shown("zalozona", "W kartotece od"), Shown("ostkontakt", "Ostatni kontakt")})},
                 Column{Group("Warunki", Shown("Sposob_Platnosci", "Płatność"), Shown("KlasaCenowa", "Klasa cenowa"),
                              Row{money("kredyt", "Kredyt"), money("rabat", "Rabat")},
                              Shown("zabezpieczenia", "Zabezpieczenia"), Shown("nr_umowy", "Numer umowy")),
                        Group("Obroty", Row{money("obrot_90", "Obrót 90"), money("obrot_365", "Obrót 365")},
                              Row{money("zysk_90", "Zysk 90"), money("zysk_365", "Zysk 365")}.Visible(
                                  [this] { return !FCard["zysk_365"]->IsNull(); }),
                              Row{money("Marza_90", "Marża 90"), money("Marza_365", "Marża 365")}.Visible(
                                  [this] { return !FCard["Marza_365"]->IsNull(); }))}}},
        nullptr, ValuesOf(FCard.DS()));
    FDiscountList = new TFRGridView("AD_select_rabaty_matrab");
    FDiscountList->SetShell(&FDiscounts);
    FDiscountList->SetTitle(QString("Rabat kontrah. ( domyślny: %1 % ) ").arg(FCard["rabat"]->DisplayText()));
    FDiscountList->SetTitleVisible(true);
    auto *const lists = new QSplitter;
    lists->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    lists->addWidget(FDiscountList);
    lists->addWidget(new TFRDetalPim(FContacts));
    lists->setSizes({1000, 1000}); // alike
    return Page("Ogólne", Control(card), Control(lists).Wide());
}

void TFADKontrah::PrintOther(TPrintKind kind)
{
    RAutoPresentRep->PresentObject("KRaportOdbiorcy", FSubject.Key, {}, FSubject.Period, {},
                                   TPresentMode(PrintKindToReportMode(kind)));
}

} // namespace

bool ShowContractorCentre(const QString &contractor, int period)
{
    return TFADKontrah({.Key = contractor, .Period = period}).exec() == mrOk;
}
