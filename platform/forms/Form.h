#pragma once

#include <QDateTime>
#include <QIcon>
#include <QStringList>
#include <QVariant>

#include <functional>
#include <vector>

#include "platform/data/TDecimal.h"

class QWidget;
class TDataSet;
class TDataSource;

// A window is described the way a clerk would draw it: its fields in the order in which they are read and filled in,
// what stands beside each other in a row, boxes with a title, pages.
//
//     Form{
//         Field("symbol", "&Symbol:").UpperCase().Width(10),
//         Field("nazwa", "&Nazwa:").Wide(),
//         Row{Field("ulica", "Ulica:").Width(30), Field("NrDomu", "Nr domu:").Width(6)},
//         Group{"Płatności",
//               Field("sposob", "Sposób:").Choices({{1, "gotówka"}, {2, "przelew"}}),
//               Field("termin", "Termin (dni):").Enabled([this] { return PaysLater(); })},
//         Field("uwagi", "Uwagi:").Lines(4),
//     }
//
// Positions and sizes follow from that: captions stand in one column, fields are as wide as what they hold, and all
// grows with the font. A named field takes its value, and whatever else is known of it, from where the whole form gets
// its values: over a dataset it knows its kind, its width and its longest text. What is kept as a key is chosen by the
// texts of the list it belongs to, found while they are typed:
//
//     Lookup("vat", "Stawka VAT:", {Rates, "idn", "Opis"}),
//     Lookup("DostawcaGUID", "&Dostawca", {Suppliers, "GUID", "Nazwa;Miasto"}).Choose([this] { ChooseSupplier(); }),
//
// Input() edits a variable of the program:
//
//     int copies = 1;
//     Form{Input(copies, "Liczba kopii:")}
//
// The Alt keys of captions are the "&" in them; where two are equal or one has none, the window finds a free letter.

/// How a value is edited.
enum TEditKind {
    ekAuto, // as its type has it
    ekText,
    ekInteger,
    ekNumber,
    ekDate,
    ekTime,
    ekDateTime,
    ekMemo,      // several lines
    ekSpin,      // a whole number with arrows
    ekCheck,     // yes or no
    ekChoice,    // one of a few, dropped down
    ekCombo,     // free text with proposals
    ekRadio,     // one of a few, all in sight beside each other
    ekList,      // the same below each other
    ekCheckList, // some of a few
    ekLookup,    // a row of a list, found by typing
    ekDuration,  // "3 godz. 15 min."; its format says how
    ekPicture,
    ekShown // a text to read
};

/// A value to choose, the text that stands for it, and a picture for lists.
struct TChoice
{
    QVariant Value;
    QString Text;
    QIcon Icon;
};
using TChoices = QList<TChoice>;

/// The rows a value is chosen from. The field keeps what Key holds; people read and type what the Shown columns hold
/// (names with ";" between, the first stands in the field).
struct TLookupList
{
    TDataSet *DataSet = nullptr; // opened when first needed; without one the field shows its bare value
    QString Key, Shown;
    /// For lists too long to be read at once: brings the rows for the text typed so far.
    std::function<void(const QString &typed)> Search = {};
    /// Then the text of a value whose row is not there.
    std::function<QString(const QVariant &key)> TextOf = {};
};

/// What people read for a key of the list.
QString LookupText(const TLookupList &list, const QVariant &key);

/// What is said of a field as a column of a table.
struct TColumnProps
{
    QString Under; // the column below which it stands in each record
    bool Frozen = false, Focusing = true, Moving = true;
    bool ImmediatePost = false, AutoSelect = true, ShowEditButtons = false;
    int DropDownRows = 0, DropDownWidth = 0; // 0: as its list needs; the width in pixels
};

enum TElementKind { feField, feText, feButton, feWidget, feGrid, feRow, feColumn, feGroup, fePages, fePage };

/// What a description says of one element; read by the form that is made from it.
struct TElementProps
{
    struct TSideButton
    {
        QString Caption, Hint;
        std::function<void()> Action;
        bool Chooses = false; // F4 presses it too
    };

    TElementKind Kind;
    QString Name, Caption, Hint, Format;
    QIcon Icon;
    TEditKind Edit = ekAuto;
    int Width = 0, Lines = 0, MaxLength = 0;
    int Lowest = INT_MIN, Highest = INT_MAX;
    bool Wide = false, UpperCase = false, Capitalize = false, Password = false, ReadOnly = false, Required = false,
         Heading = false;
    bool Optional = false, Planned = false;
    bool CanWait = false; // Enter passes over it as over a tick; Tab leads there
    bool Link = false, AnyText = false, ThreeStates = false;
    QString Checked, Unchecked;
    TChoices Choices;
    TLookupList List;
    TColumnProps InTable;
    std::function<QStringList()> Remembered;
    std::function<void(const QString &text, bool keep)> Remember;
    std::vector<TSideButton> SideButtons;
    std::function<QVariant()> Get, DayOfHour;
    std::function<void(const QVariant &value)> Set, Check;
    std::function<void()> OnChange, Action;
    std::function<bool()> Visible, Enabled;
    std::function<QString()> Text;
    QWidget *Widget = nullptr;
    TDataSource *Rows = nullptr;
};

/// One element of a description. The names further below make them; what else is to be said is added with a point.
class TFormElement
{
public:
    explicit TFormElement(TElementKind kind, const QString &name = {}, const QString &caption = {});

    // How it looks
    /// The caption of a row stands before it in line with the other captions, in place of its first field's.
    TFormElement &Caption(const QString &text) { return P.Caption = text, *this; }
    TFormElement &Width(int characters) { return P.Width = characters, *this; }
    /// Takes all the width there is.
    TFormElement &Wide() { return P.Wide = true, *this; }
    /// Several lines of text, or of a list.
    TFormElement &Lines(int count);
    TFormElement &Hint(const QString &text) { return P.Hint = text, *this; }
    TFormElement &Icon(const QIcon &icon) { return P.Icon = icon, *this; }
    /// As numbers and dates are written: "0.00", "yyyy-mm-dd".
    TFormElement &Format(const QString &format) { return P.Format = format, *this; }
    /// A text that stands out.
    TFormElement &Heading() { return P.Heading = true, *this; }

    // What may be typed
    TFormElement &As(TEditKind kind) { return P.Edit = kind, *this; }
    TFormElement &Choices(const TChoices &choices);
    /// Values that are their own texts.
    TFormElement &Choices(const QStringList &texts);
    TFormElement &UpperCase() { return P.UpperCase = true, *this; }
    /// Names begin with a capital letter, however they are typed.
    TFormElement &Capitalize() { return P.Capitalize = true, *this; }
    TFormElement &Password() { return P.Password = true, *this; }
    TFormElement &MaxLength(int characters) { return P.MaxLength = characters, *this; }
    TFormElement &Range(int lowest, int highest) { return P.Lowest = lowest, P.Highest = highest, *this; }
    TFormElement &ReadOnly() { return P.ReadOnly = true, *this; }
    /// Enter passes over other ticks.
    TFormElement &Required() { return P.Required = true, *this; }
    /// The day of an input lies ahead (ParsePlanned); a column says so itself. Where no day stands yet, an hour alone
    /// is of the one that is given here.
    TFormElement &Planned(std::function<QVariant()> day = {})
    {
        return P.Planned = true, P.DayOfHour = std::move(day), *this;
    }
    /// What an input is called where it is looked for, as by a server that refuses its value.
    TFormElement &Named(const QString &name) { return P.Name = name, *this; }
    /// A rule for new values: an error raised here keeps the old one, and its text stands beside the field.
    TFormElement &Check(std::function<void(const QVariant &value)> rule) { return P.Check = std::move(rule), *this; }

    /// People may type also what stands in no list.
    TFormElement &AnyText() { return P.AnyText = true, *this; }
    /// The texts of a check box that mean yes and no, with ";" between; the first ones are written.
    TFormElement &Marks(const QString &checked, const QString &unchecked);
    /// A check box that may also say nothing.
    TFormElement &ThreeStates() { return P.ThreeStates = true, *this; }
    /// Proposes what was typed here before; Ctrl+D forgets the text that stands in the field.
    TFormElement &Remembers(std::function<QStringList()> texts,
                            std::function<void(const QString &text, bool keep)> remember);

    // As a column of a table
    /// The column stays in sight, with all before it, while the others scroll.
    TFormElement &Frozen() { return P.InTable.Frozen = true, *this; }
    /// Makes a record take several lines. "Ilość|Jest" under "Ilość|Było" has the title "Ilość", and the last words
    /// name the lines.
    TFormElement &Under(const QString &column) { return P.InTable.Under = column, *this; }

    // What hangs on it
    /// An address, opened by a double click or the button in the field: a page, a mailbox, a telephone, a file.
    TFormElement &Link() { return P.Link = true, *this; }
    TFormElement &OnChange(std::function<void()> action) { return P.OnChange = std::move(action), *this; }
    /// A button right behind the field, for changing it: where nothing may be changed, it is greyed.
    TFormElement &Button(const QString &caption, std::function<void()> action, const QString &hint = {});
    /// The button "…" that leads to where the value can be chosen with care; F4 presses it where nothing drops down,
    /// Shift+F4 always. Without an action there is no button.
    TFormElement &Choose(std::function<void()> action, const QString &hint = {});
    // Asked again after every change in the form. What is hidden leaves no gap.
    TFormElement &Visible(std::function<bool()> when) { return P.Visible = std::move(when), *this; }
    TFormElement &Enabled(std::function<bool()> when) { return P.Enabled = std::move(when), *this; }
    /// The dataset may lack the field, which is left out then. Any other name that it does not know raises.
    TFormElement &Optional() { return P.Optional = true, *this; }

    TElementProps P;
    std::vector<TFormElement> Children;
};

/// A value by its name: a column of the dataset, an entry of the map that the form stands over.
inline TFormElement Field(const QString &name, const QString &caption = {})
{
    return TFormElement(feField, name, caption);
}

/// A value kept as a key and chosen from a list while typing.
TFormElement Lookup(const QString &name, const QString &caption, const TLookupList &list);

/// A value that is only read here.
inline TFormElement Shown(const QString &name, const QString &caption = {})
{
    return TFormElement(feField, name, caption).As(ekShown).ReadOnly();
}

/// A variable of the program (QString, bool, int, TDecimal, QDate, QTime, QDateTime, QStringList). It changes when the
/// user leaves the field; a dialog that is cancelled puts the old value back. Numbers cannot be left empty.
template <class T>
TFormElement Input(T &variable, const QString &caption = {})
{
    TFormElement field(feField, {}, caption);
    field.P.Get = [&variable] { return QVariant::fromValue(variable); };
    field.P.Set = [&variable](const QVariant &value) { variable = value.value<T>(); };
    field.P.Required = std::is_same_v<T, int> || std::is_base_of_v<TDecimal, T>;
    return field;
}

/// Text to read; long ones are wrapped. A function's text follows every change.
TFormElement Text(const QString &text);
TFormElement Text(std::function<QString()> text);

TFormElement Button(const QString &caption, std::function<void()> action);

/// The rows of another dataset, such as the positions of a document, to be changed there unless they are ReadOnly().
/// Columns are described as fields are; none means all that the dataset shows.
TFormElement Grid(TDataSource *rows, const std::vector<TFormElement> &columns = {});

/// Any widget, where the description ends.
TFormElement Control(QWidget *widget, const QString &caption = {});

/// Elements beside each other.
struct Row : TFormElement
{
    Row(std::initializer_list<TFormElement> elements) : TFormElement(feRow) { Children = elements; }
};

/// Elements below each other: what a form is, and what a row may hold.
struct Column : TFormElement
{
    Column(std::initializer_list<TFormElement> elements) : TFormElement(feColumn) { Children = elements; }
};
using Form = Column;

/// A column in a box with a title.
struct Group : TFormElement
{
    template <class... E>
    Group(const QString &caption, const E &...elements) : TFormElement(feGroup, {}, caption)
    {
        Children = {elements...};
    }
};

struct Page : TFormElement
{
    template <class... E>
    Page(const QString &caption, const E &...elements) : TFormElement(fePage, {}, caption)
    {
        Children = {elements...};
    }
};

struct Pages : TFormElement
{
    Pages(std::initializer_list<TFormElement> pages) : TFormElement(fePages) { Children = pages; }
    /// The page in front, by number from 0; follows the user.
    Pages &Current(int &page);
};
