#pragma once

#include "TFieldDefsCollection.h"

// The columns of a dataset. Each begins with its kind; what else is to be said is added with a point:
//
//     rows.FieldDefs = {Col("symbol", "Symbol", 18).Required(),
//                       Col("typ", "Typ").OneOf({"towar", "usługa"}).Default("0"),
//                       Quantity("ilosc", "Stan|Ilość"),
//                       Money("wartosc", "Stan|Wartość").Sum().ReadOnly(),
//                       YesNo("nieaktywny", "Nieaktywny").Hidden()};
//
// Columns of the SELECT that are not named are hidden, unless the list ends with OtherColumns().

// How amounts are written everywhere: in columns of these kinds, in forms and on paper.
inline constexpr char MoneyFormat[] = "###,##0.00";
inline constexpr char PriceFormat[] = "###,##0.00##";
inline constexpr char QuantityFormat[] = "###,##0.###";
inline constexpr char PercentFormat[] = "##0.00\"%\"";

/// One column while it is declared.
class TColumnDef
{
public:
    TColumnDef(const QString &name, const QString &label, int width);
    operator TFieldDefsItem() const { return Item; }

    // How it is shown
    TColumnDef &Format(const QString &format);
    /// The text in place of a zero; other numbers keep the format given so far.
    TColumnDef &ZeroAs(const QString &text);
    TColumnDef &Align(TAlignment alignment);
    /// The column is hidden until a user switches it on.
    TColumnDef &Hidden();
    /// Who lacks one of these rights sees the column nowhere.
    TColumnDef &Needs(const QStringList &rights);
    /// The column is added up below the list.
    TColumnDef &Sum();
    /// The numbers from 0 on stand for these texts.
    TColumnDef &OneOf(const QStringList &texts);
    TColumnDef &OneOf(const QStringList &texts, const QStringList &values);
    /// The names of the icons that stand beside the texts of OneOf, in their order.
    TColumnDef &Pictures(const QStringList &icons);
    /// The column holds a key of these rows. People read what the first of the shown fields holds, and choose by typing
    /// it.
    TColumnDef &From(TDataSet *rows, const QString &key, const QString &shown);
    /// The column stays in sight, with all before it, while the others scroll.
    TColumnDef &Frozen();
    /// Makes a record take several lines. "Ilość|Jest" under "Ilość|Było" has the title "Ilość", and the last words
    /// name the lines.
    TColumnDef &Under(const QString &column);
    TColumnDef &OnGetText(std::function<void(TField *field, QString &text, bool display)> handler);

    // What may be written
    TColumnDef &ReadOnly();
    TColumnDef &Required();
    /// People type it for this row alone: its number, or what has come of it. A pasted row gets its own.
    TColumnDef &NotCopied();
    /// The value in new rows, as SQL writes a constant.
    TColumnDef &Default(const QString &value);
    /// What every row must obey, written as a filter is, and what the user is told otherwise.
    TColumnDef &Rule(const QString &condition, const QString &message);
    /// A text takes at least so many characters, whatever the SELECT makes of it.
    TColumnDef &Size(int size);
    /// The button "…" in its cell; F4 and Ctrl+Enter press it too.
    TColumnDef &Button(std::function<void(TField *field)> handler);
    /// A change in the column's cell posts the row.
    TColumnDef &ImmediatePost();
    TColumnDef &OnSetText(std::function<void(TField *field, const QString &text)> handler);
    TColumnDef &OnValidate(std::function<void(TField *field)> handler);
    TColumnDef &OnChange(std::function<void(TField *field)> handler);

    /// Some of the list's SELECTs lack the column. Any other column that is not there raises.
    TColumnDef &Optional();
    /// No column of the SELECT: the shell computes it.
    TColumnDef &Calculated(TFieldType type);

    TFieldDefsItem Item;
};

// The kinds. A bar in the label divides the levels of its title; the width is in characters, 0 leaves it to the data.
TColumnDef Col(const QString &name, const QString &label = {}, int width = 0);
TColumnDef Money(const QString &name, const QString &label, int width = 12);
/// The price of one unit: it may have four places.
TColumnDef Price(const QString &name, const QString &label, int width = 12);
TColumnDef Quantity(const QString &name, const QString &label, int width = 10);
TColumnDef Percent(const QString &name, const QString &label, int width = 8);
TColumnDef YesNo(const QString &name, const QString &label, int width = 0);
/// Part of the row, but nothing for people to see: the key of what they choose, or what they fill in beside the table.
TColumnDef Unseen(const QString &name);
/// All columns that are not named are shown as the SELECT has them.
TColumnDef OtherColumns();

/// For OnSetText of days that are planned, see ParsePlanned; and of one until which something holds that begins on the
/// day of another field.
void SetPlannedDay(TField *day, const QString &text);
std::function<void(TField *day, const QString &text)> SetEndOf(const QString &beginning);
