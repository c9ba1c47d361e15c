#pragma once

#include <QIcon>
#include <QObject>

#include <functional>

class QMenu;

/// How a report leaves the program. Stored as numbers.
enum TPrintKind { pkPrint = 1, pkPreview = 2, pkSendMail = 4 };
Q_DECLARE_FLAGS(TPrintKinds, TPrintKind)
Q_DECLARE_OPERATORS_FOR_FLAGS(TPrintKinds)

/// One line of a window's report menu. Lines whose Parent is its number stand in a menu of its own.
struct TReportItem
{
    QString Caption;
    int Number;
    int Parent = -1;
    TPrintKinds Kinds = pkPrint | pkPreview | pkSendMail;
    QString Description;
    bool Default = false;
    bool Visible = true;
};

/// What a window can print, preview and mail.
class TPopupPresenterItems : public QObject
{
    Q_OBJECT
public:
    using QObject::QObject;

    /// Runs a chosen report.
    std::function<void(int number, TPrintKind kind)> OnExecuteItem;
    /// With several reports the user chooses; otherwise the default one runs.
    bool AskWhenSeveral = true;

    void Clear() { FItems.clear(); }
    /// A number that is there already keeps its line; another one can lead the same report out in other ways.
    void AddReport(const TReportItem &item);

    /// Lines that run a report, not those that open a menu.
    int CountVisible(TPrintKind kind) const;
    void FillMenu(TPrintKind kind, QMenu *menu) const;
    /// Runs the only report, the default one, or the one the user chooses; false when there was none to run.
    bool ChooseAndExecute(TPrintKind kind, const QString &windowCaption = {}, const QIcon &icon = {}) const;

private:
    QList<const TReportItem *> Leaves(TPrintKind kind) const;
    bool HasItems(int parent) const;
    void FillLevel(TPrintKind kind, QMenu *menu, int parent) const;

    QList<TReportItem> FItems;
};
