#pragma once

#include <QPointer>
#include <QStyledItemDelegate>

#include <memory>

class QAbstractItemView;
class TDataSetModel;
class TFormControl;
class TFormValue;

/// The cells of tables and trees over a TDataSetModel: they look as their column and row want it, and are edited with
/// the controls that forms have.
class TCellDelegate : public QStyledItemDelegate
{
    Q_OBJECT
public:
    explicit TCellDelegate(QAbstractItemView *view);
    ~TCellDelegate() override;

    int Lines = 1; // of text in a row
    bool RowLines = true, ColLines = false, ShowGraphics = true;
    /// The beginning of the current row's text that somebody has typed to find it.
    void SetFound(int column, int length);

    int RowHeight() const;
    /// Where a line with others below it is opened and closed; empty for one without.
    QRect MarkRect(const QModelIndex &index) const;
    /// Writes what is being typed into the field; an error is raised, and the cell goes on being edited.
    void TakeOver();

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
    int IndentOf(const QModelIndex &index) const;
    void PaintMark(QPainter &painter, const QModelIndex &index) const;
    void PaintHeading(QPainter &painter, const QStyleOptionViewItem &option, const QModelIndex &index) const;
    void PaintText(QPainter &painter, const QRect &place, const QModelIndex &index, Qt::Alignment alignment) const;
    bool Accepts(QWidget *editor);

    QAbstractItemView *const FView;
    TDataSetModel *const FModel;
    mutable QPointer<TFormControl> FControl;
    mutable std::unique_ptr<TFormValue> FValue;
    mutable bool FTyped = false;
    int FFoundColumn = -1, FFoundLength = 0;
};
