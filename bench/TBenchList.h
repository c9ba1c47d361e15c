#pragma once

#include "TBench.h"

#include "documents/kinds/D_98_Decl.h"
#include "framework/data/SqlWork.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "platform/data/TSQLConnection.h"

/// What the list needs of the program.
template <class TList>
struct TRegister
{
    explicit TRegister(const TConnectionParams &company = BenchParams())
    {
        Connection.SetParams(company);
        Connection.Open();
        SqlWork->SetConnection(&Connection);
        DSlownPierw.Create();
        D98_Decl.Create();
        List.emplace();
    }
    ~TRegister()
    {
        List.reset();
        D98_Decl.Destroy();
        DSlownPierw.Destroy();
        SqlWork->SetConnection(Former);
    }

    TSQLConnection *const Former = SqlWork->GetConnection();
    TSQLConnection Connection;
    std::optional<TList> List;
};
