#pragma once

#include "framework/data/TLookupSql.h"
#include "masterdata/dictionaries/C_Slowniki.h"

// The dictionaries of the personnel office.

namespace Lookups {
extern const TLookupSql JobPositions, PersonFeatureClasses, PersonFeatures, PositionClasses, PositionFeatures;
}

/// The dictionaries that need no more than their description.
QList<TDictionary> PlainPersonnelDictionaries();

/// The persons who work in brigades, as far as the user may see them.
class TShellPracownicy : public TShlSlownik
{
    Q_OBJECT
public:
    TShellPracownicy();

protected:
    TSqlText PrepareBaseSQL() override;
};

/// What can be said of a person, such as a licence. A new one is of the class whose number is the Context.
class TShellCechyHR : public TShlSlownik
{
    Q_OBJECT
public:
    TShellCechyHR();

protected:
    void NewRecordHook() override;
};

/// Job positions, each with the features that classify it.
class TShellStanowiska : public TShlSlownik
{
    Q_OBJECT
public:
    TShellStanowiska();

protected:
    void BeforeDeleteHook() override;

private:
    class TShellEStanowiskaPo : public TDBAppShellModify
    {
    public:
        explicit TShellEStanowiskaPo(TShellStanowiska *position);

    protected:
        void AfterOpenHook() override;
    };

    TShellEStanowiskaPo FFeatures{this};
};

class TShellCechyStanowisk : public TShlSlownik
{
    Q_OBJECT
public:
    TShellCechyStanowisk();
};

/// The features of all positions.
class TShellKlasyfikacjaCech : public TShlSlownik
{
    Q_OBJECT
public:
    TShellKlasyfikacjaCech();
};

/// Places of employment as the statistical office wants them.
class TShellEMiejZatrGUS : public TShlSlownik
{
    Q_OBJECT
public:
    TShellEMiejZatrGUS();
};
