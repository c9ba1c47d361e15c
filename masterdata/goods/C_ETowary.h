#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "platform/data/TDecimal.h"

/// A right that limits only those who were given a level of it.
bool UnlessDenied(const char *right);
bool CardShowsPrices();
bool CardShowsPurchasePrices();

/// Goods or a service as their card edits them.
class TShellETowary : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellETowary();

    bool IsSaved() const { return FieldByName("idn")->AsInteger() > 0; }
    /// Whether the goods stand in a document or an order.
    bool HasTurnover() const;
    /// As HTML, with allergens and what is not accepted standing out.
    static QString TaggedIngredients(const QString &ingredients);

protected:
    TSqlText GetDefaultSQL() override;
    void AfterOpenHook() override;
    void NewRecordHook() override;
    bool IsOwnRecord() override;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    bool AgreesToSharedCode() const;
    void FollowStatus(const TField &status);

    TDecimal FDroppedMinimum; // by the status that the card has now
};
