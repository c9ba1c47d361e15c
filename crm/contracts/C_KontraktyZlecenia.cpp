#include "C_KontraktyZlecenia.h"

#include "C_ZlecKontrakt.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterItem.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlClauses.h"

QString OverdueText(int days)
{
    if (days <= 0)
        return "-";
    if (days <= 7)
        return days == 1 ? "1 dzień" : QString("%1 dni").arg(days);
    return QString(days < 14 ? "%1 tydz." : "%1 tyg.").arg(days / 7);
}

// Trees

const QList<TStatusViewDefinition> &TShellKontraktyZleceniaPersist::Views()
{
    static const QList<TStatusViewDefinition> views{
        {"Wszystkie", "Pokazuje wszystkie kontrakty i zlecenia w systemie zdarzenia", 7, {}},
        {"Aktywne",
         "Pokazuje aktywne kontrakty i zlecenia",
         1,
         {csReported, csInProgress, csSuspended, csReserved, csReportedAgain, csToCheck, csContractToCheck}},
        {"Nieaktywne", "Pokazuje nieaktywne kontrakty i zlecenia", 2, {0, csRejected, csHandedOver, csAtCustomer}},
        {"Zrealizowane", "Pokazuje zrealizowane kontrakty i zlecenia", 3, {csDone, csFinished, csSettled}}};
    return views;
}

TSqlText TShellKontraktyZleceniaPersist::StatusCondition(int view) const
{
    return IntSetToSQLIn(0, csContractToCheck, Views().value(view).Statuses, "C.status");
}

TShellKontraktyZleceniaPersist::TShellKontraktyZleceniaPersist() : TShlComsPersist(TKindSet())
{
    const char *const week = "w\" t. \"iiii\" (\"mmm\")\"";
    const auto overdue = [](TField *days, QString &text, bool) { text = OverdueText(days->AsInteger()); };
    FieldDefs() = {Col("NrWewn", "Nr Zlec/Kontr./etc.", 24),
                   Col("Temat", "Temat/Nazwa", 34),
                   Col("NameStatus", "Status", 14),
                   Col("Progress", "Postęp", 7).Format(ProgressFormat),
                   Col("StartTime", "Rozp.", 14).Format(week),
                   Col("EndTime", "Zakończ.", 14).Format(week),
                   Col("Przeterminowany", "Po terminie", 9).OnGetText(overdue),
                   Col("KontrSymbol", "Symbol Kontrahenta!", 12),
                   Col("OsobyOdpowiedzialne", "Osoby odpowiedzialne", 20),
                   Col("PriorytetLK", "Priorytet", 14),
                   Col("Duration", "Czas trwania", 12).Format("TH#d#w#pw\"(brak)\"").Sum(),
                   Col("IleDoc", "Zał.", 4).Format("0;-0;\"\""),
                   Col("KontrNazwa", "Kontrahent", 30),
                   Col("DeadLine", "Ostateczny termin").Format("yyyy-mm-dd").Hidden(),
                   Col("Nr_Sprawy", "Nr Sprawy", 14).Hidden(),
                   Col("kraj", "Kraj zlecenia").Hidden(),
                   Col("CRM_Opis", "Opis zdarzenia", 40).Hidden(),
                   Col("RodzajNazwa", "Rodzaj zdarzenia", 20).Hidden(),
                   Col("konto_zlecenia", "Nr konta", 14).Hidden(),
                   Col("analityka", "Analityka", 10).Hidden(),
                   Money("stawka_godz", "Stawka godz.").Needs(CostRights).Hidden(),
                   Col("data_zamkniecia", "Data zamknięcia").Hidden()};
    GetDataSet()->SetIndexFieldNames("NrWewn");
}

/// What is done is not late.
TSqlText TShellKontraktyZleceniaPersist::GetDefaultSQL()
{
    const QVariantList ended{csDone, csFinished, csRejected, csHandedOver, csSettled};
    return TSqlText(
               "SELECT C.GUID, C.ParentGUID, C.Rodzaj, C.PodRodzaj, C.nrwewn AS NrWewn, "
               "IF(C.Temat <> '', C.Temat, cr.Nazwa) AS Temat, LEFT(C.Opis, 250) AS CRM_Opis, "
               "cr.Nazwa AS RodzajNazwa, C.Status, st.statusName AS NameStatus, "
               "C.Priorytet, sv.sevName AS PriorytetLK, C.Duration, C.DeadLine, "
               "C.AGG_StartTime AS StartTime, C.AGG_EndTime AS EndTime, C.AGG_Progress AS Progress, "
               "IF(C.Status IN (?), 0, GREATEST(DATEDIFF(CURRENT_DATE, C.DeadLine), 0)) AS Przeterminowany, "
               "C.koszt_calkowity, C.sprzedaz_calkowita, C.kwota_zysk, C.deleted AS Deleted, C.alocaltime, "
               "S.nrwewn AS Nr_Sprawy, K.Symbol AS KontrSymbol, K.Nazwa AS KontrNazwa, z.kontrguid, z.KontraktGUID, "
               "z.nr_zlecenia, z.konto_zlecenia, z.analityka, z.stawka_godz, z.kraj, z.data_zamkniecia, "
               "(SELECT COUNT(*) FROM dokumenty D WHERE D.Klucz = C.GUID AND D.Tabela = 'crm_commisions') AS IleDoc, "
               "(SELECT IFNULL(MIN(stan), 1) FROM crm_usr_links "
               "WHERE commisionGUID = C.GUID AND osoba = ?) AS Odczytany, "
               "(SELECT LEFT(GROUP_CONCAT(TRIM(CONCAT(o.Nazwisko, ' ', o.Imie1)) SEPARATOR ', '), 250)  "
               "FROM crm_usr_links l JOIN osoby o ON o.GUID = l.osoba "
               "WHERE l.commisionGUID = C.GUID AND l.poziom = ?) AS OsobyOdpowiedzialne "
               "FROM crm_commisions C LEFT JOIN zlec z ON z.GUID = C.GUID "
               "LEFT JOIN kontrah K ON K.GUID = z.kontrguid LEFT JOIN crm_commisions S ON S.GUID = C.case_guid "
               "LEFT JOIN crm_rodzaje cr ON cr.Rodzaj = C.Rodzaj AND cr.PodRodzaj = C.PodRodzaj "
               "LEFT JOIN `status` st ON st.statusID = C.Status LEFT JOIN severity sv ON sv.sevID = C.Priorytet "
               "WHERE ",
               ended, User->GetUserGUID(), int(plResponsible)) +
           VisibleInCases();
}

TShellKontraktyZlecenia::TShellKontraktyZlecenia()
{
    const TSqlText contractors =
        "SELECT GUID, Nazwa FROM kontrah K WHERE GUID IN (SELECT kontrguid FROM zlec) AND " + VisibleContractors();
    DefineFilters("cdsKontraktyZlecenia",
                  {Filter("z.nr_zlecenia", "Numer").Flags({ffEqu, ffLess, ffBetween, ffLike, ffLikeBegin}),
                   Filter("z.kontrguid", "Kontrahent").Flags({ffEqu, ffIN}).LookUp("GUID", "Nazwa", contractors)});
    for (const TFieldDefsItem &column : std::initializer_list<TFieldDefsItem>{
             Money("koszt_calkowity", "Koszt całkowity").Needs(CostRights).Format(CostFormat).Hidden(),
             Money("sprzedaz_calkowita", "Sprzedaż").Needs(TurnoverRights).Format(CostFormat).Hidden(),
             Money("kwota_zysk", "Zysk").Needs(ProfitRights).Format(ProfitFormat).Hidden()})
        FieldDefs()[column.FieldName] = column;
}

TSqlText TShellKontraktyZlecenia::GetDefaultSQL()
{
    return AddSQLWhere(TShellKontraktyZleceniaPersist::GetDefaultSQL(),
                       {"(C.Rodzaj, C.PodRodzaj) IN ((?, ?), (?, ?), (?, ?))", ContractKind.Kind, ContractKind.SubKind,
                        OrderKind.Kind, OrderKind.SubKind, SubOrderKind.Kind, SubOrderKind.SubKind});
}

/// In the order of the bare number the server would read through the events of all kinds.
static TSqlText FirstByNumber(const TSqlText &sql, const QString &order, const char *number)
{
    if (order.compare("NrWewn", Qt::CaseInsensitive) != 0)
        return {};
    TSqlClauses rows(sql);
    rows.SetBody(scSelect, "C.GUID");
    rows.SetBody(scOrderBy, TSqlText("CONCAT(") + number + ")");
    return rows.Joined();
}

/// The list is a tree whose branches are closed at first.
TSqlText TShellKontraktyZlecenia::GetFirstKeysSQL(const QString &order)
{
    return FirstByNumber(AddSQLWhere(GetSQL(), "C.ParentGUID = ''"), order, "C.nrwewn");
}

QString TShellKontraktyZlecenia::RootOfCurrent() const
{
    QStringList way{KeyValueAsString()};
    while (HasRecords()) {
        const QString parent = GetDataSet()->Lookup("GUID", way.last(), "ParentGUID").toString();
        if (parent.isEmpty() || way.contains(parent) || !GetDataSet()->Lookup("GUID", parent, "GUID").isValid())
            break;
        way += parent;
    }
    return way.last();
}

bool TShellKontraktyZlecenia::SetDeletedFlag(const QVariant &key, bool deleted)
{
    return SetCommisionDeleted((key.isValid() ? key : KeyValue()).toString(), deleted);
}

TShellKontraktyZleceniaInfo::TShellKontraktyZleceniaInfo()
{
    TimeFieldName.clear(); // which events belong to it is asked anew each time
}

void TShellKontraktyZleceniaInfo::SetCaseGUID(const QString &root)
{
    FCaseGUID = root;
    Reopen();
}

TSqlText TShellKontraktyZleceniaInfo::GetDefaultSQL()
{
    return AddSQLWhere(TShellKontraktyZleceniaPersist::GetDefaultSQL(), "C.GUID IN (SELECT GUID FROM temp_cases_main)");
}

void TShellKontraktyZleceniaInfo::RecordsChanged(int place, const QVariantList &)
{
    if (place == AnyCommisionPlace)
        RefreshAllRows();
}

// Choosing

TSqlText TShellKontraktyZleceniaChoice::SQLOf(const QString &kind)
{
    static const QHash<QString, QString> views{{"K", "v_crm_kontrakty_simple"},
                                               {"Z", "v_crm_zlecenia_simple"},
                                               {"P", "v_crm_podzlecenia_simple"},
                                               {"KZ", "v_crm_kontrakty_zlecenia"}};
    if (!views.contains(kind))
        throw EError(QString("Nie ma listy zleceń rodzaju \"%1\".").arg(kind));
    return "SELECT C.*, st.statusName AS NameStatus FROM " + TSqlText::Name(views[kind]) +
           " C JOIN crm_commisions E ON E.GUID = C.GUID LEFT JOIN `status` st ON st.statusID = C.Status "
           "WHERE C.Deleted = 0 AND " +
           VisibleInCases("E");
}

TSqlText TShellKontraktyZleceniaChoice::GetFirstKeysSQL(const QString &order)
{
    return FirstByNumber(GetSQL(), order, "C.NrWewn");
}

TShellKontraktyZleceniaChoice::TShellKontraktyZleceniaChoice(const QString &kind)
{
    SetupShell(kmList, "C", "GUID");
    TSqlClauses shown(SQLOf(kind)); // wizards show more of them
    shown.SetBody(scSelect, "C.GUID, C.NrWewn, C.Temat, C.KontrSymbol, st.statusName AS NameStatus");
    DefaultSQL = shown.Joined();
    FieldDefs() = {Col("NrWewn", "Nr Zlec/Kontr./etc.", 18), Col("Temat", "Temat/Nazwa", 40),
                   Col("KontrSymbol", "Kontrahent", 14), Col("NameStatus", "Status", 16)};
    GetDataSet()->SetIndexFieldNames("NrWewn");
}

bool ChooseFromChoiceList(QVariant &key, const QString &kind, const QString &caption)
{
    TShellKontraktyZleceniaChoice list(kind);
    list.Reopen();
    if (key.toString().isEmpty() || !list.LocateKey(key))
        list.LoadSavedKey();
    if (!EDBChoiceExecute(caption, list) || !list.HasRecords())
        return false;
    list.SaveCurrentKey();
    key = list.KeyValue();
    return true;
}
