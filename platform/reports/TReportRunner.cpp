#include "TReportRunner.h"

#include <QVariantList>

#include "EReportError.h"
#include "PagePainter.h"
#include "TReportScript.h"
#include "platform/data/Formats.h"

namespace {

constexpr double Hair = 0.05;          // lengths that differ by less are equal
constexpr double LeastRoom = ReportCm; // for the contents of a page
constexpr int ProgressMilliseconds = 50;
constexpr int MostProblems = 100;
constexpr int DeepestName = 25;
constexpr QChar KeySeparator = u'\x1f';

/// What a value is before somebody answers: no answer is not the same as an empty one.
struct TNobody
{
};

QList<TReportBand *> ChildBands(const TReportBand *band)
{
    QList<TReportBand *> bands = ReportChildren<TReportBand>(band);
    bands.removeIf([](const TReportBand *inner) { return inner->Kind != TReportBand::Child; });
    return bands;
}

double HeightOf(const QList<TReportBand *> &bands)
{
    double height = 0;
    for (const TReportBand *band : bands)
        if (band->Visible)
            height += band->Height + HeightOf(ChildBands(band));
    return height;
}

bool IsInSubreport(const QObject *object)
{
    while (object && !qobject_cast<const TSubreportView *>(object))
        object = object->parent();
    return object != nullptr;
}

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

void TReportRunner::RunPage(TReportPage *page, bool last)
{
    FPage = page;
    FSheet = &FSheets.at(page);
    FHeaders.clear();

    FScale = ScaleOf(*page);
    StartPage();
    if (FFlow.Width < LeastRoom || FFlow.Bottom - FFlow.Top < LeastRoom)
        throw EReportError(QStringLiteral("Na kartce %1 × %2 mm marginesy, nagłówki i stopki nie zostawiają miejsca na "
                                          "treść wydruku.")
                               .arg(page->PaperWidth)
                               .arg(page->PaperHeight));
    RunSheet(*FSheet);
    FTotals.Settle();
    FinishPage(last);
}

/// Contents wider than the sheet get smaller: columns beyond its edge would be lost.
double TReportRunner::ScaleOf(const TReportPage &page)
{
    double widest = 0;
    for (const TReportView *view : page.findChildren<TReportView *>())
        if (view->Visible && !IsInSubreport(view->parent()))
            widest = std::max(widest, view->Right());
    const double room = (page.PaperWidth - page.LeftMargin - page.RightMargin) * ReportMm;
    const double edge = (page.PaperWidth - page.LeftMargin) * ReportMm;
    return widest > edge && room > 0 ? room / widest : 1;
}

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
        if (!dataSet)
            Tell(QStringLiteral("Szablon pyta o zestaw danych %1, którego nie ma.").arg(level.Data->DataSet));
        else if (!level.Data->Link.isEmpty())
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
    Hold();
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

// Bands and pages

void TReportRunner::PrintBand(TReportBand *band)
{
    Announce(band);
    if (!IsVisible(band))
        return;
    if (band->StartNewPage)
        StartNewPage(band);
    PrintShown(band);
}

void TReportRunner::PrintShown(TReportBand *band)
{
    Place(Compose(band), band->AtBottom);
    ++FBandNumber;
    for (TReportBand *child : ChildBands(band))
        PrintBand(child);
    if (FReport.OnAfterPrint)
        FReport.OnAfterPrint(*band);
}

/// The first row and the first group go on where the page stands.
void TReportRunner::StartNewPage(const TReportBand *band)
{
    const bool repeats = band->Kind == TReportBand::Data || band->Kind == TReportBand::GroupHeader;
    const bool first = repeats && !std::exchange(FBegun[band], true);
    if (first || !FFlow.Paged || FFlow.Y <= FFlow.Top + Hair)
        return;
    BreakOverflow();
    Hold(true);
    BreakPage(band->ResetPageNumbers);
}

void TReportRunner::PrintHeader(TReportBand *band)
{
    Hold();
    const int number = FBandNumber;
    PrintBand(band);
    FFlow.Holding = true;
    if (band->Repeat && FFlow.Paged)
        FHeaders += {band, number};
}

void TReportRunner::CloseHeader(const TReportBand *band)
{
    for (TOpenHeader &header : FHeaders)
        if (header.Band == band && header.Closed < 0)
            header.Closed = FBandNumber;
}

/// Puts a row beside the one before it.
void TReportRunner::PrintLabel(TLevel &level)
{
    TReportBand *data = level.Data;
    Announce(data);
    if (!IsVisible(data))
        return;
    ++level.Line;
    ++level.LineInAll;
    FTotals.Count(data, *this);
    TBlock label = Compose(data);
    const double width = data->ColumnWidth > 0 ? data->ColumnWidth
                                               : (FFlow.Width - (data->Columns - 1) * data->ColumnGap) / data->Columns;
    for (TPageItem &item : label.Items) {
        item.X += float(level.Column * (width + data->ColumnGap));
        level.Labels.Items.push_back(std::move(item));
    }
    level.Labels.Height = std::max(level.Labels.Height, label.Height);
    if (++level.Column == data->Columns)
        PrintLabels(level);
}

void TReportRunner::PrintLabels(TLevel &level)
{
    if (level.Column == 0)
        return;
    Hold();
    Place(std::exchange(level.Labels, {}), false);
    FTotals.Placed();
    level.Column = 0;
    ++FBandNumber;
    FFlow.Holding = false;
}

/// From here on bands are new ones: if the next does not fit, those before it stay on the page.
void TReportRunner::Hold(bool always)
{
    if (!FFlow.Paged || (!always && FFlow.Holding))
        return;
    if (!always && FFlow.IsLocked()) {
        FFlow.Breaks.push_back({FFlow.Items.size(), FFlow.Y, FBandNumber, FTotals.Divide()});
        return;
    }
    FTotals.Settle();
    FFlow.Breaks.clear();
    FFlow.HeldItems = FFlow.Items.size();
    FFlow.HeldY = FFlow.Y;
    FFlow.HeldFrom = FBandNumber;
    FHeaders.removeIf([](const TOpenHeader &header) { return header.Closed >= 0; });
}

void TReportRunner::Unlock()
{
    const bool wasLocked = FFlow.IsLocked();
    --FFlow.Locked;
    FFlow.Broken = std::min(FFlow.Broken, FFlow.Locked);
    if (wasLocked && !FFlow.IsLocked())
        BreakOverflow();
}

/// What was kept together is complete: it moves to the next page.
void TReportRunner::BreakOverflow()
{
    if (!FFlow.Paged || FFlow.Y <= FFlow.Bottom + Hair)
        return;
    BreakPage();
    if (FFlow.Y > FFlow.Bottom + Hair) // headers are repeated there
        BreakLocked();
}

/// What should be kept together is longer than a page: it is broken like everything else.
void TReportRunner::BreakLocked()
{
    FFlow.Broken = FFlow.Locked;
    for (;;) {
        const auto last = std::find_if(FFlow.Breaks.rbegin(), FFlow.Breaks.rend(), [this](const TBreak &place) {
            return place.Y > FFlow.Top + Hair && place.Y <= FFlow.Bottom + Hair;
        });
        if (last == FFlow.Breaks.rend())
            return;
        const TBreak place = *last;
        FFlow.HeldItems = place.Items;
        FFlow.HeldY = place.Y;
        FFlow.HeldFrom = place.From;
        FTotals.Settle(place.Rows);
        FFlow.Breaks.erase(FFlow.Breaks.begin(), last.base());
        for (TBreak &later : FFlow.Breaks)
            later.Rows -= place.Rows;
        if (FFlow.Y <= FFlow.Bottom + Hair)
            return;
        BreakPage();
    }
}

void TReportRunner::Place(TBlock block, bool atBottom)
{
    const auto fits = [&] { return !FFlow.Paged || FFlow.Y + block.Height <= FFlow.Bottom + Hair; };
    const auto atTop = [&] { return FFlow.Y <= FFlow.Top + Hair; };
    if (!fits() && FFlow.IsLocked()) {
        if (FFlow.HeldY > FFlow.Top + Hair && FFlow.Y + block.Height - FFlow.HeldY <= FFlow.Bottom - FFlow.Top)
            return Append(block);
        BreakLocked();
    }
    if (!fits() && !atTop())
        BreakPage();
    if (!fits() && !atTop()) { // those that moved along leave too little room
        Hold(true);
        BreakPage();
    }
    while (!fits()) {
        if (!std::isfinite(block.Height) || FFlow.Bottom - FFlow.Y < LeastRoom)
            throw EReportError(QStringLiteral("Wstęga nie mieści się na żadnej stronie: jest za wysoka albo powtarzane "
                                              "nagłówki nie zostawiają jej miejsca."));
        TBlock part = SplitOff(block, FFlow.Bottom - FFlow.Y);
        Append(part);
        Hold(true);
        BreakPage();
    }
    if (atBottom && FFlow.Paged)
        FFlow.Y = std::max(FFlow.Y, FFlow.Bottom - block.Height);
    Append(block);
}

void TReportRunner::Append(TBlock &block)
{
    for (TPageItem &item : block.Items) {
        item.X += float(FFlow.Left);
        item.Y += float(FFlow.Y);
        FFlow.Items.push_back(std::move(item));
    }
    FFlow.Y += block.Height;
}

/// Bands at the edges of pages: their totals know nothing of rows that go to the next page.
void TReportRunner::AppendAll(const QList<TReportBand *> &bands)
{
    const QScopedValueRollback edge(FAtPageEdge, true);
    for (TReportBand *band : bands) {
        Announce(band);
        if (!IsVisible(band))
            continue;
        TBlock block = Compose(band);
        Append(block);
        AppendAll(ChildBands(band));
        if (FReport.OnAfterPrint)
            FReport.OnAfterPrint(*band);
    }
}

void TReportRunner::BreakPage(bool newNumbers)
{
    // Held bands that began at the top of the page would not fit on the next one either.
    if (FFlow.HeldY <= FFlow.Top + Hair)
        Hold(true);
    TFlow old = std::move(FFlow);
    const auto held = old.Items.begin() + qsizetype(old.HeldItems);
    FFlow.Items.assign(std::make_move_iterator(old.Items.begin()), std::make_move_iterator(held));
    FFlow.Y = old.HeldY;
    FinishPage(false);
    if (newNumbers)
        FPages.BeginDocument();
    StartPage();

    const QList<TOpenHeader> headers = FHeaders;
    for (const TOpenHeader &header : headers)
        if (header.Number < old.HeldFrom && (header.Closed < 0 || header.Closed > old.HeldFrom))
            AppendAll({header.Band});
    FFlow.Top = FFlow.Y;
    FFlow.HeldItems = FFlow.Items.size();
    FFlow.HeldY = FFlow.Y;
    FFlow.HeldFrom = old.HeldFrom;
    FFlow.Holding = old.Holding;
    FFlow.Locked = old.Locked;
    FFlow.Broken = old.Broken;
    const float down = float(FFlow.Y - old.HeldY);
    for (const TBreak &place : old.Breaks)
        FFlow.Breaks.push_back(
            {place.Items - old.HeldItems + FFlow.HeldItems, place.Y + double(down), place.From, place.Rows});
    for (auto item = held; item != old.Items.end(); ++item) {
        item->Y += down;
        FFlow.Items.push_back(std::move(*item));
    }
    FFlow.Y += old.Y - old.HeldY;
}

void TReportRunner::StartPage()
{
    const double unit = ReportMm / FScale;
    FFirstPage = FPages.NextNumber() == 1;
    FFlow = {};
    FFlow.Paged = true;
    FFlow.Left = FPage->LeftMargin * unit;
    FFlow.Width = (FPage->PaperWidth - FPage->LeftMargin - FPage->RightMargin) * unit;
    FFlow.Y = FPage->TopMargin * unit;
    FFlow.Bottom =
        (FPage->PaperHeight - FPage->BottomMargin) * unit - HeightOf(FSheet->ColumnFooters) - HeightOf(FSheet->Footers);
    AppendAll(FSheet->Headers);
    FFlow.Top = FFlow.HeldY = FFlow.Y;
    FFlow.HeldItems = FFlow.Items.size();
}

void TReportRunner::FinishPage(bool last)
{
    {
        const QScopedValueRollback ends(FPageEnds, true);
        const QScopedValueRollback end(FLastPage, last);
        for (TReportBand *band : FSheet->ColumnFooters) {
            if (band->AtBottom)
                FFlow.Y = std::max(FFlow.Y, FFlow.Bottom);
            AppendAll({band});
        }
        FFlow.Y = (FPage->PaperHeight - FPage->BottomMargin) * ReportMm / FScale - HeightOf(FSheet->Footers);
        AppendAll(FSheet->Footers);
    }
    TPreparedPage page;
    page.Width = float(FPage->PaperWidth * ReportMm);
    page.Height = float(FPage->PaperHeight * ReportMm);
    page.Scale = float(FScale);
    page.Bin = FPage->Bin;
    page.Items = std::move(FFlow.Items);
    FPages.AddPage(page);
    FTotals.BeginPage();

    const bool first = FPages.PageCount() == 1;
    if (!FReport.OnProgress || (!first && FSinceProgress.elapsed() < ProgressMilliseconds))
        return;
    if (!FReport.OnProgress(FPages.PageCount()))
        throw EAbort();
    FSinceProgress.restart();
}

/// Takes what fits into a height off a block that is higher than a page. Texts are cut between lines, everything else
/// stays whole if it can.
TReportRunner::TBlock TReportRunner::SplitOff(TBlock &block, double height) const
{
    const auto lengthWithin = [this](const TPageItem &item, double cut) {
        return TTypesetter::LengthThatFits(FPages.Look(item.Look), item.Text, item.Width, cut - item.Y);
    };
    const auto divides = [&](const TPageItem &item, double cut) {
        return item.Kind == TPageItem::TKind::Line ||
               (item.Kind == TPageItem::TKind::Text && (item.Text.isEmpty() || lengthWithin(item, cut) > 0));
    };
    double cut = height;
    for (bool moved = true; std::exchange(moved, false);)
        for (const TPageItem &item : block.Items)
            if (item.Y > Hair && item.Y < cut && item.Bottom() > cut + Hair && !divides(item, cut)) {
                cut = item.Y;
                moved = true;
            }

    TBlock part{{}, height};
    std::vector<TPageItem> rest;
    double restHeight = block.Height - cut;
    for (TPageItem &item : block.Items) {
        if (item.Y >= cut) {
            item.Y -= float(cut);
            rest.push_back(std::move(item));
            continue;
        }
        if (item.Bottom() > cut + Hair) {
            const bool divided = divides(item, cut);
            const qsizetype length = item.Kind == TPageItem::TKind::Text ? lengthWithin(item, cut) : 0;
            TPageItem below = item;
            item.Height = float(cut) - item.Y;
            if (item.Kind == TPageItem::TKind::Picture)
                item.Width *= item.Height / below.Height;
            if (divided) {
                below.Y = 0;
                below.Height -= item.Height;
                if (length > 0) {
                    below.Text = item.Text.mid(length);
                    item.Text = item.Text.left(length).trimmed();
                    const double needed =
                        TTypesetter::Measure(FPages.Look(below.Look), below.Text, below.Width).height();
                    below.Height = std::max(below.Height, float(needed));
                    restHeight = std::max(restHeight, needed);
                }
                rest.push_back(std::move(below));
            }
        }
        part.Items.push_back(std::move(item));
    }
    block.Items = std::move(rest);
    block.Height = restHeight;
    return part;
}
