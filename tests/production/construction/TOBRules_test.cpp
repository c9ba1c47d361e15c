#include "platform/data/EError.h"
#include "production/construction/C_TOBRules.h"

#include "production/construction/D_TOB.h"
#include "production/construction/F_DBC_TOB.h"
#include "support/Decimals.h"

TEST(TOBRules, ADetailIsMeasuredByTheDimensionsThatItHas)
{
    const struct
    {
        const char *X, *Y, *Z, *Size, *Text, *Kind;
    } cases[] = {{"0", "0", "0", "0", "", ""},
                 {"0.85", "0", "0", "0.85", "850 mm", "L="},
                 {"0.2", "0", "0.0105", "0.0021", "200 mm × 10,5 mm", "P="},
                 {"0.5", "0.3", "0.012", "0.0018", "500 mm × 300 mm × 12 mm", "V="}};
    for (const auto &one : cases) {
        const TDimensions dimensions{D(one.X), D(one.Y), D(one.Z)};
        EXPECT_EQ(dimensions.Size(), D(one.Size));
        EXPECT_EQ(dimensions.Text(), one.Text);
        EXPECT_EQ(dimensions.SizeText().left(2), one.Kind);
    }
}

TEST(TOBRules, AMaterialByTheMetreHasALengthAlone)
{
    const TDimensions length{2, 0, 0}, area{2, D("0.06"), 0};
    for (const auto &[unit, byLength, byArea] :
         {std::tuple("m", false, true), {"m2", true, false}, {"M2", true, false}, {"kg", false, false}}) {
        EXPECT_EQ(length.AreOddFor(unit), byLength) << unit;
        EXPECT_EQ(area.AreOddFor(unit), byArea) << unit;
        EXPECT_FALSE(TDimensions().AreOddFor(unit)) << "not measured yet";
    }
}

TEST(TOBRules, ADeviationCardIsNoDetail)
{
    const TM_Tesmar kinds({{.IDN = 8, .Kind = "M"},
                           {.IDN = -4, .Kind = "OD", .Parent_Obj = 8, .UnVisible = true},
                           {.IDN = 2, .Kind = "E"},
                           {.IDN = 3, .Kind = "D", .Parent_Obj = 2}});
    EXPECT_FALSE(kinds.GetChildKindFlags(8).HasDetails);
    EXPECT_TRUE(kinds.GetChildKindFlags(8).HasOthers);
    EXPECT_TRUE(kinds.GetChildKindFlags(2).HasDetails);
    EXPECT_TRUE(kinds.ChildKinds(8).isEmpty());
    EXPECT_EQ(kinds.ChooseRootKind(false), 8);
}

TEST(TOBRules, DocumentationIsImportedOnlyFromTheWeb)
{
    EXPECT_EQ(DocumentationImportAddress("https://firma.example/?s=%s", "a&b=c d"),
              "https://firma.example/?s=a%26b%3Dc%20d");
    for (const char *const other : {"file:///bin/sh?%s", "/usr/bin/xterm", "%s", ""})
        EXPECT_EQ(DocumentationImportAddress(other, "http://x"), "");
}

TEST(TOBRules, ElementsAreCountedInWholePieces)
{
    CheckPieces(tobDetail, TDecimal::FromUnits(15, 1));
    EXPECT_THROW(CheckPieces(tobElement, TDecimal::FromUnits(15, 1)), EDatabaseError);
    EXPECT_THROW(CheckPieces(tobDetail, 0), EDatabaseError);
}
