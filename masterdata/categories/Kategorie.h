#pragma once

#include "masterdata/trees/C_TreeDict.h"

/// The categories of one kind, such as the folders of dictionaries ("SLOWPRW").
class TShellKategorie_def : public TShlPathTree
{
    Q_OBJECT
public:
    explicit TShellKategorie_def(const QString &kind, QObject *owner = nullptr);

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
};

/// Told to everybody when categories have been edited.
inline const QString CATEGORIESCHANGED = "CATEGORIESCHANGED";

// Trees of categories, one for each kind, under which records of any sort can be filed. All are true when the user
// confirmed.

/// Begins with the category of that key.
bool EditCategories(const QString &kind, const QVariant &key = {});
/// Several of them: their keys, each followed by ";".
bool ChooseCheckedCategories(const QString &kind, QString &keys);
/// "Słowniki|Asortyment"; of several keys with ";" between, all theirs. Empty for an unknown one.
QString GetCategoryPath(const QString &keys);
