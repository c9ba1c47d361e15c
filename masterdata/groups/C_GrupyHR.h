#pragma once

#include "framework/data/TDBAppShellModify.h"

// A group is a team or a mailing list. It is a row of osoby, so it may stand wherever a person does. The groups by
// which rights are given are none of these.

class TShellGrupyHR : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellGrupyHR();
};

/// The members of the group being edited. One who is removed stays in sight until the group is saved.
class TShellEGrupyOsobHR : public TDBAppShellModify
{
    Q_OBJECT
public:
    enum TRecState { rsLoaded, rsAdded, rsRemoved };

    explicit TShellEGrupyOsobHR(TDBAppShellModify *group);

    TRecState RecState() const { return TRecState(FieldByName("RecState")->AsInteger()); }
    /// Nobody becomes a member twice, and no group its own.
    void AddGroupMembers(const QVariantList &personKeys);
    /// Without a key: the current one.
    void MarkGroupMemberRemoved(const QString &personKey = {});

protected:
    TSqlText GetDefaultSQL() override;
    void ApplyRecord() override;

private:
    void SetRecState(TRecState state);
};

class TShellEGrupyHR : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEGrupyHR();

    TShellEGrupyOsobHR Members{this};

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;
};

/// Makes one of the server's lists of keys anew: "crm_hr_GrupyHr", "crm_hr_GrupyHrKontrah" or "crm_hr_GrupyHrOsoby".
void FillGroupKeyList(const QString &list, const QVariantList &keys);
