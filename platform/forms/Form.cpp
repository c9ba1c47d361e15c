#include "Form.h"

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

TFormElement::TFormElement(TElementKind kind, const QString &name, const QString &caption)
{
    P.Kind = kind;
    P.Name = name;
    P.Caption = caption;
}

TFormElement &TFormElement::Lines(int count)
{
    P.Lines = count;
    if (P.Edit == ekAuto)
        P.Edit = ekMemo;
    return *this;
}

TFormElement &TFormElement::Choices(const TChoices &choices)
{
    P.Choices = choices;
    if (P.Edit == ekAuto)
        P.Edit = ekChoice;
    return *this;
}

TFormElement &TFormElement::Choices(const QStringList &texts)
{
    TChoices choices;
    for (const QString &text : texts)
        choices += {text, text, {}};
    return Choices(choices);
}

TFormElement &TFormElement::Button(const QString &caption, std::function<void()> action, const QString &hint)
{
    P.SideButtons.push_back({caption, hint, std::move(action)});
    return *this;
}

TFormElement &TFormElement::Choose(std::function<void()> action, const QString &hint)
{
    if (action)
        P.SideButtons.push_back({QStringLiteral("…"), hint, std::move(action), true});
    return *this;
}

TFormElement &TFormElement::Marks(const QString &checked, const QString &unchecked)
{
    P.Checked = checked;
    P.Unchecked = unchecked;
    return As(ekCheck);
}

TFormElement &TFormElement::Remembers(std::function<QStringList()> texts,
                                      std::function<void(const QString &text, bool keep)> remember)
{
    P.Remembered = std::move(texts);
    P.Remember = std::move(remember);
    return As(ekCombo);
}

TFormElement Lookup(const QString &name, const QString &caption, const TLookupList &list)
{
    TFormElement field(feField, name, caption);
    field.P.List = list;
    return field.As(ekLookup);
}

/// As its own list writes it: numbers without empty places.
static QVariant PlainKey(const QVariant &value)
{
    const auto number = value.typeId() == QMetaType::QString ? std::nullopt : ToDecimal(value);
    return number ? QVariant(number->Trimmed().ToString()) : value;
}

QString LookupText(const TLookupList &list, const QVariant &value)
{
    const QVariant key = PlainKey(value);
    const QString plain = key.toString();
    if (plain.isEmpty())
        return {};
    if (list.DataSet && list.DataSet->State() == dsOpening)
        return {}; // the server is slow, and the windows are painted while its answer is waited for
    if (list.DataSet && (!list.Search || list.DataSet->Active())) {
        if (!list.DataSet->Active())
            list.DataSet->Open();
        if (const QVariant text = list.DataSet->Lookup(list.Key, key, list.Shown.section(u';', 0, 0)); text.isValid())
            return PlainText(text);
    }
    if (list.TextOf)
        return list.TextOf(key);
    // Numbers begin with 0 where nothing was chosen yet.
    return plain == u"0" ? QString() : plain;
}

TFormElement Text(const QString &text)
{
    return Text([text] { return text; });
}

TFormElement Text(std::function<QString()> text)
{
    TFormElement element(feText);
    element.P.Text = std::move(text);
    return element;
}

TFormElement Button(const QString &caption, std::function<void()> action)
{
    TFormElement element(feButton, {}, caption);
    element.P.Action = std::move(action);
    return element;
}

TFormElement Grid(TDataSource *rows, const std::vector<TFormElement> &columns)
{
    TFormElement element(feGrid);
    element.P.Rows = rows;
    element.Children = columns;
    return element;
}

TFormElement Control(QWidget *widget, const QString &caption)
{
    TFormElement element(feWidget, {}, caption);
    element.P.Widget = widget;
    return element;
}

Pages &Pages::Current(int &page)
{
    P.Get = [&page] { return page; };
    P.Set = [&page](const QVariant &value) { page = value.toInt(); };
    return *this;
}
