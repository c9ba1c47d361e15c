#pragma once

#include <QTreeWidget>

#include "platform/data/TSqlText.h"
#include "platform/forms/TTypedList.h"

/// A short list in which one line is always chosen, by arrows or by the first letters of anything in it. Each line
/// stands for a number.
class TPickList : public TTypedList<QTreeWidget>
{
public:
    TPickList(const QString &name, const QStringList &titles);

    struct TLine
    {
        int Key;
        QStringList Texts;
    };
    /// The wanted line is chosen, or else the first.
    void SetLines(const QList<TLine> &lines, const QString &icon, int wanted);
    /// The first column is the key, the others are shown.
    static QList<TLine> LinesOf(const TSqlText &sql);
    void Choose(int key);

    int Count() const { return topLevelItemCount(); }
    int Chosen(int none = 0) const { return currentItem() ? currentItem()->data(0, Qt::UserRole).toInt() : none; }

    QSize sizeHint() const override { return minimumSizeHint(); }
    QSize minimumSizeHint() const override;
};
