#include "TGroupByBox.h"

#include "TGridList.h"
#include "platform/data/FieldLabels.h"

static QString CaptionOf(const TGridList &list, const QString &fieldName)
{
    const TField *const field = list.DataSet() ? list.DataSet()->FindField(fieldName) : nullptr;
    return field ? LabelInText(*field) : fieldName;
}

TGroupByBox::TGroupByBox(TGridList &list, QWidget *owner) : QWidget(owner), FList(list), FAdd(new QToolButton)
{
    const int margin = fontMetrics().height() / 4;
    auto *const row = new QHBoxLayout(this);
    row->setContentsMargins(margin, margin, margin, margin);
    row->addWidget(FAdd);
    row->addStretch();
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // many groups make no window wider
    auto *const columns = new QMenu(FAdd);
    FAdd->setText(QStringLiteral("Grupuj wg..."));
    FAdd->setToolTip(QStringLiteral("Przeciągnij tu tytuł kolumny lub wybierz ją z listy"));
    FAdd->setIcon(QIcon::fromTheme(QStringLiteral("view-group")));
    FAdd->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    FAdd->setPopupMode(QToolButton::InstantPopup);
    FAdd->setAutoRaise(true);
    FAdd->setFocusPolicy(Qt::NoFocus); // Enter is for the rows, whose menu groups them too
    FAdd->setMenu(columns);
    connect(columns, &QMenu::aboutToShow, this, &TGroupByBox::ShowColumns);
    connect(&list, &TGridList::GroupsChanged, this, &TGroupByBox::Refresh);
    connect(list.Model(), &TDataSetModel::ActiveChanged, this, &TGroupByBox::Refresh);
    Refresh();
}

void TGroupByBox::ShowColumns()
{
    QMenu *const menu = FAdd->menu();
    menu->clear();
    for (const QString &name : FList.GroupableFields())
        if (!FList.Model()->Groups().contains(name, Qt::CaseInsensitive))
            menu->addAction(CaptionOf(FList, name), this,
                            [this, name] { FList.SetGroups(FList.Model()->Groups() + QStringList{name}); });
}

void TGroupByBox::Refresh()
{
    auto *const row = static_cast<QHBoxLayout *>(layout());
    for (QToolButton *const button : findChildren<QToolButton *>(QStringLiteral("Group")))
        button->deleteLater(), row->removeWidget(button), button->hide();
    int place = 0;
    for (const QString &name : FList.Model()->Groups()) {
        if (const TDataSet *const rows = FList.Model()->DataSet(); rows && !rows->FindField(name))
            continue;
        auto *const button = new QToolButton;
        button->setObjectName(QStringLiteral("Group"));
        button->setText(CaptionOf(FList, name));
        button->setIcon(QIcon::fromTheme(QStringLiteral("edit-clear-locationbar-rtl")));
        button->setToolTip(QStringLiteral("Nie grupuj wg tej kolumny"));
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        button->setFocusPolicy(Qt::NoFocus);
        connect(button, &QToolButton::clicked, this, [this, name] {
            QStringList groups = FList.Model()->Groups();
            groups.removeOne(name);
            FList.SetGroups(groups);
        });
        row->insertWidget(place++, button);
    }
}
