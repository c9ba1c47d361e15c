#pragma once

#include <QApplication>
#include <QElapsedTimer>

/// Finds a line of a short list by the letters that somebody types one after another. A whole word leads to the line
/// that he has had before, too; the same letter again leads to the next one.
class TTypedLine
{
public:
    /// Asks for the first line, from the given one on and around, that begins with a text; -1 when there is none.
    template <class TFind>
    int Find(const QString &letters, int current, const TFind &find)
    {
        if (!FPause.isValid() || FPause.hasExpired(QApplication::keyboardInputInterval())) {
            FTyped.clear();
            FBegunAt = current;
        }
        FPause.start();
        FTyped += letters;
        const bool isFirst = FTyped == letters;
        const int line = find(FTyped, FBegunAt + isFirst);
        return line < 0 && FTyped.count(letters) == FTyped.size() ? find(letters, current + 1) : line;
    }
    const QString &Typed() const { return FTyped; }

private:
    QString FTyped;
    int FBegunAt = 0; // the line that was chosen before
    QElapsedTimer FPause;
};
