#pragma once

/// What windows, fields and commands say of themselves to those who don't know their class. Each is a property of the
/// widget, true unless something else is said here.
namespace Signs {

// Of questions and messages
inline constexpr char Called[] = "called";     // a command has led to it: keys typed at once may be its answer
inline constexpr char Known[] = "known";       // he has read the same before
inline constexpr char Foreseen[] = "foreseen"; // each such command asks it: he knows it before it comes
inline constexpr char Keeps[] = "keeps";       // whether what was typed is to be saved; false for all other questions
inline constexpr char Offers[] = "offered";    // something more, which the next command declines
inline constexpr char Tells[] = "tells";       // what he has to read: a habitual Enter is none that answers it
inline constexpr char Remark[] = "remark";     // about what he has chosen: what he types waits for the window below
inline constexpr char Leaves[] = "leaves";     // Escape has led to it
inline constexpr char Unseen[] = "unseen";     // what was typed before anybody saw it, as a text
inline constexpr char Missed[] = "missed";     // when a command was given that nobody got

// Of windows
inline constexpr char Passing[] = "passing";         // it leaves by itself: keys wait for whatever comes then
inline constexpr char Found[] = "found";             // a list of what a typed text may mean
inline constexpr char ShowsNext[] = "showsNext";     // it goes from record to record
inline constexpr char TypesOne[] = "typesOne";       // and he types one value in each
inline constexpr char PageIsKept[] = "pageIsKept";   // of a card: it was opened on the page that was last open
inline constexpr char TypedBefore[] = "typedBefore"; // of a card: the fields that were typed in the last one, as names

// Of fields, tables and windows
inline constexpr char Typed[] = "typed"; // who closes the window is asked; false where it tells that itself

// Of fields
inline constexpr char Lost[] = "lost"; // what was looked for isn't there; false once it is known, or the reason
inline constexpr char TypesAnew[] = "typesAnew"; // the next letter begins another search
inline constexpr char HasText[] = "isTyped";     // what is chosen in the list was typed
inline constexpr char Chosen[] = "chosen";       // by its letter, where he stood already
inline constexpr char Decides[] = "decides";     // what follows is about its value: who leaves it wrong comes back
inline constexpr char ForAll[] = "forAll";       // it is typed once for all rows
inline constexpr char AddsOn[] = "addsOn";       // what is typed stands behind what was there
inline constexpr char AddsLine[] = "addsLine";   // the same, as a line of its own, until he moves in it or types
inline constexpr char CanWait[] = "canWait";     // Enter passes over it, or false
inline constexpr char Required[] = "required";
inline constexpr char Caption[] = "caption"; // that of its row
inline constexpr char Rows[] = "rows";       // the TDataSource of which it shows the current one

// Of tables
inline constexpr char ListsBy[] = "listsBy";           // it holds two lists, which this field tells apart
inline constexpr char ListsNumbers[] = "listsNumbers"; // of names and numbers: a figure is no part of a name
inline constexpr char OnlyTicks[] = "onlyTicks";       // what is ticked there is taken, and no other row
inline constexpr char KeepsOrder[] = "keepsOrder";     // also while he types elsewhere
inline constexpr char LeftAt[] = "left";               // the key of the record to which its card has gone on
inline constexpr char TextsDown[] = "textsDown";       // of their rows: texts are listed as figures are

// Of buttons and commands
inline constexpr char Answers[] = "answers";       // the window's question: arrows lead to it, and it needs no letter
inline constexpr char Discards[] = "discards";     // what is being typed is given up, or asked about
inline constexpr char StaysHere[] = "staysHere";   // where there is nothing to do, he types on
inline constexpr char Everywhere[] = "everywhere"; // all windows offer it

} // namespace Signs
