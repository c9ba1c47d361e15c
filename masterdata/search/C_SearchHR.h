#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

class TChoiceOsoby;

/// Has the user fill the drawers, the first four levels; true when he confirmed them.
bool ChoosePersons(TChoiceOsoby &choice);
/// Has him find one person or group, beginning at that key.
bool SearchPerson(QString &key, const QString &caption = "Szukaj osoby...");
/// The persons in whose names, contacts or contractor every typed word occurs: for a floating search.
TSqlText SimilarPersonsSQL(const QString &text);

/// What may stand in a drawer instead of a person; who it is turns out when an event is made from its template.
struct TSpecialPerson
{
    QString Value, Caption;
};
inline const TSpecialPerson SpecialPersons[] = {{"[ZALOGOWANY]", "<Osoba ZALOGOWANA>"},
                                                {"[KONTRAHENT]", "<Osoba repr.KONTRAHENTA>"},
                                                {"[WŁAŚCICIEL SZABL.]", "<Osoba/grupa jako WŁAŚCICIEL SZABL.>"}};

/// The active persons and groups to choose from. The filter text says whose: Everybody, Ours or a contractor's key.
class TShell_Search_HR : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    static inline const QString Everybody = "ALL", Ours = "OUR";

    TShell_Search_HR();

    /// Empty when the list is not one contractor's.
    QString ContractorKey() const;
    /// Goes to him, and takes him into the list when its filter leaves him out.
    bool ShowPerson(const QString &key);

protected:
    TSqlText GetDefaultSQL() override;
    void FilterTextChanged() override;

private:
    QString FExtraPerson;
};

/// What that list can be narrowed to: everybody, our own people, and each contractor who has persons.
class TShell_HR_Filter_Kontrah : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShell_HR_Filter_Kontrah();

    /// Reads the rows when persons or contractors have changed since.
    void RefreshIfNeeded();
};
