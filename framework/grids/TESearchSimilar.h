#pragma once

#include "framework/data/TFieldDefsCollection.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TPause.h"

class TGridList;
class TSearchText;

/// Finds a record on the server while its text is being typed.
class TESearchSimilar : public TEOkCancelDlg
{
public:
    /// Gives the records that go with a text.
    using TQuery = std::function<TSqlText(const QString &text)>;

    TESearchSimilar(const QString &keyFieldName, const TFieldDefsCollection &columns, const TQuery &query,
                    const QString &firstText);

    /// Texts up to this length are not asked for.
    int MinLength = 2;
    /// The key of the record chosen.
    QVariant Key() const;

protected:
    bool CanAccept() override { return Key().isValid(); }

private:
    void Ask();

    const QString FKeyFieldName;
    const TFieldDefsCollection FColumns;
    const TQuery FQuery;
    std::unique_ptr<TClientDataSet> FRecords;
    TDataSource FSource;
    TGridList *FRows;
    TSearchText *FText;
    TPause FPause;
};

/// True when a record was chosen; its key is given back.
bool ExecuteSearchSimilar(QVariant &key, const QString &keyFieldName, const TFieldDefsCollection &columns,
                          const TESearchSimilar::TQuery &query, const QString &firstText);
