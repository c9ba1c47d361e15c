#pragma once

#include "C_CommisionList.h"

// The lists of the CRM's registers, each with its kinds and filters. Every window makes its own.

class TShlPlany : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlPlany();
};

/// Requests, and all that comes of them.
class TShlZgloszenia : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlZgloszenia();
};

class TShlPismaZgloszenia : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlPismaZgloszenia();
};

/// All kinds, of the contractor in KontrGUID or in the Context.
class TShlZdarzeniaKontrahenta : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlZdarzeniaKontrahenta();

protected:
    TSqlText PrepareBaseSQL() override;
};

class TShlWizytySpotkania : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlWizytySpotkania();
};

/// Offers, agreements and orders.
class TShlUmowy : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlUmowy();
};

class TShlTasks : public TShlComsPersist
{
    Q_OBJECT
public:
    TShlTasks();

protected:
    TSqlText ExtraColumns() const override;
};
