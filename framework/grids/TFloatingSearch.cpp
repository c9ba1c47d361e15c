#include "TFloatingSearch.h"

#include <QHeaderView>
#include <QTreeWidget>

#include "framework/data/SqlWork.h"
#include "platform/data/TClientDataSet.h"
#include "platform/forms/DroppedDown.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFieldNote.h"

void TFloatingSearch::ShowOver(QWidget *control, const QString &firstText, const TQuery &query,
                               const TOnSelect &onSelect)
{
    auto *const box = new TFloatingSearch(control, query, onSelect);
    const QFontMetrics font = control->fontMetrics();
    box->resize(std::clamp(control->width(), font.averageCharWidth() * 70, font.averageCharWidth() * 120),
                font.lineSpacing() * 18);
    box->move(control->mapToGlobal(QPoint()));
    box->show();
    box->FText->setFocus();
    box->FText->setText(firstText);
    box->Typed();
}

TFloatingSearch::TFloatingSearch(QWidget *control, const TQuery &query, const TOnSelect &onSelect)
    : QFrame(control, Qt::Popup), FQuery(query), FOnSelect(onSelect), FText(new QLineEdit), FFound(new QTreeWidget),
      FHint(new QLabel)
{
    setAttribute(Qt::WA_NoMouseReplay); // see mousePressEvent
    setFrameStyle(QFrame::Box | QFrame::Plain);
    FText->setMaxLength(100);
    FText->installEventFilter(this);
    FFound->setHeaderHidden(true);
    FFound->setRootIsDecorated(false);
    FFound->setFocusPolicy(Qt::NoFocus);
    FFound->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    FFound->header()->setMaximumSectionSize(fontMetrics().averageCharWidth() * 60);
    auto *const column = new QVBoxLayout(this);
    column->addWidget(FText);
    column->addWidget(FFound);
    column->addWidget(FHint);

    FDelay.setSingleShot(true);
    FDelay.setInterval(300);
    FDelay.callOnTimeout(this, [this] { Search(); });
    connect(FText, &QLineEdit::textEdited, this, &TFloatingSearch::Typed);
    connect(FFound, &QTreeWidget::itemClicked, this, [this] { Select(false); });
}

void TFloatingSearch::Typed()
{
    FDelay.stop();
    if (FText->text().trimmed().size() >= MinLength)
        return FDelay.start();
    FFound->clear();
    FHint->setText(QStringLiteral("Wpisz co najmniej %1 znaki.").arg(MinLength));
}

void TFloatingSearch::Search()
{
    FDelay.stop();
    FFound->clear();
    // A message cannot be answered below a box that holds the keyboard, and a slow server's ends the box.
    const QPointer<TFloatingSearch> self = this;
    auto failed = qScopeGuard([self] {
        if (self)
            self->hide();
    });
    const auto rows = SqlWork->OpenClientDataSet(FQuery(FText->text().trimmed()));
    failed.dismiss();
    if (!self)
        return;

    const auto &fields = rows->Fields();
    FFound->setColumnCount(int(fields.size()) - 1);
    for (; !rows->Eof(); rows->Next()) {
        auto *const item = new QTreeWidgetItem(FFound);
        item->setData(0, Qt::UserRole, fields[0]->Value());
        for (int column = 0; column < FFound->columnCount(); ++column)
            item->setText(column, fields[column + 1]->AsString());
    }
    FFound->setCurrentItem(FFound->topLevelItem(0));
    FHint->setText(FFound->currentItem() ? QStringLiteral("Enter wybiera, Esc zamyka.")
                                         : QStringLiteral("Nie ma takich pozycji."));
}

/// Who types faster than he reads gets what fits his whole text.
void TFloatingSearch::SelectTyped(bool byEnter)
{
    const QPointer<TFloatingSearch> self = this;
    if (FDelay.isActive())
        Search();
    if (self)
        Select(byEnter);
}

void TFloatingSearch::mousePressEvent(QMouseEvent *event)
{
    const QPointer<TFloatingSearch> self = this;
    if (!rect().contains(event->position().toPoint()))
        TApplication::Safely([this] { SelectTyped(false); }); // the click is a command for what has been found
    const bool isLost = self && FText->text().trimmed().size() >= MinLength && !FFound->currentItem();
    const auto isIn = [event](const QWidget &widget) {
        return widget.rect().contains(widget.mapFromGlobal(event->globalPosition().toPoint()));
    };
    if (isLost && !isIn(*this) && !isIn(*parentWidget())) {
        FText->selectAll(); // and none for the row that it covers
        FHint->setText(QStringLiteral("Nie ma takich pozycji. Popraw tekst albo naciśnij Esc."));
        return;
    }
    if (self && !PressedBeside(*this, *event))
        QFrame::mousePressEvent(event);
    else if (self)
        hide();
}

/// The end of the click that has ended it still comes here. A window that was closed, or is gone, would not pass it on.
void TFloatingSearch::hideEvent(QHideEvent *event)
{
    QFrame::hideEvent(event);
    FDelay.stop();
    if (FMissed.size() > 1) // else he has mended a slip
        TellUnplaced(*parentWidget(), FMissed.join(QStringLiteral("; ")));
    QTimer::singleShot(QApplication::doubleClickInterval(), this, &QObject::deleteLater);
}

void TFloatingSearch::Select(bool byEnter)
{
    if (!FFound->currentItem()) {
        FText->selectAll(); // the right word comes in its place
        if (byEnter && !FMissed.contains(FText->text()))
            FMissed += FText->text();
        return;
    }
    const QVariant key = FFound->currentItem()->data(0, Qt::UserRole);
    hide();
    parentWidget()->setFocus();
    FOnSelect(key, byEnter);
}

bool TFloatingSearch::eventFilter(QObject *watched, QEvent *event)
{
    // The keys of the window below rest meanwhile.
    if (event->type() == QEvent::ShortcutOverride) {
        event->accept();
        return true;
    }
    if (event->type() != QEvent::KeyPress)
        return QFrame::eventFilter(watched, event);
    switch (static_cast<QKeyEvent *>(event)->key()) {
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown: {
        const QPointer<TFloatingSearch> self = this;
        if (FDelay.isActive())
            TApplication::Safely([this] { Search(); });
        if (self)
            QCoreApplication::sendEvent(FFound, event);
        return true;
    }
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Insert:
        SelectTyped(true);
        return true;
    case Qt::Key_Escape:
        hide();
        return true;
    default:
        return false;
    }
}
