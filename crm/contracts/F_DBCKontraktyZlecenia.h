#pragma once

#include "C_KontraktyZlecenia.h"
#include "framework/lists/TFDBChild.h"
#include "platform/data/TDataSource.h"

class TFGLDPPozycjeHarmonogramSplat;
class TFRGridView;
class TFRLogTasks;

/// "Kontrakty zlecenia": the tree of contracts and orders, and on a second page the whole case of the current one. Its
/// commands are about the current row of the page in front.
class TFDBCKontraktyZlecenia : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCKontraktyZlecenia(TShellKontraktyZlecenia &list);
    ~TFDBCKontraktyZlecenia() override;

    IDBGUIViewer *MainViewer() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

protected:
    void InitView() override;
    void FocusView() override;
    void DoNew() override { NewItem({}); }
    void DoEdit() override;
    void DoDelete() override;
    void PresentReport(int number, TPrintKind kind) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool IsCasePage() const;
    TShellKontraktyZleceniaPersist &Current();
    TFGridList *CurrentTree() const;

    void BuildPages();
    void AddViewChoice();
    void AddSearchBox();
    void PageTurned();
    void CaseRowChanged();
    void GoTo(const QString &key);

    /// A command that needs a row.
    TActionCore *AddRowAction(TCommand command, const QString &submenu = {});
    void AddNewCommands();
    void AddStatusCommands();
    void AddEventCommands();
    void AddCaseCommands();
    void NewItem(const QString &code);
    void MarkRead(bool read);
    void Edit(bool subordinate);

    TShellKontraktyZlecenia &FList;
    TShellKontraktyZleceniaInfo FCase;
    QTabWidget *const FPages;
    TFRGridView *const FCaseTree;
    TFGLDPPozycjeHarmonogramSplat *const FPositions;
    TDataSource FCurrentRows;
    TFRLogTasks *FLog;
    QString FSought;
    QTimer FReading;
    QSet<QString> FKeptUnread; // looking at them does not mark them read again
};
