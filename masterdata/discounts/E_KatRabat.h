#pragma once

#include "C_KlasyRabatowe.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormDialog.h"

class TDBGridMT;

/// The discount table as a matrix: classes of goods down, classes of contractors across.
class TEKatRabat : public TFormDialog
{
    Q_OBJECT
public:
    explicit TEKatRabat(TShlTabRabat &table);
    ~TEKatRabat() override;

protected:
    bool CanAccept() override;
    void reject() override;

private:
    /// The columns, or the rows.
    struct TSide
    {
        const char *Type, *Table;
        QList<int> Keys = {};
        QStringList Names = {};
    };

    void BuildGrid();
    bool LocateCell(int row, int column);
    void CellEdited(const TField &cell);
    void CopyClass(const TSide &side, const QString &caption);
    int CurrentOf(const TSide &side) const;
    QString CountOf(const TSide &side, const QString &text) const;
    void ShowMembers(const TSide &side, const QString &caption);
    TSqlText MembersOf(const TSide &side) const;

    TShlTabRabat &FTable;
    TClientDataSet FMatrix; // the names of goods' classes, and a column for each class of contractors
    TDataSource FCells{nullptr, &FMatrix};
    TDBGridMT *const FGrid;
    TSide FGoods{"T", "TowrNg"}, FContractors{"K", "kontrah"};
    bool FShowsInfo = false;
};

/// True when it was saved.
bool EditDiscountTable();
