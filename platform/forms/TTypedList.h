#pragma once

#include <QAbstractItemView>
#include <QToolTip>

#include "Signs.h"
#include "TFieldNote.h"
#include "TFormView.h"
#include "TTypedLine.h"

/// A short list in which a line is chosen by the first letters of anything in it. A word that is not there leaves the
/// choice as it was, and the Enter that belongs to it takes nothing: he is told so.
template <class TView>
class TTypedList : public TView
{
public:
    using TView::TView;

    bool IsMissed() const { return FMissed; }
    /// Then a command means none of these lines, either.
    void SetMissed(bool missed)
    {
        FMissed = missed;
        this->setProperty(Signs::Lost, missed);
    }
    const QString &Typed() const { return FTyping.Typed(); }
    /// Whoever has seen why may press it again.
    bool RefusesEnter()
    {
        const bool isMissed = std::exchange(FMissed, false);
        isMissed ? TellMissed() : SetMissed(false);
        if (isMissed)
            EndWord();
        return isMissed;
    }

    void keyboardSearch(const QString &letters) override
    {
        const QAbstractItemModel &lines = *this->model();
        const auto find = [&lines](const QString &typed, int from) {
            return LineWith(typed, qMax(0, from), lines.rowCount(), lines.columnCount(),
                            [&](int line, int column) { return lines.index(line, column).data().toString(); });
        };
        const int line =
            letters.isEmpty() ? FTyping.TakeBack(find) : FTyping.Find(letters, this->currentIndex().row(), find);
        SetMissed(line < 0);
        this->setCurrentIndex(this->model()->index(FMissed ? FTyping.BegunAt() : line, 0));
        if (FMissed)
            TellMissed();
    }

protected:
    /// Words that aren't there. One alone was a slip that he has mended; several are what he had on his paper.
    void hideEvent(QHideEvent *event) override
    {
        if (FMissed)
            EndWord();
        if (const QStringList lost = std::exchange(FLost, {}); lost.size() > 1)
            TellUnplaced(*this, lost.join(QStringLiteral("; ")));
        TView::hideEvent(event);
    }
    void keyPressEvent(QKeyEvent *event) override
    {
        if (IsPlainEnter(*event) && RefusesEnter())
            return;
        if (FMissed && FTyping.GoesOn() && event->text() == QLatin1String(" "))
            return keyboardSearch(event->text()); // within a text that was meant for another window
        if (event->key() == Qt::Key_Backspace && !Typed().isEmpty())
            return keyboardSearch({});
        if (FMissed && UseOf(*event) == kuOther)
            EndWord();
        if (UseOf(*event) != kuModifier)
            SetMissed(false);
        TView::keyPressEvent(event);
    }
    void mousePressEvent(QMouseEvent *event) override
    {
        SetMissed(false);
        TView::mousePressEvent(event);
    }
    void focusOutEvent(QFocusEvent *event) override
    {
        if (event->reason() == Qt::MouseFocusReason || event->reason() == Qt::TabFocusReason)
            SetMissed(false); // he goes on in what he sees
        TView::focusOutEvent(event);
    }
    bool viewportEvent(QEvent *event) override
    {
        // The line below a resting mouse has none, and would take away why nothing was found.
        return (event->type() == QEvent::ToolTip && this->property(Signs::Lost).toBool()) ||
               TView::viewportEvent(event);
    }

private:
    void EndWord()
    {
        FLost += Typed();
        FTyping.End();
    }
    void TellMissed()
    {
        const QPoint below = this->visualRect(this->currentIndex()).bottomLeft();
        QToolTip::showText(this->mapToGlobal(below), QStringLiteral("Nie ma na liście: ") + Typed(), this);
    }

    TTypedLine FTyping;
    bool FMissed = false; // nothing begins with what was typed
    QStringList FLost;
};
