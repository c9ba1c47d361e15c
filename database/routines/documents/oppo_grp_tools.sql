-- Groups of positions of a document in the edit buffer: see position_groups.sql.

DELIMITER //

CREATE OR REPLACE PROCEDURE _Buffer_Groups(p_document varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_groups (PRIMARY KEY (GUID))
    SELECT P.GUID, P.grp_GUID, P.idnoper, ROW_NUMBER() OVER (ORDER BY P.LP, P.idn = 0, P.idn) AS place, P.towrsymb, P.towrnazwa, P.ilosc, P.jednostka,
           P.idnvat, P.CenaNetWalzRab, P.wartnet, P.wartbrt, P.WartnetWal, P.wartbrtWal, P.grp_TowrSymb, P.grp_TowrNazwa, P.grp_Ilosc, P.grp_Jednostka,
           N.nrdokmag, P.datawplywu AS data_wz
    FROM oppo_e P JOIN opng_e N ON N.GUID = P.idnoper WHERE P.idnoper = p_document //

CREATE OR REPLACE PROCEDURE _Buffer_Ungroup(p_document varchar(38), p_group varchar(38))
  UPDATE oppo_e FORCE INDEX (idnoper) SET grp_GUID = '', grp_TowrSymb = '', grp_TowrNazwa = '', grp_Ilosc = 0, grp_Jednostka = 0
  WHERE idnoper = p_document AND grp_GUID = p_group AND p_group <> '' //

-- After a save: a group that has lost its leader, or all the others, is none any more.
CREATE OR REPLACE PROCEDURE _Buffer_Keep_Groups(p_document varchar(38))
  FOR g IN (SELECT grp_GUID FROM oppo_e WHERE idnoper = p_document AND grp_GUID <> '' GROUP BY grp_GUID
            HAVING COUNT(*) < 2 OR SUM(GUID = grp_GUID) = 0) DO
    CALL _Buffer_Ungroup(p_document, g.grp_GUID);
  END FOR //

CREATE OR REPLACE PROCEDURE _Buffer_Group_Apply(p_document varchar(38), p_leader varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL _ng_e_rec_do('Need.Update', p_document, '', '');
  CALL _Buffer_Ungroup(p_document, p_leader);
  IF (SELECT COUNT(*) FROM t_xxpo_grp_p WHERE OK_idnvat = 1 AND (checked <> 0 OR IS_BigBrother = 1)) > 1 THEN
    UPDATE t_xxpo_grp_p G STRAIGHT_JOIN oppo_e P FORCE INDEX (GUID) ON P.GUID = G.guid SET P.grp_GUID = p_leader
    WHERE P.idnoper = p_document AND P.grp_GUID = '' AND G.OK_idnvat = 1 AND (G.checked <> 0 OR G.IS_BigBrother = 1);
    UPDATE t_xxpo_grp_n N STRAIGHT_JOIN oppo_e P FORCE INDEX (GUID) ON P.GUID = N.guid
    SET P.grp_TowrSymb = N.towrsymb, P.grp_TowrNazwa = N.towrnazwa, P.grp_Ilosc = N.ilosc, P.grp_Jednostka = N.jednostka
    WHERE P.idnoper = p_document AND P.GUID = p_leader;
  END IF;
  DROP TEMPORARY TABLE t_xxpo_grp_n, t_xxpo_grp_p;
END //

CREATE OR REPLACE PROCEDURE oppo_grp_tools(p_action varchar(100), p_doc_guid varchar(38), p_guid varchar(38), p4 varchar(255),
                                           p5 varchar(255))
BEGIN
  IF p_action IN ('NEW.select.view', 'NEW.select.view.detail', 'NEW.WIZ.Init') THEN
    CALL _Buffer_Groups(p_doc_guid);
  END IF;
  CASE p_action
    WHEN 'NEW.select.view' THEN CALL _Groups_Show();
    WHEN 'NEW.select.view.detail' THEN CALL _Groups_Show_Members();
    WHEN 'NEW.WIZ.Init' THEN CALL _Groups_Begin(p_guid);
    WHEN 'NEW.WIZ.Apply' THEN CALL _Buffer_Group_Apply(p_doc_guid, p_guid);
    WHEN 'NEW.WIZ.Cancel' THEN DROP TEMPORARY TABLE IF EXISTS t_xxpo_grp_n, t_xxpo_grp_p;
    WHEN 'NEW.Ungroup' THEN
      CALL _ng_e_rec_do('Need.Update', p_doc_guid, '', '');
      CALL _Buffer_Ungroup(p_doc_guid, p_guid);
    ELSE CALL _Raise_Unknown_Action('oppo_grp_tools', p_action);
  END CASE;
END //

DELIMITER ;
