#pragma once

#include "framework/data/TLocalFilterPersist.h"
#include "masterdata/dictionaries/F_DBCSlowniki.h"
#include "platform/data/TDataSource.h"

/// The lists of values that people have named themselves. What they are called, and what stands in them, is changed in
/// their card.
class TFSlownPierw : public TFDBCSlowniki
{
    Q_OBJECT
public:
    explicit TFSlownPierw(TShlSlownik &definitions);

    /// Beside the list, the folders that dictionaries are filed in.
    void AddCategories();

    bool GetPresentVisible(TGUIPresentType type) const override;

protected:
    /// It is filed where the user stands.
    void DoNew() override;

private:
    void ShowCategory();

    std::unique_ptr<TClientDataSet> FFolders;
    TDataSource FCategories;
    TLocalFilterPersist FFilter;
    QString FCategory;
};
