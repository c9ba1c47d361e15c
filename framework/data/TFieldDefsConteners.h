#pragma once

#include "TFieldDefsCollection.h"
#include "framework/props/TStoredComponent.h"

/// Columns kept in the user's profile by themselves, for views that are no lists: these keep theirs with their looks.
class TFieldDefsConteners : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(TCollection *FieldDefs READ Columns)
public:
    Q_INVOKABLE explicit TFieldDefsConteners(QObject *owner = nullptr) : TStoredComponent(owner) { Stored_Type = 1967; }

    TFieldDefsCollection FieldDefs;

private:
    TCollection *Columns() { return &FieldDefs; }
};
