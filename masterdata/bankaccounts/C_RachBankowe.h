#pragma once

#include "masterdata/dictionaries/C_Slowniki.h"

/// Bank accounts of contractors: of the one whose key is the Context, else of all that the user sees.
class TShlRachBankowe : public TShlSlownik
{
    Q_OBJECT
public:
    TShlRachBankowe();

    /// Documents name the current account and it has been verified: its number and bank stay as they are.
    bool IsSettled() const;
    /// Takes the bank whose sort code stands in the number; false when the register has none.
    bool FindBank();

protected:
    TSqlText PrepareBaseSQL() override;
    void NewRecordHook() override;
    void BeforeDeleteHook() override;
    /// Asks about numbers that other contractors have, and about wrong ones.
    bool CanApply() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    bool Accepts();
    bool SettleOwner();
    QString DoubtAboutNumber() const;
    void TakeOver(const QVariant &account);

    struct TOwnerNote
    {
        QString Text, Former, Present;
    };
    QHash<QString, TOwnerNote> FNotes; // by number; for the log, once it is saved
};

/// Without blanks, and without "PL" before a Polish one.
QString BareAccountNumber(const QString &number);
/// Polish numbers by their check digits; those of other countries are taken as they are.
bool IsAccountNumberValid(const QString &number);
/// The eight digits that name the bank; empty for what is no Polish number.
QString SortCodeOf(const QString &number);
