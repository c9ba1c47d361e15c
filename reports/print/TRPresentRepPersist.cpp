#include "TRPresentRepPersist.h"

#include <QVariantList>

#include "TPresentAgent.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/reports/C_PrinterOper.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/forms/TApplication.h"
#include "platform/reports/TReportDataSet.h"

static const TSetting<bool> OffersAlternatives("Wydruki\\FR", "Alternatywne wydruki FR3", false);
static const TSetting<bool> OffersAlternativesInGroups("Wydruki\\FR", "Alternatywne wydruki FR3 w Grupach", false);
static const TSetting<bool> LooksForNewerTemplates("Wydruki\\FR", "Sprawdzaj nowsze wersje", false);
static const TSetting<QString> PrintOutputPath("Wydruki", "PrintOutputPath", "");
static const TSetting<bool> AlwaysUsesMailProgram("Mail", "Always_use_Mapi", false);
static const TSetting<bool> DeletesSentFiles("Mail", "Kasuj_tmp_powyslaniu", true);

static const char *const MailFolder = "Wydruki";

/// Rows under the name by which templates call them.
struct TRPresentRepPersist::TData
{
    explicit TData(const QString &name) : Report(name) {}

    std::map<int, std::unique_ptr<TClientDataSet>> Rows; // the presenter's own, by the section that brought them
    TDBReportDataSet Report;
};

TRPresentRepPersist::TRPresentRepPersist(QObject *owner) : QObject(owner), Collector(*this) {}

TRPresentRepPersist::~TRPresentRepPersist() = default;

// ---- What callers ask for

bool TRPresentRepPersist::PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell,
                                       const QString &params, const QVariant &optionA, const QVariant &optionB,
                                       TPresentMode mode)
{
    SetSubject(shell, {}, {}, {});
    return SetupPresent(scenario, params, optionA, optionB, mode) && Execute();
}

bool TRPresentRepPersist::PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params,
                                        const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    SetSubject(nullptr, objectKey, {}, {});
    return SetupPresent(scenario, params, optionA, optionB, mode) && Execute();
}

bool TRPresentRepPersist::PresentKey(const QString &scenario, const QVariant &secondKey, const QString &params,
                                     const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    SetSubject(nullptr, {}, secondKey, {});
    return SetupPresent(scenario, params, optionA, optionB, mode) && Execute();
}

bool TRPresentRepPersist::PresentText(const QString &scenario, const QString &text, const QString &params,
                                      const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    SetSubject(nullptr, {}, {}, text);
    return SetupPresent(scenario, params, optionA, optionB, mode) && Execute();
}

/// Nothing stays of the request before.
void TRPresentRepPersist::SetSubject(TPersistentDataSetBrowseShell *shell, const QVariant &objectKey,
                                     const QVariant &secondKey, const QString &text)
{
    SourceShell = shell;
    ObjectKey = objectKey;
    SecondKey = secondKey;
    TextArgument = text;
}

bool TRPresentRepPersist::SendByMail(const QString &scenario, const QString &objectKey)
{
    const QString what = scenario.isEmpty() ? Scenario : scenario;
    const QString key = objectKey.isEmpty() ? GetObjectKeyText() : objectKey;
    return !key.isEmpty() && PresentObject(what, key, {}, "NoDialog", {}, pmMail);
}

bool TRPresentRepPersist::SetupPresent(const QString &scenario, const QString &params, const QVariant &optionA,
                                       const QVariant &optionB, TPresentMode mode)
{
    Scenario = GroupKey = scenario;
    Params = TPrintParams(QString(params).replace(';', '\n'));
    DialogOptionA = optionA;
    DialogOptionB = optionB;
    PresentMode = mode;
    OutputBaseName.clear();
    return ResolveScenario();
}

bool TRPresentRepPersist::IsNoDialog() const
{
    return DialogOptionA == QVariant("NoDialog") || DialogOptionB == QVariant("NoDialog");
}

QString TRPresentRepPersist::GetObjectKeyText() const
{
    if (ObjectKey.isValid())
        return PlainText(ObjectKey);
    const TField *const key = SourceShell && SourceShell->HasRecords() ? SourceShell->FindField("GUID") : nullptr;
    return key ? key->AsString() : QString();
}

// ---- Which scenario

bool TRPresentRepPersist::ChooseFrom(const QList<TScenarioOffer> &offers, const QString &caption)
{
    QStringList names;
    int index = 0;
    for (const TScenarioOffer &offer : offers) {
        if (offer.GUID == Scenario)
            index = int(names.size());
        names += offer.Name;
    }
    if (offers.size() > 1)
        index = DBScreenApp->ChooseRadio(caption, names, index);
    if (index >= 0 && index < offers.size())
        Scenario = offers[index].GUID;
    return index >= 0;
}

bool TRPresentRepPersist::ChooseScenarioByType(const QString &family, int kind, int subKind)
{
    if (IsNoDialog() || !(OffersAlternatives() || Params.IsOn("WybierzWydruk")))
        return true;
    GroupKey = Scenario;
    const QList<TScenarioOffer> offers = KindScenarios(family, kind, subKind);
    // A document's only printout does not take the place of one that was asked for by name.
    if (family == DocumentFamily && offers.size() == 1 && !Scenario.isEmpty())
        return true;
    return ChooseFrom(offers, "Wybierz scenariusz");
}

bool TRPresentRepPersist::ChooseScenarioInGroup()
{
    if (Params.IsOn("WymusScenariusz")) {
        GroupKey = GetScenarioPresentGroup(Scenario);
        return true;
    }
    if (Scenario.isEmpty() || IsNoDialog() || !OffersAlternativesInGroups())
        return true;
    return ChooseFrom(GroupScenarios(Scenario), "Wybierz scenariusz z grupy");
}

// ---- The printed record

static const TSetting<bool> MailsThroughServer("", "SerwerMailSender", false);

bool TRPresentRepPersist::ServerSendsMail()
{
    return PrintStore && MailsThroughServer();
}

const IDBExtRecord *TRPresentRepPersist::PrintObject() const
{
    const auto *const own = dynamic_cast<const IDBExtRecord *>(SourceShell.data());
    return own ? own : &ExternalShell;
}

/// Presenters may decide it when they see the section.
void TRPresentRepPersist::SetBindObject(bool bind)
{
    FBindObject = bind;
    if (bind && FRunning)
        CurrentPrintObject = PrintObject();
}

// ---- A run

bool TRPresentRepPersist::Execute()
{
    if (!CanPresent())
        return false;
    const auto finish = qScopeGuard([this] { TApplication::Safely([this] { FinishPresent(); }); });
    ExternalShell.KeyValue = GetObjectKeyText();
    if (SourceShell)
        ExternalShell.TableName = SourceShell->GetMainTableName();
    const bool bound = FBindObject || PresentMode == pmToDB || ServerSendsMail();
    const QScopedValueRollback current(CurrentPrintObject, bound ? PrintObject() : nullptr);
    const QScopedValueRollback running(FRunning, true);
    const QScopedValueRollback asked(PresentMode); // mail and sections change it; the next record begins anew
    try {
        const bool mail = PresentMode == pmMail;
        if (mail && !PrepareMail())
            return false;
        return Run() && (!mail || SendMail());
    } catch (const EAbort &) {
        return false;
    }
}

bool TRPresentRepPersist::Run()
{
    FPresentState = psBuilding;
    if (!BuildCollector())
        return false;
    SetExportBaseNames();
    BeforePresent();
    Collector.RunNow = !Params.IsOn("OnlyPrepare") && !Params.IsOn("NoFinish");
    const int printed = GetPrintedCount();
    if (!OpenPresentData() || !Collector.Execute(PresentMode))
        return false;
    const bool written = !Collector.Files().isEmpty() || (Collector.RunNow && PresentMode == pmToDB);
    FPresentState = GetPrintedCount() > printed ? psPrinted : written ? psExported : psPrepared;
    return true;
}

/// Where the company has named no printer, the workstation's user may have chosen one for such printouts.
static void UseOperationPrinter(TPrintScenario &scenario)
{
    const auto isOpen = [](const TPrintSection &section) { return section.Printer.isEmpty(); };
    if (std::none_of(scenario.Sections.begin(), scenario.Sections.end(), isOpen))
        return;
    const QString operation =
        SqlWork->GetStringValue({"SELECT nazwa FROM rep_scenariusze WHERE GUID = ?", scenario.GUID});
    const QString printer = operation.isEmpty() ? QString() : GetOperationPrinter(operation);
    for (TPrintSection &section : scenario.Sections)
        if (isOpen(section))
            section.Printer = printer;
}

bool TRPresentRepPersist::BuildCollector()
{
    Collector.Items.clear();
    for (const auto &[name, data] : FData)
        data->Rows.clear();
    FAnswers.clear();
    FFinalStatements.clear();
    for (const auto &[name, mode] : {std::pair("PDF", pmPDF), {"HTML", pmHTML}}) {
        if (Params["PrintMode"] == QLatin1String(name)) {
            PresentMode = mode;
            ChooseOutput(Params, "Dok_");
        }
    }
    auto scenario = LoadScenario();
    if (!scenario)
        return false;
    if (PresentMode == pmPrint || PresentMode == pmPreview)
        UseOperationPrinter(*scenario);
    FMailSubject = scenario->MailSubject.size() > 1 ? scenario->MailSubject : scenario->Name;
    TPresentMode mode = PresentMode;
    return std::all_of(scenario->Sections.begin(), scenario->Sections.end(),
                       [&](const TPrintSection &section) { return AddSection(section, mode); });
}

/// Whoever described the printout has chosen the printer, at least the paper in it.
static bool HasOwnPrinter(const TFRCollectorItem &item)
{
    return !item.PrinterName.isEmpty() || item.Podajnik >= 0;
}

/// The section may send itself, and those after it, elsewhere.
bool TRPresentRepPersist::AddSection(const TPrintSection &section, TPresentMode &mode)
{
    if (section.FileName.isEmpty()) {
        OfferToRegisterTemplate(section.File);
        return false;
    }
    if (section.LookForNewer && LooksForNewerTemplates())
        UpdateTemplateFromNew(section.FileName);
    const QString file = FindReportFile(section.FileName, true, true);
    if (!QFile::exists(file))
        return false;
    OpenSectionData(section);

    for (const auto &[name, own] : {std::pair("PRINT", pmPrint), {"PREVIEW", pmPreview}, {"PDF", pmPDF}}) {
        if (PresentMode == pmPreview || section.Params["PrintMode"] != QLatin1String(name))
            continue;
        mode = own;
        if (own == pmPDF && OutputBaseName.isEmpty())
            ChooseOutput(section.Params, "FV_");
    }
    if (section.Params.IsOn("NoPrint"))
        return true;

    TFRCollectorItem item;
    item.FileName = file;
    item.Descr = section.Opis;
    item.Part = int(Collector.Items.size());
    item.Copies = section.Copies;
    item.PrintWithPrev = section.PrintWithPrev;
    item.PresentMode = mode;
    item.PrinterName = section.Printer;
    item.Podajnik = section.Podajnik - 1;
    item.Landscape = section.Landscape;
    // After a printer that was chosen beforehand nobody is asked for those of the other sections.
    item.ShowDialogBeforePrint = section.ShowDialog && !IsNoDialog() && !Params.IsOn("PrintWithNoDialogs") &&
                                 !HasOwnPrinter(item) &&
                                 std::none_of(Collector.Items.begin(), Collector.Items.end(), HasOwnPrinter);
    item.PageFooterAutoCreate =
        !section.Params.IsOn("NoStopka") && !section.Params.IsOn("NoFooter") && !section.Params.IsOn("X_NoFooter");
    if (const auto top = TDecimal::Parse(QString(section.Params["StopkaHeight"]).replace(',', '.')))
        item.PageFooterTop = top->ToDouble() * 10;
    item.LocalPageEnum = section.LocalPageEnum;
    item.Sekcja = section.Sekcja;
    item.RodzajObj = section.RodzajObj;
    item.Params = section.Params;
    Collector.Items.push_back(item);
    return true;
}

void TRPresentRepPersist::FinishPresent()
{
    for (const QString &statement : std::exchange(FFinalStatements, {}))
        SqlWork->ExecSQL(SectionStatement(statement));
}

// ---- Data

TClientDataSet &TRPresentRepPersist::OpenReportData(const QString &name, const TSqlText &sql)
{
    auto rows = SqlWork->OpenClientDataSet(sql);
    AddReportData(name, rows.get());
    return *(FData[name]->Rows[FSection] = std::move(rows));
}

void TRPresentRepPersist::AddReportData(const QString &name, TClientDataSet *rows)
{
    auto &data = FData[name];
    if (!data)
        data = std::make_unique<TData>(name);
    if (FSection == NoSection) // they go before those of sections
        data->Rows.clear();
    data->Report.SetDataSet(rows);
}

const TClientDataSet *TRPresentRepPersist::OpenCalls(const QStringList &names)
{
    const TClientDataSet *first = nullptr;
    for (int call = 0; call < names.size() && !Collector.Items.empty(); ++call) {
        const QString statement = Collector.Items.front().Params["CALL" + QString::number(call + 1)];
        if (statement.isEmpty())
            continue;
        const TClientDataSet &rows = OpenReportData(names[call], SectionStatement(statement));
        if (call == 0)
            first = &rows;
    }
    return first;
}

/// Sections may call their rows alike: each sees its own.
QList<TReportDataSet *> TRPresentRepPersist::ReportDataSets()
{
    const TFRCollectorItem *const item = Collector.GetCurrentItem();
    QList<TReportDataSet *> dataSets;
    for (const auto &[name, data] : FData) {
        const auto own = item ? data->Rows.find(item->Part) : data->Rows.end();
        if (own != data->Rows.end())
            data->Report.SetDataSet(own->second.get());
        dataSets += &data->Report;
    }
    return dataSets;
}

/// Values stand bare or between the quotes that the author of the statement wrote.
TSqlText TRPresentRepPersist::SectionStatement(const QString &text) const
{
    static const QRegularExpression gap(R"(%s\b|\[(?:cds:)?"?GUID"?\]|\[Scenario\]|#([^\s#'"`;]+)#)",
                                        QRegularExpression::CaseInsensitiveOption);
    TSqlText result;
    bool quoted = false;
    qsizetype from = 0;
    const auto take = [&](qsizetype to) {
        const QString piece = text.mid(from, to - from);
        quoted ^= piece.count(u'\'') % 2 == 1;
        result += TSqlText(piece);
    };
    for (auto found = gap.globalMatch(text); found.hasNext();) {
        const QRegularExpressionMatch match = found.next();
        const QString answer = match.captured(1);
        const bool isAnswered = !answer.isEmpty() && FAnswers.contains(answer);
        const bool isChosen = answer == u"ZAZNACZONE" && !isAnswered;
        if (!answer.isEmpty() && !isAnswered && !isChosen && answer != u"GUID")
            continue;
        take(match.capturedStart());
        from = match.capturedEnd();
        if (isChosen) {
            result += TSqlText::List(SourceShell ? SourceShell->ChosenKeys() : QVariantList{GetObjectKeyText()});
            continue;
        }
        const QVariant value = isAnswered ? FAnswers[answer]
                               : match.captured().contains("scenario", Qt::CaseInsensitive)
                                   ? QVariant(Scenario)
                                   : QVariant(GetObjectKeyText());
        result += quoted ? TSqlText(MySQLEscapeString(PlainText(value))) : TSqlText::Value(value);
    }
    take(text.size());
    return result;
}

/// The statements a section brings along, after the questions they need answered.
void TRPresentRepPersist::OpenSectionData(const TPrintSection &section)
{
    if (section.IpsGuid.isEmpty())
        return;
    const QScopedValueRollback current(FSection, int(Collector.Items.size()));
    FAnswers.insert(AskSectionParams(section.IpsGuid, SourceShell ? SourceShell->GetDataSet() : nullptr));
    const TSectionSQL sql = ReadSectionSQL(section.IpsGuid);
    bool opened = false;
    for (const QString name : {"UniversalOne", "UniversalTwo"}) {
        const QString which = section.Params[name + "_SQL"], own = section.Params[name + "_Name"];
        if (which.isEmpty())
            continue;
        OpenReportData(own.isEmpty() ? "frxDB" + name : own, SectionStatement(which == "SQL2" ? sql.Data : sql.Init));
        opened = true;
    }
    if (!opened) {
        SqlWork->ExecSQL(SectionStatement(sql.Init));
        if (!sql.Data.isEmpty())
            OpenReportData("frxDBUniversalOne", SectionStatement(sql.Data));
    }
    if (!sql.Final.isEmpty())
        FFinalStatements += sql.Final;
}

// ---- Files

void TRPresentRepPersist::SetExportBaseNames()
{
    if (OutputBaseName.isEmpty())
        return;
    for (TFRCollectorItem &item : Collector.Items)
        item.FrxExportBaseName = OutputBaseName;
}

/// A name that is one folder or file, whatever it holds.
static QString PlainName(QString name)
{
    static const QRegularExpression signs(R"([\\/:*?"<>|\x00-\x1f]|^\.+)");
    return name.replace(signs, "_");
}

/// "IREG" is the folder that the company has set. Names of the contractor make folders of their own in it.
QString TRPresentRepPersist::OutputFolder(const QString &path) const
{
    QString folder = path;
    if (folder == "IREG")
        folder = PrintOutputPath();
    folder.replace("%PROG_PATH%", QCoreApplication::applicationDirPath()).replace("%TEMP_PATH%", QDir::tempPath());
    folder.replace('\\', '/');
    if (folder.contains("[kontr")) {
        const QString key = GetObjectKeyText();
        const QVariantList contractor = SqlWork->GetRowValues(
            {"SELECT k.symbol, k.idn FROM opng o JOIN kontrah k ON k.GUID = o.kontrGUID WHERE o.GUID = ? UNION ALL "
             "SELECT k.symbol, k.idn FROM zmng z JOIN kontrah k ON k.GUID = z.kontrGUID WHERE z.GUID = ?",
             key, key});
        folder.replace("[kontrsymbol]", PlainName(contractor.value(0).toString()))
            .replace("[kontridn]", contractor.value(1).toString());
    }
    if (folder.isEmpty())
        folder = QDir::homePath();
    if (!QDir().mkpath(folder))
        throw EError(QString("Nie można utworzyć katalogu %1.").arg(folder));
    return folder;
}

void TRPresentRepPersist::ChooseOutput(const TPrintParams &params, const QString &prefix)
{
    QString name = params["ExportFilename"];
    if (name.isEmpty())
        name = params["PDFPrefix"];
    if (name.isEmpty())
        name = prefix + "[nrdokfin]";
    if (!params["OutputPath"].isEmpty()) {
        OutputBaseName = OutputFolder(params["OutputPath"]) + '/' + name.replace('/', '_');
        return;
    }
    const QString ending = PresentMode == pmHTML ? "html" : "pdf";
    name = Scenario + '.' + ending;
    if (!DBScreenApp->SaveFileDialog(name, ending, "*." + ending))
        throw EAbort();
    OutputBaseName = name;
}

// ---- Mail

bool TRPresentRepPersist::PrepareMail()
{
    if (!ApplicationMailSender && (!ServerSendsMail() || SourceShell))
        return false;
    ClearTempSubFolder(MailFolder);
    PresentMode = pmPDF;
    OutputBaseName = Params["OutputPath"].isEmpty() ? GetTempSubFolder(MailFolder) + "/Dokument"
                                                    : OutputFolder(Params["OutputPath"]) + "/Dokument";
    return true;
}

TMail TRPresentRepPersist::NewMail()
{
    return {.Subject = "[Nazwa_wydruku]"};
}

bool TRPresentRepPersist::SendMail()
{
    if (Collector.Files().isEmpty()) { // its sections went to the printer or to the screen
        DBScreenApp->ShowWarning("NIe znaleziono załączników :( ");
        return false;
    }
    // The server asks for no address. A printout of a list is not for whoever happens to be under its cursor.
    if (ServerSendsMail() && !SourceShell)
        return PrintStore->SendServerMail(*PrintObject(), Collector.Files());
    TMail mail = NewMail();
    mail.Attachments += Collector.Files();
    mail.Subject.replace("[Nazwa_wydruku]", FMailSubject);
    if (Params.IsOn("Seryjna")) { // without a window, unless somebody has no address
        if (mail.To.isEmpty() && mail.AddressSources.size() == 1)
            mail.To = {SqlWork->GetStringValue(
                {"SELECT _Mail_Address_Of(?, ?)", mail.AddressSources[0], mail.AddressSourceKind == u"F"})};
        mail.To.removeAll(QString());
        mail.AccountOfSeries = &PresentAgent.AccountOfSeries;
    }
    mail.EditMessage |= Params.IsOn("UseMapi") || AlwaysUsesMailProgram();
    const auto after = qScopeGuard([] {
        if (DeletesSentFiles())
            ClearTempSubFolder(MailFolder);
    });
    return ApplicationMailSender->SendDirect(mail);
}
