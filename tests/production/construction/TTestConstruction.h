#pragma once

#include "framework/data/SqlWork.h"
#include "production/construction/C_ETOB.h"
#include "support/Decimals.h"
#include "support/TTestBooks.h"
#include "support/TTestMasterdata.h"

/// Tests of the construction: a technologist is logged in. Each ends with the books in order.
class TTestConstruction : public TTestMasterdata
{
protected:
    explicit TTestConstruction(const QString &login = "zcwik") : TTestMasterdata(login) {}
    void TearDown() override { ExpectBooksInOrder(); }

    static QString SubOrder(const QString &number)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM zlec WHERE nr_zlecenia = ?", number});
    }

    /// An object of the sample's hall: sub-order, drawing, element and detail, two digits each.
    static QString Hall(int number) { return QString("{74000000-0000-4000-8000-%1}").arg(number, 12, 10, QChar(u'0')); }

    /// Columns of a saved object with blanks between them; numbers without their last zeros.
    static QString Saved(const QString &guid, const char *columns)
    {
        QStringList texts;
        for (const QVariant &value :
             SqlWork->GetRowValues("SELECT " + TSqlText(columns) + TSqlText(" FROM pr_tob WHERE GUID = ?", guid)))
            texts += value.metaType() == QMetaType::fromType<TDecimal>() ? value.value<TDecimal>().Trimmed().ToString()
                                                                         : value.toString();
        return texts.join(u' ');
    }
};
