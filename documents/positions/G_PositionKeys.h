#pragma once

#include <QObject>
#include <QPersistentModelIndex>
#include <QSet>
#include <QVariant>

#include "platform/forms/TModalResult.h"

class QKeyEvent;
class TDataSet;
class TDecimal;
class TGUI_EOppoZmpo;
class TGridList;

/// About as much: he may mean the cell that holds that value.
bool IsNear(const TDecimal &typed, const TDecimal &value);
/// Yes, no, or neither. The symbol of the goods stands in that column.
TModalResult AskWhichFigure(const QString &typed, const QModelIndex &one, const QModelIndex &other, bool defaultYes,
                            const QString &symbol = "towrsymb");

/// How positions are typed. Enter and Tab lead through the cells that a clerk fills in (goods, quantity, price,
/// discount) and on to the next position; Down goes there at once, and the arrows reach every other cell. A scanner
/// may read the next code wherever she stands.
class TPositionKeys : public QObject
{
public:
    TPositionKeys(TGridList &grid, TGUI_EOppoZmpo &position);

    /// Whether an instance that is scanned must be there, and verified.
    bool VerifiesInstances = false;
    /// Enter was pressed in a new position that was left empty.
    std::function<void()> Finished;
    /// Undoes the last change, where the window can.
    std::function<void()> TakeBack;

    /// At the end.
    void NewPosition();
    /// Posts the position that is being typed, or drops it when it has no goods.
    void FinishPosition();
    /// To be run by whatever has put goods into the position.
    void GoToQuantity();
    /// The symbol typed next is no other name for this position.
    void PassGoods();
    void GoOnBehindGoods(bool wasNew = false);
    /// From a list, one or several; false when it was given up.
    bool Choose(const std::function<bool()> &choose);
    /// The position's quantity ("ilosc") or price ("cenanet"), as Alt+Down does there.
    void EnterInAuxUnit(const QString &column);
    /// Whether the figure typed into that column is surely one of those. Else he is asked as soon as the cell is
    /// closed.
    bool IsMeantThere(const QString &column, const QString &text);
    /// The figure is typed where he means it, and the key behind it; false when there is none.
    bool AskWhatIsMeant(QKeyEvent *onward = nullptr);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// As it stood in its cell before the last command.
    struct TBegunFigure
    {
        QString Text;
        int Column = -1, Row = -1;
        bool IsSaved = false; // by that command, perhaps
    };

    TDataSet &Rows() const;
    void TellLost();
    /// Or pasted positions.
    bool HasJustTyped() const { return FIsPasted || FJustTyped.isValid(); }
    QList<QPersistentModelIndex> MeantByUp() const;
    QList<QPersistentModelIndex> MeantBehind(const QModelIndex &mended, int column) const;
    QModelIndex BesideLed(const TDecimal &typed) const;
    /// Of the current position, for FTyped.
    QString Figure(const QString &column) const;
    void BeginWherePointed();
    void ForgetOthers();
    void MendToo(const QPersistentModelIndex &cell);
    bool GoTo(const QPersistentModelIndex &cell);
    bool GoesOnWith(const TBegunFigure &begun, QKeyEvent &key, const QWidget *editor);
    bool IsIn(const QString &column) const;
    bool Pressed(QKeyEvent &key, QWidget *editor);
    bool Typed(QWidget *editor, const QString &text);
    bool Dropped(QWidget *editor);
    bool TakesGoods(QWidget *editor);
    void TypeGoods(const QString &text, bool isNext);
    bool NamesNextGoods(const QString &column, const QString &text);
    bool MayMeanOther(const QString &column, const QString &text);
    /// Closes the cell with what was typed into it.
    bool TakeCell();
    bool Step(int direction, bool isCounted = false);
    QVariant NextToMend();
    void NextPosition(const QVariant &wanted = {});
    bool IsStop(int column, const QString &price) const;
    QString PriceColumn() const;

    TGridList &FGrid;
    TGUI_EOppoZmpo &FPosition;
    bool FIsBeside = false; // he has clicked where no position is
    bool FHasOpened = true; // and has pressed no key but Enter since
    TBegunFigure FBegun;
    QString FLost;                        // typed for what can't be changed any more
    bool FHasPointed = false;             // by a click, and typed nothing since
    QList<int> FAnswered;                 // columns to which Enter leads him right, as he has said since
    bool FIsPasted = false;               // goods, from a list of them
    bool FHasPairs = false;               // several goods wait: on paper each has its quantity and price
    QString FEnd;                         // the column with which each of them ends there, once he has said so
    QStringList FDoubts;                  // columns to which Enter leads him by itself, and he may mean another figure
    QList<QPersistentModelIndex> FOthers; // which he may mean instead of the one that he was led to
    QPersistentModelIndex FMended;        // the figure that he has just mended, and from which Enter has led him on
    QPersistentModelIndex FJustTyped;     // a figure, behind which no other key has followed
    QPersistentModelIndex FLedOn;         // by Enter, to a figure that his paper may lack
    QSet<QString> FTyped;                 // figures that he has typed in this window
    QHash<QString, int> FOnPaper;         // how much speaks for such a column, or for the next goods
    std::pair<QPersistentModelIndex, QPersistentModelIndex> FDoubtful; // into which he has typed, and the other one
    QString FDoubtfulText;
    /// Which that text names, and the column of a figure where it was typed. Where it may be either, that cell is in
    /// doubt.
    std::pair<QString, QString> FNextGoods;
    quint64 FTaken = 0;    // when the last symbol was, by a key of the keyboard
    QElapsedTimer FPassed; // since an Enter that has taken him then from a position to the next one
};
