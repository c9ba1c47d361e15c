#include <QVariantList>

#include "framework/data/TFieldValidator.h"

#include "TestShells.h"
#include "framework/data/JDB.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/props/TDRegOvra.h"
#include "platform/data/EError.h"
#include "support/TTestUser.h"

namespace {

/// A company has set up what its records of the kind "T_" must be like.
struct TFieldValidator : TShellTest
{
    void SetUp() override
    {
        TShellTest::SetUp();
        Settings = std::make_unique<TDRegOvra>(Connection);
        SettingsRegistry = Settings.get();
        Settings->WriteBool("walidacja_pol_aktywna", true, "Verolan");
        ::SqlWork->ExecSQL("DELETE FROM sys_fld_validator_ng");
        ::SqlWork->ExecSQL("DELETE FROM sys_fld_validator_po");

        CreateDataSetField<TStringField>(&Record, "kod");
        CreateDataSetField<TIntegerField>(&Record, "typ");
        CreateDataSetField<TFMTBCDField>(&Record, "kwota");
        CreateDataSetField<TDateField>(&Record, "dzien");
        Record.CreateDataSet();
        Record.SetValidator("T_");
        Record.FieldValidator()->SetValidationOn(true);
    }
    void TearDown() override
    {
        SettingsRegistry = nullptr;
        TShellTest::TearDown();
    }

    enum TMode { AtOnce, BeforePost, BeforeApply };
    /// A set is told from those that hold for records of the kind by its key.
    void AddRule(const QString &field, const QString &type, const QString &value, TMode mode = BeforePost,
                 int level = 0, const QString &condition = {}, const QString &onlyIf = {}, const QString &set = {},
                 bool orElse = false)
    {
        const QString key = set + QString::number(++Rules);
        ::SqlWork->ExecSQL({"INSERT INTO sys_fld_validator_ng (GUID, coreid, rule_mode, rule_operator) VALUES "
                            "(?, ?, ?, ?)",
                            set.isEmpty() ? key : set, set.isEmpty() ? "T_" : "", int(mode), orElse});
        AddLine(set.isEmpty() ? key : set, field, type, value, level, condition, onlyIf);
    }
    void AddLine(const QString &set, const QString &field, const QString &type, const QString &value, int level = 0,
                 const QString &condition = {}, const QString &onlyIf = {})
    {
        ::SqlWork->ExecSQL({"INSERT INTO sys_fld_validator_po (GUID_NG, fieldname, validation_rule_type, "
                            "validation_rule, level, condition_expr, condition_ruleset_guid, message_if_not_valid, "
                            "rule_order) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                            set, field, type, value, level, condition, onlyIf, field + u'!', ++Rules});
        Record.FieldValidator()->ReloadRules();
    }
    void Fill(const QVariantList &values)
    {
        Record.Append();
        Record.SetFieldValues("kod;typ;kwota;dzien", values);
    }
    /// What the user is told when he posts such a record.
    QString Post(const QVariantList &values)
    {
        try {
            Fill(values);
            Record.Post();
            return "ok";
        } catch (const EError &error) {
            Record.Cancel();
            return error.Message();
        }
    }

    std::unique_ptr<TDRegOvra> Settings;
    TJClientDataSet Record;
    int Rules = 0;
};

TEST_F(TFieldValidator, ChecksEveryKindOfRule)
{
    const struct
    {
        const char *Field, *Type, *Value;
        QVariantList Good, Bad;
    } cases[] = {
        {"kod", "NOT_EMPTY", "", {"a"}, {""}},
        {"typ", "NOT_EMPTY", "", {1}, {0, QVariant()}},
        {"dzien", "NOT_NULL", "", {QDate(2026, 1, 1)}, {QVariant()}},
        {"kwota", "EQ", "1.50", {1.5}, {1, QVariant()}},
        {"kwota", "NOT_EQ", "0", {1, QVariant()}, {0}},
        {"kwota", "LESS", "10", {9}, {10, QVariant()}},
        {"kwota", "LESS_EQ", "10", {10}, {11}},
        {"dzien", "GREATER", "2026-01-01", {QDate(2026, 1, 2)}, {QDate(2026, 1, 1)}},
        {"typ", "GREATER_EQ", "2", {2, 10}, {1}},
        {"kod", "IN", "ab|cd", {"ab", "cd"}, {"AB", "", "ab|cd"}},
        {"kod", "LENGTH_EQ", "2|4", {"ab", "abcd"}, {"abc", ""}},
        {"kod", "LENGTH_MAX", "3", {"abc", "abcd"}, {"ab"}},
        {"kod", "LENGTH_MIN", "3", {"ab", "abc"}, {"abcd"}},
        {"kod", "NONSENSE", "3", {"ab", ""}, {}},
        {"brak", "NOT_NULL", "", {"ab"}, {}},
    };
    for (const auto &[field, type, value, good, bad] : cases) {
        ::SqlWork->ExecSQL("DELETE FROM sys_fld_validator_po");
        AddRule(field, type, value);
        QVariantList record{"x", 5, 5, QDate(2026, 5, 5)};
        QVariant &tested = record[qMax(0, QStringList({"kod", "typ", "kwota", "dzien"}).indexOf(field))];
        for (const auto &[values, expected] : {std::pair{good, QString("ok")}, {bad, field + QString("!")}})
            for (const QVariant &tried : values) {
                tested = tried;
                EXPECT_EQ(Post(record), expected) << type << ' ' << tried.toString().toStdString();
            }
    }
    AddRule("kwota", "EQ", "dużo");
    EXPECT_EQ(Post({"abc", 1, 1, {}}), "Reguła pola \"kwota\" podaje wartość \"dużo\", której to pole nie przyjmuje.");
    Settings->WriteBool("walidacja_pol_aktywna", false, "Verolan");
    EXPECT_EQ(Post({"abc", 1, 1, {}}), "ok");
}

TEST_F(TFieldValidator, RefusesAValueAsItIsTyped)
{
    AddRule("kod", "LENGTH_EQ", "2|3", AtOnce);
    AddRule("kwota", "GREATER", "0", AtOnce, 0, "typ = 1");
    Fill({"ab", 1, 5, {}});
    EXPECT_THROW(Record["kod"]->SetText("abcd"), EDatabaseError);
    EXPECT_EQ(Record["kod"]->AsString(), "ab");
    Record.Post();
    EXPECT_EQ(Post({"ab", 1, -5, {}}), "kwota!");
    EXPECT_EQ(Post({"ab", 2, -5, {}}), "ok");
}

TEST_F(TFieldValidator, ARuleHoldsWhereOthersDo)
{
    // Only for codes A or B, and of them for type 1.
    AddRule("kod", "EQ", "A", BeforePost, 0, {}, {}, "set");
    AddRule("kwota", "NOT_NULL", "", BeforePost, 0, {}, "set");
    AddRule("dzien", "NOT_NULL", "", BeforePost, 0, {}, "no such set");
    EXPECT_EQ(Post({"A", 1, {}, {}}), "kwota!");
    EXPECT_EQ(Post({"B", 1, {}, {}}), "ok");
    AddLine("set", "typ", "IN", "1|2");
    EXPECT_EQ(Post({"A", 2, {}, {}}), "kwota!");
    EXPECT_EQ(Post({"A", 3, {}, {}}), "ok");
    ::SqlWork->ExecSQL("UPDATE sys_fld_validator_ng SET rule_operator = 1 WHERE GUID = 'set'");
    Record.FieldValidator()->ReloadRules();
    EXPECT_EQ(Post({"A", 3, {}, {}}), "kwota!");
    EXPECT_EQ(Post({"B", 2, {}, {}}), "kwota!");
    EXPECT_EQ(Post({"B", 3, {}, {}}), "ok");
}

TEST_F(TFieldValidator, WarnsOrAsksWhereARuleSaysNoMore)
{
    TTestUser user;
    ::TDefaultDBScreenApplication screen;
    DBScreenApp = &screen;
    AddRule("kod", "NOT_EMPTY", "", BeforePost, 1);
    AddRule("typ", "NOT_EMPTY", "", BeforePost, 2);
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "kod!"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_EQ(Post({"", 1, {}, {}}), "ok");
    for (const auto &[answer, outcome] : {std::pair{"Tak", "ok"}, {"Nie", ""}}) {
        user.Expect([answer](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "typ!\nCzy mimo to kontynuować?"));
            TTestUser::Press(dialog, answer);
        });
        EXPECT_EQ(Post({"a", 0, {}, {}}), outcome);
    }
    AddRule("dzien", "NOT_NULL", "");
    EXPECT_EQ(Post({"", 0, {}, {}}), "dzien!\nkod!"); // and no question
    DBScreenApp = nullptr;
}

TEST_F(TFieldValidator, ChecksAllChangesBeforeTheyAreSaved)
{
    AddRule("kwota", "NOT_NULL", "", BeforeApply);
    EXPECT_EQ(Post({"a", 1, {}, {}}), "ok");
    EXPECT_EQ(Post({"b", 1, 5, {}}), "ok");
    EXPECT_THROW(Record.FieldValidator()->ValidateBeforeApply(Record), EDatabaseError);
    Record.First();
    Record.Delete();
    Record.FieldValidator()->ValidateBeforeApply(Record);
}

TEST_F(TFieldValidator, PositionsAreCheckedAtASaveWhileTheirHeaderIs)
{
    AddRule("kwota", "NOT_NULL", "", BeforeApply);
    TJClientDataSet header;
    header.SetValidator("T_");
    Record.SetValidator("T_", header.FieldValidator());
    EXPECT_EQ(Post({"a", 1, {}, {}}), "ok");
    Record.FieldValidator()->ValidateBeforeApply(Record);
    header.FieldValidator()->SetValidationOn(true);
    EXPECT_THROW(Record.FieldValidator()->ValidateBeforeApply(Record), EDatabaseError);
    Record.MergeChangeLog(); // they have been sent already
    Record.FieldValidator()->ValidateBeforeApply(Record);
    EXPECT_THROW(Record.FieldValidator()->ValidateBeforeApply(Record, true), EDatabaseError);
}

} // namespace
