#pragma once

#include "F_DBCPeriodRegister.h"

class TShellOperacje;
struct TCellParams;

/// The register of documents, with the positions of the current one below it.
class TFDBCOperacje : public TFDBCPeriodRegister
{
    Q_OBJECT
public:
    explicit TFDBCOperacje(TShellOperacje &list);

    bool GetPresentVisible(TGUIPresentType type) const override;

private:
    void MarkRow(TCellParams &cell) const;
    void AddStatusCommands();
    void AddSearchCommands();
    void AddRelatedCommands();
    void AddSpecialCommands();
    void AddPrintCommands();
    /// Documents made from the current one, or from those that are ticked.
    void AddMakingCommands();
    int Kind() const;

    void GoTo(const QVariant &document);
    void FindBatch();
    void ChangeTargetWarehouse();

    TShellOperacje &FList;
};
