-- Several positions of a document in the edit buffer that the customer sees as one. The leading position keeps what is printed for them, and
-- its key is that of the group.

DELIMITER //

-- What stands on paper: groups, and the positions that are in none.
CREATE OR REPLACE PROCEDURE _Buffer_Groups(p_document varchar(38))
  SELECT L.GUID, L.grp_GUID, L.idnoper, IF(L.grp_GUID = '', L.towrsymb, L.grp_TowrSymb) AS towrsymb,
         IF(L.grp_GUID = '', L.towrnazwa, L.grp_TowrNazwa) AS towrnazwa, IF(L.grp_GUID = '', L.ilosc, L.grp_Ilosc) AS ilosc,
         J.Nazwa AS JednostkaStr, ROUND(S.in_currency / NULLIF(IF(L.grp_GUID = '', L.ilosc, L.grp_Ilosc), 0), 4) AS cenanetWal,
         S.net AS wartNet, S.gross AS wartBrt, S.in_currency AS WartNetWal, S.gross_in_currency AS WartBrtWal
  FROM oppo_e L
    JOIN (SELECT IF(grp_GUID = '', GUID, grp_GUID) AS leader, SUM(wartnet) AS net, SUM(wartbrt) AS gross,
                 SUM(WartnetWal) AS in_currency, SUM(wartbrtWal) AS gross_in_currency
          FROM oppo_e WHERE idnoper = p_document GROUP BY leader) S ON S.leader = L.GUID
    LEFT JOIN Jednostki J ON J.idn = IF(L.grp_GUID = '', L.jednostka, L.grp_Jednostka)
  WHERE L.idnoper = p_document AND L.grp_GUID IN ('', L.GUID)
  ORDER BY L.LP, L.idn = 0, L.idn //

CREATE OR REPLACE PROCEDURE _Buffer_Group_Members(p_document varchar(38))
  SELECT P.GUID, P.grp_GUID, P.idnoper, P.towrsymb, P.towrnazwa, P.ilosc, J.Nazwa AS JednostkaStr, P.CenaNetWalzRab AS cenanetWal,
         P.wartnet AS wartNet, P.wartbrt AS wartBrt, P.WartnetWal AS WartNetWal, P.wartbrtWal AS WartBrtWal,
         N.nrdokmag, P.datawplywu AS data_wz
  FROM oppo_e P JOIN opng_e N ON N.GUID = P.idnoper LEFT JOIN Jednostki J ON J.idn = P.Jednostka
  WHERE P.idnoper = p_document AND P.grp_GUID <> ''
  ORDER BY P.LP, P.idn = 0, P.idn //

CREATE OR REPLACE PROCEDURE _Buffer_Ungroup(p_document varchar(38), p_group varchar(38))
  UPDATE oppo_e FORCE INDEX (idnoper) SET grp_GUID = '', grp_TowrSymb = '', grp_TowrNazwa = '', grp_Ilosc = 0, grp_Jednostka = 0
  WHERE idnoper = p_document AND grp_GUID = p_group AND p_group <> '' //

-- After a save: a group that has lost its leader, or all the others, is none any more.
CREATE OR REPLACE PROCEDURE _Buffer_Keep_Groups(p_document varchar(38))
  FOR g IN (SELECT grp_GUID FROM oppo_e WHERE idnoper = p_document AND grp_GUID <> '' GROUP BY grp_GUID
            HAVING COUNT(*) < 2 OR SUM(GUID = grp_GUID) = 0) DO
    CALL _Buffer_Ungroup(p_document, g.grp_GUID);
  END FOR //

-- Whoever is in no other group may join, at the same rate of VAT.
CREATE OR REPLACE PROCEDURE _Buffer_Group_Begin(p_document varchar(38), p_leader varchar(38))
BEGIN
  CREATE OR REPLACE TEMPORARY TABLE t_xxpo_grp_n (PRIMARY KEY (guid)) AS
    SELECT GUID AS guid, IF(grp_GUID = '', towrsymb, grp_TowrSymb) AS towrsymb,
           IF(grp_GUID = '', towrnazwa, grp_TowrNazwa) AS towrnazwa, IF(grp_GUID = '', ilosc, grp_Ilosc) AS ilosc,
           IF(grp_GUID = '', jednostka, grp_Jednostka) AS jednostka
    FROM oppo_e WHERE idnoper = p_document AND GUID = p_leader;
  CREATE OR REPLACE TEMPORARY TABLE t_xxpo_grp_p (PRIMARY KEY (guid)) AS
    SELECT P.GUID AS guid, CAST(P.GUID = L.GUID OR P.grp_GUID = L.GUID AS int) AS checked,
           CAST(P.idnvat = L.idnvat AS int) AS OK_idnvat, P.towrsymb, P.towrnazwa, P.ilosc AS Ilosc, J.Nazwa AS JednostkaStr,
           V.shortname AS vatStr, CAST(P.GUID = L.GUID AS int) AS IS_BigBrother,
           N.nrdokmag, P.datawplywu AS data_wz
    FROM oppo_e L JOIN opng_e N ON N.GUID = L.idnoper JOIN oppo_e P ON P.idnoper = L.idnoper AND P.grp_GUID IN ('', L.GUID)
      LEFT JOIN Jednostki J ON J.idn = P.jednostka LEFT JOIN v_erp_vat V ON V.ID = P.idnvat
    WHERE L.idnoper = p_document AND L.GUID = p_leader;
END //

CREATE OR REPLACE PROCEDURE _Buffer_Group_Apply(p_document varchar(38), p_leader varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL _Buffer_Ungroup(p_document, p_leader);
  IF (SELECT COUNT(*) FROM t_xxpo_grp_p WHERE OK_idnvat = 1 AND (checked <> 0 OR IS_BigBrother = 1)) > 1 THEN
    UPDATE t_xxpo_grp_p G STRAIGHT_JOIN oppo_e P FORCE INDEX (GUID) ON P.GUID = G.guid SET P.grp_GUID = p_leader
    WHERE P.idnoper = p_document AND P.grp_GUID = '' AND G.OK_idnvat = 1 AND (G.checked <> 0 OR G.IS_BigBrother = 1);
    UPDATE t_xxpo_grp_n N STRAIGHT_JOIN oppo_e P FORCE INDEX (GUID) ON P.GUID = N.guid
    SET P.grp_TowrSymb = N.towrsymb, P.grp_TowrNazwa = N.towrnazwa, P.grp_Ilosc = N.ilosc, P.grp_Jednostka = N.jednostka
    WHERE P.idnoper = p_document AND P.GUID = p_leader;
  END IF;
  DROP TEMPORARY TABLE t_xxpo_grp_n, t_xxpo_grp_p;
  CALL _ng_e_rec_do('Need.Update', p_document, '', '');
END //

CREATE OR REPLACE PROCEDURE oppo_grp_tools(p_action varchar(100), p_doc_guid varchar(38), p_guid varchar(38), p4 varchar(255),
                                           p5 varchar(255))
  CASE p_action
    WHEN 'NEW.select.view' THEN CALL _Buffer_Groups(p_doc_guid);
    WHEN 'NEW.select.view.detail' THEN CALL _Buffer_Group_Members(p_doc_guid);
    WHEN 'NEW.Ungroup' THEN
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
      CALL _Buffer_Ungroup(p_doc_guid, p_guid);
    WHEN 'NEW.WIZ.Init' THEN CALL _Buffer_Group_Begin(p_doc_guid, p_guid);
    WHEN 'NEW.WIZ.Apply' THEN CALL _Buffer_Group_Apply(p_doc_guid, p_guid);
    WHEN 'NEW.WIZ.Cancel' THEN DROP TEMPORARY TABLE IF EXISTS t_xxpo_grp_n, t_xxpo_grp_p;
    ELSE CALL _Raise_Unknown_Action('oppo_grp_tools', p_action);
  END CASE //

DELIMITER ;
