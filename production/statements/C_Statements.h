#pragma once

#include <QList>
#include <QString>

// What each statement is: its call, what it asks, its columns and sums. Its window and its paper both follow from that.
// The rows come from fr_pr_TOB, fr_pr_TOP and fr_pr_ZEST in their order, with the heading of their group in the column
// "Grupa".

struct TStatementColumn
{
    enum TKind {
        Text,
        Pieces,
        Amount, // two places
        Factor, // four
        Date,
        Blank // filled in by hand in the hall
    };
    enum TSum {
        NoSum,
        GroupSum, // of one piece of what the group is: over all groups it would mean nothing
        Total
    };

    QString Field, Title;
    int Width; // in letters
    TKind Kind = Text;
    TSum Sum = NoSum;

    QString Format() const;
    bool IsNumber() const { return Kind == Pieces || Kind == Amount || Kind == Factor; }
};

struct TStatementTable
{
    QString Code; // of the routine
    QList<TStatementColumn> Columns;
    bool Grouped = false;
    QString Caption;  // of a second table
    QString Counted;  // "Rysunków: " before the number of rows
    QString MarkedIf; // a field that makes its row stand out
};

/// What fills an argument of the call.
enum TStatementArgument {
    saNone,
    saDrawing,
    saElement,
    saDrawings, // symbols: "&A&,&B&"
    saElements,
    saAssortment,
    saCentre,
    saOperation,
    saCondition, // on sub-orders: several are added up
    saCard,
    saAllObjects,
    saOnlyElements,
    saOnlySubAssemblies
};

struct TStatement
{
    QString Id; // its scenario
    QString Caption;
    TStatementTable Table;
    std::array<TStatementArgument, 3> Arguments{};
    TStatementTable Summary; // below the first, on paper
    /// Offered by its window: the same for a needle printer, or for one card another form.
    QString VariantId, VariantCaption;
    bool InMenu = true;
    QStringList Filters; // of a statement of the shop floor, by the names in C_PrintZest.cpp

    bool IsOfTechnology() const { return Id.startsWith(u"PR_TOP"); }
};

const QList<TStatement> &ConstructionStatementList();
const QList<TStatement> &TechnologyStatementList();
/// The statements of what was made, booked, handed on and sent. A caption that begins with "_" begins a group of its
/// menu.
const QList<TStatement> &ShopFloorStatementList();
/// The statement of that id, also by the id of its variant; an unknown one raises.
const TStatement &StatementById(const QString &id);
