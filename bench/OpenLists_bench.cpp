#include "TBench.h"
#include "TStart.h"

#include "framework/filters/TEFilters.h"
#include "platform/forms/TFormDialog.h"
#include "shell/window/TFTesmarSubMain.h"

namespace {

/// Whatever asks something before a list opens gets the answer that it proposes.
class TAgreeing : QTimer
{
public:
    TAgreeing()
    {
        callOnTimeout([] {
            QWidget *const asking = QApplication::activeModalWidget();
            if (auto *const dialog = qobject_cast<TFormDialog *>(asking))
                dialog->Accept();
            else if (asking)
                asking->close();
        });
        start(5);
    }
};

using TTimes = QMap<QString, double>;

/// A day of a clerk who opens what stands in the menus: all, or those again. Keeps how long each took on its best day
/// until it was on the screen, in ms: what else the machine does only adds time.
void OpenLists(TTimes &best, const char *settings, const QStringList &again = {})
{
    qputenv("VEROLAN_CONFIG", qgetenv(settings));
    TCustomFiltersEditor filters;
    const QScopedValueRollback<IFiltersEditor *> editor(FiltersEditor, &filters);
    const TStart program("biuro");
    const TAgreeing agreeing;
    for (const TAppNode &node : QList(AppCenter->Nodes())) {
        if (node.Menu == amNone || !node.NewWindow || !IsNodeVisible(node.SysId) ||
            !(again.isEmpty() || again.contains(node.Caption)))
            continue;
        const double time = Milliseconds([&] {
            FTesmarSubMain->OpenSysId(node.SysId);
            bool shown = false;
            QTimer::singleShot(0, [&] { shown = true; }); // behind what was put off
            while (!shown)
                QCoreApplication::processEvents();
        });
        best[node.Caption] = std::min(time, best.value(node.Caption, time));
        std::fprintf(stderr, "%s: %s %.0f ms\n", settings, qPrintable(node.Caption), time);
    }
}

/// Nobody notices less than a fifth of a second.
QStringList SlowOnes(const TTimes &afterTen, const TTimes &afterOne)
{
    constexpr double longest = 1000, noticed = 200;
    QStringList slow;
    for (const auto &[caption, time] : afterTen.asKeyValueRange())
        if (time > longest || (time > noticed && time > 2 * afterOne[caption]))
            slow += caption;
    return slow;
}

/// A list is slow when it is so every day that both companies open it. On the first day the server has read nothing
/// yet, so all are opened on the second one, too.
int SlowLists()
{
    constexpr int days = 5;
    TTimes afterOne, afterTen;
    QStringList slow;
    for (int day = 1; day <= 2 || (day <= days && !slow.isEmpty()); ++day) {
        const QStringList again = day <= 2 ? QStringList() : slow;
        OpenLists(afterOne, "BENCH_YEAR", again);
        OpenLists(afterTen, "BENCH_YEARS", again);
        slow = SlowOnes(afterTen, afterOne);
    }
    for (const QString &caption : slow)
        Remark(QString("%1 %2 s").arg(caption).arg(afterTen[caption] / 1000, 0, 'f', 1));
    return int(slow.size());
}

const TBench Lists(
    "lists that open in over 1 s after ten years, or over twice as slowly as after one", 0,
    [] {
        static const int found = SlowLists();
        return found;
    },
    [] { return 1; });

} // namespace
