#pragma once

#include "TBench.h"
#include "TStart.h"

#include "platform/data/TSQLConnection.h"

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
