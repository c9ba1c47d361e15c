-- Groups of positions of an order: see documents/position_groups.sql.

DELIMITER //

-- Those of the present version.
CREATE OR REPLACE PROCEDURE _Order_Groups(p_order varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_groups (PRIMARY KEY (GUID))
    WITH issued AS (
      SELECT O.GUIDzm, MAX(D.nrdokmag) AS nrdokmag, MAX(O.datawplywu) AS data_wz
      FROM zmpo Z JOIN oppo O ON O.GUIDzm = Z.GUID JOIN opng D ON D.GUID = O.idnoper WHERE Z.idnNG = p_order GROUP BY O.GUIDzm)
    SELECT P.GUID, P.grp_GUID, '' AS idnoper, ROW_NUMBER() OVER (ORDER BY P.Lp, P.idn) AS place, P.towrsymb, P.towrnazwa, P.ilosc, P.jednostka,
           P.idnvat, P.CenaNetWalzRab, P.wartnet, P.wartbrt, P.WartnetWal, P.wartbrtWal, P.grp_TowrSymb, P.grp_TowrNazwa, P.grp_Ilosc, P.grp_Jednostka,
           I.nrdokmag, I.data_wz
    FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja LEFT JOIN issued I ON I.GUIDzm = P.GUID WHERE P.idnNG = p_order //

CREATE OR REPLACE PROCEDURE _Order_Ungroup(p_order varchar(38), p_group varchar(38))
  UPDATE zmpo SET grp_GUID = '', grp_TowrSymb = '', grp_TowrNazwa = '', grp_Ilosc = 0, grp_Jednostka = 0
  WHERE idnNG = p_order AND grp_GUID = p_group AND p_group <> '' //

-- After a save: a group that has lost its leader, or all the others, is none any more.
CREATE OR REPLACE PROCEDURE _Order_Keep_Groups(p_order varchar(38))
  FOR g IN (SELECT grp_GUID FROM zmpo WHERE idnNG = p_order AND grp_GUID <> '' GROUP BY grp_GUID
            HAVING COUNT(*) < 2 OR SUM(GUID = grp_GUID) = 0) DO
    CALL _Order_Ungroup(p_order, g.grp_GUID);
  END FOR //

CREATE OR REPLACE PROCEDURE _Order_Group_Apply(p_order varchar(38), p_leader varchar(38))
BEGIN
  CALL _Require_Transaction();
  CALL _Order_Ungroup(p_order, p_leader);
  IF (SELECT COUNT(*) FROM t_xxpo_grp_p WHERE OK_idnvat = 1 AND (checked <> 0 OR IS_BigBrother = 1)) > 1 THEN
    UPDATE zmpo P JOIN t_xxpo_grp_p G ON G.guid = P.GUID SET P.grp_GUID = p_leader
    WHERE P.idnNG = p_order AND P.grp_GUID = '' AND G.OK_idnvat = 1 AND (G.checked <> 0 OR G.IS_BigBrother = 1);
    UPDATE zmpo P JOIN t_xxpo_grp_n N ON N.guid = P.GUID
    SET P.grp_TowrSymb = N.towrsymb, P.grp_TowrNazwa = N.towrnazwa, P.grp_Ilosc = N.ilosc, P.grp_Jednostka = N.jednostka
    WHERE P.idnNG = p_order AND P.GUID = p_leader;
  END IF;
  DROP TEMPORARY TABLE t_xxpo_grp_n, t_xxpo_grp_p;
END //

CREATE OR REPLACE PROCEDURE zmpo_grp_tools(p_action varchar(100), p_doc_guid varchar(38), p_guid varchar(38), p4 varchar(255),
                                           p5 varchar(255))
BEGIN
  IF p_action IN ('NEW.select.view', 'NEW.select.view.detail', 'NEW.WIZ.Init') THEN
    CALL _Order_Groups(p_doc_guid);
  END IF;
  CASE p_action
    WHEN 'NEW.select.view' THEN CALL _Groups_Show();
    WHEN 'NEW.select.view.detail' THEN CALL _Groups_Show_Members();
    WHEN 'NEW.WIZ.Init' THEN CALL _Groups_Begin(p_guid);
    WHEN 'NEW.WIZ.Apply' THEN CALL _Order_Group_Apply(p_doc_guid, p_guid);
    WHEN 'NEW.WIZ.Cancel' THEN DROP TEMPORARY TABLE IF EXISTS t_xxpo_grp_n, t_xxpo_grp_p;
    WHEN 'NEW.Ungroup' THEN CALL _Order_Ungroup(p_doc_guid, p_guid);
    ELSE CALL _Raise_Unknown_Action('zmpo_grp_tools', p_action);
  END CASE;
END //

DELIMITER ;
