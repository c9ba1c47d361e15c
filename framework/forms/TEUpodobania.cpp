#include "TEUpodobania.h"

namespace {

/// How they are sorted; stays chosen until the program ends.
int Order = 0;

struct TOrder
{
    const char *Caption, *Fields;
};
constexpr TOrder Orders[] = {{"Sortuj według kategorii właściwości", "Type"},
                             {"Sortuj według nazwy właściwości", "Name"},
                             {"Sortuj według wartości", "Value;Type"}};

TChoices Numbered(const QStringList &lines)
{
    TChoices choices;
    for (const QString &line : lines)
        choices += {int(choices.size()), line, {}};
    return choices;
}

/// The editor that a preference's type asks for, over the typed values.
TFormElement Editor(TUpodobania &values, const QString &name, int type, const QStringList &lines)
{
    TFormElement field = Field({}, type == upBool ? name : name + ':');
    const auto over = [&](TEditKind kind, auto get, auto set) {
        field.As(kind);
        field.P.Get = [&values, name, get] { return QVariant::fromValue((values.*get)(name, {})); };
        field.P.Set = [&values, name, set](const QVariant &value) {
            (values.*set)(name, value.value<std::decay_t<decltype((values.*get)(name, {}))>>());
        };
    };
    switch (type) {
    case upBool:
        over(ekCheck, &TUpodobania::ReadBool, &TUpodobania::WriteBool);
        break;
    case upDate:
        over(ekDate, &TUpodobania::ReadDate, &TUpodobania::WriteDate);
        break;
    case upFloat:
        over(ekNumber, &TUpodobania::ReadFloat, &TUpodobania::WriteFloat);
        break;
    case upChoice:
        over(lines.isEmpty() ? ekInteger : ekChoice, &TUpodobania::ReadInteger, &TUpodobania::WriteInteger);
        field.Choices(Numbered(lines));
        break;
    case upMemo:
        over(ekMemo, &TUpodobania::ReadMemo, &TUpodobania::WriteMemo);
        field.Lines(3).Wide();
        break;
    default:
        over(lines.isEmpty() ? ekText : ekCombo, &TUpodobania::ReadString, &TUpodobania::WriteString);
        field.Choices(lines).Wide();
    }
    return field;
}

} // namespace

TEUpodobania::TEUpodobania(TUpodobania &preferences)
    : TEOkCancelDlg("Upodobania"), FPreferences(preferences),
      FChanged(preferences.Stored_Type, preferences.Stored_IdStored)
{
    FChanged.SetPropsText(preferences.GetPropsText());
    Arrange();
}

void TEUpodobania::Arrange()
{
    TChoices orders;
    for (const TOrder &order : Orders)
        orders += {int(orders.size()), QString::fromUtf8(order.Caption), {}};
    Form form{Input(Order).Choices(orders).OnChange([this] {
        // The field that has changed goes with the old form.
        QMetaObject::invokeMethod(
            this, [this] { Arrange(); }, Qt::QueuedConnection);
    })};
    TClientDataSet &rows = FChanged.DataSet();
    rows.SetIndexFieldNames(Orders[Order].Fields);
    for (rows.First(); !rows.Eof(); rows.Next())
        form.Children.push_back(Editor(FChanged, rows["Name"]->AsString(), rows["Type"]->AsInteger(),
                                       rows["ValueList"]->AsString().split("\r\n", Qt::SkipEmptyParts)));
    SetForm(form);
}

bool TEUpodobania::ApplyResult()
{
    FPreferences.SetPropsText(FChanged.GetPropsText());
    return true;
}
