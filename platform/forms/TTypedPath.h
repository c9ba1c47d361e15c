#pragma once

#include <QElapsedTimer>
#include <QPersistentModelIndex>
#include <QSet>
#include <QString>

#include "TDBGridMT.h"

/// What a table remembers of who types into it, so that it leads him on as his paper does.
struct TTypedPath
{
    // Where he has pointed
    QPersistentModelIndex Pressed; // the cell that the last click was for, wherever it stands now
    bool Opens = false;            // as it was the current one already
    QPersistentModelIndex Chosen;  // the cell that a window has chosen for him
    bool LooksAway = false;        // into another window, and comes back to the cell where he was

    // Which way he goes
    bool TypesDown = false, MeansDown = false; // the current column, and also in the next record
    bool ByEnter = false, FromCell = false;    // now, out of one that is open
    QPersistentModelIndex CameTyping;          // down or up a column, whether it is open there or not
    QPersistentModelIndex Tabbed;              // from there he has gone along the row
    QPersistentModelIndex Passed;              // the same where he has typed nothing yet
    QPersistentModelIndex Entered;             // the same by Enter, which goes on so
    QPersistentModelIndex ToFill;           // still empty, while he mends a cell before it: Enter doesn't end the row
    QPersistentModelIndex Ended;            // behind it nothing more is typed
    QPersistentModelIndex LedUp;            // from another column
    TDBGridMT::TTypedDown TypedDown{-1, 0}; // before he was led to LedTo
    std::pair<QString, int> LedTo;          // a row and a column

    // What he has typed
    QPersistentModelIndex Edited;             // the cell that is open
    QPersistentModelIndex TypedCell;          // the last one whose editor has closed with a value
    QSet<QString> TypedRows;                  // in which a cell was open
    QSet<std::pair<QString, int>> TypedCells; // rows and columns in which he has typed a value
    QElapsedTimer GivenUp;                    // since Escape has closed a cell, until another key follows
    QString GivenUpText;                      // with that, until he goes on

    // Where he was when he went to mend something
    QPersistentModelIndex Left;         // for a row above, in a new one that he was typing
    bool HasLeftTyped = false;          // the value of that one, so that the next one follows
    bool HasLeftDown = false;           // or in one that stood there, as he was typing down its column
    QPersistentModelIndex Back;         // the same, since he has come back, until another key follows
    QString OwnRow;                     // a new one, and he has pressed keys there
    QPersistentModelIndex BesideNew;    // the cell beside a new row that was given up
    bool IsUnasked = false;             // he hasn't gone to this row himself: a name begins another one
    QPersistentModelIndex LeftNewFor;   // he has left an empty new row for it, while he types one after the other
    bool CameUp = false;                // from an empty new row, and no other key than an arrow has followed
    QPersistentModelIndex BesideMended; // the reckoned cell beside a figure mended above: it may be wrong, too
    /// The cell below a value mended so. No name of what he types begins with a figure, which is another one of that
    /// column.
    QPersistentModelIndex BelowMended;
};
