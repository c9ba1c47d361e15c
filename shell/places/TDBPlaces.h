#pragma once

#include "SysIds.h"
#include "TPlace.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "shell/start/TModule.h"

struct TSoughtText;

/// A place as its description has it. One that does more derives from this, with an override for each special thing.
/// What its shells save is recorded in the activity log under its number.
class TDBPlaces : public IDBPlacesPersistant, public IPlacesActor
{
public:
    explicit TDBPlaces(const TPlace &description);
    ~TDBPlaces() override;

    TClientDataSetBrowseShell *GetShell() override;
    bool HasCard() const override { return bool(FPlace.Card); }
    bool CanDelete() const override { return FPlace.CanDelete; }
    int GetLevel() const override { return FPlace.Right.Level(); }

    QString GetDisplayText(const QVariant &key, int kind = 0) override;
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    bool DeleteConfirmed(const QVariant &key) override;
    void ViewItem(const QVariant &key) override;
    void GoToItem(const QVariant &key) override;
    void ExecuteCommand(const QVariant &, int) override {}

    TShellPtr ChooseRecord(const TRecordChoice &choice) override;
    bool Choose(QVariant &key, const QString &caption = {}) override;
    bool ChoiceForField(const TFieldRef &field, const QString &caption = {}, const QString &column = {}) override;
    bool FindForField(const TFieldRef &field, const QString &text) override;
    bool Browse(const QVariant &context = {}) override;

    bool FindItem(const QString &text) override;
    void RefreshRows(const QVariantList &keys) override;
    void RefreshChanged() override;
    void RefreshAll() override;

    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    // A record is changed in a shell of its own: what happens, in this order
    /// Opens it; false ends it without another word.
    virtual bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode);
    /// Shows the card; true when something was saved.
    virtual bool EditItem(TClientDataSetBrowseShell &record);
    virtual bool StandsOn(const TClientDataSetBrowseShell &list, const TClientDataSetBrowseShell &record) const
    {
        return list.KeyValue() == record.KeyValue();
    }
    virtual bool AfterModify() { return true; }

    /// Has the user choose in a list that is not open yet. Begin takes it to the row to begin with, or gives what no
    /// row is called: the list's own search then says so, and Enter takes nothing.
    virtual bool ShowChoice(TClientDataSetBrowseShell &list, const TRecordChoice &choice,
                            const std::function<QString()> &begin);

    // What the program tells everybody
    virtual void RightsChanged() {}
    virtual void RegSettingsChanged() {}
    virtual void CatColChanged() {}

    /// The key, or that of the current record of the list in front when it has no value.
    QVariant KeyOrCurrent(const QVariant &key) const;

private:
    bool CheckRight() const;
    TShellPtr NewShell(const std::function<TShellPtr()> &make, const QVariant &context) const;
    TShellPtr NewRecord(const QVariant &context) const;
    TClientDataSetBrowseShell *ListInFront() const;
    QString ColumnOf(const TRecordChoice &choice, const TClientDataSetBrowseShell &list) const;
    QString GoToBeginning(TClientDataSetBrowseShell &list, const TRecordChoice &choice, const TSoughtText &field) const;
    std::optional<QVariant> ChooseValue(const TRecordChoice &choice);
    bool ChooseInto(const TFieldRef &field, const TRecordChoice &choice);
    bool DeleteItem(TClientDataSetBrowseShell &record);

    const TPlace FPlace;
    TShellPtr FShell;                              // made when somebody first needs it
    TClientDataSetBrowseShell *FChooser = nullptr; // the topmost of those that are open
};

/// The places and entries of one folder of an area. It stands in the folder's GUI_ file, and nobody else names it: the
/// program calls its function at start, after all data modules have been made.
///
///     static TAreaPlaces OperationDefinitionPlaces([](TAreaPlaces &places) {
///         places.Add({.SysId = siDefTOPOper,
///                     .Caption = "Definicje operacji technologicznej",
///                     .Right = TechnologyRight,
///                     .Menu = amProdukcja,
///                     .List = ListOf<TFDBCDefTOPOper, TShellDefTOPOper>(),
///                     .Card = CardOf<TEDefTOPOper, TShellEDefTOPOperPo>()});
///     });
class TAreaPlaces final : public TModuleBase
{
public:
    explicit TAreaPlaces(void (*declare)(TAreaPlaces &places), const char *file = __builtin_FILE());

    template <class TPlaceClass = TDBPlaces>
    void Add(const TPlace &description)
    {
        FPlaces.push_back(std::make_unique<TPlaceClass>(description));
    }

private:
    const char *Name() const override { return FFile; }
    void Create() override;
    void Destroy() override { FPlaces.clear(); }

    void (*const FDeclare)(TAreaPlaces &places);
    const char *const FFile;
    std::vector<std::unique_ptr<TDBPlaces>> FPlaces;
};
