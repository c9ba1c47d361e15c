#pragma once

#include "framework/data/TLocalFilterPersist.h"
#include "framework/props/JPlaces.h"
#include "masterdata/dictionaries/F_DBCSlowniki.h"
#include "platform/data/TDataSource.h"

/// The lists of values that people have named themselves. What they are called, and what stands in them, is changed in
/// their card.
class TFSlownPierw : public TFDBCSlowniki, public IPlacesActor
{
    Q_OBJECT
public:
    explicit TFSlownPierw(TShlSlownik &definitions);

    bool GetPresentVisible(TGUIPresentType type) const override;
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    /// The new record is filed where the user stands.
    void DoNew() override;

private:
    /// Beside the list, the folders that dictionaries are filed in.
    void AddCategories();
    void ReadFolders();
    void ShowCategory();

    std::unique_ptr<TClientDataSet> FFolders;
    TDataSource FCategories;
    TLocalFilterPersist FFilter;
    QString FCategory;
};
