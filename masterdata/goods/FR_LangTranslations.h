#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What one record is called in other languages, once in each.
class TShellLangTranslations : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellLangTranslations(const QString &objectName, const QString &objectKey);

    /// Raises when the record has that language already.
    void AddLanguage(const QString &id, const QString &name);

private:
    const QString FObjectName, FObjectKey;
};

/// The object's name is that of its table. True when the user ended with OK, which saves.
bool EditObjectTranslations(const QString &objectName, const QString &objectKey);
