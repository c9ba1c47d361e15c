#include "TFRFilterLocaleDS.h"

#include "TGridList.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TPersistentDataSetShell.h"

TFRFilterLocaleDS::TFRFilterLocaleDS(QWidget *owner)
    : QWidget(owner), FCaption(new QLabel), FFound(new QLabel), FEdit(new QLineEdit), FResults(new TGridList)
{
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(fontMetrics().height() / 4);
    for (QWidget *const part : std::initializer_list<QWidget *>{FCaption, FEdit, FResults, FFound})
        column->addWidget(part);
    FCaption->setBuddy(FEdit);
    FResults->SetOptions({});
    FResults->SetIndicators({});
    FResults->SetAutoFitColWidths(true);
    FResults->hide();
    FFound->hide();

    QAction *const clear =
        FEdit->addAction(QIcon::fromTheme(QStringLiteral("edit-clear")), QLineEdit::TrailingPosition);
    clear->setToolTip(QStringLiteral("Czyść frazę szukania"));
    clear->setShortcut(Qt::CTRL | Qt::Key_Backspace);
    clear->setShortcutContext(Qt::WidgetShortcut);
    clear->setVisible(false);
    connect(clear, &QAction::triggered, this, [this] { SetPhrase({}); });

    FFilter.SetEditControl(FEdit, FResults);
    connect(&FFilter, &TFilterEditManager::AfterFilter, this, [this, clear] {
        const QString found = FFilter.LabelFrazaInfo_Caption();
        clear->setVisible(!FFilter.Phrase().isEmpty());
        FFound->setText(found);
        FFound->setVisible(!found.isEmpty());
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

void TFRFilterLocaleDS::ShowResults(const QString &mainFieldName)
{
    std::vector<TFormElement> columns{Field(mainFieldName)};
    for (const QString &name : FFilter.SearchedFields.split(u';', Qt::SkipEmptyParts))
        if (const TField *const field = FSource.DataSet() ? FSource.DataSet()->FindField(name.trimmed()) : nullptr;
            name.trimmed().compare(mainFieldName, Qt::CaseInsensitive) != 0 && !(field && IsNeverVisible(*field)))
            columns.push_back(Field(name.trimmed()));
    FResults->SetColumns(columns);
    FResults->SetDataSource(&FSource);
    FFilter.AutoSizeGrid = true;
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
