#include "TestShells.h"

namespace {

struct TDBAppShellModify : TShellTest
{
    TContractorEditor Contractor;
    TContactsEditor Contacts{Contractor};
};

TEST_F(TDBAppShellModify, OpensAndSavesARecordWithItsDetails)
{
    const QString guid = ::SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'");
    ASSERT_TRUE(Contractor.OpenForKeyWithDetails(guid, omEdit));
    EXPECT_EQ(Contractor["nazwa"]->AsString(), "Halmet Hale i Magazyny sp. z o.o.");
    EXPECT_EQ(Contacts.GetDataSet()->RecordCount(), 2);
    Contractor.EditIfNeeded();
    Contractor["kredyt"]->SetValue(5000);
    Contacts.Append();
    Contacts["adres"]->SetValue("+48600700800");
    EXPECT_TRUE(Contractor.ApplyChanges());
    EXPECT_EQ(::SqlWork->GetFloatValue(TSqlText("SELECT kredyt FROM kontrah WHERE GUID = ?", guid)), 5000);
    EXPECT_EQ(::SqlWork->GetIntegerValue(TSqlText("SELECT COUNT(*) FROM kontakty WHERE kontrGUID = ?", guid)), 3);
}

} // namespace
