#pragma once

#include "F_DBCCommisions.h"

// The registers of events.

class TFDBCZgloszeniaWnioski : public TFDBCCommisions
{
public:
    explicit TFDBCZgloszeniaWnioski(TShlZgloszenia &list);
};

class TFDBCTask : public TFDBCCommisions
{
public:
    explicit TFDBCTask(TShlTasks &list);
};

class TFDBCSpotkaniaWizyty : public TFDBCCommisions
{
public:
    explicit TFDBCSpotkaniaWizyty(TShlWizytySpotkania &list);
};

class TFDBCPismaZgloszenia : public TFDBCCommisions
{
public:
    explicit TFDBCPismaZgloszenia(TShlPismaZgloszenia &list);
};
