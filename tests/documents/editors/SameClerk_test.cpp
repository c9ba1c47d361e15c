#include <random>

#include <QRegularExpression>

#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/positions/G_ManyPositions.h"
#include "documents/positions/G_OppoZmpo.h"
#include "documents/values/C_PositionValues.h"
#include "documents/values/C_RowChanges.h"
#include "framework/data/JDB.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"

// The same clerk types the same document in both editors, step by step, and afterwards the books must not tell who had
// which. A seed gives the whole history; TEST_SEED=N runs that one, and TEST_SEEDS=N that many at random.

namespace {

// Only the server reads them.
const TSetting<bool> SellsForNothing("OPNGINFOPATH\\Ceny_i_Rabaty", "Akceptuj ceny zerowe dok.sprzed", false),
    BuysForNothing("OPNGINFOPATH\\Ceny_i_Rabaty", "Akceptuj ceny zerowe dok.zakupu", false),
    KeepsReservations("OPNGINFOPATH", "Rezerwacja aktywna", false),
    GtuCodesOfPositionsOnly("", "Ustaw_jpkgtu_na_podstawie_pozycji", false),
    OwesImportsNet("", "Zakupy_import_Netto_do_rozrach", true),
    OwesPurchasesGross("", "Zakup_krajowy_walucie_Brutto_do_rozrach", true),
    IsOwedGross("", "Sprzedaz_export_Brutto_do_rozrach", true),
    IsOwedGrossInCurrency("", "Sprzedaz_export_BruttoWal_do_rozrach", true);

// What a clerk does. Rows are counted modulo those that there are.
struct TStep
{
    enum TDeed { Add, Type, Split, Remove, Header, Currency, Warehouse, Save, Vat, SettleIn } Deed;
    int Row = 0; // or which goods, currency or warehouse
    QString Field, Value;

    QString Text() const
    {
        static const char *const names[]{"Add",      "Type",      "Split", "Remove", "Header",
                                         "Currency", "Warehouse", "Save",  "Vat",    "SettleIn"};
        const QString row = Deed == Header || Deed == Save ? QString() : QString::number(Row);
        return QStringList{names[Deed], Field, row, Value}.join(' ').simplified();
    }
};

struct TSettingStep
{
    const TSettingBase *Setting;
    QVariant Value;
};

/// As the program declares it.
TSettingStep SettingOf(const QString &key, const QVariant &value)
{
    for (const TSettingBase *const setting : TSettingBase::All())
        if (setting->Key == key)
            return {setting, value};
    throw EError("There is no setting " + key);
}

struct THistory
{
    TNgTransact Start;
    QList<TSettingStep> Settings;
    QList<TStep> Steps;
    bool ChangesEditors = false; // the second clerk, after each save

    QString Text() const
    {
        QString text = QString("{.Kind = %1, .Currency = %2}").arg(Start.Kind).arg(Start.Currency);
        text += ChangesEditors ? "; changes editors" : "";
        for (const TSettingStep &setting : Settings)
            text += QString("; %1 = %2").arg(setting.Setting->Key, setting.Value.toString());
        for (const TStep &step : Steps)
            text += "; " + step.Text();
        return text;
    }
};

/// Answers every question, and keeps what was said.
class TAnsweringScreen : public TDefaultDBScreenApplication
{
public:
    bool AskYesNo(const QString &text, bool) override
    {
        Said += text;
        return true;
    }
    TModalResult MessageBoxKind(const QString &text, const QString &, TMessageKind) override
    {
        Said += text;
        return mrOk;
    }
    /// Once: he gives up a number that was refused.
    bool EditInteger(int &value, const QString &, const QString &) override
    {
        value = std::exchange(Parts, 0);
        return value != 0;
    }
    void ShowStrings(const QString &, const QStringList &lines) override { Said += lines.join('\n'); }
    void ShowText(const QString &, const QString &text) override { Said += text; }

    QStringList Said;
    static inline int Parts = 2;
};

/// One who types a document, in whichever editor.
class IClerk
{
public:
    virtual ~IClerk() = default;

    virtual bool Begin(const TNgTransact &start) = 0;
    virtual bool Open(const QString &document) = 0;
    virtual void Close() = 0;
    virtual void SetHeader(const QString &field, const QVariant &value) = 0;
    virtual void ChangeCurrency(int currency) = 0;
    virtual void SettleIn(int currency) = 0;
    virtual void ChangeWarehouse(bool issuing, int warehouse) = 0;
    /// Types an amount of the rate of 23 %.
    virtual void TypeVat(const QString &field, const TDecimal &amount) = 0;
    /// What the document says that it is worth by now.
    virtual const TDataSet &Totals() = 0;
    /// False when it may not be.
    virtual bool Save() = 0;
    virtual QString Document() const = 0;

    void Do(const TStep &step, const QStringList &goods)
    {
        TClientDataSet &rows = *Positions().GetDataSet();
        const auto turnToRow = [&] {
            if (!rows.IsEmpty())
                rows.GotoBookmark(rows.BookmarkAt(step.Row % rows.RecordCount()));
            return !rows.IsEmpty();
        };
        switch (step.Deed) {
        case TStep::Add:
            return AddGoods(goods[step.Row % goods.size()], D(step.Value));
        case TStep::Type:
            if (turnToRow())
                TypeValue(rows, step.Field, step.Field == u"idntowr" ? goods[step.Value.toInt()] : step.Value);
            return;
        case TStep::Split:
            if (turnToRow())
                SplitPosition(step.Value.toInt());
            return;
        case TStep::Remove:
            if (turnToRow())
                rows.Delete();
            return;
        case TStep::Header:
            return SetHeader(step.Field, step.Value);
        case TStep::Currency:
            return ChangeCurrency(step.Row);
        case TStep::Warehouse:
            return ChangeWarehouse(step.Field == u"zmagazynu", step.Row);
        case TStep::SettleIn:
            return SettleIn(step.Row);
        case TStep::Vat:
            return TypeVat(step.Field, D(step.Value));
        case TStep::Save:
            Save();
        }
    }

protected:
    virtual TShlOperacje &Positions() = 0;
    virtual void AddGoods(const QString &goods, const TDecimal &quantity) = 0;
    virtual void SplitPosition(int parts) = 0;

private:
    void TypeValue(TClientDataSet &rows, const QString &field, const QString &value)
    {
        DataSetEditIfNeeded(&rows);
        static const QStringList typed{"cenanet", "rabat", "cenabrt", "wartnetWal", "wartbrt"};
        if (typed.contains(field))
            rows[field]->SetText(value);
        else
            Positions().Set(field, field == u"idntowr" || field == u"GUIDzm" ? QVariant(value)
                                                                             : QVariant::fromValue(D(value)));
        Positions().PostIfEditing();
    }
};

class TClassicClerk : public IClerk
{
public:
    bool Begin(const TNgTransact &start) override
    {
        FModule.GetDocObject().Interactive = true;
        return FModule.NewDocument(start);
    }
    bool Open(const QString &document) override
    {
        FDocument.Interactive = true;
        return FModule.OpenDocument(document);
    }
    void Close() override { FDocument.CloseAll(); }
    void SetHeader(const QString &field, const QVariant &value) override
    {
        FDocument.Set(field, value);
        FDocument.PostIfEditing();
    }
    void ChangeCurrency(int currency) override
    {
        ::ChangeCurrency(*FDocument.GetNgDataSet(), *FDocument.GetPoDataSet(), currency);
        FDocument.RecalcHeaderTotals();
    }
    void SettleIn(int currency) override { ChangeSettlementCurrency(*FDocument.GetNgDataSet(), currency); }
    void ChangeWarehouse(bool issuing, int warehouse) override { FDocument.SetWarehouse(issuing, warehouse); }
    void TypeVat(const QString &field, const TDecimal &amount) override
    {
        Totals();
        ASSERT_TRUE(FDocument.VatTable.LocateKey(iv23));
        PutValue(*FDocument.VatTable.GetDataSet(), field, QVariant::fromValue(amount));
        FDocument.VatTable.PostIfEditing();
    }
    const TDataSet &Totals() override
    {
        FDocument.RecalcHeaderTotals();
        return *FDocument.GetNgDataSet();
    }
    bool Save() override
    {
        FDocument.Interactive = false; // a program saves it, so that no window opens
        const auto typing = qScopeGuard([this] { FDocument.Interactive = true; });
        return FDocument.ApplyChanges();
    }
    QString Document() const override { return FDocument.GetHeaderGUID(); }

protected:
    TShlOperacje &Positions() override { return FModule.Positions(); }
    void AddGoods(const QString &goods, const TDecimal &quantity) override { FModule.AddPosition(goods, quantity); }
    void SplitPosition(int parts) override
    {
        TGUI_EOppoZmpo position(*FDocument.GetNgDataSet(), *FDocument.GetPoDataSet());
        TAnsweringScreen::Parts = parts;
        TGUI_ManyPositions(FDocument, position).SplitPosition();
    }

private:
    TDSprzedaz FModule;
    TINgPoCOMSprzed &FDocument = FModule.GetDocObject();
};

class TBufferClerk : public IClerk
{
public:
    ~TBufferClerk() override
    {
        if (FModule.Header.IsActive())
            FModule.Close();
    }
    bool Begin(const TNgTransact &start) override { return FModule.NewDocument(start); }
    bool Open(const QString &document) override { return FModule.OpenDocument(document) == raFull; }
    void Close() override { FModule.Close(); }
    void SetHeader(const QString &field, const QVariant &value) override
    {
        TShellOpngE &header = FModule.Header;
        const bool isAnother = CompareValues(header[field]->Value(), value) != 0;
        header.Set(field, value);
        header.PostIfEditing();
        // As the window does.
        if (field == u"kurs" && !FModule.Positions.GetDataSet()->IsEmpty())
            TShellOpngE::Let("Update.kurs.z.zaglowka.i.przelicz", Document());
        if (field == u"KontrGUID" && isAnother)
            TShellOpngE::Change(
                {"CALL oppo_E_Let_Update('when.kontrguid.changed.from_opng_e', '', ?, '', '')", Document()});
        ReadAgain();
    }
    void ChangeCurrency(int currency) override
    {
        TShellOpngE::Let("ChangeWaluta", Document(), QString::number(currency), "1");
        ReadAgain();
    }
    void SettleIn(int currency) override
    {
        TShellOpngE::Let("ChangeWalutaRozliczen", Document(), QString::number(currency), "1");
        ReadAgain();
    }
    void ChangeWarehouse(bool issuing, int warehouse) override
    {
        TShellOpngE::Let(issuing ? "Change.Magazyny.ZMagazynu" : "Change.Magazyny.DoMagazynu", Document(),
                         QString::number(warehouse));
        ReadAgain();
    }
    void TypeVat(const QString &field, const TDecimal &amount) override
    {
        FModule.VatRows.Load();
        ASSERT_TRUE(FModule.VatRows.LocateKey(iv23));
        PutValue(*FModule.VatRows.GetDataSet(), field, QVariant::fromValue(amount));
        FModule.VatRows.ApplyTyped();
        ReadAgain();
    }
    const TDataSet &Totals() override
    {
        FModule.Header.RefreshAll();
        return *FModule.Header.GetDataSet();
    }
    bool Save() override { return FModule.ApplyChanges(); }
    QString Document() const override { return FModule.Header.KeyValueAsString(); }

protected:
    TShlOperacje &Positions() override { return FModule.Positions; }
    void AddGoods(const QString &goods, const TDecimal &quantity) override { FModule.AddPosition(goods, quantity); }
    void SplitPosition(int parts) override
    {
        TShellOpngE::Change({"CALL oppo_E_Let_Insert('Multiplikuj', ?, '', '', ?, 0, '', '', '', '')",
                             FModule.Positions.KeyValue(), parts});
        ReadAgain();
    }

private:
    void ReadAgain()
    {
        FModule.Header.RefreshAll();
        FModule.Positions.ReopenKeepGuid();
    }

    TDOpngE FModule;
};

class SameClerk : public TTestDocuments
{
protected:
    SameClerk()
    {
        FScreen = std::make_unique<TAnsweringScreen>();
        SqlWork->ExecSQL("UPDATE kontrah SET kredyt = 1000000000, limitopoznienia = 9999"); // each buys and buys
    }
    ~SameClerk() override
    {
        FScreen.reset();
        DBScreenApp = FUsualScreen;
    }

    /// What the two clerks sell and buy: the same kinds of goods, enough of them in two warehouses.
    using TTwins = std::array<QStringList, 2>;

    /// New ones for each history, so that none sees what another has left.
    TTwins NextGoods()
    {
        if (FReady.isEmpty())
            for (int i = 0; i < 10; ++i)
                FReady += TTwins{NewGoodsOfAllKinds(), NewGoodsOfAllKinds()};
        if (FReady.size() == 10)
            PutInStock();
        return FReady.takeLast();
    }

    static QStringList NewGoodsOfAllKinds()
    {
        QStringList goods;
        for (const auto &[vat, service, price, unit, weight] : {std::tuple(15, 0, "99.99", 1, "1.5"),
                                                                {16, 0, "7.35", 1, "1.5"},
                                                                {15, 1, "150", 2, "0"},
                                                                {15, 0, "0.123", 2, "0"}}) {
            const QString guid = NewGUIDString();
            SqlWork->ExecSQL(
                {"INSERT INTO TowrNg (GUID, symbol, Nazwa, vat, usluga, jednostka, waga, katcol0) VALUES (?, "
                 "?, 'Towar', ?, ?, ?, ?, 3)",
                 guid, guid.mid(1, 36), vat, service, unit, D(weight)});
            SqlWork->ExecSQL(
                {"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT UUID(), ?, idn, ? * (1 + idn / 10) "
                 "FROM klasycen",
                 guid, D(price)});
            SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, czyzakup, waluta, cena) VALUES (UUID(), ?, 1, 0, ?), "
                              "(UUID(), ?, 1, 978, 1.11)",
                              guid, D(price), guid});
            goods += guid;
        }
        return goods;
    }

    void PutInStock() const
    {
        for (const int warehouse : {1, 2}) {
            TDOpngE receipt;
            ASSERT_TRUE(receipt.NewDocument(
                {.Kind = dkPW, .TargetWarehouse = warehouse, .Date = QDate::currentDate().addDays(-60)}));
            const QVariant document = receipt.Header.KeyValue();
            QVariantList goods;
            for (const TTwins &twins : FReady)
                for (const QStringList &ofOne : twins)
                    goods += QVariantList(ofOne.begin(), ofOne.end());
            SqlWork->ExecSQL({"INSERT INTO oppo_e (GUID, idnoper, idnoperfin, LP, idntowr, ilosc, kurs, FullEditing) "
                              "SELECT _New_GUID(), ?, ?, idn, GUID, 1000, 1, 1 FROM TowrNg WHERE GUID IN (?)",
                              document, document, goods});
            TShellOpngE::Let("PO.AfterPost", document.toString());
            SqlWork->ExecSQL({"UPDATE oppo_e SET cenanet = 5 WHERE idnoper = ?", document});
            receipt.Header.ApplyBuffer();
            receipt.Close();
        }
    }

    /// All that the document has and moved, but for keys, numbers and times; goods by their place in the list.
    static QStringList Stored(const QString &guid, const QStringList &goods)
    {
        QStringList text;
        const auto add = [&](const QString &table, const TSqlText &select, const QString &leftOut) {
            const QStringList hidden = leftOut.split(' ');
            int number = 0;
            const auto rows = SqlWork->OpenQuery(select);
            for (TDataSet &row = *rows; !rows->Eof(); rows->Next(), ++number)
                for (const TField *const field : row.Fields())
                    if (const qsizetype twin = goods.indexOf(field->AsString());
                        !hidden.contains(field->FieldName(), Qt::CaseInsensitive))
                        text += QString("%1[%2].%3=%4")
                                    .arg(table, QString::number(number), field->FieldName().toLower(),
                                         twin < 0 ? field->AsString() : QString("towar %1").arg(twin));
        };
        add("opng", {"SELECT * FROM opng WHERE GUID = ?", guid},
            "idn GUID nrdokfin nrdokmag nrdokfin_int nrdokmag_int Create_At localtime Calc_Ver");
        add("oppo", {"SELECT * FROM oppo WHERE idnoper = ? ORDER BY LP", guid},
            "idn GUID idnoper idnoperfin localtime towrsymb");
        add("vat", {"SELECT * FROM opng_vat WHERE idnoper = ? AND brutto <> 0 ORDER BY idVat", guid},
            "idnoper alocaltime");
        add("stock",
            {"SELECT p.* FROM TowrPo p JOIN TowrNg t ON t.GUID = p.idntowr WHERE idntowr IN (?) ORDER BY t.idn, "
             "magazyn",
             QVariantList(goods.begin(), goods.end())},
            "idn GUID localtime alocaltime");
        return text;
    }

    struct TOutcome
    {
        QStringList Stored;
        QString Refusal;
    };

    /// With a second clerk the document goes from one to the other whenever it has been saved.
    TOutcome Run(IClerk &first, const THistory &history, const QStringList &goods, IClerk *second = nullptr)
    {
        FScreen->Said.clear();
        TOutcome outcome;
        IClerk *clerk = &first;
        const auto handOver = [&] {
            const QString document = clerk->Document();
            if (!second)
                return;
            clerk->Close();
            clerk = clerk == &first ? second : &first;
            if (!clerk->Open(document))
                throw EError("not opened: " + FScreen->Said.join(" | "));
        };
        try {
            if (!clerk->Begin(history.Start))
                throw EError("not begun: " + FScreen->Said.join(" | "));
            for (const TStep &step : history.Steps) {
                bool isSaved = false;
                try {
                    if (step.Deed == TStep::Save)
                        isSaved = clerk->Save();
                    else
                        clerk->Do(step, goods);
                } catch (const EError &error) { // he is told, and goes on
                    FScreen->Said += error.Message();
                }
                if (isSaved)
                    handOver();
            }
            if (!clerk->Save())
                throw EError("not saved");
        } catch (const EError &error) {
            outcome.Refusal = error.Message();
        }
        if (outcome.Refusal.isEmpty())
            outcome.Stored = Stored(clerk->Document(), goods);
        else
            outcome.Refusal += " (" + FScreen->Said.value(FScreen->Said.size() - 1) + ")";
        for (const QString &guid : goods) // it names them by their symbols
            outcome.Refusal.replace(guid.mid(1, 36), QString("towar %1").arg(goods.indexOf(guid)));
        return outcome;
    }

    /// What becomes of it in memory and in the buffer.
    std::array<TOutcome, 2> BothTry(const THistory &history)
    {
        const auto [first, second] = NextGoods();
        QList<TSettingStep> before;
        const auto write = [](const TSettingStep &step) {
            SettingsRegistry->Write(step.Setting->Type, step.Setting->Key, step.Value, step.Setting->Path);
        };
        for (const TSettingStep &step : history.Settings) {
            const TSettingBase &setting = *step.Setting;
            before += {&setting, SettingsRegistry->Read(setting.Type, setting.Key, setting.Default, setting.Path)};
            write(step);
        }
        const auto restore = qScopeGuard([&] { std::ranges::for_each(before, write); });
        TOutcome classic, buffered;
        {
            TClassicClerk clerk;
            classic = Run(clerk, history, first);
        }
        {
            TBufferClerk clerk;
            TClassicClerk colleague;
            buffered = Run(clerk, history, second, history.ChangesEditors ? &colleague : nullptr);
        }
        return {classic, buffered};
    }

    /// What the second clerk's document has and the first one's has not; empty when they are alike.
    QStringList Differences(const THistory &history)
    {
        const auto [classic, buffered] = BothTry(history);
        if (classic.Refusal.isEmpty() != buffered.Refusal.isEmpty())
            return {"in memory: " + (classic.Refusal.isEmpty() ? "saved" : classic.Refusal),
                    "in the buffer: " + (buffered.Refusal.isEmpty() ? "saved" : buffered.Refusal)};
        if (classic.Refusal != buffered.Refusal)
            return {"in memory: " + classic.Refusal, "in the buffer: " + buffered.Refusal};
        QStringList found;
        for (int i = 0; i < std::max(classic.Stored.size(), buffered.Stored.size()); ++i)
            if (const QString a = classic.Stored.value(i), b = buffered.Stored.value(i); a != b)
                found += a + " / " + b.section('=', 1);
        return found;
    }

    /// The shortest history that still differs.
    THistory Shortened(THistory history)
    {
        for (int i = int(history.Steps.size()) - 1; i >= 0; --i) {
            THistory shorter = history;
            shorter.Steps.removeAt(i);
            if (!Differences(shorter).isEmpty())
                history = shorter;
        }
        for (int i = int(history.Settings.size()) - 1; i >= 0; --i) {
            THistory simpler = history;
            simpler.Settings.removeAt(i);
            if (!Differences(simpler).isEmpty())
                history = simpler;
        }
        return history;
    }

    static THistory HistoryOf(unsigned seed);

private:
    QList<TTwins> FReady;
    IDBScreenApplication *const FUsualScreen = DBScreenApp;
    std::unique_ptr<TAnsweringScreen> FScreen;
};

THistory SameClerk::HistoryOf(unsigned seed)
{
    std::mt19937 random(seed);
    const auto pick = [&](int from, int to) { return from + int(random() % unsigned(to - from + 1)); };
    const auto oneOf = [&](const auto &list) { return list[pick(0, int(std::size(list)) - 1)]; };
    static const int kinds[]{
        dkFaktura, dkFaktura, dkParagon, dkFakturaZakupu,     dkFakturaZakupu, dkWZ,        dkPZ,
        dkMM,      dkRW,      dkPW,      dkFakturaEksportowa, dkDostawaUE,     dkNabycieUE, dkImport};
    static const char *const customers[]{"WIELBUD", "SKŁADSTAL", "NORDTOR", "FJELLBYGG"};
    static const char *const suppliers[]{"STAHLWALD", "SKŁADSTAL", "VALGURAS", "FJELLBYGG"};
    THistory history;
    TNgTransact &start = history.Start;
    start.Kind = oneOf(kinds);
    const TDocKindRec &kind = DocKinds(start.Kind);
    const bool buys = kind.Group == dgPurchases || start.Kind == dkPZ;
    const auto contractor = [&] { return Contractor(buys ? oneOf(suppliers) : oneOf(customers)); };
    if (kind.Group != dgWarehouse || kind.IsOneOf({dkWZ, dkPZ}))
        start.KontrGUID = contractor();
    if (kind.StockDir != sdReceipt)
        start.SourceWarehouse = 1;
    if (kind.StockDir != sdIssue)
        start.TargetWarehouse = kind.StockDir == sdTransfer ? 2 : 1;
    if (kind.Group != dgWarehouse &&
        (pick(0, 3) == 0 || kind.IsOneOf({dkFakturaEksportowa, dkDostawaUE, dkNabycieUE, dkImport})))
        start.Currency = 978;

    static const std::pair<const char *, QVariant> settings[]{{"CenyPrecision", 4},
                                                              {"Ceny brutto w cenniku", true},
                                                              {"Przeliczenie_B_N", true},
                                                              {"rozrzucanie_kosztu_nabycia", false},
                                                              {"CenyPrecisionWalutowe", 2},
                                                              {"IloscPrecision", 3},
                                                              {"naliczanie_oplaty_produktowej", true},
                                                              {"Wymus_przepisywanie_katcol_do_poz", false},
                                                              {"RabatyHierarchiczne", 0},
                                                              {"Domyslny typ symbolow towarowych", 1},
                                                              {"rozrzucanie_kosztu_nabycia_ZT", false},
                                                              {"Zakupy_import_Netto_do_rozrach", false},
                                                              {"Zakup_krajowy_walucie_Brutto_do_rozrach", false},
                                                              {"Sprzedaz_export_Brutto_do_rozrach", false},
                                                              {"Sprzedaz_export_BruttoWal_do_rozrach", false},
                                                              {"Ustaw_jpkgtu_na_podstawie_pozycji", true},
                                                              {"PrzeliczajTabelkeVatDlaZkImZTUE", false},
                                                              {"Akceptuj niedobor", true},
                                                              {"KontrolaStanowNaDzien", 2}};
    if (pick(0, 1) == 0) {
        const auto &[key, value] = oneOf(settings);
        history.Settings += SettingOf(key, value);
    }

    const auto typed = [&]() -> TStep {
        static const std::pair<const char *, QStringList> figures[]{
            {"ilosc", {"1", "3", "2.5", "10"}},     {"ilosc", {"7", "0.333"}},
            {"cenanet", {"9.99", "0.123", "1000"}}, {"rabat", {"5", "3.5"}},
            {"wartnetWal", {"100", "33.33"}},       {"wartbrt", {"123", "99.99"}},
            {"cenabrt", {"12.3", "9.99"}},          {"idnvat", {"16", "15", "2"}},
            {"idntowr", {"0", "1", "2", "3"}}};
        const auto &[field, values] = oneOf(figures);
        return {TStep::Type, pick(0, 3), field, values[pick(0, int(values.size()) - 1)]};
    };
    const auto header = [&]() -> TStep {
        const auto day = [&] { return QDate::currentDate().addDays(-pick(1, 20)).toString(Qt::ISODate); };
        switch (pick(0, 12)) {
        case 0:
            return {TStep::Header, 0, "datawystaw", day()};
        case 1:
            return {TStep::Header, 0, "datasprzed", day()};
        case 2:
            return {TStep::Header, 0, "kurs", start.Currency ? "4.5" : "1"};
        case 3:
            return {TStep::Header, 0, "KontrGUID", start.KontrGUID.isEmpty() ? QString() : contractor()};
        case 4:
            return {TStep::Header, 0, "sposobplatn", QString::number(pick(1, 2))};
        case 5:
            return {TStep::Header, 0, "wartclo", kind.IsOneOf({dkPZ, dkImport, dkNabycieUE}) ? "7.77" : "0"};
        case 6:
            return {TStep::Header, 0, "rodzaj2", QString::number(pick(0, 1) ? dkFaktura : dkFakturaEksportowa)};
        case 7:
            return {TStep::SettleIn, pick(0, 1) ? 978 : 0};
        case 8:
            return {TStep::Header, 0, "Tymczasowa", QString::number(pick(0, 1))};
        case 9:
            return {TStep::Header, 0, "Przeliczenie_B_N", QString::number(pick(0, 1))};
        case 10:
            return {TStep::Header, 0, "platnikGUID", start.KontrGUID.isEmpty() ? QString() : contractor()};
        case 11:
            return {TStep::Header, 0, "KatCol0", QString::number(pick(0, 2))};
        default:
            return {TStep::Header, 0, "koszt_nabycia", buys ? "12.34" : "0"};
        }
    };
    history.ChangesEditors = seed % 2;
    const int count = pick(2, 11);
    for (int i = 0; i < count; ++i) {
        const int what = i == 0 ? 0 : pick(0, 12);
        const TStep step = what <= 2    ? TStep{TStep::Add, pick(0, 3), "", oneOf(std::array{"1", "2", "3.5"})}
                           : what <= 6  ? typed()
                           : what <= 8  ? header()
                           : what == 9  ? TStep{TStep::Remove, pick(0, 3)}
                           : what == 10 ? TStep{TStep::Split, pick(0, 3), "", oneOf(std::array{"2", "3"})}
                           : what == 11 ? TStep{TStep::Currency, start.Currency && pick(0, 1) ? 0 : 978}
                                        : TStep{TStep::Save};
        if (step.Deed != TStep::Header || !step.Value.isEmpty())
            history.Steps += step;
    }
    return history;
}

TEST_F(SameClerk, TheBooksDoNotTellWhichEditorHeHad)
{
    const int only = qEnvironmentVariableIntValue("TEST_SEED"), many = qEnvironmentVariableIntValue("TEST_SEEDS");
    constexpr int usual = 24;
    const int first = only ? only : many ? int(std::random_device()() % 1'000'000) : 1;
    for (int seed = first; seed < first + (only ? 1 : many ? many : usual); ++seed) {
        const THistory history = HistoryOf(seed);
        if (Differences(history).isEmpty())
            continue;
        const THistory shortest = Shortened(history);
        ADD_FAILURE() << "TEST_SEED=" << seed << "\n"
                      << qPrintable(shortest.Text()) << "\n  in memory / in the buffer\n  "
                      << qPrintable(Differences(shortest).join("\n  "));
    }
    ExpectBooksInOrder();
}

/// Histories that once told them apart.
TEST_F(SameClerk, WhatDifferedOnceIsTheSame)
{
    const THistory histories[]{
        // Duty is no part of a price in gross, and is paid once.
        {{.Kind = dkNabycieUE, .KontrGUID = Contractor("STAHLWALD"), .Currency = 978, .TargetWarehouse = 1},
         {},
         {{TStep::Add, 0, "", "1"},
          {TStep::Header, 0, "kurs", "4.5"},
          {TStep::Type, 0, "cenabrt", "9.99"},
          {TStep::Header, 0, "wartclo", "7.77"},
          {TStep::Currency, 978}}},
        // What comes back takes off, however its value was given.
        {{.Kind = dkMinusWZ, .KontrGUID = Contractor("WIELBUD"), .TargetWarehouse = 1},
         {},
         {{TStep::Add, 0, "", "2"}, {TStep::Type, 0, "wartnetWal", "100"}}},
        // Where a position's category is its own, other goods do not bring that of the header.
        {{.Kind = dkPW, .TargetWarehouse = 1},
         {SettingOf("Wymus_przepisywanie_katcol_do_poz", false)},
         {{TStep::Add, 2, "", "2"}, {TStep::Header, 0, "KatCol0", "1"}, {TStep::Type, 0, "idntowr", "3"}}},
    };
    for (const THistory &history : histories)
        EXPECT_EQ(Differences(history).join('\n'), "") << qPrintable(history.Text());
}

/// What is typed into a correction: a figure of one of its rows.
struct TChange
{
    int Row;
    QString Field, Value;

    QString Text() const { return QString("%1 %2 %3").arg(Field).arg(Row).arg(Value); }
};

/// Corrects it once, in either editor; the correction's key.
QString Correct(const QString &document, const QList<TChange> &changes, bool inBuffer)
{
    TCorrectionSource source(document);
    const auto begin = [&](auto &module) {
        if (!module.NewDocument(source.Start(), &source))
            throw EError("not begun");
    };
    const auto type = [&](TPersistentDataSetShell &rows, const QString &prefix) {
        for (const auto &[row, field, value] : changes) {
            rows.GetDataSet()->SetRecNo(row + 1);
            rows.EditIfNeeded();
            rows[prefix + field]->SetValue(QVariant::fromValue(D(value)));
            rows.Post();
        }
    };
    if (inBuffer) {
        TDOpngE module;
        begin(module);
        type(module.Corrections, "j_");
        const QString key = module.Header.KeyValueAsString();
        const bool isSaved = module.ApplyChanges();
        module.Close();
        return isSaved ? key : QString();
    }
    TDSprzedaz module;
    begin(module);
    module.GetDocObject().Interactive = false;
    type(*module.GetDocObject().Changes(), "");
    return module.GetDocObject().ApplyChanges() ? module.GetDocObject().GetHeaderGUID() : QString();
}

TEST_F(SameClerk, CorrectsInEitherEditor)
{
    const int only = qEnvironmentVariableIntValue("TEST_SEED"), many = qEnvironmentVariableIntValue("TEST_SEEDS");
    constexpr int usual = 5;
    const int first = only ? only : many ? int(std::random_device()() % 1'000'000) : 1;
    for (int seed = first; seed < first + (only ? 1 : many ? many : usual); ++seed) {
        std::mt19937 random(seed);
        const auto pick = [&](int from, int to) { return from + int(random() % unsigned(to - from + 1)); };
        const auto oneOf = [&](const auto &list) { return list[pick(0, int(std::size(list)) - 1)]; };
        static const int kinds[]{dkFaktura, dkFakturaZakupu, dkFakturaEksportowa, dkDostawaUE, dkNabycieUE};
        const int kind = oneOf(kinds);
        const bool buys = DocKinds(kind).Group == dgPurchases, isHome = kind == dkFaktura || kind == dkFakturaZakupu;
        const TNgTransact start{.Kind = kind,
                                .KontrGUID = Contractor(buys ? "STAHLWALD" : "WIELBUD"),
                                .Currency = isHome && pick(0, 3) ? 0 : 978,
                                .SourceWarehouse = !buys,
                                .TargetWarehouse = buys};
        QList<QList<TChange>> corrections(pick(1, 3));
        QString text = QString("{.Kind = %1, .Currency = %2}").arg(kind).arg(start.Currency);
        for (QList<TChange> &changes : corrections) {
            text += "; correction";
            for (int count = pick(1, 3); count > 0; --count) {
                static const std::pair<const char *, QStringList> figures[]{{"ilosc", {"0", "1", "2.5", "12"}},
                                                                            {"cenanet", {"9.5", "80", "0.3"}},
                                                                            {"rabat", {"5", "3.5"}},
                                                                            {"idnvat", {"16", "15"}}};
                const auto &[field, values] = oneOf(figures);
                changes += {pick(0, 2), field, oneOf(values)};
                text += ' ' + changes.last().Text();
            }
        }
        const auto stored = [&](const QStringList &goods, bool inBuffer) {
            TDOpngE corrected;
            EXPECT_TRUE(corrected.NewDocument(start));
            for (const auto &[place, quantity, price] :
                 {std::tuple(0, "10", "9.99"), {1, "3", "100"}, {3, "7", "0.333"}})
                corrected.AddPosition(goods[place], D(quantity), D(price));
            EXPECT_TRUE(corrected.ApplyChanges());
            const QString document = corrected.Header.KeyValueAsString();
            corrected.Close();
            QStringList all;
            for (const QList<TChange> &changes : std::as_const(corrections))
                all += Stored(Correct(document, changes, inBuffer), goods);
            // Each names its own, and the server's buffer marks what it has made.
            static const QRegularExpression own("korekta|guidkorpo|dotyczy|rodzaj_typ");
            all.removeIf([](const QString &value) { return value.section('=', 0, 0).contains(own); });
            return all.join('\n');
        };
        const auto [one, other] = NextGoods();
        EXPECT_EQ(stored(one, false), stored(other, true)) << "TEST_SEED=" << seed << "\n" << qPrintable(text);
    }
    ExpectBooksInOrder();
}

/// Who chooses to correct the gross price finds the one that was charged.
TEST_F(SameClerk, CountsNoDiscountTwice)
{
    const auto goods = NextGoods();
    for (const bool inBuffer : {false, true}) {
        TDOpngE sale;
        ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
        sale.AddPosition(goods[inBuffer][0], 2, 100);
        sale.Positions.EditIfNeeded();
        sale.Positions.Set("rabat", 10);
        sale.Positions.Post();
        ASSERT_TRUE(sale.ApplyChanges());
        const QString document = sale.Header.KeyValueAsString();
        sale.Close();
        const QString correction =
            Correct(document, {{0, "Rodzaj_Przeliczenia", QString::number(rmGrossPrice)}, {0, "ilosc", "1"}}, inBuffer);
        EXPECT_EQ(SqlWork->GetFloatValue({"SELECT brutto FROM opng WHERE GUID = ?", correction}), D("-110.70"))
            << inBuffer;
    }
}

/// Whatever a save is refused for is looked at while somebody can be asked, and again by the server.
TEST_F(SameClerk, IsRefusedForTheSameReasons)
{
    const QString customer = Contractor("WIELBUD");
    const TNgTransact invoice{.Kind = dkFaktura, .KontrGUID = customer, .SourceWarehouse = 1},
        purchase{.Kind = dkFakturaZakupu, .KontrGUID = customer, .TargetWarehouse = 1},
        note{.Kind = dkWZ, .KontrGUID = customer, .SourceWarehouse = 1},
        receipt{.Kind = dkPZ, .KontrGUID = customer, .TargetWarehouse = 1};
    const TStep two{TStep::Add, 0, "", "2"}, another{TStep::Add, 1, "", "2"}, tooMany{TStep::Add, 0, "", "5000"},
        free{TStep::Type, 0, "cenanet", "0"}, back{TStep::Type, 0, "ilosc", "-2"},
        lost{TStep::Type, 0, "wartnetWal", "-5"}, minus{TStep::Type, 0, "cenanet", "-5"},
        none{TStep::Type, 0, "ilosc", "0"}, tiny{TStep::Type, 0, "cenanet", "0.0045"},
        tenth{TStep::Type, 0, "rabat", "10"},
        early{TStep::Header, 0, "datawplywu", QDate::currentDate().addDays(-70).toString(Qt::ISODate)};
    const TSettingStep sellsForNothing = SettingOf("Akceptuj ceny zerowe dok.sprzed", true),
                       buysForNothing = SettingOf("Akceptuj ceny zerowe dok.zakupu", true),
                       acceptsShortages = SettingOf("Akceptuj niedobor", true),
                       keepsToTheDay = SettingOf("KontrolaStanowNaDzien", 2),
                       needsOrder = SettingOf("wybor_nr_zlecenia_w_operacji", true);
    const struct
    {
        THistory History;
        const char *Why; // nothing when it is saved
    } cases[]{{{invoice, {}, {}}, "nie posiadającego pozycji"},
              {{invoice, {}, {two, none}}, "nie posiadającego pozycji"},
              {{invoice, {sellsForNothing}, {two, free}}, "razem warte 0,00"},
              {{{.Kind = dkFaktura, .SourceWarehouse = 1}, {}, {two}}, "Kontrahent lub płatnik nie został wybrany"},
              {{invoice, {}, {two, free, another}}, "ceny zerowe"},
              {{invoice, {sellsForNothing}, {two, free, another}}, ""},
              {{invoice, {buysForNothing}, {two, free, another}}, "ceny zerowe"},
              {{note, {}, {two, free}}, "ceny zerowe"},
              {{note, {sellsForNothing}, {two, free}}, ""},
              {{purchase, {}, {two, free}}, "ceny zerowe"},
              {{purchase, {buysForNothing}, {two, free}}, ""},
              {{receipt, {sellsForNothing}, {two, free}}, "ceny zerowe"},
              {{receipt, {}, {two, tiny, tenth}}, "ceny zerowe"},
              {{receipt, {buysForNothing}, {two, free}}, ""},
              {{{.Kind = dkRW, .SourceWarehouse = 1}, {}, {two, free}}, ""},
              {{{.Kind = dkPW, .TargetWarehouse = 1}, {sellsForNothing}, {two, free}}, "ceny zerowe"},
              {{{.Kind = dkRW, .SourceWarehouse = 1}, {needsOrder}, {two}}, "Należy wypełnić pole \"Zlecenie\""},
              {{{.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 2}, {}, {two, free}}, ""},
              {{invoice, {}, {another, two, back}}, "Pozycja 1 ma ujemną ilość"},
              {{receipt, {}, {another, two, lost}}, "Pozycja 1 ma ujemną wartość"},
              {{invoice, {}, {another, two, lost}}, "Rabat kwotowy wpisuje się jako usługę"},
              {{{.Kind = dkMinusWZ, .KontrGUID = customer, .TargetWarehouse = 1}, {}, {two, minus}}, "ma ujemną cenę"},
              {{{.Kind = dkKorektaZbiorcza, .KontrGUID = customer, .TargetWarehouse = 1}, {}, {two}}, ""},
              {{invoice, {}, {tooMany}}, "Braki lub niezgodności ilościowe towarów: towar 0"},
              {{note, {}, {two, tooMany}}, "Braki lub niezgodności ilościowe towarów: towar 0"},
              {{note, {acceptsShortages}, {tooMany}}, ""},
              {{note, {}, {two, early}}, ""},
              {{note, {keepsToTheDay}, {two, early}}, "przejściowego niedoboru"}};
    for (const auto &one : cases) {
        SCOPED_TRACE(qPrintable(one.History.Text()));
        const auto outcomes = BothTry(one.History);
        const auto why = [&](int clerk) { // without what was said before
            const QString &refusal = outcomes[clerk].Refusal;
            return (refusal.startsWith("not saved") ? refusal : refusal.section(" (", 0, 0)).simplified();
        };
        EXPECT_EQ(why(0), why(1));
        EXPECT_EQ(why(0).isEmpty(), !*one.Why) << qPrintable(why(0));
        EXPECT_TRUE(why(0).contains(one.Why)) << qPrintable(why(0));
    }
}

/// Goods are held for an order: a standing one holds them as long as it stands. Others get what is left.
TEST_F(SameClerk, ReservedGoodsGoOnlyToWhomTheyAreReservedFor)
{
    const TSettingStep keeps = SettingOf("Rezerwacja aktywna", true);
    const auto set = [&](bool on) {
        SettingsRegistry->Write(keeps.Setting->Type, keeps.Setting->Key, on, keeps.Setting->Path);
    };
    set(true);
    const auto back = qScopeGuard([&] { set(false); });
    const TNgTransact note{.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1};
    for (const bool stands : {false, true})
        for (const bool takesIt : {false, true})
            for (const int quantity : {99, 101}) { // 100 are left
                SCOPED_TRACE(testing::Message() << "stands " << stands << " takes it " << takesIt << ' ' << quantity);
                const auto goods = NextGoods();
                TClassicClerk classic;
                TBufferClerk buffered;
                for (int clerk = 0; clerk < 2; ++clerk) {
                    TDZamowienia order;
                    ASSERT_TRUE(order.NewDocument(
                        {.Kind = dkZamowienieOdbiorcy, .KontrGUID = note.KontrGUID, .SourceWarehouse = 1}));
                    order.GetDocObject().Set("zamwpermn", int(stands));
                    order.AddPosition(goods[clerk][0], 900, 1);
                    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
                    THistory history{note, {}, {{TStep::Add, 0, "", QString::number(quantity)}}};
                    if (takesIt)
                        history.Steps += {TStep::Type, 0, "GUIDzm", order.Positions().KeyValueAsString()};
                    const QString refusal =
                        Run(clerk ? static_cast<IClerk &>(buffered) : classic, history, goods[clerk]).Refusal;
                    EXPECT_EQ(refusal.isEmpty(), takesIt || quantity < 100) << clerk << qPrintable(refusal);
                }
            }
    ExpectBooksInOrder();
}

/// A document that is changed in whatever it follows from, with what a bookkeeper has worked out for each step.
TEST_F(SameClerk, ADocumentIsWorthWhatTheBookkeeperHasWorkedOut)
{
    const auto day = [](int ago) { return QDate::currentDate().addDays(-ago); };
    const QString issued = day(10).toString(Qt::ISODate), second = Contractor("SKŁADSTAL");
    SqlWork->ExecSQL("DELETE FROM kursy WHERE idnwaluty IN (826, 978)");
    SqlWork->ExecSQL({"INSERT INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, numer_tab_kurs) VALUES "
                      "(826, 0, ?, 5, 'A'), (978, 0, ?, 4.1, 'A'), (978, 0, ?, 4, 'B'), (978, 0, ?, 4.3, 'C')",
                      day(40), day(40), day(12), day(1)});
    // The second customer has 10 % off the second class, and gets his goods abroad.
    SqlWork->ExecSQL("UPDATE kontrah SET klasacenowa = 1, rabat = 0, klasarabatowa = 0 WHERE Symbol = 'WIELBUD'");
    SqlWork->ExecSQL({"UPDATE kontrah SET klasacenowa = 2, rabat = 10, klasarabatowa = 0, rodzaj2 = ? WHERE GUID = ?",
                      int(dkFakturaEksportowa), second});
    const auto goods = NextGoods();
    for (const QStringList &ofClerk : goods) {
        SqlWork->ExecSQL(
            {"UPDATE cennik SET cena = IF(klasa = 1, 100, 90) WHERE czyzakup = 0 AND idntowr = ?", ofClerk[0]});
        SqlWork->ExecSQL({"DELETE FROM cennik WHERE idntowr = ?", ofClerk[3]});
    }

    const struct
    {
        const char *Name;
        TNgTransact Start;
        bool GrossPrices;
        QList<std::pair<TStep, const char *>> Steps;
        const char *Owed;
    } cases[]{
        {"an invoice in euro",
         {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "3"}, "nettoWal=69.77 BruttoWal=85.82 netto=300.01 vat=69 brutto=369.01"},
          {{TStep::Type, 0, "cenanet", "20"}, "nettoWal=60 BruttoWal=73.80 netto=258 vat=59.34 brutto=317.34"},
          {{TStep::Header, 0, "datawystaw", issued}, "kurs=4 BruttoWal=73.80 netto=240 vat=55.20 brutto=295.20"},
          {{TStep::Header, 0, "kurs", "4.5"}, "BruttoWal=73.80 netto=270 vat=62.10 brutto=332.10"},
          {{TStep::Currency, 826}, "kurs=5 nettoWal=54 BruttoWal=66.42 netto=270 vat=62.10 brutto=332.10"},
          {{TStep::Header, 0, "KontrGUID", second}, "nettoWal=48.60 BruttoWal=59.78 netto=243 vat=55.89 brutto=298.89"},
          {{TStep::Warehouse, 2, "zmagazynu"}, "nettoWal=48.60 BruttoWal=59.78 netto=243 vat=55.89 brutto=298.89"}},
         "CKwotaWal=59.78 CKwota=298.89"},
        {"a gross price beside a discount", // typed just as it is worked out after it, it counts before it all the same
         {.Kind = dkFaktura, .KontrGUID = second, .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "2"}, "netto=162 vat=37.26 brutto=199.26"},
          {{TStep::Type, 0, "cenabrt", "99.63"}, "netto=145.80 vat=33.53 brutto=179.33"},
          {{TStep::Type, 0, "cenabrt", "110.70"}, "netto=162 vat=37.26 brutto=199.26"}},
         ""},
        {"one in gross prices",
         {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
         true,
         {{{TStep::Add, 0, "", "7"}, "netto=569.11 vat=130.89 brutto=700"},
          {{TStep::Type, 0, "cenabrt", "9.99"}, "netto=56.85 vat=13.08 brutto=69.93"},
          {{TStep::Type, 0, "ilosc", "100"}, "netto=812.20 vat=186.80 brutto=999"},
          {{TStep::Header, 0, "datawystaw", issued}, "netto=812.20 vat=186.80 brutto=999"},
          {{TStep::Currency, 978}, "kurs=4 nettoWal=203.05 BruttoWal=249.75 netto=812.20 vat=186.80 brutto=999"},
          {{TStep::Header, 0, "kurs", "4.5"}, "BruttoWal=249.75 netto=913.72 vat=210.16 brutto=1123.88"},
          {{TStep::Header, 0, "KontrGUID", second},
           "nettoWal=1463.41 BruttoWal=1800 netto=6585.37 vat=1514.63 brutto=8100"},
          {{TStep::Warehouse, 2, "zmagazynu"}, "BruttoWal=1800 netto=6585.37 vat=1514.63 brutto=8100"}},
         "CKwotaWal=1800 CKwota=8100"},
        {"a purchase with a typed VAT table",
         {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .TargetWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "10"}, "nettoWal=11.10 netto=47.73"},
          {{TStep::Type, 0, "cenanet", "10"}, "nettoWal=100 BruttoWal=123 netto=430 vat=98.90 brutto=528.90"},
          {{TStep::Vat, 0, "VatWal", "23.01"}, "nettoWal=100 BruttoWal=123.01 netto=430 vat=98.94 brutto=528.94"},
          {{TStep::Header, 0, "datawystaw", issued}, "kurs=4 BruttoWal=123.01 netto=400 vat=92.04 brutto=492.04"},
          {{TStep::Header, 0, "kurs", "4.5"}, "BruttoWal=123.01 netto=450 vat=103.55 brutto=553.55"},
          {{TStep::Currency, 826}, "kurs=5 nettoWal=90 BruttoWal=110.71 netto=450 vat=103.55 brutto=553.55"},
          {{TStep::Header, 0, "KontrGUID", second}, "nettoWal=90 BruttoWal=110.71 netto=450 vat=103.55 brutto=553.55"},
          {{TStep::Warehouse, 2, "domagazynu"}, "nettoWal=90 BruttoWal=110.71 netto=450 vat=103.55 brutto=553.55"}},
         "CKwotaWal=110.71 CKwota=553.55"},
        {"a purchase whose paper tells the tax in PLN",
         {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .TargetWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "10"}, ""},
          {{TStep::Type, 0, "cenanet", "10"}, "nettoWal=100 netto=430 vat=98.90"},
          {{TStep::Vat, 0, "Vat", "103.52"}, "BruttoWal=123 netto=430 vat=103.52 brutto=533.52"},
          {{TStep::Header, 0, "kurs", "4.5"}, "BruttoWal=123 netto=450 vat=103.52 brutto=553.52"},
          {{TStep::Vat, 0, "Netto", "451"}, "netto=451 vat=103.73 brutto=554.73"},
          {{TStep::Header, 0, "kurs", "4.6"}, "BruttoWal=123 netto=451 vat=103.73 brutto=554.73"}},
         "CKwotaWal=123 CKwota=554.73"},
        {"a purchase with freight, counted from gross",
         {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .TargetWarehouse = 1},
         false,
         {{{TStep::Header, 0, "kurs", "4.5"}, ""},
          {{TStep::Add, 0, "", "3"}, ""},
          {{TStep::Type, 0, "wartbrt", "99.99"}, "netto=81.29 vat=18.70 brutto=99.99 BruttoWal=22.22"},
          {{TStep::Header, 0, "koszt_nabycia", "10"}, "netto=81.29 vat=18.70 brutto=99.99"},
          {{TStep::Type, 0, "ilosc", "4"}, "netto=81.29 vat=18.70 brutto=99.99"},
          {{TStep::Split, 0, "", "2"}, "netto=81.29 vat=18.70 brutto=99.99"},
          {{TStep::Type, 1, "wartbrt", "60"}, "netto=89.42 vat=20.57 brutto=109.99"},
          {{TStep::Header, 0, "kurs", "4.4"}, "netto=89.42 vat=20.57 brutto=109.99 BruttoWal=25"}},
         "CKwota=109.99"},
        {"other goods, which have no price yet",
         {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "3"}, "netto=300"},
          {{TStep::Type, 0, "wartnetWal", "500"}, "netto=500"},
          {{TStep::Type, 0, "idntowr", "3"}, "netto=0"},
          {{TStep::Type, 0, "cenanet", "10"}, "netto=30 vat=6.90 brutto=36.90"}},
         "CKwota=36.90"},
        {"a delivery to another country of the Union",
         {.Kind = dkDostawaUE, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "5"}, ""},
          {{TStep::Type, 0, "cenanet", "100"}, "kurs=4.3 nettoWal=500 netto=2150 vat=0 brutto=2150"},
          {{TStep::Header, 0, "datasprzed", day(15).toString(Qt::ISODate)}, "kurs=4.3 nettoWal=500 netto=2150"},
          {{TStep::Header, 0, "kurs", "4.15"}, "BruttoWal=500 netto=2075"},
          {{TStep::Header, 0, "datawystaw", issued}, "kurs=4.15 BruttoWal=500 brutto=2075"}},
         "kurs_rozliczen=4.15 CKwotaWal=500 CKwota=2075"},
        {"a home invoice that is paid in euro",
         {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "5"}, "netto=500 brutto=615"},
          {{TStep::SettleIn, 978}, "kurs=1 kurs_rozliczen=4.3 brutto=615"},
          {{TStep::Header, 0, "datawystaw", issued}, "kurs=1 kurs_rozliczen=4 brutto=615"}},
         "CKwotaWal=153.75 CKwota=615"},
        {"an import with duty and freight",
         {.Kind = dkImport, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .TargetWarehouse = 1},
         false,
         {{{TStep::Header, 0, "kurs", "4"}, ""},
          {{TStep::Add, 0, "", "5"}, ""},
          {{TStep::Type, 0, "cenanet", "100"}, "nettoWal=500 netto=2000 vat=0 brutto=2000"},
          {{TStep::Header, 0, "wartclo", "100"}, "nettoWal=500 netto=2100 vat=0 brutto=2100"},
          {{TStep::Header, 0, "koszt_nabycia", "50"}, "nettoWal=500 netto=2100 vat=0 brutto=2100"},
          {{TStep::Header, 0, "kurs", "4.2"}, "nettoWal=500 netto=2200 vat=0 brutto=2200"}},
         "CKwotaWal=500 CKwota=2100"},
        {"an import in gross prices with duty",
         {.Kind = dkImport, .KontrGUID = Contractor("WIELBUD"), .Currency = 978, .TargetWarehouse = 1},
         true,
         {{{TStep::Header, 0, "kurs", "4"}, ""},
          {{TStep::Add, 0, "", "5"}, ""},
          {{TStep::Type, 0, "cenabrt", "100"}, "nettoWal=500 netto=2000 vat=0 brutto=2000"},
          {{TStep::Header, 0, "wartclo", "100"}, "nettoWal=500 netto=2100 vat=0 brutto=2100"}},
         ""},
        {"two rates of VAT in gross prices",
         {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
         true,
         {{{TStep::Add, 0, "", "1"}, "netto=81.30 vat=18.70 brutto=100"},
          {{TStep::Add, 1, "", "3"}, ""},
          {{TStep::Type, 1, "cenabrt", "10"}, "netto=109.08 vat=20.92 brutto=130"},
          {{TStep::Type, 0, "rabat", "5"}, "netto=105.02 vat=19.98 brutto=125"},
          {{TStep::Remove, 1}, "netto=77.24 vat=17.76 brutto=95"}},
         "CKwota=95"},
        {"an issue of pieces, of work charged by weight, and of kilograms",
         {.Kind = dkRW, .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "3"}, ""}, {{TStep::Add, 2, "", "4"}, ""}, {{TStep::Add, 3, "", "2.5"}, ""}},
         "waga=7"},
        {"a delivery note for export",
         {.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1},
         false,
         {{{TStep::Add, 0, "", "3"}, "netto=300 vat=69 brutto=369"},
          {{TStep::Header, 0, "rodzaj2", QString::number(dkFakturaEksportowa)}, "netto=300 vat=0 brutto=300"},
          {{TStep::Add, 0, "", "1"}, "netto=400 vat=0 brutto=400"},
          {{TStep::Header, 0, "datawystaw", issued}, "netto=400 vat=0 brutto=400"},
          {{TStep::Currency, 978}, "kurs=4 nettoWal=100 BruttoWal=100 netto=400 vat=0 brutto=400"},
          {{TStep::Header, 0, "kurs", "4.5"}, "nettoWal=100 BruttoWal=100 netto=450 vat=0 brutto=450"},
          {{TStep::Header, 0, "KontrGUID", second}, "nettoWal=72 BruttoWal=72 netto=324 vat=0 brutto=324"},
          {{TStep::Warehouse, 2, "zmagazynu"}, "nettoWal=72 BruttoWal=72 netto=324 vat=0 brutto=324"}},
         ""}};
    const TSettingStep gross = SettingOf("Ceny brutto w cenniku", true);
    const auto restore = qScopeGuard(
        [&] { SettingsRegistry->Write(gross.Setting->Type, gross.Setting->Key, false, gross.Setting->Path); });
    for (const auto &one : cases) {
        SettingsRegistry->Write(gross.Setting->Type, gross.Setting->Key, one.GrossPrices, gross.Setting->Path);
        const auto type = [&](IClerk &clerk, const QStringList &ofClerk) {
            ASSERT_TRUE(clerk.Begin(one.Start));
            for (const auto &[step, sums] : one.Steps) {
                SCOPED_TRACE(qPrintable(step.Text()));
                clerk.Do(step, ofClerk);
                ExpectValues(clerk.Totals(), sums);
            }
            ASSERT_TRUE(clerk.Save());
            const auto saved = SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", clerk.Document()});
            ExpectValues(*saved, one.Steps.last().second);
            ExpectValues(*saved, one.Owed);
        };
        {
            SCOPED_TRACE(std::string(one.Name) + ", in memory");
            TClassicClerk clerk;
            type(clerk, goods[0]);
        }
        {
            SCOPED_TRACE(std::string(one.Name) + ", in the buffer");
            TBufferClerk clerk;
            type(clerk, goods[1]);
        }
    }
    ExpectBooksInOrder();
}

} // namespace
