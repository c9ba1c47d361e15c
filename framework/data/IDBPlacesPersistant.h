#pragma once

#include "TClientDataSetBrowseShell.h"
#include "platform/data/TFieldRef.h"

/// What somebody is asked to choose.
struct TRecordChoice
{
    QString Caption;
    QVariant Current;     // the list opens on the row that has this value
    QString Column;       // in this column; none: the one by which the place's records are known
    QString Text;         // else on the first row one of whose search fields begins so
    QVariant Context;     // for the list's shell, which says what it means
    bool Several = false; // rows can be ticked too, and whoever asks takes each
};

/// A place: the one object through which the whole program works with the records of a business object. Who needs a
/// contractor's card or has a town chosen asks the place, and never opens another object's windows himself.
///
///     if (TPlaces::Place(siKontrahent)->Choose(key, "Wybierz kontrahenta"))
///
/// Whatever opens a window checks the user's right first, and tells him when he has none.
class IDBPlacesPersistant
{
public:
    virtual ~IDBPlacesPersistant();
    IDBPlacesPersistant(const IDBPlacesPersistant &) = delete;
    IDBPlacesPersistant &operator=(const IDBPlacesPersistant &) = delete;

    int GetSysId() const { return FSysId; }
    /// The records as the main window shows them; null for a place without a list.
    virtual TClientDataSetBrowseShell *GetShell() = 0;
    virtual bool HasCard() const = 0;
    /// Whether ModifyItem deletes records for good. Records with a recycle bin are their list's business.
    virtual bool CanDelete() const = 0;
    /// The user's level for these records: 0 to 5.
    virtual int GetLevel() const = 0;

    // A record by its key; a key without a value means the current one of the list in front
    /// What people call the record; empty for none. Kind chooses among several names.
    virtual QString GetDisplayText(const QVariant &key, int kind = 0) = 0;
    /// Opens a card (omEdit, omNew) or deletes (omDelete); false when nothing has changed. The extra value is the
    /// Context of the card's shell; without one it has that of the list in front.
    virtual bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) = 0;
    /// Deletes without a question, for callers who have asked about several at once. False when it is still there.
    virtual bool DeleteConfirmed(const QVariant &key) = 0;
    /// Shows the record in a card in which nothing can be changed.
    virtual void ViewItem(const QVariant &key) = 0;
    /// Goes to the record in the list window.
    virtual void GoToItem(const QVariant &key) = 0;
    /// Runs one of the place's own commands, by number.
    virtual void ExecuteCommand(const QVariant &key, int command) = 0;

    // Choosing, each time in a list of its own that knows nothing of the main one's filters and check marks
    /// The chooser's list, standing on the row chosen and with the rows checked; null when the user chose none.
    virtual std::shared_ptr<TClientDataSetBrowseShell> ChooseRecord(const TRecordChoice &choice) = 0;
    /// Has the user choose a record, beginning with the key given.
    virtual bool Choose(QVariant &key, const QString &caption = {}) = 0;
    /// Chooses into a field, whose record is edited then: the key, or another column of the row chosen.
    virtual bool ChoiceForField(const TFieldRef &field, const QString &caption = {}, const QString &column = {}) = 0;
    /// Has the user choose a record for the field, beginning with what he has typed.
    virtual bool FindForField(const TFieldRef &field, const QString &text) = 0;
    /// Shows the records above all other windows, to be looked at and changed.
    virtual bool Browse(const QVariant &context = {}) = 0;

    // The main list
    /// Goes to a record by the first letters of its first search field, beginning with these.
    virtual bool FindItem(const QString &text) = 0;
    // What is saved through a place reaches its lists by itself. These are for changes made by SQL.
    virtual void RefreshRows(const QVariantList &keys) = 0;
    virtual void RefreshChanged() = 0;
    virtual void RefreshAll() = 0;

protected:
    /// From now on the place is found by its number, which no other may have.
    explicit IDBPlacesPersistant(int sysId);

private:
    const int FSysId;
};

namespace TPlaces {

/// Raises when the program has no such place.
IDBPlacesPersistant *Place(int sysId);
/// The place, or null: for those who can do without it.
IDBPlacesPersistant *Find(int sysId);
/// The place is there, and the user may see its records. Commands that lead there are hidden otherwise.
bool CanOpen(int sysId);
/// All places in the order of their numbers.
QList<IDBPlacesPersistant *> All();

/// The main list of a place.
template <class TShell = TClientDataSetBrowseShell>
TShell &Shell(int sysId)
{
    auto *const shell = dynamic_cast<TShell *>(Place(sysId)->GetShell());
    if (!shell)
        throw EError(QString("Miejsce nr %1 nie ma takiej listy.").arg(sysId));
    return *shell;
}

} // namespace TPlaces
