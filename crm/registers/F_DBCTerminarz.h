#pragma once

#include "F_DBCCommisions.h"

/// Terms and working hours.
class TFDBCTerminarz : public TFDBCCommisions
{
public:
    explicit TFDBCTerminarz(TShlTerminarz &list);
};
