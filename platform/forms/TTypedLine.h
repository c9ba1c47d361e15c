#pragma once

#include <QApplication>
#include <QElapsedTimer>

/// The first line, from that one on and around, with exactly that text, else with one that begins so, else with a word
/// that does; the first column counts before the others. -1 when there is none. A single letter is only a beginning: it
/// leads on from line to line.
template <class TText>
int LineWith(const QString &typed, int from, int lines, int columns, const TText &textAt)
{
    const auto find = [&](const auto &fits) {
        for (int column = 0; column < columns; ++column)
            for (int line = from; line < from + lines; ++line)
                if (fits(textAt(line % lines, column)))
                    return line % lines;
        return -1;
    };
    const auto isWhole = [&](const QString &text) { return text.compare(typed, Qt::CaseInsensitive) == 0; };
    const auto begins = [&](const QString &text) { return text.startsWith(typed, Qt::CaseInsensitive); };
    const auto hasWord = [&](const QString &text) {
        return text.contains(u' ' + typed, Qt::CaseInsensitive) || text.contains(u'-' + typed, Qt::CaseInsensitive);
    };
    int found = typed.size() > 1 ? find(isWhole) : -1;
    found = found < 0 ? find(begins) : found;
    return found < 0 ? find(hasWord) : found;
}

/// Finds a line of a short list by the letters that somebody types one after another. What begins with them already
/// stays, else it is the first one wherever he stands; the same letter again, however slowly, leads to the next one.
class TTypedLine
{
public:
    /// Asks for the first line, from the given one on and around, that begins with a text; -1 when there is none.
    template <class TFind>
    int Find(const QString &letters, int current, const TFind &find)
    {
        const bool isRepeated = FTyped.count(letters) == FTyped.size() && !FTyped.isEmpty() && current == FFound &&
                                !letters.front().isDigit(); // 33 is no second 3
        if (!GoesOn()) {
            FTyped.clear();
            FBegunAt = current;
        }
        FPause.start();
        FTyped += letters;
        FFound = isRepeated && FTyped == letters ? -1 : find(FTyped, FBegunAt);
        if (FFound != FBegunAt && FFound >= 0)
            FFound = find(FTyped, 0);
        if (FFound < 0 && isRepeated)
            FFound = find(letters, current + 1);
        return FFound;
    }
    /// Without its last letter; the line that was chosen before he began when none is left.
    template <class TFind>
    int TakeBack(const TFind &find)
    {
        FTyped.chop(1);
        FPause.start();
        return FFound = FTyped.isEmpty() ? FBegunAt : find(FTyped, 0);
    }
    const QString &Typed() const { return FTyped; }
    /// The next letter belongs to the same word.
    bool GoesOn() const { return FPause.isValid() && !FPause.hasExpired(QApplication::keyboardInputInterval()); }
    /// The next letter begins another one.
    void End() { FPause.invalidate(); }
    /// The line that was chosen before he began.
    int BegunAt() const { return FBegunAt; }

private:
    QString FTyped;
    int FBegunAt = 0;
    int FFound = -1;
    QElapsedTimer FPause;
};
