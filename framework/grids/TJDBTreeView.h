#pragma once

#include "TGridList.h"

/// A list whose rows stand below each other: each names the one above it. The node that is chosen is the dataset's
/// current row.
class TJDBTreeView : public TGridList
{
    Q_OBJECT
public:
    explicit TJDBTreeView(QWidget *owner = nullptr);

    /// The row's key, the key of the one above it, and what the tree shows.
    void SetFields(const QString &masterField, const QString &detailField, const std::vector<TFormElement> &columns);

    void expandAll() { Model()->SetOpenLevels(INT_MAX); }
    /// Nodes of that level, and those above it, show what is below them; the first level is 0.
    void expandToDepth(int level) { Model()->SetOpenLevels(level + 1); }

    /// Nodes can be ticked. That stands in a field of their rows, which is saved at once.
    void SetCheckField(const QString &fieldName);

private:
    void SetChecked(int row, bool checked);

    QString FMasterField, FDetailField, FCheckField;
};
