-- Groups of positions of an order: see documents/position_groups.sql.

DELIMITER //

-- The groups of the order's present version.
CREATE OR REPLACE PROCEDURE _Order_Groups(p_order varchar(38))
  CREATE OR REPLACE TEMPORARY TABLE t_groups (PRIMARY KEY (GUID))
    WITH issued AS (
      SELECT O.GUIDzm, MAX(D.nrdokmag) AS nrdokmag, MAX(O.datawplywu) AS data_wz
      FROM zmpo Z JOIN oppo O ON O.GUIDzm = Z.GUID JOIN opng D ON D.GUID = O.idnoper WHERE Z.idnNG = p_order
      GROUP BY O.GUIDzm)
    SELECT P.GUID, P.grp_GUID, '' AS idnoper, ROW_NUMBER() OVER (ORDER BY P.Lp, P.idn) AS place, P.towrsymb,
           P.towrnazwa, P.ilosc, P.jednostka,
           P.idnvat, P.CenaNetWalzRab, P.wartnet, P.wartbrt, P.WartnetWal, P.wartbrtWal, P.grp_TowrSymb,
           P.grp_TowrNazwa, P.grp_Ilosc, P.grp_Jednostka,
           I.nrdokmag, I.data_wz
    FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja LEFT JOIN issued I ON I.GUIDzm = P.GUID
    WHERE P.idnNG = p_order //

CREATE OR REPLACE PROCEDURE zmpo_grp_tools(p_action varchar(100), p_doc_guid varchar(38), p_guid varchar(38),
                                           p4 varchar(255),
                                           p5 varchar(255))
BEGIN
  IF p_action IN ('NEW.select.view', 'NEW.select.view.detail', 'NEW.WIZ.Init') THEN
    CALL _Order_Groups(p_doc_guid);
  END IF;
  CALL _Groups_Do(p_action, 'zmpo', p_doc_guid, p_guid);
END //

DELIMITER ;
