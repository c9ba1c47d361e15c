#pragma once

#include <QColor>
#include <QObject>

#include "crm/events/C_CommisionKinds.h"
#include "platform/data/TDecimal.h"
#include "shell/start/TModule.h"

class QAction;

/// A kind or sub-kind as the company has it.
struct TKindInfo
{
    TKindKey Key;
    QString Nazwa, Opis, Komentarz;
    int ImageIndex = 0;
    QColor Color = Qt::black;
    TDecimal Duration = TDecimal::FromUnits(5, 1); // hours of a new event
    QString TimeFormat;
    bool IsKontrah = false; // it concerns a contractor
    bool NoParticipateInCalcParent = false, NoCalcChildren = false;
};

/// One choice of what a register shows: a family of kinds, or a single sub-kind.
struct TKindBrowser
{
    int ID; // of a sub-kind: its kind times 1000 plus its number; families have negative ones
    QString Group, Caption;
    int ImageIndex;
    TKindSet Kinds; // none: all
    std::optional<int> SubKind;

    /// For the table "C", or for rows that are there already; empty for all.
    TSqlText Condition(bool ofRows = false) const;
};

/// The kinds of events that the company has (crm_rodzaje), read once.
class TM_CRM : public QObject
{
    Q_OBJECT
public:
    TM_CRM() { Reload(); }
    void Reload();

    /// By kind and sub-kind.
    const QList<TKindInfo> &Kinds() const { return FKinds; }
    QList<TKindInfo> SubKinds(int kind) const;
    /// One that is not there has no name, lasts half an hour and has the picture of its kind.
    TKindInfo Kind(TKindKey key) const;
    QString GetKindName(TKindKey key) const { return Kind(key).Nazwa; }
    TDecimal GetKindDuration(TKindKey key) const { return Kind(key).Duration; }
    int GetKindImageIndex(TKindKey key) const { return Kind(key).ImageIndex; }
    int GetSubkindCount(int kind) const { return std::max(1, int(SubKinds(kind).size())); }

    /// The families, and then the sub-kinds of those kinds; of all without any.
    QList<TKindBrowser> Browsers(const TKindSet &kinds = {}) const;
    /// For a register's menu: "Wszystkie zdarzenia", which is checked, and the sub-kinds of those kinds. Without any,
    /// all browsers.
    QList<QAction *> BuildKindActions(QObject *owner, const TKindSet &kinds,
                                      const std::function<void(const TKindBrowser &)> &chosen) const;
    /// The actions of the status views.
    static QList<QAction *> SetupViewActions(QObject *owner, const std::function<void(TStatusView)> &chosen);

private:
    QList<TKindInfo> FKinds;
};

extern TModule<TM_CRM> M_CRM;
