#pragma once

#include "C_PhoneNumber.h"
#include "framework/data/TDBAppShellModify.h"

/// Whose contacts they are. The server knows them by these letters.
enum TOwnerKind : char { okKontrahent = 'K', okOsoba = 'O' };

/// By the column of `kontakty` that holds the owner's key.
TOwnerKind OwnerKindOfLink(const QString &linkField);

/// The telephones and addresses of a company or a person while they are edited. A card's shell has them as a member:
///
///     TShellEPimExt Kontakty{this, "kontrGUID"}; // or "osobaGUID"
///
/// Changes stay in memory until the card is saved. The server's buffer, of which a connection has one, is filled anew
/// for each reading and each save, so any number of cards can be open.
class TShellEPimExt : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEPimExt(TDBAppShellModify *master, const QString &masterLinkField);
    /// Saved by themselves, under the right to change their owner.
    TShellEPimExt(TOwnerKind kind, const QString &ownerGUID);

    const TOwnerKind OwnerKind;
    QString OwnerGUID() const;
    QString OwnerName() const;
    /// The contractor at whom a person has his business contacts; empty for none.
    QString Employer() const;

    /// Shows one view, at the row where it was left. Record modes: "KK" a company's contacts, "OO" a person's own, "OK"
    /// his business ones; tabs: "PHONE", "INTERNET", "OTHER". Without them all rows are shown.
    void ApplyViewFilter(const QString &recordMode = {}, const QString &mediaTab = {});
    /// Begins a contact like the current row of v_pim_media_examples.
    void AddFromExample(const TDataSet &example);
    void ToggleNewsletter();
    /// Changes not yet saved stay.
    using TDBAppShellModify::RefreshAllRows;

protected:
    TSqlText GetPreOpenSQL() override;
    bool IsOwnRecord() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    void DefineColumns();
    TSqlText Tool(const char *action) const;
    void JoinNumber();
    void RecordModeChanged();
    void MediumChanged();

    const QString FOwnerGUID;
    QString FRecordMode, FMediaTab;
    QHash<QString, QVariant> FViewPositions;
    bool FDeriving = false; // columns are being brought in line with each other
};

/// What `ex_ImgIdx` stands for.
QIcon ContactIcon(int index);
