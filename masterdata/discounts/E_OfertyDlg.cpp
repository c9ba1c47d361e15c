#include "E_OfertyDlg.h"

#include "C_CsvImport.h"
#include "C_Oferty.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/features/E_ERP_cechy.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TypedWork.h"
#include "shell/places/SysIds.h"

/// Each feature is a column.
static void ShowFeaturesOfOffers(const QString &contractor)
{
    TFlatCDSShell offers({"CALL erp_cechy_links_do('select.cechy.ofert.kontrahenta', ?, '', '', '', '')", contractor});
    offers.KeyFieldName = "guid_oferty";
    offers.FieldDefs() = {Col("symbol", "Symbol", 14), Col("nazwa", "Nazwa", 37), Price("cena", "Cena")};
    for (const auto feature = SqlWork->OpenQuery(
             "SELECT b.idn_cechy, b.nazwa_cechy "
             "FROM t_baza_cech b JOIN erp_cechy_def d ON d.idn = b.idn_klasy "
             "WHERE CONCAT(';', d.kontekst_tabel) LIKE '%;oferty;%' ORDER BY d.priorytet, b.idn_cechy");
         !feature->Eof(); feature->Next()) {
        const QString name = "cecha" + (*feature)["idn_cechy"]->AsString();
        offers.FieldDefs()[name] = Col(name, (*feature)["nazwa_cechy"]->AsString(), 20);
    }
    offers.Reopen();
    auto *const list = new TFRGridView("EOfertyCechy");
    list->SetShell(&offers);
    list->setMinimumSize(list->fontMetrics().averageCharWidth() * 110, list->fontMetrics().lineSpacing() * 18);
    TFormDialog window("Cechy ofert kontrahenta " +
                       SqlWork->GetStringValue({"SELECT nazwa FROM kontrah WHERE GUID = ?", contractor}));
    window.SetForm(Form{Control(list)});
    window.AddButton("Zamknij", mrCancel);
    window.exec();
}

namespace {

class TEOfertyDlg : public TFormDialog
{
public:
    explicit TEOfertyDlg(TShlOferty &offers)
        : TFormDialog("Oferty cenowe"), FOffers(offers), FOfGoods(offers.Contractor.isEmpty())
    {
        setObjectName("EOfertyDlg");
        SetForm(Form{Head(), Group(FOfGoods ? " Lista dostawców i ich ofert " : " Lista ofert ", Commands(), List(),
                                   Offer().Enabled([this] { return CanChangeOffer(); }))},
                ValuesOf(FOffers.DS()));
        if (!FOfGoods && !FOffers.ReadOnly())
            AddSideButton(
                "Pobierz oferty z pliku", [this] { Import(); }, "document-import");
        AddSideMenu("Zarządzanie cechami ofert", FeaturesMenu(), "tag");
        AddButton("OK", mrOk);
        AddButton("Anuluj", mrCancel);
    }

protected:
    bool CanAccept() override { return FOffers.ReadOnly() || FOffers.Save(); }

    void reject() override
    {
        setProperty(Signs::Typed,
                    FOffers.GetChangeCount() > 0 || FOffers.IsEditing() || !FOffers.NewSupplier.isEmpty());
        TFormDialog::reject();
    }

private:
    bool CanChangeOffer() const { return !FOffers.ReadOnly() && FOffers.HasRecords(); }

    TFormElement Head()
    {
        const QVariantList head = SqlWork->GetRowValues(
            FOfGoods ? TSqlText("SELECT T.symbol, T.Nazwa, K.nazwa AS dostawca FROM TowrNg T LEFT JOIN kontrah K "
                                "ON K.GUID = T.DostawcaGUID WHERE T.GUID = ?",
                                FOffers.Goods)
                     : TSqlText("SELECT Symbol, nazwa FROM kontrah WHERE GUID = ?", FOffers.Contractor));
        FSupplierName = head.value(2).toString();
        return Group(FOfGoods ? "Dotyczy towaru..." : "Dotyczy kontrahenta",
                     Text(head.value(0).toString() + "  " + head.value(1).toString()).Heading(),
                     Text([this] { return "Dostawca: " + FSupplierName; }).Visible([this] { return FOfGoods; }));
    }

    TFormElement Command(const QString &caption, const QKeySequence &key, const std::function<bool()> &enabled,
                         const std::function<void()> &work)
    {
        const auto run = [=, this] {
            if (!enabled() || (FOffers.HasRecords() && !View()->TakeOver()))
                return;
            FOffers.PostIfEditing();
            work();
            View()->Refresh();
        };
        addAction(caption, key, this, run);
        return Button(caption, run).Enabled(enabled).Hint(key.toString());
    }

    TFormElement Commands()
    {
        const auto hasOffer = [this] { return CanChangeOffer(); };
        const auto maySetSupplier = [this] {
            return FOfGoods && CanChangeOffer() && TPlaces::Place(siTowary)->GetLevel() >= rlEdit;
        };
        // Who has looked for one that isn't there may add it, but means no other.
        const auto forOffer = [this](const std::function<void()> &work) {
            return [this, work] {
                if (EndSearches(*this))
                    work();
            };
        };
        return Row{Command(
                       FOfGoods ? "Dodaj kontrahenta" : "Dodaj towar", Qt::CTRL | Qt::Key_Insert,
                       [this] { return !FOffers.ReadOnly(); }, [this] { ChoosePartner(true); }),
                   Command(FOfGoods ? "Zmień kontrahenta" : "Zmień towar", Qt::ALT | Qt::Key_F, hasOffer,
                           forOffer([this] { ChoosePartner(false); })),
                   Command(FOfGoods ? "Usuń dostawcę" : "Usuń towar", Qt::CTRL | Qt::Key_D, hasOffer,
                           forOffer([this] { FOffers.ConfirmDelete(); })),
                   Command("Ustaw dostawcę", {}, maySetSupplier, forOffer([this] {
                               FOffers.NewSupplier = FOffers["kontrGUID"]->AsString();
                               FSupplierName = FOffers["dostawcaStr"]->AsString();
                           }))
                       .Visible([this] { return FOfGoods; })};
    }

    TFormElement List()
    {
        // First what the offers differ in, and then their terms.
        std::vector columns{Field(FOfGoods ? "dostawcaSymbStr" : "symbol").Width(12),
                            Field(FOfGoods ? "dostawcaStr" : "nazwa").Width(26),
                            Field("cena").Width(10),
                            Lookup("waluta", "Waluta", Lookups::Currencies).Width(7),
                            Field("cenazaile").Width(8),
                            Field("dataoferty").Width(11),
                            Field("DataDo").Width(11),
                            Field("warunek").Width(18),
                            Field("czy_ceny_brt").As(ekCheck)};
        if (FOfGoods)
            columns.insert(columns.end(), {Field("symbol").Width(13), Field("nazwa").Width(30)});
        return Grid(FOffers.DS(), columns).Lines(5).ReadOnly();
    }

    static TFormElement Offer()
    {
        return Column{
            Row{Field("symbol", "Symbol").Width(16), Field("nazwa", "Nazwa").Wide()},
            Row{Field("cena", "Cena").Width(12), Lookup("waluta", "Waluta", Lookups::Currencies).Width(6),
                Field("czy_ceny_brt", "Cena brt").As(ekCheck)},
            Row{Field("cenazaile", "Ilość za tę cenę").Width(10), Field("warunek", "Warunek").Wide()},
            Row{Field("dataoferty", "Data oferty"), Field("DataDo", "Ważna do")},
            Row{Field("symbol_edi", "Symbol EDI").Width(16), Field("limit_zwrotu", "Limit % zwrotu").Width(8)},
            Row{Field("info", "Info").Width(20), Field("info2", "Info 2").Width(20)},
            Field("symbole_alternatywne", "Symbole alternatywne").Lines(2)};
    }

    /// What the offers differ in: the contractor, or the goods.
    void ChoosePartner(bool forNewOffer)
    {
        QVariant key = forNewOffer ? QVariant() : FOffers[FOfGoods ? "kontrGUID" : "idntowr"]->Value();
        if (!TPlaces::Place(FOfGoods ? siKontrahent : siTowary)
                 ->Choose(key, FOfGoods ? "Wybierz kontrahenta..." : "Wybierz towar..."))
            return;
        if (forNewOffer)
            FOffers.Append();
        if (FOfGoods)
            FOffers.SetContractor(key.toString());
        else
            FOffers.SetGoods(key.toString());
        FOffers.Post();
        View()->Refresh();
        View()->GoTo("cena");
    }

    void Import()
    {
        if (FOffers.HasRecords() && !View()->TakeOver())
            return;
        FOffers.PostIfEditing();
        if (FOffers.GetChangeCount() > 0)
            DBScreenApp->ShowWarning("Przed importem ofert zapisz lub anuluj dokonane wcześniej zmiany.");
        else if (ImportCsvToTempTable(u'\t', TShlOferty::ImportTable))
            DBScreenApp->ShowInfo(FOffers.TakeImported());
    }

    QMenu *FeaturesMenu()
    {
        auto *const menu = new QMenu(this);
        const auto add = [&](const char *caption, const char *icon, const std::function<void()> &work) {
            // They belong to offers that are there already.
            return menu->addAction(QIcon::fromTheme(icon), QString::fromUtf8(caption), this, [this, work] {
                if (!FOffers.HasRecords())
                    return DBScreenApp->ShowMessage("Nie ma jeszcze żadnej oferty.");
                if (!View()->TakeOver())
                    return;
                FOffers.PostIfEditing();
                if (FOffers.GetChangeCount() > 0)
                    return DBScreenApp->ShowWarning("Najpierw zapisz lub anuluj zmiany ofert.");
                work();
            });
        };
        add("Cechy bieżącej oferty", "tag", [this] {
            EditErpCechyLinks(FOffers.KeyValue(), "oferty", FOffers["nazwa"]->AsString());
        })->setEnabled(!FOffers.ReadOnly());
        add("Zestawienie ofert wraz z cechami ", "view-list-details",
            [this] { ShowFeaturesOfOffers(FOffers["kontrGUID"]->AsString()); });
        return menu;
    }

    TShlOferty &FOffers;
    const bool FOfGoods;
    QString FSupplierName;
};

} // namespace

bool ShowOfertyDlg(const QString &goods, const QString &contractor)
{
    TShlOferty offers(goods, contractor);
    offers.Reopen();
    return TEOfertyDlg(offers).exec() == mrOk;
}
