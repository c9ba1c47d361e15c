#pragma once

#include "C_Commisions.h"
#include "masterdata/registers/C_Register.h"

/// A filter of events "C" by the contractor that they are for. Stored filters know it by the alias.
TFilterItem ClientFilter(const QString &alias = "P");
/// The condition for events "C" that are for this contractor.
TSqlText IsForContractor(const QString &contractor);

/// Base of the lists of events: those of its kinds that the user is linked to, with their persons, contractor and sums.
/// It follows what is saved anywhere in the program. A list with a SELECT of its own sets DefaultSQL and FieldDefs, and
/// asks VisibleCommisions or NoTemplates there.
///
/// The open parameter says which of them are shown: see TCommisionView.
class TShlComsPersist : public TShlComsPersist_, public TColumnsOnDemand
{
    Q_OBJECT
public:
    /// Without kinds it shows all.
    explicit TShlComsPersist(const TKindSet &kinds = {rzRequest}, TKindKey defaultKind = {rzRequest});

    const TKindSet &Kinds() const { return FKinds; }
    void SetKinds(const TKindSet &kinds) { FKinds = kinds; }
    /// The kinds of new events made from there.
    virtual TKindSet NewKinds() const { return FKinds.empty() ? AllCommisionKinds() : FKinds; }
    bool HandlesKind(int kind) const { return FKinds.empty() || FKinds.contains(kind); }

    /// Only the events on whose client side this contractor stands; empty for all. In force from the next opening.
    QString KontrGUID;

    /// Marks the current row, and the user's link to it.
    void SetRead(bool read);
    /// Marks all chosen events as read or unread; gives their keys.
    QVariantList SetChosenRead(bool read);
    /// Some of those may not be marked so yet.
    bool CanSetRead(bool read) const;
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

protected:
    /// What the chosen view asks of the status.
    virtual TSqlText StatusCondition(int view) const { return StatusViewCondition(view); }

    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    TSqlText CurrentSQL() override { return PrepareFilteredSQL(PrepareBaseSQL()); }
    TSqlText GetFirstKeysSQL(const QString &order) override;
    void RecordsChanged(int place, const QVariantList &keys) override;
    void CalcFieldsHook() override;

private:
    TKindSet FKinds;
};

/// What the open parameter of a list holds.
struct TCommisionView
{
    enum TViewType { AnyType, Kancelaria, Reklamacja };
    enum TRole { AnyRole, Performer, Responsible };

    int StatusView = svAll;
    int ViewType = AnyType;
    int Role = AnyRole; // of the user

    static TCommisionView Of(int openParam) { return {openParam & 0xFF, openParam >> 8 & 0xF, openParam >> 12 & 0xF}; }
    int OpenParam() const { return StatusView | ViewType << 8 | Role << 12; }
    /// For the table "C"; empty for any type.
    TSqlText TypeCondition() const
    {
        return ViewType == Kancelaria || ViewType == Reklamacja ? TSqlText("C.view_type = ?", ViewType) : TSqlText();
    }
};
