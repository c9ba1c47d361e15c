#pragma once

#include "C_VatRows.h"

/// Whether the document's VAT is worked out from its gross sums.
bool VatFromGross(const TDataSet &header);
/// What a dataset of positions adds to a VAT table. The cursor stays.
QList<TVatLine> SumPositions(const TDataSet &positions);
/// The VAT lines of these rows alone, which may be hidden ones.
QList<TVatLine> SumPositions(const TDataSet &positions, const QList<int> &rows);
/// The VAT lines of the rows of a correction, which hold what was before in columns that end in "_Bylo".
QList<TVatLine> SumPositionChanges(const TDataSet &changes);

/// The VAT table of an open document. It follows the positions until somebody types into it, and it alone writes the
/// header's totals and its columns by rate, so that the three cannot disagree.
class TShellVatTable : public TVatRows
{
    Q_OBJECT
public:
    explicit TShellVatTable(QObject *owner = nullptr);

    void AttachVatDataSets(TDataSet *header, TDataSet *positions);
    const TVatTable &Table() const { return FTable; }
    /// A correction that is summed from its changes names them here, and what they change.
    QPointer<TDataSet> ChangesDataSet;
    QList<TVatLine> Corrected;

    /// As the document was saved; empty for a new one.
    void LoadFromHeader();
    /// The table of a saved document stays while its positions do, however it was worked out then. A table that was
    /// typed stays too: of a purchase whose positions have changed since, the user is asked, if he may be.
    void RecalcFromPositions(bool mayAsk = false);
    /// Inside the document's save: a typed table goes into the server's copy of the document.
    void SendRows();
    TSqlText Rows() const;

    void FollowPositionsAgain() override;
    void OfferAllRates(bool offer) override;

protected:
    void AfterPostHook() override;

private:
    TVatTable TableOfPositions() const;
    TVatTable TableOfHeader() const;
    TVatTable InHeadersCurrency(const TVatTable &ofPositions = {}) const;
    void NoteCurrency();
    bool GivesUpTypedTable(const TVatTable &ofPositions) const;
    void SetTable(const TVatTable &table);
    void ShowTable();
    void WriteToHeader();
    bool IsRowShown();

    QPointer<TDataSet> FPositions;
    TVatTable FTable;
    std::optional<TVatTable> FLastOfPositions; // what they gave when the table was saved or typed, or the user answered
    int FCurrency = 0;                         // and the rate, that the table stands in, with this duty
    TDecimal FRate, FDuty;
    bool FOffersAllRates = false;
};
