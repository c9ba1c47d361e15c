#pragma once

#include <QVariant>

#include "TCollection.h"
#include "TStoredComponent.h"

class QWidget;

/// What of a control's state is meant.
enum TControlState { csBounds = 1, csVisible = 4, csCaption = 8, csActive = 0x20, csEnabled = 0x40 };
Q_DECLARE_FLAGS(TControlStates, TControlState)
Q_DECLARE_OPERATORS_FOR_FLAGS(TControlStates)

/// The kept state of one control, or any values under a name.
class TPropsContainerItem
{
    Q_GADGET
    Q_PROPERTY(QString ComponentName MEMBER ComponentName)
    Q_PROPERTY(int Left MEMBER Left)
    Q_PROPERTY(int Top MEMBER Top)
    Q_PROPERTY(int Width MEMBER Width)
    Q_PROPERTY(int Height MEMBER Height)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(bool Active MEMBER Active)
    Q_PROPERTY(bool Enabled MEMBER Enabled)
    Q_PROPERTY(QString Caption MEMBER Caption)
    Q_PROPERTY(int IndexA MEMBER IndexA)
    Q_PROPERTY(int IndexB MEMBER IndexB)
    Q_PROPERTY(QString TextA MEMBER TextA)
    Q_PROPERTY(QString TextB MEMBER TextB)
    Q_PROPERTY(QVariant ValueA MEMBER ValueA)
    Q_PROPERTY(QVariant ValueB MEMBER ValueB)
public:
    QString ComponentName;
    int Left = 0, Top = 0, Width = 0, Height = 0;
    bool Visible = true, Active = true, Enabled = true;
    QString Caption;
    // The window's own.
    int IndexA = 0, IndexB = 0;
    QString TextA, TextB;
    QVariant ValueA, ValueB;

    /// Nothing was kept yet: the item has just been made.
    bool IsNew = false;

    void ReadFromControl(TControlStates states, QWidget *control);
    /// A new item takes the control's state instead.
    void ApplyToControl(TControlStates states, QWidget *control);
};

/// The state of a window's controls as the user left it.
class TPropsContainer : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(TCollection *PropsContainerCollection READ Items)
public:
    explicit TPropsContainer(QObject *owner = nullptr);

    TCollectionOf<TPropsContainerItem> *Items() { return &FItems; }
    /// The item of that name, added when there is none. Names are compared without regard to case.
    TPropsContainerItem *ItemByName(const QString &name);
    /// A control without a name is known by its class.
    TPropsContainerItem *ItemOfControl(const QWidget *control);

private:
    TCollectionOf<TPropsContainerItem> FItems;
};
