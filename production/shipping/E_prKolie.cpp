#include "E_prKolie.h"

#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TViewSearch.h"
#include "production/construction/C_TOBRules.h"
#include "production/technology/FR_WizardRows.h"

TEprKolie::TEprKolie(TShellEKolieNg &parcel)
    : TEData("EprKolie"), FParcel(parcel),
      FObjects(new TFRWizardRows("EprKolie_DoKoliowania", "GUID", parcel.Objects.FieldDefs()))
{
    FObjects->Rows.SetCloneSource(&parcel.Objects);
    FObjects->Rows.GetDataSet()->SetOnFilterRecord([this](TDataSet *object) { return IsShown(*object); });
    FObjects->Rows.GetDataSet()->SetFiltered(true);
    FObjects->GL()->SetEmptyText("Wszystko jest już w koliach");
    FObjects->GL()->setSelectionMode(QAbstractItemView::ExtendedSelection);
    FObjects->OnGetCellParams = [](TCellParams &cell) {
        if ((*cell.Field->DataSet())["IloscDoKoliowania"]->AsDecimal() <= 0)
            cell.Color = Qt::gray;
    };
    FObjects->OnTake([this] {
        AddChosen();
        FByCommand = false;
    });
    for (QObject *const place : {(QObject *)FObjects->GL(), (QObject *)FObjects->GL()->viewport()})
        place->installEventFilter(this);
    FObjects->OnRefresh = [this] { RefreshRecord(); }; // it shows what the card knows
    AddCommands();
}

/// The list asks the window which rows it shows.
TEprKolie::~TEprKolie()
{
    FObjects->Rows.Close();
}

void TEprKolie::AddCommands()
{
    const auto ofObjects = [this] { return CanModify() && !FParcel.IsAdditional(); };
    const auto additional = [this] { return CanModify() && FParcel.IsAdditional(); };
    const auto add = [this](const QString &caption, const QString &key, const QString &icon,
                            const std::function<void()> &execute, const std::function<bool()> &visible) {
        AddAction({.Caption = caption, .Key = key, .Execute = execute, .Icon = icon, .Visible = visible});
    };
    const auto always = [this] { return CanModify(); };
    AddAction({.Caption = "Pokaż zawartość", .Key = "F12", .Execute = [this] {
                   View()->GoTo(FParcel.IsAdditional() ? static_cast<QWidget *>(Tables().last()) : FObjects);
               }});
    add(
        "Dodaj", "F6", "list-add", [this] { AddChosen(); }, ofObjects);
    add(
        "Usuń", "F7", "list-remove", [this] { RemoveChosen(); }, always);
    add(
        "Dodaj zawartość koli dodatkowej ", "F8", "list-add", [this] { AddLine(); }, additional);
    add(
        "Wyczyść kolie", {}, "edit-clear-all", [this] { ClearContent(); }, always);
    add(
        "Szukaj", "F3", "edit-find", [this] { View()->GoTo("Szukaj"); }, ofObjects);
    add(
        "Dodaj nową kolię", {}, "archive-insert", [this] { BeginParcel(ptElements); }, always);
    add(
        "Dodaj nową kolię dodatkową", {}, "archive-insert", [this] { BeginParcel(ptAdditional); }, always);
}

void TEprKolie::Describe(TEditorPages &pages)
{
    const auto ofObjects = [this] { return !FParcel.IsAdditional(); };
    const auto additional = [this] { return FParcel.IsAdditional(); };
    const auto canModify = [this] { return CanModify(); };
    pages.Head = {Control(new TFRZlecInfo(FParcel.OrderGUID())),
                  Text([this] {
                      const QString name = (*this)["opis"]->AsString();
                      return QString("Kolia nr \"%1\"").arg((*this)["Nr_kolii"]->AsString()) +
                             (name.isEmpty() ? "" : ", " + name);
                  }).Heading()};
    pages.Page("  &1 Kolie", Text([this] { return FParcel.IsAdditional() ? "Kolia dodatkowa" : "Kolia"; }),
               Row{Field("Nr_kolii", "Nr kolii:").Width(14), Field("data_utworzenia", "Data utworzenia:").As(ekDate)},
               Field("opis", "Nazwa kolii:").Width(50),
               Row{Shown("Ilosc", "Ilość całk."), Shown("masa_nominalna", "Masa nominalna:"),
                   Field("masa_realna", "Masa realna:").Width(14)},
               Row{Shown("nr_wz", "Nr WZ:"), Shown("nr_tr", "Nr transp.:")}, Field("uwagi", "Uwagi:").Lines(4));

    TFormElement searched =
        Input(FSearched, "Szukaj:").Named("Szukaj").As(ekLookup).Width(24).OnChange([this] { GoToObject(); });
    searched.P.List = {FParcel.Objects.GetDataSet(), "GUID", "Symbol;nr_podzlec;Nazwa"};
    const TChoices shown{{soAll, "wszystko"},
                         {soToPack, "te do koliowania"},
                         {soElements, "wszystkie elementy"},
                         {soElementsToPack, "elementy do koliowania"}};
    pages
        .Page("&2 Zawartość kolii",
              Grid(FParcel.Content.DS(),
                   {Field("nr_podzlec"), Field("Lp"), Field("Rysunek_Symbol"), Field("symbol"), Field("nazwa"),
                    Field("Ile_Tob"), Field("masa_nominalna").ReadOnly(), Field("uwagi")}),
              Row{Button("« Dodaj F6", [this] { AddChosen(); }).Enabled(canModify),
                  Button("F7 Usuń »", [this] { RemoveChosen(); }).Enabled(canModify),
                  Input(FShown, "Po&każ:").Choices(shown).OnChange([this] { ShowObjects(); }), searched},
              Control(FObjects))
        .Visible(ofObjects);
    pages
        .Page("&2 Kolie dodatkowe",
              Grid(FParcel.Content.DS(), {Field("Lp"), Field("uwagi"), Field("Ile_Tob"), Field("masa_nominalna"),
                                          Field("kolia_dodatkowa_zlec"), Field("kolia_dodatkowa_rys")}))
        .Visible(additional);
}

void TEprKolie::PrepareRecord(const QVariant &key, TEditMode mode)
{
    if (FParcel.IsShipped())
        DBScreenApp->ShowWarning("Kolia jest już podpięta do dok. WZ\nDokumentu nie można edytować.");
    TEData::PrepareRecord(key, mode);
}

void TEprKolie::AfterFormShow()
{
    TEData::AfterFormShow();
    Tables().first()->GL()->installEventFilter(this);
    for (TCardTable *const content : Tables())
        content->OnGetCellParams = [this](TCellParams &cell) {
            cell.StrikeOut = !FParcel.IsAdditional() && (*cell.Field->DataSet())["Ile_Tob"]->AsDecimal().IsZero();
        };
}

/// What is being edited is saved first.
void TEprKolie::BeginParcel(TParcelType type)
{
    if (!CloseQuery())
        return;
    const QVariant order = FParcel.OrderGUID();
    FParcel.ParcelType = type;
    FParcel.Context = order;
    FParcel.OpenForKeyWithDetails({}, omNew);
    ShowRights();
    View()->Refresh();
    View()->GoTo("Nr_kolii");
}

// What can be packed

bool TEprKolie::IsShown(const TDataSet &object) const
{
    if (FShown == soAll || (!FSearched.isEmpty() && object["GUID"]->AsString() == FSearched))
        return true;
    const bool isElement = object["Def_Obj"]->AsInteger() == tobElement;
    const bool isLeft = object["IloscDoKoliowania"]->AsDecimal() > 0;
    return (FShown == soToPack || isElement) && (FShown == soElements || isLeft);
}

void TEprKolie::ShowObjects()
{
    ReapplyFilter(FObjects->Rows.GetDataSet());
}

void TEprKolie::GoToObject()
{
    ShowObjects();
    if (FObjects->LocateKey(FSearched))
        FObjects->GL()->setFocus();
}

// What is packed

/// What is packed stands on a page of its own. From another page a command only leads there: nobody packs or unpacks
/// unseen.
TCardTable *TEprKolie::ContentInSight()
{
    TCardTable *const content = Tables()[FParcel.IsAdditional() ? 1 : 0];
    if (content->isVisible())
        return content;
    View()->GoTo(content);
    return nullptr;
}

void TEprKolie::AddChosen()
{
    if (!CanModify() || FParcel.IsAdditional())
        return;
    if (!FObjects->isVisible())
        return View()->GoTo(FObjects);
    TakePieces(false);
    if (!FObjects->IsRowMeant())
        return;
    const QVariantList chosen = FObjects->Rows.ChosenKeys();
    for (const QVariant &object : chosen)
        FParcel.Content.AddObject(object.toString());
    ShowObjects();
    FObjects->GL()->Search().End();
    FObjects->GL()->setFocus();
    FPacked = chosen.size() == 1 ? chosen.first().toString() : QString();
    FByCommand = true;
}

bool TEprKolie::eventFilter(QObject *watched, QEvent *event)
{
    const bool isOfObjects = watched == FObjects->GL() || watched == FObjects->GL()->viewport();
    if (event->type() == QEvent::KeyPress && !Tables().isEmpty() && watched == Tables().first()->GL() &&
        IsForObjects(*static_cast<QKeyEvent *>(event))) {
        FObjects->GL()->setFocus();
        return QCoreApplication::sendEvent(FObjects->GL(), event);
    }
    return (isOfObjects && !FPacked.isEmpty() && CountsPieces(*event)) || TEData::eventFilter(watched, event);
}

/// Who has looked at what is packed, or mended it, types on with the name of the next object, and behind the last one
/// that he has taken out also with a number.
bool TEprKolie::IsForObjects(const QKeyEvent &key) const
{
    const TGridList &content = *Tables().first()->GL();
    const QModelIndex cell = content.currentIndex();
    if (UseOf(key) != kuText || !key.text().front().isLetter())
        return UseOf(key) == kuText && key.text().front().isDigit() && !cell.isValid();
    return !cell.flags().testFlag(Qt::ItemIsEditable) || HoldsNumbers(*content.Model(), cell.column());
}

/// A figure typed behind what was just packed is the number of its pieces. Where another symbol begins with it, too,
/// the next key tells: F6 packs that one, and Enter counts. Who packs by Enter, too, goes on from one number to the
/// next, but behind a name he counts. Until he goes elsewhere another figure takes its place.
bool TEprKolie::CountsPieces(QEvent &event)
{
    const bool isPress = event.type() == QEvent::KeyPress, isKey = isPress || event.type() == QEvent::ShortcutOverride;
    if (!isKey && event.type() != QEvent::MouseButtonPress && event.type() != QEvent::FocusOut)
        return false;
    if (event.type() == QEvent::FocusOut &&
        static_cast<QFocusEvent &>(event).reason() == Qt::ActiveWindowFocusReason) // he comes back from a message
        return false;
    const auto *const key = isKey ? static_cast<const QKeyEvent *>(&event) : nullptr;
    const bool isEnter = key && IsPlainEnter(*key);
    const bool isCommand = key && key->modifiers().testFlag(Qt::ControlModifier); // a save takes them itself
    if (key && (UseOf(*key) == kuModifier || isCommand || (isEnter && !isPress)))
        return false;
    const bool isTakenBack =
        key && (key->key() == Qt::Key_Backspace || (key->key() == Qt::Key_Escape && !FPieces.isEmpty()));
    QString text;
    if (isTakenBack)
        text = key->key() == Qt::Key_Escape ? QString() : FPieces.left(FPieces.size() - 1);
    else if (key && UseOf(*key) == kuText)
        text = FPieces + key->text();
    const TDataSet &objects = *FObjects->Rows.GetDataSet();
    const bool isFigure = ParseNumber(text).has_value();
    bool isSymbol = false;
    for (int row = 0; isFigure && !isSymbol && row < objects.RecordCount(); ++row)
        isSymbol = objects.ValueAt(row, objects["Symbol"]).toString().startsWith(text);
    const auto isName = [this] {
        return !ParseNumber(FParcel.Objects.GetDataSet()->Lookup("GUID", FPacked, "Symbol").toString());
    };
    const bool isSought = isTakenBack ? FIsSought : isSymbol && (FByCommand || isName());
    if (isSought || isTakenBack || (isFigure && !isSymbol)) {
        if (isPress) {
            FPieces = text;
            FIsSought = isSought && !text.isEmpty();
        }
        if (!isSought)
            event.accept(); // Escape is not for the window
        return !isSought;
    }
    bool isCounted = isEnter;
    TApplication::Safely([&] { isCounted = TakePieces(isEnter); });
    if (!isEnter)
        FPacked.clear();
    return isCounted && isEnter;
}

/// The figure that is still being typed. Where it may be a symbol, too, it is one unless something else is said. False
/// when there is none.
bool TEprKolie::TakePieces(bool counts)
{
    counts |= !std::exchange(FIsSought, false);
    const QString pieces = std::exchange(FPieces, {}), packed = FPacked;
    if (pieces.isEmpty() || !counts || !FParcel.Content.Locate("TobGUID", packed))
        return false;
    if (FObjects->GL()->Search().IsOn()) {
        if (*ParseNumber(pieces) > FParcel.Content["Ile_Tob"]->AsDecimal() + FParcel.Objects.FreePieces(packed))
            return false; // it is the other one
        FObjects->LocateKey(packed);
    }
    const auto refused = qScopeGuard([this] { FParcel.Content.CancelIfEditing(); });
    FParcel.Content.EditIfNeeded();
    FParcel.Content["Ile_Tob"]->SetText(pieces);
    FParcel.Content.PostIfEditing();
    ShowObjects();
    return true;
}

bool TEprKolie::HasChanges() const
{
    return !FPieces.isEmpty() || TEData::HasChanges();
}

bool TEprKolie::ApplyUpdates()
{
    TakePieces(true); // a button has no Enter
    return TEData::ApplyUpdates();
}

/// In the parcel, where he has typed its name among the objects.
void TEprKolie::FindTyped()
{
    TGridSearch &search = FObjects->GL()->Search();
    if (FParcel.IsAdditional() || !search.IsOn())
        return;
    const QString typed = search.Typed();
    const bool isThere =
        search.IsLost() ? FParcel.Content.Locate("symbol", typed) : FParcel.Content.Locate("TobGUID", FObjects->Key());
    if (!isThere)
        throw EError(QString("W tej kolii nie ma „%1”.").arg(typed));
    search.End();
}

void TEprKolie::RemoveChosen()
{
    if (TCardTable *const content = CanModify() ? ContentInSight() : nullptr; content && content->CanDelete())
        FindTyped(), content->Delete();
    ShowObjects();
}

void TEprKolie::ClearContent()
{
    if (!FParcel.Content.HasRecords() || !DBScreenApp->AskYesNo("Czy napeno wyczyścić pozycje kolii?", false))
        return;
    while (FParcel.Content.HasRecords() && FParcel.Content.Delete())
        continue;
    ShowObjects();
}

void TEprKolie::AddLine()
{
    ContentInSight();
    Tables()[1]->Add();
}
