#include "EditField.h"

#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TFieldRef.h"

static void SetText(const TFieldRef &field, const QString &text)
{
    if (!field->DataSet()->IsEditing())
        field->DataSet()->Edit();
    field->SetText(text);
}

/// Several of the choices, kept as one text.
static void ChooseSeveral(const TFieldRef &field, const TChoices &choices)
{
    static const QRegularExpression separators(QStringLiteral("[;\\r\\n]+"));
    QStringList texts, chosen = field->AsString().split(separators, Qt::SkipEmptyParts);
    for (const TChoice &choice : choices)
        texts += choice.Text;
    if (DBScreenApp->ChooseCheckList(chosen, texts, field->DisplayLabel()))
        SetText(field, chosen.join(QLatin1Char(';')));
}

static void LoadDocument(const TFieldRef &field)
{
    QString name;
    const QString kinds = QStringLiteral("Dokument RTF|*.rtf|Dokument Tekstowy|*.txt|Wszystkie|*.*");
    if (!DBScreenApp->OpenFileDialog(name, QStringLiteral("rtf"), kinds))
        return;
    const QString text = ReadTextFile(name);
    if (!text.startsWith(u"{\\rtf"))
        return SetText(field, text);
    QTextDocument document;
    document.setHtml(RtfToSimpleHtml(text));
    SetText(field, document.toPlainText());
}

TFormElement EditField(TDataSet &values, const QString &name, const QString &caption, TEditVarItem::TEditDataType kind,
                       const TChoices &choices, int lines)
{
    TFormElement field = Field(name, caption);
    const auto with = [&values, name](void (*action)(const TFieldRef &)) {
        return [&values, name, action] { action(values.FieldByName(name)); };
    };
    switch (kind) {
    case edtLabel:
        return Text(caption);
    case etShape:
        return Text(QString());
    case edtDBText:
        return Shown(name, caption);
    case edtMemo:
        return field.Lines(qMax(lines, 4));
    case edtMemoRTF:
        return field.Lines(qMax(lines, 4)).Button("Otwórz", with(LoadDocument));
    case edtCheckList:
        return field.Lines(3).Button("Edytuj",
                                     [&values, name, choices] { ChooseSeveral(values.FieldByName(name), choices); });
    case edtList:
    case edtListValues:
        return field.Choices(choices).As(ekList);
    case edtComboValues:
        return field.Choices(choices);
    case edtRadioPanel:
        return field.Choices(choices).As(ekRadio);
    case edtDatePicker:
        return field.As(ekDate);
    case edtDatePickerAndTime:
        return field.As(ekDateTime);
    case edtCheckBox: {
        const bool named = choices.size() > 1;
        return field.Marks(named ? choices[1].Value.toString() : QStringLiteral("1"),
                           named ? choices[0].Value.toString() : QStringLiteral("0"));
    }
    default:
        return choices.isEmpty() ? field : field.Choices(choices).As(ekCombo);
    }
}
