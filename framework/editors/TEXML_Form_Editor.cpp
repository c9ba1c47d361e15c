#include "TEXML_Form_Editor.h"

#include <QTreeWidget>

#include "EditField.h"
#include "TXMLForm.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/forms/TApplication.h"

static constexpr int FieldRole = Qt::UserRole, PageRole = Qt::UserRole + 1;

/// The editors in the order in which they stand on the drawn form; those at one height share a row.
static QList<QList<int>> RowsOf(const std::vector<TEditFieldItem> &editors)
{
    constexpr int line = 20;
    QList<std::pair<int, int>> places; // height and number
    int bottom = 0;
    for (int i = 0; i < int(editors.size()); ++i) {
        const int top = editors[i].Top >= 0 ? editors[i].Top : bottom + line;
        bottom = qMax(bottom, top + qMax(editors[i].Height, line));
        places += {top, i};
    }
    std::stable_sort(places.begin(), places.end(), [](auto a, auto b) { return a.first < b.first; });
    QList<QList<int>> rows;
    int height = INT_MIN;
    for (const auto &[top, number] : places) {
        if (top >= height + line / 2) {
            rows.emplaceBack();
            height = top;
        }
        rows.last() += number;
    }
    for (QList<int> &row : rows)
        std::stable_sort(row.begin(), row.end(), [&](int a, int b) { return editors[a].Left < editors[b].Left; });
    return rows;
}

TEXML_Form_Editor::TEXML_Form_Editor(TXMLForm &form)
    : TFormDialog(QStringLiteral("Edytor formularzy - \"%1\"").arg(form.Title)), FForm(form),
      FSource(nullptr, &FValues), FTree(new QTreeWidget)
{
    setObjectName("EXML_Form_Editor_" + form.FormId);
    form.LoadIntoDataSet(FValues);
    form.PrepareLookups();
    form.InitRecords(FValues);

    FTree->setHeaderHidden(true);
    FTree->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Expanding);
    auto *const root = new QTreeWidgetItem(FTree, {QStringLiteral("Sekcje edycji")});
    ListSections(form.Sections, root, -1);
    FTree->expandAll();
    connect(FTree, &QTreeWidget::itemClicked, this, [this](const QTreeWidgetItem *item) { GoTo(*item); });
    connect(FTree, &QTreeWidget::itemActivated, this, [this](const QTreeWidgetItem *item) { GoTo(*item); });

    Pages pages{};
    for (const TSectionItem &section : form.Sections) {
        Page page(section.Caption());
        page.Children = Describe(section).Children;
        pages.Children.push_back(page);
    }
    pages.Current(FPage);
    const bool many = root->childCount() > 1;
    SetForm(Form{Row{Column{Control(FTree).Visible([many] { return many; })}, Column{pages.Wide()}},
                 Text("*) Pola oznaczone gwiazdką muszą być wypełnione")},
            ValuesOf(&FSource));
    AddButton("Akceptuj", mrOk);
    AddButton("Anuluj", mrCancel);
}

/// The first field that takes a value, else the first of all.
QString TEXML_Form_Editor::FirstToFillIn(const TSectionItem &section) const
{
    QString first;
    for (const QList<int> &row : RowsOf(section.Fields))
        for (const int number : row) {
            const TEditFieldItem &editor = section.Fields[number];
            const TRepFieldPropsItem *const field = FForm.FindField(editor.FieldName);
            if (field && !field->ReadOnly && !editor.ReadOnly)
                return editor.FieldName;
            if (first.isEmpty())
                first = editor.FieldName;
        }
    return first;
}

void TEXML_Form_Editor::ListSections(const std::vector<TSectionItem> &sections, QTreeWidgetItem *parent, int page)
{
    for (int i = 0; const TSectionItem &section : sections) {
        auto *const item = new QTreeWidgetItem(parent, {section.Caption()});
        const int own = page < 0 ? i++ : page;
        item->setData(0, PageRole, own);
        item->setData(0, FieldRole, FirstToFillIn(section));
        ListSections(section.SubSections, item, own);
    }
}

void TEXML_Form_Editor::GoTo(const QTreeWidgetItem &item)
{
    if (!item.parent())
        return;
    FPage = item.data(0, PageRole).toInt();
    View()->Refresh();
    View()->GoTo(item.data(0, FieldRole).toString());
}

TFormElement TEXML_Form_Editor::DescribeRow(const TSectionItem &section, const QList<int> &editors)
{
    Row row{};
    for (const int number : editors) {
        const TEditFieldItem &editor = section.Fields[number];
        const TRepFieldPropsItem *const field = FForm.FindField(editor.FieldName);
        const bool isLabel = editor.EditDataType == edtLabel || editor.EditDataType == etShape;
        if (!field && !isLabel)
            continue;
        QString caption = !editor.DisplayLabel.isEmpty() || !field ? editor.DisplayLabel : field->Label();
        if (field && field->Required && !isLabel)
            caption += QStringLiteral(" *");
        const int lines = editor.Height / 16;
        TFormElement element =
            field && editor.EditDataType == edtLookUp
                ? Lookup(field->FieldName, caption, {field->LookUpDataSet, field->LookUpField, field->LookUpDisplay})
                : EditField(FValues, editor.FieldName, caption, editor.EditDataType,
                            field ? field->Choices() : TChoices(), lines);
        if (field && field->Required && !field->ReadOnly)
            element.Required();
        if (editor.ReadOnly)
            element.ReadOnly();
        row.Children.push_back(element);
    }
    return row.Children.size() == 1 ? row.Children.front() : row;
}

TFormElement TEXML_Form_Editor::Describe(const TSectionItem &section)
{
    Column column{};
    for (const QList<int> &row : RowsOf(section.Fields))
        if (TFormElement element = DescribeRow(section, row); element.P.Kind != feRow || !element.Children.empty())
            column.Children.push_back(element);
    for (const TSectionItem &inner : section.SubSections) {
        Group group(inner.Caption());
        group.Children = Describe(inner).Children;
        column.Children.push_back(group);
    }
    return column;
}

void TEXML_Form_Editor::showEvent(QShowEvent *event)
{
    TFormDialog::showEvent(event);
    if (const QTreeWidgetItem *const first = FTree->topLevelItem(0)->child(0); first && !event->spontaneous())
        GoTo(*first);
}

bool TEXML_Form_Editor::CanAccept()
{
    FValues.CheckBrowseMode();
    return true;
}

bool TEXML_Form_Editor::Execute()
{
    if (exec() != mrOk)
        return false;
    FForm.SaveFromDataSet(FValues);
    return true;
}

bool EditXMLForm(TXMLForm &form, const std::function<void()> &store)
{
    TEXML_Form_Editor editor(form);
    bool isStored = false;
    while (!isStored && editor.Execute())
        TApplication::Safely([&] {
            store();
            isStored = true;
        });
    return isStored;
}

void AskToOverwrite(const QString &file, const QString &read, const QString &now)
{
    TXMLForm before, after;
    for (const auto &[form, packet] : {std::pair(&before, read), std::pair(&after, now)}) {
        form->LoadFromFile(file);
        form->SetDataPacket(packet);
    }
    const QStringList changes = before.Differences(after);
    if (!changes.isEmpty() &&
        !DBScreenApp->AskYesNo(QStringLiteral("Ktoś inny zmienił tymczasem ten dokument:\n%1\n\nZastąpić jego zmiany?")
                                   .arg(changes.join(u'\n')),
                               false))
        throw EAbort();
}
