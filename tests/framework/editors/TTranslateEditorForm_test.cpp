#include "framework/editors/TTranslateEditorForm.h"

#include "framework/data/TAppLanguagesDBPersist.h"
#include "framework/data/TestShells.h"
#include "framework/editors/FieldHistory.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"
#include "support/TTestUser.h"

namespace {

/// The translations as the database keeps them.
class TLanguages : public TAppLanguagesDBPersist
{
public:
    TLanguages()
    {
        FLanguages.SetCommandText("SELECT lang_id, name FROM languages WHERE lang_id <> 'pl' ORDER BY lang_id");
        FLanguages.Open();
    }
    TDataSet *GetLanguages() override { return &FLanguages; }

protected:
    TClientDataSet *LoadTranslations() override
    {
        FRows.SetCommandText("SELECT * FROM lang_translations WHERE object_name = ''");
        FRows.Open();
        return &FRows;
    }

private:
    TBroxSQLClientDataSet FLanguages, FRows;
};

class TTranslateEditorForm : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Connection.Execute("REPLACE INTO languages (lang_id, name) VALUES ('en', 'angielski'), ('de', 'niemiecki')");
        Service = std::make_unique<TLanguages>();
        AppLanguages = Service.get();
    }
    void TearDown() override
    {
        AppLanguages = Before;
        Service.reset();
        TShellTest::TearDown();
    }
    QString Translated(const char *text)
    {
        return SqlWork->GetStringValue(TSqlText("SELECT tostr FROM lang_translations WHERE fromstr = ?", text));
    }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
    std::unique_ptr<TLanguages> Service;
    TAppLanguagesPersist *const Before = AppLanguages;
};

TEST_F(TTranslateEditorForm, TranslatesOneTextAndChangesItLater)
{
    for (const char *const word : {"Schraube", "Bolzen"}) {
        User.Expect([=](QDialog &dialog) {
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Type(dialog, word);
            TTestUser::Press(dialog, "Tłumacz");
        });
        EXPECT_TRUE(EditTranslations("New", "Śruba"));
        EXPECT_EQ(Translated("Śruba"), word);
    }
    EXPECT_EQ(AppLanguages->TranslateOrKeep("Śruba", "de"), "Bolzen");
}

TEST_F(TTranslateEditorForm, KeepsChangesOnlyWithOK)
{
    Service->StoreTranslation("Adres", "en", 0, "place");
    for (const bool ok : {false, true}) {
        User.Expect([=, this](QDialog &dialog) {
            for (TDBGridMT *const table : dialog.findChildren<TDBGridMT *>())
                if (table->isVisible()) {
                    table->setFocus();
                    EXPECT_TRUE(table->DataSet()->Locate("fromstr;to_lang", QVariantList{"Adres", "en"}));
                }
            TTestUser::Key(dialog, Qt::Key_End);
            TTestUser::Key(dialog, Qt::Key_F2);
            TTestUser::Type(dialog, "address");
            TTestUser::Key(dialog, Qt::Key_Return);
            if (!ok)
                User.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
            TTestUser::Press(dialog, ok ? "OK" : "Anuluj");
        });
        EXPECT_EQ(EditTranslations("Browse"), ok);
        EXPECT_EQ(Translated("Adres"), ok ? "address" : "place");
    }
}

TEST_F(TTranslateEditorForm, TranslatesWhatAKeyWordStandsFor)
{
    Service->StoreTranslation("szt", "pl", 0, "sztuka");
    for (const bool ok : {false, true}) {
        User.Expect([&](QDialog &dialog) {
            for (TDBGridMT *const table : dialog.findChildren<TDBGridMT *>())
                EXPECT_TRUE(!table->isVisible() || table->DataSet()->Locate("fromstr", "szt"));
            User.Expect([](QDialog &translation) {
                for (int field = 0; field < 3; ++field)
                    TTestUser::Key(translation, Qt::Key_Tab);
                TTestUser::Type(translation, "piece");
                TTestUser::Press(translation, "Tłumacz");
            });
            TTestUser::Press(dialog, "Tłumacz wartość klucza");
            TTestUser::Press(dialog, ok ? "OK" : "Anuluj");
        });
        EXPECT_EQ(EditTranslations("Keys"), ok);
        EXPECT_EQ(Translated("sztuka"), ok ? "piece" : "");
    }
}

TEST_F(TTranslateEditorForm, FieldsRememberWhatWasTyped)
{
    QString text;
    const auto type = [&](const QString &typed) {
        TFormView view(Form{Remembered(Input(text, "Opis:"), 2000, 1), Button("Dalej", [] {})});
        TTestUser::TurnTo(view);
        view.FocusFirst();
        TTestUser::Type(view, typed);
        TTestUser::Key(view, Qt::Key_Tab);
        QStringList proposed;
        auto *const combo = view.findChild<QComboBox *>();
        for (int i = 0; i < combo->count(); ++i)
            proposed += combo->itemText(i);
        return proposed;
    };
    EXPECT_EQ(type("Usługa spawania"), QStringList{"Usługa spawania"});
    EXPECT_EQ(type("Montaż"), QStringList({"Usługa spawania", "Montaż"}));
    EXPECT_EQ(type("Montaż"), QStringList({"Usługa spawania", "Montaż"}));
    EXPECT_EQ(text, "Montaż");
}

} // namespace
