#pragma once

#include "framework/forms/TFChild.h"

class IDBPlacesPersistant;
class QFrame;
class TFGridList;
class QComboBox;
class TBxMasterDataListener;
class TDBAppShellModify;
class TFLP_Default;
class TFLP_Filters;
class TFLP_Zestawienia;
class TPersistentDataSetBrowseShell;
class TUpodobania;

/// The base of all list windows. One in business code is a declaration:
///
///     TFDBCKRz::TFDBCKRz(TShellKRz &list) : TFDBChild("FDBCKRz", siKRz, &list)
///     {
///         AddAction({.Caption = "Edycja karty rozliczeń", .Key = "F7", .Execute = [this] { EditFound(); }});
///         AddDetail(list.Positions, "Pozycje kart rozliczeń");
///     }
///
/// and an override for each thing that is special about it. Records are made, edited and deleted by the place of the
/// same number, for those who may do it: the shell's right tells. Those that are only marked as deleted have a recycle
/// bin.
class TFDBChild : public TFChild, public IMainViewer
{
    Q_OBJECT
public:
    /// The settings are kept under the window's name.
    explicit TFDBChild(const QString &name, int sysId = -1, TPersistentDataSetBrowseShell *shell = nullptr);
    ~TFDBChild() override;

    TFGridList *FGL() const { return FGrid; }
    TPersistentDataSetBrowseShell *Shell() const { return FShell; }
    void SetShell(TPersistentDataSetBrowseShell *shell);
    IDBGUIViewer *MainViewer() override;

    /// The buttons of a window shown by itself.
    enum TDialogMode {
        dmClose,  // "Zamknij"
        dmChoose, // "Wybierz", "Anuluj"
        dmOk      // "OK"
    };
    void SetDialogMode(TDialogMode mode);
    /// A chooser has settings of its own and no recycle bin, and begins in its first view on the row that the function
    /// finds. Rows can be ticked only where several may be chosen.
    void MakeChooser(const std::function<void()> &begin, bool several = false);

    /// Among the commands for the record, in the menu "Dane" and that of the list; in a menu of its own if it is named.
    TActionCore *AddAction(const TCommand &command, const QString &submenu = {});
    /// The command works on the record where the list stands, unless that one is deleted.
    TCommand ForCurrent(TCommand command) const;
    /// On those that are chosen: it asks the shell for them (ChosenRows).
    TCommand ForChosen(TCommand command) const;
    /// A statement about the list's records: in the menu "Zestawienia" and on the slide of that name.
    TActionCore *AddStatement(const TCommand &command);
    /// The slide "Zadania i szczegóły".
    TFLP_Default *Tasks() const { return FTasks; }

    // The recycle bin
    bool CanShowDeleted() const;
    bool IsShowingDeleted() const;
    void ShowDeleted(bool deleted);

    /// What stands below and beside the list, though its record may be the same.
    virtual void ReadBeside();

    bool HasChanges() const override;
    void ExecutePresent(TGUIPresentType type) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    bool GetPresentVisible(TGUIPresentType type) const override;

protected:
    /// The views offered in the tool bar; the shell gets the number of the one chosen as its open parameter.
    void SetViews(const QStringList &names);
    /// The command "Upodobania..." lets the user change them, and keeps them in his profile. They stay their owner's.
    void OfferPreferences(TUpodobania &preferences);
    /// Below the list, what belongs to the current record.
    void AddDetail(QWidget *detail, const QString &caption);
    TFGridList *AddDetail(TDBAppShellModify &shell, const QString &caption);

    /// Enter or a double click on a row.
    void Activate();
    /// The chosen records, after asking; false when the user thought better of it.
    bool DeleteSelected();
    QVariantList AskWhatToDelete(bool defaultYes) const { return AskWhatToDelete(*FGrid, defaultYes); }
    static QVariantList AskWhatToDelete(const TFGridList &list, bool defaultYes);
    void RestoreSelected();
    // The place of the window's number does it.
    void DoNew() override;
    void DoEdit() override;
    void DoDelete() override;

    /// The key in the company's address for more about a record: that of the current one.
    virtual QString ExternalInfoKey() const;
    /// While it is the list in front (MainViewer), the status bar tells of it.
    void FollowStatusOf(TFGridList &list);

    /// False where the card also saves the record's parts: it has led the list to the one from which one goes on.
    bool GoesToSaved = true;

    // Reports that the company has set up for a place. Their numbers begin at 10000.
    void LoadSysMenuReports(const QString &placeGUID);
    static QString GetSysMenuScenario(int number);

    /// Number 0 is the list as it stands there.
    void PresentReport(int number, TPrintKind kind) override;
    bool CanAccept() override;
    void LoadStoredProps() override;
    void SaveStoredProps() override;
    void MergedApplied() override;
    void InitView() override;
    void ComeBack();
    void FocusView() override;
    void DeactivateView() override;
    void UpdateCaption() override;
    void DragOver(const QPoint &point) override;
    void showEvent(QShowEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TFGridList &ListInFront() const;
    IDBPlacesPersistant *Place() const;
    bool CanPresent(TGUIPresentType type) const;
    void DeleteForGood();
    void MarkDeleted(const QVariantList &records, bool deleted);
    void AddRecordCommands();
    void AddInformationCommands();
    void AddViews(TFLP_Filters &views);
    void BuildBin();
    void UpdateBin();
    void ShowStatus();
    void OpenExternalInfo();
    void AddNoteToLog();

    TFGridList *FGrid;
    TPersistentDataSetBrowseShell *FShell = nullptr;
    TFLP_Default *FTasks;
    TFLP_Zestawienia *FStatements = nullptr;
    QFrame *FBin;
    QLabel *FBinIcon, *FBinText;
    QComboBox *FViews = nullptr;
    TBxMasterDataListener *FListener = nullptr;
    QList<TFGridList *> FDetailLists;
    TDialogMode FDialogMode = dmClose;
    std::function<void()> FBeginChoice;
    QTimer FStatusTimer;
    bool FMenuGiven = false, FTakesSeveral = false;
};

/// Shows a list by itself, to look at or to choose a record, which is the shell's current one afterwards.
int ShowDBChildModal(TFDBChild &window, TFDBChild::TDialogMode mode, const QString &captionSuffix = {});
