#include "TReportRunner.h"

#include <QVariantList>

#include "EReportError.h"
#include "TReportScript.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

namespace {

constexpr int MostProblems = 100;
constexpr int DeepestName = 25;
constexpr QChar KeySeparator = u'\x1f';

/// What a value is before somebody answers: no answer is not the same as an empty one.
struct TNobody
{
};

} // namespace

Q_DECLARE_METATYPE(TNobody)

TReportRunner::TReportRunner(TReport &report, TPreparedPages &pages)
    : FReport(report), FPages(pages), FStarted(QDateTime::currentDateTime())
{
}

TReportRunner::~TReportRunner() = default;

void TReportRunner::Run()
{
    FSinceProgress.start();
    FPages.BeginDocument();
    // Somebody may stand in the very table that is printed.
    std::vector<std::pair<QPointer<TDataSet>, int>> places;
    for (const TReportDataSet *const one : std::as_const(FReport.FDataSets))
        if (const auto *const rows = qobject_cast<const TDBReportDataSet *>(one);
            rows && rows->DataSet() && rows->DataSet()->Active())
            places.emplace_back(rows->DataSet(), rows->DataSet()->RecNo());
    QList<TReportPage *> sheets = FReport.Sheets();
    sheets.removeIf([](const TReportPage *page) { return !page->Visible; });
    for (const TReportVariable &variable : FReport.Variables)
        Read(FVariables[variable.Name], variable.Value, nullptr);
    for (TReportPage *page : sheets) {
        FSheets[page] = ReadSheet(page);
        for (const TSubreportView *view : page->findChildren<TSubreportView *>())
            FSheets[view] = ReadSheet(view);
        // Totals have to be known before the first row is counted.
        ReadTexts(page);
    }
    for (TReportPage *page : sheets)
        RunPage(page, page == sheets.constLast());
    for (const auto &[rows, place] : places)
        if (rows && rows->Active() && place > 0 && place <= rows->RecordCount() && place != rows->RecNo())
            rows->SetRecNo(place);
}

// Reading the template

TReportRunner::TSheet TReportRunner::ReadSheet(const QObject *parent)
{
    TSheet sheet;
    TLevel next;
    const QHash<int, QList<TReportBand *> *> places{{TReportBand::ReportTitle, &sheet.Titles},
                                                    {TReportBand::PageHeader, &sheet.Headers},
                                                    {TReportBand::ReportSummary, &sheet.Summaries},
                                                    {TReportBand::ColumnFooter, &sheet.ColumnFooters},
                                                    {TReportBand::PageFooter, &sheet.Footers}};
    const QList<TReportBand *> bands = ReportChildren<TReportBand>(parent);
    for (TReportBand *band : bands)
        if (auto *place = places.value(band->Kind))
            *place += band;
        else
            ReadLevelBand(band, sheet.Levels, next);
    // Bands outside of all rows sum up the first ones of the page.
    for (const TReportBand *band : bands)
        if (places.contains(band->Kind) && !sheet.Levels.empty())
            FDataOf[band] = sheet.Levels.front().Data;
    return sheet;
}

std::vector<TReportRunner::TLevel> TReportRunner::ReadDetails(const TReportBand *band)
{
    std::vector<TLevel> details;
    TLevel next;
    for (TReportBand *inner : ReportChildren<TReportBand>(band))
        if (inner->Kind != TReportBand::Child)
            ReadLevelBand(inner, details, next);
    return details;
}

/// Headers wait for the rows that follow them, footers belong to those before them.
void TReportRunner::ReadLevelBand(TReportBand *band, std::vector<TLevel> &levels, TLevel &next)
{
    switch (band->Kind) {
    case TReportBand::GroupHeader:
        next.Groups.push_back({band, {}, nullptr, {}});
        return;
    case TReportBand::DataHeader:
        (next.Groups.empty() ? next.Titles : next.Groups.back().Titles) += band;
        return;
    case TReportBand::Data: {
        next.Data = band;
        next.Details = ReadDetails(band);
        QList<TReportBand *> around = next.Titles;
        for (const TGroup &group : next.Groups) {
            around += group.Titles + QList{group.Header};
            FSinceOf[group.Header] = group.Header;
        }
        for (const TReportBand *header : around + QList{band})
            FDataOf[header] = band;
        levels.push_back(std::exchange(next, {}));
        return;
    }
    default:
        break;
    }
    if (levels.empty())
        throw EReportError(QStringLiteral("Szablon wydruku: przed wstęgą %1 brakuje wstęgi danych.").arg(band->Name()));
    TLevel &level = levels.back();
    FDataOf[band] = level.Data;
    FSinceOf[band] = level.Data;
    if (band->Kind == TReportBand::NoData)
        level.NoData += band;
    else if (band->Kind == TReportBand::DataFooter)
        level.Footers += band;
    else
        for (auto group = level.Groups.rbegin(); group != level.Groups.rend(); ++group)
            if (!group->Footer) {
                group->Footer = band;
                FSinceOf[band] = group->Header;
                return;
            }
}

void TReportRunner::ReadTexts(const QObject *parent)
{
    for (const TReportObject *object : parent->findChildren<TReportObject *>()) {
        TPlan &plan = PlanOf(object);
        Read(plan.VisibleIf, object->VisibleIf, object);
        if (const auto *memo = qobject_cast<const TMemoView *>(object))
            Read(plan.Text, memo->Text, memo);
        for (auto &[condition, test] : plan.Conditions)
            Read(test, condition->Test, object);
    }
}

TReportRunner::TPlan &TReportRunner::PlanOf(const TReportObject *object)
{
    TPlan &plan = FPlans[object];
    if (plan.Children != object->children().size()) {
        plan.Children = object->children().size();
        plan.Views = ReportChildren<TReportView>(object);
        plan.Conditions.clear();
        for (const TLookCondition *condition : ReportChildren<TLookCondition>(object))
            plan.Conditions.emplace_back(condition, TReadExpression());
    }
    return plan;
}

const TReportExpression &TReportRunner::Read(TReadExpression &read, const QString &source, const TReportObject *context)
{
    if (read.Source != source) {
        const QScopedValueRollback reading(FReading, context);
        read = {source, TReportExpression(source, *this)};
    }
    return read.Expression;
}

const TReportText &TReportRunner::Read(TReadText &read, const QString &source, const TReportObject *context)
{
    if (read.Source != source) {
        const QScopedValueRollback reading(FReading, context);
        read = {source, TReportText(source, *this)};
    }
    return read.Text;
}

/// The band whose place decides what a total in an object covers.
const TReportBand *TReportRunner::BandOf(const QObject *object) const
{
    while (object && !FDataOf.contains(object))
        object = object->parent();
    return static_cast<const TReportBand *>(object);
}

int TReportRunner::AddTotal(const QString &function, const QStringList &arguments)
{
    QStringList rest = arguments;
    if (rest.constLast().isEmpty()) // COUNT()
        rest.last() = QStringLiteral("1");
    std::optional<TTotalScope> scope;
    if (rest.size() > 1 && (rest.constLast() == QLatin1String("1") || rest.constLast() == QLatin1String("2")))
        scope = rest.takeLast() == QLatin1String("1") ? TTotalScope::Page : TTotalScope::Report;

    const TReportBand *band = BandOf(FReading);
    const TReportBand *data = band ? FDataOf.value(band) : nullptr;
    if (const auto *named = FReport.Find<TReportBand>(rest.constLast());
        named && named->Kind == TReportBand::Data && (rest.size() > 1 || function == QLatin1String("COUNT"))) {
        data = named;
        rest.removeLast();
    }
    if (rest.size() > 1)
        return -1;
    if (!data)
        throw EReportError(QStringLiteral("Szablon wydruku nie mówi, których wierszy dotyczy %1(%2).")
                               .arg(function, arguments.join(u',')));
    if (FTotals.HasCounted())
        Tell(
            QStringLiteral("%1(%2) nie obejmuje wierszy wydrukowanych wcześniej.").arg(function, arguments.join(u',')));

    const TReportBand *since = band ? FSinceOf.value(band) : nullptr;
    if (!scope) {
        const bool ofPage = band && (band->Kind == TReportBand::PageHeader || band->Kind == TReportBand::PageFooter ||
                                     band->Kind == TReportBand::ColumnFooter);
        scope = since ? TTotalScope::Band : ofPage ? TTotalScope::Page : TTotalScope::Report;
    }
    return FTotals.Add(function, rest.value(0), data, *scope, since, *this);
}

// Values

void TReportRunner::Tell(const QString &problem)
{
    if (FPages.Problems.size() < MostProblems && !FPages.Problems.contains(problem))
        FPages.Problems += problem;
}

QVariant TReportRunner::FieldValue(const QString &dataSet, const QString &field)
{
    const TReportDataSet *found = FReport.FindDataSet(dataSet);
    if (!found)
        Tell(QStringLiteral("Szablon pyta o zestaw danych %1, którego nie ma.").arg(dataSet));
    else if (!found->HasField(field))
        Tell(QStringLiteral("Zestaw danych %1 nie ma pola %2.").arg(dataSet, field));
    else
        return found->Value(field);
    return {};
}

QString TReportRunner::FieldText(const QString &dataSet, const QString &field)
{
    const TReportDataSet *found = FReport.FindDataSet(dataSet);
    if (found && found->HasField(field))
        return found->DisplayText(field);
    FieldValue(dataSet, field);
    return QStringLiteral("[%1.%2]").arg(dataSet, field);
}

bool TReportRunner::NamedValue(const QString &name, QVariant &value)
{
    static const QHash<QString, std::function<QVariant(const TReportRunner &)>> own{
        {"line", [](const TReportRunner &r) { return r.FLevel ? r.FLevel->Line : 0; }},
        {"line#", [](const TReportRunner &r) { return r.FLevel ? r.FLevel->LineInAll : 0; }},
        {"page", [](const TReportRunner &r) { return r.FPages.NextNumber(); }},
        {"page#", [](const TReportRunner &r) { return r.FPages.PageCount() + 1; }},
        {"date", [](const TReportRunner &r) { return r.FStarted.date(); }},
        {"time", [](const TReportRunner &r) { return r.FStarted.time(); }},
        {"firstpage", [](const TReportRunner &r) { return r.FFirstPage; }},
        {"lastpage", [](const TReportRunner &r) { return r.FLastPage; }},
    };
    if (const auto found = own.constFind(name.toLower()); found != own.cend()) {
        value = (*found)(*this);
        return true;
    }
    if (FAsked.size() >= DeepestName)
        throw EReportError((FAsked.contains(name) ? QStringLiteral("Zmienna %1 jest zdefiniowana przez samą siebie.")
                                                  : QStringLiteral("Zmienna %1 jest zagnieżdżona zbyt głęboko."))
                               .arg(name));
    FAsked += name;
    const auto answered = qScopeGuard([this] { FAsked.removeLast(); });
    return AskFor(name, value);
}

/// The template's variables, the program and the script, in this order.
bool TReportRunner::AskFor(const QString &name, QVariant &value)
{
    const auto variable = std::find_if(FReport.Variables.cbegin(), FReport.Variables.cend(),
                                       [&name](const TReportVariable &v) { return v.Name == name; });
    const bool declared = variable != FReport.Variables.cend();
    if (declared && !variable->Value.isEmpty()) {
        value = Read(FVariables[name], variable->Value, nullptr).Value(*this);
        return true;
    }
    QVariant answer = QVariant::fromValue(TNobody());
    if (FReport.OnGetValue)
        FReport.OnGetValue(name, answer);
    if (answer.typeId() != qMetaTypeId<TNobody>()) {
        value = answer;
        return true;
    }
    if (declared && !variable->Default.isNull()) {
        value = variable->Default;
        return true;
    }
    if (name == QLatin1String("Title")) {
        value = FReport.Title;
        return true;
    }
    if (!FReport.Script.isEmpty() && (value = Script().Value(name)).isValid())
        return true;
    Tell(QStringLiteral("Nikt nie zna nazwy %1, o którą pyta szablon.").arg(name));
    return false;
}

bool TReportRunner::FindFunction(const QString &name, TExpression::TFunction &function)
{
    if (name.compare(QLatin1String("Format"), Qt::CaseInsensitive) == 0) {
        function = [this](const QVariantList &arguments) {
            TMemoView memo(nullptr);
            memo.Format = arguments.value(1).toString();
            return QVariant(FormatValue(memo, arguments.value(0)));
        };
        return true;
    }
    const auto declared = std::find_if(FReport.Functions().cbegin(), FReport.Functions().cend(),
                                       [&name](const QString &f) { return f.compare(name, Qt::CaseInsensitive) == 0; });
    if (declared != FReport.Functions().cend() && FReport.OnUserFunction) {
        function = [this, own = *declared](const QVariantList &arguments) {
            return FReport.OnUserFunction(own, arguments);
        };
        return true;
    }
    if (FReport.Script.isEmpty() || !Script().HasFunction(name))
        return false;
    function = [this, name](const QVariantList &arguments) { return Script().Call(name, arguments); };
    return true;
}

TReportScript &TReportRunner::Script()
{
    if (!FScript) {
        FScript = std::make_unique<TReportScript>(*this, FReport.Functions(),
                                                  std::chrono::milliseconds(FReport.ScriptMilliseconds));
        FScript->Start(FReport.Script); // it may ask for values, and they for the script
    }
    return *FScript;
}

// Walking through the data

void TReportRunner::RunSheet(TSheet &sheet)
{
    for (TReportBand *band : sheet.Titles)
        PrintBand(band);
    RunLevels(sheet.Levels, true);
    for (TReportBand *band : sheet.Summaries)
        PrintBand(band);
}

void TReportRunner::RunLevels(std::vector<TLevel> &levels, bool outermost)
{
    for (TLevel &level : levels)
        RunLevel(level, outermost);
}

void TReportRunner::RunLevel(TLevel &level, bool outermost)
{
    FLevel = &level;
    level.Line = 0;
    FTotals.Begin(level.Data);

    TReportDataSet *dataSet = nullptr;
    const std::vector<int> *rows = nullptr;
    bool any = level.Data->Rows > 0;
    if (!level.Data->DataSet.isEmpty()) {
        dataSet = FReport.FindDataSet(level.Data->DataSet);
        if (!dataSet && IsVisible(level.Data))
            Tell(QStringLiteral("Szablon pyta o zestaw danych %1, którego nie ma.").arg(level.Data->DataSet));
        else if (dataSet && !level.Data->Link.isEmpty())
            rows = &LinkedRows(level, *dataSet);
        any = dataSet && MoveTo(level, dataSet, rows, 0);
    }
    // Below a row without details stand no empty headings, but an empty list says what it would hold.
    if (!any && !outermost && level.NoData.isEmpty())
        return;

    if (any && dataSet && dataSet->OnFirst)
        dataSet->OnFirst();
    for (TReportBand *band : level.Titles)
        PrintHeader(band);
    const bool isTogether = std::any_of(level.Titles.cbegin(), level.Titles.cend(),
                                        [](const TReportBand *band) { return band->KeepTogether; });
    if (isTogether)
        ++FFlow.Locked;
    if (any)
        RunRows(level, dataSet, rows);
    else
        for (TReportBand *band : level.NoData)
            PrintBand(band);
    for (TReportBand *band : level.Footers)
        PrintBand(band);
    if (isTogether)
        Unlock();
    for (const TReportBand *band : level.Titles)
        CloseHeader(band);
    if (dataSet && dataSet->OnEof)
        dataSet->OnEof();
}

void TReportRunner::RunRows(TLevel &level, TReportDataSet *dataSet, const std::vector<int> *rows)
{
    OpenGroups(level, 0);
    for (int row = 0;; ++row) {
        PrintRow(level);
        FLevel = &level;
        if (!MoveTo(level, dataSet, rows, row + 1))
            break;
        const size_t changed = ChangedGroup(level);
        if (changed < level.Groups.size()) {
            // The footers of a group speak of its own rows.
            MoveTo(level, dataSet, rows, row);
            CloseGroups(level, changed);
            MoveTo(level, dataSet, rows, row + 1);
        }
        if (dataSet && dataSet->OnNext)
            dataSet->OnNext();
        OpenGroups(level, changed);
    }
    CloseGroups(level, 0);
    PrintLabels(level);
}

bool TReportRunner::MoveTo(const TLevel &level, TReportDataSet *dataSet, const std::vector<int> *rows, int row)
{
    if (!dataSet)
        return row < level.Data->Rows;
    if (!rows)
        return dataSet->MoveTo(row);
    return size_t(row) < rows->size() && dataSet->MoveTo((*rows)[row]);
}

/// Rows whose fields equal those of the rows above them, found in one walk through all of them.
const std::vector<int> &TReportRunner::LinkedRows(TLevel &level, TReportDataSet &dataSet)
{
    QStringList own, master;
    for (const QString &pair : level.Data->Link.split(u';', Qt::SkipEmptyParts)) {
        own += pair.section(u'=', 0, 0).trimmed();
        master += pair.section(u'=', 1).trimmed().remove(u'"');
    }
    const auto key = [](const QStringList &names, const std::function<QVariant(const QString &)> &value) {
        QString result;
        for (const QString &name : names)
            result += PlainText(value(name)) + KeySeparator;
        return result;
    };
    if (level.LinkedVersion != dataSet.Version() || level.LinkedRows.isEmpty()) {
        level.LinkedRows.clear();
        for (int row = 0; dataSet.MoveTo(row); ++row)
            level.LinkedRows[key(own, [&](const QString &name) { return FieldValue(dataSet.Name(), name); })].push_back(
                row);
        level.LinkedVersion = dataSet.Version();
    }
    return level.LinkedRows[key(
        master, [this](const QString &name) { return FieldValue(name.section(u'.', 0, 0), name.section(u'.', 1)); })];
}

QString TReportRunner::GroupValue(const TGroup &group)
{
    return PlainText(Read(PlanOf(group.Header).Other, group.Header->Condition, group.Header).Value(*this));
}

size_t TReportRunner::ChangedGroup(TLevel &level)
{
    size_t changed = 0;
    while (changed < level.Groups.size() && GroupValue(level.Groups[changed]) == level.Groups[changed].Value)
        ++changed;
    return changed;
}

void TReportRunner::OpenGroups(TLevel &level, size_t from)
{
    for (size_t i = from; i < level.Groups.size(); ++i) {
        TGroup &group = level.Groups[i];
        group.Value = GroupValue(group);
        level.Line = 0;
        FTotals.Begin(group.Header);
        PrintHeader(group.Header);
        if (group.Header->KeepTogether)
            ++FFlow.Locked;
        for (TReportBand *band : group.Titles)
            PrintHeader(band);
    }
}

void TReportRunner::CloseGroups(TLevel &level, size_t from)
{
    if (from < level.Groups.size())
        PrintLabels(level);
    for (size_t i = level.Groups.size(); i-- > from;) {
        const TGroup &group = level.Groups[i];
        if (group.Footer)
            PrintBand(group.Footer);
        if (group.Header->KeepTogether)
            Unlock();
        CloseHeader(group.Header);
        for (const TReportBand *band : group.Titles)
            CloseHeader(band);
    }
}

void TReportRunner::PrintRow(TLevel &level)
{
    TReportBand *data = level.Data;
    if (data->Columns > 1) {
        PrintLabel(level);
        return;
    }
    Announce(data);
    if (!IsVisible(data))
        return;
    if (const bool isRow = !data->DataSet.isEmpty(); isRow || !FollowsRow()) {
        Hold();
        FFlow.HoldsRow = isRow;
    }
    if (data->StartNewPage)
        StartNewPage(data);
    if (data->KeepTogether)
        ++FFlow.Locked;
    ++level.Line;
    ++level.LineInAll;
    FTotals.Count(data, *this);
    PrintShown(data);
    FTotals.Placed();
    // A row does not stay behind without the first of what belongs to it.
    FFlow.Holding = !level.Details.empty();
    RunLevels(level.Details, false);
    FFlow.Holding = false;
    if (data->KeepTogether)
        Unlock();
}
