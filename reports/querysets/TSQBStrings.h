#pragma once

#include <QList>
#include <QString>

class QMenu;

/// The saved queries that the program offers: those that lie among the templates of printouts. The company's own go
/// before those that came with the program.
class TSQBStrings
{
public:
    TSQBStrings();

    int Count() const { return int(FQueries.size()); }
    QString Name(int index) const { return FQueries[index].Name; }
    QString FileName(int index) const { return FQueries[index].FileName; }

    /// A command for each.
    void FillMenu(QMenu &menu) const;

private:
    struct TQuery
    {
        QString Name, FileName;
    };
    QList<TQuery> FQueries;
};
