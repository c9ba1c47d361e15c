#include "TFRFilterLocaleDS.h"

#include "TGridList.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TPersistentDataSetShell.h"
#include "platform/forms/TLineControl.h"

TFRFilterLocaleDS::TFRFilterLocaleDS(QWidget *owner)
    : QWidget(owner), FCaption(new QLabel), FFound(new QLabel), FEdit(new TEditLine(this)), FResults(new TGridList),
      FLookup(new QListWidget)
{
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(fontMetrics().height() / 4);
    for (QWidget *const part : std::initializer_list<QWidget *>{FCaption, FEdit, FResults, FLookup, FFound})
        column->addWidget(part);
    FCaption->setBuddy(FEdit);
    FResults->SetOptions({});
    FResults->SetIndicators({});
    FResults->SetAutoFitColWidths(true);
    FResults->hide();
    FLookup->setUniformItemSizes(true);
    FLookup->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    FLookup->hide();
    FFound->setTextFormat(Qt::RichText);
    FFound->hide();
    connect(FLookup, &QListWidget::currentRowChanged, this, &TFRFilterLocaleDS::Choose);
    connect(FResults->selectionModel(), &QItemSelectionModel::currentRowChanged, this, &TFRFilterLocaleDS::ShowValues,
            Qt::QueuedConnection); // when the dataset has followed

    QAction *const clear =
        FEdit->addAction(QIcon::fromTheme(QStringLiteral("edit-clear")), QLineEdit::TrailingPosition);
    clear->setToolTip(QStringLiteral("Czyść frazę szukania"));
    clear->setShortcut(Qt::CTRL | Qt::Key_Backspace);
    clear->setShortcutContext(Qt::WidgetShortcut);
    clear->setVisible(false);
    connect(clear, &QAction::triggered, this, [this] { SetPhrase({}); });

    FFilter.SetEditControl(FEdit, FResults);
    connect(&FFilter, &TFilterEditManager::AfterFilter, this, [this, clear] {
        clear->setVisible(!FFilter.Phrase().isEmpty());
        FillLookup();
        ShowValues();
        Q_EMIT PhraseChanged();
    });
}

TFRFilterLocaleDS::~TFRFilterLocaleDS()
{
    FResults->SetDataSource(nullptr);
}

void TFRFilterLocaleDS::SetCaption(const QString &text)
{
    FCaption->setText(text);
}

void TFRFilterLocaleDS::SetShell(TPersistentDataSetShell *shell, const QString &searchedFields)
{
    FFilter.SetShell(shell);
    FFilter.SearchedFields = searchedFields;
    FSource.SetDataSet(shell ? shell->GetDataSet() : nullptr);
}

/// The main field first.
static QStringList FieldNames(const QString &main, const QString &others)
{
    QStringList names;
    for (const QString &name : (main + u';' + others).split(u';', Qt::SkipEmptyParts))
        if (!names.contains(name.trimmed(), Qt::CaseInsensitive))
            names += name.trimmed();
    return names;
}

void TFRFilterLocaleDS::SetResultForm(TResultForm form)
{
    FForm = form;
    std::vector<TFormElement> columns;
    for (const QString &name : FieldNames(FMainFieldName, FFilter.SearchedFields))
        if (const TField *const field = FSource.DataSet() ? FSource.DataSet()->FindField(name) : nullptr;
            !field || !IsNeverVisible(*field))
            columns.push_back(Field(name));
    FResults->SetColumns(columns);
    FResults->SetDataSource(form == rfGrid ? &FSource : nullptr);
    FResults->hide();
    FLookup->hide();
    FFilter.AutoSizeGrid = form != rfNone;
    FFilter.SetResultControl(form == rfLookup ? static_cast<QAbstractItemView *>(FLookup) : FResults);
    if (!GetPhrase().isEmpty())
        SetPhrase(FEdit->text());
}

/// With every phrase nothing is chosen again.
void TFRFilterLocaleDS::FillLookup()
{
    const bool wasChosen = ChosenKey().isValid();
    {
        const QSignalBlocker quiet(FLookup);
        FLookup->clear();
        if (FForm == rfLookup && FFilter.Active()) {
            // Takes the choice back.
            (new QListWidgetItem(" <żaden z poniższych>", FLookup))->setBackground(palette().window());
            FLookup->setCurrentRow(0);
            const TDataSet &rows = *FSource.DataSet();
            const TField *const key = rows.FieldByName("GUID");
            for (int row = 0; row < rows.RecordCount(); ++row)
                (new QListWidgetItem(LookupText(row), FLookup))->setData(Qt::UserRole, rows.ValueAt(row, key));
        }
    }
    if (wasChosen)
        Q_EMIT ChoiceChanged();
}

/// "Kowalski <E-mail: jan@stalbud.pl>"
QString TFRFilterLocaleDS::LookupText(int row) const
{
    const TDataSet &rows = *FSource.DataSet();
    QStringList places;
    for (const TField *const field : rows.FieldList(FFilter.SearchedFields)) {
        if (const QString text = rows.DisplayTextAt(row, field);
            !IsNeverVisible(*field) && text.contains(GetPhrase(), Qt::CaseInsensitive))
            places += QString("<%1: %2>").arg(field->DisplayLabel(), text);
    }
    const TField *const main = rows.FindField(FMainFieldName);
    return ((main ? rows.DisplayTextAt(row, main) : QString()) + u' ' + places.join(u',')).trimmed();
}

QVariant TFRFilterLocaleDS::ChosenKey() const
{
    return FLookup->currentItem() ? FLookup->currentItem()->data(Qt::UserRole) : QVariant();
}

void TFRFilterLocaleDS::Choose()
{
    if (ChosenKey().isValid() && FFilter.Shell())
        FFilter.Shell()->Locate("GUID", ChosenKey());
    ShowValues();
    Q_EMIT ChoiceChanged();
}

void TFRFilterLocaleDS::ShowValues()
{
    const QString found = FFilter.LabelFrazaInfo_Caption();
    const TDataSet *const rows = FSource.DataSet();
    const bool told = !found.isEmpty() && !FDisplayedFields.isEmpty() && rows && !rows->IsEmpty() &&
                      (FForm == rfGrid || ChosenKey().isValid());
    QStringList lines{found};
    for (const QString &name : told ? FieldNames(FMainFieldName, FDisplayedFields) : QStringList()) {
        const TField *const field = rows->FindField(name);
        if (field && !IsNeverVisible(*field) && !field->DisplayText().isEmpty())
            lines += QString(name == FMainFieldName ? "%1: <b>%2</b>" : "%1: %2")
                         .arg(field->DisplayLabel().toHtmlEscaped(), field->DisplayText().toHtmlEscaped());
    }
    FFound->setText(lines.join("<br>"));
    FFound->setVisible(!found.isEmpty());
}

void TFRFilterLocaleDS::SetPhrase(const QString &phrase)
{
    FEdit->setText(phrase);
    FFilter.ApplyPhrase(phrase);
}

void TFRFilterLocaleDS::FocusEdit()
{
    FEdit->setFocus();
    FEdit->selectAll();
}
