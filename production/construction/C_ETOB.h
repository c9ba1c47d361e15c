#pragma once

#include <QTimer>

#include "C_TOB.h"
#include "framework/data/TLocalFilterPersist.h"

class TShellETOB_Clone_;

/// Objects that are being edited: each keeps its own size, mass and names in step with what is typed.
class TShellETOBPersist_ : public TShellTOBPersist_
{
    Q_OBJECT

public:
    /// The mass of one piece of a detail is this, whatever it measures.
    void SetTypedMass(const QString &field, const TDecimal &mass);
    /// Whether somebody has typed a mass, and not only emptied its field, since this was last asked.
    bool TakeMassTyped() { return std::exchange(FIsMassTyped, false); }

protected:
    explicit TShellETOBPersist_(TTobView view);

    void AfterOpenHook() override;
    void BeforePostHook() override;

    /// Writes them as they are: nothing follows from them meanwhile.
    void SetValues(const QVariantMap &values);

private:
    void RecalcQuantities();
    void ApplyAssortment();
    void ReadMaterialNames();
    void FindGoodsCard();

    bool FWriting = false, FIsMassTyped = false;
    QString FGrade;
};

/// The whole tree of a sub-order in its editor. It is changed in memory, through clones, and saved at once. The sums
/// along the tree are only shown here: it is the server that writes them, so two designers can work on one sub-order.
class TShellETOB_ : public TShellETOBPersist_
{
    Q_OBJECT

public:
    TShellETOB_();

    /// That many empty objects of a kind. Details have the material of the one beside which they are added, else of the
    /// last one in their element. The key of the first.
    QString AddNodes(const QString &parentGUID, int kind, int count, const QString &besideGUID = {});
    /// New details are of this one's material.
    void RememberDetailDefaults(const QString &detailGUID);

    /// Whether the kinds allow the one below the other.
    bool CanStandBelow(const QString &guid, const QString &parentGUID) const;
    void MoveNode(const QString &guid, const QString &parentGUID);
    /// With all below it, but without technology. The key of the copy.
    QString CopyNode(const QString &guid, const QString &parentGUID);
    /// Where it is made: below a sub-assembly or another object of its drawing. Raises where it cannot be.
    void SetTechnologicalParent(const QString &guid, const QString &parentGUID);

    /// Tells the user what speaks against it.
    bool CanDeleteNode(const QString &guid);
    /// What was joined in it is free again.
    void DeleteNode(const QString &guid);

    /// Brings the sums up to date; it happens by itself soon after every change.
    void RecalcTree();

    /// Instead of reading the tree again at once.
    std::function<void()> OnRefresh;
    void RefreshRecord() override;
    bool UndoLastChange() override;
    /// As the server has it now.
    void Reread();

protected:
    void BeforeEditEvents() override;
    void AfterOpenHook() override;
    void AddCloneHook(TClientDataSetBrowseShell &clone) override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    QVariant ValueOf(const QString &guid, const char *field) const;
    QStringList KeysWhere(const char *field, const QString &value) const;
    QString LastDetailBelow(const QString &parentGUID) const;
    QString AppendNode(const QString &parentGUID, QVariantMap values);
    void ChangeNode(const QString &guid, const QVariantMap &values);
    void ShowSums(const QList<TTobNode> &nodes, const QList<int> &rows);
    bool AgreesToOddSizes();

    QVariantMap FDetailDefaults;
    QList<QPointer<TClientDataSetBrowseShell>> FViews;
    QTimer FSumming;
    qint64 FSummedChange = 0;
    QStringList FToLookAt;
};

/// Some of the edited objects, under a cursor of their own.
class TShellETOB_Clone_ : public TShellETOBPersist_
{
    Q_OBJECT

public:
    enum TKindMode { allKinds, noDetails, onlyDetails };
    TShellETOB_Clone_(TShellETOB_ &objects, TTobView view, TKindMode mode);

    /// Only those right below that object.
    void SetParentFilter(const QString &parentGUID);
    /// Only that drawing and what is on it; empty for all.
    void SetDrawingFilter(const QString &drawingGUID);

protected:
    void AfterPostHook() override;

private:
    void ApplyCloneFilter(const TSqlText &among);

    TShellETOB_ &FObjects;
    QList<TSqlText> FKinds;
    TLocalFilterPersist FFilter;
};

/// What technologist and foreman must look at after a drawing was changed, without what was known before.
QStringList LinesToLookAt(const QString &caseGUID, const QStringList &known = {});
void ShowLinesToLookAt(QStringList lines);
