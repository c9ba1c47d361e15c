#pragma once

#include "framework/lists/TFDBChild.h"

class TShellOperacje;
struct TCellParams;

/// The register of documents, with the positions of the current one below it.
class TFDBCOperacje : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCOperacje(TShellOperacje &list);

    bool GetPresentVisible(TGUIPresentType type) const override;

protected:
    void InitView() override;
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;

private:
    enum { PrintoutOfCurrent = 1 };

    void MarkRow(TCellParams &cell) const;
    void AddStatusCommands();
    void AddSearchCommands();
    void AddRelatedCommands();
    void AddSpecialCommands();
    /// Documents made from the current one, or from those that are ticked.
    void AddMakingCommands();
    /// Greyed while there is no current document, or it is not one for the command.
    TCommand WithDocument(TCommand command, const std::function<bool()> &fits = {}) const;
    int Kind() const;

    void GoTo(const QVariant &document);
    void FindBatch();
    void ChangeTargetWarehouse();

    TShellOperacje &FList;
};
