#include "Columns.h"

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

/// However short its values are, no word of its title is cut.
static int WidthUnder(const QString &label, int width)
{
    for (const QString &word : label.section(u'|', -1).split(u' '))
        width = qMax(width, int(word.size()));
    return width;
}

TColumnDef::TColumnDef(const QString &name, const QString &label, int width)
    : Item{.FieldName = name, .DisplayLabel = label, .DisplayWidth = width > 0 ? WidthUnder(label, width) : width}
{
}

TColumnDef &TColumnDef::Format(const QString &format)
{
    Item.DisplayFormat = format;
    return *this;
}

TColumnDef &TColumnDef::ZeroAs(const QString &text)
{
    return Format(QString("%1;-%1;\"%2\"").arg(Item.DisplayFormat, text));
}

TColumnDef &TColumnDef::Align(TAlignment alignment)
{
    Item.Alignment = alignment;
    return *this;
}

TColumnDef &TColumnDef::Hidden()
{
    Item.Visible = false;
    return *this;
}

TColumnDef &TColumnDef::Needs(const QStringList &rights)
{
    Item.Rights = rights;
    return *this;
}

TColumnDef &TColumnDef::Sum()
{
    Item.SummaryOptions.FooterKind = jskSum;
    return *this;
}

TColumnDef &TColumnDef::OneOf(const QStringList &texts)
{
    QStringList values;
    for (int value = 0; value < texts.size(); ++value)
        values += QString::number(value);
    return OneOf(texts, values);
}

TColumnDef &TColumnDef::OneOf(const QStringList &texts, const QStringList &values)
{
    Item.EditorOptions.EditorProps = ekChoice;
    Item.EditorOptions.ComboItems = texts;
    Item.EditorOptions.ComboValues = values;
    return Align(taLeftJustify);
}

TColumnDef &TColumnDef::Pictures(const QStringList &icons)
{
    Item.EditorOptions.Images = icons;
    return *this;
}

TColumnDef &TColumnDef::From(TDataSet *rows, const QString &key, const QString &shown)
{
    Item.EditorOptions.LookupDataSet = rows;
    Item.EditorOptions.LookupKeyFields = key;
    Item.EditorOptions.LookupListFieldNames = shown;
    return Align(taLeftJustify);
}

TColumnDef &TColumnDef::Frozen()
{
    Item.ExtOptions.Frozen = true;
    return *this;
}

TColumnDef &TColumnDef::Under(const QString &column)
{
    Item.ExtOptions.Under = column;
    return *this;
}

TColumnDef &TColumnDef::Button(std::function<void(TField *)> handler)
{
    Item.OnEditButtonClick = std::move(handler);
    return *this;
}

TColumnDef &TColumnDef::ImmediatePost()
{
    Item.EditorOptions.ImmediatePost = true;
    return *this;
}

TColumnDef &TColumnDef::OnGetText(std::function<void(TField *, QString &, bool)> handler)
{
    Item.OnGetText = std::move(handler);
    return *this;
}

TColumnDef &TColumnDef::ReadOnly()
{
    Item.ReadOnly = true;
    return *this;
}

TColumnDef &TColumnDef::NotCopied()
{
    Item.NotCopied = true;
    return *this;
}

TColumnDef &TColumnDef::Required()
{
    Item.Required = true;
    return *this;
}

TColumnDef &TColumnDef::Default(const QString &value)
{
    Item.DefaultExpression = value;
    return *this;
}

TColumnDef &TColumnDef::Rule(const QString &condition, const QString &message)
{
    Item.CustomConstraint = condition;
    Item.ConstraintErrorMessage = message;
    return *this;
}

TColumnDef &TColumnDef::Size(int size)
{
    Item.Size = size;
    return *this;
}

TColumnDef &TColumnDef::OnSetText(std::function<void(TField *, const QString &)> handler)
{
    Item.OnSetText = std::move(handler);
    return *this;
}

TColumnDef &TColumnDef::OnValidate(std::function<void(TField *)> handler)
{
    Item.OnValidate = std::move(handler);
    return *this;
}

TColumnDef &TColumnDef::OnChange(std::function<void(TField *)> handler)
{
    Item.OnChange = std::move(handler);
    return *this;
}

TColumnDef &TColumnDef::Optional()
{
    Item.Optional = true;
    return *this;
}

TColumnDef &TColumnDef::Calculated(TFieldType type)
{
    Item.FieldKind = fkCalculated;
    Item.DataType = type;
    return *this;
}

TColumnDef Col(const QString &name, const QString &label, int width)
{
    return {name, label, width};
}

TColumnDef Money(const QString &name, const QString &label, int width)
{
    return Col(name, label, width).Format(MoneyFormat);
}

TColumnDef Price(const QString &name, const QString &label, int width)
{
    return Col(name, label, width).Format(PriceFormat);
}

TColumnDef Quantity(const QString &name, const QString &label, int width)
{
    return Col(name, label, width).Format(QuantityFormat);
}

TColumnDef Percent(const QString &name, const QString &label, int width)
{
    return Col(name, label, width).Format(PercentFormat);
}

TColumnDef YesNo(const QString &name, const QString &label, int width)
{
    TColumnDef column = Col(name, label, width).OneOf({"Nie", "Tak"});
    column.Item.EditorOptions.EditorProps = ekCheck;
    return column;
}

TColumnDef Unseen(const QString &name)
{
    TColumnDef column = Col(name);
    column.Item.ExtOptions.IsSystemField = true;
    return column;
}

TColumnDef OtherColumns()
{
    return Col("*");
}

static void SetPlanned(TField &day, const QString &text, const QDateTime &beginning)
{
    const bool isDay = day.DataType() == ftDate, isHour = IsTimeAlone(text);
    auto moment = isDay && isHour ? std::nullopt : ParsePlanned(text, day.AsDateTime(), beginning.date());
    if (moment && isHour && *moment < beginning)
        moment = FirstFrom(beginning, moment->time());
    day.SetValue(!moment ? QVariant(text) : isDay ? QVariant(moment->date()) : QVariant(*moment));
}

void SetPlannedDay(TField *day, const QString &text)
{
    SetPlanned(*day, text, {});
}

std::function<void(TField *day, const QString &text)> SetEndOf(const QString &beginning)
{
    return [beginning](TField *day, const QString &text) {
        SetPlanned(*day, text, day->DataSet()->FieldByName(beginning)->AsDateTime());
    };
}
