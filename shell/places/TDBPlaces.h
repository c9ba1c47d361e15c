#pragma once

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// Base of all places. One costs its number, its shells and what is special about its records:
///
///     class TDBPlacesStanowiska : public TDBPlaces
///     {
///     public:
///         TDBPlacesStanowiska() : TDBPlaces(siStanowiska, DSlowniki->Stanowiska(), DSlowniki->EStanowiska()) {}
///
///     protected:
///         bool CanDelete() const override { return true; }
///         bool EditItem() override { return OpenEditWindow<TEStanowisko>(*GetEditShell(), GetShell()); }
///     };
///
/// The area's module makes it; from then on others find it by its number. What the edit shell saves is recorded in the
/// activity log under that number.
class TDBPlaces : public IDBPlacesPersistant, public IPlacesActor
{
public:
    explicit TDBPlaces(int sysId, TClientDataSetBrowseShell *shell = nullptr,
                       TClientDataSetBrowseShell *editShell = nullptr);

    int GetSysId() const override { return FSysId; }
    TClientDataSetBrowseShell *GetShell() const override { return FShell; }
    TClientDataSetBrowseShell *GetEditShell() const override { return FEditShell; }
    /// That of the right which the records' shell names; 5 without one.
    int GetLevel() const override;

    QString GetDisplayText(const QVariant &key, int kind = 0) override;
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    void GoToItem(const QVariant &key) override;
    void ExecuteCommand(const QVariant &key, int command) override;

    bool Choose(QVariant &key, const QString &caption = {}) override;
    bool ChoiceForField(TField *field, const QString &caption = {}, const QString &column = {}) override;
    bool OpenList(const QString &caption, bool multiSelect = false) override;
    bool Browse() override;

    bool Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    // A record is changed: what happens, in this order
    /// Opens the edit shell; false ends it without a word.
    virtual bool PrepareEdit(const QVariant &key, TOpenMode mode, const QVariant &extra);
    /// Whether the record can be deleted at all. The user is asked by then.
    virtual bool CanDelete() const { return false; }
    /// Shows the editor on the edit shell's record; true when it was saved.
    virtual bool EditItem() { return false; }
    /// The list shows the change and stands on the record.
    virtual void LocateAfterChange();
    virtual bool AfterModify() { return true; }

    // What the program tells everybody
    virtual void RightsChanged() {}
    virtual void RegSettingsChanged() {}
    virtual void CatColChanged() {}

    /// How the list learns of a change.
    TChangeKind LocateMode = ckKeys;
    /// The key, or that of the list's current record when it has no value.
    QVariant KeyOrCurrent(const QVariant &key) const;

private:
    bool DeleteItem();

    const int FSysId;
    TClientDataSetBrowseShell *const FShell, *const FEditShell;
};
