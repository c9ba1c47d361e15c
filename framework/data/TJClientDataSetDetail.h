#pragma once

#include <QVariantList>

#include "TJClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TPause.h"

class QWidget;

/// The rows that belong to the current row of another dataset. The parameters of its command take the values of the
/// master's fields of the same names:
///
///     Contacts.SetCommandText("SELECT * FROM kontakty WHERE kontrGUID = :GUID");
///     Contacts.SetMasterDataSource(&Contractors);
///     Contacts.Open();
///
/// It stays open, and empty, while the master has no row. For windows without shells: these have details of their own.
class TJClientDataSetDetail : public TBroxSQLClientDataSet
{
    Q_OBJECT
public:
    Q_INVOKABLE explicit TJClientDataSetDetail(QObject *owner = nullptr);

    void SetMasterDataSource(TDataSource *source);
    /// Builds the statement for the master's row where values alone do not suffice. It gets the command, which stays
    /// as it is; with an empty one the dataset opens only once the master has. The columns are the same every time.
    std::function<void(const TDataSet &master, TSqlText &sql)> OnDetailNeedSQL;
    /// Somebody who scrolls through the master is not held up: only the row he stays on is followed.
    bool UseTimer = false;
    /// Once there is such a view, rows are read only while one of them can be seen.
    void RegisterGridFrame(QWidget *view);

    /// Reads the rows of the master's current row now.
    void RefreshDetail();

protected:
    void OpenCursor() override;
    void DoAfterOpen() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    class TLink : public TDataLink
    {
    public:
        explicit TLink(TJClientDataSetDetail &detail) : FDetail(detail) {}

    private:
        void ActiveChanged() override { FDetail.MasterChanged(); }
        void RecordChanged(TField *) override { FDetail.MasterChanged(); }
        TDataSet *DetailDataSet() const override { return &FDetail; }

        TJClientDataSetDetail &FDetail;
    };

    void MasterChanged();
    void RefreshIfNeeded();
    bool IsHidden() const;
    TSqlText Statement() const;
    bool IsOutdated() const;

    TLink FLink;
    TPause FTimer;
    std::optional<TSqlText> FRead; // the statement of the rows shown; none without a row of the master
    bool FWaitsForMaster = false;  // to be opened
    QList<QWidget *> FViews;
};
