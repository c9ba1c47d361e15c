#include "TFRGetValue.h"

#include <QActionGroup>
#include <QVariantList>

#include "EditField.h"
#include "platform/data/Formats.h"
#include "platform/forms/Mnemonics.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

// Values chosen from a list: the texts are shown, the numbers beside them are kept.

static bool IsChoice(const TEditVarItem &item)
{
    return (item.VarType >= -8 && item.VarType <= -5) || (item.VarType == 3 && !item.VarItemList.isEmpty());
}

static TChoices ChoicesOf(const TEditVarItem &item)
{
    static const QRegularExpression lines(QStringLiteral("\\r?\\n"));
    const QStringList texts = item.VarItemList.split(lines, Qt::SkipEmptyParts);
    const QStringList values = item.VarItemValues.split(lines, Qt::SkipEmptyParts);
    TChoices choices;
    for (int i = 0; i < texts.size(); ++i)
        choices += {values.isEmpty() ? texts[i] : values.value(i), texts[i], {}};
    return choices;
}

/// The number 0 stands for the first entry, whatever that is.
static QVariant ToField(const TEditVarItem &item)
{
    if (!IsChoice(item) || PlainText(item.Value) != u"0")
        return item.Value;
    const TChoices choices = ChoicesOf(item);
    return choices.isEmpty() ? item.Value : choices.first().Value;
}

static QVariant FromField(const TEditVarItem &item, const TField &field)
{
    if (!IsChoice(item) || item.VarItemValues.isEmpty() || field.AsString().isEmpty())
        return field.Value();
    bool isNumber = false;
    const int number = field.AsString().toInt(&isNumber);
    return isNumber ? number : -1;
}

TFRGetValue::TFRGetValue(QWidget *owner) : QWidget(owner), FSource(nullptr, &FFields)
{
    (new QVBoxLayout(this))->setContentsMargins(0, 0, 0, 0);
    setContextMenuPolicy(Qt::ActionsContextMenu);
    OfferOrders("Kategorie", FSectionsByName);
    OfferOrders("Wartości", FValuesByName);
}

void TFRGetValue::OfferOrders(const QString &what, bool &byName)
{
    auto *const line = new QAction(this);
    line->setSeparator(true);
    addAction(line); // one on top is not shown
    auto *const orders = new QActionGroup(this);
    for (const auto &[order, isByName] : {std::pair(" sortuj domyślnie", false), {" sortuj alfabetycznie", true}}) {
        QAction *const action = orders->addAction(what + order);
        action->setCheckable(true);
        action->setChecked(isByName == byName);
        addAction(action);
        connect(action, &QAction::triggered, this, [this, &byName, isByName = isByName] {
            TApplication::Safely([&] {
                if (!FView || !FView->TakeOver())
                    return;
                byName = isByName;
                ShowEditors();
                FView->FocusFirst();
            });
        });
    }
}

void TFRGetValue::AddField(const TEditVarItem &item)
{
    const QString name = QStringLiteral("CDS%1").arg(FAnswers.size());
    auto *const field = new TField(IsChoice(item) ? ftString : item.FieldType());
    field->SetFieldName(name);
    field->SetDisplayLabel(item.VarLabel);
    if (field->DataType() == ftString)
        field->SetSize(250);
    if (field->DataType() == ftFloat || field->DataType() == ftCurrency || field->DataType() == ftFMTBcd)
        field->SetDisplayFormat(QStringLiteral("###,##0.##"));
    field->SetDataSet(&FFields);
    FAnswers += {item.VarId(), name};
}

void TFRGetValue::SetValues(const TEditVariants &values, const QString &page)
{
    FPage = page.isEmpty() ? QStringLiteral("*") : page;
    delete std::exchange(FView, nullptr);
    FFields.Close();
    FFields.ClearFields();
    FAnswers.clear();
    QVariantList contents;
    for (const auto &item : values) {
        if (item->VarEditItemType != eitValue || item->PageName() != FPage)
            continue;
        AddField(*item);
        contents += ToField(*item);
    }
    if (FAnswers.isEmpty())
        return;
    FFields.CreateDataSet();
    FFields.Append();
    for (int i = 0; i < contents.size(); ++i)
        FFields.Fields()[i]->SetValue(contents[i]);
    FFields.Post();
    BuildEditors(values);
}

void TFRGetValue::BuildEditors(const TEditVariants &values)
{
    FForm = Column{};
    QHash<QString, int> sections; // their places in the form
    for (const auto &[id, name] : FAnswers) {
        const TEditVarItem &item = *values.FindValue(id, FPage);
        if (!item.Visible)
            continue;
        const QString section = item.SectionName().isEmpty() ? QStringLiteral("*") : item.SectionName();
        if (!sections.contains(section)) {
            sections[section] = int(FForm.Children.size());
            FForm.Children.push_back(Group(section == u"*" ? QStringLiteral("Edytuj dane...") : section));
        }
        const auto kind = IsChoice(item) && item.EditDataType == edtSimpleEdit ? edtComboValues : item.EditDataType;
        FForm.Children[sections[section]].Children.push_back(
            EditField(FFields, name, item.VarLabel, kind, ChoicesOf(item)));
    }
    ShowEditors();
}

static void SortByName(std::vector<TFormElement> &elements)
{
    std::ranges::stable_sort(elements, [](const TFormElement &a, const TFormElement &b) {
        return a.P.Caption.localeAwareCompare(b.P.Caption) < 0;
    });
}

void TFRGetValue::ShowEditors()
{
    TFormElement form = FForm;
    if (FSectionsByName)
        SortByName(form.Children);
    for (TFormElement &section : form.Children)
        if (FValuesByName)
            SortByName(section.Children);
    delete FView;
    FView = new TFormView(form, this, ValuesOf(&FSource));
    FView->SetReadOnly(FReadOnly);
    layout()->addWidget(FView);
    FView->show();
    AssignMnemonics(window());
}

void TFRGetValue::SetReadOnly(bool readOnly)
{
    FReadOnly = readOnly;
    if (FView)
        FView->SetReadOnly(readOnly);
}

bool TFRGetValue::WriteBack(TEditVariants &values)
{
    if (!FView || FReadOnly)
        return true;
    if (!FView->TakeOver())
        return false;
    for (const auto &[id, name] : FAnswers)
        if (TEditVarItem *const item = values.FindValue(id, FPage))
            item->Value = FromField(*item, *FFields.FieldByName(name));
    return true;
}
