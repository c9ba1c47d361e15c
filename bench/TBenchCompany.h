#pragma once

#include "framework/data/SqlWork.h"
#include "platform/data/TSQLConnection.h"

/// A connection of its own to a company, with which SqlWork works for as long as this lives.
class TBenchCompany : public TSQLConnection
{
public:
    explicit TBenchCompany(const TConnectionParams &company)
    {
        SetParams(company);
        Open();
        SqlWork->SetConnection(this);
    }
    ~TBenchCompany() override { SqlWork->SetConnection(FFormer); }

private:
    TSQLConnection *const FFormer = SqlWork->GetConnection();
};
