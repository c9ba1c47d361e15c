#include "TFRGridView.h"

#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TRowDrag.h"

/// While the list has the focus, its printouts have the keys that those of the window have otherwise.
class TPrintKeys : public QObject
{
public:
    explicit TPrintKeys(TFRGridView &view) : QObject(&view), FView(view) { view.GL()->installEventFilter(this); }

    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::ShortcutOverride && event->type() != QEvent::KeyPress)
            return false;
        const auto &key = *static_cast<QKeyEvent *>(event);
        const bool previews = key.modifiers() == (Qt::ControlModifier | Qt::ShiftModifier);
        if (key.key() != Qt::Key_P || !(previews || key.modifiers() == Qt::ControlModifier) || !FView.PrintEnabled ||
            !FView.HasData())
            return false;
        event->accept();
        if (event->type() == QEvent::KeyPress)
            TApplication::Safely(
                [&] { FView.PrintDataSet(FView.Title, previews ? pkPreview : pkPrint, FView.SubTitle); });
        return true;
    }

private:
    TFRGridView &FView;
};

TFRGridView::TFRGridView(const QString &storedId, QWidget *owner) : TFGridList(owner), FTitle(new QLabel)
{
    FTitle->hide();
    FTitle->setAutoFillBackground(true);
    FTitle->setBackgroundRole(QPalette::Highlight);
    FTitle->setForegroundRole(QPalette::HighlightedText);
    FTitle->setMargin(fontMetrics().height() / 5);
    QFont bold = FTitle->font();
    bold.setBold(true);
    FTitle->setFont(bold);
    static_cast<QVBoxLayout *>(layout())->insertWidget(0, FTitle);
    GL()->SetOption(dgGroupFooters, true);
    GL()->SetEmptyText(QStringLiteral("<Brak danych>"));
    const auto isPrinted = [this] { return PrintEnabled; };
    const auto print = [&](const char *caption, const char *key, const char *icon, TPrintKind kind) {
        auto *const action = new TActionCore(this, {.Caption = QString::fromUtf8(caption),
                                                    .Execute = [this, kind] { PrintDataSet(Title, kind, SubTitle); },
                                                    .Icon = QString::fromLatin1(icon),
                                                    .Visible = isPrinted,
                                                    .Enabled = [this] { return HasData(); }});
        action->setIconText(action->text());
        action->setText(action->text() + u'\t' + key);
        return action;
    };
    new TPrintKeys(*this);
    const QList<QAction *> output{print("Drukuj zawartość", "Ctrl+P", "document-print", pkPrint),
                                  print("Podgląd zawartości", "Ctrl+Shift+P", "document-print-preview", pkPreview),
                                  ExportMenu()->menuAction()};
    AddMenuActions({new TActionCore(this, {.Caption = "Usuń",
                                           .Execute = [this] { DeleteSelected(); },
                                           .Icon = "edit-delete",
                                           .Visible = [this] { return DeleteEnabled; },
                                           .Enabled = [this] { return CanDelete(); }})});
    AddMenuActions(output);
    AddToolActions(output);
    SetStoredId(storedId);
    LoadLayout();
}

TFRGridView::~TFRGridView()
{
    try {
        if (GetDataSet() && GetDataSet()->Active())
            SaveLayout();
    } catch (const std::exception &) {
        // A layout that could not be kept is no reason to keep a window open.
    }
}

void TFRGridView::SetTitleVisible(bool visible)
{
    FTitle->setVisible(visible);
}

void TFRGridView::SetTitle(const QString &title)
{
    Title = title;
    FTitle->setText(title);
}

QMenu *TFRGridView::ExportMenu()
{
    auto *const formats = new QMenu(QStringLiteral("&Eksportuj dane ..."), this);
    formats->setIcon(QIcon::fromTheme("document-export"));
    const auto add = [&](const char *caption, TExportType type, bool mayBeViewed = false) {
        const auto run = [=, this] {
            if (GL()->BeforeExport)
                GL()->BeforeExport();
            DBExport->RunAs(GL()->RowsToExport(), type, mayBeViewed);
        };
        formats->addAction(new TActionCore(this, {.Caption = QString::fromUtf8(caption),
                                                  .Execute = run,
                                                  .Visible = [] { return DBExport != nullptr; },
                                                  .Enabled = [this] { return HasData(); }}));
    };
    add("do pliku tekstowego TXT", etText);
    add("do pliku HTML", etHTML);
    add("do pliku XML", etXML);
    add("do pliku Excel-a", etExcel);
    add("do pliku Excel-a natywne", etExcel, true);
    return formats;
}

// Table and tree

void TFRGridView::SetTree(const QString &keyField, const QString &parentField)
{
    FKeyField = keyField;
    FParentField = parentField;
    SetViewKind(vkTree);
}

void TFRGridView::SetViewKind(TViewKind kind)
{
    FKind = kind;
    const bool isTree = kind == vkTree;
    GL()->Model()->SetTree(isTree ? FKeyField : QString(), isTree ? FParentField : QString());
}

void TFRGridView::SetEditable(bool editable)
{
    GL()->SetOption(dgEditing, editable);
}

void TFRGridView::SetDragActive(std::function<void(const QVariantList &keys, const QVariant &newParent)> move,
                                bool asks)
{
    new TRowDrag(GL(), [this, move, asks](const QList<int> &rows, int parent) {
        const auto keyAt = [this](int row) { return GetDataSet()->ValueAt(row, GetDataSet()->FieldByName(FKeyField)); };
        const QVariant newParent = parent < 0 ? QVariant() : keyAt(parent);
        QVariantList keys;
        for (const int row : rows)
            keys.append(keyAt(row));
        const QString question = parent < 0 ? QString("Czy przenieść na najwyższy poziom?")
                                            : QString("Czy przenieść pod „%1”?").arg(RowName(parent));
        const QString names = NamesInLines(rows.size(), [&](qsizetype i) { return RowName(rows[i]); });
        if (!asks || DBScreenApp->AskYesNo(question + "\n\n" + names))
            move(keys, newParent);
    });
}

bool TFRGridView::LocateKey(const QVariant &key, bool expand)
{
    const QString field = FKeyField.isEmpty() && Shell() ? Shell()->KeyFieldName : FKeyField;
    if (!HasData() || !GetDataSet()->Locate(field, key))
        return false;
    if (expand)
        GL()->Model()->SetOpen(GL()->currentIndex(), true);
    return true;
}

// Deleting

bool TFRGridView::CanDelete() const
{
    const auto *const list = dynamic_cast<TPersistentDataSetBrowseShell *>(Shell());
    return DeleteEnabled && list && HasData() && (DeleteWithoutFlagField || !list->DeletedFieldName.isEmpty()) &&
           !(BlockDeleteInDeletedView && list->ShowDeleted) && !HasBelowChosen();
}

bool TFRGridView::HasBelowChosen() const
{
    return std::ranges::any_of(Shell()->ChosenRows(), [&rows = *GL()->Model()](int row) {
        return row >= 0 && rows.HasBelow(rows.IndexOf(row)); // none that a filter hides has anything in sight
    });
}

void TFRGridView::DeleteSelected()
{
    const QVariantList records =
        CanDelete() ? AskAboutChosen("Czy chcesz usunąć tę pozycję?", {}, true) : QVariantList();
    if (records.isEmpty())
        return;
    auto *const list = dynamic_cast<TPersistentDataSetBrowseShell *>(Shell());
    list->MarkRowsDeleted(records, true, true);
    list->RefreshChanged();
}
