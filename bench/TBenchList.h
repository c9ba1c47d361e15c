#pragma once

#include "TBench.h"
#include "TBenchCompany.h"
#include "TStart.h"

#include "framework/data/TClientDataSetBrowseShell.h"

/// Until all rows are there, and not only the first ones.
inline void ReadWhole(TClientDataSetBrowseShell &list)
{
    list.Reopen();
    list.GetDataSet()->RecordCount();
}

/// A list of a company, as somebody sees it who may see everything.
template <class TList>
struct TRegister
{
    explicit TRegister(const TConnectionParams &company = BenchParams()) : Connection(company) { List.emplace(); }

    const TStart Program;
    TBenchCompany Connection;
    std::optional<TList> List;
};
