#include "C_ContractorInfo.h"

#include <QScrollArea>

#include "C_AccountRights.h"
#include "C_Kontrahent.h"
#include "FR_Kontrah_Stan_Rozrach.h"
#include "FR_OLAP_simple.h"
#include "ICrm.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/props/IUser.h"
#include "masterdata/contacts/FR_DetalPim.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

namespace {

const char ContractorInfoSQL[] =
    " AS Sposob_Platnosci, K.GUID, K.idn, K.Symbol AS symbol, K.nazwa AS Nazwa, K.nip, "
    "K.regon, K.KRS, CONCAT_WS(' ', K.ulica, K.zipcode, K.NazwaMiasta) AS Adres, "
    "TRIM(CONCAT_WS(' ', K.w_ulica, K.W_zipcode, K.W_NazwaMiasta)) AS AdresKor, "
    "P.Symbol AS PlatnikSymbol, P.nazwa AS PlatnikNazwa, "
    "IFNULL((SELECT MIN(user_name) FROM userlist WHERE loginname = K.odpowiada AND loginname <> ''), "
    "K.odpowiada) AS odpowiada, (SELECT GROUP_CONCAT(NrRachunku SEPARATOR ', ') "
    "FROM rachbankowe WHERE kontrguid = K.GUID AND nieaktywny = 0) AS konta_bankowe, "
    "K.data_waznosci_upowaznienia, K.zabezpieczenia, K.ostkontakt, NULLIF(K.nr_umowy, '.') AS nr_umowy, "
    "K.Blokujsprzedaz, K.kredyt + K.kredyt_tymczasowy AS kredyt, K.UwagiNaFV "
    "FROM kontrah K LEFT JOIN kontrah P ON P.GUID = K.platnikGUID AND P.GUID <> K.GUID "
    "LEFT JOIN platnosc S ON S.idn = K.sposplat "
    "WHERE K.GUID = ? AND ";

/// The rows of his contacts need a list that they belong to.
class TShlContractorInfo : public TFlatCDSShell
{
public:
    TShellDetalPim Contacts{this, "kontrGUID"};
};

/// What the company has worked out for each contractor, one small table below the other. Only while somebody looks.
class TContractorAnalyses : public QScrollArea
{
public:
    TContractorAnalyses()
    {
        auto *const list = new QWidget;
        FColumn = new QVBoxLayout(list);
        setWidget(list);
        setWidgetResizable(true);
        setFrameShape(NoFrame);
        for (QWidget *const part : {list, viewport()}) // the page shows through
            part->setAutoFillBackground(false);
    }

    void SetContractor(const QString &guid)
    {
        FGuid = guid;
        if (isVisible())
            Show();
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        QScrollArea::showEvent(event);
        TApplication::Safely([this] { Show(); });
    }

private:
    void AddTables()
    {
        for (const auto functions = SqlWork->OpenQuery("CALL OLAP_Functions('kontrah', '')"); !functions->Eof();
             functions->Next())
            FColumn->addWidget(FTables.emplace_back(new TFROLAP_simple((*functions)["ID"]->AsString())));
        FColumn->addStretch();
    }
    void Show()
    {
        if (FColumn->count() == 0)
            AddTables();
        for (TFROLAP_simple *const table : FTables)
            table->SetKeyValue(FGuid);
    }

    QVBoxLayout *FColumn;
    std::vector<TFROLAP_simple *> FTables;
    QString FGuid;
};

/// The pages of the window.
class TContractorInfo : public QWidget
{
public:
    TContractorInfo() : FContacts(new TFRDetalPim(FContractor.Contacts)), FSettlements(new TFRKontrah_Stan_Rozrach)
    {
        Open({});
        FContacts->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
        const auto line = [](const char *field, const QString &label) { return Shown(field, label).Wide(); };
        Pages pages{
            Page("  &1 Ogólne   ",
                 Row{Column{line("nip", "NIP"), line("regon", "Regon"), line("KRS", "Dok. rejestrowy"),
                            line("Adres", "Adres"), line("AdresKor", "Adres korespondencji"),
                            line("PlatnikSymbol", "Symbol płatnika"), line("PlatnikNazwa", "Nazwa płatnika"),
                            line("Sposob_Platnosci", "Sposób płatności")},
                     Column{line("odpowiada", "Odpowiada"),
                            line("konta_bankowe", "Konta bankowe").Visible([] { return HasRights(AccountRights); }),
                            line("data_waznosci_upowaznienia", "Upoważnienie ważne do"),
                            line("zabezpieczenia", "Zabezpieczenia"), line("ostkontakt", "Data ost. kontaktu"),
                            line("nr_umowy", "Nr umowy"), Shown("kredyt", "Kredyt").Format(MoneyFormat).Visible([] {
                                return HasRights(TurnoverRights);
                            }),
                            line("UwagiNaFV", "Uwagi na FV")}},
                 Group{"Kontakty", Control(FContacts)}),
            Page("  &2 CRM   ", Control(Crm->NewEventList(FContractor.DS(), false)))};
        if (FSeesSettlements)
            pages.Children.push_back(Page("  &3 Stan rozrachunków   ", Control(FSettlements)));
        else
            FSettlements->setParent(this), FSettlements->hide();
        if (FSeesSettlements && User->HasRight("Obroty_Kontrahenta")) {
            FAnalyses = new TContractorAnalyses;
            pages.Children.push_back(Page("  &4 Zestawienia   ", Control(FAnalyses)));
        }
        FView = new TFormView(Form{Row{Text([this] { return Title(); }).Heading()}, pages}, this,
                              ValuesOf(FContractor.DS()));
        auto *const column = new QVBoxLayout(this);
        column->setContentsMargins({});
        column->addWidget(FView);
        setMinimumSize(fontMetrics().horizontalAdvance('0') * 120, fontMetrics().height() * 30);
    }
    ~TContractorInfo() override
    {
        delete FView; // before its rows
    }

    void SetContractor(const QString &guid)
    {
        if (std::exchange(FGuid, guid) == guid)
            return;
        Open(guid);
        FContacts->SetMasterKey(guid, !FContractor.HasRecords());
        if (FSeesSettlements)
            FSettlements->SetContractor(FContractor.HasRecords() ? guid : QString());
        if (FAnalyses)
            FAnalyses->SetContractor(FContractor.HasRecords() ? guid : QString());
        FView->Refresh();
    }

private:
    void Open(const QString &guid)
    {
        FContractor.DefaultSQL =
            "SELECT " + PaymentName("S") + TSqlText(ContractorInfoSQL, guid) + VisibleContractors();
        FContractor.Reopen();
    }
    QString Title() const
    {
        if (!FContractor.HasRecords())
            return "(brak kontrahenta)";
        return QString("%1  ·  %2%3")
            .arg(FContractor["symbol"]->AsString(), FContractor["Nazwa"]->AsString(),
                 FContractor["Blokujsprzedaz"]->AsBoolean() ? "  ·  zablokowana sprzedaż" : "");
    }

    TShlContractorInfo FContractor;
    TFRDetalPim *const FContacts;
    TFRKontrah_Stan_Rozrach *const FSettlements;
    TContractorAnalyses *FAnalyses = nullptr;
    const bool FSeesSettlements = User->HasRight("opng|rodzaj|RO|visible");
    TFormView *FView = nullptr;
    QString FGuid;
};

/// Hears of the current row, and not of every one that is scrolled past.
class TContractorInfoWindow : public QDialog
{
public:
    TContractorInfoWindow(const QString &keyField, TDataSource &list, QWidget *owner)
        : QDialog(owner, Qt::Tool), FListener(this, &list, keyField), FInfo(new TContractorInfo)
    {
        setAttribute(Qt::WA_DeleteOnClose);
        setWindowTitle("Informacje o kontrahencie");
        auto *const column = new QVBoxLayout(this);
        column->addWidget(FInfo);
        FInfo->SetContractor(FListener.KeyValue());
        connect(&FListener, &TBxMasterDataListener::MasterChanged, FInfo,
                [this](const QString &key) { FInfo->SetContractor(key); });
    }

private:
    TBxMasterDataListener FListener;
    TContractorInfo *const FInfo;
};

} // namespace

QWidget *ShowContractorInfoFollowing(const QString &keyField, TDataSource &list, QWidget *owner)
{
    auto *const window = new TContractorInfoWindow(keyField, list, owner);
    window->show();
    return window;
}
