#include "TReport.h"

#include "EReportError.h"
#include "ReportTemplate.h"
#include "TReportRunner.h"

/// A printout is made of several templates: what goes wrong tells in which.
template <class F>
static auto InTemplate(const QString &fileName, F &&work)
{
    try {
        return work();
    } catch (const EReportError &error) {
        if (fileName.isEmpty())
            throw;
        throw EReportError(QStringLiteral("%1\n%2").arg(QDir::toNativeSeparators(fileName), error.Message()));
    }
}

TReport::TReport(QObject *owner) : QObject(owner), FPages(std::make_shared<TPreparedPages>()) {}

TReport::~TReport() = default;

void TReport::LoadFromFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EReportError(
            QStringLiteral("Nie można otworzyć szablonu wydruku %1: %2").arg(fileName, file.errorString()));
    InTemplate(fileName, [&] { Load(file.readAll(), QFileInfo(fileName).path()); });
    FFileName = fileName;
}

void TReport::Load(const QByteArray &xml, const QString &folder)
{
    TReport read;
    ReadTemplate(xml, folder, read);
    Clear();
    for (TReportPage *page : read.Sheets())
        page->setParent(this);
    Title = read.Title;
    Version = read.Version;
    Script = read.Script;
    Styles = read.Styles;
    Variables = read.Variables;
}

void TReport::Clear()
{
    qDeleteAll(Sheets());
    FFileName.clear();
    Version.clear();
    Script.clear();
    Styles = {};
    Variables.clear();
}

void TReport::AddDataSet(TReportDataSet *dataSet)
{
    FDataSets.removeAll(dataSet);
    FDataSets.prepend(dataSet);
}

TReportDataSet *TReport::FindDataSet(const QString &name) const
{
    for (const QPointer<TReportDataSet> &dataSet : FDataSets)
        if (dataSet && dataSet->Name() == name)
            return dataSet;
    return nullptr;
}

void TReport::AddFunction(const QString &declaration)
{
    const QString call = declaration.section(u'(', 0, 0).trimmed();
    const QString name = call.section(u' ', -1);
    if (!FFunctions.contains(name, Qt::CaseInsensitive))
        FFunctions += name;
}

void TReport::Prepare(bool append)
{
    if (FRunner)
        throw EReportError(QStringLiteral("Ten wydruk jest właśnie przygotowywany."));
    if (!append)
        FPages = std::make_shared<TPreparedPages>();
    if (FPages->Title.isEmpty()) // what is appended goes along with the first
        FPages->Title = Title;
    TReportRunner runner(*this, *FPages);
    const auto finish = qScopeGuard([this] {
        FRunner = nullptr;
        FPages->Complete();
    });
    FRunner = &runner;
    InTemplate(FFileName, [&] { runner.Run(); });
}
