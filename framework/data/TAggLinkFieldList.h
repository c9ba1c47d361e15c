#pragma once

#include <QHash>
#include <QString>

class TField;

/// Which aggregate field stands below which column of a list.
class TAggLinkFieldList
{
public:
    /// The sum takes over how the column is called and written.
    void AddLink(const TField &column, TField &sum);
    /// Null for a column without one.
    TField *FindLinkedField(const TField &column) const;

    bool IsEmpty() const { return FSums.isEmpty(); }
    void Clear() { FSums.clear(); }

private:
    QHash<QString, QString> FSums; // by column
};
