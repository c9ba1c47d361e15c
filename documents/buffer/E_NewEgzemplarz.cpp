#include "E_NewEgzemplarz.h"

#include "C_OpngE.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TLookupSql.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

namespace {

enum TCardOrigin { coChosen, coCloned, coNew };
enum TPieceOperation { poNone = -1, poStockTaking = 39, poPurchase = 12, poReceipt = 13 };

const TLookupSql AssetClasses(
    "SELECT GUID, CONCAT(symbol, ' ', nazwa) AS SymbolNazwa FROM st_klasyfikacja_strw ORDER BY SymbolNazwa", "GUID",
    "SymbolNazwa");

TSqlText PieceTools(const char *step, const QVariant &first = "", const QVariant &second = "",
                    const QVariant &third = "", const QVariant &fourth = "")
{
    return {"CALL erp_instancje_tools(?, ?, ?, ?, ?, '')",
            QString("WIZ.create.egzemplarz.") + step,
            first,
            second,
            third,
            fourth};
}

/// The pieces that are being typed, kept for the session until the wizard ends.
class TShellNewPieces : public TFlatCDSShell
{
public:
    explicit TShellNewPieces(const QString &card)
        : TFlatCDSShell("SELECT t.* FROM WIZ_new_egzemplarze t WHERE t.ID_Session = @SYSTEM.Client.Session.GUID"),
          FCard(card)
    {
        KeyFieldName = "guid";
        Permissions |= spDelete;
        FieldDefs() = {Col("kod_kreskowy", "Kod kreskowy", 16),
                       Col("nr_seryjny", "Nr seryjny", 16),
                       Col("nrinwentarz", "Nr inwentarz", 14),
                       Col("nrinwentarzobcy", "Nr inwentarz obcy", 14),
                       Col("uwagi", "Uwagi", 20),
                       Col("Opis", "Opis", 20),
                       Col("datagwarancji", "Data gwarancji").OnSetText(SetPlannedDay),
                       Col("serwis_data", "Data serwisu"),
                       Col("serwis_cykl_dni", "Serwis cykl dni", 8)};
    }

protected:
    void NewRecordHook() override
    {
        TFlatCDSShell::NewRecordHook();
        const QString guid = NewGUIDString();
        const TDataSet &row = *GetDataSet();
        for (const char *const key : {"guid", "ID_WIZ"})
            row[key]->SetValue(guid);
        row["ID_Session"]->SetValue(SqlWork->GetValue("SELECT @SYSTEM.Client.Session.GUID"));
        row["idntowr"]->SetValue(FCard);
    }

private:
    const QString &FCard;
};

class TENewEgzemplarz : public TEWizardPersist
{
public:
    TENewEgzemplarz(const QString &document, const QString &goods)
        : TEWizardPersist("ENewEgzemplarz", "Kreator egzemplarzy"), FDocument(document), FCard(goods)
    {
        SqlWork->ExecSQL(PieceTools("init"));
        FCards.FieldDefs() = {Col("Symbol", "Symbol", 18), Col("Nazwa", "Nazwa", 50)};
        FCards.Reopen();
        FCards.LocateKey(goods);
        FPieces.Reopen();
        for (const auto rows =
                 SqlWork->OpenQuery("SELECT IdnMagazynu, Opis FROM Magazyny WHERE param5 = 'NRZ' ORDER BY IdnMagazynu");
             !rows->Eof(); rows->Next())
            FStores += {(*rows)["IdnMagazynu"]->AsInteger(), (*rows)["Opis"]->AsString()};
        AddCardPages();
        AddPage({.Title = "Lista nowych egzemplarzy",
                 .SubTitle = "Wstaw egzemplarze",
                 .Form = Form{Grid(FPieces.DS()).Lines(14), Button("Dodaj kolejny egzemplarz", [this] { AddPiece(); })},
                 .Next = [this] { return TakePieces(); }});
        addAction(new TActionCore(this, {.Caption = "Dodaj kolejny egzemplarz",
                                         .Key = "F6",
                                         .Execute = [this] { AddPiece(); },
                                         .Enabled = [this] { return CurrentPage() == 2; }}));
        if (document.isEmpty())
            AddPage({.Title = "Operacja",
                     .SubTitle = "Przyjęcie egzemplarzy do narzędziowni",
                     .Form = Form{Input(FOperation, "Stwórz operację ...")
                                      .As(ekList)
                                      .Choices(TChoices{{poStockTaking, "Inwentarzową (inicjowanie stanu)"},
                                                        {poPurchase, "PZ (przyjęcie na stan)"},
                                                        {poReceipt, "PW (przychód wewnetrzny)"},
                                                        {poNone, "Rezygnuję z operacji !"}}),
                                  Input(FStore, "Wybór narzędziowni: ").Choices(FStores)}});
    }

    const QString &Card() const { return FCard; }

protected:
    bool ApplyResult() override
    {
        if (FDocument.isEmpty() && FOperation == poNone)
            return true;
        QVariant supplier = QString("");
        if (FDocument.isEmpty() && FOperation == poPurchase &&
            !TPlaces::Place(siKontrahent)->Choose(supplier, "Wybierz dostawcę"))
            return false;
        Record(supplier);
        return true;
    }

private:
    void AddCardPages()
    {
        AddPage({.Title = "Wybór karty towarowej",
                 .SubTitle = "Wybierz kartę towarową opisującą egzemplarz lub podobną, którą chcesz sklonować, albo "
                             "stwórz całkiem nową",
                 .Form = Form{Column{Input(FOrigin, "Egzemplarz kreuję ...")
                                         .As(ekList)
                                         .Choices(TChoices{{coChosen, "dla wybranej karty towarowej"},
                                                           {coCloned, "dla sklonowanej karty towarowej"},
                                                           {coNew, "dla całkiem nowej karty towarowej"}})},
                              Grid(FCards.DS()).Lines(11).ReadOnly()},
                 .Enabled = [this] { return FMade.isEmpty(); }, // later it would be of another one than it says
                 .Next =
                     [this] {
                         if (FOrigin != coNew && !FCards.HasRecords())
                             throw EError("Nie ma karty towarowej, którą można wybrać.");
                         if (FOrigin == coChosen)
                             FCard = FCards.KeyValueAsString();
                         const QString proposed = FOrigin == coCloned ? FCards["Nazwa"]->AsString() : QString();
                         if (FName == std::exchange(FProposedName, proposed)) // nobody has typed another
                             FName = proposed;
                         return true;
                     }});
        OfferOrigins();
        TFormElement assetClass = Input(FAssetClass, "Klasyfikacja ST ");
        assetClass.P.Edit = ekLookup;
        assetClass.P.List = AssetClasses;
        AddPage(
            {.Title = "Nowa karta",
             .SubTitle = "Podaj podstawowe dane karty",
             .Form =
                 Form{Input(FSymbol, "Symbol").Required().Width(20), Input(FName, "Nazwa").Required().Wide(),
                      Input(FType, "Typ karty").Choices(TChoices{{0, "Towar"}, {1, "Usługa"}, {5, "Środek trwały"}}),
                      Input(FClass, "Klasyfikacja:")
                          .Choices(TChoices{
                              {0, "środek trwały"}, {1, "wyposażenie"}, {2, "składnik"}, {3, "wart. niematerialna"}}),
                      assetClass},
             .Enabled = [this] { return FOrigin != coChosen; },
             .Next = [this] { return MakeCard(); },
             .Works = true});
    }

    /// The choice of origins also has a key, and stands in the menu of the cards.
    void OfferOrigins()
    {
        auto *const cards = findChild<TGridList *>();
        cards->setContextMenuPolicy(Qt::ActionsContextMenu);
        const auto offer = [&](int origin, const char *caption, const char *key) {
            const auto choose = [this, origin] {
                FOrigin = origin;
                for (TFormView *const page : findChildren<TFormView *>())
                    page->Refresh();
            };
            cards->addAction(new TActionCore(
                this,
                {.Caption = caption, .Key = key, .Execute = choose, .Enabled = [this] { return CurrentPage() == 0; }}));
        };
        offer(coChosen, "Kreuj dla wybranej karty", "F3");
        offer(coCloned, "Kreuj dla sklonowanej karty", "F4");
        offer(coNew, "Kreuj dla całkiem nowej karty", "F5");
    }

    /// Only now, so that who gives up leaves no nameless card behind.
    bool MakeCard()
    {
        if (FMade.isEmpty()) {
            const QString card = NewGUIDString();
            TSaveScope save(*SqlWork->GetConnection());
            SqlWork->ExecSQL(FOrigin == coCloned ? PieceTools("clone.karta", card, FCards.KeyValue())
                                                 : PieceTools("create.karta", card, FSymbol, FName));
            save.Commit();
            FMade = card;
        }
        FCard = FMade;
        SqlWork->ExecSQL({"UPDATE TowrNg "
                          "SET symbol = ?, Nazwa = ?, usluga = ?, st_klasyfikacja = ?, st_klasyfikacjaST = ? "
                          "WHERE GUID = ?",
                          FSymbol, FName, FType, FClass, FAssetClass, FCard});
        return true;
    }

    void AddPiece()
    {
        FPieces.PostIfEditing();
        FPieces.Append();
        for (TGridList *const list : findChildren<TGridList *>())
            if (list->isVisible()) {
                list->setFocus(); // typing, or the scanner, goes on there
                list->FocusFieldColumn("kod_kreskowy");
            }
    }

    bool TakePieces()
    {
        FPieces.PostIfEditing();
        if (!FPieces.HasRecords())
            throw EError("Wstaw co najmniej jeden egzemplarz.");
        FPieces.ApplyChanges();
        SqlWork->ExecSQL(PieceTools("after.apply.1"));
        return true;
    }

    void Record(const QVariant &supplier)
    {
        const bool own = FDocument.isEmpty();
        const QString document = own ? NewGUIDString() : FDocument;
        const int store = own ? FStore : 201;
        const QString place = SqlWork->GetStringValue({"SELECT areaGUID FROM Magazyny WHERE IdnMagazynu = ?", store});
        // A failure leaves nothing of an operation that was only begun.
        auto drop = qScopeGuard([&] { TApplication::Safely([&] { TShellOpngE::Let("Clear", document, {}, "1"); }); });
        if (!own)
            drop.dismiss();
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL(
            PieceTools("create.wstaw.do.op_instancje.z.WIZ_new_egzemplarze", document, own ? FOperation : 0, 1, place));
        SqlWork->ExecSQL({"CALL op_instancje_tools('OPER.APPLY', ?, ?, ?, '', '', '', '')", document, supplier, store});
        save.Commit();
    }

    const QString FDocument;
    QString FCard, FMade, FSymbol, FName, FProposedName, FAssetClass;
    int FOrigin = coChosen, FType = 0, FClass = 1, FOperation = poStockTaking, FStore = 201;
    TChoices FStores;
    TFlatCDSShell FCards{PieceTools("select.karta", FCard)};
    TShellNewPieces FPieces{FCard};
};

} // namespace

bool CreateInstances(const QString &document, QString &goods)
{
    TENewEgzemplarz wizard(document, goods);
    if (!wizard.Execute())
        return false;
    goods = wizard.Card();
    return true;
}
