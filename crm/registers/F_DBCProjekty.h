#pragma once

#include "F_DBCCommisions.h"

/// Plans and projects. They are given another status, and never deleted.
class TFDBCProjekty : public TFDBCCommisions
{
public:
    explicit TFDBCProjekty(TShlPlany &list);

protected:
    void DoDelete() override;
};
