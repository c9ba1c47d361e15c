#pragma once

#include <QList>

#include "Form.h"

class QGridLayout;
class QTabWidget;
class TDBGridMT;

/// Puts the elements of a description into place: captions in one column, fields behind them, blocks over the whole
/// width. Short fields above each other end at one edge, long ones at that of their group. It makes all widgets but the
/// fields, and connects none.
class TFormLayout
{
public:
    /// Makes a field's control. It gives that of a field that must be filled in `Signs::Required`: its caption is
    /// marked.
    using TFieldMaker = std::function<QWidget *(const TElementProps &field, QWidget *owner)>;

    /// Makes the tables of forms; the framework has its own kind, which can do more.
    static TDBGridMT *(*NewGrid)(QWidget *owner);

    TFormLayout(QWidget *root, const std::vector<TFormElement> &elements, const TFieldMaker &makeField);

    /// Distances are parts of a line's height, so that large type has room as well.
    void FollowFont();

    /// The elements with the widgets that stand for them.
    struct TPart
    {
        TElementProps Element;
        QList<QWidget *> Widgets;
        QTabWidget *Pages = nullptr; // that the page belongs to
        int Page = 0;
    };
    std::vector<TPart> Parts;

private:
    struct TCell;

    QWidget *Fill(QWidget *holder, const std::vector<TFormElement> &elements, bool padded = false);
    void AddRow(const TCell &row, const TFormElement &element);
    void AddCell(const TCell &cell, const TFormElement &element);
    QWidget *Make(const TFormElement &element, const TCell &cell);
    QWidget *MakeRow(const TFormElement &row, QWidget *owner);
    QWidget *MakePages(const TFormElement &pages, QWidget *owner);
    void Space(QGridLayout *grid);
    void Space(QWidget *row);

    QWidget *FRoot;
    TFieldMaker FMakeField;
    QList<QGridLayout *> FGrids;
    QList<QWidget *> FRows;
};
