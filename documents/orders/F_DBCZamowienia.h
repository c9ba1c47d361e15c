#pragma once

#include "documents/register/F_DBCPeriodRegister.h"

class TShellZamowienia;
struct TCellParams;

/// The list of orders, with the positions of the current one below it.
class TFDBCZamowienia : public TFDBCPeriodRegister
{
    Q_OBJECT
public:
    explicit TFDBCZamowienia(TShellZamowienia &list);

    bool GetPresentVisible(TGUIPresentType type) const override;

private:
    void MarkRow(TCellParams &cell) const;
    void MarkPosition(TCellParams &cell) const;
    bool IsAwaited() const;
    void Realise(const std::function<bool(const QString &order)> &make);
    void AddStatusCommands();
    void AddProductionCommands();
    void AddRelatedCommands();

    TShellZamowienia &FList;
};
