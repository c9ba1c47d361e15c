#pragma once

#include "F_DBCCommisions.h"

/// Offers, agreements and orders.
class TFDBCUmowy : public TFDBCCommisions
{
public:
    explicit TFDBCUmowy(TShlUmowy &list);
};
