#include "Form.h"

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
