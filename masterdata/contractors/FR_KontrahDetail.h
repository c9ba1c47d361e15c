#pragma once

#include <QWidget>

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/forms/StandardActions.h"

class TEKontrahent;
class TFGridList;

/// A list on a contractor's card whose records have windows of their own, and are saved by those. It is read when it
/// comes in sight, and nothing is added to it before the contractor himself is saved.
class TFRKontrahDetail : public QWidget
{
    Q_OBJECT
public:
    ~TFRKontrahDetail() override;

    // What the card's keys do: vprNew, vptEdit, vptDelete
    bool Offers(TGUIPresentType type) const;
    void Execute(TGUIPresentType type);

    /// Reads the rows again, now or when they are next in sight.
    void Reload(const QVariant &goTo = {});

protected:
    TFRKontrahDetail(TEKontrahent &card, const QString &name, std::unique_ptr<TClientDataSetBrowseShell> rows);
    /// For a SELECT that has "?" for the contractor's key.
    static std::unique_ptr<TClientDataSetBrowseShell> RowsOf(TEKontrahent &card, const char *select, const QString &key,
                                                             const TFieldDefsCollection &columns);

    /// A button above the list, and an entry of its menu.
    void AddCommand(const TCommand &command);
    /// Adds a command that changes records. All but the one for a new record need a row.
    void AddCommand(TGUIPresentType type, const QString &caption, const std::function<void()> &execute,
                    const std::function<bool()> &allowed = {});
    QString ContractorKey() const;
    void showEvent(QShowEvent *event) override;

    TEKontrahent &Card;
    const std::unique_ptr<TClientDataSetBrowseShell> Rows;
    TFGridList *const List;

private:
    QToolBar *const FBar;
    QMap<TGUIPresentType, TActionCore *> FChanges;
    QList<QAction *> FCommands;
};

// The lists there are. The card owns them through its description.

/// With care, a person who has business contacts stays with the contractor.
TFRKontrahDetail *NewKontrahPersons(TEKontrahent &card, bool withCare);
/// Versions of the agreement on terms of trade.
TFRKontrahDetail *NewKontrahDocuments(TEKontrahent &card);
/// Where he receives goods.
TFRKontrahDetail *NewKontrahLocations(TEKontrahent &card);
TFRKontrahDetail *NewKontrahRelations(TEKontrahent &card);
