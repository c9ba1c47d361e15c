#pragma once

#include "crm/events/C_CommisionKinds.h"
#include "framework/data/TClientDataSetBrowseShell.h"

// The lists that the wizard of new events offers. Each stands on what is chosen.

/// Kinds, or the sub-kinds of one, that the user may make.
class TShellKindChoice : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellKindChoice();

    void OpenKinds(const TKindSet &kinds, int proposed);
    /// The one chosen stays when the kind does.
    void OpenSubKinds(int kind);
    TKindKey Kind() const { return {FieldByName("Rodzaj")->AsInteger(), FieldByName("PodRodzaj")->AsInteger()}; }

private:
    void Open(const TSqlText &condition);
};

/// The templates of one kind that the user may use, behind a row for none.
class TShellTemplateChoice : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTemplateChoice();

    void OpenKind(TKindKey kind);
};

/// The user's contractors who have somebody to stand for them ("Osoba"), behind a row for none.
class TShellClientChoice : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellClientChoice();

    /// Stands on that one, also when nobody stands for him yet. False when the user may not see him.
    bool Offer(const QString &contractor);
    /// Takes in whose symbol or name begins with the text, whether anybody stands for them or not.
    void OfferTyped(const QString &text);

protected:
    TSqlText GetDefaultSQL() override;

private:
    QString FAlso, FTyped;
};
