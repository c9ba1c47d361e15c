#pragma once

#include <QVariantList>

#include "TCardTable.h"
#include "framework/forms/StandardActions.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/Form.h"

class QLabel;
class TDataSetModel;
class TFieldValidator;
class TFormView;
class TPersistentDataSetBrowseShell;
class TPersistentDataSetShell;
class TUpodobania;

enum TEditMode { emNew = 17, emEdit = 18 };

/// The pages of an editor in their order. Who derives from an editor may add to its pages, or change them by caption.
class TEditorPages
{
public:
    template <class... E>
    TFormElement &Page(const QString &caption, const E &...elements)
    {
        FPages.push_back(::Page(caption, elements...));
        return FPages.back();
    }
    /// A page described before; null when there is none of that caption.
    TFormElement *Find(const QString &caption);

    /// Above the pages: what is read on each of them.
    std::vector<TFormElement> Head;

private:
    friend class TEData;
    std::vector<TFormElement> FPages;
};

/// What business code may ask of the window that edits its record.
class IEditWindow
{
public:
    virtual ~IEditWindow() = default;
    /// A command the window may know, such as "SetFocus_DataVat".
    virtual bool ExecuteWindowCommand(const QString &command) = 0;
};

/// Base of all editors of records. An editor is a description of its pages:
///
///     class TEDefTOPOper : public TEData
///     {
///     public:
///         TEDefTOPOper() : TEData("EDefTOPOper") { SetDisplayField("towrsymb"); }
///
///     protected:
///         void Describe(TEditorPages &pages) override
///         {
///             pages.Page("Definicje operacji", Field("towrsymb", "Symbol: ").Width(16),
///                        Field("opis", "Opis: ").Wide());
///         }
///     };
///
///     .Card = CardOf<TEDefTOPOper, TShellEDefTOPOperPo>() // in the description of its place
///
/// Everything is edited in memory. It is saved as a whole, by "Zapisz w bazie" or on closing; a save that fails leaves
/// the window open with all that was typed.
///
/// A detail is one more line, pages.Page("&Kontakty", Grid(Contacts.DS())): see TCardTable. "New", "delete", "post",
/// "next" and "previous" are for the detail in front, else for the record. A card of a few fields is a small dialog.
class TEData : public TPersistForm, public IEditWindow, public IDBGUIViewer, public IMainViewer
{
    Q_OBJECT
public:
    explicit TEData(const QString &name);
    ~TEData() override;

    // Both show the record until the window is closed, and tell whether anything was saved.
    /// Has the shell open the record first.
    bool OpenRecord(const QVariant &key, TEditMode mode, TPersistentDataSetShell *shell);
    /// By a wizard or as a copy: that record's card begins on its first page, as a new one does. What a wizard has
    /// asked for stands there already: whatever is typed next is for none of these fields until somebody goes to one.
    static inline QVariant JustMade, JustCopied;
    /// The list whose command opens cards. Where a wizard makes the records, or their kind has to be chosen, a card of
    /// that place can't begin one: "new" closes it, and the list goes on with the next. A document's card shows no
    /// other one, either.
    struct TOpener
    {
        const TPersistForm &List;
        TPersistentDataSetShell *Rows = nullptr;
        std::optional<QVariant> Next; // without a key a new one
        QString Field;                // in which he types there
    };
    static inline TOpener *Opener = nullptr;
    /// Shows the record that the shell has opened, as places do.
    bool OpenRecord(TPersistentDataSetBrowseShell &shell);
    TEditMode Mode() const { return FMode; }
    const QVariant &Key() const { return FKey; }

    TPersistentDataSetShell *Shell() const { return FShell; }
    /// What is saved and cancelled: the edited shell, or the one it is a part of.
    TPersistentDataSetBrowseShell *GetBrowseShell() const;

    /// Stands above the pages, so that one sees whose card it is.
    void SetDisplayField(const QString &name) { FDisplayField = name; }
    /// The list that the record was opened from: "next" and "previous" go through it.
    virtual void SetNavigateList(TPersistentDataSetShell *list);

    // The window saves its changes itself, asks about them, begins a new record when opened for one
    bool OwnsUpdates = true;
    bool CanAppend = true;
    /// The card's table or tree shows all records: "next" and "previous" go through these, in the order that they have
    /// in the list.
    bool HasOwnRows = false;

    bool IsReadOnly() const;
    bool CanModify() const;
    /// Whether anything is to be saved, also what is being typed.
    bool HasChanges() const override;

    /// Saves. False when a field or the shell refuses; a failure is raised.
    virtual bool ApplyUpdates();
    virtual void CancelUpdates();
    /// The answer "yes" or "no" was given, or there is nothing to ask about.
    virtual bool CloseQuery();
    void ApplyAndClose();
    bool ApplyAndStay();
    bool WorkOnTheWay(const std::function<bool()> &work);
    /// Shows another record in place of this one, without a key a new one. False when the user stays here.
    bool ShowOther(const QVariant &key);

    bool ExecuteWindowCommand(const QString &) override { return true; }

    /// For whoever does without one of them (it is deleted), or calls it by another name.
    struct TStandardCommands
    {
        QPointer<QAction> SaveAndClose, Save, Cancel, Undo;
    };
    const TStandardCommands &StandardCommands() const { return FCommands; }

    /// Asks the windows that are open above one another, the topmost first; false when one has to stay.
    static bool CloseAllModal();

protected:
    // What an editor says of itself
    virtual void Describe(TEditorPages &pages) = 0;

    // What it may do at each step; call the inherited one.
    /// False shows nothing.
    virtual bool LocateKey(const QVariant &key);
    virtual void PrepareRecord(const QVariant &key, TEditMode mode);
    virtual void BindShell();
    virtual void AfterFormShow() {}
    /// What people come for, where that isn't the first field.
    virtual QString WantedField() const { return {}; }
    virtual void AfterShowModal(const QVariant &, TEditMode) {}
    /// "Zachowaj i stwórz nowy"; offered by editors that say so.
    virtual void ApplyAndInsert() {}
    void OfferApplyAndInsert() { FOffersInsert = true; }

    TDataSource *DS() { return &FSource; }
    TDataSet *DataSet() const { return FSource.DataSet(); }
    /// A field of the record being edited.
    TField *operator[](const QString &name) const { return DataSet()->FieldByName(name); }
    /// Begins to edit the record if need be.
    void SetValue(const QString &field, const QVariant &value);
    /// Reads it again; what was changed here stays over it.
    void RefreshRecord();
    /// Offers what may be changed in the record that is there now, and where rows may be added.
    void ShowRights();
    TFormView *View() const { return FView; }
    /// The tables of the description in its order, from AfterFormShow on.
    const QList<TCardTable *> &Tables() const { return FTables; }
    /// The rows of the detail in front, else the record's.
    TDataSource *GetActiveDataSource();
    /// For Choose(): the place has the user choose a value for the field, its key or another column. Without such a
    /// place, or the right to see it, there is no button.
    std::function<void()> FromPlace(int sysId, const QString &field, const QString &caption = {},
                                    const QString &column = {});
    /// A command of this editor, in the menu "&Dane" and the tool bar.
    TActionCore *AddAction(const TCommand &command);

    // Next and previous
    enum TNavigate { nvFirst, nvPrior, nvNext, nvLast };
    virtual void Navigate(TNavigate where);
    virtual bool CanNavigate(TNavigate where) const;
    /// Rows of the list, or of the card's own (by their places), that need another card or aren't meant are passed
    /// over.
    virtual bool CanShow(const TDataSet &, int) const { return true; }

    /// For windows that one types in at once: nothing may be typed on the page that was left last.
    void BeginOnFirstPage() { FBeginsOnFirstPage = true; }
    /// Keeps several page states for variants of one window.
    virtual QString GetPageStateSuffix() const { return {}; }
    void RestoreActivePage();

    virtual void UndoLastChange();
    virtual bool CanUndo() const;
    void DoNew() override;
    /// Where the new record is one among the rows of the card: the current one is taken over, and one in which nothing
    /// was typed yet makes room. False when a field refuses.
    bool GiveWayToNew();
    /// Offered by editors that enable vptDelete.
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    bool GetPresentVisible(TGUIPresentType type) const override;
    void ExecutePresent(TGUIPresentType type) override;
    void UpdateCaption() override;
    void closeEvent(QCloseEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    // The standard commands reach a detail table by itself; the rest is the record's.
    IDBGUIViewer *MainViewer() override { return this; }
    void SelectAll() override {}
    void CopyToClipboard() override {}
    void PasteFromClipboard() override {}
    int GetSelectedCount() const override { return 0; }
    bool IsGUIEnabled(TDBGUIType type) const override;
    void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) override;
    void ExecuteGUI(TDBGUIType type) override;
    bool HasData() const override;
    bool IsFocused() const override { return isActiveWindow(); }
    QWidget *GetControl() override { return this; }
    TDataSet *GetDataSet() const override { return DataSet(); }
    TDataSetFindRec GetFindRec() const override { return {}; }
    void SetFindRec(const TDataSetFindRec &) override {}

    bool ShowRecord();
    void BeginNew();
    void AddCommands();
    void BuildBars();
    void BuildPages();
    void MakeTables(TFormElement &element);
    void BecomeDialog();
    void ShowHead();
    int FirstPage() const;
    void ShowFirstPage();
    bool TakeOver();
    void PostRecord();
    /// To the field that is to be mended.
    void LeadIfRefused(const std::function<void()> &work);
    TCardTable *TableInSight() const;
    TCardTable *ActiveDetail() const;
    TCardTable *DetailFor(TGUIPresentType type) const;
    TCardTable *TypedDetail() const;
    TFieldValidator *Validator() const;
    void MarkBeginning();
    bool IsUntouched() const;
    TPersistentDataSetBrowseShell *LastChanged() const;
    qint64 FFirstChange = 0; // of those that can be taken back
    bool ApplyOnClose();
    [[noreturn]] void RefuseLost();
    void CancelAndClose();
    int AskAboutChanges() const;
    void ToggleRecordViewer();
    void FollowView(const TDataSet *rows);
    void ArrangeAsList();
    bool IsInList(int place) const;
    const TCardTable *DetailAsList() const;
    const TDataSet *Neighbours() const;
    int PlaceBeside(TNavigate where) const;
    QString PositionText() const;
    /// False when one refuses what is being typed in it.
    bool FinishCells();
    QVariant KeyBeside(TNavigate where) const;
    bool AddsRows() const;
    void NoteTyping(const TCardTable &table, const TField *field);
    bool GoToLine(const TCardTable &table, const QString &line) const;
    bool GoToMissingLine(const TCardTable &table) const;
    bool IsNextElsewhere(const TCardTable &rows) const;
    /// Whoever goes from record to record finds the next one where it was, also when what he has changed gives the list
    /// another order or hides a row.
    void KeepListInOrder() const;
    void ReturnToList() const;

    TStandardCommands FCommands;

    // The page in front, remembered for each user
    QTabWidget *PageControl() const;
    void SavePageState();
    void RememberActivePage();

    TPersistentDataSetShell *FShell = nullptr, *FNavigateList = nullptr;
    TOpener *FOpener = nullptr;
    bool FShowsOne = false; // its list opens the others
    /// How somebody goes from record to record, while what he types changes the list.
    struct TTrail
    {
        void Join(const QVariant &before, const QVariant &behind);
        /// Whether he has added rows to a record, also once more when it is saved. Who adds them to one after the other
        /// may only mend a single one.
        void Note(const QString &record, bool adds);

        QHash<QString, QVariant> Before, Behind; // of records that have left the list, and of their neighbours
        QHash<QString, QVariant> Rows;           // where he was in a table of the record
        QVariant Left;                           // the new row that he was typing when he went back to another record
        QString Line;                            // with which he has begun a record
        QString Begun;                           // to which he was led in this one
        QStringList Lines;                       // in which he has typed there, the last one behind the others
        QHash<QString, QStringList> LinesOf;     // in which he has typed in each record
        QStringList Meant;                       // in the last one that he hasn't passed over
        int Row = 0;                             // where that one stands
        QHash<QString, QSet<QString>> Steps;     // what he has typed right below a line, in any record
        bool MeansSome = true;                   // he has left out others, and looks for the same ones in the next
        bool IsAlone = false;                    // no record of the series has had another
        bool IsFromTop = false;                  // Line was the first one of its record
        bool FindsLines = false;
        bool AddsRows = false;
        QString Mended;      // the record in which he has only done that
        int Count = INT_MAX; // of a table's rows when he came to the record
    } FTrail;
    QSet<QString> FListed;                  // the card's own rows that the list has shown
    QString FListOrder;                     // in which they stand here, too, until somebody sorts them anew
    QPointer<const TDataSetModel> FInSight; // the list that the card goes through, or its own table or tree
    TDataSource FSource;
    TFormView *FView = nullptr;
    QLabel *FHeadIcon, *FHeadText, *FState, *FUnsaved, *FKeys, *FPosition;
    QString FDisplayField;
    QVariant FKey;
    TEditMode FMode = emEdit;
    QVariantList FBeginning; // values of a new record before anybody typed
    QList<TCardTable *> FTables;
    QPointer<QWidget> FRecordViewer;
    std::unique_ptr<TUpodobania> FPreferences;
    QString FTold; // what colleagues have changed
    bool FBusy = false, FOffersInsert = false, FBeginsOnFirstPage = false, FPageAutoSave = true, FAgreed = false,
         FSaved = false, FValidates = true, FGoesByRecords = false, FIsByKey = false,
         FHasAddedRow = false; // in a table, by the key that begins a new card elsewhere
    int FActivePage = 0;
    QString FActivePageName;
    bool FTypesOnFirstPage = false; // in the last record of its kind in which he has typed
    QStringList FTypedFields;       // which of its fields; he may mean them in the next one, too
    QToolBar *FOwnBar = nullptr;
};

// Show a record in its editor until that is closed; true when something was saved. "Next" and "previous" go through the
// list, if there is one. For records without a place; others are edited through theirs.

template <class TEditor>
bool OpenEditWindow(const QVariant &key, TEditMode mode, TPersistentDataSetShell *shell,
                    TPersistentDataSetShell *list = nullptr)
{
    TEditor editor;
    editor.SetNavigateList(list);
    return editor.OpenRecord(key, mode, shell);
}

template <class TEditor>
bool OpenEditWindow(TPersistentDataSetBrowseShell &shell, TPersistentDataSetShell *list = nullptr)
{
    TEditor editor;
    editor.SetNavigateList(list);
    return editor.OpenRecord(shell);
}
