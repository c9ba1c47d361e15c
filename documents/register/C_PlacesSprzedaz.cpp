#include "C_PlacesSprzedaz.h"

#include "C_Operacje.h"
#include "C_OperacjeCommands.h"
#include "documents/buffer/D_OpngE.h"
#include "documents/buffer/E_OpngE.h"
#include "documents/editors/E_Sprzedaz.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/sources/C_StanInwentaryzacji.h"
#include "documents/values/C_PositionValues.h"
#include "documents/wizard/E_RodzOperDlg.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TDProfile.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"

static const char *const UsesDefaultWarehouse = "Używam domyślny magazyn", *const DefaultWarehouse = "Domyślny magazyn";

TDBPlacesSprzedaz *DBPlacesSprzedaz()
{
    return static_cast<TDBPlacesSprzedaz *>(TPlaces::Place(siSprzedaz));
}

static void LoadSalesPreferences(TUpodobania &preferences)
{
    if (ProfileStore)
        ProfileStore->LoadStored(preferences);
    const QStringList prices{"Cena walutowa i kurs z zamowienia",
                             "Cena walutowa pobierana z zamowienia, ale kurs dzisiejszy",
                             "Cena walutowa zostaje naliczona od poczatku dla tego towaru"};
    preferences.ReadBool(UsesDefaultWarehouse, true);
    preferences.ReadInteger(DefaultWarehouse, 1);
    preferences.ReadBool("Używam domyślnego przepisania cen", true);
    for (const auto &[name, choices] :
         {std::pair{"Dla rozchodu przypisz cenę", prices}, {"Dla przychodu przypisz cenę", prices.first(2)}}) {
        preferences.ReadInteger(name, 1);
        preferences.DefineValue(name, upChoice, choices);
    }
}

TUpodobania &TDBPlacesSprzedaz::Preferences()
{
    constexpr int ofPlaces = 2201;
    if (!FPreferences) {
        FPreferences = std::make_unique<TUpodobania>(ofPlaces, "DBPlacesSprzedaz");
        LoadSalesPreferences(*FPreferences);
    }
    return *FPreferences;
}

void TDBPlacesSprzedaz::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == USERCHANGED && FPreferences) {
        FPreferences->DataSet().EmptyDataSet();
        LoadSalesPreferences(*FPreferences);
    }
    TDBPlaces::Notify(message, p1, p2);
}

// Opening documents

bool TDBPlacesSprzedaz::MayEnter() const
{
    return CheckOperation(roOther, GetLevel(), "Kartoteka_operacji");
}

void TDBPlacesSprzedaz::GoToItem(const QVariant &key)
{
    if (!MayEnter())
        return;
    static_cast<TShellOperacje *>(GetShell())->ShowDocument(key);
    TDBPlaces::GoToItem(key);
}

/// Corrections of one document, returns and revaluations start from others, and the kinds without a name are the
/// program's own.
static QSet<int> KindsNotTypedIn()
{
    QSet<int> kinds{dkZwrot};
    for (const int number : KindsOfGroups(TradeDocGroups))
        if (const TDocKindRec &kind = DocKinds(number);
            kind.Name.isEmpty() || (kind.SubType != dtOrdinary && kind.SubType != dtOther))
            kinds += number;
    return kinds - QSet<int>{dkInwentaryzacja, dkRoznicaDostawy};
}

static bool BeginStockTaking(TDSprzedaz &sale, const TNgTransact &start)
{
    QDate day = QDate::currentDate();
    if (!AskStockTakingDay(day))
        return false;
    TShellStanInwentaryzacji books(start.SourceWarehouse, day, AskCountedGoods());
    return sale.NewDocument(start, &books);
}

/// Begins a stock-taking in the buffer, which the server fills.
static bool BeginStockTaking(TDOpngE &buffer, const TNgTransact &start)
{
    QDate day = QDate::currentDate();
    if (!AskStockTakingDay(day))
        return false;
    const TSqlText goods = AskCountedGoods();
    if (!buffer.NewDocument(start))
        return false;
    buffer.CountStock(day, goods);
    return true;
}

bool TDBPlacesSprzedaz::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &)
{
    return mode != omDelete && MayEnter() && (mode == omNew ? EditNewDocument() : EditStored(KeyOrCurrent(key), mode));
}

void TDBPlacesSprzedaz::ShowChanges(const QString &made)
{
    RefreshChanged(); // later documents may have been valued anew
    if (!made.isEmpty())
        FMade = made, FSource = {};
    if (!made.isEmpty() && GetShell()->IsActive())
        GetShell()->LocateKey(made);
}

/// Keys also come from other records, whose readers need not be in the document's access group.
static bool IsInUsersGroups(const QVariant &key)
{
    if (SqlWork->GetIntegerValue("SELECT " + InUsersGroups("O") + TSqlText(" FROM opng O WHERE GUID = ?", key), 1))
        return true;
    DBScreenApp->ShowWarning("Ten dokument należy do innej grupy dostępu.");
    return false;
}

bool TDBPlacesSprzedaz::EditStored(const QVariant &key, TOpenMode mode)
{
    if (!IsInUsersGroups(key))
        return false;
    if (mode == omEdit && IsEditedInBuffer(key.toString())) {
        TDOpngE buffer;
        const TRecordAccess access = buffer.OpenDocument(key.toString());
        if (access == raRefused)
            return false;
        if (access == raFull)
            return EditBufferedDocument(buffer);
        mode = omOther;
    }
    TDSprzedaz sale;
    return sale.GetDocObject().ActivateByState(mode, key) && EditDocument(sale);
}

/// What she had begun when her program died waits for her. Who has begun another one instead is asked when she comes
/// again.
static bool ChooseAbandoned(QString &document)
{
    static QStringList putOff;
    QStringList abandoned = TDOpngE::AbandonedDocuments();
    abandoned.removeIf([](const QString &guid) { return putOff.contains(guid); });
    if (abandoned.isEmpty())
        return true;
    QStringList choices;
    for (const QString &guid : abandoned)
        choices += "Dokończ: " + TDOpngE::DescribeAbandoned(guid);
    // Letters that name the kind of a new one find no word here, nor do its figures.
    constexpr char16_t joiningHyphen = 0x2011;
    choices.replaceInStrings(" ", QString(QChar::Nbsp)).replaceInStrings("-", QString(QChar(joiningHyphen)));
    choices += {"Zacznij nowy dokument", "Usuń niedokończone i zacznij nowy dokument"};
    const int chosen = DBScreenApp->ChooseRadio("Niedokończone dokumenty", choices, -1);
    if (chosen == abandoned.size() + 1)
        for (const QString &guid : abandoned)
            TShellOpngE::Let("Clear", guid, {}, "1");
    if (chosen == abandoned.size())
        putOff += abandoned;
    document = abandoned.value(chosen);
    return chosen >= 0;
}

bool TDBPlacesSprzedaz::EditNewDocument()
{
    QString abandoned;
    if (!ChooseAbandoned(abandoned))
        return false;
    if (!abandoned.isEmpty()) {
        TDOpngE buffer;
        buffer.IsLeftBehind = true;
        return buffer.OpenDocument(abandoned) == raFull && EditBufferedDocument(buffer);
    }
    TNgTransact start = ProposeNewDocument();
    if (ExecuteRodzajOperacjiDlg(start, TradeDocGroups, {}, KindsNotTypedIn()) < 0 ||
        !ConfirmNewDocument(start.Kind, start.SourceWarehouse, start.TargetWarehouse, *start.Temporary))
        return false;
    if (!start.FromWZ && EditsInBuffer(start.Kind)) {
        TDOpngE buffer;
        if (!(start.Kind == dkInwentaryzacja ? BeginStockTaking(buffer, start) : buffer.NewDocument(start)))
            return false;
        return EditBufferedDocument(buffer);
    }
    TDSprzedaz sale;
    if (!(start.Kind == dkInwentaryzacja ? BeginStockTaking(sale, start) : sale.NewDocument(start)))
        return false;
    return EditDocument(sale);
}

void TDBPlacesSprzedaz::ViewItem(const QVariant &key)
{
    ModifyItem(key, omOther);
}

/// One more of the kind that the user has just made, or is looking at.
TNgTransact TDBPlacesSprzedaz::ProposeNewDocument()
{
    TNgTransact start{.Kind = dkFaktura};
    if (const TClientDataSetBrowseShell &list = *GetShell(); list.HasRecords()) {
        QVariantList like{list["rodzaj"]->Value(), list["zmagazynu"]->Value(), list["domagazynu"]->Value()};
        if (list.KeyValue() == FSource)
            like = SqlWork->GetRowValues({"SELECT rodzaj, zmagazynu, domagazynu FROM opng WHERE GUID = ?", FMade});
        const int source = like.value(1).toInt(), target = like.value(2).toInt();
        start = {.Kind = like.value(0).toInt(),
                 .SourceWarehouse = source ? source : target,
                 .TargetWarehouse = target ? target : source};
    }
    if (Preferences().ReadBool(UsesDefaultWarehouse))
        start.SourceWarehouse = start.TargetWarehouse = Preferences().ReadInteger(DefaultWarehouse);
    return start;
}

// Without a window

bool TDBPlacesSprzedaz::SetTargetWarehouse(const QString &document, int warehouse)
{
    TDSprzedaz sale;
    TINgPoCOMSprzed &header = sale.GetDocObject();
    if (!sale.OpenDocument(document) || header.ReadOnly())
        return false;
    header.SetWarehouse(false, warehouse);
    if (header.Kind().Kind == dkMM)
        header.Set("status", ClosedDocumentStatus);
    return header.ApplyChanges();
}

bool TDBPlacesSprzedaz::CreateReceivableDiscountDocument(const QString &code, bool additionalPay,
                                                         const QString &postingTemplate, QDate day,
                                                         const TDecimal &gross)
{
    constexpr int surcharge = 4, discountOfReceivables = 40; // ways of payment
    const QString key = (additionalPay ? "AG_F_d_" : "AG_F_") + day.toString("yyyy_MM_") + code;
    TDSprzedaz sale;
    TINgPoCOMSprzed &header = sale.GetDocObject();
    if (SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM opng WHERE GUID = ? AND deleted = 0", key}) > 0) {
        DBScreenApp->ShowError("Już isnieje taki dokument!");
        if (!sale.OpenDocument(key))
            return false;
    } else {
        if (!sale.NewDocument({.Kind = dkFaktura,
                               .WzorDekr = postingTemplate,
                               .KontrGUID = SqlWork->GetStringValue(
                                   {"SELECT GUID FROM kontrah WHERE Analityka = ? AND deleted = 0 LIMIT 1", code}),
                               .SourceWarehouse = DSlowniki->ShlMagazyny.GetFirstPrimaryWarehouse("ALL"),
                               .Date = day,
                               .GUID = key}))
            return false;
        header.Set("sposobplatn", additionalPay ? surcharge : discountOfReceivables);
        header.Set("opis", day.toString("MM/yyyy") + (additionalPay ? " dodatkowe wynagrodzenie związane z PPW"
                                                                    : " dyskonto wierzytelności"));
    }
    sale.AddPosition(additionalPay ? "WIERZ.DODA" : "WIERZYT.DY", 1);
    sale.Positions().Set("Rodzaj_Przeliczenia", int(rmGrossValue));
    sale.Positions().Set("wartbrt", gross);
    return header.ApplyChanges();
}

bool MayCreateDocument(int kind)
{
    return CheckKindRight(kind, roNew);
}

bool IssueDocument(const TNgTransact &start, IDocumentSource &source)
{
    CheckWarehouseRights(start.SourceWarehouse, start.TargetWarehouse);
    TDSprzedaz document;
    return document.NewDocument(start, &source) && EditDocument(document);
}
