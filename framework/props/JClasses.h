#pragma once

#include <QStringList>

#include <exception>

#include "platform/forms/TModalResult.h"

class QDate;
class QIcon;
class QMenu;
class QObject;
class TDataSet;
class TDecimal;

class IApplicationSupport;
class IDBScreenApplication;
class IEventLog;
class IStatementWait;
class IUser;
class TAppLanguagesPersist;
class TDProfile;

// The services that all code shares. Who provides one sets its variable and clears it at the end; while it is null the
// commands that need it are hidden.

extern IDBScreenApplication *DBScreenApp;  // talks to the user
extern IApplicationSupport *AppSupport;    // facts about the program, error reports
extern IUser *User;                        // who is logged in and what he may do
extern TDProfile *ProfileStore;            // settings and layouts of the logged-in user
extern IEventLog *EventLog;                // what users did
extern TAppLanguagesPersist *AppLanguages; // translations of texts; never null

/// Kinds of message: which buttons and icon it has.
enum TMessageKind {
    mkInfo = 0,
    mkYesNo = 1,
    mkYesNoCancel = 2,
    mkRetry = 3,
    mkError = 4,
    mkErrorYesNo = 5,
    mkSeenOrTicked = 6, // which rows are meant: mrYes those in sight, mrNo the ticked ones
    mkWarning = 7,
    mkGoOn = 8, // whether to do what its command says: an Enter right behind that is the answer
    mkOffer = 9 // to do one thing more behind a save: whoever goes on with his next command declines it
};

/// What the progress window says it is doing, by its picture.
enum TAnimationKind {
    akFindFolder,
    akFindFile,
    akFindComputer,
    akCopyFiles,
    akCopyFile,
    akRecycleFile,  // removing records
    akEmptyRecycle, // bringing removed records back
    akDeleteFile,
    akPack,
    akCheckUser,
    akSendCheck,
    akSendNews,
    akStopwatch
};

/// Every message, question and small dialog of the program. Dialogs answer true for OK and write their value back only
/// then. Texts may have several lines.
class IDBScreenApplication
{
public:
    virtual ~IDBScreenApplication() = default;

    // Messages and questions. A rule answers with what is to be told; an empty text is not shown.
    virtual void ShowMessage(const QString &text) = 0;
    virtual void ShowInfo(const QString &text) = 0;
    virtual void ShowWarning(const QString &text) = 0;
    virtual void ShowError(const QString &text) = 0;
    /// With a button that opens the online help page of the topic.
    virtual void ShowHelpMessage(const QString &text, const QString &topic, TMessageKind kind = mkInfo) = 0;
    virtual bool AskYesNo(const QString &text, bool defaultYes = true) = 0;
    /// Before a save: asks only if there are lines of what colleagues have done meanwhile ("rozliczono").
    bool AskDespite(const QString &done, const QString &lines);
    virtual TModalResult MessageBoxKind(const QString &text, const QString &detail, TMessageKind kind) = 0;
    /// What went wrong, where and during what: the given error or the one being handled.
    virtual void ShowErrorReport(const QString &text, const std::exception *error = nullptr) = 0;
    /// Told in error reports: what the program is doing (an empty text keeps the former one) and the module that does
    /// it.
    virtual void SetProcessInfo(const QString &text, QObject *module) = 0;
    virtual void ClearProcessModule() = 0;

    // Texts to read
    virtual void ShowStrings(const QString &caption, const QStringList &lines) = 0;
    virtual void ShowText(const QString &caption, const QString &text) = 0;
    virtual void ShowHTML(const QString &caption, const QString &body) = 0;

    // One value
    virtual bool InputQuery(const QString &caption, const QString &prompt, QString &text) = 0;
    virtual bool EditString(QString &text, const QString &caption, bool hidden = false) = 0;
    virtual bool EditInteger(int &value, const QString &caption, const QString &hint = {}) = 0;
    virtual bool EditFloat(TDecimal &value, const QString &caption = {}) = 0;
    virtual bool EditDate(const QString &caption, QDate &date, bool calendar = true) = 0;
    /// One that lies ahead.
    virtual bool EditPlannedDate(const QString &caption, QDate &date) = 0;
    /// 1 to 12.
    virtual bool EditMonth(int &month, const QString &caption) = 0;
    /// The first day of the chosen month; of the chosen year.
    virtual bool ChooseYearMonth(QDate &date, const QString &caption, QDate initial) = 0;
    virtual bool ChooseYear(QDate &date, const QString &caption, QDate initial) = 0;
    virtual bool EditMemo(QString &text, const QString &caption = {}) = 0;
    virtual bool EditComboBox(const QString &caption, QString &text, const QStringList &items) = 0;
    /// Lines "name=value"; the names can be changed and lines added only when asked for.
    virtual bool EditValueList(QString &text, const QString &caption, bool editNames = false,
                               const QStringList &titles = {}) = 0;

    // Choices. The index chosen, -1 when there was none. What comes only now and then proposes none either: the Enter
    // of somebody who doesn't expect it would take that.
    virtual int ChooseRadio(const QString &caption, const QStringList &items, int index = 0) = 0;
    /// Lines "name=value": shows the values, gives the name chosen, "-1" for none.
    virtual int ChooseRadioValues(const QString &caption, const QString &lines, QString &name) = 0;
    /// The items that value holds are checked at first.
    virtual bool ChooseCheckList(QStringList &value, const QStringList &items, const QString &caption) = 0;
    /// Has the user choose from a menu with its sub-menus: gives the data of the action chosen.
    virtual bool ChooseReportFromMenu(int &tag, QMenu *menu, const QString &caption, const QIcon &icon) = 0;
    /// Has the user choose among entries "caption=picture" with ";" between them: gives the position chosen.
    virtual bool ChooseReportFromList(int &tag, const QString &items, const QString &caption, const QIcon &icon) = 0;

    // Files and programs. A filter is written "Pliki tekstowe|*.txt|Wszystkie pliki|*.*".
    virtual bool OpenFileDialog(QString &fileName, const QString &extension, const QString &filter) = 0;
    virtual bool SaveFileDialog(QString &fileName, const QString &extension, const QString &filter) = 0;
    /// The program's exit code, -1 when it could not be started. The windows stay alive meanwhile.
    virtual int RunAndWait(const QString &program, const QStringList &arguments, const QString &folder = {}) = 0;
    /// A file or an address in the program the desktop has for it.
    virtual bool ShellOpen(const QString &target) = 0;

    // The small progress window. Without one, all but Start, Wait and Show do nothing.
    virtual void ProgressShow() = 0;
    virtual void ProgressStart(TAnimationKind kind, const QString &title) = 0;
    /// Without a bar.
    virtual void ProgressWait(const QString &title) = 0;
    virtual void ProgressEnd() = 0;
    virtual void ProgressSetRange(int minimum, int maximum) = 0;
    virtual void ProgressSetPosition(int position, const QString &text) = 0;
    virtual void ProgressStepBy(int amount, const QString &text) = 0;
    virtual void ProgressText(const QString &text) = 0;
    virtual void ProgressShowBar(bool visible) = 0;
    virtual void ProgressSetCancelVisible(bool visible) = 0;
    virtual bool ProgressCancelled() const = 0;
    virtual void ProgressSetCancelled(bool cancelled) = 0;
    /// For long work to call between its steps: windows are painted, and the progress window takes input. Timers rest.
    virtual void ProcessMessages() = 0;
    /// Shows the progress window while a connection waits for its server.
    virtual IStatementWait *StatementWait() = 0;
};

/// What the program says about itself on printouts and in error reports.
class IApplicationSupport
{
public:
    virtual ~IApplicationSupport() = default;

    virtual QString GetTitle() const = 0;
    /// The foot of printouts: program, company, version; with the time when asked for.
    virtual QString GetPrintedByText(bool withDate, const QString &extra) const = 0;
    virtual QString GetDiagnosticReport() const = 0;
    /// Whether reports can be sent from here at all; the button for it is hidden otherwise.
    virtual bool CanSendErrorReport() const = 0;
    virtual bool SendErrorReport(const QString &report, const QString &title) = 0;
    /// 0 the address, 1 the host's name, 2 both.
    virtual QString GetHostInfo(int kind) const = 0;
    virtual void Terminate() = 0;
};

/// Translations of texts into the languages of customers. This one knows none and gives texts back as they are; the
/// classes that store translations derive from it.
class TAppLanguagesPersist
{
public:
    virtual ~TAppLanguagesPersist() = default;

    QString SourceLanguage = QStringLiteral("pl");
    QString TargetLanguage = QStringLiteral("pl");

    /// An empty language is the target language. Kind is the category of the text, 0 the general one, in which a text
    /// is also looked for when its own category lacks it.
    bool TryTranslate(const QString &text, const QString &language, int kind, QString &result);
    QString TranslateOrKeep(const QString &text, const QString &language = {}, int kind = 0);
    void StoreTranslation(const QString &text, const QString &language, int kind, const QString &translation);

    /// The active languages and the stored translations; null without storage.
    virtual TDataSet *GetLanguages() { return nullptr; }
    virtual TDataSet *GetDataSet() { return nullptr; }

protected:
    virtual bool HasTranslation(const QString &, const QString &, int) { return false; }
    virtual QString GetTranslation(const QString &, const QString &, int) { return {}; }
    virtual void UpdateTranslation(const QString &, const QString &, int, const QString &) {}
    virtual void InsertTranslation(const QString &, const QString &, int, const QString &) {}
};

// Print actions: 1 prints, 2 shows the preview, 4 mails.
int PrintKindToReportMode(int kind);

/// Address of the server with the help pages, set at start from the installation's settings. Help is hidden without.
extern QString HelpServer;
/// Opens the help page of a topic; false without a help server.
bool OpenHelpWikiPage(const QString &title);
