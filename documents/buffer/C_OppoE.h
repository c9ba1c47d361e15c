#pragma once

#include <QSet>
#include <QTimer>

#include "C_OpngE.h"

/// What belongs to the header in the buffer. A row that is posted lies on the server at once, and everything follows
/// from it there; then it is read again.
class TShellBufferRows : public TShlOperacje
{
    Q_OBJECT
public:
    explicit TShellBufferRows(TShellOpngE &header);

    /// Reads all rows again, and stays on the current one.
    void ReopenKeepGuid();
    /// What was posted and the server does not have yet.
    void Send();

Q_SIGNALS:
    /// The rows show what the server has made of those that were posted.
    void Answered();

protected:
    void AfterAttach() override;
    void ApplyRecord() override { Send(); }
    void AfterPostHook() override;
    /// Has the server work out what follows from the rows written.
    virtual TSqlText Recompute() const;
    /// Reads what the server has made of them, and of the header.
    virtual void ReadAnswer(const QVariantList &keys);

    TShellOpngE &Header;

private:
    /// The row that is being typed goes to the server as it stands: who is interrupted finds it so. What follows from
    /// it waits until it is posted.
    void Keep();

    QTimer FKeepSoon;
    QSet<QString> FKept; // columns of that row
};

/// The positions of the buffer (oppo_e).
class TShellOppoE : public TShellBufferRows
{
    Q_OBJECT
public:
    explicit TShellOppoE(TShellOpngE &header);

    QString GetMainTableName() override { return "oppo_e"; }

    /// The server passes over a better price that hangs on a condition: puts those of all positions to the clerk.
    void AskForPrices();

protected:
    void CreateExtraFields() override;
    void NewRecord() override;
    void BeforePasteHook(QVariantMap &row) override;
    bool CanPost() override;
    void ReadAnswer(const QVariantList &keys) override;

private:
    void FigureTyped(const TField &figure);
    void Reckon();
    void NetPriceTyped(TField *price, const QString &text);
    void DiscountTyped(TField *discount, const QString &text);
    void GrossPriceTyped(TField *price, const QString &text);

    bool FReckons = false;
};

/// The single pieces that positions name (oppo_instancje_e). They are only shown.
class TShellInstancjeE : public TShellBufferRows
{
    Q_OBJECT
public:
    explicit TShellInstancjeE(TShellOpngE &header);

    /// The piece leaves its position, whose quantity falls by one.
    void RemoveCurrent();
};
