#include "TEUpodobania.h"

#include <QColorDialog>
#include <QFontDialog>

#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/forms/TFormView.h"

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

/// A value that is shown in words, and changed in a dialog of its own.
TFormElement Picked(const QString &name, const std::function<QString()> &text, const std::function<void()> &pick)
{
    TFormElement shown = Shown({}, name + ':');
    shown.P.Get = [text] { return QVariant(text()); };
    return pick ? TFormElement(Row{shown.Wide(), Button("Zmień...", pick)}) : shown;
}

TFormElement ColourEditor(TUpodobania &values, const QString &name)
{
    auto *const button = new QPushButton;
    button->setAutoDefault(false);
    const auto show = [&values, name, button] {
        const QColor colour = values.ReadColor(name);
        QPixmap swatch(button->iconSize());
        swatch.fill(colour.isValid() ? colour : Qt::transparent);
        button->setIcon(swatch);
        button->setText(colour.isValid() ? colour.name() : "(nie znany)");
    };
    QObject::connect(button, &QPushButton::clicked, button, [&values, name, button, show] {
        if (const QColor colour = QColorDialog::getColor(values.ReadColor(name), button, name); colour.isValid())
            values.WriteColor(name, colour);
        show();
    });
    show();
    return Row{Control(button)}.Caption(name + ':');
}

TFormElement FontEditor(TUpodobania &values, const QString &name)
{
    const auto text = [&values, name] {
        const QFont font = values.ReadFont(name);
        return QString("%1, %2").arg(font.family()).arg(font.pointSize());
    };
    return Picked(name, text, [&values, name] {
        bool chosen = false;
        const QFont font = QFontDialog::getFont(&chosen, values.ReadFont(name), QApplication::activeWindow(), name);
        if (chosen)
            values.WriteFont(name, font);
    });
}

TFormElement FileEditor(TUpodobania &values, const QString &name)
{
    const auto text = [&values, name] { return values.ReadBlob(name).isEmpty() ? "(Pusty)" : "<Binarne>"; };
    return Picked(name, text, [&values, name] {
        QString fileName;
        if (!DBScreenApp->OpenFileDialog(fileName, {}, "Wszystkie pliki (*)|*"))
            return;
        QFile file(fileName);
        if (!file.open(QFile::ReadOnly))
            throw EError(QString("Nie można odczytać pliku \"%1\": %2").arg(fileName, file.errorString()));
        values.WriteBlob(name, file.readAll());
    });
}

/// What only the program writes.
TFormElement KindOf(const QString &name, int type)
{
    static const QHash<int, QString> kinds = {
        {upGraphic, "<Grafika>"}, {upIcon, "<Ikona>"}, {upBitmap, "<Bitmapa>"}, {upMetafile, "<Metaplik>"}};
    return Picked(name, [type] { return kinds.value(type, "<Obiekt>"); }, {});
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
    case upColor:
        return ColourEditor(values, name);
    case upFont:
        return FontEditor(values, name);
    case upBlob:
        return FileEditor(values, name);
    case upDate:
    case upDateTime:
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
        if (type >= upObject)
            return KindOf(name, type);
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
    QList<std::tuple<QString, int, QStringList>> preferences; // an editor that reads its value may move the rows
    ReadEachRow(rows, [&] {
        preferences.emplaceBack(rows["Name"]->AsString(), rows["Type"]->AsInteger(),
                                rows["ValueList"]->AsString().split("\r\n", Qt::SkipEmptyParts));
    });
    for (const auto &[name, type, lines] : preferences)
        form.Children.push_back(Editor(FChanged, name, type, lines));
    SetForm(form);
    View()->EnterMovesOn = false; // most people change one
}

bool TEUpodobania::ApplyResult()
{
    FPreferences.SetPropsText(FChanged.GetPropsText());
    return true;
}
