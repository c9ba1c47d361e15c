#include "R_Kontrahent.h"

#include "documents/turnover/C_SalesStatement.h"
#include "framework/data/CheckedRows.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/reports/IApplicationMailSender.h"
#include "masterdata/AccountingYear.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"
#include "reports/print/TPresentAgent.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/start/TOwnerApp.h"

static const TSetting<bool> AsksWhomTheServerMails("", "SerwerMailSenderChoiceEmail", false);

static const char *const SerialLetter = "KONTRAH_SERYJNY";

TModule<TRKontrahentPresentRep> RKontrahentPresentRep{ssModules};

/// The name of that printout is for us alone.
static QString SubjectOfLetter()
{
    const QString own =
        SqlWork->GetStringValue({"SELECT MailSubject FROM rep_scenariusze WHERE GUID = ?", QString(SerialLetter)});
    return own.isEmpty() ? "Pismo od firmy " + OwnerApp.Name : own;
}

TRKontrahentPresentRep::TRKontrahentPresentRep()
{
    TRAutoPresentRep::SetPresenter("KONTRAH", this);
}

bool TRKontrahentPresentRep::PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell,
                                          const QString &params, const QVariant &optionA, const QVariant &optionB,
                                          TPresentMode mode)
{
    if (optionA.typeId() == QMetaType::QVariantList)
        return PresentEach(scenario, optionA.toList(), mode);
    const auto *const list = qobject_cast<TShlKontrah *>(shell);
    if (scenario != SerialLetter || !list)
        return TRPresentRepPersist::PresentShell(scenario, shell, params, optionA, optionB, mode);
    Scenario = scenario;
    DialogOptionA = optionA;
    DialogOptionB = optionB;
    return ChooseScenarioByType("KONTRAH", 0, 0) && PresentEach(QString(Scenario), list->MarkedKeys(), mode);
}

bool TRKontrahentPresentRep::PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params,
                                           const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    if (mode == pmMail && ServerSendsMail() && AsksWhomTheServerMails()) {
        QStringList addresses;
        if (!TDBPlacesKontrahent::ChooseEmailRecipients(addresses, objectKey.toString()))
            return false;
        SetExternalShellText(addresses.join(u','));
    }
    ExternalShell.TableName = "kontrah";
    return TRPresentRepPersist::PresentObject(scenario, objectKey, params, optionA, optionB, mode);
}

TMail TRKontrahentPresentRep::NewMail()
{
    TMail mail = TRPresentRepPersist::NewMail();
    if (Scenario == SerialLetter)
        mail.Subject = FSubject.isEmpty() ? SubjectOfLetter() : FSubject;
    if (!SourceShell) { // what is about one contractor is for him
        mail.AddressSourceKind = "K";
        mail.AddressSources = {GetObjectKeyText()};
    }
    return mail;
}

bool TRKontrahentPresentRep::PresentEach(const QString &scenario, const QVariantList &keys, TPresentMode mode)
{
    if (keys.isEmpty()) {
        DBScreenApp->ShowMessage("Brak zaznaczonych kontrahentów");
        return false;
    }
    const auto forget = qScopeGuard([this] { FSubject.clear(); });
    if (mode == pmMail && scenario == SerialLetter && keys.size() > 1 && !ServerSendsMail()) {
        FSubject = SubjectOfLetter();
        if (!DBScreenApp->EditString(FSubject, "Temat wiadomości:"))
            return false;
    }
    return ::PresentEach(
        keys, mode,
        [](const QVariant &key) {
            return SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", key});
        },
        [&](const QVariant &key, const QString &params) {
            return PresentObject(scenario, key, "WymusScenariusz=1;" + params, {}, {}, mode);
        });
}

bool TRKontrahentPresentRep::CanPresent() const
{
    if (SqlWork->GetIntegerValue(
            TSqlText("SELECT COUNT(*) FROM kontrah K WHERE GUID = ? AND NOT (", GetObjectKeyText()) +
            VisibleContractors() + ")") == 0)
        return true;
    DBScreenApp->ShowWarning(ContractorOfOtherGroup);
    return false;
}

bool TRKontrahentPresentRep::OpenPresentData()
{
    const QString key = GetObjectKeyText();
    FValues = {{"V_DS", "1"}};
    OpenCalls({"frDBKontrahCall1", "frDBKontrahCall2", "frDBKontrahCall3"});
    if (IsScenario("KontrahPresent_KUWH") || IsScenario("KontrahPresent_KUWH_Kont"))
        return OpenTradeTerms();
    if (IsScenario("PRN_KONTRAHKONTAKT"))
        return OpenContactList();
    if (IsScenario("PRN_KARTA_ROZLICZEN_KIEROWCOW"))
        return OpenDriversCard();
    if (IsScenario("KONTR_NALEPKI")) {
        if (!ChooseContractors("Brak zaznaczonych kontrahentów"))
            return false;
        const TSqlText chosen = "FROM t_kontraguid t JOIN kontrah K ON K.GUID = t.GUID "
                                "LEFT JOIN Kraje C ON C.idn_kraju = K.IsoCountryCode "
                                "WHERE CONCAT(K.NazwaMiasta, K.W_NazwaMiasta) ";
        const QString left =
            SqlWork->GetStringValue("SELECT GROUP_CONCAT(K.nazwa ORDER BY t.lp SEPARATOR '\n') " + chosen + "= ''");
        if (!left.isEmpty())
            DBScreenApp->ShowWarning("Nalepek nie dostaną, bo nie mają adresu:\n" + left);
        if (OpenReportData("UniversalOneKontrah",
                           "SELECT K.*, UPPER(C.NAZWA) AS kraj " + chosen + "<> '' ORDER BY t.lp")
                .IsEmpty())
            return false;
    } else if (Scenario.startsWith("PRN_KLATKI")) {
        if (!ChooseContractors("Nie zaznaczono żadnego kontrahenta."))
            return false;
        OpenReportData("frxDBUniversalKontrahOne", {"CALL kelt_pr_klatki(?, '', '', '', '', '')", Scenario});
    } else if (IsScenario("KONTR_OSWIADCZENIE")) {
        OpenReportData("frxDBUniversalOne",
                       {"CALL fr_kelt_kontrah('OSW_SAMOFAKTUROWANIE', ?, ?, '', '', '', '')", key, Scenario});
    } else if (IsScenario("KRaportOdbiorcy") && !OpenAnalysis()) {
        return false;
    }
    return OpenObjects();
}

static bool MaySeeTurnover()
{
    const bool may = User->HasRight("Obroty_Kontrahenta");
    if (!may)
        DBScreenApp->ShowMessage("Brak uprawnienia \"Obroty_Kontrahenta\"");
    return may;
}

bool TRKontrahentPresentRep::OpenObjects()
{
    if ((IsScenario("ObiektyWgKierownikow") || IsScenario("ObiektyProwizjeHandl")) && !MaySeeTurnover())
        return false;
    for (const QString scenario : {"WydrukKartyObiektu", "ObiektyWgKierownikow", "ObiektyProwizjeHandl"})
        if (IsScenario(scenario))
            OpenReportData("frxDBUniversalOne", {"CALL fr_pl_obiekty(?, ?, ?, '', ?, '')", "PLACE_" + scenario,
                                                 GetObjectKeyText(), AccountingYear(), DialogOptionB.toString()});
    return true;
}

bool TRKontrahentPresentRep::ChooseContractors(const QString &whenNone)
{
    if (!SourceShell)
        SqlWork->ExecSQL({"CREATE OR REPLACE TEMPORARY TABLE t_kontraguid AS SELECT 1 AS lp, GUID FROM kontrah "
                          "WHERE GUID = ?",
                          GetObjectKeyText()});
    else if (!CopyCheckedRowsToTempTable(*SourceShell, "t_kontraguid")) {
        DBScreenApp->ShowMessage(whenNone);
        return false;
    }
    return true;
}

/// The media of the contacts of t_kontraguid.
static TSqlText ContactMedia()
{
    return "SELECT * "
           "FROM (SELECT k.*, PIM_PhoneNumber('FMT1', k.adres, k.typ_medium) AS numer, "
           "CONCAT(o.Imiona, ' ', o.Nazwisko) AS osoba, o.stanowisko, "
           "ELT(k.typ_medium + 1, 'telefon', 'faks', 'komórka', 'e-mail', 'WWW') AS medium, "
           "ROW_NUMBER() OVER (PARTITION BY k.kontrGUID ORDER BY o.Nazwisko, k.osobaGUID, k.priorytet DESC, "
           "k.typ_medium) AS lp FROM t_kontraguid t JOIN kontakty k ON k.kontrGUID = t.GUID AND k.nieaktywny = 0 "
           "LEFT JOIN osoby o ON o.GUID = k.osobaGUID WHERE " +
           ReachableHolders("o") + ") media WHERE lp <= 15 ORDER BY kontrGUID, lp";
}

/// The first option is the period of the sales.
bool TRKontrahentPresentRep::OpenAnalysis()
{
    if (!MaySeeTurnover())
        return false;
    const QString key = SourceShell ? SourceShell->KeyValueAsString() : GetObjectKeyText();
    SqlWork->ExecSQL({"CREATE OR REPLACE TEMPORARY TABLE t_kontraguid AS SELECT ? AS GUID", key});
    OpenReportData("FRDSKontrah", AnalysedContractor(key));
    OpenReportData("frxDBUniversalKontrahOne", SalesStatement({.Key = key, .Period = DialogOptionA.toInt()},
                                                              {.Statement = "select_sprzedaz_wg_miesiecznie"}));
    OpenReportData("FRDSRabaty", DiscountsOfContractor(key));
    OpenReportData("frxDBUniversalKontrahTwo", ContactMedia());
    return true;
}

bool TRKontrahentPresentRep::OpenContactList()
{
    QString title = "Kontakty kontrahenta";
    if (!ChooseContractors("Proszę zaznaczyć kontrahentów w kartotece") ||
        (!IsNoDialog() && !DBScreenApp->EditString(title, "Tytuł wydruku:")))
        return false;
    FValues["V_Title"] = title;
    OpenReportData("frxDBUniversalOneKontrah",
                   "SELECT K.* FROM t_kontraguid t JOIN kontrah K ON K.GUID = t.GUID ORDER BY t.lp");
    OpenReportData("frxDBUniversalKontrahTwo", ContactMedia());
    return true;
}

/// The company's own statement, in which #akwizytor# stands for the key of the representative chosen.
bool TRKontrahentPresentRep::OpenDriversCard()
{
    TSectionSQL sql = ReadSectionSQL(ReadScenario(Scenario)->Sections.first().IpsGuid);
    if (sql.Init.size() <= 4) {
        DBScreenApp->ShowMessage("Scenariusz nie posiada definicji bazy danych");
        return false;
    }
    if (!DBPlacesKontrahent()->ChooseAkwizytor(ObjectKey, "Wybierz akwizytora..."))
        return false;
    FValues["V_AkwizytorName"] = DBPlacesKontrahent()->GetDisplayText(ObjectKey);
    return !OpenReportData("frxDBUniversalOne", SectionStatement(sql.Data.replace("#akwizytor#", "[GUID]"))).IsEmpty();
}

void TRKontrahentPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    value = FValues.value(name, value);
}

void TRKontrahentPresentRep::FinishPresent()
{
    ClearExternalShellText();
    TRPresentRepPersist::FinishPresent();
}
