#include "TPersistentDataSetBrowseShell.h"

#include <QElapsedTimer>
#include <QVariantList>
#include <numeric>

#include "GoToRecord.h"
#include "JDB.h"
#include "JSql.h"
#include "Rights.h"
#include "SqlWork.h"
#include "TDBSortAgent.h"
#include "TFieldValidator.h"
#include "TJClientDataSet.h"
#include "TLocalFilterPersist.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "framework/props/TDProfile.h"
#include "framework/props/Texts.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/ServerErrors.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TRowView.h"
#include "platform/data/TSqlClauses.h"
#include "platform/data/TSqlResult.h"
#include "platform/forms/TApplication.h"

void TPersistentDataSetBrowseShell::SetupShell(TClientDataSet *dataSet, TKeyMode keyMode, const QString &tableAlias,
                                               const QString &keyFieldName)
{
    KeyMode = keyMode;
    TableAlias = tableAlias;
    KeyFieldName = keyFieldName;
    SetDataSet(dataSet);
}

void TPersistentDataSetBrowseShell::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == UPDATEUPRAWNIENIA)
        ApplyRights();
    if (message == CATCOLCHANGED) {
        PrepareFilters();
        PrepareViewHook();
    }
    if (message == USERCHANGED) {
        FFiltersProposed = false;
        if (FFilters)
            FFilters->RestoreInitialProps();
        OpenLastUsedFilters();
        if (IsActive() && FOpenMode == omList)
            CloseReopenKeepPosition();
    }
}

// The list

static void CheckRows(TPersistentDataSetShell &list, const QVariantList &keys)
{
    if (!keys.isEmpty())
        list.WithAllRows([&] {
            for (const QVariant &key : keys)
                if (list.LocateKey(key))
                    list.CheckCurrent();
        });
}

/// The server knows nothing of check marks, also where a column of its answer keeps them.
static void KeepChecks(TPersistentDataSetShell &list, const std::function<void()> &read)
{
    const QVariantList checked = list.CheckFieldName.isEmpty() ? QVariantList() : list.KeysAt(list.CheckedRows());
    read();
    CheckRows(list, checked);
}

/// What has gone to the other list would be ticked there. What could not go is still what the next command is about.
static void UncheckRows(TPersistentDataSetShell &list, const QVariantList &keys)
{
    QVariantList checked = list.KeysAt(list.CheckedRows());
    if (checked.removeIf([&](const QVariant &key) { return keys.contains(key); }) == 0)
        return;
    list.UncheckAll();
    CheckRows(list, checked);
}

void TPersistentDataSetBrowseShell::PrepareFilters()
{
    PrepareFilterHook();
    if (!std::exchange(FFiltersProposed, true))
        ProposeFilterHook();
}

void TPersistentDataSetBrowseShell::Reopen(bool askFilters)
{
    if (!GetDataSet())
        return;
    Cancelled = false;
    const TSqlText base = PrepareBaseSQL();
    PrepareFilters();
    Cancelled = Cancelled || (askFilters && AskFilters() != 0);
    if (Cancelled)
        return;
    const TSqlText filtered = PrepareFilteredSQL(base);
    if (Cancelled)
        return;
    if (!HasAlreadyRead(filtered) && GetDataSet()->ChangeCount() > 0)
        throw EDatabaseError(QStringLiteral("Zapisz albo wycofaj zmiany, zanim dane zostaną odczytane od nowa."));
    FSQL = filtered;
    FOpenMode = omList;
    OpenData();
    if (Cancelled)
        return;
    PrepareViewHook();
    Q_EMIT Reopened();
}

void TPersistentDataSetBrowseShell::OpenIfClosed(bool askFilters)
{
    if (!IsActive())
        Reopen(askFilters);
}

void TPersistentDataSetBrowseShell::ReopenKeepPosition(bool askFilters)
{
    KeepPosition([&] { Reopen(askFilters); });
}

void TPersistentDataSetBrowseShell::CloseReopenKeepPosition()
{
    FOpenedSQL = {};
    ReopenKeepPosition(false);
}

void TPersistentDataSetBrowseShell::ReadNews(const QList<int> &inSight)
{
    if (!IsActive() || IsEditing())
        return;
    if (FIsReadAtOnce)
        ReopenKeepPosition();
    else if (!TimeFieldName.isEmpty())
        RefreshChanged();
    else if (FHasFirstRows)
        RefreshRowsByKeys(KeysAt(inSight));
}

/// The keys of all rows, as they are seen.
static QVariantList KeysOf(const TPersistentDataSetBrowseShell &list)
{
    QList<int> all(list.GetDataSet()->CountSoFar());
    std::iota(all.begin(), all.end(), 0);
    return list.KeysAt(all);
}

void TPersistentDataSetBrowseShell::ArrangeAs(const QVariantList &seen)
{
    QHash<QString, qsizetype> places;
    for (const QVariant &key : seen)
        places[PlainText(key)] = places.size();
    std::vector<std::pair<qsizetype, int>> order;
    for (const QVariant &key : KeysOf(*this))
        order.emplace_back(places.value(PlainText(key), order.empty() ? 0 : order.back().first), order.size());
    std::ranges::sort(order);
    std::vector<int> now;
    for (const auto &[place, row] : order)
        now.push_back(row);
    TRowView::KeepOrder(*GetDataSet(), now);
}

/// Back to the record, or to what stands in its place now. While somebody goes through a list its rows stay where he
/// sees them.
void TPersistentDataSetBrowseShell::KeepPosition(const std::function<void()> &read)
{
    constexpr int most = 5000;
    const QVariant key = KeyValue();
    const int number = GetDataSet() ? GetDataSet()->RecNo() : 0;
    const bool keepsOrder =
        IsActive() && FOpenMode == omList && GetDataSet()->CountSoFar() < most && TRowView::KeepsOrder(*GetDataSet());
    const QVariantList seen = keepsOrder ? KeysOf(*this) : QVariantList();
    SavePosition();
    const auto restore = qScopeGuard([this] { TApplication::Safely([this] { RestorePosition(); }); });
    read();
    if (!seen.isEmpty() && HasRecords() && GetDataSet()->IsComplete())
        ArrangeAs(seen);
    if (key.isValid() && HasRecords() && !GoToRecord(*this, key))
        GetDataSet()->SetRecNo(number);
}

void TPersistentDataSetBrowseShell::SetOpenParam(int value, bool reopen)
{
    if (std::exchange(FOpenParam, value) != value && reopen)
        Reopen();
}

TSqlText TPersistentDataSetBrowseShell::PrepareFilteredSQL(const TSqlText &sql)
{
    TSqlText filtered = FFilters ? AddSQLWhere(sql, FFilters->GetSQLWhere()) : sql;
    if (!DeletedFieldName.isEmpty())
        filtered =
            AddSQLWhere(filtered, BuildSQLKeyCondition(DeletedFieldName, 0, TableAlias, ShowDeleted ? "<>" : "="));
    return filtered;
}

TSqlText TPersistentDataSetBrowseShell::GetMasterCondition()
{
    return FMasterShell && !MasterLinkField.isEmpty()
               ? BuildSQLKeyCondition(MasterLinkField, FMasterShell->KeyValue(), TableAlias)
               : TSqlText();
}

/// Counts also the rows that people have hidden by a column's filter.
static int CountRead(const TDataSet &rows)
{
    return rows.CountSoFar() + int(HiddenRows(rows).size());
}

/// As the server's function of that name has it. Keys hold nothing but ASCII.
static quint32 Crc32(const QString &key)
{
    static const auto remainders = [] {
        std::array<quint32, 256> table;
        for (quint32 byte = 0; byte < table.size(); ++byte) {
            table[byte] = byte;
            for (int bit = 0; bit < 8; ++bit)
                table[byte] = table[byte] >> 1 ^ (table[byte] & 1 ? 0xedb88320 : 0);
        }
        return table;
    }();
    quint32 sum = ~0u;
    for (const QChar character : key)
        sum = sum >> 8 ^ remainders[(sum ^ character.unicode()) & 0xff];
    return ~sum;
}

/// Deleted rows bear no time, and others leave a list or join it because of what stands in another table. One may take
/// the place of another: their keys tell.
static bool HasOtherRows(const TPersistentDataSetBrowseShell &list, const TSqlText &sql)
{
    const TClientDataSet &rows = *list.GetDataSet();
    TSqlClauses clauses(sql);
    for (const TSqlClause clause : {scGroupBy, scHaving, scUnion, scLimit})
        if (clauses.Has(clause))
            return false;
    if (rows.ChangeCount() > 0)
        return false;
    const QString key = list.KeyFieldName.section(u';', 0, 0);
    clauses.SetBody(scSelect, "BIT_XOR(CRC32(" +
                                  TSqlText::Name(list.TableAlias.isEmpty() ? key : list.TableAlias + u'.' + key) +
                                  "))");
    clauses.SetBody(scOrderBy, {});
    qint64 sum = 0;
    const auto add = [&, field = rows.FieldByName(key)](int row) { sum ^= Crc32(PlainText(rows.ValueAt(row, field))); };
    for (int row = 0; row < rows.RecordCount(); ++row)
        add(row);
    for (const int row : HiddenRows(rows))
        add(row);
    return SqlWork->GetInt64Value(clauses.Joined()) != sum;
}

void TPersistentDataSetBrowseShell::OpenData()
{
    const QString question = QStringLiteral("Nie został włączony żaden filtr! Czy kontynuować otwieranie karoteki?");
    Cancelled = WarnNoFilter && FFilters && !FFilters->Filters.AnyActiveOrEmpty() && !DBScreenApp->AskYesNo(question);
    if (Cancelled)
        return;
    if (const TSqlText first = GetPreOpenSQL(); !first.IsEmpty())
        SqlWork->ExecSQL(first);
    if (!HasAlreadyRead(FSQL))
        return KeepChecks(*this, [this] { ReadRows(); });
    RefreshChanged();
    if (HasOtherRows(*this, FSQL))
        KeepChecks(*this, [this] { KeepPosition([this] { ReadRows(); }); });
}

/// All but what has changed since. A list whose other rows are still on their way is there sooner when it begins anew.
bool TPersistentDataSetBrowseShell::HasAlreadyRead(const TSqlText &sql) const
{
    return sql == FOpenedSQL && HasRecords() && !TimeFieldName.isEmpty() &&
           (GetDataSet()->IsComplete() || GetDataSet()->ChangeCount() > 0);
}

void TPersistentDataSetBrowseShell::ReadRows()
{
    FOpenedSQL = {};
    Close();
    // Asked before the rows are read: what changes meanwhile is read again next time.
    const QDateTime now = TimeFieldName.isEmpty() ? QDateTime() : SqlWork->GetDateTimeValue("SELECT NOW(3)");
    GetDataSet()->SetCommandText(FSQL + Signature());
    constexpr int unnoticed = 200; // milliseconds
    QElapsedTimer reading;
    reading.start();
    const TSqlText first = FirstRows();
    GetDataSet()->SetFirstRows(first, KeyFieldName);
    GetDataSet()->Open();
    FHasFirstRows = !first.IsEmpty();
    FIsReadAtOnce = !FHasFirstRows && reading.elapsed() < unnoticed;
    constexpr int screen = 50;
    if (!first.IsEmpty() && GetDataSet()->CountSoFar() < screen)
        GetDataSet()->RecordCount(); // people would take so few for all
    CheckNamedFields();
    FReadAt = now;
    FOpenedSQL = FSQL;
}

/// As GetFirstKeysSQL takes it: "Nazwa" or "Nazwa DESC"; empty for the order of the SELECT.
static QString OrderOf(TClientDataSet &rows)
{
    return TDBSortAgent(&rows).GetSortText().replace("=0", "").replace("=1", " DESC");
}

/// Empty for a list that is read at once, as it is in an order that its shell cannot tell beforehand.
TSqlText TPersistentDataSetBrowseShell::FirstRows()
{
    constexpr int most = 100; // some of which the list may leave out
    const TSqlText first = GetDataSet()->HidesRows() ? TSqlText() : GetFirstKeysSQL(OrderOf(*GetDataSet()));
    if (first.IsEmpty())
        return {};
    const auto found = SqlWork->GetConnection()->Select(first + TSqlText(" LIMIT ?", most));
    QVariantList keys;
    for (const TSqlResult::TRow row : found->Rows())
        keys += found->Value(row, 0);
    return keys.size() < most ? TSqlText() : GetSQLOfKeys(keys) + Signature();
}

/// A misspelt one would do nothing without a word. Those that go into SQL the server checks.
void TPersistentDataSetBrowseShell::CheckNamedFields() const
{
    for (const QString &names : {KeyFieldName, CheckFieldName, TimeFieldName})
        GetDataSet()->FieldList(names);
}

/// Tells in the server's list of statements whose this one is.
TSqlText TPersistentDataSetBrowseShell::Signature() const
{
    QStringList who{QCoreApplication::applicationVersion(), QString::fromLatin1(metaObject()->className()),
                    GetDataSet()->objectName()};
    if (User)
        who.prepend(QStringLiteral("User ") + User->GetLogin());
    who.removeAll(QString());
    return TSqlText(QStringLiteral(" /* %1 */").arg(who.join(QStringLiteral(", ")).remove(u'*')));
}

// Records changed elsewhere

void TPersistentDataSetBrowseShell::RefreshChanged()
{
    if (!IsActive() || TimeFieldName.isEmpty() || !FReadAt.isValid())
        return;
    // A record shows up when the save it belongs to ends, some seconds after the time it bears.
    constexpr int longestSave = 10;
    const TSqlText changed = BuildSQLKeyCondition(TimeFieldName, FReadAt.addSecs(-longestSave), TableAlias, ">");
    // Many changed rows are read faster with all the others. Changes not yet saved would not survive that.
    const bool mayReadAll = GetDataSet()->ChangeCount() == 0;
    const int most = mayReadAll ? std::clamp(CountRead(*GetDataSet()) / 3, 100, 10000) : INT_MAX - 1;
    const TSqlText select = BuildSelectSQL(GetMainTableName(), KeyFieldName, TableAlias, changed);
    const auto rows = SqlWork->GetConnection()->Select("SELECT NOW(3), R.* FROM (SELECT 1) one LEFT JOIN (" + select +
                                                       TSqlText(" LIMIT ?) R ON TRUE", most + 1));
    const QDateTime now = rows->Value(rows->Rows()[0], 0).toDateTime();
    // How late a payment is changes at midnight, though nobody touches its row.
    const bool isAnotherDay = mayReadAll && now.date() != FReadAt.date();
    if (isAnotherDay || rows->RowCount() > most)
        return KeepChecks(*this, [this] { KeepPosition([this] { ReadRows(); }); });
    QVariantList keys;
    for (const TSqlResult::TRow row : rows->Rows()) {
        QVariantList key;
        for (int column = 1; column < rows->Columns().size(); ++column)
            key += rows->Value(row, column);
        if (key[0].isValid())
            keys += QVariant(key);
    }
    if (keys.isEmpty())
        return;
    const int before = GetDataSet()->CountSoFar();
    KeepChecks(*this, [&] { GetDataSet()->RefreshRows(AddSQLWhere(FSQL, changed), KeyFieldName, keys); });
    FReadAt = now;
    // Only the server knows the place of a new row in an order of its own, such as the newest first.
    const bool isServersOrder = GetDataSet()->IndexFieldNames().isEmpty() && GetDataSet()->IndexName().isEmpty();
    if (mayReadAll && isServersOrder && GetDataSet()->CountSoFar() > before)
        KeepChecks(*this, [this] { KeepPosition([this] { ReadRows(); }); });
}

static TSqlText KeyIn(const QString &fields, const QVariantList &keys, const QString &alias)
{
    if (!fields.contains(u';'))
        return TSqlText::Name(alias.isEmpty() ? fields : alias + u'.' + fields) + " IN (" + TSqlText::List(keys) + ")";
    QList<TSqlText> conditions;
    for (const QVariant &key : keys)
        conditions += "(" + BuildSQLKeyCondition(fields, key, alias) + ")";
    return TSqlText::Joined(conditions, " OR ");
}

void TPersistentDataSetBrowseShell::RefreshRowsByKeys(const QVariantList &keys)
{
    if (!IsActive() || keys.isEmpty())
        return;
    KeepChecks(*this, [&] { GetDataSet()->RefreshRows(GetSQLOfKeys(keys), KeyFieldName, keys); });
}

TSqlText TPersistentDataSetBrowseShell::GetSQLOfKeys(const QVariantList &keys)
{
    return AddSQLWhere(FSQL, KeyIn(KeyFieldName, keys, TableAlias));
}

void TPersistentDataSetBrowseShell::RefreshCurrent()
{
    if (const QVariant key = KeyValue(); key.isValid())
        RefreshRow(key);
}

void TPersistentDataSetBrowseShell::RefreshRecord()
{
    if (IsActive())
        GetDataSet()->RefreshRecord();
}

void TPersistentDataSetBrowseShell::RefreshAllRows()
{
    // Made anew: the master may have got its number since.
    FSQL = PrepareFilteredSQL(PrepareBaseSQL());
    if (const TSqlText first = GetPreOpenSQL(); !first.IsEmpty())
        SqlWork->ExecSQL(first);
    GetDataSet()->RefreshAllRows(FSQL, KeyFieldName);
}

// One record

QVariant TPersistentDataSetBrowseShell::NewKeyValue()
{
    return NewGUIDString();
}

bool TPersistentDataSetBrowseShell::OpenForKey(const QVariant &key, TOpenMode mode)
{
    if (!GetDataSet())
        return false;
    Cancelled = false;
    FLastApplyOK = false;
    FOpenMode = mode;
    QVariant wanted = key;
    if (KeyMode == kmRecord && mode == omNew)
        wanted = NewKeyValue();
    else if (KeyMode != kmList && !key.isValid())
        wanted = KeyValue(); // the same once more
    if (ReadForKey && !PrepareForKey(wanted))
        return false;
    CheckOpenRight();
    if (!Cancelled)
        BeforeEditEvents();
    if (!Cancelled && ReadForKey) {
        Close();
        OpenData();
    }
    if (!Cancelled)
        GoToKey(wanted);
    if (!Cancelled)
        CheckEditRight();
    if (!Cancelled)
        AfterEditEvents();
    return !Cancelled;
}

/// The statement that reads the record.
bool TPersistentDataSetBrowseShell::PrepareForKey(const QVariant &key)
{
    const TSqlText base = PrepareBaseSQL();
    if (!Cancelled)
        BeforeOpenForKey(key);
    if (Cancelled)
        return false;
    FSQL = PrepareFilteredSQL(base);
    if (KeyMode != kmList)
        FSQL = AddSQLWhere(FSQL, BuildSQLKeyCondition(KeyFieldName, key, TableAlias));
    return !Cancelled;
}

void TPersistentDataSetBrowseShell::GoToKey(const QVariant &key)
{
    if (FOpenMode == omNew) {
        GetDataSet()->Append();
        if (KeyMode == kmRecord)
            GetDataSet()->SetFieldValues(KeyFieldName, key);
    } else if (key.isValid() && KeyValue() != key && !LocateKey(key)) {
        Cancelled = FOpenMode == omDelete;
        if (!Cancelled)
            First();
    }
}

// Rights

int TPersistentDataSetBrowseShell::RightLevel() const
{
    if (RightName.isEmpty())
        return rlDelete;
    return User ? User->GetLevel(RightName) : rlNone;
}

static TRightOperation OperationOf(TOpenMode mode)
{
    static const TRightOperation operations[] = {roOther, roDelete, roEdit, roNew, roOther};
    return operations[mode];
}

void TPersistentDataSetBrowseShell::CheckOpenRight()
{
    Cancelled = !CheckOperation(OperationOf(FOpenMode), RightLevel(), RightName);
}

void TPersistentDataSetBrowseShell::CheckEditRight()
{
    // The user was told when the record was opened that these are the details of.
    if (const TPersistentDataSetBrowseShell *const master = GetMasterShell();
        master && master->FReadOnlyByRight && master->RightName == RightName) {
        Cancelled = false;
        FReadOnlyByRight = true;
        return;
    }
    const TRecordAccess access =
        CheckRecordOperation(OperationOf(FOpenMode), RightLevel(), RightName, [this] { return IsOwnRecord(); });
    Cancelled = access == raRefused;
    FReadOnlyByRight = access == raReadOnly;
    FOpenedByLevel = access == raFull ? RightLevel() : rlNone;
}

/// Rights that an administrator has lent end while the record stands open. Whoever lacks them now is told so.
bool TPersistentDataSetBrowseShell::HasRightStill()
{
    return RightLevel() >= FOpenedByLevel || CheckRecordOperation(OperationOf(FOpenMode), RightLevel(), RightName,
                                                                  [this] { return IsOwnRecord(); }) == raFull;
}

// Saving

bool TPersistentDataSetBrowseShell::CanApply()
{
    if (ReadOnly() || !HasRightStill())
        return false;
    auto *const dataSet = qobject_cast<TJClientDataSet *>(GetDataSet());
    if (dataSet && dataSet->FieldValidator())
        dataSet->FieldValidator()->ValidateBeforeApply(*dataSet);
    return true;
}

/// A routine that saves the record knows no captions.
static void RaiseWithCaption(const EDatabaseError &error, const TDataSet &record)
{
    const auto *const refusal = dynamic_cast<const ESqlError *>(&error);
    if (!refusal || refusal->About({}).Message() != refusal->Message())
        return;
    if (const TField *const field = record.FindField(RefusedColumn(refusal->Code, refusal->ServerText)))
        throw refusal->About({field});
}

static bool IsOvertaken(const EDatabaseError &error)
{
    return dynamic_cast<const EUpdateConflict *>(&error) || dynamic_cast<const ERowGone *>(&error);
}

bool TPersistentDataSetBrowseShell::ApplyChanges()
{
    bool saved = false;
    const auto after = qScopeGuard([&] { TApplication::Safely([&] { ApplyEnded(saved); }); });
    if (!IsActive())
        return false;
    PostIfEditing();
    if (!CanApply())
        return false;
    try {
        const TDataSetProvider *const provider = GetDataSet()->Provider();
        std::optional<TSaveScope> save;
        if (provider)
            save.emplace(*provider->SQLConnection());
        AddNamed();
        SqlWork->Named.Ask();
        ApplyRecord();
        if (save)
            save->Commit();
    } catch (EDatabaseError &error) {
        if (KeyMode == kmList && !error.Field.isEmpty() && !error.Rows)
            error.Rows = GetDataSet(); // the current one is meant
        AfterApplyErrors(error);
        RaiseWithCaption(error, *GetDataSet());
        if (!IsOvertaken(error) || KeyMode != kmList || KeyFieldName.isEmpty())
            throw;
        // A card is read again by F5. Rows that are saved together come by themselves, and what was typed stays.
        TSaveScope::AfterEnd([shell = QPointer(this)] {
            if (shell && shell->IsActive())
                shell->RefreshAllRows();
        });
        throw EDatabaseError(error.Message() + QStringLiteral("\n\nWiersze odczytano na nowo, a pozostałe wpisane "
                                                              "zmiany zostały. Aby je zapisać, zapisz jeszcze raz."));
    }
    return saved = true;
}

void TPersistentDataSetBrowseShell::ApplyEnded(bool ok)
{
    FLastApplyOK = ok;
    AfterApplyChanges();
}

void TPersistentDataSetBrowseShell::ApplyRecord()
{
    GetDataSet()->ApplyUpdates();
}

void TPersistentDataSetBrowseShell::CancelChanges()
{
    FLastApplyOK = false;
    CancelIfEditing();
    if (IsActive())
        GetDataSet()->CancelUpdates();
}

bool TPersistentDataSetBrowseShell::UndoLastChange()
{
    return IsActive() && GetDataSet()->UndoLastChange(true);
}

int TPersistentDataSetBrowseShell::GetChangeCount() const
{
    return GetDataSet() ? GetDataSet()->ChangeCount() : 0;
}

// Deleted marks

bool TPersistentDataSetBrowseShell::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QVariant record = key.isValid() ? key : KeyValue();
    if (DeletedFieldName.isEmpty() || !record.isValid() || !CanMarkDeleted(record, deleted))
        return false;
    return SqlWork->ExecSQL("UPDATE " + TSqlText::Name(GetMainTableName()) + " SET " +
                            TSqlText::Name(DeletedFieldName) + TSqlText(" = ? WHERE ", int(deleted)) +
                            BuildSQLKeyCondition(KeyFieldName, record)) > 0;
}

void TPersistentDataSetBrowseShell::MarkRowsDeleted(const QVariantList &keys, bool deleted, bool showProgress)
{
    if (keys.isEmpty())
        return;
    QVariantList marked;
    const auto end = qScopeGuard([&] {
        if (showProgress)
            DBScreenApp->ProgressEnd();
        TApplication::Safely([&] { UncheckRows(*this, marked); });
    });
    if (showProgress) {
        DBScreenApp->ProgressStart(deleted ? akRecycleFile : akEmptyRecycle,
                                   deleted ? QStringLiteral("Usuwanie") : QStringLiteral("Odzyskiwanie"));
        DBScreenApp->ProgressSetRange(1, int(keys.size()));
        DBScreenApp->ProgressSetCancelVisible(true);
    }
    for (const QVariant &key : keys) {
        if (SetDeletedFlag(key, deleted))
            marked.append(key);
        if (!showProgress)
            continue;
        DBScreenApp->ProgressStepBy(1, QStringLiteral("Usuwam pozycję..."));
        DBScreenApp->ProcessMessages();
        if (DBScreenApp->ProgressCancelled())
            return;
    }
}

// Filters

/// And not a view that somebody has saved: to his own he comes back.
static bool IsOwnList(const TFilterConteners &filters)
{
    return filters.SaveProfileAfterDlg && filters.Stored_Name == DefaultProfileName;
}

int TPersistentDataSetBrowseShell::AskFilters()
{
    IFiltersEditor *const editor = FilterEditor ? FilterEditor : FiltersEditor;
    if (!FFilters || !editor || FFilters->Filters.CountNonParam() == 0)
        return 0;
    const bool isOwn = IsOwnList(*FFilters); // he may also save it under a name
    if (!editor->Edit(*FFilters))
        return -1;
    if (isOwn && ProfileStore)
        ProfileStore->SaveLastUsed(*FFilters);
    return 0;
}

void TPersistentDataSetBrowseShell::SetFilters(TFilterConteners *filters)
{
    FFilters = filters;
    if (filters && filters->SaveProfileAfterDlg)
        OpenLastUsedFilters();
}

void TPersistentDataSetBrowseShell::OpenLastUsedFilters()
{
    if (FFilters && ProfileStore)
        ProfileStore->LoadStored(*FFilters);
}

void TPersistentDataSetBrowseShell::SaveCurrentFilters()
{
    if (FFilters && ProfileStore && IsOwnList(*FFilters))
        ProfileStore->SaveLastUsed(*FFilters);
}

// What the list shows

QString TPersistentDataSetBrowseShell::GetFilterCaption() const
{
    const QString active = ConcatWithSeparator(FFilters ? FFilters->Filters.GetInfoText().trimmed() : QString(),
                                               TLocalFilterPersist::CaptionsOf(*this).join(u'\n'), "\n");
    return active.isEmpty() ? QStringLiteral("(brak filtru)") : QStringLiteral("Filtr:\n") + active;
}

QString TPersistentDataSetBrowseShell::GetSortCaption() const
{
    const TDBSortAgent sort(GetDataSet());
    const TField *const field = FindField(sort.GetSortField());
    if (!field)
        return {};
    return QStringLiteral("Sortowanie wg pola \"%1\" (%2)")
        .arg(field->DisplayLabel(), sort.IsSortAscending() ? QStringLiteral("rosnąco") : QStringLiteral("malejąco"));
}

QString TPersistentDataSetBrowseShell::GetInfoText() const
{
    QStringList lines{HasRecords() ? QStringLiteral("Liczba pozycji %1").arg(GetDataSet()->RecordCount())
                                   : QStringLiteral("(Brak danych)"),
                      GetSortCaption(), GetFilterCaption()};
    lines.removeAll(QString());
    return lines.join(u'\n');
}
