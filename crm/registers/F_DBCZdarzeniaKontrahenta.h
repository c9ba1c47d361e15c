#pragma once

#include "F_DBCCommisions.h"

/// The events of all kinds; of one contractor when it is opened for him.
class TFDBCZdarzeniaKontrahenta : public TFDBCCommisions
{
public:
    explicit TFDBCZdarzeniaKontrahenta(TShlZdarzeniaKontrahenta &list);

protected:
    void InitView() override;
};
