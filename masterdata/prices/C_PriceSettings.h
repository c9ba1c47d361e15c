#pragma once

#include "framework/props/TSetting.h"

/// Whoever types more would pay his customers.
inline const char *const DiscountTooHigh = "Rabat nie może przekraczać 100%.";

/// 1: offers and the discount matrix take part in sale prices.
inline const TSetting<int> HierarchicalDiscounts("Rabaty", "RabatyHierarchiczne", 1);
inline const TSetting<bool> DiscountsExpire("Rabaty", "Rabaty hierarchiczne uzywaj daty waznosci", false);
inline const TSetting<bool> AsksDiscountCondition("OPNGINFOPATH\\Ceny_i_Rabaty",
                                                  "Pokazuj_Pytanie_z_warunkiem_udzielenia_rabatu", false);
inline const TSetting<bool> PromotionsActive("", "Ceny_promocyjne_aktywne", true);
inline const TSetting<bool> FallsBackToFirstClass("OPNGINFOPATH", "Pobieraj_cene_z_najwyzszej_klasy_cen", false);
inline const TSetting<int> CenyPrecisionPLN("OPNGINFOPATH", "CenyPrecisionPLN", 2);
inline const TSetting<int> DefaultPriceClass("OPNGINFOPATH", "Domyslna_klasa_cen", 1);

inline const TSetting<bool> EvidencePriceOnStockTaking("", "PrzypisywacCenyEwidDoINWENT", false);

inline const TSetting<bool> FloorOnWarehouseDocuments("OPNGINFOPATH", "Kontrola_cen_sprzed_w_dok_mag", false);
inline const TSetting<bool> SellsBelowMinimum("OPNGINFOPATH", "Sprzedaz_ponizej_ceny_min", false);
inline const TSetting<bool> SellsBelowPurchasePrice("OPNGINFOPATH", "Sprzedaz_ponizej_ceny_zakupu", false);
