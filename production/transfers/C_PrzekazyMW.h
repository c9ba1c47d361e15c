#pragma once

#include "crm/links/C_UserLinks.h"
#include "framework/data/TDBAppShellModify.h"

// Transfers between departments: events with their lines in pr_przesuniecie_mw, which only the server's routines write.

inline constexpr char TransfersRight[] = "Tesmar_PrzekazyMW_NDE";

enum TTransferKind { tkDetails = 4, tkElements = 8, tkMassCorrection = 9 };

/// As a save of its own: DELETE, RESTORE, PRINTED, CONFIRM. A refusal is raised.
void ChangeTransfer(const QString &action, const QString &guid);
/// Transfers were made or changed beside their place: open lists of them read their rows again.
void TransfersChanged();

/// Enter and Tab then lead through the columns that can be filled in.
void LeaveOutReadOnly(TFieldDefsCollection &columns);

/// The transfers of a sub-order, whose key is the Context; without one, all.
class TShellPrzekazyMW : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellPrzekazyMW();
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// The lines of a transfer. What is typed into Ilosc_zmien is added to the pieces of the line.
class TShellPozycjePrzekazuMW : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellPozycjePrzekazuMW(TDBAppShellModify &transfer);

protected:
    void CalcFieldsHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    void CheckChange(const TDecimal &change) const;
    QString ChangedMeanwhile() const;
};

/// One transfer. A correction of masses has no lines but its mass and the reason.
class TShellE_PrzekazyMW : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellE_PrzekazyMW();

    bool IsMassCorrection() const;
    /// Whether the transfer's pieces have been taken over: who wants some back hands them on again.
    bool IsConfirmed() const;
    TShellPozycjePrzekazuMW Lines{*this};

protected:
    bool IsOwnRecord() override { return IsCommisionCreator(KeyValue().toString()); }
    void BeforeOpenDetails() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    void CheckMassIsUnchanged();
};
