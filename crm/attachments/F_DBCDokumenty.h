#pragma once

#include "framework/data/TLocalFilterPersist.h"
#include "framework/lists/TFDBChild.h"

class TShlDokumenty;

/// All documents that the user may see, by their kinds.
class TFDBCDokumenty : public TFDBChild
{
public:
    explicit TFDBCDokumenty(TShlDokumenty &list);

private:
    QWidget *NewKindsList();

    TLocalFilterPersist FOfKind;
};
