#include "R_STZTMGPresentRep.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "integration/mail/C_MailTexts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "platform/data/TSQLConnection.h"
#include "printing/fiscal/C_FiscalReceipt.h"
#include "reports/print/TRAutoPresentRep.h"

static const TSetting<int> HasFullLayout("", "WydrukFVUproszczony", 0);
static const TSetting<int> HasTwoLines("Wydruki", "Wydruk MG dwuliniowy", 0);

TModule<TRSTZTMGPresentRep> RSTZTMGPresentRep{ssModules};

TRSTZTMGPresentRep::TRSTZTMGPresentRep()
{
    TRAutoPresentRep::SetPresenter(DocumentFamily, this);
}

// Which document, and which scenario

/// Orders have a table of their own; everything else is a document.
static QVariantList KindOf(const QString &key)
{
    return key.isEmpty() ? QVariantList()
                         : SqlWork->GetRowValues({"SELECT 1, rodzaj, rodzaj_typ FROM zmng WHERE GUID = ? UNION ALL "
                                                  "SELECT 0, rodzaj, rodzaj_typ FROM opng WHERE GUID = ? LIMIT 1",
                                                  key, key});
}

static QString UsualScenario(int kind, int subKind)
{
    return KindScenarios(DocumentFamily, kind, subKind).value(0).GUID;
}

QString TRSTZTMGPresentRep::DefaultScenarioForDocument(const QString &document)
{
    const QVariantList kind = KindOf(document);
    return kind.isEmpty() ? QString() : UsualScenario(kind[1].toInt(), kind[2].toInt());
}

void TRSTZTMGPresentRep::ReadKind()
{
    const QString key = GetObjectKeyText();
    const QVariantList kind = KindOf(key);
    FDocument = {};
    FDocument.IsOrder = FWasOrder = kind.value(0).toBool();
    FDocument.Kind = kind.value(1).toInt();
    FDocument.SubKind = kind.value(2).toInt();
    bool isNumber = false;
    if (const int forced = Params["WymusRodzaj"].toInt(&isNumber); isNumber)
        FDocument.Kind = forced;
    ExternalShell.TableName = FDocument.IsOrder ? "zmng" : "opng";
    FKindOf = key;
}

bool TRSTZTMGPresentRep::ResolveScenario()
{
    if (!TRPresentRepPersist::ResolveScenario())
        return false;
    ReadKind();
    const int kind = FDocument.Kind, subKind = FDocument.SubKind;
    if (Scenario.isEmpty()) {
        Scenario = UsualScenario(kind, subKind);
        const bool chosen = ChooseScenarioByKind(kind, subKind);
        if (!chosen || Scenario.isEmpty())
            DBScreenApp->ShowInfo(chosen ? "Ten rodzaj dokumentu nie ma wydruku."
                                         : "Operacja wydruku została anulowana.");
        return chosen && !Scenario.isEmpty();
    }
    // A printout that is made for other kinds gives way to the document's own.
    const bool isForOthers = SqlWork->GetIntegerValue(
        {"SELECT COUNT(*) "
         "FROM rep_scenariusze s "
         "WHERE s.GUID = ? AND s.CheckRodzaj NOT IN (0, 2) AND NOT EXISTS (SELECT 1 FROM rep_obj_links l "
         "WHERE l.typ = ? AND l.rodzaj = ? AND l.podrodzaj = ? AND l.scenarioGUID = s.GUID AND l.Not_used = 0)",
         Scenario, DocumentFamily, kind, subKind});
    if (const QString usual = isForOthers ? UsualScenario(kind, subKind) : QString(); !usual.isEmpty())
        Scenario = usual;
    return true;
}

bool TRSTZTMGPresentRep::MayPrintWith(const QString &scenario)
{
    if (!FAllowed.contains(scenario))
        FAllowed[scenario] = MayPrintScenario(scenario);
    return FAllowed[scenario];
}

// Scenarios without sections of their own

static QString WarehouseTemplate(const TPrintedDocument &document)
{
    if (document.Kind == dkInwentaryzacja)
        return "R_Inwentaryzacja.fr3";
    const int form = SettingsRegistry->ReadInteger("Wydruk" + WarehouseSymbol(document.Kind) + "postac", 1, "Wydruki");
    return form == 0                  ? "R_Mg_BC.fr3"
           : form != 1                ? "R_Mg.fr3"
           : document.Kind == dkWZ    ? "R_WZKoszty.fr3"
           : document.Kind == dkZwrot ? "R_WZ.fr3" // the customer gets it, and has no other
                                      : "R_Mg_CE.fr3";
}

/// The caller may have named one.
static QString BuiltInTemplate(const TPrintedDocument &document, const QString &wanted)
{
    static const QHash<QString, QString> own{{"STZTMGZM_WZ", "R_WZ.fr3"},
                                             {"STZTMGZM_PZ", "R_PZ.fr3"},
                                             {"STZTMGZM_RW", "R_RW.fr3"},
                                             {"STZTMGZM_KOREKTAWAL", "R_FVCorrWal.fr3"},
                                             {"STZTMGZM_RACHUNEK_NIE_VAT", "R_Rachunek.fr3"}};
    static const QHash<int, QString> ofKind{{dkWZ, "R_WZ.fr3"}, {dkPZ, "R_PZ.fr3"}, {dkRW, "R_RW.fr3"}};
    if (wanted.contains(".fr3"))
        return wanted;
    if (!document.IsOrder && document.Kind != dkInwentaryzacja && !SeesPricesOf(DocKinds(document.Kind)))
        return "R_Mg_BC.fr3";
    // The shop floor and the storeman need no prices, and not everybody may know them.
    if (QSet{int(dkZlecenieProdukcyjne), int(dkZamowienieWewnetrzne)}.contains(document.Kind) ||
        (document.IsOrder && !SeesPricesOf(DocKinds(document.Kind))))
        return "R_ZM_BC.fr3";
    if (document.Scenario == "STPRN_MAGAZYNOWY")
        return WarehouseTemplate(document);
    if (document.Scenario.startsWith("STZTMGZM_ZAMOWIENIE"))
        return HasTwoLines() ? "R_ZM.fr3" : "R_ZM1L.fr3";
    // Both have papers of their own in the usual form.
    if (const QString form = WarehouseTemplate(document);
        (document.Scenario == "STZTMGZM_PZ" || document.Scenario == "STZTMGZM_RW") && form != "R_Mg_CE.fr3")
        return form;
    if (own.contains(document.Scenario))
        return own[document.Scenario];
    if (document.IsCorrection())
        return document.IsExport() ? "R_FVCorrWal.fr3" : HasFullLayout() ? "R_FVCorr.fr3" : "R_FVCorr_1L.fr3";
    if (document.Kind == dkRachunek)
        return "R_RachUpr.fr3";
    if (ofKind.contains(document.Kind))
        return ofKind[document.Kind];
    if (document.IsOrder && document.Scenario != "STZTMGZM_PROFORMA")
        return HasTwoLines() ? "R_ZM.fr3" : "R_ZM1L.fr3";
    return document.IsOfMoney()                      ? "R_KPKW.fr3"
           : KindGroup(document.Kind) == dgWarehouse ? WarehouseTemplate(document)
           : HasFullLayout()                         ? "RFV.fr3"
                                                     : "RFV_1L.fr3";
}

/// The original, and of an invoice also copies and the delivery note.
std::optional<TPrintScenario> TRSTZTMGPresentRep::LoadScenario()
{
    static const QSet<QString> withPrices{"STZTMGZM_FV_DEFAULT", "STZTMGZM_FV_SPEC", "STPRN_RFV_Specyfikacja",
                                          "STZTMGZM_RFV_RR",     "STZTMGZM_RFV_RR2", "STZTMGZM_RFV_KRR"};
    auto described = ReadScenario(Scenario, false);
    const bool hasPrices =
        FDocument.IsOrder ? Scenario.startsWith("STZTMGZM_ZAMOWIENIE") : withPrices.contains(Scenario);
    if (hasPrices && !SeesPricesOf(DocKinds(FDocument.Kind))) // the company's own template would tell them
        described.reset();
    FHasOwnSections = described.has_value();
    if (described) {
        // The delivered layout stands for that of the kind, in the form that the company has chosen.
        for (TPrintSection &section : described->Sections)
            if (section.FileName == "RFV_1L.fr3")
                section.File = section.FileName = BuiltInTemplate(FDocument, DialogOptionA.toString());
        return described;
    }
    if (!MayPrintScenario(Scenario)) // what is for other users is not printed in another way
        return ReadScenario(Scenario);
    if (Scenario == "STPRN_PARAGON") { // the till does it all
        if (PresentMode == pmPrint && !FDocument.IsOrder && HasFiscalReceipt(FDocument.Kind))
            return TPrintScenario{Scenario, FDocument.Title(), {}, {}};
        DBScreenApp->ShowInfo("Paragon fiskalny można tylko wydrukować, i tylko do paragonu lub rachunku.");
        return std::nullopt;
    }
    TPrintScenario scenario{Scenario, FDocument.Title(), {}, {}};
    const auto add = [&](const QString &section, const QString &file, int copies, const char *params) {
        TPrintSection added;
        added.Lp = int(scenario.Sections.size()) + 1;
        added.File = added.FileName = file;
        added.Copies = copies;
        added.Sekcja = section;
        added.Opis = FDocument.Title();
        added.PrintWithPrev = !scenario.Sections.isEmpty();
        added.ShowDialog = true;
        added.Params = TPrintParams("NoStopka=1\n" + QString(params));
        scenario.Sections += added;
    };
    if (FDocument.Kind == 0 && !FDocument.IsOrder && KindOf(GetObjectKeyText()).isEmpty())
        return ReadScenario(Scenario); // about no document: nothing can stand in for its template, and the user is told
    const QString file = BuiltInTemplate(FDocument, DialogOptionA.toString());
    add("ORG", file, 1, "");
    const TDocGroup group = KindGroup(FDocument.Kind);
    if (!FDocument.IsOrder && (group == dgSales || Scenario == "STZTMGZM_RFV_KRR")) { // what the company issues
        add("COPY", file, -1, "");
        if (!FDocument.IsCorrection())
            add("MAG", "R_WZ.fr3", -1, "V_MG=1");
    }
    if (FDocument.Kind == dkWZ)
        add("KP", "R_KPKW.fr3", 0, "");
    return scenario;
}

// A run

/// The receipt may be all that was wanted.
bool TRSTZTMGPresentRep::Execute()
{
    if (Scenario.startsWith("STZTMGZM_NOTA_KOR"))
        return FNotes.Print(SourceShell, Params, PresentMode);
    FRegistered = false;
    const bool done = TRSTZTMGStatements::Execute() || (FRegistered && Collector.Items.empty());
    // What a series shows may be printed once all of it is there.
    const bool isShownWithOthers = PresentMode == pmPreview && Params.IsOn("Seryjna"),
               isPrinted = GetPresentState() == psPrinted && (PresentMode == pmPrint || PresentMode == pmPreview);
    if (done && (isPrinted || isShownWithOthers) && !Collector.Items.empty() && WantsReceipt())
        RegisterSale();
    if (done && GetPresentState() != psPrepared && FDocument.IsOrder && FDocument.Kind == dkOferta) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL zmng_Offer_Sent(?, NULL)", GetObjectKeyText()});
        save.Commit();
    }
    return done;
}

bool TRSTZTMGPresentRep::BuildCollector()
{
    if (FKindOf != GetObjectKeyText())
        ReadKind();
    FDocument.Scenario = Scenario;
    FDocument.Params = Params;
    FDocument.Values["V_ParamB"] = DialogOptionB.toString();
    if (SourceShell && SourceShell->GetFilters() && SourceShell->GetFilters()->Filters.HasActive())
        FDocument.Filter = SourceShell->GetFilterCaption();
    OpenMore();
    if (!TRPresentRepPersist::BuildCollector() || !OpenDocument())
        return false;
    FLanguage.Speak(FDocument.Language());
    return true;
}

void TRSTZTMGPresentRep::FinishPresent()
{
    FLanguage.End();
    FKindOf.clear();
    TRPresentRepPersist::FinishPresent();
}

void TRSTZTMGPresentRep::GetVariable(const QString &name, QVariant &value)
{
    if (name.startsWith(u'<'))
        return;
    TRSTZTMGStatements::GetVariable(name, value);
    const TFRCollectorItem *const item = Collector.GetCurrentItem();
    if (!(item && item->Params.IsOn("NoTranslate")))
        FLanguage.Translate(value);
}

TMail TRSTZTMGPresentRep::NewMail()
{
    const bool inSeries = Params.IsOn("Seryjna"),
               isInvoice = !FDocument.IsOrder && KindGroup(FDocument.Kind) != dgWarehouse;
    const QString contractor = FDocument.Text("KontrGUID");
    TMail mail;
    LoadDocumentMailInfo(mail, FDocument.Text("GUID"), inSeries ? "eFV" : "");
    if (FDocument.Language() != u"pl") {
        QVariant title = FDocument.Title();
        FLanguage.Translate(title);
        mail.Subject = title.toString() + ' ' + FDocument.NumberOf();
        mail.Body.clear(); // what every letter with an enclosure says is in English too
    } else if (!inSeries) {
        mail.Subject = TRPresentRepPersist::NewMail().Subject + ' ' + FDocument.NumberOf();
    }
    mail.AddressSourceKind = isInvoice ? "F" : "K";
    mail.AddressSources = {contractor};
    mail.EInvoice = FDocument.Kind == dkFaktura && !FDocument.IsOrder;
    return mail;
}
