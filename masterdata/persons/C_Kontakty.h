#pragma once

#include "framework/data/TDBAppShellModify.h"

/// Telephones and addresses of the current person or contractor.
class TShellKontakty : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellKontakty(TClientDataSetBrowseShell *master, const QString &masterLinkField);

protected:
    TSqlText GetDefaultSQL() override;
};

/// The contacts of the person or contractor being edited.
class TShellEKontakty : public TShellKontakty
{
    Q_OBJECT
public:
    TShellEKontakty(TDBAppShellModify *master, const QString &masterLinkField);

protected:
    void NewRecordHook() override;
};
