#include "E_HistCenZakupOferta.h"

#include <QSplitter>

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/Formats.h"
#include "shell/places/SysIds.h"

static const QString AllSuppliers = "ALL";

TEHistCenZakupOferta::TEHistCenZakupOferta(const QString &goods, const QString &contractor)
    : TFormDialog("Historia cen z zakupow i ofert"), FGoods(goods)
{
    setObjectName("EHistCenZakupOferta");
    FHistory.FieldDefs() = {Col("Oferta", "Oferta", 6).OneOf({"Nie", "Tak"}),
                            Col("symbol", "Symbol", 14),
                            Col("nazwa", "Nazwa", 30),
                            Price("cenanet", "Cena net"),
                            Col("datawplywu", "Data wpływu"),
                            Quantity("ilosc", "Ilość"),
                            Col("Jednostka", "J.m.", 5),
                            Col("Uwagi", "Uwagi", 24)};
    FSuppliers.FieldDefs() = {Col("symbol", "Kontrahenci|Symbol", 14), Col("Nazwa", "Kontrahenci|Nazwa", 22)};
    FContacts.FieldDefs() = {Col("NazwiskoImiona", "Nazwisko Imiona", 20),
                             Col("stanowisko", "Stanowisko", 16),
                             Col("tel", "Tel", 15),
                             Col("gsm", "GSM/MTS etc.", 15),
                             Col("email", "e-mail", 24),
                             Col("fax", "Telefaks", 15),
                             Col("www", "Witryna internetowa WWW", 20),
                             Col("opis", "Dział", 14),
                             Col("ZakresZadan", "Zakres zadań", 20).Needs(PersonalDataRights)};
    ReadHistory();
    FSuppliers.LocateKey(contractor);
    ShowOfSupplier();
    FHistory.Locate("KontrGUID", contractor);

    auto *const lists = new QSplitter;
    lists->addWidget(ListOf(FSuppliers));
    QWidget *const history = ListOf(FHistory);
    lists->addWidget(history);
    lists->setStretchFactor(1, 3);
    lists->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FLists.last()->GL()->SetEmptyText("Tego towaru nikt jeszcze nie dostarczał ani nie oferował");
    FLists.last()->OnGetCellParams = [this](TCellParams &cell) {
        cell.StrikeOut = FHistory["NieAktualny"]->AsInteger() != 0;
        cell.Bold = !cell.StrikeOut && FHistory["cena"]->AsDecimal() == FHistory["cenanet"]->AsDecimal();
    };
    const QString name = SqlWork->GetStringValue({"SELECT Nazwa FROM TowrNg WHERE GUID = ?", goods});
    SetForm(
        Form{Text("   Towar: " + name).Heading(), Group{"   Historia cen z zakupów i ofert    ", Control(lists)},
             Group{"  Informacje / kontakt   ", Text([this] { return SupplierText(); }), Control(ListOf(FContacts))}});
    FLists.last()->GL()->SetEmptyText("Brak danych kontaktowych");
    AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
    if (TPlaces::CanOpen(siOferty))
        AddSideButton(
            "Zmiana oferty", [this] { ChangeOffer(); }, "document-edit");
    connect(FSuppliers.DS(), &TDataSource::DataChange, this, [this] { ShowOfSupplier(); });
    connect(FHistory.DS(), &TDataSource::DataChange, this, [this] { ShowContacts(); });
    ShowContacts();
    setWindowState(Qt::WindowMaximized);
    history->setFocus();
}

TEHistCenZakupOferta::~TEHistCenZakupOferta()
{
    for (TFlatCDSShell *const rows : {&FHistory, &FSuppliers})
        rows->DS()->disconnect(this);
    for (TFGridList *const list : std::as_const(FLists))
        list->SetShell(nullptr);
}

QWidget *TEHistCenZakupOferta::ListOf(TFlatCDSShell &rows)
{
    auto *const list = new TFGridList;
    list->SetShell(&rows);
    list->setMinimumHeight(fontMetrics().height() * 10);
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FLists += list;
    return list;
}

void TEHistCenZakupOferta::ReadHistory()
{
    FHistory.DefaultSQL = {"CALL web_offer_tools('Get.Towr.History', '', '', ?, '', '', '')", FGoods};
    FHistory.GetDataSet()->SetFiltered(false);
    FHistory.Reopen();
    QVariantList suppliers{""};
    FHistory.WithAllRows([&] {
        const TDataSet &rows = *FHistory.GetDataSet();
        for (int row = 0; row < rows.RecordCount(); ++row)
            suppliers += rows.ValueAt(row, rows["KontrGUID"]);
    });
    FSuppliers.DefaultSQL = {"SELECT ? AS GUID, '' AS Nazwa, '  Wszyscy' AS symbol UNION ALL "
                             "SELECT GUID, nazwa, Symbol FROM kontrah WHERE GUID IN (?) ORDER BY symbol",
                             AllSuppliers, suppliers};
    FSuppliers.Reopen();
}

void TEHistCenZakupOferta::ShowOfSupplier()
{
    const QString supplier = FSuppliers.KeyValueAsString();
    TClientDataSet &history = *FHistory.GetDataSet();
    history.SetFiltered(false);
    history.SetFilter(supplier == AllSuppliers ? QString() : QString("KontrGUID = '%1'").arg(supplier));
    history.SetFiltered(supplier != AllSuppliers);
}

QString TEHistCenZakupOferta::SupplierText() const
{
    if (!FHistory.HasRecords())
        return {};
    const auto text = [this](const char *field) { return FHistory[field]->Text(); };
    return QString("%1 (%2), %3. Cena zakupu: %4 z dnia %5")
        .arg(text("nazwa"), text("symbol"), text("adress"), FormatNumber(PriceFormat, FHistory["cenanet"]->AsDecimal()),
             text("datawplywu"));
}

void TEHistCenZakupOferta::ShowContacts()
{
    const QString supplier = FHistory.HasRecords() ? FHistory["KontrGUID"]->AsString() : QString();
    if (View())
        View()->Refresh();
    if (FContacts.IsActive() && std::exchange(FContactsOf, supplier) == supplier)
        return;
    const auto ofMedium = [](int medium, const char *name) {
        return QString(", GROUP_CONCAT(DISTINCT IF(k.typ_medium = %1, NULLIF(k.adres, ''), "
                       "NULL) ORDER BY k.priorytet DESC SEPARATOR ', ') AS %2")
            .arg(medium)
            .arg(name);
    };
    FContacts.DefaultSQL =
        TSqlText("SELECT k.osobaGUID AS GUID, IF(k.osobaGUID <> '', MAX(CONCAT(o.Nazwisko, ' ', o.Imiona)), "
                 "' Kontakt firmowy') AS NazwiskoImiona, MAX(o.stanowisko) AS stanowisko, "
                 "MAX(IF(?, o.uwagi_poufne, '')) AS ZakresZadan, MAX(d.opis) AS opis",
                 int(MaySeePersonalData())) +
        TSqlText(ofMedium(0, "tel") + ofMedium(1, "fax") + ofMedium(2, "gsm") + ofMedium(3, "email") +
                 ofMedium(4, "www")) +
        TSqlText(" FROM kontakty k LEFT JOIN osoby o ON o.GUID = k.osobaGUID LEFT JOIN dzialy d ON d.idn = o.dzial "
                 "WHERE k.adres <> '' AND k.nieaktywny = 0 AND k.kontrGUID = ? AND k.kontrGUID <> '' AND ",
                 supplier) +
        ReachableHolders("o") + " GROUP BY k.osobaGUID ORDER BY MAX(o.priorytet), 2";
    FContacts.Reopen();
}

void TEHistCenZakupOferta::ChangeOffer()
{
    TPlaces::Place(siOferty)->ExecuteCommand(FGoods, 0);
    const QVariant supplier = FSuppliers.KeyValue();
    ReadHistory();
    FSuppliers.LocateKey(supplier);
    ShowOfSupplier();
}

bool ShowPriceHistory(const QString &goods, QString &contractor, TDecimal &price)
{
    TEHistCenZakupOferta dialog(goods, contractor);
    if (dialog.exec() != mrOk || dialog.Chosen().IsEmpty())
        return false;
    contractor = dialog.Chosen()["KontrGUID"]->AsString();
    price = dialog.Chosen()["cenanet"]->AsDecimal();
    return true;
}
