#pragma once

#include "framework/props/TSetting.h"

/// A text that is never empty: without one of the company's own it is the usual one.
class TRemarkSetting : public TMemoSetting
{
public:
    using TMemoSetting::TMemoSetting;
    QString operator()() const
    {
        const QString own = TMemoSetting::operator()();
        return own.isEmpty() ? Default.toString() : own;
    }
};

/// The settings that documents, stock, prices and printouts share: OPNGInfo.CenyPrecision().
struct TOPNGInfo
{
    static constexpr char Path[] = "OPNGINFOPATH";

    // Decimal places
    TSetting<int> IloscPrecision{Path, "IloscPrecision", 2};
    TSetting<int> IloscRecepturyPrecision{Path, "IloscRecepturyPrecision", 4};
    TSetting<int> CenyPrecision{Path, "CenyPrecision", 2};
    TSetting<int> CenyPrecisionWalutowe{Path, "CenyPrecisionWalutowe", 4};
    TSetting<int> CenyZamPrecision{Path, "CenyZamPrecision", 2};

    // Prices
    TSetting<bool> CenyBruttoWCenniku{Path, "Ceny brutto w cenniku", false};
    TSetting<bool> DrukarkaFiskalna{Path, "DrukarkaFiskalna", false};
    TSetting<bool> NaliczanieOplatyProduktowej{Path, "naliczanie_oplaty_produktowej", false};

    // Stock
    TSetting<bool> AkceptujNiedobor{Path, "Akceptuj niedobor", false};
    TSetting<bool> Rezerwacja{Path, "Rezerwacja", false};

    // Days. Documents up to the three dates are closed.
    TSetting<int> ViewLastDni{Path, "ViewLastDni", 31};
    TSetting<int> ZamDniRealizacji{Path, "ZamDniRealizacji", 5};
    TSetting<QDate> DataZabrOper{Path, "DataZabrOper", {2000, 1, 1}};
    TSetting<QDate> DataZabrOperSprzedaz{Path, "DataZabrOperSprzedaz", {2000, 1, 1}};
    TSetting<QDate> DataZabrOperZakupy{Path, "DataZabrOperZakupy", {2000, 1, 1}};

    // Printouts
    TSetting<bool> PrintSWW{Path, "PrintSWW", true};
    TSetting<bool> PrintSymbol{Path, "PrintSymbol", false};
    TSetting<int> DokDrukowacGrupujac{Path, "Dok. drukować grupując towary", 0};
    TMemoSetting PoleDotyczyNaFV{Path, "Pole \"Dotyczy\" na FV", ""};
    TRemarkSetting Uwagi1{
        Path, "Uwagi1",
        "Sprzedawca zastrzega sobie prawo naliczania kar umownych w wysokości 0,5% dziennie. Za dzień "
        "zapłaty uważa się dzień wpływu należności na konto bankowe lub do kasy firmy."};
    TRemarkSetting Uwagi2{Path, "Uwagi2", "Towar stanowi własność firmy do momentu uregulowania całości należności"};
};

inline const TOPNGInfo OPNGInfo;
