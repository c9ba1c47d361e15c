#include <QSettings>
#include <QTemporaryDir>

#include "platform/forms/TApplication.h"
#include "support/TTestHands.h"

namespace {
/// Leaves the tests of one source file, whatever their suites are called.
void KeepTestsOf(const std::string &file, const std::string &part)
{
    std::string kept;
    const testing::UnitTest &program = *testing::UnitTest::GetInstance();
    for (int i = 0; i < program.total_test_suite_count(); ++i) {
        const testing::TestSuite &suite = *program.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            const testing::TestInfo &test = *suite.GetTestInfo(j);
            const std::string name = std::string(suite.name()) + "." + test.name();
            if (std::string(test.file()).ends_with("/" + file) && name.find(part) != std::string::npos)
                kept += name + ":";
        }
    }
    GTEST_FLAG_SET(filter, kept.empty() ? "-*" : kept);
}
/// The keyboard returns to the window below when one closes. The screen that nobody sees has nobody else to do this,
/// and the program shows a window whenever the server is slow.
class TDesktop : public QObject
{
public:
    TDesktop() { qApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        auto *const window = qobject_cast<QWidget *>(watched);
        if (!window || !window->isWindow() || QGuiApplication::platformName() != "offscreen")
            return false;
        if (event->type() == QEvent::WindowActivate) {
            FOrder.removeAll(window);
            FOrder += window;
        } else if (event->type() == QEvent::Hide && !FOrder.isEmpty() && FOrder.last() == window) {
            FOrder.removeIf([](const QPointer<QWidget> &other) { return !other || !other->isVisible(); });
            if (!FOrder.isEmpty()) {
                QApplication::setActiveWindow(FOrder.last()); // at once: the next key may be a shortcut
                FOrder.last()->activateWindow();
            }
        }
        return false;
    }

private:
    QList<QPointer<QWidget>> FOrder;
};
} // namespace

/// Runs all tests of a layer, with "platform/data/TDecimal_test.cpp" those of that file, and with a part of their names
/// behind it these alone.
int main(int argc, char **argv)
{
    testing::InitGoogleTest(&argc, argv);
    if (argc > 1)
        KeepTestsOf(argv[1], argc > 2 ? argv[2] : "");
    // Whatever the program keeps for its user is new, and gone afterwards.
    const QTemporaryDir home;
    for (const char *const place : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
        qputenv(place, home.path().toUtf8());
    qputenv("ODBCINI", home.filePath("odbc.ini").toUtf8());
    qunsetenv("VEROLAN_CONFIG");
    qputenv("LC_ALL", "C"); // as in a session that has no language
    std::optional<TRealScreen> screen;
    if (argc > 1 && std::string(argv[1]).ends_with("Hands_test.cpp"))
        screen.emplace();
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    // Settings of the user who runs the tests are none of their business.
    QTemporaryDir settings;
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, settings.path());
    QCoreApplication::setOrganizationName(QStringLiteral("VEROLAN"));
    QCoreApplication::setApplicationName(QStringLiteral("VEROLAN"));
    TApplication application(argc, argv);
    const TDesktop desktop;
    TApplication::ShowError = [](const std::exception &error) { ADD_FAILURE() << "Nobody caught: " << error.what(); };
    return RUN_ALL_TESTS();
}
