#include "R_RWPW.h"

#include "framework/data/SqlWork.h"
#include "framework/props/AmountToWords.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TOwnerApp.h"

static const TSetting<int> PrintsRWPWItself("Wydruki", "Zewnetrzny wydruk RW_PW", 0);

namespace {

class TRRWPW : public TRPresentRepPersist
{
public:
    bool PrintDocument(const QString &document, int mode)
    {
        constexpr int atOnce = 1;
        return PresentObject("RWPW", document, "PrintWithNoDialogs=1", {}, {}, mode == atOnce ? pmPrint : pmPreview);
    }

protected:
    bool ResolveScenario() override { return true; }

    std::optional<TPrintScenario> LoadScenario() override
    {
        TPrintSection section;
        section.File = section.FileName = "R_RWPW.fr3";
        section.Params = TPrintParams("NoStopka=1");
        section.Opis = "Rozchód lub przychód wewnętrzny";
        return TPrintScenario{Scenario, section.Opis, {}, {section}};
    }

    bool OpenPresentData() override
    {
        const QString key = GetObjectKeyText();
        FHeader = &OpenReportData("frDBDataSetHeader", {"SELECT N.*, (SELECT CONCAT(nazwa, ' - ', opis) "
                                                        "FROM operdoc WHERE rodzaj = N.rodzaj) AS DokumentInfo "
                                                        "FROM opng N "
                                                        "WHERE N.GUID = ? AND N.deleted = 0",
                                                        key});
        OpenReportData("frDBDataSetPositions",
                       {"SELECT P.*, P.Jednostka AS JednostkaStr, IFNULL(P.VatStr, (SELECT shortname FROM v_erp_vat "
                        "ORDER BY IdOrder "
                        "LIMIT 1)) AS IdnVatStr FROM v_print_oppo P WHERE P.idnoper = ? ORDER BY P.LP, P.GUID",
                        key});
        return true;
    }

    void GetVariable(const QString &name, QVariant &value) override
    {
        TRPresentRepPersist::GetVariable(name, value);
        const auto text = [this](const char *field) {
            return FHeader && !FHeader->IsEmpty() ? (*FHeader)[field]->AsString() : QString();
        };
        const auto amount = [this](const char *field) {
            return FHeader && !FHeader->IsEmpty() ? (*FHeader)[field]->AsDecimal() : TDecimal();
        };
        if (name == "RodzajDokumentu")
            value = text("DokumentInfo");
        else if (name == "Numer")
            value = text("nrdokmag");
        else if (name == "NazwaFirmy")
            value = OwnerApp.Name;
        else if (name == "AdresFirmy")
            value = OwnerApp.AddressInfo;
        else if (name == "NIPFirmy")
            value = OwnerApp.NIP;
        else if (name == "KontaBankowe")
            value = OwnerApp.Accounts;
        else if (name == "MiejsceiDataWystawienia")
            value = ConcatWithSeparator(OwnerApp.Place, text("datawystaw"), ",  ");
        else if (name == "Uwagi1")
            value = text("uwagi");
        else if (name == "Dotyczy")
            value = text("nrdokfin").isEmpty() ? QString() : "Dotyczy: " + text("nrdokfin");
        else if (name == "Wartosc")
            value = FormatNumber("###,###,###,##0.00", amount("brutto")) + " PLN";
        else if (name == "Slownie")
            value = AmountOnPaper("zł.", amount("brutto"));
    }

private:
    TClientDataSet *FHeader = nullptr;
};

} // namespace

bool WantsRWPW(int kind)
{
    return PrintsRWPWItself() == 1 && (kind == dkRW || kind == dkPW);
}

bool PrintRWPW(const QString &document, int mode)
{
    TRRWPW().PrintDocument(document, mode);
    return false;
}
