#include "C_QorvLog.h"

#include "framework/data/JSql.h"
#include "shell/places/SysIds.h"

TSqlText TShellLog::GetDefaultSQL()
{
    return "SELECT L.idn, "
           "IFNULL(IFNULL(CONCAT(U.Imie1, ' ', U.Nazwisko), (SELECT CONCAT(o.Imie1, ' ', o.Nazwisko) FROM osoby o "
           "WHERE o.idnuser = L.useridn AND L.useridn <> '' LIMIT 1)), L.useridn) AS uzytkownik, "
           "L.ip, L.czas, LM.nazwa AS nazwamiejsca, LC.nazwa AS nazwaczynnosci, L.useridn AS USER, "
           "LEFT(IFNULL(NULLIF(L.Info_View, ''), IF(L.compressed, UNCOMPRESS(L.info), L.info)), 255) AS info, "
           "L.GUIDlink, L.pozycja, "
           "L.miejsce AS miejsce, L.czynnosc AS czynnosc, L.osobaguid "
           "FROM `log` L "
           "LEFT JOIN osoby U ON L.osobaguid = U.guid "
           "LEFT JOIN log_miejsca LM ON L.miejsce = LM.idn "
           "LEFT JOIN log_czynnosci LC ON L.czynnosc = LC.idn "
           "ORDER BY L.czas DESC, L.idn DESC";
}

TSqlText TShellLog::PrepareBaseSQL()
{
    TSqlText sql = TClientDataSetBrowseShell::PrepareBaseSQL();
    if (!GUIDLink.isEmpty())
        sql = AddSQLWhere(sql, {"L.GUIDlink = ?", GUIDLink});
    if (ShownBy == siLogOperacji)
        sql = AddSQLWhere(sql, {"miejsce <> ?", int(siPodgladDokumentow)});
    return sql;
}
