#pragma once

#include "platform/forms/Form.h"
#include "production/technology/C_TOP.h"

// Deviation cards (OBUN): what departs from the construction documentation of a sub-order, and the work that this
// takes. A card is an object of the construction (pr_tob with Def_Obj -4) below the whole sub-order, its work are
// operations of it.

inline constexpr char DeviationsRight[] = "Tesmar_Obun_NDE";

/// "karta odstępstw" and the others, by their letters.
const TChoices &DeviationKinds();

/// The cards of one sub-order, whose key is the Context.
class TShell_Obun : public TClientDataSetBrowseShell
{
    Q_OBJECT

public:
    TShell_Obun();

    QString CaseGUID() const { return Context.toString(); }
    /// Has the user choose it; false when he chose none.
    bool ChooseCase();

protected:
    TSqlText GetDefaultSQL() override;
    int AskFilters() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// The work that a card adds.
class TShellETOPZmPo_Obun : public TShellETOPZmPo
{
    Q_OBJECT

public:
    using TShellETOPZmPo::TShellETOPZmPo;

protected:
    void NewRecordHook() override;
};

/// One card with its operations, saved together. The Context of a new one is its sub-order.
class TShellE_Obun : public TDBAppShellModify
{
    Q_OBJECT

public:
    TShellE_Obun();

    QString CaseGUID() const;

    TShellETOPZmPo_Obun Operations{*this};

protected:
    void NewRecordHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
};

/// With its operations, by whoever may delete. False when work cards stand on them, and the user knows how many.
bool DeleteDeviationCard(const QString &guid);
