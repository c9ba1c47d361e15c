#pragma once

#include "framework/lists/TFGridList.h"
#include "platform/forms/Form.h"

class TPersistForm;

/// What a card makes of each Grid() in its description: a list with buttons and a menu, filled in by keyboard. Enter
/// goes from cell to cell, behind the last one into a new row, and behind a row left empty out of the table. What may
/// be added, changed and deleted the permissions of the rows' shell tell.
class TCardTable : public TFGridList
{
    Q_OBJECT
public:
    /// Rows that are the card's own records are added and deleted by the card.
    TCardTable(const TFormElement &grid, TPersistForm &card, bool isDetail);
    ~TCardTable() override;

    bool IsDetail() const { return FIsDetail; }
    bool OnlyShows() const { return FOnlyShown; }
    /// In which its current row is typed.
    bool HasFieldsBelow() const;
    /// A part of the table, or a field of its current row that stands beside it.
    bool Holds(const QWidget *control) const;
    /// As the whole card is.
    void SetReadOnly(bool readOnly);

    bool CanAdd() const;
    bool CanDelete() const;
    /// At the end, or before the current one.
    void Add(bool append = true);
    /// He is in a new row and has typed nothing there yet.
    bool IsInNew() const;
    /// A command or another page has ended that row, and he goes on with it.
    void BeginAgain();
    /// The checked rows, else the selected ones; asks first.
    void Delete();
    /// For cards that remove their own records: the marked ones, if people agree, else the current one.
    void DeleteMarked(const std::function<void()> &remove);
    /// Takes what is being typed in a cell.
    void FinishCell();
    /// Posts the row that is being typed, and drops a new one that was left empty.
    void FinishRow();
    /// Keeps the row by a command, for who may still be typing: his figure goes on.
    void KeepRow();

    QSize sizeHint() const override;
    bool IsGUIEnabled(TDBGUIType type) const override;
    void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void BuildButtons();
    bool AsksToDelete(const QList<int> &places) const;
    void MarkUnsavedRows();
    bool Permits(int permission) const;
    void FocusChanged(QWidget *before, QWidget *now);
    bool BeginsNext(const QKeyEvent &key) const;
    bool Pressed(QWidget &receiver, QKeyEvent &key);
    void MoveOn(QWidget &receiver);

    TPersistForm &FCard;
    const bool FIsDetail, FOnlyShown;
    mutable std::optional<bool> FHasFieldsBelow;
    const int FLines;
    bool FLeftNew = false; // for another page, or a window
};
