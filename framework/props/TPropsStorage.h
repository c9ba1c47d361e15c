#pragma once

#include <QList>
#include <QObject>
#include <QPointer>

#include "PublishedProps.h"

/// Chosen properties of components as ini text, each under the component's name:
///
///     [StoredSection]
///     Grid1_Width=320
///
/// Lists and collections have sections of their own.
class TPropsStorage
{
public:
    /// Any property of the component, also one that Qt publishes.
    void Add(QObject *component, const QString &property);
    void Clear() { FStored.clear(); }
    bool IsEmpty() const { return FStored.isEmpty(); }

    QString Text() const;
    /// What the text does not have stays as it is. A damaged text raises EPropsError and changes nothing.
    void Load(const QString &text) const;

private:
    struct TStored
    {
        QPointer<QObject> Component;
        QMetaProperty Property;
    };
    QList<TStored> FStored;
};
