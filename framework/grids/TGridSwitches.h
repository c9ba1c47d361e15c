#pragma once

#include <QMap>
#include <QObject>

class QAction;
class TDBGridMT;

/// What a user switches on and off about a list: titles, sums, the filter row, frozen columns. What he has not touched
/// stays as the program has it.
class TGridSwitches : public QObject
{
    Q_OBJECT
public:
    explicit TGridSwitches(TDBGridMT *grid);

    /// For a menu.
    const QList<QAction *> &Actions() const { return FActions; }
    void ShowFilterRow();
    void Freeze(int columns);

    /// The user's choices, to be kept: "FilterRow=1;FrozenCols=2".
    QString Text() const;
    void SetText(const QString &text);

Q_SIGNALS:
    /// By the user.
    void Changed();

private:
    void Choose(const QString &name, int value);
    void Set(const QString &name, int value);
    void Show();

    TDBGridMT *const FGrid;
    QList<QAction *> FActions;
    QMap<QString, int> FChosen, FOwn; // by name: the user's, and what the program had before
};
