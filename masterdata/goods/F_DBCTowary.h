#pragma once

#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TFDBChild.h"

class TShellTowary;

/// The register of goods and services: their tree, stock and prices, searches, cloning and changes to many at once.
class TFDBCTowary : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCTowary(TShellTowary &list);
    ~TFDBCTowary() override;

    void ReadBeside() override;

protected:
    void InitView() override;
    void DoDelete() override;
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void SetUpGrid();
    void AddTree();
    void AddDetails();
    void AddSearchCommands();
    void AddPriceCommands();
    void AddGoodsCommands();
    void AddStatements();
    void AddExchangeCommands();
    void AddBulkCommands();
    TCommand GoodsCommand(const QString &caption, const QString &key, int command) const;
    /// Leads to another place, which gets the goods as its context; hidden while that is missing.
    TCommand Leads(const QString &caption, const QString &key, const Right &needs, int place) const;

    void GoTo(const QVariant &key);
    void ShowTurnover(int command);
    void CloneAndOpen();
    void ExportFeatures();

    // Many at once
    /// Asks whether the ticked ones are meant, or all in the view.
    std::optional<QVariantList> AskWhichGoods() const;
    void SetInView(const QString &column, const QVariant &value, const QString &logText);
    void SetDiscountClass();
    void SetClass();
    void SetSupplier();
    void SetStatus();
    void SetCategories();
    void SetMinimumStock();
    void SetPKWiU();

    TShellTowary &FList;
    TFlatCDSShell FClasses;
};
