#include "TPropsContainer.h"

/// A text is called differently by each kind of control.
static const char *CaptionOf(const QWidget *control)
{
    for (const char *const property : {"text", "title", "windowTitle"}) {
        if (control->metaObject()->indexOfProperty(property) >= 0)
            return property;
    }
    return "";
}

/// Before the window is first shown, every control of it calls itself hidden.
static bool IsMadeHidden(const QWidget *control)
{
    return control->isHidden() && control->testAttribute(Qt::WA_WState_ExplicitShowHide);
}

void TPropsContainerItem::ReadFromControl(TControlStates states, QWidget *control)
{
    IsNew = false;
    if (states & csBounds) {
        Left = control->x();
        Top = control->y();
        Width = control->width();
        Height = control->height();
    }
    if (states & csVisible)
        Visible = !IsMadeHidden(control);
    if (states & csCaption)
        Caption = control->property(CaptionOf(control)).toString();
    if (states & csActive) {
        const QVariant active = control->property("Active");
        Active = !active.isValid() || active.toBool();
    }
    if (states & csEnabled)
        Enabled = control->isEnabledTo(control->parentWidget());
}

void TPropsContainerItem::ApplyToControl(TControlStates states, QWidget *control)
{
    if (IsNew)
        ReadFromControl(states, control);
    if (states & csBounds)
        control->setGeometry(Left, Top, Width, Height);
    if (states & csVisible)
        control->setVisible(Visible);
    if (states & csCaption)
        control->setProperty(CaptionOf(control), Caption);
    if ((states & csActive) && control->metaObject()->indexOfProperty("Active") >= 0)
        control->setProperty("Active", Active);
    if (states & csEnabled)
        control->setEnabled(Enabled);
}

TPropsContainer::TPropsContainer(QObject *owner) : TStoredComponent(owner)
{
    Stored_Type = 4000;
}

TPropsContainerItem *TPropsContainer::ItemByName(const QString &name)
{
    for (const auto &item : FItems) {
        if (item->ComponentName.compare(name, Qt::CaseInsensitive) == 0)
            return item.get();
    }
    TPropsContainerItem *const item = FItems.Add();
    item->ComponentName = name;
    item->IsNew = true;
    return item;
}

TPropsContainerItem *TPropsContainer::ItemOfControl(const QWidget *control)
{
    return ItemByName(control->objectName().isEmpty() ? QString::fromLatin1(control->metaObject()->className())
                                                      : control->objectName());
}
