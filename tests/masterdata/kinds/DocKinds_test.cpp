#include <QTreeWidget>

#include "framework/data/SqlWork.h"
#include "masterdata/kinds/C_KindLists.h"
#include "masterdata/kinds/D_98_Decl.h"
#include "masterdata/kinds/D_Kelt.h"
#include "platform/data/TClientDataSet.h"
#include "support/TTestMasterdata.h"

namespace {

using DocumentKinds = TTestMasterdata;

TEST_F(DocumentKinds, TellWhatADocumentDoes)
{
    EXPECT_EQ(RodzajSymbol(3), "ST-FV");
    EXPECT_EQ(RodzajSymbol(112), "-");
    EXPECT_THROW(DocKinds(-1), EError);
    EXPECT_EQ(KindsOfGroupsCondition({dgCash, dgBank}, "O").ToString(), "(O.rodzaj in (20,21,22,36,37,38,63))");
    EXPECT_TRUE(KindsOfGroupsCondition({}).IsEmpty());
    const std::pair<int, TStockFlow> flows[]{
        {1, {true, false}},  {3, {false, true}},  {9, {true, true}}, {91, {true, true}},
        {27, {true, false}}, {28, {false, true}}, {20, {}}};
    for (const auto &[kind, flow] : flows)
        EXPECT_EQ(KindStockFlow(kind), flow) << kind;
}

TEST_F(DocumentKinds, AreOfferedAsTheCompanyHasSetThem)
{
    SqlWork->ExecSQL("UPDATE operdoc SET valid = 0 WHERE rodzaj = 20");
    SqlWork->ExecSQL(
        "INSERT INTO operdoc_typy (rodzaj, typ, opis, disabled) VALUES (1, 1, 'Zaliczka', 0), (1, 2, 'Marża', 1)");
    EXPECT_EQ(M_Kelt->GetKindTypeDescription(1, 1), "Zaliczka");
    EXPECT_EQ(M_Kelt->GetKindTypeDescription(1, 2), "");

    QTreeWidget list;
    FillKindListOfSet(list, {dkKP, dkKW, dkBilansKasy});
    EXPECT_EQ(list.currentItem()->text(1), "KS KW");
    SelectKindItem(list, dkBilansKasy);
    EXPECT_EQ(list.currentItem()->text(0), "Bilans otwarcia");
}

} // namespace
