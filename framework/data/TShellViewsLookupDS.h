#pragma once

#include "TClientDataSetBrowseShell.h"

/// A dataset of one row for a combo box beside a list: what is chosen there goes into its field "ID" and becomes the
/// filter text of the list's shell. For windows that are no TFDBChild, which has views.
class TShellViewsLookupDS : public QObject
{
    Q_OBJECT
public:
    explicit TShellViewsLookupDS(TClientDataSetBrowseShell &shell, QObject *owner = nullptr);

    QString GetID() const { return LookupDataSet["ID"]->AsString(); }
    void SetID(const QString &id);

    TClientDataSet LookupDataSet;
};
