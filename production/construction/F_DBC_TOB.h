#pragma once

#include "C_TOB.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/lists/TFDBChild.h"
#include "shell/places/SysIds.h"

class TFGLDP_OBUN;
class TFRTOBSearch;

/// The construction of one sub-order, and all that is done with it.
class TFDBC_TOB : public TFDBChild
{
    Q_OBJECT

public:
    explicit TFDBC_TOB(TShellTOB_ &tree);
    ~TFDBC_TOB() override;

protected:
    TFDBC_TOB(const QString &name, int sysId, TShellTOB_ &tree);

    // Menus within "Dane", each with its button in the tool bar
    static constexpr char TechnologyMenu[] = "Technologia", ConstructionMenu[] = "Opcje konstr.",
                          ConstructionStatements[] = "Zestawienia Konstr.",
                          TechnologyStatements[] = "Zestawienia Technolog.";
    /// A command for the current object or its sub-order: greyed while there is none.
    TActionCore *AddRowAction(TCommand command, const QString &submenu = {});
    bool IsTechnology() const { return GetSysId() == siTOP; }
    /// The deviation cards of the sub-order, below the tree.
    void AddDeviations();

    void InitView() override;
    void DoNew() override;
    void DoEdit() override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;

    TShellTOB_ &FTree;

private:
    /// The detail in whose list somebody stands, else the object of the tree.
    TShellTOBPersist_ &Current();
    void BuildClient();
    void AddEditingCommands();
    void AddTechnologyCommands();
    void AddOperationCommands(); // in production/technology
    void AddObjectCommands();
    void AddToolCommands(); // in tools/
    void AddStatementMenus();
    void ShowCase();
    void ChooseMarker();

    TZlecTIP FOrder;
    std::optional<QString> FShownCase;
    std::optional<TShellTOBDetale> FDetails;
    TFGridList *FDetailList = nullptr;
    TFGLDP_OBUN *FDeviations = nullptr;
    TFRTOBSearch *FSearch;
    QStringList FSubmenus;
};

/// The tree of objects as the technology arranges it, with series and sub-assemblies. A row opens its operations.
class TFDBC_TOP : public TFDBC_TOB
{
    Q_OBJECT

public:
    explicit TFDBC_TOP(TShellTOB_ &tree);

protected:
    void DoEdit() override;
    bool GetPresentVisible(TGUIPresentType type) const override;

private:
    void ChooseTechnologist();
};

/// The page that takes documentation over for that session; empty unless the pattern is a web address.
QString DocumentationImportAddress(const QString &pattern, const QString &sessionKey);
