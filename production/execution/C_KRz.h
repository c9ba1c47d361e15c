#pragma once

#include "C_KRzRules.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TSessionTables.h"

inline constexpr char ExecutionCardsRight[] = "Tesmar_KartyRozliczen_NDE", PoolRight[] = "Tesmar_KRz_zmiana_godz_tech",
                      LockRight[] = "EdycjaStatusuBlokadyRozliczenKRZ";

/// The first status that takes no more settlements.
inline constexpr int SettledPosition = 3;

/// The positions of the current card, with what was settled on them as a text.
class TShellKRzPo : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellKRzPo(TClientDataSetBrowseShell *cards);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetMasterCondition() override { return {}; }
};

/// The work-execution cards.
class TShellKRz : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellKRz();

    QString GetMainTableName() override { return "pr_krng"; }

    TShellKRzPo Positions{this};

private:
    void DefineConditions();
};

/// One card. Its header is only read: what changes on it is settled, corrected or locked.
class TShellEKRzNg : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEKRzNg();

    TShellKRzPo Positions{this};

protected:
    TSqlText GetPreOpenSQL() override { return {"CALL pr_kr_Tool('EDIT', ?, '', 0, 'krng', 'GUID', '', '')", FKey}; }
    void BeforeOpenForKey(const QVariant &key) override;

private:
    QVariant FKey;
};

/// Whether pieces and hours are settled, or the pool of technical hours is changed.
enum TKRzSign { ksSettle, ksPool };
/// For single positions, or for the whole card in one row.
enum TKRzLevel { klPositions, klCard };

/// What is about to be settled: a row for each position of a card, filled by the server. The rows are the session's
/// own; saving them books all that was entered, or nothing.
class TShellKRzRozlicz : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellKRzRozlicz();

    /// Number of a card, or id of a card or position. False when there is none. Begins on the first row with work left.
    bool Prepare(const QString &key, TKRzSign sign, TKRzLevel level);
    void GoToFirstOpen();
    QString GetMainTableName() override { return "t_edit_pr_krpo_r"; }

    bool IsLocked() const { return HasRecords() && FieldByName("Status_Lock")->AsInteger() == 1; }
    /// The current row takes settlements.
    bool IsOpen() const;
    /// In the current row, and not those that have followed from its pieces.
    bool AreHoursTyped() const { return FTypedHours.contains(FieldByName("ID")->AsInteger()); }

    /// What was typed was more than there is to settle or to take back, and was cut to that, or other pieces have
    /// brought their own hours: a line for each row, until something else is typed there, it is taken back or it has
    /// been told. Doubtful is what he may put right.
    QString Cuts(bool areDoubtful = false) const;
    void CutsTold() { FCuts.clear(); }
    /// To the first doubtful one, unless its row is hidden; the field in which it was.
    QString GoToCut();
    /// What one press has changed in several rows is one change.
    bool UndoLastChange() override;

    /// It holds for all positions that nothing is entered for yet.
    void DayGiven();
    /// A brigade or work centre. Before anything is entered it is the whole card's, later that of the current row
    /// alone.
    void DoerGiven(const QString &field);

    /// What others have settled of the changed rows since they were read: a line for each.
    QString SettledMeanwhile() const;

    /// All that is left of the current row; false when it takes nothing.
    bool Realizuj100();
    void Realizuj100All(const QVariant &area, const QVariant &workgroup, const QVariant &day);
    /// All hours that are left, whatever pieces were entered.
    bool RealizujReszte();
    void RealizujReszteAll();
    /// Pieces, or what the text stands for (PiecesTyped); false when it stands for nothing.
    bool RealizujByCzas(const QString &text);

protected:
    TSqlText GetPreOpenSQL() override;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    struct TCut
    {
        qint64 Change; // its number
        int ID;
        QString Field, Text;
        bool IsDoubtful;
    };
    QList<TCut> StandingCuts(bool areDoubtful) const;
    void NoteCut(const TField &field, const QString &text, bool isDoubtful = true);
    TSettledPosition Position() const;
    void CheckPart(const QString &text) const;
    void GiveToOthers(const QString &fields);
    void AskAboutGiven(const QString &field, const QString &question, bool isOfOne);
    void PiecesChanged();
    void HoursChanged();
    void BrigadeChosen(const TField &brigade);
    bool Enter(const QString &field, const QVariant &value);

    QString FKey;
    QList<TCut> FCuts;                   // of all values that were typed; what fitted has no text
    QHash<int, TDecimal> FTypedHours;    // of rows
    QHash<QString, QVariantList> FGiven; // days, brigades and work centres that were typed, the last one first
    QString FBrigade, FAreaOfBrigade;    // chosen last
    QHash<int, QString> FAreasLedTo;     // by the brigades of the rows
    TKRzSign FSign = ksSettle;
    TKRzLevel FLevel = klPositions;
    const TSessionTables FSessionTables{"t_edit_pr_krpo_r"};
};

/// The card with that number, or with that id or that of one of its positions; empty when there is none.
QString FindKRzGUID(const QString &id);
/// Asks for the id; nothing when the user gives up. Says so when there is no such card.
std::optional<QString> FindKRzDialog();
/// What was typed there last, once: it may be the id of one of the card's positions.
QString TakeAskedKRzId();
