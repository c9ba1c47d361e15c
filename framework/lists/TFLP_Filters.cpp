#include "TFLP_Filters.h"

#include "TFGridList.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"

TFLP_Filters::TFLP_Filters(TPersistentDataSetBrowseShell &shell, TFGridList &list, QWidget *owner)
    : QWidget(owner), FShell(shell), FList(list), FViews(new QListWidget)
{
    auto *const column = new QVBoxLayout(this);
    column->addWidget(new TFormView(Form{
        Text(QStringLiteral("Widoki filtrowane...")).Heading(),
        Text(QStringLiteral("Kliknij podwójnie aby wybrać właściwy widok filtrowany")),
        Control(FViews),
        Button(QStringLiteral("&Edytuj filtr"), [this] { Apply(true); }).Icon(QIcon::fromTheme("dialog-filters")),
        Button(QStringLiteral("&Zapisz widok jako..."), [this] { SaveAs(); })
            .Icon(QIcon::fromTheme("document-save-as")),
        Button(QStringLiteral("Odśwież widoki"), [this] { Refresh(); }).Icon(QIcon::fromTheme("view-refresh")),
    }));
    if (TFilterConteners *const filters = shell.GetFilters())
        connect(filters, &TStoredComponent::BeforeGetProps, this,
                [this, filters] { filters->Arrangement = FList.GetArrangement(); });
    connect(FViews, &QListWidget::itemActivated, this, [this] { TApplication::Safely([this] { Apply(false); }); });
}

void TFLP_Filters::showEvent(QShowEvent *event)
{
    Refresh();
    QWidget::showEvent(event);
}

void TFLP_Filters::Refresh()
{
    FViews->clear();
    const TFilterConteners *const filters = FShell.GetFilters();
    if (!filters || !ProfileStore)
        return;
    for (const TProfileInfo &view : ProfileStore->ListProfiles(filters->Stored_Type, filters->Stored_IdStored)) {
        auto *const item = new QListWidgetItem(QIcon::fromTheme("view-filter"), view.Name, FViews);
        item->setData(Qt::UserRole, view.Idn);
        const bool isInUse = view.Idn == filters->ProfileIdn;
        QFont font = item->font();
        font.setBold(isInUse);
        item->setFont(font);
        if (isInUse)
            FViews->setCurrentItem(item);
    }
}

void TFLP_Filters::Apply(bool edit)
{
    TFilterConteners *const filters = FShell.GetFilters();
    if (!filters)
        return;
    const TFilterCollection before = filters->Filters;
    QString arrangement;
    const QString idn = filters->ProfileIdn, name = filters->Stored_Name;
    const QListWidgetItem *const view = FViews->currentItem();
    const QString chosen = view ? view->data(Qt::UserRole).toString() : QString();
    // What is edited may have been changed since it was saved.
    if (ProfileStore && view && !(edit && chosen == idn)) {
        FShell.SaveCurrentFilters(); // he comes back to his own list as he leaves it
        filters->ProfileIdn = chosen;
        ProfileStore->LoadById(*filters);
        arrangement = filters->Arrangement;
    }
    FShell.ReopenKeepPosition(edit);
    if (FShell.Cancelled) {
        filters->Filters.TakeState(before);
        filters->ProfileIdn = idn;
        filters->Stored_Name = name;
    } else {
        FList.SetArrangement(arrangement, filters->Stored_Name == DefaultProfileName);
        FShell.SaveCurrentFilters();
    }
    Refresh();
}

void TFLP_Filters::SaveAs()
{
    TFilterConteners *const filters = FShell.GetFilters();
    if (!filters || !ProfileStore)
        return;
    QString name = filters->Stored_Name == DefaultProfileName ? QString() : filters->Stored_Name;
    if (!DBScreenApp->InputQuery(QStringLiteral("Zapisz widok jako..."), QStringLiteral("Podaj nazwę:"), name))
        return;
    name = name.trimmed();
    if (name.isEmpty() || name == DefaultProfileName)
        return DBScreenApp->ShowMessage(QStringLiteral("Widok musi mieć własną nazwę."));
    if (ProfileStore->SaveStoredAs(*filters, name))
        ProfileStore->ApplyProfiles();
    Refresh();
}
