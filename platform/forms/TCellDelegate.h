#pragma once

#include <QPointer>
#include <QStyledItemDelegate>

#include <memory>

#include "TFieldNote.h"

class QAbstractItemView;
class QKeyEvent;
class QLineEdit;
class TDataSetModel;
class TFormControl;
class TFormValue;
struct TElementProps;

/// The cells of tables and trees over a TDataSetModel: they look as their column and row want it, and are edited with
/// the controls that forms have.
class TCellDelegate : public QStyledItemDelegate
{
    Q_OBJECT
public:
    explicit TCellDelegate(QAbstractItemView *view);
    ~TCellDelegate() override;

    bool RowLines = true, ColLines = false, ShowGraphics = true;
    /// The beginning of the current row's text that somebody has typed to find it.
    void SetFound(int column, int length);

    int RowHeight() const;
    /// Where a line with others below it is opened and closed; empty for one without.
    QRect MarkRect(const QModelIndex &index) const;
    /// The part of its place that a column has in a record of several lines.
    QRect LineRect(const QRect &place, int column) const;
    /// Where a click changes a check box, presses the cell's button or drops its list down; empty for none of them.
    QRect ButtonRect(const QModelIndex &index) const;
    /// Changes the check box of a cell in the current row.
    void Toggle(const QModelIndex &index);
    /// Runs what the button of a cell in the current row leads to; false when it has none.
    bool PressButton(const QModelIndex &index);
    bool DropsDown(int column) const;
    bool IsButtonKey(const QKeyEvent &event, const QModelIndex &index) const;
    /// Writes what is being typed into the field; an error is raised, and the cell goes on being edited.
    void TakeOver();
    /// Closes the cell that is being typed in; false when its field refuses the text, which stays there then.
    bool Finish(bool byMouse = false);
    /// In the cell that is open, or was the last one; also what stood there already.
    bool HasTyped() const { return FHasTyped; }
    /// Closes it without; false when nothing was typed.
    bool GiveUp();
    /// True when this key goes nowhere, behind a text that was refused.
    bool Holds(QKeyEvent &key);
    /// What is typed next isn't for the cell that was refused; this says why.
    void HoldTyping(const QString &why);
    /// What is typed next is taken again, also at once.
    void EndRefusal() { FRefusal.End(); }

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    /// All of a text that does not fit.
    bool helpEvent(QHelpEvent *event, QAbstractItemView *view, const QStyleOptionViewItem &option,
                   const QModelIndex &index) override;
    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    QWidget *createEditor(QWidget *owner, const QStyleOptionViewItem &option, const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override;
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const override;

    void destroyEditor(QWidget *editor, const QModelIndex &index) const override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// The first one in sight: there levels are told apart.
    int FirstColumn() const;
    QRect RecordRect(const QModelIndex &index) const;
    int IndentOf(const QModelIndex &index) const;
    void PaintMark(QPainter &painter, const QModelIndex &index) const;
    void PaintHeading(QPainter &painter, const QStyleOptionViewItem &option, const QModelIndex &index) const;
    void PaintCell(QPainter &painter, const QStyleOptionViewItem &option, const QModelIndex &index) const;
    void PaintCheck(QPainter &painter, const QRect &cell, const QModelIndex &index) const;
    bool HasButton(const QModelIndex &index) const;
    void PaintButton(QPainter &painter, const QRect &place, int column) const;
    /// What is edited: of a field that is looked up elsewhere the key.
    TElementProps EditedProps(int column) const;
    void BeginEdit(TFormValue &value) const;
    void SetUpEditor(const TElementProps &props) const;
    void Run(std::function<void()> button);
    void PostIfImmediate(int column) const;
    void PaintText(QPainter &painter, const QRect &place, const QModelIndex &index, Qt::Alignment alignment) const;
    bool Accepts(QWidget *editor, bool byMouse = false);
    bool GoesOnAsNumber(const QKeyEvent &key, const QLineEdit *line);

    QAbstractItemView *const FView;
    TDataSetModel *const FModel;
    mutable QPointer<TFormControl> FControl;
    mutable std::unique_ptr<TFormValue> FValue;
    mutable bool FTyped = false, FHasTyped = false;
    bool FAsked = false;           // the value led to a question, or was chosen in another window
    mutable bool FGivenUp = false; // that choice: the same command doesn't ask for it again
    TRefusal FRefusal;
    QPointer<QWidget> FReason;
    int FFoundColumn = -1, FFoundLength = 0;
};
