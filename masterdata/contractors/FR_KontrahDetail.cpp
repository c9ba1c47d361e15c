#include "FR_KontrahDetail.h"

#include "C_EKontrah.h"
#include "E_Kontrahent.h"
#include "framework/data/TFieldDefsCollection.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"

namespace {

class TShlOfKontrah : public TClientDataSetBrowseShell
{
public:
    TShlOfKontrah(const TShlEKontrah &contractor, const char *select) : FContractor(contractor), FSelect(select) {}

protected:
    TSqlText GetDefaultSQL() override { return TSqlText(FSelect, QVariantList{FContractor.KeyValueAsString()}); }

private:
    const TShlEKontrah &FContractor;
    const QString FSelect;
};

} // namespace

std::unique_ptr<TClientDataSetBrowseShell> TFRKontrahDetail::RowsOf(TEKontrahent &card, const char *select,
                                                                    const QString &key,
                                                                    const TFieldDefsCollection &columns)
{
    auto rows = std::make_unique<TShlOfKontrah>(card.Contractor(), select);
    rows->SetupShell(kmList, {}, key);
    rows->FieldDefs() = columns;
    return rows;
}

TFRKontrahDetail::TFRKontrahDetail(TEKontrahent &card, const QString &name,
                                   std::unique_ptr<TClientDataSetBrowseShell> rows)
    : Card(card), Rows(std::move(rows)), List(new TFGridList(this)), FBar(new QToolBar)
{
    setObjectName(name);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setFocusProxy(List);
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(FBar);
    column->addWidget(List, 1);
    FBar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    FBar->setIconSize(QSize(1, 1) * style()->pixelMetric(QStyle::PM_SmallIconSize));
    List->SetShell(Rows.get());
    List->GL()->SetReadOnly(true);
    connect(List->GL(), &QAbstractItemView::doubleClicked, this, [this] { Execute(vptEdit); });
    // The card shows another contractor; a new one has his key a moment later.
    connect(card.Contractor().GetDataSet(), &TDataSet::AfterOpen, this, [this] {
        Rows->Close();
        Later(this, [this] { TApplication::Safely([this] { Reload(); }); });
    });
}

TFRKontrahDetail::~TFRKontrahDetail()
{
    delete List; // before its rows
}

QString TFRKontrahDetail::ContractorKey() const
{
    return Card.Contractor().KeyValueAsString();
}

void TFRKontrahDetail::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (!FCommands.isEmpty())
        List->AddMenuActions(std::exchange(FCommands, {}));
    TApplication::Safely([this] { Rows->OpenIfClosed(); });
}

static QVariantList KeysOf(const TClientDataSetBrowseShell &rows)
{
    QList<int> all(rows.IsActive() ? rows.GetDataSet()->RecordCount() : 0);
    std::iota(all.begin(), all.end(), 0);
    return rows.KeysAt(all);
}

void TFRKontrahDetail::Reload(const QVariant &goTo)
{
    if (!isVisible())
        return Rows->Close();
    const QVariantList before = KeysOf(*Rows);
    Rows->CloseReopenKeepPosition();
    QVariantList added = KeysOf(*Rows);
    added.removeIf([&before](const QVariant &key) { return before.contains(key); });
    if (goTo.isValid() || added.size() == 1) // the next command is for it
        Rows->LocateKey(goTo.isValid() ? goTo : added.first());
}

void TFRKontrahDetail::AddCommand(const TCommand &command)
{
    FCommands += new TActionCore(this, command);
    FBar->addAction(FCommands.last());
}

void TFRKontrahDetail::AddCommand(TGUIPresentType type, const QString &caption, const std::function<void()> &execute,
                                  const std::function<bool()> &allowed)
{
    const auto [icon, key] = type == vprNew    ? std::pair("list-add", "Ctrl+N")
                             : type == vptEdit ? std::pair("document-edit", "Ctrl+Enter")
                                               : std::pair("list-remove", "Ctrl+D");
    AddCommand({.Caption = caption,
                .Execute =
                    [=, this] {
                        if (type != vprNew || Card.SaveBeforeDetails())
                            execute();
                    },
                .Icon = icon,
                .Enabled =
                    [=, this] {
                        return Card.CanModify() && (type == vprNew || Rows->HasRecords()) && (!allowed || allowed());
                    }});
    FChanges[type] = static_cast<TActionCore *>(FCommands.last());
    FChanges[type]->setToolTip(FChanges[type]->iconText() + " (" + key + ")");
}

bool TFRKontrahDetail::Offers(TGUIPresentType type) const
{
    TActionCore *const action = FChanges.value(type);
    if (action)
        action->Refresh();
    return action && action->isEnabled();
}

void TFRKontrahDetail::Execute(TGUIPresentType type)
{
    if (Offers(type))
        FChanges[type]->trigger();
}
