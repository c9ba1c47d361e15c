#pragma once

#include "C_TOP.h"
#include "framework/editors/TEData.h"

class TFRTOB_Info;

/// The technology of one object: its operations, and its allowances, coating and remarks.
class TETOP : public TEData
{
    Q_OBJECT

public:
    explicit TETOP(TShellETOB_TOP &object);

    bool ApplyUpdates() override;

protected:
    void Describe(TEditorPages &pages) override;
    bool LocateKey(const QVariant &key) override;
    void BindShell() override;
    void AfterFormShow() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    bool GetPresentVisible(TGUIPresentType type) const override;
    void ExecutePresent(TGUIPresentType type) override;
    void Navigate(TNavigate where) override;
    /// Between the elements and details of a paper drawings only say whose they are, and from an element the next one
    /// follows, also where the list has its details in sight. Who has gone on from a drawing or detail by the same key
    /// counts them, too.
    bool CanShow(const TDataSet &list, int place) const override;

private:
    bool IsDrawing() const;
    void AddOperationCommands();
    TFormElement ObjectSwitch();
    TFormElement ObjectFields();
    void SwitchObject(const QString &guid);
    void LoadInfo();
    void LoadTechnology();
    void UpdateOperationColumns();
    void CopyOperations(bool all);
    void PasteOperations();
    void AddIndicatorOperations();

    TShellETOB_TOP &FObject;
    TShellETOPZmPo &FOperations;
    TFRTOB_Info *const FInfo;
    TClientDataSetBrowseShell *const FNeighbours; // the object that was asked for, and those right below it
    QString FSwitchTo;
    bool FCountsDrawings = false, FCountsParts = false; // he has stepped from one to its neighbour
    QPointer<QWidget> FClicked;                         // where the keyboard stays when another object comes
};
