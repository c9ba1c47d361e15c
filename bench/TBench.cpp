#include "TBench.h"

#include "platform/data/TSQLConnection.h"
#include "platform/forms/TApplication.h"

#include <cstdio>
#include <malloc.h>
#include <pwd.h>
#include <unistd.h>

namespace {
constexpr int Runs = 7;

struct TFigure
{
    const char *Name;
    double Goal;
    TBench::TMeasure Ours, Reference;
    const char *File;
};

std::vector<TFigure> &Figures()
{
    static std::vector<TFigure> Registered;
    return Registered;
}

QStringList &Remarks()
{
    static QStringList Heard;
    return Heard;
}

double Median(std::vector<double> values)
{
    const auto middle = values.begin() + values.size() / 2;
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

/// Prints the figure and says whether it meets its goal. The sides take turns, so that both meet the same noise.
bool Measure(const TFigure &figure)
{
    std::vector<double> ours, reference;
    for (int run = 0; run < Runs; ++run) {
        reference.push_back(figure.Reference());
        ours.push_back(figure.Ours());
    }
    const double ratio = Median(ours) / Median(reference);
    std::printf("%s\t%.2f\t%.2f\t%.2f\t%.2f\t%s\n", figure.Name, Median(ours), Median(reference), ratio, figure.Goal,
                qPrintable(Remarks().join(", ")));
    Remarks().clear();
    std::fflush(stdout);
    return ratio <= figure.Goal;
}
} // namespace

TBench::TBench(const char *name, double goal, TMeasure ours, TMeasure reference, const char *file)
{
    Figures().push_back({name, goal, std::move(ours), std::move(reference), file});
}

void Remark(const QString &text)
{
    Remarks() += text;
}

double Milliseconds(const std::function<void()> &work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return timer.nsecsElapsed() / 1e6;
}

double HeldMegabytes()
{
    const auto heap = mallinfo2();
    return (heap.uordblks + heap.hblkhd) / 1e6;
}

TConnectionParams BenchParams()
{
    return {
        .Socket = qEnvironmentVariable("BENCH_SOCKET"), .Database = "verolan", .UserName = getpwuid(getuid())->pw_name};
}

TConnectionParams SmallBenchParams()
{
    TConnectionParams params = BenchParams();
    params.Database = "verolan_small";
    return params;
}

/// Measures everything, or with a word the figures that have it in their names or files.
int main(int argc, char **argv)
{
    TApplication application(argc, argv);
    const std::string_view word = argc > 1 ? argv[1] : "";
    std::puts("name\tours\treference\tratio\tgoal\tremarks");
    int missed = 0;
    for (const TFigure &figure : Figures()) {
        if ((std::string(figure.Name) + '\n' + figure.File).find(word) != std::string::npos)
            missed += !Measure(figure);
    }
    return missed ? 1 : 0;
}
