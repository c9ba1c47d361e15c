-- Several positions that the customer sees as one. The leading position keeps what is printed for them, and its key is that of the group.
-- Documents and orders read theirs into t_groups; the rest is the same for both.

DELIMITER //

-- What stands on paper: groups, and the positions that are in none.
CREATE OR REPLACE PROCEDURE _Groups_Show()
  SELECT L.GUID, L.grp_GUID, L.idnoper, IF(L.grp_GUID = '', L.towrsymb, L.grp_TowrSymb) AS towrsymb,
         IF(L.grp_GUID = '', L.towrnazwa, L.grp_TowrNazwa) AS towrnazwa, IF(L.grp_GUID = '', L.ilosc, L.grp_Ilosc) AS ilosc,
         J.Nazwa AS JednostkaStr, ROUND(S.in_currency / NULLIF(IF(L.grp_GUID = '', L.ilosc, L.grp_Ilosc), 0), 4) AS cenanetWal,
         S.net AS wartNet, S.gross AS wartBrt, S.in_currency AS WartNetWal, S.gross_in_currency AS WartBrtWal
  FROM t_groups L
    JOIN (SELECT IF(grp_GUID = '', GUID, grp_GUID) AS leader, SUM(wartnet) AS net, SUM(wartbrt) AS gross,
                 SUM(WartnetWal) AS in_currency, SUM(wartbrtWal) AS gross_in_currency
          FROM t_groups GROUP BY leader) S ON S.leader = L.GUID
    LEFT JOIN Jednostki J ON J.idn = IF(L.grp_GUID = '', L.jednostka, L.grp_Jednostka)
  WHERE L.grp_GUID IN ('', L.GUID) ORDER BY L.place //

CREATE OR REPLACE PROCEDURE _Groups_Show_Members()
  SELECT P.GUID, P.grp_GUID, P.idnoper, P.towrsymb, P.towrnazwa, P.ilosc, J.Nazwa AS JednostkaStr, P.CenaNetWalzRab AS cenanetWal,
         P.wartnet AS wartNet, P.wartbrt AS wartBrt, P.WartnetWal AS WartNetWal, P.wartbrtWal AS WartBrtWal, P.nrdokmag, P.data_wz
  FROM t_groups P LEFT JOIN Jednostki J ON J.idn = P.jednostka WHERE P.grp_GUID <> '' ORDER BY P.place //

-- Whoever is in no other group may join, at the same rate of VAT.
CREATE OR REPLACE PROCEDURE _Groups_Begin(p_leader varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_xxpo_grp_n (PRIMARY KEY (guid)) AS
    SELECT GUID AS guid, IF(grp_GUID = '', towrsymb, grp_TowrSymb) AS towrsymb, IF(grp_GUID = '', towrnazwa, grp_TowrNazwa) AS towrnazwa,
           IF(grp_GUID = '', ilosc, grp_Ilosc) AS ilosc, IF(grp_GUID = '', jednostka, grp_Jednostka) AS jednostka
    FROM t_groups WHERE GUID = p_leader;
  CREATE OR REPLACE TEMPORARY TABLE t_xxpo_grp_p (PRIMARY KEY (guid)) AS
    SELECT P.GUID AS guid, CAST(P.GUID = L.GUID OR P.grp_GUID = L.GUID AS int) AS checked, CAST(P.idnvat = L.idnvat AS int) AS OK_idnvat,
           P.towrsymb, P.towrnazwa, P.ilosc AS Ilosc, J.Nazwa AS JednostkaStr, V.shortname AS vatStr, CAST(P.GUID = L.GUID AS int) AS IS_BigBrother,
           P.nrdokmag, P.data_wz
    FROM t_groups L JOIN t_groups P ON P.grp_GUID IN ('', L.GUID)
      LEFT JOIN Jednostki J ON J.idn = P.jednostka LEFT JOIN v_erp_vat V ON V.ID = P.idnvat
    WHERE L.GUID = p_leader;
END //

DELIMITER ;
