#include "FR_OsobyChoice.h"

#include <QListWidget>
#include <QPainter>
#include <QToolButton>

#include "C_SearchHR.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TActionCore.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/persons/C_Osoby.h"
#include "shell/places/SysIds.h"

namespace {

class TDrawerEntries : public QListWidget
{
public:
    explicit TDrawerEntries(const QString &emptyText) : FEmptyText(emptyText) {}

    QSize sizeHint() const override { return {fontMetrics().averageCharWidth() * 44, fontMetrics().lineSpacing() * 4}; }
    QSize minimumSizeHint() const override { return {sizeHint().width(), fontMetrics().lineSpacing() * 2}; }

protected:
    void paintEvent(QPaintEvent *event) override
    {
        QListWidget::paintEvent(event);
        if (count() > 0)
            return;
        QPainter painter(viewport());
        painter.setPen(palette().placeholderText().color());
        painter.drawText(viewport()->rect(), Qt::AlignCenter | Qt::TextWordWrap, FEmptyText);
    }

private:
    const QString FEmptyText;
};

QString KeyOfEntry(const QListWidgetItem *entry)
{
    return entry ? entry->data(Qt::UserRole).toString() : QString();
}

const TSpecialPerson *FindSpecialPerson(const QString &key)
{
    const auto found = std::ranges::find(SpecialPersons, key, &TSpecialPerson::Value);
    return found == std::end(SpecialPersons) ? nullptr : found;
}

} // namespace

TFROsobyChoice::TFROsobyChoice(const TOsobaPoziomItem &level, const QString &addKey, const std::function<void()> &add,
                               const QString &emptyText)
    : QGroupBox(level.Caption.isEmpty() ? "Osoby" : level.Caption),
      FEntries(
          new TDrawerEntries(emptyText.isEmpty() ? QString("Brak osób w szufladzie \"%1\"").arg(title()) : emptyText))
{
    const auto hasEntry = [this] { return FEntries->currentItem() != nullptr; };
    auto *const append =
        new TActionCore(this, {.Caption = "Dodaj osobę", .Key = addKey, .Execute = add, .Icon = "list-add"});
    append->setToolTip(QString("Dodaj osobę (%1)").arg(addKey));
    auto *const remove = new TActionCore(this, {.Caption = "&Usuń osobę",
                                                .Key = "Ctrl+D",
                                                .Execute = [this] { delete FEntries->currentItem(), Q_EMIT Changed(); },
                                                .Icon = "list-remove",
                                                .Enabled = hasEntry});
    remove->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    auto *const edit = new TActionCore(
        this, {.Caption = "Właściwości",
               .Execute = [this] { EditCurrent(); },
               .Visible = [] { return TPlaces::CanOpen(siHR); },
               .Enabled = [=, this] { return hasEntry() && !FindSpecialPerson(KeyOfEntry(FEntries->currentItem())); }});
    connect(FEntries, &QListWidget::itemDoubleClicked, edit, [edit] {
        edit->Refresh();
        edit->trigger();
    });
    auto *const bar = new QToolBar;
    bar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    bar->addActions({append, remove});
    FEntries->setIconSize({16, 16});
    FEntries->setContextMenuPolicy(Qt::ActionsContextMenu);
    FEntries->addActions({append, remove, edit});
    if (level.Checked) {
        auto *const specials = new QMenu("Specjalne", this);
        for (const TSpecialPerson &special : SpecialPersons)
            specials->addAction(QString("Dodaj \"%1\"").arg(special.Caption), this,
                                [this, key = special.Value] { AppendKey(key); });
        FEntries->addAction(specials->menuAction());
        bar->addAction(specials->menuAction());
        static_cast<QToolButton *>(bar->widgetForAction(specials->menuAction()))
            ->setPopupMode(QToolButton::InstantPopup);
    }
    auto *const column = new QVBoxLayout(this);
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(FEntries);

    for (const QVariant &key : level.Keys.Values())
        AppendKey(key.toString());
}

bool TFROsobyChoice::AppendKey(const QString &key)
{
    if (key.isEmpty())
        return false;
    int row = 0;
    while (row < FEntries->count() && KeyOfEntry(FEntries->item(row)) != key)
        ++row;
    const bool isNew = row == FEntries->count();
    if (isNew)
        SetEntryFromKey(*new QListWidgetItem(FEntries), key);
    FEntries->setCurrentRow(row);
    Q_EMIT Changed();
    return isNew;
}

void TFROsobyChoice::RemoveKey(const QString &key)
{
    for (int row = FEntries->count() - 1; row >= 0; --row)
        if (KeyOfEntry(FEntries->item(row)) == key)
            delete FEntries->item(row);
    Q_EMIT Changed();
}

/// Somebody who is known no more keeps his entry, without a name.
void TFROsobyChoice::SetEntryFromKey(QListWidgetItem &entry, const QString &key)
{
    entry.setData(Qt::UserRole, key);
    QFont look = FEntries->font();
    if (const TSpecialPerson *const special = FindSpecialPerson(key)) {
        entry.setText(special->Caption);
        look.setUnderline(true);
    } else {
        const TPersonInfo person = GetPersonInfo(key).value_or(TPersonInfo{.Kind = 1});
        entry.setText(person.FullName);
        entry.setIcon(QIcon::fromTheme(person.Kind == 0 ? "system-users" : "user-identity"));
        look.setBold(person.Kind == 0);
    }
    entry.setFont(look);
}

void TFROsobyChoice::GetKeys(TArrayIN &keys) const
{
    keys.RemoveValues(keys.Values());
    for (int row = 0; row < FEntries->count(); ++row)
        keys.AddValue(KeyOfEntry(FEntries->item(row)));
}

void TFROsobyChoice::EditCurrent()
{
    QListWidgetItem *const entry = FEntries->currentItem();
    if (TPlaces::Place(siHR)->ModifyItem(KeyOfEntry(entry), omEdit))
        SetEntryFromKey(*entry, KeyOfEntry(entry));
}
