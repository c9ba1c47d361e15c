#include "E_TowaryWizard.h"

#include "C_GoodsNames.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/props/IUser.h"
#include "framework/props/TOvraReg.h"
#include "masterdata/assortment/C_Asortyment.h"
#include "masterdata/assortment/FR_Asortyment.h"

TShlAsortymentParam::TShlAsortymentParam()
{
    SetupShell(kmList, "S", "Value");
    FieldDefs() = {Col("Value", "Symbol", 12), Col("DisplayValue", "Nazwa", 50)};
    ShowDictionary({});
}

void TShlAsortymentParam::ShowDictionary(const QString &dictionary)
{
    if (IsActive() && Context == dictionary)
        return;
    Context = dictionary;
    DefaultSQL = {"SELECT S.Value, S.DisplayValue FROM slowniki_pierwotne S WHERE S.Slownik_GUID = ? "
                  "AND S.Slownik_GUID <> '' ORDER BY S.DisplayValue",
                  dictionary};
    Reopen();
}

QString TShlAsortymentParam::Get(const char *field) const
{
    return HasRecords() ? FieldByName(field)->AsString() : QString();
}

namespace {

/// In which way the last card was begun at this workstation.
TOvraReg UsualWay()
{
    return TOvraReg("ETowaryWizard");
}
constexpr char Way[] = "Tryb";

class TETowaryWizard : public TEWizardPersist
{
public:
    /// Without a record it only chooses.
    TETowaryWizard(TClientDataSetBrowseShell *record, const TAsortymentChoice &first);
    ~TETowaryWizard() override { delete FAsortyment; } // before the shells that it shows

    TAsortymentChoice Choice() const;
    bool IsClassic() const { return FMode == gwClassic; }

private:
    bool TakeItem();
    void Propose();
    bool IsSymbolFree() const;
    bool ApplyResult() override;

    TClientDataSetBrowseShell *const FRecord;
    const TAsortymentChoice FFirst;
    TShellAsortymentFolders FFolders;
    TShlAsortymentParam FParamA, FParamB;
    TFRAsortyment *FAsortyment;
    int FMode = gwCreated;
    bool FItemTaken = false; // only then is it known which parameters there are
    QString FSymbol, FItemName, FGrade, FRemark;
    QStringList FProposed;
};

TETowaryWizard::TETowaryWizard(TClientDataSetBrowseShell *record, const TAsortymentChoice &first)
    : TEWizardPersist("ETowaryWizard", "Kreator kart towarowych, usługowych etc..."), FRecord(record), FFirst(first)
{
    FAsortyment = new TFRAsortyment(FFolders);
    FAsortyment->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    FFolders.Reopen();
    const char skips[] = "pominiecie_kreatora_karty_towarowej";
    const bool asks = record && !(User->HasPlace(skips) && User->GetLevel(skips) > 0);
    // A card cannot be put together from an empty catalogue. Who has got used to typing it goes on so when there is
    // one, unless he couldn't choose the other way any more.
    if ((asks && UsualWay().ReadInteger(Way, gwCreated) == gwClassic) ||
        (record && !SqlWork->GetIntegerValue("SELECT EXISTS (SELECT 1 FROM erp_asort_types WHERE IS_Folder = 0)")))
        FMode = gwClassic;
    if (!first.AsortymentGUID.isEmpty())
        FAsortyment->LocateItem(first.AsortymentGUID);

    if (asks)
        AddPage({"Tryb kreowania karty...", "Wybierz opcję",
                 Form{Input(FMode)
                          .Choices(TChoices{{int(gwCreated), "Kreator towarów"}, {int(gwClassic), "Tryb klasyczny"}})
                          .As(ekList)}});
    AddPage({.Title = "Asortyment",
             .SubTitle = "Wybór asortymentu",
             .Form = Form{Control(FAsortyment).Wide()},
             .Enabled = [this] { return !IsClassic(); },
             .Enter = [this] { FItemTaken = false; },
             .Next = [this] { return FItemTaken = TakeItem(); }});
    AddPage({.Title = "Gatunek",
             .SubTitle = "Wybór gatunku",
             .Form = Form{Grid(FParamA.DS()).ReadOnly()},
             .Enabled = [this] { return !IsClassic() && (!FItemTaken || FParamA.HasRecords()); }});
    AddPage({.Title = "Parametr drugi karty towarowej", .Form = Form{Grid(FParamB.DS()).ReadOnly()}, .Enabled = [this] {
                 return !IsClassic() && (!FItemTaken || FParamB.HasRecords());
             }});
    if (record)
        AddPage({.Title = "Pozostałe dane",
                 .SubTitle = "Podaj pozostałe dane",
                 .Form = Form{Input(FSymbol, "Symbol:").Width(24).MaxLength(100).Required(), Text([this] {
                                  return "Pełna nazwa: " + GoodsNameOf({FItemName, FGrade, FRemark});
                              }),
                              Group("Segmenty tworzące nazwę   ",
                                    Input(FItemName, "Asortyment:").Wide().MaxLength(64).Required(),
                                    Input(FGrade, "Gat. stali:").Wide().MaxLength(64),
                                    Input(FRemark, "Opis dodat.:").Wide().MaxLength(100))},
                 .Enabled = [this] { return !IsClassic(); },
                 .Enter = [this] { Propose(); },
                 .Next = [this] { return IsSymbolFree(); }});
    setMinimumSize(fontMetrics().averageCharWidth() * 160, fontMetrics().height() * 30); // for the assortment
}

bool TETowaryWizard::TakeItem()
{
    const TShellEAsortyment &item = FFolders.Items;
    if (!item.HasRecords()) {
        DBScreenApp->ShowWarning(
            "Wybierz pozycję asortymentu. Nowe dodaje się w \"Słowniki | Towary | Typy asortymentu\": \"Edytuj\" otwiera "
            "pozycje grupy.");
        return false;
    }
    FParamA.ShowDictionary(item["ParamA_Slownik_GUID"]->AsString());
    FParamB.ShowDictionary(item["ParamB_Slownik_GUID"]->AsString());
    FParamA.LocateKey(FFirst.ParamA);
    FParamB.LocateKey(FFirst.ParamB);
    return true;
}

TAsortymentChoice TETowaryWizard::Choice() const
{
    return {FFolders.Items.KeyValueAsString(), FParamA.Get("Value"), FParamB.Get("Value"), FParamA.Context.toString(),
            FParamB.Context.toString()};
}

/// What the user typed stays until something else is proposed there.
void TETowaryWizard::Propose()
{
    const TAsortymentChoice choice = Choice();
    const QStringList proposed{GoodsSymbolOf(FFolders.Items["Symbol"]->AsString(), choice.ParamA, choice.ParamB),
                               FFolders.Items["Nazwa"]->AsString(), FParamA.Get("DisplayValue"),
                               FParamB.Get("DisplayValue")};
    QString *const texts[]{&FSymbol, &FItemName, &FGrade, &FRemark};
    for (int i = 0; i < proposed.size(); ++i)
        if (proposed[i] != FProposed.value(i))
            *texts[i] = proposed[i];
    FProposed = proposed;
}

bool TETowaryWizard::IsSymbolFree() const
{
    if (SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM TowrNg WHERE symbol = ?", FSymbol}) == 0)
        return true;
    DBScreenApp->ShowWarning(QString("UWAGA! Istnieje już karta towarowa zawierająca symbol \"%1\"").arg(FSymbol));
    return false;
}

bool TETowaryWizard::ApplyResult()
{
    if (FRecord)
        UsualWay().WriteInteger(Way, FMode);
    if (!FRecord || IsClassic())
        return true;
    const int unit = std::max(FFolders.Items["jednostka"]->AsInteger(), 1); // pieces, unless it has its own
    const TAsortymentChoice choice = Choice();
    // The item's factor is the mass of a metre or square metre; 1 says nothing.
    const TDecimal factor = FFolders.Items["w_teor"]->AsDecimal();
    const bool isMeasured = SqlWork->GetIntegerValue(
        {"SELECT COUNT(*) FROM Jednostki WHERE idn = ? AND EDI_index IN ('MTR', 'MTK')", unit});
    FRecord->EditIfNeeded();
    FRecord->GetDataSet()->SetFieldValues(
        "symbol;Nazwa;nazwa_segment1;nazwa_segment2;nazwa_segment6;jednostka;AsortymentGUID;ParamA;ParamB;waga",
        QVariantList{FSymbol, GoodsNameOf({FItemName, FGrade, FRemark}), FItemName, FGrade, FRemark, unit,
                     choice.AsortymentGUID, choice.ParamA, choice.ParamB,
                     QVariant::fromValue(isMeasured && factor != 1 ? factor : TDecimal())});
    FRecord->Post();
    return FRecord->ApplyChanges();
}

} // namespace

TGoodsWizardResult RunGoodsWizard(TClientDataSetBrowseShell &record)
{
    TETowaryWizard wizard(&record, {});
    return !wizard.Execute() ? gwCancelled : wizard.IsClassic() ? gwClassic : gwCreated;
}

bool ChooseAsortymentForCard(TAsortymentChoice &choice)
{
    TETowaryWizard wizard(nullptr, choice);
    if (!wizard.Execute())
        return false;
    choice = wizard.Choice();
    return true;
}
