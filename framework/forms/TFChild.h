#pragma once

#include "StandardActions.h"
#include "TFormMerge.h"
#include "TPopupPresenterItems.h"
#include "framework/props/TPropsContainer.h"
#include "framework/props/TStoredContainer.h"

class QSplitter;
class QToolButton;
class TFRDP;
class TSlideCollection;

/// A window inside the main window: menus and bars with the standard commands, a panel on the left, one below, a status
/// bar, reports. Shown by itself it has buttons to end it with.
class TFChild : public TFormMerge
{
    Q_OBJECT
public:
    explicit TFChild(const QString &name);
    ~TFChild() override;

    void SetStoredId(const QString &id) override;

    /// What the main window's user reads on the left, and the window's own texts behind it.
    enum TStatusPanel { spUser, spPosition, spState, spInfo, StatusPanelCount };
    void SetStatusText(TStatusPanel panel, const QString &text);

    // What can be printed. Reports have numbers (PresentReport).
    TPopupPresenterItems &PresenterItems() { return FReports; }

protected:
    // Parts of the window
    void SetClient(QWidget *client);
    QToolBar *ToolBar() const { return FToolBar; }
    /// The panel on the left appears with its first slide.
    void AddSlide(QWidget *slide, const QString &caption);
    TSlideCollection *Slides() const { return FSlides; }
    /// What the window is steered by, such as its tree: in the navigation pane when it can be, else on the left.
    void SetNavigationPanel(QWidget *panel);
    /// What belongs to the current record, below the client.
    void AddDetail(QWidget *detail, const QString &caption);
    TFRDP *DetailPanel() const { return FDetails; }
    /// Above the client, hidden at first.
    void SetBanner(QWidget *banner);

    /// Puts commands into a menu or bar; null stands for a separator.
    static void Fill(QWidget *place, std::initializer_list<QAction *> actions);
    QAction *Standard(TDBGUIType type) { return StandardAction(this, type); }
    QAction *Standard(TGUIPresentType type) { return StandardAction(static_cast<TPersistForm *>(this), type); }

    // Hooks
    /// Adds the window's reports to PresenterItems, before it is shown for the first time.
    virtual void LoadReportMenu() {}
    virtual void PresentReport(int number, TPrintKind kind);

    /// Asked before it ends with OK.
    virtual bool CanAccept() { return true; }
    // The user's settings of the window: read before it is shown for the first time, kept whenever it is hidden.
    virtual void LoadStoredProps();
    virtual void SaveStoredProps();
    TStoredContainer StoredContainer; // for components of a window
    TPropsContainer PropsContainer;

    // The buttons of a window shown by itself
    QPushButton *ButtonOk() const { return FOk; }
    QPushButton *ButtonCancel() const { return FCancel; }

    void MergedApplied() override;
    void DoPresent(int kind) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void BuildMenus();
    void BuildToolBar();
    void BuildStatusBar();
    void BuildButtons();
    void AddReportButton(TGUIPresentType type, TPrintKind kind);
    void UpdateReportButtons();
    void ShowCaption();

    QWidget *FCaption;
    QLabel *FCaptionIcon, *FCaptionText;
    QVBoxLayout *FColumn;
    QSplitter *FAcross, *FDown;
    TSlideCollection *FSlides;
    TFRDP *FDetails;
    QToolBar *FToolBar;
    QLabel *FStatus[StatusPanelCount];
    QWidget *FButtons;
    QPushButton *FOk, *FCancel;
    TPopupPresenterItems FReports;
    QList<std::pair<QToolButton *, TPrintKind>> FReportButtons;
    bool FShown = false;
};
