#include "FR_TOBEdit.h"

#include <QSplitter>
#include <QTabWidget>

#include "D_TOB.h"
#include "FR_TOB.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TypedWork.h"

TFRTOBEdit::TFRTOBEdit(TShellETOB_ &objects, TMode mode)
    : FObjects(objects), FMode(mode),
      FTree(objects,
            mode == withLists   ? tvOutline
            : mode == structure ? tvConstruction
                                : tvTechnology,
            mode == withLists ? TShellETOB_Clone_::noDetails : TShellETOB_Clone_::allKinds)
{
    const char *const storedIds[] = {"FRTOB_TV1", "FRTOB_TV1_Struktura", "FRTOB_TV1_Technologia"};
    TFRTOB *const tree = AddView(storedIds[mode], FTree, mode == technology ? "ParentGUID_tech" : "ParentGUID");
    if (mode != withLists && !objects.ReadOnly())
        tree->SetDragActive([this](const QVariantList &keys, const QVariant &parent) {
            Later(this, [=, this] { Drop(QVariant(keys).toStringList(), parent.toString()); });
        });
    tree->GL()->setProperty(Signs::KeepsOrder,
                            true); // until the window closes: objects and their details are typed by turns
    FSearch = new TFRTOBSearch(objects, [this](const QString &guid) {
        const QPointer<QWidget> clicked = GoneTo();
        const auto isObject = [&](const TFRTOB *view) { return view->isAncestorOf(clicked); };
        if (clicked && std::ranges::any_of(FViews, isObject))
            return; // the one that he clicks is meant
        Later(this, [=, this] {
            if (LocateObject(guid) && !clicked) // else its form knows what takes the clicked field's place
                FMode == withLists ? Q_EMIT Activated() : FocusActive();
        });
    });

    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    if (mode == withLists) {
        auto *const split = new QSplitter;
        split->addWidget(tree);
        split->addWidget(BuildLists());
        split->setChildrenCollapsible(false);
        split->setSizes({3000, 7000});
        column->addWidget(split);
    } else {
        column->addLayout(FTop = new QHBoxLayout);
        FTop->addStretch();
        FTop->addWidget(FSearch);
        column->addWidget(tree, 1);
    }
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setFocusProxy(tree->GL());

    using namespace std::chrono_literals;
    CT.setInterval(300ms);
    CT.callOnTimeout(this, [this] { SyncLists(); });
    connect(FTree.DS(), &TDataSource::DataChange, this, [this] { TreeNodeChanged(); });
    SyncLists();
}

TFRTOBEdit::~TFRTOBEdit()
{
    // Before the rows that they show.
    FTree.DS()->disconnect(this);
    if (FLists)
        FLists->disconnect(this);
    for (TFRTOB *const view : std::as_const(FViews))
        view->GL()->removeEventFilter(this), view->GL()->viewport()->removeEventFilter(this);
    qDeleteAll(FViews);
    delete FSearch;
}

TFRTOB *TFRTOBEdit::AddView(const QString &storedId, TShellETOB_Clone_ &shell, const QString &parentField)
{
    TFRTOB *const view = FViews[&shell] = new TFRTOB(storedId, shell, parentField);
    view->OnRefresh = [this] { FObjects.RefreshRecord(); };
    view->GL()->installEventFilter(this);
    view->GL()->viewport()->installEventFilter(this);
    connect(view->GL(), &QAbstractItemView::doubleClicked, this, &TFRTOBEdit::Activated);
    return view;
}

QWidget *TFRTOBEdit::BuildLists()
{
    FDetails.emplace(FObjects, tvDetails, TShellETOB_Clone_::onlyDetails);
    FOthers.emplace(FObjects, tvOthers, TShellETOB_Clone_::noDetails);
    FLists = new QTabWidget;
    FLists->setDocumentMode(true);
    FLists->addTab(AddView("FRTOB_D1", *FDetails), "Detale");
    FLists->addTab(AddView("FRTOB_O1", *FOthers), "Pozostale obiekty TOB");
    FLists->setCornerWidget(FSearch);
    FViews[&*FDetails]->GL()->SetEmptyText("Brak detali. W elemencie dodaje je klawisz Insert.");
    return FLists;
}

QList<TFRTOB *> TFRTOBEdit::Views() const
{
    return FViews.values();
}

// What the user works on

bool TFRTOBEdit::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::MouseButtonPress && MayLeave && !MayLeave())
        return true;
    if (event->type() == QEvent::FocusIn)
        for (const auto &[shell, view] : FViews.asKeyValueRange())
            if (watched == view->GL())
                TApplication::Safely([this, shell = shell] { SetActive(*shell); });
    if (event->type() == QEvent::KeyPress && watched == FViews[&FTree]->GL() &&
        IsName(*static_cast<QKeyEvent *>(event))) {
        SetActive(FTree);
        Q_EMIT Activated();
        QCoreApplication::sendEvent(window()->focusWidget(), event);
        return true;
    }
    return QWidget::eventFilter(watched, event);
}

/// An object without a symbol gets one: letters typed on it are no search for its neighbour.
bool TFRTOBEdit::IsName(const QKeyEvent &key) const
{
    return FMode == withLists && !FObjects.ReadOnly() && FTree.HasRecords() && FTree["Symbol"]->AsString().isEmpty() &&
           !key.text().isEmpty() && key.text().front().isLetterOrNumber() &&
           !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

void TFRTOBEdit::SetActive(TShellETOB_Clone_ &shell)
{
    if (&shell != FActive)
        FObjects.PostIfEditing();
    SyncLists();
    FActive = shell.HasRecords() ? &shell : &FTree;
    Q_EMIT CurrentChanged();
}

void TFRTOBEdit::TreeNodeChanged()
{
    if (FLists && FTree.GUID() != FListed)
        CT.start(FViews[&FTree]->GL()->hasFocus() ? 300 : 0);
}

void TFRTOBEdit::SyncLists()
{
    CT.stop();
    if (!FLists || std::exchange(FListed, FTree.GUID()) == FTree.GUID())
        return;
    FDetails->SetParentFilter(FListed);
    FOthers->SetParentFilter(FListed);
    const auto below = M_Tesmar().GetChildKindFlags(FTree.DefObj());
    if (below.HasDetails != below.HasOthers)
        FLists->setCurrentIndex(below.HasOthers);
    FActive = &FTree;
    Q_EMIT CurrentChanged();
}

bool TFRTOBEdit::LocateObject(const QString &guid)
{
    FObjects.PostIfEditing();
    if (FTree.LocateKey(guid)) {
        SetActive(FTree);
        return true;
    }
    if (!FLists || !FTree.LocateKey(FObjects.GetDataSet()->Lookup("GUID", guid, "ParentGUID")))
        return false;
    SyncLists();
    if (!FDetails->LocateKey(guid))
        return false;
    FLists->setCurrentIndex(0);
    SetActive(*FDetails);
    return true;
}

void TFRTOBEdit::FocusActive()
{
    FViews[FActive]->GL()->setFocus();
}

QStringList TFRTOBEdit::Alike() const
{
    const TDataSet &rows = *FActive->GetDataSet();
    const TField *const kind = rows["Def_Obj"], *const key = rows["GUID"];
    QStringList objects;
    for (const TDataSetModel::TLine &line : FViews[FActive]->GL()->Model()->Lines())
        if (line.Place >= 0 && rows.ValueAt(line.Place, kind) == kind->Value())
            objects += rows.ValueAt(line.Place, key).toString();
    return objects;
}

void TFRTOBEdit::BeginSearch()
{
    FSearch->Begin();
}

void TFRTOBEdit::AddFilter(QWidget *filter)
{
    FTop->insertWidget(0, filter);
}

std::optional<QString> TFRTOBEdit::NextNew() const
{
    const TDataSet &rows = *FActive->GetDataSet();
    if (rows.UpdateStatus() != usInserted || rows["Symbol"]->AsString().isEmpty())
        return std::nullopt;
    const QStringList alike = Alike();
    const auto found = std::ranges::find_if(alike, [&](const QString &object) {
        return object != FActive->GUID() && rows.Lookup("GUID", object, "Symbol").toString().isEmpty();
    });
    if (found != alike.end())
        return *found;
    const QString next = alike.value(alike.indexOf(FActive->GUID()) + 1); // he mends them one after the other
    for (int row = 0; row < rows.CountSoFar(); ++row)
        if (rows.UpdateStatusAt(row) == usInserted && rows.ValueAt(row, rows["GUID"]) == next)
            return std::nullopt;
    return QString();
}

// Changing the tree

void TFRTOBEdit::AddObjects(int kind, int count)
{
    FObjects.PostIfEditing();
    const bool isBeside = FActive->DefObj() == kind;
    const QString current = FActive->GUID();
    LocateObject(isBeside ? FObjects.AddNodes((*FActive)["ParentGUID"]->AsString(), kind, count, current)
                          : FObjects.AddNodes(current, kind, count));
}

bool TFRTOBEdit::DeleteCurrent()
{
    const TDataSet &rows = *FActive->GetDataSet();
    QStringList doomed;
    for (const int row : FActive->ChosenRows())
        doomed += rows.ValueAt(row, rows["GUID"]).toString();
    const QString next = NextTo(doomed);
    const auto ask = [&] {
        return doomed.size() == 1
                   ? "Czy usunąć ten element?\n\n" + FObjects.ObjectName()
                   : QString("Liczba pozycji do usunięcia: %1.\nCzy usunąć zaznaczone pozycje?").arg(doomed.size());
    };
    if (!std::ranges::all_of(doomed, [this](const QString &guid) { return FObjects.CanDeleteNode(guid); }) ||
        !DBScreenApp->AskYesNo(ask()))
        return false;
    for (const QString &guid : std::as_const(doomed))
        FObjects.DeleteNode(guid);
    FActive->LocateKey(next);
    SetActive(*FActive);
    return true;
}

/// The current object's neighbour that stays, else what they stand below.
QString TFRTOBEdit::NextTo(const QStringList &doomed) const
{
    const TDataSet &rows = *FActive->GetDataSet();
    const TField *const key = rows["GUID"], *const above = rows[FMode == technology ? "ParentGUID_tech" : "ParentGUID"];
    const QString current = FActive->GUID(), parent = above->AsString();
    QString before = parent;
    bool passed = false;
    for (int row = 0; row < rows.RecordCount(); ++row) {
        if (rows.ValueAt(row, above) != parent)
            continue;
        const QString sibling = rows.ValueAt(row, key).toString();
        const bool stays = !doomed.contains(sibling);
        if (passed && stays)
            return sibling;
        passed |= sibling == current;
        if (!passed && stays)
            before = sibling;
    }
    return before;
}

void TFRTOBEdit::Drop(const QStringList &guids, const QString &parentGUID)
{
    if (FMode == technology) {
        for (const QString &guid : guids)
            FObjects.SetTechnologicalParent(guid, parentGUID);
        LocateObject(guids.last());
        return;
    }
    if (!std::ranges::all_of(guids, [&](const QString &guid) { return FObjects.CanStandBelow(guid, parentGUID); }))
        return DBScreenApp->ShowWarning("Detal należy do elementu, element do rysunku, a rysunek do obiektu.");
    enum { copy, move };
    const int how = DBScreenApp->ChooseRadio(guids.size() == 1 ? "Przeciągnięty obiekt"
                                                               : QString("Przeciągnięte obiekty: %1").arg(guids.size()),
                                             {"Skopiuj tutaj", "Przenieś tutaj"});
    QString last = guids.last();
    for (const QString &guid : guids) {
        if (how == move)
            FObjects.MoveNode(guid, parentGUID);
        if (how == copy)
            last = FObjects.CopyNode(guid, parentGUID);
    }
    LocateObject(last);
}
