// Goes through everything that is registered, as the administrator of the sample company, and fails on every error,
// warning and refused statement. It names no list, card or entry: a new one is visited as soon as it is registered.

#include "TWalk.h"

#include <QComboBox>

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/filters/TFilterItem.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/Files.h"
#include "platform/data/TSQLDataSet.h"
#include "reports/print/TRAutoPresentRep.h"
#include "reports/print/TRDefaultPresentRep.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"

namespace {

using TAdministratorsWalk = TWalk<>;

QVariant SampleValue(const TFilterItem &filter)
{
    switch (filter.GetEditorKind()) {
    case vkDate:
        return QDate::currentDate();
    case vkLookUp:
        if (const auto rows = filter.GetLookUpDataSet(); !rows->IsEmpty()) {
            rows->FieldList(filter.LookUpResultFieldName);
            return rows->FieldValues(filter.LookUpFieldName);
        }
        [[fallthrough]];
    default:
        return "1";
    }
}

void TryFilters(TFilterCollection &filters, const std::function<void(const QString &filter)> &read)
{
    for (const auto &filter : filters) {
        TryFilters(filter->NestedFilters, read);
        if (filter->HasNestedFilters() || filter->KindFilter == kfParam)
            continue;
        const TFilterItem before = *filter;
        filter->Active = true;
        filter->ValueDown = filter->ValueUp = SampleValue(*filter);
        filter->ValueArrayIN.AddValue(filter->ValueDown);
        for (const TFilterFlag flag : before.AvaibleFlags) {
            filter->Flag = flag;
            read(filter->GetDisplayLabel() + ' ' + TextsOf(flag).Caption);
        }
        filter->TakeState(before);
    }
}

TEST_F(TAdministratorsWalk, EveryEntryOpensWithAllItsViewsAndFilters)
{
    int views = 0, filters = 0;
    Walker.LooksForKeys = true;
    for (const TAppNode &node : QList(AppCenter->Nodes())) {
        SCOPED_TRACE(node.Caption.toStdString());
        // Here, though another main window may have been opened on the way.
        Step("opening", [&] { FTesmarSubMain->OpenSysId(node.SysId); });
        if (!node.NewWindow)
            continue;
        TFormMerge *const window = FTesmarSubMain->ActiveChild();
        ASSERT_TRUE(window && window->GetSysId() == node.SysId);
        EXPECT_EQ(DoubleKeys(*FTesmarSubMain).join("; "), "");
        Step("looking", [&] { Walker.LookAt(*window); });
        auto *const list = qobject_cast<TFDBChild *>(window);
        if (!list || !list->Shell())
            continue;
        for (QComboBox *const choice : FTesmarSubMain->findChildren<QComboBox *>("Views"))
            for (int view = choice->count() - 1; choice->isVisible() && view >= 0; --view, ++views)
                Step(choice->itemText(view), [&] {
                    choice->setCurrentIndex(view);
                    Q_EMIT choice->activated(view);
                    list->grab();
                });
        if (list->CanShowDeleted())
            for (const bool bin : {true, false})
                Step("recycle bin", [&] { list->ShowDeleted(bin); });
        if (TFilterConteners *const conditions = list->Shell()->GetFilters()) {
            Step("window of filters", [&] { list->Shell()->Reopen(true); });
            Step("filters", [&] {
                TryFilters(conditions->Filters, [&](const QString &filter) {
                    ++filters;
                    Step(filter, [&] { list->Shell()->Reopen(), list->Shell()->GetFilterCaption(); });
                });
                list->Shell()->Reopen();
            });
        }
    }
    EXPECT_GT(views, 0);
    EXPECT_GT(filters, 0);
}

TEST_F(TAdministratorsWalk, EveryPlaceShowsItsChooserANewCardAndAnExistingOne)
{
    Walker.LooksForKeys = true;
    for (IDBPlacesPersistant *const place : TPlaces::All()) {
        SCOPED_TRACE(
            QString("%1 %2").arg(place->GetSysId()).arg(AppCenter->GetCaption(place->GetSysId())).toStdString());
        TClientDataSetBrowseShell *const list = place->GetShell();
        if (list) {
            Step("list", [&] { list->OpenIfClosed(), place->GetDisplayText(list->KeyValue()); });
            Step("chooser", [&] { place->ChooseRecord({}); });
        }
        if (!place->HasCard())
            continue;
        Step("new card", [&] { place->ModifyItem({}, omNew); });
        if (!list || !list->HasRecords())
            continue;
        // Some records say that they cannot be changed: the first one that can.
        const QScopedValueRollback warned(Walker.MayBeWarned, true);
        const int before = Walker.Cards;
        for (list->First(); !list->Eof() && Walker.Cards == before; list->Next())
            Step("card", [&] { place->ModifyItem(list->KeyValue(), omEdit); });
        EXPECT_GT(Walker.Cards, before) << "no record has a card";
    }
    EXPECT_GT(Walker.Cards, 0);
}

/// A scenario is printed for the first record of its family, by the presenter that has registered for that.
TEST_F(TAdministratorsWalk, EveryScenarioWhoseTemplateIsThereIsPreviewed)
{
    const QHash<QString, const char *> tables{{"TOWR", "TowrNg WHERE usluga = 0"},
                                              {"CRM", "crm_commisions"},
                                              {"KONTRAH", "kontrah"},
                                              {"KARTY_PRACY", "crm_commisions WHERE Rodzaj = 14 AND PodRodzaj = 6"}};
    const QHash<QString, const char *> ofDefaultPresenter{{"Kelt_WAZENIE", "opng"}, {"SL_ZLEC_KOSZTOWE", "zlec"}};
    // The sample company has sent nothing to an office, and nobody has planned a trip. The others are about what is
    // ticked in a list, or about goods that it lacks; they have tests of their own.
    const QRegularExpression withoutRows("^(UPO|JPK_V7|CRMWniosWystPolWyjSluzb|R_KELT_|R_OP_ROZBIEZNOSCI|STZTMGZM_("
                                         "NOTA_KOR|ZFRON|CERTYFIKAT)|TW_ETYKIETY|"
                                         "OP_ZEST_DLA_KIEROWCOW|ROZPISKA_AKWIZYTORA)"),
        aboutOrders("^(CALL_(ZESTPROD|PAKOWACZ|KROJCZY)|PR_ETYKIETYPALET|STZTMGZM_(DRUK_WYKON|TELEFAX|UMOWY))");
    const char *const withAgreement =
        "crm_commisions WHERE GUID IN (SELECT Parent_GUID FROM xml_form_values) AND Rodzaj = ";
    const QHash<QString, int> aboutAgreements{
        {"CRM_PRN_OFERTA", 11}, {"CRM_PRN_OFERTA_NEW", 11}, {"CRM_PRN_ZLECENIE", 12}, {"CRM_PRN_KONTRAKT_ZLECENIE", 0}};
    // The other printouts of that family are about orders, plans or fixed assets, and have a test with such rows.
    const QStringList aboutGoods{"TOWR_NALEPKI_TW", "TW_SZCZRAPTOWMAG", "STPRN_TW_ARKUSZ_SPISOWY"};
    const auto scenarios =
        SqlWork->OpenQuery("SELECT s.GUID, s.Prezenter, MIN(f.FileName) AS FileName FROM rep_scenariusze s "
                           "JOIN rep_sekcje k ON k.scenario = s.GUID JOIN system_files f ON f.GUID = k.file "
                           "WHERE k.Not_Used = 0 GROUP BY s.GUID");
    Walker.Confirms = true;
    for (; !scenarios->Eof(); scenarios->Next()) {
        if (!QFile::exists(FindReportFile((*scenarios)["FileName"]->AsString(), false, false)))
            continue;
        const QString scenario = (*scenarios)["GUID"]->AsString(), family = (*scenarios)["Prezenter"]->AsString();
        if (family == "TOWR" && !aboutGoods.contains(scenario))
            continue;
        const TSqlText table = aboutAgreements.contains(scenario)
                                   ? withAgreement + TSqlText("?", aboutAgreements[scenario])
                               : aboutOrders.match(scenario).hasMatch()
                                   ? TSqlText("zmng")
                                   : TSqlText(ofDefaultPresenter.value(scenario, tables.value(family, "opng")));
        TRPresentRepPersist *presenter = &*RAutoPresentRep;
        if (ofDefaultPresenter.contains(scenario))
            presenter = &*RDefaultPresentRep;
        const int before = Walker.Previews;
        Step(scenario,
             [&] { presenter->PresentObject(scenario, SqlWork->GetValue("SELECT MIN(GUID) FROM " + table)); });
        EXPECT_EQ(Walker.Previews > before, !withoutRows.match(scenario).hasMatch())
            << "preview of " << qPrintable(scenario);
    }
    EXPECT_GT(Walker.Previews, 0);
}

} // namespace
