#pragma once

#include "C_Kolie.h"
#include "framework/editors/TEData.h"

class TFRWizardRows;

/// The card of a parcel: its head, and what it holds beside what could be packed still.
class TEprKolie : public TEData
{
    Q_OBJECT
public:
    explicit TEprKolie(TShellEKolieNg &parcel);
    ~TEprKolie() override;

    bool HasChanges() const override;
    bool ApplyUpdates() override;

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    enum TShownObjects { soAll, soToPack, soElements, soElementsToPack };

    void AddCommands();
    void BeginParcel(TParcelType type);
    bool IsShown(const TDataSet &object) const;
    void ShowObjects();
    void GoToObject();
    TCardTable *ContentInSight();
    void AddChosen();
    bool CountsPieces(QEvent &event);
    bool TakePieces(bool counts);
    bool IsForObjects(const QKeyEvent &key) const;
    void FindTyped();
    void RemoveChosen();
    void ClearContent();
    void AddLine();

    TShellEKolieNg &FParcel;
    TFRWizardRows *const FObjects;
    int FShown = soElements;
    QString FSearched;
    QString FPacked, FPieces; // the last one, and the figure that is being typed behind it
    bool FByCommand = false;  // it was packed by F6, and not by Enter
    bool FIsSought = false;   // the figure, as another symbol begins with it, too
};
