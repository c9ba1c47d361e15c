#pragma once

#include "framework/lists/TFDBChild.h"

class TShellRozrachunki;

/// The register of receivables and payables, with what settles the current one below it.
class TFDBCRozrachunki : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCRozrachunki(TShellRozrachunki &list);

protected:
    void InitView() override;
    void LoadReportMenu() override;

private:
    void AddSettlingCommands();
    void AddRelatedCommands();
    void AskForDay();
    void ShowDay(QDate day);
    TCommand WithDocument(TCommand command, const std::function<bool()> &fits = {}) const;
    bool IsOpen() const;
    std::function<bool(int row)> IsSettlement() const;
    void DeleteDocument();

    TShellRozrachunki &FList;
};
