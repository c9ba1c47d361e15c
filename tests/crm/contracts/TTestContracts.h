#pragma once

#include "../events/TTestEvents.h"
#include "crm/contracts/C_EKontraktyZlecenia.h"
#include "support/TTestBooks.h"

/// Tests of contracts and orders. Each ends with the books in order.
class TTestContracts : public TTestEvents
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    static QString KeyOf(const QString &number)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM zlec WHERE nr_zlecenia = ?", number});
    }
    static QString OfZlec(const QString &key, const char *column)
    {
        return SqlWork->GetStringValue("SELECT " + TSqlText(column) + TSqlText(" FROM zlec WHERE GUID = ?", key));
    }
    /// "0 biuro, 3 ALL"
    static QString PersonsOf(const QString &key)
    {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(l.poziom, ' ', IFNULL(o.idnuser, l.osoba) ORDER BY l.poziom, o.idnuser SEPARATOR ', "
             "') "
             "FROM crm_usr_links l LEFT JOIN osoby o ON o.GUID = l.osoba WHERE l.commisionGUID = ?",
             key});
    }
    static inline const QString Wielbud = "{20000000-0000-4000-8000-000000000001}";
};
