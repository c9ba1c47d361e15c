#include "framework/editors/TEXML_Form_Editor.h"
#include "framework/editors/TShellXMLData.h"
#include "framework/editors/TXMLForm.h"

#include <QtTest/QTest>

#include "framework/data/TestShells.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/data/EError.h"
#include "support/TTestUser.h"

namespace {

/// Terms agreed with a customer, as the company has drawn the form.
const char *const Terms = R"(<?xml version="1.0"?>
<FORM>
  <SETTINGS Title="Karta uzgodnień" FormId="KUWH"/>
  <FIELDS>
    <ITEM FieldName="Nr_KUWH" FieldIndex="0" DisplayLabel="Numer" DisplayWidth="20" Required="True"/>
    <ITEM FieldName="DataWystaw" FieldIndex="1" DisplayLabel="Wystawiono" DisplayWidth="12" DataType="ftDate"/>
    <ITEM FieldName="Kredyt" FieldIndex="2" DisplayLabel="Kredyt kupiecki" DisplayWidth="12" DataType="ftFloat" DisplayFormat="#,##0.00"/>
    <ITEM FieldName="Transport" FieldIndex="3" DisplayLabel="Transport" DisplayWidth="20" Alignment="0"
          ListValues="D;O" ListItems="Dostawca;Odbiorca" DefaultValue="D"/>
    <ITEM FieldName="Uwagi" FieldIndex="4" DisplayWidth="20" DataType="ftMemo" Required="True"/>
  </FIELDS>
  <SECTIONS>
    <SECTION Title="Ustalenia" Number="1">
      <EDITFIELDS>
        <EDITOR FieldName="DataWystaw" Left="200" Top="24" EditDataType="edtDatePicker"/>
        <EDITOR FieldName="Nr_KUWH" Left="16" Top="26" Font_Size="9"/>
        <EDITOR FieldName="Transport" Top="80" EditDataType="edtRadioPanel"/>
      </EDITFIELDS>
      <SECTION Title="Kwoty" Number="1a">
        <EDITFIELDS><EDITOR FieldName="Kredyt" Top="-1"/></EDITFIELDS>
      </SECTION>
    </SECTION>
    <SECTION Title="Uwagi" Number="2">
      <EDITFIELDS><EDITOR FieldName="Uwagi" Height="101" EditDataType="edtMemo"/></EDITFIELDS>
    </SECTION>
  </SECTIONS>
  <DATA/>
</FORM>)";

/// A window that knows what credit the customer has.
struct TCustomerCard : IXMLFormProvider
{
    void InitRecord(TDataSet &record, bool isNew) override
    {
        record.Edit();
        if (isNew)
            record["Kredyt"]->SetValue(1000);
    }
    void ProvideLookup(TRepFieldPropsItem &) override {}
};

class TXMLForm : public TShellTest
{
protected:
    TDefaultDBScreenApplication Screen;
    TTestUser User;
};

TEST_F(TXMLForm, IsFilledInByKeyboardAndKeptInVersions)
{
    ::TXMLForm form;
    TCustomerCard card;
    form.Provider = &card;
    form.LoadFromText(Terms);
    EXPECT_EQ(form.Title, "Karta uzgodnień");

    User.Expect([](QDialog &dialog) {
        const auto line = [&](const char *name) { return dialog.findChild<QLineEdit *>(name); };
        EXPECT_TRUE(line("Nr_KUWH")->hasFocus()) << "the left one comes first, whatever the order in the file";
        TTestUser::Type(dialog, "KU/1");
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, "26.12.2026");
        TTestUser::Key(dialog, Qt::Key_Return, Qt::ControlModifier);
        EXPECT_TRUE(TTestUser::Sees(dialog, "To pole trzeba wypełnić.")) << "on the second page too";
        TTestUser::Type(dialog, "Palety zwrotne");
        line("Kredyt")->selectAll();
        QTest::keyClick(line("Kredyt"), Qt::Key_Delete);
        TTestUser::Press(dialog, "Akceptuj");
    });
    User.Expect([](QDialog &dialog) {
        EXPECT_EQ(dialog.findChild<QLineEdit *>("Nr_KUWH")->text(), "KU/1") << "what could not be saved is still there";
        EXPECT_EQ(dialog.findChild<QLineEdit *>("Kredyt")->text(), "") << "emptied, it stays so";
        TTestUser::Press(dialog, "Akceptuj");
    });
    User.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "Brak połączenia"));
        refusal.accept();
    });
    int attempts = 0;
    ASSERT_TRUE(EditXMLForm(form, [&] {
        if (++attempts == 1)
            throw EError("Brak połączenia");
    }));

    TShellXMLData values;
    values.Model = "KUWH";
    values.Parent_GUID = "{11111111-2222-3333-4444-555555555555}";
    for (const char *const version : {"9", "10"}) {
        values.OpenVersion(version);
        form.ExportValues(*values.GetDataSet());
        form.ExportValues(*values.GetDataSet()); // changes the rows that are there
        EXPECT_EQ(values.GetDataSet()->RecordCount(), 5);
        ASSERT_TRUE(values.ApplyChanges());
    }

    ::TXMLForm other;
    other.LoadFromText(Terms);
    values.Ver.clear();
    values.LastVersion();
    EXPECT_EQ(values.Ver, "10");
    values.OpenVersion(values.Ver);
    other.ImportValues(*values.GetDataSet());
    TClientDataSet read;
    other.LoadIntoDataSet(read);
    EXPECT_EQ(read["Nr_KUWH"]->AsString(), "KU/1");
    EXPECT_EQ(read["DataWystaw"]->Value(), QDate(2026, 12, 26));
    EXPECT_EQ(read["Transport"]->AsString(), "D");
    EXPECT_EQ(read["Uwagi"]->AsString(), "Palety zwrotne");
    EXPECT_TRUE(read["Kredyt"]->IsNull());

    values.CloneVersion("10");
    EXPECT_EQ(values.Ver, "11");
    TShellXMLDataList versions;
    versions.Model = values.Model;
    versions.Parent_GUID = values.Parent_GUID;
    versions.Reopen();
    QStringList names;
    for (versions.First(); !versions.Eof(); versions.Next())
        names += versions["Name"]->AsString();
    EXPECT_EQ(names, QStringList({"Dokument wer. 9", "Dokument wer. 10", "Dokument wer. 11"}));
}

TEST_F(TXMLForm, KeepsTheValuesWhenItsDefinitionIsReplaced)
{
    ::TXMLForm form;
    form.LoadFromText(Terms);
    TClientDataSet values;
    form.LoadIntoDataSet(values);
    form.InitRecords(values);
    values.Edit();
    values["Nr_KUWH"]->SetValue("KU/7");
    form.SaveFromDataSet(values);

    form.LoadFromText(QString(Terms).replace("Karta uzgodnień", "Nowa karta"), true);
    EXPECT_EQ(form.Title, "Nowa karta");
    form.LoadIntoDataSet(values);
    EXPECT_EQ(values["Nr_KUWH"]->AsString(), "KU/7");
    ::TXMLForm later;
    later.LoadFromText(form.Text());
    values.Edit();
    values["Kredyt"]->SetValue(2500);
    later.SaveFromDataSet(values);
    EXPECT_EQ(form.Differences(later), QStringList{"Kredyt kupiecki:  -> 2\u00a0500,00"});
    EXPECT_THROW(form.LoadFromText("<FORM><"), EError);
    EXPECT_EQ(form.Title, "Nowa karta");

    ::TXMLForm stored;
    stored.LoadFromText(form.Text());
    EXPECT_EQ(stored.GetDataPacket(), form.GetDataPacket());
}

TEST_F(TXMLForm, AColleaguesChangesGoOnlyOnTheUsersWord)
{
    const char *const file = "Forms_KUWH.xml";
    const auto numbered = [=](const char *number) {
        ::TXMLForm form;
        form.LoadFromFile(file);
        TClientDataSet values;
        form.LoadIntoDataSet(values);
        form.InitRecords(values);
        values.Edit();
        values["Nr_KUWH"]->SetValue(number);
        form.SaveFromDataSet(values);
        return form.GetDataPacket();
    };
    AskToOverwrite(file, numbered("KU/1"), numbered("KU/1")); // there are none
    User.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "KU/1 -> KU/2"));
        TTestUser::Press(question, "Nie");
    });
    EXPECT_THROW(AskToOverwrite(file, numbered("KU/1"), numbered("KU/2")), EAbort);
}

TEST_F(TXMLForm, VersionsCountOn)
{
    const struct
    {
        const char *Version, *Next;
    } table[] = {{"", "1"}, {"0", "1"}, {"7", "8"}, {"wer2", "wer3"}, {"A09", "A10"}, {"x", "x1"}, {"12a", "12a1"}};
    for (const auto &[version, next] : table)
        EXPECT_EQ(TShellXMLDataPersist::VersionAfter(version), next) << version;
}

} // namespace
