#pragma once

#include "FR_TOBEdit.h"
#include "framework/editors/TEData.h"

class TFRETOB;

/// An editor of the whole construction of one sub-order. It opens on the shell's current object.
class TETOBPersist : public TEData
{
    Q_OBJECT

public:
    ~TETOBPersist() override;

    bool HasChanges() const override;
    bool ApplyUpdates() override;

protected:
    TETOBPersist(const QString &name, TShellETOB_ &objects, TFRTOBEdit::TMode mode);

    /// The object that the user works on.
    TShellETOB_Clone_ &Current() const { return FLists->ActiveShell(); }
    QString CurrentDrawing() const;

    /// For work that the server does on the saved tree: asks to save first, reads the tree again afterwards, and goes
    /// to the object whose key the work answers with, if any.
    void ChangeOnServer(const std::function<QString()> &work);
    /// A command of the menu "Dane" alone, for those who may change the tree.
    TActionCore *AddChange(TCommand command, const QString &submenu = {});
    void AddObjects(int kind, int count);
    /// The user is to describe the current object.
    virtual void EditCurrent() { FLists->FocusActive(); }
    void EditTechnology();

    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    void UpdateCaption() override;
    void DoNew() override;
    void DoDelete() override;
    void UndoLastChange() override;
    bool CanUndo() const override;
    void Navigate(TNavigate where) override;
    bool CanNavigate(TNavigate where) const override;

    TShellETOB_ &Objects;
    TFRTOBEdit *const FLists;

private:
    void BuildKindActions();
    void AskAndAdd(int kind);
    bool SaveFirst();
    void RefreshTree();
    QStringList Neighbours() const;

    QString FTypedIn; // the object in which somebody types
    QStringList FNeighbours;
    TClientDataSetBrowseShell FNoList; // "record 7 of 90" says nothing of a tree
    QString FOrderCaption;
    bool FSaveRefused = false;
    QHash<QString, QMenu *> FSubmenus;
};

/// Where a designer types: the tree, the lists below its current object, and the properties of one.
class TETOBEdit : public TETOBPersist
{
    Q_OBJECT

public:
    explicit TETOBEdit(TShellETOB_ &objects);
    ~TETOBEdit() override;

    /// The card begins by asking for new objects.
    bool BeginsWithNew = false;

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    void EditCurrent() override;

private:
    void AddSumCommands();
    void OpenStructureEditor();

    TFRETOB *const FProperties;
    int FBegunWith = 0; // the kind of the new objects
};

/// The tree alone, with its details, to copy and move objects by dragging.
class TETOBTree : public TETOBPersist
{
    Q_OBJECT

public:
    explicit TETOBTree(TShellETOB_ &objects);

protected:
    void Describe(TEditorPages &pages) override;
};

/// The tree as it is made: series and sub-assemblies, and what the workshop is to know of an object.
class TETOPTree : public TETOBPersist
{
    Q_OBJECT

public:
    explicit TETOPTree(TShellETOB_ &objects);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void DoDelete() override;
    void EditCurrent() override;

private:
    TFormElement ObjectCard();
    void AddGroupingCommands();
    void AddSeriesCommands();
    bool MayDeleteCurrent() const;
    void DeleteAsTechnologist();

    QString FDrawing;
};
