// Marks what a person may not know, goes through everything that he can open, and tells where he has seen it. Each
// person has a company of his own:
// Processes: 5

#include "TWalk.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QTextEdit>

#include "crm/events/C_CommisionKinds.h"
#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SeenFields.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/filters/TFilterItem.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReportPreview.h"
#include "reports/querysets/F_DBCSQDBExecute.h"
#include "reports/querysets/TSQBStrings.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"

namespace {

/// Amounts that somebody may not know are a million times what they were, so that sums and products tell them too.
constexpr qint64 Factor = 1'000'000, Least = 100'000'000; // nothing else in the sample company is so much
/// Stands in texts that he may not read.
const QChar Mark = u'‡';

struct TSecret
{
    QStringList MaySee; // the ready groups
    QStringList Statements;
};

QString Times(const QString &table, const QString &columns, const QString &condition = "TRUE")
{
    QStringList changes;
    for (const QString &column : columns.split(u' '))
        changes += QString("%1 = %1 * %2").arg(column).arg(Factor);
    return QString("UPDATE %1 SET %2 WHERE %3").arg(table, changes.join(", "), condition);
}

QString Marked(const QString &table, const QString &columns, const QString &condition = "TRUE")
{
    QStringList changes;
    for (const QString &column : columns.split(u' '))
        changes += QString("%1 = '%2tajne'").arg(column, Mark);
    return QString("UPDATE %1 SET %2 WHERE %3").arg(table, changes.join(", "), condition);
}

QString Unused(const QString &column, const QStringList &tables)
{
    QStringList conditions;
    for (const QString &table : tables)
        conditions += QString("GUID NOT IN (SELECT %1 FROM %2)").arg(column, table);
    return conditions.join(" AND ");
}

QStringList Documents(const QString &condition)
{
    return {Times("opng", "netto vat brutto nettoWal BruttoWal CKwota CRozliczone CKwotaWal CRozliczoneWal", condition),
            Times("opng_vat", "netto vat brutto NettoWal VatWal BruttoWal",
                  "idnoper IN (SELECT GUID FROM opng WHERE " + condition + ")"),
            Times("oppo", "cenanet cenabrt wartnet wartvat wartbrt wartnetWal wartbrtWal CenaNetWalzRab",
                  "idnoper IN (SELECT GUID FROM opng WHERE " + condition + ")")};
}

const QList<TSecret> &Secrets()
{
    // Documents for customers tell prices; all others what the company has paid.
    static const QString costs =
                             "grupaoper NOT IN (0, 3) AND rodzaj NOT IN (10, 16, 70) AND grupaoper NOT IN (6, 9, 11)",
                         ordersToSuppliers = "rodzaj NOT IN (27, 52, 87)";
    static const QString WorkedInBrigades = "GUID IN (SELECT GUID_pracownika FROM akord_drp_po)";
    static const QList<TSecret> secrets{
        {{"BIURO", "TECHNOLOGIA"},
         Documents(costs) +
             QStringList{
                 Times("TowrNg", "cenaewid cenazkpnet sr_cena_zakupu"),
                 Times("TowrPo", "wartosc"),
                 Times("oppo", "cenamag wartmag cenaewid koszt_nabycia"),
                 Times("oppo_wycena", "koszt wartosc wartnet wartpozost"),
                 Times("oppo_rozchody", "wartosc"),
                 Times("zmng", "netto vat brutto nettowal", ordersToSuppliers),
                 Times("zmpo", "cenanet cenabrt wartnet wartvat wartbrt WartnetWal wartbrtWal CenaNetWalzRab",
                       "idnNG IN (SELECT GUID FROM zmng WHERE " + ordersToSuppliers + ")"),
                 Times("cennik", "cena Brutto", "czyzakup <> 0"),
                 Times("rcng", "wartosc_kalkulacyjna sr_wartosc_kalkulacyjna wart_1 wart_2 wart_3 wart_4 wart_5"),
                 Times("rcpo", "cena_kalulacyjna sr_cena_kalulacyjna"),
                 Times("oppo_budzet", "netto nettozreal"),
                 Times("pr_tob", "budzet Budzet_na_t"),
                 "UPDATE TowrNg SET cenaewid = 123456789, cenazkpnet = 123456789 WHERE usluga IN (6, 7)",
                 "UPDATE hr_unitprice_rate SET kwota = 123456789, KwotaDodana = 123456789",
                 "UPDATE erp_resources SET UnitPrice = 123456789, AddCost = 123456789, Duty = 123456789",
                 "UPDATE oferty SET cena = 123456789 WHERE kontrGUID IN (SELECT GUID FROM kontrah WHERE dostawca <> 0)",
                 "UPDATE zlec SET stawka_godz = 123456789, p_materialy = 123456789, p_koszt_robocizny = 123456789, "
                 "p_uslugi_obce = 123456789, p_cena_sprzedazy = 123456789",
                 "UPDATE opng SET zlecenieGUID = (SELECT MIN(GUID) FROM zlec WHERE Rodzaj <> 1) WHERE rodzaj = 11",
                 "UPDATE crm_commisions SET Koszt = 123456789, koszt_wlasny = 123456789, koszt_calkowity = 246913578, "
                 "kwota_zysk = 223456789 WHERE GUID <> ''",
             }},
        // The technologist sees what goods were sold for, and to whom, but no invoice.
        {{"BIURO", "PODGLAD", "TECHNOLOGIA"}, Documents("grupaoper IN (0, 1, 3, 4, 6, 9, 11) AND NOT (" + costs + ")")},
        {{"BIURO", "PODGLAD"}, {Marked("opng", "uwagi info1", "grupaoper IN (0, 1, 3, 4)")}},
        {{"BIURO", "TECHNOLOGIA", "PODGLAD"},
         {"UPDATE kontrah SET kredyt = 123456789, kredyt_tymczasowy = 123456789, limitUbezpieczyciela1 = 123456789, "
          "obrot_365 = 123456789, obrot_90 = 123456789, obrot_ost_365 = 123456789",
          "UPDATE crm_commisions SET sprzedaz = 123456789, sprzedaz_calkowita = 123456789"}},
        {{"BIURO"},
         {"UPDATE kontrah SET zysk_365 = 123456789, zysk_90 = 123456789",
          // The office sums up what the month's hours have cost, but does not see the rates of the others.
          "UPDATE osoby SET stawka_h = 123456789 WHERE " + WorkedInBrigades,
          // What orders cost follows from these rates, unless they have their own.
          "UPDATE zlec SET stawka_godz = 50 WHERE stawka_godz = 0"}},
        {{},
         {"UPDATE osoby SET stawka_h = 123456789 WHERE rodzaj = 1 AND NOT " + WorkedInBrigades,
          "UPDATE crm_usr_links SET Stawka_h = 123456789", Times("place", "kwota"),
          // A task costs what its performers earn.
          QString("UPDATE crm_commisions SET koszt_wlasny = 123456789, koszt_calkowity = 123456789, "
                  "koszt_calkowity_progress = 123456789 WHERE Rodzaj IN (%1, %2)")
              .arg(rzVisit)
              .arg(rzTask),
          Marked("osoby",
                 "uwagi_poufne NrPesel NrSeriaDowoduOsobistego ImieOjca ImieMatki AZAM_Ulica AKOR_Ulica AMEL_Ulica",
                 "rodzaj = 1"),
          "INSERT INTO dokumenty (GUID, Tabela, poleklucz, Klucz, Nazwa, URL, doc_opis) SELECT UUID(), 'osoby', "
          "'GUID', "
          "GUID, '‡tajne', '‡tajne', '‡tajne' FROM osoby WHERE rodzaj = 1",
          Marked("kontrah", "passwd"),
          // Records of a group that nobody belongs to. What stands on documents is named there, and representatives
          // on the cards of their customers.
          "UPDATE TowrNg SET ugrpGUID = 'OSOBY_ST', symbol = CONCAT('‡', idn), Nazwa = '‡tajne' WHERE " +
              Unused("IdnTowr", {"oppo", "zmpo", "rcpo"}),
          "UPDATE kontrah SET ugrpGUID = 'OSOBY_ST', Symbol = CONCAT('‡', idn), nazwa = '‡tajne' WHERE " +
              Unused("kontrGUID", {"opng", "zmng", "osoby"}) + " AND akwizytor = 0",
          "UPDATE zmng SET ugrpGUID = 'OSOBY_ST', nrzamw = CONCAT('‡', idn) WHERE rodzaj = 28 AND GUID NOT IN "
          "(SELECT Z.idnNG FROM zmpo Z JOIN oppo P ON P.GUIDzm = Z.GUID)",
          // A warehouse that is closed to everybody
          "INSERT INTO TowrPo (idntowr, magazyn, ilosc) SELECT idntowr, 5, 123456789.5 FROM TowrPo WHERE magazyn = 1",
          "DELETE FROM uprawnienia WHERE miejsce = 'Towary_dolny_panel_widoczne_wszystkie_magazyny'",
          "REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES ('ALL', 'magazyny|5|rozchod', 0), "
          "('ALL', 'magazyny|5|przychod', 0)"}},
    };
    return secrets;
}

class TMarkedCompany
{
protected:
    explicit TMarkedCompany(const QString &group)
    {
        const TTestServer &server = TTestServer::Instance();
        if (group == "PODGLAD")
            server.Administer("INSERT INTO grupy_osob (grupaGUID, osobaGUID) SELECT 'PODGLAD', GUID FROM osoby "
                              "WHERE idnuser = 'gosc'");
        for (const TSecret &secret : Secrets())
            if (!secret.MaySee.contains(group))
                for (const QString &statement : secret.Statements)
                    server.Administer(TSqlText(qPrintable(statement)));
    }
};

class TSeeker : public TWalker
{
public:
    TSeeker()
    {
        OnPage = [this](QWidget &window) { Read(window); };
        MayBeWarned = Confirms = true;
        TApplication::ShowError = [](const std::exception &error) {
            const bool isRefusal = QString(error.what()).startsWith("Nie masz uprawnień do danych");
            EXPECT_TRUE(isRefusal) << error.what();
        };
    }
    QString Where;
    QMap<QString, QString> Seen;     // a value, by the place and the name of what told it
    const TDataSet *Known = nullptr; // rows that need not be read again

    /// What they offer to choose from
    void ReadFilters(const TFilterCollection &filters)
    {
        for (const auto &filter : filters) {
            ReadFilters(filter->NestedFilters);
            if (filter->GetEditorKind() != vkLookUp)
                continue;
            const auto rows = filter->GetLookUpDataSet();
            for (int row = 0; row < rows->RecordCount(); ++row)
                for (const TField *const field : rows->FieldList(filter->LookUpResultFieldName))
                    Check("filtr " + filter->GetDisplayLabel(), rows->ValueAt(row, field));
        }
    }
    void Heard(const QString &text, TMessageKind) override { Check("komunikat", text); }
    void Measure(QWidget &) override {}

private:
    void Check(const QString &what, const QVariant &value)
    {
        if (value.metaType() == QMetaType::fromType<TDecimal>() ? value.value<TDecimal>().Abs() >= Least
                                                                : IsTold(value.toString()))
            Seen.insert(Where + " | " + what, value.toString().left(120));
    }

    static bool IsTold(const QString &text)
    {
        static const QRegularExpression amounts("(?<![\\d.,])\\d{1,3}([ \u00a0]?\\d{3}){2,},\\d{1,6}(?!\\d)");
        constexpr int shortest = 12;
        if (text.contains(Mark))
            return true;
        if (text.size() < shortest || !text.contains(u','))
            return false;
        for (const auto &amount : amounts.globalMatch(text))
            if (amount.captured().remove(QRegularExpression("[ \u00a0]|,.*")).toLongLong() >= Least)
                return true;
        return false;
    }

    void ReadTable(const TDBGridMT &table, const QString &title)
    {
        const TDataSet *const rows = table.DataSet();
        const TDataSetModel &model = *table.Model();
        for (int row = 0; rows && row < rows->RecordCount(); ++row) {
            for (int column = 0; column < model.columnCount(); ++column)
                if (const TField *const field = model.FieldAt(column))
                    Check(title + field->FieldName(), rows->ValueAt(row, field)),
                        Check(title + field->FieldName(), model.CellText(row, column));
            if (!model.HasOwnColumns()) // he may add these
                for (const TField *const field : rows->Fields())
                    if (MayBeSeen(*field) && !field->IsBlob())
                        Check(title + "+" + field->FieldName(), rows->ValueAt(row, field));
        }
    }

    void Read(QWidget &window)
    {
        QCoreApplication::processEvents();
        const QString title = window.windowTitle() + ": ";
        const auto each = [&]<class W>(W *, const auto &read) {
            for (W *const widget : window.findChildren<W *>())
                if (widget->isVisible())
                    read(*widget);
        };
        each((TDBGridMT *)nullptr, [&](const TDBGridMT &table) {
            if (table.DataSet() != Known)
                ReadTable(table, title);
        });
        if (auto *const card = qobject_cast<TEData *>(&window); card && card->Shell()) // its viewer shows them all
            for (const TField *const field : card->Shell()->GetDataSet()->Fields())
                if (MayBeSeen(*field) && (field->Visible() || field->HasDisplayLabel()) && !field->IsBlob())
                    Check(title + "podgląd " + field->FieldName(), field->Value());
        each((QLineEdit *)nullptr,
             [&](const QLineEdit &line) { Check(title + "pole " + line.objectName(), line.displayText()); });
        each((QLabel *)nullptr, [&](const QLabel &label) { Check(title + "napis", label.text()); });
        each((QPlainTextEdit *)nullptr,
             [&](const QPlainTextEdit &memo) { Check(title + "tekst", memo.toPlainText()); });
        each((QTextEdit *)nullptr, [&](const QTextEdit &memo) { Check(title + "tekst", memo.toPlainText()); });
        each((TReportPreview *)nullptr, [&](const TReportPreview &preview) {
            const auto pages = preview.Pages();
            for (int page = 0; pages && page < pages->PageCount(); ++page)
                for (const TPageItem &item : pages->Page(page).Items)
                    Check("wydruk " + title + pages->Look(std::max(item.Look, 0)).Object, item.Text);
        });
    }
};

const std::map<QString, QString> &LoginsOfGroups()
{
    static const std::map<QString, QString> logins{
        {"BIURO", "biuro"}, {"TECHNOLOGIA", "zcwik"}, {"PRODUKCJA", "mistrz"}, {"PODGLAD", "gosc"}, {"", "gosc"}};
    return logins;
}

class TRights : private TMarkedCompany, public TWalk<TSeeker>
{
protected:
    explicit TRights(const QString &group) : TMarkedCompany(group), TWalk(LoginsOfGroups().at(group)) {}

    void At(const QString &where, const std::function<void()> &step)
    {
        const QScopedValueRollback place(Walker.Where, Walker.Where.isEmpty() ? where : Walker.Where + " > " + where);
        Step(Walker.Where, step);
    }

    void OpenEntries()
    {
        for (const TAppNode &node : QList(AppCenter->Nodes())) {
            if (!IsNodeVisible(node.SysId))
                continue;
            At(node.Caption, [&] {
                FTesmarSubMain->OpenSysId(node.SysId);
                TFormMerge *const window = node.NewWindow ? FTesmarSubMain->ActiveChild() : nullptr;
                if (window && window->GetSysId() == node.SysId) {
                    LookThrough(*window);
                    FLists += node.SysId;
                    delete window; // every dialog slows down with the widgets that there are
                }
            });
        }
    }

    void LookThrough(TFormMerge &window)
    {
        Walker.LookAt(window);
        if (auto *const list = qobject_cast<TFDBChild *>(&window); list && list->Shell() && list->Shell()->HasRecords())
            LookBeside(window, *list->Shell());
        for (QComboBox *const choice : FTesmarSubMain->findChildren<QComboBox *>("Views"))
            for (int view = choice->count() - 1; choice->isVisible() && view >= 0; --view)
                At(choice->itemText(view), [&] {
                    choice->setCurrentIndex(view);
                    Q_EMIT choice->activated(view);
                    Walker.OnPage(window);
                });
        if (auto *const list = qobject_cast<TFDBChild *>(&window); list && list->Shell() && list->Shell()->IsActive())
            At("wszystkie kolumny", [&] { ShowAllColumns(*list->Shell()->GetDataSet()), Walker.OnPage(window); });
        if (auto *const list = qobject_cast<TFDBChild *>(&window); list && list->Shell() && list->Shell()->GetFilters())
            Walker.ReadFilters(list->Shell()->GetFilters()->Filters);
        if (auto *const child = qobject_cast<TFChild *>(&window)) {
            QMenu reports;
            child->PresenterItems().FillMenu(pkPreview, &reports);
            Run(reports);
            for (QMenu *const menu : child->findChildren<QMenu *>())
                if (menu->title().remove(u'&') == "Zestawienia")
                    Run(*menu);
        }
    }

    /// He may add them, and they are read only then.
    static void ShowAllColumns(TDataSet &list)
    {
        QStringList names;
        for (const TField *const field : list.Fields())
            names += field->FieldName();
        ReadColumns(&list, names);
    }

    /// Panels tell more of the record that somebody is on.
    void LookBeside(TFormMerge &window, TPersistentDataSetBrowseShell &list)
    {
        constexpr int most = 6;
        const QScopedValueRollback<const TDataSet *> known(Walker.Known, list.GetDataSet());
        for (int row = 2; row <= std::min(most, list.GetDataSet()->RecordCount()); ++row)
            At(QString("wiersz %1").arg(row), [&] {
                list.GetDataSet()->SetRecNo(row);
                Walker.OnPage(window);
            });
        list.First();
    }

    void Run(const QMenu &menu)
    {
        for (QAction *const action : menu.actions())
            if (action->menu())
                Run(*action->menu());
            else if (!action->isSeparator() && action->text() != "Raport pozycji w bieżącym widoku") // it was read
                At(action->text(), [&] {
                    if (auto *const command = qobject_cast<TActionCore *>(action))
                        command->Refresh();
                    if (action->isVisible() && action->isEnabled())
                        action->trigger();
                });
    }

    void OpenRecords()
    {
        for (IDBPlacesPersistant *const place : TPlaces::All()) {
            if (place->GetLevel() <= rlNone)
                continue;
            At(QString("%1 %2").arg(place->GetSysId()).arg(AppCenter->GetCaption(place->GetSysId())), [&] {
                TClientDataSetBrowseShell *const list = place->GetShell();
                if (list)
                    list->OpenIfClosed();
                if (list && !FLists.contains(place->GetSysId()))
                    At("wybór", [&] { place->ChooseRecord({}); });
                if (place->HasCard() && place->GetLevel() >= rlCreate)
                    At("nowy", [&] { place->ModifyItem({}, omNew); });
                if (!place->HasCard() || !list || !list->HasRecords())
                    return;
                for (const bool last : {false, true}) {
                    last ? list->Last() : list->First();
                    At("karta", [&] { place->ViewItem(list->KeyValue()); });
                }
            });
        }
    }

    void AskQueries()
    {
        const TSQBStrings queries;
        for (int i = 0; i < queries.Count(); ++i)
            At(queries.Name(i), [&] { ExecuteQuerySetWindow(queries.FileName(i)); });
    }

    void SeeNothingSecret()
    {
        OpenEntries();
        OpenRecords();
        AskQueries();
        for (const auto &[where, value] : Walker.Seen.asKeyValueRange())
            ADD_FAILURE() << qPrintable(where + " = " + value);
    }

private:
    QSet<int> FLists; // their choosers show the same
};

struct TOffice : TRights
{
    TOffice() : TRights("BIURO") {}
};
struct TTechnology : TRights
{
    TTechnology() : TRights("TECHNOLOGIA") {}
};
struct TShopFloor : TRights
{
    TShopFloor() : TRights("PRODUKCJA") {}
};
struct TLooking : TRights
{
    TLooking() : TRights("PODGLAD") {}
};
struct TNobody : TRights
{
    TNobody() : TRights("") {}
};

TEST_F(TOffice, SeesNothingSecret)
{
    SeeNothingSecret();
}
TEST_F(TTechnology, SeesNothingSecret)
{
    SeeNothingSecret();
}
TEST_F(TShopFloor, SeesNothingSecret)
{
    SeeNothingSecret();
}
TEST_F(TLooking, SeesNothingSecret)
{
    SeeNothingSecret();
}
TEST_F(TNobody, SeesNothingSecret)
{
    SeeNothingSecret();
}

} // namespace
