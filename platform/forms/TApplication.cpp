#include "TApplication.h"

#include <QLibraryInfo>
#include <QMenuBar>
#include <QStandardPaths>
#include <QToolTip>
#include <QTranslator>

#include <clocale>
#include <langinfo.h>
#include <malloc.h>

#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"

#include "Colours.h"
#include "Mnemonics.h"
#include "PressedCell.h"
#include "TDBGridMT.h"
#include "TFieldNote.h"
#include "TFormView.h"
#include "TSwiftHands.h"
#include "TTypeStyle.h"

std::function<void(const std::exception &)> TApplication::ShowError;

/// Qt takes the key for the page that browsers begin with.
class TKeyNames : public QTranslator
{
public:
    using QTranslator::QTranslator;
    bool isEmpty() const override { return false; }
    QString translate(const char *context, const char *text, const char *, int) const override
    {
        return qstrcmp(context, "QShortcut") == 0 && qstrcmp(text, "Home") == 0 ? QStringLiteral("Home") : QString();
    }
};

static void SpeakPolish()
{
    QLocale::setDefault(QLocale(QLocale::Polish, QLocale::Poland));
    const QString folder = QLibraryInfo::path(QLibraryInfo::TranslationsPath);
    for (const char *part : {"qtbase", "qt_help"}) {
        auto *const texts = new QTranslator(qApp);
        if (texts->load(QLocale(), QString::fromLatin1(part), QStringLiteral("_"), folder))
            QCoreApplication::installTranslator(texts);
    }
    QCoreApplication::installTranslator(new TKeyNames(qApp));
}

/// Database drivers and other libraries take our texts, which are UTF-8, for those of the session. Some sessions have
/// no language at all, and Polish letters would reach the other side as different ones.
static void SpeakUtf8()
{
    if (qstrcmp(nl_langinfo(CODESET), "UTF-8") == 0)
        return;
    qputenv("LC_ALL", "C.UTF-8");
    setlocale(LC_CTYPE, "");
}

/// Light or dark as the windows are. Some desktops name no folders for icons.
static void ChooseIcons()
{
    QStringList folders = QIcon::themeSearchPaths();
    for (const QString &data : QStandardPaths::standardLocations(QStandardPaths::GenericDataLocation))
        if (const QString icons = data + QStringLiteral("/icons"); !folders.contains(icons))
            folders += icons;
    QIcon::setThemeSearchPaths(folders);
    QIcon::setThemeName(IsDark(QGuiApplication::palette()) ? QStringLiteral("breeze-dark") : QStringLiteral("breeze"));
}

/// Each page of a PDF takes 20 MB for a moment. Given back to the system every time, they cost more than drawing it.
static void KeepFreedMemory()
{
    constexpr int megabyte = 1 << 20;
    mallopt(M_MMAP_THRESHOLD, 32 * megabyte);
    mallopt(M_TRIM_THRESHOLD, 64 * megabyte);
}

TApplication::TApplication(int &argc, char **argv) : QApplication(argc, argv), FHands(std::make_unique<TSwiftHands>())
{
    KeepFreedMemory();
    installNativeEventFilter(&*FHands);
    setStyle(new TTypeStyle);
    setKeyboardInputInterval(1500); // who looks for the letters still types one word
    SpeakUtf8();
    SpeakPolish();
    ChooseIcons();
    QToolTip::setPalette(palette());
    // Enter leads from field to field, too: lists and buttons show who has the keyboard as if Tab had been pressed.
    connect(this, &QApplication::focusChanged, [](const QWidget *, QWidget *now) {
        if (now)
            now->window()->setAttribute(Qt::WA_KeyboardFocusChange);
    });
}

TApplication::~TApplication() = default;

bool TApplication::event(QEvent *event)
{
    if (event->type() == QEvent::ApplicationPaletteChange) {
        ChooseIcons();
        if (QToolTip::palette() != palette())
            QToolTip::setPalette(palette());
    }
    return QApplication::event(event);
}

/// Qt would guess from a text whether it is markup. It polishes every label, those of tool tips and message boxes too,
/// before it first measures or paints it.
static void KeepTextPlain(QObject *widget)
{
    if (auto *const label = qobject_cast<QLabel *>(widget); label && label->textFormat() == Qt::AutoText)
        label->setTextFormat(Qt::PlainText);
}

/// Alt with a letter is meant for a command. Where the window has none, Qt would type the letter over what the field
/// holds.
static bool IsUnknownCommand(const QObject *receiver, const QEvent *event)
{
    if (event->type() != QEvent::KeyPress || !receiver->isWidgetType() || qobject_cast<const QMenu *>(receiver) ||
        qobject_cast<const QMenuBar *>(receiver))
        return false;
    const auto &key = *static_cast<const QKeyEvent *>(event);
    return (key.modifiers() & ~Qt::ShiftModifier) == Qt::AltModifier && key.key() > Qt::Key_Space && key.key() < 128;
}

/// He believes to be in a field: Enter behind it would give a command.
static bool IsUnknownInMenu(QObject *receiver, const QEvent *event)
{
    auto *const menu = event->type() == QEvent::KeyPress ? qobject_cast<QMenu *>(receiver) : nullptr;
    const auto *const key = static_cast<const QKeyEvent *>(event);
    return menu && UseOf(*key) == kuText && key->text().trimmed().size() == 1 &&
           (key->modifiers().testFlag(Qt::ShiftModifier) || // a name: nobody chooses so
            std::ranges::none_of(menu->actions(), [letter = key->text().toUpper()](const QAction *item) {
                return QKeySequence::mnemonic(item->text()) == QKeySequence("Alt+" + letter);
            }));
}

static void TypeBehindMenu(const QKeyEvent &key)
{
    while (QWidget *const menu = QApplication::activePopupWidget())
        menu->close();
    QWidget *const place = QApplication::focusWidget();
    if (!place)
        return;
    for (TFormView *const view : place->window()->findChildren<TFormView *>())
        view->RefuseMore(QStringLiteral("Wskaż pole, do którego to należy."));
    QApplication::postEvent(place, key.clone());
}

/// Other systems' editors go to a line's end by Ctrl+E and delete by Ctrl+K and Ctrl+U, and Qt's fields keep these keys
/// from the commands. By Ctrl+Insert they copy: where a window has such a command, that is meant.
static bool IsKeptFromCommand(const QObject *receiver, const QEvent *event)
{
    if ((event->type() != QEvent::ShortcutOverride && event->type() != QEvent::KeyPress) || !receiver->isWidgetType())
        return false;
    const QKeyCombination key = static_cast<const QKeyEvent *>(event)->keyCombination();
    if (key == (Qt::CTRL | Qt::Key_Insert))
        return std::ranges::any_of(
            static_cast<const QWidget *>(receiver)->window()->findChildren<QAction *>(),
            [key](const QAction *command) { return command->isEnabled() && command->shortcuts().contains(key); });
    return key == (Qt::CTRL | Qt::Key_E) || key == (Qt::CTRL | Qt::Key_K) || key == (Qt::CTRL | Qt::Key_U);
}

/// No window has taken it from the button that has the keyboard.
static void TellOfLostText(const QObject *receiver, const QEvent &event)
{
    if (event.type() != QEvent::KeyPress || event.isAccepted())
        return;
    const auto &key = static_cast<const QKeyEvent &>(event);
    auto *const button = qobject_cast<QPushButton *>(QApplication::focusWidget());
    if (!button || button != receiver || UseOf(key) != kuText ||
        (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)))
        return;
    TellToTypeElsewhere(*button);
    TellLost(*button, key.text());
}

bool TApplication::notify(QObject *receiver, QEvent *event)
{
    if (event->type() == QEvent::Polish)
        KeepTextPlain(receiver);
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::Shortcut ||
        event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonRelease)
        ++HandPresses;
    if (IsUnknownCommand(receiver, event)) {
        PointByLetter(*static_cast<QWidget *>(receiver)->window(), static_cast<QKeyEvent *>(event)->keyCombination());
        return true;
    }
    if (IsUnknownInMenu(receiver, event)) {
        TypeBehindMenu(*static_cast<QKeyEvent *>(event));
        return true;
    }
    if (IsKeptFromCommand(receiver, event) || (FHands && FHands->Keeps(receiver, event)))
        return true;
    if (event->type() == QEvent::MouseButtonPress && event->spontaneous() && receiver->isWidgetType())
        SeePress(*receiver, *static_cast<QMouseEvent *>(event));
    if (receiver->isWidgetType() &&
        (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonRelease))
        TRefusal::SeeMouse(*static_cast<QWidget *>(receiver), event->type());
    if (event->type() == QEvent::MouseMove && IsSlip(*receiver, *static_cast<QMouseEvent *>(event)))
        return true;
    if (auto *const menu = event->type() == QEvent::Show ? qobject_cast<QMenu *>(receiver) : nullptr)
        AssignMnemonics(menu);
    const bool isPress = // Qt forgets afterwards where it came from
        event->type() == QEvent::MouseButtonPress && event->spontaneous() && receiver->isWindowType() && FHands;
    try {
        const bool result = QApplication::notify(receiver, event);
        TellOfLostText(receiver, *event);
        if (event->type() == QEvent::Show && !event->spontaneous() && receiver->isWidgetType() && FHands)
            FHands->Shows(*static_cast<QWidget *>(receiver));
        if (isPress)
            FHands->Pressed(*static_cast<QMouseEvent *>(event));
        return result;
    } catch (...) {
        HandleException();
    }
    return true;
}

void TApplication::ContentsChanged(bool areMoved)
{
    if (const auto *const program = dynamic_cast<TApplication *>(qApp))
        program->FHands->ContentsChanged(areMoved);
}

void TApplication::Safely(const std::function<void()> &action)
{
    try {
        action();
    } catch (...) {
        HandleException();
    }
}

static void Show(const std::exception &error)
{
    if (TApplication::ShowError)
        TApplication::ShowError(error);
    else
        qCritical("%s", error.what());
}

/// Errors not shown yet. A real timer shows them, and timers rest while a statement is waited for.
class TErrorsToShow : public QTimer
{
public:
    TErrorsToShow()
    {
        setSingleShot(true);
        callOnTimeout(this, &TErrorsToShow::ShowThem);
    }

    void Add(const std::exception &error, const std::exception_ptr &kept)
    {
        const QByteArray text = error.what();
        if (FTexts.contains(text))
            return;
        FTexts += text;
        FErrors += kept;
        start(0);
    }

private:
    void ShowThem()
    {
        ++FDepth;
        while (!FErrors.isEmpty()) {
            try {
                std::rethrow_exception(FErrors.takeFirst());
            } catch (const std::exception &error) {
                Show(error);
            }
        }
        // A window that cannot be painted fails again while its error is being read: till then the text stays known.
        if (--FDepth == 0)
            FTexts.clear();
    }

    QList<std::exception_ptr> FErrors;
    QList<QByteArray> FTexts;
    int FDepth = 0;
};

void TApplication::HandleException()
{
    static QPointer<TErrorsToShow> errors;
    try {
        throw;
    } catch (const EAbort &refusal) { // the user knows why
        LeadToRefusedCell(refusal);
    } catch (const std::exception &error) {
        if (const auto *const refusal = dynamic_cast<const EError *>(&error))
            LeadToRefusedCell(*refusal);
        if (!errors && qApp) {
            errors = new TErrorsToShow;
            errors->setParent(qApp);
        }
        if (errors)
            errors->Add(error, std::current_exception());
        else
            Show(error);
    }
}
