#pragma once

#include "framework/data/TLookupSql.h"

/// What people call a way of payment, out of the columns of that table: "Przelew 14 dni".
TSqlText PaymentName(const char *table);

/// Holds for the rows of that table whose access group is one of the user's; for all when he is an administrator.
TSqlText InUsersGroups(const QString &alias);
/// Holds for the contractors that the user may see: those of his access groups, all for an administrator. Every list,
/// search and printout of contractors asks it. The alias is that of the table kontrah.
TSqlText VisibleContractors(const QString &alias = "K");
/// Where a town or its postal code lies; 0 when neither is known.
int VoivodeshipOf(const QString &town, const QString &zipCode);

/// What cards choose from among the dictionaries. Other business objects add theirs in a header of their own.
namespace Lookups {

extern const TLookupSql AccessGroups, Banks, BankDefinitions, Brigades, CashDesks, CorrectionReasons, Countries,
    Currencies, Departments, Deposits, DiscountClasses, EvidenceKinds, GoodsStatuses, Languages, PaymentMethods,
    PriceClasses, ShortVatRates, TaxOfficeCodes, TownNumbers, Towns, Units, Users, VatRates, VoivodeshipNames,
    Voivodeships, Warehouses;

/// One of the small dictionaries, by its name: "TYP_KART_TOW".
TLookupSql Dictionary(const QString &name);
/// The values that a column holds so far, to be typed again.
TLookupSql ValuesUsed(const QString &table, const QString &column);
/// Found by parts of symbol, name and town. "dostawca" leaves only suppliers.
TLookupList Contractors(const QString &role = {});

} // namespace Lookups
