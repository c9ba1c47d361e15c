#pragma once

#include "framework/data/SqlWork.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TFlatCDSShell.h" // before any fixture takes the name of its base
#include "framework/data/TJClientDataSet.h"
#include "support/TTestServer.h"

// The sample company as its business code sees it: shells of a few lines.

struct TContractors : TClientDataSetBrowseShell
{
    TContractors()
    {
        SetupShell(&DataSet, kmList, "K", "GUID");
        DeletedFieldName = "deleted";
        TimeFieldName = "localtime";
    }
    TSqlText GetDefaultSQL() override
    {
        return "SELECT K.idn, K.GUID, K.Symbol, K.nazwa, K.nip, K.kredyt, K.deleted, K.`localtime`, 0 AS checked "
               "FROM kontrah K ORDER BY K.Symbol";
    }

    TBroxSQLClientDataSet DataSet;
};

struct TGoods : TClientDataSetBrowseShell
{
    TGoods() { SetupShell(&DataSet, kmList, "T", "GUID"); }
    TSqlText GetDefaultSQL() override
    {
        return "SELECT T.idn, T.GUID, T.symbol, T.Nazwa, T.cenaewid, T.waga FROM TowrNg T";
    }

    TBroxSQLClientDataSet DataSet;
};

struct TContractorEditor : TDBAppShellModify
{
    TContractorEditor()
    {
        SetupShell(&DataSet, kmRecord, "K", "GUID");
        OpenDetailsWithMaster = ApplyDetailsWithMaster = true;
    }
    TSqlText GetDefaultSQL() override { return "SELECT * FROM kontrah K"; }

    TBroxSQLClientDataSet DataSet;
};

/// Telephones and addresses of the contractor being edited.
struct TContactsEditor : TDBAppShellModify
{
    explicit TContactsEditor(TContractorEditor &contractor)
    {
        SetupShell(&DataSet, kmList, {}, "GUID");
        MasterLinkField = "kontrGUID";
        LinkToMasterInSQL = true;
        SetMasterShell(&contractor);
    }
    TSqlText GetDefaultSQL() override { return "SELECT * FROM kontakty"; }
    void NewRecordHook() override
    {
        TDBAppShellModify::NewRecordHook();
        FieldByName("GUID")->SetValue(NewKeyValue());
    }

    TBroxSQLClientDataSet DataSet;
};

/// Somebody works with the sample company; a colleague does too.
class TShellTest : public testing::Test
{
protected:
    void SetUp() override
    {
        for (TSQLConnection *connection : {&Connection, &Colleague}) {
            connection->SetParams(TTestServer::Instance().Params());
            connection->Open();
        }
        SqlWork->SetConnection(&Connection);
    }
    void TearDown() override { SqlWork->SetConnection(nullptr); }

    TSQLConnection Connection, Colleague;
};
