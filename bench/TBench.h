#pragma once

#include <functional>

struct TConnectionParams;

/// One figure of bench/run: what the program needs for something, against the same done with plain code.
/// Each side is a function that prepares what it wants and returns only what is measured.
///
///     static const TBench Opening(
///         "opening 200,000 goods, ms", 1.2,
///         [] { TSQLDataSet goods(...); return Milliseconds([&] { goods.Open(); }); },
///         [] { return Milliseconds([] { ... }); });
class TBench
{
public:
    using TMeasure = std::function<double()>;

    /// Ours may be at most "goal" times the reference.
    TBench(const char *name, double goal, TMeasure ours, TMeasure reference, const char *file = __builtin_FILE());
};

/// Is printed behind the figure that is being measured.
void Remark(const QString &text);

double Milliseconds(const std::function<void()> &work);
/// What the program has allocated and not freed; the difference of two calls is what something holds.
double HeldMegabytes();

/// The sample company with 200,000 goods and ten years of history: 640,000 positions of documents, 100,000 events.
TConnectionParams BenchParams();
/// The sample company with a hundredth of them.
TConnectionParams SmallBenchParams();
