#pragma once

#include "framework/data/Columns.h"
#include "framework/data/RowKeys.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/lists/TFRGridView.h"

/// Work belongs to the department of the place where it is done.
inline const QString NoDepartments =
    "nie posiada technologii na żadnym z wydziałów !!!\nWydział mają te miejsca operacji, "
    "którym wpisano dział (\"Słowniki | Organizacja | Edycja miejsc\").";

/// Tells which operations of these sub-orders can therefore get on no card; empty when there are none.
QString OperationsWithoutDepartment(const QVariantList &orders);

/// How many pieces are handed on. Whoever types more than are left is told so, and asked again.
bool AskPieces(int &pieces, const TDecimal &left, const QString &caption, const QString &symbol, const QString &name);

/// A base, so that the rows outlive the grid that shows them.
struct TWizardRows
{
    TClientDataSetBrowseShell Rows;
};

/// A list in a wizard or dialog, with rows of its own. Rows that have Def_Obj show the picture of their kind.
class TFRWizardRows : public TWizardRows, public TFRGridView
{
public:
    enum TChoosing { OneRow, TickedRows };
    TFRWizardRows(const QString &storedId, const QString &keyField, const TFieldDefsCollection &columns,
                  TChoosing choosing = OneRow);

    /// Reads them, and stays on its row if that is still among them. What else is proposed in them is filled in before
    /// what people have typed.
    void Read(
        const TSqlText &rows, const std::function<void()> &propose = [] {});
    /// What people have ticked or typed in these fields outlasts the next reading, as they may only have gone back a
    /// step. Rows are known again by the others, which are the key when none are given.
    void Keep(const QString &typed, const QString &knownBy = {});
    /// Many rows have the same there: whoever types means what stands behind it.
    void NotSought(const QStringList &columns);
    /// Rows are ticked in that field, which is kept.
    void TickIn(const QString &field);

    /// For a command on the current row: who has typed what no row begins with means none, and is led back to it. A
    /// text that went nowhere is refused.
    bool IsRowMeant() const;
    /// The same where rows go to another list and back: a name typed there is looked for here, to where the command
    /// belongs.
    bool IsRowMeant(TFRWizardRows &other);
    /// The key of the current row; empty without one.
    QString Key() const { return Rows.HasRecords() ? Rows.KeyValueAsString() : QString(""); }
    QVariantList Keys() const { return ShownKeysOf(Rows); }
    QVariantList TickedKeys() const { return CheckedKeysOf(Rows); }
    /// Says so when there is no row to go on with. A group's heading is none.
    bool HasChoice(const QString &otherwise) const;
    bool HasTicks(const QString &otherwise) const;

    /// Takes what is chosen elsewhere: by a double click or by Enter, after which the next one can be looked for.
    /// Whoever turns to the list's page begins here.
    void OnTake(const std::function<void()> &take);

    QSize sizeHint() const override;

protected:
    void showEvent(QShowEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// By what rows are known, what stands in the fields that are kept.
    using TKept = QMap<QStringList, QVariantList>;
    TKept Kept() const;
    QStringList NameOfRow() const;
    void TypeAgain(const TKept &typed, const TKept &before);

    QString FKept, FKnownBy;
    TKept FAsRead;
    std::function<void()> FTake;
    bool FIsTicked;
    bool FIsMeant = false; // he has looked for a row or gone to one: Enter alone takes none
};
