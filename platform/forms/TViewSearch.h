#pragma once

#include <QObject>

#include <functional>

#include "TFieldNote.h"
#include "TPause.h"

class QAbstractItemView;
class TDataSetModel;
class TField;

/// Only numbers stand there, so nobody who types letters means that column.
bool HoldsNumbers(const TDataSetModel &model, int column);

/// Finds rows of any table or tree by simply typing: the first letters lead to the first row that begins with them.
/// What was typed stands over the column's title until another row is chosen or Esc is pressed.
class TViewSearch : public QObject
{
    Q_OBJECT
public:
    explicit TViewSearch(QAbstractItemView *view);

    /// By which field; null when there is nothing to search by.
    std::function<TField *()> Field;
    /// Where else to look when no row begins with it there.
    std::function<QList<TField *>()> OtherFields;
    /// Somebody else takes over what is typed first; false when he does not.
    std::function<bool(const QString &text)> OnBegin;
    /// Somebody else looks for what no row begins with, unless rows are typed in; false when he has it neither.
    std::function<bool(const QString &text)> OnMissed;
    /// Enter on the row that was found.
    std::function<void()> OnTaken;

    void Type(const QString &text);
    /// Figures that were typed into an amount until a sign came that no amount has: Space ticks the row of that number.
    void TypeNumber(const QString &figures, const QString &next);
    const QString &Typed() const { return FText; }
    void End();
    /// Something is typed that no row begins with: the current one is not what was meant.
    bool IsLost() const;
    /// The next Enter ends it, and does nothing else where rows are typed in.
    bool IsOn() const { return !FText.isEmpty(); }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    class TLine;

    void Passed(const QKeyEvent &key);
    bool MeansRows(const QKeyEvent &event) const;
    bool Leaves(const QKeyEvent &event) const;
    bool Pressed(QKeyEvent &event);
    bool IsForFirstPage(QEvent &event);
    bool IsForFound(QEvent &event);
    void TickFound();
    bool GoesOnWith(const QString &text);
    QString WholeNumber(const QString &typed) const;
    bool FindsWhole(const QString &typed);
    void Find();
    bool PassesOn();
    void PassLost();
    bool EndsWord(QEvent &event);
    void TellMissed();
    int PlaceOfTyped(const TField &field) const;
    const TField &Sought() const;
    bool IsEnoughToTick() const;
    void Show(bool found);
    void ShowLine(const QString &text, bool found, int column);
    TDataSetModel *Model() const;

    QAbstractItemView *const FView;
    TLine *const FLine;
    QString FText;
    QString FSought; // the name of the field where it stands
    QString FBegun;  // the row that was current before
    QPersistentModelIndex FPointed;
    bool FMoving = false;
    bool FIsChosen = false; // the current row, by a click or an arrow
    TPause FTick;           // a space that may have been a tick
    TRefusal FRefusal;      // of figures behind a word that no row has
    QTimer FMissed;         // runs out when he looks why Enter has opened nothing
    QString FElsewhere;     // what he has typed on behind that
};
