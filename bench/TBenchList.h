#pragma once

#include "TBench.h"
#include "TStart.h"

#include "framework/data/TClientDataSetBrowseShell.h"
#include "platform/data/TSQLConnection.h"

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
    explicit TRegister(const TConnectionParams &company = BenchParams())
    {
        Connection.SetParams(company);
        Connection.Open();
        SqlWork->SetConnection(&Connection);
        List.emplace();
    }
    ~TRegister()
    {
        List.reset();
        SqlWork->SetConnection(Former);
    }

    const TStart Program;
    TSQLConnection *const Former = SqlWork->GetConnection();
    TSQLConnection Connection;
    std::optional<TList> List;
};
