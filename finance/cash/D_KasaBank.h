#pragma once

#include "finance/settlements/C_NgKwota.h"
#include "shell/start/TModule.h"

/// Whose money it is: a cash desk (dgCash), or an own bank account (dgBank).
struct TDesk
{
    TDocGroup Group = dgCash;
    int Number = 0;
    bool operator==(const TDesk &) const = default;
};

/// A report of a desk. Its documents change only while it is open.
struct TRaport
{
    TDesk Desk;
    QString Number;
    QDate Day; // it holds documents from this day on
    bool IsOpen = false;
};

/// A document of a cash desk or a bank account: money that comes (KP, "wpłata") or goes (KW, "wypłata"), or the opening
/// balance of a report.
class TINgPoCOMKasaBank : public TINgPoCOMKwota
{
    Q_OBJECT
public:
    /// New documents belong to this report.
    explicit TINgPoCOMKasaBank(const TRaport &raport = {});

    /// Begins one that brings money or takes it.
    bool NewPayment(bool comes, const QString &contractor, QDate day);

    bool IsCash() const { return FRaport.Desk.Group == dgCash; }
    /// The balance with which a report begins.
    bool IsOpening() const { return Kind().SettlementKind == seNone; }
    const TRaport &Raport() const { return FRaport; }
    /// Whether the amount follows from the report before.
    bool IsCarriedOver() const { return FIsCarriedOver; }
    /// Why the document cannot have its date; empty when it can.
    QString MisplacedDay() const;

protected:
    bool AfterActivate() override;
    void BeforePostHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    bool AcceptsDoubts();
    bool ExceedsCashLimit() const;
    void FollowOpenRaport();
    bool MayUseDesk();
    void NumberRaportWithin(int year);
    void TakeOtherSide();

    TRaport FRaport;
    bool FIsCarriedOver = false;
};

/// A card is about to be saved. Who closes a desk with it is asked when there is money left, or its open report has
/// entries.
bool MayCloseDesk(const TDataSet &card, TDocGroup group);

/// "RK 12/2026" is followed by "RK 13/2026", and by "RK 1/2027" in the next year.
QString NextRaportNumber(const QString &last, int year);

/// Cash desks and own bank accounts, with their reports.
class TDKasaBank : public QObject
{
    Q_OBJECT
public:
    /// The document that the open report begins with; empty while the desk has none.
    QString OpeningOf(const TDesk &desk);
    /// The one that is open; the desk's first is begun if there is none.
    TRaport OpenRaport(const TDesk &desk);
    /// The report for a payment of that day. The cash of a month that is over is counted at its end: the user is asked
    /// whether another report begins.
    TRaport RaportOfDay(const TDesk &desk, QDate day = QDate::currentDate());
    /// The report that a document belongs to.
    TRaport RaportOf(const QString &document);
    /// The number of the one before the open one; empty when that is the desk's first.
    QString RaportBefore(const TRaport &open);
    /// The day of its last document.
    QDate LastDay(const TRaport &raport);
    /// The desk's first, with which it has got no money yet: it may begin on an earlier day, or with what was there.
    bool IsJustBegun(const TRaport &raport);
    TDecimal Balance(const TRaport &raport);
    /// The least that is there at the end of that day or of a later one, were a document of that day and amount.
    TDecimal LowestBalance(const TRaport &raport, QDate from, const QString &document = {}, QDate day = {},
                           const TDecimal &amount = {});
    /// Nobody can hand out what is not there, on any day: what is wrong with a document of that day and amount (below 0
    /// when it takes money). Empty when there is enough, or it makes nothing worse.
    QString CashShortage(const TRaport &raport, const QString &document, QDate day, const TDecimal &amount,
                         const QString &change);
    /// What is hardly meant when another report follows from that day on, as a question; empty when nothing is.
    QString DoubtAboutNext(const TRaport &open, QDate day);
    /// Closes the open report: the next one begins with its balance, and takes along what has a later day.
    void CloseRaportKasowy(const TRaport &open, const QString &nextNumber, QDate nextDay);

    /// Where the user may take money or give it out; a currency leaves only desks that hold it.
    QList<TDesk> AllowedDesks(TDocGroup group, std::optional<int> currency = {});
    /// The only one without a question. False when there is none, which the user is told, or he chose none. Where it
    /// isn't clear which one he means, none is proposed.
    bool ChooseDesk(TDesk &desk, const QString &caption, std::optional<int> currency = {}, bool proposes = true);

    /// One payment for these documents of one payer, whole or up to an amount, to be saved by whoever shows it; null
    /// when the user chose no desk.
    std::unique_ptr<TINgPoCOMKasaBank> BeginPayment(const QStringList &documents, TDocGroup group,
                                                    QDate day = QDate::currentDate(),
                                                    std::optional<TDecimal> atMost = {});
    /// Makes and saves a payment. Its key; empty when the user gave it up.
    QString CreatePayment(const QStringList &documents, TDocGroup group, QDate day = QDate::currentDate(),
                          std::optional<TDecimal> atMost = {});
    /// For a document that is paid at once and not settled yet, of the same day. A correction gives back no more than
    /// was paid too much. What the payer has paid before may be meant for it.
    void CreatePaymentForDocument(const QString &guid);
    /// For a document that was paid at once, in "formerMethod", and is to be paid otherwise now. The user hears of the
    /// payment that is left of that, and may take it back.
    void TakeBackFormerPayment(const QString &guid, int formerMethod);
};

extern TModule<TDKasaBank> DKasaBank;
