#include "TSrchEdit.h"

#include "ListKeys.h"
#include "framework/data/JDB.h"
#include "framework/data/TDBSortAgent.h"
#include "platform/data/TDataSource.h"

using namespace std::chrono_literals;

TSrchEdit::TSrchEdit(QLineEdit *edit, TDataSource *source, QAbstractItemView *rows)
    : QObject(edit), FEdit(edit), FSource(source)
{
    FTimer.setParent(this);
    FTimer.setInterval(200ms);
    FTimer.callOnTimeout(this, &TSrchEdit::Search);
    if (rows)
        new TListKeys(edit, rows);
    edit->installEventFilter(this);
    connect(edit, &QLineEdit::textEdited, this, &TSrchEdit::Typed);
    connect(source, &TDataSource::DataChange, this, [this](const TField *field) {
        if (!field)
            FollowRow();
    });
}

bool TSrchEdit::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        FDeleting = key == Qt::Key_Backspace || key == Qt::Key_Delete;
    }
    return QObject::eventFilter(watched, event);
}

QString TSrchEdit::FieldName() const
{
    const QString name = SrchFieldName.section(u';', 0, 0);
    return name.isEmpty() ? TDBSortAgent(FSource->DataSet()).GetSortField() : name;
}

void TSrchEdit::Typed()
{
    ShowFound(true);
    if (FDeleting)
        FTimer.stop();
    else
        FTimer.start();
}

void TSrchEdit::Type(const QString &text)
{
    FEdit->setText(text);
    Typed();
}

/// How much of the found text was typed; the spaces in an amount need not be.
static int TypedPart(const QString &found, const QString &typed)
{
    if (found.startsWith(typed, Qt::CaseInsensitive))
        return int(typed.size());
    const auto isSpace = [](QChar letter) { return letter.isSpace(); };
    int end = 0;
    for (auto left = typed.size() - std::ranges::count_if(typed, isSpace); left > 0 && end < found.size(); ++end)
        left -= !isSpace(found[end]);
    return end;
}

void TSrchEdit::Search()
{
    FTimer.stop();
    const QScopedValueRollback searching(FSearching, true);
    const QString typed = FEdit->text().left(FEdit->hasSelectedText() ? FEdit->selectionStart() : -1);
    if (typed.isEmpty())
        return;
    const auto found = FindInSortedDataSet(FSource->DataSet(), typed, FieldName(), CaseSensitive);
    ShowFound(found.has_value());
    if (!found) {
        QApplication::beep();
        return;
    }
    FEdit->setText(*found);
    FEdit->setSelection(int(found->size()), TypedPart(*found, typed) - int(found->size()));
}

void TSrchEdit::SetText(const QString &text)
{
    ShowFound(true);
    FEdit->setText(text);
    FEdit->selectAll();
}

/// Another row was chosen in the list.
void TSrchEdit::FollowRow()
{
    const TDataSet *const dataSet = FSource->DataSet();
    if (FSearching || FTimer.isActive() || !dataSet || dataSet->State() != dsBrowse)
        return;
    const TField *const field = dataSet->FindField(FieldName());
    if (field && field->DisplayText() != FEdit->text())
        SetText(field->DisplayText());
}

void TSrchEdit::ShowFound(bool found)
{
    QPalette colours = FEdit->parentWidget() ? FEdit->parentWidget()->palette() : QApplication::palette();
    if (!found)
        colours.setColor(QPalette::Base, colours.color(QPalette::Button));
    FEdit->setPalette(colours);
}
