#include "TFRFilterInfo.h"

#include "TFGridList.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/ViewColours.h"

bool LeadsToRow(const QEvent &event)
{
    if (event.type() != QEvent::KeyPress)
        return event.type() == QEvent::MouseButtonPress;
    const auto &key = static_cast<const QKeyEvent &>(event);
    const QList<int> moves{Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
    return !key.modifiers().testFlag(Qt::AltModifier) &&
           (moves.contains(key.key()) || (UseOf(key) == kuText && key.key() != Qt::Key_Space));
}

TFRFilterInfo::TFRFilterInfo(TFGridList &list) : FList(list), FText(new QLabel), FNotice(new QLabel)
{
    QPalette colours;
    colours.setColor(QPalette::Window, Mixed(palette(), QPalette::Base, QPalette::Highlight, 0.15));
    setPalette(colours);
    setAutoFillBackground(true);
    QFont bold;
    bold.setBold(true);
    FNotice->setFont(bold);

    auto *const icon = new QLabel;
    icon->setPixmap(QIcon::fromTheme("view-filter").pixmap(IconSizeOf(this)));
    auto *const texts = new QVBoxLayout;
    texts->setSpacing(0);
    for (QLabel *const text : {FText, FNotice}) {
        text->setTextFormat(Qt::PlainText);
        text->setWordWrap(true);
        texts->addWidget(text);
    }
    auto *const row = new QHBoxLayout(this);
    row->setContentsMargins(MarginOf(this), 2, MarginOf(this), 2);
    row->addWidget(icon);
    row->addLayout(texts, 1);
    const auto addButton = [&](const QString &caption, const std::function<void()> &act) {
        auto *const button = new QToolButton;
        button->setText(caption);
        button->setFocusPolicy(Qt::NoFocus);
        connect(button, &QToolButton::clicked, this, [act] { TApplication::Safely(act); });
        row->addWidget(button);
        return button;
    };
    FEdit = addButton("Zmień filtr...", [this] { FList.ExecuteGUI(gtShowFilters); });
    FOff = addButton("Wyłącz filtr", [this] { SwitchOff(); });
    hide();
    // Behind that save a command is for its record, until he goes to another one himself.
    FNotice->setFocusProxy(list.GL());
    list.GL()->viewport()->installEventFilter(this);
    list.GL()->installEventFilter(this);
}

bool TFRFilterInfo::eventFilter(QObject *, QEvent *event)
{
    if (FNotice->property(Signs::Lost).toBool() && LeadsToRow(*event))
        FNotice->setProperty(Signs::Lost, {});
    return false;
}

TPersistentDataSetBrowseShell *TFRFilterInfo::Shell() const
{
    return dynamic_cast<TPersistentDataSetBrowseShell *>(FList.Shell());
}

QStringList TFRFilterInfo::Conditions() const
{
    QStringList conditions = FList.GL()->DataSet() ? FList.GL()->Conditions() : QStringList();
    conditions.removeAll(FList.GL()->FilterRowText()); // it stands below the titles
    return conditions;
}

bool TFRFilterInfo::ShowsOutside() const
{
    const auto *const list = FList.Shell();
    return FOutside.isValid() && list && list->IsActive() &&
           list->GetDataSet()->Lookup(list->KeyFieldName, FOutside, list->KeyFieldName).isValid();
}

void TFRFilterInfo::Refresh()
{
    const QStringList conditions = Conditions();
    const QString text = conditions.isEmpty() ? QString() : "Filtr: " + conditions.join(";  ");
    if (text != FText->text() || ShowsOutside())
        FOutside.clear();
    FText->setText(text);
    FText->setVisible(!text.isEmpty());
    FNotice->setText(text.isEmpty()
                         ? "Pozycja została zapisana, ale nie należy do tego widoku."
                         : "Pozycja została zapisana, ale nie spełnia warunków filtra, więc jej tu nie widać.");
    FNotice->setVisible(FOutside.isValid());
    FEdit->setVisible(!text.isEmpty() && FiltersEditor && Shell() && Shell()->GetFilters());
    FOff->setVisible(!text.isEmpty());
    if (!FOutside.isValid())
        FNotice->setProperty(Signs::Lost, {});
    setVisible(!text.isEmpty() || FOutside.isValid());
}

void TFRFilterInfo::ShowSaved(const QVariant &key)
{
    const bool outside = key.isValid() && FList.Shell()->IsActive() && !FList.Shell()->LocateKey(key);
    FOutside = outside ? key : QVariant();
    FNotice->setProperty(Signs::Lost,
                         outside ? "Zapisanej pozycji tu nie widać. Wskaż wiersz, o który chodzi." : QVariant());
    Refresh();
}

void TFRFilterInfo::SwitchOff()
{
    const QVariant wanted = FOutside;
    FList.GL()->HeaderFilter().Clear();
    if (Shell())
        TLocalFilterPersist::ClearAll(*Shell());
    if (TFilterConteners *const filters = Shell() ? Shell()->GetFilters() : nullptr) {
        auto back = qScopeGuard([filters, before = filters->Filters] { filters->Filters.TakeState(before); });
        filters->Filters.SwitchOffVisible();
        Shell()->ReopenKeepPosition();
        if (Shell()->Cancelled)
            return;
        back.dismiss();
        Shell()->SaveCurrentFilters();
    }
    Refresh();
    ShowSaved(wanted);
}
