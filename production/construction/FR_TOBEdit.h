#pragma once

#include <QWidget>

#include "C_ETOB.h"
#include "platform/forms/TPause.h"

class QBoxLayout;
class QTabWidget;
class TFRTOB;
class TFRTOBSearch;

/// The working area of an editor of the construction: the tree, for a designer also the details and other objects
/// below its current one, and a search.
class TFRTOBEdit : public QWidget
{
    Q_OBJECT

public:
    enum TMode {
        withLists, // the tree without details, and two lists
        structure, // the tree alone; a dragged object is copied or moved
        technology // the tree as it is made; a dragged object is made elsewhere
    };
    TFRTOBEdit(TShellETOB_ &objects, TMode mode);
    ~TFRTOBEdit() override;

    TShellETOB_Clone_ &Tree() { return FTree; }
    /// Only with lists.
    TShellETOB_Clone_ &Details() { return *FDetails; }
    /// The one whose current object the user works on.
    TShellETOB_Clone_ &ActiveShell() { return *FActive; }
    QList<TFRTOB *> Views() const;

    /// Makes it the one that he works on; false when there is no such object.
    bool LocateObject(const QString &guid);
    void FocusActive();
    /// All of the kind that he works on, as he reads them: who types goes on in the same field.
    QStringList Alike() const;
    /// After a new object that has its symbol, another one that nobody has filled in yet, or none: what is typed on is
    /// for no old one. Nothing where another new one stands behind it.
    std::optional<QString> NextNew() const;
    void BeginSearch();
    /// Above a tree without lists, beside the search.
    void AddFilter(QWidget *filter);

    /// False while a field of the current object refuses what was typed: no click leads away from it.
    std::function<bool()> MayLeave;

    /// New ones of a kind: below the current object where they can stand there, else beside it. Then the first of them
    /// is the current one.
    void AddObjects(int kind, int count);
    /// After asking; false when it stays.
    bool DeleteCurrent();
    /// Where the user goes on when these objects, of which one is current, are gone: a neighbour that stays, or the
    /// object above.
    QString NextTo(const QStringList &doomed) const;

Q_SIGNALS:
    /// The user works on another object, or in another list.
    void CurrentChanged();
    /// The user wants to change the current one: by a double click, or having searched for it.
    void Activated();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TFRTOB *AddView(const QString &storedId, TShellETOB_Clone_ &shell, const QString &parentField = {});
    QWidget *BuildLists();
    void TreeNodeChanged();
    void SyncLists();
    void SetActive(TShellETOB_Clone_ &shell);
    bool IsName(const QKeyEvent &key) const;
    void Drop(const QStringList &guids, const QString &parentGUID);

    TShellETOB_ &FObjects;
    const TMode FMode;
    TShellETOB_Clone_ FTree;
    std::optional<TShellETOB_Clone_> FDetails, FOthers;
    TShellETOB_Clone_ *FActive = &FTree;
    QHash<TShellETOB_Clone_ *, TFRTOB *> FViews;
    QTabWidget *FLists = nullptr;
    TFRTOBSearch *FSearch;
    QBoxLayout *FTop = nullptr;
    QString FListed; // the object whose children the lists show
    TPause CT;       // moving fast through the tree fills the lists once
};
