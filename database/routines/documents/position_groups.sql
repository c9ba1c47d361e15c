-- Several positions that the customer sees as one. What is printed for them stands in each, so that another one can
-- lead when the first is gone; the key of the leading position is that of the group. The same for all who have
-- positions: "oppo_e" of documents in the buffer, "zmpo" of orders, "oppo" of invoices for delivery notes.

DELIMITER //

-- The column, and the index, by which the positions of a document are found.
CREATE OR REPLACE FUNCTION _Groups_Owner(p_table varchar(10)) RETURNS varchar(12) DETERMINISTIC NO SQL
  RETURN CASE p_table WHEN 'oppo_e' THEN 'idnoper' WHEN 'zmpo' THEN 'IdnNG' ELSE 'idnoperfin' END //

-- "# SET grp_GUID = '' WHERE @ = ?" for each of them.
CREATE OR REPLACE FUNCTION _Groups_Update(p_table varchar(10), p_rest text) RETURNS text DETERMINISTIC NO SQL
  RETURN CONCAT('UPDATE ', p_table, ' P FORCE INDEX (', _Groups_Owner(p_table), ') ',
                REPLACE(p_rest, '@', CONCAT('P.', _Groups_Owner(p_table)))) //

-- What stands on paper: groups, and the positions that are in none.
CREATE OR REPLACE PROCEDURE _Groups_Show()
  SELECT L.GUID, L.grp_GUID, L.idnoper, IF(L.grp_GUID = '', L.towrsymb, L.grp_TowrSymb) AS towrsymb,
         IF(L.grp_GUID = '', L.towrnazwa, L.grp_TowrNazwa) AS towrnazwa,
         IF(L.grp_GUID = '', L.ilosc, L.grp_Ilosc) AS ilosc,
         J.Nazwa AS JednostkaStr,
         ROUND(S.in_currency / NULLIF(IF(L.grp_GUID = '', L.ilosc, L.grp_Ilosc), 0), 4) AS cenanetWal,
         S.net AS wartNet, S.gross AS wartBrt, S.in_currency AS WartNetWal, S.gross_in_currency AS WartBrtWal
  FROM t_groups L
    JOIN (SELECT IF(grp_GUID = '', GUID, grp_GUID) AS leader, SUM(wartnet) AS net, SUM(wartbrt) AS gross,
                 SUM(WartnetWal) AS in_currency, SUM(wartbrtWal) AS gross_in_currency
          FROM t_groups GROUP BY leader) S ON S.leader = L.GUID
    LEFT JOIN Jednostki J ON J.idn = IF(L.grp_GUID = '', L.jednostka, L.grp_Jednostka)
  WHERE L.grp_GUID IN ('', L.GUID) ORDER BY L.place //

CREATE OR REPLACE PROCEDURE _Groups_Show_Members()
  SELECT P.GUID, P.grp_GUID, P.idnoper, P.towrsymb, P.towrnazwa, P.ilosc, J.Nazwa AS JednostkaStr,
         P.CenaNetWalzRab AS cenanetWal,
         P.wartnet AS wartNet, P.wartbrt AS wartBrt, P.WartnetWal AS WartNetWal, P.wartbrtWal AS WartBrtWal, P.nrdokmag,
         P.data_wz
  FROM t_groups P LEFT JOIN Jednostki J ON J.idn = P.jednostka WHERE P.grp_GUID <> '' ORDER BY P.place //

-- Whoever is in no other group may join, at the same rate of VAT.
CREATE OR REPLACE PROCEDURE _Groups_Begin(p_leader varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_xxpo_grp_n (PRIMARY KEY (guid)) AS
    SELECT GUID AS guid, IF(grp_GUID = '', towrsymb, grp_TowrSymb) AS towrsymb,
           IF(grp_GUID = '', towrnazwa, grp_TowrNazwa) AS towrnazwa,
           IF(grp_GUID = '', ilosc, grp_Ilosc) AS ilosc, IF(grp_GUID = '', jednostka, grp_Jednostka) AS jednostka
    FROM t_groups WHERE GUID = p_leader;
  CREATE OR REPLACE TEMPORARY TABLE t_xxpo_grp_p (PRIMARY KEY (guid)) AS
    SELECT P.GUID AS guid, CAST(P.GUID = L.GUID OR P.grp_GUID = L.GUID AS int) AS checked,
           CAST(P.idnvat = L.idnvat AS int) AS OK_idnvat,
           P.towrsymb, P.towrnazwa, P.ilosc AS Ilosc, J.Nazwa AS JednostkaStr, V.shortname AS vatStr,
           CAST(P.GUID = L.GUID AS int) AS IS_BigBrother,
           P.nrdokmag, P.data_wz
    FROM t_groups L JOIN t_groups P ON P.grp_GUID IN ('', L.GUID)
      LEFT JOIN Jednostki J ON J.idn = P.jednostka LEFT JOIN v_erp_vat V ON V.ID = P.idnvat
    WHERE L.GUID = p_leader;
END //

CREATE OR REPLACE PROCEDURE _Groups_Dissolve(p_table varchar(10), p_document varchar(38), p_group varchar(38))
BEGIN
  DECLARE v_statement text DEFAULT _Groups_Update(p_table,
    'SET grp_GUID = '''', grp_TowrSymb = '''', grp_TowrNazwa = '''', grp_Ilosc = 0, grp_Jednostka = 0 WHERE @ = ? AND grp_GUID = ? AND grp_GUID <> ''''');
  EXECUTE IMMEDIATE v_statement USING p_document, p_group;
END //

CREATE OR REPLACE PROCEDURE _Groups_Apply(p_table varchar(10), p_document varchar(38), p_leader varchar(38))
BEGIN
  DECLARE v_statement text DEFAULT _Groups_Update(p_table, 'STRAIGHT_JOIN t_xxpo_grp_p G ON G.guid = P.GUID STRAIGHT_JOIN t_xxpo_grp_n N
    SET P.grp_GUID = N.guid, P.grp_TowrSymb = N.towrsymb, P.grp_TowrNazwa = N.towrnazwa, P.grp_Ilosc = N.ilosc, P.grp_Jednostka = N.jednostka
    WHERE @ = ? AND P.grp_GUID = '''' AND G.OK_idnvat = 1 AND (G.checked <> 0 OR G.IS_BigBrother = 1)');
  CALL _Require_Transaction();
  CALL _Groups_Dissolve(p_table, p_document, p_leader);
  IF (SELECT COUNT(*) FROM t_xxpo_grp_p WHERE OK_idnvat = 1 AND (checked <> 0 OR IS_BigBrother = 1)) > 1 THEN
    EXECUTE IMMEDIATE v_statement USING p_document;
  END IF;
  DROP TEMPORARY TABLE t_xxpo_grp_n, t_xxpo_grp_p;
END //

-- The first position leads a group that has lost its leader. One that has lost all the others is none any more. Of
-- equal goods there are as many as the positions have together, unless they were called one thing.
CREATE OR REPLACE PROCEDURE _Groups_Keep(p_table varchar(10), p_document varchar(38))
BEGIN
  DECLARE v_statement text DEFAULT CONCAT('CREATE OR REPLACE TEMPORARY TABLE t_groups_broken
    SELECT grp_GUID, COUNT(*) AS positions, IF(SUM(GUID = grp_GUID), grp_GUID, SUBSTRING_INDEX(GROUP_CONCAT(GUID ORDER BY LP), '','', 1)) AS leader,
           IF(COUNT(DISTINCT idntowr, jednostka) = 1 AND MAX(grp_Jednostka) = MAX(jednostka) AND MAX(grp_Ilosc) <> 1, SUM(ilosc), MAX(grp_Ilosc)) AS ilosc
    FROM ', p_table, ' WHERE grp_GUID <> '''' AND ', _Groups_Owner(p_table), ' = ?
    GROUP BY grp_GUID HAVING positions < 2 OR leader <> grp_GUID OR ilosc <> MAX(grp_Ilosc)');
  EXECUTE IMMEDIATE v_statement USING p_document;
  SET v_statement = _Groups_Update(p_table, 'SET grp_GUID = ?, grp_Ilosc = ? WHERE @ = ? AND grp_GUID = ?');
  FOR g IN (SELECT * FROM t_groups_broken) DO
    IF g.positions < 2 THEN
      CALL _Groups_Dissolve(p_table, p_document, g.grp_GUID);
    ELSE
      EXECUTE IMMEDIATE v_statement USING g.leader, g.ilosc, p_document, g.grp_GUID;
    END IF;
  END FOR;
END //

-- The caller has filled t_groups, when that is needed.
CREATE OR REPLACE PROCEDURE _Groups_Do(p_action varchar(100), p_table varchar(10), p_document varchar(38),
                                       p_group varchar(38))
  CASE p_action
    WHEN 'NEW.select.view' THEN CALL _Groups_Show();
    WHEN 'NEW.select.view.detail' THEN CALL _Groups_Show_Members();
    WHEN 'NEW.WIZ.Init' THEN CALL _Groups_Begin(p_group);
    WHEN 'NEW.WIZ.Apply' THEN CALL _Groups_Apply(p_table, p_document, p_group);
    WHEN 'NEW.WIZ.Cancel' THEN DROP TEMPORARY TABLE IF EXISTS t_xxpo_grp_n, t_xxpo_grp_p;
    WHEN 'NEW.Ungroup' THEN CALL _Groups_Dissolve(p_table, p_document, p_group);
    ELSE CALL _Raise_Unknown_Action('_Groups_Do', p_action);
  END CASE //

DELIMITER ;
