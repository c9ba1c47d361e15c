#include "TSQBPersist.h"

#include "framework/props/Values.h"

void TSQBInfo::Clear()
{
    *this = TSQBInfo();
    InternalId = NewGUIDString();
}

int TSQBParams::CountFilterParams() const
{
    return int(std::count_if(begin(), end(), [](const auto &param) { return !param->FilterName.isEmpty(); }));
}

TSQBParams::operator TBxParams() const
{
    TBxParams params;
    for (const auto &param : *this)
        params += param.get();
    return params;
}
