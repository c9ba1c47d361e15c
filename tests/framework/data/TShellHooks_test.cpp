#include "TestShells.h"

#include "framework/filters/TFilterConteners.h"

namespace {

/// Tells of every hook.
class TDiary : public TContractorEditor
{
public:
    /// What it was told since it was asked last.
    QString Told() { return std::exchange(FTold, {}).join(u' '); }

    TSqlText GetDefaultSQL() override { return Tell("GetDefaultSQL"), TContractorEditor::GetDefaultSQL(); }
    TSqlText PrepareBaseSQL() override
    {
        const TSqlText sql = TContractorEditor::PrepareBaseSQL();
        return Tell("PrepareBaseSQL"), sql;
    }
    void PrepareFilterHook() override { Tell("PrepareFilterHook"); }
    int AskFilters() override { return Tell("AskFilters"), TContractorEditor::AskFilters(); }
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override
    {
        return Tell("PrepareFilteredSQL"), TContractorEditor::PrepareFilteredSQL(sql);
    }
    void OpenData() override { Tell("OpenData"), TContractorEditor::OpenData(); }
    TSqlText GetPreOpenSQL() override { return Tell("GetPreOpenSQL"), TSqlText(); }
    void BeforeOpenHook() override { Tell("BeforeOpenHook"); }
    void CreateExtraFields() override { Tell("CreateExtraFields"); }
    void AfterOpenHook() override { Tell("AfterOpenHook"); }
    void PrepareViewHook() override { Tell("PrepareViewHook"); }
    QVariant NewKeyValue() override { return Tell("NewKeyValue"), TContractorEditor::NewKeyValue(); }
    void BeforeOpenForKey(const QVariant &) override { Tell("BeforeOpenForKey"); }
    void BeforeEditEvents() override { Tell("BeforeEditEvents"); }
    void AfterEditEvents() override { Tell("AfterEditEvents"); }
    void BeforeOpenDetails() override { Tell("BeforeOpenDetails"); }
    void AfterOpenDetails() override { Tell("AfterOpenDetails"); }
    void AfterScrollHook() override { Tell("AfterScrollHook"); }
    void BeforeInsertHook() override { Tell("BeforeInsertHook"); }
    void NewRecordHook() override { Tell("NewRecordHook"); }
    bool CanPost() override { return Tell("CanPost"), true; }
    void BeforePostHook() override { Tell("BeforePostHook"); }
    void AfterPostHook() override { Tell("AfterPostHook"); }
    void BeforeDeleteHook() override { Tell("BeforeDeleteHook"); }
    bool CanApply() override { return Tell("CanApply"), TContractorEditor::CanApply(); }
    void ApplyRecord() override { Tell("ApplyRecord"), TContractorEditor::ApplyRecord(); }
    void AfterApplyErrors(const EDatabaseError &) override { Tell("AfterApplyErrors"); }
    void AfterApplyChanges() override { Tell("AfterApplyChanges"); }
    void AfterCloseHook() override { Tell("AfterCloseHook"); }

private:
    void Tell(const char *hook) { FTold += hook; }

    QStringList FTold;
};

using TShellHooks = TShellTest;

TEST_F(TShellHooks, FollowAClerkThroughHisWork)
{
    TDiary contractors;
    TContactsEditor contacts(contractors);

    // He opens the list and goes to the next contractor.
    contractors.Reopen(true);
    EXPECT_EQ(contractors.Told(), "GetDefaultSQL PrepareBaseSQL PrepareFilterHook AskFilters PrepareFilteredSQL "
                                  "OpenData GetPreOpenSQL BeforeOpenHook CreateExtraFields AfterOpenHook "
                                  "AfterScrollHook PrepareViewHook");
    contractors.Next();
    EXPECT_EQ(contractors.Told(), "AfterScrollHook");

    // He opens him with his telephones and changes him.
    EXPECT_TRUE(contractors.OpenForKeyWithDetails(contractors.KeyValue(), omEdit));
    EXPECT_EQ(contractors.Told(), "GetDefaultSQL PrepareBaseSQL BeforeOpenForKey PrepareFilteredSQL BeforeEditEvents "
                                  "AfterCloseHook OpenData GetPreOpenSQL BeforeOpenHook CreateExtraFields "
                                  "AfterOpenHook AfterScrollHook AfterEditEvents BeforeOpenDetails AfterOpenDetails");
    contractors.EditIfNeeded();
    contractors["uwagi"]->SetValue("Płaci w terminie");
    contractors.Post();
    EXPECT_EQ(contractors.Told(), "CanPost BeforePostHook AfterPostHook");

    // He saves.
    EXPECT_TRUE(contractors.ApplyChanges());
    EXPECT_EQ(contractors.Told(), "CanApply ApplyRecord AfterApplyChanges");

    // He begins a new one, which the server refuses: there is one of that name.
    EXPECT_TRUE(contractors.OpenForKey({}, omNew));
    EXPECT_EQ(contractors.Told(), "NewKeyValue GetDefaultSQL PrepareBaseSQL BeforeOpenForKey PrepareFilteredSQL "
                                  "BeforeEditEvents AfterCloseHook OpenData GetPreOpenSQL BeforeOpenHook "
                                  "CreateExtraFields AfterOpenHook AfterScrollHook BeforeInsertHook NewRecordHook "
                                  "AfterScrollHook AfterEditEvents");
    contractors["GUID"]->SetValue(::SqlWork->GetValue("SELECT MIN(GUID) FROM kontrah"));
    EXPECT_THROW(contractors.ApplyChanges(), EDatabaseError);
    EXPECT_EQ(contractors.Told(), "CanPost BeforePostHook AfterPostHook CanApply ApplyRecord AfterApplyErrors "
                                  "AfterApplyChanges");

    contractors.CloseAll();
    EXPECT_EQ(contractors.Told(), "AfterCloseHook");
    EXPECT_FALSE(contacts.IsActive());
}

} // namespace
