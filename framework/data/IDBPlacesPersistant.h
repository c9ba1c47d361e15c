#pragma once

#include "TPersistentDataSetBrowseShell.h"

class TClientDataSetBrowseShell;

/// A place: the one object through which the whole program works with the records of a business object. Who needs a
/// contractor's card or has a town chosen asks the place, and never opens another object's windows himself.
///
///     if (TPlaces::Place(siKontrahent)->Choose(key, "Wybierz kontrahenta"))
class IDBPlacesPersistant
{
public:
    virtual ~IDBPlacesPersistant();
    IDBPlacesPersistant(const IDBPlacesPersistant &) = delete;
    IDBPlacesPersistant &operator=(const IDBPlacesPersistant &) = delete;

    virtual int GetSysId() const = 0;
    /// The records as their list window shows them; null for a place without a list.
    virtual TClientDataSetBrowseShell *GetShell() const = 0;
    /// The one that opens a single record to edit it.
    virtual TClientDataSetBrowseShell *GetEditShell() const = 0;
    /// The user's level for these records: 0 to 5.
    virtual int GetLevel() const = 0;

    // A record by its key; a key without a value means the current one of the list
    /// What people call it; empty for none. Kind chooses among several names.
    virtual QString GetDisplayText(const QVariant &key, int kind = 0) = 0;
    /// Opens the editor (omEdit, omNew) or deletes (omDelete); the list shows at once what has changed. False when
    /// nothing has.
    virtual bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) = 0;
    /// Shows it in the list window.
    virtual void GoToItem(const QVariant &key) = 0;
    /// One of the place's own commands, by number.
    virtual void ExecuteCommand(const QVariant &key, int command) = 0;

    // Choosing; true when the user has
    /// Begins with the key given.
    virtual bool Choose(QVariant &key, const QString &caption = {}) = 0;
    /// Into a field that is being edited: the key, or another column of the row chosen.
    virtual bool ChoiceForField(TField *field, const QString &caption = {}, const QString &column = {}) = 0;
    /// Several rows can be checked when asked for; they are the shell's CheckedRows.
    virtual bool OpenList(const QString &caption, bool multiSelect = false) = 0;
    /// In the list window, shown above all others.
    virtual bool Browse() = 0;

protected:
    /// From now on it is found by its number.
    IDBPlacesPersistant();
};

namespace TPlaces {

/// Null while the program has no such place: commands that need it are hidden.
IDBPlacesPersistant *Place(int sysId);

} // namespace TPlaces
