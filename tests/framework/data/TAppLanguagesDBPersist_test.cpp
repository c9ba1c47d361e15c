#include "framework/data/TAppLanguagesDBPersist.h"

#include "framework/data/JDB.h"
#include "platform/data/TClientDataSet.h"

TEST(TAppLanguagesDBPersist, FindsTextsAgainAsTheyWereGiven)
{
    struct TLanguages : TAppLanguagesDBPersist
    {
        TLanguages()
        {
            for (const char *name : {"GUID", "context", "from_lang", "to_lang", "fromstr", "tostr"})
                CreateDataSetField<TStringField>(&Rows, name);
        }
        TClientDataSet *LoadTranslations() override
        {
            if (HasDatabase && !Rows.Active())
                Rows.CreateDataSet();
            return HasDatabase ? &Rows : nullptr;
        }
        TClientDataSet Rows;
        bool HasDatabase = false;
    } languages;
    EXPECT_EQ(languages.TranslateOrKeep("Faktura", "en"), "Faktura");
    languages.HasDatabase = true;
    languages.StoreTranslation("Faktura", "en", 0, "Invoice");
    languages.StoreTranslation("Wartość d'Arc", "en", 3, "Value");
    languages.StoreTranslation("Wartość d'Arc", "en", 3, "Worth");
    EXPECT_EQ(languages.Rows.RecordCount(), 2);
    EXPECT_EQ(languages.TranslateOrKeep("Wartość d'Arc", "en", 3), "Worth");
    EXPECT_EQ(languages.TranslateOrKeep("Wartość d'Arc", "en"), "Wartość d'Arc");
    EXPECT_EQ(languages.TranslateOrKeep("FAKTURA", "en", 3), "Invoice") << "the general one serves all";
    EXPECT_EQ(languages.TranslateOrKeep("Faktura", "de"), "Faktura");
}
