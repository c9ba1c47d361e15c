#pragma once

#include "C_CommisionList.h"

// The lists of the CRM's registers, each with its kinds and filters. Every window makes its own.

/// The Context of one is a contractor: it shows his events alone then.
class TShlCommisionRegister : public TShlComsPersist
{
    Q_OBJECT
public:
    using TShlComsPersist::TShlComsPersist;

protected:
    TSqlText PrepareBaseSQL() override;
};

class TShlPlany : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlPlany();
};

/// Requests, and all that comes of them.
class TShlZgloszenia : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlZgloszenia();
};

class TShlPismaZgloszenia : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlPismaZgloszenia();
};

/// All kinds.
class TShlZdarzeniaKontrahenta : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlZdarzeniaKontrahenta();
};

class TShlWizytySpotkania : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlWizytySpotkania();
};

/// Offers, agreements and orders.
class TShlUmowy : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlUmowy();
};

class TShlTasks : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlTasks();
};

/// Working hours and terms, as calendars have them.
class TShlTerminarz : public TShlCommisionRegister
{
    Q_OBJECT
public:
    TShlTerminarz();

    /// All that stands in a calendar.
    TKindSet NewKinds() const override { return {rzMeeting, rzVisit, rzWorkTime, rzTerm}; }
};
